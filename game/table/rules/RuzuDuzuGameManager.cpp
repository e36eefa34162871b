/*
 * Carries the parts of a match that don't depend on a particular set of rules. `initialize` makes
 * the manager the current one and subscribes to the physics, whose events then drive the balls'
 * states and the start and end of shots. The clock runs beside this: a turn gets a timer,
 * `CallOnStartTime` sets it going, repeated updates read it, and either a shot stops it or its end
 * is reported to the logic and the engine. Most methods use the engine and the logic unchecked, so
 * both must be set before the first turn. `OnDisable` takes the subscriptions back.
 */
#include "game/table/rules/RuzuDuzuGameManager.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/shot/ShotController.h"

namespace {

// Owns nothing: `initialize` sets the pointer, and `OnDisable` or the destructor clears it.
struct Running {
    RuzuDuzuGameManager* manager = nullptr;
};
PerRun<Running> running;

// Null when nobody has the id.
RuzuDuzuGameManager::Player withId(const RuzuDuzuGameManager::Players& players, int playerId) {
    const auto found = std::ranges::find(players, playerId, [](const auto& player) { return player->playerId; });
    return found == players.end() ? nullptr : *found;
}

}  // namespace

RuzuDuzuGameManager* RuzuDuzuGameManager::instance() { return running->manager; }
RuzuDuzuGameManager::~RuzuDuzuGameManager() {
    // Another manager may have registered since, and its entry must survive the end of this one.
    if (running->manager == this) running->manager = nullptr;
}

// ---- the match ----

void RuzuDuzuGameManager::initialize(PhysicsManager& physics, RuzuDuzuAIManager* ai, PoolEngineManager& engine) {
    physicsManager = &physics;
    aiManager = ai;
    poolEngineManager = &engine;
    running->manager = this;
    replayManager.reset();

    // Added through `listen`, so that `OnDisable` can remove them. The listeners hold a bare
    // `this` and must not outlive the manager.
    listen(physics.OnStartShot, [this](const Player& player) { OnStartShot(player); });
    // The physics has no message to pass on, hence the null.
    listen(physics.OnEndShot, [this](const Player& player) { OnEndShot(player, nullptr); });
    listen(physics.OnBallMove, [this](BallListener& ball, Vec3, Vec3, Vec3) { OnPhysicsManagerOnOnBallMove(ball); });
    listen(physics.OnBallStopMove, [](BallListener& ball) { ball.poolBall->OnState(BallState::EndMove); });
}

void RuzuDuzuGameManager::OnDisable() {
    RuzuDuzuPlayer::Deactivate();
    if (gameLogic) gameLogic->Deactivate();
    // Each stored function refers to an event inside the physics manager, so they run only while
    // that is set, and before it is cleared below.
    if (physicsManager) {
        for (const auto& unsubscribe : physicsSubscriptions) unsubscribe();
    }
    physicsSubscriptions.clear();
    OnSetActiveBallsIds.removeCodeListeners();
    OnGameComplete.removeCodeListeners();
    OnShotEnded.removeCodeListeners();
    physicsManager = {};
    aiManager = {};
    running->manager = nullptr;
}

void RuzuDuzuGameManager::stopGame() {
    if (poolEngineManager && poolEngineManager->shotController) poolEngineManager->shotController->disableShotControl();
}
void RuzuDuzuGameManager::CallOnGameComplete() {
    // Set before the event, so listeners already see the match as complete and `updateTimer` does
    // nothing more.
    gameIsComplete = true;
    OnGameComplete.raise();
}

std::shared_ptr<GameState> RuzuDuzuGameManager::getClonedCurrentGameState() const {
    const auto state = currentGameState();
    return state ? state->clone() : nullptr;
}
// Since players are looked up by id, `getCurrentPlayer` and `getShotPlayer` find the copy in such
// a list and not the live player.
RuzuDuzuGameManager::Players RuzuDuzuGameManager::getAllClonedPlayers() const {
    Players clones;
    for (const Player& player : RuzuDuzuPlayer::players()) clones.push_back(player->clone());
    return clones;
}
RuzuDuzuGameManager::Player RuzuDuzuGameManager::getCurrentPlayer(const Players& allPlayers) const {
    return withId(allPlayers, RuzuDuzuPlayer::turnId());
}
RuzuDuzuGameManager::Player RuzuDuzuGameManager::getShotPlayer(const Players& allPlayers,
                                                               const RuzuDuzuPlayer& shotPlayer) {
    return withId(allPlayers, shotPlayer.playerId);
}
std::vector<NoStopForce> RuzuDuzuGameManager::getMiscForces(const RuzuDuzuPlayer& /*player*/) const { return {}; }
const std::vector<Ref<PoolBall>>& RuzuDuzuGameManager::PoolBalls() const { return poolEngineManager->poolBalls; }

// ---- turns ----

void RuzuDuzuGameManager::playNextShot(std::shared_ptr<GameTimer> timer) { setTimer(std::move(timer)); }

void RuzuDuzuGameManager::CallOnStartTime(const Player& player, bool changeCameraIfRequired) {
    gameLogic->onStartTime(*currentGameState(), *player);
    poolEngineManager->onStartingNextShotTimer(player, changeCameraIfRequired);
    calculateTime = true;
    // Reads the clock at once instead of waiting for the next update. Without a timer it does
    // nothing.
    updateTimer();
    const Player main = RuzuDuzuPlayer::mainPlayer();
    // The event goes out in either case. Its value is false when the main player isn't in turn and
    // there is no hot seat.
    CallOnEnableControl(player, (main && main->myTurn) || RuzuDuzuGameLogic::inHotSeat());
}
void RuzuDuzuGameManager::CallOnEnableControl(const Player& /*player*/, bool value) { OnEnableControl.raise(value); }

Vec3 RuzuDuzuGameManager::getDefaultAimDirection() const {
    const PoolBall* const target = getBallToAimAt();
    const PoolBall* const cueBall = poolEngineManager ? poolEngineManager->cueBall() : nullptr;
    // `getBallToAimAt` gives null unless a subclass overrides it, so the fixed direction is the
    // normal answer here. Otherwise a target 3 and 4 units away along two axes gives 0.6 and 0.8.
    if (!target || !cueBall) return {1, 0, 0};
    return normalize(target->position() - cueBall->position());
}
bool RuzuDuzuGameManager::shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const {
    // Emptied so that a list used before brings no old entries along.
    spottedBallsInfo.clear();
    return false;
}

// ---- their time ----

void RuzuDuzuGameManager::setTimer(std::shared_ptr<GameTimer> timer) {
    turnTimer = std::move(timer);
    elapsed = turnTimer ? turnTimer->elapsedTime() : 0;
}
void RuzuDuzuGameManager::updateTimer() {
    if (gameIsComplete || !calculateTime || !turnTimer) return;
    // The full time is shown for one frame before the turn ends.
    if (elapsed < 1) {
        // The test above sees the value of the previous call. From 0.98 this call may read 1.02
        // and return, and the next one finds 1.02 and ends the turn.
        elapsed = turnTimer->elapsedTime();
    } else {
        endTimer(RuzuDuzuPlayer::currentPlayer());
    }
}
// Keeps the timer itself, so only the counting ends.
void RuzuDuzuGameManager::stopTimer() {
    calculateTime = false;
    elapsed = 0;
}
void RuzuDuzuGameManager::endTimer(const Player& /*player*/) {
    elapsed = 1;
    // Cleared before the events go out: a turn that they start isn't switched off again, and a
    // further update can't report the end twice.
    calculateTime = false;
    invokeEndTimeEvents(turnTimer, RuzuDuzuPlayer::currentPlayer());
}
// The logic, the state and the player must all exist, as they are dereferenced unchecked.
void RuzuDuzuGameManager::invokeEndTimeEvents(const std::shared_ptr<GameTimer>& timer, const Player& player) {
    gameLogic->OnEndTime(*currentGameState(), *player);
    poolEngineManager->onEndTime(timer, player);
}

// ---- shots ----

void RuzuDuzuGameManager::OnStartShot(const Player& player) {
    PoolEngineManager::tavrixDriver()->onStartShot(player);
    for (const Ref<PoolBall>& ball : PoolBalls()) ball->OnState(BallState::SetState);
    // The cue ball comes first in the list and has just received `SetState` with the others, so
    // its own state must follow the loop. The list must not be empty.
    PoolBalls().front()->OnState(BallState::StartMove);
    stopTimer();
}
// `messageInfo` is null when the physics reported the end.
void RuzuDuzuGameManager::OnEndShot(const Player& player, const MessageInfo* messageInfo) {
    poolEngineManager->onEndShot(player);
    PoolEngineManager::tavrixDriver()->onEndShot(player, messageInfo, player->timer);
}
void RuzuDuzuGameManager::OnPhysicsManagerOnOnBallMove(BallListener& ball) {
    ball.poolBall->OnState(ball.ballInPocket() ? BallState::MoveInPocket : BallState::Move);
}

void RuzuDuzuGameManager::listenToTraps() {
    // Needs the physics manager, so it can be called only after `initialize`.
    listen(physicsManager->beforeApplyingExternalForce,
           [this](IMiscForce& trap, const Player& player, float, SimConfig& simConfig) {
               // Shares ownership of the running configuration, which must therefore already be
               // held by a shared pointer.
               const auto shot = std::static_pointer_cast<SimConfig>(simConfig.shared_from_this());
               poolEngineManager->onCueballLandingOnTrap(player, trap, shot).done();
           });
}

void RuzuDuzuGameManager::playDeadBallEffectIfNecessary(const PoolBall& ball1, const PoolBall& ball2, Vec3 position) {
    if (ball1.isDeadBall() || ball2.isDeadBall()) playDeadBallEffect(position);
}
void RuzuDuzuGameManager::playDeadBallEffect(Vec3 position) {
    if (effects()) effects()->playDeadBallExplosionEffect(position, true).done();
}
// Null too when there is no shot controller, so callers test the result.
EffectsController* RuzuDuzuGameManager::effects() const {
    const Ref<ShotController>& controls = poolEngineManager->shotController;
    return controls ? controls->effectsCtrl.get() : nullptr;
}
