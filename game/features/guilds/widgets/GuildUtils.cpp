#include "game/features/guilds/widgets/GuildUtils.h"

#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/ui/widgets/GameColors.h"

namespace GuildUtils {

std::string getGuildRoleName(GuildRole role) { return localized("guilds.role-" + toLower(enumName(role))); }
std::string getFormerGuildRoleName() { return localized("guilds.role.former-member"); }

Color getGuildRoleColor(GuildRole role) {
    switch (role) {
        case GuildRole::VICE_CAPTAIN:
            return GameColors::viceCaptainRole;
        case GuildRole::CAPTAIN:
            return GameColors::captainRole;
        case GuildRole::PRESIDENT:
            return GameColors::presidentRole;
        default:
            return GameColors::memberRole;
    }
}

Color getFormerGuildRoleColor() { return GameColors::formerRole; }
std::string parseAndTranslateGuildTitle(const std::string& idBase) { return guildSeasonTitle(idBase); }

}  // namespace GuildUtils
