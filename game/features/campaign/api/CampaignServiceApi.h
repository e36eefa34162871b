// The solo campaign: its map, the player's stars, the challenge that he is playing and the rewards that wait. It
// publishes nothing: screens read it when they load. Look-ups give null or none for what isn't there.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/collections/Pair.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/RewardGrant.h"

// Where he left the map.
struct CampaignMapRestoreData {
    std::string selectedChallenge, selectedLevel;
    bool levelSelectShowing = false;
};

// On the event bus, after each shot.
struct PoolCampaignUserProgressEvent {
    CampaignActiveChallenge::ProgressData progressData;
    std::optional<int> starsEarned;  // from the shot that ended the challenge
    GameplayStats shotStats;
    std::string consumedCueBallId;
};

class CampaignServiceApi {
public:
    using Grant = std::shared_ptr<CampaignRewardGrant>;
    virtual ~CampaignServiceApi() = default;

    // ---- the map ----

    virtual std::vector<std::shared_ptr<CampaignProgressionItem>> getCampaignProgressionItems() const = 0;
    virtual std::vector<std::shared_ptr<CampaignChallengeConfig>> getCampaignChallenges() const = 0;
    virtual std::optional<CampaignUserChallenge> getCampaignUserChallenge(const std::string& challengeId) const = 0;
    virtual std::optional<CampaignUserProgression> getCampaignUserProgression(const std::string& level) const = 0;
    virtual bool isCampaignLevelLocked(const CampaignProgressionItem& item) const = 0;
    virtual int getHighestUserCampaignLevelUnlocked() const = 0;
    // By the cue school where its ladder lists the mode, else by his league.
    virtual bool isSoloModeUnlocked() const = 0;
    virtual Pair<int, int> getLeagueBasedUnlockInfo() const = 0;  // the division reached, and the one required
    virtual void saveCampaignMapRestoreData(std::optional<CampaignMapRestoreData> data) = 0;
    virtual std::optional<CampaignMapRestoreData> getCampaignMapRestoreData() const = 0;

    // ---- playing ----

    virtual std::shared_ptr<CampaignActiveChallenge> getActiveChallenge() const = 0;
    virtual Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) = 0;
    virtual bool isForfeited() const = 0;  // from the call on, until it has failed or he plays again
    virtual Promise<> aimOrCueBallUpdated(const std::string& consumedCueBallId) = 0;
    // These run one after the other. The last four send nothing if there is no active challenge when their turn comes.
    virtual Promise<> playChallenge(const std::string& challengeId) = 0;
    virtual Promise<> resumeChallenge() = 0;
    virtual Promise<> forfeitChallenge() = 0;
    virtual Promise<> completeChallenge(int starsEarned) = 0;
    virtual Promise<> saveActiveChallengeProgress(const CampaignActiveChallenge::ProgressData& progressData,
                                                  std::optional<int> starsEarned, const GameplayStats& shotStats,
                                                  const std::string& consumedCueBallId) = 0;
    virtual Promise<> consumeRewind() = 0;

    // ---- rewards that wait ----

    virtual std::vector<Grant> getCampaignRewardGrants(GrantReason reason) const = 0;
    // What a completed challenge has brought: all but the rewards of whole levels, which the map hands out.
    virtual std::vector<Grant> getCampaignCompleteRewardGrants() const = 0;
    virtual std::vector<Grant> getCampaignUnlockRewardGrants() const = 0;
    virtual Grant getLevelCompleteRewardGrant(const std::string& level) const = 0;
    bool getLevelHasCompleteReward(const std::string& level) const {
        return getLevelCompleteRewardGrant(level) != nullptr;
    }
    // Both by the last pack of cues in it.
    virtual std::optional<BagType> getBagTypeFromCampaignRewardGrant(const CampaignRewardGrant& grant) const = 0;
    virtual std::optional<BagType> getBagTypeFromLevel(const std::string& level) const = 0;
};
