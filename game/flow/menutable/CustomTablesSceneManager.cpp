/*
 * Runs the 3D table behind the menus as a small state machine: a state's name triggers the
 * animator, shows or hides the bonuses and moves the camera. A table is built in three steps that
 * must keep their order: initializeTable picks it, setPart or setSinglePartTable loads its pieces,
 * applyTable puts them on. Since these steps are asynchronous, shownTableId says which table they
 * work for, and buildTable checks it again after waiting. The room around the table is a separate
 * scene, which setTable swaps behind a background after a delay that a newer request can cancel.
 */
#include "game/flow/menutable/CustomTablesSceneManager.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Quality.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventHub.h"
#include "game/core/scene/AssetUtil.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/flow/GameSceneManager.h"
#include "game/flow/menutable/MenuTableBonuses.h"
#include "game/online/Current.h"
#include "game/online/models/TableItem.h"
#include "game/table/render/loading/CustomizationLoadingUtil.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/loading/TableReflectionHandler.h"
#include "game/table/render/parts/TableAnimationHandler.h"
#include "game/table/shot/InputDrag.h"
#include "game/ui/framework/locks/InputLock.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/tweens/OnEnableTweens.h"

namespace {

using Self = CustomTablesSceneManager;

constexpr float soundFadeTime = 1, timeToLeaveRoom = 3, timeBetweenAnimations = 10, cameraMoveTime = 0.9f;
// How far above or below the table, in pixels on the screen, a drag must begin to turn the view at
// full strength.
constexpr float pixelsToFullTurn = 50;

// Leaves out "selectTable", where another table than the equipped one may stand: followInventory
// relies on this to leave that table alone.
bool showsEquippedTable(std::string_view state) {
    return state == "home" || state == "modeSelect" || state == "tourSelect" || state == "match";
}
bool showsTable(std::string_view state) { return showsEquippedTable(state) || state == "selectTable"; }

// A free function with its own copy of the name, because it may run on after the component is
// gone: onDestroy starts it without waiting, and a reference to a member would dangle by then.
Task<> unloadRoom(std::string scene) {
    if (GameSceneManager::instanceInvalid()) co_return;
    co_await GameSceneManager::instance()->unloadScene(scene);
    co_await AssetUtil::cleanupAssets("CustomTablesSceneManager");
}

}  // namespace

void CustomTablesSceneManager::describe(TypeDescription<Self>& type) {
    type.name("CustomTablesSceneManager")
        .base<Component>()
        .field("tableCamera", &Self::camera, required)
        .field("tableLoader", &Self::tableLoader, required)
        .field("bonuses", &Self::bonuses, required)
        .field("animator", &Self::animator, required)
        .field("inputDrag", &Self::inputDrag, required)
        .field("orbitTransform", &Self::orbitTransform, required)
        .field("dragMultiplier", &Self::dragMultiplier)
        .field("backgroundFadeTime", &Self::backgroundFadeTime)
        .field("onShowBkd", &Self::onShowBkd)
        .field("onHideBkd", &Self::onHideBkd)
        .operation("onFramesBtn", &Self::onFramesBtn)
        .operation("onBumpersBtn", &Self::onBumpersBtn)
        .operation("onCornersBtn", &Self::onCornersBtn)
        .operation("onSidesBtn", &Self::onSidesBtn)
        .operation("onFeltBtn", &Self::onFeltBtn);
}

void CustomTablesSceneManager::onWake() {
    ComponentSingleton::onWake();
    setCurrent(true);
    onShowBkd.add(*this, [] { onShowBackground().raise(); });
    onHideBkd.add(*this, [] { onHideBackground().raise(); });
    inputDrag->onDragBeginEvent.add(*this, [this] { handleDragStart(); });
    inputDrag->onDragUpdatedEvent.add(*this, [this] { handleDrag(); });
    inputDrag->onDragEndEvent.add(*this, [this] { handleDragEnd(); });
    // The drag and background handlers are connected above this return, so they work without an
    // event hub too.
    if (EventHub::instanceInvalid()) return;
    EventHub::instance()->subscribe<InventoryTablesUpdatedEvent>(*this, [this](const auto&) { followInventory(); });
    EventHub::instance()->subscribe<InventoryTableSelectedEvent>(*this, [this](const auto&) { followInventory(); });
}

// The screen may have opened before this scene was in: a room without a table would stand behind it.
void CustomTablesSceneManager::onFirstFrame() {
    if (currentState.empty()) gotoHomeState();
}

void CustomTablesSceneManager::onDestroy() {
    // Cancels the delayed room change first and rejects its promise, so that no room is loaded for
    // a scene that is going away.
    killLoad();
    unloadTableScene().done();
    setCurrent(false);
    ComponentSingleton::onDestroy();
}

TableDescriptor CustomTablesSceneManager::getDefaultTableDescriptor(const TableItem& table) {
    return {table.id, table.asset, table.configurable,
            PoolGameSettings::getTableFolderSuffix(PoolGameSettings::DEFAULT_TABLE_SIZE)};
}

std::vector<std::string> CustomTablesSceneManager::requiredResourcesFor(const TableItem& table) {
    return requiredResourcesForTable(table);
}

// ---- states ----

void CustomTablesSceneManager::setState(const std::string& state) {
    // Naming the current state again does nothing: no second trigger, no background event, no new
    // camera move.
    if (state == currentState) return;
    const std::string previousState = std::exchange(currentState, state);
    animator->SetTrigger(state);
    // Other states, such as "bonus", leave the "on" flag and the background as they were. Among
    // these, only the way from "bonus" back to "selectTable" hides the background; from "home" to
    // "selectTable", for example, shows it.
    if (showsTable(state) || state == "backgroundOnly") {
        animator->SetBool("on", showsTable(state));
        (state == "selectTable" && previousState == "bonus" ? onHideBkd : onShowBkd).raise();
    }
    state == "bonus" ? bonuses->show() : bonuses->hide();
    // The first state starts the animation loop. Starting it on later ones too would leave several
    // loops running side by side.
    if (previousState.empty()) runAnimationsLater();
    placeCamera();
    circleTable();
}

void CustomTablesSceneManager::setHomeCameraOffset(Vec3 offset) {
    homeCameraOffset = offset;
    placeCamera();
}

void CustomTablesSceneManager::placeCamera() {
    // The move under way must end first, or two tweens would write the same position.
    cameraMove.kill();
    cameraMove = tween(*orbitTransform, &Transform::localPosition, &Transform::setLocalPosition,
                       currentState == "home" ? homeCameraOffset : Vec3(), cameraMoveTime, {.ease = Ease::InOutCubic});
}

// Around the whole table, not where the camera looks at one of its parts. Where the processor draws, the view rests: as
// long as it does, it costs next to nothing.
void CustomTablesSceneManager::circleTable() {
    if (quality().isSoftware) return;
    for (LoopTweenOnEnable* const orbit : cameraOrbitTweens()) {
        orbit->object().setActive(showsTable(currentState));
        // Switching the orbit off would leave its target turned by some angle, so the target also
        // glides back to zero rotation.
        if (!showsTable(currentState)) tweenLocalRotation(*orbit->tweenTarget, {}, cameraMoveTime);
    }
}

// Plays one animation after timeBetweenAnimations and then calls itself, so a single call keeps
// the loop going.
void CustomTablesSceneManager::runAnimationsLater() {
    delayedCall(*this, timeBetweenAnimations, [this] {
        tableLoader->getComponent<TableAnimationHandler>()->runAnimation({});
        runAnimationsLater();
    });
}

void CustomTablesSceneManager::onlyBackground() {
    tableLoader->muteTableSounds(soundFadeTime);
    setState("backgroundOnly");
}

void CustomTablesSceneManager::showEquippedTable(const std::string& state) {
    tableLoader->playTableSounds(soundFadeTime);
    setState(state);
    // The state is set before the table loads, so the camera moves meanwhile. The handler runs
    // after success and failure alike, so a table that can't be built doesn't hold up those who
    // wait for firstTableShown.
    initAndApplyEquippedTable().toPromise().finally(*this, [this] { firstTable.resolve(); }).done();
}

void CustomTablesSceneManager::gotoHomeState() {
    killLoad();
    // The room stays for 3, longer than the default backgroundFadeTime of 1, so the background can
    // cover it before it goes. A setTable call in that time cancels this through killLoad, and the
    // room stays for the moment.
    sceneLoadDelay = delayedCall(*this, timeToLeaveRoom, [this] {
        if (!currentScene.empty()) unloadTableScene().then(*this, [this] { mirrorRoom(); }).done();
    });
    showEquippedTable("home");
    onShowBkd.raise();  // also where the state was "home" already
}

// ---- the table ----

Task<> CustomTablesSceneManager::initAndApplyEquippedTable() {
    // Having no user or no selected table is not an error: the task ends and the table stays as it
    // was.
    if (!currentUser()) co_return;
    const TableSceneLoaderInfo equipped = TableSceneLoaderInfo::createFromUsersSelectedTable();
    if (!equipped.tableItem) co_return;
    co_await initializeTable(*equipped.tableItem);
    // This object may have been destroyed during the wait, so isAlive comes before any further use
    // of it.
    if (isAlive()) co_await buildTable(equipped);
}

// The server may grant a table or a part when its player is back at the menu already.
void CustomTablesSceneManager::followInventory() {
    if (showsEquippedTable(currentState)) initAndApplyEquippedTable().forget();
}

// Calls for the table already shown share its promise, finished or not, so asking twice doesn't
// load twice. For a new table the id is set before the load starts, which makes steps still
// running for the previous table fail their isShowing check.
Promise<> CustomTablesSceneManager::initializeTable(const TableItem& table) {
    if (isShowing(table.id)) return tableIsReadyForParts;
    shownTableId = table.id;
    tableIsReadyForParts = Promise<>(tableLoader->initializeTable(getDefaultTableDescriptor(table)))
                               .fail(*this, [this, id = table.id](std::exception_ptr failure) {
                                   // Only if this table is still the wanted one: when A fails
                                   // after B was asked for, clearing the id would make B look as
                                   // if it had never been requested.
                                   if (isShowing(id)) shownTableId.reset();  // the next call tries again
                                   // Thrown on, so that those who await the promise learn of the
                                   // failure too.
                                   std::rethrow_exception(failure);
                               });
    return tableIsReadyForParts;
}

// Expects initializeTable to have been called for the same table, and does nothing otherwise. The
// info is taken by value, so it lasts through the waits.
Task<> CustomTablesSceneManager::buildTable(TableSceneLoaderInfo info) {
    using enum TablePartType;
    const TableItem& table = *info.tableItem;
    if (!isShowing(table.id)) co_return;  // another one was asked for meanwhile
    std::vector<Promise<>> loads;
    if (table.configurable) {
        for (const TablePartType type : {bumper, cornerPocket, frame, sidePocket, felt}) {
            const int* const level =
                info.tablePartTypeLevelIndexMap ? info.tablePartTypeLevelIndexMap->find(type) : nullptr;
            // No map, or no entry for the type, means level 0. A map that holds just the frame at
            // level 2 gives the frame 2 and the other four parts 0.
            loads.push_back(setPart(table, type, level ? *level : 0));
        }
    } else {
        loads.push_back(setSinglePartTable(table));
    }
    // The parts load side by side and are applied together once all are in. The shown table is
    // checked again afterwards, as it may have changed during the wait.
    co_await all(loads);
    if (isAlive() && isShowing(table.id)) co_await applyTable();
}

Promise<> CustomTablesSceneManager::setPart(const TableItem& table, TablePartType type, int level) {
    return shownTableId == table.id ? tableLoader->setTableComponentIfDifferent(type, level) : Promise<>::resolved();
}

// Unlike setPart, it doesn't check which table is shown; buildTable does that before calling it.
Promise<> CustomTablesSceneManager::setSinglePartTable(const TableItem& table) {
    return tableLoader->setSinglePartTableIfDifferent(getTableFolder(table));
}

Promise<> CustomTablesSceneManager::applyTable() { return tableLoader->applyTableIfChanged(); }

Promise<> CustomTablesSceneManager::showPart(const TableItem& table, TablePartType type, int level) {
    return setPart(table, type, level).then(*this, [this] { return applyTable(); });
}

// ---- its room ----

Promise<std::string> CustomTablesSceneManager::setTable(std::shared_ptr<const TableItem> table, bool doNotLoadScene) {
    // Rejects an earlier call that still waits, before its promise is replaced below, so that its
    // caller gets an answer.
    killLoad();
    if (doNotLoadScene) return initializeTable(*table).then(*this, [table] { return table->id; });
    const Promise<std::string> done(*this);
    // Shares its state with the promise passed to enterRoomOf, so a rejection in killLoad is seen
    // there as well.
    currentSceneLoadPromise = done;
    onShowBkd.raise();
    // The room changes only after the background has had its time to fade in. The lambda holds the
    // table by value, which keeps it through the delay.
    sceneLoadDelay = delayedCall(*this, backgroundFadeTime, [=, this] { enterRoomOf(table, done).forget(); });
    return done;
}

Task<> CustomTablesSceneManager::enterRoomOf(std::shared_ptr<const TableItem> table, Promise<std::string> done) {
    try {
        co_await initializeTable(*table);
    } catch (...) {
        // Rejecting also ends this path at the next check, so no room is opened for a table that
        // failed to load.
        if (done.isPending()) done.reject(std::current_exception());
    }
    if (!isAlive() || !done.isPending()) co_return;  // another table has been asked for
    // Not awaited: the caller gets the id at once and can set the table's parts while the room
    // still loads.
    performSceneChange(table->asset).forget();
    done.resolve(table->id);
}

void CustomTablesSceneManager::killLoad() {
    sceneLoadDelay.kill();
    // The member is emptied before the rejection, so a handler that reacts with a new setTable
    // doesn't find the old promise there.
    const auto waiting = std::exchange(currentSceneLoadPromise, std::nullopt);
    if (waiting && waiting->isPending())
        waiting->reject(std::make_exception_ptr(NonFatalException("Interrupting Table Load")));
}

Task<> CustomTablesSceneManager::performSceneChange(std::string asset) {
    // As a local of the coroutine, the lock is held through all the waits and released on
    // whichever path it ends, early returns included.
    const InputLock lock(CHANGE_TABLE_SCENE_LOCK, LockVisual::none);
    co_await unloadTableScene();
    if (!isAlive()) co_return;
    co_await GameSceneManager::instance()->loadSceneInAdditiveMode(asset);
    // The scene arrived after this object was destroyed. onDestroy couldn't unload it, as
    // currentScene didn't name it yet, so it is done here.
    if (!isAlive()) co_return co_await unloadRoom(asset);
    if (!GameSceneManager::instance()->loadedScenes.contains(asset)) co_return;  // the plain room stays
    // Set only once the scene is really in, because unloadTableScene takes this name as the room
    // to unload.
    currentScene = asset;
    onHideBkd.raise();
    mirrorRoom();
}

Promise<> CustomTablesSceneManager::unloadTableScene() {
    if (currentScene.empty()) return Promise<>::resolved();
    // The name is cleared before the unload begins, so a second call meanwhile, as from onDestroy,
    // doesn't unload the same scene again.
    return unloadRoom(std::exchange(currentScene, ""));
}

// The table may stand already, and mirror the room that was there before.
void CustomTablesSceneManager::mirrorRoom() {
    tableLoader->getComponent<TableReflectionHandler>()->bakeDynamicReflectionProbes();
}

// ---- turning the view ----

std::vector<LoopTweenOnEnable*> CustomTablesSceneManager::cameraOrbitTweens() const {
    // Inactive objects are included: circleTable switches them off and must find them again to
    // switch them on.
    return object().getComponentsInChildren<LoopTweenOnEnable>(true);
}

void CustomTablesSceneManager::handleDragStart() {
    lastPosition = InputDrag::getMousePosition();
    // Without a pointer position lastPosition stays empty, and handleDrag then ignores the moves
    // that follow.
    if (!lastPosition) return;
    const float tableOnScreen = camera->worldToScreen(tableLoader->transform().position()).y;
    // Fixed for the whole drag by where it begins. From 25 pixels above the table it is 25 / 50 =
    // 0.5, from 80 above it is 1.6, held to 1; below the table it is negative, so the same move
    // turns the view the other way.
    distanceMultiplier = std::clamp((lastPosition->y - tableOnScreen) / pixelsToFullTurn, -1.f, 1.f);
    for (LoopTweenOnEnable* const orbit : cameraOrbitTweens()) orbit->pause();
}

void CustomTablesSceneManager::handleDrag() {
    const std::optional<Vec2> position = InputDrag::getMousePosition();
    if (!lastPosition || !position) return;
    // With the default dragMultiplier, 10 pixels to the left at a distanceMultiplier of 0.5 give
    // 10 * 0.2 * 0.5 = 1 degree about the vertical axis.
    orbitTransform->rotate({0, (lastPosition->x - position->x) * dragMultiplier * distanceMultiplier, 0});
    // Moved along each time, so the next call adds just its own step and not the whole drag again.
    lastPosition = position;
}

void CustomTablesSceneManager::handleDragEnd() {
    for (LoopTweenOnEnable* const orbit : cameraOrbitTweens()) orbit->resume();
    lastPosition.reset();
}
