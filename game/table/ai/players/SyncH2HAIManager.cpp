/*
 * Plays the computer's turn where the players alternate: it finds a shot, carries the cue ball to
 * its place if it is in hand, then prepares the shot in view of the other player.
 * calculateComputersShot() sets this order, and the steps share one context, whose selected shot
 * must be there before the ball is placed. When only a shot is suggested, isAIPlaying() leaves out
 * the carrying and the preparation, and the ball is put down at once. The pauses and animations
 * run on the shot context, with random lengths.
 */
#include "game/table/ai/players/SyncH2HAIManager.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/EasingUtil.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/table/ai/players/BallInHandAnimator.h"
#include "game/table/ai/search/TableGeometry.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotController.h"

using namespace TableGeometry;

namespace {

// Seconds.
constexpr float MIN_CUEBALL_MOVEMENT_WAIT_TIME = 0.5f, MAX_CUEBALL_MOVEMENT_WAIT_TIME = 1.25f;
constexpr float WAIT_TIME_FOR_THE_MODAL_TO_OPEN = 0.6f;
constexpr float MIN_TIME_TO_SPEND_IN_SPIN_MODAL = 1, MAX_TIME_TO_SPEND_IN_SPIN_MODAL = 2;
float randomDelayTime() { return sharedRandom().range(0.4f, 1.1f); }
float randomMoment() { return sharedRandom().range(0.1f, 0.2f); }

constexpr float MIN_ANGLE_TO_OPEN_SPIN_MODAL = 15;

// Pockets are in the mask too, so a spot that touches a pocket is refused like one that touches a
// ball.
bool isNotOverlappingAnyOtherBall(Vec3 position) {
    return !checkSphere(position, ballRadius, GameLayers::Balls_Layer_Mask | GameLayers::Pockets_Layer_Mask);
}

// The opponent's spin panel is open while this stands.
class OpenSpinPanel {
public:
    // Tied to the object's life, so the panel also closes when a wait in between ends in an
    // exception.
    explicit OpenSpinPanel(Ref<PoolEngineManager> table) : table(std::move(table)) { show(true); }
    ~OpenSpinPanel() {
        // Destructors are noexcept by default, so an exception that got out of here would end the
        // program.
        try {
            show(false);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), "closing the computer's spin panel");
        }
    }
    // A copy would close the panel a second time.
    OpenSpinPanel(const OpenSpinPanel&) = delete;
    OpenSpinPanel& operator=(const OpenSpinPanel&) = delete;

private:
    void show(bool isOpen) const {
        // With no table, or a mode without this driver, nothing is shown and nothing fails.
        if (auto* const driver = table ? PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>() : nullptr)
            driver->openOpponentsSpinModal({isOpen, std::nullopt});
    }
    const Ref<PoolEngineManager> table;
};

// From the middle of the cue ball to the chosen spin, by way of more spin on either side; around the ball's centre.
CubicBezierCurve wayOfSpin(Vec3 middle, float spinAngle, float mostAngle) {
    // A level axis at right angles to the line from the centre, so a turn about it takes the point
    // up or down the ball.
    const Vec3 axis = cross(Vec3::up(), middle);
    const float tilt = sharedRandom().range(5.f, 10.f);
    // The max keeps the range from running backwards: 30 with a most of 45 draws between 30 and
    // 45, while 50 with 45 stays at 50.
    const float more = sharedRandom().range(spinAngle, std::max(spinAngle, mostAngle));
    // Turning the axis itself about the middle by a few degrees makes the point leave to one side.
    const auto spun = [&](float degrees, float aside) {
        return angleAxis(degrees, angleAxis(aside, middle) * axis) * middle;
    };
    // The inner two points lean to opposite sides. A Bezier curve touches only its end points, so
    // it swings past the chosen spin and comes back to end exactly on it.
    return {middle, spun(more, tilt), spun(more, -tilt), spun(spinAngle, 0)};
}

}  // namespace

void SyncH2HAIManager::describe(TypeDescription<SyncH2HAIManager>& type) {
    type.name("SyncH2HAIManager").base<H2HAIManager>();
}

// The cast throws std::bad_cast if the manager belongs to another mode.
SyncH2HPoolEngineManagerAdapter& SyncH2HAIManager::table() const {
    return dynamic_cast<SyncH2HPoolEngineManagerAdapter&>(*poolEngineManager);
}
const SyncH2HRuzuDuzuGameState& SyncH2HAIManager::syncH2HRuzuDuzuGameState() const { return *table().gameState(); }
bool SyncH2HAIManager::isAIPlaying() {
    return RuzuDuzuGameLogic::inAIPlayMode() && !RuzuDuzuPlayer::isLocalPlayersTurn();
}

// ---- the calculation ----

ShotContextPtr SyncH2HAIManager::getShotContext(const Query& calcQuery) {
    const ShotContextPtr shotContext = H2HAIManager::getShotContext(calcQuery);
    shotContext->isCallingShot = table().isAIRequiredToCallShot();
    // Switches kickShotConfig() and bankShotMissPcts() to the tables of the cushion rule, so it
    // must be set before the search asks for them.
    shotContext->playCushionShot =
        syncH2HRuzuDuzuGameState().hasToPlayACushionShot(dynamic_cast<const SyncH2HPoolPlayer&>(*calcQuery->player));
    return shotContext;
}

SyncH2HAIManager::Context SyncH2HAIManager::getAICalcContext(ShotContextPtr shotContext) {
    const Context context = H2HAIManager::getAICalcContext(std::move(shotContext));
    // Only targets is narrowed. allPockets stays whole, since getMaxRayCastDistToRail() reads
    // fixed places in it.
    context->targets = getValidPockets(context->allPockets);
    context->canMoveCueBall = syncH2HRuzuDuzuGameState().cueBallInHand;
    context->breakShot = syncH2HRuzuDuzuGameState().inBreak();
    // Takes the place of the whole cloth, which the constructor of AICalcContext has set.
    if (context->breakShot) context->moveSpace = &poolEngineManager->physicsManager->breakSpace();
    return context;
}

bool SyncH2HAIManager::dontConfirmCalculatedShots(const ShotContext& shotContext) const {
    return syncH2HRuzuDuzuGameState().inBreak() || shotContext.aiRules.dontConfirmCalculatedShots;
}

bool SyncH2HAIManager::canLetTimerExpire(const ShotContext&) const { return !syncH2HRuzuDuzuGameState().inBreak(); }

Task<ShotPtr> SyncH2HAIManager::calculateComputersShot(Context context) {
    if (context->canMoveCueBall) enableBallInHand(true);
    co_await findShot(context);
    // Comes before the preparation, because the selected shot is reckoned from its own cue ball
    // position and not from where the ball lay.
    if (context->canMoveCueBall) co_await placeCueBall(context);
    // Asked after the waits, so the answer reflects whose turn it is by now.
    if (isAIPlaying()) co_await prepareToTakeShot(context);
    co_return context->shotContext->selectedShot;
}

// ---- ball in hand ----

void SyncH2HAIManager::enableBallInHand(bool enable) const { poolEngineManager->shotController->enableCueBall(enable); }

Task<> SyncH2HAIManager::placeCueBall(Context context) {
    const ShotContextPtr shotContext = context->shotContext;
    const Vec3 place = shotContext->selectedShot->cueBallPosition;
    // The shot is played from where the ball lies, so the default aim still fits and nothing needs
    // to be redone.
    if (equal(place, shotContext->originalCueballPosition)) co_return;
    if (isAIPlaying()) co_await moveCueBall(shotContext, place);
    // The animation skips blocked steps and may stop short, so the exact place is set here.
    // Without an animation this is the whole move.
    setCueBallPosition(place, *context->player());
    // The earlier default aim started from the old position. The qualified name calls the base
    // version and passes over any override.
    context->player()->setDefaultAimShot(RuzuDuzuAIManager::getDefaultAimShot(*context, true));
    co_await showDefaultCueStickAim(context, false);
}

// The cue shows only while the hand rests. The ball is never left on another one.
Task<> SyncH2HAIManager::moveCueBall(ShotContextPtr shotContext, Vec3 newPosition) {
    const float wait = sharedRandom().range(MIN_CUEBALL_MOVEMENT_WAIT_TIME, MAX_CUEBALL_MOVEMENT_WAIT_TIME);
    co_await pauseFor(*shotContext, wait, TimeKind::unscaled);
    const PhysicsManager& physics = *poolEngineManager->physicsManager;
    Bounds bounds = syncH2HRuzuDuzuGameState().inBreak() ? physics.breakBounds() : physics.clothBounds();
    // Extents are half sizes, so taking off one radius moves each side in by a radius: 1.2 with a
    // ball of 0.03 leaves 1.17 for the centre.
    bounds.extents -= flatten(Vec3::one()) * ballRadius;
    const BallInHandAnimator hand(shotContext->cueball().position(), newPosition, bounds);
    // Lasts until the move is over, so that the overlap test below doesn't find the carried ball
    // itself.
    const OutOfCasts carried(&shotContext->cueball());
    co_await overTime(shotContext, hand.animationDuration, [&](float progress) {
        const std::optional<Vec3> position = hand.getAnimationParameters(progress);
        poolEngineManager->shotController->enableCueStick(!position, shotContext->player);
        if (!position) return;
        // Clamped before the test, because the clamping can push the spot onto another ball. When
        // the spot is taken the ball waits at its last free place and jumps on once the way is
        // clear.
        const Vec3 inside = bounds.closestPoint(*position);
        if (isNotOverlappingAnyOtherBall(inside)) setCueBallPosition(inside, *shotContext->player);
    });
}

// Moves the ball, its scene transform, the hand and the cue's pivot together. Setting the ball's
// position alone would leave the others at the old spot.
void SyncH2HAIManager::setCueBallPosition(Vec3 position, RuzuDuzuPlayer& player) const {
    PoolBall& ball = *player.cueball();
    ball.setPosition(position);
    ball.syncSceneTransform();
    poolEngineManager->shotController->updateHandPosition(position);
    player.cueStickController->updateCuePivotPosition();
}

// ---- what the other player sees ----

Task<> SyncH2HAIManager::addAnyInitialDelay(ShotContextPtr shotContext) {
    // When a pocket has to be called, the waiting is done in beforePullingShotSlider(), around the
    // call.
    if (shotContext->isCallingShot) co_return;
    // 1.5 to 3.75 seconds if the timer may expire, otherwise 0.4 to 1.1.
    const float delay = shotContext->allowTimerToExpire ? 3 * sharedRandom().range(0.5f, 1.25f) : randomDelayTime();
    co_await pauseFor(*shotContext, delay, TimeKind::unscaled);
}

Task<> SyncH2HAIManager::beforePullingShotSlider(ShotContextPtr shotContext) {
    if (!shotContext->isCallingShot) co_return;
    co_await pauseFor(*shotContext, randomDelayTime(), TimeKind::unscaled);
    const Ref<PocketListener>& pocket = shotContext->selectedShot->pocket;
    // A shot without a pocket is called with 0.
    table().callAIShot(pocket ? pocket->id : 0);
    co_await pauseFor(*shotContext, randomDelayTime(), TimeKind::unscaled);
}

Task<> SyncH2HAIManager::openSpinModal(ShotContextPtr shotContext) {
    const float spinAngle = shotContext->selectedShot->spinAngle();
    // A spin of 10 degrees opens the panel only if the timer may expire, one of 20 degrees in
    // either case.
    if (spinAngle <= MIN_ANGLE_TO_OPEN_SPIN_MODAL && !shotContext->allowTimerToExpire) co_return;
    co_await pauseFor(*shotContext, randomMoment() * slowness(*shotContext));
    {
        // The braces end the panel's life, so it closes before the last pause and not after it.
        const OpenSpinPanel panel(poolEngineManager);
        co_await pauseFor(*shotContext, WAIT_TIME_FOR_THE_MODAL_TO_OPEN * slowness(*shotContext));
        co_await animateShotPointInSpinModal(shotContext, spinAngle);
        co_await pauseFor(*shotContext, randomMoment());
    }
    co_await pauseFor(*shotContext, randomMoment());
}

Task<> SyncH2HAIManager::animateShotPointInSpinModal(ShotContextPtr shotContext, float spinAngle) {
    NewCueStickController& cue = *shotContext->player->cueStickController;
    const float time = sharedRandom().range(MIN_TIME_TO_SPEND_IN_SPIN_MODAL, MAX_TIME_TO_SPEND_IN_SPIN_MODAL);
    const Vec3 center = shotContext->cueball().position();
    const CubicBezierCurve way =
        wayOfSpin(ShotInfo::getDefaultShotPoint(*shotContext->player) - center, spinAngle, 90 * cue.maxSpin);
    // Drawn once for the whole animation. A new draw at each step would make the point jump
    // between easing curves.
    const int ease = sharedRandom().range(0, EasingUtil::Num_Ease_Options);
    co_await overTime(shotContext, time * slowness(*shotContext), [&](float progress) {
        // A blend of points on a sphere lies inside it, so the result is normalized and set back
        // on the ball's surface. The last argument is true only on the step where progress is
        // exactly 1.
        const Vec3 outwards = way.getPosition(EasingUtil::getClampedEaseValue(progress, ease, true));
        cue.setShotPoint(center + normalize(outwards) * ballRadius, progress == 1);
    });
}
