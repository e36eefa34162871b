/*
 * Keeps the state of a tournament challenge and judges its shots, on the live table and in
 * simulations, with one processor. The live side shares a single state, which is made on demand,
 * filled when a challenge starts and dropped on deactivation. A simulated shot is judged on the
 * state and player that its results carry, and its events reach the same player methods. Either
 * way a shot runs from onStartShot through its events to onEndShot, which settles whether the
 * challenge and the stage are over.
 */
#include "game/table/rules/tournament/TournamentGameLogic.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/rules/scoring/Traps.h"

using Judge = TournamentGameLogicProcessor;
using State = TournamentGameState;

namespace {
PerRun<std::shared_ptr<State>> state;
}

// ---- the state ----

std::shared_ptr<GameState> TournamentGameState::clone() const {
    auto result = std::make_shared<State>();
    // The clone gets its own player, so what a shot scores on it does not show in the original.
    result->player = std::dynamic_pointer_cast<TournamentPoolPlayer>(player->clone());
    // Both configs are shared, not copied: they are const, so neither state can change them for
    // the other.
    result->currentChallengeConfig = currentChallengeConfig;
    result->tournamentConfig = tournamentConfig;
    result->setCueBallInPocket(cueBallInPocket());
    result->challengeComplete = challengeComplete;
    return result;
}
bool TournamentGameState::isFinalChallenge() const {
    // The index counts from 0: of 5 challenges the one with index 4 is the last. Without either
    // config the answer is false.
    return currentChallengeConfig && tournamentConfig &&
           currentChallengeConfig->index + 1 == tournamentConfig->numChallenges();
}

std::shared_ptr<State> TournamentGameLogic::gameState() {
    // The main player has to be a TournamentPoolPlayer, since the cast would otherwise leave
    // `player` null.
    if (!*state) {
        *state = std::make_shared<State>();
        (*state)->player = std::dynamic_pointer_cast<TournamentPoolPlayer>(RuzuDuzuPlayer::mainPlayer());
    }
    return *state;
}
void TournamentGameLogic::Deactivate() {
    RuzuDuzuGameLogic::Deactivate();
    // Whoever still holds the old state keeps it alive; the next call of `gameState` makes a fresh
    // one.
    state->reset();
}

// ---- the live table ----

void TournamentGameLogic::onStartChallenge(std::shared_ptr<const TournamentChallengeConfig> config,
                                           const std::vector<Ref<PoolBall>>& balls,
                                           std::shared_ptr<const GameLayout> layout) {
    State& now = *gameState();
    now.currentChallengeConfig = config;
    now.gameLayout = layout;
    now.challengeComplete = false;
    now.setCueBallInPocket(false);
    // The config is moved only here, after the state has taken its own copy above.
    now.player->reset(std::move(config), balls, *layout);
}
void TournamentGameLogic::resumeChallenge(const TournamentUserShotTakenAction::EndState& endState) {
    State& now = *gameState();
    now.player->resumeChallenge(endState.ballMechStates, endState.player.get());
    // Read after the player has put the balls back, and from the first ball, which has to be the
    // cue ball.
    now.setCueBallInPocket(now.player->allBalls().front()->inPocket());
}

TournamentPoolPlayer::Update TournamentGameLogic::onEndShot() {
    const auto& balls = gameState()->player->targetBalls();
    // True for an empty list too, so a challenge without target balls counts as cleared.
    const bool isCleared = std::ranges::all_of(balls, [](const Ref<PoolBall>& ball) { return ball->inPocket(); });
    return tournamentGameLogicProcessor.onEndShot(*gameState(), isCleared);
}

// ---- the judge ----

TournamentGameLogicProcessor::Update TournamentGameLogicProcessor::onStartShot(State& state,
                                                                               const AimState* preShotAimState) const {
    // The flag speaks of the current shot alone: a cue ball potted in the last one must not count
    // in this one.
    state.setCueBallInPocket(false);
    return state.player->onStartShot(preShotAimState);
}
TournamentGameLogicProcessor::Update TournamentGameLogicProcessor::onBallInPocket(State& state, const PlayedBall& ball,
                                                                                  int pocketId) const {
    if (ball.body.isCueBall()) state.setCueBallInPocket(true);
    return state.player->onBallInPocket(ball, pocketId);
}
TournamentGameLogicProcessor::Update TournamentGameLogicProcessor::onEndShot(State& state, bool clearedTable) const {
    Update update = state.player->onEndShot();
    state.challengeComplete = clearedTable;
    // Clearing the challenge with index 1 of 3 sets `challengeComplete` but not this; with index 2
    // both are set.
    state.gameIsComplete = clearedTable && state.isFinalChallenge();
    return update;
}

bool TournamentGameLogicProcessor::isValidPocket(const ShotSimResults& results, int pocketId) const {
    // Asks the player in the results' state, not the live one. That state must be a
    // TournamentGameState, or the cast throws.
    return dynamic_cast<const State&>(*results.gameState).player->isValidPocket(pocketId);
}

namespace {

// Whether every target ball went down, and no trap brought a new one.
bool isTableCleared(const ShotSimResults& results, const TournamentPoolPlayer& player) {
    const auto all = player.allBalls(), targets = player.targetBalls();
    // States belong to balls by index, so both lists need the same order; entries beyond the
    // shorter list are not looked at. One target still on the table is enough for false.
    for (std::size_t i = 0; i < std::min(all.size(), results.ballsStateAfterShot.size()); ++i)
        if (std::ranges::find(targets, all[i]) != targets.end() && !results.ballsStateAfterShot[i].isInPocket())
            return false;
    return true;
}

}  // namespace

TournamentSimResults TournamentGameLogicProcessor::processSimResults(const ShotSimResults& results,
                                                                     const PoolEngineManager& engine) const {
    // Pots go through the judge, because it also notes a potted cue ball in the state; the other
    // ball events go straight to the player.
    struct Events : ShotEvents {
        const Judge& judge;
        State& state;
        const PoolEngineManager& engine;
        std::vector<BallMechanicalData> newBalls;
        Events(const Judge& judge, State& state, const PoolEngineManager& engine)
            : judge(judge), state(state), engine(engine) {}

        void onBallHitBall(const PlayedBall& ball, const PlayedBall& hitBall, Vec3 contactPoint) override {
            state.player->onBallHitBall(ball, hitBall, contactPoint);
        }
        void onBallHitRail(const PoolBallPhysicsBody& ball, int railId) override {
            state.player->onBallHitRail(ball, railId);
        }
        void onBallInPocket(const PlayedBall& ball, int pocketId) override {
            judge.onBallInPocket(state, ball, pocketId);
        }
        void onBallJumpOutOfTable(const PoolBallPhysicsBody& ball) override {
            state.player->onBallJumpOutOfTable(ball);
        }
        void onTrapsSprung(const MiscForces& traps) override {
            springTraps(traps, *state.player, state.player->shotNumber, engine, newBalls);
        }
    };
    auto& state = dynamic_cast<State&>(*results.gameState);
    // Must precede `onStartShot`: from there on the events, the traps and the check for a cleared
    // table all work on `state.player`.
    state.player = std::dynamic_pointer_cast<TournamentPoolPlayer>(results.shotPlayer);
    Events events(*this, state, engine);
    onStartShot(state, results.preShotAimState.get());
    readShot(results, events);
    // A ball that a trap brought keeps the challenge open, even if all the targets that lay there
    // before went down.
    onEndShot(state, events.newBalls.empty() && isTableCleared(results, *state.player));
    using enum TournamentUserShotTakenAction::ShotResult;
    // `challengeComplete` is valid only after `onEndShot` has set it for this shot.
    return {state.challengeComplete ? OBJECTIVE_COMPLETE : CONTINUE_TURN, std::move(events.newBalls)};
}
