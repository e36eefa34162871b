/*
 * Takes a pool mode from loading to unloading. A mode hands its preparation to loadAfter, which
 * goes on to finish the load or clears up after a failure; the preparation can load the scenes,
 * build the table in them and set up the engine. Waits and timers hang on the owner in running,
 * which ends at cleanup, earlier than the driver itself. Unloading therefore runs in a fixed
 * order: cleanup, then the scenes, then the base's own unload. loadedScenes carries the names from
 * the load to the unload.
 */
#include "game/flow/modes/PoolGameModeBaseDriver.h"

#include "engine/data/DateText.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/flow/ConnectionNotice.h"
#include "game/flow/GameSceneManager.h"
#include "game/flow/GameSoundManager.h"
#include "game/online/models/Inventory.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/table/cameras/FlybyCameraSequence.h"
#include "game/table/cameras/FlybyCoordinator.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/hud/GenericGameModeUIController.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Driver = PoolGameModeBaseDriver;

namespace {

// Opens endLife to the driver, which has to end its waits when unloading begins, while it is
// itself still alive.
class Running : public Owner {
public:
    using Owner::endLife;
};

const char* sideName(bool isLocal) { return isLocal ? "LOCAL" : "OPPONENT"; }

}  // namespace

void PoolGameModeBaseDriver::describe(TypeDescription<PoolGameModeBaseDriver>& type) {
    type.name("PoolGameModeBaseDriver")
        .base<GameModeBaseDriver>()
        .field("zoomInAudio", &Driver::zoomInAudio)
        .field("zoomOutAudio", &Driver::zoomOutAudio)
        .field("poolEngineManagerTemplate", &Driver::poolEngineManagerTemplate);
}

std::optional<std::string> PoolGameModeBaseDriver::currentCueBallId() {
    // The cast gives null when no mode runs or the current one is no pool mode, and both end as
    // nullopt.
    const auto* const driver = dynamic_cast<Driver*>(GameModeManager::getCurrentGameMode());
    const auto equipped = driver && driver->cueBallSystem ? driver->cueBallSystem->CurrentlyEquippedCueBall() : nullptr;
    return equipped ? std::optional(equipped->cueBallId) : std::nullopt;
}

std::string PoolGameModeBaseDriver::chargedCueBallId() {
    const auto* const driver = dynamic_cast<Driver*>(GameModeManager::getCurrentGameMode());
    return driver && driver->cueBallSystem ? driver->cueBallSystem->lastConsumedId() : "";
}

// ---- its life ----

void PoolGameModeBaseDriver::onViewWake() {
    GameModeBaseDriver::onViewWake();
    running = makeOwner<Running>();
    // If the driver's life ends without an unload, its waits end too. The callback belongs to the
    // same owner whose raw pointer it holds.
    lifeToken().onCancel(*running, [life = static_cast<Running*>(running.get())] { life->endLife(); });
    PoolCameraManager::instance()->zoomInAudio = zoomInAudio;
    PoolCameraManager::instance()->zoomOutAudio = zoomOutAudio;
}

void PoolGameModeBaseDriver::loadAfter(Task<> preparation, ViewPromise loadPromise, std::function<void()> finishLoad) {
    const auto giveUp = [this, loadPromise](std::exception_ptr failure) {
        cleanup();
        // afterLoad has not run yet, so the scenes loaded so far are noted here; with an empty set
        // the next call would unload nothing. The load promise is rejected without waiting for
        // that unload.
        noteLoadedScenes();
        unloadAllGameModeScenes().done();
        loadPromise.reject(failure);
    };
    preparation.toPromise().then(*this, std::move(finishLoad)).fail(*this, giveUp).done();
}

void PoolGameModeBaseDriver::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    CrashManager::leaveBreadcrumb("ENTER " + object().name);
    subscribe(&Driver::handleConnectionStatusEvent);
    GameModeBaseDriver::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void PoolGameModeBaseDriver::afterLoad() {
    // This set is what beginUnload works from, so it has to be noted once the mode's scenes are
    // there.
    noteLoadedScenes();
    GameModeBaseDriver::afterLoad();
}

void PoolGameModeBaseDriver::beginUnload(ViewPromise unloadPromise) {
    // Waits and game states end first, while the scenes they work with still stand.
    cleanup();
    const auto leave = [this, unloadPromise] {
        SoundManager::instance()->stopAllLoopingSfx(SoundManager::DEFAULT_FADE_TIME);
        if (GameSoundManager* const sounds = GameSoundManager::instance()) sounds->playFrontEndMusic();
        GameModeBaseDriver::beginUnload(unloadPromise);
    };
    unloadAllGameModeScenes().continueWith(*this, leave).done();
}

void PoolGameModeBaseDriver::onDestroy() {
    CrashManager::leaveBreadcrumb("LEAVE " + object().name);
    GameModeBaseDriver::onDestroy();
    // Covers a driver that is destroyed without beginUnload; after an unload the flag in cleanup
    // makes this do nothing.
    cleanup();
}

// Once only: by the time of its destruction the states may be those of the next mode.
void PoolGameModeBaseDriver::cleanup() {
    if (!std::exchange(isRunning, false)) return;
    // Cancels the waits before the cue-ball system and the states go. The ended owner is kept in
    // running, because waitUntil and playFlyBy still ask it whether it is alive.
    static_cast<Running&>(*running).endLife();
    cueBallSystem.reset();
    if (gameStateMgr) gameStateMgr->reset();
}

Task<> PoolGameModeBaseDriver::waitUntil(std::function<bool()> condition) {
    // This comes before the condition: after cleanup even one that already holds throws, so the
    // waiting coroutine does not carry on in a mode that is being left.
    if (!running->isAlive()) throw CancelledException();
    if (!condition()) co_await until(std::move(condition), running->lifeToken());
}

Task<> PoolGameModeBaseDriver::waitFor(float realSeconds) {
    // Unscaled time, so a slowed or halted game clock does not stretch the wait.
    co_await seconds(realSeconds, TimeKind::unscaled, running->lifeToken());
}

void PoolGameModeBaseDriver::handleConnectionStatusEvent(const ConnectionStatusEvent& event) {
    // Each event drops the pending notice, so a connection that returns within the delay shows
    // none, and a second loss starts the delay anew. The timer hangs on whileRunning and ends with
    // the mode.
    connectionNotice.kill();
    if (event.connected) return showReconnecting(false);
    connectionNotice =
        delayedCall(whileRunning(), ConnectionNotice::secondsBeforeNotice, [this] { showReconnecting(true); });
}

void PoolGameModeBaseDriver::showReconnecting(bool isCut) { genericUIController()->setWaitingForServer(isCut); }

bool PoolGameModeBaseDriver::isSpinOrAnglePopOverOn() { return genericUIController()->isSpinOrAngleUIOn(); }

// ---- scenes ----

TableSceneLoaderInfo PoolGameModeBaseDriver::determineTableToLoad() {
    return PoolGameSettings::instance()->tableSceneLoaderInfo;
}
int PoolGameModeBaseDriver::tableSizeToUse() const { return PoolGameSettings::instance()->tableSizeToUse; }
Scene& PoolGameModeBaseDriver::playScene() const {
    Scene* const scene = scenes().find(PoolGameSettings::instance()->playScene);
    if (!scene) throw Exception("The table's scene has gone while the mode was loading");
    return *scene;
}

Task<> PoolGameModeBaseDriver::loadScenes() {
    co_await GameSceneManager::instance()->loadScene(PoolGameSettings::instance()->playScene);
    // The driver can be destroyed while a scene loads, so its life is checked again after the
    // wait, before members are used.
    if (!isAlive()) throw CancelledException();
    // The chosen table is stored in the settings before its scenes load, so whoever reads them
    // from then on finds the same one.
    co_await loadTableAndEnvironmentScenes(PoolGameSettings::instance()->tableSceneLoaderInfo = determineTableToLoad());
}

Task<> PoolGameModeBaseDriver::loadTableAndEnvironmentScenes(TableSceneLoaderInfo info) {
    GameSceneManager& sceneManager = *GameSceneManager::instance();
    co_await all(sceneManager.loadSceneInAdditiveMode(info.tableItem->asset),
                 sceneManager.loadSceneInAdditiveMode(PoolGameSettings::cTABLE_RENDER_SCENE));
    // If the driver died during the scene loads, the table is left unbuilt and the next line
    // throws; that line also catches a death during the build.
    if (isAlive()) co_await buildTable(std::move(info));
    if (!isAlive()) throw CancelledException();
}

Task<> PoolGameModeBaseDriver::buildTable(TableSceneLoaderInfo info) {
    const Ref<TableLoader> loader = TableLoader::findTableLoader();
    if (!loader) co_return;
    // The reference stays valid across the waits below, because info was taken by value and lives
    // as long as the coroutine.
    const TableItem& item = *info.tableItem;
    const TableDescriptor table(item.id, item.asset, item.configurable,
                                PoolGameSettings::getTableFolderSuffix(getLoadedTableSize()));
    co_await loader->initializeTable(table);
    std::vector<Promise<>> parts;
    if (!item.configurable) {
        parts.push_back(loader->setSinglePartTableIfDifferent(table.tableFolder));
    } else {
        // A table whose owner is unknown stands in its plainest parts.
        const auto levels = info.tablePartTypeLevelIndexMap.value_or(OrderedMap<TablePartType, int>());
        // The index is cast straight to TablePartType, so the part types have to run from 0
        // without gaps. A type that the map lacks gets level 0: with levels for types 0 and 2
        // alone, type 1 is set to 0.
        for (int index = 0; index < TableCustomizationConstants::cNUM_PIECE_TYPES; ++index) {
            const auto type = static_cast<TablePartType>(index);
            parts.push_back(loader->setTableComponentIfDifferent(type, levels.contains(type) ? levels.at(type) : 0));
        }
    }
    // The parts load side by side, and the table is applied after the last of them, not piece by
    // piece.
    co_await all(parts);
    co_await loader->applyTableIfChanged();
}

void PoolGameModeBaseDriver::noteLoadedScenes() {
    const auto& loaded = GameSceneManager::instance()->loadedScenes;
    loadedScenes = {loaded.begin(), loaded.end()};
}

Promise<> PoolGameModeBaseDriver::unloadAllGameModeScenes() {
    CrashManager::leaveBreadcrumb("PoolGameModeBaseDriver: unloadAllGameModeScenes: loadedScenes.count = " +
                                  std::to_string(loadedScenes.size()));
    if (loadedScenes.empty()) return Promise<>::resolved();
    // The set is emptied before the unload starts, so a further call finds it empty and resolves
    // at once, for instance beginUnload after a failed load.
    return GameSceneManager::instance()->unloadAllScenes(std::exchange(loadedScenes, {}));
}

Task<> PoolGameModeBaseDriver::playFlyBy() {
    auto* const coordinator = findFirst<FlybyCoordinator>();
    if (!coordinator) co_return;
    FlybyCameraSequence* const flight = co_await PoolCameraManager::instance()->playFlyBy(coordinator);
    // The camera manager may return no flight, and then there is no path to wait for.
    if (flight) co_await flight->onCompletingPath();
    // This asks running and not the driver, which is still alive while it unloads: a flight that
    // ends after cleanup must not lead on into play.
    if (!running->isAlive()) throw CancelledException();
}

// ---- the engine and the players ----

Task<PoolEngineManager*> PoolGameModeBaseDriver::setUpEngine(std::shared_ptr<const AdapterConfig> config,
                                                             bool (*fits)(PoolEngineManager*)) {
    Object* const made = instantiate(getPoolEngineTemplate());
    const Ref<PoolEngineManager> engine = made->getComponent<PoolEngineManager>();
    // loadAndInitGameEngine casts the result without a check and relies on this test. A template
    // without any engine gives null, fails it as well, and the object made from it is destroyed
    // before the throw.
    if (!fits(engine.get())) {
        destroy(made);
        throw Exception(object().name + " has the engine of another mode");
    }
    co_await engine->setupGame(std::move(config));
    if (!isAlive()) throw CancelledException();
    co_return &*engine;
}

// Both setups are virtual, so a mode can replace one and keep the other.
void PoolGameModeBaseDriver::loadPlayerInventory(const Player& player, const Inventory& inventory,
                                                 int matchPlayerIndex) {
    player->matchPlayerIndex = matchPlayerIndex;
    setupCue(player, inventory);
    setupCueBall(player, inventory);
}

namespace {

template<class Item>
auto configOf(const OrderedMap<std::string, std::shared_ptr<Item>>& items, const std::string& id) {
    const auto* const item = items.find(id);
    // A missing entry and an entry without a config fail alike, so callers never get a null
    // config.
    if (!item || !(*item)->config) throw Exception("The inventory has no " + id);
    return (*item)->config;
}

}  // namespace

void PoolGameModeBaseDriver::setupCue(const Player& player, const Inventory& inventory) {
    player->setupCue(configOf(inventory.cues, inventory.selectedBag().selectedCueId));
}

void PoolGameModeBaseDriver::setupCueBall(const Player& player, const Inventory& inventory) {
    player->setupCueBall(configOf(inventory.cueBalls, inventory.selectedBag().selectedCueBallId), false, false);
}

// ---- the event log ----

void PoolGameModeBaseDriver::addEventItem(std::string text) {
    eventItems.push_back({TimeUtil::now(), std::move(text)});
}

void PoolGameModeBaseDriver::saveServerPromiseFailureToEventLog(const std::string& text, bool isLocal) {
    // For a local "aim" the log reads "Failure to send message to server LOCAL: aim"; the remote
    // side appears as OPPONENT.
    addEventItem(std::string("Failure to send message to server ") + sideName(isLocal) + ": " + text);
}

void PoolGameModeBaseDriver::saveServerPromiseCompleteToEventLog(const std::string& text, bool isLocal) {
    addEventItem(std::string("Server message promise complete ") + sideName(isLocal) + ": " + text);
}

std::string PoolGameModeBaseDriver::getDebuggingInfo() {
    std::string log;
    // Oldest first, one line for each entry, with its time in front.
    for (const EventItem& item : eventItems) log += toText(item.timeStamp) + ": " + item.eventData + "\n";
    return log;
}

std::string PoolGameModeBaseDriver::getCueBallSystemDebuggingInfo() {
    // Empty in modes without such a system, and after cleanup, which lets go of it; the event log
    // can still be read then.
    return cueBallSystem ? cueBallSystem->getCueBallSystemDebuggingInfo() : "";
}
