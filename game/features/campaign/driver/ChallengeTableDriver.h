// Whoever lets a challenge be played, the campaign or the layout editor: from the start of a shot until two seconds
// after its end it can be taken back, and only then the rules go on.
#pragma once
#include "engine/motion/Tween.h"
#include "game/flow/modes/SoloGameModeDriver.h"

class ChallengeContext;
class ChallengeGameManager;
class ChallengePoolGameUIController;

class ChallengeTableDriver : public SoloGameModeDriver {
public:
    static void describe(TypeDescription<ChallengeTableDriver>& type);
    static constexpr float REWIND_WINDOW_SECONDS = 2;

    bool didWin() const { return calculateStarsEarned() > 0; }
    int calculateStarsEarned() const;

    void onStartShot(const Player& player) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    virtual void onRewind() = 0;

protected:
    SoloGameUIController& hud() const override;
    ChallengeContext& context() const;
    bool pauseClock();  // whether it was running

    bool canTakeShotBack() const { return shot != Shot::none; }
    // False when there is no shot to take back. Else the table waits for one of the next two.
    bool holdRewindWindow();
    void rewindLastShot();
    void releaseRewindWindow();
    // Whatever shot was on its way counts for nothing.
    void dropShot();
    Promise<> restartChallenge();

    Ref<ChallengePoolGameUIController> gameUI;
    Ref<ChallengeGameManager> challengeGameManager;

private:
    enum class Shot { none, rolling, atRest };
    void openRewindWindow();

    Shot shot = Shot::none;  // that can still be taken back
    Tween rewindDelayTween;
};
