/*
 * Puts the cue in use on the left card and, when the player has opened a different one, that cue
 * on the right card with a button to equip it. afterLoad takes the opened cue from the load data,
 * and what follows compares that id with the equipped bag. The button depends on followUnlock,
 * which runs at load and again on cue updates. equip waits for the server, spreads the news of the
 * change, marks the right card as selected and then dismisses the modal.
 */
#include "game/features/inventory/screens/CueInfoModalController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/features/home/widgets/TutorialPointer.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/ui/toolkit/TavButton.h"

void CueInfoModalController::describe(TypeDescription<CueInfoModalController>& type) {
    using C = CueInfoModalController;
    type.name("CueInfoModalController")
        .base<UIScreen>()
        .field("title", &C::title, required)
        .field("rightItem", &C::rightItem, required)
        .field("topHud", &C::topHud, required)
        .field("informationButton", &C::informationButton, required)
        .field("rightEquipButton", &C::rightEquipButton, required)
        .field("leftCueItemController", &C::leftCueItemController, required)
        .field("rightCueItemController", &C::rightCueItemController, required)
        .field("onEquipped", &C::onEquipped)
        .operation("onEquip", &C::onEquip);
}

void CueInfoModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<CueInfoLoadData>();
    openedCueId = data.cue->cueId;
    // Both lead to popups, which would open below a modal that stands over a case.
    topHud->setActive(!data.hideTopHud);
    informationButton->setActive(!data.hideTopHud);
    // Opening the cue already in use leaves nothing to compare: the right item is hidden, and the
    // method returns before it fills that card or subscribes to updates.
    const bool compares = openedCueId != equippedBag().selectedCueId;
    title->setText(localized(compares ? "inventory.label.compare" : "inventory.label.equipped"));
    rightItem->setActive(compares);
    showCue(*leftCueItemController, equippedBag().selectedCueId);
    if (!compares) return;
    showCue(*rightCueItemController, openedCueId);
    followUnlock();
    subscribe<InventoryCuesUpdatedEvent>([this](const auto&) { followUnlock(); });
}

void CueInfoModalController::showCue(CueItemController& card, const std::string& cueId) {
    card.allowUpgrading(!loadData<CueInfoLoadData>().disableUpgrading);
    card.setProgressionItem(inventoryService().getCueProgressionItem(cueId, 0), true);
    card.refreshUI(true);
    card.OnUpgradeSequence.add(whileLoaded(), [this](bool start) { onCueUpgrade(start); });
}

// A cue whose cards have just become enough is unlocked while he looks at it.
void CueInfoModalController::followUnlock() {
    // A cue that the player doesn't own gives an empty result here and counts as not usable, just
    // like a locked one.
    const auto owned = ownedCue(openedCueId);
    const bool isUsable = owned && !owned->isLocked();
    if (isUsable && rightCueItemController->state() == CueItemController::State::Locked)
        rightCueItemController->updateCue();
    // The cue in use can't be equipped again, so the button also stays off when an update arrives
    // after a successful equip.
    rightEquipButton->SetInteractable(isUsable && openedCueId != equippedBag().selectedCueId);
}

void CueInfoModalController::didShow() {
    UIScreen::didShow();
    if (isOpeningCase() || !isTutorialStepDue(PoolFTUEManager::EQUIP_CUE)) return;
    PoolFTUEManager::instance()->openFtueStep(PoolFTUEManager::EQUIP_CUE,
                                              {.tutorialTarget = &rectOf(*rightEquipButton)});
}

void CueInfoModalController::beginUnload(ViewPromise unloadPromise) {
    UIScreen::beginUnload(unloadPromise);
    // The callback is optional. It runs however the modal comes to be unloaded, not just after
    // equipping.
    if (const auto& tell = loadData<CueInfoLoadData>().onWindowClosed) tell();
}

// An upgrade on one card takes the upgrade button from both, so a second can't be started from the
// other card until the first reports its end with false.
void CueInfoModalController::onCueUpgrade(bool start) {
    leftCueItemController->toggleUpgradeButton(!start);
    rightCueItemController->toggleUpgradeButton(!start);
}

Task<> CueInfoModalController::equip() {
    // A second press while the first still waits for the server ends here. The flag stays true
    // after a success, which also covers the delay before the modal is dismissed, and goes back to
    // false after a failure so that he can try again.
    if (std::exchange(isEquipping, true)) co_return;
    PoolFTUEManager::instance()->dismissOpenStep();
    // Copied before the wait, so that calling it afterwards doesn't go through the load data.
    const auto confirm = loadData<CueInfoLoadData>().onEquipConfirmed;
    rightEquipButton->getComponent<Looks>()->add("busy");
    const bool isEquipped = co_await isAccepted(all(inventoryService().selectCue(currentUser(), openedCueId)));
    // These follow from the server's acceptance and not from what is on screen, so they come
    // before the check that the modal is still loaded.
    if (isEquipped) {
        EventBusRef::instance()->eventBus().publish(InventoryEquippedCueChanged{openedCueId});
        if (confirm) confirm();
        PoolFTUEManager::instance()->markTutorialStepComplete(PoolFTUEManager::EQUIP_CUE, false);
    }
    // The rest touches this modal's own widgets, which may have been unloaded during the wait.
    if (!isAlive() || loadState() != LoadState::DONE_LOADING) co_return;
    isEquipping = isEquipped;
    rightEquipButton->getComponent<Looks>()->remove("busy");
    if (!isEquipped) co_return;
    leftCueItemController->setSelected(false);
    rightCueItemController->setSelected(true);
    rightEquipButton->SetInteractable(false);
    onEquipped.raise();
    delayedCall(whileLoaded(), 1, [this] { dismiss(); });
}
