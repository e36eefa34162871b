/*
 * Runs the lucky shot from loading to leaving. Loading waits for the event, tells the server that
 * the session is active and builds the table; a fly-by then leads to the modal. Its play button
 * starts playShot, the table's callbacks follow the shot, and finishShot opens the modal again
 * with the result. shotTakenResultPromise carries the server's answer from the simulation to
 * finishShot, while shotsAtStart keeps the counts from before the shot for the analytics. Music
 * and equipment follow the live count of free shots.
 */
#include "game/features/luckyshot/screens/LuckyShotGameModeController.h"

#include "engine/audio/AudioClip.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/luckyshot/screens/LuckyShotModalController.h"
#include "game/features/luckyshot/screens/LuckyShotPoolGameUIController.h"
#include "game/features/luckyshot/widgets/LuckyShotWidget.h"
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/rules/luckyshot/LuckyShotGameLogic.h"
#include "game/table/rules/luckyshot/LuckyShotGameManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/LayerType.h"

using Driver = LuckyShotGameModeController;

namespace {

// A shot's end takes at least 0.4 + 1.6 + 0.8 = 2.8 seconds before the modal returns, and longer
// if the server answers late.
constexpr float secondsBeforeVerdict = 0.4f, secondsOfVerdict = 1.6f, secondsForTargetToGo = 0.8f;
constexpr float secondsForModalToGo = 0.3f;
// The position is the event's ring index, counted from the centre, so the order must stay as it
// is: ring 2 is reported as THIRD.
constexpr const char* ringNames[] = {"INNER", "SECOND", "THIRD", "OUTER"};

LuckyShotServiceApi& luckyShotService() { return service<LuckyShotServiceApi>(); }

}  // namespace

void LuckyShotGameModeController::describe(TypeDescription<LuckyShotGameModeController>& type) {
    type.name("LuckyShotGameModeController")
        .base<SoloGameModeDriver>()
        .field("gameUI", &Driver::gameUI, required)
        .field("freeTrackLoop", &Driver::freeTrackLoop)
        .field("paidTrackLoop", &Driver::paidTrackLoop);
}

SoloGameUIController& LuckyShotGameModeController::hud() const { return *gameUI; }
// Reads the user's live data, which can change during a shot. Code that needs the earlier counts
// uses shotsAtStart instead.
const LuckyShotUserData& LuckyShotGameModeController::shots() const { return *user->luckyShotUserData; }

// ---- coming and going ----

void LuckyShotGameModeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Checked before anything is fetched or sent, so a locked player starts no session on the
    // server.
    if (!isFeatureUnlocked(CueSchoolUnlock::LuckyShot)) throw Exception("The lucky shot is locked");
    loadAfter(loadTable(), loadPromise, [=, this] { SoloGameModeDriver::beginLoad(loadPromise, data, restoreState); });
}

// The server pushes the event after the login, and a link may have led here even sooner.
Task<> LuckyShotGameModeController::fetchEvent() {
    constexpr float longestWait = 5, step = 0.1f;
    // Asks every 0.1 seconds for about 5 seconds, so roughly fifty times, and ends at the first
    // event found. Running out of time throws, which keeps loadTable from going on with a null
    // event.
    for (float waited = 0; waited < longestWait; waited += step) {
        currentLuckyShotData = luckyShotService().getCurrentLuckyShotEventData();
        if (currentLuckyShotData) co_return;
        co_await waitFor(step);
    }
    throw Exception("There is no lucky shot for this player");
}

// The event has to come first, since the table's config dereferences it. The engine must exist
// before the cue ball system, the inventory and the HUD, which are set up on it afterwards.
Task<> LuckyShotGameModeController::loadTable() {
    co_await fetchEvent();
    // Not awaited, so a slow answer does not hold up the loading. beginUnload sends the matching
    // false.
    luckyShotService().sendLuckyShotSessionState(true).done();
    LuckyShotWidget::markSeen();
    co_await loadScenes();
    const auto table = std::make_shared<LuckyShotAdapterConfig>(playScene(), getLoadedTableSize());
    table->luckyShotUserData = shots();
    table->luckyShotData = *currentLuckyShotData;
    luckyShotPoolEngineManager = co_await loadAndInitGameEngine<LuckyShotPoolEngineManagerAdapter>(table);
    initCueBallSystem(*luckyShotPoolEngineManager);
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
    gameUI->setCueBallButtonLock(true);
    gameUI->init(*luckyShotPoolEngineManager);
}

void LuckyShotGameModeController::didShow() {
    SoloGameModeDriver::didShow();
    playLuckyShotAudio();
    introduce().forget();
}

// The game is started before the first modal opens, so playShot finds a running table. No reward
// is passed, as no shot has been taken on this visit.
Task<> LuckyShotGameModeController::introduce() {
    co_await playFlyBy();
    luckyShotPoolEngineManager->startGame();
    showIntroScreen(std::nullopt);
    co_await lookFromAbove();
}

void LuckyShotGameModeController::beginUnload(ViewPromise unloadPromise) {
    // The service may already be gone when the screen unloads, hence the lookup that can yield
    // null instead of luckyShotService().
    if (auto* const service = ServiceLocator::safeGetService<LuckyShotServiceApi>())
        service->sendLuckyShotSessionState(false).done();
    // Leaving between a shot and its prize would otherwise keep the currency bar paused until this
    // controller is destroyed.
    balancesHeld.reset();
    SoloGameModeDriver::beginUnload(std::move(unloadPromise));
}

// Going back opens the pause menu instead of leaving. Its forfeit button is what calls quit.
Promise<> LuckyShotGameModeController::onBackButton() {
    openModal(TemplatePaths::LuckyShotPauseMenu,
              InGamePauseMenuUIController::LoadData{
                  .ForfeitAction = [this] { quit(); },
                  .RulesAction = [] { tellPlayer("luckyShot.rules-body", "luckyShot.rules-title").done(); }});
    return Promise<>::resolved();
}

void LuckyShotGameModeController::quit() { leaveTo(TemplatePaths::MainMenuScreen); }

// ---- the event's equipment; where the catalogue lacks it, his own ----

void LuckyShotGameModeController::setupCue(const Player& player, const Inventory& inventory) {
    // The key depends on the shot that comes next: cue_freeLS while a free shot is left, otherwise
    // cue_paidLS. A missing entry and an empty list both fall back to the player's own cue;
    // otherwise the first level is used, on the table and in the HUD alike.
    const auto* const levels =
        currentGameData()->luckyShotCueProgressionConfig.find(isFreeShot() ? "cue_freeLS" : "cue_paidLS");
    if (!levels || levels->empty()) return SoloGameModeDriver::setupCue(player, inventory);
    player->setupCue(levels->front());
    gameUI->setUserCue(levels->front()->cueId);
}

void LuckyShotGameModeController::setupCueBall(const Player& player, const Inventory& inventory) {
    // Chosen like the cue, but the entry is a single ball rather than a list of levels, so only a
    // missing key falls back.
    const auto* const ball =
        currentGameData()->luckyShotCueBallProgressionConfig.find(isFreeShot() ? "cueball_freeLS" : "cueball_paidLS");
    if (!ball) return SoloGameModeDriver::setupCueBall(player, inventory);
    player->setupCueBall(*ball, false, false);
    equipCueBall(std::make_shared<InventoryCueBall>(InventoryCueBall{(*ball)->cueBallId, 1, std::nullopt, *ball}));
}

void LuckyShotGameModeController::playLuckyShotAudio() {
    SoundManager::instance()->playMusic(isFreeShot() ? freeTrackLoop : paidTrackLoop);
}

// ---- shot after shot ----

void LuckyShotGameModeController::showIntroScreen(std::optional<LuckyShotReward> reward) {
    // The modal holds these callbacks and may call them after this controller has gone. The Ref is
    // tested at the time of the call, and then nothing happens.
    const auto whileHere = [self = Ref<Driver>(this)](auto action) {
        return [self, action] {
            if (self) action(*self);
        };
    };
    closePopups();
    gameUI->hide();
    const LuckyShotModalController::LoadData data{
        .CurrentLuckyShotData = currentLuckyShotData,
        .CurrentReward = std::move(reward),
        .FreeShots = shots().freeShotsRemaining,
        .PaidShots = shots().paidShotsRemaining,
        .PlayCallback = whileHere([](Driver& driver) { driver.playShot().forget(); }),
        .QuitCallback = whileHere([](Driver& driver) { driver.quit(); }),
        .CollectedCallback = whileHere([](Driver& driver) { driver.balancesHeld.reset(); })};
    openView(TemplatePaths::CorvaneShotModal, LayerType::Screen, data)
        .toPromise()
        .done(whileRunning(), [this](const Ref<UIView>& view) {
            // The HUD is hidden by now, so without the modal the player would have no way to go
            // on.
            if (!view) quit();
        });
}

Task<> LuckyShotGameModeController::playShot() {
    LuckyShotPoolEngineManagerAdapter& table = *luckyShotPoolEngineManager;
    // Before the first shot the game is not complete, so the fresh table is used as it is. Later
    // the modal gets 0.3 seconds to go before the table is reset with the rings won so far.
    if (LuckyShotGameLogic::gameState()->gameIsComplete) {
        co_await waitFor(secondsForModalToGo);
        table.reset(shots().targetIndexesAchieved);
    }
    playLuckyShotAudio();
    // Loaded again for each shot, as the last one may have used up the free shots and the paid
    // equipment is then due.
    loadPlayerInventory(RuzuDuzuPlayer::mainPlayer(), *user->inventory, 0);
    gameUI->show();
    table.luckyShotGameManager().playNextShot(nullptr);
}

void LuckyShotGameModeController::onBeginTurn(const Timer&) { gameUI->onBeginTurn(); }

void LuckyShotGameModeController::onStartShot(const Player&) {
    gameUI->onStartShot();
    // Copied before the start analytics are sent, and kept so that the end analytics describe the
    // same shot even if the server has updated the live data in between.
    shotsAtStart = shots();
    sendAnalyticsStartEndData(true);
}

// The server hears of the shot before it has been seen: leaving takes nothing back.
void LuckyShotGameModeController::onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) {
    const LuckyShotPoolEngineManagerAdapter& table = *luckyShotPoolEngineManager;
    // The simulation's ring index is that of the table, while the server counts all rings of the
    // event, so eventRingOf translates it before it is sent.
    const auto ring =
        table.eventRingOf(LuckyShotGameLogicProcessor().processSimResults(*results, table).ringIndexReached);
    // Taken before the request, so that a balance raised by the prize does not show until the
    // modal has handed it out.
    balancesHeld.emplace();
    // A failure is reported and turned into an empty result. finishShot can then await the promise
    // without catching and still bring the modal back.
    shotTakenResultPromise = luckyShotService().sendTakeShot(ring).then(
        *this, [](const LuckyShotReward& reward) { return std::optional(reward); },
        [](std::exception_ptr failure) {
            CrashManager::sendHandledCrashReport(failure);
            return std::optional<LuckyShotReward>();
        });
}

void LuckyShotGameModeController::onEndShot(const Player&, const MessageInfo* message, const Timer&) {
    sendAnalyticsStartEndData(false);
    luckyShotPoolEngineManager->targetRingEnd();
    // The message is copied because finishShot goes on after this callback has returned, when the
    // pointer may no longer be valid.
    finishShot(message ? std::optional(*message) : std::nullopt).forget();
}

Task<> LuckyShotGameModeController::finishShot(std::optional<MessageInfo> message) {
    co_await waitFor(secondsBeforeVerdict);
    gameUI->onEndShot(message ? &*message : nullptr);
    // The verdict is already on display while this waits for the server, so a slow answer only
    // lengthens it.
    const std::optional<LuckyShotReward> reward = co_await shotTakenResultPromise;
    co_await waitFor(secondsOfVerdict);
    if (const auto& target = luckyShotPoolEngineManager->targetRingController) target->animateOff(true);
    co_await waitFor(secondsForTargetToGo);
    showIntroScreen(reward);
    // Ring 0 is a prize as well, hence the comparison with zero. A miss has a reward with a
    // negative index and therefore no note to clear.
    if (reward && reward->ringIndex >= 0)
        service<UserMessageServiceApi>().clearUserMessage(shots().prizeNoteId()).done();
    // Told after the modal has opened, since showIntroScreen closes popups first and would take
    // this one with it.
    if (!reward) tellPlayer("luckyShot.not-counted", "common.alert").done();
}

void LuckyShotGameModeController::sendAnalyticsStartEndData(bool start) {
    // Judged from the copy, because the live count may already have dropped when the end is
    // reported.
    const bool isFree = shotsAtStart.freeShotsRemaining >= 1;
    AnalyticsParameters parameters{
        {AnalyticsKey::LUCKY_SHOT_ID, std::string("shotGuid")},
        {AnalyticsKey::SESSION_ID, user->activeSessionId.empty() ? AnalyticsWord::NONE : user->activeSessionId},
        {AnalyticsKey::SHOT_TYPE, std::string(isFree ? "lucky-shot" : "corvane-shot")},
        {AnalyticsKey::DIFFICULTY_NUM, std::to_string(currentLuckyShotData->config.difficultyLevel)},
        {AnalyticsKey::TROPHIES, user->h2hUserData->getTotalTrophies()},
        {AnalyticsKey::PUZZLE_ID, currentLuckyShotData->config.id}};
    // The division goes with the start alone, and is left out for a player without a league.
    if (const auto& league = user->leagueUserData->currentLeague; start && league)
        parameters.set(AnalyticsKey::DIVISION, league->divisionId);
    const auto reached =
        luckyShotPoolEngineManager->eventRingOf(luckyShotPoolEngineManager->getCurrentTargetRingIndex());
    // Ring states go with the end alone. If ring 1 was won before and ring 2 is hit, a paid shot
    // reports both as won at the end, a free shot just ring 2. After a miss the earlier rings stay
    // as they were.
    for (int ring = 0; !start && ring < std::ssize(ringNames); ++ring) {
        const bool wasCleared = shotsAtStart.targetIndexesAchieved.contains(ring);
        parameters.set(std::string("RING_STATUS_START_") + ringNames[ring], wasCleared);
        parameters.set(std::string("RING_STATUS_END_") + ringNames[ring],
                       ring == reached || (wasCleared && !(isFree && reached)));
    }
    postAnalytics(start ? "lucky-shot-start" : "lucky-shot-end", parameters);
}
