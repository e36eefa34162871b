/*
 * Draws the rows of the friends list and carries out what their buttons ask. A row shows a friend,
 * a sent request or a received one, according to data->friendType, and refreshes its status line
 * when presence or challenge results change. The buttons start coroutines in the unnamed namespace
 * that ask the player, call the friend service and report a refusal. Those work on copies of the
 * user's info or id, since the row may change while a dialog is open. FriendRequestUIWidget is a
 * smaller view that answers a request without dialogs.
 */
#include "game/features/friends/screens/FriendRows.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/friends/screens/Gifts.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/widgets/TourWidgets.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/UserLobby.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UIUtil.h"

namespace {

using Row = SocialFriendViewItem;
using FriendType = SocialFriendViewItemData::FriendType;

constexpr int longestName = 20;

FriendServiceApi& friends() { return service<FriendServiceApi>(); }

// Trimmed but not escaped: fit for setLiteralText, while texts with markup need the name escaped
// afterwards. Escaping comes last so that trimming can't cut an escape in two.
std::string shortName(const SocialUserInfo& info) { return NameUtil::trimToLength(info.name, longestName); }
LocManager::Replacements naming(const SocialUserInfo& info) { return {{"user", Text::escape(shortName(info))}}; }

// The list changes by the server's push, not here.
Task<> tellIfRefused(Promise<FriendServiceApi::Refusal> answer, std::string titleKey, std::string messageKey) {
    // Held until the coroutine ends, so he can't press again while the answer is awaited. The
    // dialog below is not awaited, so the lock doesn't last as long as the dialog.
    const InputLock lock("FRIEND_REQUEST_LOCK");
    const FriendServiceApi::Refusal refusal = co_await answer;
    if (refusal) tellPlayer(messageKey, titleKey).done();
}

bool isOnline(const std::string& friendId) {
    // Somebody without a presence entry counts as offline.
    const auto* const presence = friends().GetCurrentPresenceInfos().find(friendId);
    return presence && presence->connected;
}

Task<> challenge(SocialUserInfo other) {
    // The cast gives null when there is no invite or when it is another kind of lobby.
    const auto invite =
        std::dynamic_pointer_cast<FriendMatchLobby>(service<MatchServiceApi>().getInviteFromFriend(other.userId));
    // The friend's own challenge goes first: he may accept it here, but whatever he answers, no
    // new one is created.
    if (UINotificationManager::isValidInvite(invite)) {
        const std::string question = localized("friends.challenge-cannot-create-body", naming(other)) + " \n\n " +
                                     localized("friends.challenge-cannot-create-body-footer", naming(other));
        const bool accepts = co_await askPlayer(question, "friends.challenge-cannot-create-title");
        if (accepts) UINotificationManager::instance()->acceptChallengeRequest(invite);
        co_return;
    }
    // Being offline is no obstacle, only a reason to ask; if he insists, he goes on to choose a
    // tour.
    if (!isOnline(other.userId)) {
        const bool insists = co_await askPlayer(localized("friends.confirm-play.friend-not-online", naming(other)));
        if (!insists) co_return;
    }
    openScreen(TemplatePaths::TourSelectionScreen,
               TourSelectLoadData{.tab = lastMatchedTourTab(), .friendUserId = other.userId});
}

// Whether he wants to hear of the other never again; empty when he has thought better of it.
Task<std::optional<bool>> askToBlock(std::string title, std::string text, std::string mildAnswer) {
    GenericModalData question{std::move(title), std::move(text), true, GenericModalData::EntryMood::Neutral};
    question.addButton("block", localized("social.remove-and-block"));
    question.addButton("mild", std::move(mildAnswer)).buttonTemplate = "widgets/DangerButton";
    const auto answer = co_await UIManager::instance()->openGenericPopup(question);
    // Three outcomes: "block" gives true, "mild" gives false, and a popup closed without an answer
    // gives nullopt. Callers must test for the answer before reading it.
    co_return answer ? std::optional(answer == "block") : std::nullopt;
}

Task<> remove(SocialUserInfo other) {
    const auto block =
        co_await askToBlock(localized("social.remove-friend-title"),
                            localized("social.remove-friend-question", naming(other)), localized("social.remove"));
    if (!block) co_return;
    co_await tellIfRefused(friends().removeFriend(other.userId, *block), "social.remove-friend-issue-title",
                           "social.remove-friend-issue-message");
}

// Asks nothing. The choice to block has been made already, by the button or in askAndDecline.
Task<> decline(std::string userId, bool block) {
    return tellIfRefused(friends().declineFriendRequest(userId, block), "social.friends.decline-friend-issue-title",
                         "social.friends.decline-friend-issue-message");
}

Task<> askAndDecline(SocialUserInfo other) {
    const auto block =
        co_await askToBlock(localized("social.decline-request-title"),
                            localized("social.decline-request-question", naming(other)), localized("friends.decline"));
    // The test asks whether he answered at all. An answer of false still declines, just without
    // blocking.
    if (block) co_await decline(other.userId, *block);
}

}  // namespace

void SocialFriendViewItem::describe(TypeDescription<SocialFriendViewItem>& type) {
    type.name("SocialFriendViewItem")
        .base<ListViewRow>()
        .field("profilePicController", &Row::profilePicController, required)
        .field("nameTextField", &Row::nameTextField, required)
        .field("statusTextField", &Row::statusTextField, required)
        .field("trophyCountTextField", &Row::trophyCountTextField, required)
        .field("coinCountTextField", &Row::coinCountTextField, required)
        .field("onGiftSent", &Row::onGiftSent)
        .operation("onPlayNow", &Row::onPlayNow)
        .operation("onSendGift", &Row::onSendGift)
        .operation("onRemoveFriend", &Row::onRemoveFriend)
        .operation("onAcceptFriendRequest", &Row::onAcceptFriendRequest)
        .operation("onDecline", &Row::onDecline)
        .operation("onDeclineFriendRequest", &Row::onDeclineFriendRequest)
        .operation("onClickingCancelPendingFriendRequest", &Row::onClickingCancelPendingFriendRequest)
        .operation("onMaxFriendsPressed", &Row::onMaxFriendsPressed);
}

void SocialFriendViewItem::onWake() {
    // One handler for both events, which arrive on different buses. It ignores whom the event is
    // about and redraws any friend row; rows not yet filled, and requests, which show other text
    // there, are skipped.
    const auto update = [this](const auto&) {
        if (data && data->friendType == FriendType::Friend) updateStatus();
    };
    EventHub::instance()->subscribe<FriendPresenceUpdatedEvent>(*this, update);
    EventBusRef::instance()->eventBus().subscribe<FriendChallengeStatsUpdatedEvent>(*this, update);
}

// Needs data and its socialUserInfo. It can run again for the same user or for another one, so
// each branch sets the look and the status text anew.
void SocialFriendViewItem::UpdateImmediateData() {
    const SocialUserInfo& info = *data->socialUserInfo;
    // The picture is requested only when the row changes to another user, not at each refresh.
    if (profilePicController->userId() != info.userId) profilePicController->setUserAndImage(info).done();
    nameTextField->setLiteralText(shortName(info));
    Looks& looks = *getComponent<Looks>();
    if (data->friendType == FriendType::Friend) {
        // The look is put together from words: a new friend who can get a first gift has "friend
        // new giftable", an old one without it just "friend".
        looks.setLook(std::string("friend") + (data->isNewFriend ? " new" : "") +
                      (data->eligibleForInitialGift ? " giftable" : ""));
        showFigures();
        updateStatus();
    } else if (data->friendType == FriendType::SentFriendRequest) {
        looks.setLook("sent");
        statusTextField->setText(localized("social.cancel-sent-request"));
    } else {
        // Anything that is neither a friend nor a sent request is treated as a received one. A
        // full friends list gets a look of its own.
        looks.setLook(data->amIMaxedOutOnFriends ? "received full" : "received");
        statusTextField->setText(localized("social.friends-request", {{"username", Text::escape(shortName(info))}}));
    }
}

// The summary may be missing. Dashes are written then, so that a reused row doesn't keep the
// figures of the user before.
void SocialFriendViewItem::showFigures() {
    const UserSummary* const summary = data->userSummary.get();
    trophyCountTextField->setText(summary ? localizedNumber(summary->getAllTourTrophies()) : "---");
    coinCountTextField->setText(summary ? UIUtil::amountText(summary->globalProgress.virtualCoins) : "---");
}

// Whether he is there, and the player's wins, losses and ties against him.
void SocialFriendViewItem::updateStatus() {
    const std::string& id = data->socialUserInfo->userId;
    const auto* const presence = friends().GetCurrentPresenceInfos().find(id);
    const auto* const played = currentUser()->friendChallenge->stats.find(id);
    // Without games against him there is no entry, and the default stats stand in.
    const FriendChallengeUserData::Stats stats = played ? *played : FriendChallengeUserData::Stats();
    // Without a presence entry the time is counted from a default Instant. The result is used only
    // when he is offline.
    const Duration away = TimeUtil::now() - (presence ? presence->lastSeen : Instant());
    const std::string status =
        isOnline(id) ? localized("friends.online")
                     : localized("friends.last-seen", {{"value", TimeUtilFormatter::timeElapsedFormatFriends(away)}});
    // With 3 wins, 1 loss and no ties, the status is followed by " · 3 - 1 - 0".
    statusTextField->setText(status + formatText(" · {0} - {1} - {2}", stats.wins, stats.losses, stats.ties));
    getComponent<Looks>()->show("online", isOnline(id));
}

void SocialFriendViewItem::onPlayNow() { challenge(*data->socialUserInfo).forget(); }
void SocialFriendViewItem::onRemoveFriend() { remove(*data->socialUserInfo).forget(); }
void SocialFriendViewItem::onMaxFriendsPressed() {
    tellPlayer("social.invite.friends.MAX_FRIENDS_REACHED", "social.list-full").done();
}

void SocialFriendViewItem::onSendGift() {
    // The exchange takes a list, here with one id. The callback is bound to the row, and the event
    // is raised only if the gift was really sent.
    exchangeGifts(GiftExchange::first, {data->socialUserInfo->userId}).toPromise().done(*this, [this](bool wasSent) {
        if (wasSent) onGiftSent.raise();
    });
}

void SocialFriendViewItem::onAcceptFriendRequest() {
    tellIfRefused(friends().acceptFriendRequest(data->socialUserInfo->userId), "social.accept-friend-issue-title",
                  "social.accept-friend-issue-message")
        .forget();
}

// The button itself says whether to block, so no question is asked, unlike in onDecline.
void SocialFriendViewItem::onDeclineFriendRequest(bool block) { decline(data->socialUserInfo->userId, block).forget(); }
void SocialFriendViewItem::onDecline() { askAndDecline(*data->socialUserInfo).forget(); }

void SocialFriendViewItem::onClickingCancelPendingFriendRequest() {
    tellIfRefused(friends().cancelFriendRequest(data->socialUserInfo->userId),
                  "social.friends.cancel-request-issue-title", "social.friends.cancel-friend-issue-message")
        .forget();
}

void FriendRequestUIWidget::describe(TypeDescription<FriendRequestUIWidget>& type) {
    using C = FriendRequestUIWidget;
    type.name("FriendRequestUIWidget")
        .base<Component>()
        .field("messageLabel", &C::messageLabel, required)
        .field("profilePicController", &C::profilePicController, required)
        .operation("onAccept", &C::onAccept)
        .operation("onDecline", &C::onDecline);
}

// Must run before the buttons are used: the widget keeps no id of its own, and both answers read
// it back from the picture controller.
void FriendRequestUIWidget::initialize(const SocialUserInfo& socialUserInfo) {
    messageLabel->setText(localized("friends.request", {{"username", Text::escape(shortName(socialUserInfo))}}));
    profilePicController->setUserAndImage(socialUserInfo).done();
}

void FriendRequestUIWidget::onAccept() { friends().acceptFriendRequest(profilePicController->userId()).done(); }

// Calls the service directly, so there is neither an input lock nor a message about a refusal as
// in the rows.
void FriendRequestUIWidget::onDecline(bool block) {
    friends().declineFriendRequest(profilePicController->userId(), block).done();
}
