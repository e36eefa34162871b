/*
 * Sets up the table of a battle in one coroutine: the engine first, then the player and the
 * manager, and the battle's UI last. No balls are laid here.
 */
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/rules/battle/BattleGameManager.h"
#include "game/table/shot/ShotController.h"

void BattlePoolEngineManagerAdapter::describe(TypeDescription<BattlePoolEngineManagerAdapter>& type) {
    type.name("BattlePoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}

Task<std::shared_ptr<RuzuDuzuGameManager>> BattlePoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> config) {
    co_await initEngine(config);
    setupPlayer(std::make_shared<BattlePoolPlayer>(0));
    const auto manager = makeOwner<BattleGameManager>();
    setupGameManager(manager, nullptr);  // each stage brings its rules
    // With no balls and no rules yet there is nothing to shoot at.
    shotController->disableShotControl();
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    // Throws std::bad_cast if the config is not a BattleAdapterConfig.
    manager->setBattleGameUI(dynamic_cast<const BattleAdapterConfig&>(*config).gameUI);
    co_return manager;
}
