// What a player may look up about battles: their rules, the prize of each place, and who has won the most.
#pragma once
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class DivisionTabs;
class ListViewController;
class RankedPlayerRow;
class TavGeneralScrollAdapter;

// Opened with the `DivisionType` to begin with, or nothing.
class BattleRulesRewardsModalController : public UIScreen {
public:
    static void describe(TypeDescription<BattleRulesRewardsModalController>& type);
    void afterLoad() override;

private:
    Task<> takeSchedule(BattleDivision::Battles schedule);
    void showPrizes();

    Ref<Looks> looks;  // noRewards
    Ref<DivisionTabs> tabsContainer;
    Ref<ListViewController> rewardsList;

    std::shared_ptr<BattleConfig> battle;  // with its prizes
    DivisionType selectedDivision{};
};

class BattleLeadersListItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<BattleLeadersListItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<RankedPlayerRow> player;
    Ref<Text> coinField;
};

class BattleLeadersModalController : public UIScreen {
public:
    static void describe(TypeDescription<BattleLeadersModalController>& type);
    void afterLoad() override;

private:
    Task<> fetchLeaders();

    Ref<Looks> looks;  // listed, failed
    Ref<TavGeneralScrollAdapter> list;
};
