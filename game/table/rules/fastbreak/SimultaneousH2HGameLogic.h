// The rules of a live fast break: takes what happens to a player's balls to that player, and tells the mode what it
// costs him.
#pragma once
#include <optional>

#include "game/table/hud/AIChatController.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameLogicProcessor.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"

class BallListener;
class PocketListener;
struct GameLayout;

class SimultaneousH2HGameLogic : public RuzuDuzuGameLogic {
public:
    using Player = SimultaneousH2HPoolPlayer;
    using Penalty = SimultaneousH2HPenalty;

    explicit SimultaneousH2HGameLogic(std::shared_ptr<GameLayout> gameLayout);
    // The manager hands out this same object as the current state, so changes are made in place;
    // the const pointer can't be aimed at another one.
    const std::shared_ptr<SimultaneousH2HGameState> gameState;
    // The result points into this object, so it must not be kept longer than the logic itself.
    const RuzuDuzuGameLogicProcessor* gameLogicProcessor() const override { return &judge; }

    static Player& opponentOf(const RuzuDuzuPlayer& player);

    void onStartTime(GameState& state, RuzuDuzuPlayer& player) override;
    void OnEndTime(GameState& state, RuzuDuzuPlayer& player) override;
    // From here on each event names its player, since both may have balls rolling at once and the
    // current turn says nothing about who caused it.
    void onStartShot(Player& player);
    void onBallMove(Player& player, const BallListener& ball);
    void onBallHitBall(Player& player, const BallListener& ball, const BallListener& hitBall);
    void onBallHitRail(Player& player, const BallListener& ball, int railId);
    // The manager picks the crowd's reaction and the pocket's text from the result; empty means
    // that the pocketing went unpunished and struck no ball off the list.
    std::optional<Penalty> onBallInPocket(Player& player, const BallListener& ball, const PocketListener& pocket);
    void onBallJumpOutOfTable(Player& player, const BallListener& ball);
    void onEndShot(Player& player);

private:
    static void notify(const std::optional<Penalty>& penalty, const Player& player);
    void letBotComment(const Player& player);

    const SimultaneousH2HGameLogicProcessor judge;
    AIChatController aiChatController;
    int ballsSunkInARow = 0;  // by the local player
};
