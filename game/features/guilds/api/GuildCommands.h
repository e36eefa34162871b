// All that the client asks about clubs. A result's `exception` is the server's refusal.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/errors/ServiceException.h"
#include "game/features/guilds/api/GuildChampionship.h"
#include "game/features/guilds/api/GuildLeague.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/online/net/ClientCommand.h"

// For commands whose only outcome is done or refused: an empty exception means that the server
// raised no objection.
struct GuildCommandResult {
    static void describe(TypeDescription<GuildCommandResult>& type);
    std::optional<ServiceException> exception;
};
// Says which club is meant. Joining, leaving and applying use it as well, and it does not name the
// player who does so.
struct GuildIdParams {
    static void describe(TypeDescription<GuildIdParams>& type);
    std::string guildId;
};
// The other player, who is to be kicked or invited; the club is not among the parameters.
struct GuildUserParams {
    static void describe(TypeDescription<GuildUserParams>& type);
    std::string userId;
};
// Must hold a season id, not a guildLeagueId; GetActiveGuildLeagueSeasonId yields the one of the
// active season.
struct GuildSeasonParams {
    static void describe(TypeDescription<GuildSeasonParams>& type);
    std::string guildLeagueSeasonId;
};
struct GuildInfoResult {
    static void describe(TypeDescription<GuildInfoResult>& type);
    // Null until an answer fills it, so check both this and the exception before use.
    std::shared_ptr<GuildInfo> guildInfo;
    std::optional<ServiceException> exception;
};
// Serves two championship queries, so a receiver cannot tell from the result's type which of them
// was asked.
struct GuildChampionshipResult {
    static void describe(TypeDescription<GuildChampionshipResult>& type);
    std::optional<GuildChampionship> guildChampionship;
};

// ---- finding a club ----

struct GetOpenGuildsParams {
    static void describe(TypeDescription<GetOpenGuildsParams>& type);
    GuildSearchParams terms;
};
struct GetOpenGuildsResult {
    static void describe(TypeDescription<GetOpenGuildsResult>& type);
    // Short forms, without members or messages; GetGuildInfoCommand brings the whole of one club.
    std::vector<std::shared_ptr<GuildSummary>> guilds;
};
// Adds only the constructors of its base. It is still a type of its own and not an alias, because
// several commands share the very same base: KickGuildMemberCommand and InviteToGuildCommand
// differ in nothing but their type.
struct GetOpenGuildsCommand : ClientCommand<GetOpenGuildsParams, GetOpenGuildsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Concurrent, as are all the commands here that only ask; those that change something take
// ClientCommand's default kind. A new command should get its kind by the same rule.
struct GetGuildInfoCommand : ClientCommand<GuildIdParams, GuildInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildSummariesParams {
    static void describe(TypeDescription<GetGuildSummariesParams>& type);
    // Several clubs go into one request, which spares a GetGuildInfoCommand for each when a list
    // needs just names and logos.
    std::vector<std::string> guildIds;
};
struct GetGuildSummariesResult {
    static void describe(TypeDescription<GetGuildSummariesResult>& type);
    // Look clubs up by key and not by their position in guildIds; nothing here promises an entry
    // for every id asked for.
    OrderedMap<std::string, std::shared_ptr<GuildSummary>> guildSummaries;
    std::optional<ServiceException> exception;
};
struct GetGuildSummariesCommand
    : ClientCommand<GetGuildSummariesParams, GetGuildSummariesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// ---- belonging to one, and running it ----

struct CheckGuildNameParams {
    static void describe(TypeDescription<CheckGuildNameParams>& type);
    std::string guildName;
};
// Only asks about the name. CreateGuildCommand has an exception of its own, which has to be
// handled even after a good answer here.
struct CheckGuildNameCommand : ClientCommand<CheckGuildNameParams, GuildCommandResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct CreateGuildParams {
    static void describe(TypeDescription<CreateGuildParams>& type);
    GuildSettings guildSettings;
};
struct CreateGuildResult {
    static void describe(TypeDescription<CreateGuildResult>& type);
    std::optional<ServiceException> exception;
    // Only the id comes back, not the club; a caller who needs the whole of it follows with
    // GetGuildInfoCommand.
    std::string guildId;
};
struct CreateGuildCommand : ClientCommand<CreateGuildParams, CreateGuildResult> {
    using ClientCommand::ClientCommand;
};

// Unlike the other commands that change something, this brings the whole club back, so no second
// request is needed to show it.
struct JoinGuildCommand : ClientCommand<GuildIdParams, GuildInfoResult> {
    using ClientCommand::ClientCommand;
};

// The answer is Empty, so there is no exception to look at here, as there is after joining.
struct LeaveGuildCommand : ClientCommand<GuildIdParams, Empty> {
    using ClientCommand::ClientCommand;
};

// The answer tells only whether the application was taken, not whether the club lets the player
// in; that is settled by ResolveGuildApplicationCommand.
struct SubmitGuildApplicationCommand : ClientCommand<GuildIdParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct KickGuildMemberCommand : ClientCommand<GuildUserParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

// Does not make anyone a member by itself: the invitation is settled by
// ResolveGuildInvitationCommand.
struct InviteToGuildCommand : ClientCommand<GuildUserParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct UpdateGuildMemberRoleParams {
    static void describe(TypeDescription<UpdateGuildMemberRoleParams>& type);
    std::string targetUserId;
    // Value-initialised, so it is the role with the value 0 until set; the caller has to choose
    // one himself.
    GuildRole newRole{};
};
struct UpdateGuildMemberRoleCommand : ClientCommand<UpdateGuildMemberRoleParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct ResolveGuildInvitationParams {
    static void describe(TypeDescription<ResolveGuildInvitationParams>& type);
    std::string guildId;
    // False means no, so a reply that was never set turns the invitation down.
    bool accepted = false;
};
struct ResolveGuildInvitationCommand : ClientCommand<ResolveGuildInvitationParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct ResolveGuildApplicationParams {
    static void describe(TypeDescription<ResolveGuildApplicationParams>& type);
    std::string userId;
    // As with an invitation, an unset reply counts as a no.
    bool accepted = false;
};
struct ResolveGuildApplicationCommand : ClientCommand<ResolveGuildApplicationParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct ModifyGuildSettingsParams {
    static void describe(TypeDescription<ModifyGuildSettingsParams>& type);
    std::string guildId;
    // The whole settings, of the same type as for a new club. Nothing marks a setting as
    // unchanged, so start from the club's present values and alter those.
    GuildSettings guildSettings;
};
struct ModifyGuildSettingsCommand : ClientCommand<ModifyGuildSettingsParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct SendGuildMessageParams {
    static void describe(TypeDescription<SendGuildMessageParams>& type);
    std::string messageBody;
};
struct SendGuildMessageCommand : ClientCommand<SendGuildMessageParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct DismissGuildMessageParams {
    static void describe(TypeDescription<DismissGuildMessageParams>& type);
    // Every kind of message has its id in GuildMessageBase, so an application or an invitation has
    // one just as a written message does.
    std::string messageId;
};
struct DismissGuildMessageCommand : ClientCommand<DismissGuildMessageParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

// ---- seasons and boards ----

struct GetActiveGuildLeagueSeasonIdResult {
    static void describe(TypeDescription<GetActiveGuildLeagueSeasonIdResult>& type);
    // Empty until set, so check it before sending it on in GuildSeasonParams.
    std::string guildLeagueSeasonId;
    std::optional<ServiceException> exception;
};
struct GetActiveGuildLeagueSeasonId
    : ClientCommand<Empty, GetActiveGuildLeagueSeasonIdResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildLeagueConfigResult {
    static void describe(TypeDescription<GetGuildLeagueConfigResult>& type);
    std::shared_ptr<GuildLeagueSeason> guildLeagueSeason;
    std::optional<ServiceException> exception;
};
struct GetGuildLeagueConfigCommand
    : ClientCommand<GuildSeasonParams, GetGuildLeagueConfigResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildLeagueParams {
    static void describe(TypeDescription<GetGuildLeagueParams>& type);
    std::string guildLeagueId;
};
struct GetGuildLeagueResult {
    static void describe(TypeDescription<GetGuildLeagueResult>& type);
    std::shared_ptr<GuildLeague> guildLeague;
};
struct GetGuildLeagueCommand : ClientCommand<GetGuildLeagueParams, GetGuildLeagueResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetAverageGuildLeaguePointsResult {
    static void describe(TypeDescription<GetAverageGuildLeaguePointsResult>& type);
    std::vector<LeagueScoreSnapshot> averageScoreSnapshots;
    std::optional<ServiceException> exception;
};
struct GetAverageGuildLeaguePointsCommand
    : ClientCommand<GuildSeasonParams, GetAverageGuildLeaguePointsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetTourProThreePromotionPointThresholdResult {
    static void describe(TypeDescription<GetTourProThreePromotionPointThresholdResult>& type);
    int promotionPointThreshold = 0;
};
struct GetTourProThreePromotionPointThreshold
    : ClientCommand<GuildSeasonParams, GetTourProThreePromotionPointThresholdResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetDivisionLeaderParams {
    static void describe(TypeDescription<GetDivisionLeaderParams>& type);
    LeaderboardScope scope{};
    std::string guildLeagueSeasonId;
    int division = 0;
};
struct GetDivisionLeaderResult {
    static void describe(TypeDescription<GetDivisionLeaderResult>& type);
    // Optional apart from the exception: both can be empty at once, so the lack of a refusal does
    // not prove that there is a leader.
    std::optional<GuildLeaderboardEntry> topEntry;
    std::optional<ServiceException> exception;
};
struct GetDivisionLeaderCommand
    : ClientCommand<GetDivisionLeaderParams, GetDivisionLeaderResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildLeagueLeaderboardParams {
    static void describe(TypeDescription<GetGuildLeagueLeaderboardParams>& type);
    LeaderboardScope scope{};
    std::string guildLeagueSeasonId;
    std::string guildId;
};
struct GetGuildLeagueLeaderboardResult {
    static void describe(TypeDescription<GetGuildLeagueLeaderboardResult>& type);
    std::vector<GuildLeaderboardEntry> topEntries;
    // Kept apart from topEntries, and nothing here rules out a club standing in both; code that
    // shows them as one list must allow for that.
    std::vector<GuildLeaderboardEntry> userLocalEntries;
    // Counted on its own, since the two lists may hold just a part of the board; their lengths are
    // no substitute.
    int totalEntries = 0;
    std::optional<ServiceException> exception;
};
struct GetGuildLeagueLeaderboardCommand
    : ClientCommand<GetGuildLeagueLeaderboardParams, GetGuildLeagueLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildLeagueLeaderboardEntryParams {
    static void describe(TypeDescription<GetGuildLeagueLeaderboardEntryParams>& type);
    LeaderboardScope scope{};
    std::string guildLeagueSeasonId;
    // A list, so that several clubs can be looked up on the board in one request.
    std::vector<std::string> guildIds;
};
struct GetGuildLeagueLeaderboardEntryResult {
    static void describe(TypeDescription<GetGuildLeagueLeaderboardEntryResult>& type);
    int totalEntries = 0;
    std::vector<GuildLeaderboardEntry> entries;
};
struct GetGuildLeagueLeaderboardEntryCommand
    : ClientCommand<GetGuildLeagueLeaderboardEntryParams, GetGuildLeagueLeaderboardEntryResult,
                    CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildCorvaneLeaderboardResult {
    static void describe(TypeDescription<GetGuildCorvaneLeaderboardResult>& type);
    std::vector<GuildLeaderboardEntry> entries;
    std::optional<ServiceException> exception;
};
// Neither a scope nor a club goes into this query, only the season.
struct GetGuildCorvaneLeaderboardCommand
    : ClientCommand<GuildSeasonParams, GetGuildCorvaneLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildChampionshipCommand
    : ClientCommand<GuildSeasonParams, GuildChampionshipResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// Has the same parameters and result as GetGuildChampionshipCommand, and so the same base; only
// the command's own type makes it another question.
struct GetPreviousGuildChampionshipCommand
    : ClientCommand<GuildSeasonParams, GuildChampionshipResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetGuildChampionshipWinnersResult {
    static void describe(TypeDescription<GetGuildChampionshipWinnersResult>& type);
    std::vector<GuildChampionshipWinnerEntry> championshipWinners;
};
// Sends Empty, so the caller cannot pick a season; each entry carries its own season id and times
// to sort or filter by.
struct GetGuildChampionshipWinnersCommand
    : ClientCommand<Empty, GetGuildChampionshipWinnersResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// ---- for developers; no screen sends them, and our server refuses them ----

struct AddGuildPointsDebugParams {
    static void describe(TypeDescription<AddGuildPointsDebugParams>& type);
    std::string eventType;
    // Signed, so the type allows a negative number too.
    int points = 0;
};
struct AddGuildPointsDebugCommand : ClientCommand<AddGuildPointsDebugParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};

struct SetGuildDivisionDebugParams {
    static void describe(TypeDescription<SetGuildDivisionDebugParams>& type);
    int division = 0;
};
struct SetGuildDivisionDebugCommand : ClientCommand<SetGuildDivisionDebugParams, GuildCommandResult> {
    using ClientCommand::ClientCommand;
};
