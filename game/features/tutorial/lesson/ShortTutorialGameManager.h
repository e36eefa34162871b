// The lesson of every new player: aim at a ball, zoom in, line up the pocket, pull, and pot. A miss begins it anew.
#pragma once
#include "game/features/tutorial/lesson/TutorialLesson.h"
#include "game/ui/framework/locks/InputLock.h"

class ShortTutorialGameManager : public TutorialLesson {
public:
    static constexpr const char* tutorialInputLock = "TUTORIAL_INPUT_LOCK";
    enum class TutorialStep {
        Welcome,
        SlideAndAimAtBall,
        TapBallToZoom,
        AimAtPocket,
        PullBackCue,
        MakeShot,
        GoodJob,
        TryAgain
    };
    TutorialStep currentStep = TutorialStep::Welcome;

    void startTutorial() override { run().forget(); }
    void onAimChanged(Vec3 direction) override { aimDirection = direction; }
    // Looks whether the player has done what the step asks for.
    void update(float deltaTime) override;
    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;

private:
    Task<> run();
    void initializeTutorial();
    void setTutorialState(TutorialStep step);
    void finishStep(const char* stepId, TutorialStep next);
    void askToAimAtBall();
    void askToAimAtPocket();
    void showWayToPocket();
    void lockOnTarget();
    Task<> praise();
    Task<> tryAgain();
    static Promise<> completeAllNecessaryTutorialSteps();
    void onObjectBallSunk(bool isTargetInItsPocket) override;

    bool lockToTargetBall();
    bool isBallAimedTowardsPocket() const;
    int directionTowardsPocket() const;

    Vec3 aimDirection;
    int shownDirection = 0;  // as `directionTowardsPocket`
    bool targetShotSucceeded = false;
    InputLock whileBallsRoll;
};
