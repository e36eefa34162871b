// What analytics are told when a play of a tournament begins or is left.
#pragma once
#include "game/features/tournaments/api/TournamentInfo.h"

namespace TournamentAnalytics {

enum class Start { anew, resumed, boughtBack };

void sendStart(const TournamentInfo& tournament, const TournamentUserData& user, Start how);
void sendPause(const TournamentConfigItem& tournament);

}  // namespace TournamentAnalytics
