// The state of a match in turns between two players: what eight-ball and nine-ball have in common.
#pragma once
#include <set>
#include <vector>

#include "engine/math/Vec.h"
#include "game/online/models/Rules.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"
#include "game/table/rules/bonuses/TableBonusesManager.h"

class SyncH2HPoolPlayer;

class SyncH2HRuzuDuzuGameState : public GameState {
public:
    static void describe(TypeDescription<SyncH2HRuzuDuzuGameState>& type);

    // The match.
    Rules rules;  // the options of the tour
    TableBonusesManager::BonusState bonusState;
    bool isInTutorial = false;
    std::vector<int> pocketedBallIds;  // so far, in order
    bool cueBallInHand = true;         // the next shooter places the cue ball
    bool resetTable = false;           // the balls are racked anew before the next shot

    // The current shot.
    bool cueBallHasHitSomeBall = false;
    bool cueBallHasHitRightBall = false;  // first
    bool cueBallJumpedOutOfTable = false;
    bool blackBallInPocket = false;
    bool hasRightBallInPocket = false;  // a ball that counts for the shooter
    std::vector<PocketedBall> pocketedBallIdsDuringShot;
    std::set<int> ballsThatHitRailDuringShot;  // after the cue ball's first contact

    void onStartTurn(RuzuDuzuPlayer& player) override;
    void resetState() override;
    // Takes over a state of the same game; this shot's pots and contacts aren't part of it.
    virtual void copy(const SyncH2HRuzuDuzuGameState& other);
    // Makes a state that another machine has reported one of this match: it may tell how the table stands, but the
    // terms are those that were given here, the balls are counted here, and only the server ends the match.
    virtual void adapt(const SyncH2HRuzuDuzuGameState& own, std::set<int> ballsInPockets);

    virtual bool isPlayerHittingRightBallFirst(int /*hitBallId*/, const SyncH2HPoolPlayer& /*player*/) const {
        return false;
    }
    virtual bool hasToPlayACushionShot(const SyncH2HPoolPlayer& /*player*/) const { return false; }
    virtual void onCueballsFirstHit(int /*hitBallId*/) {}
    virtual void updatePocketedBalls(int pocketedBallId, int pocketId);
    virtual void onEndShot(SyncH2HPoolPlayer& player, SyncH2HPoolPlayer& opponent, Vec3 cueballPosition);
    virtual void onRepositioningPocketedBall(int pocketedBallId);
};
