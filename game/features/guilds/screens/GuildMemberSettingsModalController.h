// Lets a captain or the president give a member another role, and anybody report him.
#pragma once
#include "engine/async/Task.h"
#include "game/features/guilds/api/GuildLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class Toggle;

// The role that he has is always allowed.
bool mayGiveGuildRole(GuildRole own, GuildRole targetsRole, GuildRole newRole);

// Opened with a `GuildMemberSettingsLoadData`.
class GuildMemberSettingsModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildMemberSettingsModalController>& type);

    void afterLoad() override;
    void handleUpdateMemberRole() { sendRole().forget(); }
    void handleReportPlayer();

private:
    Toggle& toggleOf(GuildRole role) const;
    void choose(GuildRole role);
    Task<> sendRole();

    Ref<Toggle> presidentRoleToggle, captainRoleToggle, viceCaptainRoleToggle, memberRoleToggle;
    GuildRole targetRole{};
};
