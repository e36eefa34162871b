// What both lessons share: the welcome during a flight around the table, the laying out of a stage, and the questions
// that they ask about the player's aim.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "game/table/rules/SoloGameManager.h"

class NewCueStickController;
class TutorialGameLogic;
class TutorialPoolEngineManagerAdapter;
class TutorialPoolGameUIController;

class TutorialLesson : public SoloGameManager {
public:
    static constexpr const char* firstLayout = "Prefabs/PoolAssets/GameLayouts/Tutorial-1";

    void setTutorialGameUI(TutorialPoolGameUIController& hud) { gameUI = &hud; }
    virtual void startTutorial() = 0;
    virtual void onAimChanged(Vec3 aimDirection) = 0;

    std::shared_ptr<GameState> currentGameState() const override;
    PoolBall* getBallToAimAt() const override;
    void OnStartShot(const Player& player) override;
    void OnDisable() override;

protected:
    static constexpr float messageSeconds = 2;

    // Ends in the dark, above the table, when the player has gone on; the light is then on its way back.
    Task<> welcome();
    void startStage(const std::string& layoutPath);
    // The next stage is laid out in the dark.
    Task<> behindBlack(std::function<void()> change);
    Task<> say(std::string key);  // ends when it has been read
    std::string whyItMissed() const;
    virtual void onObjectBallSunk(bool isTargetInItsPocket) = 0;

    // Which side of the way from the cue ball to the target that aim passes on.
    float sideOfTarget(Vec3 aimDirection) const;
    // Whether the aim has swept over the target since the last call.
    bool hasCrossedTarget(Vec3 aimDirection);
    Vec3 wayToTarget() const;
    Vec3 targetsWayToPocket() const;
    // Where the line says that the target will go; zero while the line misses it.
    Vec3 targetsDirection() const;

    TutorialGameLogic& logic() const;
    TutorialPoolEngineManagerAdapter& table() const;
    PoolBall& targetBall() const;
    static NewCueStickController& cue();
    void allowAiming(bool isAllowed);

    Ref<TutorialPoolGameUIController> gameUI;
    int targetPocketId = 3;

private:
    void onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3) override;
    void onBallHitRail(BallListener& ball, int railId) override;
    void onBallHitPocket(BallListener& ball, PocketListener& pocket) override;

    bool wasTooSoft = true;  // the target has reached no cushion and no pocket yet
    std::optional<float> prevAimingYperp;
};

// Whether two sides lie differently: left, right, or just on the line.
inline bool differsInSign(float a, float b) { return (a <=> 0.f) != (b <=> 0.f); }
