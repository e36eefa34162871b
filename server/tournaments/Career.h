// What stays of a player's tournaments: the figures and badges of his profile, and his place on the boards of coins
// won.
#pragma once
#include "game/features/tournaments/api/TournamentLeaderboard.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "server/core/Transaction.h"
#include "server/tournaments/Tournament.h"

namespace server {

// Whether he has finished where that tournament of the series wants him to, if it does.
bool isQualified(Transaction& tx, const User& user, const TournamentsData::Series& series, const Occurrence& held);
// When the tournament has ended. `place` is null for who never finished a round.
void addToCareer(Transaction& tx, User& user, const Tournament& tournament,
                 const TournamentUserData::TournamentEntry& entry, const TournamentLeaderboard::Entry* place,
                 int coinsWon);

}  // namespace server
