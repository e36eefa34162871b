// What a head-to-head match brings. Trophies move when it ends; purse, pins and case wait in a grant for their claim.
#pragma once
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/RewardDefns.h"
#include "server/core/Transaction.h"

struct User;

namespace server {

struct Duel;
struct Match;

// For each person, after trophies and grant: what else a match counts for.
struct MatchEnded {
    User& user;
    const Match& match;
    const Duel& duel;
    const h2HRewardsDefn& outcome;
};

// For each shot of a person in a head-to-head match.
struct ShotPlayed {
    User& user;
    const Duel& duel;
    const UserShotTakenAction::ShotStats& stats;
    bool hasWon = false;  // the game, with this shot
};

// By the status of the seats: two that are still active have tied, and of two that were away nobody has played. It
// leaves out whose record can't be read; a second call settles with him when it can.
void settle(Transaction& tx, Duel& duel);
// Of which a record can't be read: he gets his stake back.
void leaveLostMatch(User& user);

}  // namespace server
