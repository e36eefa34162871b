/*
 * Runs the modal for one case in a slot, from starting its unlock to opening it. The load data
 * holds only the slot index, so the entry is looked up afresh whenever it is needed and its state
 * is worked out from the user's entries. Updates and pings redraw the modal, and the button starts
 * the unlock, opens the case or pays to hurry it, depending on the state. The requests run as
 * coroutines, which check that the modal is still alive after waiting before they touch it.
 */
#include "game/features/rewards/screens/MysteryCaseUnlockModalController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/rewards/screens/CaseCountdown.h"
#include "game/features/rewards/screens/InfoModals.h"
#include "game/features/rewards/widgets/CaseOpening.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/WebImage.h"

using Modal = MysteryCaseUnlockModalController;

// The configured duration goes through the user service first, so the text shows the wait that
// applies to this user.
static std::string waitText(const MysteryBoxEntry& entry) {
    const Duration usual = service<MysteryBoxServiceApi>().getMysteryBoxConfig(entry)->durationToOpen.toDuration();
    return TimeUtilFormatter::timeRemainingFormatApproximation(service<UserServiceApi>().getDurationToOpenBag(usual));
}

void MysteryCaseUnlockModalController::describe(TypeDescription<MysteryCaseUnlockModalController>& type) {
    type.name("MysteryCaseUnlockModalController")
        .base<UIScreen>()
        .field("looks", &Modal::looks, required)
        .field("header", &Modal::header, required)
        .field("caseNameField", &Modal::caseNameField, required)
        .field("subTitle", &Modal::subTitle, required)
        .field("buttonText", &Modal::buttonText, required)
        .field("priceText", &Modal::priceText, required)
        .field("caseImage", &Modal::caseImage, required)
        .field("countdown", &Modal::countdown, required)
        .field("watchAndEarnController", &Modal::watchAndEarnController, required)
        .field("caseAttributeDistributionUI", &Modal::caseAttributeDistributionUI, required)
        .operation("onButtonPressed", &Modal::onButtonPressed);
}

// Returns a copy, so that callers can hold it across a wait while the user's data changes. It is
// empty once no entry has this slot index.
std::optional<MysteryBoxEntry> MysteryCaseUnlockModalController::entry() const {
    const auto* const found =
        firstWhere(currentUser()->mysteryBoxUserData->entries, &MysteryBoxEntry::slotIndex, loadData<int>());
    return found ? std::optional(*found) : std::nullopt;
}

// An entry that is no longer locked is unlocking as long as it can be sped up, and ready after
// that. A locked one waits in line if some entry is being unlocked: with one case running, the
// other locked ones are waitingInLine, and with none running they are locked.
MysteryCaseUnlockModalController::State MysteryCaseUnlockModalController::stateOf(const MysteryBoxEntry& entry) {
    const auto isUnlocking = [](const MysteryBoxEntry& one) { return one.canBeSpeedUp(TimeUtil::now()); };
    if (!entry.locked) return isUnlocking(entry) ? State::unlocking : State::ready;
    return std::ranges::any_of(currentUser()->mysteryBoxUserData->entries, isUnlocking) ? State::waitingInLine
                                                                                        : State::locked;
}

void MysteryCaseUnlockModalController::afterLoad() {
    UIScreen::afterLoad();
    // What stays the same while the modal is open is set here once; what depends on the state or
    // the time is left to updateUI.
    const MysteryBoxEntry own = service<MysteryBoxServiceApi>().getUserEntry(*currentUser(), loadData<int>());
    caseNameField->setText(
        localized("common.mystery-bag", {{"bagType", BagTypeUtil::getBagTypeDisplayName(own.bagType)}}));
    subTitle->setText(localized("mystery.modal.foundIn", {{"val", std::to_string(own.tier)}}));
    caseImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(own.bagType)).done();
    caseAttributeDistributionUI->setData(own.bagType, own.tier, false);
    subscribe<MysteryBoxUpdatedEvent>([this](const auto&) { updateUI(); });
    subscribe<PeriodicPingEvent>([this](const auto&) { updateUI(); });
    updateUI();
}

void MysteryCaseUnlockModalController::updateUI() {
    // Indexed by the number of the state, so the names must keep the order of the enumerators.
    constexpr const char* lookNames[] = {"locked", "waitingInLine", "unlocking", "ready"};
    const std::optional<MysteryBoxEntry> own = entry();
    // If the case is gone, the modal keeps its last look; the next press of the button closes it.
    if (!own) return;
    if (!own->locked) countdown->countTo(own->openTime);
    // While the countdown is racing, the modal still looks as if the case were unlocking, even if
    // stateOf already says ready.
    const State state = countdown->isRacing() ? State::unlocking : stateOf(*own);
    looks->setLook(lookNames[static_cast<int>(state)]);
    header->setText(localized(state == State::unlocking ? "mystery.modal.speedUpCase" : "mystery.modal.unlockCase"));
    buttonText->setText(state == State::locked ? localized("mystery.modal.startUnlock", {{"val", waitText(*own)}})
                                               : localized("mystery.modal.openNowReady"));
    priceText->setText(localized("mystery.modal.openNow",
                                 {{"val", getCurrencyText(service<MysteryBoxServiceApi>().getSpeedUpCost(*own))}}));
    // updateUI runs on each ping, so the video button is initialised again only when the state has
    // changed.
    if (std::exchange(shownState, state) != state)
        watchAndEarnController->Init(WatchToEarnLocation::SPEED_UP_MYSTERY_BOX, state == State::unlocking);
}

void MysteryCaseUnlockModalController::onButtonPressed() {
    const std::optional<MysteryBoxEntry> own = entry();
    if (!own) return dismiss();
    // Goes by the entry alone and not by the racing countdown, so a press during the race opens a
    // ready case without a price. The default covers unlocking and waitingInLine, which both cost
    // currency.
    switch (stateOf(*own)) {
        case State::locked:
            return startUnlockingCase(*own).forget();
        case State::ready:
            return openCase(service<MysteryBoxServiceApi>().openMysteryBox(*own), own->bagType).forget();
        default:
            return purchaseUnlock(*own).forget();
    }
}

// Takes the entry by value because the coroutine can outlive the caller's local copy. The input
// stays locked until it ends, and a refusal shows the problem and leaves the modal open.
Task<> MysteryCaseUnlockModalController::startUnlockingCase(MysteryBoxEntry locked) {
    const InputLock lock = lockInput(lockKey, LockVisual::none);
    try {
        co_await service<MysteryBoxServiceApi>().unlockMysteryBox(locked);
        if (isAlive()) dismiss();
    } catch (const Exception& refusal) {
        showProblem(refusal);
    }
}

Task<> MysteryCaseUnlockModalController::purchaseUnlock(MysteryBoxEntry unopened) {
    // The price is fixed before the wait, so that the check, the request and the analytics all use
    // the same one.
    const CurrencyPrice cost = service<MysteryBoxServiceApi>().getSpeedUpCost(unopened);
    // Time may have passed in canAfford, so everything is checked again: the modal may be gone,
    // the entry may be gone, or the case may have become ready, in which case nothing is paid.
    // isAlive has to come before entry, which reads the modal's own data.
    if (!co_await canAfford(cost) || !isAlive() || !entry() || stateOf(*entry()) == State::ready) co_return;
    // Runs only after the request has succeeded, so a refused purchase isn't reported as spent. It
    // passes the grants on, because the reveal needs them.
    const auto paid = [cost](const RewardGrants& grants) {
        GameAnalyticsUtils::sendAnalyticsCurrencyFlow({cost}, AnalyticsWord::MYSTERY_BOX_SPEEDUP,
                                                      GameAnalyticsUtils::getLocationName(AnalyticsWord::MAIN_MENU));
        return grants;
    };
    co_await openCase(
        service<MysteryBoxServiceApi>().speedUpMysteryBox(unopened, static_cast<int>(cost.price)).then(*this, paid),
        unopened.bagType);
}

// Shared by the paid and the unpaid way. The input is locked only from here on, not while
// canAfford runs, and the modal stays open if the reveal returns false.
Task<> MysteryCaseUnlockModalController::openCase(Promise<RewardGrants> request, BagType bagType) {
    const InputLock lock = lockInput(lockKey, LockVisual::none);
    if (co_await CaseOpening::reveal(request, bagType, "speedup") && isAlive()) dismiss();
}
