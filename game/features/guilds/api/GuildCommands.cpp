/*
 * Tells the type system which members the parameters and results of the club commands have, and
 * under which names. Each describe pairs a string with a pointer to a member; the commands
 * themselves add no fields and have no describe here. The strings stand apart from the members, so
 * renaming a member leaves its described name as it was, while a member added to a struct stays
 * undescribed until it gets a field here. The structs at the top are shared, so a change to one of
 * them reaches several commands.
 */
#include "game/features/guilds/api/GuildCommands.h"

#include "engine/types/TypeDescription.h"

// The whole answer of the commands that are simply done or refused, from CheckGuildNameCommand to
// the two debug ones; another name here would touch them all.
void GuildCommandResult::describe(TypeDescription<GuildCommandResult>& type) {
    type.field("exception", &GuildCommandResult::exception);
}

// Shared by the commands that read, join, leave or apply to a club.
void GuildIdParams::describe(TypeDescription<GuildIdParams>& type) { type.field("guildId", &GuildIdParams::guildId); }

// Kicking and inviting both send this userId; a change of role sends targetUserId instead.
void GuildUserParams::describe(TypeDescription<GuildUserParams>& type) {
    type.field("userId", &GuildUserParams::userId);
}

// Six commands take these parameters, so a new field here would belong to every one of them.
void GuildSeasonParams::describe(TypeDescription<GuildSeasonParams>& type) {
    type.field("guildLeagueSeasonId", &GuildSeasonParams::guildLeagueSeasonId);
}

// Answers both GetGuildInfoCommand and JoinGuildCommand, so a club just joined comes back in the
// same form as one looked up.
void GuildInfoResult::describe(TypeDescription<GuildInfoResult>& type) {
    type.field("guildInfo", &GuildInfoResult::guildInfo).field("exception", &GuildInfoResult::exception);
}

// Has no exception field: an answer without a championship leaves the optional empty and gives no
// reason.
void GuildChampionshipResult::describe(TypeDescription<GuildChampionshipResult>& type) {
    type.field("guildChampionship", &GuildChampionshipResult::guildChampionship);
}

void GetOpenGuildsParams::describe(TypeDescription<GetOpenGuildsParams>& type) {
    type.field("terms", &GetOpenGuildsParams::terms);
}

// With no exception field either, an empty list is all that a search without a result can show.
void GetOpenGuildsResult::describe(TypeDescription<GetOpenGuildsResult>& type) {
    type.field("guilds", &GetOpenGuildsResult::guilds);
}

void GetGuildSummariesParams::describe(TypeDescription<GetGuildSummariesParams>& type) {
    type.field("guildIds", &GetGuildSummariesParams::guildIds);
}

void GetGuildSummariesResult::describe(TypeDescription<GetGuildSummariesResult>& type) {
    type.field("guildSummaries", &GetGuildSummariesResult::guildSummaries)
        .field("exception", &GetGuildSummariesResult::exception);
}

void CheckGuildNameParams::describe(TypeDescription<CheckGuildNameParams>& type) {
    type.field("guildName", &CheckGuildNameParams::guildName);
}

void CreateGuildParams::describe(TypeDescription<CreateGuildParams>& type) {
    type.field("guildSettings", &CreateGuildParams::guildSettings);
}

// The id and the refusal are separate fields. Look at the exception first, since guildId is just
// an empty string when nothing has set it.
void CreateGuildResult::describe(TypeDescription<CreateGuildResult>& type) {
    type.field("exception", &CreateGuildResult::exception).field("guildId", &CreateGuildResult::guildId);
}

void UpdateGuildMemberRoleParams::describe(TypeDescription<UpdateGuildMemberRoleParams>& type) {
    type.field("targetUserId", &UpdateGuildMemberRoleParams::targetUserId)
        .field("newRole", &UpdateGuildMemberRoleParams::newRole);
}

// An invitation is settled by naming the club, an application by naming the applicant, so the two
// structs differ in their id field and cannot be merged.
void ResolveGuildInvitationParams::describe(TypeDescription<ResolveGuildInvitationParams>& type) {
    type.field("guildId", &ResolveGuildInvitationParams::guildId)
        .field("accepted", &ResolveGuildInvitationParams::accepted);
}

void ResolveGuildApplicationParams::describe(TypeDescription<ResolveGuildApplicationParams>& type) {
    type.field("userId", &ResolveGuildApplicationParams::userId)
        .field("accepted", &ResolveGuildApplicationParams::accepted);
}

void ModifyGuildSettingsParams::describe(TypeDescription<ModifyGuildSettingsParams>& type) {
    type.field("guildId", &ModifyGuildSettingsParams::guildId)
        .field("guildSettings", &ModifyGuildSettingsParams::guildSettings);
}

// Only the body goes out; the sender and the times that GuildInfo::GuildMessage has are not among
// the parameters.
void SendGuildMessageParams::describe(TypeDescription<SendGuildMessageParams>& type) {
    type.field("messageBody", &SendGuildMessageParams::messageBody);
}

void DismissGuildMessageParams::describe(TypeDescription<DismissGuildMessageParams>& type) {
    type.field("messageId", &DismissGuildMessageParams::messageId);
}

void GetActiveGuildLeagueSeasonIdResult::describe(TypeDescription<GetActiveGuildLeagueSeasonIdResult>& type) {
    type.field("guildLeagueSeasonId", &GetActiveGuildLeagueSeasonIdResult::guildLeagueSeasonId)
        .field("exception", &GetActiveGuildLeagueSeasonIdResult::exception);
}

void GetGuildLeagueConfigResult::describe(TypeDescription<GetGuildLeagueConfigResult>& type) {
    type.field("guildLeagueSeason", &GetGuildLeagueConfigResult::guildLeagueSeason)
        .field("exception", &GetGuildLeagueConfigResult::exception);
}

// Takes a guildLeagueId, not the guildLeagueSeasonId that its neighbours take; GuildLeagueInstance
// keeps the two apart as well.
void GetGuildLeagueParams::describe(TypeDescription<GetGuildLeagueParams>& type) {
    type.field("guildLeagueId", &GetGuildLeagueParams::guildLeagueId);
}

void GetGuildLeagueResult::describe(TypeDescription<GetGuildLeagueResult>& type) {
    type.field("guildLeague", &GetGuildLeagueResult::guildLeague);
}

void GetAverageGuildLeaguePointsResult::describe(TypeDescription<GetAverageGuildLeaguePointsResult>& type) {
    type.field("averageScoreSnapshots", &GetAverageGuildLeaguePointsResult::averageScoreSnapshots)
        .field("exception", &GetAverageGuildLeaguePointsResult::exception);
}

// A bare number without an exception, so an answer that was never filled in reads as a threshold
// of 0.
void GetTourProThreePromotionPointThresholdResult::describe(
    TypeDescription<GetTourProThreePromotionPointThresholdResult>& type) {
    type.field("promotionPointThreshold", &GetTourProThreePromotionPointThresholdResult::promotionPointThreshold);
}

void GetDivisionLeaderParams::describe(TypeDescription<GetDivisionLeaderParams>& type) {
    type.field("scope", &GetDivisionLeaderParams::scope)
        .field("guildLeagueSeasonId", &GetDivisionLeaderParams::guildLeagueSeasonId)
        .field("division", &GetDivisionLeaderParams::division);
}

void GetDivisionLeaderResult::describe(TypeDescription<GetDivisionLeaderResult>& type) {
    type.field("topEntry", &GetDivisionLeaderResult::topEntry).field("exception", &GetDivisionLeaderResult::exception);
}

void GetGuildLeagueLeaderboardParams::describe(TypeDescription<GetGuildLeagueLeaderboardParams>& type) {
    type.field("scope", &GetGuildLeagueLeaderboardParams::scope)
        .field("guildLeagueSeasonId", &GetGuildLeagueLeaderboardParams::guildLeagueSeasonId)
        .field("guildId", &GetGuildLeagueLeaderboardParams::guildId);
}

void GetGuildLeagueLeaderboardResult::describe(TypeDescription<GetGuildLeagueLeaderboardResult>& type) {
    type.field("topEntries", &GetGuildLeagueLeaderboardResult::topEntries)
        .field("userLocalEntries", &GetGuildLeagueLeaderboardResult::userLocalEntries)
        .field("totalEntries", &GetGuildLeagueLeaderboardResult::totalEntries)
        .field("exception", &GetGuildLeagueLeaderboardResult::exception);
}

void GetGuildLeagueLeaderboardEntryParams::describe(TypeDescription<GetGuildLeagueLeaderboardEntryParams>& type) {
    type.field("scope", &GetGuildLeagueLeaderboardEntryParams::scope)
        .field("guildLeagueSeasonId", &GetGuildLeagueLeaderboardEntryParams::guildLeagueSeasonId)
        .field("guildIds", &GetGuildLeagueLeaderboardEntryParams::guildIds);
}

// totalEntries is a field of its own and need not equal the length of entries.
void GetGuildLeagueLeaderboardEntryResult::describe(TypeDescription<GetGuildLeagueLeaderboardEntryResult>& type) {
    type.field("totalEntries", &GetGuildLeagueLeaderboardEntryResult::totalEntries)
        .field("entries", &GetGuildLeagueLeaderboardEntryResult::entries);
}

void GetGuildCorvaneLeaderboardResult::describe(TypeDescription<GetGuildCorvaneLeaderboardResult>& type) {
    type.field("entries", &GetGuildCorvaneLeaderboardResult::entries)
        .field("exception", &GetGuildCorvaneLeaderboardResult::exception);
}

void GetGuildChampionshipWinnersResult::describe(TypeDescription<GetGuildChampionshipWinnersResult>& type) {
    type.field("championshipWinners", &GetGuildChampionshipWinnersResult::championshipWinners);
}

// eventType is plain text, not an enum, so the compiler does not catch a misspelt one.
void AddGuildPointsDebugParams::describe(TypeDescription<AddGuildPointsDebugParams>& type) {
    type.field("eventType", &AddGuildPointsDebugParams::eventType).field("points", &AddGuildPointsDebugParams::points);
}

void SetGuildDivisionDebugParams::describe(TypeDescription<SetGuildDivisionDebugParams>& type) {
    type.field("division", &SetGuildDivisionDebugParams::division);
}
