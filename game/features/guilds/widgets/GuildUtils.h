// The player's own club, and how roles and seasons are shown.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/math/Color.h"
#include "game/features/guilds/api/GuildInfo.h"

class GuildServiceApi;
class Text;

namespace GuildUtils {

GuildServiceApi& guildService();
std::string activeGuildId();                               // empty without a club
Promise<std::shared_ptr<GuildInfo>> getActiveGuildInfo();  // rejected without one
// The officers' messages that he hasn't dismissed, and the requests to join if his role may answer them.
std::vector<std::shared_ptr<GuildInfo::GuildMessageBase>> messagesForPlayer(const GuildInfo& guild);

std::string getGuildRoleName(GuildRole role);
std::string getFormerGuildRoleName();
Color getGuildRoleColor(GuildRole role);
Color getFormerGuildRoleColor();
void showRole(Text& labelInRoleWidget, std::optional<GuildRole> role);  // without one: a former member
std::string parseAndTranslateGuildTitle(const std::string& idBase);

}  // namespace GuildUtils
