/*
 * Lets the person here drag the cue ball with the pointer, and replays what a remote opponent does
 * with ball and cue. A local drag lasts from TryingToSelectBall to UnselectBall; meanwhile isHeld
 * is set and the cue and the force slider are off. For the opponent, the network methods store the
 * latest ball place and cue state, and UpdateFromNetwork approaches them frame by frame, the ball
 * before the cue. Both sides move the ball through placeCueBall.
 */
#include "game/table/shot/AightBallShotController.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/queries/Queries.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

namespace {

constexpr float touchRadius = 0.1f;     // of the ball in hand, as a share of its marks
constexpr float followSpeed = 5;        // with which the opponent's cue and ball approach what was received
constexpr float smallestGap = 0.0001f;  // metres between the ball in hand and another one
constexpr float smallestNews = 0.1f;    // of the ball's radius

// Null without a player or without a cue controller. The player keeps ownership.
NewCueStickController* cueOf(const std::shared_ptr<RuzuDuzuPlayer>& player) {
    return player ? player->cueStickController.get() : nullptr;
}

}  // namespace

void AightBallShotController::describe(TypeDescription<AightBallShotController>& type) {
    type.base<ShotPreviewer>()
        .field("breakArea", &AightBallShotController::breakArea)
        .field("OnSelectBall", &AightBallShotController::OnSelectBall)
        .field("OnUnselectBall", &AightBallShotController::OnUnselectBall);
}

// What was received in an earlier game must not move the ball or the cue in the new one.
void AightBallShotController::setupGame(PhysicsManager& manager) {
    ShotPreviewer::setupGame(manager);
    remoteBall.reset();
    remoteCue.reset();
}

// Switching the controls on or off puts a held ball down, so a drag doesn't outlive the change.
void AightBallShotController::OnEnableControl(bool) {
    if (isHeld) UnselectBall();
}

// Without a remote ball, UpdateFromNetwork stops pulling the cue ball. The received cue state
// stays.
void AightBallShotController::disableShotControl(const Player&) { remoteBall.reset(); }

// ---- marks ----

bool AightBallShotController::isCueBallInHand() const {
    const auto state = syncH2HGameState();
    return state && state->cueBallInHand && in2DView();
}

void AightBallShotController::UpdateActiveCueBallIndicator() {
    // A held ball keeps its own marks even if the game state no longer has it in hand.
    if (!isHeld && !isCueBallInHand()) return ShotPreviewer::UpdateActiveCueBallIndicator();
    const auto* const cue = cueOf(RuzuDuzuPlayer::currentPlayer());
    const bool isAiming = cue && cue->getMouseState() == MouseState::Press;
    setShotState(isHeld     ? ShotState::BallInHandActive
                 : isAiming ? ShotState::BallInHandReadyPlusAiming
                            : ShotState::BallInHandReady);
    moveIndicatorsToCueBall();
}

// It ends where the middle of the ball does.
void AightBallShotController::showBreakArea() {
    if (!breakArea) return;
    // Relies on the order of ShotState: BallInHandReady and the values after it show the area.
    const bool isShown = enabled() && getShotState() >= ShotState::BallInHandReady && syncH2HGameState() &&
                         syncH2HGameState()->inBreak();
    breakArea->object().setActive(isShown);
    if (!isShown) return;
    const Bounds space = physicsManager->breakBounds();
    // With break bounds from -1.2 to -0.6 in x, the area runs to -0.635, so its middle is -0.9175
    // and its length 0.565.
    const float from = space.min().x, to = space.max().x - ballInHandRadius;
    breakArea->setPosition({(from + to) / 2, 0, 0});
    breakArea->setLocalScale({to - from, 1, 2 * space.extents.z});
}

void AightBallShotController::updateHandPosition(Vec3 position) { ballIndicators->setPosition(position); }

// ---- the ball in the hand of the person here ----

std::optional<Vec3> AightBallShotController::pointerOnTable() const {
    const auto ray = InputOutput::mouseWorldRay();
    const RayHit hit = ray ? PhysicsManager::tablePlane.rayCast(*ray) : RayHit();
    return hit ? std::optional(flatten(ray->at(hit.distance))) : std::nullopt;
}

void AightBallShotController::TryingToSelectBall() {
    PoolBall* const ball = cuePoolBall();
    if (!ball) return;
    // The reach is converted to screen units so that it can be compared with the pointer there;
    // its size thus follows the marks as the camera shows them.
    const float reach = InputOutput::WorldToScreenRadius(touchRadius * ballIndicators->worldScale().x, *ballIndicators);
    const Vec2 place = xy(InputOutput::WorldToScreenPoint(ballIndicators->position()));
    if (distance(place, InputOutput::mouseScreenPosition()) >= reach) return;

    const Player player = RuzuDuzuPlayer::currentPlayer();
    isHeld = true;
    // Remembered before the ball moves, so that aimAgain can turn the cue to the same target
    // afterwards.
    aimedAt = cueOf(player)->shotPreviewer->targetPoolBall();
    holdBallAgain();
    cueOf(player)->pullUISlider(0);  // another finger may hold the cue: its release must not shoot
    enableCueStick(false, player);
    enableUserForceSlider(false);
    UpdateActiveCueBallIndicator();
    OnSelectBall.raise();
}

void AightBallShotController::holdBallAgain() {
    if (const auto pointer = pointerOnTable()) grip = cuePoolBall()->position() - *pointer;
}

// Pockets block a place as well as balls. The held ball must be out of the casts during this test,
// or it would find itself.
bool AightBallShotController::isFree(Vec3 position) const {
    return !checkSphere(position, ballInHandRadius, GameLayers::Balls_Layer_Mask | GameLayers::Pockets_Layer_Mask);
}

// On another ball it leans against that one, on the side of the finger.
std::optional<Vec3> AightBallShotController::freePlaceAt(Vec3 place, const Transform& space) const {
    if (isFree(place)) return place;
    const auto others = overlapSphere(place, ballInHandRadius, GameLayers::Balls_Layer_Mask);
    // The place is taken, but not by a ball, so there is nothing to lean against.
    if (others.empty()) return {};
    const Vec3 other = others.front()->transform().position();
    // With a radius of 0.035 the centres end up 0.0701 apart. Without the gap the two would touch,
    // and the test below could refuse the place.
    const Vec3 beside = other + normalize(flatten(place - other)) * (2 * ballInHandRadius + smallestGap);
    // The shift may push the ball over the border or onto a third ball, so the new place is tested
    // again. There is no second attempt.
    const bool canLieThere = Geometry::SphereInCube(beside, ballInHandRadius, space) && isFree(beside);
    return canLieThere ? std::optional(beside) : std::nullopt;
}

// The ball keeps its place under the finger. Where there is no room for it, it waits until the finger is past.
void AightBallShotController::TryingToMoveBall() {
    const auto pointer = pointerOnTable();
    PoolBall* const ball = cuePoolBall();
    if (!pointer || !ball) return;
    const auto state = syncH2HGameState();
    const Transform& space = state && state->inBreak() ? physicsManager->breakSpace() : physicsManager->clothSpace();
    // A finger beyond the border doesn't stop the drag: the ball slides along the edge of the
    // allowed space.
    const Vec3 place = Geometry::ClampPositionInCube(*pointer + grip, ballInHandRadius, space);
    // Taken out of the casts just for the search, and put back before the ball is placed or left
    // where it is.
    ball->setIsCast(false);
    const auto freePlace = freePlaceAt(place, space);
    ball->setIsCast(true);
    if (freePlace) placeCueBall(*freePlace);
}

// Needs a cue ball. The scene transform follows the new position before the state is announced.
void AightBallShotController::placeCueBall(Vec3 position) {
    PoolBall& ball = *cuePoolBall();
    ball.setPosition(position);
    ball.syncSceneTransform();
    ball.OnState(BallState::SetState);
}

// The final position has to be set before aimAgain, which measures from it. isHeld is cleared
// first, so the marks updated at the end no longer show an active ball.
void AightBallShotController::UnselectBall() {
    isHeld = false;
    placeCueBall(cuePoolBall()->fPosition().to<Vec3>());  // as both machines of a match will have it
    aimAgain();
    enableCueStick(true, RuzuDuzuPlayer::currentPlayer());
    enableUserForceSlider(true);
    OnUnselectBall.raise();
    UpdateActiveCueBallIndicator();
}

// From its new place the ball goes for the same one. A line that still meets it well stays as the player had it.
void AightBallShotController::aimAgain() {
    NewCueStickController& cue = *cueOf(RuzuDuzuPlayer::currentPlayer());
    if (!aimedAt || aimedAt->inPocket()) aimedAt = nearestBallToPlay();
    if (!aimedAt) return;
    const Vec3 way = flatten(aimedAt->position() - cuePoolBall()->position()), line = cue.cuePivot->forward();
    // For a line of length 1, the cross product gives how far the target's centre lies beside it.
    // With a radius of 0.035, 0.02 beside keeps the line and 0.04 turns the cue. The dot product
    // rules out a target behind the ball.
    const bool stillMeets = dot(line, way) > 0 && length(cross(line, way)) < aimedAt->radius;
    if (!stillMeets) cue.rotateCueStickTowards(normalize(way));
}

// Null when no ball on the table may be played. Of two at the same distance, the first in the list
// wins.
PoolBall* AightBallShotController::nearestBallToPlay() const {
    const auto wayTo = [this](const PoolBall& ball) { return distance(ball.position(), cuePoolBall()->position()); };
    PoolBall* nearest = nullptr;
    for (const Ref<PoolBall>& ball : poolEngineManager->poolBalls) {
        if (ball->isCueBall() || ball->inPocket()) continue;
        if (!RuzuDuzuPlayer::currentPlayer()->isHittingCorrectBall(*ball->listener)) continue;
        if (!nearest || wayTo(*ball) < wayTo(*nearest)) nearest = ball.get();
    }
    return nearest;
}

bool AightBallShotController::sendCueBallPositionOverNetwork(const FVector3& lastSent) const {
    if (!isHeld) return false;
    const float news = cuePoolBall()->radius * smallestNews;
    // Measured from the last place sent, so slow moves add up until they count. With a radius of
    // 0.035 the ball must be more than 0.0035 away. Comparing squares saves the root.
    return static_cast<float>(distanceSquared(cuePoolBall()->fPosition(), lastSent)) > news * news;
}

// ---- a remote opponent ----

void AightBallShotController::SelectBallPositionFromNetwork(const FVector3& position) {
    remoteBall = position.to<Vec3>();
    placeCueBall(*remoteBall);
    enableCueStick(false, RuzuDuzuPlayer::currentPlayer());
}

void AightBallShotController::MoveBallFromNetwork(const FVector3& position) {
    // Without a drag in progress the message is dropped, so one that arrives after the ball was
    // put down can't pull it away again.
    if (remoteBall) remoteBall = position.to<Vec3>();
}

void AightBallShotController::SetBallPositionFromNetwork(const FVector3& position) {
    // Ends the approach first; the ball then takes its final place exactly, and the cue pivot
    // follows it.
    remoteBall.reset();
    placeCueBall(position.to<Vec3>());
    enableCueStick(true, RuzuDuzuPlayer::currentPlayer());
    if (auto* const cue = cueOf(RuzuDuzuPlayer::currentPlayer())) cue->updateCuePivotPosition();
}

void AightBallShotController::CueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) {
    remoteCue = {rotation, shotPoint, sliderValue, angle};
}

// Skips the gradual approach: the second player's cue takes the state at once, and it also stays
// stored as the latest.
void AightBallShotController::ForceCueControlFromNetwork(Quat rotation, Vec3 shotPoint, float sliderValue,
                                                         float angle) {
    CueControlFromNetwork(rotation, shotPoint, sliderValue, angle);
    if (RuzuDuzuPlayer::players().size() > 1) apply(*remoteCue, RuzuDuzuPlayer::players()[1]);
}

void AightBallShotController::apply(const CueState& state, const Player& player) {
    NewCueStickController* const cue = cueOf(player);
    // News that comes outside the player's turn or during a shot is ignored.
    if (!cue || !player->myTurn || cue->shotInProgress()) return;
    cue->updateCuePivotPosition();
    cue->aimTowardsDir(state.rotation * Vec3::forward()).forget();
    cue->setShotPoint(state.shotPoint, false);
    cue->setCueAngle(state.angle, true);
    cue->pullUISlider(state.sliderValue);
}

void AightBallShotController::UpdateFromNetwork(const Player& player) {
    UpdateActiveCueBallIndicator();
    if (remoteBall) {
        const Vec3 here = cuePoolBall()->position();
        // At 60 frames a second the share is about 0.083, so each frame closes about a twelfth of
        // the remaining way. The cue waits while the ball is being moved.
        placeCueBall(lerp(here, *remoteBall, followSpeed * gameClock().deltaTime()));
    } else if (remoteCue) {
        approachCueOfOpponent(player);
    }
}

void AightBallShotController::approachCueOfOpponent(const Player& player) {
    NewCueStickController& cue = *cueOf(player);
    // During a cue animation the state is handed over whole instead of in shares.
    if (cue.anyCueAnimationInProgress()) return apply(*remoteCue, player);
    const float share = followSpeed * gameClock().deltaTime();
    const Quat rotation = cue.cuePivot->rotation();
    // An aim that already matches is left alone, unless the cue is hidden. The shot point is taken
    // over directly; rotation and angle approach theirs.
    if (!cue.isCueStickVisible() || !equal(rotation, remoteCue->rotation) ||
        !approximately(cue.cueAngle(), remoteCue->angle) || !equal(cue.cueStickShotPoint(), remoteCue->shotPoint)) {
        cue.updateCuePivotPosition();
        cue.setShotPoint(remoteCue->shotPoint, false);
        cue.aimTowardsDir(lerp(rotation, remoteCue->rotation, share) * Vec3::forward()).forget();
        cue.setCueAngle(lerp(cue.cueAngle(), remoteCue->angle, share), true);
    }
    // Compared apart from the aim, so pulling the cue back doesn't aim it anew. From 0.2 towards
    // 0.8 with a share of 0.083, the slider goes to about 0.25.
    if (!approximately(cue.getUISliderValue(), remoteCue->sliderValue))
        cue.pullUISlider(lerp(cue.getUISliderValue(), remoteCue->sliderValue, share));
}

void AightBallShotController::updateCueBallData(const Player& player) {
    // Makes the ball's present place the goal, so UpdateFromNetwork has no way left to cover until
    // the next message.
    if (remoteBall && player == RuzuDuzuPlayer::currentPlayer()) remoteBall = cuePoolBall()->position();
}
