/*
 * Runs an attempt at a challenge from loading to the result popup. Loading fetches the ball layout
 * and builds the engine, and `startChallenge()` then restores the saved progress or begins anew.
 * Each shot's simulated outcome goes to the campaign service at once, before the balls have come
 * to rest on screen. From there a shot can be rewound, the attempt retried or forfeited from the
 * pause menu, or the game ends in `gameIsOver()`. `gameFinished` shuts off aiming, the back button
 * and the saving of the clock while an attempt is being closed or replaced.
 */
#include "game/features/campaign/driver/CampaignChallengeGameModeController.h"

#include "engine/preferences/Preferences.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/campaign/api/CampaignAnalytics.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/ChallengeExpressionEvaluator.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/campaign/driver/ChallengePoolGameUIController.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/campaign/widgets/CampaignRewardsProcessor.h"
#include "game/flow/FlowManager.h"
#include "game/flow/GameSoundManager.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/ui/framework/Dialogs.h"

namespace {

constexpr float secondsBeforeEquipAnimation = 2.5f, secondsBeforeHudReturns = 0.4f;
// Shared by forfeiting, starting and completing an attempt; a rewind has a lock key of its own.
constexpr const char* CHALLENGE_LOCK = "CHALLENGE_LOCK";

CurrencyPrice priceOf(int amount, CurrencyType currency) { return {static_cast<float>(amount), currency}; }

Promise<> apologize() { return tellPlayer("common.something-went-wrong", "common.alert"); }

// Counts the stars in order and stops at the first rule that isn't met. With rules 1 and 3 met but
// not rule 2, the result is 1.
int starsMetSoFar(const ChallengeContext& context) {
    const CampaignChallengeConfig::Rules& rules = context.challengeRules;
    int stars = 0;
    for (const std::string& rule : {rules.star1Rule, rules.star2Rule, rules.star3Rule}) {
        if (!ChallengeExpressionEvaluator::didMeetRequirement(rule, context)) break;
        ++stars;
    }
    return stars;
}

}  // namespace

void CampaignChallengeGameModeController::describe(TypeDescription<CampaignChallengeGameModeController>& type) {
    type.name("CampaignChallengeGameModeController").base<ChallengeTableDriver>();
}

// ---- coming and going ----

void CampaignChallengeGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Has to come before the loading starts, since `fetchLayoutAndLoadMode()` reads the layout's
    // name from `config`.
    config = loadData<LoadData>().config;
    loadAfter(fetchLayoutAndLoadMode(), loadPromise,
              [=, this] { ChallengeTableDriver::beginLoad(loadPromise, data, restoreState); });
}

Task<> CampaignChallengeGameModeController::fetchLayoutAndLoadMode() {
    const std::optional<GameLayout> layout =
        co_await whileHere(campaignService().getLayout(config.rules.ballGroupPrefab));
    // Stops before any scene is loaded, as the engine can't be configured without a layout.
    if (!layout) throw Exception("There is no layout " + config.rules.ballGroupPrefab);
    co_await loadScenes();
    const auto table = std::make_shared<ChallengeAdapterConfig>(playScene());
    table->rules = config.rules;
    table->layout = std::make_shared<GameLayout>(*layout);
    table->gameUI = gameUI.get();
    auto* const engine = co_await loadAndInitGameEngine<ChallengePoolEngineManagerAdapter>(table);
    // The cast to a reference throws on a manager of another kind instead of leaving a null
    // pointer. The engine's manager is only pointed to here, not owned.
    challengeGameManager = &dynamic_cast<ChallengeGameManager&>(*engine->ruzuDuzuGameManager);
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
    gameUI->init(*challengeGameManager, config);

    initCueBallSystem(*engine);
    followSelectedCueBall();
}

void CampaignChallengeGameModeController::didShow() {
    ChallengeTableDriver::didShow();
    playSceneAudio();
    startChallenge().forget();
}

Task<> CampaignChallengeGameModeController::startChallenge() {
    // The progress comes from the service and a possibly later clock from the device. Both are
    // merged before the manager starts the game.
    const auto active = campaignService().getActiveChallenge();
    std::optional<CampaignActiveChallenge::ProgressData> saved = active ? active->progressData : std::nullopt;
    const float elapsed = preferences().getFloat(getElapsedTimePlayerPrefKey());
    // The device's clock counts only when it is ahead of the saved one, so leaving and returning
    // doesn't win back time. It is capped one second below the limit: with a limit of 60, a saved
    // 25 and a stored 40 give 40, while a stored 75 gives 59. In all other cases the stored value
    // is dropped.
    if (saved && config.rules.isTimedEvent() && elapsed > saved->context.elapsedTimeTaken)
        saved->context.elapsedTimeTaken = std::min(elapsed, static_cast<float>(config.rules.timeLimit - 1));
    else
        forgetElapsedTime();
    renewCueBall(active ? active->consumedCueBallId : "");
    co_await whileHere(challengeGameManager->startChallenge(saved ? &*saved : nullptr));

    // The balls alone don't tell of a foul: what the last shot decided stands.
    CampaignChallengeGameState& state = *ChallengeGameLogic::gameState();
    // The presence of a star count marks the attempt as decided, even when the count is 0. Then 2
    // ends the state as won with two stars, and 0 ends it as lost by a foul, whatever the actual
    // cause of the loss was.
    if (active && active->starsEarned)
        state.end(*active->starsEarned > 0 ? wonWith(*active->starsEarned) : ChallengeOverReason::lostDueToFoul);
    // Also catches a restored state that already fulfils or breaks the rules without a star count.
    // A finished game goes straight to its completion, without the HUD or the equip animation.
    challengeGameManager->challengeLogic().challengeGameLogicProcessor.evaluateChallengeOver(state);
    if (state.isOver()) co_return challengeGameManager->challengeComplete();

    gameUI->show();
    co_await waitFor(secondsBeforeEquipAnimation);
    cueBallSystem->playFirstCueBallEquipAnim(false);
    // Set only after the first equip animation has been started, so that the cue ball chosen
    // during the start doesn't count as a change.
    animatesCueBallChanges = true;
}

void CampaignChallengeGameModeController::beginUnload(ViewPromise unloadPromise) {
    // Goes before the base class's unloading, because the clock is read from the table's manager.
    saveElapsedTime();
    ChallengeTableDriver::beginUnload(std::move(unloadPromise));
}

void CampaignChallengeGameModeController::quit() { leaveTo(TemplatePaths::CampaignHomeScreen); }

// ---- the clock, which the device keeps between the saves ----

std::string CampaignChallengeGameModeController::getElapsedTimePlayerPrefKey() const {
    // The key depends on the attempt that is active now: user "u1" with attempt "a7" gives
    // "u1.a7", and without an attempt "u1.". Whoever deletes the stored clock must therefore do so
    // before the service ends or replaces the attempt.
    const auto active = campaignService().getActiveChallenge();
    return user->id + "." + (active ? active->id : "");
}

void CampaignChallengeGameModeController::saveElapsedTime() {
    // This can be called before the manager exists or when the service is no longer registered, so
    // both are checked before they are used. A finished game must not write back the clock that
    // was just forgotten.
    if (!challengeGameManager || gameFinished || !ServiceLocator::safeGetService<CampaignServiceApi>()) return;
    if (!config.rules.isTimedEvent() || !campaignService().getActiveChallenge()) return;
    preferences().setFloat(getElapsedTimePlayerPrefKey(), context().elapsedTimeTaken);
    preferences().save();
}

void CampaignChallengeGameModeController::forgetElapsedTime() {
    preferences().deleteKey(getElapsedTimePlayerPrefKey());
    preferences().save();
}

// ---- a shot ----

void CampaignChallengeGameModeController::onAimChange(Vec3) {
    // Aiming before the first shot neither charges the cue ball nor starts the clock; the first
    // shot itself does that through `onStartShot()`.
    if (!gameFinished && context().shotsTaken() > 0) sendAimOrCueBallUpdated();
}

void CampaignChallengeGameModeController::onStartShot(const Player& player) {
    // Reset before anything else, so that a rewind is refused until this shot's own result has
    // been sent.
    isShotSaved = isLastShot = false;
    ChallengeTableDriver::onStartShot(player);
    sendAimOrCueBallUpdated();
}

void CampaignChallengeGameModeController::sendAimOrCueBallUpdated() {
    if (!campaignService().getActiveChallenge()) return;
    // The charge is tried on every call, even when the clock is running. If it reports true, the
    // clock isn't resumed here.
    if (!chargeCueBall() && !context().isTimeRunning()) context().resumeElapsedTime();
}

void CampaignChallengeGameModeController::onCueBallDeducted(const CueBallSystem::CueBall& cueBall) {
    campaignService().aimOrCueBallUpdated(cueBall->cueBallId).done();
    GameAnalyticsUtils::sendAnalyticsConsumeUseCountEvent(AnalyticsMode::CAMPAIGN_CHALLENGE,
                                                          cueBallSystem->consumedViaShot);
}

void CampaignChallengeGameModeController::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    // The rules have to judge the shot first, since the stars, the statistics and `isLastShot`
    // below are all read from the judged state.
    challengeGameManager->challengeLogic().challengeGameLogicProcessor.processSimResults(*results);
    auto& state = dynamic_cast<CampaignChallengeGameState&>(*results->gameState);
    EventBusRef::instance()->eventBus().publish(PoolCampaignUserShotEvent{results});
    // The simulated length of the shot is added to the clock before saving: 20 seconds and a shot
    // of 6.5 are saved as 26.5.
    state.challengeContext.elapsedTimeTaken += static_cast<float>(results->shotResults.back()->timeElapsed);

    // An empty value means that the attempt goes on, while a number, zero included, means that it
    // is decided.
    const auto stars = state.isOver() ? std::optional(starsOf(state.challengeOverReason())) : std::nullopt;
    campaignService()
        .saveActiveChallengeProgress({state.challengeContext, results->ballsStateAfterShot}, stars,
                                     getGameplayStats(state), equippedCueBallId())
        .done();
    // Set once the save has been sent, without waiting for the answer.
    isShotSaved = true;
    isLastShot = state.isOver();
    // The result is known while the balls still roll, so the exit is barred already;
    // `resetAfterRewind()` opens it again.
    if (isLastShot) gameUI->disableExitButton();
    GameAnalyticsUtils::sendAnalyticsCampaignEndOfShotData(*results);
}

// The scratch and foul flags come from the outcome of the attempt, but the counts come from the
// latest shot alone, so a save reports one shot and not a running total.
GameplayStats CampaignChallengeGameModeController::getGameplayStats(const CampaignChallengeGameState& state) {
    GameplayStats stats;
    stats.scratches = state.challengeOverReason() == ChallengeOverReason::lostDueToScratch;
    stats.fouls = state.challengeOverReason() == ChallengeOverReason::lostDueToFoul;
    // Before the first shot there is no last element to read, so the counts keep their defaults.
    if (state.challengeContext.shotStats.empty()) return stats;
    const ShotStats& shot = state.challengeContext.shotStats.back();
    stats.ballsPocketed = static_cast<int>(shot.targetBallsPocketedIds.size());
    stats.bankShots = shot.bank;
    stats.kickShots = shot.kick;
    stats.comboShots = shot.combo;
    stats.caromShots = shot.carom;
    stats.krellShots = shot.krellShot;
    return stats;
}

// ---- what is paid ----

// He may go and buy what he lacks; the table is seen from above meanwhile.
Task<bool> CampaignChallengeGameModeController::canPay(CurrencyPrice fee) {
    if (!FlowManager::getCurrencyInNeed({fee}).empty())
        PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    try {
        co_await whileHere(FlowManager::instance()->attemptDeductCurrency({fee}));
    } catch (const NonFatalException&) {
        // Only a `NonFatalException` is taken as an unpaid fee; others pass on to the caller.
        co_return false;
    }
    co_return true;
}

Task<bool> CampaignChallengeGameModeController::succeeds(Promise<> command, const char* lockKey) {
    // The lock lives in the coroutine's frame and is released however the wait ends. The command
    // was already issued by the caller when its promise was passed in.
    const InputLock lock = lockInput(lockKey);
    co_return co_await command.then(
        whileRunning(), [] { return true; },
        [](std::exception_ptr failure) {
            // A failure is reported here and turned into false, so that callers need only choose
            // what to do next.
            CrashManager::sendHandledCrashReport(failure);
            return false;
        });
}

Task<> CampaignChallengeGameModeController::rewind() {
    // `holdRewindWindow()` comes last because it changes state: it claims the rewind and stops the
    // countdown. From here on, each path must either rewind or release the window.
    if (!isShotSaved || !holdRewindWindow()) co_return;
    const CurrencyPrice fee = priceOf(config.rewindCost, CurrencyType::Premium);
    if (!co_await canPay(fee)) {
        // Costs one second, so a clock at 30 goes on from 31, and the window is then opened again
        // below.
        context().elapsedTimeTaken += 1;  // time to think isn't free
    } else if (co_await succeeds(campaignService().consumeRewind(), consumeRewindLockKey)) {
        GameAnalyticsUtils::sendAnalyticsCurrencyFlow({fee}, AnalyticsWord::CHALLENGE_REWIND,
                                                      AnalyticsMode::CAMPAIGN_CHALLENGE);
        // Returns without releasing the window, since the rewind is still in progress and the
        // manager carries it on.
        co_return rewindLastShot();
    } else {
        co_await whileHere(apologize());
    }
    releaseRewindWindow();
}

// `attempt` is the one that he leaves.
Task<> CampaignChallengeGameModeController::retryChallenge(const char* result,
                                                           std::shared_ptr<const CampaignActiveChallenge> attempt,
                                                           bool wasTimeRunning) {
    const CurrencyPrice fee = priceOf(config.replayTicketFee, CurrencyType::Tickets);
    if (!co_await canPay(fee)) {
        // Undoes the pause made by the menu, but only if the clock was running when it opened. A
        // retry from the result popup passes false.
        if (wasTimeRunning) context().resumeElapsedTime();
        co_return;
    }
    // The end of the old attempt is reported before the service replaces it.
    GameAnalyticsUtils::sendAnalyticsChallengeEvent(false, config, result, attempt);
    closePopups();
    dropShot();
    gameUI->hide();
    challengeGameManager->stopGame();
    // Keeps the back button, aiming and `gameIsOver()` from acting on the old table while the
    // service is being asked.
    gameFinished = true;
    // Must precede the forfeit, as the key is built from the active attempt's id.
    forgetElapsedTime();
    // The new attempt is requested only after the old one has been forfeited: `||` stops at the
    // first failure. Either failure leads back to the home screen.
    if (!co_await succeeds(campaignService().forfeitChallenge(), CHALLENGE_LOCK) ||
        !co_await succeeds(campaignService().playChallenge(config.id), CHALLENGE_LOCK)) {
        co_await whileHere(apologize());
        co_return quit();
    }
    GameAnalyticsUtils::sendAnalyticsCurrencyFlow({fee}, AnalyticsWord::CHALLENGE_REPLAY,
                                                  AnalyticsMode::CAMPAIGN_CHALLENGE);
    GameAnalyticsUtils::sendAnalyticsChallengeEvent(true, config, result);
    // Only now is there a new attempt for the table to act on, so input counts again before the
    // restart.
    gameFinished = false;
    renewCueBall();
    playSceneAudio();
    co_await whileHere(restartChallenge());
    co_await waitFor(secondsBeforeHudReturns);
    gameUI->show();
}

// ---- the pause menu ----

Promise<> CampaignChallengeGameModeController::onBackButton() {
    // Once the game is finished the button does nothing, but the caller still gets a resolved
    // promise.
    if (!gameFinished) openPauseMenu();
    return Promise<>::resolved();
}

bool CampaignChallengeGameModeController::isDecided() const {
    // The result of the last shot was fixed when it was simulated, so it counts even if its balls
    // are still rolling.
    if (isLastShot && canTakeShotBack()) return true;
    // On a copy: a last shot that still rolls isn't lost yet.
    const auto copy = ChallengeGameLogic::gameState()->clone();
    auto& state = dynamic_cast<CampaignChallengeGameState&>(*copy);
    challengeGameManager->challengeLogic().challengeGameLogicProcessor.evaluateChallengeOver(state);
    return state.isOver();
}

// The clock goes on with his next aim. What is decided has its result behind the menu, with a retry of its own.
void CampaignChallengeGameModeController::openPauseMenu() {
    // The earlier state of the clock is captured for the retry, which restores it if the fee isn't
    // paid.
    const bool wasTimeRunning = pauseClock();
    openModal(TemplatePaths::InGamePauseMenu,
              InGamePauseMenuUIController::LoadData{
                  .ForfeitAction = [this] { forfeit().forget(); },
                  .RetryAction =
                      [this, wasTimeRunning] {
                          // Asked again at the press and not when the menu opens, because the
                          // rolling balls may have decided the game meanwhile.
                          if (isDecided()) return;
                          retryChallenge("retry", campaignService().getActiveChallenge(), wasTimeRunning).forget();
                      },
                  .RulesAction = [this] { showObjectivesModal(); },
                  .TicketCost = config.replayTicketFee});
}

void CampaignChallengeGameModeController::showObjectivesModal() {
    openModal(TemplatePaths::CampaignObjectivesModal, ChallengeObjectivesLoadData{config, starsMetSoFar(context())});
}

Task<> CampaignChallengeGameModeController::forfeit() {
    if (isDecided()) co_return tellPlayer("gameplay-alert.cannot-forfeit-completed-game", "common.alert").done();
    GameAnalyticsUtils::sendAnalyticsChallengeEvent(false, config, AnalyticsWord::FORFEIT);
    // Deleted while the attempt is still active and its key can still be built.
    forgetElapsedTime();
    if (co_await succeeds(campaignService().forfeitChallenge(), CHALLENGE_LOCK))
        quit();
    else
        apologize().done();
}

// ---- the end ----

void CampaignChallengeGameModeController::gameIsOver() {
    // The exchange lets only the first call through, so the completion is processed once even if
    // the end is announced twice.
    if (std::exchange(gameFinished, true)) return;
    // Ends the rewind countdown first, so that it can't fire behind the result.
    dropShot();
    pauseClock();
    closePopups();
    processGameComplete(calculateStarsEarned()).forget();
}

Task<> CampaignChallengeGameModeController::processGameComplete(int starsEarned) {
    // Held for the whole completion, because the replay and continue callbacks report on this
    // attempt after the service has completed it.
    const auto attempt = campaignService().getActiveChallenge();
    if (!attempt) co_return;
    forgetElapsedTime();
    if (campaignService().isForfeited()) co_return;
    // Repeats until the service accepts the result or the player chooses to leave. Rewards are
    // claimed only after that acceptance.
    while (!co_await succeeds(campaignService().completeChallenge(starsEarned), CHALLENGE_LOCK))
        if (!co_await whileHere(
                askPlayer({"common.alert", "campaign.not-completed", "common.retry", "campaign.leave"})))
            co_return quit();

    // Grants that couldn't be claimed wait for the next start.
    const Promise<ProcessedCampaignRewards> claimed = CampaignRewardsProcessor::processCampaignRewards().toPromise();
    // A failed claim is reported and replaced by empty rewards, so the result is still shown.
    const ProcessedCampaignRewards rewards = co_await claimed.fail(whileRunning(), [](std::exception_ptr failure) {
        CrashManager::sendHandledCrashReport(failure);
        return ProcessedCampaignRewards();
    });
    gameUI->hide();
    GameSoundManager::instance()->playFrontEndMusic();
    const ChallengeModalLoadData result{
        .challengeConfig = config,
        .starsEarned = starsEarned,
        .verdict = challengeGameManager->verdict,
        .rewardResults = rewards,
        .onReplay = [this, attempt] { retryChallenge("success-retry", attempt, false).forget(); },
        .onContinue =
            [attempt] {
                GameAnalyticsUtils::sendAnalyticsChallengeEvent(false, attempt->config, AnalyticsWord::SUCCESS,
                                                                attempt);
            }};
    // A false answer from the popup leads to the home screen.
    if (!co_await openView(TemplatePaths::CampaignModalV2, LayerType::Popups, result)) quit();
}
