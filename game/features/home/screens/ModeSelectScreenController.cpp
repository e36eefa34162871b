/*
 * Shows the ways to play, with the player's progress, and decides which of them are open. The
 * locks are evaluated once, as the screen loads; the handlers for the gated modes then read the
 * cards' stored answer and either explain the lock or go on. Two smaller widgets below work on
 * their own: each paints itself on loading and again with every ping, because what it shows
 * depends on the time. Whether a mode is open rests on flags kept in the client settings, not just
 * on today's conditions.
 */
#include "game/features/home/screens/ModeSelectScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/widgets/BattleRewardsProcessor.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/widgets/TourWidgets.h"
#include "game/features/home/widgets/TutorialPointer.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

// The casts keep the fraction: 30 of 120 gives 0.25, where whole numbers would give 0. An empty
// total gives 0 and avoids a division by zero.
float shareOf(int part, int whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0; }

std::string lockedText(const std::string& requirement) { return "<color=gold><icon=lock></color> " + requirement; }

// Solo can be opened in two ways. If the cue school governs it, the text counts the games still to
// play; otherwise it names the league division from the game data. An unknown division gives an
// empty text, and the card then shows just the lock.
std::string soloRequirement() {
    if (service<CueSchoolServiceApi>().isUnlockedThroughCueSchool(CueSchoolUnlock::Solo))
        return gamesUntilText(CueSchoolUnlock::Solo);
    const auto division = service<LeagueServiceApi>().getDivisionById(currentGameData()->soloUnlockDivisionId());
    return division ? localized("tour-select.unlocks-at", {{"division", division->getDivisionName()}}) : "";
}

}  // namespace

void GatedModeCard::describe(TypeDescription<GatedModeCard>& type) {
    type.name("GatedModeCard")
        .base<Component>()
        .field("newBadge", &GatedModeCard::newBadge, required)
        .field("requirementText", &GatedModeCard::requirementText, required)
        .field("locked", &GatedModeCard::locked)
        .field("unlock", &GatedModeCard::unlock)
        .field("unlocked", &GatedModeCard::unlocked);
}

// Brings a card up to date and raises exactly one of its three events: `unlock` the first time the
// mode is available, `unlocked` on later visits, `locked` until then. The badge goes with the
// first of these only.
void GatedModeCard::check(const char* flag, bool isAvailable, const std::string& requirement) {
    // The order within the condition matters: the flag must not be raised while the mode is
    // unavailable, or the card would open too early.
    const bool isNew = isAvailable && raiseOwnFlag(flag);
    // Read after the flag may have been raised, so a mode that has just become available is open
    // at once. As the flag decides and not `isAvailable`, a mode once opened stays open even if
    // its condition no longer holds.
    open = editableClientSettings().flags.contains(flag);
    requirementText->setText(lockedText(requirement));
    newBadge->setActive(isNew);
    (isNew ? unlock : open ? unlocked : locked).raise();
}

void ModeSelectScreenController::describe(TypeDescription<ModeSelectScreenController>& type) {
    using C = ModeSelectScreenController;
    type.name("ModeSelectScreenController")
        .base<UIScreen>()
        .field("solo", &C::solo, required)
        .field("royale", &C::royale, required)
        .field("tournament", &C::tournament, required)
        .field("H2HTourLabel", &C::H2HTourLabel, required)
        .field("H2HCurrentTrophyLabel", &C::H2HCurrentTrophyLabel, required)
        .field("H2HMaximumTrophyLabel", &C::H2HMaximumTrophyLabel, required)
        .field("h2hProgress", &C::h2hProgress, required)
        .field("soloLevelLabel", &C::soloLevelLabel, required)
        .field("soloCurrentLevelLabel", &C::soloCurrentLevelLabel, required)
        .field("soloMaximumLevelLabel", &C::soloMaximumLevelLabel, required)
        .field("soloProgress", &C::soloProgress, required)
        .field("h2hButton", &C::h2hButton, required)
        .operation("onHeadToHeadPress", &C::onHeadToHeadPress)
        .operation("onSolo", &C::onSolo)
        .operation("onBattleRoyale", &C::onBattleRoyale)
        .operation("onTournament", &C::onTournament)
        .operation("onFastPlay", &C::onFastPlay);
}

void ModeSelectScreenController::afterLoad() {
    UIScreen::afterLoad();
    postEnterMenu("PLAY_POOL");
    showHeadToHeadProgress();
    showSoloProgress();
    checkLocks();
    if (auto* const table = CustomTablesSceneManager::instance()) table->modeBackground();
}

// The bar compares the player's trophies with the highest count in the game data, not with the
// goal of the current tour.
void ModeSelectScreenController::showHeadToHeadProgress() {
    const int trophies = currentUser()->h2hUserData->getTotalTrophies();
    const int most = currentGameData()->getMaximumTrophyCount();
    const int tour = service<H2HServiceApi>().getHighestUserTourUnlock();
    H2HTourLabel->setText(localized("common.tour", {{"val", std::to_string(tour)}}));
    H2HCurrentTrophyLabel->setText(formatText("<sprite name=\"trophy\"> {0:N0}", trophies));
    H2HMaximumTrophyLabel->setText(formatText("/{0:N0}", most));
    h2hProgress->setValue(shareOf(trophies, most));
}

// Counts different challenges completed, so repeating one doesn't move the bar. The level in the
// title is a separate figure, the highest one unlocked.
void ModeSelectScreenController::showSoloProgress() {
    const int done = currentUser()->campaignUserData->getTotalUniqueChallengeCompletes();
    const int challenges = static_cast<int>(currentGameData()->campaignChallengeConfigs.size());
    const int level = service<CampaignServiceApi>().getHighestUserCampaignLevelUnlocked();
    soloLevelLabel->setText(localized("modeselect.level", {{"value", std::to_string(level)}}));
    soloCurrentLevelLabel->setText(std::to_string(done));
    soloMaximumLevelLabel->setText(formatText("/{0}", challenges));
    soloProgress->setValue(shareOf(done, challenges));
}

// Must run before a mode can be pressed, since the handlers ask the cards and don't work out the
// lock again.
void ModeSelectScreenController::checkLocks() {
    using enum CueSchoolUnlock;
    solo->check(SOLO_MODE_UNLOCKED, service<CampaignServiceApi>().isSoloModeUnlocked(), soloRequirement());
    royale->check(ROYALE_MODE_UNLOCKED, isFeatureUnlocked(Battles), gamesUntilText(Battles));
    tournament->check(TOURNAMENT_MODE_UNLOCKED, isFeatureUnlocked(Tournaments), gamesUntilText(Tournaments));
}

void ModeSelectScreenController::didShow() {
    UIScreen::didShow();
    UINotificationManager::processChallengeInvitesAgain();
    if (!isTutorialStepDue(PoolFTUEManager::TAP_ONE_V_ONE)) return;
    // Input is held for the tenth of a second until the pointer stands, so that an early tap can't
    // leave the screen before the tutorial has pointed at the button. The lock has no visual of
    // its own.
    tutorialLock = lockInput(FTUE_MODE_SELECT_LOCK, LockVisual::none);
    delayedCall(whileLoaded(), 0.1f, [this] {
        pointTutorialAt(*h2hButton, PoolFTUEManager::TAP_ONE_V_ONE);
        // Released only after the pointer has been set, which leaves no gap between the two.
        tutorialLock.release();
    });
}

// Goes to the main menu by name and not to whatever was open before. The promise is resolved at
// once and doesn't wait for that screen to load.
Promise<> ModeSelectScreenController::onBackButton() {
    FlowManager::instance()->loadFrontEndScreen(TemplatePaths::MainMenuScreen).done();
    return Promise<>::resolved();
}

// This mode has no lock. The tour type last matched names the analytics entry, and the selection
// opens on the tab that belongs to it.
void ModeSelectScreenController::onHeadToHeadPress() {
    postEnterMenu("H2H-" + toUpper(enumName(lastMatchedTourType())));
    openScreen(TemplatePaths::TourSelectionScreen, TourSelectLoadData{.tab = lastMatchedTourTab()});
}

void ModeSelectScreenController::onSolo() {
    if (!solo->isOpen()) return explainLock(CueSchoolUnlock::Solo).done();
    postEnterMenu("SOLO");
    // Stores empty restore data first, so that the campaign opens without the map position of an
    // earlier visit.
    service<CampaignServiceApi>().saveCampaignMapRestoreData({});
    openScreen(TemplatePaths::CampaignHomeScreen);
}

void ModeSelectScreenController::onBattleRoyale() {
    if (!royale->isOpen()) return explainLock(CueSchoolUnlock::Battles).done();
    postEnterMenu("BATTLE");
    // If there are rewards from a finished event, their flow takes over and the battle screen is
    // not opened by this press.
    if (BattleRewardsProcessor::processRewardsForEventEndFlow()) return;
    UIManager& ui = *UIManager::instance();
    // The handler belongs to the UI manager and not to this screen, so it can still tell the
    // player if this screen has gone while the other was loading. Whatever the cause of the
    // failure, the message says that battles are closed.
    all(ui.loadViewIntoLayer(TemplatePaths::BattleHomeScreen, LayerType::Screen))
        .fail(ui, [](std::exception_ptr) { return tellPlayer("modeselect.battleroyal-notScheduled", "common.closed"); })
        .done();
}

void ModeSelectScreenController::onTournament() {
    if (!tournament->isOpen()) return explainLock(CueSchoolUnlock::Tournaments).done();
    openScreen(TemplatePaths::TournamentHomeScreen);
}

void ModeSelectScreenController::onFastPlay() {
    postEnterMenu("FASTPLAY");
    openScreen(TemplatePaths::FastPlayModeSelectScreen);
}

// ---- its widgets ----

void TournamentModeSelectWidgetController::describe(TypeDescription<TournamentModeSelectWidgetController>& type) {
    using C = TournamentModeSelectWidgetController;
    type.name("TournamentModeSelectWidgetController")
        .base<UIView>()
        .field("tournamentStatusLabel", &C::tournamentStatusLabel, required)
        .field("onSomeTournamentsEntered", &C::onSomeTournamentsEntered)
        .field("onNoTournamentsEntered", &C::onNoTournamentsEntered)
        .field("onNoTournamentsAvailable", &C::onNoTournamentsAvailable);
}

// The schedule comes by event, and until one has arrived the list is empty and the widget says
// that nothing is available. The direct call at the end saves waiting for the first ping.
void TournamentModeSelectWidgetController::afterLoad() {
    UIView::afterLoad();
    subscribe<TournamentScheduleUpdatedEvent>([this](const auto& event) {
        scheduledTournaments = event.scheduledTournaments;
        updateUI();
    });
    subscribe<PeriodicPingEvent>([this](const auto&) { updateUI(); });
    updateUI();
}

// Raises one of its three events on every call, so with every ping too, whether or not anything
// has changed. Listeners must put up with repeats.
void TournamentModeSelectWidgetController::updateUI() {
    const TournamentUserData& own = *currentUser()->tournamentUserData;
    int total = 0, entered = 0;
    for (const auto& tournament : scheduledTournaments) {
        // Tournaments the player can't view count neither as available nor as entered, so
        // `entered` can't exceed `total`.
        if (!tournament->canUserViewTournament(own, TimeUtil::now())) continue;
        ++total;
        // The answer is added as 0 or 1. With three in view and one entered, the label gets 1 and
        // 3 and `onSomeTournamentsEntered` is raised.
        entered += tournament->hasEntered(own, TimeUtil::now(), -1);
    }
    (total == 0 ? onNoTournamentsAvailable : entered == 0 ? onNoTournamentsEntered : onSomeTournamentsEntered).raise();
    tournamentStatusLabel->setText(
        localized(total == 0 ? "tournaments.hub.unavailable-title" : "tournaments.entered-some",
                  {{"totalEntered", std::to_string(entered)}, {"total", std::to_string(total)}}));
}

void LuckyShotModeSelectWidgetController::describe(TypeDescription<LuckyShotModeSelectWidgetController>& type) {
    using C = LuckyShotModeSelectWidgetController;
    type.name("LuckyShotModeSelectWidgetController")
        .base<UIView>()
        .field("fieldLabel", &C::fieldLabel, required)
        .field("timerLabel", &C::timerLabel, required)
        .operation("onPress", &C::onPress);
}

void LuckyShotModeSelectWidgetController::afterLoad() {
    UIView::afterLoad();
    getComponent<Looks>()->show("locked", !isFeatureUnlocked(CueSchoolUnlock::LuckyShot));
    subscribe<PeriodicPingEvent>([this](const auto&) { updateUI(); });
    updateUI();
}

// Checks the cases in order of weight: a lock hides everything else, a free shot comes before the
// countdown, and the countdown needs an end time. With neither a free shot nor an end time, the
// timer keeps the text it had.
void LuckyShotModeSelectWidgetController::updateUI() {
    if (!isFeatureUnlocked(CueSchoolUnlock::LuckyShot)) {
        fieldLabel->object().setActive(false);
        return timerLabel->setText(lockedText(gamesUntilText(CueSchoolUnlock::LuckyShot)));
    }
    const LuckyShotUserData& shots = *currentUser()->luckyShotUserData;
    const bool isFree = shots.freeShotsRemaining >= 1;
    // The field label belongs to the countdown and shows only with it. One free shot hides it even
    // while an event is running.
    fieldLabel->object().setActive(!isFree && shots.eventEndTime);
    if (isFree)
        timerLabel->setText(localized("modeselect.shot-available"));
    else if (shots.eventEndTime)
        timerLabel->setText(TimeUtilFormatter::timeRemainingFormatHMS(*shots.eventEndTime - TimeUtil::gameTimeNow()));
}

// Asks for the lock at the moment of the press, unlike the cards above, which go by the answer
// stored on loading. The shot is a game mode and not a screen, hence the different call.
void LuckyShotModeSelectWidgetController::onPress() {
    if (!isFeatureUnlocked(CueSchoolUnlock::LuckyShot))
        explainLock(CueSchoolUnlock::LuckyShot).done();
    else
        FlowManager::instance()->loadGameMode(TemplatePaths::LuckyShotGameMode);
}
