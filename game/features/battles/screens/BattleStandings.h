// The standings of a battle's stages: their rows, and the screen that follows them live once he is out or through.
#pragma once
#include <map>

#include "game/features/battles/api/BattleMatchEvents.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class RankedPlayerRow;
class TavGeneralScrollAdapter;
class TavToggle;

class BattleStandingsItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<BattleStandingsItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<RankedPlayerRow> player;
    Ref<Looks> looks;  // advanced, eliminated, inProgress
    Ref<Text> scoreField;
};

class BattleCutLineItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<BattleCutLineItem>& type);
    void setData(LazyGeneralItemModel& model) override;
};

// Beside the adapter of `battles/StandingsList`.
class BattleStandingsList : public Component {
public:
    static void describe(TypeDescription<BattleStandingsList>& type);
    static Promise<> fetchNames(const BattleStageLeaderboard& board);  // before it is shown
    void show(const BattleStageLeaderboard& board, bool isLastStage, bool isComplete);
    void scrollToUser();

private:
    // Position in the rows last shown, cut line included; 0, the top, when he isn't on the board.
    int ownRow = 0;
};

// Holds no logic: the screen fills its fields and listens to its toggle.
class BattleEventStandingsTab : public Component {
public:
    static void describe(TypeDescription<BattleEventStandingsTab>& type);
    Ref<TavToggle> toggle;
    Ref<BattleRoundInfoItem> stage;
    Ref<Text> titleField, timerField;
    Ref<Looks> looks;  // live, upcoming
};

// A view of the end flow, opened with its `BattleEndFlowLoadData`.
class BattleStandingsScreenController : public UIScreen {
public:
    static void describe(TypeDescription<BattleStandingsScreenController>& type);
    // How long loading waits for the match's first answer. Running out isn't an error.
    static constexpr float secondsToWaitForEvents = 10;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    Promise<> onBackButton() override;

protected:
    void onDestroy() override;

private:
    Task<> fetchStandings(std::string battleId);
    void apply(const MatchEvent& event);
    // Empty when the stage has no board, he isn't on it, or his row has no rank.
    std::optional<int> ownRankIn(int stage) const;
    void selectStage(int stage);
    void refreshTabs();
    void refreshEntries();
    void onBack() { leave().forget(); }
    Task<> leave();

    Ref<Looks> looks;  // empty
    Ref<Text> subTitle;
    // In stage order, so a tab's position is its stage index. There may be more tabs than stages.
    std::vector<Ref<BattleEventStandingsTab>> tabs;
    Ref<BattleStandingsList> standingsList;

    // Set by fetchStandings; afterLoad and refreshEntries follow its division pointer without
    // checking.
    BattleDivision event;
    std::string matchId;
    // By stage index from 0. Looking at a stage without a board adds an empty one.
    std::map<int, BattleStageLeaderboard> stageLeaderboards;
    // For the first two, -1 means that there is no such stage.
    int highestStageIndexCompleted = -1, currentLiveStageIndex = -1, selectedStageIndex = 0;
    Instant inputEndTime;
    // hasHeard ends the wait in loading and is set by the match-started event alone.
    // userFinishedInTop10 is used up by leave.
    bool hasHeard = false, userFinishedInTop10 = false;
};
