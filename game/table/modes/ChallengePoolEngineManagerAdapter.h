// The table of a campaign challenge.
#pragma once
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

class ChallengeGameManager;
class IChallengeGameUI;

struct ChallengeAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;
    CampaignChallengeConfig::Rules rules;
    std::shared_ptr<GameLayout> layout;
    IChallengeGameUI* gameUI = nullptr;
};

class ChallengePoolEngineManagerAdapter : public SoloPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<ChallengePoolEngineManagerAdapter>& type);
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;

protected:
    // With the balls that lie on the table. Their layout alone says which pockets count.
    ChallengeGameManager& setupChallenge(CampaignChallengeConfig::Rules rules, IChallengeGameUI* gameUI);
};
