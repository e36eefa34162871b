/*
 * Runs tournament challenges on the live table: it lays out the balls, readies the player and the
 * pocket rings, and turns ball events into score and visible effects. Handlers pass each event to
 * the shared player, directly or through the rules' processor, and the update that comes back
 * decides which text, ring or driver call follows. Texts gather as promises during the shot.
 * OnEndShot waits for them before finishShot closes the score and, after the last challenge, ends
 * the game.
 */
#include "game/table/rules/tournament/TournamentGameManager.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "game/core/text/LocManager.h"
#include "game/table/driver/ITavrixTournamentDriver.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/shot/ShotController.h"

using Reason = TournamentScoreUpdate::Reason;

namespace {

// Each use tests the result first, so without such a driver the score reports are simply left out.
ITavrixTournamentDriver* driver() { return PoolEngineManager::tavGameModeDriver<ITavrixTournamentDriver>(); }

GenericTextEffectAnim animationOf(const TournamentPoints& points, GenericTextEffectAnim whenGood) {
    // Zero counts as bad: 0 and -10 give NEGATIVE, 1 gives `whenGood`.
    return points.value < 1 ? GenericTextEffectAnim::NEGATIVE : whenGood;
}

}  // namespace

// This and the next cast throw on a mismatch, so the manager works only with a TournamentGameLogic
// and a tournament adapter.
TournamentGameLogic& TournamentGameManager::rules() const { return dynamic_cast<TournamentGameLogic&>(*gameLogic); }
TournamentPoolEngineManagerAdapter& TournamentGameManager::table() const {
    return dynamic_cast<TournamentPoolEngineManagerAdapter&>(*poolEngineManager);
}
bool TournamentGameManager::isForPoints() const {
    // False as well before the first challenge has set a config. A standard config shows praise
    // for pots instead of points and ring values.
    const auto& config = TournamentGameLogic::gameState()->currentChallengeConfig;
    return config && !config->isStandardConfig();
}

// ---- challenges ----

void TournamentGameManager::start() {
    listenToBalls();
    listenToTraps();
    giveTurnToPlayer();
}

void TournamentGameManager::startChallenge(Config config, const GameLayout& layout, const EndState* endState) {
    // Comes first, since the balls are about to be replaced.
    getShotController()->stopShot();
    const int seed = sharedRandom().range(INT32_MIN, INT32_MAX);
    const auto varied =
        std::make_shared<GameLayout>(PoolUtils::alterAndRandomizeLayout(layout, physicsManager->clothSpace(), seed));
    table().setupBalls(varied, false, false);
    table().initializePocketCongratulateTexts();
    table().initializePocketTextEffects();
    // Needs the balls that `setupBalls` has just laid out, and takes the varied layout, so the
    // pocket rules read later belong to what is on the table.
    rules().onStartChallenge(std::move(config), PoolBalls(), varied);
    // The saved state goes on top of the fresh setup. It has to follow `onStartChallenge`, whose
    // reset of the player would otherwise undo it.
    if (endState) {
        table().resumeInProgressChallenge(*endState);
        rules().resumeChallenge(*endState);
    }
    // After a possible resume, so that the rings are set from the streak the scorer then has.
    setupPocketRings();
    if (endState && driver()) driver()->onResumingChallenge(scorer());
    CallOnSetActiveBallsIds(RuzuDuzuPlayer::mainPlayer());
    table().disableCallPocketVisuals(-1);
}
void TournamentGameManager::stopChallenge() { table().destroyPocketRings(); }

void TournamentGameManager::setupPocketRings() {
    if (isForPoints())
        setPocketRingsStreak(scorer().streak);
    else
        table().disableAllPocketRings();
    table().validatePockets(scorer());
}

// A pocket that died in this challenge keeps its ring.
void TournamentGameManager::setPocketRingsStreak(int streak) {
    const auto state = TournamentGameLogic::gameState();
    const auto& layoutRules = state->gameLayout->challengeMetaInfo;
    // Null if the layout names no pockets. Null and an empty list both mean that every ring is
    // updated.
    const auto* const pockets = layoutRules && layoutRules->validPocketIds ? &*layoutRules->validPocketIds : nullptr;
    for (const Ref<PocketRingController>& ring : table().pocketRings) {
        const int pocketId = ring->pocketListener->id;
        // With pockets 1 and 4 listed, only their rings change; the others stay as they are.
        if (pockets && !pockets->empty() && std::ranges::find(*pockets, pocketId) == pockets->end()) continue;
        ring->setStreakNumber(streak);
        // Relies on a config being set, which holds because callers get here only after
        // `isForPoints` was true.
        ring->updatePocketPoints(state->currentChallengeConfig->getPocketPoints(pocketId, streak));
    }
}

// ---- shots ----

std::vector<NoStopForce> TournamentGameManager::getMiscForces(const RuzuDuzuPlayer&) const { return scorer().traps; }

void TournamentGameManager::OnStartShot(const Player& player) {
    SoloGameManager::OnStartShot(player);
    onUpdatingPlayerScore(rules().tournamentGameLogicProcessor.onStartShot(
        *TournamentGameLogic::gameState(), getShotController()->aimStateBeforeShot().get()));
}

void TournamentGameManager::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
    const Update update = scorer().onBallHitBall(PlayedBall::onTable(ball), PlayedBall::onTable(hitBall), contactPoint);
    // An empty update means that this contact has nothing to show.
    if (!update) return;
    // Stands before the split by mode, so the effect plays with and without points.
    if (update->reason == Reason::HIT_EXPLODING_BALL) playDeadBallEffect(update->collisionContactPoint);
    if (!isForPoints()) {
        if (driver()) driver()->onUpdatingScoreUpdate(*update);
        return;
    }
    // Comes before the test for points, because a contact can change the streak and score nothing.
    if (update->streakUpdated) setPocketRingsStreak(scorer().streak);
    if (!update->points.value) return;
    const auto animation = animationOf(update->points, GenericTextEffectAnim::EXCITING);
    // Kept so that the end of the shot can wait for the text.
    pocketEffectAnimPromises.push_back(table().playGenericTextEffect(textOf(update->points), contactPoint, animation));
}
void TournamentGameManager::onBallHitRail(BallListener& ball, int railId) {
    // The scorer only takes note of rails; nothing is shown or reported.
    scorer().onBallHitRail(ball.body(), railId);
}
void TournamentGameManager::onBallJumpOutOfTable(BallListener& ball) {
    onUpdatingPlayerScore(scorer().onBallJumpOutOfTable(ball.body()));
}

void TournamentGameManager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    // Judged before `onBallSunk`, so the scorer gets the ball as it was when it met the pocket.
    const Update update = rules().tournamentGameLogicProcessor.onBallInPocket(*TournamentGameLogic::gameState(),
                                                                              PlayedBall::onTable(ball), pocket.id);
    table().onBallSunk(*ball.poolBall, RuzuDuzuPlayer::mainPlayer());
    if (!isForPoints()) {
        praisePot(ball, pocket, scorer().currentShotStats->ballCollisionEventRecorder);
        onUpdatingPlayerScore(update);
    } else if (update) {
        if (update->streakUpdated) setPocketRingsStreak(scorer().streak);
        // The points and all bonuses of this pot count as one promise.
        pocketEffectAnimPromises.push_back(showPocketPoints(&pocket, *update).toPromise());
    }
}

void TournamentGameManager::OnEndShot(const Player& player, const MessageInfo* /*messageInfo*/) {
    // The exchange empties the member, so texts of the next shot gather in a list of their own.
    // `player` is captured by copy, as the callback may run after this call has returned.
    allSettled(std::exchange(pocketEffectAnimPromises, {})).done(*this, [this, player] { finishShot(player); });
}
void TournamentGameManager::finishShot(const Player& player) {
    if (!scorer().currentShotStats) return;  // a new attempt has begun meanwhile
    // Has to run before the test of `gameIsComplete` below, which it sets.
    onUpdatingPlayerScore(rules().onEndShot());
    table().validatePockets(scorer());
    SoloGameManager::OnEndShot(player, nullptr);
    // After an earlier challenge the game goes on, and the same manager can start the next one.
    if (!currentGameState()->gameIsComplete) return;
    stopGame();
    PoolEngineManager::tavrixDriver()->gameIsOver();
}

// ---- what is seen of the score ----

void TournamentGameManager::onUpdatingPlayerScore(const Update& update) {
    // The update only tells that something changed; the driver gets the whole scorer.
    if (update && driver()) driver()->onUpdatingPlayerScore(scorer());
}

std::string TournamentGameManager::textOf(const TournamentPoints& points) {
    static constexpr const char* kinds[] = {"bonus.carom", "bonus.combo", "bonus.kick", "bonus.bank", "bonus.streak"};
    // `to_string` brings the minus itself and zero has no sign: 40 gives "+40", 0 gives "0", -10
    // gives "-10".
    const std::string value = (points.value > 0 ? "+" : "") + std::to_string(points.value);
    const auto kind = static_cast<int>(points.type);  // 0: an ordinary pot
    // Type 1 is the first entry, so `kinds` must keep the order of the enum. Type 2 with 40 points
    // gives "+40 " and the text for gameplay.bonus.combo.
    return kind == 0 ? value : value + " " + localized(std::string("gameplay.") + kinds[kind - 1]);
}

Task<> TournamentGameManager::showPocketPoints(Ref<PocketListener> pocket, TournamentScoreUpdate update) {
    // Kept in the coroutine's frame, so no member of the manager is read after a wait. `pocket`
    // and `update` are taken by value for the same reason: the caller has returned by then.
    const Ref<PoolEngineManager> engine = poolEngineManager;
    const auto show = [&](const TournamentPoints& points, GenericTextEffectAnim whenGood) {
        return engine->playPocketTextEffect(*pocket, textOf(points), animationOf(points, whenGood));
    };
    // Texts follow one another: 10 points with two bonuses make three. With 0 points the bonuses
    // start at once.
    if (update.points.value) co_await show(update.points, GenericTextEffectAnim::DEFAULT);
    for (const TournamentPoints& bonus : update.bonusPoints) {
        // Tested anew before each bonus, since the table or the pocket may have gone during the
        // wait.
        if (!engine || !pocket) co_return;
        co_await show(bonus, GenericTextEffectAnim::EXCITING);
    }
}
