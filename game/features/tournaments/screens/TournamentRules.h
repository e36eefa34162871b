// The rules of a tournament and what its ranks win, and the rules of one of its tables.
#pragma once
#include "game/features/tournaments/api/TournamentLoadData.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/views/UIScreen.h"

class DivisionTabs;
class ListViewController;
class Template;
class UITabGroup;

// The prizes of one division.
class TournamentRewardsController : public Component {
public:
    static void describe(TypeDescription<TournamentRewardsController>& type);
    void show(const TournamentConfigItem& config, const TournamentUIUtil::Division& division);

private:
    Ref<ListViewController> list;
    Ref<Object> tooltipParent;
};

// Opened with a `std::shared_ptr<TournamentInfo>`.
class TournamentRulesRewardsModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentRulesRewardsModalController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    const TournamentInfo& tournament() const { return *loadData<std::shared_ptr<TournamentInfo>>(); }
    Task<> fetchRewards();
    void selectDivision(DivisionType type);
    void onRulesEnter() { showTab(false); }
    void onRewardsEnter() { showTab(true); }
    void showTab(bool isRewards);

    Ref<Looks> looks;  // rewards, noRewards
    Ref<TournamentHeaderController> header;
    Ref<DivisionTabs> divisionTabs;
    Ref<TournamentRewardsController> rewardsView;
    Ref<Text> rewardTabTitle, tournamentRulesText;

    std::shared_ptr<TournamentConfigItem> updatedTournamentConfig;  // with its prizes
    DivisionType selectedDivision{};
};

// Two tabs over a layer of its own, for a template whose rules and rewards are views by themselves. Both are loaded
// with the screen's own data.
class RulesRewardsController : public UIScreen {
public:
    static void describe(TypeDescription<RulesRewardsController>& type);
    struct LoadData {
        std::shared_ptr<TournamentInfo> tournamentInfo;
        std::shared_ptr<TournamentUIUtil::Division> selectedDivision;
        Ref<DivisionTabs> divisionSelectedPublisher = {};  // tells the views of another division
        Ref<RulesRewardsController> view = {};             // set by the screen
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    Promise<> handleTabSelected(int index);

    Ref<UITabGroup> tabs;
    Ref<UILayer> subViews;
    Ref<UIView> rulesView, rewardsView;
};

// How a table is scored, in lines.
class TournamentRulesItemController : public Component {
public:
    static void describe(TypeDescription<TournamentRulesItemController>& type);
    void setData(const TournamentChallengeConfig& challenge);

private:
    void addShotBullets(Object& content, const TiebreakerPoints& points) const;
    void addStyle(const TournamentChallengeConfig& challenge, TournamentChallengeStyle style) const;
    void addRulesBullet(Object& content, const std::string& key, int points = 0) const;

    Ref<Looks> looks;  // forPoints
    Ref<Text> scoreTypeDescriptionLabel;
    Ref<Object> rulesContent, shotPointsContent, penaltyPointsContent;
    std::shared_ptr<Template> bulletTemplate;
};

class TournamentRulesScreenController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentRulesScreenController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    void onContinueButtonClicked();

    Ref<TournamentHeaderController> header;
    Ref<TournamentRulesItemController> tournamentRulesItemController;
};
