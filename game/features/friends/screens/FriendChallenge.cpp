/*
 * Shows a friend's challenge as a popup or a toast, and a toast for a friend who comes online.
 * Both challenge views let FriendChallengeCard fetch the challenger and fill in the texts, and
 * hand the player's answer to UINotificationManager. The popup tracks an open challenge with
 * showAgain, the toaster by holding the lobby; whoever settles the challenge must clear that
 * first, or it is also put off. Both listen for new invites and close when theirs is no longer
 * valid.
 */
#include "game/features/friends/screens/FriendChallenge.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

// Dereferences the instance unchecked, so code that may run during shutdown asks instanceValid()
// first.
UINotificationManager& notifications() { return *UINotificationManager::instance(); }

void reportAnswer(const FriendMatchLobby& lobby, const char* result) {
    // May be null for a player without a league; the division is then reported as 0.
    const auto& league = currentUser()->leagueUserData->currentLeague;
    postAnalytics(AnalyticsName::H2H_CHALLENGE_RECEIVED,
                  {{AnalyticsKey::RESULT, result},
                   {AnalyticsKey::SENT_BY, lobby.creatorUserId},
                   {AnalyticsKey::SENT_TO, currentUser()->id},
                   {AnalyticsKey::USER_LOBBY_ID, lobby.id},
                   {AnalyticsKey::TOUR_LEVEL, UINotificationManager::tourOf(lobby)->tour},
                   {AnalyticsKey::GUEST_DIVISION_ID, league ? league->divisionId : 0}});
}

void decline(const std::shared_ptr<FriendMatchLobby>& lobby) {
    reportAnswer(*lobby, "declined");
    notifications().rejectChallengeRequest(lobby);
}

// The friend has withdrawn it, or it has run out.
void whenVoid(const Owner& listener, std::function<bool()> isVoid, std::function<void()> close) {
    // The lambda copies both functions, since it outlives this call. The event's content is
    // ignored: it is only the occasion to ask isVoid again. The view closes before the toast
    // appears.
    EventHub::instance()->subscribe<MatchInvitesReceivedEvent>(listener, [=](const MatchInvitesReceivedEvent&) {
        if (!isVoid()) return;
        close();
        showToast("friends.challenge-unavailable-body");
    });
}

}  // namespace

void FriendChallengeCard::describe(TypeDescription<FriendChallengeCard>& type) {
    type.name("FriendChallengeCard")
        .base<Component>()
        .field("message", &FriendChallengeCard::message, required)
        .field("trophyVal", &FriendChallengeCard::trophyVal, required)
        .field("userImage", &FriendChallengeCard::userImage, required);
}

// Fails for an unknown tour, a failed request or a card destroyed meanwhile. Callers rely on the
// failure to put the challenge off.
Task<> FriendChallengeCard::show(std::shared_ptr<FriendMatchLobby> lobby) {
    const auto tour = UINotificationManager::tourOf(*lobby);
    if (!tour) throw Exception("A challenge names the unknown tour " + lobby->matchConfigId);
    // Both requests are made before the wait, so neither has to wait for the other.
    const auto info = UserInfoManager::instance()->getSocialUserInfoData(lobby->creatorUserId);
    const auto summary = service<UserServiceApi>().getUserSummary(lobby->creatorUserId);
    co_await all(info, summary);
    // The card may have been destroyed during the wait; the fields below must not be touched then.
    if (!isAlive()) throw CancelledException();
    userImage->setUserAndImage(*info.value()).done();
    trophyVal->setText("<sprite name=\"trophy\"> " + localizedNumber(summary.value()->getAllTourTrophies()));
    // The name is chosen by another player and the text field reads markup, as the sprite tag
    // above shows, so the name is escaped.
    message->setText(localized("friends.challenge-notification-body",
                               {{"tour", localized("common.label.tour", {{"value", std::to_string(tour->tour)}})},
                                {"type", localized("common." + enumName(tour->tourType))},
                                {"user", Text::escape(info.value()->name)}}));
}

// ---- the popup ----

void FriendChallengeController::describe(TypeDescription<FriendChallengeController>& type) {
    using C = FriendChallengeController;
    type.name("FriendChallengeController")
        .base<UIScreen>()
        .operation("onAccept", &C::onAccept)
        .operation("onDecline", &C::onDecline)
        .operation("onOk", &C::onOk);
}

void FriendChallengeController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Read before data is moved into the base class below; the lobby is kept in a member for the
    // answers.
    const LoadData* const given = data.as<LoadData>();
    if (!given || !given->lobby) throw Exception("cannot load friend challenge without friend match lobby!");
    friendMatchLobby = given->lobby;
    // The screen's loading depends on the card, so the popup does not finish loading with empty
    // texts.
    addLoadDependency(getComponent<FriendChallengeCard>()
                          ->show(friendMatchLobby)
                          .toPromise()
                          .fail(*this, [this](const std::exception_ptr& failure) {
                              // Clearing the flag while reading it keeps beginUnload from putting
                              // the same challenge off a second time.
                              if (std::exchange(showAgain, false))
                                  notifications().processChallengeLater(friendMatchLobby);
                              // Passed on, so that the load still counts as failed.
                              throwFailure(failure);
                          }));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void FriendChallengeController::afterLoad() {
    UIScreen::afterLoad();
    // Without a value the popup stays until he answers. When the time runs out it counts as
    // "later": onOk dismisses, and beginUnload puts the challenge off.
    if (const auto seconds = loadData<LoadData>().showForSeconds)
        delayedCall(whileLoaded(), *seconds, [this] { onOk(); });
    // Once showAgain is false the challenge is settled, and an invite that is no longer valid is
    // then no news.
    whenVoid(
        whileLoaded(), [this] { return showAgain && !notifications().isValidInvite(friendMatchLobby); },
        [this] {
            // Must come before dismiss, or beginUnload would put off a challenge that no longer
            // exists.
            showAgain = false;
            dismiss();
        });
}

// It stays open while he chooses how to pay. A challenge that he has entered is no longer one to put off.
void FriendChallengeController::onAccept() {
    reportAnswer(*friendMatchLobby, "accepted");
    notifications().acceptChallengeRequest(friendMatchLobby);
}

void FriendChallengeController::onDecline() {
    // The back button leads here too and can be pressed while the popup still loads; that press
    // does nothing.
    if (loadState() != LoadState::DONE_LOADING) return;
    // Cleared first, so that unloading does not put off what he has just declined.
    showAgain = false;
    decline(friendMatchLobby);
    dismiss();
}

Promise<> FriendChallengeController::onBackButton() {
    onDecline();
    return Promise<>::resolved();
}

void FriendChallengeController::beginUnload(ViewPromise unloadPromise) {
    // Reached on each way out. The flag is still set if nothing has settled the challenge, as
    // after onOk. The exchange comes first, so the flag is cleared even when the manager is gone.
    if (std::exchange(showAgain, false) && UINotificationManager::instanceValid())
        notifications().processChallengeLater(friendMatchLobby);
    UIScreen::beginUnload(unloadPromise);
}

// ---- toasts ----

void FriendToast::describe(TypeDescription<FriendToast>& type) {
    type.base<UIView>().field("showForSeconds", &FriendToast::showForSeconds);
}

// The view and the animator are switched on together, and the timer then runs for showForSeconds,
// 3 unless the described field says otherwise.
void FriendToast::dropIn(std::function<void()> whenTimeIsUp) {
    beginShow();
    getComponent<Animator>()->setBool("on", true);
    timer = delayedCall(*this, showForSeconds, std::move(whenTimeIsUp));
}

void FriendToast::goBack() {
    // Otherwise the callback of a toast closed early would still fire, perhaps into the next one.
    timer.kill();
    beginHide();
    getComponent<Animator>()->setBool("on", false);
}

void FriendChallengeToaster::describe(TypeDescription<FriendChallengeToaster>& type) {
    type.name("FriendChallengeToaster")
        .base<FriendToast>()
        .operation("onDecline", &FriendChallengeToaster::onDecline)
        .operation("onOk", &FriendChallengeToaster::onOk);
}

void FriendChallengeToaster::onViewWake() {
    whenVoid(
        *this, [this] { return isShowing && !notifications().isValidInvite(friendMatchLobby); },
        [this] {
            goBack();
            friendMatchLobby.reset();
        });
}

void FriendChallengeToaster::onShow(std::shared_ptr<FriendMatchLobby> lobby) {
    // One challenge at a time: getIsShowing looks at the lobby, so a second one is ignored during
    // the fetch too.
    if (!lobby || getIsShowing()) return;
    friendMatchLobby = lobby;
    // The toast drops in only when the card is filled. If that fails it never appears, and the
    // challenge is put off.
    getComponent<FriendChallengeCard>()->show(lobby).toPromise().done(
        *this, [this] { dropIn([this] { onOk(); }); }, [this] { putOff(); });
}

void FriendChallengeToaster::onDecline() {
    if (!isShowing) return;
    goBack();
    // The exchange empties the member before decline runs, so the toaster is free for the next
    // challenge by then.
    decline(std::exchange(friendMatchLobby, {}));
}

void FriendChallengeToaster::onOk() {
    if (!isShowing) return;
    goBack();
    putOff();
}

// Serves a failed fetch as well as "later", so it does not ask whether the toast is visible.
void FriendChallengeToaster::putOff() { notifications().processChallengeLater(std::exchange(friendMatchLobby, {})); }

void FriendOnlineToaster::describe(TypeDescription<FriendOnlineToaster>& type) {
    type.name("FriendOnlineToaster")
        .base<FriendToast>()
        .field("profilePicController", &FriendOnlineToaster::profilePicController, required)
        .field("descriptionText", &FriendOnlineToaster::descriptionText, required);
}

void FriendOnlineToaster::onShow(const SocialUserInfo& socialUserInfo) {
    // Skipped when a toast is already up, nobody is logged in, or the player has no active season
    // entry. The order matters, since the last test dereferences the user.
    if (isShowing || !currentUser() || !currentUser()->rewardSeason->activeEntry) return;
    descriptionText->setText(
        localized("notification.friend-is-onlineNotification", {{"name", Text::escape(socialUserInfo.name)}}));
    profilePicController->setUserAndImage(socialUserInfo).done();
    dropIn([this] { goBack(); });
}
