/*
 * Runs the home screen: it loads with the room behind it, then works through a fixed chain of
 * claims, messages and dialogs each time it shows. The chain goes one step at a time, waits for
 * open popups to close, and stops when the visit's token is cancelled. Purchases reported later,
 * while the player stays here, are collected by a separate task. Deep links are polled every frame
 * and either handled here, passed on or left waiting. The cue school card is refreshed on load, on
 * its own event and on a change of language.
 */
#include "game/features/home/screens/MainMenuController.h"

#include "engine/app/Application.h"
#include "engine/async/Wait.h"
#include "engine/canvas/Looks.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/battles/widgets/BattleStartWatcher.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/cueschool/widgets/CueSchoolWidgets.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/home/widgets/TutorialPointer.h"
#include "game/features/leagues/api/TemplatePaths.h"
#include "game/features/news/api/NewsLoadData.h"
#include "game/features/news/api/TemplatePaths.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/StageRewards.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/WebStorePurchaseGrant.h"
#include "game/features/store/widgets/UnclaimedPurchaseProcessor.h"
#include "game/features/store/widgets/WebStoreProcessor.h"
#include "game/features/tournaments/widgets/RewardsProcessors.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/MessageItem.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardGrant.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"

static bool isOccupied(LayerType type) { return layerOf(type).getCurrentView(true); }

// An empty room would be a poor welcome. Over a slow line it has to do.
static Promise<> loadRoomWithTable(const Owner& menu) {
    // The room is looked up only after the background has loaded. Then whichever comes first ends
    // the wait: the first table or three seconds. The time is unscaled, so a slowed or paused game
    // clock doesn't stretch it. Without a room there is nothing to wait for.
    return FlowManager::instance()->loadFrontEndBackground().then(menu, [] {
        const auto* const room = CustomTablesSceneManager::instance();
        const Promise<> patience = Task<>(seconds(3, TimeKind::unscaled));
        return room ? race<void>({room->firstTableShown(), patience}) : Promise<>::resolved();
    });
}

// Put together on the spot, in the shape of an ordinary message of the day, so that the usual
// modal can show it.
static std::shared_ptr<MOTDMessageItem> cueSchoolWelcome() {
    const auto message = std::make_shared<MOTDMessageItem>();
    message->id = message->name = "cueschool-fake-motd";
    message->header = localized("cueschool.title");
    message->body = localized("cueschool.welcome-message");
    message->imageURL = "art/scenes/tour-1";
    message->link = "mainmenu";  // which gives it a button to go on with
    return message;
}

void MainMenuController::describe(TypeDescription<MainMenuController>& type) {
    using C = MainMenuController;
    type.name("MainMenuController")
        .base<UIScreen>()
        .field("freeRewardsButtonObject", &C::freeRewardsButtonObject, required)
        .field("playButton", &C::playButton, required)
        .field("cueSchoolWidgetController", &C::cueSchoolWidgetController, required)
        .operation("onPlayPool", &C::onPlayPool)
        .operation("onCueSchoolBtn", &C::onCueSchoolBtn)
        .operation("onFreeRewardsPress", &C::onFreeRewardsPress)
        .operation("onSocialTabClicked", &C::onSocialTabClicked)
        .operation("onLeaderboardPress", &C::onLeaderboardPress)
        .operation("onSettingsPress", &C::onSettingsPress);
}

void MainMenuController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base class begins to load, so that the room is already among the things the
    // screen waits for.
    addLoadDependency(loadRoomWithTable(*this));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void MainMenuController::afterLoad() {
    UIScreen::afterLoad();
    freeRewardsButtonObject->setActive(isFeatureUnlocked(CueSchoolUnlock::FreeRewards));
    if (auto* const table = CustomTablesSceneManager::instance()) table->gotoHomeState();
    updateCueSchoolWidget();
    subscribe<CueSchoolUpdatedEvent>([this](const auto&) { updateCueSchoolWidget(); });
    // The lambda remembers the newest grant's id between events. If an event ends with the same id
    // as the one before, it starts nothing.
    subscribe<WebStoreUserGrantsUpdatedEvent>([this, last = std::string()](const auto& event) mutable {
        const std::string& newest = event.grants.back()->id;  // of the others he is asked as the menu shows
        // The id is stored even when the other two conditions fail. Before the show sequence has
        // ended, its own web store step does the asking; and while a collection is running, a
        // second one must not start beside it.
        if (std::exchange(last, newest) != newest && doneShowing() && !collecting.isRunning())
            (collecting = collectWebPurchases(whileLoaded().lifeToken())).forget();
    });
}

// Its card stands in the place of the season pass, and below that once the pass is open.
void MainMenuController::updateCueSchoolWidget() {
    // The two looks overlap. While the school runs and the pass is still locked both are on; once
    // the pass is open only the first is; when the school is complete and claimed both are off and
    // the card is left as it was.
    const bool isRunning = !service<CueSchoolServiceApi>().isCueSchoolCompleteAndClaimed();
    getComponent<Looks>()->show("school", isRunning);
    getComponent<Looks>()->show("schoolAlone", isRunning && !isFeatureUnlocked(CueSchoolUnlock::KrellPass));
    if (isRunning) cueSchoolWidgetController->showActiveTier();
}

// The base class is not called here: the sequence does that when it is through. The sequence isn't
// awaited either, so the tab and the analytics entry are set without delay.
void MainMenuController::didShow() {
    runShowSequence(whileLoaded().lifeToken()).forget();
    HudController::setMainMenuHudNavigationTab();
    postEnterMenu(AnalyticsWord::MAIN_MENU);
}

// It counts as shown only afterwards. The menu is cached, so `visit` tells whether the player is still here.
Task<> MainMenuController::runShowSequence(CancellationToken visit) {
    // These are functions and not promises, so that a step starts only when its turn comes. A
    // promise made here would open its dialogs at once, together with those of the others. The
    // array's order is the order in which the player meets them, with the return to a battle
    // first.
    const std::function<Promise<>()> steps[] = {
        [visit] { return offerReturnToBattle(visit).toPromise(); },
        [visit] { return StageRewards::untilLeftoversAreOut(visit).toPromise(); },
        [this] { return claimUnclaimedRewards(GrantReason::mysteryBox); },
        [this] { return claimMissedMatches().toPromise(); },
        [visit] { return TournamentRewardsProcessor::processAllTournamentRewards(visit); },
        [visit] { return CorvaneCupRewardsProcessor::processAllCorvaneCupRewards(visit); },
        [] { return MessagingProcessor::processAllMessages(MessageItem::channel_mainMenu); },
        UINotificationManager::processChallengeInvitesAgain,
        [visit] { return WebStoreProcessor::process(visit).toPromise(); },
        [visit] { return UnclaimedPurchaseProcessor::process(visit).toPromise(); },
        [] {
            HudController* const hud = HudController::current();
            return hud ? hud->showGuildNewAnimationIfPossible() : Promise<>::resolved();
        },
    };
    try {
        for (const auto& step : steps) {
            // The step before may have left a popup open, and waiting here keeps the dialogs from
            // piling up.
            co_await untilPopupsAreClosed(visit);
            co_await step();
            // Some steps don't take the token and run to their end even if the player has left.
            // This check keeps the next one from starting.
            if (visit.isCancelled()) co_return;
        }
        // Nothing waits for popups after the last step. If it has left one open, the tutorial
        // check sees that and does nothing on this visit.
        verifyFTUE();
        cueSchoolWidgetController->showToolTipIfValid();
    } catch (const Exception&) {
        // What is left waits for the next visit.
    }
    // Reached after a failure as well, so a step that throws costs the remaining steps but the
    // screen still counts as shown. If the visit has ended in the meantime, it does not.
    if (visit.isCancelled()) co_return;
    UIScreen::didShow();
    // His profile, which needs it, is one tap away.
    service<UserServiceApi>()
        .getUserSummary(currentUser()->id)
        .done(
            whileLoaded(), [](const auto&) {}, [] {});
}

// Runs outside the show sequence, so it has to wait for the popups by itself.
Task<> MainMenuController::collectWebPurchases(CancellationToken visit) {
    co_await untilPopupsAreClosed(visit);
    co_await WebStoreProcessor::process(visit);
}

// Claims all grants of one reason together, and sends no request when there are none. A failure is
// reported and not passed on, so the steps that follow still get their turn.
Promise<> MainMenuController::claimUnclaimedRewards(GrantReason reason) {
    RewardServiceApi& rewards = service<RewardServiceApi>();
    std::vector<std::int64_t> ids;
    for (const auto& grant : rewards.getRewardsByGrantReason(reason)) ids.push_back(grant->grantId);
    if (ids.empty()) return Promise<>::resolved();
    return all(rewards.claimGlobalRewardGrants(ids, reason)).fail(*this, [](std::exception_ptr failure) {
        CrashManager::sendHandledCrashReport(failure);
    });
}

// The results screen claims its own match, so these have ended without him.
Task<> MainMenuController::claimMissedMatches() {
    using enum h2HRewardsDefn::PlacementType;
    // Read before the claim, because claimed grants may no longer be listed afterwards.
    const auto missed = service<RewardServiceApi>().getGrants<H2HMatchRewardGrant>(GrantReason::h2hMatch);
    co_await claimUnclaimedRewards(GrantReason::h2hMatch);
    if (missed.empty()) co_return;
    // All the matches are claimed, but the player is told only about the last in the list, so
    // three missed matches bring one dialog.
    const h2HRewardsDefn& last = missed.back()->h2HRewardsDefn;
    // A tie counts as called off only if the player was away too long. An absent player with a tie
    // reads "called-off" in title and text; a tie without that absence gets "ended-without-you"
    // under "tied".
    const bool wasCalledOff = last.wasAwayTooLong && last.placementType == TIED;
    co_await tellPlayer(wasCalledOff          ? "results.called-off-body"
                        : last.wasAwayTooLong ? "results.lost-by-absence"
                                              : "results.ended-without-you",
                        wasCalledOff                 ? "results.called-off"
                        : last.placementType == WON  ? "results.won"
                        : last.placementType == LOST ? "results.lost"
                                                     : "results.tied");
}

// Tries again at the next showing if the tutorial or a popup is in the way now. If the first step
// is no longer due, the whole tutorial is marked as complete, so a player who is past this point
// doesn't meet later parts of it.
void MainMenuController::verifyFTUE() {
    PoolFTUEManager* const ftue = PoolFTUEManager::instance();
    if (!ftue || isOccupied(LayerType::FTUE) || isOccupied(LayerType::Popups)) return;
    if (!isTutorialStepDue(PoolFTUEManager::TAP_PLAY_POOL))
        return ftue->markTutorialAndAllRemainingStepsComplete().done();
    // The pointer is set in `finally`, so it appears even if the welcome fails to open, provided
    // that the menu is still loaded.
    runModal(TemplatePaths::MOTDModal, MOTDLoadData{{cueSchoolWelcome()}})
        .toPromise()
        .finally(whileLoaded(), [this] { pointTutorialAt(*playButton, PoolFTUEManager::TAP_PLAY_POOL); })
        .done();
}

// A link can arrive at any moment, before the menu is ready too. It is looked up every frame, but
// acted on only while the menu is showing and fully loaded.
void MainMenuController::onFrame() {
    if (isShowing && loadState() == LoadState::DONE_LOADING) processDeepLink();
}

void MainMenuController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch({});
    // A link that finds a popup open is not dropped; a later frame tries it again.
    if (!link || isOccupied(LayerType::Popups)) return;
    // Until the show sequence has ended this is skipped, as the sequence has a web store step of
    // its own.
    if (link->matchesCommand(WebStoreProcessor::signInCommand) && doneShowing())
        return WebStoreProcessor::process(whileLoaded().lifeToken()).forget();
    // Level 1 is this menu's part of a link. Raising the level hands the link on, and it also
    // keeps the next frame from opening the leaderboards a second time.
    if (link->level != 1) return;
    if (link->matchesCommand("leaderboard")) {
        onLeaderboardPress();
        link->incrementLevel();  // the leaderboards take it from here
        return;
    }
    // Commands that end here are cleared below, or they would run again on the next frame. An
    // unknown one returns before that and stays for whoever understands it.
    if (link->matchesCommand("mainmenu"))
        HudController::setMainMenuHudNavigationTab();
    else if (link->matchesCommand("settings"))
        onSettingsPress();
    else if (link->matchesCommand("profile"))
        openModal(TemplatePaths::UserProfileModal);
    else
        return;
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

Promise<> MainMenuController::onBackButton() {
    CrashManager::leaveBreadcrumb("Quit from the main menu");
    application().quit();
    return Promise<>::resolved();
}

void MainMenuController::onPlayPool() {
    HudController::setMainMenuHudNavigationTab();
    openScreen(TemplatePaths::ModeSelectScreen);
}

void MainMenuController::onCueSchoolBtn() { openScreen(TemplatePaths::CueSchoolScreen); }
void MainMenuController::onFreeRewardsPress() { openScreen(TemplatePaths::FreeRewardsScreen); }
void MainMenuController::onSocialTabClicked() {
    FlowManager::instance()->loadFrontEndScreen(TemplatePaths::SocialScreen).done();
}
void MainMenuController::onLeaderboardPress() { openModal(TemplatePaths::LeagueLeaderboardsModal); }
void MainMenuController::onSettingsPress() { openModal(TemplatePaths::SettingsScreen); }
