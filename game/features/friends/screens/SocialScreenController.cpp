/*
 * Runs a screen with three tabs, where showTab is the one place that changes the current tab.
 * Loading decides first whether friends are unlocked, then lets a waiting deep link choose a tab,
 * and falls back to a default if none was chosen. Presses on the tabs come through the operations
 * named in describe and end in showTab as well. There the toggle, the seen marks of the badges and
 * the look of the pages are brought into line before the event of the new tab is raised, so its
 * listeners find the screen already switched.
 */
#include "game/features/friends/screens/SocialScreenController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/lists/Badges.h"

namespace {

using Social = SocialScreenController;

// Indexed by the value of Tab, so the order must be that of the enum: Tab::gifts is 1 and picks
// "gifts". tabToggles has to follow the same order.
constexpr const char* tabLooks[] = {"friends", "gifts", "messages"};

bool hasFriends() { return !service<FriendServiceApi>().getFriends().empty(); }

}  // namespace

void SocialScreenController::describe(TypeDescription<SocialScreenController>& type) {
    type.name("SocialScreenController")
        .base<UIScreen>()
        .field("pages", &Social::pages, required)
        .field("tabToggles", &Social::tabToggles)
        .field("viewOffersButton", &Social::viewOffersButton, required)
        .field("onFriendsShown", &Social::onFriendsShown)
        .field("onGiftsShown", &Social::onGiftsShown)
        .field("onMessagesShown", &Social::onMessagesShown)
        .operation("onFriends", &Social::onFriends)
        .operation("onGifts", &Social::onGifts)
        .operation("onMessages", &Social::onMessages)
        .operation("onViewOffers", &Social::onViewOffers)
        .operation("onEnterPromo", &Social::onEnterPromo);
}

void SocialScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void SocialScreenController::afterLoad() {
    UIScreen::afterLoad();
    // Must be set before processDeepLink and the choice of the default tab, since both depend on
    // it. It isn't read again while the screen is loaded.
    isFriendsUnlocked = isFeatureUnlocked(CueSchoolUnlock::Friends);
    tabToggles.front()->getComponent<Looks>()->show("locked", !isFriendsUnlocked);
    processDeepLink();
    // currentTab is still empty only if no link chose a tab; a link that did must not be
    // overridden here.
    if (!currentTab) showTab(isFriendsUnlocked ? Tab::friends : Tab::messages);
}

void SocialScreenController::didShow() {
    UIScreen::didShow();
    HudController::setMainMenuHudNavigationTab();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    // Catches a link that came after afterLoad. One that was already followed has been cleared, so
    // it isn't followed twice.
    processDeepLink();
    UINotificationManager::processChallengeInvitesAgain();
}

void SocialScreenController::beginUnload(ViewPromise unloadPromise) {
    markTabSeen();
    UIScreen::beginUnload(unloadPromise);
}

void SocialScreenController::setConnected(bool isConnected) { pages->show("connected", isConnected); }

// A link to his friends waits while they are locked.
void SocialScreenController::processDeepLink() {
    // A link to the gifts of a player without friends opens no tab but is still cleared; on
    // loading, the default tab then follows.
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch({});
    if (!link || (link->matchesCommand("friends") && !isFriendsUnlocked)) return;
    if (link->matchesCommand("friends")) showTab(Tab::friends);
    if (link->matchesCommand("gifts") && hasFriends()) showTab(Tab::gifts);
    if (link->matchesCommand("messages")) showTab(Tab::messages);
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

void SocialScreenController::onFriends() {
    if (isFriendsUnlocked) return showTab(Tab::friends);
    explainLock(CueSchoolUnlock::Friends).done(whileLoaded(), [this] { showTab(Tab::messages); });
}

// What came while a tab was open has been seen too.
void SocialScreenController::showTab(Tab tab) {
    const int index = static_cast<int>(tab);
    // Done before the early return, so the toggle is put right even when the tab stays the same.
    // After a press on the locked friends' tab, currentTab may already be messages, and its toggle
    // must still be switched back on.
    tabToggles.at(index)->setIsOn(true);
    if (currentTab == tab) return;
    // Works on the tab being left, as currentTab hasn't changed yet; the second call marks the one
    // being opened. On the first showTab there is none to leave and this does nothing.
    markTabSeen();
    currentTab = tab;
    markTabSeen();
    for (int each = 0; each < std::ssize(tabLooks); ++each) pages->show(tabLooks[each], each == index);
    (tab == Tab::friends ? onFriendsShown : tab == Tab::gifts ? onGiftsShown : onMessagesShown).raise();
}

void SocialScreenController::markTabSeen() {
    if (!currentTab) return;
    if (auto* const badge = tabToggles.at(static_cast<int>(*currentTab))->getComponent<BadgeController>())
        badge->markSeen();
}

void SocialScreenController::onViewOffers() {
    // Stays off until the promise settles, so a second press can't start the messages again. The
    // finally handler switches it back on after a failure too.
    viewOffersButton->setInteractable(false);
    const Promise<> shown = MessagingProcessor::hasAnyMessages()
                                ? MessagingProcessor::processAllMessages({}, true)
                                : tellPlayer("view-offer.no-offer-body", "view-offer.no-offer-title");
    shown.finally(*this, [this] { viewOffersButton->setInteractable(true); }).done();
}

void SocialScreenController::onEnterPromo() { openModal(TemplatePaths::PromoCodeScreen); }
