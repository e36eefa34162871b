/*
 * Fills the battle lobby from the schedule: a tab for each division offered, a page of cards for
 * the chosen one, and a header line that alternates between prize and time. followSchedule wires
 * the events; a schedule then passes through takeSchedule, which waits for the prizes, to
 * updateUI, and from there to the tabs, the cards and the header. The first schedule only settles
 * the promise, while later ones redraw. Cards, pages and dots run in parallel by index, so they
 * are added and removed together.
 */
#include "game/features/battles/screens/BattleHomeScreenController.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/battles/screens/RoyaleSelectScreenController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/widgets/WebImage.h"

using Home = BattleHomeScreenController;
using BattleUIUtil::battleService;

namespace {
// The header text stands at full strength for headerSeconds, between a fade in and a fade out of
// headerFadeSeconds each.
constexpr float headerFadeSeconds = 0.5f, headerSeconds = 3;
}

void BattleHomeScreenController::describe(TypeDescription<BattleHomeScreenController>& type) {
    type.name("BattleHomeScreenController")
        .base<Component>()
        .field("looks", &Home::looks, required)
        .field("tabsContainer", &Home::tabsContainer, required)
        .field("headerTitleField", &Home::headerTitleField, required)
        .field("headerInfoField", &Home::headerInfoField, required)
        .field("divisionLogo", &Home::divisionLogo, required)
        .field("horizontalScrollSnap", &Home::horizontalScrollSnap, required)
        .field("battleEventItemTemplate", &Home::battleEventItemTemplate, required)
        .field("pageDotTemplate", &Home::pageDotTemplate, required);
}

// ---- the schedule ----

Promise<> BattleHomeScreenController::followSchedule(RoyaleSelectScreenController& screen) {
    // Both widget handlers are bound to the screen's loaded time. The promise returned below is
    // settled later by takeSchedule, so this method itself waits for nothing.
    royaleSelectController = &screen;
    tabsContainer->onSelected.add(screen.whileLoaded(), [this](DivisionType type) { selectDivision(type); });
    horizontalScrollSnap->onPageChanged.add(screen.whileLoaded(), [this](int page) { handleItemSnapped(page); });
    screen.subscribe<BattleScheduleUpdatedEvent>(
        [this](const auto& event) { takeSchedule(event.scheduledBattles).forget(); });
    screen.subscribe<PeriodicPingEvent>([this](const auto&) {
        // Time alone can change a card's state, so the cards are refreshed on each ping as well as
        // on a new schedule.
        for (const Ref<BattleEventItem>& item : battleEventItems) item->refreshState();
    });
    return getBattleInfoPromise;
}

// The schedule is taken by value because the coroutine still reads it after the wait, when the
// event that brought it may be gone.
Task<> BattleHomeScreenController::takeSchedule(BattleDivision::Battles battles) {
    scheduledBattles = battles;
    std::vector<Promise<>> prizes;
    // A failed prize request is reported and goes no further; allSettled then waits for the rest,
    // so one battle without prizes doesn't keep the others from showing.
    for (const auto& battle : battles)
        prizes.push_back(all(battleService().getBattleRewardsAndUpdateConfigIfNeeded(battle->id))
                             .fail(*this, CrashManager::sendHandledCrashReport));
    co_await allSettled(prizes);
    // The component may have been destroyed during the wait, and past this point its members are
    // used.
    if (!isAlive()) co_return;
    // Only the first schedule finds the promise pending. If that one was empty and the promise was
    // rejected, a later schedule still arrives here and draws the lobby.
    if (!getBattleInfoPromise.isPending())
        updateUI();
    else if (battles.empty())
        getBattleInfoPromise.reject(std::make_exception_ptr(NonFatalException("No scheduled Battles")));
    else
        getBattleInfoPromise.resolve();
}

void BattleHomeScreenController::onFocus(bool) {
    // Coming back to the lobby is the moment when cards of vanished battles may be taken away;
    // until then they stay and are marked as over. Without a chosen division nothing has been
    // drawn yet, so there is nothing to update.
    removeOldItems = true;
    if (selectedDivision) updateUI();
}

// ---- divisions ----

std::vector<DivisionType> BattleHomeScreenController::offeredDivisions() const {
    // Each division comes once, in the order of its first appearance: battles with {A, B} and {B,
    // C} give A, B, C. The tabs are shown in this order.
    std::vector<DivisionType> types;
    for (const auto& battle : scheduledBattles)
        for (const auto& division : battle->config->divisions)
            if (!holds(types, division->divisionType)) types.push_back(division->divisionType);
    return types;
}

// The division of a battle which he is in, or else the highest that he may enter.
DivisionType BattleHomeScreenController::divisionToBeginWith() const {
    for (const auto& battle : scheduledBattles)
        if (const auto entry = battleService().getActiveUserBattleEntry(battle->id)) return entry->division;
    // Needs at least one offered division, since front() on an empty vector is undefined; updateUI
    // returns before this when there is none. If he may enter none of them, the first stays
    // chosen. The loop keeps the last eligible one, so "highest" rests on the divisions being
    // listed in ascending order.
    const std::vector<DivisionType> offered = offeredDivisions();
    DivisionType best = offered.front();
    for (const DivisionType type : offered)
        if (type <= battleService().getMaxEligibleDivision()) best = type;
    return best;
}

void BattleHomeScreenController::selectDivision(DivisionType type) {
    if (!holds(offeredDivisions(), type)) return;
    // Clearing the cards makes updateItems treat what follows as a first filling, which also turns
    // the page to the battle that concerns him in the new division.
    selectedDivision = type;
    while (!battleEventItems.empty()) removeItem(0);
    updateUI();
}

// The choice of division comes first, because the tabs, cards and header all read division(). Once
// set, it is kept through later schedules.
void BattleHomeScreenController::updateUI() {
    const std::vector<DivisionType> offered = offeredDivisions();
    looks->show("noEvents", offered.empty());
    if (offered.empty()) {
        while (!battleEventItems.empty()) removeItem(0);
        return;
    }
    if (!selectedDivision) selectedDivision = divisionToBeginWith();
    tabsContainer->show(offered, division());
    updateItems();
    updateHeader();
}

// ---- cards ----

// A battle that has begun without him gets no new card; one that is there stays.
void BattleHomeScreenController::updateItems() {
    // Must be read before cards are added: only a list that starts empty may turn the page,
    // otherwise each new schedule would pull him away from the card he is looking at.
    const bool isFirstFilling = battleEventItems.empty();
    // Runs from the back, so that removing a card doesn't shift the ones still to be checked.
    for (int index = static_cast<int>(battleEventItems.size()) - 1; index >= 0; --index) {
        if (BattleDivision::in(scheduledBattles, battleEventItems[index]->getId(), division())) continue;
        removeOldItems ? removeItem(index) : battleEventItems[index]->setStateOver();
    }
    removeOldItems = false;
    for (const auto& battle : scheduledBattles) {
        const auto event = BattleDivision::of(battle->config, division());
        if (!event) continue;
        // Cards are matched by battle id, so a known one is set up again in place and keeps its
        // page. New ones go to the end.
        const auto known =
            std::ranges::find(battleEventItems, event->id(), [](const auto& item) { return item->getId(); });
        const BattleEventState state = BattleEventItem::stateFor(BattleStanding::in(*event));
        if (known != battleEventItems.end())
            (*known)->Setup(*event);
        else if (state != BattleEventState::IN_PROGRESS && state != BattleEventState::OVER)
            addItem().Setup(*event);
    }
    if (isFirstFilling) turnToHisBattle();
    // Cards may have been added or removed without a page change being reported, so the selection
    // is applied again here.
    handleItemSnapped(horizontalScrollSnap->currentPage());
}

BattleEventItem& BattleHomeScreenController::addItem() {
    Object& card =
        *instantiate(battleEventItemTemplate, &horizontalScrollSnap->getComponent<ScrollView>()->content->object());
    instantiate(pageDotTemplate, &horizontalScrollSnap->pagination->object());
    // The reference is to the component and not to the vector's slot, so the handler below may
    // keep it while the vector grows.
    BattleEventItem& item = *battleEventItems.emplace_back(card.getComponent<BattleEventItem>());
    item.onEntered.add(*this, [this](const BattleDivision& event) { enter(event); });
    item.onMissed.add(*this, [this, &item] { turnAwayFrom(item); });
    return item;
}

void BattleHomeScreenController::removeItem(int index) {
    battleEventItems.erase(battleEventItems.begin() + index);
    // Takes out the page at the same index as the erased card, which keeps the two lists aligned.
    destroy(horizontalScrollSnap->removePage(index));
    // The dots are interchangeable, so the last one goes whichever card was removed. It is
    // detached first, so that the next removal in a loop can't find the same dot again.
    Object& dot = horizontalScrollSnap->pagination->object().getComponentsInChildren<Toggle>().back()->object();
    dot.setParent(nullptr);
    destroy(&dot);
}

// The first in which he still plays, or that he can enter.
void BattleHomeScreenController::turnToHisBattle() {
    // The order of the cards decides between the two conditions: a joinable card at 0 is chosen
    // before an entered one at 1. With no match the first page is shown.
    const auto awaitsHim = [](const Ref<BattleEventItem>& item) {
        return battleService().getActiveUserBattleEntry(item->getId()) || item->state() == BattleEventState::JOINABLE;
    };
    const auto first = std::ranges::find_if(battleEventItems, awaitsHim);
    horizontalScrollSnap->jumpToPage(
        first == battleEventItems.end() ? 0 : static_cast<int>(first - battleEventItems.begin()));
}

// To the next one, which he can still enter; unless he looks at another already.
void BattleHomeScreenController::turnAwayFrom(const BattleEventItem& missed) {
    const auto card = std::ranges::find(battleEventItems, &missed, [](const auto& item) { return item.get(); });
    const int page = static_cast<int>(card - battleEventItems.begin());
    if (page == horizontalScrollSnap->currentPage()) horizontalScrollSnap->goToPage(page + 1);
}

void BattleHomeScreenController::handleItemSnapped(int index) {
    for (int place = 0; const Ref<BattleEventItem>& item : battleEventItems) item->setSelected(place++ == index);
}

// ---- the line above the cards ----

void BattleHomeScreenController::updateHeader() {
    headerTitleField->setText(localized("battle.header-title", {{"division", divisionName(division())}}));
    showDivisionLogo(*divisionLogo, division());
    headerInfoField->setText(headerInfo());
    // updateUI runs with every later schedule; restarting a running cycle would set its wait back
    // each time.
    if (!headerSequence.isActive()) startHeaderCycle();
}

// The cases go by precedence: a division above his reach, then a battle he has entered in this
// division, then the time or prize of the last scheduled battle that has the division. An entry in
// another division doesn't count here.
std::string BattleHomeScreenController::headerInfo() const {
    if (division() > battleService().getMaxEligibleDivision())
        return localized("battle.header-info-eligible", {{"division", divisionName(division())}});
    std::optional<BattleDivision> last;
    for (const auto& battle : scheduledBattles) {
        const auto entry = battleService().getActiveUserBattleEntry(battle->id);
        if (entry && entry->division == division())
            return localized(battle->config->isActive() ? "battle.header-info-started" : "battle.header-info-waiting");
        if (const auto event = BattleDivision::of(battle->config, division())) last = event;
    }
    if (!last) return "";
    if (!headerShowsReward)
        return localized("battle.header-info-time",
                         {{"time", std::to_string(last->battle->joinDuration.toDuration().wholeMinutes())}});
    const auto& rewards = last->division->rewardPreview.rewards;
    return localized("battle.header-info-coins",
                     {{"amount", rewards.empty() ? "???" : toBigRounded(rewards.front().coins)}});
}

// Words that would come again don't fade.
void BattleHomeScreenController::startHeaderCycle() {
    // One round lasts 4 seconds: the callback comes after 3.5, and 0.5 follow it. The fade out
    // starts at 3.5, the words change at 4, they are fully visible at 4.5, and the next fade out
    // starts at 7.5, which leaves 3 seconds to read.
    headerSequence = Sequence(*this, {.loops = -1});
    headerSequence.appendInterval(headerSeconds + headerFadeSeconds).appendCallback([this] {
        headerShowsReward = !headerShowsReward;
        // The flag has flipped all the same, so the next round compares with the other text.
        if (headerInfo() == headerInfoField->text()) return;
        CanvasGroup& group = *headerInfoField->getComponent<CanvasGroup>();
        tween(group, &CanvasGroup::alpha, 0.f, headerFadeSeconds);
        delayedCall(*this, headerFadeSeconds, [this, &group] {
            // The text is built anew after the fade out, as the schedule or division may have
            // changed meanwhile.
            headerInfoField->setText(headerInfo());
            tween(group, &CanvasGroup::alpha, 1.f, headerFadeSeconds);
        });
    });
    headerSequence.appendInterval(headerFadeSeconds);
}
