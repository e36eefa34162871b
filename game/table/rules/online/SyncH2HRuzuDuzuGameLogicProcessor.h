// Judges shots of matches in turns. The live match and the records of a simulated shot tell it the same events in the
// same order, so that both come to the same verdict.
#pragma once
#include <string>

#include "engine/math/Vec.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameState;
class TargetRingController;
struct H2HSimResults;
struct ShotSimResults;

// What the players are told: a key among the texts of "gameplay", or nothing.
struct ShotMessage {
    std::string key;
    bool isNegative = false;  // bad for the player at this device
};

struct ShotVerdict {
    ShotMessage message;
    bool activeBallsChanged = false;  // what the players have to go for
    bool deservesBotComment = false;
};

class SyncH2HRuzuDuzuGameLogicProcessor : public RuzuDuzuGameLogicProcessor {
public:
    using State = SyncH2HRuzuDuzuGameState;
    using Player = SyncH2HPoolPlayer;
    struct EndShotParams {
        State& state;
        Player& player;  // the shooter
        Player& opponent;
        Vec3 cueBallEndPosition;
        TargetRingController* tableFeltBonusController = nullptr;
    };

    void onStartShot(State& state, Player& shotPlayer, Player* opponent) const;
    void onStartTime(State& state, Player& player) const;
    void onBallHitBall(int ball1Id, int ball2Id, State& state, Player& shotPlayer) const;
    void onBallHitBoard(int ballId, State& state) const;
    void onBallJumpOutOfTable(int ballId, State& state) const;
    // True when the players' active balls changed.
    virtual bool onBallInPocket(int ballId, int pocketId, State& state, Player& shotPlayer, Player& opponent) const = 0;
    virtual ShotVerdict onEndShot(const EndShotParams& shot) const = 0;

    // Judges a simulated shot on the copies that it was simulated with.
    H2HSimResults processSimResults(const ShotSimResults& results) const;

protected:
    virtual void onBallLeftTable(int ballId, State& state) const = 0;
    static void updateShotStats(PocketedBall pot, Player& player, const State& state);
};
