/*
 * Plays a tournament round as one long coroutine, playRound, with the table engine's callbacks
 * running beside it. For each table it waits for the server's queued events, shows the rules where
 * they are due, starts the play and then waits for isTableDone, which onEndShot sets. The shared
 * flag isOver tells that the round has ended by its results, the clock, a refused shot or the
 * player's leaving; code that resumes after a wait checks it before going on. beginLoad has to set
 * matchSession first, since config() and nearly everything else here reads through it.
 */
#include "game/features/tournaments/driver/TournamentGameModeController.h"

#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/driver/TournamentPoolGameUIController.h"
#include "game/features/tournaments/service/TournamentAnalytics.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/flow/GameSoundManager.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"
#include "game/table/rules/tournament/TournamentGameManager.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using Driver = TournamentGameModeController;
using TournamentUIUtil::tournamentService;

namespace {

// Serves twice: as the pause between a table's last shot and its results, and as the time a
// refused shot is given to turn out to be the clock.
constexpr float secondsBeforeResults = 2;

InventoryServiceApi& items() { return service<InventoryServiceApi>(); }
UILayer& popups() { return layerOf(LayerType::Popups); }
TournamentGameState& gameState() { return *TournamentGameLogic::gameState(); }

}  // namespace

void TournamentGameModeController::describe(TypeDescription<TournamentGameModeController>& type) {
    type.name("TournamentGameModeController")
        .base<TournamentEventsProcessor>()
        .field("gameUI", &Driver::gameUI, required);
}

SoloGameUIController& TournamentGameModeController::hud() const { return *gameUI; }

// ---- loading ----

void TournamentGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    tournamentInfo = loadData<std::shared_ptr<TournamentInfo>>();
    matchSession = tournamentService().getCurrentMatchSession();
    // From here on the session is dereferenced without a check, so loading stops here if there is
    // none.
    if (!matchSession) throw Exception("There is no round to play");
    // Subscribed before the scenes load, so that events arriving during the load are queued for
    // playRound and not missed.
    subscribeToEvents();
    fetchBestScore().forget();
    // The base class loads after the round is prepared. The lambda copies its arguments because it
    // runs when this method may long have returned.
    loadAfter(prepareRound(), loadPromise,
              [=, this] { SoloGameModeDriver::beginLoad(loadPromise, data, restoreState); });
}

// The order matters: the engine's config needs the loaded play scene, the HUD needs the engine,
// and the cue ball system has to exist before a ball is equipped or followed.
Task<> TournamentGameModeController::prepareRound() {
    co_await loadScenes();
    const auto engineConfig = std::make_shared<TournamentAdapterConfig>(playScene(), getLoadedTableSize());
    // A stage index outside the division's stages throws at this point, which fails the load
    // before the engine is built.
    engineConfig->divisionStageConfig = matchSession->division->stages.at(matchSession->stageIndex);
    tournamentPoolEngineManager = co_await loadAndInitGameEngine<TournamentPoolEngineManagerAdapter>(engineConfig);
    const Player player = RuzuDuzuPlayer::mainPlayer();
    loadPlayerInventory(player, *user->inventory, 0);
    gameUI->init(*tournamentPoolEngineManager, matchSession->tournamentConfig);
    gameUI->setCueBallButtonLock(config().isCueBallLocked());
    initCueBallSystem(*tournamentPoolEngineManager);
    // Without a lent ball the player's own selection is followed and the method ends. A lent one
    // is put together by hand below, from the id in the tournament's config and not from his
    // inventory.
    if (!config().isCueBallLocked()) co_return followSelectedCueBall();
    equipCueBall(std::make_shared<InventoryCueBall>(
        InventoryCueBall{config().lockedCueBallId, 1, std::nullopt, player->cueBallProgressionItem}));
    cueBallSystem->setConsumedCueBall();  // a lent one is never used up
}

// Nothing waits for it.
Task<> TournamentGameModeController::fetchBestScore() try {
    const auto entry = tournamentService().getUserTournamentEntry(config().id);
    const int stage = matchSession->stageIndex;
    if (!entry || !entry->isStageRoundCompleted(stage)) co_return;
    // Dropped first, so that the request below doesn't get a board cached before his last round.
    tournamentService().invalidateLeaderboardCaches(entry->tournamentInstanceId, stage);
    const auto board = co_await tournamentService().getTournamentLeaderboard(config().id, stage);
    // The first final row of this user wins; later ones are skipped because the score is already
    // set.
    for (const TournamentLeaderboard::Entry& row : board->entries)
        if (row.userId == user->id && row.roundFinal && !localUsersBestScore) localUsersBestScore = row.score;
} catch (const Exception&) {
    // The results do without it.
}

// ---- equipment: what the tournament lends or asks for is played without touching his bag ----

TableSceneLoaderInfo TournamentGameModeController::determineTableToLoad() {
    // A lent table goes before a required one. If the chosen id is empty, the base class decides.
    const std::string& id = config().isTableLocked() ? config().lockedTableId : config().requiredTableId;
    return id.empty() ? SoloGameModeDriver::determineTableToLoad() : TableSceneLoaderInfo::createFromTableId(id);
}

int TournamentGameModeController::tableSizeToUse() const { return static_cast<int>(matchSession->division->tableSize); }

// Tries the lent cue at the tournament's level, then the required cue if the player's inventory
// has it. When neither gives a cue, including a required one he doesn't own, the base class sets
// up the cue as in other solo modes.
void TournamentGameModeController::setupCue(const Player& player, const Inventory& inventory) {
    const auto* const required = inventory.cues.find(config().requiredCueId);
    const auto cue = config().isCueLocked() ? items().getCueProgressionItem(config().lockedCueId, config().cueLevel)
                     : required             ? (*required)->config
                                            : nullptr;
    if (cue)
        player->setupCue(cue);
    else
        SoloGameModeDriver::setupCue(player, inventory);
}

void TournamentGameModeController::setupCueBall(const Player& player, const Inventory& inventory) {
    if (const auto lent = items().getCueBallProgressionItem(config().lockedCueBallId))
        player->setupCueBall(lent, false, false);
    else
        SoloGameModeDriver::setupCueBall(player, inventory);
}

// Tells the cue ball system whether this table's ball is already paid for. If the match says a
// ball was consumed at index 1 and the player resumes table 1, that ball's id is passed on; at
// table 2 the indexes differ and no consumed ball is named. With a lent ball there is nothing to
// renew.
void TournamentGameModeController::updateCueballSystem(int challengeIndex) {
    if (config().isCueBallLocked()) return;
    const auto entry = tournamentService().getActiveUserTournamentEntry(config().id);
    const auto match = entry ? entry->activeMatch : std::nullopt;
    const bool isCharged = match && match->consumedCueBallChallengeIndex == challengeIndex;
    renewCueBall(isCharged ? match->consumedCueBallId : "");
}

void TournamentGameModeController::onCueBallDeducted(const CueBallSystem::CueBall& cueBall) {
    // The empty handler swallows a failed send, so the shot goes on regardless. The analytics
    // below are sent without waiting for the answer.
    tournamentService().sendAimOrCueBallUpdatedActionIfNeeded(cueBall->cueBallId).fail(*this, [](std::exception_ptr) {
    });
    TournamentAnalytics::sendConsumedCueBall(*matchSession, cueBallSystem->consumedViaShot);
}

// ---- the course of a round ----

void TournamentGameModeController::didShow() {
    SoloGameModeDriver::didShow();
    playSceneAudio();
    // Started when the view is shown and not at load; events that came in between are waiting in
    // the queue.
    playRound().forget();
}

// Each pass of the loop is one table: rules, the server's start of input, play, results. The
// checks of isOver follow the waits because the clock, a refused shot or the pause menu can end
// the round while this coroutine is suspended.
Task<> TournamentGameModeController::playRound() {
    // Every index from 0 up is greater than -1, so this takes the first table in the queue, which
    // for a resumed round may be a later one.
    Table table = co_await waitForTableAfter(-1);
    // A table with earlier shots is being resumed and goes without the fly-by.
    if (table->prevShots.empty()) {
        co_await playFlyBy();
        lookFromAbove().forget();
    }
    tournamentGameManager().start();
    // Runs beside the loop until the round's time expires.
    watchTheClock().forget();
    for (;;) {
        const int index = table->challengeIndex;
        co_await introduce(table);
        // Input may start while the rules are still being read. The event then stays in the queue,
        // and this wait ends at once. Matching the index keeps an event of another table from
        // starting this one.
        co_await waitForEvent<TournamentChallengeInputStartedEvent>(
            [index](const auto& input) { return input.challengeIndex == index; });
        if (isOver) co_return;
        startChallenge(*table);
        co_await waitUntil([this] { return isTableDone; });
        co_await waitFor(secondsBeforeResults);
        if (isOver) co_return;
        closePopups();
        // After the last table its own results are skipped, and the round's results follow.
        if (gameState().gameIsComplete) break;
        co_await showUntilContinued(TemplatePaths::TournamentEndModal,
                                    TournamentEndLoadData{TournamentEndState::TOURNAMENT_TABLE_ENDED,
                                                          matchSession->tournamentConfig, matchSession});
        // The modal with the table's results stays up during this wait; startChallenge has it
        // hidden once the next table is there.
        table = co_await waitForTableAfter(index);
    }
    co_await showRoundResults();
}

// Takes the next table and passes over events of tables already played: after index 2, an event
// with index 2 doesn't fit but one with 3 does.
Task<TournamentGameModeController::Table> TournamentGameModeController::waitForTableAfter(int challengeIndex) {
    return waitForEvent<TournamentChallengeStartedEvent>(
        [challengeIndex](const auto& table) { return table.challengeIndex > challengeIndex; });
}

// The rules come before the first table, and before each where they differ from table to table.
Task<> TournamentGameModeController::introduce(Table table) {
    // Set before the rules open, because rulesOfTable reads the table's index from it.
    challengeConfig = matchSession->getChallengeConfig(table->challengeIndex);
    // Off until dismissModals has uncovered the table and played the first equip animation.
    animatesCueBallChanges = false;
    const bool areNews =
        table->challengeIndex == 0 || matchSession->getDivisionStageConfig().areChallengeStylesDifferent();
    // Skipped on a resumed table that already has shots, and when the match is complete, as there
    // is nothing left to play by these rules.
    if (areNews && table->prevShots.empty() && !matchSession->receivedMatchCompleteEvent())
        co_await showUntilContinued(TemplatePaths::TournamentRulesScreen, rulesOfTable());
}

// Sets up the rules engine and the HUD for a new or resumed table and gives out its first shot.
// The HUD has to start before the earlier shots are entered, since its own start clears the score
// card.
void TournamentGameModeController::startChallenge(const TournamentChallengeStartedEvent& table) {
    // Still true from the table before; left so, playRound would take the new table for finished
    // at once.
    isTableDone = false;
    updateCueballSystem(table.challengeIndex);
    // Held in a local variable because the call below gets a bare pointer to it.
    const auto endState = table.endState.decode();
    tournamentGameManager().startChallenge(challengeConfig, table.layout, endState.get());
    gameUI->startChallenge(*challengeConfig, matchSession->getDivisionStageConfig().numChallenges());
    for (const TournamentPreviousShot& shot : table.prevShots)
        gameUI->setScoreCardUI(shot.ballsPocketed, shot.score, shot.shotIndex);
    // Not waited for: the modals fade and the cue ball is equipped while the first shot is
    // prepared.
    dismissModals().forget();
    gameUI->show();
    tournamentGameManager().playNextShot(nullptr);
}

Task<> TournamentGameModeController::showRoundResults() {
    // The last shot can end before the server has confirmed the end of the match, so its event is
    // waited for.
    co_await waitUntil([this] { return matchSession->receivedMatchCompleteEvent(); });
    // Claims the ending. If the clock got there first, this returns; otherwise watchTheClock finds
    // the flag set and leaves the results alone.
    if (std::exchange(isOver, true)) co_return;
    gameUI->hide();
    GameSoundManager::instance()->playFrontEndMusic();
    sendAnalyticsEndData(false);
    co_await showUntilContinued(TemplatePaths::TournamentEndModal,
                                TournamentEndLoadData{.tournamentEndState = TournamentEndState::TOURNAMENT_ROUND_ENDED,
                                                      .tournamentConfig = matchSession->tournamentConfig,
                                                      .matchSession = matchSession,
                                                      .bestScore = localUsersBestScore,
                                                      .isHigherScoreBetter = challengeConfig->isPocketPointsConfig()});
    quit();
}

// ---- a shot ----

void TournamentGameModeController::onBeginTurn(const Timer&) { gameUI->onBeginTurn(); }

// Once a shot has been taken on this table, aiming is enough to charge the cue ball. Before that,
// it takes the start of a shot.
void TournamentGameModeController::onAimChange(Vec3) {
    if (matchSession->hasTakenShotThisChallenge()) chargeCueBall();
}

void TournamentGameModeController::onStartShot(const Player&) {
    gameUI->onStartShot();
    chargeCueBall();
}

void TournamentGameModeController::onBallSunk(PoolBall& ball, const Player& player) {
    SoloGameModeDriver::onBallSunk(ball, player);
    gameUI->setStreak(gameState().player->streak, false);
}

// Adds the shot to the local scorecard, updates the HUD, and then either ends the table or gives
// out the next shot. With 30 points on the table, a shot worth 12 makes 42.
void TournamentGameModeController::onEndShot(const Player&, const MessageInfo* message, const Timer&) {
    auto& tableScore = matchSession->tournamentScorecard->playerScorecard.challengeScores.at(challengeConfig->index);
    const auto& action = matchSession->playerEvents->shotTakenAction;
    // If the last action is missing or of another kind, the cast gives null and no points are
    // added.
    if (const auto* const shot = dynamic_cast<const TournamentUserShotTakenAction*>(action.get())) {
        tableScore.score += shot->shotScore.score;
        tableScore.tiebreaker += shot->shotScore.tiebreaker;
        gameUI->setScoreCardUI(shot->shotStats->ballsPocketed, shot->shotScore.score, shot->shotIndex);
    }
    gameUI->setStreak(gameState().player->streak, false);
    gameUI->onEndShot(message);
    if (gameState().challengeComplete) {
        // This is what playRound's wait is looking for. The scorecard's entry is marked in the
        // same step, so the results find the table completed.
        isTableDone = tableScore.challengeCompleted = true;
        tournamentGameManager().stopChallenge();
    } else if (!isOver) {
        tournamentGameManager().playNextShot(nullptr);
    }
}

void TournamentGameModeController::onUpdatingPlayerScore(TournamentPoolPlayer& player) {
    gameUI->setScore(player.score, false);
}
void TournamentGameModeController::onUpdatingScoreUpdate(const TournamentScoreUpdate& scoreUpdate) {
    gameUI->addScore(scoreUpdate);
}
// A resumed score appears at once, without being shown as a gain.
void TournamentGameModeController::onResumingChallenge(TournamentPoolPlayer& player) {
    gameUI->setScore(player.score, true);
}
void TournamentGameModeController::onAddingNewTargetBall(const Player&, PoolBall&) {
    gameUI->setActiveBalls(*gameState().player);
}

// ---- other ends ----

Task<> TournamentGameModeController::watchTheClock() {
    co_await waitUntil([this] {
        const auto& end = matchSession->matchCompleteEvent;
        return end && end->finalStatus == FinalMatchStatus::TIME_EXPIRED;
    });
    if (isOver) co_return;
    stopPlaying();
    sendAnalyticsEndData(true);
    co_await TournamentUIUtil::openTournamentTimesUpModal(false, config().id);
    // The driver may have been destroyed while the modal was open.
    if (isAlive()) quit();
}

void TournamentGameModeController::onShotRefused() { leaveIfStillRefused().forget(); }

// Unless the reason turns out to be the clock, the round is kept as the server has it, and he can go on from there.
Task<> TournamentGameModeController::leaveIfStillRefused() {
    // The refusal may arrive shortly before the event that explains it. If the match turns out to
    // be complete, this steps back and the other endings take over.
    co_await waitFor(secondsBeforeResults);
    if (isOver || matchSession->receivedMatchCompleteEvent()) co_return;
    stopPlaying();
    co_await tellPlayer("tournaments.shot-not-counted", "common.alert");
    if (isAlive()) saveAndQuit();
}

void TournamentGameModeController::stopPlaying() {
    // Keeps onEndShot from giving out another shot and makes playRound return at its next check.
    isOver = true;
    gameUI->hide();
    tournamentPoolEngineManager->shotController->disableShotControl();
}

void TournamentGameModeController::saveAndQuit() {
    tournamentService().exitEvent(config().id);
    // Has to be settled before quit, which hands it to the home screen. A match that is already
    // complete has no saved game to speak of.
    showSavedGameMessage = !matchSession->receivedMatchCompleteEvent();
    isOver = true;
    quit();
}

// The way out for all endings. The leaderboard caches are dropped so that the home screen doesn't
// show standings from before this round; no single stage is named here, unlike in fetchBestScore.
void TournamentGameModeController::quit() {
    if (const auto entry = tournamentService().getUserTournamentEntry(config().id))
        tournamentService().invalidateLeaderboardCaches(entry->tournamentInstanceId, std::nullopt);
    leaveTo(TemplatePaths::TournamentHomeScreen, TournamentHubLoadData{tournamentInfo, showSavedGameMessage});
}

// ---- modals ----

template<class Data>
Task<> TournamentGameModeController::showUntilContinued(const char* path, Data data) {
    // Shared between this coroutine and the modal's action, so the flag is still valid if one of
    // them goes before the other.
    const auto hasGoneOn = std::make_shared<bool>(false);
    data.dismissAction = [hasGoneOn] { *hasGoneOn = true; };
    const Ref<UIView> modal = co_await openView(path, LayerType::Popups, std::move(data));
    modalsToHide.push_back(modal);
    // Also ends when the modal is destroyed without being continued; otherwise the round would
    // hang here.
    co_await waitUntil([&] { return *hasGoneOn || !modal; });
}

TournamentRulesLoadData TournamentGameModeController::rulesOfTable() const {
    // The back button can ask for the rules before a table has been introduced; the first table
    // then stands in.
    return {matchSession->tournamentConfig, matchSession->division->stages.at(matchSession->stageIndex),
            challengeConfig ? challengeConfig->index : 0};
}

Task<> TournamentGameModeController::dismissModals() {
    // Modals that are already gone leave null references behind, which must not be passed on for
    // hiding.
    std::erase_if(modalsToHide, [](const Ref<UIView>& modal) { return !modal; });
    // The list is emptied as it is handed over, so modals opened during the wait are collected for
    // the next call.
    co_await allSettled<void>({popups().unloadAndHideUIViews(std::exchange(modalsToHide, {}))});
    co_await waitFor(CAMERA_SEQUENCE_DELAY);
    cueBallSystem->playFirstCueBallEquipAnim(true);
    animatesCueBallChanges = true;
}

Promise<> TournamentGameModeController::onBackButton() {
    // An open popup gets the back button first; the pause menu opens only over the bare table.
    if (popups().getCurrentView()) return SoloGameModeDriver::onBackButton();
    // The modal keeps this action and may outlive the driver, so it holds a reference that can be
    // tested and not a plain this.
    const Ref<Driver> driver = this;
    const auto leave = [driver] {
        if (driver) driver->saveAndQuit();
    };
    const auto showRules = [rules = rulesOfTable()] { openModal(TemplatePaths::TournamentRulesModal, rules); };
    if (!isOver)
        openModal(TemplatePaths::TournamentPauseModal, TournamentPauseLoadData{matchSession, leave, showRules});
    return Promise<>::resolved();
}

// Reports the finished or timed-out round; without an entry or a scorecard nothing is sent. For an
// event from 10:00 to 12:00 reported at 11:30, the total time is two hours and the remaining time
// half an hour. With 2 replays used out of 3, this was play number 3 and 1 replay is left.
void TournamentGameModeController::sendAnalyticsEndData(bool timedOut) const {
    const auto entry = tournamentService().getUserTournamentEntry(config().id);
    if (!entry || !matchSession->tournamentScorecard) return;
    const Instant now = TimeUtil::gameTimeNow(), end = config().getEndTime(now);
    const CurrencyPrice cost = tournamentInfo->getEntryCost(*matchSession->division).value_or(CurrencyPrice());
    const int replays = entry->getStageReplays(matchSession->stageIndex);
    GameAnalyticsUtils::report(AnalyticsName::TOURNAMENT, [&](AnalyticsEvent::Parameters& data) {
        TournamentAnalytics::fillAnalyticsTournamentCommonData(data, matchSession.get());
        data.addDictionary(
            {{AnalyticsKey::CONTEXT, AnalyticsWord::TOURNAMENT_SCORE_POSTED},
             {AnalyticsKey::TOTAL_EVENT_TIME, TimeUtilFormatter::timeRemainingFormat(end - config().getStartTime(now))},
             {AnalyticsKey::TIME_REMAINING, TimeUtilFormatter::timeRemainingFormat(end - now)},
             {AnalyticsKey::PLAYER_TIMED_OUT, timedOut},
             {AnalyticsKey::PLAYER_DIVISION_NAME, GameAnalyticsUtils::getPlayerCurrentDivisionName()},
             {AnalyticsKey::PLAYER_DIVISION, GameAnalyticsUtils::getPlayerCurrentDivision()},
             {AnalyticsKey::COST_VC, static_cast<int>(cost.price)},
             {AnalyticsKey::CURRENCY, enumName(cost.currency)},
             {AnalyticsKey::PLAY_NUMBER, replays + 1},
             {AnalyticsKey::REPLAYS_LEFT, matchSession->division->maxReplays - replays},
             {AnalyticsKey::PLAYER_SCORE, matchSession->tournamentScorecard->getCurrentScore()},
             {AnalyticsKey::TIEBREAKER_SCORE, matchSession->tournamentScorecard->getCurrentTiebreakerScore()}});
    });
}
