#include "server/features/Profiles.h"

#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Population.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"

namespace server {

namespace {

constexpr std::size_t mostIdsAtOnce = 100;

UserSummary::TourStats statsOf(const H2HUserData::TourData& tour) {
    UserSummary::TourStats stats;
    stats.tourEntries = tour.entries;
    stats.h2hGamePlayed = tour.getTotalMatchesPlayed();
    stats.h2hGamesWon = tour.getTotalWins();
    stats.h2hLongestWinningStreak = tour.longestWinningStreak;
    stats.h2hLongestLosingStreak = tour.longestLosingStreak;
    stats.h2hCurrentStreak = tour.currentStreak;
    stats.maxTotalTrophies = tour.getTotalMaxTrophies();
    return stats;
}

void summarize(Transaction& tx, const User& user, UserSummary& summary) {
    summary.globalProgress = *user.globalProgress;
    summary.dateJoined = user.dateJoined;
    summary.division = user.leagueUserData->currentLeague->divisionId;
    for (const auto& [type, tour] : user.h2hUserData->tours) summary.tourStats.set(type, statsOf(tour));
    tx.raise(SummaryAsked{user, summary});
}

UserSummaryResult summaries(Transaction& tx, const UserSummaryParams& asked) {
    require(asked.userIds.size() <= mostIdsAtOnce, "TOO_LARGE");
    const Population& population = tx.catalogue().population();
    UserSummaryResult result;
    for (const std::string& id : asked.userIds) {
        UserSummary& summary = *(result.userSummaries[id] = std::make_shared<UserSummary>());
        summary.id = id;
        summary.division = 1;
        if (const ComputerPlayer* player = population.find(id)) summarize(tx, population.asUser(*player), summary);
        if (const User* user = tx.findUser(id)) summarize(tx, *user, summary);
    }
    return result;
}

GetCurrentSocialUserInfoResult ownInfo(Transaction& tx, const Empty&) {
    return {std::make_shared<SocialUserInfo>(socialInfoOf(tx, tx.userId())), tx.session().identity};
}

GetSocialUserInfoResult infos(Transaction& tx, const GetSocialUserInfoParams& asked) {
    require(asked.userIds.size() <= mostIdsAtOnce, "TOO_LARGE");
    GetSocialUserInfoResult result;
    for (const std::string& id : asked.userIds)
        result.socialUsers.set(id, std::make_shared<SocialUserInfo>(socialInfoOf(tx, id)));
    return result;
}

}  // namespace

SocialUserInfo socialInfoOf(Transaction& tx, const std::string& userId) {
    SocialUserInfo info;
    if (const ComputerPlayer* player = tx.catalogue().population().find(userId)) {
        info.name = player->name;
        info.imageUrl = player->imageUrl;
    } else if (const User* user = tx.findUser(userId)) {
        info.name = user->username;
        info.imageUrl = user->profilePicURL;
        info.guildId = user->guildUserData->activeGuild.value_or("");
    } else {
        info.name = "Former player";
    }
    return info;
}

void addProfiles(Routes& routes) {
    routes.command<UserSummaryCommand>(summaries);
    routes.command<GetCurrentSocialUserInfoCommand>(ownInfo,
                                                    {.isRemembered = false});  // a guest's identity is his secret
    routes.command<GetSocialUserInfoCommand>(infos);
}

}  // namespace server
