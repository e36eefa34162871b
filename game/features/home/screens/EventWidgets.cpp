/*
 * Drives the home screen's widgets for tournaments, the season pass, the cup and battles. Each one
 * draws itself once its data is there, then again when an update event brings new data. All but
 * the season pass also listen to the periodic ping, because what they show depends on the clock.
 * The player's data is read afresh from currentUser on each redraw, while tournament and battle
 * schedules are kept from their last event. A click checks the lock before it opens a screen, and
 * explains the lock if there is one.
 */
#include "game/features/home/screens/EventWidgets.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/battles/api/BattleServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/cup/api/CorvaneCupServiceApi.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/season/api/AchievementServiceApi.h"
#include "game/features/season/api/AchievementUserData.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/SeasonLoadData.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/season/widgets/SeasonProgressBarController.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// Unclaimed premium rewards count only once the season pass is bought. Without an active season
// there is nothing to claim.
bool hasSeasonRewards(const User& user) {
    const auto& season = user.rewardSeason->activeEntry;
    return season && (season->hasUnclaimedStandardRewards() ||
                      (season->boughtSeasonPass && season->hasUnclaimedPremiumRewards()));
}

bool hasMissionRewards(const User& user) {
    for (const auto& [id, group] : user.achievements->activeAchievements)
        if (std::ranges::any_of(group.items, &UserAchievement::Item::hasRewardsToClaim)) return true;
    return false;
}

// The ids must match the saved list in content and order, so an added, removed or moved group
// makes the missions count as unseen.
bool hasSeenMissions(const User& user) {
    std::vector<std::string> ids;
    for (const auto& [id, group] : user.achievements->activeAchievements) ids.push_back(id);
    return ids == user.clientSettings->achievementItemNotifsSeen;
}

// With the cue school enabled its lock decides. Otherwise the player must have reached the
// division with index 1, so the first division, index 0, isn't enough.
bool isCupUnlocked(const User& user) {
    if (user.cueSchool->enabled) return isFeatureUnlocked(CueSchoolUnlock::CorvaneCup);
    const LeagueServiceApi& leagues = service<LeagueServiceApi>();
    return leagues.getDivisionIndex(leagues.getDivisionById(user.leagueUserData->maxDivisionIdReached)) >= 1;
}

}  // namespace

// ---- tournaments ----

void TournamentWidgetController::describe(TypeDescription<TournamentWidgetController>& type) {
    using C = TournamentWidgetController;
    // The required fields are used below without a null test, so keep the flag on them.
    type.name("TournamentWidgetController")
        .base<UIView>()
        .field("header", &C::header, required)
        .field("status", &C::status, required)
        .field("timerLabel", &C::timerLabel, required)
        .field("secondsPerTournament", &C::secondsPerTournament)
        .field("onSingleTournament", &C::onSingleTournament)
        .field("onMultipleTournaments", &C::onMultipleTournaments)
        .field("onNoTournaments", &C::onNoTournaments)
        .field("onLocked", &C::onLocked)
        .operation("showNextEvent", &C::showNextEvent)
        .operation("onToasterClicked", &C::onToasterClicked);
}

void TournamentWidgetController::afterLoad() {
    UIView::afterLoad();
    localizeText();
    // A locked widget returns before it subscribes. Neither a new schedule nor a ping reaches it,
    // and it stays locked until it is loaded again.
    if (!isFeatureUnlocked(CueSchoolUnlock::Tournaments)) return onLocked.raise();
    showNextEvent();
    subscribe<TournamentScheduleUpdatedEvent>([this](const auto& event) {
        eventsToDisplay = event.scheduledTournaments;
        // The index belongs to the old list, so a new schedule starts again from its first
        // tournament.
        nextCycleIndex = 0;
        showNextEvent();
    });
    subscribe<PeriodicPingEvent>([this](const auto&) { onSecond(); });
}

// Filtered anew for each change of tournament, so one that the player may no longer view drops out
// without a new schedule. The sort is stable: tournaments with the same start time keep the
// schedule's order.
std::vector<TournamentWidgetController::Tournament> TournamentWidgetController::eventsToShow() const {
    const Instant now = TimeUtil::now();
    std::vector<Tournament> valid;
    for (const Tournament& each : eventsToDisplay)
        if (!each->config->ignoreToaster() && each->canUserViewTournament(*currentUser()->tournamentUserData, now))
            valid.push_back(each);
    std::ranges::stable_sort(valid, {}, [now](const Tournament& each) { return each->config->getStartTime(now); });
    return valid;
}

void TournamentWidgetController::showNextEvent() {
    const std::vector<Tournament> valid = eventsToShow();
    secondsShown = 0;
    // Wraps round at the end, and also catches a list that has shrunk since the last call. With
    // three tournaments the index runs 0, 1, 2, and the 3 left after the last becomes 0.
    if (nextCycleIndex >= valid.size()) nextCycleIndex = 0;
    currentEventShowing = valid.empty() ? nullptr : valid[nextCycleIndex++];
    if (!currentEventShowing) return onNoTournaments.raise();
    (valid.size() > 1 ? onMultipleTournaments : onSingleTournament).raise();
    localizeText();
}

void TournamentWidgetController::localizeText() {
    if (!isFeatureUnlocked(CueSchoolUnlock::Tournaments)) return timerLabel->setText(localized("common.locked"));
    // afterLoad calls this before a tournament has been chosen.
    if (!currentEventShowing) return;
    header->setData(currentEventShowing->config).done();
    status->setStatusInfo(*currentEventShowing, TournamentUIUtil::determineTournamentStatus(*currentEventShowing));
}

void TournamentWidgetController::onSecond() {
    // With nothing on show, each ping looks for a tournament. Otherwise pings are counted: if
    // secondsPerTournament is 5, the fifth moves on, and showNextEvent sets the count back to 0.
    if (!currentEventShowing || ++secondsShown >= secondsPerTournament) showNextEvent();
}

// An unlocked widget with no tournament on show ignores the click.
void TournamentWidgetController::onToasterClicked() {
    if (!isFeatureUnlocked(CueSchoolUnlock::Tournaments))
        explainLock(CueSchoolUnlock::Tournaments).done();
    else if (currentEventShowing)
        openScreen(TemplatePaths::TournamentHomeScreen);
}

void TournamentToasterController::describe(TypeDescription<TournamentToasterController>& type) {
    type.name("TournamentToasterController")
        .base<UIView>()
        .field("toasterButton", &TournamentToasterController::toasterButton, required)
        .field("imageSuffix", &TournamentToasterController::imageSuffix);
}

void TournamentToasterController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const Promise<> decided;
    // The view's loading waits for this promise, which is resolved after the first schedule has
    // been dealt with, pictures included. It is added before the base class begins to load, so
    // that the base can't finish without it.
    addLoadDependency(decided);
    subscribe<TournamentScheduleUpdatedEvent>([this, decided](const auto& event) {
        scheduledTournaments = event.scheduledTournaments;
        decide().done(*this, [decided] { decided.resolve(); });
    });
    // Access and end both depend on the time, so the choice is made again without a new schedule.
    subscribe<PeriodicPingEvent>([this](const auto&) { decide().done(); });
    UIView::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

Promise<> TournamentToasterController::decide() {
    const Instant now = TimeUtil::now();
    const auto first =
        std::ranges::find_if(scheduledTournaments, [now](const auto& each) { return each->config->isAccessible(now); });
    // A tournament that has ended still counts while the player has an entry in it. The end of the
    // list is tested first, because the other tests read through the iterator.
    isTournamentActive =
        first != scheduledTournaments.end() &&
        (!(*first)->config->hasEnded(now) || currentUser()->tournamentUserData->getEntry((*first)->id));
    const std::string url = isTournamentActive ? getTournamentImage((*first)->config->imageUrl, imageSuffix) : "";
    // The button is switched only after the picture is settled, so it doesn't appear with an
    // earlier one. The callback reads the member rather than a copy, so if decisions overlap, the
    // latest one counts.
    return TournamentUIUtil::setTournamentLogoAndBackgroundImages(url, toasterButton->getComponent<WebImage>(), nullptr)
        .then(*this, [this] { toasterButton->object().setActive(isTournamentActive); });
}

// ---- the season pass ----

void SeasonPassWidgetController::describe(TypeDescription<SeasonPassWidgetController>& type) {
    using C = SeasonPassWidgetController;
    type.name("SeasonPassWidgetController")
        .base<UIView>()
        .field("headerBackgroundImage", &C::headerBackgroundImage, required)
        .field("logo", &C::logo, required)
        .field("noteLabel", &C::noteLabel, required)
        .field("seasonProgressBar", &C::seasonProgressBar, required)
        .field("onNoneState", &C::onNoneState)
        .field("onNewState", &C::onNewState)
        .field("onRewardsToClaimState", &C::onRewardsToClaimState)
        .field("onSeasonState", &C::onSeasonState)
        .field("onLockState", &C::onLockState)
        .operation("onSeasonPassButtonPressed", &C::onSeasonPassButtonPressed);
}

// The order is the priority. A lock hides everything, and a missing season comes before rewards,
// so unclaimed missions don't show between seasons. Something to claim, or enough pins, outranks
// unseen missions.
auto SeasonPassWidgetController::stateOf(const User& user, bool isUnlocked, int pinsRequired) -> SeasonPassWidgetState {
    using enum SeasonPassWidgetState;
    if (!isUnlocked) return Locked;
    if (!user.rewardSeason->activeEntry) return None;
    if (hasSeasonRewards(user) || hasMissionRewards(user) || user.numberOfPinsEarned >= pinsRequired)
        return HasRewardsToClaim;
    return hasSeenMissions(user) ? Season : New;
}

void SeasonPassWidgetController::afterLoad() {
    UIView::afterLoad();
    // Missions, season and pins can each change the state, so any of their events works it out
    // again in full.
    const auto refresh = [this](const auto&) { localizeText(); };
    subscribe<UserAchievementDataUpdatedEvent>(refresh);
    subscribe<UserRewardSeasonDataUpdatedEvent>(refresh);
    subscribe<PinsEarnedUpdatedEvent>(refresh);
    localizeText();
}

void SeasonPassWidgetController::localizeText() {
    using enum SeasonPassWidgetState;
    // Locked and None return from inside the switch, because showProgress reads the active season
    // and they can't promise one. The other three states break and go on to it.
    switch (stateOf(*currentUser(), isFeatureUnlocked(CueSchoolUnlock::KrellPass),
                    service<UserServiceApi>().getPinsRequired())) {
        case Locked:
            noteLabel->setText("<color=gold><icon=lock></color> " + gamesUntilText(CueSchoolUnlock::KrellPass));
            return onLockState.raise();
        case None:
            noteLabel->setText(localized("rewardSeason.between-seasons"));
            return onNoneState.raise();
        case New:
            onNewState.raise();
            break;
        case HasRewardsToClaim:
            onRewardsToClaimState.raise();
            break;
        case Season:
            onSeasonState.raise();
            break;
    }
    showProgress();
}

// Needs an active season: the optional is read without a test, and stateOf has ruled out an empty
// one before this is called.
void SeasonPassWidgetController::showProgress() {
    const RewardSeasonUserData& own = *currentUser()->rewardSeason;
    const auto& season = *own.activeEntry;
    seasonProgressBar->updateSeasonProgress(own, !parentView || !parentView->isShowing);
    // A season without a config gets default metadata, so both pictures still go through
    // showOrDefault.
    const auto pictures = season.config ? season.config->metadata : RewardSeasonConfig::MetaData();
    logo->showOrDefault(pictures.headerLogoImageUrl);
    headerBackgroundImage->showOrDefault(pictures.headerImageUrl);
}

void SeasonPassWidgetController::onSeasonPassButtonPressed() {
    if (!isFeatureUnlocked(CueSchoolUnlock::KrellPass)) return explainLock(CueSchoolUnlock::KrellPass).done();
    // The rewards tab opens only for season rewards. If just a mission or the pins are ready, or
    // nothing is, the missions tab opens.
    const int tab = hasSeasonRewards(*currentUser()) ? SeasonPassLoadData::rewardsTab : SeasonPassLoadData::missionsTab;
    openScreen(TemplatePaths::SeasonPassScreen, SeasonPassLoadData{tab});
}

// ---- the cup ----

void CorvaneCupWidgetController::describe(TypeDescription<CorvaneCupWidgetController>& type) {
    using C = CorvaneCupWidgetController;
    type.name("CorvaneCupWidgetController")
        .base<UIView>()
        .field("placementLabel", &C::placementLabel, required)
        .field("timerLabel", &C::timerLabel, required)
        .field("onHasPlace", &C::onHasPlace)
        .field("onCorvaneCupUnlocked", &C::onCorvaneCupUnlocked)
        .field("onCorvaneCupLocked", &C::onCorvaneCupLocked)
        .operation("goToCorvaneCup", &C::goToCorvaneCup);
}

void CorvaneCupWidgetController::afterLoad() {
    UIView::afterLoad();
    // Read once for each load. refresh and goToCorvaneCup use this answer, so a cup that is
    // unlocked meanwhile shows as such after the next load.
    isUnlocked = isCupUnlocked(*currentUser());
    (isUnlocked ? onCorvaneCupUnlocked : onCorvaneCupLocked).raise();
    subscribe<UserCorvaneCupUpdatedEvent>([this](const auto&) { refresh(); });
    subscribe<PeriodicPingEvent>([this](const auto&) { refresh(); });
    refresh();
}

void CorvaneCupWidgetController::refresh() {
    // Without an entry the rank and the time left are both 0, and a locked cup has rank 0 even
    // with one. onHasPlace then gets false.
    const auto& cup = currentUser()->corvaneCupUserData->activeEntry;
    const int rank = cup && isUnlocked ? cup->corvaneCupRank : 0;
    const Duration left = cup ? cup->endTime - TimeUtil::now() : Duration::zero();
    onHasPlace.raise(rank > 0);
    placementLabel->setText(CorvaneCupUtils::placementOrdinalFormatter(rank));
    // The first case that fits wins. An entry ending in 90 seconds shows the countdown, one that
    // ended 5 seconds ago shows the completed text, and no entry at all shows that the cup starts
    // soon.
    timerLabel->setText(!isUnlocked               ? localized("common.locked")
                        : left > Duration::zero() ? TimeUtilFormatter::timeRemainingFormatHMS(left)
                        : cup                     ? localized("corvaneCup.toaster-complete")
                                                  : localized("corvaneCup.toaster-start-soon"));
}

// The two refusals follow the two rules of isCupUnlocked: the cue school's lock when that is
// enabled, the plain message when the division decided. Analytics are posted only when the screen
// really opens.
void CorvaneCupWidgetController::goToCorvaneCup() {
    if (isUnlocked) {
        postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::MENU, AnalyticsWord::CORVANE_CUP},
                                                  {AnalyticsKey::LOCATION_OPENED, AnalyticsWord::TOASTER}});
        openScreen(TemplatePaths::CorvaneCupScreen, CorvaneCupLoadData{currentUser()->id});
    } else if (currentUser()->cueSchool->enabled) {
        explainLock(CueSchoolUnlock::CorvaneCup).done();
    } else {
        tellPlayer("corvaneCup.alert-locked-body", "corvaneCup.alert-locked-title").done();
    }
}

// ---- battles ----

void BattleWidgetController::describe(TypeDescription<BattleWidgetController>& type) {
    type.name("BattleWidgetController")
        .base<UIView>()
        .field("labelField", &BattleWidgetController::labelField, required)
        .field("timer", &BattleWidgetController::timer, required);
}

void BattleWidgetController::afterLoad() {
    UIView::afterLoad();
    subscribe<BattleScheduleUpdatedEvent>([this](const auto& event) {
        scheduledBattles = event.scheduledBattles;
        refresh();
    });
    subscribe<PeriodicPingEvent>([this](const auto&) { refresh(); });
    // Until a schedule arrives the list is empty, so this shows either the rejoin text or the one
    // for no known battle.
    refresh();
}

void BattleWidgetController::refresh() {
    const Instant now = TimeUtil::gameTimeNow();
    // Takes the first battle in the schedule's order that hasn't started yet. The config is tested
    // first, as a battle may come without one.
    const auto next = std::ranges::find_if(
        scheduledBattles, [now](const auto& battle) { return battle->config && battle->config->startTime > now; });
    // A plain pointer is enough here, since scheduledBattles holds the battle for the length of
    // this call.
    const BattleConfig* const battle = next == scheduledBattles.end() ? nullptr : (*next)->config.get();
    const bool isPlaying = currentUser()->battleUserData->runningBattleId().has_value();
    // Entry opens joinDuration before the start and needs a player without an entry. A battle at
    // 10:00 with five minutes to join can be entered from 9:55.
    const bool canEnter = battle && battle->startTime - now <= battle->joinDuration.toDuration() &&
                          !service<BattleServiceApi>().getUserBattleEntry(battle->id);
    // The label goes with a countdown or an unknown date, and is hidden when the text is a call to
    // enter or rejoin.
    labelField->object().setActive(!isPlaying && !canEnter);
    // A running battle comes first, even if the next one can be entered. The countdown stays above
    // zero, because the search accepted only starts later than now.
    timer->setText(isPlaying  ? localized("battle.item-rejoin")
                   : canEnter ? localized("common.enter-now-imperative")
                   : battle   ? TimeUtilFormatter::timeRemainingFormat(battle->startTime - now)
                              : localized("common.tbd"));
}
