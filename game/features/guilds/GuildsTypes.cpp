/*
 * Registers the types of the club feature in one call: the message kinds, the topic, the update
 * message, the commands and two widgets. Every command declared in GuildCommands.h has its line
 * here, so a new one needs a line too. The parameter and result types have none of their own; the
 * commands name them as template arguments.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/guilds/api/GuildTopic.h"
#include "game/features/guilds/widgets/GuildBadgeController.h"
#include "game/features/guilds/widgets/GuildChatListItem.h"

void registerGuildsTypes() {
    // GuildInfo keeps its messages by pointer to GuildMessageBase, so the concrete kinds are
    // registered one by one; a further kind would need its own line.
    registerType<GuildInfo::GuildMessage>();
    registerType<GuildInfo::GuildApplicationMessage>();
    registerType<GuildInfo::GuildInvitationMessage>();
    registerType<GuildInfo::GuildUserKickMessage>();
    // The one entry that goes through registerTopic instead of registerType.
    registerTopic<GuildTopic>();
    registerType<GuildUpdatedMessage>();
    registerType<GetOpenGuildsCommand>();
    registerType<GetGuildInfoCommand>();
    registerType<GetGuildSummariesCommand>();
    registerType<CheckGuildNameCommand>();
    registerType<CreateGuildCommand>();
    registerType<JoinGuildCommand>();
    registerType<LeaveGuildCommand>();
    registerType<SubmitGuildApplicationCommand>();
    registerType<KickGuildMemberCommand>();
    registerType<InviteToGuildCommand>();
    registerType<UpdateGuildMemberRoleCommand>();
    registerType<ResolveGuildInvitationCommand>();
    registerType<ResolveGuildApplicationCommand>();
    registerType<ModifyGuildSettingsCommand>();
    registerType<SendGuildMessageCommand>();
    registerType<DismissGuildMessageCommand>();
    // A command like its neighbours, though its name lacks the ending; so is
    // GetTourProThreePromotionPointThreshold.
    registerType<GetActiveGuildLeagueSeasonId>();
    registerType<GetGuildLeagueConfigCommand>();
    registerType<GetGuildLeagueCommand>();
    registerType<GetAverageGuildLeaguePointsCommand>();
    registerType<GetTourProThreePromotionPointThreshold>();
    registerType<GetDivisionLeaderCommand>();
    registerType<GetGuildLeagueLeaderboardCommand>();
    registerType<GetGuildLeagueLeaderboardEntryCommand>();
    registerType<GetGuildCorvaneLeaderboardCommand>();
    registerType<GetGuildChampionshipCommand>();
    registerType<AddGuildPointsDebugCommand>();
    registerType<SetGuildDivisionDebugCommand>();
    registerType<GetPreviousGuildChampionshipCommand>();
    registerType<GetGuildChampionshipWinnersCommand>();
    registerType<GuildBadgeController>();
    registerType<GuildChatListItem>();
}
