// How roles and seasons are shown, and what the tabs of the club's screen have in common.
#pragma once
#include <string>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"

namespace GuildUtils {

std::string getGuildRoleName(GuildRole role);
std::string getFormerGuildRoleName();
Color getGuildRoleColor(GuildRole role);
Color getFormerGuildRoleColor();
std::string parseAndTranslateGuildTitle(const std::string& idBase);

}  // namespace GuildUtils

class GuildScreenStateController : public Component {
public:
    virtual void cleanup() = 0;  // lets go of subscriptions, chat and keyboard
};
