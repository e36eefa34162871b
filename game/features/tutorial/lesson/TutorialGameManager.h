// The long lesson, which a game mode's template may choose in place of the short one: a first shot that is lined up for
// the player, then the cameras, and a second shot of his own.
#pragma once
#include "game/features/tutorial/lesson/TutorialLesson.h"

class TutorialGameManager : public TutorialLesson {
public:
    enum class TutorialStep {
        IntroductionOne_Intro,
        IntroductionOne_TapRedBall,
        IntroductionOne_AimAtPocket,
        IntroductionOne_TakeShot,
        IntroductionOne_GreatJob,
        IntroductionOne_TryAgain,
        IntroductionTwo_ChangePerspective,
        IntroductionTwo_ZoomToBall,
        IntroductionTwo_BeginFinalShot,
        IntroductionTwo_FinalShotDrag,
        IntroductionTwo_FinalShotAim,
        IntroductionTwo_GreatJob,
        IntroductionTwo_TryAgain
    };
    TutorialStep tutorialStep = TutorialStep::IntroductionOne_Intro;

    void startTutorial() override { run().forget(); }
    void onAimChanged(Vec3 aimDirection) override;
    void update(float deltaTime) override;
    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;
    void OnDisable() override;

private:
    Task<> run();
    void listenToPlayer();
    void enter(TutorialStep step);
    void startStage1();
    void startStage2();
    void askToTapRedBall();
    void askToAimAtPocket();
    void lineUpFirstShot();
    void beginFinalShot();
    Task<> afterFirstShot();
    Task<> afterFinalShot();
    void processEndIntroduction();
    void onObjectBallSunk(bool isTargetInItsPocket) override { targetShotSucceeded = isTargetInItsPocket; }

    bool isTapHintShown = false, isShotLinedUpWithPocket = false, targetShotSucceeded = false;
    std::optional<float> lastTargetLineSide;
    int stage2Attempts = 0;
};
