// One player's cups, and the two modals that this screen leads to: a cup's leaders, and its rules and rewards.
#pragma once
#include "game/features/cup/api/CorvaneCupLeaderboard.h"
#include "game/features/cup/api/CorvaneCupRewardSummary.h"
#include "game/features/cup/screens/CupRows.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class LeaderboardList;
class ProfilePicController;
class ScrollView;
class UITabGroup;
struct UserSummary;

// A player's trophies, division and bracket.
class CorvaneCupPlayerView : public Component {
public:
    static void describe(TypeDescription<CorvaneCupPlayerView>& type);
    // Both arguments may be absent: a null summary or an empty bracket gives placeholder texts.
    void setData(const UserSummary* summary, std::optional<CorvaneCupBracket> bracket);

private:
    Ref<Text> trophyCountLabel, divisionLabel, cupLevelLabel;
    Ref<Image> divisionIcon, cupBracketIcon;
};

// The entries and the summary are gathered during loading, and the rows are then made from them
// anew for each standing. Entries, rows and openRow share one index, so they must keep the same
// order.
class CorvaneCupScreenController : public UIScreen {
public:
    static void describe(TypeDescription<CorvaneCupScreenController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

    // Shows that standing's tab, with the row of this cup open.
    void openCorvaneCupItem(CorvaneCupType type, int index);

private:
    // Fills userSummary and, for another player, the entries; it swallows a failed fetch so that
    // the screen still opens.
    Task<> fetchPlayer();
    void updateHeader();
    // Must be called with rising indexes from 0 on an empty rows, because the row's callbacks use
    // the index to find it again.
    void addRow(CorvaneCupType type, int index);
    void onRowExpanded(int index);
    void openRules() { openRulesAndRewards(true); }
    void openRewards() { openRulesAndRewards(false); }
    void openRulesAndRewards(bool onRules);

    Ref<ProfilePicController> profilePic;
    Ref<CorvaneCupPlayerView> player;
    Ref<Text> userNameLabel, dateStartedLabel, totalCupsLabel, bestFinishLabel, averageFinishLabel;
    Ref<UITabGroup> tabs;
    Ref<ScrollView> list;
    std::shared_ptr<Template> itemTemplate;

    std::string userId;
    // Null until the fetch succeeds, and still null afterwards if it fails.
    std::shared_ptr<UserSummary> userSummary;
    std::vector<CorvaneCupEntry> corvaneCupEntries;  // the newest first
    // One for each entry, showing the standing of the selected tab; replaced as a whole when the
    // standing changes.
    std::vector<Ref<CorvaneCupItem>> rows;
    // The row expanded last. Collapsing it doesn't reset this, so a change of tab opens that cup
    // again.
    int openRow = 0;
};

// Fetches a cup's standings once while loading and then switches between them without asking the
// server again.
class CorvaneCupLeadersModalController : public UIScreen {
public:
    static void describe(TypeDescription<CorvaneCupLeadersModalController>& type);
    struct LoadData {
        CorvaneCupType type{};
        std::string corvaneCupInstanceId, userId;
    };
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    void selectTab(CorvaneCupType type);

    Ref<UITabGroup> tabs;
    Ref<LeaderboardList> list;
    // Stays empty if the fetch fails, which shows as a list without rows.
    CorvaneCupLeaderboard leaderboard;
};

// The top prize of each bracket in one standing.
class CorvaneCupRewardController : public Component {
public:
    static void describe(TypeDescription<CorvaneCupRewardController>& type);
    // Adds to what is already there, so it is meant to be called once.
    void setData(const OrderedMap<CorvaneCupBracket, CorvaneCupRewardItem>& topCupRewards);

private:
    std::shared_ptr<Template> itemTemplate;
};

class CorvaneCupRewardItemController : public Component {
public:
    static void describe(TypeDescription<CorvaneCupRewardItemController>& type);
    void setData(CorvaneCupBracket bracket, const CorvaneCupRewardItem& reward);

private:
    Ref<Text> header, body;
    Ref<Image> medal;
};

// Its rules page works without any cup; its rewards page needs the id of one.
class CorvaneCupRulesAndRewardsController : public UIScreen {
public:
    static void describe(TypeDescription<CorvaneCupRulesAndRewardsController>& type);
    struct LoadData {
        std::shared_ptr<UserSummary> userSummary;  // may be none
        std::string corvaneCupId;                  // without one no rewards are listed
        std::optional<CorvaneCupBracket> bracket;
        bool openRules = true;
    };
    void afterLoad() override;

private:
    void showPage(int page);

    Ref<UITabGroup> tabs;
    Ref<CorvaneCupPlayerView> player;
    // Filled with invented figures, not with the player's.
    Ref<CorvaneCupItemContent> sample;
    Ref<CorvaneCupRewardController> overallRewards, tournamentRewards, battleRewards;
};
