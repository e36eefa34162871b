// What the main menu shows of free rewards: the free case, the case for pins, and the count of what waits.
#pragma once
#include "engine/math/Vec.h"
#include "engine/motion/Sequence.h"
#include "game/ui/framework/views/UIView.h"

class Graphic;
class RectTransform;
class Slider;
class Text;

// A tile with something that is ready at times.
class IClaimable {
public:
    virtual ~IClaimable() = default;
    bool getIsClaimable() const { return isClaimable; }
    Event<bool> onClaimUpdate;  // when that changes
    Event<> onStateReady, onStateNotReady;

protected:
    void setClaimable(bool isNow);

private:
    bool isClaimable = false;
};

class FreeBagController : public UIView, public IClaimable {
public:
    static void describe(TypeDescription<FreeBagController>& type);
    void afterLoad() override;
    void onButtonPressed();

private:
    void updateUI();

    Ref<Text> timerText;
};

class PinsEarnedMysteryBox : public UIView, public IClaimable {
public:
    static void describe(TypeDescription<PinsEarnedMysteryBox>& type);
    static constexpr const char* lockKey = "CLAIM_PINS_EARNED_MYSTERY_BOX";
    void afterLoad() override;
    void onButtonPressed();

private:
    void updateUI();
    Task<> claim();

    Ref<Slider> progressBar;
    Ref<Text> progressText;
};

// While the tile beside it can be claimed, its button pulses and glints sweep across it.
class ClaimReadyAnimation : public Component {
public:
    static void describe(TypeDescription<ClaimReadyAnimation>& type);

protected:
    void onFirstFrame() override;
    void onEnabled() override { refreshUI(); }

private:
    void refreshUI();

    Ref<RectTransform> claimButton;
    std::vector<Ref<Graphic>> glints;
    float glintMoveSpeed = 0.7f, glintWay = 300;  // seconds, and units to the left of where each stands
    std::vector<Vec2> glintHomes;
    Sequence readySequence;
};

// Counts the free case when it is ready, and the track while it has a video left.
class freeRewardUIWidget : public Component {
public:
    static void describe(TypeDescription<freeRewardUIWidget>& type);
    Event<> onBadgeEnabled, onBadgeDisabled;

protected:
    void onFirstFrame() override;

private:
    void updateBadge();

    Ref<Text> badgeQuantity;
};
