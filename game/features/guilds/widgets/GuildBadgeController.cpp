/*
 * Keeps a badge's number in step with what awaits the player in his guild. Three events lead to
 * the same refresh, which fetches the active guild if there is one and then counts afresh, so no
 * running total can drift. Without guild information the count falls back on invitations alone.
 */
#include "game/features/guilds/widgets/GuildBadgeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/widgets/GuildUtils.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"

using namespace GuildUtils;

void GuildBadgeController::describe(TypeDescription<GuildBadgeController>& type) {
    type.name("GuildBadgeController")
        .base<BadgeController>()
        .field("showMessageBadge", &GuildBadgeController::showMessageBadge)
        .field("showNewSeasonBadge", &GuildBadgeController::showNewSeasonBadge);
}

void GuildBadgeController::onFirstFrame() {
    EventHub* const hub = EventHub::instance();
    if (!hub) return;
    hub->subscribe<UserGuildUpdatedEvent>(*this, [this](const auto&) { refresh(); });
    hub->subscribe<GuildUserDataUpdatedEvent>(*this, [this](const auto&) { refresh(); });
    hub->subscribe<UpdatedGuildSnapshotEvent>(*this, [this](const auto&) { refresh(); });
}

void GuildBadgeController::refresh() {
    if (!currentUser()) return;
    if (activeGuildId().empty()) return count(nullptr);
    // The answer may come after the player has changed guilds, so one for another guild is
    // ignored.
    const auto countIfStillHis = [this](const GuildServiceApi::Info& guild) {
        if (guild->id == activeGuildId()) count(guild.get());
    };
    getActiveGuildInfo().done(*this, countIfStillHis, [this] { count(nullptr); });
}

// A null `guild` stands for no guild or a failed fetch.
void GuildBadgeController::count(const GuildInfo* guild) {
    std::size_t waiting = 0;
    if (showMessageBadge)
        waiting = currentUser()->guildUserData->invitations.size() + (guild ? messagesForPlayer(*guild).size() : 0);
    if (showNewSeasonBadge && guild && guild->activeLeague) {
        const std::optional<GuildSnapshot> seen = guildService().getGuildSnapshot();
        // Adds 1 if no season was saved or another one was. Two invitations, three messages and an
        // unseen season make 6.
        waiting += !seen || seen->leagueId != guild->activeLeague->guildLeagueSeasonId;
    }
    setAmount(static_cast<int>(waiting));
}
