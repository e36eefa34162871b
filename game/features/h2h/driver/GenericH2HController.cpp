/*
 * Connects a match session with the pool table: it chooses table and engine, builds the adapter's
 * config, equips both players and carries the match through to its results. Most decisions are
 * read from matchSession, which has to be there before setup begins. After a shot or a time-out,
 * waitForServerAfter waits for the server to close that input and open the next, and sets
 * isServerLate when this takes too long. Every frame onFrame turns such flags into at most one
 * notice. Table bonuses wait in a list of pots until the server has answered the shot.
 */
#include "game/features/h2h/driver/GenericH2HController.h"

#include <climits>

#include "engine/data/DateText.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TimeToReturn.h"
#include "game/features/h2h/driver/TableBonusRewards.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/table/hud/CommonPoolGameUIController.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/hud/PlayerHudElementController.h"
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/toolkit/Messengers.h"

using Driver = GenericH2HController;

namespace {
constexpr float playingOnTableDelay = 1.25f;  // seconds into the fly-by
// After an absence the server opens no input for three seconds, in which the player sees what he has missed.
const Duration usualWaitAfterReturn = Duration::fromSeconds(5);
}  // namespace

void GenericH2HController::describe(TypeDescription<GenericH2HController>& type) {
    // onBack is registered by name as well, so it can be reached by a way other than onBackButton,
    // whose check it doesn't repeat.
    type.name("GenericH2HController")
        .base<PoolGameModeBaseDriver>()
        .field("playingOnTableEventMessenger", &Driver::playingOnTableEventMessenger)
        .field("nineBallEngineTemplate", &Driver::nineBallEngineTemplate)
        .operation("onBack", &Driver::onBack);
}

void GenericH2HController::onViewWake() {
    // Set before the base wakes, so that whatever the base starts can already use it.
    h2hService = &service<H2HServiceApi>();
    PoolGameModeBaseDriver::onViewWake();
}

void GenericH2HController::didShow() {
    PoolGameModeBaseDriver::didShow();
    playSceneAudio();
}

void GenericH2HController::cleanup() {
    // Cleared first, so that work still waiting on this game sees that it is gone. The service is
    // looked up afresh because it may no longer exist by now, and without a session there is
    // nothing to leave.
    gameInitialized = false;
    if (auto* const service = ServiceLocator::safeGetService<H2HServiceApi>(); service && matchSession) {
        service->leaveChat(matchSession);
        service->clearMatchData(matchSession);
    }
    PoolGameModeBaseDriver::cleanup();
}

// ---- who is who ----

GenericH2HController::Player GenericH2HController::opponentPlayer() { return RuzuDuzuPlayer::players().at(1); }

// There is no check for unknown ids: whoever isn't the local user is taken for the opponent.
GenericH2HController::Player GenericH2HController::getRuzuDuzuPlayer(const std::string& userId) const {
    return isLocalUser(userId) ? RuzuDuzuPlayer::mainPlayer() : opponentPlayer();
}

const std::string& GenericH2HController::userIdOf(const RuzuDuzuPlayer& player) const {
    // Uses the index within the match, which can differ from the place in players(). The opponent
    // is at 1 there but may be player 0 of the match.
    return matchSession->getUserId(player.matchPlayerIndex);
}

const MatchPlayerInfo& GenericH2HController::localInfo() const {
    // A negative index turns into a huge number in the cast, so at() throws instead of reading
    // outside the list.
    return matchSession->matchInfo->players.at(static_cast<std::size_t>(matchSession->localPlayerIndex));
}
const MatchPlayerInfo& GenericH2HController::opponentInfo() const {
    return matchSession->matchInfo->players.at(static_cast<std::size_t>(matchSession->opponentPlayerIndex));
}

GenericGameModeUIController* GenericH2HController::genericUIController() { return gameUIController(); }
PlayerHudElementController* GenericH2HController::getPlayerUI() { return gameUIController()->userHudElement.get(); }
PlayerHudElementController* GenericH2HController::getOpponentUI() {
    return gameUIController()->opponentHudElement.get();
}
PlayerHudElementController& GenericH2HController::panelOf(const RuzuDuzuPlayer& player) {
    return player.isLocalPlayer() ? *getPlayerUI() : *getOpponentUI();
}

// ---- setting up ----

Promise<> GenericH2HController::initUI() {
    // Both panels load side by side, and the promise resolves when both are done.
    // makeAdapterConfig takes the players' names from these panels, so it belongs after this.
    return all(getPlayerUI()->setUserInfo(matchSession->localUserId),
               getOpponentUI()->setUserInfo(matchSession->opponentUserId));
}

TableSceneLoaderInfo GenericH2HController::determineTableToLoad() {
    if (matchSession->isInTutorial) return TableSceneLoaderInfo::createForFTUE();
    const auto isInCatalogue = [](const std::string& tableId) { return currentGameData()->tables.contains(tableId); };
    // Looks the table up with at(), which throws for an unknown id, so it may be asked only about
    // tables that isInCatalogue has accepted.
    const auto isOnDevice = [](const H2HMatchSession::TableChoice& table) {
        return !AssetManager::instance()->downloadRequiredForAssets(
            requiredResourcesForTable(*currentGameData()->tables.at(table.tableId)));
    };
    const H2HMatchSession::TableChoice table = matchSession->getTableBeingPlayedOn(isInCatalogue, isOnDevice);
    return TableSceneLoaderInfo::createFromInventory(*table.inventory, table.tableId);
}

std::shared_ptr<Template> GenericH2HController::getPoolEngineTemplate() const {
    return matchSession->h2hConfig->tourType == TourType::nineball ? nineBallEngineTemplate
                                                                   : PoolGameModeBaseDriver::getPoolEngineTemplate();
}

std::shared_ptr<H2HAdapterConfig> GenericH2HController::makeAdapterConfig() {
    // May be null if the match brings no layout. The check still runs then, and the config's
    // gameLayout stays unset.
    const MatchInfo::LayoutInfo* const layoutInfo = matchSession->matchInfo->defaultGameLayoutInfo();
    validateGameLayout(layoutInfo);
    const auto config = std::make_shared<H2HAdapterConfig>(playScene());
    config->localPlayerInfo = {getPlayerUI()->playerName(), matchSession->localUserId, nullptr};
    // Only the opponent can carry a bot's config; the local player gets null in that place.
    config->otherPlayerInfo = {getOpponentUI()->playerName(), matchSession->opponentUserId, opponentInfo().botConfig};
    config->matchId = matchSession->matchInfo->id;
    if (layoutInfo) config->gameLayout = std::make_shared<GameLayout>(layoutInfo->layout);
    config->isFTUEMatch = matchSession->isInTutorial;
    config->rules = matchSession->h2hConfig->rules;
    config->bonusConfig = getTableBonusConfig();
    return config;
}

TableBonusConfig GenericH2HController::getTableBonusConfig() const {
    const auto& host = matchSession->hostPlayersInventory;
    // The bonuses belong to the host's table, but the local player gets them only if he has
    // unlocked table bonuses himself. The tutorial has none.
    const bool areOffered = host && !matchSession->isInTutorial && localInfo().areTableBonusesUnlocked;
    // None if bonuses aren't offered, the host hasn't fitted this type or it is disabled. A felt
    // bonus of level 3 gives 3, and the same one disabled gives none.
    const auto levelOf = [&](TableBonusType type) -> std::optional<int> {
        const auto* const fitted = areOffered ? host->tableBonuses.find(type) : nullptr;
        return fitted && !(*fitted)->disabled ? std::optional((*fitted)->level) : std::nullopt;
    };
    return {levelOf(TableBonusType::felt), levelOf(TableBonusType::pocket), levelOf(TableBonusType::bumper),
            !localInfo().areTableBonusesUnlocked, !opponentInfo().areTableBonusesUnlocked};
}

int GenericH2HController::getTableBonusProgressionItemFrequency(TableBonusType bonusType, int level) {
    const auto item = service<InventoryServiceApi>().getTableBonusProgressionItem(bonusType, level);
    // An unknown item gives the largest int rather than zero, so the caller needs no case of its
    // own for it.
    return item ? item->frequency : INT_MAX;
}

void GenericH2HController::loadAccessories() {
    const Player local = RuzuDuzuPlayer::mainPlayer(), opponent = opponentPlayer();
    loadPlayerInventory(local, *localInfo().inventory, matchSession->localPlayerIndex);
    loadPlayerInventory(opponent, *opponentInfo().inventory, matchSession->opponentPlayerIndex);
    // Needs both inventories loaded, since it reads the cue that each player has been given.
    gameUIController()->init(local->cueProgressionItem->cueId, opponent->cueProgressionItem->cueId);
}

void GenericH2HController::setupCueBall(const Player& player, const Inventory& inventory) {
    // The base goes first, because the panel then shows the ball found in the player's
    // cueBallProgressionItem.
    PoolGameModeBaseDriver::setupCueBall(player, inventory);
    panelOf(*player).setCueBall(player->cueBallProgressionItem->cueBallId);
}

Task<> GenericH2HController::playFlyByCamSequence() {
    // A stage that is under way and no longer waits for the local player's readiness is being
    // rejoined, so the fly-by is skipped to get him to the table sooner.
    if (hasStageStarted() && !isServerWaitingForStageReadyAction(matchSession->localUserId)) return {};
    // Bound to whileRunning(), and sent during the fly-by, not after it.
    if (playingOnTableEventMessenger)
        delayedCall(whileRunning(), playingOnTableDelay, [this] { playingOnTableEventMessenger->SendMessages(); });
    return playFlyBy();
}

void GenericH2HController::initGame() { engine->startGame(); }

// ---- waiting for the server or the opponent ----

Task<> GenericH2HController::showInitialWaitMsgIfNecessary() {
    co_await waitFor(WAIT_TIME_BEFORE_SHOWING_WAIT_MSG);
    // A turn that had passed before a restart is announced once more, but doesn't begin.
    const bool hasTurnBegun = receivedAnyInputStartedEvent() && gameUIController()->isHUDDisplayed();
    // The waiting state is also what currentNotice reads to choose its last message.
    if (!hasTurnBegun && !matchSession->matchOver()) gameUIController()->setWaitingState(true);
}

void GenericH2HController::onFrame() {
    // Frames come before the engine and the players are set up, and opponentPlayer() would throw
    // then.
    if (!engine || !RuzuDuzuPlayer::initialized()) return;
    RuzuDuzuPlayer::mainPlayer()->isCutOff = isReconnecting;
    gameUIController()->setCutOff(isReconnecting);
    // Pushed ahead on every frame of an absence, so the wait counts from its end. If the
    // connection is back at second 100, a late server isn't mentioned before second 105.
    if (isReconnecting || isOpponentAway()) usualWaitEnds = TimeUtil::now() + usualWaitAfterReturn;
    const std::string notice = currentNotice();
    // The panel is touched only when the text changes. A countdown changes its text about once a
    // second, and an empty text takes the notice away.
    if (std::exchange(shownNotice, notice) != notice) gameUIController()->showNotice(notice);
}

// One at a time: what keeps the match from going on.
std::string GenericH2HController::currentNotice() {
    // The first case that applies wins: the player's own lost connection hides the opponent's
    // absence, and both hide a server that is merely late.
    if (matchSession->matchOver()) return "";
    if (isReconnecting) return withTimeToReturn(localized("gameplay.waiting-for-server"));
    // No turn begins while he is away, but one that has begun here is played.
    if (isOpponentAway() && !isShotInPlay() && !gameUIController()->userHudElement->isTimerRunning())
        return withCountdown(localized("gameplay.waiting-for-opponent-reconnection"), "gameplay.win-without-opponent",
                             opponentPlayer()->userConnectionStatusEvent->reconnectExpireTime);
    // The flag alone isn't enough after an absence, when the usual pause before the next input
    // would look like a delay.
    if (isServerLate && TimeUtil::now() >= usualWaitEnds) return localized("gameplay.waiting-for-server");
    if (!gameUIController()->isInWaitingState()) return "";
    return localized(matchSession->isOpponentABot ? "gameplay.poor-connection" : "gameplay.waiting-for-opponent");
}

void GenericH2HController::onEndShot(const Player&, const MessageInfo*, const Timer& timer) {
    // A timer of another kind becomes null in the cast, and waitForServerAfter then returns at
    // once.
    waitForServerAfter(std::dynamic_pointer_cast<H2HTimer>(timer)).forget();
}

void GenericH2HController::onEndTime(const std::shared_ptr<GameTimer>& timer) {
    waitForServerAfter(std::dynamic_pointer_cast<H2HTimer>(timer)).forget();
}

// The server closes an input, then opens the next. The player is told when either is late.
Task<> GenericH2HController::waitForServerAfter(std::shared_ptr<H2HTimer> timer) {
    if (!timer) co_return;
    // Copied out of the timer before the first wait, and captured by value, so the conditions
    // don't depend on what the timer is used for later.
    const InputEventInfo input{userIdOf(*timer->player), timer->shotIndex, timer->stageIndex};
    const std::function<bool()> isClosed = [this, input] { return isInputComplete(input); };
    const std::function<bool()> hasNext = [this, input] { return hasNextInputCome(input); };
    // Only the local player's own input is watched for closing. He sees nothing for the first few
    // seconds, then the notice until the server has closed it.
    if (isLocalUser(input.userId) && !co_await comesWithin(WAIT_TIME_BEFORE_SHOWING_WAIT_MSG, isClosed))
        co_await showWaitingForServerUntil(isClosed);
    // Once the game is over no further input is due. Otherwise the next one has its own time
    // allowed before the notice appears, as given by secondsUntilNextInput().
    if (engine->isGameOver() || co_await comesWithin(secondsUntilNextInput(), hasNext)) co_return;
    co_await showWaitingForServerUntil(hasNext);
}

// The condition is taken by value so that it lives as long as the coroutine, which goes on after
// the caller's expression has ended.
Task<bool> GenericH2HController::comesWithin(float seconds, std::function<bool()> condition) {
    const Instant end = TimeUtil::now() + Duration::fromSeconds(seconds);
    co_await waitUntil([&] { return condition() || TimeUtil::now() > end; });
    // The wait ends for either reason, so the condition is asked once more. If it is met just as
    // the time runs out, it still counts.
    co_return condition();
}

Task<> GenericH2HController::showWaitingForServerUntil(std::function<bool()> condition) {
    // Only a flag: onFrame picks it up and decides whether anything more pressing is to be shown.
    isServerLate = true;
    co_await waitUntil(std::move(condition));
    isServerLate = false;
}

bool GenericH2HController::isInputComplete(const InputEventInfo& input) const {
    const auto last = matchSession->lastInputCompleteEventFor(input.userId);
    return matchSession->matchOver() || answeredInputs.contains(input) ||
           (last && std::pair(last->stageIndex, last->shotIndex) >= std::pair(input.stageIndex, input.shotIndex));
}

bool GenericH2HController::hasNextInputCome(const InputEventInfo& input) const {
    // A finished stage counts too, because no further input will come in it and the wait would
    // otherwise not end.
    return matchSession->matchOver() || isStageComplete(input.stageIndex) ||
           matchSession->hasReceivedInputStartedEventAfter(input.userId, input.stageIndex, input.shotIndex);
}

bool GenericH2HController::isOpponentAway() const {
    const auto& status = opponentPlayer()->userConnectionStatusEvent;
    // Without a status he counts as present. A bot has no connection to lose, and after the match
    // nobody is waited for.
    return status && !status->connected && !matchSession->isOpponentABot && !matchSession->matchOver();
}

// ---- leaving early ----

Promise<> GenericH2HController::onBackButton() {
    // The button can be pressed before the engine exists or after the game is complete, and does
    // nothing then. The promise is resolved at once and doesn't wait for the menu to close.
    if (engine && !engine->ruzuDuzuGameManager->gameIsComplete) onBack();
    return Promise<>::resolved();
}

void GenericH2HController::onBack() {
    // The menu may still be open when the driver is gone or the match has ended, so both are
    // checked when the player confirms, not when the menu opens.
    const auto forfeit = [driver = Ref<Driver>(this)] {
        if (driver && !driver->matchSession->matchOver()) driver->onForfeit();
    };
    openModal(TemplatePaths::InGamePauseMenu,
              InGamePauseMenuUIController::LoadData{.ForfeitAction = forfeit, .ConfigItem = matchSession->h2hConfig});
}

void GenericH2HController::onForfeit() {
    sendForfeit().forget();
    addEventItem("SendForfeitMatch");
}

Task<> GenericH2HController::sendForfeit() {
    // Held by the coroutine until the server has answered or failed, so a second forfeit can't be
    // started by a tap in between.
    const InputLock lock = lockInput(EXIT_MODE_INPUT_LOCK, LockVisual::none);
    // Nobody awaits this task, so a failure has to be dealt with here. It is only logged, and the
    // input is released again.
    try {
        co_await h2hService->sendForfeitMatchAction();
        saveServerPromiseCompleteToEventLog(
            "H2H: sendForfeitMatchAction successfully received at " + toText(TimeUtil::now()), true);
    } catch (const Exception& failure) {
        saveServerPromiseFailureToEventLog("H2H: sendForfeitMatchAction Failure: " + failure.message(), true);
    }
}

// ---- table bonuses ----

void GenericH2HController::rewardPot(const Player& player, Pot pot, const H2HUserShotTakenAction* action) {
    // The pot can be seen before the server has answered the shot. Until processedTime is set it
    // is kept for processAnyUnHandledPocketBonuses; after that it is shown, or dropped if the
    // answer has no bonuses.
    const bool isAnswered = action && action->processedTime;
    if (!isAnswered)
        getUnHandledBonuses(player).push_back(pot);
    else if (action->tableBonuses)
        TableBonusRewards{*this, *engine, player, *action->tableBonuses}.showThoseOf(pot);
}

void GenericH2HController::processAnyUnHandledPocketBonuses(const H2HUserShotTakenAction& action) {
    const Player player = getRuzuDuzuPlayer(action.userId);
    // Returns before the list is touched, so the pots stay in it for a later call.
    if (!player->myTurn || !action.tableBonuses) return;
    // The list is emptied before the first bonus is shown, so no pot is rewarded twice, and pots
    // added meanwhile don't disturb the loop.
    for (const Pot pot : std::exchange(getUnHandledBonuses(player), {}))
        TableBonusRewards{*this, *engine, player, *action.tableBonuses}.showThoseOf(pot);
}

void GenericH2HController::rewardFeltBonus(const Player& player, const H2HUserShotTakenAction* action) {
    // Unlike a pot, a felt bonus isn't kept for later: without an action that carries bonuses,
    // nothing is shown.
    if (action && action->tableBonuses)
        TableBonusRewards{*this, *engine, player, *action->tableBonuses}.showFeltBonus();
}

// ---- the end ----

void GenericH2HController::gameIsOver() { gameUIController()->gameIsOver(); }

void GenericH2HController::gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>&) {
    // The game manager is told only when it was the opponent who gave up. The user id is read
    // after the check for a forfeit, as it is optional.
    if (matchSession->wasMatchForfeited() && !isLocalUser(*matchSession->forfeitUserId))
        engine->ruzuDuzuGameManager->forfeit(RuzuDuzuPlayer::mainPlayer());
}

void GenericH2HController::fillMatchResultsData(MatchResultsLoadData& data) const {
    const MatchInfo& match = *matchSession->matchInfo;
    const H2HConfigItem& tour = *matchSession->h2hConfig;
    data.localUserId = matchSession->localUserId;
    data.opponentUserId = matchSession->opponentUserId;
    data.isOpponentABot = matchSession->isOpponentABot;
    data.userTrophies = localInfo().getTotalTrophies();
    data.opponentTrophies = opponentInfo().getTotalTrophies();
    data.matchId = match.id;
    data.h2hConfig = matchSession->h2hConfig;
    data.coinPurse = matchSession->getPurse();
    data.startingTrophiesThisTourForUser = localInfo().getTrophiesForTour(tour.tour);
    data.startingTrophiesThisTourOpponent = opponentInfo().getTrophiesForTour(tour.tour);
    // A friend match moves no trophies either way, while zeroTrophiesToLose spares only the loser.
    // With 10 to lose and 20 to earn, a friend match gives 0 and 0, and a match with that flag 0
    // and 20.
    data.trophiesLost = match.isFriendMatch || match.zeroTrophiesToLose ? 0 : tour.trophiesLost;
    data.trophiesEarned = match.isFriendMatch ? 0 : tour.trophiesEarned;
    data.maxTrophies = tour.maxTrophies;
    data.byForfeit = matchSession->wasMatchForfeited();
    data.isInTutorial = matchSession->isInTutorial;
}
