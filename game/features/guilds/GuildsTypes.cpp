#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/guilds/api/GuildTopic.h"

void registerGuildsTypes() {
    registerType<GuildInfo::GuildMessage>();
    registerType<GuildInfo::GuildApplicationMessage>();
    registerType<GuildInfo::GuildInvitationMessage>();
    registerType<GuildInfo::GuildUserKickMessage>();
    registerTopic<GuildTopic>();
    registerType<GuildUpdatedMessage>();
}
