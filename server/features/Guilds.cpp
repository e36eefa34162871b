// The commands of clubs: finding, founding, joining and running one. Every change checks the caller's role.
#include "engine/data/Culture.h"
#include "engine/data/Utf.h"
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildTopic.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/StockClubLogo.h"
#include "game/online/models/UserSummary.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Chat.h"
#include "server/features/Features.h"
#include "server/features/GuildMembers.h"
#include "server/features/Profiles.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

using Member = GuildInfo::GuildMember;
using Pending = GuildInfo::PendingMembership;
using JoinMode = GuildSettings::GuildJoinMode;
using Task = Guild::Errand::Task;

constexpr std::size_t shortestName = 3, longestName = 20, longestText = 140;
constexpr std::size_t mostFound = 50, mostIdsAtOnce = 100, mostApplications = 50;

// The reference is to the stored club itself, so what a command changes through it is changed in
// the transaction. A caller without a club is refused here.
Guild& ownGuild(Transaction& tx) { return need(tx.find<Guild>(guildOf(tx, tx.userId())), "NOT_IN_GUILD"); }

// The caller's club, if his role there has that right.
Guild& guildWhereCaller(Transaction& tx, bool (Member::*may)() const) {
    Guild& guild = ownGuild(tx);
    // The right is passed as a pointer to one of Member's own tests, such as canKickMember, so
    // which role may do what is decided there and not in the commands.
    require((memberOf(guild, tx.userId()).*may)(), "PERMISSION_DENIED");
    return guild;
}

void leaveGuild(Transaction& tx, Guild& guild, const std::string& userId) {
    tellChat<GuildUserLeftChatItem>(tx, guild, userId);
    release(tx, guild, memberOf(guild, userId));
    // As in the other commands that change a club, conclude comes after the last change.
    conclude(tx, guild);
}

void requireFit(Transaction& tx, const Guild& guild, const std::string& userId) {
    // obstacleTo gives null if he may come in, or else the code of the refusal. joinPresetGuild
    // asks it directly, because there an obstacle must not end the whole request.
    if (const char* const obstacle = obstacleTo(tx, guild, userId)) throw Refusal(obstacle);
}

void requireUnlocked(Transaction& tx) { require(isUnlocked(tx, tx.user(), CueSchoolUnlock::Guild), "FEATURE_LOCKED"); }

// ---- settings ----

void checkName(Transaction& tx, const std::string& name, const std::string& ownId = "") {
    // Length is counted in UTF-16 units, so a character outside the basic plane, as most emoji
    // are, takes two of the 20.
    const std::size_t length = utf16Length(name);
    require(length >= shortestName && length <= longestName && !name.starts_with(' ') && !name.ends_with(' ') &&
                oneLine(name) == name,
            "INVALID_NAME");
    require(isDecent(name), "INVALID_PROFANE");
    // This comes last because it builds every club, those of computer players included, to compare
    // the names. The club's own id is passed over, so that it can change just the case of its
    // letters.
    for (const GuildInfo& other : presentGuilds(tx))
        require(other.id == ownId || !equalIgnoringCase(other.name, name), "NAME_TAKEN");
}

// Settings that name no picture keep the one that the club has.
void changeLogo(Transaction& tx, GuildInfo& guild, const GuildSettings& settings) {
    const auto* const stock = tx.catalogue().global().stockClubLogos.find(settings.stockLogoId);
    // Three things pass: the id of a known logo, none at all, and the default's id, which needn't
    // be in the catalogue.
    require(stock || settings.stockLogoId.empty() || settings.stockLogoId == StockClubLogo::defaultId, "INVALID_IMAGE");
    // A new club has no logo to keep, so it goes on and gets the default one.
    if (!settings.logoBytes && settings.stockLogoId.empty() && !guild.logo.empty()) return;
    // Pictures are held under the club's id, so the old one has to go before the new one is
    // stored; afterwards this would delete both. It also clears an uploaded picture when a stock
    // logo takes its place.
    tx.database().run("DELETE FROM pictures WHERE owner = ?", {guild.id});
    guild.logo = settings.logoBytes ? storePicture(tx, guild.id, *settings.logoBytes)
                                    : stockLogoUrl(stock ? (*stock)->baseUrl : StockClubLogo::defaultBaseUrl);
}

void applySettings(Transaction& tx, GuildInfo& guild, const GuildSettings& settings) {
    const int division = settings.minimumJoinDivisionId;
    const std::string description = oneLine(settings.description);
    // An unchanged name isn't checked again, which spares the walk through all clubs. The second
    // condition is for a club being founded: its name is still empty, and an empty name in the
    // settings would otherwise count as unchanged and slip past the check.
    if (settings.name != guild.name || guild.name.empty()) checkName(tx, settings.name, guild.id);
    // An enum can hold a number that none of its names has, so the join mode is checked against
    // both ends. The lowest division runs from 1 to the number of league divisions.
    require(utf16Length(description) <= longestText && holds(clubLocations(), settings.location) &&
                settings.joinMode >= JoinMode::PUBLIC && settings.joinMode <= JoinMode::CLOSED && division >= 1 &&
                division <= std::ssize(tx.catalogue().global().leagueDivisions),
            "INVALID_REQUEST");
    require(isDecent(description), "INVALID_PROFANE");
    guild.name = settings.name;
    guild.description = literal(description);
    guild.location = settings.location;
    guild.joinMode = settings.joinMode;
    guild.minimumJoinDivisionId = division;
    changeLogo(tx, guild, settings);
}

// ---- commands that read ----

std::shared_ptr<GuildSummary> summaryOf(const GuildInfo& guild) {
    // The club must have a running season. The values below go by position, and several neighbours
    // have the same type: swapping the two divisions, for instance, would still compile.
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
    // An empty search text is found in any name, so without one this line turns nobody away.
    if (toLower(guild.name).find(toLower(terms.name)) == std::string::npos) return false;
    // Asking for clubs by invitation leaves only PRIVATE ones, so a CLOSED club isn't found then,
    // even by its name.
    if (terms.inviteOnly ? guild.joinMode != JoinMode::PRIVATE
                         : guild.joinMode == JoinMode::CLOSED && terms.name.empty())
        return false;
    if (terms.checkQualifications && divisionOfPlayer(tx, tx.userId()) < guild.minimumJoinDivisionId) return false;
    // Whether a club is full is asked for this caller, not in general.
    return (terms.location.empty() || guild.location == terms.location) &&
           guild.lastLeagueDivision >= terms.minimumLastLeagueDivision &&
           (terms.includeFull || !isFullFor(tx, guild, tx.userId()));
}

// Clubs with persons come first, then those of the highest divisions.
GetOpenGuildsResult search(Transaction& tx, const GetOpenGuildsParams& asked) {
    if (utf16Length(asked.terms.name) > longestName) return {};  // no club has such a name
    std::vector<GuildInfo> found = presentGuilds(tx);
    std::erase_if(found, [&](const GuildInfo& guild) { return !matches(tx, guild, asked.terms); });
    // Pairs compare by their first part, then the second: a club of division 2 with a person in it
    // comes before a computer club of division 7. Equal ones keep the order of presentGuilds.
    std::ranges::stable_sort(found, std::greater(), [](const GuildInfo& guild) {
        return std::pair(!personsOf(guild).empty(), guild.lastLeagueDivision);
    });
    // Cutting after sorting keeps the best 50. The minimum matters too: resize alone would fill 12
    // finds up with 38 blank clubs.
    found.resize(std::min(found.size(), mostFound));
    GetOpenGuildsResult result;
    std::ranges::transform(found, std::back_inserter(result.guilds), summaryOf);
    return result;
}

GuildInfoResult guildInfo(Transaction& tx, const GuildIdParams& asked) {
    const auto guild = std::make_shared<GuildInfo>(need(presentGuild(tx, asked.guildId)));
    // Requests, messages and bans are for members' eyes only. presentGuild hands out a copy, so
    // clearing them here leaves the club itself as it is.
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
        // Each id asked for gets an entry, also one whose club is gone or may not be read: the
        // client then has a name, a logo and valid divisions to show. An id given twice leads to
        // the same entry.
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
    // The same test that create and modify apply, with the caller's own club left out. Nothing is
    // reserved: someone else can still take the name before it is used.
    checkName(tx, asked.guildName, guildOf(tx, tx.userId()));
    return {};
}

// ---- commands of those who come and go ----

CreateGuildResult create(Transaction& tx, const CreateGuildParams& asked) {
    requireUnlocked(tx);
    require(!tx.user().hasActiveGuild(), "USER_ALREADY_IN_GUILD");
    charge(tx.user(), CurrencyType::Premium, guildSetting(tx, "guildCreateCostPC"));
    Guild& guild = tx.open<Guild>(tx.newId());
    // The chat channel bears the club's id, and allowChat relies on that when it compares a
    // channel with the caller's club.
    guild.info.id = guild.info.chatChannelId = guild.id;
    // Counting starts at the founding, so that computer players who come in later bring no points
    // from before the club existed.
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
    // The id may be that of a computer club that isn't stored, for which tx.find alone would give
    // nothing.
    Guild& guild = openGuild(tx, asked.guildId);
    // Standing before the check of the join mode, this decides which reason a player gets when
    // both would turn him away.
    requireFit(tx, guild, tx.userId());
    require(guild.info.joinMode == JoinMode::PUBLIC, "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    admit(tx, guild, tx.userId());
    conclude(tx, guild);
    // By now he is a member, so the answer contains what guildInfo keeps from outsiders.
    return guildInfo(tx, asked);
}

// He may have been removed a moment before.
Empty leave(Transaction& tx, const GuildIdParams& asked) {
    // The id is compared so that a late or repeated request for a former club does nothing,
    // instead of taking him out of the one he has joined since.
    if (tx.user().guildUserData->activeGuild == asked.guildId) leaveGuild(tx, ownGuild(tx), tx.userId());
    return {};
}

GuildCommandResult apply(Transaction& tx, const GuildIdParams& asked) {
    requireUnlocked(tx);
    Guild& guild = openGuild(tx, asked.guildId);
    requireFit(tx, guild, tx.userId());
    // The counterpart of join: a PUBLIC club is joined at once, a PRIVATE one is applied to, and a
    // CLOSED one takes neither.
    require(guild.info.joinMode == JoinMode::PRIVATE, "CANNOT_JOIN_GUILD_NOT_PUBLIC");
    require(!firstWhere(guild.info.applications, &Pending::userId, tx.userId()), "ALREADY_APPLIED");
    // The limit is on those waiting, not on members: with 50 applications open, the next is
    // refused with this code even if the club has room.
    require(guild.info.applications.size() < mostApplications, "GUILD_FULL");
    noteApplication(tx, guild, tx.userId());
    conclude(tx, guild);
    return {};
}

GuildCommandResult answerInvitation(Transaction& tx, const ResolveGuildInvitationParams& asked) {
    // Invitations lie in the club's stored record, and computerGuild makes none, so a club that
    // isn't stored can't have invited him.
    Guild& guild = need(tx.find<Guild>(asked.guildId));
    need(firstWhere(guild.info.invitations, &Pending::userId, tx.userId()));
    if (asked.accepted) {
        // Only accepting needs the feature and a fitting club; declining is open to whoever has
        // the invitation. The join mode isn't asked, so this way leads into a closed club too.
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
    // The set is emptied and built anew from the club's present messages, so it can't grow without
    // end. If a and b were dismissed and the club now has b, c and d, dismissing c leaves b and c.
    // An id that the club doesn't have adds nothing.
    const OrderedSet<std::string> before = std::exchange(dismissed, {});
    for (const auto& message : ownGuild(tx).info.messages) {
        if (message->id == asked.messageId || before.contains(message->id)) dismissed.insert(message->id);
    }
    return {};
}

// ---- commands of officers ----

GuildCommandResult modify(Transaction& tx, const ModifyGuildSettingsParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canEditGuildSettings);
    // The club comes from the caller, not from the request. Comparing the two keeps settings
    // written for a former club from landing on his present one.
    require(guild.id == asked.guildId, "PERMISSION_DENIED");
    applySettings(tx, guild.info, asked.guildSettings);
    conclude(tx, guild);
    return {};
}

// An applicant who has found another club meanwhile is just forgotten.
GuildCommandResult answerApplication(Transaction& tx, const ResolveGuildApplicationParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canAcceptJoinRequests);
    // The application must still be there: a second officer who answers it later is refused.
    need(firstWhere(guild.info.applications, &Pending::userId, asked.userId));
    if (asked.accepted && guildOf(tx, asked.userId).empty()) {
        // Room is needed only for accepting. When the club is full the refusal comes before any
        // change, so the application stays and can be accepted later.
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
    require(divisionOfPlayer(tx, asked.userId) >= guild.info.minimumJoinDivisionId,
            "USER_DOES_NOT_MEET_GUILD_DIVISION_REQUIREMENT");
    // There is no user record for a computer player, so null here leads to the rules and the kind
    // of answer meant for him.
    User* const person = tx.findUser(asked.userId);
    require(person || guildOf(tx, asked.userId).empty(), "USER_DISABLED_INVITATIONS");
    require(!guild.info.getGuildMember(asked.userId), "USER_ALREADY_IN_GUILD");
    require(!firstWhere(guild.info.invitations, &Pending::userId, asked.userId), "ALREADY_INVITED");
    // Checked before the new one is added: with a limit of 20, the twentieth still goes out while
    // 19 are open.
    require(std::ssize(guild.info.invitations) < guildRules(tx).mostInvitations, "GUILD_AT_MAX_INVITATIONS");
    std::erase(guild.info.kickedMembers, asked.userId);
    guild.info.invitations.push_back({asked.userId, requestExpiry(tx)});
    if (person) {
        // A person's invitation is held twice, in the club and in his own record, and both need an
        // entry. answerInvitation goes by the club's.
        person->guildUserData->invitations.push_back(
            {{guild.id, requestExpiry(tx), tx.now()}, tx.userId(), memberOf(guild, tx.userId()).role});
    } else {
        // A computer player sends no command, so his answer is planned as an errand of the club
        // for later.
        planErrand(tx, guild, Task::acceptInvitation, guildRules(tx).answersAfter.toDuration(), asked.userId);
    }
    tellChat<GuildUserInvitedChatItem>(tx, guild, asked.userId);
    conclude(tx, guild);
    return {};
}

// Roles below one's own, for members below oneself. A president who names another one becomes a captain.
GuildCommandResult updateRole(Transaction& tx, const UpdateGuildMemberRoleParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canChangeMemberRole);
    // These refer to the club's own list of members, so the changes of role below act on the club
    // itself.
    Member &own = memberOf(guild, tx.userId()), &target = memberOf(guild, asked.targetUserId);
    const bool handsOver = own.role == GuildRole::PRESIDENT && asked.newRole == GuildRole::PRESIDENT;
    // Roles are compared by the order of their enum, the president's being the highest. Nobody can
    // change his own role, since it isn't below itself, and a captain can't name another captain.
    // Only a president may give away a role as high as his own.
    require(target.role < own.role && asked.newRole >= GuildRole::MEMBER && (asked.newRole < own.role || handsOver),
            "PERMISSION_DENIED");
    if (target.role != asked.newRole) changeRole(tx, guild, target, asked.newRole);
    // handsOver was worked out before either role changed, and it must be: after this line the
    // caller is no longer president, and the test would come out differently.
    if (handsOver) changeRole(tx, guild, own, GuildRole::CAPTAIN);
    conclude(tx, guild);
    return {};
}

// For whoever doesn't go by himself: with the club he loses them.
void payOutSeasons(Transaction& tx, User& member) {
    // Goes through a copy, because claiming a reward may change the list it is taken from.
    for (const auto& grant : std::vector(member.rewards->rewardsToClaim))
        if (grant->reason == GrantReason::guildSeasonComplete) claim(tx, member, grant);
}

GuildCommandResult kick(Transaction& tx, const GuildUserParams& asked) {
    Guild& guild = guildWhereCaller(tx, &Member::canKickMember);
    // Copies, unlike the references in updateRole: release takes the target out of the list of
    // members, and both are still read after that.
    const Member own = memberOf(guild, tx.userId()), target = memberOf(guild, asked.userId);
    require(target.role < own.role, "PERMISSION_DENIED");
    User* const person = tx.findUser(target.userId);
    // This has to come before release, while the rewards of his seasons are still his to claim.
    if (person) payOutSeasons(tx, *person);
    release(tx, guild, target);
    // The ban stays until invite removes it from this list.
    guild.info.kickedMembers.push_back(target.userId);
    tellChat<GuildUserKickedChatItem>(tx, guild, target.userId);
    // Only a person has a record in which to find the notice; for a computer player the line in
    // the chat is all.
    if (person) {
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
    const std::string text = oneLine(asked.messageBody);
    // Measured on the text as joined into one line: 140 units pass, 141 don't.
    require(!isBlank(text) && utf16Length(text) <= longestText, "INVALID_REQUEST");
    addAnnouncement(tx, guild, tx.userId(), literal(text));
    conclude(tx, guild);
    return {};
}

// ---- what the other features ask and tell ----

void allowChat(Transaction& tx, const ChatChannelAsked& event) {
    // Sets a right only for the caller's own club. For other channels the event is left as it
    // came, so that whoever else answers it can decide.
    if (tx.user().guildUserData->activeGuild == event.channelId) event.right = ChatRight::text;
}

void addToSocialInfo(Transaction& tx, const ComputerInfoAsked& event) {
    event.info.guildId = guildOf(tx, event.userId);
}

void addToSummary(Transaction& tx, const SummaryAsked& event) {
    event.summary.guildId = guildOf(tx, event.user.id);
    // The same rule as in invite: a person can be asked even while he has a club, a computer
    // player only while he has none.
    event.summary.allowGuildInvitations = !Population::isComputer(event.user.id) || event.summary.guildId.empty();
}

void dropOldNotices(Transaction& tx, const UserLoaded& event) {
    // Notices, such as that of a kick, are cleared when the user is loaded; one that expires at
    // this very moment goes too.
    std::erase_if(event.user.guildUserData->messages,
                  [&](const auto& notice) { return notice->expiresAt <= tx.now(); });
}

void forgetUser(Transaction& tx, const UserDeleted& event) {
    // The user is the event's and needn't be the caller, so his id is passed on throughout. Having
    // no club is no error here: the next line then does nothing.
    withdrawEverywhere(tx, event.user);
    if (Guild* const guild = tx.find<Guild>(guildOf(tx, event.user.id))) leaveGuild(tx, *guild, event.user.id);
}

// Whatever has changed in his club while he was cut, he fetches it once.
void onPresence(Transaction& tx, const PresenceChanged& event) {
    // Other changes of presence end here. announceChange passes over members who are offline, and
    // this one message makes up for however many he has missed.
    const User* const user = event.presence == Presence::resumed ? tx.findUser(event.userId) : nullptr;
    if (!user || !user->hasActiveGuild()) return;
    GuildUpdatedMessage message;
    message.guildId = *user->guildUserData->activeGuild;
    tx.send(user->id, "guild", message);
}

void joinPresetGuild(Transaction& tx, const PresetApplied& event) {
    // Most rules of join don't apply: a preset that isn't listed does nothing, the join mode isn't
    // asked, and an obstacle just leaves him outside.
    const std::string* const guildId = guildRules(tx).presetGuilds.find(event.name);
    if (!guildId) return;
    Guild& guild = openGuild(tx, *guildId);
    if (!obstacleTo(tx, guild, event.user.id)) admit(tx, guild, event.user.id, GuildRole::CAPTAIN);
    conclude(tx, guild);
}

}  // namespace

void addGuilds(Routes& routes, const Catalogue& catalogue) {
    // The result isn't used: the call asks for the rules of clubs while the routes are set up,
    // before a command needs them.
    catalogue.data<GuildsData>();
    // For the two commands whose settings can carry a logo. Twice the largest picture leaves room
    // for the other settings beside it.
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
    // From here on the handlers answer events that other features raise, not commands of a client.
    routes.on<ChatChannelAsked>(allowChat);
    routes.on<ComputerInfoAsked>(addToSocialInfo);
    routes.on<SummaryAsked>(addToSummary);
    routes.on<UserLoaded>(dropOldNotices);
    routes.on<UserDeleted>(forgetUser);
    routes.on<PresetApplied>(joinPresetGuild);
    routes.on<PresenceChanged>(onPresence);
}

}  // namespace server
