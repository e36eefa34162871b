/*
 * Collects news while the game runs and shows it one piece at a time. The subscriptions made in
 * `startup` fill the queues for invitations, friends' logins and mission progress; `tick`, driven
 * by the periodic ping, picks one source and calls its show method. Most of these leave their
 * entry waiting while another view is in the way. An invitation leads to a modal, a toaster or a
 * later try, and `accept` takes it on to the match. Since it can be withdrawn meanwhile,
 * `isValidInvite` is asked again after the waits.
 */
#include "game/flow/notifications/UINotificationManager.h"

#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/friends/api/FriendLoadData.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2hchallenge/api/TemplatePaths.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/match/api/MatchServiceApi.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/season/api/AchievementServiceApi.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

namespace Paths = TemplatePaths;

// Serves two purposes: `startup` caches these views so that `toasterAt` finds them, and
// `isSafeToProcessNotification` goes through them to see whether one is showing. A new toaster
// needs its place here for both.
constexpr const char* toasterPaths[] = {Paths::SeasonPassToaster,
                                        Paths::FriendOnlineToaster,
                                        Paths::InGameFriendChallengeModal,
                                        Paths::H2HChallengeMultiplierUpdateModal,
                                        Paths::H2HChallengeProgressUpdateModal,
                                        Paths::GuildPointsToaster};

MatchServiceApi& matches() { return service<MatchServiceApi>(); }

// The queue must not be empty, since `front` has no meaning then; `tick` checks this before it
// calls the show methods.
template<class T>
T takeFirst(std::deque<T>& queue) {
    T first = std::move(queue.front());
    queue.pop_front();
    return first;
}

template<class Toaster>
Toaster* toasterAt(const char* path) {
    // Null when the cached view lacks the interface asked for, so callers test the result before
    // use.
    return dynamic_cast<Toaster*>(layerOf(LayerType::Notification).getCachedView(path));
}

// As a screen or as a popup.
UIView* findOpen(std::initializer_list<std::string_view> paths) {
    // A match among the screens comes before one among the popups. A view counts as open while its
    // layer lists it, which is why `isBusyWithTours` looks at `isShowing` as well.
    for (const LayerType type : {LayerType::Screen, LayerType::Popups})
        for (const Ref<UIView>& view : layerOf(type).views())
            if (view && std::ranges::find(paths, view->path) != paths.end()) return view.get();
    return nullptr;
}

// A toast would lie over it.
bool isWatchTipOpen() {
    // Without a running mode there is no tip to look for, and the answer is false.
    const GameModeBaseDriver* const mode = GameModeManager::getCurrentGameMode();
    const auto* const tip = mode ? mode->getComponentInChildren<ManualWatchModeToolTip>() : nullptr;
    return tip && tip->isOpen();
}

// The common condition for toasts: no watch tip, none of the listed views open, nothing on the
// splash layer and no other toaster showing. The last point keeps two toasts from appearing
// together.
bool isSafeToProcessNotification() {
    if (isWatchTipOpen() || findOpen({Paths::BattleEventEndFlow, Paths::StandingsModal, Paths::TournamentScorecardModal,
                                      Paths::FriendsModal, Paths::LoadingVsMatch, Paths::OpenMysteryRewards}))
        return false;
    return !layerOf(LayerType::Splash).getCurrentView(true) && std::ranges::none_of(toasterPaths, [](const char* path) {
        const IToaster* const toaster = toasterAt<IToaster>(path);
        return toaster && toaster->getIsShowing();
    });
}

bool isBusyWithTours() {
    const UIView* const tours = findOpen({Paths::TourSelectionScreen});
    if (!tours) return false;
    const auto* const visit = tours->optionalLoadData<TourSelectLoadData>();
    // The tour screen alone doesn't hold up an invitation. It does so while it is open but not
    // showing, or when its load data names a friend.
    return !tours->isShowing || (visit && visit->friendUserId);
}

bool isCuePulled() {
    const auto shooter = GameModeManager::getCurrentGameMode() ? RuzuDuzuPlayer::currentPlayer() : nullptr;
    // An invitation that comes while the cue is drawn back waits for a later tick, so it doesn't
    // break into the shot.
    return shooter && shooter->cueStickController && shooter->cueStickController->isBeingPulled();
}

// Stricter than the condition for toasts, which it includes: an invitation asks for an answer.
bool isSafeToProcessChallengeRequest() {
    // An open popup holds up an invitation only at the table. In the menus just the views named in
    // these conditions do.
    const bool isReadingAtTable = GameModeManager::getCurrentGameMode() && layerOf(LayerType::Popups).getCurrentView();
    return isSafeToProcessNotification() && PoolFTUEManager::isTutorialFinished() && !isBusyWithTours() &&
           !isCuePulled() && !isReadingAtTable &&
           !findOpen(
               {Paths::SettingsScreen, Paths::PrivacyPolicyModal, Paths::WebViewModal, Paths::FriendChallengeModal});
}

}  // namespace

void UINotificationManager::startup() {
    // Has to be done before the first tick, as `toasterAt` looks in this cache and loads nothing
    // itself.
    for (const char* const path : toasterPaths) layerOf(LayerType::Notification).cacheView(path);

    EventHub& hub = *EventHub::instance();
    hub.subscribe<MatchInvitesReceivedEvent>(*this, [this](const MatchInvitesReceivedEvent& event) {
        // Invitations that come while friends are locked are dropped, not kept for later.
        if (!isFeatureUnlocked(CueSchoolUnlock::Friends)) return;
        for (const auto& lobby : event.matchInvites)
            if (Invite invite = std::dynamic_pointer_cast<FriendMatchLobby>(lobby)) queueInvite(std::move(invite));
    });
    hub.subscribe<UserAchievementDataUpdatedEvent>(*this, [this](const UserAchievementDataUpdatedEvent& event) {
        if (event.achievement) handleAchievements(*event.achievement);
    });
    hub.subscribe<PeriodicPingEvent>(*this, [this](const PeriodicPingEvent&) { tick(); });
    subscribeToFriendLogin();
}

// ---- what comes in ----

// Only the latest invitation of each friend is valid. His earlier ones are dropped, since each would hold up those of
// the others for a second.
void UINotificationManager::queueInvite(Invite invite) {
    // The new invitation goes to the back. With A1, B1 waiting, A2 leaves B1, A2, so a friend who
    // asks again loses his place.
    std::erase_if(friendsNotificationQueue,
                  [&](const Invite& waiting) { return waiting->creatorUserId == invite->creatorUserId; });
    friendsNotificationQueue.push_back(std::move(invite));
}

void UINotificationManager::subscribeToFriendLogin() {
    const auto takeLogins = [this] {
        // The logins are fetched and marked as seen even while friends are locked, so they don't
        // all show up when the feature opens.
        for (std::string& id : friendSubscription->getLoginsAndMarkSeen())
            if (isFeatureUnlocked(CueSchoolUnlock::Friends)) friendsLoginNotificationsQueue.push_back(std::move(id));
    };
    // Kept as a member because the handler reads the new logins from it.
    friendSubscription = service<FriendServiceApi>().subscribeForFriendLogin(takeLogins);
}

// The first update after the set of missions has changed only notes how they stand.
void UINotificationManager::handleAchievements(const AchievementUserData& missions) {
    std::vector<std::string> ids;
    // A completed mission leaves the set, and that counts as a change of it.
    for (const auto& [id, mission] : missions.activeAchievements)
        if (!mission.completed()) ids.push_back(id);
    if (ids.empty()) return;
    // `exchange` stores the new ids and returns the old ones for the comparison. Clearing the
    // known amounts makes `noteProgress` take the next ones as a starting point instead of
    // announcing them.
    if (std::exchange(currentAchievementIds, ids) != ids) lastMissionUpdatedProgressionItems.clear();
    // A mission can have several items, each followed under its own key: items 0 and 1 of mission
    // "m" become "m-0" and "m-1".
    for (const std::string& id : ids)
        for (const UserAchievement::Item& item : missions.activeAchievements.at(id).items)
            noteProgress(id + "-" + std::to_string(item.itemIndex), item);
}

void UINotificationManager::noteProgress(const std::string& key, const UserAchievement::Item& item) {
    // `try_emplace` stores the amount only if the key is new. Then `previous` equals the present
    // amount and the method returns without a toast.
    int& known = lastMissionUpdatedProgressionItems.try_emplace(key, item.progressAmount).first->second;
    const int previous = std::exchange(known, item.progressAmount);
    if (previous == item.progressAmount) return;
    const auto queued = std::ranges::find(missionsNotificationQueue, key, &MissionsNotificationEntry::id);
    // Progress on an item that still waits is merged into its entry, which keeps its old start.
    // From 3 to 5 queues 3 to 5; a rise to 7 before it is shown makes it 3 to 7, one toast instead
    // of two. A drop changes a waiting entry too, but doesn't queue a new one.
    if (queued != missionsNotificationQueue.end())
        *queued = {key, item, queued->previousProgress, static_cast<float>(known)};
    else if (item.progressAmount > previous)
        missionsNotificationQueue.push_back({key, item, static_cast<float>(previous), static_cast<float>(known)});
}

// ---- what goes out ----

std::shared_ptr<void> UINotificationManager::pauseNotifications() {
    // The pause lasts as long as someone holds the returned pointer; there is no call to end it.
    // It is null if there is no manager to pause.
    std::shared_ptr<void> pause;
    if (UINotificationManager* const self = instance()) {
        // The manager itself keeps just a weak pointer. A second caller gets the same object as
        // the first, so the pause ends when the last of them lets go.
        pause = self->forcedPause.lock();
        if (!pause) self->forcedPause = pause = std::make_shared<char>();
    }
    return pause;
}

// The first queue that holds anything takes the tick, also when it can show nothing just now. What he has achieved
// waits until he leaves the table and its results.
void UINotificationManager::tick() {
    // Also true for `expired` when no pause was ever asked for. During a pause news still comes in
    // and waits in the queues; only the showing stops.
    if (!forcedPause.expired() || UIManager::instanceInvalid()) return;
    if (!GameModeManager::getCurrentGameMode()) {
        if (challengePoints) return showChallengePoints();
        if (multiplier) return showMultiplier();
        if (guildPoints > 0) return showGuildPoints();
        if (!missionsNotificationQueue.empty()) return showMission();
    }
    // Invitations go before logins, which get their turn once no invitation is waiting.
    if (!friendsNotificationQueue.empty()) return offerInvite();
    if (!friendsLoginNotificationsQueue.empty()) showFriendLogin();
}

void UINotificationManager::showChallengePoints() {
    // Checked before the entry is taken, so that it stays for a later tick. The next methods
    // follow the same order.
    if (!isSafeToProcessNotification()) return;
    // `tick` has made sure that there is a value. Emptying the member here keeps the entry from
    // being shown twice.
    const auto entry = *std::exchange(challengePoints, std::nullopt);
    if (auto* const toaster = toasterAt<IChallengePointsToaster>(Paths::H2HChallengeProgressUpdateModal))
        toaster->onShow(entry);
}

void UINotificationManager::showMultiplier() {
    if (!isSafeToProcessNotification()) return;
    const auto entry = *std::exchange(multiplier, std::nullopt);
    if (auto* const toaster = toasterAt<IMultiplierToaster>(Paths::H2HChallengeMultiplierUpdateModal))
        toaster->onShow(entry);
}

void UINotificationManager::showGuildPoints() {
    if (!isSafeToProcessNotification()) return;
    // Back to 0, which `tick` reads as nothing to show.
    const int points = std::exchange(guildPoints, 0);
    if (auto* const toaster = toasterAt<IGuildPointsToaster>(Paths::GuildPointsToaster)) toaster->setData(points);
}

void UINotificationManager::showMission() {
    if (!isSafeToProcessNotification()) return;
    // If the toaster isn't found, the entry is gone all the same and doesn't block those behind
    // it.
    const MissionsNotificationEntry entry = takeFirst(missionsNotificationQueue);
    if (auto* const toaster = toasterAt<IMissionToaster>(Paths::SeasonPassToaster)) toaster->onShow(entry);
}

void UINotificationManager::offerInvite() {
    if (!isSafeToProcessChallengeRequest()) return;
    const Invite lobby = takeFirst(friendsNotificationQueue);
    // An invitation withdrawn while it waited ends here and has used up the tick; the next one
    // gets its turn at a later ping.
    if (!isValidInvite(lobby)) return;
    // Without a tour for its match config the game can't be set up, so the friend gets a refusal
    // instead of silence.
    if (!tourOf(*lobby)) return rejectChallengeRequest(lobby);
    const GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode();
    // In the menus he is asked in a modal. At a table the smaller toaster is used, except in a
    // battle, where the invitation is put off until `processChallengeInvitesAgain`.
    if (!driver) return openModal(Paths::FriendChallengeModal, FriendChallengeLoadData{lobby});
    auto* const toaster = toasterAt<IFriendChallengeToaster>(Paths::InGameFriendChallengeModal);
    if (!toaster || driver->path == Paths::BattleGameMode) return processChallengeLater(lobby);
    toaster->onShow(lobby);
}

void UINotificationManager::showFriendLogin() {
    // Taken out before the checks, unlike the other news: a login that can't be shown now is
    // dropped, since it would be stale later.
    const std::string friendId = takeFirst(friendsLoginNotificationsQueue);
    if (GameModeManager::getCurrentGameMode() || !isSafeToProcessNotification() ||
        !currentClientSettings().showFriendsOnlineInGameNotifications)
        return;
    const auto show = [](const std::shared_ptr<SocialUserInfo>& info) {
        if (auto* const toaster = toasterAt<IFriendOnlineToaster>(Paths::FriendOnlineToaster)) toaster->onShow(*info);
    };
    // The name and picture data may have to be loaded first; if that fails, the toast is left out
    // without a message.
    UserInfoManager::instance()->getSocialUserInfoData(friendId).done(*this, show, [] {});
}

// ---- answers to a challenge ----

// The service holds the latest word on it: the server's update of a lobby takes the invitation back.
bool UINotificationManager::isValidInvite(const Invite& lobby) {
    // A null lobby is allowed and counts as not valid.
    const auto latest = lobby ? matches().getInviteFromFriend(lobby->creatorUserId) : nullptr;
    // The ids must match because the friend may have sent a newer invitation since, which makes
    // this one obsolete.
    return latest && latest->id == lobby->id && latest->isNew;
}

std::shared_ptr<H2HConfigItem> UINotificationManager::tourOf(const FriendMatchLobby& lobby) {
    // Searches the tours of each type and returns the first with the lobby's match config, or null
    // if the game data has none.
    for (const auto& [type, tours] : currentGameData()->h2hConfigs)
        for (const auto& [number, tour] : tours)
            if (tour->matchConfigId == lobby.matchConfigId) return tour;
    return nullptr;
}

std::string UINotificationManager::getGameStateString(const GameModeBaseDriver* driver) {
    if (!driver) return "in-menus";
    // The battle and tournament modes are tested by path before `isOnLine`, so that they keep
    // their own names even when they are played on line. A mode that fits none of the cases is
    // reported like the menus.
    if (driver->path == Paths::BattleGameMode) return "in-royale";
    if (driver->path == Paths::TournamentGameMode) return "in-tournament";
    if (driver->isOnLine()) return "in-h2h";
    return driver->path == Paths::CampaignChallengeGameMode ? "in-solo" : "in-menus";
}

void UINotificationManager::rejectChallengeRequest(const Invite& lobby) {
    matches().rejectMatchInvite(lobby->id).done();
}

void UINotificationManager::processChallengeLater(const Invite& lobby) {
    // The invitation may have lapsed since it was offered; then there is nothing to put off.
    if (!isValidInvite(lobby)) return;
    matches().deferMatchInvite(lobby->id, getGameStateString(GameModeManager::getCurrentGameMode()));
    processInvitesLaterQueue.push_back(lobby);
}

Promise<> UINotificationManager::processChallengeInvitesAgain() {
    // The list is emptied first and its entries go through `queueInvite`, so they join the back of
    // the queue and replace an older one from the same friend. The promise is resolved already, so
    // a chain of steps can include this call without waiting.
    if (UINotificationManager* const self = instance())
        for (Invite& lobby : std::exchange(self->processInvitesLaterQueue, {})) self->queueInvite(std::move(lobby));
    return Promise<>::resolved();
}

// Asks whether to pay with coins or tickets, then goes on to `enter`. `lobby` comes by value so
// that the coroutine owns its share of it across the waits.
Task<> UINotificationManager::accept(Invite lobby) {
    const std::shared_ptr<H2HConfigItem> tour = tourOf(*lobby);
    if (tour && isValidInvite(lobby)) {
        const CurrencyPrice coins{static_cast<float>(tour->friendChallengeCoinCost), CurrencyType::Virtual};
        const CurrencyPrice tickets{static_cast<float>(tour->tokenCost), CurrencyType::TicketsH2H};
        GenericModalData question{localized("common.payment-options.title"), localized("common.payment-options.body"),
                                  true, GenericModalData::EntryMood::Neutral};
        question.addButton("coins", getCurrencyText(coins));
        question.addButton("tickets", getCurrencyText(tickets));
        // The popup and this method share the promise: a button settles it there, and the wait
        // below sees it here.
        const PopupPromise answer = question.alertPromise = PopupPromise(*this);
        // Noted before the question is loaded, since the modal may have closed by the time it
        // matters.
        const bool isOffered = findOpen({Paths::FriendChallengeModal});  // which tells him itself of a withdrawal
        const Ref<UIView> popup =
            co_await UIManager::instance()->loadViewIntoLayer(Paths::GenericModal, LayerType::Popups, question);
        // Ends with the answer or with the withdrawal of the invitation, whichever comes first.
        co_await until([&] { return !answer.isPending() || !isValidInvite(lobby); }, lifeToken());
        // After a withdrawal no button has been pressed. The question has to go before the answer
        // is awaited, or he would be left with a choice that no longer counts.
        dismissIfOpen(popup);
        const auto fee = co_await answer;
        // Stops quietly in two cases: the invitation stands but he chose no payment, or it was
        // withdrawn and the challenge modal tells him. Withdrawn without that modal, it goes on to
        // `tellItIsOver`.
        if (!isAlive() || (isValidInvite(lobby) ? !fee : isOffered)) co_return;
        if (isValidInvite(lobby)) co_return co_await enter(lobby, tour, fee == "coins" ? coins : tickets);
    }
    // Also reached at once when the tour is unknown or the invitation had lapsed before the
    // question was asked.
    co_await tellItIsOver();
}

Task<> UINotificationManager::tellItIsOver() {
    co_await UIManager::instance()->openGenericPopup(localized("friends.challenge-unavailable-title"),
                                                     localized("friends.challenge-unavailable-body"), false,
                                                     GenericModalData::EntryMood::Neutral, true);
    // The manager may be gone by the time he closes the message, hence the check after the wait.
    if (isAlive()) layerOf(LayerType::Popups).unloadAndHideAllViews().done();
}

Task<> UINotificationManager::enter(Invite lobby, std::shared_ptr<H2HConfigItem> tour, CurrencyPrice fee) {
    try {
        // Payment comes before the acceptance, so the match isn't accepted for a player who can't
        // or won't pay.
        co_await FlowManager::instance()->attemptDeductCurrency({fee});
    } catch (const Exception&) {  // he didn't buy what he lacks
        co_return;
    }
    // The payment may have taken a while, and he may have started a game in the meantime; he isn't
    // pulled away from its table.
    if (!isAlive() || GameModeManager::getCurrentGameMode()) co_return;
    if (!isValidInvite(lobby)) co_return co_await tellItIsOver();  // he took his time in the store
    // He can play one match, so the other waiting friends get a refusal at once. The accepted
    // lobby may still be in the queue; it is just dropped. Lapsed ones need no answer.
    for (const Invite& other : std::exchange(friendsNotificationQueue, {}))
        if (other->id != lobby->id && isValidInvite(other)) rejectChallengeRequest(other);
    matches().acceptMatchInvite(lobby->id);
    layerOf(LayerType::Popups).unloadAndHideAllViews().done();
    // While this screen is open, `isSafeToProcessNotification` returns false, so no toast or
    // further invitation comes between him and the match.
    openScreen(Paths::LoadingVsMatch, LoadingVsMatchLoadData{.h2hConfigItem = tour,
                                                             .currencyType = fee.currency,
                                                             .tourType = tour->tourType,
                                                             .userLobbyId = lobby->id,
                                                             .friendId = lobby->creatorUserId});
}
