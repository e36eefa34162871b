// Keeps the running lucky shot and the player's record of it, and reports his shots.
#pragma once
#include "game/features/luckyshot/api/LuckyShotServiceApi.h"
#include "game/online/FeatureService.h"

class LuckyShotService : public FeatureService, public LuckyShotServiceApi {
public:
    LuckyShotService();

    std::shared_ptr<LuckyShotData> getCurrentLuckyShotEventData() const override;
    std::vector<std::shared_ptr<LuckyShotRewardItemDefn>> getRewards() const override;
    Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) override;
    Promise<> sendLuckyShotSessionState(bool isInActiveSession) override;
    Promise<LuckyShotReward> sendTakeShot(std::optional<int> targetIndexAchieved) override;

private:
    void announceEvent() const;

    std::shared_ptr<LuckyShotData> lastLuckyShotData;
};
