/*
 * Shows one slot's case and works out whether the slot is empty, locked, unlocking or ready. The
 * state is derived from the slot's own copy of the entry and the clock: loading and update events
 * replace the copy, and each replacement runs through refreshState, which raises the event of the
 * state and then writes the texts. Since time alone turns unlocking into ready, a periodic ping
 * repeats the check.
 */
#include "game/features/rewards/widgets/MysteryBoxSlot.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/CaseOpening.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/WebImage.h"

using enum MysteryBoxSlotState;

// The lock counts before the clock: a locked entry is LOCKED whatever its open time. DEFAULT is
// never returned, so it marks a slot that hasn't been refreshed yet.
static MysteryBoxSlotState stateOf(const std::optional<MysteryBoxEntry>& entry) {
    if (!entry) return EMPTY;
    if (entry->locked) return LOCKED;
    return entry->canBeOpened(TimeUtil::now()) ? READY : UNLOCKING;
}

void MysteryBoxSlot::describe(TypeDescription<MysteryBoxSlot>& type) {
    using C = MysteryBoxSlot;
    type.name("MysteryBoxSlot")
        .base<UIView>()
        .field("slotIndex", &C::slotIndex)
        .field("bagImage", &C::bagImage, required)
        .field("timeRemainingField", &C::timeRemainingField, required)
        .field("stripField", &C::stripField, required)
        .field("onEmptyState", &C::onEmptyState)
        .field("onLockedState", &C::onLockedState)
        .field("onUnlockingState", &C::onUnlockingState)
        .field("onReadyState", &C::onReadyState)
        .operation("onButtonPress", &C::onButtonPress);
}

void MysteryBoxSlot::afterLoad() {
    UIView::afterLoad();
    takeEntry(*currentUser()->mysteryBoxUserData);
    subscribe<MysteryBoxUpdatedEvent>([this](const auto& event) { takeEntry(*event.mysteryBoxUserData); });
    subscribe<PeriodicPingEvent>([this](const auto&) {
        // Only UNLOCKING changes with time, so the other states skip the ping. While it lasts,
        // each ping also renews the price and the time left.
        if (currentState == UNLOCKING) refreshState();
    });
}

void MysteryBoxSlot::takeEntry(const MysteryBoxUserData& cases) {
    // Entries are matched by their own slotIndex, not by their position in the list. Without a
    // match the copy is emptied and the picture isn't touched.
    const auto own = std::ranges::find(cases.entries, slotIndex, &MysteryBoxEntry::slotIndex);
    userEntry = own == cases.entries.end() ? std::nullopt : std::optional(*own);
    if (userEntry) bagImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(userEntry->bagType)).done();
    refreshState();
}

void MysteryBoxSlot::refreshState() {
    currentState = stateOf(userEntry);
    switch (currentState) {
        case LOCKED:
            onLockedState.raise();
            break;
        case UNLOCKING:
            onUnlockingState.raise();
            break;
        case READY:
            onReadyState.raise();
            break;
        default:
            onEmptyState.raise();
    }
    updateUI();
}

void MysteryBoxSlot::updateUI() {
    // userEntry is read without a check here and below, since stateOf gives LOCKED and UNLOCKING
    // only for an entry that exists.
    if (currentState == LOCKED)
        stripField->setText(localized("mystery.mysteryBox-foundIn", {{"val", std::to_string(userEntry->tier)}}));
    if (currentState == READY) stripField->setText(localized("mystery.open"));
    if (currentState != UNLOCKING) return;
    const CurrencyPrice cost = service<MysteryBoxServiceApi>().getSpeedUpCost(*userEntry);
    stripField->setText(getSpriteTagByCurrencyType(cost.currency) + ' ' +
                        toBigRounded(static_cast<std::int64_t>(cost.price)));
    timeRemainingField->setText(TimeUtilFormatter::timeRemainingFormat(userEntry->openTime - TimeUtil::now()));
}

void MysteryBoxSlot::onButtonPress() {
    if (!userEntry) return;
    if (currentState == READY)
        openCase(*userEntry).forget();
    else
        openModal(TemplatePaths::MysteryBoxUnlockModal, slotIndex);
}

// Takes the entry by value, because it empties userEntry, the very object the caller passed, and
// still needs the case afterwards.
Task<> MysteryBoxSlot::openCase(MysteryBoxEntry entry) {
    const InputLock lock = lockInput(lockKey, LockVisual::none);
    // Emptied before the answer comes, so that a second press finds no entry and stops at once.
    userEntry.reset();
    refreshState();
    const bool isOpen = co_await CaseOpening::reveal(service<MysteryBoxServiceApi>().openMysteryBox(entry),
                                                     entry.bagType, "mystery-box");
    // The view may have gone during the wait, hence isAlive. The entry is read anew from the
    // user's data, so the slot shows what they hold by then.
    if (!isOpen && isAlive()) takeEntry(*currentUser()->mysteryBoxUserData);  // the case is still his
}
