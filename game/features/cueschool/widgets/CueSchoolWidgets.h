// What other screens show of the cue school: a tier with its bar, and the marker of a feature that has just opened.
#pragma once
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"

class BasicProgressBarController;
struct CueSchoolItem;
class Image;
struct Sprite;
class Text;

// The picture of the first of its features that has one.
std::shared_ptr<Sprite> spriteOfTier(const CueSchoolItem& tier, bool glow = false);

class CueSchoolWidgetController : public Component {
public:
    static void describe(TypeDescription<CueSchoolWidgetController>& type);
    static constexpr const char* completionKey = "CueSchool-Widget-ToolTip";
    Event<> onToolTip;

    void setData(const CueSchoolItem* cueSchoolItem, int endingProgressAmount, int maxProgressAmount,
                 int startingProgressAmount, bool updateInstantly);
    void setProgressBar(int endingProgressAmount, int maxProgressAmount, int startingProgressAmount,
                        bool updateInstantly);
    // The tier on which the player stands; above the ladder, the last one as full.
    void showActiveTier();
    void updateCueSchoolGrowl();
    void showToolTipIfValid();  // once a player, when a reward waits

private:
    Ref<Text> title;
    Ref<Image> image;
    Ref<BasicProgressBarController> progressBar;
    Ref<Object> cueSchoolGrowl;
};

// On the results of a match that has counted towards a tier without finishing it. An animation calls the three.
class CueSchoolMatchProgress : public Component {
public:
    static void describe(TypeDescription<CueSchoolMatchProgress>& type);
    Event<> onCueSchoolWidgetShow, onCueSchoolWidgetHide;

    void show();
    void countMatch();
    void hide() { onCueSchoolWidgetHide.raise(); }

private:
    Ref<CueSchoolWidgetController> cueSchoolWidgetController;
};

// Shows from the moment its feature opens until the player has looked at it, or the cue school is over.
class CueSchoolBadgeController : public Component {
public:
    static void describe(TypeDescription<CueSchoolBadgeController>& type);
    CueSchoolUnlock cueSchoolUnlock{};
    Event<> onShow, onHide;

    std::string completionKey() const;
    bool isValid() const;
    void updateUI();
    void markSeen();

protected:
    void onFirstFrame() override;
    void onEnabled() override { updateUI(); }
};
