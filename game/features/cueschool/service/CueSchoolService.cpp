#include "game/features/cueschool/service/CueSchoolService.h"

#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

using Ladder = std::vector<std::shared_ptr<CueSchoolItem>>;

const CueSchoolUserData& progress() { return *currentUser()->cueSchool; }

const Ladder& ladder() {
    static const Ladder none;
    const auto data = currentGameData();
    const Ladder* const found =
        data && currentUser() ? data->cueSchoolGroups.find(progress().group.value_or("default")) : nullptr;
    return found ? *found : none;
}

const CueSchoolItem* tierUnlocking(CueSchoolUnlock feature) {
    for (const auto& tier : ladder())
        if (holds(tier->unlocks, feature)) return tier.get();
    return nullptr;
}

}  // namespace

CueSchoolService::CueSchoolService() {
    publishes<CueSchoolUpdatedEvent>(
        [this] { return CueSchoolUpdatedEvent{{}, isCueSchoolCompleteAndClaimed(), nullptr}; });
    onSideband(&SidebandData::cueSchool, [this](User& user, const auto& updated) {
        user.cueSchool = updated;
        publish(CueSchoolUpdatedEvent{{}, isCueSchoolCompleteAndClaimed(), updated});
    });
    subscribe<GlobalRewardsToClaimUpdatedEvent>([this](const auto&) {
        if (currentGameData() && isCueSchoolCompleteAndClaimed()) republish<CueSchoolUpdatedEvent>();
    });
}

bool CueSchoolService::isAvailable() const { return !ladder().empty() && progress().enabled && progress().group; }

bool CueSchoolService::isUnlocked(CueSchoolUnlock checkingFeature) const {
    const CueSchoolItem* const tier = isAvailable() ? tierUnlocking(checkingFeature) : nullptr;
    return !tier || progress().isDone(tier->id);
}

bool CueSchoolService::isUnlockedThroughCueSchool(CueSchoolUnlock feature) const {
    return isAvailable() && tierUnlocking(feature);
}

bool CueSchoolService::canDisplay(CueSchoolUnlock feature) {
    return isUnlockedThroughCueSchool(feature) || isCueSchoolCompleteAndClaimed();
}

bool CueSchoolService::isCueSchoolComplete() const {
    return !isAvailable() ||
           std::ranges::all_of(ladder(), [](const auto& tier) { return progress().isDone(tier->id); });
}

bool CueSchoolService::isCueSchoolCompleteAndClaimed() {
    if (cueSchoolCompleteAndClaimed || !isAvailable()) return true;
    cueSchoolCompleteAndClaimed =
        isCueSchoolComplete() &&
        service<RewardServiceApi>().getRewardsByGrantReason(GrantReason::cueSchoolTierComplete).empty();
    return cueSchoolCompleteAndClaimed;
}

std::vector<std::shared_ptr<CueSchoolItem>> CueSchoolService::getUserCueSchoolItems() const { return ladder(); }

Pair<int, int> CueSchoolService::getProgress(std::optional<CueSchoolUnlock> feature) const {
    int done = 0, needed = 0;
    for (const auto& tier : ladder()) {
        if (tier->id == progress().activeItemId) {
            done += progress().itemProgress;
        } else if (progress().isDone(tier->id)) {
            done += tier->h2hRequired;
        }
        needed += tier->h2hRequired;
        if (feature && holds(tier->unlocks, *feature)) return {done, needed};
    }
    return {done, 0};
}

Promise<> CueSchoolService::skipCueSchoolItem(const std::string& itemToSkip) {
    return completionOf(*this, SkipCueSchoolItemCommand({itemToSkip}));
}

std::vector<CueSchoolService::Grant> CueSchoolService::getAllCueSchoolUserRewardGrants() const {
    const auto* const rewards = ServiceLocator::safeGetService<RewardServiceApi>();
    return rewards ? rewards->getGrants<CueSchoolRewardGrant>(GrantReason::cueSchoolTierComplete)
                   : std::vector<Grant>();
}

std::vector<CueSchoolService::Grant> CueSchoolService::getCueSchoolRewardGrants(const std::string& itemId) const {
    std::vector<Grant> grants = getAllCueSchoolUserRewardGrants();
    std::erase_if(grants, [&](const Grant& grant) { return grant->cueSchoolRewardDefn.itemId != itemId; });
    return grants;
}

CueSchoolService::Grant CueSchoolService::getCueSchoolRewardGrant(const std::string& itemId) const {
    const std::vector<Grant> grants = getCueSchoolRewardGrants(itemId);
    return grants.empty() ? nullptr : grants.front();
}

CueSchoolService::Grant CueSchoolService::getLatestNotShownCueSchoolRewardGrant() const {
    if (!isAvailable()) return nullptr;
    Grant latest;
    for (const auto& tier : ladder())
        if (Grant grant = getCueSchoolRewardGrant(tier->id); grant && holds(progress().completedItemIds, tier->id))
            latest = grant;
    return latest;
}

void CueSchoolService::onCueSchoolRewardGrantClaimed() { republish<CueSchoolUpdatedEvent>(); }
