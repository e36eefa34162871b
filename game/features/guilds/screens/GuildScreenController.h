// The club screen. It shows one of three views: the clubs to join, the player's own club, or the results of a season
// whose reward waits.
#pragma once
#include <optional>
#include <set>

#include "game/features/guilds/api/GuildViews.h"
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class GuildHubScreenController;

class GuildScreenController : public UIScreen, public IGuildScreen {
public:
    static void describe(TypeDescription<GuildScreenController>& type);
    static constexpr const char* CELEBRATION_GUILD_SUMMARY = "CELEBRATION_GUILD_SUMMARY";

    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    Promise<> onBackButton() override;
    bool hasHistory() const override;

    void onMessagesButtonClicked();
    void onInfoButtonClicked();

private:
    void gotoInitialGuildState(bool skipRewardsToClaim);
    bool gotoGrantGuildRewards(const RewardGrants& grants);  // false when none is left to show
    Task<> leaveResults();
    Task<> gotoGuildHubScreen(std::string guildId);
    Task<> gotoCreateGuildScreen();
    Task<> celebrate(std::string guildId, int decision);
    void loadView(UIView& view, Box data = {});
    void hookupEvents();
    Task<> tellOfRemoval(std::string guildId);

    Ref<UILayer> subViews;
    Ref<UIView> guildCreateJoin, guildResults;
    Ref<GuildHubScreenController> guildHub;
    std::optional<bool> wasInGuild;  // empty until the first decision
    std::string lastActiveGuildId;
    std::set<std::int64_t> shownGrantIds;  // a claim that keeps failing mustn't reopen the results for ever
    NewestRequest decisions;
};
