#include "game/features/h2h/driver/H2HPoolGameModeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/driver/H2HGameStates.h"
#include "game/features/h2h/driver/MatchResultsState.h"
#include "game/features/h2h/driver/PocketCaller.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/modes/MessageStates.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/CueBallButtonController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/MessageInfo.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/rules/online/SyncH2HGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameLogic.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"
#include "game/table/shot/ShotController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Driver = H2HPoolGameModeController;

namespace {

std::shared_ptr<SyncH2HPoolPlayer> shooter() { return SyncH2HRuzuDuzuGameLogic::getShotPlayer(); }

std::optional<std::string> unlessEmpty(const std::string& id) { return id.empty() ? std::nullopt : std::optional(id); }

void openFrontEnd(const char* path, Box data = {}) {
    FlowManager::instance()
        ->loadFrontEndScreen(path, std::move(data), TemplatePaths::GameModeLoadingScreen, true)
        .done();
}

}  // namespace

void Driver::describe(TypeDescription<Driver>& type) {
    type.name("H2HPoolGameModeController")
        .base<GenericH2HController>()
        .field("gameUI", &Driver::gameUI, required)
        .field("timerExpiredAudio", &Driver::timerExpiredAudio);
}

// ---- loading and starting ----

void Driver::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    matchSession = h2hService->getCurrentMatchSession();
    if (!matchSession) throw Exception("There is no match to play");
    matchResultsState = gameStateMgr->createGameState<MatchResultsState>(*this);
    timesUpState = gameStateMgr->createGameState<TimesUpState>(*this);
    timesUpState->timerExpiredAudio = timerExpiredAudio;
    idleState = gameStateMgr->createGameState<H2HIdleState>(*this);
    playState = gameStateMgr->createGameState<H2HPlayState>(*this);
    preShotState = gameStateMgr->createGameState<H2HPreShotState>(*this);
    postShotState = gameStateMgr->createGameState<H2HPostShotState>(*this);
    pocketCaller = makeOwner<PocketCaller>(*this);
    wasTutorialMatch = !PoolFTUEManager::isTutorialFinished();
    loadAfter(prepareMatch(), loadPromise,
              [=, this] { SyncH2HEventsProcessor::beginLoad(loadPromise, data, restoreState); });
}

Task<> Driver::prepareMatch() {
    RuzuDuzuGameLogic::setPlayMode(matchSession->isOpponentABot ? PlayMode::PlayerAI : PlayMode::OnLine);
    co_await whenAll(initUI(), loadScenes());
    co_await loadGameEngine<SyncH2HPoolEngineManagerAdapter>();
    co_await loadAccessories();
    if (isAlive()) initCueBallSystem();
}

void Driver::afterLoad() {
    SyncH2HEventsProcessor::afterLoad();
    currentCueSchoolActiveItemId = user->cueSchool->activeItemId;
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        whileRunning(), [this](const InventoryCueBallSelectedEvent& event) { equipCueBall(event.inventoryCueBall); });
    EventBusRef::instance()->eventBus().subscribe<CueBallImageChangedEvent>(
        whileRunning(), [this](const CueBallImageChangedEvent&) { engine->shotController->playNewLineAnimation(); });
    raiseReadyToShow();
}

void Driver::didShow() {
    SyncH2HEventsProcessor::didShow();
    startMatch().forget();
}

Task<> Driver::startMatch() {
    if (!matchSession->matchOver()) co_await playFlyByCamSequence();
    if (matchSession->matchOver()) co_return;
    enter(*idleState);
    initGame();
    showInitialWaitMsgIfNecessary().forget();
    co_await sendStageReadyAction();
}

void Driver::beginHide() {
    if (isShowing) gameUI->hide();
    SyncH2HEventsProcessor::beginHide();
}

// ---- states ----

void Driver::enter(GameModeState& state, const Box& data) {
    if (gameStateMgr->getCurrentState() != matchResultsState.get()) gameStateMgr->setGameState(state, data);
}

void Driver::gotoPreShotState() { enter(*preShotState); }
void Driver::gotoTimesUpState() { enter(*timesUpState); }
void Driver::gotoPostShotState(const MessageInfo* message) { enter(*postShotState, message ? Box(*message) : Box()); }

void Driver::gotoPlayState() {
    if (gameStateMgr->getCurrentState() != playState.get()) enter(*playState);
}

void Driver::exitPostShotState() {
    if (gameStateMgr->getCurrentState() == postShotState.get()) enter(*idleState);
}

// ---- a turn ----

void Driver::onBeginTurn(const Timer& timer) {
    gameUI->setPerspectiveButtonInteractability(!gameState().cueBallInHand);
    panelOf(*shooter()).setTimer(timer->endTime, static_cast<std::int64_t>(timer->duration));
    gameUI->onBeginTurn(std::dynamic_pointer_cast<H2HTimer>(timer));
    if (isLocalPlayersTurn() && std::exchange(isFirstShot, false)) beginFirstOwnTurn();
    shooter()->resetCallingShot();
    callShot().done();
    SyncH2HEventsProcessor::onBeginTurn(timer);
}

void Driver::beginFirstOwnTurn() {
    equipCueBall(ServiceLocator::instance()->getService<InventoryServiceApi>()->getSelectedCueBall(*user));
    const bool isBreak = gameState().inBreak();
    delayedCall(whileRunning(), isBreak ? 3.5f : 1.5f,
                [this] { gameUI->playFirstCueBallEquipAnim(isLocalPlayersTurn()); });
    if (isBreak) aiChatController.attemptAnyMessage(AIChatController::goodLuckIdentifier, 25);
}

void Driver::onAimChange(Vec3) {
    if (isLocalPlayersTurn() && matchSession->hasLocalPlayerTakenShot()) chargeCueBall();
}

void Driver::onInitiatingShot(const Player& player) {
    panelOf(*player).resetTimer();
    if (player->isLocalPlayer()) chargeCueBall();
}

void Driver::onStartShot(const Player& player) {
    gameUI->onStartShot(player);
    if (player->isLocalPlayer() && cueBallSystem) cueBallSystem->playerHasFirstShot = true;
}

void Driver::onBallSunk(PoolBall& ball, const Player& player) {
    SyncH2HEventsProcessor::onBallSunk(ball, player);
    gameUI->onBallSunk(ball);
}

void Driver::onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) {
    SyncH2HEventsProcessor::onEndShot(player, message, timer);
    gameUI->onEndShot(player);
    pocketCaller->clear();
}

void Driver::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    gameUI->onEndTime();
    pocketCaller->clear();
    SyncH2HEventsProcessor::onEndTime(timer);
    resetTimers();
    const bool isOwn = isLocalPlayersTurn();
    setGameMessage({localized(isOwn ? "gameplay.youRanOutOfTime" : "gameplay.opponentRanOutOfTime"), isOwn});
}

void Driver::onSkippingShot(const InputEventInfo& input) {
    SyncH2HEventsProcessor::onSkippingShot(input);
    pocketCaller->clear();
}

void Driver::resetTimers() {
    getPlayerUI()->resetTimer();
    getOpponentUI()->resetTimer();
}

void Driver::onReplacingTable() { gameUI->initBallReturn(gameState().pocketedBallIds); }
void Driver::setGameMessage(const MessageInfo& message) { gameUI->setGameMessage(message); }
void Driver::setHint(bool enable, const std::string& text) { gameUI->setHint(enable, text); }
void Driver::openOpponentsSpinModal(const SpinModalData& data) { gameUI->openOpponentsSpinModal(data); }

std::vector<Driver::Pot>& Driver::getUnHandledBonuses(const Player&) {
    return gameState().bonusState.unHandledPocketedBallInfo;
}

// ---- calling a pocket ----

bool Driver::isRequiredToCallShot(const SyncH2HPoolPlayer& player) { return pocketCaller->isRequiredOf(player); }
bool Driver::isOpponentCallingShot() { return isRequiredToCallShot(*SyncH2HPoolPlayer::otherPlayer()); }

Promise<> Driver::callShot() {
    if (isRequiredToCallShot(*shooter()) && shooter()->canShowDontScratchChatMessage())
        aiChatController.attemptAnyMessage(AIChatController::dontScratchIdentifier, 10);
    return pocketCaller->ask();
}

void Driver::onSelectingPocket(std::optional<int> pocketId, bool sendInfoToServer) {
    if (!pocketId || !gameInitialized) return;
    if (sendInfoToServer) sendPocketSelectedAction(*pocketId);
    pocketCaller->accept(*pocketId);
}

// ---- cue balls ----

void Driver::initCueBallSystem() {
    cueBallSystem = makeOwner<CueBallSystem>(user, getPlayerUI(), *gameUI->cueBallButton, RuzuDuzuPlayer::mainPlayer());
    cueBallSystem->SendCueBallDeductUpdate.add(*this, [this](const auto&) { sendStartAimActionUpdate(); });
    cueBallSystem->SendCueBallEquipUpdate.add(*this, [this](const auto& cueBall) { sendCueBallUpdate(cueBall); });
    // A match that is resumed goes on with the ball that it has been charged.
    const auto& match = user->h2hUserData->activeMatch;
    if (const auto* const charged = match ? user->inventory->cueBalls.find(match->consumedCueBallId) : nullptr)
        cueBallSystem->assignPlayerSpecifiedCueBall(*charged, false);
}

void Driver::equipCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    cueBallSystem->consumedViaShot = false;
    cueBallSystem->assignPlayerSpecifiedCueBall(cueBall, !std::exchange(firstTimeIn, false));
}

// Once a match.
void Driver::chargeCueBall() {
    auto& match = user->h2hUserData->activeMatch;
    const auto cueBall = cueBallSystem ? cueBallSystem->CurrentlyEquippedCueBall() : nullptr;
    if (!match || !cueBall || std::exchange(cueBallSystem->playerHasShotOrAimed, true)) return;
    if (std::exchange(match->consumedCueBallId, cueBall->cueBallId) == cueBall->cueBallId) return;
    cueBallSystem->consumedViaShot = true;
    cueBallSystem->processCueBall();
}

void Driver::setOpponentsCueBall(const std::shared_ptr<InventoryCueBall>& cueBall) {
    const std::string& id = cueBall->cueBallId;
    cueBall->config = ServiceLocator::instance()->getService<InventoryServiceApi>()->getCueBallProgressionItem(id);
    if (!cueBall->config) return;
    Inventory& inventory =
        *matchSession->matchInfo->players.at(static_cast<std::size_t>(matchSession->opponentPlayerIndex)).inventory;
    inventory.cueBalls.set(id, cueBall);
    inventory.selectedBag().selectedCueBallId = id;
    opponentPlayer()->cueBallProgressionItem = cueBall->config;
    opponentPlayer()->applyCueBall(true, false);
    getOpponentUI()->setCueBall(id);
    gameUI->cueBallButton->forceSetCueBallImage(id);
}

// ---- the end ----

void Driver::onForfeit() {
    gameManager().forfeit(opponentPlayer());
    SyncH2HEventsProcessor::onForfeit();
}

void Driver::gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results) {
    SyncH2HEventsProcessor::gotoMatchResultsState(results);
    UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews().done();
    gameInitialized = false;
    gameUI->hide();
    resetTimers();
    gameManager().stopGame();

    const auto data = std::make_shared<EightBallMatchResultLoadData>();
    fillMatchResultsData(*data);
    data->matchResultsHandler = matchResultsState.get();
    matchResultsState->matchSession = matchSession;
    matchResultsState->matchResultsScreenLoadData = data;
    if (matchSession->checkpointChallengeMatchId().empty())
        enter(*matchResultsState);
    else
        gameUI->playGenericEndingAnim(matchSession).continueWith(*this, [this] { quit(); }).done();
}

void Driver::handleGameStateDone(GameModeState& state) {
    if (&state != matchResultsState.get()) return;
    if (!matchResultsState->rematchMatchId) return quit();
    const auto& tour = matchSession->h2hConfig;
    openFrontEnd(
        TemplatePaths::LoadingVsMatch,
        LoadingVsMatchLoadData{tour, CurrencyType::Virtual, matchResultsState->rematchMatchId, tour->tourType});
}

void Driver::quit() { leave().forget(); }

Task<> Driver::leave() {
    FlowManager& flow = *FlowManager::instance();
    try {
        if (!wasTutorialMatch)
            co_await flow.processEndMatchResults(unlessEmpty(currentCueSchoolActiveItemId),
                                                 unlessEmpty(matchSession->checkpointChallengeMatchId()));
    } catch (const Exception&) {
        CrashManager::sendHandledCrashReport(std::current_exception());
        if (isAlive()) openFrontEnd(TemplatePaths::MainMenuScreen);
        co_return;
    }
    CrashManager::leaveBreadcrumb("H2HPoolGameModeController handleGameStateDone - Processed End Match Results");
    if (isAlive()) openNextScreen();
}

void Driver::openNextScreen() {
    if (matchSession->isFriendMatch()) return openFrontEnd(TemplatePaths::SocialScreen);
    if (wasTutorialMatch || !matchSession->checkpointChallengeMatchId().empty())
        return openFrontEnd(TemplatePaths::MainMenuScreen);
    openFrontEnd(TemplatePaths::TourSelectionScreen, TourSelectLoadData{TourType::eightball, matchSession->h2hConfig});
}
