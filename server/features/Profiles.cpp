/*
 * Answers what players may see of one another, and takes new names, new pictures and reports about
 * a player. Computer players and persons share the code: a computer player is turned into a User
 * for summarize, and socialInfoOf looks among them first. A summary is built in steps whose order
 * counts, since badges are worked out from statistics that are already in it. After a change of
 * name or picture, the answer comes from ownInfo. storePicture and changePicture rely on one form
 * of address, by which an old picture is found again and deleted.
 */
#include "server/features/Profiles.h"

#include "engine/data/Culture.h"
#include "engine/data/Guid.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/AddFlaggedContentCommand.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Population.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"

namespace server {

namespace {

constexpr std::size_t mostIdsAtOnce = 100, mostSummariesAtOnce = 20;  // clients ask for eight of these
constexpr std::size_t shortestName = 3, longestName = 20;
constexpr std::uint32_t longestPictureSide = 1024;
constexpr std::size_t mostReports = 100, longestReportText = 1000;
constexpr std::string_view pngSignature = "\x89PNG\r\n\x1A\n";
// Keep these in lower case: isDecent lowers the text, not the words.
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

// ---- badges ----

using Badge = AchievementBadgeType;

// For badges that stand in a row, each harder than the one before.
void addSteps(UserSummary& summary, Badge first, int stride, int reached, std::initializer_list<int> thresholds) {
    int badge = static_cast<int>(first);
    for (const int threshold : thresholds) {
        // No break here: who reaches a step gets the lower ones too. With 1200 wins and the steps
        // 500, 1000 and 2000 he gets the first two badges.
        if (reached >= threshold) summary.achievementBadges.push_back(static_cast<Badge>(badge));
        // Moves on even when the step was missed, so that badge and threshold stay in pairs.
        badge += stride;
    }
}

// Reads the statistics from the summary, not from the user, so summarize has to fill tourStats
// first.
void addTourBadges(UserSummary& summary, TourType type, Badge firstForWins, Badge firstForTours) {
    const UserSummary::TourStats* const stats = summary.tourStats.find(type);
    if (!stats) return;
    int highest = 0;
    // An entry alone doesn't count: the tour must have been played or have brought trophies.
    for (const auto& [number, entry] : stats->tourEntries)
        if (entry.getTotalPlays() > 0 || entry.maxTrophies > 0) highest = std::max(highest, number);
    // The stride of 2 means that the badges for wins lie two values apart in the enum: 1000 wins
    // stand at firstForWins + 2, 2000 at firstForWins + 4.
    addSteps(summary, firstForWins, 2, stats->h2hGamesWon, {500, 1000, 2000});
    // One badge for each tour from the fourth up: a highest tour of 6 gives those for 4, 5 and 6.
    addSteps(summary, firstForTours, 1, highest, {4, 5, 6, 7, 8, 9});
}

void addAchievementBadges(Transaction& tx, const User& user, UserSummary& summary) {
    // Without a date of joining the difference is zero, so no badge for years is given.
    const int days = static_cast<int>((tx.now() - user.dateJoined.value_or(tx.now())).wholeSeconds() / 86400);
    // Whole years of 365 days: 800 days make 2, which gives the first two badges.
    addSteps(summary, Badge::playedgamefor1year, 1, days / 365, {1, 2, 3});
    addTourBadges(summary, TourType::eightball, Badge::_500H2HWins, Badge::reachedTour4);
    addTourBadges(summary, TourType::fastbreak, Badge::_500H2HWins_Fastbreak, Badge::fastBreakReachedTour4);
    addSteps(summary, Badge::battleRoyale1stplacewin, 1, summary.battleWins, {1});
    addSteps(summary, Badge::battleRoyale10Top10wins, 1, summary.battleFinalRoundsReached, {10});
    // An id that matches no division gives null, and the division badges are left out.
    if (const auto best = firstWhere(tx.catalogue().global().leagueDivisions, &LeagueDivisionDefn::id,
                                     user.leagueUserData->maxDivisionIdReached)) {
        using enum DivisionType;
        // Divisions are compared as numbers, so the enum values must rise with the rank.
        addSteps(summary, Badge::reachedVeteranDivision, 1, static_cast<int>(best->divisionType),
                 {static_cast<int>(Veteran), static_cast<int>(Pro), static_cast<int>(TourPro)});
    }
    if (user.cueSchool->activeItemId.empty()) summary.achievementBadges.push_back(Badge::completeCueSchool);
}

// With every part at its highest level.
bool isComplete(Transaction& tx, const InventoryTable& table) {
    // Goes through the parts that the catalogue has for this table, not those he owns, so a part
    // he never got makes the table incomplete.
    return table.purchased && std::ranges::all_of(tx.catalogue().global().tableParts, [&](const auto& wanted) {
               // A part of another table has no say here, and must pass for all_of to go on.
               if (wanted->tableId != table.tableId) return true;
               const InventoryTablePart* const part = table.tableParts.find(wanted->tablePartType);
               // Null when he lacks the part or has no record of that level; both count as not
               // bought.
               const auto* const level = part ? part->getLevelInfo(wanted->level) : nullptr;
               return level && level->purchased;
           });
}

// ---- summaries ----

void summarize(Transaction& tx, const User& user, UserSummary& summary) {
    summary.globalProgress = *user.globalProgress;
    summary.dateJoined = user.dateJoined;
    summary.division = user.leagueUserData->currentLeague->divisionId;
    // Must come before the badges, which are counted from these statistics.
    for (const auto& [type, tour] : user.h2hUserData->tours) summary.tourStats.set(type, statsOf(tour));
    summary.guildId = user.guildUserData->activeGuild.value_or("");
    // Nothing above sets battleWins or battleFinalRoundsReached, and the battle badges read them,
    // so listeners must have their turn before the badges are added. The event holds references,
    // good only while it is raised.
    tx.raise(SummaryAsked{user, summary});
    addAchievementBadges(tx, user, summary);
    for (const auto& [id, table] : user.inventory->tables)
        if (isComplete(tx, *table)) summary.tableBadges.insert(id);
}

UserSummaryResult summaries(Transaction& tx, const UserSummaryParams& asked) {
    require(asked.userIds.size() <= mostSummariesAtOnce, "TOO_LARGE");
    const Population& population = tx.catalogue().population();
    UserSummaryResult result;
    for (const std::string& id : asked.userIds) {
        // A fresh summary replaces one made for the same id earlier in the list, so an id asked
        // twice doesn't get its badges twice.
        UserSummary& summary = *(result.userSummaries[id] = std::make_shared<UserSummary>());
        summary.id = id;
        // What remains for an id that nobody has: a summary with the id, division 1 and no
        // statistics.
        summary.division = 1;
        if (const ComputerPlayer* player = population.find(id)) summarize(tx, population.asUser(*player), summary);
        if (const User* user = tx.findUser(id)) summarize(tx, *user, summary);
    }
    return result;
}

GetCurrentSocialUserInfoResult ownInfo(Transaction& tx, const Empty&) {
    return {std::make_shared<SocialUserInfo>(socialInfoOf(tx, tx.userId())), tx.session().identity};
}

// An id that nobody has still gets an entry, with the name that socialInfoOf gives to former
// players.
GetSocialUserInfoResult infos(Transaction& tx, const GetSocialUserInfoParams& asked) {
    require(asked.userIds.size() <= mostIdsAtOnce, "TOO_LARGE");
    GetSocialUserInfoResult result;
    for (const std::string& id : asked.userIds)
        result.socialUsers.set(id, std::make_shared<SocialUserInfo>(socialInfoOf(tx, id)));
    return result;
}

// The networks can't be reached, so nobody here has an account with one.
GetFriendUserIdsResult friendUserIds(Transaction&, const GetFriendUserIdsParams&) { return {}; }

// ---- name and picture ----

void changeName(User& user, const std::string& name) {
    // The parameter is unsigned because std::isalnum must not get a negative value; the test for
    // 128 comes first and shuts out every byte beyond ASCII, whatever the locale.
    const auto isAllowed = [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '_' || c == ' '); };
    require(name.size() <= longestName, "INVALID_MAX_SIZE_EXCEEDED");
    // Counts from the first to the last character that is no space. For "  ab " that is 4 >= 2 +
    // 3, so it fails, while "a b" passes with 3 >= 0 + 3. In an empty or blank name both searches
    // give npos, which wraps round to 0 >= 2 and fails as well.
    const bool isLongEnough = name.find_last_not_of(' ') + 1 >= name.find_first_not_of(' ') + shortestName;
    require(isLongEnough && std::ranges::all_of(name, isAllowed), "INVALID_NAME");
    require(isDecent(name), "INVALID_PROFANE");
    // Stored as it was sent, with any spaces at its ends.
    user.username = name;
}

// A small file can hold a huge picture: its header tells width and height.
bool isPngOfFairSize(const Bytes& file) {
    // A PNG begins with 8 bytes of signature, then 4 of length and 4 of type for its header chunk;
    // width and height follow with 4 bytes each.
    constexpr std::size_t widthAt = 16, heightAt = 20;
    const auto isFair = [&](std::size_t at) {
        // The highest byte comes first: 0, 0, 4, 0 make 1024, which passes, and 0, 0, 4, 1 make
        // 1025, which doesn't. The first byte is widened before the shift, so that it can't run
        // into the sign of an int.
        const std::uint32_t side =
            std::uint32_t{file[at]} << 24 | file[at + 1] << 16 | file[at + 2] << 8 | file[at + 3];
        return side > 0 && side <= longestPictureSide;
    };
    // The size is tested first, since isFair reads up to byte 23 without a check of its own.
    return file.size() >= heightAt + 4 && textOf(file).starts_with(pngSignature) && isFair(widthAt) && isFair(heightAt);
}

// Removes the picture he has, then sets the new one. With neither argument he is left without a
// picture; with both, the file wins.
void changePicture(Transaction& tx, const std::optional<Bytes>& png, const std::optional<std::string>& stockImage) {
    User& user = tx.user();
    // The old picture is known only by its address, so this must run before the address is
    // cleared. The address of a stock image matches no row, and the owner is compared too, so
    // nobody else's picture goes.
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
    // Without a file the picture stays as it is, unlike in updatePicture, where sending nothing
    // removes it.
    if (asked.pngBytes) changePicture(tx, asked.pngBytes, {});
    return updatedInfo(tx);
}

// ---- reports ----

// What a user has reported, for whoever looks after the server: the latest about each player.
struct Reports {
    static constexpr const char* kind = "reports";
    std::string id;
    // The oldest first, at most mostReports, and no two about the same player.
    std::vector<FlaggedContentParams> reports;

    static void describe(TypeDescription<Reports>& type) {
        type.field("id", &Reports::id).field("reports", &Reports::reports);
    }
};

AddFlaggedContentResult takeReport(Transaction& tx, const AddFlaggedContentParams& asked) {
    // A copy, because the texts are shortened below; flaggedId refers into it.
    FlaggedContentParams report = asked.flaggedContentParams;
    const std::string& flaggedId = report.flaggedUserId;
    // His own id is refused with the same code as an unknown one.
    require(flaggedId != tx.userId() && (tx.findUser(flaggedId) || tx.catalogue().population().find(flaggedId)),
            "UNKNOWN_USER");
    require(!report.reasons.empty(), "INVALID_REQUEST");
    // A text that is too long is cut, not refused.
    report.notes = utf16Prefix(report.notes, longestReportText);
    if (report.context) report.context = utf16Prefix(*report.context, longestReportText);
    std::vector<FlaggedContentParams>& reports = tx.open<Reports>(tx.userId()).reports;
    // Done before the limit is tested, so a new report about a player already in a full list
    // pushes out no other.
    std::erase_if(reports, [&](const FlaggedContentParams& older) { return older.flaggedUserId == flaggedId; });
    if (reports.size() == mostReports) reports.erase(reports.begin());
    reports.push_back(report);
    return {true, {}};
}

}  // namespace

std::string storePicture(Transaction& tx, const std::string& ownerId, const Bytes& png) {
    require(png.size() <= largestPicture, "INVALID_MAX_SIZE_EXCEEDED");
    require(isPngOfFairSize(png), "INVALID_IMAGE");
    const std::string id = newGuid();
    // The cast makes the stored value a blob, whatever type the parameter is bound as.
    tx.database().run("INSERT INTO pictures VALUES (?, ?, CAST(? AS BLOB))", {id, ownerId, textOf(png)});
    // changePicture builds the same address in its DELETE; change both together, or old pictures
    // will stay behind.
    return "origin://pictures/" + id + ".png";
}

// Finds a word inside a longer one too, and in any case of letters: "Scunthorpe" is refused.
bool isDecent(const std::string& text) {
    const std::string lowered = toLower(text);
    return std::ranges::none_of(profanities, [&](std::string_view word) { return lowered.find(word) != lowered.npos; });
}

SocialUserInfo socialInfoOf(Transaction& tx, const std::string& userId) {
    SocialUserInfo info;
    if (const ComputerPlayer* player = tx.catalogue().population().find(userId)) {
        info.name = player->name;
        info.imageUrl = player->imageUrl;
        // Raised after name and picture are set, so a listener sees them and may add to them.
        tx.raise(ComputerInfoAsked{userId, info});
    } else if (const User* user = tx.findUser(userId)) {
        info.name = user->username;
        info.imageUrl = user->profilePicURL;
        info.guildId = user->guildUserData->activeGuild.value_or("");
    } else {
        info.name = GetSocialUserInfoResult::formerPlayer;
    }
    return info;
}

void addProfiles(Routes& routes) {
    routes.command<UserSummaryCommand>(summaries);
    routes.command<GetSocialUserInfoCommand>(infos);
    routes.command<GetFriendUserIdsCommand>(friendUserIds);
    routes.command<AddFlaggedContentCommand>(takeReport, {.longestParams = 16 << 10});

    // These answers hold his identity, and a guest's is his secret.
    const CommandRules secret{.isRemembered = false},
        withPicture{.isRemembered = false, .longestParams = 2 * largestPicture};
    routes.command<GetCurrentSocialUserInfoCommand>(ownInfo, secret);
    routes.command<UpdateUserNameCommand>(updateName, secret);
    routes.command<UpdateUserProfileImageCommand>(updatePicture, withPicture);
    routes.command<UpdateUserSocialsCommand>(updateBoth, withPicture);
}

}  // namespace server
