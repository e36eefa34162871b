// One of the places in which a case that was won waits, unlocks and is opened.
#pragma once
#include <optional>

#include "game/online/models/MysteryBoxUserData.h"
#include "game/ui/framework/views/UIView.h"

class Text;
class WebImage;

enum class MysteryBoxSlotState { DEFAULT, EMPTY, LOCKED, UNLOCKING, READY };

class MysteryBoxSlot : public UIView {
public:
    static void describe(TypeDescription<MysteryBoxSlot>& type);
    static constexpr const char* lockKey = "MYSTERY_BOX_SLOT_INPUT_LOCK";

    int slotIndex = -1;
    std::optional<MysteryBoxEntry> userEntry;
    Event<> onEmptyState, onLockedState, onUnlockingState, onReadyState;

    void afterLoad() override;
    MysteryBoxSlotState getCurrentState() const { return currentState; }
    void onButtonPress();

private:
    void takeEntry(const MysteryBoxUserData& cases);
    void refreshState();
    void updateUI();
    Task<> openCase(MysteryBoxEntry entry);

    Ref<WebImage> bagImage;
    Ref<Text> timeRemainingField, stripField;  // the strip: its tour, the price of haste, or "Open"
    MysteryBoxSlotState currentState = MysteryBoxSlotState::DEFAULT;
};
