/*
 * Opens game modes straight in the gameplay layer, with just the services, managers and interface
 * scene that a table needs. The first mode builds these, and later ones find them and only replace
 * the views. The two loops play rack after rack: each waits on a promise that the mode's onQuit
 * resolves, and its value says whether another rack follows.
 */
#include "game/app/OfflineTable.h"

#include "engine/app/Application.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "game/app/TableServices.h"
#include "game/core/events/SubscriptionNotifier.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/flow/GameSceneManager.h"
#include "game/online/models/BotLadder.h"
#include "game/online/models/GameLayout.h"
#include "game/ui/framework/UIManager.h"

namespace {

Task<> createInterface() {
    createTableServices();
    // The services exist before the managers, and the scene of the interface is loaded last, when
    // both are there.
    Object& managers = *createObject("Managers");
    managers.addComponent<SubscriptionNotifier>();
    managers.addComponent<AutoPromiseTimer>();
    managers.addComponent<GameSceneManager>();
    co_await scenes().load(UIManager::sceneName, SceneMode::additive);
}

Task<Ref<UIView>> openMode(std::string path, Box config) {
    if (UIManager::instanceInvalid()) co_await createInterface();
    UILayer& gameplay = layerOf(LayerType::Gameplay);
    // Waits until the views of the game before are gone, so two modes never share the layer.
    co_await gameplay.unloadAndDestroyAllViews();
    co_return co_await gameplay.addView(path, std::move(config));
}

}  // namespace

TestModeConfig casualGame(TourType tourType, std::shared_ptr<const MatchBotConfig> computer) {
    // The computer alone decides the mode: an empty pointer means two people at one device.
    return {.playMode = computer ? PlayMode::PlayerAI : PlayMode::HotSeat,
            .tourType = tourType,
            .rules = {.call8Ball = true},
            .computer = computer,
            .hasTableBonuses = false,
            .hasAimAssist = false,
            .breaker = 0,
            .onQuit = [](bool) {}};
}

Task<TestPoolGameModeController*> openOfflineTable(TestModeConfig config) {
    const Ref<UIView> mode = co_await openMode(TemplatePaths::TestPoolGameMode, std::move(config));
    // The cast is to a reference, so a view of another type throws instead of giving null.
    co_return &dynamic_cast<TestPoolGameModeController&>(*mode);
}

Task<> playRacksAtOfflineTable(TestModeConfig config) {
    // The breaker goes 0, 1, 0 and so on. An unset one counts as 0, so the second rack gets 1.
    for (bool goesOn = true; goesOn; config.breaker = 1 - config.breaker.value_or(0)) {
        // Each rack needs a promise of its own, since one that is resolved would end the next wait
        // at once.
        const Promise<bool> left;
        config.onQuit = [left](bool isPlayedOut) { left.resolve(isPlayedOut); };
        co_await openOfflineTable(config);
        goesOn = co_await left;
    }
    application().quit();
}

Task<> playFastBreaksAtOfflineTable(int computerStrength) {
    const auto rack = resources().load<GameLayout>("table/rack-fast-break");
    // The computer is fitted to the strength and to the number of target balls in this rack. Both
    // objects are shared by all rounds.
    const auto computer = std::make_shared<MatchBotConfig>(
        BotLadder::load().fastBreakBotConfig(computerStrength, rack->targetBallCount()));
    for (bool goesOn = true; goesOn;) {
        const Promise<bool> left;
        const FastPlayLoadData config{
            .layout = rack, .computer = computer, .hasTableBonuses = false, .onQuit = [left](bool isPlayedOut) {
                left.resolve(isPlayedOut);
            }};
        co_await openMode(TemplatePaths::TestSimultaneousH2HGameMode, config);
        goesOn = co_await left;
    }
    application().quit();
}
