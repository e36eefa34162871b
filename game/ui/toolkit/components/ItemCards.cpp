/*
 * Turns the state of an inventory card into which of its parts are visible. The simple card sets
 * its parts anew in each frame, while the other compares its state, selection and newness with
 * what it last showed and acts on the differences. Setters only store values, and onFrame does the
 * work, so several changes between two frames show as the last one. Upgrade messages are sent at
 * once and leave the state alone.
 */
#include "game/ui/toolkit/components/ItemCards.h"

#include "engine/canvas/Looks.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AnimatorHelpers.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/TavButton.h"

// Parts are optional: a card that lacks one simply leaves the reference unset.
static void show(const Ref<Object>& part, bool shown) {
    if (part) part->setActive(shown);
}

static void send(const Ref<StateEnteredMessenger>& messenger) {
    if (messenger) messenger->SendStateEnteredMessages();
}

void describe(EnumDescription<InventoryItemBasic::ItemStates>& type) {
    type.value("Locked", InventoryItemBasic::ItemStates::Locked)
        .value("InProgress", InventoryItemBasic::ItemStates::InProgress)
        .value("Unlocked", InventoryItemBasic::ItemStates::Unlocked);
}

void InventoryItemBasic::describe(TypeDescription<InventoryItemBasic>& type) {
    type.name("InventoryItemBasic")
        .base<Component>()
        .field("state", &InventoryItemBasic::state)
        .field("notify", &InventoryItemBasic::notify)
        .field("lockedObject", &InventoryItemBasic::lockedObject)
        .field("notificationIcon", &InventoryItemBasic::notificationIcon)
        .field("explanationText", &InventoryItemBasic::explanationText)
        .field("actionButton", &InventoryItemBasic::actionButton)
        .field("progressButton", &InventoryItemBasic::progressButton)
        .field("progressBar", &InventoryItemBasic::progressBar);
}

// Locked shows the lock and the explanation, InProgress adds the progress button and bar to them,
// and Unlocked shows the action button alone. The notification icon depends on its own flag and
// can go with any state.
void InventoryItemBasic::onFrame() {
    show(lockedObject, state != ItemStates::Unlocked);
    show(explanationText, state != ItemStates::Unlocked);
    show(progressButton, state == ItemStates::InProgress);
    show(progressBar, state == ItemStates::InProgress);
    show(actionButton, state == ItemStates::Unlocked);
    show(notificationIcon, notify);
}

void describe(EnumDescription<PoolInventoryItemCue::ItemStates>& type) {
    type.value("Starter", PoolInventoryItemCue::ItemStates::Starter)
        .value("Locked", PoolInventoryItemCue::ItemStates::Locked)
        .value("InProgress", PoolInventoryItemCue::ItemStates::InProgress)
        .value("UpgradeAvailable", PoolInventoryItemCue::ItemStates::UpgradeAvailable)
        .value("UpgradeReady", PoolInventoryItemCue::ItemStates::UpgradeReady)
        .value("FullyUpgraded", PoolInventoryItemCue::ItemStates::FullyUpgraded);
}

void PoolInventoryItemCue::describe(TypeDescription<PoolInventoryItemCue>& type) {
    type.name("PoolInventoryItemCue")
        .base<Component>()
        .field("ItemState", &PoolInventoryItemCue::ItemState)
        .field("Selected", &PoolInventoryItemCue::Selected)
        .field("New", &PoolInventoryItemCue::New)
        .field("itemButton", &PoolInventoryItemCue::itemButton)
        .field("selectedObject", &PoolInventoryItemCue::selectedObject)
        .field("newObject", &PoolInventoryItemCue::newObject)
        .field("greenFill", &PoolInventoryItemCue::greenFill)
        .field("stateEnteredReporter", &PoolInventoryItemCue::stateEnteredReporter)
        .field("looks", &PoolInventoryItemCue::looks)
        .field("upgradeMessenger", &PoolInventoryItemCue::upgradeMessenger)
        .field("lastUpgradeMessenger", &PoolInventoryItemCue::lastUpgradeMessenger)
        .field("finalUpgradeMessenger", &PoolInventoryItemCue::finalUpgradeMessenger)
        .operation("SetState", &PoolInventoryItemCue::SetState)
        .operation("SetSelected", &PoolInventoryItemCue::SetSelected)
        .operation("UpgradeNow", &PoolInventoryItemCue::UpgradeNow)
        .operation("LastUpgradeNow", &PoolInventoryItemCue::LastUpgradeNow)
        .operation("FinalUpgradeNow", &PoolInventoryItemCue::FinalUpgradeNow);
}

// These three send their message and change nothing on the card; a new state has to be set
// separately with SetState.
void PoolInventoryItemCue::UpgradeNow() { send(upgradeMessenger); }
void PoolInventoryItemCue::LastUpgradeNow() { send(lastUpgradeMessenger); }
void PoolInventoryItemCue::FinalUpgradeNow() { send(finalUpgradeMessenger); }

void PoolInventoryItemCue::onFrame() {
    // The old look must go while lastState still names it, that is before the exchange below.
    // Going from Locked to InProgress removes "Locked" here, and onStateEntered then adds
    // "InProgress". On the first pass lastState is empty and there is nothing to remove.
    if (looks && lastState && lastState != ItemState) looks->remove(enumName(*lastState));
    // This too reads lastSelected before it is overwritten below.
    if (looks && lastSelected != Selected) looks->show("chosen", Selected);
    // The last values start empty and so differ from any real value, which makes the first pass
    // set every part. lastState is already the new state when onStateEntered runs, so a listener
    // that calls showNow does not enter the same state twice.
    if (std::exchange(lastState, ItemState) != ItemState) onStateEntered(ItemState);
    if (std::exchange(lastSelected, Selected) != Selected) show(selectedObject, Selected);
    if (std::exchange(lastNew, New) != New) show(newObject, New);
}

// Runs once for each state entered, not in each frame. Both upgrade states share the green fill,
// and the other four hide it.
void PoolInventoryItemCue::onStateEntered(ItemStates itemState) {
    show(greenFill, itemState == ItemStates::UpgradeAvailable || itemState == ItemStates::UpgradeReady);
    if (looks) looks->add(enumName(itemState));
    // The button is made interactable on entering any state, Locked included.
    if (itemButton) itemButton->SetInteractable(true);
    // The reporter comes last, so its listeners find the fill, look and button already set for
    // this state. The selected and new parts are updated only after it returns.
    if (stateEnteredReporter) stateEnteredReporter->StateChanged(std::string(enumName(itemState)));
}
