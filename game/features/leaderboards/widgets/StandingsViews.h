// The bases of a tab of the leaderboards, and of the modals that tell of a move on them.
#pragma once
#include "game/features/leaderboards/widgets/LeaderboardRow.h"
#include "game/ui/framework/views/UIScreen.h"

// It loads with the modal, which waits for its rows.
class StandingsTab : public UIView {
public:
    static void describe(TypeDescription<StandingsTab>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void setChosen(bool isChosen);

protected:
    virtual Task<> fetchRows() = 0;
    Task<> refresh();  // while it is open
    LeaderboardList::Rows rows;

private:
    Task<> fetchRowsWithNames();

    Ref<LeaderboardList> standingsList;
};

// It stands in the screens' layer, in front of the menus' room, and whoever opened it says what comes next.
class StandingsResultScreen : public UIScreen {
public:
    static void describe(TypeDescription<StandingsResultScreen>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    Promise<> onBackButton() override;
};
