/*
 * Builds the table of a challenge in a fixed order: the engine, the balls from the config's
 * layout, then the player, the rules and the shot control. setupChallenge() needs the balls laid
 * first, since it reads the pocket rule from initialGameLayout.
 */
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/table/shot/ShotController.h"

void ChallengePoolEngineManagerAdapter::describe(TypeDescription<ChallengePoolEngineManagerAdapter>& type) {
    type.name("ChallengePoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}

Task<std::shared_ptr<RuzuDuzuGameManager>> ChallengePoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> adapterConfig) {
    co_await initEngine(adapterConfig);
    // Throws std::bad_cast for another kind of config. The reference points into adapterConfig,
    // which the coroutine holds by value.
    const auto& config = dynamic_cast<const ChallengeAdapterConfig&>(*adapterConfig);
    setupBalls(config.layout, false, false);
    setupChallenge(config.rules, config.gameUI);
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

ChallengeGameManager& ChallengePoolEngineManagerAdapter::setupChallenge(CampaignChallengeConfig::Rules rules,
                                                                        IChallengeGameUI* gameUI) {
    const auto& layoutRules = initialGameLayout->challengeMetaInfo;
    // Replaces any pockets that the config's rules named. Without meta info, or with usePocketRule
    // off, there is no list at all. The rules are a copy, so the config keeps its own.
    rules.validPocketIds = layoutRules && layoutRules->usePocketRule ? layoutRules->validPocketIds : std::nullopt;

    setupPlayer(std::make_shared<CampaignPoolPlayer>(0));
    const auto manager = makeOwner<ChallengeGameManager>();
    // The pockets must be settled before this, as the logic gets the rules as they are now.
    setupGameManager(manager, std::make_shared<ChallengeGameLogic>(rules));
    shotController->setupGame(*physicsManager);
    manager->setChallengeGameUI(gameUI);
    // Null says that there is no list of pockets.
    highLightValidPockets(rules.validPocketIds ? &*rules.validPocketIds : nullptr, true);
    return *manager;
}
