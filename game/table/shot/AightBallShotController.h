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
    bool ballActiveInHand() const { return isHeld; }

    void setupGame(PhysicsManager& physicsManager) override;
    void OnEnableControl(bool value) override;
    void disableShotControl(const Player& player = {}) override;
    void updateHandPosition(Vec3 position);

    // What a remote opponent does with cue and ball.
    void CueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue, float angle);
    void ForceCueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue, float angle);
    void SelectBallPositionFromNetwork(const FVector3& position);
    void MoveBallFromNetwork(const FVector3& position);
    void SetBallPositionFromNetwork(const FVector3& position);
    void forgetOpponentsControls() {
        remoteCue.reset();
        remoteBall.reset();
    }
    // Every frame of the opponent's turn.
    void UpdateFromNetwork(const Player& player);
    // Whether the held ball has moved far enough to tell the opponent.
    bool sendCueBallPositionOverNetwork(const FVector3& lastSent) const;

protected:
    void onLate() override { showBreakArea(); }
    void onDisabled() override { showBreakArea(); }
    void UpdateActiveCueBallIndicator() override;
    void updateCueBallData(const Player& player);
    void forgetCueOfOpponent() { remoteCue.reset(); }

    bool isCueBallInHand() const;  // may be placed before this shot
    void TryingToSelectBall();
    void TryingToMoveBall();
    void UnselectBall();
    void holdBallAgain();  // with another finger, after the system took the first one

private:
    struct CueState {
        Quat rotation;
        Vec3 shotPoint;
        float sliderValue = 0, angle = 0;
    };
    static void apply(const CueState& state, const Player& player);
    void approachCueOfOpponent(const Player& player);
    void placeCueBall(Vec3 position);
    void aimAgain();
    PoolBall* nearestBallToPlay() const;
    void showBreakArea();
    bool isFree(Vec3 position) const;
    std::optional<Vec3> freePlaceAt(Vec3 place, const Transform& space) const;
    std::optional<Vec3> pointerOnTable() const;

    Ref<Transform> breakArea;
    bool isHeld = false;
    Vec3 grip;                          // from the finger to the ball that it holds
    Ref<PoolBall> aimedAt;              // when it was picked up; may be none
    std::optional<CueState> remoteCue;  // as last received
    std::optional<Vec3> remoteBall;     // where the opponent moves the ball in hand
};
