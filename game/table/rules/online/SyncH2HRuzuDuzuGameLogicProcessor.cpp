/*
 * Judges a shot event by event: onStartShot clears what the last shot left, the contacts and pots
 * set flags in the state, and onEndShot of the game at hand draws the verdict from them. For a
 * simulated shot, processSimResults replays the records through the same methods and then turns
 * flags and counters into a result. The judge's methods are const; what they change is the state
 * and the players inside the Shot they are given.
 */
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogicProcessor.h"

#include <algorithm>

#include "game/table/ai/ShotInfo.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/ShotStats.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/rules/scoring/ShotEvents.h"

using Judge = SyncH2HRuzuDuzuGameLogicProcessor;
using Recorder = BallCollisionEventRecorder;

// Has to run before the first event of a shot, since the tests below rely on flags and lists that
// start out empty. The match-long count ballsPocketed is kept.
void SyncH2HRuzuDuzuGameLogicProcessor::onStartShot(const Shot& shot) const {
    shot.state.resetState();
    shot.player.reset();
    shot.opponent.reset();
    shot.player.ballsOfShot.clear();
}

// Every contact is recorded, but only the cue ball's first one is judged. If that ball is a wrong
// one, the foul is noted at once by setting both flags; a right one leaves them as they are.
void SyncH2HRuzuDuzuGameLogicProcessor::onBallHitBall(const Shot& shot, const PoolBallPhysicsBody& ball1,
                                                      const PoolBallPhysicsBody& ball2) const {
    State& state = shot.state;
    state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitBallEvent>(ball1, ball2);
    const bool isCueBallsFirstHit = !state.cueBallHasHitSomeBall && (ball1.isCueBall() || ball2.isCueBall());
    if (!isCueBallsFirstHit) return;
    const int hitBallId = ball1.isCueBall() ? ball2.id : ball1.id;
    state.cueBallHasHitSomeBall = true;
    state.cueBallHasHitRightBall = state.isPlayerHittingRightBallFirst(hitBallId, shot.player);
    if (!state.cueBallHasHitRightBall) state.needToChangeTurn = state.cueBallInHand = true;
    state.onCueballsFirstHit(hitBallId);
}

void SyncH2HRuzuDuzuGameLogicProcessor::onBallHitBoard(const Shot& shot, const PoolBallPhysicsBody& ball,
                                                       int railId) const {
    shot.state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitRailEvent>(ball, railId);
    // A set of ids, so a ball that touches three cushions counts once. Contacts before the cue
    // ball has met a ball are recorded but don't count.
    if (shot.state.cueBallHasHitSomeBall) shot.state.ballsThatHitRailDuringShot.insert(ball.id);
}

// The event is recorded first, so that it is already among the events when onPot looks at the pot.
// Table bonuses follow after onPot has dealt with it, and the result is onPot's alone.
bool SyncH2HRuzuDuzuGameLogicProcessor::onBallInPocket(const Shot& shot, const PoolBallPhysicsBody& ball,
                                                       int pocketId) const {
    shot.state.ballCollisionEventRecorder()->addEvent<Recorder::BallHitPocketEvent>(ball, pocketId);
    const bool activeBallsChanged = onPot(shot, {ball.id, pocketId});
    TableBonusesManager::onBallInPocket(ball.id, pocketId, shot.player, shot.opponent, shot.state);
    return activeBallsChanged;
}

void SyncH2HRuzuDuzuGameLogicProcessor::onBallJumpOutOfTable(const Shot& shot, int ballId) const {
    if (RuzuDuzuGameLogic::isCueBall(ballId)) shot.state.cueBallJumpedOutOfTable = true;
    onBallLeftTable(shot.state, ballId);
}

// Three different balls at the cushions and no counting pot make a weak break; a fourth ball, or
// one counting pot, prevents it.
bool SyncH2HRuzuDuzuGameLogicProcessor::isWeakBreak(const State& state) {
    return state.inBreak() && !state.hasRightBallInPocket &&
           state.ballsThatHitRailDuringShot.size() < MIN_BALLS_TO_TOUCH_RAIL_DURING_BREAK;
}

// The kind is read from the events recorded so far in this shot. A pot raises one kind at most,
// and one of kind NONE only adds to ballsPocketed and ballsOfShot.
void SyncH2HRuzuDuzuGameLogicProcessor::updateShotStats(const State& state, Player& player, PocketedBall pot) {
    ++player.ballsPocketed;
    player.ballsOfShot.push_back(pot.ballId);
    switch (kindOfPot(state.ballCollisionEventRecorder()->getFilteredEvents(), pot)) {
        case PocketCongratulateType::COMBO:
            ++player.comboShots;
            break;
        case PocketCongratulateType::CAROM:
            ++player.caromShots;
            break;
        case PocketCongratulateType::KICK:
            ++player.kickShots;
            break;
        case PocketCongratulateType::BANK:
            ++player.bankShots;
            break;
        case PocketCongratulateType::NONE:
            break;
    }
}

// By id: a copy of the local player counts too.
bool SyncH2HRuzuDuzuGameLogicProcessor::isLocalPlayer(const Player& player) { return player.playerId == 0; }
// The key must not be empty, as its first character decides. "Scratched" would become
// "youScratched" for player 0 and "opponentScratched" for the other, while "weakBreak" would stay
// as it is.
std::string SyncH2HRuzuDuzuGameLogicProcessor::messageKey(std::string_view key, const Player& shooter) {
    const bool isAboutShooter = 'A' <= key.front() && key.front() <= 'Z';
    if (!isAboutShooter) return std::string(key);
    return (isLocalPlayer(shooter) ? "you" : "opponent") + std::string(key);
}

// ---- the records of a simulated shot ----

namespace {

// Feeds the records of a simulated shot to the judge. It holds only references, so the judge and
// the shot must outlive it.
struct Events : ShotEvents {
    const Judge& judge;
    const Judge::Shot& shot;
    Events(const Judge& judge, const Judge::Shot& shot) : judge(judge), shot(shot) {}

    void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3) override {
        judge.onBallHitBall(shot, ball.body, hitBall.body);
    }
    void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) override {
        judge.onBallHitBoard(shot, ball, railId);
    }
    void onBallInPocket(const PlayedBall& ball, int pocketId) override {
        judge.onBallInPocket(shot, ball.body, pocketId);
    }
    void onBallJumpOutOfTable(const PoolBallPhysicsBody& ball) override { judge.onBallJumpOutOfTable(shot, ball.id); }
};

// The order matters. A wrong first contact sets both cueBallInHand and needToChangeTurn, so the
// ball in hand has to be tested before the plain end of turn, and the end of the game before both.
H2HShotResult getShotResult(const Judge::Shot& shot) {
    if (shot.state.gameIsComplete) return shot.player.isWinner ? H2HShotResult::WIN_GAME : H2HShotResult::LOSE_GAME;
    if (shot.state.cueBallInHand) return H2HShotResult::END_TURN_BALL_IN_HAND;
    return shot.state.needToChangeTurn ? H2HShotResult::END_TURN : H2HShotResult::CONTINUE_TURN;
}

int countPots(const Judge::State& state, bool (*isWanted)(int)) {
    return static_cast<int>(std::ranges::count_if(state.pocketedBallIdsDuringShot, isWanted, &PocketedBall::ballId));
}

}  // namespace

// Changes the state and players that the results point to, so judging the same results again would
// start from altered counts. There must be a second player besides the shooter, and all must be of
// the types for matches in turns.
H2HSimResults SyncH2HRuzuDuzuGameLogicProcessor::processSimResults(const ShotSimResults& results) const {
    const auto opponent = std::ranges::find_if(results.players, [&](const auto& p) { return p != results.shotPlayer; });
    const Shot shot{dynamic_cast<State&>(*results.gameState), dynamic_cast<Player&>(*results.shotPlayer),
                    dynamic_cast<Player&>(**opponent)};
    // Taken before the replay. ballsPocketed runs on, so the shot's share is a difference: 5
    // before and 7 after give 2. The four kinds are set to 0 instead and read directly.
    const bool isBreak = shot.state.inBreak();
    const int pocketedBefore = shot.player.ballsPocketed;
    shot.player.bankShots = shot.player.comboShots = shot.player.kickShots = shot.player.caromShots = 0;

    onStartShot(shot);
    Events events(*this, shot);
    readShot(results, events);
    // The records need an entry for the cue ball even if it was potted, because its position is
    // read in any case.
    const auto cueBall =
        std::ranges::find(results.ballsStateAfterShot, RuzuDuzuGameLogic::cueBallId, &BallMechanicalData::id);
    onEndShot(shot, cueBall->position.to<Vec3>());

    H2HSimResults judged;
    judged.shotResults = getShotResult(shot);
    judged.countedBalls = shot.player.ballsOfShot;
    UserShotTakenAction::ShotStats& stats = judged.shotStats;
    stats.isBreak = isBreak;
    stats.ballsPocketed = shot.player.ballsPocketed - pocketedBefore;
    stats.bankShots = shot.player.bankShots;
    stats.comboShots = shot.player.comboShots;
    stats.kickShots = shot.player.kickShots;
    stats.caromShots = shot.player.caromShots;
    stats.scratched = shot.state.cueBallInPocket();
    // Ball in hand stands for a foul here, so a turn that merely passes is not reported as one.
    stats.fouled = shot.state.cueBallInHand;
    stats.isKrellShot = shot.state.cueBallHasHitSomeBall && results.preShotAimState &&
                        results.preShotAimState->forceApplied > ShotStats::MIN_FORCE_TO_BE_CONSIDERED_A_KRELL_SHOT;
    stats.sunk8Ball = countPots(shot.state, RuzuDuzuGameLogic::isBlackBall) > 0;
    stats.solidsPocketed = countPots(shot.state, RuzuDuzuGameLogic::isSolidsBall);
    stats.stripesPocketed = countPots(shot.state, RuzuDuzuGameLogic::isStripesBall);
    return judged;
}

// The called pocket must be set before the judging, which may depend on it; without a pocket in
// the shot, the player's present call stays. A lost game counts as a foul, just like ball in hand.
SyncH2HRuzuDuzuGameLogicProcessor::Trial SyncH2HRuzuDuzuGameLogicProcessor::judgeTrial(
    const ShotInfo& shot, const ShotSimResults& results) const {
    if (shot.pocket) dynamic_cast<Player&>(*results.shotPlayer).setCallingShot(shot.pocket->id);
    switch (processSimResults(results).shotResults) {
        case H2HShotResult::CONTINUE_TURN:
        case H2HShotResult::WIN_GAME:
            return Trial::Pot;
        case H2HShotResult::END_TURN:
            return Trial::Legal;
        default:
            return Trial::Foul;
    }
}
