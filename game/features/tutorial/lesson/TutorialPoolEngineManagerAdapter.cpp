/*
 * Builds the table that a lesson is played on. setupGame() starts the engine, lays out the first
 * balls, creates the short or the long lesson as the config asks and gives each pocket a glow.
 * Afterwards the lesson calls back here to lay out further stages and to light the pocket it
 * wants.
 */
#include "game/features/tutorial/lesson/TutorialPoolEngineManagerAdapter.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/tutorial/lesson/ShortTutorialGameManager.h"
#include "game/features/tutorial/lesson/TutorialGameLogic.h"
#include "game/features/tutorial/lesson/TutorialGameManager.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/PocketFeltHighlightController.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/shot/ShotController.h"

void TutorialPoolEngineManagerAdapter::describe(TypeDescription<TutorialPoolEngineManagerAdapter>& type) {
    type.name("TutorialPoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}

Task<std::shared_ptr<RuzuDuzuGameManager>> TutorialPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> config) {
    co_await initEngine(config);
    // A cast to a reference throws std::bad_cast if another kind of config is passed, so the mode
    // has to supply a TutorialAdapterConfig.
    const auto& wanted = dynamic_cast<const TutorialAdapterConfig&>(*config);
    layOut(TutorialLesson::firstLayout);
    setupPlayer(std::make_shared<CampaignPoolPlayer>(0));
    // Both lessons get the same rules class, which TutorialLesson::logic() relies on.
    if (wanted.useShortFTUE)
        setupGameManager(makeOwner<ShortTutorialGameManager>(), std::make_shared<TutorialGameLogic>());
    else
        setupGameManager(makeOwner<TutorialGameManager>(), std::make_shared<TutorialGameLogic>());
    shotController->setupGame(*physicsManager);

    const auto glow = resources().load<Template>("Prefabs/PoolAssets/PocketFeltHighlight");
    for (const int id : PhysicsManager::allPocketIds)
        feltHighlightControllers.emplace_back(
            &instantiate(glow)->getComponent<PocketFeltHighlightController>()->init(*getPocket(id)));
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    // The lesson uses its screen from its very first stage, so this must be done before
    // startTutorial().
    lesson().setTutorialGameUI(*wanted.gameUI);
    co_return ruzuDuzuGameManager;
}

TutorialLesson& TutorialPoolEngineManagerAdapter::lesson() const {
    // Valid only after setupGame() has created the manager.
    return dynamic_cast<TutorialLesson&>(*ruzuDuzuGameManager);
}

void TutorialPoolEngineManagerAdapter::layOut(const std::string& layoutPath) {
    // The old balls go first so that two layouts never mix. The rules still hold the previous ones
    // afterwards, which is why startStage() restarts them next.
    clearBalls(false);
    setupBalls(resources().load<Template>(layoutPath), false, false);
}

void TutorialPoolEngineManagerAdapter::enableFeltHighlightVisual(int pocketId) {
    // Every glow is set on each call, so at most the wanted pocket stays lit: for 3, pocket 3 goes
    // on and the rest go off. An id that matches none puts them all out.
    for (const auto& glow : feltHighlightControllers)
        glow->id() == pocketId ? glow->animateOn(true) : glow->animateOff(false);
}
