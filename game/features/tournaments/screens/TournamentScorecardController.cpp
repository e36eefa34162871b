/*
 * Fills the score card of one player in one stage and serves the modals that show it. What the
 * card needs travels in a LoadData, which comes from a running match session, from whoever opens
 * the screen, or from the standings modal, which fetches config and leaderboard itself. The card's
 * setData starts the header as a task of its own and builds the challenge rows at once, so the
 * scores don't wait for the player's name and picture.
 */
#include "game/features/tournaments/screens/TournamentScorecardController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

using Card = TournamentScorecardController;
using Row = TournamentScorecardItemController;
using namespace TournamentUIUtil;

void TournamentScorecardItemController::describe(TypeDescription<TournamentScorecardItemController>& type) {
    type.name("TournamentScorecardItemController")
        .base<Component>()
        .field("table", &Row::table, required)
        .field("style", &Row::style, required)
        .field("score", &Row::score, required)
        .field("tiebreaker", &Row::tiebreaker, required);
}

void TournamentScorecardItemController::setData(const std::string& tableText, const std::string& styleText,
                                                const TournamentScorecard::ChallengeScore* points) {
    table->setText(tableText);
    style->setText(styleText);
    // A played table that brought 0 shows the number, so it can't be mistaken for one without a
    // score.
    score->setText(points ? localizedNumber(points->score) : "-");
    tiebreaker->setText(points ? localizedNumber(points->tiebreaker) : "-");
}

// ---- the card ----

void TournamentScorecardController::describe(TypeDescription<TournamentScorecardController>& type) {
    // titles and totals must lie outside rowParent: setData destroys the children of rowParent but
    // goes on using these two.
    type.name("TournamentScorecardController")
        .base<Component>()
        .field("rowParent", &Card::rowParent, required)
        .field("rowTemplate", &Card::rowTemplate, required)
        .field("titles", &Card::titles, required)
        .field("totals", &Card::totals, required)
        .field("profilePicController", &Card::profilePicController, required)
        .field("usernameLabel", &Card::usernameLabel, required)
        .field("divisionLabel", &Card::divisionLabel, required)
        .field("dateLabel", &Card::dateLabel, required)
        .field("divisionLogo", &Card::divisionLogo, required);
}

// lastCompletedChallengeIndex starts at -1 and goes up by one for each completed table, so two
// completed tables out of three give 1, and rows 0 and 1 show points. As it is a count, it fits
// only while the completed tables come before the others.
Card::LoadData Card::LoadData::of(const TournamentMatchSession& session) {
    LoadData data{session.localUserId, session.tournamentConfig, session.division, session.stageIndex, {}};
    if (session.tournamentScorecard) data.scorecardEntry = session.tournamentScorecard->playerScorecard;
    // The server knows of a table's end while its last balls still roll.
    for (const auto& table : data.scorecardEntry.challengeScores)
        data.lastCompletedChallengeIndex += table.challengeCompleted;
    return data;
}

void TournamentScorecardController::setData(const LoadData& data) {
    setupScoreCardHeader(data).forget();
    // Detaching lowers childCount by itself, so the loop ends no matter when destroy takes effect.
    while (rowParent->childCount() > 0) {
        Object* const old = rowParent->child(0);
        old->setParent(nullptr);
        destroy(old);
    }
    if (data.stageIndex >= std::ssize(data.divisionConfig->stages)) return;
    const auto& scores = data.scorecardEntry.challengeScores;
    TournamentScorecard::ChallengeScore sum;
    // The two fixed rows join the list so that the last loop gives them the same look as the new
    // ones.
    std::vector<Ref<Row>> rows{titles, totals};
    for (const auto& challenge : data.divisionConfig->stages[data.stageIndex]->challengeInfo) {
        const int index = challenge->index;
        // Null for a table beyond the last completed one or beyond the end of scores. With
        // lastCompletedChallengeIndex 1 and three scores, index 2 gets null: its row shows dashes
        // and adds nothing to the sum.
        const auto* const points =
            index <= data.lastCompletedChallengeIndex && index < std::ssize(scores) ? &scores[index] : nullptr;
        Row& row = *rows.emplace_back(instantiate(rowTemplate, rowParent.get())->getComponent<Row>());
        row.setData(std::to_string(index + 1), challenge->getStyleName(), points);
        row.getComponent<Looks>()->show("dark", index % 2 == 1);
        sum.score += points ? points->score : 0;
        sum.tiebreaker += points ? points->tiebreaker : 0;
    }
    totals->setData("", localized("tournaments.total"), &sum);
    for (const Ref<Row>& row : rows)
        row->getComponent<Looks>()->show("noTiebreaker",
                                         !data.divisionConfig->areAnyStageChallengesStandardConfiguration());
}

// Takes its data by value, since the caller's object may be gone by the time the user info
// arrives.
Task<> TournamentScorecardController::setupScoreCardHeader(LoadData data) {
    divisionLabel->setText(data.divisionConfig->getName());
    showDivisionLogo(*divisionLogo, data.divisionConfig->divisionType);
    dateLabel->setText(todayText());
    // The id is stored before the wait, so a later call can see whom the header is for. For the
    // same player, name and picture stay and aren't fetched again.
    if (std::exchange(shownUserId, data.userId) == data.userId) co_return;
    profilePicController->reset();
    usernameLabel->setText(localized("common.retrieval"));
    const auto player = co_await UserInfoManager::instance()->getSocialUserInfoData(data.userId);
    // If setData came for A and then for B, A's late answer finds B in shownUserId and stops, so
    // A's name can't land on B's card.
    if (!isAlive() || shownUserId != data.userId) co_return;
    usernameLabel->setText(Text::escape(player->name));
    co_await profilePicController->setUserAndImage(*player);
}

// ---- its modals ----

void TournamentScorecardScreenController::describe(TypeDescription<TournamentScorecardScreenController>& type) {
    using C = TournamentScorecardScreenController;
    type.name("TournamentScorecardScreenController")
        .base<UIScreen>()
        .field("header", &C::header, required)
        .field("tournamentScorecardController", &C::tournamentScorecardController, required);
}

void TournamentScorecardScreenController::afterLoad() {
    const Card::LoadData& data = loadData<Card::LoadData>();
    header->setData(data.tournamentConfig).done();
    tournamentScorecardController->setData(data);
    UIScreen::afterLoad();
}

void StandingsScorecardModalController::describe(TypeDescription<StandingsScorecardModalController>& type) {
    using C = StandingsScorecardModalController;
    type.name("StandingsScorecardModalController")
        .base<UIScreen>()
        .field("tournamentScorecardController", &C::tournamentScorecardController, required);
}

void StandingsScorecardModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(allSettled<void>({fetch(loadData<LoadData>().tournamentId)}));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// Each step needs the one before: the config gives the active stage, the stage picks the
// leaderboard, and the board holds the player's entry.
Task<> StandingsScorecardModalController::fetch(std::string tournamentId) {
    const auto config = co_await tournamentService().getTournamentConfig(tournamentId);
    const int stage = config->getActiveStageIndex(TimeUtil::now());
    const auto board = co_await tournamentService().getTournamentLeaderboard(tournamentId, stage);
    const auto* const own = firstWhere(board->entries, &TournamentLeaderboard::Entry::userId, currentUser()->id);
    // Without an entry or a score card of his, the card stays unfilled. own points into
    // board->entries, so board has to live until setData is done.
    if (!isAlive() || !own || !own->scorecard) co_return;
    const auto division = divisionOf(*config, tournamentService().getUserTournamentEntry(tournamentId)->division);
    // thruChallenge is a count and the card wants an index: 3 becomes 2, and 0 becomes -1, which
    // shows no score.
    tournamentScorecardController->setData(
        {own->userId, config, division, stage, *own->scorecard, own->thruChallenge - 1});
}

void FastBreakScoreCardInfoScreen::describe(TypeDescription<FastBreakScoreCardInfoScreen>& type) {
    type.name("FastBreakScoreCardInfoScreen").base<UIScreen>();
}
