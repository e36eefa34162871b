// Clubs, their leagues and their standings.
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/guilds/api/GuildChampionship.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/guilds/api/GuildLeague.h"
#include "game/features/guilds/api/GuildSettings.h"
#include "game/features/guilds/api/GuildSnapshot.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/online/models/RecordHelpers.h"

// The strings are the names by which the description knows the members. They are separate from the
// C++ names, so renaming a member leaves its string as it was, and a new member stays out of the
// description until it is added here.
void GuildSettings::describe(TypeDescription<GuildSettings>& type) {
    type.field("name", &GuildSettings::name)
        .field("description", &GuildSettings::description)
        .field("location", &GuildSettings::location)
        .field("joinMode", &GuildSettings::joinMode)
        .field("minimumJoinDivisionId", &GuildSettings::minimumJoinDivisionId)
        .field("logoBytes", &GuildSettings::logoBytes)
        .field("stockLogoId", &GuildSettings::stockLogoId);
}

// An enum cannot hold a static `describe` as the records do, so this is a free overload, picked by
// the type of its argument. A new join mode needs a line here to have a name.
void describe(EnumDescription<GuildSettings::GuildJoinMode>& type) {
    using enum GuildSettings::GuildJoinMode;
    type.value("PUBLIC", PUBLIC).value("PRIVATE", PRIVATE).value("CLOSED", CLOSED);
}

void GuildSearchParams::describe(TypeDescription<GuildSearchParams>& type) {
    using Record = GuildSearchParams;
    type.field("name", &Record::name)
        .field("location", &Record::location)
        .field("minimumLastLeagueDivision", &Record::minimumLastLeagueDivision)
        .field("includeFull", &Record::includeFull)
        .field("inviteOnly", &Record::inviteOnly)
        .field("checkQualifications", &Record::checkQualifications);
}

// Counts of what was achieved, kept apart from points. Both a club's summary and its league
// instances have a `stats` field.
void GuildStats::describe(TypeDescription<GuildStats>& type) {
    type.field("battlesWon", &GuildStats::battlesWon)
        .field("h2hMatchesWon", &GuildStats::h2hMatchesWon)
        .field("checkpointChallengesCompleted", &GuildStats::checkpointChallengesCompleted)
        .field("tournamentsWon", &GuildStats::tournamentsWon)
        .field("missionsCompleted", &GuildStats::missionsCompleted);
}

// Describes the full club, with its members, seasons and messages, where `GuildSummary` has a
// member count and points by season. The last call registers `afterRead`, which tidies the message
// list.
void GuildInfo::describe(TypeDescription<GuildInfo>& type) {
    type.field("id", &GuildInfo::id)
        .field("name", &GuildInfo::name)
        .field("description", &GuildInfo::description)
        .field("joinMode", &GuildInfo::joinMode)
        .field("members", &GuildInfo::members)
        .field("minimumJoinDivisionId", &GuildInfo::minimumJoinDivisionId)
        .field("createdTime", &GuildInfo::createdTime)
        .field("lastActivity", &GuildInfo::lastActivity)
        .field("completedLeagues", &GuildInfo::completedLeagues)
        .field("activeLeague", &GuildInfo::activeLeague)
        .field("applications", &GuildInfo::applications)
        .field("invitations", &GuildInfo::invitations)
        .field("messages", &GuildInfo::messages)
        .field("lastLeagueDivision", &GuildInfo::lastLeagueDivision)
        .field("logo", &GuildInfo::logo)
        .field("pendingLogo", &GuildInfo::pendingLogo)
        .field("location", &GuildInfo::location)
        .field("chatChannelId", &GuildInfo::chatChannelId)
        .field("formerMembers", &GuildInfo::formerMembers)
        .field("kickedMembers", &GuildInfo::kickedMembers)
        .afterRead(&GuildInfo::afterRead);
}

// The categories by which points are split. MISC has a name like the others, although
// `getPointsSpecializationForUser` leaves it out of its shares.
void describe(EnumDescription<GuildInfo::GuildPointsCategory>& type) {
    using enum GuildInfo::GuildPointsCategory;
    type.value("TOURNAMENT", TOURNAMENT)
        .value("BATTLE", BATTLE)
        .value("H2H", H2H)
        .value("SIDE_EVENT", SIDE_EVENT)
        .value("MISC", MISC);
}

// These names are in mixed case, unlike those of the points categories, and match the spelling of
// the enumerators.
void describe(EnumDescription<GuildInfo::PointsSpecialization>& type) {
    using enum GuildInfo::PointsSpecialization;
    type.value("TournamentSpecialist", TournamentSpecialist)
        .value("BattleSpecialist", BattleSpecialist)
        .value("H2HSpecialist", H2HSpecialist)
        .value("BenchWarmer", BenchWarmer)
        .value("SideEventSpecialist", SideEventSpecialist)
        .value("QuadrupleThreat", QuadrupleThreat);
}

void GuildInfo::GuildMember::describe(TypeDescription<GuildMember>& type) {
    type.field("userId", &GuildMember::userId).field("role", &GuildMember::role);
}

// One record serves both applications and invitations. Which of the two it is follows from the
// list that holds it, not from a field.
void GuildInfo::PendingMembership::describe(TypeDescription<PendingMembership>& type) {
    type.field("userId", &PendingMembership::userId).field("expiresAt", &PendingMembership::expiresAt);
}

// No total is among the fields. The club's points are added up from `leagueScores` whenever they
// are asked for, so there is no second figure to keep in step.
void GuildInfo::GuildLeagueInstance::describe(TypeDescription<GuildLeagueInstance>& type) {
    using Record = GuildLeagueInstance;
    type.field("guildLeagueId", &Record::guildLeagueId)
        .field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("guildId", &Record::guildId)
        .field("division", &Record::division)
        .field("place", &Record::place)
        .field("leagueScores", &Record::leagueScores)
        .field("progression", &Record::progression)
        .field("stats", &Record::stats);
}

// `userScores` leads from a user to his points by category. The sums in GuildPoints.cpp add up all
// windows and do not look at `startTime`.
void GuildInfo::GuildLeagueInstance::TimeSeriesScoreData::describe(TypeDescription<TimeSeriesScoreData>& type) {
    type.field("startTime", &TimeSeriesScoreData::startTime).field("userScores", &TimeSeriesScoreData::userScores);
}

// Unlike a league instance, this one has no scores by user, so the sums for a user do not include
// it.
void GuildInfo::GuildChampionshipInstance::describe(TypeDescription<GuildChampionshipInstance>& type) {
    using Record = GuildChampionshipInstance;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("guildId", &Record::guildId)
        .field("place", &Record::place)
        .field("stageIndex", &Record::stageIndex)
        .field("progression", &Record::progression)
        .field("pointsAdded", &Record::pointsAdded);
}

// The fields that the kinds of message have in common. The kinds below add their own and do not
// list these again.
void GuildInfo::GuildMessageBase::describe(TypeDescription<GuildMessageBase>& type) {
    type.field("id", &GuildMessageBase::id)
        .field("expiresAt", &GuildMessageBase::expiresAt)
        .field("sendTime", &GuildMessageBase::sendTime);
}

// The string given to `variantOf` is the tag that tells this kind from the other messages, so it
// must differ from theirs.
void GuildInfo::GuildMessage::describe(TypeDescription<GuildMessage>& type) {
    type.variantOf<GuildMessageBase>("GuildMessage")
        .field("senderId", &GuildMessage::senderId)
        .field("messageBody", &GuildMessage::messageBody);
}

void GuildInfo::GuildApplicationMessage::describe(TypeDescription<GuildApplicationMessage>& type) {
    type.variantOf<GuildMessageBase>("GuildApplicationMessage")
        .field("applicantId", &GuildApplicationMessage::applicantId);
}

void GuildInfo::GuildInvitationMessage::describe(TypeDescription<GuildInvitationMessage>& type) {
    type.variantOf<GuildMessageBase>("GuildInvitationMessage")
        .field("invitedUserId", &GuildInvitationMessage::invitedUserId);
}

// Holds the club and the member who did the kicking, with his role. The kicked user is not among
// the fields.
void GuildInfo::GuildUserKickMessage::describe(TypeDescription<GuildUserKickMessage>& type) {
    type.variantOf<GuildMessageBase>("GuildUserKickMessage")
        .field("guildId", &GuildUserKickMessage::guildId)
        .field("kickingMemberId", &GuildUserKickMessage::kickingMemberId)
        .field("kickingMemberRole", &GuildUserKickMessage::kickingMemberRole);
}

// The division needed to join is called `minimumDivisionId` here but `minimumJoinDivisionId` in
// `GuildInfo` and `GuildSettings`, so the names cannot be carried over unchanged.
void GuildSummary::describe(TypeDescription<GuildSummary>& type) {
    type.field("id", &GuildSummary::id)
        .field("name", &GuildSummary::name)
        .field("description", &GuildSummary::description)
        .field("joinMode", &GuildSummary::joinMode)
        .field("memberCount", &GuildSummary::memberCount)
        .field("minimumDivisionId", &GuildSummary::minimumDivisionId)
        .field("createdTime", &GuildSummary::createdTime)
        .field("lastActivity", &GuildSummary::lastActivity)
        .field("leagueDivision", &GuildSummary::leagueDivision)
        .field("lastLeagueDivision", &GuildSummary::lastLeagueDivision)
        .field("logo", &GuildSummary::logo)
        .field("location", &GuildSummary::location)
        .field("seasonPoints", &GuildSummary::seasonPoints)
        .field("stats", &GuildSummary::stats);
}

// Takes the same route as `GuildChampionshipWinnerEntry::idBase`, so equal season ids lead to the
// same base for both kinds of title.
std::string GuildInfo::GuildLeagueInstance::idBase() const { return idBaseOf(guildLeagueSeasonId); }
std::string GuildInfo::GuildLeagueInstance::localizedSeasonTitle() const { return guildSeasonTitle(idBase()); }

// Takes null entries out of `messages`, so that code which walks the list after reading need not
// test for them.
void GuildInfo::afterRead() { dropNulls(messages); }

// Gives null when the user is not a member. The result points into `members`, so it must not be
// kept once that list changes.
const GuildInfo::GuildMember* GuildInfo::getGuildMember(const std::string& userId) const {
    return firstWhere(members, &GuildMember::userId, userId);
}

// Someone who is not in the club also gets MEMBER, so this cannot tell whether he belongs to it.
// Use `getGuildMember` for that.
GuildRole GuildInfo::getGuildMemberRole(const std::string& userId) const {
    const GuildMember* const member = getGuildMember(userId);
    return member ? member->role : GuildRole::MEMBER;
}

// The active league is tried first and the completed ones are then looked up by season id. The
// result is null for an unknown season, and otherwise points into this club's data, so it must not
// outlive it.
const GuildInfo::GuildLeagueInstance* GuildInfo::getGuildLeagueInstance(const std::string& guildLeagueSeasonId) const {
    if (activeLeague && activeLeague->guildLeagueSeasonId == guildLeagueSeasonId) return &*activeLeague;
    return completedLeagues.find(guildLeagueSeasonId);
}

// True for an application as well as an invitation. An empty id is refused first, so it cannot
// match an entry whose user id is empty. `expiresAt` is not consulted: an entry counts for as long
// as it is listed.
bool GuildInfo::isUserMembershipPending(const std::string& userId) const {
    return !userId.empty() && (firstWhere(applications, &PendingMembership::userId, userId) ||
                               firstWhere(invitations, &PendingMembership::userId, userId));
}

// The sum over the seasons listed in `seasonPoints`, and 0 when there are none.
std::int64_t GuildSummary::points() const {
    std::int64_t sum = 0;
    for (const auto& [season, earned] : seasonPoints) sum += earned;
    return sum;
}

void describe(EnumDescription<LeaderboardScope>& type) {
    using enum LeaderboardScope;
    type.value("SEASON", SEASON).value("WEEKLY", WEEKLY).value("ALL_TIME", ALL_TIME);
}

// Covers the stored values. Leaders and user totals are worked out from `leaderboard` on each call
// and are not fields.
void GuildLeague::describe(TypeDescription<GuildLeague>& type) {
    type.field("id", &GuildLeague::id)
        .field("maxPromotionIndex", &GuildLeague::maxPromotionIndex)
        .field("maxPromotion2Index", &GuildLeague::maxPromotion2Index)
        .field("maxPromotion3Index", &GuildLeague::maxPromotion3Index)
        .field("minRelegationIndex", &GuildLeague::minRelegationIndex)
        .field("leaderboard", &GuildLeague::leaderboard);
}

// The club's points, its points by category and those by user are three separate figures, and
// nothing here makes them agree. `getCategoryEntries` reads the second, while
// `getUserCategoryLeader` reads the third.
void GuildLeague::LeaderboardEntry::describe(TypeDescription<LeaderboardEntry>& type) {
    using Record = LeaderboardEntry;
    type.field("guildId", &Record::guildId)
        .field("guildPoints", &Record::guildPoints)
        .field("rankIndex", &Record::rankIndex)
        .field("categoryGuildPoints", &Record::categoryGuildPoints)
        .field("categoryUserGuildPoints", &Record::categoryUserGuildPoints);
}

void GuildLeaderboardEntry::describe(TypeDescription<GuildLeaderboardEntry>& type) {
    type.field("rank", &GuildLeaderboardEntry::rank)
        .field("guildId", &GuildLeaderboardEntry::guildId)
        .field("rowData", &GuildLeaderboardEntry::rowData);
}

// `clubPoints` is an int, whereas the points in a league's leaderboard are 64 bits wide, so a
// value carried over has to fit.
void GuildLeaderboardEntry::RowData::describe(TypeDescription<RowData>& type) {
    type.field("clubPoints", &RowData::clubPoints);
}

// Serves `SeasonScoreSnapshot` too, which is another name for the same type. A field added for one
// is there for both.
void LeagueScoreSnapshot::describe(TypeDescription<LeagueScoreSnapshot>& type) {
    type.field("windowStart", &LeagueScoreSnapshot::windowStart)
        .field("overallPoints", &LeagueScoreSnapshot::overallPoints)
        .field("eventPoints", &LeagueScoreSnapshot::eventPoints);
}

// The average is not a field, as `getAverage` derives it from these two. It drops the fraction, so
// a total of 10 over a population of 4 gives 2, and an empty population gives 0.
void LeagueScoreSnapshot::ScoreStats::describe(TypeDescription<ScoreStats>& type) {
    type.field("total", &ScoreStats::total).field("population", &ScoreStats::population);
}

void GuildChampionship::describe(TypeDescription<GuildChampionship>& type) {
    type.field("guildLeagueId", &GuildChampionship::guildLeagueId)
        .field("leaderboard", &GuildChampionship::leaderboard);
}

// Inside this class `LeaderboardEntry` means the championship's own type, not the one of
// `GuildLeague`. It has no points by category or by user.
void GuildChampionship::LeaderboardEntry::describe(TypeDescription<LeaderboardEntry>& type) {
    type.field("guildId", &LeaderboardEntry::guildId)
        .field("guildPoints", &LeaderboardEntry::guildPoints)
        .field("rankIndex", &LeaderboardEntry::rankIndex);
}

void GuildChampionshipWinnerEntry::describe(TypeDescription<GuildChampionshipWinnerEntry>& type) {
    using Record = GuildChampionshipWinnerEntry;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("startTime", &Record::startTime)
        .field("endTime", &Record::endTime)
        .field("guildId", &Record::guildId)
        .field("guildPoints", &Record::guildPoints);
}

std::string GuildChampionshipWinnerEntry::idBase() const { return idBaseOf(guildLeagueSeasonId); }
// The base of the season id goes into the middle of the text key: a base of `s5` would ask for
// `guilds.season.s5-championship-title-v2`. A new season therefore needs a text under that key.
std::string GuildChampionshipWinnerEntry::championshipName() const {
    return localized("guilds.season." + idBase() + "-championship-title-v2");
}

void GuildSnapshot::describe(TypeDescription<GuildSnapshot>& type) {
    type.field("leagueId", &GuildSnapshot::leagueId)
        .field("guildId", &GuildSnapshot::guildId)
        .field("snapshotDivision", &GuildSnapshot::snapshotDivision)
        .field("members", &GuildSnapshot::members);
}

// The member is known by `id` here, not by `userId` as in `GuildMember`.
void GuildSnapshot::SnapshotMember::describe(TypeDescription<SnapshotMember>& type) {
    type.field("id", &SnapshotMember::id).field("points", &SnapshotMember::points);
}

// Holds the club's place in one league without its points, so a comparison with it can show a
// change of rank but not of score.
void GuildLeaderboardEntrySnapshot::describe(TypeDescription<GuildLeaderboardEntrySnapshot>& type) {
    type.field("guildId", &GuildLeaderboardEntrySnapshot::guildId)
        .field("guildLeagueId", &GuildLeaderboardEntrySnapshot::guildLeagueId)
        .field("rankIndex", &GuildLeaderboardEntrySnapshot::rankIndex);
}

// The list is built on the first call and lives until the program ends, so the reference may be
// kept. Regions come first and three-letter country codes follow, an order that
// `translatedClubLocations` preserves. A new code should have a text under `location.` and its
// lower-case form, or else the code itself is shown.
const std::vector<std::string>& clubLocations() {
    static const std::vector<std::string> codes = {
        "Global", "Asia", "North-America", "South-America", "Africa", "Europe", "Oceania", "Antarctica", "USA", "GBR",
        "CAN",    "AUS",  "IND",           "DEU",           "FRA",    "ESP",    "ITA",     "SWE",        "JPN", "BRA",
        "CHE",    "NLD",  "IRL",           "THA",           "RUS",    "PAK",    "ZAF",     "NZL",        "IDN", "MYS",
        "MEX",    "NOR",  "VNM",           "TUR",           "DNK",    "BEL",    "SAU",     "PHL"};
    return codes;
}
