// The overlay of a first-time step, the parts that its templates are given, and the question after a lost lesson.
#pragma once
#include "game/features/tutorial/api/FTUEStep.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimatorParameterSetter;
class EnableDisableMessenger;
class MatchRectPosition;
class RewardItemController;
class SpotlightController;
struct Sprite;
class Text;

// Darkens all but one control, points at it and says why. Opened with an FTUEStepLoadData that names its step.
class FTUEDynamicTargetController : public UIScreen {
public:
    static void describe(TypeDescription<FTUEDynamicTargetController>& type);
    using LoadData = FTUEStepLoadData;

    void afterLoad() override;
    void didShow() override;
    void beginHide() override;
    void dismiss() override;
    Promise<> onBackButton() override { return Promise<>::resolved(); }

protected:
    void onFrame() override;

private:
    void followTargets();
    void nameStepToParts();
    void showParts(bool focusHole, bool gesture, bool frame);

    Ref<SpotlightController> inputBlock;
    Ref<Text> messageField, instructionsField, continueField;
    bool enableFocusHole = false, enableGesture = false, enableFrame = false;
    float enableFocusHoleDelayTime = 0, enableGestureDelayTime = 0;
    Ref<MatchRectPosition> matchRectPosition, secondaryMatchRectPosition;
    Ref<AnimatorParameterSetter> focusHoleAnimator, gestureTapAnimator;
    Ref<EnableDisableMessenger> frameAnimatorMessenger;

    LoadData given;
    double focusHoleTime = 0, gestureTime = 0;  // on the unscaled clock
};

// On a button of an overlay: a tap closes the overlay and completes its step.
class FTUETapController : public Component {
public:
    static void describe(TypeDescription<FTUETapController>& type);
    std::string ftueStepId;
    void onFtueTapped();

protected:
    void onFirstFrame() override;

private:
    Ref<FTUEDynamicTargetController> ftueDynamicTargetController;  // given, a tap only dismisses that one
};

// Beside an overlay: closes it when its step has been completed.
class FTUEDismissWhenComplete : public Component {
public:
    static void describe(TypeDescription<FTUEDismissWhenComplete>& type);
    std::string ftueStepId;

protected:
    void onFirstFrame() override;
};

// On a tooltip: keeps it above its target, or below one in the upper half, in the middle of its parent.
class TipBesideTarget : public Component {
public:
    static void describe(TypeDescription<TipBesideTarget>& type);

protected:
    void onLate() override;

private:
    Ref<RectTransform> target, point;  // the target is its sibling
    float gap = 0;
    float handReach = 0;  // below the middle of the target, where a hand points at it
    float highest = 0;    // where the target may be with the tip above it, from the middle of the screen
};

// On the picture of a hand: where there is no touch screen it shows the mouse's arrow instead.
class PointerForDevice : public Component {
public:
    static void describe(TypeDescription<PointerForDevice>& type);

protected:
    void onWake() override;

private:
    std::shared_ptr<Sprite> mouseSprite;
};

// Shows in its cells what the first match brings to its winner.
class TutorialRewardsController : public Component {
public:
    static void describe(TypeDescription<TutorialRewardsController>& type);

protected:
    void onFirstFrame() override;

private:
    Ref<RewardItemController> coins, firstCase;
};

// Opened with a Promise<bool>, which it resolves when it is gone: true to try again.
class SkipOrTryAgainController : public UIScreen {
public:
    static void describe(TypeDescription<SkipOrTryAgainController>& type);
    void onSkip() { answerWith(false); }
    void onTryAgain() { answerWith(true); }
    void afterLoad() override;
    void didHide() override;
    Promise<> onBackButton() override { return Promise<>::resolved(); }

private:
    void answerWith(bool again);

    std::optional<Promise<bool>> tryAgainPromise;
    bool tryingAgain = false;
};
