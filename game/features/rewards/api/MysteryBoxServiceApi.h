// The cases in the player's slots, and his free one. No command changes them by itself: the new state arrives as
// `MysteryBoxUpdatedEvent`.
#pragma once
#include <memory>

#include "engine/async/Promise.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/MysteryBagConfig.h"
#include "game/online/models/MysteryBoxUserData.h"

struct User;

struct MysteryBoxUpdatedEvent : EventHubEvent {
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;
};

class MysteryBoxServiceApi {
public:
    virtual ~MysteryBoxServiceApi() = default;

    virtual void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) = 0;

    virtual Promise<MysteryBoxEntry> unlockMysteryBox(const MysteryBoxEntry& userEntry) = 0;  // starts its wait
    virtual Promise<RewardGrants> speedUpMysteryBox(const MysteryBoxEntry& userEntry, int speedUpCost) = 0;
    virtual Promise<RewardGrants> openMysteryBox(const MysteryBoxEntry& userEntry) = 0;
    virtual Promise<RewardGrants> openFreeBronzeMysteryBox() = 0;

    // Throws for an empty slot.
    virtual MysteryBoxEntry getUserEntry(const User& user, int slotIndex) const = 0;
    // Throws for any type but BRONZE_BAG.
    virtual std::optional<MysteryBoxEntry> getUserEntry(const User& user, MysteryBoxType mysteryBoxType) const = 0;
    // Throws when the catalogue lacks that kind of case.
    virtual std::shared_ptr<MysteryBagConfig> getMysteryBoxConfig(const MysteryBoxEntry& entry) const = 0;
    // Null when there is none.
    virtual std::shared_ptr<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const = 0;
    virtual CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const = 0;
};
