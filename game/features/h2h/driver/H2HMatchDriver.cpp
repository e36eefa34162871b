/*
 * Runs a head-to-head match from loading to the screen that follows it, and ties the table engine
 * to the HUD, the match service and the players' cue balls. Shots made here are booked and then
 * sent; the opponent's cue and cue ball arrive as state updates and are put on this table. The
 * flag gameInitialized gates the work on the clocks and the sending of controls, so clearing it at
 * a forfeit or at the results stops both. Loading fetches the match session first, because the
 * later steps read it up to the choice of the next screen.
 */
#include "game/features/h2h/driver/H2HMatchDriver.h"

#include "game/core/errors/CrashManager.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/checkpoint/api/CheckpointChallengeServiceApi.h"
#include "game/features/checkpoint/api/CheckpointLoadData.h"
#include "game/features/checkpoint/api/TemplatePaths.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/guilds/widgets/GuildMatchPoints.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/h2hchallenge/api/H2HChallengeServiceApi.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/ServerProxy.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/modes/Relayed.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/H2HGameManager.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/UIManager.h"

namespace {

// The session and the user data mark a missing id with an empty string, while the flow calls in
// leave() take an optional.
std::optional<std::string> unlessEmpty(const std::string& id) { return id.empty() ? std::nullopt : std::optional(id); }

void openFrontEnd(const char* path, Box data = {}) {
    FlowManager::instance()
        ->loadFrontEndScreen(path, std::move(data), TemplatePaths::GameModeLoadingScreen, true)
        .done();
}

// True when neither the screen layer nor the gameplay layer has a current view, so that opening a
// screen would replace nothing.
bool isBetweenScreens() {
    return std::ranges::none_of(std::array{LayerType::Screen, LayerType::Gameplay},
                                [](LayerType type) { return layerOf(type).getCurrentView(); });
}

// CueControl and ForceCueControl share these four fields; the type chosen by the caller tells the
// receiver how to apply them.
template<class Controls>
std::shared_ptr<Controls> cueAt(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) {
    const auto cue = std::make_shared<Controls>();
    cue->cuePivotRotation = rotation;
    cue->cueStickShotPoint = shotPoint;
    cue->cueUISliderValue = sliderValue;
    cue->cueSliderAngle = angle;
    return cue;
}

}  // namespace

// ---- loading ----

void H2HMatchDriver::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The session must be there before prepareMatch() starts. Without one the load stops with an
    // exception, before any state or UI is made.
    matchSession = h2hService->getCurrentMatchSession();
    if (!matchSession) throw Exception("There is no match to play");
    matchResultsState = gameStateMgr->createGameState<MatchResultsState>(*this);
    // Read at the start and kept, so that leave() and nextScreen() still treat this as a tutorial
    // match if the tutorial is finished in the course of it.
    wasTutorialMatch = !PoolFTUEManager::isTutorialFinished();
    loadAfter(prepareMatch(), loadPromise,
              [=, this] { H2HEventsProcessor::beginLoad(loadPromise, data, restoreState); });
}

Task<> H2HMatchDriver::prepareMatch() {
    // The UI and the scenes don't depend on each other and load side by side. The engine waits for
    // both, and the cue ball system comes last because it is built from the player's panel and the
    // HUD's cue ball button.
    co_await whenAll(initUI(), loadScenes());
    co_await loadEngine();
    loadAccessories();
    initCueBallSystem();
}

void H2HMatchDriver::afterLoad() {
    H2HEventsProcessor::afterLoad();
    // Kept as it was when the match began; leave() hands this id to the flow at the end, whatever
    // is active by then.
    currentCueSchoolActiveItemId = user->cueSchool->activeItemId;
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        whileRunning(), [this](const InventoryCueBallSelectedEvent& event) { equipCueBall(event.inventoryCueBall); });
    EventBusRef::instance()->eventBus().subscribe<CueBallImageChangedEvent>(
        whileRunning(), [this](const CueBallImageChangedEvent&) { engine->shotController->playNewLineAnimation(); });
    followH2HChallenge();
    raiseReadyToShow();
    GameAnalyticsUtils::sendAnalyticsH2HEvent(true, "start", isFastBreak());
}

bool H2HMatchDriver::isFastBreak() const { return matchSession->h2hConfig->tourType == TourType::fastbreak; }

void H2HMatchDriver::beginHide() {
    if (isShowing) gameUIController()->hide();
    H2HEventsProcessor::beginHide();
}

// ---- the HUD ----

void H2HMatchDriver::onAimChange(Vec3) {
    // Aiming charges the cue ball only after the user has taken a shot in this match. Until then
    // he may aim freely, and onInitiatingShot() makes the charge when he shoots.
    if (engine->isLocalPlayersTurn() && matchSession->hasLocalPlayerTakenShot()) chargeCueBall();
}

void H2HMatchDriver::onInitiatingShot(const Player& player) {
    panelOf(*player).resetTimer();
    if (player->isLocalPlayer()) chargeCueBall();
}

void H2HMatchDriver::onStartShot(const Player& player) {
    gameUIController()->onStartShot(player);
    if (player->isLocalPlayer() && cueBallSystem) cueBallSystem->playerHasFirstShot = true;
}

void H2HMatchDriver::resetTimers() {
    getPlayerUI()->resetTimer();
    getOpponentUI()->resetTimer();
}

void H2HMatchDriver::setGameMessage(const MessageInfo& message) { gameUIController()->setGameMessage(message); }
void H2HMatchDriver::setHint(bool enable, const std::string& text) { gameUIController()->setHint(enable, text); }

// ---- shots ----

H2HMatchDriver::Shot H2HMatchDriver::makeShotTakenAction(const InputEventInfo& input, const ShotSimResults& results,
                                                         const H2HSimResults& judged) const {
    const Shot action = getEmptyShotTakenAction(input, judged.shotResults);
    action->shotStats = judged.shotStats;
    action->shotData = {results.ballsStateBeforeShot, results.fImpulse, -1};
    action->shotStartInstant = results.simConfig->shotStartTime;
    // The last entry of the simulation gives the time at which the shot settles, so the results
    // must hold at least one entry.
    action->shotSettleTime = static_cast<double>(results.shotResults.back()->timeElapsed);
    // The delay is reported only if special effects may play; otherwise it is zero.
    action->shotDelayTime = results.simConfig->canPlaySpecialEffects ? SimConfig::SHOT_DELAY_DURATION : 0;
    return action;
}

void H2HMatchDriver::sendShotTakenAction(const Shot& action, const RuzuDuzuPlayer& player,
                                         const FastBreakShotInfo* fastBreakShotInfo) {
    // Filled in before it is booked and sent, so that the book doesn't hold a half-made action.
    h2hService->fillShotTakenAction(*action, fastBreakShotInfo);
    trackShotTakenActions(action);
    if (isLocalUser(action->userId)) updateShotPlayedActions(inputOf(*action));  // a bot's is played when it comes back
    // The input is copied into the callback and counts as answered only when the reply comes, not
    // when the shot is sent.
    h2hService->sendShotTakenAction(action, player).done(whileRunning(), [this, input = inputOf(*action)](const Shot&) {
        answeredInputs.insert(input);
    });
}

void H2HMatchDriver::reportTimeOut(const H2HTimer& timer) {
    const InputEventInfo input{userIdOf(*timer.player), timer.shotIndex, timer.stageIndex};
    // A time-out is booked as an empty shot that ends the turn with ball in hand. It is marked as
    // played at once, since there is nothing to replay.
    const Shot action = getEmptyShotTakenAction(input, H2HShotResult::END_TURN_BALL_IN_HAND);
    trackShotTakenActions(action);
    updateShotPlayedActions(input);
    // If the server has already closed this input, there is nothing left to report. A human
    // opponent's time-out stays in the local book too: it is sent only for the user or a bot.
    const bool isClosed = matchSession->getH2HMatchShotEvent<H2HInputCompleteEvent>(input.stageIndex, input.userId,
                                                                                    input.shotIndex) != nullptr;
    if (!isClosed && isPlayedHere(input.userId)) sendShotTakenAction(action, *timer.player);
}

// ---- clocks ----

// A clock stands while its player can't be reached, as it does on the server.
void H2HMatchDriver::onFrame() {
    H2HEventsProcessor::onFrame();
    // Before the match is ready, and again after a forfeit or the results, the clocks are left
    // alone and no missed cue ball is sent.
    if (!gameInitialized) return;
    const bool isCut = !service<ConnectionServiceApi>().serverProxy().connected();
    // The user's clock and a bot's depend on the connection from here, a human opponent's on
    // whether he is away. Passing false lets a held clock go on, so this also ends the hold that
    // onPause() began.
    for (const auto& [userId, clock] : clocks) clock->hold(isPlayedHere(userId) ? isCut : isOpponentAway());
    // While either side is out of reach, a cue ball update may be lost, so the flag is set in each
    // such frame. Once the opponent watches again, the equipped ball is sent; sendCueBallUpdate()
    // clears the flag, so it goes out once and not in every frame.
    if (isCut || isOpponentAway())
        mayHaveMissedCueBall = true;
    else if (mayHaveMissedCueBall && isWatchedByOpponent())
        sendCueBallUpdate(cueBallSystem->CurrentlyEquippedCueBall());
}

// No frame runs during a pause, and the connection is back only some frames after it.
void H2HMatchDriver::onPause(bool isPaused) {
    // Only the start of a pause does anything here. On return the clocks stay held until onFrame()
    // finds the connection up.
    for (const auto& [userId, clock] : clocks)
        if (isPaused && isPlayedHere(userId)) clock->hold(true);
}

// Returns a clock only when a new one is needed. Null means that the event came too late for the
// user, or that the running clock was given a new end instead.
std::shared_ptr<H2HTimer> H2HMatchDriver::makeTimer(const H2HInputTimerStartedEvent& event) {
    // After a cut it comes late, and the clock has stood since: the next event tells the rest.
    if (isLocalUser(event.userId) && event.inputEndTime <= TimeUtil::now()) return nullptr;
    // A reference into the map, so that the assignment further down stores the new clock. For a
    // user without one the lookup makes an empty entry, hence the null check below.
    std::shared_ptr<H2HTimer>& clock = clocks[event.userId];
    // Each user has one clock, known by shot and stage. With a clock for shot 3 of stage 0,
    // another event for shot 3 of stage 0 moves its end, while one for shot 4, or for shot 3 of
    // stage 1, replaces it.
    if (clock && clock->shotIndex == event.shotIndex && clock->stageIndex == event.stageIndex) {
        clock->goOnUntil(event.inputEndTime);
        return nullptr;
    }
    clock = std::make_shared<H2HTimer>(event.inputStartTime, event.inputEndTime, getRuzuDuzuPlayer(event.userId),
                                       event.shotIndex, event.stageIndex);
    clock->autoEndTimer = isPlayedHere(event.userId);  // another person's time is ended by the server
    return clock;
}

// ---- controls ----

bool H2HMatchDriver::isWatchedByOpponent() const {
    // The test of gameInitialized stands first, so that the engine isn't asked before the match is
    // ready. A bot has nobody at the other end to watch.
    return gameInitialized && !engine->ruzuDuzuGameManager->gameIsComplete && engine->isLocalPlayersTurn() &&
           !matchSession->isOpponentABot;
}

void H2HMatchDriver::sendControls(std::shared_ptr<PlayerControls> controls) {
    // Cue and cue ball updates all pass through here, so callers needn't check first. What nobody
    // would see is dropped without an error and isn't queued.
    if (!isWatchedByOpponent()) return;
    const RuzuDuzuPlayer& player = *RuzuDuzuPlayer::mainPlayer();
    h2hService->sendUserStateUpdate(player, {player.shotIndex(), {}, {}, std::move(controls)});
}

void H2HMatchDriver::sendCueControlInfo(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) {
    const auto cue = cueAt<CueControl>(rotation, shotPoint, sliderValue, angle);
    // Whether the spin and angle panels are open goes along only with the ordinary cue update; the
    // forced one leaves it out.
    cue->isSpinUIOpen = gameUIController()->isSpinUIOpened();
    cue->isAngleUIOpen = gameUIController()->isAngleUIOpened();
    sendControls(cue);
}

void H2HMatchDriver::forceSendCueControlInfo(Quat rotation, Vec3 shotPoint, float sliderValue, float angle) {
    sendControls(cueAt<ForceCueControl>(rotation, shotPoint, sliderValue, angle));
}

void H2HMatchDriver::processUpdatedState(const H2HPlayerStateUpdate& update) {
    // An update may come without controls. Both casts below then give null and nothing happens.
    PlayerControls* const controls = update.playerControls.get();
    // A cue whose values fail the plausibility check is ignored, so they don't reach the shot
    // controller.
    if (auto* const cue = dynamic_cast<CueControlUpdates*>(controls); cue && Relayed::isPlausible(*cue))
        showOpponentsCue(*cue);
    if (const auto* const change = dynamic_cast<const CueBallChangedUpdates*>(controls);
        change && change->inventoryCueBall)
        setOpponentsCueBall(change->inventoryCueBall);
}

void H2HMatchDriver::showOpponentsCue(CueControlUpdates& cue) {
    const auto& [rotation, shotPoint, sliderValue, angle] = cue;
    // The type decides: a CueControl goes the ordinary way, any other cue update is forced.
    if (dynamic_cast<const CueControl*>(&cue))
        engine->shotController->CueControlFromNetwork(rotation, shotPoint, sliderValue, angle);
    else
        engine->shotController->ForceCueControlFromNetwork(rotation, shotPoint, sliderValue, angle);
}

// What is still on its way of his aiming must not move the ball or the cue any more.
void H2HMatchDriver::playOpponentsShot(const H2HUserShotTakenAction& action) {
    engine->shotController->forgetOpponentsControls();
    H2HEventsProcessor::playOpponentsShot(action);
}

// ---- cue balls ----

void H2HMatchDriver::initCueBallSystem() {
    cueBallSystem =
        makeOwner<CueBallSystem>(user, getPlayerUI(), *gameUIController()->cueBallButton, RuzuDuzuPlayer::mainPlayer());
    // Runs when the cue ball system deducts a ball: the server is told first, then the use is
    // reported to analytics.
    cueBallSystem->SendCueBallDeductUpdate.add(*this, [this](const auto&) {
        sendStartAimActionUpdate();
        reportConsumedCueBall();
    });
    cueBallSystem->SendCueBallEquipUpdate.add(*this, [this](const auto& cueBall) { sendCueBallUpdate(cueBall); });
    // A match that is resumed goes on with the ball that it has been charged.
    const auto& match = user->h2hUserData->activeMatch;
    const auto* const charged = match ? user->inventory->cueBalls.find(match->consumedCueBallId) : nullptr;
    // With no active match, or a charged ball that isn't in the inventory, nothing is equipped
    // here; equipFirstCueBall() sees to that.
    if (!charged) return;
    cueBallSystem->assignPlayerSpecifiedCueBall(*charged, false);
    // Marks the ball as consumed already, after it has been assigned, so that resuming doesn't
    // count as a new use.
    cueBallSystem->setConsumedCueBall();
}

void H2HMatchDriver::equipFirstCueBall(float secondsUntilAnimation) {
    // The ball is equipped at once and only its animation waits. Whose turn it is gets asked when
    // the animation starts, as the turn may have passed by then.
    equipCueBall(service<InventoryServiceApi>().getSelectedCueBall(*user));
    delayedCall(whileRunning(), secondsUntilAnimation,
                [this] { gameUIController()->playFirstCueBallEquipAnim(engine->isLocalPlayersTurn()); });
}

void H2HMatchDriver::equipCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    cueBallSystem->consumedViaShot = false;
    // The exchange returns the old value and clears it: the first call passes false, each later
    // one true.
    cueBallSystem->assignPlayerSpecifiedCueBall(cueBall, !std::exchange(firstTimeIn, false));
}

// Once a match.
void H2HMatchDriver::chargeCueBall() {
    // Stands before the exchange below, so that a call made too early doesn't use up the single
    // charge.
    if (!cueBallSystem || !user->h2hUserData->activeMatch) return;
    // Tests and sets the flag in one step. The first shot or aim goes on from here, and later ones
    // return.
    if (std::exchange(cueBallSystem->playerHasShotOrAimed, true)) return;
    // Set before the ball is processed, because reportConsumedCueBall() reads it.
    cueBallSystem->consumedViaShot = true;
    cueBallSystem->processCueBall();
}

void H2HMatchDriver::sendStartAimActionUpdate() {
    // The start of aiming is reported only in the user's own turn of a game that is still going
    // on.
    if (!engine->ruzuDuzuGameManager->gameIsComplete && engine->isLocalPlayersTurn())
        h2hService->sendStartAimAction(*RuzuDuzuPlayer::mainPlayer(), currentStageIndex()).done();
}

void H2HMatchDriver::reportConsumedCueBall() const {
    AnalyticsEvent::Parameters tour;
    tour.addIfMissing(AnalyticsKey::TOUR_ID, matchSession->h2hConfig->tour);
    GameAnalyticsUtils::fillCheckpointChallengeFields(matchSession->checkpointChallengeMatchId(), tour);
    GameAnalyticsUtils::sendAnalyticsConsumeUseCountEvent(
        isFastBreak() ? AnalyticsMode::H2H_FASTBREAK : AnalyticsMode::H2H_EIGHTBALL, cueBallSystem->consumedViaShot,
        tour.getDictionary());
}

// Nobody keeps it for an opponent who doesn't watch: he is told later.
void H2HMatchDriver::sendCueBallUpdate(std::shared_ptr<InventoryCueBall> cueBall) {
    // The same test decides in sendControls() whether the update goes out. A ball picked during
    // the opponent's turn is dropped there, but the flag stays set, and onFrame() sends the ball
    // equipped by then once the user's turn comes.
    mayHaveMissedCueBall = !isWatchedByOpponent();
    const auto change = std::make_shared<CueBallChangedUpdates>();
    change->inventoryCueBall = std::move(cueBall);
    sendControls(change);
}

void H2HMatchDriver::setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    const std::string& id = cueBall->cueBallId;
    cueBall->config = service<InventoryServiceApi>().getCueBallProgressionItem(id);
    // A ball that the inventory service has no item for is ignored before anything of the
    // opponent's is changed.
    if (!cueBall->config) return;
    Inventory& inventory =
        *matchSession->matchInfo->players.at(static_cast<std::size_t>(matchSession->opponentPlayerIndex)).inventory;
    // The ball is entered in three places that must agree: the opponent's inventory in the
    // session, his player on the table and his panel in the HUD.
    inventory.cueBalls.set(id, cueBall);
    inventory.selectedBag().selectedCueBallId = id;
    opponentPlayer()->cueBallProgressionItem = cueBall->config;
    opponentPlayer()->applyCueBall(true, false);
    getOpponentUI()->setCueBall(id);
}

// ---- the end ----

void H2HMatchDriver::onForfeit() {
    gameInitialized = false;  // no turn begins any more, though the server may open one before it hears of this
    engine->ruzuDuzuGameManager->forfeit(opponentPlayer());
    H2HEventsProcessor::onForfeit();
}

void H2HMatchDriver::gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) {
    H2HEventsProcessor::gotoMatchResultsState(results);
    layerOf(LayerType::Popups).unloadAndHideAllViews().done();
    // From here on onFrame() leaves the clocks alone and no more controls are sent, before the HUD
    // and the game are taken down.
    gameInitialized = false;
    gameUIController()->hide();
    resetTimers();
    engine->ruzuDuzuGameManager->stopGame();

    const auto data = makeResultsData(results);
    fillMatchResultsData(*data);
    // A plain pointer that owns nothing: the state holds this data in turn, and the driver must
    // keep the state alive as long as the data is used.
    data->matchResultsHandler = matchResultsState.get();
    matchResultsState->matchSession = matchSession;
    matchResultsState->matchResultsScreenLoadData = data;
    announceChallengePoints();
    showGuildPointsNotificationIfApplicable();
    // The state has been given its data by now, so it can be entered. A checkpoint challenge match
    // has no results screen: it plays an ending animation and then quits.
    if (matchSession->checkpointChallengeMatchId().empty())
        gameStateMgr->setGameState(*matchResultsState);
    else
        gameUIController()->playGenericEndingAnim(matchSession).continueWith(*this, [this] { quit(); }).done();
}

void H2HMatchDriver::showGuildPointsNotificationIfApplicable() const {
    const H2HMatchSession& session = *matchSession;
    if (session.isFriendMatch() || !session.checkpointChallengeMatchId().empty()) return;
    // A user who forfeited gets no notification, but one whose opponent forfeited does.
    if (session.h2hConfig && session.forfeitUserId != session.localUserId)
        announceGuildPoints(session.h2hConfig->tourType, session.h2hConfig->tour, session.didLocalUserWinMatch());
}

void H2HMatchDriver::followH2HChallenge() {
    if (matchSession->isFriendMatch() || !matchSession->checkpointChallengeMatchId().empty()) return;
    // The lambda keeps the last entry it has seen, starting with the one at load, and is mutable
    // so that it can replace it.
    EventHub::instance()->subscribe<UserH2HChallengeDataUpdatedEvent>(
        whileRunning(), [known = user->h2hChallenges->activeEntry](const auto& event) mutable {
            const auto& entry = event.H2HChallenge->activeEntry;
            // Replaced on every event, even if nothing is shown, so that the next one is compared
            // with the latest entry.
            const auto before = std::exchange(known, entry);
            // Only a new multiplier within the same challenge is shown: index 1 to 2 under one id
            // gives a notification, while a different id, or an entry that has just appeared or
            // gone, gives none.
            if (entry && before && entry->h2hChallengeId == before->h2hChallengeId &&
                entry->multiplierIndex != before->multiplierIndex)
                UINotificationManager::instance()->addH2HChallengeMultiplierNotification(
                    {*entry, before->multiplierIndex});
        });
}

void H2HMatchDriver::announceChallengePoints() const {
    // Casting to a reference throws if the game manager is of another kind, so this needs a
    // head-to-head game.
    const auto& points = dynamic_cast<const H2HGameManager&>(*engine->ruzuDuzuGameManager).challengePoints();
    if (points.multiplied > 0)
        UINotificationManager::instance()->addH2HChallengeProgressNotification(
            {points.plain, points.multiplied, points.multiplier});
}

bool H2HMatchDriver::showsResults() const { return gameStateMgr->getCurrentState() == matchResultsState.get(); }

void H2HMatchDriver::handleGameStateDone(GameModeState& state) {
    // The ends of the other states are of no concern here; only leaving the results ends the
    // match.
    if (&state != matchResultsState.get()) return;
    // Without a rematch the usual way out is taken. A rematch goes straight to the loading screen
    // and skips the steps in leave().
    if (!matchResultsState->rematchMatchId) return quit();
    GameAnalyticsUtils::sendAnalyticsH2HEvent(true, "rematch", isFastBreak());
    const auto& tour = matchSession->h2hConfig;
    openFrontEnd(
        TemplatePaths::LoadingVsMatch,
        LoadingVsMatchLoadData{tour, CurrencyType::Virtual, matchResultsState->rematchMatchId, tour->tourType});
}

void H2HMatchDriver::quit() { leave().forget(); }

// A step on the way may show a screen of its own, which ends the match and this driver.
Task<> H2HMatchDriver::leave() {
    // Held in the coroutine itself, because the driver may be gone after either wait below.
    const Ref<FlowManager> flow = FlowManager::instance();
    // Worked out before the first wait, while the session and the other members it reads are
    // certain to be there.
    NextScreen next = nextScreen();
    // Won or lost is reported here for checkpoint challenge matches alone.
    if (!matchSession->checkpointChallengeMatchId().empty())
        GameAnalyticsUtils::sendAnalyticsH2HEvent(false, matchSession->didLocalUserWinMatch() ? "won" : "lost",
                                                  isFastBreak());
    try {
        if (wasTutorialMatch)
            co_await flow->displayCueSchoolFeatureUnlockIfApplicable(unlessEmpty(currentCueSchoolActiveItemId));
        else
            co_await flow->processEndMatchResults(unlessEmpty(currentCueSchoolActiveItemId),
                                                  unlessEmpty(matchSession->checkpointChallengeMatchId()));
        CrashManager::leaveBreadcrumb("H2HPoolGameModeController handleGameStateDone - Processed End Match Results");
    } catch (const Exception&) {
        // A failure on the way doesn't strand the player: it is reported, and the main menu
        // replaces the screen chosen above, along with that screen's data.
        CrashManager::sendHandledCrashReport(std::current_exception());
        next = {TemplatePaths::MainMenuScreen};
    }
    // A living driver opens the next screen itself. If it has gone, the screen is opened only when
    // the flow manager is still there and no other view has taken over, so that a screen shown by
    // one of the steps isn't replaced.
    if (isAlive() || (flow && isBetweenScreens())) openFrontEnd(next.path, next.data);
}

H2HMatchDriver::NextScreen H2HMatchDriver::nextScreen() const {
    // The order matters. A friend match goes back to the social screen whatever else is true, and
    // a challenge that can still be found goes to its own screen even if the tutorial was on.
    if (matchSession->isFriendMatch()) return {TemplatePaths::SocialScreen};
    const std::string& challengeId = matchSession->checkpointChallengeMatchId();
    if (const auto run = service<CheckpointChallengeServiceApi>().getUserCheckpointChallenge(challengeId))
        return {TemplatePaths::CheckpointChallenge, CheckpointChallengeLoadData{*run, matchSession->matchInfo->id}};
    // A challenge match gets here when its challenge is no longer found, and then ends at the main
    // menu.
    if (wasTutorialMatch || !challengeId.empty()) return {TemplatePaths::MainMenuScreen};
    const auto& tour = matchSession->h2hConfig;
    // Any tour type other than fastbreak opens the screen on eightball.
    return {
        TemplatePaths::TourSelectionScreen,
        TourSelectLoadData{tour->tourType == TourType::fastbreak ? TourType::fastbreak : TourType::eightball, tour}};
}
