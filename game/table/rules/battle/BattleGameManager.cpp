/*
 * Leads a player through the stages of a battle: it sets the racks, hands physics contacts to the
 * rules, adds up points and drives screen, crowd and reports. onStageLoaded takes over the session
 * and saved totals, and onStageStartPlay builds the rules and the first rack. A shot then runs
 * through OnStartShot, the contact handlers and onEndShot, which may set the next rack before
 * endShot submits the result and opens the next turn. The rules hold the score of the rack, this
 * class the totals of the stage. The flag stageActive decides whether the screen is refreshed and
 * whether play goes on.
 */
#include "game/table/rules/battle/BattleGameManager.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/NumberText.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/ITavrixBattleDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/modes/IBattleGameUI.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/scoring/BallRoles.h"
#include "game/table/rules/scoring/ShotEvents.h"
#include "game/table/shot/ShotController.h"

namespace {

std::string text(const std::string& key) { return LocManager::instance()->translate("gameplay", key); }

// But for the progress.
BattleShotReport reportOf(const BattleGameLogic::ShotStats& shot) {
    // The caller adds the progress: a forecast one in foreseeReport, the real one in endShot.
    BattleShotReport report;
    report.score = shot.points;
    report.pocketedBalls = shot.targetBallsPocketed;
    report.fouled = shot.fouled;
    report.krellShot = shot.krellShot;
    report.targetHitCount = shot.targetHitCount;
    report.bullsEyeCount = shot.bullsEyeCount;
    report.shotStats = shot.getShotTakenActionShotStats();
    return report;
}

}  // namespace

// ---- the stage ----

void BattleGameManager::onStageLoaded(std::shared_ptr<const BattleMatchSession> session, SubmitScore submitScore) {
    // Cleared before anything else, so that a shot of the old stage that ends from here on stops
    // in onEndShot before its report.
    stageActive = false;
    getShotController()->stopShot();
    matchSession = std::move(session);
    submitScoreCB = std::move(submitScore);
    // This pointer also identifies the stage: the delayed change of racks in onEndShot compares it
    // to find out whether another stage has been loaded.
    started = matchSession->getLastBattleStageEvent<BattleStageStartedEvent>();
    currentStageConfig = matchSession->getStageConfig(started->stageIndex);
    // The totals start from zero unless the leaderboard already has a row for the player. One who
    // returns with 12 points after 4 attempts goes on from there.
    pointsThisStage = shotsTakenThisStage = 0;
    if (const auto& row = started->userLeaderboardRow) {
        pointsThisStage = row->points;
        shotsTakenThisStage = row->attemptsCount;
    }
    const PoolBattleClientProgress progress =
        started->userClientState ? *started->userClientState : PoolBattleClientProgress();
    currentBallGroupIndex = progress.currentBallGroupIndex;
    targetBallsPocketedThisStage = progress.pocketedBalls;
    consecutiveShotsMadeThisStage = progress.consecutiveShotsMade;

    prepareGameUI();
    stopListeningToBalls();
    getShotController()->disableShotControl();
    poolEngineManager->clearBalls(false);
    if (!isFirstStage()) switchCamera(false).done();
    poolEngineManager->initializePocketCongratulateTexts();
}

void BattleGameManager::onStageStartPlay() {
    stageEndTime = matchSession->getLastBattleStageEvent<BattleStageInputStartedEvent>()->inputEndTime;
    gameLogic = std::make_shared<BattleGameLogic>(currentStageConfig);
    const auto& progress = started->userClientState;
    // Without saved rack data a fresh rack of the current group is set. That is also how a
    // forecast whose rack was finished is taken up again, as foreseeReport then leaves the data
    // out.
    setupRack(progress ? progress->progressData.get() : nullptr);
    // Must be set before the calls below, since updateGameUI draws nothing while it is false.
    stageActive = true;
    getShotController()->setupGame(*physicsManager);

    // The rings have to exist before setStreak, which writes the streak and the pocket's worth on
    // them.
    if (currentStageConfig->sixBallManiaConfig()) poolEngineManager->initializePocketRings();
    setStreak(consecutiveShotsMadeThisStage);
    listenToBalls();
    // This runs for every stage that starts, so the earlier subscription is removed first to keep
    // just one.
    EventHub::instance()->unsubscribe<PeriodicPingEvent>(*this);
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const PeriodicPingEvent&) { updateGameUI(); });
    getShotController()->reset();
    replayManager.reset();
    gameUI->show();
    updateGameUI();
    giveTurnToPlayer();
    startNextShot(*gameUI, !isFirstStage());
    switchCamera(true).done();
}

void BattleGameManager::onStageStopPlay() {
    // A shot that still rolls isn't stopped here. Its points are still added, but onEndShot
    // returns before reporting it.
    if (driver) driver->onBeastModeToggle(false);
    poolEngineManager->destroyPocketRings();
    // Cleared before the text is set, or the next ping would write the clock over it.
    stageActive = false;
    gameUI->setTimerField(text("timesUp-imperative"));
    getShotController()->disableShotControl();
    gameUI->hideCueSlider();
    gameUI->disableButtons();
}

void BattleGameManager::stopGame() {
    SoloGameManager::stopGame();
    // Makes playNextShot do nothing and lets a shot that still ends tell the driver that the game
    // is over.
    currentGameState()->gameIsComplete = true;
    stopListeningToBalls();
    // The hub may already be gone when the game is torn down, so it is checked before use.
    if (EventHub::instanceValid()) EventHub::instance()->unsubscribe<PeriodicPingEvent>(*this);
}
void BattleGameManager::OnDisable() {
    stopGame();
    SoloGameManager::OnDisable();
}

Promise<> BattleGameManager::switchCamera(bool setCameraBasedOnClientSettings) {
    return setCameraBasedOnClientSettings ? poolEngineManager->setRelaventCamera()
                                          : PoolCameraManager::instance()->setActiveCameraSequence(true);
}

// ---- racks ----

// All players of a battle get the same variations.
std::shared_ptr<GameLayout> BattleGameManager::getLayout() const {
    const std::vector<std::string>& groups = currentStageConfig->ballGroups;
    if (groups.empty()) throw Exception("A stage of the battle has no balls");
    // The index grows without limit and wraps around here: with 3 groups, index 7 gives 7 % 3 = 1,
    // the second group.
    const std::string& group = groups[static_cast<std::size_t>(currentBallGroupIndex) % groups.size()];
    const BattleConfig& battle = *matchSession->battleConfig;
    const GameLayoutInfo* const info = battle.gameLayouts.find(group);
    if (!info) throw Exception("The battle has no layout " + group);
    // The seed comes from the battle's id, which its players share. Without an id a random number
    // takes its place, and the variations then differ from one set-up to the next.
    const std::string id = battle.id.empty() ? std::to_string(sharedRandom().range(INT32_MIN, INT32_MAX)) : battle.id;
    const auto layout = std::make_shared<GameLayout>(
        PoolUtils::alterAndRandomizeLayout(info->layout, physicsManager->clothSpace(), PoolUtils::getSeed(id)));
    layout->name = group;
    return layout;
}

void BattleGameManager::setupRack(const PoolBattleClientProgress::ProgressData* existingProgress) {
    poolEngineManager->clearBalls(false);
    Object* const ballGroup = poolEngineManager->setupBalls(getLayout(), false, false);
    // Needs the new balls on the table, so it follows setupBalls. The target balls passed on below
    // are known only after it.
    rules().start(*ballGroup, PoolBalls(), existingProgress, areRacked(PoolBalls()));
    setActiveBalls(rules().orderedTargetBalls);
}

bool BattleGameManager::isRackPlayed(const BattleChallengeContext& rack) const {
    // On a target stage any shot finishes the rack, whatever balls are left; nextBallGroupIndex
    // then decides whether the same group is set again.
    return rack.targetBallsRemaining() <= 0 || currentStageConfig->targetRingConfig();
}
int BattleGameManager::nextBallGroupIndex() const {
    const TargetChallengeStageConfig* const targets = currentStageConfig->targetRingConfig();
    // The shot just played is already counted. With 3 shots per group, shots 1 and 2 keep the
    // index and shot 3 moves it on by one; on other stages a finished rack always moves it.
    const bool isOver = !targets || shotsTakenThisStage % targets->safeShotsPerGroup() == 0;
    return currentBallGroupIndex + isOver;
}

// There are no rules until the first stage starts, and so no ball to aim at.
PoolBall* BattleGameManager::getBallToAimAt() const { return gameLogic ? rules().getNextTargetBall() : nullptr; }

PoolBattleClientProgress BattleGameManager::getClientProgress() const {
    PoolBattleClientProgress progress;
    progress.progressData = std::make_shared<PoolBattleClientProgress::ProgressData>();
    // A copy, so foreseeReport can rewrite the context without touching the live rack.
    progress.progressData->context = rules().challengeContext;
    for (const Ref<PoolBall>& ball : PoolBalls())
        progress.progressData->ballMechStates.push_back(ball->getBallMechanicalData());
    progress.pocketedBalls = targetBallsPocketedThisStage;
    progress.consecutiveShotsMade = consecutiveShotsMadeThisStage;
    progress.currentBallGroupIndex = currentBallGroupIndex;
    return progress;
}

// ---- shots ----

void BattleGameManager::OnStartShot(const Player& player) {
    SoloGameManager::OnStartShot(player);
    gameUI->hideCueSlider();
    gameUI->disableButtons();
    rules().onStartShot();
    // Pots change the run while the balls roll, so the value from before the shot is kept for
    // foreseeReport to start from.
    runBeforeShot = consecutiveShotsMadeThisStage;
    // Counted at the start and not at the end, because nextBallGroupIndex relies on the current
    // shot being included, in a forecast too.
    ++shotsTakenThisStage;
    updateGameUI();
}
void BattleGameManager::onShotSimResultsEvent(const ShotSimResults& results) {
    if (gameLogic) rules().onShotSimResultsEvent(results);
}

// Without `progressData` he goes on with a fresh rack of the group.
BattleShotReport BattleGameManager::foreseeReport(const ShotSimResults& results) const {
    // The live totals may already hold part of the rolling shot. That part is taken out and the
    // whole simulated shot put in: with 5 balls pocketed, 1 of them in this shot, and 2 in the
    // simulation, the result is 5 - 1 + 2 = 6.
    PoolBattleClientProgress progress = getClientProgress();
    BattleChallengeContext& rack = progress.progressData->context;
    progress.pocketedBalls -= rack.currentShot().targetBallsPocketed;  // what has dropped until now
    progress.consecutiveShotsMade = runBeforeShot;
    // The forecast replaces the last shot in the copied rack, so that isRackPlayed below counts
    // the balls left after it.
    const BattleGameLogic::ShotStats shot = rack.currentShot() =
        rules().foresee(results, progress.consecutiveShotsMade);
    progress.pocketedBalls += shot.targetBallsPocketed;
    progress.progressData->ballMechStates = results.ballsStateAfterShot;
    if (isRackPlayed(rack)) {
        progress.currentBallGroupIndex = nextBallGroupIndex();
        progress.progressData = nullptr;
    }
    BattleShotReport report = reportOf(shot);
    report.clientProgress = std::move(progress);
    return report;
}

void BattleGameManager::onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) {
    // The points may be negative here, as an explosion costs some.
    onEarningPoints(rules().onBallHitBall(PlayedBall::onTable(ball), PlayedBall::onTable(hitBall)));
    playDeadBallEffectIfNecessary(*ball.poolBall, *hitBall.poolBall, contactPoint);
}
void BattleGameManager::onBallHitRail(BallListener& ball, int railId) { rules().onBallHitRail(ball.body(), railId); }

void BattleGameManager::onBallHitPocket(BallListener& ball, PocketListener& pocket) {
    const PlayedBall played = PlayedBall::onTable(ball);
    // The rules change the run through the reference. They also record the pot, which is why the
    // recorder can be used for the crowd and the praise afterwards.
    const int points = rules().onBallInPocket(played, pocket.id, consecutiveShotsMadeThisStage);
    const BallCollisionEventRecorder& shot = *currentGameState()->ballCollisionEventRecorder();
    EffectsController* const crowd = effects();
    if (crowd && !currentStageConfig->targetRingConfig()) crowd->playCrowdReaction(ball, pocket.id, shot);
    if (ball.poolBall->isCueBall()) {
        // The rules have already set the run to 0; this call brings the rings, the driver and the
        // screen in line.
        setStreak(0);
    } else {
        poolEngineManager->onBallSunk(*ball.poolBall, RuzuDuzuPlayer::currentPlayer());
    }
    if (played.isTargetBall()) {
        // Only target balls add to the stage's count; nothing balls and the cue ball leave it as
        // it is.
        ++targetBallsPocketedThisStage;
        setStreak(consecutiveShotsMadeThisStage);
        setActiveBalls(rules().orderedTargetBalls);
    }
    onEarningPoints(points);
    praisePot(ball, pocket, shot);
}

void BattleGameManager::onEndShot() {
    std::vector<BattleGameLogic::RingHit> hits;
    // Adds only what the resting balls earned, since the points of contacts and pots were added as
    // they came.
    onEarningPoints(rules().onEndShot(hits));
    const BattleChallengeContext::ShotStats& shot = rules().challengeContext.currentShot();
    // A shot that pocketed neither a target ball nor a nothing ball ends the run.
    if (!shot.isASuccessfulShot()) setStreak(0);
    if (currentGameState()->gameIsComplete) return PoolEngineManager::tavrixDriver()->gameIsOver();
    if (!stageActive) return;
    playEndShotCrowdReaction(hits);

    // Copied now, because setupRack replaces the context that the shot's reference points into.
    BattleShotReport report = reportOf(shot);
    // A rack with target balls left goes on at once; only a finished one waits for the delay
    // below.
    if (!isRackPlayed(rules().challengeContext)) return endShot(std::move(report));
    const Player player = RuzuDuzuPlayer::mainPlayer();
    player->myTurn = false;  // a strike would roll on into the next rack
    poolEngineManager->waitFor(DELAY_BEFORE_SETTING_NEXT_RACK).done(*this, [this, report, player, stage = started] {
        if (stage != started) return;  // the next stage has been loaded meanwhile
        // The order matters: getLayout reads the new index, and endShot saves the progress, which
        // must already describe the new rack.
        currentBallGroupIndex = nextBallGroupIndex();
        setupRack(nullptr);
        player->myTurn = true;
        endShot(report);
    });
}

void BattleGameManager::endShot(BattleShotReport report) {
    report.clientProgress = getClientProgress();
    if (submitScoreCB) submitScoreCB(report);
    // A stage that stopped during the delay still gets its report, but no further shot is opened.
    if (!stageActive) return;
    CallOnEndShot(RuzuDuzuPlayer::mainPlayer());
    startNextShot(*gameUI, true);
}

// ---- score and screen ----

void BattleGameManager::onEarningPoints(int points) {
    // Many contacts earn nothing, and they shouldn't cause a redraw.
    if (!points) return;
    pointsThisStage += points;
    updateGameUI();
}

void BattleGameManager::setStreak(int streak) {
    // The run is stored first, as updateGameUI at the end reads it from there.
    consecutiveShotsMadeThisStage = streak;
    const SixBallManiaStageConfig* const mania = currentStageConfig->sixBallManiaConfig();
    // The mode is switched on from the threshold itself: with a threshold of 5, a run of 4 leaves
    // it off and 5 turns it on. A lower run switches it off again.
    if (mania && driver) driver->onBeastModeToggle(streak >= mania->beastModeStreak);
    for (const Ref<PocketRingController>& ring : poolEngineManager->pocketRings) {
        ring->setStreakNumber(streak);
        // Shows what the next ball into this pocket would earn, using the same function that
        // scores it.
        ring->updatePocketPoints(rules().getSixBallManiaPocketPoints(ring->pocketListener->id, streak));
    }
    updateGameUI();
}

void BattleGameManager::prepareGameUI() {
    const SixBallManiaStageConfig* const mania = currentStageConfig->sixBallManiaConfig();
    gameUI->setStreakVisible(mania);
    if (mania) gameUI->setBeastModeStreak(mania->beastModeStreak);
    // These zeros stand until the stage starts and updateGameUI draws the real totals, which may
    // be those of a resumed stage.
    gameUI->setStreak(0, true);
    gameUI->setPointsLabel(text(currentStageConfig->isSixBallConfig() ? "ballsSunk" : "points"));
    gameUI->setPointsValue(0, true);
    gameUI->setTimerField(text("getReady-imperative"));
}

void BattleGameManager::updateGameUI() {
    if (!stageActive) return;
    if (currentStageConfig->sixBallManiaConfig()) gameUI->setStreak(consecutiveShotsMadeThisStage, false);
    gameUI->setPointsValue(pointsThisStage, false);
    // Held at zero once the end has passed, so the clock never shows a negative time. With 125
    // seconds left it reads 02:05.
    const Duration left = std::max(stageEndTime - TimeUtil::now(), Duration::zero());
    gameUI->setTimerField(formatText("{0:00}:{1:00}", left.wholeMinutes(), left.seconds()));
}

void BattleGameManager::onPassingCutLine(bool overCutLine) {
    // There may be no effects controller; the crowd then stays silent.
    EffectsController* const crowd = effects();
    if (!crowd) return;
    overCutLine ? crowd->playGoodCrowdReaction() : crowd->playBadCrowdReaction();
}

void BattleGameManager::playEndShotCrowdReaction(const std::vector<BattleGameLogic::RingHit>& hits) {
    EffectsController* const crowd = effects();
    if (!crowd) return;
    if (!currentStageConfig->targetRingConfig()) {
        // Without targets the reaction depends on the player and not on the hits.
        crowd->playEndShotSoundEffects(*RuzuDuzuPlayer::mainPlayer());
    } else if (std::ranges::any_of(hits, [](const auto& hit) { return hit.ringIndex == 0; })) {
        crowd->playGreatCrowdReaction();
    } else if (std::ranges::any_of(hits, [](const auto& hit) { return hit.ringIndex < hit.ringCount - 1; })) {
        crowd->playGoodCrowdReaction();
    } else {
        crowd->playPoliteCrowdReaction();
    }
}
