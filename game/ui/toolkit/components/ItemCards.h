// The looks of an inventory's cards, by their state. What is set shows in the next frame.
#pragma once
#include <optional>

#include "engine/scene/Component.h"

class Looks;
class StateEnteredMessenger;
class StateEnteredReporter;
class TavButton;

class InventoryItemBasic : public Component {
public:
    enum class ItemStates { Locked, InProgress, Unlocked };
    static void describe(TypeDescription<InventoryItemBasic>& type);
    ItemStates state = ItemStates::Unlocked;
    bool notify = false;
    Ref<Object> lockedObject, notificationIcon, explanationText, actionButton, progressButton, progressBar;

protected:
    void onFrame() override;
};

class PoolInventoryItemCue : public Component {
public:
    enum class ItemStates { Starter, Locked, InProgress, UpgradeAvailable, UpgradeReady, FullyUpgraded };
    static void describe(TypeDescription<PoolInventoryItemCue>& type);
    ItemStates ItemState = ItemStates::Locked;
    bool Selected = false, New = false;
    Ref<TavButton> itemButton;
    Ref<Object> selectedObject, newObject, greenFill;
    Ref<StateEnteredReporter> stateEnteredReporter;  // hears the state's name
    Ref<Looks> looks;                                // shows the look of that name, and "chosen" while it is selected
    Ref<StateEnteredMessenger> upgradeMessenger, lastUpgradeMessenger, finalUpgradeMessenger;

    void SetState(int stateIndex) { ItemState = static_cast<ItemStates>(stateIndex); }
    void SetSelected(bool selectedState) { Selected = selectedState; }
    void UpgradeNow();
    void LastUpgradeNow();
    void FinalUpgradeNow();
    void showNow() { onFrame(); }  // for a card that is used again

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    void onStateEntered(ItemStates itemState);
    std::optional<ItemStates> lastState;
    std::optional<bool> lastSelected, lastNew;
};
