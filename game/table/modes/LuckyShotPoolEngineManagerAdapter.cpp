/*
 * Builds the table for a lucky shot and translates between the rings drawn and the rings of the
 * event. setupGame stores the event, the rings already won and the layout; initTargetRing then
 * draws the target from the first two, and reset reuses the layout for another attempt. Because
 * won rings are left out, a drawn ring's index can differ from its event index, and eventRingOf
 * converts it by the same walk that configureTargetRing makes.
 */
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"

#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/luckyshot/LuckyShotGameLogic.h"
#include "game/table/rules/luckyshot/LuckyShotGameManager.h"
#include "game/table/shot/ShotController.h"

void LuckyShotPoolEngineManagerAdapter::describe(TypeDescription<LuckyShotPoolEngineManagerAdapter>& type) {
    type.name("LuckyShotPoolEngineManagerAdapter")
        .base<SoloPoolEngineManagerAdapter>()
        .field("luckyShotRingBaseColors", &LuckyShotPoolEngineManagerAdapter::luckyShotRingBaseColors)
        .field("defaultRingRadiusSize", &LuckyShotPoolEngineManagerAdapter::defaultRingRadiusSize);
}

LuckyShotGameManager& LuckyShotPoolEngineManagerAdapter::luckyShotGameManager() const {
    // Throws std::bad_cast if the manager is of another type; setupGame must have created it
    // first.
    return dynamic_cast<LuckyShotGameManager&>(*ruzuDuzuGameManager);
}

Task<std::shared_ptr<RuzuDuzuGameManager>> LuckyShotPoolEngineManagerAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> config) {
    // Comes first because the layout below is fitted to the cloth of the physics manager.
    co_await initEngine(config);
    event = std::dynamic_pointer_cast<const LuckyShotAdapterConfig>(config);
    if (!event) throw Exception("The lucky shot needs its own configuration");
    // Set before anything is laid out, since configureTargetRing reads both the event and this
    // set.
    achieved = event->luckyShotUserData.targetIndexesAchieved;
    // The seed comes from the instance id, and the result is kept, so reset lays out the same
    // table without randomizing again.
    layout = std::make_shared<GameLayout>(
        PoolUtils::alterAndRandomizeLayout(event->luckyShotData.layout, physicsManager->clothSpace(),
                                           PoolUtils::getSeed(event->luckyShotUserData.instanceId)));
    setupBalls(layout, false, false);
    setupPlayer(std::make_shared<LuckyShotPoolPlayer>());
    setupGameManager(makeOwner<LuckyShotGameManager>(), std::make_shared<LuckyShotGameLogic>());
    LuckyShotGameLogic::gameState()->layout = layout;
    LuckyShotGameLogic::gameState()->maxTargetRings = event->luckyShotData.maxTargetRings;
    shotController->setupGame(*physicsManager);
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

TargetRingController* LuckyShotPoolEngineManagerAdapter::initTargetRing(const GameLayout::MTargetRing& mRing,
                                                                        Transform* parent) {
    targetRingController = SoloPoolEngineManagerAdapter::initTargetRing(mRing, parent);
    configureTargetRing(*targetRingController);
    return targetRingController.get();
}

void LuckyShotPoolEngineManagerAdapter::configureTargetRing(TargetRingController& target) const {
    const LuckyShotData& data = event->luckyShotData;
    int shown = 0;
    float width = 0;
    for (int ring = 0; ring < data.maxTargetRings; ++ring) {
        const auto index = static_cast<std::size_t>(ring);
        width +=
            index < data.config.ringRadiusSizes.size() ? data.config.ringRadiusSizes[index] : defaultRingRadiusSize;
        // The width of a skipped ring is carried to the next one shown. With four rings of 0.05
        // and ring 1 won, the shown rings get 0.05, 0.10 and 0.05.
        if (achieved.contains(ring)) continue;
        target.setNumRings(shown + 1);
        target.setRingRadius(shown, width);
        // The colour goes by event ring, so a ring keeps it when those inside are gone. Rings past
        // the end of the list take its last colour; the list must not be empty.
        target.setRingColor(shown, luckyShotRingBaseColors.at(std::min(index, luckyShotRingBaseColors.size() - 1)));
        ++shown;
        width = 0;
    }
    // Needed when all rings are won: the loop has then set no number, and this sets 0.
    target.setNumRings(shown);
    target.animateOn(true);
}

std::optional<int> LuckyShotPoolEngineManagerAdapter::getCurrentTargetRingIndex() const {
    return targetRingController ? targetRingController->getRingIndex() : std::nullopt;
}

std::optional<int> LuckyShotPoolEngineManagerAdapter::eventRingOf(std::optional<int> shownRing) const {
    // Counts the rings not yet won until the shown index is reached. With ring 1 won, shown ring 1
    // is event ring 2; an index past the last shown ring gives nullopt.
    for (int ring = 0, shown = 0; shownRing && ring < event->luckyShotData.maxTargetRings; ++ring)
        if (!achieved.contains(ring) && shown++ == *shownRing) return ring;
    return std::nullopt;
}

void LuckyShotPoolEngineManagerAdapter::targetRingEnd() {
    if (!targetRingController) return;
    bool anyBallsOnTarget = false;
    // The callback sets a local by reference that is read right after, so it has to run before
    // onEnd returns.
    targetRingController->onEnd([&](int) { anyBallsOnTarget = true; });
    targetRingController->triggerBallsStoppedSFX(anyBallsOnTarget);
}

void LuckyShotPoolEngineManagerAdapter::reset(std::set<int> ringsAchieved) {
    // Replaced before the balls are set up, or the target would be drawn with the rings of the
    // previous shot.
    achieved = std::move(ringsAchieved);
    clearBalls(true);
    setupBalls(layout, false, true);
    luckyShotGameManager().reset();
}
