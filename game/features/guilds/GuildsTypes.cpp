#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildInfo.h"

void registerGuildsTypes() {
    registerType<GuildInfo::GuildMessage>();
    registerType<GuildInfo::GuildApplicationMessage>();
    registerType<GuildInfo::GuildInvitationMessage>();
    registerType<GuildInfo::GuildUserKickMessage>();
}
