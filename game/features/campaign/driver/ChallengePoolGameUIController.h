// The HUD of a challenge: the balls still to pot, its shots and its clock, and the offer to take a shot back.
#pragma once
#include "game/table/hud/SoloGameUIController.h"
#include "game/table/modes/IChallengeGameUI.h"

class ChallengeGameManager;
class TextValueChangedParameterSetter;
struct CampaignChallengeConfig;

class ChallengePoolGameUIController : public SoloGameUIController, public IChallengeGameUI {
public:
    static void describe(TypeDescription<ChallengePoolGameUIController>& type);
    // Compared inclusively with whole seconds: 11 counts as short, 12 doesn't.
    static constexpr int tickingThreshold = 11;  // seconds

    // Has to be called before play, with a manager that already has its engine manager.
    void init(ChallengeGameManager& challengeGameManager, const CampaignChallengeConfig& challengeConfig);
    // Raises exactly one of the two events and keeps no state, so repeated calls raise it again.
    void showRewind(bool doShow) { (doShow ? onShowRewind : onHideRewind).raise(); }
    void showUIForStartOfPlay();
    void disableExitButton();

    // Takes effect at the next `setTimer()`; the text on screen isn't rewritten by itself.
    void useMinutesTimerFormatter() override { showsMinutes = true; }
    void useSecondsTimerFormatter() override { showsMinutes = false; }
    void setTimer(const ChallengeContext& context) override;
    void setNumShots(const std::string& text) override;
    void setOrderedTargetBalls(const std::vector<Ref<PoolBall>>& balls) override;
    void initBallReturn(const std::vector<int>& pocketedTargetBallIds) override;
    // Only enables the exit button again, which the last shot had disabled.
    void resetAfterRewind() override;

private:
    // `init()` raises one of these four, chosen by whether the rules have a time limit and a shot
    // limit.
    Event<> onHUDState_CHALLENGE, onHUDState_CHALLENGE_TIMED, onHUDState_CHALLENGE_SCORED,
        onHUDState_CHALLENGE_TIME_AND_SCORED;
    Event<> onShowRewind, onHideRewind;
    // Carries whether the time is short now, not merely that it has become so.
    Event<bool> onTimeIsShort;
    Ref<Text> titleField, timeField, numShotsField, rewindPrice;
    Ref<TextValueChangedParameterSetter> textValueSetter;  // ticks with each second
    // Seconds are shown until the minutes formatter is asked for.
    bool showsMinutes = false;
};
