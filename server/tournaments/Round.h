// One round of a tournament: a match that a person plays alone, table after table, without ready actions or a shot
// clock. He may leave it and come back for as long as its stage runs.
#pragma once
#include "game/features/tournaments/api/TournamentMatchEvents.h"
#include "server/matches/Match.h"
#include "server/tournaments/Field.h"

namespace server {

// For the caller, who has paid. His entry gets its `activeMatch`.
const Match& openRound(Transaction& tx, TournamentField& field, int stage);
// Tells him, if he listens. False when he has none open in that tournament.
bool closeOpenRound(Transaction& tx, User& user, const std::string& tournamentId, FinalMatchStatus status);

}  // namespace server
