/*
 * Keeps both sides of a club membership in step: the Guild holds members, requests and messages,
 * and a person's guildUserData holds his own club and requests. A computer player has no such
 * data; his club follows from his number unless a ComputerMembership says otherwise. admit and
 * release change a membership, dropRequests clears requests on both sides, and conclude comes
 * after such changes: it dissolves a club that is no longer needed, or sets its next due time and
 * announces the change. A computer club is worked out anew until openGuild stores it, and
 * dissolving takes only the stored copy away.
 */
#include "server/features/GuildMembers.h"

#include "engine/types/TypeDescription.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "server/catalogue/Population.h"

namespace server {

namespace {

using Member = GuildInfo::GuildMember;
using Pending = GuildInfo::PendingMembership;
using Task = Guild::Errand::Task;

constexpr std::size_t announcementsKept = 20;
constexpr int greeters = 2;

// The club of a computer player who isn't in that of his number; empty if he is in none.
struct ComputerMembership {
    static constexpr const char* kind = "computerMembership";
    std::string id, guildId;

    static void describe(TypeDescription<ComputerMembership>& type) {
        type.field("id", &ComputerMembership::id).field("guildId", &ComputerMembership::guildId);
    }
};

// Notes a computer player's club, if it isn't the one that follows from his number.
void settle(Transaction& tx, const std::string& userId, const std::string& guildId) {
    // A record exists only for exceptions: if the club is the one of his number, the record goes
    // again, and guildOf finds the same club without it.
    ComputerMembership& membership = tx.open<ComputerMembership>(userId);
    membership.guildId = guildId;
    if (guildId == homeGuildOf(guildRules(tx), userId)) tx.remove(membership);
}

void dissolve(Transaction& tx, Guild& guild) {
    for (const Pending& request : requestsOf(guild)) dropRequests(tx, guild, request.userId);
    if (const std::optional<Guild> computer = computerGuild(tx, guild.id)) {
        // From now on the computed club counts again. Its own members who are in no club come back
        // to it, while one who has joined another stays there.
        for (const Member& member : computer->info.members) {
            if (guildOf(tx, member.userId).empty()) settle(tx, member.userId, guild.id);
        }
    } else {
        // An empty club must be noted here. Without a record guildOf would put them in the clubs
        // of their numbers.
        for (const std::string& id : computerMembers(guild)) settle(tx, id, "");
        withdrawFromSeason(tx, guild);
        deleteChat(tx, guild.info.chatChannelId);
        tx.database().run("DELETE FROM pictures WHERE owner = ?", {guild.id});
    }
    // Last, since the steps above still read the guild.
    tx.remove(guild);
}

// To the person of the highest role, and among equals to the one who came first; without persons to a computer player.
void passPresidency(Transaction& tx, Guild& guild) {
    if (guild.info.members.empty()) return;
    const auto standing = [](const Member& member) {
        // Pairs compare their first part first, so any person outranks any computer player, and
        // roles decide only within each group. max_element takes the first among equals, and admit
        // adds members at the end.
        return std::pair(!Population::isComputer(member.userId), member.role);
    };
    changeRole(tx, guild, *std::ranges::max_element(guild.info.members, {}, standing), GuildRole::PRESIDENT);
}

// The computer player of the lowest role goes, and among equals the one who has earned least this season.
void makeRoom(Transaction& tx, Guild& guild) {
    const auto worth = [&](const std::string& id) {
        return std::pair(guild.info.getGuildMemberRole(id), guild.info.getActiveLeaguePointsForUser(id));
    };
    // Relies on the caller having asked obstacleTo: a full club then has a computer player to
    // spare, because isFullFor turns a person away only when persons alone fill it. Without one,
    // min_element would have nothing to point to.
    while (std::ssize(guild.info.members) >= guildSetting(tx, "guildMaxMembers")) {
        const std::vector<std::string> computers = computerMembers(guild);
        // Refers to the copied ids, not to the member list, so it stays valid while release takes
        // him out.
        const std::string& least = *std::ranges::min_element(computers, {}, worth);
        tellChat<GuildUserLeftChatItem>(tx, guild, least);
        release(tx, guild, memberOf(guild, least));
    }
}

}  // namespace

// ---- who is who ----

std::string guildOf(Transaction& tx, const std::string& userId) {
    if (const User* const user = tx.findUser(userId)) return user->guildUserData->activeGuild.value_or("");
    const auto* const joined = tx.find<ComputerMembership>(userId);
    return joined ? joined->guildId : homeGuildOf(guildRules(tx), userId);
}

int divisionOfPlayer(Transaction& tx, const std::string& userId) {
    const ComputerPlayer* const computer = tx.catalogue().population().find(userId);
    return computer ? computer->division : tx.user(userId).leagueUserData->maxDivisionIdReached;
}

// The reference points into the member list, so it doesn't outlast a change to that list.
Member& memberOf(Guild& guild, const std::string& userId) {
    return need(firstWhere(guild.info.members, &Member::userId, userId), "NOT_IN_GUILD");
}

std::vector<std::string> computerMembers(const Guild& guild) {
    std::vector<std::string> ids;
    for (const Member& member : guild.info.members) {
        if (Population::isComputer(member.userId)) ids.push_back(member.userId);
    }
    return ids;
}

bool isFullFor(Transaction& tx, const GuildInfo& guild, const std::string& userId) {
    // A person can take a computer player's place, but not the other way round. With a limit of
    // 50, a club of 45 persons and 5 computer players is full for a computer player and open to a
    // person, for whom makeRoom sends one away.
    const std::size_t taken = Population::isComputer(userId) ? guild.members.size() : personsOf(guild).size();
    return std::cmp_greater_equal(taken, guildSetting(tx, "guildMaxMembers"));
}

// Gives the code of the first obstacle found, or nullptr if he may join, so callers can use it as
// a condition.
const char* obstacleTo(Transaction& tx, const Guild& guild, const std::string& userId) {
    if (!guildOf(tx, userId).empty()) return "USER_ALREADY_IN_GUILD";
    if (isFullFor(tx, guild.info, userId)) return "GUILD_FULL";
    if (divisionOfPlayer(tx, userId) < guild.info.minimumJoinDivisionId)
        return "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT";
    return holds(guild.info.kickedMembers, userId) ? "CANNOT_JOIN_GUILD_KICKED" : nullptr;
}

// ---- how he comes and goes ----

Guild& openGuild(Transaction& tx, const std::string& id) {
    if (Guild* const stored = tx.find<Guild>(id)) return *stored;
    const Guild computer = need(computerGuild(tx, id));
    // Stored from here on, so that changes last. The first announcement is signed by the first
    // member, so a computer club needs at least one.
    Guild& guild = tx.open<Guild>(id) = computer;
    takeUpSeasons(tx, guild);
    addAnnouncement(tx, guild, guild.info.members.front().userId, guildRules(tx).notice);
    return guild;
}

void noteApplication(Transaction& tx, Guild& guild, const std::string& userId) {
    guild.info.applications.push_back({userId, requestExpiry(tx)});
    addMessage<GuildInfo::GuildApplicationMessage>(tx, guild.info.messages).applicantId = userId;
    // A person also keeps the application in his own data, which withdrawEverywhere goes by. A
    // computer player has no User, so the club's side is all there is.
    if (User* const user = tx.findUser(userId))
        user->guildUserData->applications.push_back({guild.id, requestExpiry(tx), tx.now()});
    const auto isOfficer = [&](const std::string& id) { return memberOf(guild, id).canAcceptJoinRequests(); };
    // If no person here may accept, the computer players answer after a while. This also holds for
    // a club without persons, as none_of is true for an empty list.
    if (std::ranges::none_of(personsOf(guild.info), isOfficer))
        planErrand(tx, guild, Task::acceptApplication, guildRules(tx).acceptsAfter.toDuration(), userId);
}

std::vector<Pending> requestsOf(const Guild& guild) {
    // A copy of both lists, so callers can drop requests while they go through it.
    std::vector<Pending> requests = guild.info.applications;
    requests.insert(requests.end(), guild.info.invitations.begin(), guild.info.invitations.end());
    return requests;
}

void dropRequests(Transaction& tx, Guild& guild, const std::string& userId) {
    // Clears each trace of his requests to this club: both lists, the message about the
    // application, and his own notes if he is a person. Where there is none, nothing happens.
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

void withdrawEverywhere(Transaction& tx, const User& user, const std::string& exceptGuildId) {
    // The ids are gathered first, because dropRequests erases from the very lists of the user that
    // are read here.
    std::vector<std::string> guildIds;
    for (const auto& application : user.guildUserData->applications) guildIds.push_back(application.guildId);
    for (const auto& invitation : user.guildUserData->invitations) guildIds.push_back(invitation.guildId);
    for (const std::string& id : guildIds) {
        Guild* const other = id == exceptGuildId ? nullptr : tx.find<Guild>(id);
        if (!other) continue;
        dropRequests(tx, *other, user.id);
        // Needed for each club touched: its due time may change, and a computer club stored only
        // because of this application is dissolved.
        conclude(tx, *other);
    }
}

void admit(Transaction& tx, Guild& guild, const std::string& userId, GuildRole role) {
    // Brought up to date before anything changes, since makeRoom compares the points of this
    // season.
    countComputerPoints(guildRules(tx), guild, tx.now());
    makeRoom(tx, guild);
    dropRequests(tx, guild, userId);
    // Someone who returns must not stand among members and former members at once.
    std::erase_if(guild.info.formerMembers, [&](const Member& former) { return former.userId == userId; });
    guild.info.members.push_back({userId, role});
    tellChat<GuildUserJoinedChatItem>(tx, guild, userId);
    User* const user = tx.findUser(userId);
    // For a computer player the note of his club is all that remains to be done. The rest concerns
    // a person's own data and his welcome.
    if (!user) return settle(tx, userId, guild.id);
    withdrawEverywhere(tx, *user, guild.id);
    user->guildUserData->activeGuild = guild.id;
    noteSeason(*user, guild);
    std::erase_if(guild.errands, [&](const Guild::Errand& errand) {
        return errand.task == Task::greet && errand.userId == userId;  // he has been here a moment ago
    });
    // The waits grow with the square of the turn: if answersAfter is 30 seconds, the greetings
    // come after 30 seconds and after 2 minutes.
    for (int turn = 1; turn <= greeters; ++turn)
        planErrand(tx, guild, Task::greet, guildRules(tx).answersAfter.toDuration() * (turn * turn), userId);
}

void changeRole(Transaction& tx, Guild& guild, Member& member, GuildRole role) {
    GuildUserRoleChangedChatItem line;
    // Changes the role and keeps the old one for the chat line in one step. The member must be the
    // one in the club's list, not a copy, or the new role is lost.
    line.oldRole = std::exchange(member.role, role);
    line.newRole = role;
    tellChat(tx, guild, member.userId, line);
}

// Takes the member by value: callers pass a reference from memberOf, and the erase below would
// leave it pointing at someone else or nothing, while his role and id are still needed.
void release(Transaction& tx, Guild& guild, Member member) {
    countComputerPoints(guildRules(tx), guild, tx.now());
    std::erase_if(guild.info.members, [&](const Member& other) { return other.userId == member.userId; });
    // Whoever has earned points here stays on record. A person among the former members also keeps
    // a computer club stored, as conclude checks.
    if (guild.info.getAllLeaguePointsForUser(member.userId) > 0) guild.info.formerMembers.push_back(member);
    // After the erase, so that the one who leaves can't be chosen as his own successor.
    if (member.role == GuildRole::PRESIDENT) passPresidency(tx, guild);
    User* const user = tx.findUser(member.userId);
    if (!user) return settle(tx, member.userId, "");
    stopListening(tx, user->id, guild.info.chatChannelId);
    user->guildUserData->activeGuild.reset();
    user->guildUserData->dismissedMessages.clear();
    user->guildUserData->guildRecords[guild.id].activeGuildLeagueSeasonId.clear();
    // Rewards for a finished guild season that he hasn't claimed are lost when he leaves.
    std::erase_if(user->rewards->rewardsToClaim,
                  [](const auto& grant) { return grant->reason == GrantReason::guildSeasonComplete; });
}

void conclude(Transaction& tx, Guild& guild) {
    const auto isPerson = [](const Member& member) { return !Population::isComputer(member.userId); };
    // A computer club without persons stays stored while an application waits or a person is among
    // its former members. A person's club has no such reprieve.
    const bool isRemembered =
        Population::isComputer(guild.id) &&
        (!guild.info.applications.empty() || std::ranges::any_of(guild.info.formerMembers, isPerson));
    // The guild is removed here, so callers must not use it after conclude.
    if (personsOf(guild.info).empty() && !isRemembered) return dissolve(tx, guild);
    // The earliest of all errands and expiries becomes the due time, when runErrands deals with
    // it: an errand at 10:00, a request ending at 9:30 and a message ending at 12:00 give 9:30.
    // With nothing to wait for, there is none.
    Instant next = Instant::latest();
    for (const Guild::Errand& errand : guild.errands) next = std::min(next, errand.at);
    for (const Pending& request : requestsOf(guild)) next = std::min(next, request.expiresAt);
    for (const auto& message : guild.info.messages) next = std::min(next, message->expiresAt);
    guild.due = next == Instant::latest() ? std::nullopt : std::optional(next);
    announceChange(tx, guild);
}

// ---- what is written to him ----

Instant requestExpiry(Transaction& tx) { return tx.now() + guildRules(tx).requestsLast.toDuration(); }

void addAnnouncement(Transaction& tx, Guild& guild, const std::string& senderId, const std::string& text) {
    auto& messages = guild.info.messages;
    auto& announcement = addMessage<GuildInfo::GuildMessage>(tx, messages);
    announcement.senderId = senderId;
    announcement.messageBody = text;
    // The list mixes kinds of messages, and the cast gives null for those that aren't a
    // GuildMessage, so they neither count towards the limit nor get erased for it.
    const auto isAnnouncement = [](const auto& message) {
        return dynamic_cast<GuildInfo::GuildMessage*>(message.get());
    };
    // One is added at a time, so erasing one is enough to keep the limit.
    if (std::cmp_greater(std::ranges::count_if(messages, isAnnouncement), announcementsKept))
        messages.erase(std::ranges::find_if(messages, isAnnouncement));
}

}  // namespace server
