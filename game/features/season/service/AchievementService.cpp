/*
 * Keeps the current user's mission progress tied to its configuration and sends claims, skips and
 * upgrades as commands. Configuration comes by push and progress by sideband, in either order, and
 * both paths lead to linkAndStore. It links every active achievement first, and only then stores
 * the progress in the user and publishes it. The command methods leave the stored progress alone
 * and just return a promise.
 */
#include "game/features/season/service/AchievementService.h"

#include "game/features/season/api/AchievementCommands.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/online/CommandResults.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

AchievementService::AchievementService() {
    publishesLatest<UserAchievementDataUpdatedEvent>();
    onPush<AchievementTopic, AchievementDataUpdatedMessage>([this](const auto& message) {
        lastAchievementData = message.updatedAchievementData;
        const auto user = currentUser();
        // The user is tested first because linkAndStore dereferences the current user. Progress
        // still queued goes before the stored one, which is linked again to the new configuration
        // only if the retry reports false.
        if (user && !queuedAchievements.retry()) linkAndStore(user->achievements);
    });
    onSideband(&SidebandData::achievements,
               [this](User&, const Progress& progress) { queuedAchievements.offer(progress); });
}

// Completed configurations are searched too, since getConfig looks only among the current ones. A
// configuration with fewer items than the progress is refused: 3 against 4 gives false, and this
// achievement is left unchanged.
bool AchievementService::link(UserAchievement& achievement) const {
    auto config = getConfig(achievement.id);
    if (!config && lastAchievementData)
        config = firstWhere(lastAchievementData->completedConfigs, &AchievementConfig::id, achievement.id);
    if (!config || config->items.size() < achievement.items.size()) return false;
    achievement.config = config;
    for (UserAchievement::Item& item : achievement.items)
        item.config = config->items[static_cast<std::size_t>(item.itemIndex)];
    return true;
}

// One failed link stops everything: nothing is stored or published, though achievements before it
// keep their new links. Progress without active achievements passes even before any configuration
// has come, and the event then carries null data.
bool AchievementService::linkAndStore(const Progress& progress) {
    for (auto& [id, achievement] : progress->activeAchievements)
        if (!link(achievement)) return false;
    // Stored before publishing, so that listeners who look at the user find the same progress as
    // in the event.
    currentUser()->achievements = progress;
    publish(UserAchievementDataUpdatedEvent{{}, progress, lastAchievementData});
    return true;
}

std::shared_ptr<AchievementConfig> AchievementService::getConfig(const std::string& achievementId) const {
    return lastAchievementData ? firstWhere(lastAchievementData->configs, &AchievementConfig::id, achievementId)
                               : nullptr;
}

Promise<AchievementReward> AchievementService::claimAchievementReward(const std::string& achievementId) {
    // No item index here: the claim is for the achievement itself, whereas the next method sends
    // the same command with an index for one of its items.
    return resultOf(*this, ClaimAchievementRewardCommand({achievementId, std::nullopt}),
                    &ClaimAchievementRewardResult::achievementReward);
}

Promise<AchievementReward> AchievementService::claimAchievementItemReward(const std::string& achievementId,
                                                                          int itemIndex) {
    return resultOf(*this, ClaimAchievementRewardCommand({achievementId, itemIndex}),
                    &ClaimAchievementRewardResult::achievementReward);
}

Promise<> AchievementService::skipAchievementItemReward(const std::string& achievementId, int itemIndex) {
    return completionOf(*this, SkipAchievementItemCommand({achievementId, itemIndex}));
}

Promise<> AchievementService::upgradeAchievementRewards(const std::string& achievementId) {
    return completionOf(*this, UpgradeAchievementRewardsCommand({achievementId}));
}
