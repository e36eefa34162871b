/*
 * Keeps the user's reward grants and timers in step with the server and claims them. Grants arrive
 * by sideband, are added once by id, and are shown through rewardsToClaim(), which hides those
 * already sent for claiming; the server's answer then removes them for good. Timers are merged by
 * type, and a periodic ping uses them to claim a free ticket when it is due. Helpers translate
 * between reward ids and the bag type and tour they contain.
 */
#include "game/features/rewards/service/RewardService.h"

#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/collections/Collections.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/online/CommandResults.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

constexpr std::string_view autoTierRewardIdSubString = ".highest-unlocked-tier.";
constexpr const char* STORE_MYSTERY_CASE_REWARD_DELIMITER = "reward.store.cuePack.tier-";
constexpr const char* MYSTERY_CASE_REWARD_DELIMITER = "reward.mysterybox.tier-";

}  // namespace

RewardService::RewardService() {
    publishes<GlobalRewardsToClaimUpdatedEvent>(
        [this] { return GlobalRewardsToClaimUpdatedEvent{{}, rewardsToClaim()}; });
    publishes<ClaimedRewardGrantsEvent>();
    publishesOfUser<TimedRewardStatusEvent>([](User& user) {
        // One event goes out for each timer the user has, so a subscriber hears of all types and
        // not just the latest.
        std::vector<TimedRewardStatusEvent> events;
        for (const auto& [type, timer] : user.rewardTimers->timers) events.push_back({{}, type});
        return events;
    });
    onSideband(&SidebandData::rewardTimers, [this](User& user, const auto& timers) { takeTimers(user, timers); });
    onSideband(&SidebandData::rewardsAdded, [this](User&, const RewardGrants& added) { updateUserRewards(added); });
    subscribe<PeriodicPingEvent>([this](const PeriodicPingEvent&) { claimTicketIfDue(); });
}

std::shared_ptr<RewardItem> RewardService::rewardItemFromRewardId(const std::string& rewardId) const {
    const auto data = currentGameData();
    // Null both before the game data has arrived and for an id that the catalogue lacks.
    return data ? getOrDefault(data->rewards, rewardId) : nullptr;
}

std::shared_ptr<RewardItem> RewardService::rewardItemFromBagTypeAndTour(BagType bagType, int tour,
                                                                        bool isStoreBag) const {
    const char* const prefix = isStoreBag ? STORE_MYSTERY_CASE_REWARD_DELIMITER : MYSTERY_CASE_REWARD_DELIMITER;
    // A pin bag of tour 3 from the store gives "reward.store.cuePack.tier-3.pins". The id is
    // spelled "pins", unlike the enum's name, so this type needs its own case.
    return rewardItemFromRewardId(prefix + std::to_string(tour) + '.' +
                                  (bagType == BagType::pin ? "pins" : enumName(bagType)));
}

int RewardService::getTourFromRewardId(const std::string& rewardId) const {
    // Such ids carry no tour number; they stand for the highest tour the user has unlocked.
    if (rewardId.find(autoTierRewardIdSubString) != std::string::npos)
        return service<H2HServiceApi>().getHighestUserTourUnlock();
    constexpr std::string_view mark = "tier-";
    // The number lies between the last "tier-" and the next dot: "reward.mysterybox.tier-12.pins"
    // gives 12. With no dot after it the answer is -1, and text that is not a number gives 0.
    const std::size_t start = rewardId.rfind(mark) + mark.size(), end = rewardId.find('.', start);
    if (end == std::string::npos) return -1;
    int tour = 0;
    return parseNumber(std::string_view(rewardId).substr(start, end - start), tour) ? tour : 0;
}

RewardGrants RewardService::rewardsToClaim() const {
    const auto user = currentUser();
    if (!user) return {};
    RewardGrants grants = user->rewards->rewardsToClaim;
    // Works on a copy, so the user's own list keeps the grants until the server confirms the
    // claim.
    std::erase_if(grants, [this](const auto& grant) { return processedGrantIds.contains(grant->grantId); });
    return grants;
}

RewardGrants RewardService::getRewardsByGrantReason(GrantReason reason) const {
    RewardGrants grants = rewardsToClaim();
    std::erase_if(grants, [reason](const auto& grant) { return grant->reason != reason; });
    return grants;
}

bool RewardService::addUserReward(std::shared_ptr<RewardGrant> grant) {
    const auto user = currentUser();
    // Compares with the full list, including grants hidden by a claim under way, so one that is
    // sent again is not added twice. This method publishes nothing; updateUserRewards() does that
    // for its batch.
    if (!user || !grant || firstWhere(user->rewards->rewardsToClaim, &RewardGrant::grantId, grant->grantId))
        return false;
    user->rewards->rewardsToClaim.push_back(std::move(grant));
    return true;
}

Promise<std::vector<ClaimedRewardGrant>> RewardService::claimGlobalRewardGrants(std::vector<std::int64_t> grantIds,
                                                                                GrantReason grantReason) {
    // Must come before the command: it hides the grants at once, so they are not offered again
    // while the answer is awaited, and the next line moves grantIds away.
    processedGrantIds.insert(grantIds.begin(), grantIds.end());
    return runCommand(ClaimGlobalRewardGrantsCommand({grantReason, std::move(grantIds)}))
        .then(*this, [this](const ClaimGlobalRewardGrantsResult& answer) {
            // Goes by the answer and not by the request, so a grant the server did not claim stays
            // in the list. Both events follow the removal, so their subscribers find the list up
            // to date.
            std::erase_if(currentUser()->rewards->rewardsToClaim, [&](const auto& grant) {
                return firstWhere(answer.claimedRewardGrants, &ClaimedRewardGrant::grantId, grant->grantId) != nullptr;
            });
            publish(ClaimedRewardGrantsEvent{{}, answer.claimedRewardGrants});
            republish<GlobalRewardsToClaimUpdatedEvent>();
            return answer.claimedRewardGrants;
        });
}

Promise<TimedReward> RewardService::claimTickets() {
    return resultOf(*this, ClaimTicketsCommand(), &ClaimTicketsResult::reward);
}

Promise<std::vector<RewardedItem>> RewardService::claimPinsEarned() {
    return resultOf(*this, ClaimMysteryBoxRewardCommand({MysteryBoxType::PINS_EARNED, std::nullopt}),
                    &ClaimMysteryBoxRewardResult::rewardedItems);
}

void RewardService::takeTimers(User& user, const OrderedMap<TimedRewardType, TimedRewardData::TimerData>& timers) {
    for (const auto& [type, timer] : timers) {
        // Takes over the claim time alone; the timer's other fields, and timers that the message
        // leaves out, stay as they were.
        user.rewardTimers->timers[type].nextClaimTime = timer.nextClaimTime;
        publish(TimedRewardStatusEvent{{}, type});
    }
}

void RewardService::updateUserRewards(const RewardGrants& added) {
    bool isAnyNew = false;
    // |= runs addUserReward() for each grant, where || would stop at the first new one. Three
    // grants with one already known add two and lead to one event.
    for (const auto& grant : added) isAnyNew |= addUserReward(grant);
    if (isAnyNew) republish<GlobalRewardsToClaimUpdatedEvent>();
}

void RewardService::claimTicketIfDue() {
    const auto user = currentUser();
    // With no user or no ticket timer this is null, and the ping does nothing.
    auto* const timer = user ? user->rewardTimers->timers.find(TimedRewardType::FREE_TICKET) : nullptr;
    if (!timer || !timer->canClaim(TimeUtil::gameTimeNow())) return;
    timer->nextClaimTime.reset();  // so that it is claimed once; the answer brings the next time
    claimTickets().done();
}
