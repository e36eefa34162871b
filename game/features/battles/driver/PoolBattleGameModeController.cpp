#include "game/features/battles/driver/PoolBattleGameModeController.h"

#include "engine/audio/AudioClip.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/battles/driver/BattlePoolGameUIController.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"
#include "game/table/rules/battle/BattleGameManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/TemplatePaths.h"

using Driver = PoolBattleGameModeController;
using BattleUIUtil::battleService;

void PoolBattleGameModeController::describe(TypeDescription<PoolBattleGameModeController>& type) {
    type.name("PoolBattleGameModeController")
        .base<BattleGameModeController>()
        .field("sfxMusicBedLoop", &Driver::sfxMusicBedLoop);
}

BattleGameManager& PoolBattleGameModeController::battleGameManager() const {
    return dynamic_cast<BattleGameManager&>(*poolEngineManager->ruzuDuzuGameManager);
}
int PoolBattleGameModeController::getShotsThisStage() const {
    return poolEngineManager ? battleGameManager().getShotsTakenThisStage() : 0;
}

Task<> PoolBattleGameModeController::createAndLoadMode() {
    co_await loadScenes();
    const auto config = std::make_shared<BattleAdapterConfig>(playScene(), getLoadedTableSize());
    config->gameUI = gameUI.get();
    poolEngineManager = co_await loadAndInitGameEngine<BattlePoolEngineManagerAdapter>(config);
    battleGameManager().setGameModeDriver(this);
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
    gameUI->init(*poolEngineManager);
    initCueBallSystem(*poolEngineManager);
    followSelectedCueBall();
}

void PoolBattleGameModeController::didShow() {
    playMusicBed();
    battleGameManager().showTable().done();
    BattleGameModeController::didShow();
}

// ---- a stage ----

void PoolBattleGameModeController::onStageLoaded() {
    isShotUnderWay = animatesCueBallChanges = false;
    battleGameManager().onStageLoaded(matchSession, [this](const BattleShotReport& report) { submitScore(report); });
}

void PoolBattleGameModeController::onStageStartPlay() {
    pickCueBallOfStage();
    battleGameManager().onStageStartPlay();
    gameUI->showActiveBalls();
    delayedCall(whileRunning(), CAMERA_SEQUENCE_DELAY, [this] {
        cueBallSystem->playFirstCueBallEquipAnim(true);
        animatesCueBallChanges = true;
    });
}

void PoolBattleGameModeController::onStageStopPlay() { battleGameManager().onStageStopPlay(); }
void PoolBattleGameModeController::onPassingCutLine(bool overCutLine) {
    battleGameManager().onPassingCutLine(overCutLine);
}

void PoolBattleGameModeController::pickCueBallOfStage() {
    const auto entry = battleService().getActiveUserBattleEntry(battleId());
    const auto match = entry ? entry->activeMatch : std::nullopt;
    const bool isCharged = match && match->consumedCueBallStageIndex == currentHoleStageIndex;
    renewCueBall(isCharged ? match->consumedCueBallId : "");
}

void PoolBattleGameModeController::onCueBallDeducted(const CueBallSystem::CueBall& cueBall) {
    GameAnalyticsUtils::sendAnalyticsConsumeUseCountEvent(
        AnalyticsMode::BATTLE, cueBallSystem->consumedViaShot,
        {{AnalyticsKey::EVENT_NAME, matchSession->battleConfig->getName()},
         {AnalyticsKey::DIFFICULTY, enumName(matchSession->division->divisionType)}});
    battleService()
        .sendAimOrCueBallUpdatedActionIfNeeded(cueBall->cueBallId, currentHoleStageIndex)
        .fail(*this, [](std::exception_ptr) {});
}

// ---- a shot ----

void PoolBattleGameModeController::onBeginTurn(const Timer&) { gameUI->showActiveBalls(); }

void PoolBattleGameModeController::onAimChange(Vec3) {
    if (getShotsThisStage() > 0) chargeCueBall();
}

void PoolBattleGameModeController::onInitiatingShot(const Player&) { chargeCueBall(); }

void PoolBattleGameModeController::onStartShot(const Player&) {
    isShotUnderWay = true;
    chargeCueBall();
}

// What was struck counts, though it is reported only when the balls lie still.
void PoolBattleGameModeController::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    battleGameManager().onShotSimResultsEvent(*(shotSimResult = results));
    if (isShotUnderWay)
        battleService().keepShot(equippedCueBallId(), currentHoleStageIndex,
                                 battleGameManager().foreseeReport(*results), *results);
}

// The rules report the end once more when the turn is handed back.
void PoolBattleGameModeController::onEndShot(const Player&, const MessageInfo*, const Timer&) {
    if (std::exchange(isShotUnderWay, false)) battleGameManager().onEndShot();
}

// Play goes on whatever becomes of it.
void PoolBattleGameModeController::submitScore(const BattleShotReport& report) {
    addEventItem("sendShotTakenAction: HoleIndex=" + std::to_string(currentHoleStageIndex) +
                 " score=" + std::to_string(report.score));
    battleService()
        .sendShotTakenAction(equippedCueBallId(), currentHoleStageIndex, report, shotSimResult.get())
        .fail(*this,
              [this](std::exception_ptr) { saveServerPromiseFailureToEventLog("Battle: sendShotTakenAction", true); });
    if (shotSimResult)
        GameAnalyticsUtils::sendAnalyticsEndOfBattleShotData(report.pocketedBalls, report.fouled, report.targetHitCount,
                                                             *shotSimResult);
    gameUI->showActiveBalls();
}

// ---- music, and the way out ----

void PoolBattleGameModeController::onBeastModeToggle(bool inBeastMode) {
    const std::size_t index = inBeastMode ? 1 : 0;
    if (std::exchange(beastModeIndex, index) != index) playMusicBed();
}

void PoolBattleGameModeController::playMusicBed() const {
    if (beastModeIndex < sfxMusicBedLoop.size()) SoundManager::instance()->playMusic(sfxMusicBedLoop[beastModeIndex]);
}

Promise<> PoolBattleGameModeController::onBackButton() {
    const auto forfeit = [driver = Ref<Driver>(this)] {
        if (driver) driver->confirmExit().forget();
    };
    if (!isOver)
        openModal(TemplatePaths::InGamePauseMenu,
                  InGamePauseMenuUIController::LoadData{.ForfeitAction = forfeit, .isBattleRoyale = true});
    return Promise<>::resolved();
}

Task<> PoolBattleGameModeController::confirmExit() {
    if (co_await askPlayer("battle.quit") && isAlive()) leaveBattle();
}
