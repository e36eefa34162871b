// The layer of the shot controls for the cue ball in hand, that of the person here and that of a remote opponent, and
// for the opponent's cue.
#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/math/Quat.h"
#include "game/table/physics/numbers/FVector3.h"
#include "game/table/shot/ShotPreviewer.h"

class AightBallShotController : public ShotPreviewer {
public:
    static void describe(TypeDescription<AightBallShotController>& type);
    static constexpr float ballInHandRadius = 0.035f;

    Event<> OnSelectBall, OnUnselectBall;  // the person here picked the cue ball up, put it down
    bool ballActiveInHand = false;

    void setupGame(PhysicsManager& physicsManager) override;
    void OnEnableControl(bool value) override;
    void disableShotControl(const Player& player = {}) override;

    void TryingToSelectBall();
    void TryingToMoveBall();
    void UnselectBall();
    void updateHandPosition(Vec3 position);
    void enableBallInHandReady(bool enable);
    void enableBallInHandActive(bool enable);

    // What a remote opponent does with cue and ball.
    void CueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue, float angle);
    void ForceCueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue, float angle);
    void SelectBallPositionFromNetwork(const FVector3& position);
    void MoveBallFromNetwork(const FVector3& position);
    void SetBallPositionFromNetwork(const FVector3& position);
    void UpdateFromNetwork(const Player& player);
    // Whether the held ball has moved far enough to tell the opponent.
    bool sendCueBallPositionOverNetwork(const FVector3& currentPositionSentOverNetwork) const;

protected:
    void UpdateActiveCueBallIndicator() override;
    void PhysicsManager_OnStartShot(const Player& player) override;
    void updateCueBallData(const Player& player);
    bool isCueBallInHand() const;

private:
    void placeCueBall(Vec3 position);
    void moveCueballTo(Vec3 position);
    std::optional<Vec3> freePlace(Vec3 position, Vec3 alternative) const;
    void updateBallPositionFromNetwork();
    void updateCueStickBasedOnDataFromNetwork(const Player& player);
    void applyCueDataFromNetwork();

    Vec3 ballPosition, smoothBallPosition;  // of the ball in hand: where it goes, and where it is shown
    Vec3 previousMouseTablePosition, lastValidMouseTablePosition;
    struct {
        Quat rotation;
        Vec3 shotPoint;
        float sliderValue = 0, angle = 0;
    } remoteCue;
    bool isHandReady = false, updatingBallPositionFromNetwork = false, receivedCueDataFromNetwork = false;
};
