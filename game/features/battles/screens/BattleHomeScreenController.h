// The lobby's divisions and cards, and what a card's button does (BattleEntry.cpp).
#pragma once
#include "engine/motion/Sequence.h"
#include "game/features/battles/screens/BattleEventItem.h"
#include "game/ui/framework/views/UIScreen.h"

class DivisionTabs;
class PageSnapper;
class RoyaleSelectScreenController;
class Template;
class WebImage;

// The index of a card in battleEventItems is also its page in horizontalScrollSnap; selection,
// removal and page turning all count on that.
class BattleHomeScreenController : public Component {
public:
    static void describe(TypeDescription<BattleHomeScreenController>& type);
    enum class EntryAction {
        none,
        standings,
        play,
        staging,
        join,
        closed,
        early,
        divisionNotMet,
        notStarted,
        alreadyEntered,
        started
    };
    // Static and given only a standing, so the decision can be made without a lobby on screen.
    static EntryAction entryActionFor(const BattleStanding& standing);

    // Resolves with the first schedule and its prizes; rejected when that has no battle.
    Promise<> followSchedule(RoyaleSelectScreenController& screen);
    // Draws from the schedule last taken. The first schedule doesn't lead here by itself, so it
    // has to be called once followSchedule's promise has resolved.
    void updateUI();
    void selectDivision(DivisionType type);
    // Amateur stands in until a division is chosen; updateUI makes that choice before it reads
    // this.
    DivisionType division() const { return selectedDivision.value_or(DivisionType::Amateur); }

protected:
    void onFocus(bool focused) override;

private:
    Task<> takeSchedule(BattleDivision::Battles battles);
    std::vector<DivisionType> offeredDivisions() const;
    DivisionType divisionToBeginWith() const;
    void updateItems();
    BattleEventItem& addItem();
    void removeItem(int index);
    void turnToHisBattle();
    void turnAwayFrom(const BattleEventItem& missed);
    void handleItemSnapped(int index);
    void updateHeader();
    std::string headerInfo() const;
    void startHeaderCycle();

    void enter(const BattleDivision& event);
    Task<> leaveFor(Promise<> way);
    Task<> runJoinFlow(BattleDivision event);
    Task<bool> chooseCueBall(BattleDivision event);
    Task<bool> canPay(BattleDivision event);
    Task<bool> join(BattleDivision event);

    Ref<Looks> looks;  // noEvents
    Ref<DivisionTabs> tabsContainer;
    Ref<Text> headerTitleField, headerInfoField;
    Ref<WebImage> divisionLogo;
    Ref<PageSnapper> horizontalScrollSnap;
    std::shared_ptr<Template> battleEventItemTemplate, pageDotTemplate;

    Ref<RoyaleSelectScreenController> royaleSelectController;
    // Settled once, by the first schedule; whether it is still pending tells takeSchedule if it
    // should redraw.
    Promise<> getBattleInfoPromise;
    BattleDivision::Battles scheduledBattles;
    std::vector<Ref<BattleEventItem>> battleEventItems;
    // Empty until the first drawing or a tab's choice, which is how onFocus knows that there is
    // something to redraw.
    std::optional<DivisionType> selectedDivision;
    Sequence headerSequence;
    // The prize is the first thing the header tells. removeOldItems is set on focus and holds for
    // a single updateItems, which clears it.
    bool headerShowsReward = true, removeOldItems = false;
    Task<> entering;
};

// Stands over the lobby while he joins, and says when he is in.
class BattleEnterModalController : public UIScreen {
public:
    static void describe(TypeDescription<BattleEnterModalController>& type);
    void afterLoad() override;  // opened with a `BattleDivision`
    void showToaster();

private:
    Ref<Looks> looks;  // toaster
    Ref<Text> headerField, body;
    Ref<WebImage> divisionLogo;
};
