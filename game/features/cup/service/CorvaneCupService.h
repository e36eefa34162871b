// Keeps the user's cups in step with the server, and fetches their standings and prizes.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/features/cup/api/CorvaneCupServiceApi.h"
#include "game/online/FeatureService.h"

// The reward summaries are the one thing it stores itself; the user's cups live in the user
// object.
class CorvaneCupService : public FeatureService, public CorvaneCupServiceApi {
public:
    CorvaneCupService();

    Promise<CorvaneCupLeaderboard> getCorvaneCupLeaderboard(const std::string& corvaneCupInstanceId,
                                                            const std::string& userId) override;
    Promise<GetCorvaneCupTournamentTrophiesResult> getCorvaneCupTournamentTrophies(
        const std::string& userId, const std::string& corvaneCupInstanceId) override;
    Promise<GetCorvaneCupBattleTrophiesResult> getCorvaneCupBattleTrophies(
        const std::string& userId, const std::string& corvaneCupInstanceId) override;
    Promise<GetCorvaneCupRewardsResult> getCorvaneCupRewards(const std::string& corvaneCupId,
                                                             CorvaneCupBracket bracket) override;
    // May answer with a summary up to 60 minutes old.
    Promise<CorvaneCupRewardSummary> getCorvaneCupRewardSummary(const std::string& corvaneCupId) override;
    // Makes the next request for this cup's summary go to the server.
    void invalidateCorvaneCupRewardSummaryCache(const std::string& corvaneCupId) override;
    // Considers completed cups alone, and of those just the ones whose reward is still pending.
    std::optional<CorvaneCupEntry> getNextCorvaneCupEntryToDisplay() const override;
    // Null if no grant matches, or if checkForBagType is set and the matching one has no bag to
    // claim.
    std::shared_ptr<CorvaneCupRewardGrant> getPendingRewardGrant(const std::vector<std::int64_t>& rewardDefnIds,
                                                                 bool checkForBagType) const override;

private:
    // Keyed by corvaneCupId, not by the instance id that the standings use.
    std::shared_ptr<ICache<std::string, CorvaneCupRewardSummary>> rewardSummaryCache;
};
