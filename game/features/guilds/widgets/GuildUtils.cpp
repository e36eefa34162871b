/*
 * Answers questions about the player's own club from the current user's data, and gives the texts
 * and colours by which roles are shown. The club's id comes first: an empty one means no club, and
 * the request for the club's data depends on it. A role is optional where it is shown, and its
 * absence selects the name, colour and look of a former member.
 */
#include "game/features/guilds/widgets/GuildUtils.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/GuildLeagueSeason.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/GameColors.h"

namespace GuildUtils {

GuildServiceApi& guildService() { return service<GuildServiceApi>(); }

// Gives an empty id both when nobody is logged in and when the user has no active club.
std::string activeGuildId() { return currentUser() ? currentUser()->guildUserData->activeGuild.value_or("") : ""; }

Promise<std::shared_ptr<GuildInfo>> getActiveGuildInfo() {
    if (!activeGuildId().empty()) return guildService().getGuildInfo(activeGuildId());
    return Promise<std::shared_ptr<GuildInfo>>::rejected(
        std::make_exception_ptr(Exception("activeGuildId cannot be null.")));
}

// Needs a current user. Works on a copy of the list, so the club keeps the messages that are
// erased here.
std::vector<std::shared_ptr<GuildInfo::GuildMessageBase>> messagesForPlayer(const GuildInfo& guild) {
    const User& user = *currentUser();
    const GuildInfo::GuildMember* const own = guild.getGuildMember(user.id);
    auto messages = guild.messages;
    std::erase_if(messages, [&](const std::shared_ptr<GuildInfo::GuildMessageBase>& message) {
        if (user.guildUserData->dismissedMessages.contains(message->id)) return true;
        // Requests to join are judged before the general test below, by his entry among the
        // members; without an entry he sees none of them.
        if (dynamic_cast<GuildInfo::GuildApplicationMessage*>(message.get()))
            return !own || !own->canAcceptJoinRequests();
        return !dynamic_cast<GuildInfo::GuildMessage*>(message.get());
    });
    return messages;
}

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
        // Ordinary members come here, and so would a role added later.
        default:
            return GameColors::memberRole;
    }
}

Color getFormerGuildRoleColor() { return GameColors::formerRole; }

void showRole(Text& label, std::optional<GuildRole> role) {
    label.setText(role ? getGuildRoleName(*role) : getFormerGuildRoleName());
    label.setColor(role ? getGuildRoleColor(*role) : getFormerGuildRoleColor());
    // The look belongs to the label's parent, so the label must sit directly under an object with
    // Looks.
    label.object().parent()->getComponent<Looks>()->show("former", !role);
}

std::string parseAndTranslateGuildTitle(const std::string& idBase) { return guildSeasonTitle(idBase); }

}  // namespace GuildUtils
