/*
 * Runs three actions of the match results: asking for a rematch, leaving, and befriending the
 * opponent. Each needs its setData first, as the other methods read what it stores. Rematch and
 * exit are joined only by RematchInitiatedEvent on the bus: while a request is out, leaving
 * withdraws it, and the end of that request brings the exit. The change of screen itself is left
 * to the results handler that both are given.
 */
#include "game/features/h2h/screens/MatchResultsActions.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

using Rematch = MatchResultsRematchAction;

H2HServiceApi& h2hService() { return service<H2HServiceApi>(); }
EventBus& bus() { return EventBusRef::instance()->eventBus(); }

}  // namespace

// ---- MatchResultsRematchAction ----

void MatchResultsRematchAction::describe(TypeDescription<MatchResultsRematchAction>& type) {
    type.name("MatchResultsRematchAction")
        .base<Component>()
        .field("rematchButton", &Rematch::rematchButton, required)
        .operation("rematch", &Rematch::rematch);
}

void MatchResultsRematchAction::setData(std::shared_ptr<MatchResultsLoadData> data, bool isFriendMatch) {
    results = std::move(data);
    isFriendsMatch = isFriendMatch;
    const bool isOffered = !results->isInTutorial && !results->byForfeit;
    rematchButton->object().setActive(isOffered);
    // True while a human opponent may still be waiting for an answer. A bot, a forfeit and the
    // tutorial owe nobody one.
    needToRejectRematch = isOffered && !results->isOpponentABot;
    bus().subscribe<H2HOpponentRematchStatusEvent>(*this, [this](const H2HOpponentRematchStatusEvent& event) {
        const H2HOpponentRematchStatusMessage& news = event.rematchStatusMessage;
        // Both ids are compared, so news about another match or from another player leaves this
        // button alone.
        if (news.matchId == results->matchId && news.userId == results->opponentUserId &&
            news.status == decltype(news.status)::REJECTED)
            takeRejection();
    });
}

// Leaving the results without a rematch tells the opponent so. payAndJoin clears the flag once the
// rematch is joined, and takeRejection once he has refused; otherwise this would reject something
// already settled. The service is looked up in the form that may return null, hence the check.
void MatchResultsRematchAction::onDestroy() {
    auto* const h2h = ServiceLocator::safeGetService<H2HServiceApi>();
    if (needToRejectRematch && h2h) h2h->rejectRematch(results->matchId);
}

Task<> MatchResultsRematchAction::askForRematch() {
    // Off for as long as the payment question is open, so that a second press can't open another.
    // Each way back to an open offer goes through resetButton.
    rematchButton->setInteractable(false);
    const std::optional<CurrencyPrice> price = co_await askHowToPay();
    if (!isAlive()) co_return;
    if (!price) co_return resetButton();
    // A human may refuse while the question is open, and takeRejection has then set matchRejected.
    // Neither that case nor a bot goes on to payAndJoin, so no price is deducted.
    if (!results->isOpponentABot && !matchRejected) co_return co_await payAndJoin(*price);
    h2hService().fakeUserRematch();
    showWaiting(!matchRejected);
}

Task<std::optional<CurrencyPrice>> MatchResultsRematchAction::askHowToPay() {
    CurrencyPrice coins, tickets;
    coins.price = results->h2hConfig->getCoinCost(isFriendsMatch);
    coins.currency = CurrencyType::Virtual;
    tickets.price = results->h2hConfig->tokenCost;
    tickets.currency = CurrencyType::TicketsH2H;
    GenericModalData question{.title = localized("common.payment-options.title"),
                              .message = localized("common.payment-options.body"),
                              .showCloseButton = true,
                              .entryMood = GenericModalData::EntryMood::Neutral};
    question.addButton("coins", getCurrencyText(coins));
    question.addButton("tickets", getCurrencyText(tickets));
    const auto answer = co_await UIManager::instance()->openGenericPopup(question);
    // Closing the popup gives no answer, and the caller then restores the button without charging
    // anything.
    if (!answer) co_return std::nullopt;
    co_return answer == "coins" ? coins : tickets;
}

// Paying and joining have separate handlers because they fail differently: a payment that falls
// through quietly restores the button, while a refused request goes to onRefused, which looks at
// the code.
Task<> MatchResultsRematchAction::payAndJoin(CurrencyPrice price) {
    try {
        co_await FlowManager::instance()->attemptDeductCurrency({price});
    } catch (const Exception&) {  // he didn't buy what he lacks
        if (isAlive()) resetButton();
        co_return;
    }
    if (!isAlive()) co_return;
    // Announced only after the payment, because from this moment leaving means withdrawing a
    // request and not simply closing the results.
    setWaiting(true);
    try {
        const auto match = co_await h2hService().rematch(results->h2hConfig, results->matchId, price.currency);
        needToRejectRematch = false;
        if (results->matchResultsHandler) results->matchResultsHandler->rematch(match->id);
    } catch (const Exception& failure) {
        if (isAlive()) onRefused(failure);
    }
}

void MatchResultsRematchAction::onRefused(const Exception& failure) {
    const auto* const refusal = dynamic_cast<const ServiceApiException*>(&failure);
    const std::string code = refusal ? refusal->errorCode : "";
    // Returns before setWaiting(false) on purpose. That would publish the end of the request, and
    // an exit action already leaving would answer it with a second exit.
    if (code == "CANCELLED_MATCH_REQUEST") return results->matchResultsHandler->exit();
    setWaiting(false);
    if (code == "REJECTED_MATCH_REQUEST") return takeRejection();
    resetButton();
    tellPlayer("gameplay.alert.unable-create", "common.sorry").done();
}

void MatchResultsRematchAction::rejectBotRematch() {
    takeRejection();
    h2hService().rejectBotRematch();
}

// Final for these results: matchRejected is not cleared again, and resetButton respects it. Only
// the button's look changes here. The event is left to onRefused, since a request may still be out
// and leaving must withdraw it until it ends.
void MatchResultsRematchAction::takeRejection() {
    matchRejected = true;
    needToRejectRematch = false;
    rematchButton->setInteractable(false);
    showWaiting(false);
}

void MatchResultsRematchAction::showWaiting(bool waits) { rematchButton->getComponent<Looks>()->show("busy", waits); }

void MatchResultsRematchAction::setWaiting(bool waits) {
    showWaiting(waits);
    bus().publish(RematchInitiatedEvent{waits});
}

// Does not bring back a button whose rematch was refused in the meantime.
void MatchResultsRematchAction::resetButton() { rematchButton->setInteractable(!matchRejected); }

// ---- MatchResultsExitAction ----

void MatchResultsExitAction::describe(TypeDescription<MatchResultsExitAction>& type) {
    type.name("MatchResultsExitAction")
        .base<Component>()
        .field("canvasGroup", &MatchResultsExitAction::canvasGroup, required);
}

void MatchResultsExitAction::setData(bool inTutorial, Ref<IMatchResults> handler) {
    isInTutorial = inTutorial;
    matchResultsHandler = std::move(handler);
    bus().subscribe<RematchInitiatedEvent>(*this, [this](const RematchInitiatedEvent& event) {
        rematchInitiated = event.isRematchInitiated;
        // The request has failed while he was withdrawing it.
        if (!rematchInitiated && isLeaving && matchResultsHandler) matchResultsHandler->exit();
    });
}

void MatchResultsExitAction::exit() {
    // A second press does nothing, so the step is reported once and at most one withdrawal is
    // sent.
    if (std::exchange(isLeaving, true)) return;
    canvasGroup->blocksRaycasts = false;
    if (isInTutorial) PoolFTUEManager::sendAnalyticsForStep(PoolFTUEManager::H2H_EXIT_STEP, false);
    // The handler isn't called here. If the withdrawal succeeds, the rematch action exits when its
    // request ends; if the opponent's consent was faster, the rematch goes ahead.
    if (rematchInitiated) return h2hService().cancelMatch();
    CrashManager::leaveBreadcrumb("MatchResultsExitAction.exit");
    if (matchResultsHandler) matchResultsHandler->exit();
}

// ---- MatchResultsAddFriendAction ----

void MatchResultsAddFriendAction::describe(TypeDescription<MatchResultsAddFriendAction>& type) {
    type.name("MatchResultsAddFriendAction")
        .base<Component>()
        .field("addFriendButton", &MatchResultsAddFriendAction::addFriendButton, required)
        .operation("addFriend", &MatchResultsAddFriendAction::addFriend);
}

void MatchResultsAddFriendAction::setData(std::string opponentId) {
    opponentUserId = std::move(opponentId);
    const auto* const friends = ServiceLocator::safeGetService<FriendServiceApi>();
    // Offered only if a request would make sense: the friend service exists, the two are neither
    // friends nor already asked, the opponent is no tutorial bot, and the player has finished the
    // tutorial and unlocked friends.
    addFriendButton->object().setActive(
        friends && !friends->isFriend(opponentUserId) && !friends->hasSentFriendRequestToUser(opponentUserId) &&
        !UserInfoManager::isFtueBot(opponentUserId) && PoolFTUEManager::isTutorialFinished() &&
        isFeatureUnlocked(CueSchoolUnlock::Friends));
}

void MatchResultsAddFriendAction::addFriend() {
    addFriendButton->setInteractable(false);
    auto& friends = service<FriendServiceApi>();
    // Read before the request is sent, because sending may change it and the message afterwards
    // depends on how things stood.
    const bool hasBeenAsked = friends.hasReceivedFriendRequestFromUser(opponentUserId);  // then both have
    const auto tell = [this, hasBeenAsked](const FriendServiceApi::Refusal& refusal) {
        addFriendButton->setInteractable(true);
        // A refusal leaves the button in place for another try. Without one the request is done
        // and the button disappears.
        addFriendButton->object().setActive(refusal.has_value());
        showToast(refusal        ? "social.request-issue-message"
                  : hasBeenAsked ? "social.code.valid"
                                 : "social.cancel-sent-request");
    };
    // For a request that failed without an answer. The button was never hidden, so making it
    // respond again is enough.
    const auto offerAgain = [this] {
        addFriendButton->setInteractable(true);
        showToast("social.request-issue-message");
    };
    friends.sendFriendRequest(opponentUserId).done(*this, tell, offerAgain);
}
