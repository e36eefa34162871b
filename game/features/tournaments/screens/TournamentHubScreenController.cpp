/*
 * Shows the scheduled tournaments in two tabs and lets the player enter, resume or replay one from
 * its row, or open its details. Each schedule update replaces the stored tournaments and runs
 * updateUI(), which works out the wanted list of each tab; the scroll adapters are then matched to
 * those lists, and new rows are inserted once their pictures have been dealt with. A periodic ping
 * catches what time alone changes: the screen compares a text describing its lists, and each row
 * compares its own status. A row turns status, entry and division into one action, which decides
 * its label, its price and what a press does. The details lie over the lists as a look of the same
 * screen.
 */
#include "game/features/tournaments/screens/TournamentHubScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentLoadData.h"
#include "game/features/tournaments/screens/TournamentInfoScreenController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/UIUtil.h"
#include "game/ui/widgets/WebImage.h"

using Hub = TournamentHubScreenController;
using Row = TournamentHubRow;
using namespace TournamentUIUtil;

namespace {

constexpr float roundSavedDelay = 1.5f;

// Needs a current user whose tournament data has been set, since both are dereferenced without a
// check.
const TournamentUserData& ownEntries() { return *currentUser()->tournamentUserData; }

bool isHidden(const TournamentInfo& tournament) {
    return currentClientSettings().hiddenTournamentIds.contains(tournament.id);
}

// The cast is unchecked. It holds because addRow() puts only TournamentHubItemModel objects into
// these adapters; a row of another kind would break it.
TournamentHubItemModel& modelAt(const TavGeneralScrollAdapter& adapter, int index) {
    return static_cast<TournamentHubItemModel&>(*adapter.data[index]);
}

// An empty address or a failed load both give null, and a failure is reported as handled. The row
// then falls back to its default image, so a bad picture can't keep a tournament off the list.
Task<std::shared_ptr<Sprite>> pictureOrNone(std::string url) try {
    co_return url.empty() ? nullptr : co_await UIUtil::loadSprite(std::move(url));
} catch (const Exception&) {
    CrashManager::sendHandledCrashReport(std::current_exception());
    co_return nullptr;
}

void apologize(const char* messageKey) {
    UIManager::instance()
        ->openGenericPopup(localized("common.we-sorry"), localized(messageKey), true, GenericModalData::EntryMood::Sad,
                           true)
        .done();
}

}  // namespace

// ---- a row ----

void TournamentHubRow::describe(TypeDescription<TournamentHubRow>& type) {
    type.name("TournamentHubRow")
        .base<Component>()
        .field("header", &Row::header, required)
        .field("statusLabel", &Row::statusLabel, required)
        .field("logoImage", &Row::logoImage, required)
        .field("backgroundImage", &Row::backgroundImage, required)
        .field("divisionLogo", &Row::divisionLogo, required)
        .field("tagLooks", &Row::tagLooks, required)
        .field("mainButton", &Row::mainButton, required)
        .field("mainButtonLabel", &Row::mainButtonLabel, required)
        .operation("onMainButton", &Row::onMainButton)
        .operation("gotoTournamentInfoScreen", &Row::gotoTournamentInfoScreen);
}

void TournamentHubRow::onWake() {
    if (!EventHub::instanceValid()) return;
    // The status can change by the clock with no new data, so it is worked out at every ping but
    // drawn again only when it differs. Until setData() has run there is no tournament to look at.
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) {
        if (tournamentInfo && determineTournamentStatus(*tournamentInfo) != status) showStatus();
    });
}

void TournamentHubRow::setData(LazyGeneralItemModel& model) {
    const auto& item = dynamic_cast<TournamentHubItemModel&>(model);
    tournamentInfo = item.tournamentInfo;
    header->setData(tournamentInfo->config).done();
    // Both pictures are set on every call, with the default in place of a missing one, so a row
    // that is given another model keeps nothing of the last one.
    logoImage->setSprite(item.logoTexture ? item.logoTexture : logoImage->defaultImage);
    backgroundImage->setSprite(item.backgroundTexture ? item.backgroundTexture : backgroundImage->defaultImage);
    showStatus();
}

void TournamentHubRow::showStatus() {
    // Must be stored before showAction(), because action() reads this member and not a value
    // passed to it.
    status = determineTournamentStatus(*tournamentInfo);
    statusLabel->setStatusInfo(*tournamentInfo, status);
    const std::string tag = tagOf(*tournamentInfo, status);
    tagLooks->object().setActive(!tag.empty());
    tagLooks->setLook(tag);
    showAction();
}

// Only what was earned in other tournaments counts as a qualification here.
std::string TournamentHubRow::tagOf(const TournamentInfo& tournament, TournamentStatus status) {
    const TournamentConfigItem& config = *tournament.config;
    const Instant now = TimeUtil::now();
    if (!config.hasEnded(now)) {
        // Three answers are possible: yes, no, and empty when the question doesn't apply.
        // Comparing with false therefore differs from testing for emptiness.
        const std::optional<bool> isQualified = tournamentService().isQualifiedForTournament(tournament.id);
        // Stands before the test for "notQualified", so a tournament whose rewards he already
        // holds elsewhere is marked as optional even if he couldn't enter it.
        if (isQualifiedForAllItUnlocks(tournament.id) == true) return "optional";
        if (isQualified == false) return "notQualified";
        // A "no" has returned above, so a value here means yes. Both outcomes return: once he
        // takes part in a running tournament the tag is left empty, and neither "newRound" nor
        // "featured" is considered.
        if (isQualified && config.getTournamentFinishesRule())
            return config.hasStarted(now) && status != TournamentStatus::NONE ? "" : "qualified";
        // Stage indexes count from 0, so an index of 1 with no status of his own marks a later
        // round that he hasn't begun.
        if (config.getActiveStageIndex(now) > 0 && status == TournamentStatus::NONE) return "newRound";
    }
    // Reached by ended tournaments too. A featured one with entry requirements is tagged
    // "featured", not "private".
    return config.featured() ? "featured" : config.entryRequirements.empty() ? "" : "private";
}

// The division of his entry, else the lowest.
std::shared_ptr<Division> TournamentHubRow::division() const {
    const TournamentConfigItem& config = *tournamentInfo->config;
    if (const auto* const entry = ownEntries().getEntry(tournamentInfo->id)) return divisionOf(config, entry->division);
    return config.divisions.empty() ? nullptr : config.divisions.front();
}

// A later stage, a buy-back and a prize need the details.
TournamentHubRow::Action TournamentHubRow::action() const {
    using enum TournamentStatus;
    // The order of the tests matters. Without a division everything goes to the details, so the
    // other actions can rely on having one. Resuming is tested before the stage, so an open round
    // can be continued in a later stage as well.
    const auto played = division();
    if (!played) return Action::details;
    if (status == IN_PROGRESS) return Action::resume;
    if (getActiveStageIndex(*tournamentInfo->config, TimeUtil::now()) > 0) return Action::details;
    if (status == NOT_STARTED) return Action::wait;
    if (status != NONE && status != SUBMITTED) return Action::details;
    const auto* const entry = ownEntries().getEntry(tournamentInfo->id);
    if (!entry) return tournamentInfo->userEligible ? Action::enter : Action::details;
    // With 3 replays allowed, 2 used still offers a replay and 3 used leads to the details. Stage
    // 0 is enough, as later stages have returned above.
    return entry->getStageReplays(0) < played->maxReplays ? Action::replay : Action::details;
}

void TournamentHubRow::showAction() {
    const Action next = action();
    // A tournament that hasn't begun looks like one that can be entered, with logo and price, but
    // its button is disabled.
    const bool isEntry = next == Action::enter || next == Action::wait;
    mainButton->setInteractable(next != Action::wait);
    divisionLogo->object().setActive(isEntry);
    // Returns before division() is dereferenced below, which matters because the details are also
    // the answer when there is no division.
    if (next == Action::resume || next == Action::details)
        return mainButtonLabel->setText(localized(next == Action::resume ? "common.continue" : "tournaments.details"));
    showDivisionLogo(*divisionLogo, division()->divisionType);
    mainButtonLabel->setText(localized(isEntry ? "tournaments.enter-with-cost" : "tournaments.replay-with-cost",
                                       {{"quantity", getTournamentCurrencyPriceLabel(price())}}));
}

// Call it only when action() isn't "details", since the division is dereferenced unchecked. A
// replay has its own cost; other cases take the entry cost, and an absent cost becomes a default
// CurrencyPrice.
CurrencyPrice TournamentHubRow::price() const {
    const Division& played = *division();
    const bool isReplay = action() == Action::replay;
    return (isReplay ? played.replayCost : tournamentInfo->getEntryCost(played)).value_or(CurrencyPrice());
}

void TournamentHubRow::onMainButton() {
    // The action is worked out again at the press, so it goes by the present time and entry and
    // not by the label drawn earlier. Opening the details isn't held up by an entry in progress.
    if (action() == Action::details)
        gotoTournamentInfoScreen();
    else if (!entering.isRunning())
        (entering = enterTournament()).forget();
}

Task<> TournamentHubRow::enterTournament() try {
    // The tournament, division and entry are taken before the first wait, because setData() may
    // give this row another tournament while he pays.
    const TournamentInfo tournament = *tournamentInfo;
    const DivisionType played = division()->divisionType;
    const auto entry = tournamentService().getActiveUserTournamentEntry(tournament.id);
    const bool isResumed = action() == Action::resume;
    // Resuming an open round costs nothing, so it skips the payment. Otherwise a refused payment,
    // or a row that is gone afterwards, ends the attempt quietly.
    if (!isResumed && (!co_await securePayment(price(), false) || !isAlive())) co_return;
    const InputLock lock(*this, "TOURNAMENT_HUB_ROW_LOCK");
    if (isResumed)
        co_await tournamentService().resumeEvent(tournament.id, played,
                                                 tournament.config->getActiveStageIndex(TimeUtil::now()));
    else
        co_await tournamentService().playEvent(tournament.id, played, entry ? entry->getStageReplays(0) + 1 : 0, false,
                                               0, false);
    if (isAlive()) loadTournamentGameMode(tournament);
} catch (const ServiceApiException& refusal) {
    // This handler stands before the general one because handlers are tried in order. One refusal
    // code has its own message; the others are told as an expired tournament.
    notifyOfFailure(refusal.errorCode == "NOT_ENOUGH_CURRENCY" ? "tournaments.alert-cannot-afford"
                                                               : "tournaments.alert-expired");
} catch (const Exception& problem) {
    showProblem(problem).done();
}

void TournamentHubRow::gotoTournamentInfoScreen() {
    // A row that isn't placed under a hub has nowhere to show details, and the press does nothing.
    if (Hub* const hub = getComponentInParent<Hub>()) hub->openDetails(tournamentInfo);
}

// ---- the screen's life ----

void TournamentHubScreenController::describe(TypeDescription<TournamentHubScreenController>& type) {
    type.name("TournamentHubScreenController")
        .base<UIScreen>()
        .field("looks", &Hub::looks, required)
        .field("infoScreen", &Hub::infoScreen, required)
        .field("adapters", &Hub::adapters, required)
        .field("tabs", &Hub::tabs, required)
        .field("badgeLabels", &Hub::badgeLabels, required)
        .operation("setTabSelected", &Hub::setTabSelected)
        .operation("onLeaders", &Hub::onLeaders)
        .operation("onHistory", &Hub::onHistory)
        .operation("onInfo", &Hub::onInfo);
}

void TournamentHubScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Loading waits for the first schedule event. The lambda holds a copy of the promise that
    // shares its state, and resolves it after updateUI(), so the wanted lists are filled before
    // the screen counts as loaded. Rows may still come later, as their pictures do.
    const Promise<> scheduleCame;
    addLoadDependency(scheduleCame);
    subscribe<TournamentScheduleUpdatedEvent>([this, scheduleCame](const auto& event) {
        scheduledTournaments = event.scheduledTournaments;
        updateUI();
        scheduleCame.resolve();
    });
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void TournamentHubScreenController::afterLoad() {
    UIScreen::afterLoad();
    postEnterMenu("TOURNAMENT_HUB");
    if (CustomTablesSceneManager::instanceValid()) CustomTablesSceneManager::instance()->onlyBackground();
    const auto* const given = optionalLoadData<TournamentHubLoadData>();
    if (given && given->tournamentInfo) {
        // The tab is chosen even for a tournament that has ended, so he lands on the list where it
        // belongs; only one still running or to come opens its details.
        setTabSelected(tabOf(*given->tournamentInfo));
        if (!given->tournamentInfo->config->hasEnded(TimeUtil::now())) openDetails(given->tournamentInfo);
    }
    subscribe<PeriodicPingEvent>([this](const auto&) { onSecond(); });
}

void TournamentHubScreenController::didShow() {
    UIScreen::didShow();
    processDeepLink();
    greet().forget();
}

Task<> TournamentHubScreenController::greet() try {
    const CancellationToken visit = whileLoaded().lifeToken();
    auto* const given = optionalLoadData<TournamentHubLoadData>();
    // The flag is cleared in the load data itself as it is read. didShow() can run again when the
    // screen comes back, and the toast must not be repeated then.
    if (given && std::exchange(given->saved, false)) {
        co_await seconds(roundSavedDelay, TimeKind::unscaled, visit);
        showToast("tournaments.message-round-saved");
    }
    co_await MessagingProcessor::processAllMessages(MessageItem::channel_tournament_hub);
    co_await UINotificationManager::processChallengeInvitesAgain();
} catch (const Exception&) {
    // What is left waits for the next screen.
}

Promise<> TournamentHubScreenController::onBackButton() {
    // From the details, back leads to the lists and the screen stays; only from the lists does the
    // base class handle it.
    if (!looks->shows("details")) return UIScreen::onBackButton();
    showLists();
    return Promise<>::resolved();
}

// ---- the lists ----

TournamentHubScreenController::Tab TournamentHubScreenController::tabOf(const TournamentInfo& tournament) {
    return isMultiStageOrDaisyChained(tournament) ? multiStageTab : singleStageTab;
}

// Featured ones first, then by their end.
Tournaments TournamentHubScreenController::viewableTournaments() const {
    const Instant now = TimeUtil::now();
    // A copy, so filtering and sorting leave the schedule as it came.
    Tournaments viewable = scheduledTournaments;
    std::erase_if(viewable, [now](const auto& each) { return !each->canUserViewTournament(ownEntries(), now); });
    // The key is a pair, and false sorts before true: a featured tournament ending on Friday comes
    // before an ordinary one ending on Monday. Equal keys keep the order of the schedule.
    std::ranges::stable_sort(viewable, {}, [now](const auto& each) {
        return std::pair(!each->config->featured(), each->config->getEndTime(now));
    });
    return viewable;
}

// Differs whenever time has changed what is listed.
std::string TournamentHubScreenController::stateOfLists() const {
    const Instant now = TimeUtil::now();
    std::string state;
    // Each tournament adds its id and then its stage, or a dot once it has ended: "t1" gives "t10"
    // in stage 0, "t11" in stage 1 and "t1." at the end. A tournament that appears, vanishes or
    // changes place alters the text too.
    for (const auto& each : viewableTournaments())
        state +=
            each->id + (each->config->hasEnded(now) ? "." : std::to_string(each->config->getActiveStageIndex(now)));
    return state;
}

void TournamentHubScreenController::onSecond() {
    if (stateOfLists() != listedState) updateUI();
}

void TournamentHubScreenController::updateUI() {
    const Instant now = TimeUtil::now();
    // Noted at every rebuild, whatever caused it, so the next ping doesn't rebuild the same lists
    // again.
    listedState = stateOfLists();
    for (List& list : lists) list.wanted.clear();
    for (const auto& tournament : viewableTournaments()) {
        const int stage = tournament->config->getActiveStageIndex(now);
        const auto* const entry = ownEntries().getEntry(tournament->id);
        // The exchange must stay on the left of the condition: it records the stage even when he
        // has no entry. When a tournament he entered moves from stage 0 to 1, the cached
        // leaderboards of stage 1 are dropped so that they are fetched anew.
        if (std::exchange(listedStages[tournament->id], stage) != stage && entry)
            tournamentService().invalidateLeaderboardCaches(entry->tournamentInstanceId, stage);
        // A hidden tournament is kept out while it runs or is still to come, but is listed once it
        // has ended.
        if (!isHidden(*tournament) || tournament->config->hasEnded(now))
            lists[tabOf(*tournament)].wanted.push_back(tournament);
    }
    updateList(singleStageTab);
    updateList(multiStageTab);
    updateTabBadges();
    updateView();
}

void TournamentHubScreenController::updateList(Tab tab) {
    TavGeneralScrollAdapter& adapter = *adapters.at(tab);
    Tournaments missing = lists[tab].wanted;
    // Runs from the end so that a removal doesn't shift rows not yet visited. Each row takes the
    // new object with its id, or null if it is no longer wanted, and null erases nothing, so the
    // row goes. With rows A and B and wanted B and C, A is removed, B is refreshed and C stays in
    // missing.
    for (int index = adapter.data.Count() - 1; index >= 0; --index) {
        TournamentHubItemModel& model = modelAt(adapter, index);
        model.tournamentInfo = firstWhere(missing, &TournamentInfo::id, model.tournamentInfo->id);
        if (std::erase(missing, model.tournamentInfo))
            adapter.ForceUpdateViewsHolderIfVisible(index);
        else
            adapter.data.RemoveOne(index);
    }
    // A tournament whose pictures are still on their way has no row yet, so it would count as
    // missing at every update. The set of loading ids keeps it from being added twice.
    for (const auto& tournament : missing)
        if (lists[tab].loading.insert(tournament->id).second) addRow(tab, tournament).forget();
}

// When its pictures have come, it goes before the first row whose place is later.
Task<> TournamentHubScreenController::addRow(Tab tab, std::shared_ptr<TournamentInfo> tournament) {
    const TournamentConfigItem& config = *tournament->config;
    const auto model = std::make_shared<TournamentHubItemModel>(config.featured() ? "ui_pool_tournaments_item_featured"
                                                                                  : "ui_pool_tournaments_item");
    const auto logo = pictureOrNone(config.imageUrl);
    model->backgroundTexture = co_await pictureOrNone(getTournamentImage(config.imageUrl, "background"));
    model->logoTexture = co_await logo;
    if (!isAlive()) co_return;
    const Tournaments& wanted = lists[tab].wanted;
    // Must happen before the return below; an id left in the set would keep the tournament from
    // ever getting a row on this screen.
    lists[tab].loading.erase(tournament->id);
    // Looked up again by id, since a newer schedule may have replaced the object, or dropped it,
    // while the pictures loaded.
    model->tournamentInfo = firstWhere(wanted, &TournamentInfo::id, tournament->id);
    if (!model->tournamentInfo) co_return;
    TavGeneralScrollAdapter& adapter = *adapters.at(tab);
    // Compares pointers, which works because updateList() gives every row the very object that
    // stands in the wanted list.
    const auto placeOf = [&](const TournamentHubItemModel& row) {
        return std::ranges::find(wanted, row.tournamentInfo);
    };
    // With A, B and C wanted and A and C shown, B passes A, stops at C and goes in at index 1.
    // Rows still loading are no hindrance: each finds its place among those present.
    int index = 0;
    while (index < adapter.data.Count() && placeOf(modelAt(adapter, index)) < placeOf(*model)) ++index;
    adapter.data.InsertOne(index, model);
}

void TournamentHubScreenController::updateTabBadges() {
    const Instant now = TimeUtil::now();
    std::array<int, 2> unentered{};
    // Adds 1 for each viewable tournament that hasn't ended and that he hasn't entered, else 0,
    // counted by tab.
    for (const auto& tournament : viewableTournaments())
        unentered[tabOf(*tournament)] +=
            !tournament->config->hasEnded(now) && !tournament->hasEntered(ownEntries(), now);
    for (const Tab tab : {singleStageTab, multiStageTab}) {
        badgeLabels.at(tab)->setText(std::to_string(unentered[tab]));
        // The parent is switched and not the label alone, so the whole badge disappears at 0.
        badgeLabels.at(tab)->object().parent()->setActive(unentered[tab] > 0);
    }
}

void TournamentHubScreenController::setTabSelected(int index) {
    // Any index other than that of the multi-stage tab falls back to the single-stage one, so
    // currentTab can safely index the lists.
    currentTab = index == multiStageTab ? multiStageTab : singleStageTab;
    tabs.at(currentTab)->setIsOn(true);
    updateView();
}

void TournamentHubScreenController::updateView() {
    looks->show("multi", currentTab == multiStageTab);
    // Goes by the wanted list and not by the rows present, so a tab doesn't claim to be empty
    // while its pictures are loading.
    looks->show("empty", lists[currentTab].wanted.empty());
}

// ---- the details ----

void TournamentHubScreenController::openDetails(std::shared_ptr<TournamentInfo> tournament) {
    // Runs only after the popup, if there is one, has been dealt with, and only while the screen
    // is loaded. It holds the tournament by shared pointer, so a schedule update in between can't
    // take it away.
    const auto show = [this, tournament] {
        setTabSelected(tabOf(*tournament));
        looks->add("details");
        infoScreen->GotoTournamentInfoScreen(tournament).forget();
    };
    TournamentInfoScreenController::showPopupMessageIfApplicable(*tournament).done(whileLoaded(), show);
}

void TournamentHubScreenController::showLists() {
    infoScreen->cleanup();
    looks->remove("details");
    setTabSelected(currentTab);
    // Rebuilds rows and badges from his present entries, so what he did in the details shows in
    // the lists.
    updateUI();
}

// A link waits for as long as tournaments are locked.
void TournamentHubScreenController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("tournaments");
    // A link that names a tournament stays stored while the feature is locked, and is tried again
    // at the next didShow(). One without parameters only leads to this screen, so it needs no
    // unlocking and is simply cleared.
    if (!link || (!link->parameters.empty() && !isFeatureUnlocked(CueSchoolUnlock::Tournaments))) return;
    // Cleared before it is followed, so showing the screen again doesn't open the same tournament
    // a second time.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    if (!link->parameters.empty()) followLinkTo(link->parameters.front());
}

void TournamentHubScreenController::followLinkTo(const std::string& tournamentId) {
    const Tournaments viewable = viewableTournaments(), joinable = tournamentService().getJoineableTournaments();
    const auto tournament = firstWhere(viewable, &TournamentInfo::id, tournamentId);
    const bool isJoinable = holds(joinable, tournament);
    // Tested before joinability, so a tournament that is over gets its own message and not the
    // general one. An id not found among the viewable ones gives null and falls through to
    // "unavailable".
    if (tournament && tournament->config->hasEnded(TimeUtil::now())) return apologize("tournaments.ended-header");
    if (!tournament || !isJoinable || isHidden(*tournament)) return apologize("tournaments.tournament-unavailable");
    openDetails(tournament);
}

// ---- its buttons ----

void TournamentHubScreenController::onLeaders() {
    postEnterMenu(AnalyticsWord::TOURNAMENT_LEADERS);
    openModal(TemplatePaths::TournamentLeadersModal);
}

void TournamentHubScreenController::onHistory() {
    postEnterMenu("TOURNAMENT_HISTORY");
    openModal(TemplatePaths::UserProfileModal,
              UserProfileLoadData{.userId = currentUser()->id, .startOnTournamentHistory = true});
}

void TournamentHubScreenController::onInfo() { openModal(TemplatePaths::TournamentOverallRulesModal); }
