// Finding, founding, joining and running a club. Every change checks the caller's role. Computer players join a
// person's club, answer invitations and applications, and greet newcomers.
#include "engine/data/Culture.h"
#include "engine/data/Guid.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/StockClubLogo.h"
#include "game/online/models/UserSummary.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Chat.h"
#include "server/features/Features.h"
#include "server/features/GuildWorld.h"
#include "server/features/Profiles.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

using Member = GuildInfo::GuildMember;
using Pending = GuildInfo::PendingMembership;
using JoinMode = GuildSettings::GuildJoinMode;
using Task = Guild::Errand::Task;

constexpr std::size_t shortestName = 3, longestName = 20, longestText = 140;
constexpr std::size_t mostFound = 50, mostIdsAtOnce = 100, announcementsKept = 20, mostApplications = 50;
constexpr int greeters = 2;

// The club of a computer player who isn't in that of his number; empty if he is in none.
struct ComputerMembership {
    static constexpr const char* kind = "computerMembership";
    std::string id, guildId;

    static void describe(TypeDescription<ComputerMembership>& type) {
        type.field("id", &ComputerMembership::id).field("guildId", &ComputerMembership::guildId);
    }
};

// ---- who is who ----

std::string guildOf(Transaction& tx, const std::string& userId) {
    if (const User* const user = tx.findUser(userId)) return user->guildUserData->activeGuild.value_or("");
    const auto* const joined = tx.find<ComputerMembership>(userId);
    return joined ? joined->guildId : homeGuildOf(guildRules(tx), userId);
}

// Notes a computer player's club, if it isn't the one that follows from his number.
void settle(Transaction& tx, const std::string& userId, const std::string& guildId) {
    ComputerMembership& membership = tx.open<ComputerMembership>(userId);
    membership.guildId = guildId;
    if (guildId == homeGuildOf(guildRules(tx), userId)) tx.remove(membership);
}

int divisionOf(Transaction& tx, const std::string& userId) {
    const ComputerPlayer* const computer = tx.catalogue().population().find(userId);
    return computer ? computer->division : tx.user(userId).leagueUserData->maxDivisionIdReached;
}

Guild& ownGuild(Transaction& tx) { return need(tx.find<Guild>(guildOf(tx, tx.userId())), "NOT_IN_GUILD"); }

Member& memberOf(Guild& guild, const std::string& userId) {
    return need(firstWhere(guild.info.members, &Member::userId, userId), "NOT_IN_GUILD");
}

// The caller's club, if his role there has that right.
Guild& guildWhereCaller(Transaction& tx, bool (Member::*may)() const) {
    Guild& guild = ownGuild(tx);
    require((memberOf(guild, tx.userId()).*may)(), "PERMISSION_DENIED");
    return guild;
}

std::vector<std::string> computerMembers(const Guild& guild, GuildRole least = GuildRole::MEMBER) {
    std::vector<std::string> ids;
    for (const Member& member : guild.info.members) {
        if (Population::isComputer(member.userId) && member.role >= least) ids.push_back(member.userId);
    }
    return ids;
}

// For a person, the places of computer players count as free: they make room.
bool isFullFor(Transaction& tx, const GuildInfo& guild, const std::string& userId) {
    const std::size_t taken = Population::isComputer(userId) ? guild.members.size() : personsOf(guild).size();
    return std::cmp_greater_equal(taken, guildSetting(tx, "guildMaxMembers"));
}

// Why he can't become a member, whatever the club's join mode; null if he can.
const char* obstacleTo(Transaction& tx, const Guild& guild, const std::string& userId) {
    if (!guildOf(tx, userId).empty()) return "USER_ALREADY_IN_GUILD";
    if (isFullFor(tx, guild.info, userId)) return "GUILD_FULL";
    if (divisionOf(tx, userId) < guild.info.minimumJoinDivisionId)
        return "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT";
    return holds(guild.info.kickedMembers, userId) ? "CANNOT_JOIN_GUILD_KICKED" : nullptr;
}

void requireFit(Transaction& tx, const Guild& guild, const std::string& userId) {
    if (const char* const obstacle = obstacleTo(tx, guild, userId)) throw Refusal(obstacle);
}

void requireUnlocked(Transaction& tx) { require(isUnlocked(tx, tx.user(), CueSchoolUnlock::Guild), "FEATURE_LOCKED"); }

// ---- messages, requests and errands ----

Instant expiry(Transaction& tx) { return tx.now() + guildRules(tx).requestsLast.toDuration(); }

template<class M>
M& addMessage(Transaction& tx, std::vector<std::shared_ptr<GuildInfo::GuildMessageBase>>& messages) {
    const auto message = std::make_shared<M>();
    message->id = newGuid();
    message->sendTime = tx.now();
    message->expiresAt = expiry(tx);
    messages.push_back(message);
    return *message;
}

void addAnnouncement(Transaction& tx, Guild& guild, const std::string& senderId, const std::string& text) {
    auto& messages = guild.info.messages;
    auto& announcement = addMessage<GuildInfo::GuildMessage>(tx, messages);
    announcement.senderId = senderId;
    announcement.messageBody = text;
    const auto isAnnouncement = [](const auto& message) {
        return dynamic_cast<GuildInfo::GuildMessage*>(message.get());
    };
    if (std::cmp_greater(std::ranges::count_if(messages, isAnnouncement), announcementsKept))
        messages.erase(std::ranges::find_if(messages, isAnnouncement));
}

template<class Item>
void tellChat(Transaction& tx, const Guild& guild, const std::string& userId, Item item = {}) {
    postToChat(tx, guild.info.chatChannelId, userId, ChatMessage(std::make_shared<Item>(std::move(item))));
}

// His application to the club and its invitation to him, on both sides.
void dropRequests(Transaction& tx, Guild& guild, const std::string& userId) {
    for (std::vector<Pending>* const list : {&guild.info.applications, &guild.info.invitations})
        std::erase_if(*list, [&](const Pending& request) { return request.userId == userId; });
    std::erase_if(guild.info.messages, [&](const auto& message) {
        const auto* const application = dynamic_cast<GuildInfo::GuildApplicationMessage*>(message.get());
        return application && application->applicantId == userId;
    });
    if (User* const user = tx.findUser(userId)) {
        const auto isOfGuild = [&](const auto& request) { return request.guildId == guild.id; };
        std::erase_if(user->guildUserData->applications, isOfGuild);
        std::erase_if(user->guildUserData->invitations, isOfGuild);
    }
}

std::vector<Pending> requestsOf(const Guild& guild) {
    std::vector<Pending> requests = guild.info.applications;
    requests.insert(requests.end(), guild.info.invitations.begin(), guild.info.invitations.end());
    return requests;
}

void planErrand(Transaction& tx, Guild& guild, Task task, Duration after, const std::string& userId = "") {
    guild.errands.push_back({tx.now() + after, task, userId});
}

// ---- a club's life ----

void dissolve(Transaction& tx, Guild& guild) {
    for (const Pending& request : requestsOf(guild)) dropRequests(tx, guild, request.userId);
    if (const std::optional<Guild> computer = computerGuild(tx, guild.id)) {
        for (const Member& member : computer->info.members) {
            if (guildOf(tx, member.userId).empty()) settle(tx, member.userId, guild.id);
        }
    } else {
        for (const std::string& id : computerMembers(guild)) settle(tx, id, "");
        withdrawFromSeason(tx, guild);
        tx.database().run("DELETE FROM chat WHERE channel = ?", {guild.info.chatChannelId});
        tx.database().run("DELETE FROM pictures WHERE owner = ?", {guild.id});
    }
    tx.remove(guild);
}

// After every change. A person's club ends with its last person; a computer club just isn't stored any longer, unless
// somebody has applied or has left his points there.
void conclude(Transaction& tx, Guild& guild) {
    const auto isPerson = [](const Member& member) { return !Population::isComputer(member.userId); };
    const bool isRemembered =
        Population::isComputer(guild.id) &&
        (!guild.info.applications.empty() || std::ranges::any_of(guild.info.formerMembers, isPerson));
    if (personsOf(guild.info).empty() && !isRemembered) return dissolve(tx, guild);
    Instant next = Instant::latest();
    for (const Guild::Errand& errand : guild.errands) next = std::min(next, errand.at);
    for (const Pending& request : requestsOf(guild)) next = std::min(next, request.expiresAt);
    for (const auto& message : guild.info.messages) next = std::min(next, message->expiresAt);
    guild.due = next == Instant::latest() ? std::nullopt : std::optional(next);
    announceChange(tx, guild);
}

// A computer club is stored from here on.
Guild& openGuild(Transaction& tx, const std::string& id) {
    if (Guild* const stored = tx.find<Guild>(id)) return *stored;
    const Guild computer = need(computerGuild(tx, id));
    Guild& guild = tx.open<Guild>(id) = computer;
    takeUpSeasons(tx, guild);
    addAnnouncement(tx, guild, guild.info.members.front().userId, guildRules(tx).notice);
    return guild;
}

void withdrawEverywhere(Transaction& tx, const User& user, const std::string& exceptGuildId) {
    std::vector<std::string> guildIds;
    for (const auto& application : user.guildUserData->applications) guildIds.push_back(application.guildId);
    for (const auto& invitation : user.guildUserData->invitations) guildIds.push_back(invitation.guildId);
    for (const std::string& id : guildIds) {
        Guild* const other = id == exceptGuildId ? nullptr : tx.find<Guild>(id);
        if (!other) continue;
        dropRequests(tx, *other, user.id);
        conclude(tx, *other);
    }
}

void changeRole(Transaction& tx, Guild& guild, Member& member, GuildRole role) {
    GuildUserRoleChangedChatItem line;
    line.oldRole = std::exchange(member.role, role);
    line.newRole = role;
    tellChat(tx, guild, member.userId, line);
}

// To the person of the highest role, and among equals to the one who came first; without persons to a computer player.
void passPresidency(Transaction& tx, Guild& guild) {
    if (guild.info.members.empty()) return;
    const auto standing = [](const Member& member) {
        return std::pair(!Population::isComputer(member.userId), member.role);
    };
    changeRole(tx, guild, *std::ranges::max_element(guild.info.members, {}, standing), GuildRole::PRESIDENT);
}

void release(Transaction& tx, Guild& guild, Member member) {
    countComputerPoints(guildRules(tx), guild, tx.now());
    std::erase_if(guild.info.members, [&](const Member& other) { return other.userId == member.userId; });
    if (guild.info.getAllLeaguePointsForUser(member.userId) > 0) guild.info.formerMembers.push_back(member);
    if (member.role == GuildRole::PRESIDENT) passPresidency(tx, guild);
    User* const user = tx.findUser(member.userId);
    if (!user) return settle(tx, member.userId, "");
    stopListening(tx, user->id, guild.info.chatChannelId);
    user->guildUserData->activeGuild.reset();
    user->guildUserData->dismissedMessages.clear();
    user->guildUserData->guildRecords[guild.id].activeGuildLeagueSeasonId.clear();
    std::erase_if(user->rewards->rewardsToClaim,
                  [](const auto& grant) { return grant->reason == GrantReason::guildSeasonComplete; });
}

// The computer player of the lowest role goes, and among equals the one who has earned least this season.
void makeRoom(Transaction& tx, Guild& guild) {
    const auto worth = [&](const std::string& id) {
        return std::pair(guild.info.getGuildMemberRole(id), guild.info.getActiveLeaguePointsForUser(id));
    };
    while (std::ssize(guild.info.members) >= guildSetting(tx, "guildMaxMembers")) {
        const std::vector<std::string> computers = computerMembers(guild);
        const std::string& least = *std::ranges::min_element(computers, {}, worth);
        tellChat<GuildUserLeftChatItem>(tx, guild, least);
        release(tx, guild, memberOf(guild, least));
    }
}

void admit(Transaction& tx, Guild& guild, const std::string& userId, GuildRole role = GuildRole::MEMBER) {
    countComputerPoints(guildRules(tx), guild, tx.now());
    makeRoom(tx, guild);
    dropRequests(tx, guild, userId);
    std::erase_if(guild.info.formerMembers, [&](const Member& former) { return former.userId == userId; });
    guild.info.members.push_back({userId, role});
    tellChat<GuildUserJoinedChatItem>(tx, guild, userId);
    User* const user = tx.findUser(userId);
    if (!user) return settle(tx, userId, guild.id);
    withdrawEverywhere(tx, *user, guild.id);
    user->guildUserData->activeGuild = guild.id;
    noteSeason(*user, guild);
    for (int turn = 1; turn <= greeters; ++turn)
        planErrand(tx, guild, Task::greet, guildRules(tx).answersAfter.toDuration() * (turn * turn), userId);
}

void leaveGuild(Transaction& tx, Guild& guild, const std::string& userId) {
    tellChat<GuildUserLeftChatItem>(tx, guild, userId);
    release(tx, guild, memberOf(guild, userId));
    conclude(tx, guild);
}

void noteApplication(Transaction& tx, Guild& guild, const std::string& userId) {
    guild.info.applications.push_back({userId, expiry(tx)});
    addMessage<GuildInfo::GuildApplicationMessage>(tx, guild.info.messages).applicantId = userId;
    if (User* const user = tx.findUser(userId))
        user->guildUserData->applications.push_back({guild.id, expiry(tx), tx.now()});
    const auto isOfficer = [&](const std::string& id) { return memberOf(guild, id).canAcceptJoinRequests(); };
    if (std::ranges::none_of(personsOf(guild.info), isOfficer))
        planErrand(tx, guild, Task::acceptApplication, guildRules(tx).acceptsAfter.toDuration(), userId);
}

// ---- what computer players do ----

void planKnock(Transaction& tx, Guild& guild, Instant from) {
    const GuildsData::Applicants& rules = guildRules(tx).applicants;
    const bool isSmall = std::ssize(guild.info.members) < rules.upToMembers;
    guild.errands.push_back({from + (isSmall ? rules.every : rules.thenEvery).toDuration(), Task::knock});
}

// Whether one has come. They leave the last places to persons.
bool knock(Transaction& tx, Guild& guild) {
    const GuildsData& rules = guildRules(tx);
    if (guild.info.joinMode == JoinMode::CLOSED || std::ssize(guild.info.members) >= rules.members.at(1)) return false;
    if (std::ssize(guild.info.applications) >= rules.applicants.mostWaiting) return false;
    for (int tries = 0; tries < 20; ++tries) {
        const std::string id = anyFreePlayer(tx);
        if (obstacleTo(tx, guild, id) || guild.info.isUserMembershipPending(id)) continue;
        guild.info.joinMode == JoinMode::PUBLIC ? admit(tx, guild, id) : noteApplication(tx, guild, id);
        return true;
    }
    return false;
}

void greet(Transaction& tx, const Guild& guild, const std::string& newcomerId) {
    const std::vector<std::string> members = computerMembers(guild);
    if (members.empty() || !guild.info.getGuildMember(newcomerId)) return;
    constexpr std::string_view blank = "{name}";
    std::string words = pickOne(tx.random(), guildRules(tx).greetings);
    if (const std::size_t at = words.find(blank); at != words.npos)
        words.replace(at, blank.size(), socialInfoOf(tx, newcomerId).name);
    postToChat(tx, guild.info.chatChannelId, pickOne(tx.random(), members), ChatMessage(words));
}

void agree(Transaction& tx, Guild& guild, const std::string& userId) {
    if (!guild.info.isUserMembershipPending(userId)) return;
    obstacleTo(tx, guild, userId) ? dropRequests(tx, guild, userId) : admit(tx, guild, userId);
}

void runErrands(Transaction& tx, Guild& guild) {
    for (const Guild::Errand& errand : std::exchange(guild.errands, {})) {
        if (errand.at > tx.now())
            guild.errands.push_back(errand);
        else if (errand.task == Task::knock)  // those who would have come while the server was off follow at once
            planKnock(tx, guild, knock(tx, guild) ? errand.at : tx.now());
        else if (errand.task == Task::greet)
            greet(tx, guild, errand.userId);
        else
            agree(tx, guild, errand.userId);
    }
    for (const Pending& request : requestsOf(guild)) {
        if (request.expiresAt <= tx.now()) dropRequests(tx, guild, request.userId);
    }
    std::erase_if(guild.info.messages, [&](const auto& message) { return message->expiresAt <= tx.now(); });
    conclude(tx, guild);
}

// ---- settings ----

bool isPlainText(const std::string& text, std::size_t longest) {
    const auto isControl = [](unsigned char sign) { return sign < ' ' && sign != '\n'; };
    return utf16Length(text) <= longest && cleanUtf8(text) == text && std::ranges::none_of(text, isControl);
}

void checkName(Transaction& tx, const std::string& name, const std::string& ownId = "") {
    const bool isOneLine = !name.starts_with(' ') && !name.ends_with(' ') && name.find('\n') == name.npos;
    require(utf16Length(name) >= shortestName && isPlainText(name, longestName) && isOneLine, "INVALID_NAME");
    require(isDecent(name), "INVALID_PROFANE");
    for (const GuildInfo& other : presentGuilds(tx))
        require(other.id == ownId || !equalIgnoringCase(other.name, name), "NAME_TAKEN");
}

// Settings that name no picture keep the one that the club has.
void changeLogo(Transaction& tx, GuildInfo& guild, const GuildSettings& settings) {
    const auto* const stock = tx.catalogue().global().stockClubLogos.find(settings.stockLogoId);
    require(stock || settings.stockLogoId.empty() || settings.stockLogoId == StockClubLogo::defaultId, "INVALID_IMAGE");
    if (!settings.logoBytes && settings.stockLogoId.empty() && !guild.logo.empty()) return;
    tx.database().run("DELETE FROM pictures WHERE owner = ?", {guild.id});
    guild.logo = settings.logoBytes ? storePicture(tx, guild.id, *settings.logoBytes)
                                    : stockLogoUrl(stock ? (*stock)->baseUrl : StockClubLogo::defaultBaseUrl);
}

void applySettings(Transaction& tx, GuildInfo& guild, const GuildSettings& settings) {
    const int division = settings.minimumJoinDivisionId;
    if (settings.name != guild.name || guild.name.empty()) checkName(tx, settings.name, guild.id);
    require(isPlainText(settings.description, longestText) && holds(clubLocations(), settings.location) &&
                settings.joinMode >= JoinMode::PUBLIC && settings.joinMode <= JoinMode::CLOSED && division >= 1 &&
                division <= std::ssize(tx.catalogue().global().leagueDivisions),
            "INVALID_REQUEST");
    require(isDecent(settings.description), "INVALID_PROFANE");
    guild.name = settings.name;
    guild.description = settings.description;
    guild.location = settings.location;
    guild.joinMode = settings.joinMode;
    guild.minimumJoinDivisionId = division;
    changeLogo(tx, guild, settings);
}

// ---- commands that read ----

std::shared_ptr<GuildSummary> summaryOf(const GuildInfo& guild) {
    const GuildSeason& season = *guild.activeLeague;
    return std::make_shared<GuildSummary>(
        GuildSummary{guild.id,
                     guild.name,
                     guild.description,
                     guild.joinMode,
                     static_cast<int>(guild.members.size()),
                     guild.minimumJoinDivisionId,
                     guild.createdTime,
                     guild.lastActivity,
                     season.division,
                     guild.lastLeagueDivision,
                     guild.logo,
                     guild.location,
                     {{season.guildLeagueSeasonId, static_cast<int>(season.getTotalGuildPoints())}},
                     {{season.guildLeagueSeasonId, season.stats}}});
}

// A closed club is found only by its name.
bool matches(Transaction& tx, const GuildInfo& guild, const GuildSearchParams& terms) {
    if (toLower(guild.name).find(toLower(terms.name)) == std::string::npos) return false;
    if (terms.inviteOnly ? guild.joinMode != JoinMode::PRIVATE
                         : guild.joinMode == JoinMode::CLOSED && terms.name.empty())
        return false;
    if (terms.checkQualifications && divisionOf(tx, tx.userId()) < guild.minimumJoinDivisionId) return false;
    return (terms.location.empty() || guild.location == terms.location) &&
           guild.lastLeagueDivision >= terms.minimumLastLeagueDivision &&
           (terms.includeFull || !isFullFor(tx, guild, tx.userId()));
}

// Clubs with persons come first, then those of the highest divisions.
GetOpenGuildsResult search(Transaction& tx, const GetOpenGuildsParams& asked) {
    std::vector<GuildInfo> found = presentGuilds(tx);
    std::erase_if(found, [&](const GuildInfo& guild) { return !matches(tx, guild, asked.terms); });
    std::ranges::stable_sort(found, std::greater(), [](const GuildInfo& guild) {
        return std::pair(!personsOf(guild).empty(), guild.lastLeagueDivision);
    });
    found.resize(std::min(found.size(), mostFound));
    GetOpenGuildsResult result;
    std::ranges::transform(found, std::back_inserter(result.guilds), summaryOf);
    return result;
}

GuildInfoResult guildInfo(Transaction& tx, const GuildIdParams& asked) {
    const auto guild = std::make_shared<GuildInfo>(need(presentGuild(tx, asked.guildId)));
    if (!guild->getGuildMember(tx.userId())) {
        guild->applications.clear();
        guild->invitations.clear();
        guild->messages.clear();
        guild->kickedMembers.clear();
        recallSeasons(tx, *guild);
    }
    return {guild, {}};
}

GetGuildSummariesResult summaries(Transaction& tx, const GetGuildSummariesParams& asked) {
    require(asked.guildIds.size() <= mostIdsAtOnce, "TOO_LARGE");
    GetGuildSummariesResult result;
    for (const std::string& id : asked.guildIds) {
        const std::optional<GuildInfo> guild = presentGuild(tx, id);
        GuildSummary& summary =
            *(result.guildSummaries[id] = guild ? summaryOf(*guild) : std::make_shared<GuildSummary>());
        if (guild) continue;
        summary.id = id;
        summary.name = "Former club";
        summary.logo = stockLogoUrl(StockClubLogo::defaultBaseUrl);
        summary.location = clubLocations().front();
        summary.minimumDivisionId = summary.leagueDivision = summary.lastLeagueDivision = 1;
    }
    return result;
}

GuildCommandResult checkGuildName(Transaction& tx, const CheckGuildNameParams& asked) {
    checkName(tx, asked.guildName, guildOf(tx, tx.userId()));
    return {};
}

// ---- commands of those who come and go ----

CreateGuildResult create(Transaction& tx, const CreateGuildParams& asked) {
    requireUnlocked(tx);
    require(!tx.user().hasActiveGuild(), "USER_ALREADY_IN_GUILD");
    charge(tx.user(), CurrencyType::Premium, guildSetting(tx, "guildCreateCostPC"));
    Guild& guild = tx.open<Guild>(tx.newId());
    guild.info.id = guild.info.chatChannelId = guild.id;
    guild.info.createdTime = guild.countedUntil = tx.now();
    applySettings(tx, guild.info, asked.guildSettings);
    enterSeason(tx, guild, 1);
    admit(tx, guild, tx.userId(), GuildRole::PRESIDENT);
    planKnock(tx, guild, tx.now());
    conclude(tx, guild);
    return {{}, guild.id};
}

GuildInfoResult join(Transaction& tx, const GuildIdParams& asked) {
    requireUnlocked(tx);
    Guild& guild = openGuild(tx, asked.guildId);
    requireFit(tx, guild, tx.userId());
    require(guild.info.joinMode == JoinMode::PUBLIC, "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    admit(tx, guild, tx.userId());
    conclude(tx, guild);
    return guildInfo(tx, asked);
}

// He may have been removed a moment before.
Empty leave(Transaction& tx, const GuildIdParams& asked) {
    if (tx.user().guildUserData->activeGuild == asked.guildId) leaveGuild(tx, ownGuild(tx), tx.userId());
    return {};
}

GuildCommandResult apply(Transaction& tx, const GuildIdParams& asked) {
    requireUnlocked(tx);
    Guild& guild = openGuild(tx, asked.guildId);
    requireFit(tx, guild, tx.userId());
    require(guild.info.joinMode == JoinMode::PRIVATE, "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    require(!firstWhere(guild.info.applications, &Pending::userId, tx.userId()), "ALREADY_APPLIED");
    require(guild.info.applications.size() < mostApplications, "GUILD_FULL");
    noteApplication(tx, guild, tx.userId());
    conclude(tx, guild);
    return {};
}

GuildCommandResult answerInvitation(Transaction& tx, const ResolveGuildInvitationParams& asked) {
    Guild& guild = need(tx.find<Guild>(asked.guildId));
    need(firstWhere(guild.info.invitations, &Pending::userId, tx.userId()));
    if (asked.accepted) {
        requireUnlocked(tx);
        requireFit(tx, guild, tx.userId());
        tellChat<GuildUserAcceptedChatItem>(tx, guild, tx.userId());
        admit(tx, guild, tx.userId());
    } else {
        tellChat<GuildUserDeclinedChatItem>(tx, guild, tx.userId());
        dropRequests(tx, guild, tx.userId());
    }
    conclude(tx, guild);
    return {};
}

// Only what the club still has is remembered as dismissed.
GuildCommandResult dismiss(Transaction& tx, const DismissGuildMessageParams& asked) {
    OrderedSet<std::string>& dismissed = tx.user().guildUserData->dismissedMessages;
    const OrderedSet<std::string> before = std::exchange(dismissed, {});
    for (const auto& message : ownGuild(tx).info.messages) {
        if (message->id == asked.messageId || before.contains(message->id)) dismissed.insert(message->id);
    }
    return {};
}

// ---- commands of officers ----

GuildCommandResult modify(Transaction& tx, const ModifyGuildSettingsParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canEditGuildSettings);
    require(guild.id == asked.guildId, "PERMISSION_DENIED");
    applySettings(tx, guild.info, asked.guildSettings);
    conclude(tx, guild);
    return {};
}

// An applicant who has found another club meanwhile is just forgotten.
GuildCommandResult answerApplication(Transaction& tx, const ResolveGuildApplicationParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canAcceptJoinRequests);
    need(firstWhere(guild.info.applications, &Pending::userId, asked.userId));
    if (asked.accepted && guildOf(tx, asked.userId).empty()) {
        require(!isFullFor(tx, guild.info, asked.userId), "GUILD_FULL");
        admit(tx, guild, asked.userId);
    } else {
        dropRequests(tx, guild, asked.userId);
    }
    conclude(tx, guild);
    return {};
}

// An invitation lifts a ban. A person may get one while he is in another club; a computer player stays where he is.
GuildCommandResult invite(Transaction& tx, const GuildUserParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canInviteMembers);
    require(!isFullFor(tx, guild.info, asked.userId), "GUILD_FULL");
    require(divisionOf(tx, asked.userId) >= guild.info.minimumJoinDivisionId,
            "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
    User* const person = tx.findUser(asked.userId);
    require(person || guildOf(tx, asked.userId).empty(), "USER_DISABLED_INVITATIONS");
    require(!guild.info.getGuildMember(asked.userId), "USER_ALREADY_IN_GUILD");
    require(!firstWhere(guild.info.invitations, &Pending::userId, asked.userId), "ALREADY_INVITED");
    require(std::ssize(guild.info.invitations) < guildRules(tx).mostInvitations, "GUILD_AT_MAX_INVITATIONS");
    std::erase(guild.info.kickedMembers, asked.userId);
    guild.info.invitations.push_back({asked.userId, expiry(tx)});
    if (person) {
        person->guildUserData->invitations.push_back(
            {{guild.id, expiry(tx), tx.now()}, tx.userId(), memberOf(guild, tx.userId()).role});
    } else {
        planErrand(tx, guild, Task::acceptInvitation, guildRules(tx).answersAfter.toDuration(), asked.userId);
    }
    tellChat<GuildUserInvitedChatItem>(tx, guild, asked.userId);
    conclude(tx, guild);
    return {};
}

// Roles below one's own, for members below oneself. A president who names another one becomes a captain.
GuildCommandResult updateRole(Transaction& tx, const UpdateGuildMemberRoleParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canChangeMemberRole);
    Member &own = memberOf(guild, tx.userId()), &target = memberOf(guild, asked.targetUserId);
    const bool handsOver = own.role == GuildRole::PRESIDENT && asked.newRole == GuildRole::PRESIDENT;
    require(target.role < own.role && asked.newRole >= GuildRole::MEMBER && (asked.newRole < own.role || handsOver),
            "PERMISSION_DENIED");
    if (target.role != asked.newRole) changeRole(tx, guild, target, asked.newRole);
    if (handsOver) changeRole(tx, guild, own, GuildRole::CAPTAIN);
    conclude(tx, guild);
    return {};
}

GuildCommandResult kick(Transaction& tx, const GuildUserParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canKickMember);
    const Member own = memberOf(guild, tx.userId()), target = memberOf(guild, asked.userId);
    require(target.role < own.role, "PERMISSION_DENIED");
    release(tx, guild, target);
    guild.info.kickedMembers.push_back(target.userId);
    tellChat<GuildUserKickedChatItem>(tx, guild, target.userId);
    if (User* const person = tx.findUser(target.userId)) {
        auto& notice = addMessage<GuildInfo::GuildUserKickMessage>(tx, person->guildUserData->messages);
        notice.guildId = guild.id;
        notice.kickingMemberId = own.userId;
        notice.kickingMemberRole = own.role;
    }
    conclude(tx, guild);
    return {};
}

GuildCommandResult announce(Transaction& tx, const SendGuildMessageParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canSendGuildMessages);
    require(!isBlank(asked.messageBody) && isPlainText(asked.messageBody, longestText), "INVALID_REQUEST");
    addAnnouncement(tx, guild, tx.userId(), asked.messageBody);
    conclude(tx, guild);
    return {};
}

// ---- what the other features ask and tell ----

void allowChat(Transaction& tx, const ChatChannelAsked& event) {
    if (tx.user().guildUserData->activeGuild == event.channelId) event.right = ChatRight::text;
}

void addToSocialInfo(Transaction& tx, const ComputerInfoAsked& event) {
    event.info.guildId = guildOf(tx, event.userId);
}

void addToSummary(Transaction& tx, const SummaryAsked& event) {
    event.summary.guildId = guildOf(tx, event.user.id);
    event.summary.allowGuildInvitations = !Population::isComputer(event.user.id) || event.summary.guildId.empty();
}

void dropOldNotices(Transaction& tx, const UserLoaded& event) {
    std::erase_if(event.user.guildUserData->messages,
                  [&](const auto& notice) { return notice->expiresAt <= tx.now(); });
}

void forgetUser(Transaction& tx, const UserDeleted& event) {
    withdrawEverywhere(tx, event.user, "");
    if (Guild* const guild = tx.find<Guild>(guildOf(tx, event.user.id))) leaveGuild(tx, *guild, event.user.id);
}

void joinPresetGuild(Transaction& tx, const PresetApplied& event) {
    const std::string* const guildId = guildRules(tx).presetGuilds.find(event.name);
    if (!guildId) return;
    Guild& guild = openGuild(tx, *guildId);
    if (!obstacleTo(tx, guild, event.user.id)) admit(tx, guild, event.user.id, GuildRole::CAPTAIN);
    conclude(tx, guild);
}

}  // namespace

void addGuilds(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<GuildsData>();
    const CommandRules withPicture{.longestParams = 2 * largestPicture};
    routes.command<GetOpenGuildsCommand>(search);
    routes.command<GetGuildInfoCommand>(guildInfo);
    routes.command<GetGuildSummariesCommand>(summaries);
    routes.command<CheckGuildNameCommand>(checkGuildName);
    routes.command<CreateGuildCommand>(create, withPicture);
    routes.command<JoinGuildCommand>(join);
    routes.command<LeaveGuildCommand>(leave);
    routes.command<SubmitGuildApplicationCommand>(apply);
    routes.command<ResolveGuildInvitationCommand>(answerInvitation);
    routes.command<DismissGuildMessageCommand>(dismiss);
    routes.command<ModifyGuildSettingsCommand>(modify, withPicture);
    routes.command<ResolveGuildApplicationCommand>(answerApplication);
    routes.command<InviteToGuildCommand>(invite);
    routes.command<UpdateGuildMemberRoleCommand>(updateRole);
    routes.command<KickGuildMemberCommand>(kick);
    routes.command<SendGuildMessageCommand>(announce);
    routes.due<Guild>(runErrands);
    routes.on<ChatChannelAsked>(allowChat);
    routes.on<ComputerInfoAsked>(addToSocialInfo);
    routes.on<SummaryAsked>(addToSummary);
    routes.on<UserLoaded>(dropOldNotices);
    routes.on<UserDeleted>(forgetUser);
    routes.on<PresetApplied>(joinPresetGuild);
}

}  // namespace server
