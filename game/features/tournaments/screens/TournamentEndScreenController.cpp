/*
 * Holds the results screen, the pause menu and the modal for expired time, which show their
 * content as panels or texts chosen from the load data. The results screen opens on a panel that
 * depends on what has ended, and each accepted click on the button takes the next one from
 * panelsLeft. When none is left, finish runs the opener's dismissAction or closes the screen
 * itself. The pause menu moves freely between its panels and returns to its options with the back
 * button.
 */
#include "game/features/tournaments/screens/TournamentEndScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/screens/TournamentScorecardController.h"
#include "game/features/tournaments/screens/TournamentStandingsController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/WebImage.h"

using End = TournamentEndScreenController;
using Pause = TournamentPauseController;
using TimesUp = TournamentTimesUpModalController;
using enum TournamentEndState;
using namespace TournamentUIUtil;

namespace {

// The button's rest after a panel appears.
constexpr float secondsBetweenClicks = 0.8f;

// Without an entry for the tournament the answer is no, so the texts then speak of a made cut.
bool hasMissedCut(const std::string& tournamentId, int stage) {
    const auto entry = tournamentService().getUserTournamentEntry(tournamentId);
    return entry && entry->hasMissedCut(stage);
}

// For the texts about a stage's end.
LocManager::Replacements stageWords(int stage, bool isCut) {
    // Stages count from 0 in the data and from 1 for the player: index 0 becomes number 1.
    return {{"number", std::to_string(stage + 1)},
            {"info", toLower(localized(isCut ? "common.missed" : "common.made"))}};
}

// Joins the names with commas, with none before the first. An unknown tournament and one without
// divisions give the same placeholder, so the report's field is filled either way.
std::string divisionNamesOf(const std::shared_ptr<TournamentInfo>& tournament) {
    std::string names;
    if (!tournament) return "n/a";
    for (const auto& division : tournament->config->divisions)
        names += (names.empty() ? "" : ", ") + enumName(division->divisionType);
    return names.empty() ? "n/a" : names;
}

}  // namespace

// ---- results ----

void TournamentEndScreenController::describe(TypeDescription<TournamentEndScreenController>& type) {
    type.name("TournamentEndScreenController")
        .base<UIScreen>()
        .field("looks", &End::looks, required)
        .field("header", &End::header, required)
        .field("continueButton", &End::continueButton, required)
        .field("tournamentScorecardController", &End::tournamentScorecardController, required)
        .field("tournamentStandingsController", &End::tournamentStandingsController, required)
        .field("profilePicController", &End::profilePicController, required)
        .field("usernameLabel", &End::usernameLabel, required)
        .field("divisionLabel", &End::divisionLabel, required)
        .field("dateLabel", &End::dateLabel, required)
        .field("divisionLogo", &End::divisionLogo, required)
        .field("currentScoreLabel", &End::currentScoreLabel, required)
        .field("previousScoreLabel", &End::previousScoreLabel, required)
        .field("scoreChangeLabel", &End::scoreChangeLabel, required)
        .field("completeTopLabel", &End::completeTopLabel, required)
        .field("completeBottomLabel", &End::completeBottomLabel, required)
        .field("onScorePostedEvent", &End::onScorePostedEvent)
        .field("onTournamentFinishedEvent", &End::onTournamentFinishedEvent)
        .operation("onContinue", &End::onContinue);
}

void TournamentEndScreenController::beginLoad(ViewPromise loadPromise, Box given, Box restoreState) {
    // Fetched first, because reportResults and later showPlayer read it.
    tournamentEntry = tournamentService().getUserTournamentEntry(data().tournamentConfig->id);
    // The header and the picture are registered before the base class starts loading, so that the
    // screen waits for them.
    addLoadDependency(header->setData(data().tournamentConfig));
    addLoadDependency(profilePicController->setUserAndImage(currentUser()->id));
    // Sent for the end of the whole tournament, not for a table, a round or a stage.
    if (data().tournamentEndState == TOURNAMENT_ENDED) reportResults();
    UIScreen::beginLoad(std::move(loadPromise), std::move(given), std::move(restoreState));
}

void TournamentEndScreenController::reportResults() const {
    // A player who has no entry has no results to report.
    if (!tournamentEntry) return;
    const TournamentConfigItem& config = *data().tournamentConfig;
    AnalyticsParameters parameters{{AnalyticsKey::TOURNAMENT_ID, config.id},
                                   {AnalyticsKey::TOURNAMENT_INSTANCE_ID, tournamentEntry->tournamentInstanceId},
                                   {AnalyticsKey::EVENT_NAME, config.getName()},
                                   {AnalyticsKey::DIFFICULTY, enumName(tournamentEntry->division)},
                                   {AnalyticsKey::TOTAL_STAGES, static_cast<int>(config.stages.size())}};
    // These fields are added when the tournament's metadata names another one that it is linked
    // to.
    if (const std::string& linkedId = config.metadata.rewardTableTournamentId; !linkedId.empty()) {
        const std::optional<bool> isEligible = tournamentService().isQualifiedForTournament(linkedId);
        parameters.set(AnalyticsKey::TOURNAMENT_LINK_ID, linkedId);
        // The service may have no answer, which must stay distinct from a no: it is sent as
        // neither True nor False.
        parameters.set(AnalyticsKey::ELIGIBLE_FOR_LINKED_TOURNAMENT, !isEligible ? "" : *isEligible ? "True" : "False");
        parameters.set(AnalyticsKey::ELIGIBLE_DIVISIONS,
                       divisionNamesOf(tournamentService().getTournamentFromUnfilteredSchedule(linkedId)));
    }
    postAnalytics(AnalyticsName::TOURNAMENT_RESULTS, parameters);
}

// Picks the opening panel and what follows it. A table goes from scorecard to standings, a round
// from the posted score through scorecard to standings, and a stage or tournament from the
// finished panel to standings.
void TournamentEndScreenController::afterLoad() {
    UIScreen::afterLoad();
    showPlayer();
    panelsLeft = {Panel::standings};
    switch (data().tournamentEndState) {
        case TOURNAMENT_TABLE_ENDED:
            tournamentScorecardController->setData(TournamentScorecardController::LoadData::of(*data().matchSession));
            return showPanel("scorecard");
        case TOURNAMENT_ROUND_ENDED:
            // Put in front, so that the scorecard comes before the standings already in the list.
            panelsLeft.push_front(Panel::scorecard);
            return showScorePosted();
        case TOURNAMENT_ENDED:
            completeTopLabel->setText(localized("tournaments.completed"));
            completeBottomLabel->setText(localized("tournaments.ended-body"));
            break;
        case TOURNAMENT_STAGE_ENDED:
            showStageEnded();
            break;
    }
    looks->show("over", data().tournamentConfig->hasEnded(TimeUtil::now()));
    showPanel("finished");
    onTournamentFinishedEvent.raise();
}

void TournamentEndScreenController::showPlayer() {
    // Escaped so that characters in a name are shown as typed and not read as text markup.
    usernameLabel->setText(Text::escape(currentUser()->username));
    dateLabel->setText(todayText());
    // Without an entry the label shows dots and the logo falls back to the lowest-risk default
    // named below.
    divisionLabel->setText(tournamentEntry ? divisionName(tournamentEntry->division) : "...");
    showDivisionLogo(*divisionLogo, tournamentEntry ? tournamentEntry->division : DivisionType::Amateur);
}

void TournamentEndScreenController::showScorePosted() {
    const int score = data().matchSession->tournamentScorecard->getCurrentScore();
    currentScoreLabel->setText(
        localized("tournaments.roundComplete.score-posted", {{"score", localizedNumber(score)}}));
    // Missing when there was no earlier round or its score didn't arrive in time; the comparison
    // is then left out.
    if (const std::optional<int>& best = data().bestScore) {
        // Turned so that a positive gain means better in both styles. Where more is better, 120
        // after 100 gives +20; where less is better, 30 after 34 gives +4. An equal score gives 0,
        // with no sign and neither look.
        const int gain = data().isHigherScoreBetter ? score - *best : *best - score;
        previousScoreLabel->setText(
            localized("tournaments.roundComplete.previous-score-posted", {{"score", localizedNumber(*best)}}));
        scoreChangeLabel->setText((gain > 0 ? "+" : "") + localizedNumber(gain));
        looks->show("better", gain > 0);
        looks->show("worse", gain < 0);
    }
    showPanel("posted");
    onScorePostedEvent.raise();
}

void TournamentEndScreenController::showStageEnded() {
    // Without a stage number neither the round nor the cut can be named, so the general texts are
    // used.
    if (!data().stageIndex) {
        completeTopLabel->setText(localized("tournaments.round-completed"));
        return completeBottomLabel->setText(localized("tournaments.round-ended-body"));
    }
    const bool isCut = hasMissedCut(data().tournamentConfig->id, *data().stageIndex);
    const auto words = stageWords(*data().stageIndex, isCut);
    completeTopLabel->setText(localized("tournaments.round-completed-more-info", words));
    completeBottomLabel->setText(localized("tournaments.round-ended-body-more-info", words));
    looks->add(isCut ? "missedCut" : "madeCut");
}

// The button rests a moment, so that a double tap skips no panel.
void TournamentEndScreenController::showPanel(const char* look) {
    // The first panel has no predecessor to take away.
    if (!shownPanel.empty()) looks->remove(shownPanel);
    looks->add(shownPanel = look);
    // Blocks the button and clears the flag together: the flag also stops a click that still
    // reaches onContinue.
    continueButton->SetBlocksRaycasts(takesClicks = false);
    delayedCall(*this, secondsBetweenClicks, [this] { continueButton->SetBlocksRaycasts(takesClicks = true); });
}

void TournamentEndScreenController::onContinue() {
    // Takes the click and refuses further ones in the same step, until showPanel allows them
    // again. A second tap can't take another panel off the list.
    if (!std::exchange(takesClicks, false)) return;
    continueButton->SetBlocksRaycasts(false);
    if (panelsLeft.empty()) return finish().forget();
    const Panel next = panelsLeft.front();
    panelsLeft.pop_front();
    // Standings have to be fetched first, so they go their own way; the scorecard is already in
    // the session.
    if (next == Panel::standings) return onStandings().forget();
    tournamentScorecardController->setData(TournamentScorecardController::LoadData::of(*data().matchSession));
    showPanel("scorecard");
}

// Standings that don't come are left out.
Task<> TournamentEndScreenController::onStandings() {
    looks->add("waiting");
    const Promise<> fetched = tournamentStandingsController->setData(data().tournamentConfig, data().stageIndex);
    // Waits for the end of the fetch without throwing if it fails; the outcome is read from the
    // promise below.
    co_await allSettled<void>({fetched});
    // The screen may have been closed during the fetch, and its members must not be touched then.
    if (!isAlive()) co_return;
    looks->remove("waiting");
    if (fetched.state() == PromiseState::rejected)
        co_await finish();
    else
        showPanel("standings");
}

// Shows an advertisement after a round if one is due, then hands control back to whoever opened
// the screen.
Task<> TournamentEndScreenController::finish() {
    if (data().tournamentEndState == TOURNAMENT_ROUND_ENDED) {
        auto& ads = service<WatchAndEarnServiceApi>();
        co_await ads.displayInterstitialAdIfRequired(WatchAndEarnServiceApi::DisplayLocation::tournament);
    }
    // Checked after the wait for the advertisement, during which the screen may have been
    // destroyed or begun to unload.
    if (!isAlive() || loadState() != LoadState::DONE_LOADING) co_return;
    // With no action given, the screen closes itself. Otherwise it stays in its waiting look, and
    // the opener removes it; the round's driver does so when the next table starts.
    if (!data().dismissAction) co_return dismissWith(true);
    looks->add("waiting");
    data().dismissAction();
}

// ---- the pause menu ----

void TournamentPauseController::describe(TypeDescription<TournamentPauseController>& type) {
    type.name("TournamentPauseController")
        .base<UIScreen>()
        .field("looks", &Pause::looks, required)
        .field("tournamentScorecardController", &Pause::tournamentScorecardController, required)
        .field("tournamentStandingsController", &Pause::tournamentStandingsController, required)
        .field("restartButton", &Pause::restartButton, required)
        .field("rulesButton", &Pause::rulesButton, required)
        .operation("showPanel", &Pause::showPanel)
        .operation("onScorecard", &Pause::onScorecard)
        .operation("onStandings", &Pause::onStandings)
        .operation("onRules", &Pause::onRules)
        .operation("onRestart", &Pause::onRestart)
        .operation("onSaveAndQuit", &Pause::onSaveAndQuit);
}

void TournamentPauseController::afterLoad() {
    UIScreen::afterLoad();
    const TournamentMatchSession& session = *data().matchSession;
    const auto entry = tournamentService().getActiveUserTournamentEntry(session.tournamentId());
    // Needs an active entry with replays left: with 2 used out of 3 the button works, with 3 it
    // doesn't.
    restartButton->setInteractable(entry && entry->getStageReplays(session.stageIndex) < session.division->maxReplays);
    // The action is optional, and without it the button would have nothing to open.
    rulesButton->setInteractable(data().rulesAction != nullptr);
    showPanel("options");
}

// From another panel the button leads back to the options; from the options it is left to the base
// class.
Promise<> TournamentPauseController::onBackButton() {
    if (shownPanel == "options") return UIScreen::onBackButton();
    showPanel("options");
    return Promise<>::resolved();
}

// Its switches change the settings in memory only.
void TournamentPauseController::onDestroy() {
    UIScreen::onDestroy();
    saveClientSettings();
}

void TournamentPauseController::showPanel(const std::string& look) {
    // The old look goes before the new one is added, so showing the same panel again leaves it
    // visible.
    looks->remove(shownPanel);
    looks->add(shownPanel = look);
    looks->show("tall", look == "standings");
}

void TournamentPauseController::onScorecard() {
    showPanel("scorecard");
    tournamentScorecardController->setData(TournamentScorecardController::LoadData::of(*data().matchSession));
}

void TournamentPauseController::onStandings() {
    // The panel opens before its data has come. A failed fetch is settled like a finished one, so
    // it raises no error here.
    showPanel("standings");
    allSettled<void>({tournamentStandingsController->setData(data().matchSession->tournamentConfig)}).done();
}

// The restart modal takes a tournament, while the pause menu knows just the session. A small one
// is made here with config and id; its other fields keep their defaults.
void TournamentPauseController::onRestart() {
    const auto tournament = std::make_shared<TournamentInfo>();
    tournament->config = data().matchSession->tournamentConfig;
    tournament->id = tournament->config->id;
    openModal(TemplatePaths::TournamentRestartModal, tournament);
}

void TournamentPauseController::onSaveAndQuit() {
    if (data().quitAction) data().quitAction();
}

// ---- time is up ----

void TournamentTimesUpModalController::describe(TypeDescription<TournamentTimesUpModalController>& type) {
    type.name("TournamentTimesUpModalController")
        .base<UIScreen>()
        .field("tournamentLogo", &TimesUp::tournamentLogo, required)
        .field("title", &TimesUp::title, required)
        .field("body", &TimesUp::body, required)
        .field("footer", &TimesUp::footer, required);
}

void TournamentTimesUpModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The modal also opens without load data; it then has no logo to wait for.
    if (const auto* const given = optionalLoadData<LoadData>())
        addLoadDependency(setTournamentLogoAndBackgroundImages(given->imageUrl, tournamentLogo.get(), nullptr));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// Chooses between three bodies: for the tournament, for a stage whose number isn't known, and for
// a numbered stage, where it also says whether the cut was made.
void TournamentTimesUpModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto* const given = optionalLoadData<LoadData>();
    const bool isStage = given && given->isTournamentStage;
    title->setText(toUpper(localized(isStage ? "tournaments.ended-round" : "tournaments.ended")));
    footer->setText(localized("tournaments.times-up-subtext"));
    // Past this point the load data is known to exist, since isStage can't be true without it.
    if (!isStage || !given->tournamentStageIndex)
        return body->setText(localized(isStage ? "tournaments.times-up-body-round" : "tournaments.times-up-body"));
    const int stage = *given->tournamentStageIndex;
    body->setText(localized("tournaments.times-up-body-round-specific",
                            stageWords(stage, hasMissedCut(given->tournamentId, stage))));
}
