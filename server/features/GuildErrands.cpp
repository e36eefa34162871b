// What computer players do for a club: they join a person's club, answer invitations and applications, and greet
// newcomers.
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "server/catalogue/Population.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/GuildMembers.h"
#include "server/features/Profiles.h"

namespace server {

namespace {

using JoinMode = GuildSettings::GuildJoinMode;
using Pending = GuildInfo::PendingMembership;
using Task = Guild::Errand::Task;

// Whether one has come. They leave the last places to persons.
bool knock(Transaction& tx, Guild& guild) {
    const GuildsData& rules = guildRules(tx);
    if (guild.info.joinMode == JoinMode::CLOSED || std::ssize(guild.info.members) >= rules.members.at(1)) return false;
    if (std::ssize(guild.info.applications) >= rules.applicants.mostWaiting) return false;
    // The player drawn may be barred, say by his division or an earlier kick, or may have a
    // request here already, so another is drawn. After twenty tries nobody comes, which keeps the
    // loop finite.
    for (int tries = 0; tries < 20; ++tries) {
        const std::string id = anyFreePlayer(tx);
        if (obstacleTo(tx, guild, id) || guild.info.isUserMembershipPending(id)) continue;
        guild.info.joinMode == JoinMode::PUBLIC ? admit(tx, guild, id) : noteApplication(tx, guild, id);
        return true;
    }
    return false;
}

// With words that he hasn't read there yet.
void greet(Transaction& tx, const Guild& guild, const std::string& newcomerId) {
    const std::vector<std::string> members = computerMembers(guild);
    if (members.empty() || !guild.info.getGuildMember(newcomerId)) return;
    constexpr std::string_view blank = "{name}";
    // The greetings are JSON text, so the name goes in escaped as JSON, without its outer quotes:
    // a quotation mark in a name becomes \" and the text stays readable as JSON.
    const std::string quoted = toJson(socialInfoOf(tx, newcomerId).name), name = quoted.substr(1, quoted.size() - 2);
    std::vector<std::string> greetings = guildRules(tx).greetings;  // in every language, as JSON
    for (std::string& words : greetings) {
        // The search goes on behind the inserted name, so a player whose name contains {name}
        // causes no endless replacing.
        for (std::size_t at = 0; (at = words.find(blank, at)) != words.npos; at += name.size())
            words.replace(at, blank.size(), name);
    }
    // Compared only now, with the name filled in, since that is how the words would stand in the
    // chat.
    std::erase_if(greetings, [&](const std::string& words) { return isInNews(tx, guild.info.chatChannelId, words); });
    if (greetings.empty()) return;
    postToChat(tx, guild.info.chatChannelId, pickOne(tx.random(), members),
               ChatMessage(pickOne(tx.random(), greetings)), ChatLine::news);
}

// Between the request and this errand he may have withdrawn it, or joined another club. Without a
// request nothing happens; with an obstacle the request is dropped.
void agree(Transaction& tx, Guild& guild, const std::string& userId) {
    if (!guild.info.isUserMembershipPending(userId)) return;
    obstacleTo(tx, guild, userId) ? dropRequests(tx, guild, userId) : admit(tx, guild, userId);
}

void runErrands(Transaction& tx, Guild& guild) {
    // The list is emptied first, so that errands planned along the way go into a fresh one and
    // don't disturb this loop. Those not yet due are put back.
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
    // Comes last, as it works out the next due time from the lists changed above and may dissolve
    // the club.
    conclude(tx, guild);
}

}  // namespace

// Only adds to the list. The errand counts towards guild.due when conclude next runs.
void planErrand(Transaction& tx, Guild& guild, Task task, Duration after, const std::string& userId) {
    guild.errands.push_back({tx.now() + after, task, userId});
}

void planKnock(Transaction& tx, Guild& guild, Instant from) {
    const GuildsData::Applicants& rules = guildRules(tx).applicants;
    const bool isSmall = std::ssize(guild.info.members) < rules.upToMembers;
    // Below upToMembers the interval is rules.every, from there on rules.thenEvery.
    guild.errands.push_back({from + (isSmall ? rules.every : rules.thenEvery).toDuration(), Task::knock});
}

void addGuildErrands(Routes& routes) { routes.due<Guild>(runErrands); }

}  // namespace server
