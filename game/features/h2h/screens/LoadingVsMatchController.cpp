/*
 * Takes the player from a chosen tour to the loading of the match. afterLoad fills in his own
 * column, didShow sends the request, and the match in the answer goes to follow, which listens for
 * updates of that one session; a rematch is already made and goes straight there. The first null
 * entry among an update's events starts prepareMatch, which plays the reveal while the table
 * downloads and then loads the game mode. The flags matchMade, matchStarted and
 * cancellationRequested link the callbacks with the coroutines, which check the screen's life
 * token after waiting on the server.
 */
#include "game/features/h2h/screens/LoadingVsMatchController.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/checkpoint/api/CheckpointLoadData.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HGameModes.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/screens/MatchupColumnController.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UIUtil.h"

namespace {

using Versus = LoadingVsMatchController;

// The two waits add up, so rollStakesIntoPrize holds the screen for at least four seconds.
constexpr float secondsBeforeStakes = 2, secondsAfterStakes = 2;
// How long before the server's deadline the wait for the table download is given up.
const Duration timeToSitDown = Duration::fromSeconds(20);
constexpr const char *cancelledCode = "CANCELLED_MATCH_REQUEST", *rejectedCode = "REJECTED_MATCH_REQUEST";

H2HServiceApi& h2hService() { return service<H2HServiceApi>(); }

// A failure that is no ServiceApiException has no code of its own, so it matches none of the known
// ones and ends in the callers' general branch.
std::string codeOf(const Exception& failure) {
    const auto* const refusal = dynamic_cast<const ServiceApiException*>(&failure);
    return refusal ? refusal->errorCode : "";
}

// A friend who prefers another tour challenges him in his turn, which the next screen offers.
bool isChallengedBy(const std::string& friendId) {
    const auto invite = service<MatchServiceApi>().getInviteFromFriend(friendId);
    return invite && invite->isNew;
}

// Each known code maps to the stem of two text keys: "friends.challenge-too-old" becomes
// "friends.challenge-too-old-body" and "friends.challenge-too-old-title". A code that isn't in the
// map gets the general message.
void tellWhyNotWithFriend(const std::string& code) {
    const std::map<std::string, std::string> reasons = {{rejectedCode, "friends.challenge-canceled"},
                                                        {"SIM_INCOMPATIBLE_TOO_OLD", "friends.challenge-too-old"},
                                                        {"SIM_INCOMPATIBLE_TOO_NEW", "friends.challenge-too-new"}};
    const auto reason = reasons.find(code);
    if (reason == reasons.end()) return tellPlayer("game.alert.unable-create", "common.sorry").done();
    tellPlayer(reason->second + "-body", reason->second + "-title").done();
}

// The host's table. Where that fails, the match is played on one that the device has.
Promise<> downloadTableOfMatch(const H2HMatchSession& session) {
    const auto& tables = currentGameData()->tables;
    // The first predicate admits an id only if the game data list it, which the lookup with at()
    // below relies on. The second accepts whatever it is asked about.
    const auto choice = session.getTableBeingPlayedOn([&](const std::string& id) { return tables.contains(id); },
                                                      [](const auto&) { return true; });
    return PoolUIUtil::downloadTableAssetIfRequired(*tables.at(choice.tableId));
}

// The server gives the match to whoever is there in time.
bool mustSitDown(const H2HMatchSession& session) {
    // Without a started stage there is no deadline, and the download may take its time. With a
    // clientReadyTimeout of 12:01:00 this turns true just after 12:00:40.
    const auto stage = session.lastStageStartedEvent();
    return stage && TimeUtil::now() + timeToSitDown > stage->clientReadyTimeout;
}

}  // namespace

void LoadingVsMatchController::describe(TypeDescription<LoadingVsMatchController>& type) {
    // onBack is registered as an operation although it is private, and onBackButton leads to the
    // same method, so both ways of going back follow one set of rules.
    type.name("LoadingVsMatchController")
        .base<UIScreen>()
        .field("header", &Versus::header, required)
        .field("userColumn", &Versus::userColumn, required)
        .field("opponentColumn", &Versus::opponentColumn, required)
        .field("prizeField", &Versus::prizeField, required)
        .field("checkpointPrize", &Versus::checkpointPrize, required)
        .field("opponentUserStatusLabel", &Versus::opponentUserStatusLabel, required)
        .field("backButton", &Versus::backButton, required)
        .field("onStateSearch", &Versus::onStateSearch)
        .field("onStateFound", &Versus::onStateFound)
        .field("onChallengePending", &Versus::onChallengePending)
        .field("onChallengeInMatch", &Versus::onChallengeInMatch)
        .field("onChallengeReady", &Versus::onChallengeReady)
        .field("onRevealStakes", &Versus::onRevealStakes)
        .field("onRollCoins", &Versus::onRollCoins)
        .field("onRevealCheckpoint", &Versus::onRevealCheckpoint)
        .field("onSetBackButtonInteractable", &Versus::onSetBackButtonInteractable)
        .operation("onBack", &Versus::onBack);
}

void LoadingVsMatchController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added ahead of the base call, so that the background is already among the dependencies when
    // the load begins.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void LoadingVsMatchController::afterLoad() {
    UIScreen::afterLoad();
    // Everything below, and each later step of the screen, reads this copy, so it has to be filled
    // before anything else looks at the tour.
    request = loadData<LoadData>();
    if (auto* const toasts = UINotificationManager::instance()) toasts->clearAllMissionNotifications();
    if (auto* const menuTable = CustomTablesSceneManager::instance()) menuTable->matchBackground();
    header->show(*request.h2hConfigItem);
    // Hiding the button also turns off onBackButton, which asks whether it is active. During the
    // tutorial neither way leads out.
    backButton->setActive(PoolFTUEManager::isTutorialFinished());

    if (request.h2hConfigItem->maxTrophies == 0)
        for (const auto& column : {userColumn, opponentColumn}) column->hideTrophies();
    const auto user = currentUser();
    userColumn->setUserInfo(user->id, user->h2hUserData->getTour(request.h2hConfigItem->tourType).getTotalTrophies())
        .forget();
    userColumn->setEquipment(user->inventory->selectedBag());
    // A lobby without a known friend is shown as an ordinary search. From here on friendId is
    // known to be set, and showFriendsState, subscribed below, depends on that.
    if (!isFriendTourSelection() || !request.friendId) return onStateSearch.raise();
    // The zero stands in for the trophies until presentOpponent sets the total that comes with the
    // match.
    opponentColumn->setUserInfo(*request.friendId, 0).forget();
    opponentUserStatusLabel->setText(localized("common.pending"));
    onChallengePending.raise();
    subscribe(&Versus::showFriendsState);
}

void LoadingVsMatchController::didShow() {
    UIScreen::didShow();
    // Has to be set before the request goes out, since later reports measure from it. The start
    // event itself is sent without a time.
    matchmakingStartTime = TimeUtil::now();
    report(AnalyticsName::H2H_MATCHMAKING_START, false);
    if (request.rematchMatchId) return follow(*request.rematchMatchId);
    // onBack sends a cancellation only once the screen is done showing. A press before that leaves
    // just the flag, and it is honoured here before any request is made.
    if (cancellationRequested) return transitionOut();
    (isFriendTourSelection() ? joinFriendsLobby() : joinMatch()).forget();
}

// ---- asking for the match ----

// A request that the server drops by itself is made again.
Task<> LoadingVsMatchController::joinMatch() {
    const auto& challenge = request.userCheckpointChallenge;
    const auto challengeId = challenge ? std::optional(challenge->checkpointChallengeId) : std::nullopt;
    // Taken before the first wait, because the screen may be unloaded by the time the server
    // answers. After each wait the token is asked before any member is touched.
    const CancellationToken loaded = whileLoaded().lifeToken();
    while (!cancellationRequested) {
        try {
            const auto match =
                co_await h2hService().joinMatch(request.h2hConfigItem, request.currencyType, challengeId);
            // cancellationRequested is deliberately not consulted here: if the server found a
            // match before the cancellation reached it, the match goes ahead.
            if (!loaded.isCancelled()) onJoined(*match);
            co_return;
        } catch (const Exception& failure) {
            if (loaded.isCancelled()) co_return;
            // The cancelled code comes both from the player's own withdrawal and from the
            // server's. It falls through to the loop condition, which tells them apart by
            // cancellationRequested. Any other failure ends the search with a message.
            if (codeOf(failure) != cancelledCode) {
                report(AnalyticsName::H2H_MATCHMAKING_FAILED);
                tellPlayer("gameplay.alert.unable-create", "common.sorry").done();
                co_return transitionOut();
            }
        }
        // Stands outside the handler because C++ allows no co_await inside a catch block. The
        // pause of a frame also keeps repeated drops from turning into a loop without rest.
        co_await nextFrame(loaded);
    }
    // Reached only with cancellationRequested set, since the other ways out of the loop return.
    report(AnalyticsName::H2H_MATCHMAKING_CANCELLED);
    transitionOut();
}

Task<> LoadingVsMatchController::joinFriendsLobby() {
    const CancellationToken loaded = whileLoaded().lifeToken();
    try {
        // userLobbyId has a value here, as didShow chooses this method by isFriendTourSelection().
        // Unlike joinMatch, a dropped request is not made again.
        const auto match = co_await h2hService().joinMatchByUserLobbyId(request.h2hConfigItem, *request.userLobbyId,
                                                                        request.currencyType);
        if (!loaded.isCancelled()) onJoined(*match);
    } catch (const Exception& failure) {
        if (loaded.isCancelled()) co_return;
        const std::string code = codeOf(failure);
        const bool isRejected = code == rejectedCode || code.starts_with("SIM_INCOMPATIBLE_");
        // Three outcomes are told apart: withdrawn, turned down by the friend or by differing
        // versions, and failed. The time is left out of all three.
        report(code == cancelledCode ? AnalyticsName::START_H2H_CANCELLED
               : isRejected          ? AnalyticsName::FRIEND_MATCH_REJECTED
                                     : AnalyticsName::START_H2H_FAILED,
               false);
        if (code == cancelledCode) co_return transitionOut();
        // Nothing is said when the friend turned this down but has sent a new invite of his own,
        // because the social screen loaded next lets the player answer it.
        if (code != rejectedCode || !isChallengedBy(request.friendId.value_or(""))) tellWhyNotWithFriend(code);
        FlowManager::instance()->loadFrontEndScreen(TemplatePaths::SocialScreen).done();
    }
}

void LoadingVsMatchController::onJoined(const MatchInfo& match) {
    // Comes first so that the session's updates are listened for before the reports and the saving
    // of settings.
    follow(match.id);
    report(AnalyticsName::H2H_MATCHMAKING_SUCCESS);
    reportEntryFee();
    const std::string key = "MODE.LAST_MATCHED_TOUR_TYPE", tab = enumName(request.tourType);
    // Spares a save when the player keeps to the same kind of tour.
    if (currentClientSettings().isKeyValuesEqual(key, tab)) return;
    editableClientSettings().keyValues[key] = JsonValue(tab);
    saveClientSettings();
}

void LoadingVsMatchController::report(const char* eventName, bool withTime) const {
    GameAnalyticsUtils::report(eventName, [&](AnalyticsEvent::Parameters& data) {
        data.addIfMissing(AnalyticsKey::MODE, GameAnalyticsUtils::getH2HGameMode(request.h2hConfigItem->tourType));
        // A search begun at 12:00:05 and answered at 12:00:17 reports 12 seconds.
        if (withTime) data.addIfMissing(AnalyticsKey::TIME, (TimeUtil::now() - matchmakingStartTime).totalSeconds());
        const auto& challenge = request.userCheckpointChallenge;
        GameAnalyticsUtils::fillCheckpointChallengeFields(challenge ? &*challenge : nullptr, data);
    });
}

void LoadingVsMatchController::reportEntryFee() const {
    const H2HConfigItem& tour = *request.h2hConfigItem;
    // Tickets have a price of their own in tokenCost. The coin cost is asked for with the friend
    // flag, as rollStakesIntoPrize does, so that the reported fee and the shown stake come from
    // the same source.
    const int fee =
        request.currencyType == CurrencyType::TicketsH2H ? tour.tokenCost : tour.getCoinCost(isFriendTourSelection());
    GameAnalyticsUtils::sendAnalyticsCurrencyFlow(
        {{static_cast<float>(fee), request.currencyType}}, AnalyticsWord::ENTRY_FEES, AnalyticsWord::H2H_MATCH, true,
        {{AnalyticsKey::TOUR_LEVEL, tour.tour}, {AnalyticsKey::MODE, enumName(tour.tourType)}});
}

void LoadingVsMatchController::showFriendsState(const MatchInvitesReceivedEvent& event) {
    for (const auto& lobby : event.matchInvites) {
        // Once the match is made the label belongs to the real opponent, and a late invite must
        // not overwrite it. Other lobbies and invites still marked new are passed over too.
        if (matchMade || lobby->id != request.userLobbyId || lobby->isNew) continue;
        const std::string* const state = lobby->gameStates.find(*request.friendId);
        if (!state) continue;
        // The state's own text completes the key, so each state that can arrive here needs a
        // matching "friends.challenge-" entry.
        opponentUserStatusLabel->setText(localized("friends.challenge-" + *state));
        onChallengeInMatch.raise();
    }
}

Promise<> LoadingVsMatchController::onBackButton() {
    if (backButton->isActiveSelf()) onBack();
    // Resolved at once: the promise says that the press was taken, not that the screen has gone.
    return Promise<>::resolved();
}

// The server's answer may be a match all the same.
void LoadingVsMatchController::onBack() {
    // A match that is made, or a rematch that was agreed on the results, can't be left from here.
    if (matchMade || request.rematchMatchId) return;
    // Set before cancelMatch, so that joinMatch finds it when the request ends and leaves instead
    // of asking again. This method doesn't close the screen itself; the end of the request does,
    // or didShow if none was sent.
    cancellationRequested = true;
    if (doneShowing()) h2hService().cancelMatch();
}

// The tour selection opens at the tour that he has left; a view that knows nothing of it gets its own data back. A new
// player comes from nowhere.
void LoadingVsMatchController::transitionOut() {
    Box data;
    if (layer->getPreviousViewInHistory() == TemplatePaths::TourSelectionScreen && !isFriendTourSelection())
        data = TourSelectLoadData{request.tourType == TourType::fastbreak ? TourType::fastbreak : TourType::eightball,
                                  request.h2hConfigItem};
    // Comes after the tour data and replaces them, so a checkpoint challenge wins when both apply.
    if (request.userCheckpointChallenge) data = CheckpointChallengeLoadData{*request.userCheckpointChallenge};
    const auto leaveForMenu = [] { FlowManager::instance()->loadFrontEndScreen(TemplatePaths::MainMenuScreen).done(); };
    // The callbacks are tied to FlowManager and not to this screen, which is the very thing that
    // goes away. The main menu is the way out when there is no going back.
    layer->goBack(data).done(*FlowManager::instance(), [](const auto&) {}, leaveForMenu);
}

// ---- from the match that is made to its table ----

void LoadingVsMatchController::follow(const std::string& matchId) {
    // The filter keeps its own copy of the id, because the parameter is a reference that need not
    // outlive this call, while the subscription does.
    subscribe<H2HMatchSessionUpdatedEvent>(
        [this](const auto& event) { onSessionUpdated(event); },
        [matchId](const auto& event) { return event.matchSession->matchInfo->id == matchId; });
}

void LoadingVsMatchController::onSessionUpdated(const H2HMatchSessionUpdatedEvent& event) {
    for (const auto& matchEvent : event.matchEvents) {
        // A null entry is the sign that the match is made. The exchange lets prepareMatch start
        // once, however many such entries follow. The casts below turn a null pointer into null,
        // so the same entry can pass through them.
        if (!matchEvent && !std::exchange(matchMade, true)) prepareMatch(event.matchSession).forget();
        // One that is over before it began, because the opponent has left, still has its results.
        matchStarted |= dynamic_cast<H2HMatchStartedEvent*>(matchEvent.get()) ||
                        dynamic_cast<H2HMatchCompleteEvent*>(matchEvent.get());
    }
}

// The session is taken by value: the coroutine outlasts the event that brought it, and its own
// share keeps the session alive through each wait.
Task<> LoadingVsMatchController::prepareMatch(std::shared_ptr<H2HMatchSession> session) {
    const CancellationToken loaded = whileLoaded().lifeToken();
    onSetBackButtonInteractable.raise(false);
    // Started before the reveal so that the two overlap. The wait at the end asks only whether it
    // is still pending, not how it ended.
    const Promise<> table = downloadTableOfMatch(*session);
    try {
        co_await presentOpponent(session);
        co_await rollStakesIntoPrize(session);
    } catch (const CancelledException&) {
        // Passed on so that a screen which has been closed doesn't go on to load a match.
        throw;
    } catch (const Exception&) {
        logException(std::current_exception());  // he has paid: no show keeps him from his match
    }
    // The server's start is needed in either case; a near deadline replaces only the finished
    // download. If the table is ready before the reveal is over, this passes as soon as the match
    // has started.
    co_await until([&] { return matchStarted && (!table.isPending() || mustSitDown(*session)); }, loaded);
    loadGameMode();
}

Task<> LoadingVsMatchController::presentOpponent(std::shared_ptr<H2HMatchSession> session) {
    // A reference into the session, which stays valid across the wait below because the coroutine
    // holds the session itself.
    const MatchPlayerInfo& opponent = session->matchInfo->players.at(session->opponentPlayerIndex);
    service<SocialUserServiceApi>().invalidateSocialUserInfo(opponent.userId);
    // Awaited before the event is raised, so that the found or ready state doesn't appear over an
    // empty column.
    co_await opponentColumn->setUserInfo(opponent.userId, opponent.getTotalTrophies());
    if (opponent.inventory) opponentColumn->setEquipment(opponent.inventory->selectedBag());
    (isFriendTourSelection() ? onChallengeReady : onStateFound).raise();
}

Task<> LoadingVsMatchController::rollStakesIntoPrize(std::shared_ptr<H2HMatchSession> session) {
    const CancellationToken loaded = whileLoaded().lifeToken();
    // A checkpoint challenge is paid with its token, so both columns show 0 and the coin animation
    // further down is skipped. The two waits still apply.
    const int stake = hasStakes() ? session->h2hConfig->getCoinCost(session->isFriendMatch()) : 0;
    userColumn->setCoinAmount(stake);
    opponentColumn->setCoinAmount(stake);
    // Matches the value from which the tween below starts, so the number doesn't jump.
    prizeField->setText("0");
    if (request.userCheckpointChallenge) checkpointPrize->show(*request.userCheckpointChallenge);
    (hasStakes() ? onRevealStakes : onRevealCheckpoint).raise();
    co_await seconds(secondsBeforeStakes, TimeKind::unscaled, loaded);
    if (hasStakes()) {
        userColumn->deductCoins(stake);
        opponentColumn->deductCoins(stake);
        UIUtil::tweenBetweenValues(0, session->getPurse(), 1, *prizeField, "{0}");
        onRollCoins.raise();
    }
    co_await seconds(secondsAfterStakes, TimeKind::unscaled, loaded);
}

void LoadingVsMatchController::loadGameMode() {
    // Takes the finished search out of the history, so that going back later doesn't open it
    // again.
    if (layer) layer->removeLastViewFromHistory();
    FlowManager::instance()->loadGameMode(gameModeOf(request.h2hConfigItem->tourType));
}
