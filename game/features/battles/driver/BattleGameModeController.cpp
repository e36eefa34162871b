#include "game/features/battles/driver/BattleGameModeController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/BattleAnalytics.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/driver/BattlePoolGameUIController.h"
#include "game/features/battles/screens/BattleStageScreens.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/flow/modes/MessageStates.h"
#include "game/online/radio/RadioManager.h"
#include "game/table/hud/EventMeters.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using Driver = BattleGameModeController;
using BattleUIUtil::battleService;
using GameAnalyticsUtils::sendAnalyticsBattleEvent;

namespace {

constexpr float secondsBeforeStageLoad = 1, secondsBeforeResults = 2;

UILayer& screens() { return layerOf(LayerType::Screen); }

}  // namespace

void BattleGameModeController::describe(TypeDescription<BattleGameModeController>& type) {
    type.name("BattleGameModeController").base<SoloGameModeDriver>().field("gameUI", &Driver::gameUI, required);
}

SoloGameUIController& BattleGameModeController::hud() const { return *gameUI; }

// ---- its life ----

void BattleGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    matchSession = battleService().getCurrentMatchSession();
    if (!matchSession || battleId() != loadData<BattleGameModeLoadData>().battleId)
        throw Exception("Attempting to play the wrong battle");
    preAimState = gameStateMgr->createGameState<PreAimState>(*this);
    loadAfter(prepare(), loadPromise, [=, this] { SoloGameModeDriver::beginLoad(loadPromise, data, restoreState); });
}

Task<> BattleGameModeController::prepare() {
    co_await createAndLoadMode();
    co_await waitUntil(
        [this] { return isCancelled() || matchSession->getLastBattleStageEvent<BattleStageStartedEvent>(); });
}

void BattleGameModeController::afterLoad() {
    SoloGameModeDriver::afterLoad();
    RadioManager::instance()->startRadio();
    subscribe<BattleUserStageRankingUpdatedEvent>([this](const auto& event) {
        const auto& ranking = event.battleStageRankingUpdatedEvent;
        if (isPlaying && ranking && ranking->stageIndex == currentHoleStageIndex && ranking->rank)
            takeRank(*ranking->rank);
    });
}

void BattleGameModeController::didShow() {
    SoloGameModeDriver::didShow();
    watchForCancellation().forget();
    playBattle().forget();
}

void BattleGameModeController::beginUnload(ViewPromise unloadPromise) {
    battleService().exitMatch(matchSession->matchInfo->id);
    RadioManager::instance()->stopRadio();
    SoloGameModeDriver::beginUnload(std::move(unloadPromise));
}

Task<> BattleGameModeController::waitInBattle(std::function<bool()> condition) {
    co_await waitUntil([&] { return !isOver && !isCancelled() && condition(); });
    matchSession = battleService().getCurrentMatchSession();
}

// Who is out has his place and its prize all the same, and no fee comes back to him.
bool BattleGameModeController::isCancelled() const {
    const auto end = matchSession->getBattleMatchCompletedEvent();
    return end && end->cancelled && !battleService().getCurrentMatchSession()->isEliminated;
}

BattleStageLoadData BattleGameModeController::stageData() const {
    const auto results = ofThisStage<BattleStageResultsEvent>();
    return {matchSession->battleConfig,
            matchSession->division,
            currentHoleStageIndex,
            ofThisStage<BattleStageStartedEvent>()->inputReadyTime,
            results ? results->stageLeaderboard : BattleStageLeaderboard(),
            matchSession->isEliminated};
}

// ---- stage after stage ----

// After the last one its results lead him on.
Task<> BattleGameModeController::playBattle() {
    do {
        co_await loadNextStage();
        if (!ofThisStage<BattleStageResultsEvent>()) {
            if (matchSession->isEliminated) break;
            co_await introduceStage();
            co_await playStage();
        }
        co_await showStageResults();
        co_await waitInBattle([this] { return ofThisStage<BattleStageCompleteEvent>() != nullptr; });
    } while (!matchSession->isEliminated && !isLastBattleStage());
    if (!matchSession->isEliminated) co_return;
    sendAnalyticsBattleEvent(AnalyticsName::LEAVE_BATTLE, AnalyticsWord::ELIMINATED, currentHoleStageIndex);
    openEndFlow();
}

// The latest that has begun: he may have been away for a whole one.
Task<> BattleGameModeController::loadNextStage() {
    const auto latest = [this] { return matchSession->getLastBattleStageEvent<BattleStageStartedEvent>()->stageIndex; };
    Ref<UIView> cover;
    if (currentHoleStageIndex >= 0) {
        cover = co_await openView(TemplatePaths::BattleStageLoadingScreen, LayerType::Splash, {});
        co_await waitFor(secondsBeforeStageLoad);
        screens().unloadAndHideAllViews().done();
        closePopups();
        if (cover && !isOver) cover->layer->unloadAndHideView(cover.get()).done();
    }
    co_await waitInBattle([&] { return latest() > currentHoleStageIndex; });
    currentHoleStageIndex = latest();
    sendAnalyticsBattleEvent(AnalyticsName::START_BATTLE, "start-stage");
    setUpStage();
}

void BattleGameModeController::setUpStage() {
    const int players = matchSession->maxPlayersForStage(currentHoleStageIndex);
    const auto& ownRow = ofThisStage<BattleStageStartedEvent>()->userLeaderboardRow;
    userRankCurrent = ownRow ? ownRow->rank.value_or(players) : players;
    PlacementMeter& meter = *gameUI->placementMeter;
    meter.reset();
    meter.setNumPayers(players);
    meter.setCurrentRank(userRankCurrent);
    meter.setMinPlacementRank(isLastBattleStage() ? players
                                                  : matchSession->getStageConfig(currentHoleStageIndex)->cutLine);
    gameUI->startStage(
        localized(isLastBattleStage() ? "battle.intro-title-final-round" : "battle.intro-title-normal-round",
                  {{"number", std::to_string(currentHoleStageIndex + 1)}}),
        matchSession->division->getName());
    onStageLoaded();
}

// Who comes late gets neither the rules nor the countdown.
Task<> BattleGameModeController::introduceStage() {
    if (!ofThisStage<BattleStageInputStartedEvent>())
        co_await openView(TemplatePaths::BattleRoundIntroModal, LayerType::Screen, stageData());
    co_await waitInBattle([this] { return ofThisStage<BattleStageInputStartedEvent>() != nullptr; });
    screens().unloadAndHideAllViews().done();
    gameUI->show();
    const Instant start = ofThisStage<BattleStageInputStartedEvent>()->inputStartTime;
    if (const double left = (start - TimeUtil::now()).totalSeconds(); left >= READY_GO_SECONDS) {
        PreShotMessage& message = preAimState->preShotMessage() = {};
        message.messageType = PreShotMessage::MessageType::readySetGo;
        message.holdTime = static_cast<float>(left);
        gameStateMgr->setGameState(*preAimState);
    }
    co_await waitInBattle([start] { return TimeUtil::now() >= start; });
    gameStateMgr->exitCurrentGameState();
}

// A shot that is rolling may come to its end, unless the results are quicker.
Task<> BattleGameModeController::playStage() {
    const Instant end = ofThisStage<BattleStageInputStartedEvent>()->inputEndTime;
    if (TimeUtil::now() < end) {
        isPlaying = true;
        onStageStartPlay();
        co_await waitInBattle([&] {
            gameUI->showSecondsLeft(static_cast<int>((end - TimeUtil::now()).wholeSeconds()));
            return (TimeUtil::now() > end && allowedToShowTimesUpMessage()) || ofThisStage<BattleStageResultsEvent>();
        });
        isPlaying = false;
        onStageStopPlay();
    }
    closePopups();
    gameUI->showTimesUp();
    co_await announce(BattleStageResult::TIMES_UP);
    co_await waitInBattle([this] { return ofThisStage<BattleStageResultsEvent>() != nullptr; });
}

// The crowd is heard when he crosses the cut line.
void BattleGameModeController::takeRank(int rank) {
    const int before = std::exchange(userRankCurrent, rank);
    const int cut = matchSession->getStageConfig(currentHoleStageIndex)->cutLine;
    if (!isLastBattleStage() && (before <= cut) != (rank <= cut)) onPassingCutLine(rank < before);
    if (rank != before) gameUI->placementMeter->setCurrentRank(rank);
}

Task<> BattleGameModeController::showStageResults() {
    const BattleStageLoadData stage = stageData();
    sendAnalyticsBattleEvent(AnalyticsName::STAGE_RESULTS, stage.isEliminated    ? AnalyticsWord::ELIMINATED
                                                           : stage.isLastStage() ? "done"
                                                                                 : "continue");
    const auto* const ownRow = matchSession->rowIn(stage.leaderboard);
    const auto result = BattleStageOverModalController::resultOf(stage, ownRow ? ownRow->rank : std::nullopt);
    if (result != BattleStageResult::NONE) {
        co_await announce(result);
        co_await waitFor(secondsBeforeResults);
    }
    co_await waitInBattle([] { return true; });
    const Ref<UIView> view = co_await openView(TemplatePaths::BattleRoundResultsScreen, LayerType::Screen, stage);
    if (auto* const results = dynamic_cast<BattleRoundResultsScreen*>(view.get()))
        results->onContinued.add(whileRunning(), [this] { openEndFlow(); });
    else if (isLastBattleStage())
        openEndFlow();
}

// The modal that said that time is up goes on to say what has come of it; the best have one of their own.
Task<> BattleGameModeController::announce(BattleStageResult result) {
    const bool isAmongBest = result == BattleStageResult::OVER_WINNER || result == BattleStageResult::OVER_TOP_10;
    auto* const open = dynamic_cast<BattleStageOverModalController*>(screens().getCurrentView());
    if (open && !isAmongBest) co_return open->setState(result);
    co_await openView(isAmongBest ? TemplatePaths::BattleOverModal : TemplatePaths::BattleStageOverModal,
                      LayerType::Screen, result);
}

// ---- the ways out ----

void BattleGameModeController::openEndFlow() {
    if (!std::exchange(isOver, true)) BattleUIUtil::openEndFlow(battleId(), false).done();
}

void BattleGameModeController::leaveBattle() {
    if (std::exchange(isOver, true)) return;
    sendAnalyticsBattleEvent(AnalyticsName::LEAVE_BATTLE, "left", currentHoleStageIndex);
    BattleUIUtil::returnToLobby();
}

// Not under the cover of the next stage, which would hide what he is told.
Task<> BattleGameModeController::watchForCancellation() {
    co_await waitUntil([this] { return !isOver && isCancelled() && !layerOf(LayerType::Splash).getCurrentView(true); });
    isOver = true;
    if (std::exchange(isPlaying, false)) onStageStopPlay();
    co_await tellPlayer("battle.alert-cancelled", "common.alert");
    if (isAlive()) BattleUIUtil::returnToLobby();
}
