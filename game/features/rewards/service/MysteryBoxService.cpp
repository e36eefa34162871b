/*
 * Holds the user's cases on the client: sideband data replaces the old record and is republished,
 * while unlocking, speeding up and opening go out as commands whose callers get one field of the
 * answer. Lookups differ in how they fail: a missing slot or catalogue entry throws, a missing
 * distribution gives null. The price of a speed-up is worked out here from the catalogue and the
 * time left.
 */
#include "game/features/rewards/service/MysteryBoxService.h"

#include "engine/types/EnumName.h"
#include "game/core/collections/Collections.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/api/SpeedUpCost.h"
#include "game/online/CommandResults.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"

namespace {

// Headers move only while no case's time is running.
MysteryBoxUpdatedEvent eventOf(User& user) {
    auto& entries = user.mysteryBoxUserData->entries;
    const Instant now = TimeUtil::now();
    // Found before the loop below, because one running case switches the headers off for all
    // entries. The flags are written into the user's own entries whenever the event is built, so
    // they are as fresh as the last publication.
    const bool isAnyRunning =
        std::ranges::any_of(entries, [now](const auto& entry) { return entry.canBeSpeedUp(now); });
    for (MysteryBoxEntry& entry : entries) entry.canAnimateHeaders = !isAnyRunning;
    return {{}, user.mysteryBoxUserData};
}

}  // namespace

MysteryBoxService::MysteryBoxService() {
    publishesOfUser<MysteryBoxUpdatedEvent>(eventOf);
    onSideband(&SidebandData::mysteryBoxUserData, [this](User&, const auto& boxes) { updateUserData(boxes); });
}

void MysteryBoxService::updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) {
    currentUser()->mysteryBoxUserData = std::move(updatedMysteryBoxUserData);
    republish<MysteryBoxUpdatedEvent>();
}

Promise<MysteryBoxEntry> MysteryBoxService::unlockMysteryBox(const MysteryBoxEntry& userEntry) {
    return resultOf(*this, UnlockMysteryBoxCommand({userEntry.slotIndex}), &UnlockMysteryBoxResult::updatedEntry);
}

// The cost comes from the caller and is sent as it stands; it is not worked out again here.
Promise<RewardGrants> MysteryBoxService::speedUpMysteryBox(const MysteryBoxEntry& userEntry, int speedUpCost) {
    return resultOf(*this, SpeedUpMysteryBoxCommand({userEntry.slotIndex, speedUpCost}),
                    &SpeedUpMysteryBoxResult::rewardsToClaim);
}

Promise<RewardGrants> MysteryBoxService::openMysteryBox(const MysteryBoxEntry& userEntry) {
    return resultOf(*this, ClaimMysteryBoxRewardCommand({MysteryBoxType::SLOT, userEntry.slotIndex}),
                    &ClaimMysteryBoxRewardResult::rewardsToClaim);
}

Promise<RewardGrants> MysteryBoxService::openFreeBronzeMysteryBox() {
    // The bronze bag is claimed by its type and lies in no slot, hence -1.
    return runCommand(ClaimMysteryBoxRewardCommand({MysteryBoxType::BRONZE_BAG, -1}))
        .then(*this, [this](const ClaimMysteryBoxRewardResult& answer) {
            // Runs before the return, so the event is republished before the caller gets the
            // rewards.
            republish<MysteryBoxUpdatedEvent>();
            return answer.rewardsToClaim;
        });
}

MysteryBoxEntry MysteryBoxService::getUserEntry(const User& user, int slotIndex) const {
    const auto* const entry = firstWhere(user.mysteryBoxUserData->entries, &MysteryBoxEntry::slotIndex, slotIndex);
    if (!entry) throw Exception("Can't find MysteryBoxEntry for slot index");
    // A copy: changing it leaves the user's record as it was.
    return *entry;
}

std::optional<MysteryBoxEntry> MysteryBoxService::getUserEntry(const User& user, MysteryBoxType mysteryBoxType) const {
    if (mysteryBoxType != MysteryBoxType::BRONZE_BAG)
        throw Exception("getUserEntry is not implemented for " + enumName(mysteryBoxType));
    return user.mysteryBoxUserData->bronzeBag;
}

std::shared_ptr<MysteryBagConfig> MysteryBoxService::getMysteryBoxConfig(const MysteryBoxEntry& entry) const {
    auto config = getOrDefault(currentGameData()->mysteryBagConfig, entry.bagType);
    if (!config) throw Exception("The catalogue has no " + enumName(entry.bagType) + " case");
    return config;
}

std::shared_ptr<MysteryBagDistribution> MysteryBoxService::getMysteryBagDistribution(BagType bagType, int tier) const {
    // The map is keyed by id, so finding a type and tier takes a scan, and the first match wins.
    for (const auto& [id, distribution] : currentGameData()->mysteryBagDistribution)
        if (distribution->bagType == bagType && distribution->tier == tier) return distribution;
    return nullptr;
}

CurrencyPrice MysteryBoxService::getSpeedUpCost(const MysteryBoxEntry& entry) const {
    const auto config = getMysteryBoxConfig(entry);
    const Duration whole = config->durationToOpen.toDuration();
    // A locked case has no running time yet, so the user service gives the duration it would take;
    // otherwise what counts is the time left until openTime on the game clock.
    const Duration remaining =
        entry.locked ? service<UserServiceApi>().getDurationToOpenBag(whole) : entry.openTime - TimeUtil::gameTimeNow();
    // The leading :: picks the free function, since the bare name would find this method. Both
    // times go in as whole minutes, so 90 seconds count as 1.
    const int price = ::getSpeedUpCost(config->speedupStartingCost, static_cast<int>(whole.totalMinutes()),
                                       static_cast<std::int64_t>(remaining.totalMinutes()));
    return {static_cast<float>(price), CurrencyType::Premium};
}
