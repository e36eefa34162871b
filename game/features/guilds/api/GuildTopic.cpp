/*
 * Registers the club update message as a variant of ApplicationMessage, with guildId as its field.
 */
#include "game/features/guilds/api/GuildTopic.h"

#include "engine/types/TypeDescription.h"

void GuildUpdatedMessage::describe(TypeDescription<GuildUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("GuildUpdatedMessage").field("guildId", &GuildUpdatedMessage::guildId);
}
