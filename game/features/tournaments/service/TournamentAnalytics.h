// What analytics are told when a play of a tournament begins or is left.
#pragma once
#include "game/features/analytics/api/Reports.h"
#include "game/features/tournaments/api/TournamentInfo.h"

class TournamentPoolPlayer;
struct ShotSimResults;
struct TournamentMatchSession;
struct TournamentUserShotTakenAction;

namespace TournamentAnalytics {

enum class Start { anew, resumed, boughtBack };

void sendStart(const TournamentInfo& tournament, const TournamentUserData& user, Start how);
void sendPause(const TournamentConfigItem& tournament);

void sendShot(const ShotSimResults& results, const TournamentMatchSession& session,
              const TournamentUserShotTakenAction& action, const TournamentPoolPlayer& player);
void sendConsumedCueBall(const TournamentMatchSession& session, bool consumedViaShot);
// Adds what all events tell of the round that is being played, if any.
void fillAnalyticsTournamentCommonData(AnalyticsEvent::Parameters& data, const TournamentMatchSession* session);

}  // namespace TournamentAnalytics
