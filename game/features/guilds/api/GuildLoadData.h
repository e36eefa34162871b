// What the club views that other features open are opened with.
#pragma once
#include <memory>
#include <string>

#include "game/features/guilds/api/GuildInfo.h"

// For `TemplatePaths::GuildSummary`. A summary that is at hand spares the fetch.
struct GuildSummaryLoadData {
    std::string guildId = {};
    std::string guildLeagueSeasonId = {};  // whose points the members show; empty: the running one
    std::shared_ptr<GuildSummary> guildSummary = {};
};

// For `TemplatePaths::GuildMemberSettings`: two members of one club.
struct GuildMemberSettingsLoadData {
    GuildInfo::GuildMember targetPlayer, localPlayer;
};
