// The leaderboards with the tab of the player's league, and that league's standings after a match or at its end.
#pragma once
#include "engine/data/Instant.h"
#include "game/features/leaderboards/widgets/StandingsViews.h"

class DivisionView;
struct LeagueLeaderboard;
class UITabGroup;

class LeagueLeaderboardsController : public UIScreen {
public:
    static void describe(TypeDescription<LeagueLeaderboardsController>& type);
    void afterLoad() override;

protected:
    void onFrame() override;

private:
    enum Tab { myLeagueTab, globalTab, friendsTab };
    void onTabPressed(int tab);
    void showTab(int tab);
    void processDeepLink();

    Ref<UITabGroup> tabs;
    std::vector<Ref<StandingsTab>> pages;
    int currentTab = myLeagueTab;
};

// A bar from the last place to the first, with the two zones and the player on it.
class MyStandingsMeterController : public Component {
public:
    static void describe(TypeDescription<MyStandingsMeterController>& type);
    void setData(int numRelegation, int numPromoted, float total, int userIndex);

private:
    Ref<RectTransform> leftCap, rightCap, userIndicator;
};

class MyLeagueStandingsController : public StandingsTab {
public:
    static void describe(TypeDescription<MyLeagueStandingsController>& type);
    void afterLoad() override;
    void showDivisions();

protected:
    Task<> fetchRows() override;

private:
    void updateMeter(const LeagueLeaderboard& board);
    void updateLeagueEnds();

    Ref<DivisionView> division;
    Ref<Text> leagueEndsLabel;
    Ref<MyStandingsMeterController> meter;
    Instant leagueEndsIn;
};

class StandingsModalController : public StandingsResultScreen {
public:
    static void describe(TypeDescription<StandingsModalController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    Ref<DivisionView> division;
    Ref<Text> leagueResultsDateLabel;
    Ref<LeaderboardList> standingsList;
    std::shared_ptr<LeagueLeaderboard> leagueLeaderboard;
};
