/*
 * Serves guild data to the rest of the game, sends the player's guild actions to the server and
 * keeps small snapshots in the device's preferences. Most reads go through a cache whose loader
 * runs a command when the key is absent or too old, while actions go straight out and then drop
 * the cached users or guilds that they changed. Sideband data and topic pushes take the opposite
 * path: they invalidate what has become stale and then publish events, so that a listener who asks
 * again reaches the server. The constructor has to build the caches before it registers those
 * handlers, because the handlers use them.
 */
#include "game/features/guilds/service/GuildService.h"

#include "engine/data/NumberText.h"
#include "engine/graphics/Sprite.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildTopic.h"
#include "game/online/CommandResults.h"
#include "game/online/UserServiceApi.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/SidebandData.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/Notifications.h"

namespace {

constexpr const char *guildSnapshotKey = "guildSnapshot", *entrySnapshotsKey = "guildLeaderboardEntry";
// Saving an eleventh league's entry pushes out one of those already stored, which keeps the
// preference text small.
constexpr std::size_t mostEntrySnapshots = 10;
// `unlimited` goes in the place of an entry count, for caches that are bounded by age alone.
constexpr int unlimited = 0, largestBatch = 16;
constexpr float batchDelay = 0.2f;

using EntrySnapshots = OrderedMap<std::string, GuildLeaderboardEntrySnapshot>;

// Text that is absent or can't be parsed counts as an empty map, so callers need no separate case
// for a first start.
EntrySnapshots storedEntrySnapshots() {
    return tryFromJson<EntrySnapshots>(preferences().getString(entrySnapshotsKey)).value_or(EntrySnapshots());
}

// A missing setting yields the fallback, but one that is present and malformed throws. With a
// fallback of 25, no entry gives 25, "30" gives 30, and "many" raises the exception.
int numberSetting(const GlobalGameData& data, const std::string& key, int fallback) {
    const std::string* const text = data.settings.find(key);
    if (!text) return fallback;
    int number = 0;
    if (!parseNumber(*text, number)) throw Exception("The setting " + key + " is no number");
    return number;
}

// Turns the server's answer to an invitation into the last part of a localization key. No refusal
// gives "success", a listed code its own reason, and any other code "failed", so a code that the
// table doesn't know still has a text. For example, GUILD_FULL ends as
// "guilds.message-invite-unable-full" in `inviteToGuild`.
std::string inviteOutcome(const std::optional<ServiceException>& refusal) {
    constexpr std::pair<const char*, const char*> reasons[] = {
        {"GUILD_FULL", "unable-full"},
        {"GUILD_AT_MAX_INVITATIONS", "unable-limit-reached"},
        {"PERMISSION_DENIED", "unable-rank"},
        {"USER_DISABLED_INVITATIONS", "unable-disabled"},
        {"USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT", "unable-level"}};
    if (!refusal) return "success";
    for (const auto& [code, reason] : reasons)
        if (refusal->errorCode == code) return reason;
    return "failed";
}

}  // namespace

// Builds a cache whose misses are answered by one of the `load...` methods. The loader captures
// `this`, so the cache must not load after the service is gone. It receives the promise that the
// cache hands to its callers and settles it with the outcome of the command, passing the value on
// unchanged. The template is defined here rather than in the header, so it can be instantiated
// only in this source file.
template<class V>
GuildService::ById<V> GuildService::cacheOf(Promise<V> (GuildService::*load)(const std::string&),
                                            std::optional<Duration> timeToLive, int maxEntries) {
    CacheBuilder<std::string, V> builder;
    // Without a time to live the builder isn't given an age limit at all.
    if (timeToLive) builder.setMaxTimeToLive(*timeToLive);
    const auto loader = [this, load](const std::string& key, Promise<V> promise) {
        settle(promise, (this->*load)(key), [](const V& value) { return value; });
    };
    return builder.setMaxEntries(maxEntries).setValueLoader(loader).build();
}

GuildService::GuildService() {
    const Duration minute = Duration::fromMinutes(1), fiveMinutes = Duration::fromMinutes(5);
    guildInfoCache = cacheOf(&GuildService::loadInfo, fiveMinutes, 16);
    // A season's configuration gets no age limit, unlike the standings below, which go stale
    // within minutes or less.
    guildLeagueConfigCache = cacheOf(&GuildService::loadSeason, std::nullopt, 14);
    guildLeagueCache = cacheOf(&GuildService::loadLeague, minute, 4);
    guildLeagueAverageScoresCache = cacheOf(&GuildService::loadAverageScores, Duration::fromSeconds(30), 4);
    guildTourProThreePromotionPointThreshold = cacheOf(&GuildService::loadPromotionThreshold, minute, 5);
    guildCorvaneLeaderboardCache = cacheOf(&GuildService::loadCorvaneLeaderboard, Duration::fromHours(5), unlimited);
    guildTopDivisionLeaderCache = cacheOf(&GuildService::loadDivisionLeader, fiveMinutes, unlimited);
    // Summaries are asked for in lists, so this cache gathers single requests and loads them
    // together. With `largestBatch` at 16, twenty ids wanted at once need two commands rather than
    // twenty.
    guildSummaryCache =
        CacheBuilder<std::string, Summary>()
            .setMaxTimeToLive(fiveMinutes)
            .setMaxEntries(128)
            .setBatchLoader([this](auto ids, auto promise) { loadSummaries(ids, promise); }, batchDelay, largestBatch)
            .build();

    publishes<GuildUserDataUpdatedEvent>([] { return GuildUserDataUpdatedEvent(); });
    publishes<UserGuildUpdatedEvent>([] { return UserGuildUpdatedEvent(); });
    publishes<UpdatedGuildSnapshotEvent>([] { return UpdatedGuildSnapshotEvent(); });
    onPush<GuildTopic, GuildUpdatedMessage>(
        [this](const GuildUpdatedMessage& message) { handleGuildChanged(message.guildId); });
    // Registered after the caches exist, because this handler, like the topic handler above, calls
    // `invalidate` on them.
    onSideband(&SidebandData::guildUserData, [this](User& user, const auto& next) { handleUserData(user, next); });
    onGameData([this](const GlobalGameData& data) { readSettings(data); });
}

// ---- what the server tells ----

void GuildService::handleUserData(User& user, const std::shared_ptr<GuildUserData>& next) {
    // Stores the new data first and keeps the old, since the steps below compare the two and
    // `activeGuild` must already give the new answer to whoever handles the event.
    const std::shared_ptr<GuildUserData> previous = std::exchange(user.guildUserData, next);
    // The user's cached profile names his guild, so it's dropped when the guild changes, and also
    // whenever he has none. Going from guild A to B or from A to none invalidates it, staying in A
    // doesn't.
    if (!next->activeGuild || next->activeGuild != previous->activeGuild) invalidateUser(user.id);
    // Both the guild left and the guild joined are dropped, as the member list of each has
    // changed. When the guild is the same, the second call merely repeats the first.
    if (previous->activeGuild) invalidateGuildInfo(*previous->activeGuild);
    if (next->activeGuild) {
        invalidateGuildInfo(*next->activeGuild);
    } else {
        // Without a guild the player can't keep season rewards waiting, so those grants leave the
        // claim list, and grants for other reasons stay.
        std::erase_if(user.rewards->rewardsToClaim,
                      [](const auto& grant) { return grant->reason == GrantReason::guildSeasonComplete; });
    }
    // Comes last, so that listeners find the caches already emptied and the reward list already
    // trimmed.
    publish(GuildUserDataUpdatedEvent{{}, next, previous});
}

// Handles a push about any guild, not just the player's own. The cached copies go first, so that a
// listener who asks again on the event doesn't get the old one. `GuildUpdatedEvent` goes out for
// every id, `UserGuildUpdatedEvent` only when the id is that of the player's active guild.
void GuildService::handleGuildChanged(const std::string& guildId) {
    invalidateGuildInfo(guildId);
    // An absent active guild compares unequal to every id, so past this test there is a current
    // user, which `invalidateOwnLeague` relies on.
    if (activeGuild() == guildId) invalidateOwnLeague(guildId);
    announce(GuildUpdatedEvent{guildId});
    if (!guildId.empty() && activeGuild() == guildId) publish(UserGuildUpdatedEvent{{}, GuildData{guildId}});
}

// Finds the player's league by way of his own records, guild first and then season, and drops its
// standings and promotion threshold. If either record is missing there is no league id to
// invalidate, and the call does nothing. The caller must have made sure that there is a current
// user.
void GuildService::invalidateOwnLeague(const std::string& guildId) {
    const auto* const record = currentUser()->guildUserData->guildRecords.find(guildId);
    if (!record) return;
    std::string seasonId = record->activeGuildLeagueSeasonId;
    // A record without an active season falls back on the season last saved on the device. The
    // snapshot's `leagueId` holds a season id, as `saveGuildSnapshot` writes it, so it fits as a
    // key of `leagueRecords`.
    if (seasonId.empty()) seasonId = getGuildSnapshot().value_or(GuildSnapshot()).leagueId;
    const auto* const league = record->leagueRecords.find(seasonId);
    if (!league) return;
    // The two caches have different keys: the standings go by league id, the threshold by season
    // id.
    invalidateGuildLeague(league->guildLeagueId);
    guildTourProThreePromotionPointThreshold->invalidate(league->guildLeagueSeasonId);
}

// Takes each number from the first game data that comes and ignores later ones, so costs and
// limits don't shift during a session. If a malformed setting throws, the numbers after it stay
// unset and are tried again with the next data.
void GuildService::readSettings(const GlobalGameData& data) {
    if (!guildMaxMembers) guildMaxMembers = numberSetting(data, "guildMaxMembers", 25);
    if (!guildCreateCost) guildCreateCost = numberSetting(data, "guildCreateCostPC", 35);
    if (!guildBenchWarmerThreshold) guildBenchWarmerThreshold = numberSetting(data, "guildBenchWarmerThreshold", 50);
}

// These stand in until the server's settings have come, those of `readSettings` for what the settings leave out. That
// they differ is intended: 25 and 35 here, 35 and 25 there.
int GuildService::getGuildCreateCost() const { return guildCreateCost.value_or(25); }
int GuildService::getGuildMaxMembers() const { return guildMaxMembers.value_or(35); }
int GuildService::getGuildBenchWarmerThreshold() const { return guildBenchWarmerThreshold.value_or(50); }

// Two services hold their own copy of a user, and both can show his guild, so they are dropped
// together.
void GuildService::invalidateUser(const std::string& userId) {
    service<SocialUserServiceApi>().invalidateSocialUserInfo(userId);
    service<UserServiceApi>().invalidateUserSummaryCache(userId);
}

// Gives no value both when nobody is logged in and when the player has no guild, so callers can't
// tell these apart.
std::optional<std::string> GuildService::activeGuild() {
    const std::shared_ptr<User> user = currentUser();
    return user ? user->guildUserData->activeGuild : std::nullopt;
}

// ---- clubs ----

bool GuildService::isUserInGuild() const { return activeGuild().has_value(); }

// Every search goes to the server, as results aren't cached here. The list is copied because the
// answer is const and `dropNulls` edits in place; callers then needn't look for null guilds.
Promise<std::vector<GuildService::Summary>> GuildService::getOpenGuilds(const GuildSearchParams& terms) {
    return runCommand(GetOpenGuildsCommand(GetOpenGuildsParams{terms}))
        .then(*this, [](const GetOpenGuildsResult& answer) {
            std::vector<Summary> guilds = answer.guilds;
            dropNulls(guilds);
            return guilds;
        });
}

Promise<GuildService::Info> GuildService::getGuildInfo(const std::string& guildId) {
    // An empty id is refused before the cache, so it neither becomes a key nor costs a request.
    if (guildId.empty()) return rejectedWith<Info>("Can't retrieve GuildInfo for null guildId");
    return guildInfoCache->get(guildId);
}

// Runs when `guildInfoCache` has no fresh entry. An answer without a guild throws, which makes the
// load fail instead of handing a null on as if it were a guild.
Promise<GuildService::Info> GuildService::loadInfo(const std::string& guildId) {
    return ask(*this, GetGuildInfoCommand({guildId})).then(*this, [](const GuildInfoResult& answer) {
        if (!answer.guildInfo) throw Exception("The server has sent no club");
        return answer.guildInfo;
    });
}

Promise<GuildService::Summary> GuildService::getGuildSummary(const std::string& guildId) {
    if (guildId.empty()) return rejectedWith<Summary>("Can't retrieve GuildSummary for null guildId");
    return guildSummaryCache->get(guildId);
}

// Sends the gathered ids in a single command and settles the whole batch with a map from guild id
// to summary. The answer is taken by value because null summaries are removed from it in place. A
// guild that the server didn't describe is therefore missing from the map, not present as null.
void GuildService::loadSummaries(const OrderedSet<std::string>& guildIds,
                                 Promise<OrderedMap<std::string, Summary>> promise) {
    const GetGuildSummariesParams asked{{guildIds.begin(), guildIds.end()}};
    settle(promise, ask(*this, GetGuildSummariesCommand(asked)), [](GetGuildSummariesResult answer) {
        dropNulls(answer.guildSummaries);
        return answer.guildSummaries;
    });
}

// Full information and summary are two views of the same guild, so dropping only one would let
// screens contradict each other.
void GuildService::invalidateGuildInfo(const std::string& id) {
    guildInfoCache->invalidate(id);
    guildSummaryCache->invalidate(id);
}

Promise<UserSummary::UserGuildSummary> GuildService::getUserGuildSummary(const std::string& userId) {
    return service<UserServiceApi>().getUserSummary(userId).then(
        *this, [](const std::shared_ptr<UserSummary>& summary) {
            // A user without a summary gets an empty guild summary, so the caller sees no null
            // here.
            return summary ? summary->userGuildSummary : UserSummary::UserGuildSummary();
        });
}

// ---- actions ----

Promise<> GuildService::checkGuildName(const std::string& guildName) {
    return act(*this, CheckGuildNameCommand({guildName}));
}

Promise<std::string> GuildService::createGuild(const GuildSettings& config) {
    return ask(*this, CreateGuildCommand(CreateGuildParams{config}), &CreateGuildResult::guildId);
}

// The answer already carries the joined guild, so it's put straight into the cache and the next
// `getGuildInfo` needs no request. A refusal fails the promise with the server's error code as its
// text.
Promise<GuildService::Info> GuildService::joinGuild(const std::string& guildId) {
    return runCommand(JoinGuildCommand({guildId})).then(*this, [this](const GuildInfoResult& answer) {
        if (answer.exception) throw Exception(answer.exception->errorCode);
        if (answer.guildInfo) guildInfoCache->set(answer.guildInfo->id, answer.guildInfo);
        return answer.guildInfo;
    });
}

Promise<> GuildService::leaveGuild(const std::string& guildId) {
    return completionOf(*this, LeaveGuildCommand({guildId}));
}

Promise<> GuildService::submitGuildApplication(const std::string& guildId) {
    return runCommand(SubmitGuildApplicationCommand({guildId})).then(*this, [](const GuildCommandResult& answer) {
        // Done before the refusal is looked at, so the player's own summary is fetched anew
        // whether the application was accepted or turned down.
        service<UserServiceApi>().invalidateUserSummaryCache(currentUser()->id);
        if (answer.exception) throw ServiceApiException(*answer.exception);
    });
}

// The applicant is invalidated after either decision, but only once the command has succeeded.
Promise<> GuildService::resolveGuildApplication(const std::string& userId, bool accepted) {
    return act(*this, ResolveGuildApplicationCommand({userId, accepted})).then(*this, [userId] {
        invalidateUser(userId);
    });
}

// Resolves to whether the invitation went through, and tells the player the outcome in a notice. A
// refusal by the server isn't a failed promise: it shows its reason and gives false. A command
// that fails outright also gives false, by way of `fail`.
Promise<bool> GuildService::inviteToGuild(const std::string& userId) {
    const auto tell = [this](const GuildCommandResult& answer) {
        const AutoDismissNotification::LoadData notice{
            localized("guilds.message-invite-" + inviteOutcome(answer.exception))};
        // The result is taken from the server's answer, before the view loads, and not from what
        // the notification returns.
        return UIManager::instance()
            ->loadViewIntoLayer(TemplatePaths::AutoDismissNotification, LayerType::Notification, notice)
            .continueWith(*this, [isInvited = !answer.exception] { return isInvited; });
    };
    return runCommand(InviteToGuildCommand({userId})).then(*this, tell).fail(*this, [] { return false; });
}

Promise<> GuildService::resolveGuildInvitation(const std::string& guildId, bool accepted) {
    return act(*this, ResolveGuildInvitationCommand({guildId, accepted})).then(*this, [accepted] {
        // Declining leaves the player's guild as it was, so only acceptance makes his cached
        // profile stale.
        if (accepted) invalidateUser(currentUser()->id);
    });
}

Promise<> GuildService::updateGuildMemberRole(const std::string& targetUserId, GuildRole newRole) {
    return act(*this, UpdateGuildMemberRoleCommand({targetUserId, newRole})).then(*this, [targetUserId] {
        // A new role leaves the member in the same guild, so only the social copy is dropped here,
        // not the user summary as after a kick.
        service<SocialUserServiceApi>().invalidateSocialUserInfo(targetUserId);
    });
}

Promise<> GuildService::kickGuildMember(const std::string& userId) {
    return act(*this, KickGuildMemberCommand({userId})).then(*this, [userId] { invalidateUser(userId); });
}

Promise<> GuildService::modifyGuildSettings(const GuildSettings& guildSettings) {
    // Must precede the command, since `*activeGuild()` may be dereferenced only when there is a
    // guild.
    if (!isUserInGuild()) return rejectedWith("User is not in a guild.");
    return act(*this, ModifyGuildSettingsCommand({*activeGuild(), guildSettings}));
}

Promise<> GuildService::sendGuildMessage(const std::string& messageBody) {
    return act(*this, SendGuildMessageCommand({messageBody}));
}

Promise<> GuildService::dismissGuildMessage(const std::string& messageId) {
    return act(*this, DismissGuildMessageCommand({messageId}));
}

// ---- seasons and boards ----

Promise<std::string> GuildService::getActiveGuildLeagueSeasonId() {
    return ask(*this, GetActiveGuildLeagueSeasonId(), &GetActiveGuildLeagueSeasonIdResult::guildLeagueSeasonId);
}

Promise<GuildService::Season> GuildService::getGuildLeagueSeason(const std::string& guildLeagueSeasonId) {
    if (guildLeagueSeasonId.empty())
        return rejectedWith<Season>("Can't retrieve GuildLeagueSeason for null guildLeagueSeasonId");
    return guildLeagueConfigCache->get(guildLeagueSeasonId);
}

// The result is cached without an age limit, so an answer with no season throws rather than being
// passed on as a value.
Promise<GuildService::Season> GuildService::loadSeason(const std::string& seasonId) {
    return ask(*this, GetGuildLeagueConfigCommand({seasonId}))
        .then(*this, [](const GetGuildLeagueConfigResult& answer) {
            if (!answer.guildLeagueSeason) throw Exception("The server has sent no season");
            return answer.guildLeagueSeason;
        });
}

// Goes from guild to season in two steps: the guild's information gives the id of its active
// league's season, and that id is looked up in turn. Both steps use their caches, so a repeated
// call may need no request. A guild without an active league fails with its own message.
Promise<GuildService::Season> GuildService::getGuildLeagueSeasonConfigWithGuildId(const std::string& guildId) {
    if (guildId.empty()) return rejectedWith<Season>("No active guild");
    return getGuildInfo(guildId).then(*this, [this](const Info& guild) {
        if (!guild || !guild->activeLeague || guild->activeLeague->guildLeagueSeasonId.empty())
            throw Exception("No active league");
        return getGuildLeagueSeason(guild->activeLeague->guildLeagueSeasonId);
    });
}

Promise<std::shared_ptr<GuildLeague>> GuildService::getGuildLeague(const std::string& guildLeagueId) {
    return guildLeagueCache->get(guildLeagueId);
}

Promise<std::shared_ptr<GuildLeague>> GuildService::loadLeague(const std::string& leagueId) {
    return resultOf(*this, GetGuildLeagueCommand({leagueId}), &GetGuildLeagueResult::guildLeague);
}

void GuildService::invalidateGuildLeague(const std::string& guildLeagueId) {
    guildLeagueCache->invalidate(guildLeagueId);
}

Promise<int> GuildService::getTourProThreePromotionPointThreshold(const std::string& guildLeagueSeasonId) {
    return guildTourProThreePromotionPointThreshold->get(guildLeagueSeasonId);
}

// A failed request is turned into 0, so callers always get a number, and
// `guildTourProThreePromotionPointThreshold` receives that 0 as an ordinary value.
Promise<int> GuildService::loadPromotionThreshold(const std::string& seasonId) {
    return resultOf(*this, GetTourProThreePromotionPointThreshold({seasonId}),
                    &GetTourProThreePromotionPointThresholdResult::promotionPointThreshold)
        .fail(*this, [] { return 0; });
}

Promise<std::vector<LeagueScoreSnapshot>> GuildService::getLeagueScoreSnapshots(
    const std::string& guildLeagueSeasonId) {
    return guildLeagueAverageScoresCache->get(guildLeagueSeasonId);
}

Promise<std::vector<LeagueScoreSnapshot>> GuildService::loadAverageScores(const std::string& seasonId) {
    return ask(*this, GetAverageGuildLeaguePointsCommand({seasonId}),
               &GetAverageGuildLeaguePointsResult::averageScoreSnapshots);
}

Promise<GuildService::Entries> GuildService::getGuildCorvaneLeaderboard(const std::string& guildLeagueSeasonId) {
    return guildCorvaneLeaderboardCache->get(guildLeagueSeasonId);
}

// Keeps two kinds of failure apart. A refusal inside the answer becomes a `ServiceApiException`
// with the server's details, while a command that fails altogether is replaced by a
// `NonFatalException`.
Promise<GuildService::Entries> GuildService::loadCorvaneLeaderboard(const std::string& seasonId) {
    const auto entriesOf = [](const GetGuildCorvaneLeaderboardResult& answer) {
        if (answer.exception) throw ServiceApiException(*answer.exception);
        return answer.entries;
    };
    return runCommand(GetGuildCorvaneLeaderboardCommand({seasonId})).then(*this, entriesOf, []() -> Entries {
        throw NonFatalException("");
    });
}

Promise<GuildService::Entries> GuildService::getGuildLeagueLeaderboardEntries(
    LeaderboardScope scope, const std::string& guildLeagueSeasonId, const std::vector<std::string>& guildIds) {
    return resultOf(*this, GetGuildLeagueLeaderboardEntryCommand({scope, guildLeagueSeasonId, guildIds}),
                    &GetGuildLeagueLeaderboardEntryResult::entries);
}

Promise<GuildLeaderboardResult> GuildService::getGuildLeagueLeaderboard(LeaderboardScope scope,
                                                                        const std::string& guildSeasonId,
                                                                        const std::string& guildId) {
    return ask(*this, GetGuildLeagueLeaderboardCommand({scope, guildSeasonId, guildId}))
        .then(*this, [](const GetGuildLeagueLeaderboardResult& answer) {
            return GuildLeaderboardResult{answer.topEntries, answer.userLocalEntries, answer.totalEntries};
        });
}

// Three parameters together pick out a leader, but the cache takes one string, so they are written
// as JSON and `loadDivisionLeader` reads them back from the key. Scope, season and division all
// take part, so division 1 and division 2 of a season are separate entries.
Promise<GuildLeaderboardEntry> GuildService::getDivisionLeaderCommand(LeaderboardScope scope,
                                                                      const std::string& guildLeagueSeasonId,
                                                                      int division) {
    return guildTopDivisionLeaderCache->get(toJson(GetDivisionLeaderParams{scope, guildLeagueSeasonId, division}));
}

Promise<GuildLeaderboardEntry> GuildService::loadDivisionLeader(const std::string& key) {
    const auto params = fromJson<GetDivisionLeaderParams>(key);
    // Fetching a leader afresh also drops the season's board, which may be hours old, so that the
    // next request for it is loaded again.
    guildCorvaneLeaderboardCache->invalidate(params.guildLeagueSeasonId);
    return ask(*this, GetDivisionLeaderCommand(params)).then(*this, [](const GetDivisionLeaderResult& answer) {
        // A division that has no leader yields a default entry instead of a failure.
        return answer.topEntry.value_or(GuildLeaderboardEntry());
    });
}

// ---- kept on the device ----

void GuildService::saveGuildSnapshot(const GuildInfo& guild) {
    GuildSnapshot snapshot{"", guild.id, 1, {}};
    if (guild.activeLeague) {
        snapshot.leagueId = guild.activeLeague->guildLeagueSeasonId;
        snapshot.snapshotDivision = guild.activeLeague->division;
    }
    for (const GuildInfo::GuildMember& member : guild.members)
        snapshot.members.push_back({member.userId, guild.getActiveLeaguePointsForUser(member.userId)});
    // Sorting upwards and then reversing puts the highest points first and turns ties round.
    // Members A 5, B 9, C 5 sort to A, C, B and end as B, C, A.
    std::ranges::stable_sort(snapshot.members, {}, &GuildSnapshot::SnapshotMember::points);
    std::ranges::reverse(snapshot.members);
    publish(UpdatedGuildSnapshotEvent{{}, snapshot});
    preferences().setString(guildSnapshotKey, toJson(snapshot));
    preferences().save();
}

// Gives no value when nothing readable is stored, so callers must allow for a player who has no
// snapshot yet.
std::optional<GuildSnapshot> GuildService::getGuildSnapshot() const {
    return tryFromJson<GuildSnapshot>(preferences().getString(guildSnapshotKey));
}

// Stores where a guild stood in one league, or forgets that league when `entry` is null. The whole
// map is read, changed and written back, since it's kept as one JSON text.
void GuildService::saveGuildLeaderboardEntrySnapshot(const std::string& guildLeagueId,
                                                     const GuildLeague::LeaderboardEntry* entry) {
    EntrySnapshots snapshots = storedEntrySnapshots();
    if (entry)
        snapshots.set(guildLeagueId, {entry->guildId, guildLeagueId, entry->rankIndex});
    else
        snapshots.erase(guildLeagueId);
    // A call adds at most one league, so removing one is enough: ten stored and a new one make
    // eleven, and ten remain. Saving a league that is already stored replaces its entry and pushes
    // nothing out.
    if (snapshots.size() > mostEntrySnapshots) {
        // The league just saved is passed over, so the call can't discard its own entry. The one
        // removed is the first other entry in the map's order.
        const auto isOther = [&](const auto& stored) { return stored.first != guildLeagueId; };
        // Copied out as a string, because a reference into the map would dangle once `erase`
        // removes that element.
        const std::string oldest = std::ranges::find_if(snapshots, isOther)->first;
        snapshots.erase(oldest);
    }
    // The key is deleted rather than left holding an empty map; `storedEntrySnapshots` reads both
    // the same way.
    if (snapshots.empty())
        preferences().deleteKey(entrySnapshotsKey);
    else
        preferences().setString(entrySnapshotsKey, toJson(snapshots));
    preferences().save();
}

std::optional<GuildLeaderboardEntrySnapshot> GuildService::getGuildLeaderboardEntrySnapshot(
    const std::string& guildLeagueId) const {
    // The map is a local copy, so the entry found is copied into the result before the map goes.
    const EntrySnapshots snapshots = storedEntrySnapshots();
    const auto* const found = guildLeagueId.empty() ? nullptr : snapshots.find(guildLeagueId);
    return found ? std::optional(*found) : std::nullopt;
}

// ---- pictures ----

Promise<std::shared_ptr<Sprite>> GuildService::getClubLocationSprite(const std::optional<std::string>& clubLocation) {
    using Flag = Promise<std::shared_ptr<Sprite>>;
    if (clubLocation == "")
        return Flag::rejected(std::make_exception_ptr(NonFatalException("Flag for location  is missing")));
    // An absent location has a picture of its own: no value gives "Images/flags/location-Any",
    // while "XY" gives "Images/flags/location-XY".
    const std::string path = "Images/flags/location-" + clubLocation.value_or("Any");
    return Flag(AssetManager::instance()->loadAssetAsync<Sprite>(path))
        .then(*this, [path](const std::shared_ptr<Sprite>& flag) {
            if (!flag) throw NonFatalException("getClubLocationSprite: Could not load asset, assetPath = $" + path);
            return flag;
        });
}
