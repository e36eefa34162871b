// The home of a player who has a club: its crest and name over four tabs. The back key steps through the tabs that he
// came by.
#pragma once
#include <optional>

#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/states/StateHistory.h"

class GuildChatController;
class GuildDivisionController;
class GuildPicController;
class GuildSeasonHeaderController;
class GuildSeasonsController;
class GuildStandingsController;

class GuildHubHeaderController : public Component {
public:
    static void describe(TypeDescription<GuildHubHeaderController>& type);
    void init();
    void setData(const GuildInfo& info);

private:
    Ref<GuildPicController> logoPreview;
    Ref<Text> nameField, membersField, establishedField;
};

enum class GuildHubState { SEASONS, CHAT, STANDINGS, ALL_LEAGUES };

class GuildHubScreenController : public StateHistoryUIView<GuildHubState> {
public:
    static void describe(TypeDescription<GuildHubScreenController>& type);
    using ScreenStates = GuildHubState;
    static constexpr const char* CLUB_SETTINGS_INPUT_LOCK = "CLUB_SETTINGS_INPUT_LOCK";

    Event<> onLoadingSeasons, onLoadingChat, onLoadingStandings, onLoadingAllLeagues;
    Event<> onTabFilled, onTabFailed;

    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

    void gotoSeasons() { gotoState(ScreenStates::SEASONS, true); }
    void gotoChat() { gotoState(ScreenStates::CHAT, false); }
    // These two show the season that was chosen in the first tab, else the running one.
    void gotoStandings() { gotoState(ScreenStates::STANDINGS, true); }
    void gotoAllLeagues() { gotoState(ScreenStates::ALL_LEAGUES, false); }
    void retry();
    void onSettingsBtn() { openSettings().forget(); }
    void onDetailsBtn();

private:
    void handleStateChanged(ScreenStates newState) override;
    Promise<> fillTab(ScreenStates state);
    void leaveTab();
    void updateHeaderUI();
    void updateClubSeasonState();
    const std::string& shownSeasonId() const;
    Task<> openSettings();

    Ref<GuildSeasonHeaderController> guildSeasonHeaderController;
    Ref<GuildHubHeaderController> guildHubHeaderController;
    Ref<GuildSeasonsController> guildSeasonsController;
    Ref<GuildChatController> guildChatController;
    Ref<GuildStandingsController> guildStandingsController;
    Ref<GuildDivisionController> guildDivisionController;

    Ref<GuildScreenStateController> guildScreenStateController;  // the tab in charge
    std::optional<ScreenStates> currentScreenState;
    std::string activeGuildLeagueSeasonId;   // the chosen one
    std::string currentGuildLeagueSeasonId;  // the running one, as last seen
    NewestRequest tabs;
};
