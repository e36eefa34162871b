// The player's field in a tournament, stage by stage and overall: the view `tournaments/Standings` and its modal. And
// the modal of those who have won the most coins in all tournaments.
#pragma once
#include <array>
#include <map>

#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class RankedPlayerRow;
class TavGeneralScrollAdapter;

struct TournamentStandingsModel : LazyGeneralItemModel {
    TournamentStandingsModel() : LazyGeneralItemModel("ui_pool_modal_leaderboards_tournament_standings_item") {}
    TournamentLeaderboard::Entry entry;
    std::shared_ptr<TournamentConfigItem> config;
    std::shared_ptr<TournamentUIUtil::Division> divisionConfig;
    int stageIndex = 0;  // of its score card
    bool showTiebreakerPoints = true;
};

class TournamentStandingsItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<TournamentStandingsItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    void onClicked();

    Ref<RankedPlayerRow> player;
    Ref<Looks> looks;  // noTiebreaker
    Ref<Text> statusLabel, thruLabel, scoreLabel, tbLabel;
    TournamentStandingsModel shown;
};

class TournamentStandingsController : public Component {
public:
    static void describe(TypeDescription<TournamentStandingsController>& type);
    static constexpr int OVERALL = -1;

    struct Rows {
        std::vector<std::shared_ptr<SimpleBaseModel>> models;  // the cut line among them
        int scrollToIndex = 0;                                 // his round under way, else his best
        std::shared_ptr<TournamentStandingsModel> bestRound;   // only beside one under way
    };
    // `cutLine` players stand above the line; 0 for none.
    static Rows rowsOf(const TournamentLeaderboard& board, const TournamentStandingsModel& pattern, int cutLine,
                       const std::string& ownId);

    // Fails without an entry of his, and when the standings don't come; the view then says so.
    Task<> setData(std::shared_ptr<TournamentConfigItem> tournament, std::optional<int> stageIndex = {});

private:
    int currentActiveStageIndex() const;
    int cutLine() const;
    Task<> getLeaderboard(int stage);
    void gotoNextStage();
    void gotoPreviousStage();
    Task<> gotoStage(int stage);
    void updateLeaderboardUI();

    Ref<Looks> looks;  // multiStage, noTiebreaker, loading, failed, empty
    Ref<TavGeneralScrollAdapter> adapter;
    Ref<TournamentStandingsItem> myBestScore;
    Ref<Text> standingsTitleLabel, stageTitleLabel;

    std::shared_ptr<TournamentConfigItem> tournamentConfig;
    std::shared_ptr<TournamentUIUtil::Division> divisionConfig;
    TournamentServiceApi::Entry tournamentEntry;
    int stageViewing = OVERALL;
    std::map<int, std::shared_ptr<TournamentLeaderboard>> allLeaderboards;
};

// Opened with a `std::shared_ptr<TournamentConfigItem>`.
class TournamentStandingsScreenController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentStandingsScreenController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;

private:
    Ref<TournamentStandingsController> tournamentStandingsController;
};

class TournamentLeadersItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<TournamentLeadersItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<RankedPlayerRow> player;
    Ref<Text> coinsLabel;
};

class TournamentLeadersModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentLeadersModalController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    struct Board {
        std::vector<std::shared_ptr<SimpleBaseModel>> rows;
        int ownRow = 0;
        bool hasCome = false;
    };
    Task<> fetch(LeaderboardSpan span);
    void selectAllTimeTab() { chooseTab(LeaderboardSpan::ALL_TIME); }
    void selectWeeklyTab() { chooseTab(LeaderboardSpan::WEEKLY); }
    void chooseTab(LeaderboardSpan span);
    void selectTab(LeaderboardSpan span);

    Ref<Looks> looks;  // failed, empty
    Ref<TavGeneralScrollAdapter> adapter;
    std::array<Board, 2> boards;  // by span
};
