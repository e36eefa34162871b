/*
 * Sets up the tour lobby while it loads, then runs what greets the player once it is on screen.
 * Loading settles friend mode, the Fast Break lock and both strips before a tab is chosen; showing
 * then follows a deep link, displays the strip and starts either the tutorial step or the queue of
 * messages. Tab changes from load data, links and presses meet in selectTab, which sets
 * currentTab, and currentStrip reads that to pick the controller.
 */
#include "game/features/h2h/screens/tours/TourSelectScreen.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/campaign/widgets/CampaignRewardsProcessor.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/h2h/screens/tours/TourController.h"
#include "game/features/h2h/widgets/TourWidgets.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeBanner.h"
#include "game/features/home/widgets/TutorialPointer.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/flow/screens/BattleStageLoadingUI.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/Dialogs.h"

void TourSelectScreen::describe(TypeDescription<TourSelectScreen>& type) {
    using C = TourSelectScreen;
    type.name("TourSelectScreen")
        .base<UIScreen>()
        .field("eightBallTourController", &C::eightBallTourController, required)
        .field("fastBreakTourController", &C::fastBreakTourController, required)
        .field("fastbreakToggleLabel", &C::fastbreakToggleLabel, required)
        .field("challengeBanner", &C::challengeBanner, required)
        .field("onStateFAST_BREAK", &C::onStateFAST_BREAK)
        .field("onState8_BALL", &C::onState8_BALL)
        .operation("OnGoToFastBreak", &C::OnGoToFastBreak)
        .operation("OnGoToEightBall", &C::OnGoToEightBall)
        .operation("onFastBreak", &C::onFastBreak);
}

void TourSelectScreen::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base class starts loading, so the background is among the dependencies from
    // the outset.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void TourSelectScreen::afterLoad() {
    UIScreen::afterLoad();
    const auto* const given = optionalLoadData<TourSelectLoadData>();
    const TourSelectLoadData visit = given ? *given : TourSelectLoadData{.tab = lastMatchedTourTab()};
    isFriendTourSelection = visit.friendUserId.has_value();
    // Read once for each load, so a Fast Break unlocked during the visit shows only when the
    // screen loads again.
    isFastBreakUnlocked = isFeatureUnlocked(CueSchoolUnlock::FastBreak);
    fastbreakToggleLabel->setText(localized("tour-select.fast-break-tour") +
                                  (isFastBreakUnlocked ? "" : " <sprite=5>"));
    if (!isFriendTourSelection) challengeBanner->follow(*this);
    eightBallTourController->initialize(visit);
    fastBreakTourController->initialize(visit);
    // There are two strips only, so a nine-ball tab in the load data falls back to eight-ball.
    selectTab(visit.tab == TourType::fastbreak ? TourType::fastbreak : TourType::eightball);
    if (auto* const table = CustomTablesSceneManager::instance()) table->tourBackground();
}

void TourSelectScreen::didShow() {
    UIScreen::didShow();
    processDeepLink();
    // Must follow the deep link, which may switch currentTab: selectTab shows no strip itself
    // until the screen is done showing.
    currentStrip().showTours();
    if (isTutorialStepDue(PoolFTUEManager::TAP_TOUR_ONE_ENTER)) return beginTutorialStep();
    runShowSequence(whileLoaded().lifeToken()).forget();
}

// What waits for the player here. When a new tour opens, or after a failure, the rest waits for the next visit.
Task<> TourSelectScreen::runShowSequence(CancellationToken visit) try {
    const auto pause = UINotificationManager::pauseNotifications();
    // The wait keeps the pause alive for five more seconds, after which the coroutine ends without
    // the steps below.
    if (currentStrip().CheckDoingUnlockCelebration()) co_return co_await seconds(5, TimeKind::unscaled, visit);
    co_await CampaignRewardsProcessor::processCampaignUnlocks();
    // The player can leave during any of these waits, so the token is asked again before each
    // further step.
    if (!visit.isCancelled()) co_await MessagingProcessor::processAllMessages(MessageItem::channel_tourSelect);
    if (!visit.isCancelled()) UINotificationManager::processChallengeInvitesAgain();
} catch (const Exception&) {
}

void TourSelectScreen::beginTutorialStep() {
    // Input stays locked for the half second until the pointer appears. The lock is a member so
    // that the delayed call can release it, which it does even if there is no button to point at.
    tutorialLock = lockInput(FTUE_TOUR_SELECT_LOCK, LockVisual::none);
    delayedCall(whileLoaded(), 0.5f, [this] {
        if (TavButton* const enter = eightBallTourController->getTourOneEnterButton())
            pointTutorialAt(*enter, PoolFTUEManager::TAP_TOUR_ONE_ENTER);
        tutorialLock.release();
        eightBallTourController->setScrollActivity(false);
        fastBreakTourController->setScrollActivity(false);
    });
}

TourController& TourSelectScreen::currentStrip() const {
    return currentTab == TourType::fastbreak ? *fastBreakTourController : *eightBallTourController;
}

void TourSelectScreen::selectTab(TourType tab) {
    (tab == TourType::fastbreak ? onStateFAST_BREAK : onState8_BALL).raise();
    // Since currentTab starts empty, the first selection gets past this check whichever tab it is.
    // Choosing the open tab again raises its state event but goes no further.
    if (std::exchange(currentTab, tab) == tab) return;
    const char* const tabName = tab == TourType::fastbreak ? "fastbreakTab" : "eightballTab";
    postEnterMenu(AnalyticsWord::H2H_MATCH, tabName);
    // During loading didShow still has to come and will show the strip; only later switches do it
    // here.
    if (doneShowing()) currentStrip().showTours();
    // The exchange returns the old flag, so settings are saved just the first time eight-ball is
    // selected.
    if (tab == TourType::eightball &&
        !std::exchange(editableClientSettings().tipsShown[IS_EIGHT_BALL_TOOL_TIP_SHOWN_KEY], true))
        saveClientSettings();
}

void TourSelectScreen::onFastBreak() {
    if (isFastBreakUnlocked) return OnGoToFastBreak();
    // Although currentTab never left eight-ball, going there again raises onState8_BALL, which
    // puts listeners back on the right tab after the press.
    explainLock(CueSchoolUnlock::FastBreak).done(whileLoaded(), [this] { OnGoToEightBall(); });
}

void TourSelectScreen::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch({});
    if (!link) return;
    // Both words are tried, the first parameter before the command, so the command wins: parameter
    // "fastbreak" with command "eightball" ends on eight-ball. A link to a locked Fast Break
    // leaves the tab as it is.
    for (const std::string& word : {link->parameters.empty() ? "" : link->parameters.front(), link->command}) {
        if (word == "fastbreak" && isFastBreakUnlocked) OnGoToFastBreak();
        if (word == "eightball") OnGoToEightBall();
    }
    // Cleared even if neither word named a tab, or the next showing would handle the same link
    // again.
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

Promise<> TourSelectScreen::onBackButton() {
    // While a battle stage is loading, the button does nothing outside friend mode, yet the
    // promise still resolves.
    if (isFriendTourSelection)
        FlowManager::instance()->loadFrontEndScreen(TemplatePaths::SocialScreen).done();
    else if (!BattleStageLoadingUI::isLoading())
        openScreen(TemplatePaths::ModeSelectScreen);
    return Promise<>::resolved();
}
