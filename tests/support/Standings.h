// Results that count for a player's league and cup, without a table.
#pragma once
#include "server/features/RankedEvents.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Settlement.h"
#include "tests/support/TestServer.h"

// Won, unless there is no purse.
inline void endMatch(TestServer& world, const std::string& userId, int purse) {
    world.transact([&](server::Transaction& tx) {
        h2HRewardsDefn outcome;
        // A purse of 500 makes a win, 0 or less a defeat; the amount is handed on as it is.
        outcome.placementType = purse > 0 ? h2HRewardsDefn::PlacementType::WON : h2HRewardsDefn::PlacementType::LOST;
        outcome.purse = purse;
        server::Duel& duel = tx.open<server::Duel>("made-up");
        // The user takes the first seat, the bot the second.
        for (const std::string& id : {userId, std::string("bot:1")}) duel.seats.emplace_back().userId = id;
        duel.matchConfigId = "eightball-1";
        duel.tour = outcome.tour = 1;
        const server::Match& match = tx.open<server::Match>(duel.id);
        tx.raise(server::MatchEnded{tx.user(userId), match, duel, outcome});
        // Removed in the same transaction, after the event that carries both, so that nothing
        // stays behind under the made-up id.
        tx.remove(match);
        tx.remove(duel);
    });
}

// Gives what its grant would say of the cup.
inline CorvaneCupStats finishEvent(TestServer& world, const std::string& userId, GameType type, int rank) {
    // Lives outside the transaction because the event gets its address; if no handler writes to
    // it, the caller gets the defaults.
    CorvaneCupStats stats;
    world.transact([&](server::Transaction& tx) {
        tx.raise(server::RankedEventFinished{tx.user(userId), type, "event", "Evening Open", "", tx.now(),
                                             DivisionType::Amateur, rank, 32, 100, 1, &stats});
    });
    return stats;
}
