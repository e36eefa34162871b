#include "server/features/Profiles.h"

#include "engine/data/Culture.h"
#include "engine/data/Guid.h"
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
constexpr std::size_t shortestName = 3, longestName = 20;
constexpr std::string_view pngSignature = "\x89PNG\r\n\x1A\n";
constexpr std::string_view profanities[] = {"asshole", "bitch", "cunt", "fuck", "shit", "whore"};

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

// The networks can't be reached, so nobody here has an account with one.
GetFriendUserIdsResult friendUserIds(Transaction&, const GetFriendUserIdsParams&) { return {}; }

void changeName(User& user, const std::string& name) {
    const auto isAllowed = [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '_' || c == ' '); };
    require(name.size() <= longestName, "INVALID_MAX_SIZE_EXCEEDED");
    const bool isLongEnough = name.find_last_not_of(' ') + 1 >= name.find_first_not_of(' ') + shortestName;
    require(isLongEnough && std::ranges::all_of(name, isAllowed), "INVALID_NAME");
    require(isDecent(name), "INVALID_PROFANE");
    user.username = name;
}

void changePicture(Transaction& tx, const std::optional<Bytes>& png, const std::optional<std::string>& stockImage) {
    User& user = tx.user();
    tx.database().run("DELETE FROM pictures WHERE owner = ? AND 'origin://pictures/' || id || '.png' = ?",
                      {user.id, user.profilePicURL});
    user.profilePicURL.clear();
    if (png) {
        user.profilePicURL = storePicture(tx, user.id, *png);
    } else if (stockImage) {
        need(tx.catalogue().findImage(*stockImage), "INVALID_IMAGE");
        user.profilePicURL = "origin://images/" + *stockImage;
    }
}

UpdatedSocialInfoResult updatedInfo(Transaction& tx) {
    const GetCurrentSocialUserInfoResult own = ownInfo(tx, {});
    return {{}, own.socialUser, own.networkIdentity};
}

UpdatedSocialInfoResult updateName(Transaction& tx, const UpdateUserNameParams& asked) {
    changeName(tx.user(), asked.name);
    return updatedInfo(tx);
}

UpdatedSocialInfoResult updatePicture(Transaction& tx, const UpdateUserProfileImageParams& asked) {
    changePicture(tx, asked.pngBytes, asked.stockImage);
    return updatedInfo(tx);
}

UpdatedSocialInfoResult updateBoth(Transaction& tx, const UpdateUserSocialsParams& asked) {
    changeName(tx.user(), asked.userName);
    if (asked.pngBytes) changePicture(tx, asked.pngBytes, {});
    return updatedInfo(tx);
}

}  // namespace

std::string storePicture(Transaction& tx, const std::string& ownerId, const Bytes& png) {
    require(png.size() <= largestPicture, "INVALID_MAX_SIZE_EXCEEDED");
    require(textOf(png).starts_with(pngSignature), "INVALID_IMAGE");
    const std::string id = newGuid();
    tx.database().run("INSERT INTO pictures VALUES (?, ?, CAST(? AS BLOB))", {id, ownerId, textOf(png)});
    return "origin://pictures/" + id + ".png";
}

bool isDecent(const std::string& text) {
    const std::string lowered = toLower(text);
    return std::ranges::none_of(profanities, [&](std::string_view word) { return lowered.find(word) != lowered.npos; });
}

SocialUserInfo socialInfoOf(Transaction& tx, const std::string& userId) {
    SocialUserInfo info;
    if (const ComputerPlayer* player = tx.catalogue().population().find(userId)) {
        info.name = player->name;
        info.imageUrl = player->imageUrl;
        tx.raise(ComputerInfoAsked{userId, info});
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
    routes.command<GetSocialUserInfoCommand>(infos);
    routes.command<GetFriendUserIdsCommand>(friendUserIds);

    // These answers hold his identity, and a guest's is his secret.
    const CommandRules secret{.isRemembered = false},
        withPicture{.isRemembered = false, .longestParams = 2 * largestPicture};
    routes.command<GetCurrentSocialUserInfoCommand>(ownInfo, secret);
    routes.command<UpdateUserNameCommand>(updateName, secret);
    routes.command<UpdateUserProfileImageCommand>(updatePicture, withPicture);
    routes.command<UpdateUserSocialsCommand>(updateBoth, withPicture);
}

}  // namespace server
