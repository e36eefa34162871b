// The rules of the match that is played, and what every rule knows: the ids of the balls and who plays against whom.
#pragma once
#include <memory>
#include <set>

class GameState;
class RuzuDuzuGameLogicProcessor;
class RuzuDuzuPlayer;

// The kind of opponent.
enum class PlayMode { PlayerAI, HotSeat, OnLine, SimultaneousH2H, Custom };

class RuzuDuzuGameLogic {
public:
    static constexpr int cueBallId = 0, blackBallId = 8;
    static constexpr bool isCueBall(int id) { return id == cueBallId; }
    static constexpr bool isSolidsBall(int id) { return 1 <= id && id <= 7; }
    static constexpr bool isBlackBall(int id) { return id == blackBallId; }
    static constexpr bool isStripesBall(int id) { return 9 <= id && id <= 15; }
    static std::set<int> getSolidBallIds() { return {1, 2, 3, 4, 5, 6, 7}; }
    static std::set<int> getStripeBallIds() { return {9, 10, 11, 12, 13, 14, 15}; }
    static std::set<int> getBlackBallIds() { return {blackBallId}; }

    static RuzuDuzuGameLogic* instance();  // the newest one; none between matches
    static PlayMode playMode();
    static void setPlayMode(PlayMode mode);
    static bool isOnLine();
    static bool controlFromNetwork();  // the opponent, elsewhere, has the turn
    static bool controlInNetwork();    // the opponent watches from elsewhere
    static bool inAIPlayMode() { return playMode() == PlayMode::PlayerAI; }
    static bool inHotSeat() { return playMode() == PlayMode::HotSeat; }

    RuzuDuzuGameLogic();
    RuzuDuzuGameLogic(const RuzuDuzuGameLogic&) = delete;
    RuzuDuzuGameLogic& operator=(const RuzuDuzuGameLogic&) = delete;
    virtual ~RuzuDuzuGameLogic();

    virtual const RuzuDuzuGameLogicProcessor* gameLogicProcessor() const { return nullptr; }
    virtual void OnEndTime(GameState& /*state*/, RuzuDuzuPlayer& /*player*/) {}
    virtual void onStartTime(GameState& state, RuzuDuzuPlayer& player);
    virtual void Deactivate();
};
