// The table of a battle. It stays empty until the first stage begins.
#pragma once
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

class IBattleGameUI;

struct BattleAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;
    IBattleGameUI* gameUI = nullptr;
};

class BattlePoolEngineManagerAdapter : public SoloPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<BattlePoolEngineManagerAdapter>& type);
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
};
