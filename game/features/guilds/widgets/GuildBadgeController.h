// Counts what waits in the player's club: invitations, messages, join requests that he may answer, and a new season.
#pragma once
#include "game/ui/framework/lists/Badges.h"

struct GuildInfo;

class GuildBadgeController : public BadgeController {
public:
    static void describe(TypeDescription<GuildBadgeController>& type);

protected:
    void onFirstFrame() override;

private:
    void refresh();
    void count(const GuildInfo* guild);

    bool showMessageBadge = true, showNewSeasonBadge = true;
};
