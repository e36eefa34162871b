/*
 * Brings the prizes of ended battles to the player, either as modals over the current screen or by
 * opening the end flow of a battle. For the modals, each grant goes through its results, its claim
 * and its reveal before the next one starts. A stored preference for each battle records that the
 * results were seen, which lets the claim come later, even after a restart.
 */
#include "game/features/battles/widgets/BattleRewardsProcessor.h"

#include "engine/preferences/Preferences.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/ui/framework/Dialogs.h"

namespace {

// Battle "b7" gives "battleResultsSeen.b7".
std::string seenKeyOf(const BattleRewardGrant& grant) { return "battleResultsSeen." + grant.battleRewardDefn.battleId; }

// The points are an extra, so a failed lookup counts as 0 and doesn't stop the reveal of a prize
// already claimed. The parameter is a copy, which lives as long as the coroutine does.
Task<int> guildPointsOf(BattleRewardDefn result) try {
    GuildServiceApi& guilds = service<GuildServiceApi>();
    if (!guilds.isUserInGuild()) co_return 0;
    co_return co_await guilds.getUserGuildLeagueSeasonPointsFromGameId(result.battleId, result.place, GameType::BATTLE);
} catch (const Exception&) {
    co_return 0;
}

}  // namespace

Task<> BattleRewardsProcessor::processRewards() {
    // A claim that fails ends the loop, and the grants after it stay unclaimed.
    for (const auto& grant : service<RewardServiceApi>().getGrants<BattleRewardGrant>(GrantReason::battleComplete)) {
        if (!preferences().has(seenKeyOf(*grant)))
            co_await runModal(TemplatePaths::BattleEventResultsModal, resultsOf(*grant));
        co_await claimAndReveal(grant);
    }
}

bool BattleRewardsProcessor::processRewardsForEventEndFlow() {
    const auto entry = service<BattleServiceApi>().getNextBattleStandingsToDisplay();
    if (!entry) return false;
    // The load isn't awaited: true means that it was started, not that the screen is up.
    FlowManager::instance()
        ->loadFrontEndScreen(TemplatePaths::BattleEventEndFlow, BattleEndFlowLoadData{entry->battleId},
                             TemplatePaths::BattleStageLoadingScreen)
        .done();
    return true;
}

BattleEventResultsLoadData BattleRewardsProcessor::resultsOf(const BattleRewardGrant& grant) {
    const BattleRewardDefn& result = grant.battleRewardDefn;
    // A place of 0 or less means no place and becomes nullopt; 3 stays 3.
    return {result.winnerUserId, result.place > 0 ? std::optional(result.place) : std::nullopt, result.isFinalStage,
            result.cueBagType, grant.rewardItem.virtualCoins};
}

void BattleRewardsProcessor::noteResultsSeen(const BattleRewardGrant& grant) {
    // The test is whether the key exists, so the value 1 carries no meaning. Saving at once keeps
    // the mark if the game closes before the claim.
    preferences().setInt(seenKeyOf(grant), 1);
    preferences().save();
}

Task<> BattleRewardsProcessor::claimAndReveal(std::shared_ptr<BattleRewardGrant> grant) {
    const auto claimed =
        co_await service<RewardServiceApi>().claimGlobalRewardGrants({grant->grantId}, GrantReason::battleComplete);
    // Comes after the claim, so a failed claim leaves the mark and the next try skips the results.
    preferences().deleteKey(seenKeyOf(*grant));
    std::vector<RewardedItem> items;
    for (const ClaimedRewardGrant& each : claimed) items.push_back(each.rewardedItem);
    if (items.empty()) co_return;
    // With 12 points the reveal gets one more item, which has the points set; with 0 it gets none.
    if (const int points = co_await guildPointsOf(grant->battleRewardDefn); points > 0)
        items.emplace_back().guildPoints = points;
    co_await runModal(TemplatePaths::OpenMysteryRewards,
                      OpenMysteryRewardsLoadData{.mysteryBagType = grant->battleRewardDefn.cueBagType,
                                                 .rewardedItems = items,
                                                 .locationOpened = "battle",
                                                 .rewardSource = "battle"});
}
