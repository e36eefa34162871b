/*
 * Lets a player change another member's role in the club, or report him. The toggles send nothing:
 * choose checks whether the role may be given and keeps it in targetRole, and sendRole later
 * passes it to the service. Handing over the presidency needs the player's consent first.
 */
#include "game/features/guilds/screens/GuildMemberSettingsModalController.h"

#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/ui/framework/Dialogs.h"

using namespace GuildUtils;
using enum GuildRole;

bool mayGiveGuildRole(GuildRole own, GuildRole targetsRole, GuildRole newRole) {
    // Roles compare by rank. Keeping the present role is always allowed. Otherwise the target must
    // rank below the player, and so must the new role, except that a president may also give his
    // own. A captain can make a member vice captain, but not captain.
    return newRole == targetsRole || (targetsRole < own && (newRole < own || own == PRESIDENT));
}

void GuildMemberSettingsModalController::describe(TypeDescription<GuildMemberSettingsModalController>& type) {
    using C = GuildMemberSettingsModalController;
    type.name("GuildMemberSettingsModalController")
        .base<UIScreen>()
        .field("presidentRoleToggle", &C::presidentRoleToggle, required)
        .field("captainRoleToggle", &C::captainRoleToggle, required)
        .field("viceCaptainRoleToggle", &C::viceCaptainRoleToggle, required)
        .field("memberRoleToggle", &C::memberRoleToggle, required)
        .operation("handleUpdateMemberRole", &C::handleUpdateMemberRole)
        .operation("handleReportPlayer", &C::handleReportPlayer);
}

Toggle& GuildMemberSettingsModalController::toggleOf(GuildRole role) const {
    if (role == PRESIDENT) return *presidentRoleToggle;
    if (role == CAPTAIN) return *captainRoleToggle;
    // Any role other than the three named here falls to the member toggle.
    return role == VICE_CAPTAIN ? *viceCaptainRoleToggle : *memberRoleToggle;
}

void GuildMemberSettingsModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [target, own] = loadData<GuildMemberSettingsLoadData>();
    // Done before the handlers are added, so the first selection isn't taken for the player's
    // choice.
    toggleOf(targetRole = target.role).setIsOn(true);
    for (const GuildRole role : {MEMBER, VICE_CAPTAIN, CAPTAIN, PRESIDENT}) {
        toggleOf(role).setInteractable(own.canChangeMemberRole());
        toggleOf(role).onValueChanged.add(whileLoaded(), [this, role](bool isOn) {
            // Moving between toggles also turns one off, and that isn't a choice.
            if (isOn) choose(role);
        });
    }
}

void GuildMemberSettingsModalController::choose(GuildRole role) {
    const auto& [target, own] = loadData<GuildMemberSettingsLoadData>();
    if (mayGiveGuildRole(own.role, target.role, role)) return void(targetRole = role);
    // If this raises the toggle's event, choose runs again with the target's present role, which
    // is always allowed, so it ends there.
    toggleOf(target.role).setIsOn(true);
    showNotice(localized("guilds.cannot-promote-member", {{"newRole", getGuildRoleName(role)}}));
}

Task<> GuildMemberSettingsModalController::sendRole() {
    // A copy, because the waits below can outlast the screen and its load data.
    const GuildInfo::GuildMember target = loadData<GuildMemberSettingsLoadData>().targetPlayer;
    if (targetRole == target.role) co_return dismiss();
    const PlayerQuestion handOver{.message = "guilds.relinquish-presidency-message", .no = "common.cancel"};
    // The answer is awaited before isAlive is asked, as the screen can go while the question is
    // open. After a no, the form stays open.
    if (targetRole == PRESIDENT && !(co_await askPlayer(handOver) && isAlive())) co_return;
    try {
        const InputLock lock = lockInput("GuildMemberSettingsModalController");
        co_await guildService().updateGuildMemberRole(target.userId, targetRole);
        if (isAlive()) dismiss();
    } catch (const Exception&) {
        // The form isn't dismissed, so the player can try again.
        if (isAlive()) showNotice("guilds.update-error.generic");
    }
}

void GuildMemberSettingsModalController::handleReportPlayer() {
    // The id is read before the form is dismissed, while its load data is still there. A role
    // chosen but not yet saved isn't sent.
    openModal(TemplatePaths::ReportUserModal,
              ReportUserLoadData{loadData<GuildMemberSettingsLoadData>().targetPlayer.userId});
    dismiss();
}
