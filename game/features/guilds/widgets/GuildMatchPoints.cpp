/*
 * Looks up what a match on a tour is worth to the player's active club, and turns that into a
 * toast once a match is over. The lookup is a coroutine that waits for the configuration of the
 * club's season. The announcement starts it and leaves the rest to a callback, so the toast may
 * come after the call has returned.
 */
#include "game/features/guilds/widgets/GuildMatchPoints.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/widgets/GuildUtils.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/flow/notifications/UINotificationManager.h"

using MatchPoints = GuildLeagueSeason::PointsConfig::H2HPointMap;

Task<std::optional<MatchPoints>> guildPointsOfTour(TourType tourType, int tour) {
    const int highest = service<H2HServiceApi>().getHighestUserTourUnlock();
    const auto season =
        co_await GuildUtils::guildService().getGuildLeagueSeasonConfigWithGuildId(GuildUtils::activeGuildId());
    // With 9 as his highest tour and a limit of 3, tour 5 lies 4 below and earns zeros, while tour
    // 6 still pays.
    if (highest - tour > season->maxH2HToursOver || season->isCompleted(TimeUtil::now())) co_return MatchPoints();
    const MatchPoints* const points = season->getPoints(tourType, tour);
    co_return points ? std::optional(*points) : std::nullopt;
}

void announceGuildPoints(TourType tourType, int tour, bool hasWon) {
    UINotificationManager* const toasts = UINotificationManager::instance();
    // Checked before the lookup, which needs a club.
    if (!toasts || GuildUtils::activeGuildId().empty()) return;
    guildPointsOfTour(tourType, tour).toPromise().done(*toasts, [=](const std::optional<MatchPoints>& points) {
        const int earned = !points ? 0 : hasWon ? points->win : points->loss;
        if (earned > 0) toasts->addGuildPointsNotification(earned);
    });
}
