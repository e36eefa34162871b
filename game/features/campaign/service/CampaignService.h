// Keeps the user's campaign in step with the server, and sends what he does in it, one thing at a time.
#pragma once
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/online/FeatureService.h"

// Declares the client's side of the campaign: state to read, commands that return promises, and
// the grants still to be claimed. The private helpers share lastTransaction, the promise on which
// the order of the commands rests. The two templates have no body here, so they can be used only
// where their definitions are visible.
class CampaignService : public FeatureService, public CampaignServiceApi {
public:
    CampaignService();

    std::vector<std::shared_ptr<CampaignProgressionItem>> getCampaignProgressionItems() const override;
    std::vector<std::shared_ptr<CampaignChallengeConfig>> getCampaignChallenges() const override;
    std::optional<CampaignUserChallenge> getCampaignUserChallenge(const std::string& challengeId) const override;
    std::optional<CampaignUserProgression> getCampaignUserProgression(const std::string& level) const override;
    bool isCampaignLevelLocked(const CampaignProgressionItem& item) const override;
    int getHighestUserCampaignLevelUnlocked() const override;
    bool isSoloModeUnlocked() const override;
    Pair<int, int> getLeagueBasedUnlockInfo() const override;
    void saveCampaignMapRestoreData(std::optional<CampaignMapRestoreData> data) override;
    std::optional<CampaignMapRestoreData> getCampaignMapRestoreData() const override;
    std::shared_ptr<CampaignActiveChallenge> getActiveChallenge() const override;
    Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) override;
    bool isForfeited() const override;
    // Takes the id of the cue ball used, as saveActiveChallengeProgress does.
    Promise<> aimOrCueBallUpdated(const std::string& consumedCueBallId) override;
    Promise<> playChallenge(const std::string& challengeId) override;
    Promise<> resumeChallenge() override;
    Promise<> forfeitChallenge() override;
    Promise<> completeChallenge(int starsEarned) override;
    // Having no starsEarned is distinct from having earned 0 stars, so pass nullopt and not 0 when
    // there is no result to give.
    Promise<> saveActiveChallengeProgress(const CampaignActiveChallenge::ProgressData& progressData,
                                          std::optional<int> starsEarned, const GameplayStats& shotStats,
                                          const std::string& consumedCueBallId) override;
    Promise<> consumeRewind() override;
    std::vector<Grant> getCampaignRewardGrants(GrantReason reason) const override;
    std::vector<Grant> getCampaignCompleteRewardGrants() const override;
    std::vector<Grant> getCampaignUnlockRewardGrants() const override;
    Grant getLevelCompleteRewardGrant(const std::string& level) const override;
    // Empty for a grant without a bag. processCampaignRewards relies on this to tell the content
    // of a case from rewards listed singly.
    std::optional<BagType> getBagTypeFromCampaignRewardGrant(const CampaignRewardGrant& grant) const override;
    std::optional<BagType> getBagTypeFromLevel(const std::string& level) const override;

private:
    // Takes a function and not a promise, because a promise would stand for work already begun,
    // while a function can be held until its turn comes.
    Promise<> inTurn(std::function<Promise<>()> transaction);
    template<class C>
    Promise<> startInTurn(C command);
    template<class C>
    Promise<> updateInTurn(C command);

    // Begins resolved, so the first transaction has nothing to wait for.
    Promise<> lastTransaction = Promise<>::resolved();
    bool forfeited = false;
    // Empty until something is saved, and held in memory by this object.
    std::optional<CampaignMapRestoreData> mapRestoreData;
};
