// Judges shots of matches in turns. The live match and the records of a simulated shot tell it the same events in the
// same order, so that both come to the same verdict.
#pragma once
#include <string>

#include "engine/math/Vec.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameState;
struct H2HSimResults;
struct ShotSimResults;

// What the players are told: a key among the texts of "gameplay", or nothing.
struct ShotMessage {
    std::string key;
    bool isNegative = false;  // bad for the local player
    bool operator==(const ShotMessage&) const = default;
};

struct ShotVerdict {
    ShotMessage message;
    bool activeBallsChanged = false;  // what the players have to go for
    bool mayAmuseBot = false;         // a computer opponent may comment it
};

class SyncH2HRuzuDuzuGameLogicProcessor : public RuzuDuzuGameLogicProcessor {
public:
    using State = SyncH2HRuzuDuzuGameState;
    using Player = SyncH2HPoolPlayer;
    // What is judged: the live match, or the copies with which a shot was simulated.
    struct Shot {
        State& state;
        Player& player;  // the shooter
        Player& opponent;
    };

    void onStartShot(const Shot& shot) const;
    void onBallHitBall(const Shot& shot, const PoolBallPhysicsBody& ball1, const PoolBallPhysicsBody& ball2) const;
    void onBallHitBoard(const Shot& shot, const PoolBallPhysicsBody& ball, int railId) const;
    // True when the players' active balls changed.
    bool onBallInPocket(const Shot& shot, const PoolBallPhysicsBody& ball, int pocketId) const;
    void onBallJumpOutOfTable(const Shot& shot, int ballId) const;
    // Judges the shot and notes the outcome in the state and the players.
    virtual ShotVerdict onEndShot(const Shot& shot, Vec3 cueBallEndPosition) const = 0;

    // Keys that speak of the shooter come in two forms, for "you" and for "opponent". Pass what they have in common,
    // which begins with a capital; all others are taken as they are.
    static std::string messageKey(std::string_view key, const Player& shooter);
    static bool isLocalPlayer(const Player& player);
    // A break must send balls to the cushions when it pockets none.
    static constexpr int MIN_BALLS_TO_TOUCH_RAIL_DURING_BREAK = 4;
    static bool isWeakBreak(const State& state);
    // Counts a pot of the player, by its kind.
    static void updateShotStats(const State& state, Player& player, PocketedBall pot);

    // Judges a simulated shot.
    H2HSimResults processSimResults(const ShotSimResults& results) const;
    Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const override;

protected:
    virtual bool onPot(const Shot& shot, PocketedBall pot) const = 0;
    virtual void onBallLeftTable(State& state, int ballId) const = 0;
};
