/*
 * Builds the balls and rings of a table from a layout or a template, hands the balls to the
 * physics, and puts them back, adds to them or clears them as play goes on. Each way of setting up
 * ends in the overload that takes an object: it becomes poolBallsContainer, poolBalls is gathered
 * from its children, and colliders are made from that list. Whatever adds or removes balls must
 * keep those three in step. initEngine has to finish first, since it finds the physics manager
 * that nearly everything here uses. disable ends the game manager, after which the frame update
 * does nothing.
 */
#include "game/table/driver/PoolEngineManager.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Log.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/maths/MathUtil.h"
#include "game/core/scene/AssetUtil.h"
#include "game/online/assets/AssetManager.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/BallsUIManager.h"
#include "game/table/driver/IEditorModeDriver.h"
#include "game/table/driver/ITrapMode.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/ITrapPlayer.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/AimSensitivityValueChangeEvent.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

namespace {

// Serves both directions: balls grow in over this time in setupBalls and shrink away over it in
// clearBalls.
constexpr float appearSeconds = 0.2f;

// The path is taken by value so that it lives in the coroutine's frame. Callers pass literals, and
// a reference to the temporary string would dangle by the time the load resumes and the message
// below needs it.
Task<std::shared_ptr<Template>> loadMarker(std::string path) {
    auto marker = co_await AssetManager::instance()->loadAssetAsync<Template>("Prefabs/PoolAssets/" + path);
    if (!marker) throw Exception("There is no marker Prefabs/PoolAssets/" + path);
    co_return marker;
}

// It lies on the cloth, however the layout turns it.
TargetRingController* addRing(const std::shared_ptr<Template>& looks, const GameLayout::MTargetRing& mRing,
                              Transform* parent) {
    auto* const ring = instantiate(looks, parent ? &parent->object() : nullptr)->getComponent<TargetRingController>();
    ring->setPosition(mRing.position);
    return ring;
}

}  // namespace

// Registers just the fields that the engine template fills. State gathered while running, such as
// poolBalls or physicsManager, is left out and is set by initEngine and setupBalls.
void PoolEngineManager::describe(TypeDescription<PoolEngineManager>& type) {
    type.name("PoolEngineManager")
        .base<Component>()
        .field("aiManager", &PoolEngineManager::aiManager)
        .field("poolEngineResources", &PoolEngineManager::poolEngineResources)
        .field("shotController", &PoolEngineManager::shotController)
        .field("genericTextEffect", &PoolEngineManager::genericTextEffect)
        .field("onChangingShotPosition", &PoolEngineManager::onChangingShotPosition);
}

// Defined here because the dynamic_cast inside tavGameModeDriver needs the complete type, which
// the header only declares.
IEditorModeDriver* PoolEngineManager::editorModeDriver() { return tavGameModeDriver<IEditorModeDriver>(); }

// ---- setting up ----

Task<> PoolEngineManager::initEngine(std::shared_ptr<const AdapterConfig> config) {
    const std::vector<Object*> roots = config->scene.roots();
    const auto engine = std::ranges::find(roots, ADAPTER_SCENE_OBJECT_NAME, &Object::name);
    if (engine == roots.end()) throw Exception("The table's scene has no object Engine");
    object().setParent(*engine);
    waiter = getComponent<WaitUtil>();
    ballsUIManager = getComponent<BallsUIManager>();
    // The first root that has a PhysicsManager wins; once it is found, the remaining roots are
    // passed over.
    for (const Object* const root : roots)
        if (!physicsManager) physicsManager = root->getComponent<PhysicsManager>();
    physicsManager->init(config->tableSize);

    const auto callPocket = loadMarker("CallPocketVFX"), pocketText = loadMarker("PocketBonus");
    const auto textEffect = loadMarker("GenericTextEffect"), pocketRing = loadMarker("PocketRing");
    // Waits for the four loads together; the awaits below then just collect their results.
    co_await whenAll(callPocket, pocketText, textEffect, pocketRing);
    // The match may have been left while the markers were loading. This has to be checked before
    // any member is touched again.
    if (!isAlive()) throw CancelledException();
    // Filled by position, in the order of the fields of Templates. All four have the same type, so
    // a swapped pair would compile and show the wrong marker.
    templates = {co_await callPocket, co_await pocketText, co_await textEffect, co_await pocketRing};
    callPocketControllers = initializeCallPocketVisuals(physicsManager->pocketListeners);

    AssetUtil::cleanupAssets(PoolUtils::gameMode()).done();
    physicsManager->OnStartShot.add(*this, [this](const Player& player) { onStartShot(player); });
    PoolCameraManager::onSwitchingView().add(*this, [this] { onCameraChange(); });
    EventBusRef::instance()->eventBus().subscribe<AimSensitivityValueChangeEvent>(*this, [](const auto& event) {
        // The setting can change before there is a main player, or before equipPlayers has given
        // that player a cue; the event is then ignored.
        const Player player = RuzuDuzuPlayer::mainPlayer();
        if (player && player->cueStickController) player->setAimSensitivity(event.Sensitivity);
    });
}

void PoolEngineManager::startGame() { ruzuDuzuGameManager->start(); }

// The stored layout takes precedence over the stored template. A table set up from a template
// alone is made from that template again.
Object* PoolEngineManager::setupBalls() {
    return initialGameLayout ? setupBalls(initialGameLayout, false, false)
                             : setupBalls(ballsLayoutTemplateWhenReloading, false, false);
}

Object* PoolEngineManager::setupBalls(const std::shared_ptr<Template>& ballsLayout, bool allowInputDragging,
                                      bool animate) {
    // Remembered so that setupBalls() without arguments can make the same balls again.
    ballsLayoutTemplateWhenReloading = ballsLayout;
    return setupBalls(*instantiate(ballsLayout), allowInputDragging, animate);
}

// The order matters: refreshPoolBalls reads the container set here, the colliders are made from
// the list it fills, and getBallById searches that same list for the cue ball, whose id is 0.
Object* PoolEngineManager::setupBalls(Object& ballsLayout, bool allowInputDragging, bool animate) {
    poolBallsContainer = &ballsLayout.transform();
    ballsLayout.setParent(&object());
    ballsLayout.setLayerOfTree(GameLayers::Ball_Layer_Num);  // with its rings: gone while the opponent is watched
    refreshPoolBalls();
    physicsManager->initializeBallColliders(poolBalls, allowInputDragging);
    onInstantiatingCueball(getBallById(0));
    for (int i = 0; animate && i < ballsLayout.childCount(); ++i) {
        Transform& child = ballsLayout.child(i)->transform();
        // The size is read before the scale is zeroed, because it is the target of the tween. A
        // child with scale 1 drops to 0 and is back at 1 after 0.2 seconds.
        const Vec3 size = child.localScale();
        child.setLocalScale({});
        tweenScale(child, size, appearSeconds);
    }
    return &ballsLayout;
}

Object* PoolEngineManager::setupBalls(const std::shared_ptr<GameLayout>& gameLayout, bool allowInputDragging,
                                      bool animate) {
    return setupBalls(*createLayout(gameLayout), allowInputDragging, animate);
}

// Builds the objects only. The result has no parent and its balls have no colliders until
// setupBalls takes it over.
Object* PoolEngineManager::createLayout(const std::shared_ptr<GameLayout>& gameLayout) {
    if (!gameLayout) throw Exception("There is no layout for the table");
    // Kept for setupBalls(), which resetBalls uses to lay the same table again.
    initialGameLayout = gameLayout;
    Object* const layout = createObject(gameLayout->name.empty() ? GENERIC_LAYOUT_NAME : gameLayout->name);
    for (const GameLayout::MPoolBall& ball : gameLayout->mPoolBalls) addBall(ball, &layout->transform());
    for (const GameLayout::MTargetRing& ring : gameLayout->mTargetRings) initTargetRing(ring, &layout->transform());
    if (gameLayout->challengeMetaInfo) layout->addComponent<ChallengeMetaInfo>().load(*gameLayout->challengeMetaInfo);
    return layout;
}

// Looks for the first template whose ball has the wanted id and makes the ball from it. Neither
// poolBalls nor the physics learns of the new ball here; the caller has to call refreshPoolBalls
// and have a collider made, as setupBalls and updateBallsAndTrapsOfPlayer do.
PoolBall* PoolEngineManager::addBall(const GameLayout::MPoolBall& mBall, Transform* parent) {
    for (const std::shared_ptr<Template>& ballTemplate : poolEngineResources->ballTemplates) {
        if (ballTemplate->root().getComponent<PoolBall>()->id != mBall.id) continue;
        Object* const object = instantiate(ballTemplate, parent ? &parent->object() : nullptr);
        object->transform().setPosition(mBall.position);
        object->transform().setRotation(mBall.rotation);
        if (mBall.challengeBallConfig) object->addComponent<ChallengeBall>().load(*mBall.challengeBallConfig);
        auto* const ball = object->getComponent<PoolBall>();
        if (ball->isCueBall()) onInstantiatingCueball(ball);
        return ball;
    }
    return nullptr;
}

TargetRingController* PoolEngineManager::initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent) {
    return addRing(poolEngineResources->targetRingController, mRing, parent);
}
TargetRingController* PoolEngineManager::addSingleRing(const std::shared_ptr<Template>& looks,
                                                       const GameLayout::MTargetRing& mRing, Transform* parent,
                                                       bool allowSFX) {
    TargetRingController* const ring = addRing(looks, mRing, parent);
    // The count is set first, so that index 0 is the one ring left. Without a radius in the layout
    // the ring keeps the one it has.
    ring->setNumRings(1);
    if (mRing.radius) ring->setRingRadius(0, *mRing.radius);
    ring->animateOn(allowSFX);
    return ring;
}

// Rebuilds the list from the container's children, so it must run after each change to them. The
// container must be set.
void PoolEngineManager::refreshPoolBalls() {
    poolBalls.clear();
    for (PoolBall* const ball : poolBallsContainer->object().getComponentsInChildren<PoolBall>())
        poolBalls.emplace_back(ball);
}

// Has an effect only if the current player already holds this very ball as the cue ball. Null is
// accepted, as getBallById(0) gives it for a layout without a cue ball.
void PoolEngineManager::onInstantiatingCueball(PoolBall* cueball) {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    if (player && cueball && player->cueball() == cueball) player->updateCueBallIfNecessary();
}

// Makes one cue for each player. What its init returns becomes the player's equipment.
void PoolEngineManager::equipPlayers() {
    for (const Player& player : RuzuDuzuPlayer::players()) {
        auto* const cue = instantiate(poolEngineResources->cueStickController)->getComponent<NewCueStickController>();
        player->setupEquipment(cue->init(*this, player));
    }
}

void PoolEngineManager::onFrame() {
    // There is no game manager before the game is set up, nor after disable has reset it.
    if (ruzuDuzuGameManager) ruzuDuzuGameManager->update(gameClock().deltaTime());
}

void PoolEngineManager::onDestroy() {
    disable();
    if (!physicsManager) return;
    // The scene stays for the next match, whose balls may be there already.
    const auto& colliders = physicsManager->ballsListener;
    // A first listener that still has its ball means that the next match has filled the table, and
    // clearing now would take away its colliders. With no listeners there is nothing to clear.
    if (colliders.empty() || colliders.front()->poolBall) return;
    physicsManager->forceStopMove(nullptr);
    physicsManager->clearAllColliders();
}

// The game manager is told before it is let go. Resetting the pointer makes a second call skip it.
void PoolEngineManager::disable() {
    destroyCallPocketVisuals();
    destroyRailHighlighters();
    destroyPocketRings();
    destroyPocketTexts();
    destroyPocketCongratulateTexts();
    destroyPocketTextEffects();
    if (ruzuDuzuGameManager) ruzuDuzuGameManager->OnDisable();
    ruzuDuzuGameManager.reset();
}

// ---- balls ----

PoolBall* PoolEngineManager::cueBall() const { return poolBalls.empty() ? nullptr : poolBalls.front().get(); }

// A ball whose object is gone leaves an empty reference in the list, hence the test before its id
// is read.
PoolBall* PoolEngineManager::getBallById(int id) const {
    const auto ball = std::ranges::find_if(poolBalls, [&](const Ref<PoolBall>& one) { return one && one->id == id; });
    return ball == poolBalls.end() ? nullptr : ball->get();
}

// The id is the index into the list of pockets: with six of them, 0 to 5 give a pocket, while -1
// and 6 give null.
PocketListener* PoolEngineManager::getPocket(int id) const {
    const auto& pockets = physicsManager->pocketListeners;
    return id < 0 || id >= std::ssize(pockets) ? nullptr : pockets[static_cast<std::size_t>(id)].get();
}

// These are the ids that could be made from templates, not the ones on the table.
// addNewTargetBallToPlayer passes them on together with the ids already present.
std::vector<int> PoolEngineManager::allBallIds() const {
    std::vector<int> ids;
    for (const auto& ball : poolEngineResources->ballTemplates)
        ids.push_back(ball->root().getComponent<PoolBall>()->id);
    return ids;
}

// Treats the balls one after another, so a later ball is placed with the earlier ones already
// moved. Balls in pockets are skipped.
void PoolEngineManager::repositionOverlappedBalls(const std::vector<Ref<PoolBall>>& balls, LayerMask ballsLayerMask) {
    for (const Ref<PoolBall>& ball : balls) {
        if (ball->inPocket()) continue;
        ball->setIsCast(false);  // it would be in its own way
        const auto place = Geometry::ReactivateBallInCube(
            ball->radius, physicsManager->clothSpace(), GameLayers::Cloth_Layer_Mask, ballsLayerMask, ball->position());
        // Restored before the early exit below, or a ball that stays put would remain invisible to
        // later casts.
        ball->setIsCast(true);
        // With no free place, or when the place found is where it lies already, the ball is left
        // alone.
        if (!place || equal(*place, ball->position())) continue;
        ball->setPosition(*place);
        ball->syncSceneTransform();
    }
}

// Without a mask, all of Balls_Layer_Mask counts as being in the way. When no place is found the
// ball is not touched and keeps its pocketed state. Otherwise it is moved before OnState reports
// that it has left the pocket.
bool PoolEngineManager::reactivateBall(PoolBall& ball, Transform& relocationSpace, std::optional<Vec3> desiredPosition,
                                       std::optional<LayerMask> ballsLayerMask) {
    const auto place =
        Geometry::ReactivateBallInCube(ball.radius, relocationSpace, GameLayers::Cloth_Layer_Mask,
                                       ballsLayerMask.value_or(GameLayers::Balls_Layer_Mask), desiredPosition);
    if (!place) return false;
    ball.setPosition(FVector3::from(*place).to<Vec3>());  // the simulation can hold exactly this one
    ball.setInPocketState(false, -1);
    ball.setHitShapeId(BallListener::hitNothing);
    ball.OnState(BallState::ExitFromPocket);
    return true;
}

// Colliders go before the balls they belong to. With no container there is nothing to do, and that
// also counts as success.
bool PoolEngineManager::clearBalls(bool animate) {
    if (!poolBallsContainer) return true;
    physicsManager->clearAllColliders();
    Object* const balls = &poolBallsContainer->object();
    // Forgotten before the old balls have shrunk away, so that a new layout can be set up at once
    // without the old balls getting into poolBalls.
    poolBallsContainer = nullptr;
    poolBalls.clear();
    if (!animate) {
        destroy(balls);
        return true;
    }
    for (int i = 0; i < balls->childCount(); ++i) tweenScale(balls->child(i)->transform(), 0, appearSeconds);
    delayedCall(*balls, appearSeconds, [balls] { destroy(balls); });
    return true;
}

// Movement is stopped first, then the old balls are destroyed at once and new ones made. Pointers
// to the old balls do not outlive this call.
Promise<> PoolEngineManager::resetBalls() {
    physicsManager->forceStopMove(nullptr);
    clearBalls(false);
    setupBalls();
    return Promise<>::resolved();
}

void PoolEngineManager::resetBallsToLastState() {
    physicsManager->forceStopMove(nullptr);
    const ReplayManager& replays = ruzuDuzuGameManager->replayManager;
    // Without a recorded shot the balls are stopped but stay where they are, and the shot
    // controller is not reset.
    if (!replays.replayDataCount()) return;
    resetBallsState(replays.getReplayShotData(replays.replayDataCount()));
    shotController->reset();
}

void PoolEngineManager::resetBallsState(const ShotData& shot) {
    // States are looked up by the ball object, not by its id. A ball that the shot did not record
    // keeps its present state.
    for (const Ref<PoolBall>& ball : poolBalls)
        if (const auto state = shot.ballsMechanicalData.find(ball.get()); state != shot.ballsMechanicalData.end())
            ball->setMechanicalData(state->second);
}

// ---- traps ----

PoolBall* PoolEngineManager::updateBallsAndTrapsOfPlayer(const GameLayout::MPoolBall& mBall, ITrapPlayer& player,
                                                         const IMiscForce* externalForce) {
    PoolBall* const ball = addBall(mBall, poolBallsContainer.get());
    physicsManager->addBallCollider(*ball, false);
    refreshPoolBalls();
    player.removeTrapAt(externalForce ? std::optional(externalForce->pointOfOrigin().to<Vec3>()) : std::nullopt);
    player.updateBallSet(poolBalls, {});
    return ball;
}

// Fades out the ring at the landing point, waits one second for it to collapse, then adds the new
// ball and plays the explosion. A missing ring is only logged; the ball still comes.
Promise<> PoolEngineManager::onCueballLandingOnTrap(const Player& player, const IMiscForce& externalForce,
                                                    const std::shared_ptr<SimConfig>& simConfig) {
    const Vec3 landing = flatten(externalForce.pointOfOrigin().to<Vec3>());
    const auto rings = getPlayerBallsContainer(player)->object().getComponentsInChildren<TargetRingController>();
    const auto ring = std::ranges::find_if(
        rings, [&](const TargetRingController* one) { return equal(flatten(one->position()), landing); });
    if (ring == rings.end())
        logAssertion("There is no target ring where the ball of player " + std::to_string(player->playerId) +
                     " landed");
    else
        (*ring)->animateOff(true);
    // The force belongs to the shot, which `simConfig` keeps.
    return waitFor(MINE_COLLAPSE_DURATION).then(*this, [this, player, &externalForce, simConfig, landing] {
        addNewTargetBallToPlayer(player, externalForce, *simConfig);
        // The simulation may have been stopped during the wait. addNewTargetBallToPlayer checks
        // that for itself, and the explosion is left out as well.
        return simConfig->stopPlayingSim() ? Promise<>::resolved() : playDeadBallExplosionEffect(landing, player);
    });
}

void PoolEngineManager::addNewTargetBallToPlayer(const Player& player, const IMiscForce& externalForce,
                                                 const SimConfig& simConfig) {
    // Players of modes without traps do not implement ITrapPlayer, and for them this does nothing.
    auto* const trapPlayer = dynamic_cast<ITrapPlayer*>(player.get());
    if (simConfig.stopPlayingSim() || !trapPlayer) return;
    std::vector<int> present;
    for (const Ref<PoolBall>& ball : trapPlayer->allBalls()) present.push_back(ball->id);
    Vec3 position = externalForce.pointOfOrigin().to<Vec3>();
    // The height comes from the ball, not from the force: the centre is put one radius above zero.
    position.y = player->cueball()->radius;
    PoolBall* const ball = updateBallsAndTrapsOfPlayer(
        PoolUtils::getNewTargetBallToAdd(allBallIds(), present, player->shotNumber, position), *trapPlayer,
        &externalForce);
    if (auto* const driver = tavGameModeDriver<ITrapMode>()) driver->onAddingNewTargetBall(player, *ball);
}

// Makes the balls that the states have beyond the player's own. With 3 balls and 5 states, the
// entries at 3 and 4 become new balls. This relies on the states being in the order of the
// player's balls, with new ones at the end.
void PoolEngineManager::addNewTargetBallIfRequired(ITrapPlayer& player, const std::vector<BallMechanicalData>& states) {
    for (std::size_t i = player.allBalls().size(); i < states.size(); ++i) {
        GameLayout::MPoolBall ball;
        ball.id = states[i].id;
        ball.challengeBallConfig.emplace();
        ball.position = states[i].position.to<Vec3>();
        ball.rotation = states[i].rotation.to<Quat>();
        updateBallsAndTrapsOfPlayer(ball, player, nullptr);
    }
}

// Balls past the layout's own count are the added ones: with 10 in the layout and 12 on the table,
// only the last two are looked at. Of these, only a ball still lying exactly at a ring's place is
// moved, so one that has since been played stays where it is.
void PoolEngineManager::separateNewBalls(const std::vector<Ref<PoolBall>>& balls, const GameLayout& layout,
                                         LayerMask ballsLayerMask) {
    std::vector<Ref<PoolBall>> newBalls;
    for (const Ref<PoolBall>& ball : balls | std::views::drop(layout.mPoolBalls.size()))
        if (std::ranges::any_of(layout.mTargetRings, [&](const GameLayout::MTargetRing& ring) {
                return equal(flatten(ring.position), flatten(ball->position()));
            }))
            newBalls.push_back(ball);
    repositionOverlappedBalls(newBalls, ballsLayerMask);
}

// By default all players share one container, so the player is not looked at.
Transform* PoolEngineManager::getPlayerBallsContainer(const Player&) { return poolBallsContainer.get(); }

Promise<> PoolEngineManager::playDeadBallExplosionEffect(Vec3 position, const Player&) {
    // Without an effects controller the promise is already resolved, so whatever waits for the
    // explosion goes on.
    if (!shotController->effectsCtrl) return Promise<>::resolved();
    return shotController->effectsCtrl->playDeadBallExplosionEffect(position, true);
}
