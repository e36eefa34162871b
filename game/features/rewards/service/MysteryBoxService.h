// Keeps the user's cases in step with the server, and opens them.
#pragma once
#include "game/features/rewards/api/MysteryBoxServiceApi.h"
#include "game/online/FeatureService.h"

// Offers the slot cases and the free bronze bag to the rest of the game through
// MysteryBoxServiceApi. Commands return promises, while the lookups answer at once from the user
// and game data already held, so those must be loaded first.
class MysteryBoxService : public FeatureService, public MysteryBoxServiceApi {
public:
    MysteryBoxService();

    void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) override;
    Promise<MysteryBoxEntry> unlockMysteryBox(const MysteryBoxEntry& userEntry) override;
    Promise<RewardGrants> speedUpMysteryBox(const MysteryBoxEntry& userEntry, int speedUpCost) override;
    Promise<RewardGrants> openMysteryBox(const MysteryBoxEntry& userEntry) override;
    Promise<RewardGrants> openFreeBronzeMysteryBox() override;
    MysteryBoxEntry getUserEntry(const User& user, int slotIndex) const override;
    // Answers for BRONZE_BAG alone and throws for other types.
    std::optional<MysteryBoxEntry> getUserEntry(const User& user, MysteryBoxType mysteryBoxType) const override;
    std::shared_ptr<MysteryBagConfig> getMysteryBoxConfig(const MysteryBoxEntry& entry) const override;
    // Gives null when no distribution has this type and tier, so callers must check.
    std::shared_ptr<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const override;
    CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const override;
};
