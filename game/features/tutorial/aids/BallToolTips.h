// Bubbles that point at a ball: the manager shows one at a time, and the widgets on its object say when. They count
// across matches, in the player's settings.
#pragma once
#include <optional>
#include <string>

#include "engine/math/Vec.h"
#include "engine/motion/Tween.h"
#include "game/features/tutorial/aids/TableAid.h"
#include "game/ui/framework/views/UIScreen.h"

class Animator;
class RectTransform;
class Text;

class ToolTipManager : public Component {
public:
    static void describe(TypeDescription<ToolTipManager>& type);
    struct ToolTipParameters {
        std::string message;
        Vec3 worldPosition;
    };

    // False while another one shows.
    bool showToolTipTowardsWorldObject(const Component& widget, const ToolTipParameters& parameters);
    void hideToolTip(const Component& widget);  // if it is that widget's; any ends with the turn

protected:
    void onLate() override;

private:
    void hide();

    Ref<RectTransform> pointerTip;  // the bubble keeps above it in the lower half of the screen, else below
    Ref<Animator> bubble;
    Ref<Text> textField;
    Ref<const Component> shownFor;
    Vec3 target;
};

// When one ball is left: in his second match, or after 30 shots. It comes once, unless he has tapped three balls.
class TapToAimToolTipUIWidget : public TableAid {
public:
    static void describe(TypeDescription<TapToAimToolTipUIWidget>& type);

private:
    void begin(RuzuDuzuGameManager& game) override;
    void onOwnTurn() override;
    void onFrame() override;
    bool isValid() const;
    void show();
    void complete();
    void hide();

    bool firstMatchShown = false, isShowing = false;
};

// After 2, 15 and 40 shots in a row without the zoom, until he has shot three times with it.
class ZoomToolTipUIWidget : public TableAid {
public:
    static void describe(TypeDescription<ZoomToolTipUIWidget>& type);

private:
    void begin(RuzuDuzuGameManager& game) override;
    void onOwnTurn() override;
    void onFrame() override;
    static bool isValid();
    void countShot();
    void showWhenAimed();
    void hide();

    enum class Status { Idle, Pending, Showing } status = Status::Idle;
    bool hasShot = false, deferred = false, isZoomedIn = false;
    Tween hideTween;
};

// An arrow and a box of words, where its opener puts them.
class ToolTipController : public UIScreen {
public:
    static void describe(TypeDescription<ToolTipController>& type);
    struct LoadData {
        Vec2 arrowTarget, arrowTargetOffset, toolTipTarget, toolTipTargetOffset, toolTipBoxSize;
        std::string message, instruction;
    };
    void afterLoad() override;

private:
    Ref<Text> messageTextField, instructionTextField;
    Ref<RectTransform> arrow, modal;
};
