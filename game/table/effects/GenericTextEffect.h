// A text that grows out of a pocket or a place on the table, floats away and fades. It exists twice, standing and flat;
// the camera decides which one is seen.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class PocketListener;
class Text;

enum class GenericTextEffectAnim { DEFAULT, NEGATIVE, EXCITING, SHRINK_IN };

// One text of a pool.
class GenericTextEffectItem : public Component {
public:
    static void describe(TypeDescription<GenericTextEffectItem>& type);
    Ref<Text> label;
    bool getIsAvailable() const { return isAvailable; }
    void setAvailability(bool available) { isAvailable = available; }

protected:
    void onLate() override { keepOnScreen(); }
    LateStage lateStage() const override { return LateStage::last; }

private:
    void keepOnScreen();

    bool isAvailable = true;
};

class GenericTextEffect : public Component {
public:
    static void describe(TypeDescription<GenericTextEffect>& type);

    Ref<PocketListener> pocketListener;
    void setPocketData(PocketListener& pocket);

    // These resolve when the text has been shown and begins to leave. Where two balls drop into one pocket, the second
    // text waits for the first; those at a position may be on their way at once.
    Promise<> startAnimation(const std::string& text, GenericTextEffectAnim animation);
    Promise<> startAnimation(const std::string& text, Vec3 position, GenericTextEffectAnim animation);

protected:
    void onWake() override;

private:
    using Items = std::vector<Ref<GenericTextEffectItem>>;
    struct Place {
        bool is3D;
        Vec3 position;
    };

    void getCameraType();
    GenericTextEffectItem* getOrCreatePocketTextEffectsItem(bool is3D);
    Promise<> showAnimation(const std::string& text, Place place, GenericTextEffectAnim animation);
    void hideAnimation(GenericTextEffectItem& item, Place place, GenericTextEffectAnim animation);

    Ref<GenericTextEffectItem> genericTextEffectItem2DTemplate, genericTextEffectItem3DTemplate;
    Ref<AnimationAudioPlayer> animationAudioPlayer;
    Items genericTextEffectItems2D, genericTextEffectItems3D;
    bool is3DCamera = false;
    Promise<> isFree = Promise<>::resolved();  // the pocket's place
};
