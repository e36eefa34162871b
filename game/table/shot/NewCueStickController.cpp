/*
 * Holds one player's cue: turns it to the aim, draws it back with the slider and plays the shot.
 * Aim events ask for a preview and rotate the pivot once that is drawn. Letting go of the slider
 * makes an impulse from the cue's pose and starts simulation and stroke side by side. The pivot
 * carries the level direction, cueSlider the elevation and the pull, cueShotPoint the place on the
 * ball. init() has to come before the rest, because it sets the engine, the player and the
 * previewer.
 */
#include "game/table/shot/NewCueStickController.h"

#include <algorithm>

#include "engine/canvas/Slider.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/maths/MathUtil.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/table/ai/ShotInfo.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/cameras/AimCameraSequence.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/physics/SimConfig.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/CueStickAnimator.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/ShotPreview.h"
#include "game/table/shot/ShotSpinPower.h"

namespace {

constexpr float slowestCueBall = 4.1f;                       // metres a second at full power, with the weakest cue
constexpr float gainOfCue = 2.1f, gainInBreak = 4.5799994f;  // with the strongest one
constexpr float longestPull = 0.3f;                          // metres at full power: the tip stays in the picture
constexpr float timeForStroke = 1;                           // seconds in which the playback has to start

// In fast break both players shoot at once.
const SimultaneousH2HPoolPlayer* withOwnBalls(const RuzuDuzuPlayer* player) {
    return dynamic_cast<const SimultaneousH2HPoolPlayer*>(player);
}

}  // namespace

void NewCueStickController::describe(TypeDescription<NewCueStickController>& type) {
    type.name("NewCueStickController")
        .base<Component>()
        .field("cuePivot", &NewCueStickController::cuePivot)
        .field("cueShotPoint", &NewCueStickController::cueShotPoint)
        .field("cueSlider", &NewCueStickController::cueSlider)
        .field("cueStickAnimator", &NewCueStickController::cueStickAnimator)
        .field("cue3DController", &NewCueStickController::cue3DController)
        .field("previewLinesController", &NewCueStickController::previewLinesController)
        .field("disabledSceneObject", &NewCueStickController::disabledSceneObject)
        .field("updateAimEvent", &NewCueStickController::updateAimEvent);
}

// ---- set-up ----

NewCueStickController& NewCueStickController::init(PoolEngineManager& engine, std::shared_ptr<RuzuDuzuPlayer> owner) {
    poolEngineManager = &engine;
    player = std::move(owner);
    object().setParent(&engine.object());
    cueStickAnimator->init(*this);
    shotPreviewer = makeOwner<ShotPreview>(*this, engine);
    // Comes after the previewer is made, since hiding the cue hides the preview lines through it.
    hideCueStick(true, true).forget();
    setAimSensitivity();
    return *this;
}

void NewCueStickController::applyCueStickParameters(const CueProgressionItem& cue) {
    applyCueStickParameters(static_cast<float>(cue.power), static_cast<float>(cue.spin),
                            static_cast<float>(cue.stickAngle));
    cueId = cue.cueId;
    if (!cue3DController) return;
    cue3DController->setUserCue(cue.cueId);
    cue3DController->setCueActive(true);
}

void NewCueStickController::applyCueStickParameters(float power, float spin, float stickAngle) {
    // The cue's numbers are percents: 75 becomes 0.75, and values outside 0 to 100 are cut.
    maxPower = clamp01(power * 0.01f);
    maxSpin = clamp01(spin * 0.01f);
    maxVerticalAngle = clamp01(stickAngle * 0.01f);
}

void NewCueStickController::setAimSensitivity() {
    if (isAtThisDevice()) setAimSensitivity(currentClientSettings().aimSensitivity);
}

// ---- the power slider ----

void NewCueStickController::setUIForceSlider(DraggableShotSlider& uiSlider) {
    // The former slider's listeners go first; otherwise a pull on it would still move this cue.
    reInitializeUISlider();
    slider = &uiSlider;
    uiSlider.SetPlayerControllable(isAtThisDevice());
    pullToken = uiSlider.slider->onValueChanged.add(*this, [this](float value) { onPullingShotSlider(value); });
    // The pull is followed for remote players too, so that their cue moves with the slider, but
    // letting go shoots only for a player at this device.
    if (isAtThisDevice())
        liftToken = uiSlider.onLiftingMouseFromShotSlider.add(*this, [this] { onLiftingMouseFromShotSlider(); });
    initUISlider(false);
}

void NewCueStickController::reInitializeUISlider() {
    if (slider) {
        slider->slider->onValueChanged.remove(pullToken);
        slider->onLiftingMouseFromShotSlider.remove(liftToken);
    }
    slider = nullptr;
}

void NewCueStickController::initUISlider(bool enable) {
    pullUISlider(0);
    if (commandsSlider()) enableUISlider(enable && isAtThisDevice() && player->myTurn);
    if (!player->myTurn) hideCueStick(true, true).forget();
}

// A slider that two players share obeys the one to shoot.
bool NewCueStickController::commandsSlider() const {
    const auto sharesIt = [this](const auto& other) {
        return other != player && other->cueStickController && other->cueStickController->slider == slider;
    };
    // Out of turn the slider still obeys this player as long as no other player's controller holds
    // the same one.
    return player->myTurn || std::ranges::none_of(RuzuDuzuPlayer::players(), sharesIt);
}

void NewCueStickController::enableUISlider(bool enable) {
    if (slider) slider->enable(enable);
}
void NewCueStickController::pullUISlider(float value) {
    if (slider) slider->slider->setValue(value);
}
float NewCueStickController::getUISliderValue() const { return slider ? slider->slider->value() : 0; }

void NewCueStickController::onPullingShotSlider(float value) {
    if (!canPullCueStick()) return;
    // A value of 0 leaves a running animation alone; a real pull stops it, or both would move the
    // cue.
    if (value > 0) cueStickAnimator->stopAnyAnimation(false);
    placeSlider();
    shotPreviewer->onPullingCueStick(value);
}

void NewCueStickController::placeSlider() {
    // At half power the cue lies 0.15 metres behind the shot point: 0.5 * 0.3, back along its own
    // direction, elevation included.
    const float pull = clamp01(getUISliderValue()) * longestPull;
    cueSlider->setPosition(cueStickShotPoint() - cueSlider->forward() * pull);
}

void NewCueStickController::onLiftingMouseFromShotSlider() {
    if (!cueball() || !isCurrentPlayer() || !isAtThisDevice()) return;
    // Too short a pull, or one no longer permitted, puts everything back. The slider goes first,
    // because placeSlider() reads its value.
    if (getUISliderValue() < MIN_FORCE_TO_TAKE_SHOT || !canPullCueStick()) {
        pullUISlider(0);
        placeSlider();
        shotPreviewer->onResettingUICueStick();
        return;
    }
    // Switching the slider off prevents a second release but keeps its value, which
    // getPlayerImpulse() reads right after. onHittingBallWithCueStick() returns it to 0.
    enableUISlider(false);
    initiateShot(getPlayerImpulse()).forget();
}

// ---- what is seen ----

Task<bool> NewCueStickController::hideCueStick(bool hide, bool drawPreviewLine) {
    if (!isAlive()) co_return false;
    if (!hide) updateCuePivotPosition();  // the end of a running stroke would hide the cue again
    // The pivot's parent is the whole record of being hidden: isCueStickVisible() compares it, so
    // hanging the pivot elsewhere would make the cue count as visible.
    cuePivot->object().setParent(hide ? &disabledSceneObject->object() : &object());
    // Showing the cue also switches the slider back on, which the set-up or the last shot had left
    // off.
    if (commandsSlider()) enableUISlider(!hide && isAtThisDevice());
    co_return co_await shotPreviewer->hidePreviewLines(hide, !hide && drawPreviewLine);
}

bool NewCueStickController::isCueStickVisible() const {
    return cuePivot->object().parent() != &disabledSceneObject->object();
}

void NewCueStickController::hideFromCamera(bool hide) {
    shotPreviewer->hideFromCamera(hide);
    if (cue3DController) cue3DController->hideFromCamera(hide);
}

void NewCueStickController::setFixedAngle(bool isFixed) {
    if (cue3DController) cue3DController->setFixedAngle(isFixed);
}

// ---- questions ----

PoolBall* NewCueStickController::cueball() const {
    // A player with a separate set of balls uses those. For others, and for no player at all, the
    // cast gives null and the table's ball counts.
    if (const auto* const own = withOwnBalls(player.get())) return own->cueball();
    return poolEngineManager ? poolEngineManager->cueBall() : nullptr;
}
std::vector<Ref<PoolBall>> NewCueStickController::allPoolBalls() const {
    const auto* const own = withOwnBalls(player.get());
    return own ? own->allBalls() : poolEngineManager->poolBalls;
}

bool NewCueStickController::isAtTable() const { return isAlive() && poolEngineManager; }
bool NewCueStickController::isAtThisDevice() const { return player && ::isAtThisDevice(*player); }
bool NewCueStickController::isLocalPlayer() const { return player && player == RuzuDuzuPlayer::mainPlayer(); }
bool NewCueStickController::isCurrentPlayer() const { return player && player == RuzuDuzuPlayer::currentPlayer(); }

bool NewCueStickController::shotInProgress() const {
    return poolEngineManager && poolEngineManager->physicsManager->shotInProgress(player.get());
}
bool NewCueStickController::anyShotInProgress() const {
    // isInShot covers the stroke, from initiateShot() to the hit; the physics manager answers for
    // the shots it runs itself.
    return isInShot || (poolEngineManager && poolEngineManager->physicsManager->anyShotInProgress());
}
bool NewCueStickController::canUserControl() const {
    return player->myTurn && !player->isCutOff && !isInShot && !shotInProgress();
}
bool NewCueStickController::canPullCueStick() const {
    // In fast break the other player's shot doesn't block a pull, but the player's own timer has
    // to run. Elsewhere a shot by anybody blocks it.
    if (const auto* const own = withOwnBalls(player.get())) return canUserControl() && own->isTimerRunning();
    return canUserControl() && !anyShotInProgress();
}
bool NewCueStickController::isBeingPulled() const { return getUISliderValue() > MIN_FORCE_TO_TAKE_SHOT; }
bool NewCueStickController::anyCueAnimationInProgress() const { return cueStickAnimator->isAnyAnimationInProgress(); }
bool NewCueStickController::canProcessBallClicks() const { return !anyCueAnimationInProgress() && isCueStickVisible(); }
Vec3 NewCueStickController::cueStickShotPoint() const { return cueShotPoint->position(); }

// ---- aiming ----

void NewCueStickController::updateAim(MouseState state) {
    // Kept because a preview that ends later asks whether the finger is still down. The release
    // sets ready and clears pending, so that the next gesture doesn't wait for an unfinished
    // preview.
    currentMouseState = state;
    if (state == MouseState::Up) {
        mouseTracker.ready = true;
        mouseTracker.pending = mouseTracker.inGesture = false;
    } else if (!mouseTracker.ignoreMouse) {
        // A finger may lie on the table before the cue listens to it.
        if (state == MouseState::Down || !mouseTracker.inGesture) beginGesture();
        previewShotBasedOnMousePosition().forget();
    }
    notifyAimUpdate(state);
    updateAimEvent.raise();
}

void NewCueStickController::beginGesture() {
    const PoolBall* const ball = cueball();
    if (ball) aimSmoother.init(*ball, shotPreviewer->previewLineInfo());
    // Without a cue ball inGesture stays false, so a later Press tries again to begin. The other
    // marks go back to their defaults, which drops a request left from before.
    mouseTracker = {.inGesture = ball != nullptr};
    cueStickAnimator->stopAnyAnimation(false);
}

void NewCueStickController::notifyAimUpdate(MouseState state) {
    ITavrixDriver* const driver = PoolEngineManager::tavrixDriver();
    if (!driver) return;
    if (state == MouseState::Down) driver->onAimStart();
    if (state == MouseState::Up) driver->onAimStop();
}

// The cue turns when the preview of its new direction is there, so that both move together.
Task<> NewCueStickController::previewShotBasedOnMousePosition() {
    if (!cueball()) co_return;
    // While a preview runs, further Press events just set pending. If three arrive in that time,
    // one more preview follows at the end, worked out from the pointer's newest place.
    if (!mouseTracker.ready) {
        mouseTracker.pending = true;
        co_return;
    }
    mouseTracker.ready = mouseTracker.pending = false;
    const float degrees = aimSmoother.getAngleToRotate(*cueball(), shotPreviewer->previewLineInfo());
    const Quat turn = angleAxis(degrees, cuePivot->up());
    const Vec3 middle = cueball()->position();
    // The shot point turns about the ball's centre by the same angle, so the spin stays the same
    // as seen from the cue.
    const Vec3 shotPoint = middle + turn * (cueStickShotPoint() - middle);
    std::exception_ptr failure;
    try {
        const bool isDrawn =
            co_await shotPreviewer->queuePreviewShot(turn * cueSlider->forward(), shotPoint, false, false);
        if (!isAlive()) co_return;
        if (isDrawn && !mouseTracker.ignoreMouse) rotateCue(turn * cuePivot->forward());
    } catch (...) {
        // Held back until ready is set again. Thrown at once it would leave ready false, and
        // further Press events would wait for a preview that is over.
        failure = std::current_exception();
    }
    // The exchange comes first in the condition, so pending is cleared even if the mouse is
    // ignored by now.
    const bool isOutdated = std::exchange(mouseTracker.pending, false) && !mouseTracker.ignoreMouse;
    mouseTracker.ready = true;
    if (isOutdated && currentMouseState == MouseState::Press) previewShotBasedOnMousePosition().forget();
    if (failure) std::rethrow_exception(failure);
}

void NewCueStickController::rotateCue(Vec3 forward) {
    cuePivot->setRotation(lookRotation(forward, cuePivot->up()));
    if (ITavrixDriver* const driver = PoolEngineManager::tavrixDriver()) driver->onAimChange(cuePivot->forward());
    const auto* const cameras = PoolCameraManager::instance();
    if (auto* const view = cameras ? dynamic_cast<AimCameraSequence*>(cameras->CurrentCameraSequence()) : nullptr)
        view->onChangingAimDirection();
}

void NewCueStickController::rotateCueStickTowards(Vec3 direction) {
    // The height is taken out of the direction: the pivot stays level, and setCueAngle() puts the
    // elevation on cueSlider.
    cuePivot->setRotation(lookRotation(flatten(direction)));
}

Task<bool> NewCueStickController::aimTowardsDir(Vec3 direction) {
    rotateCueStickTowards(direction);
    // A hidden cue is shown together with its lines; a visible one just needs a new preview.
    return isCueStickVisible() ? ignoreMouseEventsAndPreviewShot() : hideCueStick(false, true);
}

Task<bool> NewCueStickController::aimTowardsBall(PoolBall& ball) { return aimTowardsDir(wayTo(ball)); }

Vec3 NewCueStickController::wayTo(const PoolBall& ball) const {
    return PoolAICalculator::getDirectionToAimAtBall(ball, *cueball());
}

Task<bool> NewCueStickController::ignoreMouseEventsAndPreviewShot() {
    // With ignoreMouse set, updateAim() starts no gesture, and a preview already under way won't
    // turn the cue when it ends. Success and failure both go through listenAgain(), otherwise the
    // player could no longer aim.
    mouseTracker = {.ready = false, .pending = false, .ignoreMouse = true};
    const auto listenAgain = [this] { mouseTracker = {}; };
    try {
        co_await previewShot();
    } catch (...) {
        listenAgain();
        throw;
    }
    listenAgain();
    co_return true;
}

Task<bool> NewCueStickController::previewShot() { return shotPreviewer->queuePreviewShot(); }

Task<> NewCueStickController::aimAt(Vec3 shotDirection, bool playPreShotAnimation) {
    const Vec3 from = cueball()->position();
    const auto shot = std::make_shared<ShotInfo>(player, from, from + shotDirection, ShotType::Straight);
    shot->setDefaultShotPoint();
    return aimForTheShot(shot, playPreShotAnimation);
}

Task<> NewCueStickController::aimAtBall(PoolBall& ball, bool playPreShotAnimation) {
    return aimAt(wayTo(ball), playPreShotAnimation);
}

Task<> NewCueStickController::aimForTheShot(std::shared_ptr<ShotInfo> shot, bool playPreShotAnimation) {
    if (!shot) co_return;
    // Shown without lines, since the cue isn't in place yet; refreshShot() at the end asks for
    // them.
    hideCueStick(false, false).forget();
    setupShot(*shot);
    forceSendCueInfoIfNecessary();
    if (playPreShotAnimation) {
        co_await cueStickAnimator->playPreShotAnimation(shot->shotDirection(), preShotTime);
        if (!isAtTable()) co_return;
        setupShot(*shot);  // the animation may have moved the cue
    }
    if (isCueStickVisible()) refreshShot();
}

void NewCueStickController::setupShot(const ShotInfo& shot) {
    // The order counts: setShotPoint() and setCueAngle() both work from the pivot's place and
    // direction, so those are set first. Neither refreshes the preview here; the caller does that
    // once when the cue is in place.
    cuePivot->setPosition(shot.cueBallPosition);
    cuePivot->setRotation(lookRotation(shot.shotDirection2D()));
    setShotPoint(shot.shotPoint, false);
    setCueAngle(shot.verticalAngle(), false);
}

void NewCueStickController::forceSendCueInfoIfNecessary() {
    auto* const driver = isLocalPlayer() ? PoolEngineManager::tavGameModeDriver<IH2HDriver>() : nullptr;
    if (driver)
        driver->forceSendCueControlInfo(cuePivot->rotation(), cueStickShotPoint(), getUISliderValue(), cueAngle());
}

void NewCueStickController::updateCuePivotPosition() {
    cueStickAnimator->stopAnyAnimation(false);
    if (const PoolBall* const ball = cueball()) cuePivot->setPosition(ball->position());
}

// ---- spin and elevation ----

void NewCueStickController::setShotPoint(Vec3 shotPoint, bool updatePreviewLine) {
    // Compared before the point is overwritten, so that setting the same point again raises no
    // event.
    const bool isMoved = !equal(cueStickShotPoint(), shotPoint);
    cueShotPoint->setPosition(shotPoint);
    placeSlider();
    if (isMoved && isCurrentPlayer()) poolEngineManager->raiseChangingShotPosition(withZ(get2DShotPosition(), 0));
    if (updatePreviewLine) refreshShot();
}

Vec2 NewCueStickController::get2DShotPosition() const {
    const PoolBall* const ball = cueball();
    return ball ? xy(PoolUtils::get2DShotPosition(cueStickShotPoint(), cuePivot->forward(), ball->position())) : Vec2();
}

void NewCueStickController::setShotPointPosition(Vec2 spin, bool updatePreviewLine) {
    const PoolBall* const ball = cueball();
    if (!ball) return;
    setShotPoint(PoolUtils::getShotPointPosition(withZ(spin, 0), cuePivot->forward(), ball->position(), ball->radius),
                 updatePreviewLine);
}

void NewCueStickController::setCueAngle(float degrees, bool updatePreviewLineIfNecessary) {
    // The old angle is kept for the comparison below: a second request beyond the limit is clamped
    // to the same angle and costs no new preview.
    const float before = std::exchange(angle, std::clamp(degrees, 0.f, MAX_VERTICAL_ANGLE));
    // Built afresh from the pivot's forward and not added to the present rotation, so repeated
    // calls don't pile up.
    cueSlider->setRotation(lookRotation(angleAxis(angle, cuePivot->right()) * cuePivot->forward(), cuePivot->up()));
    placeSlider();
    poolEngineManager->onSettingCueAngle(player, angle);
    if (updatePreviewLineIfNecessary && !approximately(before, angle) && isCueStickVisible()) refreshShot();
}

// ---- the strike ----

float NewCueStickController::getMaxCueBallVel() const {
    const auto* const manager = RuzuDuzuGameManager::instance();
    const auto state = manager ? manager->currentGameState() : nullptr;
    const bool isBreak = std::dynamic_pointer_cast<SyncH2HRuzuDuzuGameState>(state) && state->inBreak();
    // With a cue of power 50, maxPower is 0.5 and the result is 4.1 + 2.1 * 0.5 = 5.15 metres a
    // second. With the gain of the break it is 4.1 + 4.58 * 0.5, about 6.39.
    return slowestCueBall + (isBreak ? gainInBreak : gainOfCue) * clamp01(maxPower);
}

float NewCueStickController::strongestImpulse() const {
    // The impulse of a full pull. getPlayerImpulse() multiplies it by the pull and aimStateFor()
    // divides by it, so a pull of 0.4 comes out as forceApplied 0.4, provided the cue's power and
    // angle haven't changed in between.
    return RuzuDuzuPlayer::getMaxCueBallAccel(getMaxCueBallVel(), angle) * PhysicsManager::cueBallMass();
}

FImpulse NewCueStickController::getPlayerImpulse() const {
    return getPlayerImpulse(cueSlider->forward(), cueStickShotPoint(), getUISliderValue());
}

FImpulse NewCueStickController::getPlayerImpulse(Vec3 cueSliderForward, Vec3 shotPointOnCueball, float force) const {
    const PoolBall* const ball = cueball();
    return getPlayerImpulse(cueSliderForward, shotPointOnCueball, force, ball->position(), ball->radius);
}

FImpulse NewCueStickController::getImpulse(const ShotInfo& shot) const {
    // The ball's place comes from the planned shot and the radius from a constant, so the ball on
    // the table isn't asked. shotImpulse is taken as a share of full force and cut to 0 to 1.
    return getPlayerImpulse(shot.cueHitDirection(), shot.shotPoint, clamp01(shot.shotImpulse), shot.cueBallPosition,
                            PoolUtils::BALL_RADIUS);
}

FImpulse NewCueStickController::getPlayerImpulse(Vec3 aimDirection, Vec3 shotPointOnCueball, float force,
                                                 Vec3 cueBallPosition, float radius) const {
    // Moves the point onto the ball's surface along the line from the centre: at radius 0.028, a
    // point 0.03 away goes in to 0.028. It mustn't coincide with the centre, as there would be no
    // direction to follow.
    const Vec3 point = cueBallPosition + normalize(shotPointOnCueball - cueBallPosition) * radius;
    const Vec3 impulse = normalize(aimDirection) * (strongestImpulse() * force);
    return {.point = FVector3::from(point),
            .impulse = FVector3::from(impulse),
            .shotSpinPower = Fix64(ShotSpinPower::getShotSpinPower(point, cueBallPosition, radius, angle))};
}

void NewCueStickController::playShot(const ShotInfo& shot) {
    if (isLocalPlayer() && !RuzuDuzuGameLogic::inHotSeat()) return;
    const FImpulse impulse = getImpulse(shot);
    if (RuzuDuzuGameLogic::isOnLine())  // the match plays it when it comes back as an event
        startShotSimulation(getSimConfig(impulse, true), false).forget();
    else
        playShot(impulse);
}

void NewCueStickController::playShot(const FImpulse& impulse) {
    // Written directly, because setShotPoint() would also place the cue by the slider and might
    // raise the event for a moved point.
    cueShotPoint->setPosition(impulse.shotPoint());
    initiateShot(impulse).forget();
}

Task<> NewCueStickController::initiateShot(FImpulse impulse) {
    if (!cueball()) throw Exception("No shot can be played on a table without a cue ball");
    // Set before the first wait, so that canUserControl() refuses further pulls during the stroke.
    // The simulation below isn't awaited: it goes on while the cue moves, and both use the same
    // config.
    isInShot = true;
    const auto simConfig = getSimConfig(impulse, false);
    startShotSimulation(simConfig, true).forget();
    poolEngineManager->onInitiatingShot(player);
    co_await cueStickAnimator->hitCueBallWithCueStick(simConfig);
    if (!isAtTable()) co_return;
    onHittingBallWithCueStick(simConfig);
    co_await cueStickAnimator->playPostShotAnimation(postShotTime, 0);
    co_await hideCueStick(true, true);
}

void NewCueStickController::onHittingBallWithCueStick(const std::shared_ptr<SimConfig>& simConfig) {
    // Cleared before the early return too, or the controller would stay blocked after a stroke
    // that met no ball.
    isInShot = false;
    if (!cueball()) return simConfig->cancelSim();  // the table was cleared during the stroke
    poolEngineManager->physicsManager->playShotSimulation(simConfig);
    if (cueball()->canPlayBallAudio())
        poolEngineManager->shotController->playHitBallClip(simConfig->shotAimState->forceApplied);
    shotPreviewer->hidePreviewLines(true, false).forget();
    pullUISlider(0);
}

void NewCueStickController::stopInitiatedShot() {
    cueStickAnimator->stopAnyAnimation(true);
    isInShot = false;
}

std::shared_ptr<const AimState> NewCueStickController::aimStateFor(const FImpulse& impulse) const {
    const PoolBall* const target = shotPreviewer->targetPoolBall();
    const auto* const cameras = PoolCameraManager::instance();
    // A snapshot from before the stroke, since the cue, the camera and the preview change
    // afterwards. The cue ball must exist; the target's place keeps its default when nothing is
    // aimed at.
    auto state = std::make_shared<AimState>();
    state->cueBallPosition = cueball()->position();
    if (target) state->targetBallPosition = target->position();
    state->targetBallDirection = shotPreviewer->targetBallSavedDirection();
    state->cueBallHitDirection = shotPreviewer->cueBallHitDirection();
    state->cuePivotForward = cuePivot->forward();
    state->cueVerticalAngle = angle;
    state->shotPoint = impulse.shotPoint();
    state->shotImpulse = impulse.impulse.to<Vec3>();
    state->forceApplied = clamp01(length(state->shotImpulse) / strongestImpulse());
    if (cameras) state->camStatusWhileAiming = cameras->camUsageInfo;
    return state;
}

std::shared_ptr<SimConfig> NewCueStickController::getSimConfig(const FImpulse& impulse, bool simulateAndForget) {
    aimStateBeforeShot = aimStateFor(impulse);
    const RuzuDuzuGameManager& manager = *RuzuDuzuGameManager::instance();
    // The simulation gets clones of the players and of the game state, and actualShotPlayer leads
    // back to the real shooter. The shooter's clone is looked up here because the list is moved
    // into the config further down.
    auto players = manager.getAllClonedPlayers();
    const auto shooter = RuzuDuzuGameManager::getShotPlayer(players, *player);
    auto config = makeOwner<SimConfig>(shooter, allPoolBalls(), impulse, aimStateBeforeShot, !simulateAndForget);
    config->saveReplayInfo = !simulateAndForget;
    config->allPlayers = std::move(players);
    config->actualShotPlayer = player;
    config->gameStateBeforeShot = manager.getClonedCurrentGameState();
    config->miscForces = SimConfig::convertToSimMiscForce(manager.getMiscForces(*shooter));
    return config;
}

Task<> NewCueStickController::startShotSimulation(std::shared_ptr<SimConfig> simConfig, bool waitForPlayback) {
    currentSimConfig = simConfig;
    std::shared_ptr<const ShotSimResults> results;
    try {
        results = co_await poolEngineManager->physicsManager->startShotSimulation(simConfig);
        if (!isAtTable()) co_return;
        // A shot played at this device is made known only after its playback has begun; one that
        // is just simulated is published as soon as the results are there.
        if (waitForPlayback && isAtThisDevice()) co_await playbackBegins(simConfig);
    } catch (const NonFatalException&) {
        if (simConfig->stopPlayingSim()) co_return;  // the match has skipped it, or taken it back
        throw;
    }
    if (EventBusRef* const bus = EventBusRef::instance()) bus->eventBus().publish(ShotSimulationCompleteEvent{results});
    if (ITavrixDriver* const driver = PoolEngineManager::tavrixDriver()) driver->onShotSimResultsEvent(results);
}

// A shot that was stopped before the cue met the ball hasn't happened for anybody else.
Task<> NewCueStickController::playbackBegins(std::shared_ptr<SimConfig> simConfig) {
    // One source ends both waits: with the controller's life, or by the cancel() below, which
    // stops the one that lost. If the playback begins after 0.4 seconds, the timer doesn't run on
    // to 1.
    CancellationSource end = CancellationSource::linked({lifeToken()});
    const Task<> started = until([=] { return simConfig->startedPlayingSim(); }, end.token());
    // By the clock of the stroke: the program may stand still in the middle of it.
    const Task<> timedOut = seconds(timeForStroke, TimeKind::scaled, end.token());
    co_await orCancelled(whenAny(started, timedOut));
    end.cancel();
    // Either wait may have ended, so the config is asked which it was. startShotSimulation()
    // swallows this exception for a stopped shot and passes it on after a mere timeout.
    if (!isAtTable() || !simConfig->startedPlayingSim() || simConfig->stopPlayingSim())
        throw NonFatalException("Not publishing sim results");
}
