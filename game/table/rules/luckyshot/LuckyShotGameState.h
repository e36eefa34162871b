// The lucky shot: one shot, and what counts is the ring in which the target ball comes to rest.
#pragma once
#include <optional>

#include "game/online/models/GameLayout.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

class TargetRingController;
struct BallMechanicalData;

struct LuckyShotSimResults {
    std::optional<int> ringIndexReached;  // 0 is the innermost
};

class LuckyShotPoolPlayer : public RuzuDuzuPlayer {
public:
    LuckyShotPoolPlayer() = default;
    Ptr clone() const override { return Ptr(new LuckyShotPoolPlayer(*this)); }
    void OnDeactivate() override {}

private:
    LuckyShotPoolPlayer(const LuckyShotPoolPlayer&) = default;
};

class LuckyShotGameState : public GameState {
public:
    std::shared_ptr<RuzuDuzuPlayer> player = RuzuDuzuPlayer::mainPlayer();
    std::shared_ptr<const GameLayout> layout;
    int maxTargetRings = 0;

    std::shared_ptr<GameState> clone() const override;
    void reset() { gameIsComplete = false; }  // another shot may be played
    // The ring may be missing: then no ball can reach it.
    LuckyShotSimResults onEndShot(const BallMechanicalData& targetBall, const TargetRingController* ring);
};
