/*
 * Keeps one player's side of a fast break: his balls, traps, pocket rules and a record of
 * penalties for each shot number. A shot runs from onStartShot through the ball events to
 * onEndShot, which settles the rules for the next shot and whether he is done; a turn without a
 * shot ends in onEndTurnTime. The score is the sum over the records. Real and simulated shots both
 * use these methods, the latter on a clone that shares the balls on the table but must not move
 * them. In the tie-break the penalties give way to the cue ball's distance from a target.
 */
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/types/TypeDescription.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/rules/scoring/Traps.h"

void SimultaneousH2HPoolPlayer::describe(TypeDescription<SimultaneousH2HPoolPlayer>& type) {
    using P = SimultaneousH2HPoolPlayer;
    // The balls themselves aren't listed; their state travels as allBallsMechanicalData and is put
    // back on them by updateBalls.
    type.variantOf<RuzuDuzuPlayer>("SimultaneousH2HPoolPlayer")
        .field("userId", &P::userId)
        .field("resultPerShot", &P::resultPerShot)
        .field("isFinished", &P::isFinished)
        .field("allBallsMechanicalData", &P::allBallsMechanicalData)
        .field("inTieBreak", &P::inTieBreak)
        .field("tieBreakTargetPosition", &P::tieBreakTargetPosition)
        .field("distToTieBreakTarget", &P::distToTieBreakTarget)
        .field("tieBreakShotResult", &P::tieBreakShotResult)
        .field("gameRules", &P::gameRules)
        .field("traps", &P::traps)
        .field("bonusState", &P::bonusState);
}

using Player = SimultaneousH2HPoolPlayer;
using Penalty = SimultaneousH2HPenalty;
using Recorder = BallCollisionEventRecorder;
using BallType = ChallengeBall::BallType;

std::shared_ptr<Player> SimultaneousH2HPoolPlayer::mainPlayer() {
    return std::dynamic_pointer_cast<Player>(RuzuDuzuPlayer::mainPlayer());
}
std::shared_ptr<Player> SimultaneousH2HPoolPlayer::otherPlayer() {
    // Relies on the order of the list: the second entry is the other player. With fewer than two
    // there is none.
    return players().size() < 2 ? nullptr : std::dynamic_pointer_cast<Player>(players()[1]);
}

SimultaneousH2HPoolPlayer::SimultaneousH2HPoolPlayer(int playerId, std::string userId, const Balls& balls,
                                                     std::optional<GameRules> gameRules, std::vector<NoStopForce> traps)
    : H2HPoolPlayer(playerId), userId(std::move(userId)), gameRules(std::move(gameRules)) {
    updateBallSet(balls, std::move(traps));
}
SimultaneousH2HPoolPlayer::SimultaneousH2HPoolPlayer(const Player& other)
    : H2HPoolPlayer(other), maxShotsAllowed(other.maxShotsAllowed), seed(other.seed) {
    // No full copy, since a clone refers to the same balls and would otherwise set them on the
    // table.
    copy(other, false);
}
RuzuDuzuPlayer::Ptr SimultaneousH2HPoolPlayer::clone() const { return std::make_shared<Player>(*this); }

void SimultaneousH2HPoolPlayer::copy(const RuzuDuzuPlayer& source, bool fullCopy) {
    H2HPoolPlayer::copy(source, fullCopy);
    const auto& other = dynamic_cast<const Player&>(source);
    userId = other.userId;
    // A source without balls, such as one that came as mere data, leaves him his own.
    if (!other.all.empty()) all = other.all;
    allBallsMechanicalData = other.allBallsMechanicalData;
    inTieBreak = other.inTieBreak;
    tieBreakShotResult = other.tieBreakShotResult;
    tieBreakTargetPosition = other.tieBreakTargetPosition;
    resultPerShot = other.resultPerShot;
    // The source may know him by another playerId, so the records are put under the one used here.
    for (auto& [number, record] : resultPerShot) record.playerId = playerId;
    gameRules = other.gameRules;
    targets.clear();
    // In the tie-break no ball has to be sunk, so the targets stay empty.
    if (!inTieBreak)
        std::ranges::copy_if(all, std::back_inserter(targets), PoolBall::isTargetBall, &Ref<PoolBall>::get);
    shotNumber = other.shotNumber;
    bonusState = other.bonusState;
    traps = other.traps;
    isFinished = other.isFinished;
    if (fullCopy) updateBalls(allBallsMechanicalData);
}

// ---- his balls ----

PoolBall* SimultaneousH2HPoolPlayer::cueball() const { return all.empty() ? nullptr : all.front().get(); }
// Compares addresses, not ids, as both players' sets may use the same ids; the cue ball's id is
// shared in any case.
bool SimultaneousH2HPoolPlayer::owns(const PoolBall& ball) const {
    return std::ranges::find(all, &ball, &Ref<PoolBall>::get) != all.end();
}

// Without newTraps the present ones stay; an empty vector removes them.
void SimultaneousH2HPoolPlayer::updateBallSet(const Balls& balls,
                                              const std::optional<std::vector<NoStopForce>>& newTraps) {
    all = balls;
    targets.clear();
    std::ranges::copy_if(all, std::back_inserter(targets), PoolBall::isTargetBall, &Ref<PoolBall>::get);
    if (newTraps) traps = *newTraps;
    // Taken in the order of all, which isDone relies on when it pairs the two by index.
    allBallsMechanicalData = getBallsMechanicalData();
    updateCueBallIfNecessary();
}
void SimultaneousH2HPoolPlayer::clearBallSet() {
    all.clear();
    targets.clear();
}

void SimultaneousH2HPoolPlayer::removeTrapAt(std::optional<Vec3> position) {
    // The leading :: is needed, as the member of the same name hides the free function.
    if (position) ::removeTrapAt(traps, *position);
}

SimultaneousH2HPoolPlayer::BallStates SimultaneousH2HPoolPlayer::getBallsMechanicalData() const {
    BallStates states;
    for (const Ref<PoolBall>& ball : all) states.push_back(ball->getBallMechanicalData());
    return states;
}
void SimultaneousH2HPoolPlayer::updateBalls(const BallStates& states) {
    // Ids must agree one by one and in order, or nothing is changed. Ten states for eleven balls
    // are thus ignored as a whole, not applied in part.
    if (!std::ranges::equal(states, all, {}, &BallMechanicalData::id, [](const auto& ball) { return ball->id; }))
        return;
    for (std::size_t i = 0; i < all.size(); ++i) all[i]->setMechanicalData(states[i]);
    // Derived anew from the ball, so the flag fits the states just set.
    cueBallInPocket = cueball() && cueball()->inPocket();
}

std::vector<int> SimultaneousH2HPoolPlayer::pocketBallIds() const {
    std::vector<int> ids;
    for (const Ref<PoolBall>& ball : targets)
        if (ball->inPocket()) ids.push_back(ball->id);
    return ids;
}

int SimultaneousH2HPoolPlayer::sunkTargetBalls() const { return static_cast<int>(pocketBallIds().size()); }
bool SimultaneousH2HPoolPlayer::isBallTargetBall(int ballId) const {
    return std::ranges::any_of(targets, [&](const auto& ball) { return ball->id == ballId; });
}

bool SimultaneousH2HPoolPlayer::hasPocketRule() const {
    // A rule that is switched on but names no pocket counts as no rule.
    return gameRules && gameRules->usePocketRule && gameRules->validPocketIds && !gameRules->validPocketIds->empty();
}

// ---- how far he is ----

SimultaneousH2HShotProgress& SimultaneousH2HPoolPlayer::currentRecord() {
    // Keeps a record that is already there, unlike onStartTurn, which replaces it.
    return resultPerShot.try_emplace(shotNumber, playerId, shotNumber).first->second;
}
// Null when nothing has been recorded under the current number, for instance after the number
// moved on.
const SimultaneousH2HShotProgress* SimultaneousH2HPoolPlayer::lastShotResult() const {
    const auto record = resultPerShot.find(shotNumber);
    return record == resultPerShot.end() ? nullptr : &record->second;
}
int SimultaneousH2HPoolPlayer::totalScore() const {
    int total = 0;
    for (const auto& [number, record] : resultPerShot) total += record.totalPenaltyThisShot;
    return total;
}
double SimultaneousH2HPoolPlayer::timeTakenToFinishGame() const {
    double total = 0;
    for (const auto& [number, record] : resultPerShot) total += record.timeTakenToPlayShot;
    return total;
}

bool SimultaneousH2HPoolPlayer::reachedMaxShotLimit() const {
    const auto main = mainPlayer();
    // Both players are measured by the main player's limit, if there is one.
    const int limit = main ? main->maxShotsAllowed : maxShotsAllowed;
    const auto* const record = lastShotResult();
    // With a limit of 5, shot 5 counts as reached only once its record is played, while number 6
    // is past the limit at once.
    return shotNumber > limit || (shotNumber == limit && record && record->isPlayed());
}

// Fills the gaps up to and including the given number. With records for 1 and 3 and a current
// number of 4, shots 2 and 4 each get a NoShot; calling it again adds nothing.
void SimultaneousH2HPoolPlayer::addNoShotPenaltiesForMissingShots(int currentShotNumber) {
    for (int number = 1; number <= currentShotNumber; ++number) {
        const auto [record, isMissing] = resultPerShot.try_emplace(number, playerId, number);
        if (isMissing) record->second.addPenalty({Penalty::Type::NoShot});
    }
}

std::shared_ptr<H2HTimer> SimultaneousH2HPoolPlayer::h2hShotTimer() const {
    return std::dynamic_pointer_cast<H2HTimer>(timer);
}
// A timer that isn't an H2HTimer counts as not running.
bool SimultaneousH2HPoolPlayer::isTimerRunning() const {
    const auto running = h2hShotTimer();
    return running && !running->stopped;
}

// ---- his shot ----

void SimultaneousH2HPoolPlayer::onStartTurn() {
    tieBreakShotResult.reset();
    // Starts a fresh record, dropping one under the same number; shotNumber must be up to date
    // before this.
    resultPerShot[shotNumber] = {playerId, shotNumber};
}

std::optional<Penalty> SimultaneousH2HPoolPlayer::onStartShot() {
    // The clock stops with the stroke, so the turn can't also run out while the balls roll.
    if (const auto running = h2hShotTimer()) running->stopTimer();
    cueBallInPocket = false;
    bonusState.reset();
    railsHit.clear();
    touches = {};
    // A new recorder rather than a cleared one, so anybody who still holds the last shot's events
    // keeps them intact.
    ballCollisionEventRecorder = std::make_shared<Recorder>();
    // Made before the tie-break returns, because the judge reads lastShotResult there too.
    SimultaneousH2HShotProgress& record = currentRecord();
    if (inTieBreak) return {};
    return record.addPenalty({Penalty::Type::TakeShot});
}

// Records the hit in any case, then charges for an obstacle touched by a ball that isn't one.
std::optional<Penalty> SimultaneousH2HPoolPlayer::onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall) {
    ballCollisionEventRecorder->addEvent<Recorder::BallHitBallEvent>(ball.body, hitBall.body);
    const bool isObstacle = ball.isA(BallType::ObstacleBall);
    // Equal answers mean two obstacles or none, and neither costs anything. touches is asked last,
    // so it hears only of hits that could be charged.
    if (inTieBreak || isObstacle == hitBall.isA(BallType::ObstacleBall) || !touches.isNew(ball, hitBall)) return {};
    const PoolBallPhysicsBody& obstacle = isObstacle ? ball.body : hitBall.body;
    return add(
        {.type = Penalty::Type::HitPenaltyBall, .ballId = obstacle.id, .position = obstacle.position.to<Vec3>()});
}

void SimultaneousH2HPoolPlayer::onBallHitRail(const PoolBallPhysicsBody& ball, int railId) {
    ballCollisionEventRecorder->addEvent<Recorder::BallHitRailEvent>(ball, railId);
    // Only the tie-break needs the rails, to tell a valid shot from an invalid one.
    if (inTieBreak) railsHit.insert(railId);
}

// Judges first, books the penalty second and tells the bonuses last, with null when there was
// none, so that they find it already in the record.
std::optional<Penalty> SimultaneousH2HPoolPlayer::onPocketingBall(const PlayedBall& ball, int pocketId) {
    ballCollisionEventRecorder->addEvent<Recorder::BallHitPocketEvent>(ball.body, pocketId);
    if (ball.body.isCueBall()) cueBallInPocket = true;
    std::optional<Penalty> penalty = penaltyForPocketing(ball, pocketId);
    if (penalty) add(*penalty);
    TableBonusesManager::onBallInPocket(penalty ? &*penalty : nullptr, *this, ball.id(), pocketId);
    return penalty;
}

std::optional<Penalty> SimultaneousH2HPoolPlayer::penaltyForPocketing(const PlayedBall& ball, int pocketId) const {
    using enum Penalty::Type;
    if (inTieBreak) return {};
    // Asked before the role, so the cue ball counts as scratched whatever role it has or lacks.
    if (ball.body.isCueBall()) return Penalty{.type = ScratchedBall, .pocketId = pocketId};
    if (!ball.role || ball.isA(BallType::NothingBall)) return {};
    // Without rules every pocket will do. A target ball in a pocket the rules exclude is
    // IllegalPocket and costs 2 instead of nothing.
    const bool isLegalPocket = !gameRules || gameRules->isValidPocket(pocketId);
    const Penalty::Type type = !ball.isTargetBall() ? InvalidBallSunk : isLegalPocket ? SunkTargetBall : IllegalPocket;
    return Penalty{.type = type, .ballId = ball.id(), .pocketId = pocketId};
}

std::optional<Penalty> SimultaneousH2HPoolPlayer::onBallJumpOutOfTable(int ballId) {
    if (!RuzuDuzuGameLogic::isCueBall(ballId)) return {};
    // No pocket was involved, so the id -1 marks the jump and keeps it apart from a pocketed cue
    // ball.
    return add({.type = Penalty::Type::ScratchedBall, .pocketId = Penalty::JUMPED_BALL_POCKET_ID});
}

// The order matters: the distance is measured before the tie-break result takes it, and the states
// are moved into the player only after their last use here, just before isDone reads them.
void SimultaneousH2HPoolPlayer::onEndShot(BallStates states) {
    // The first state has to be the cue ball's.
    if (inTieBreak && !states.empty()) updateDistanceToTieBreakTarget(states.front().position.to<Vec3>());
    const auto cueBall = std::ranges::find(states, RuzuDuzuGameLogic::cueBallId, &BallMechanicalData::id);
    TableBonusesManager::onEndShot(*this, cueBall == states.end() ? Vec3() : cueBall->position.to<Vec3>());
    updateTieBreakShotResult(true);
    updateGameRulesIfRequired();
    allBallsMechanicalData = std::move(states);
    isFinished = isDone();
}

std::optional<Penalty> SimultaneousH2HPoolPlayer::onEndTurnTime() {
    timer.reset();
    if (inTieBreak) {
        // The result says that no shot was taken, so the other player's tie-break can still be
        // decided against it.
        updateTieBreakShotResult(false);
        return {};
    }
    // A turn that ends twice under the same number is charged once; the second call returns the
    // penalty already booked.
    const Penalty* const known = currentRecord().find(Penalty::Type::NoShot);
    return known ? *known : add({Penalty::Type::NoShot});
}

bool SimultaneousH2HPoolPlayer::isDone() const {
    if (inTieBreak) return true;  // there is one shot
    // A trap may have brought balls that aren't on the table yet.
    if (allBallsMechanicalData.size() != all.size()) return false;
    // Each target ball must be in a pocket; other balls don't matter, and without any targets he
    // is done.
    for (std::size_t i = 0; i < all.size(); ++i)
        if (PoolBall::isTargetBall(all[i].get()) && !allBallsMechanicalData[i].isInPocket()) return false;
    return true;
}

void SimultaneousH2HPoolPlayer::updateGameRulesIfRequired() {
    if (!gameRules) return;
    // Pockets that took a target ball in this shot are struck from the valid ones before the
    // variation for this shot number is applied.
    if (const auto* const record = lastShotResult(); record && gameRules->invalidatePocketOnSinkingBall) {
        std::vector<int> used;
        for (const Penalty& penalty : record->penalties)
            if (penalty.type == Penalty::Type::SunkTargetBall) used.push_back(*penalty.pocketId);
        gameRules->excludeValidPocketIds(used);
    }
    PoolUtils::applyPocketVariation(*gameRules, seed, shotNumber);
}

// ---- tie-break ----

void SimultaneousH2HPoolPlayer::initTieBreak(const Balls& balls, Vec3 targetRingPosition) {
    tieBreakTargetPosition = targetRingPosition;
    setDisableKickAndDynamicPreviewLine(true);
    // Set before the new balls come in, so that whatever updateBallSet calls already sees the
    // tie-break.
    inTieBreak = true;
    bonusState.disableBonuses();
    // An empty vector, not a missing one, as the latter would keep the traps of the match.
    updateBallSet(balls, std::vector<NoStopForce>());
    cueBallInPocket = false;
    if (cueStickController) applyCueBall(true, false);  // a saved player has none
}
void SimultaneousH2HPoolPlayer::updateDistanceToTieBreakTarget(Vec3 cueballPosition) {
    // Without a touch of the back rail nothing is measured, and the distance stays as it was.
    if (railsHit.contains(BACK_RAIL_ID)) distToTieBreakTarget = distance(tieBreakTargetPosition, cueballPosition);
}
void SimultaneousH2HPoolPlayer::updateTieBreakShotResult(bool tookShot) {
    using enum TieBreakShotResult::ShotType;
    if (!inTieBreak) return;
    const auto type = !tookShot ? SHOT_NOT_TAKEN : railsHit.contains(BACK_RAIL_ID) ? VALID : IN_VALID;
    // Infinity stands for a distance that was never measured, which puts it behind any real one.
    tieBreakShotResult = {type, distToTieBreakTarget.value_or(std::numeric_limits<float>::infinity())};
}

// ---- as the table sees him ----

bool SimultaneousH2HPoolPlayer::canHear(const Object& source) {
    // Sounds from the hidden layer belong to the other player's balls and are heard only while the
    // main player watches; without a main player nothing is muted.
    const auto main = source.layer == GameLayers::Hidden_Ball_Layer_Num ? mainPlayer() : nullptr;
    return !main || main->isInWatchMode || main->isViewingOpponentsPlay;
}

bool SimultaneousH2HPoolPlayer::isHittingCorrectBall(const BallListener& ball) const {
    return !PoolBall::isObstacleBall(ball.poolBall.get());
}
// The other player's shots stir the crowd only while the main player is watching them.
bool SimultaneousH2HPoolPlayer::canPlayCrowdReactions() const {
    const auto main = mainPlayer();
    return isLocalPlayer() || (main && main->isInWatchMode);
}
// The other player's balls collide on hidden layers, so the two shots don't disturb each other. In
// the tie-break both use the open layer.
LayerMask SimultaneousH2HPoolPlayer::ballAndBoardLayerMask() const {
    return isLocalPlayer() || inTieBreak ? GameLayers::Ball_And_Board_Layer_Mask
                                         : GameLayers::HIDDEN_BALL_AND_BOARD_LAYER_MASK;
}
LayerMask SimultaneousH2HPoolPlayer::ballsLayerMask() const {
    return isLocalPlayer() || inTieBreak ? GameLayers::Ball_And_Board_Layer_Mask : GameLayers::Hidden_Balls_Layer_Mask;
}
