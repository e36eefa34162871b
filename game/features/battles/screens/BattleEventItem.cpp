/*
 * Draws one battle in the list and keeps its card in step with the battle. Setup stores the
 * division and fills the fixed texts; refreshState then derives the state from the current
 * standing and sets looks, time and captions from it, and can be called again whenever something
 * may have changed. Two events go out: onEntered on a tap, and onMissed when a battle gets under
 * way without him.
 */
#include "game/features/battles/screens/BattleEventItem.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"

using Item = BattleEventItem;
using enum BattleEventState;

void BattleEventItem::describe(TypeDescription<BattleEventItem>& type) {
    // roundInfoItems is the one field not marked required; Setup loops over its size, so an empty
    // list just shows no rounds.
    type.name("BattleEventItem")
        .base<Component>()
        .field("looks", &Item::looks, required)
        .field("timeField", &Item::timeField, required)
        .field("eventTitle", &Item::eventTitle, required)
        .field("eventDetails", &Item::eventDetails, required)
        .field("corvaneCupValue", &Item::corvaneCupValue, required)
        .field("enterField", &Item::enterField, required)
        .field("upcomingField", &Item::upcomingField, required)
        .field("roundInfoItems", &Item::roundInfoItems)
        .operation("onEnter", &Item::onEnter);
}

// Running is tested before filling, so what is left at the end is a battle still ahead. A player
// who isn't entered sees CREATING_GROUPS as UPCOMING, since joining is possible only while
// FILLING.
BattleEventState BattleEventItem::stateFor(const BattleStanding& standing) {
    if (standing.state == BattleState::COMPLETED) return OVER;
    if (standing.isRunning()) return standing.isEnteredHere ? JOINED : IN_PROGRESS;
    const bool isOpen = standing.state == BattleState::FILLING;
    if (standing.isEnteredHere && (isOpen || standing.state == BattleState::CREATING_GROUPS))
        return JOINED_WAITING_FOR_START;
    // Eligibility plays no part here: an ineligible player gets JOINABLE too, and caption tells
    // him so.
    return isOpen && !standing.isEnteredElsewhere ? JOINABLE : UPCOMING;
}

BattleEventState BattleEventItem::state() const { return isGone ? OVER : stateFor(BattleStanding::in(event)); }

void BattleEventItem::Setup(BattleDivision shown) {
    event = std::move(shown);
    const auto& stages = event.division->stages;
    eventTitle->setText(event.battle->getName());
    eventDetails->setText(localized("battle.item-rounds", {{"amount", std::to_string(stages.size())}}));
    corvaneCupValue->setText(localized(event.battle->crvcPointsEnabled ? "common.yes" : "common.no"));
    // Goes over the widgets, not the stages: with 5 widgets and 3 stages, 0 to 2 are filled and 3
    // and 4 hidden. Stages beyond the last widget are counted in the details but not drawn.
    for (std::size_t index = 0; index < roundInfoItems.size(); ++index) {
        roundInfoItems[index]->object().setActive(index < stages.size());
        if (index < stages.size()) roundInfoItems[index]->show(*stages[index]);
    }
    refreshState();
}

void BattleEventItem::setStateOver() {
    // From here on state() answers OVER whatever the standing says, and Setup doesn't reset it.
    isGone = true;
    refreshState();
}

void BattleEventItem::setSelected(bool isSelected) { looks->show("side", !isSelected); }

void BattleEventItem::refreshState() {
    const BattleEventState now = state();
    // Every look is set on or off, so none remains from the state before. JOINABLE has no entry:
    // it is the card with all five off.
    for (const auto& [shown, look] : {std::pair(UPCOMING, "upcoming"),
                                      {JOINED_WAITING_FOR_START, "entered"},
                                      {JOINED, "rejoin"},
                                      {IN_PROGRESS, "inProgress"},
                                      {OVER, "over"}})
        looks->show(look, shown == now);
    timeField->setText(now == OVER                           ? localized("battle.item-closed")
                       : now == JOINED || now == IN_PROGRESS ? localized("battle.item-live")
                                                             : BattleUIUtil::timeUntil(event.battle->startTime));
    enterField->setText(caption(now, BattleStanding::in(event)));
    upcomingField->setText(enterField->text());
    // The new state is stored before the event is raised, and only a change into IN_PROGRESS
    // raises it, so repeated refreshes of a running battle stay quiet.
    if (std::exchange(shownState, now) != now && now == IN_PROGRESS) onMissed.raise();
}

// The states with a text of their own are dealt with first; only UPCOMING and JOINABLE reach the
// eligibility test and the price.
std::string BattleEventItem::caption(BattleEventState now, const BattleStanding& standing) const {
    if (now == OVER) return localized("battle.item-completed");
    if (now == IN_PROGRESS) return localized("battle.item-in-progress");
    if (now == JOINED) return localized(standing.isEliminated ? "battle.standings.title" : "battle.item-rejoin");
    if (now == JOINED_WAITING_FOR_START) return localized("battle.item-entered");
    if (!standing.isEligible) return localized("battle.item-not-eligible");
    return localized("battle.enter-button-text", {{"price", localizedNumber(event.division->cost)}});
}

void BattleEventItem::onEnter() {
    // A card marked over may still be tapped, but then raises nothing.
    if (!isGone) onEntered.raise(event);
}
