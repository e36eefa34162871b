/*
 * Supplies the steps that the tournament tests share: moving the clock, finding and entering a
 * tournament, shooting until a table is cleared and leaving the views that follow. The steps build
 * on one another: clearTable repeats shoot, and shoot starts with waitForTurn. Most of them wait
 * for a state of the client before acting, so they can be called while views are still changing.
 */
#include "tests/game/features/tournaments/TournamentGame.h"

#include "engine/base/Random.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/screens/TournamentHubScreenController.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/rules/tournament/TournamentGameLogic.h"
#include "game/table/shot/NewCueStickController.h"
#include "server/tournaments/Tournament.h"

using Game = TournamentGameTest;

namespace {

// Can be asked before a table exists: the player and his challenge are checked first, so the game
// state is read only once both are there.
bool isTurnOpen() {
    const auto player = TournamentPoolPlayer::mainPlayer();
    return player && player->currentChallengeConfig && !TournamentGameLogic::gameState()->challengeComplete &&
           player->cueStickController->canUserControl() && !player->cueStickController->anyShotInProgress();
}

}  // namespace

Game::TournamentGameTest() {
    // A fixed seed and a fixed clock make each run play out alike. The time is one minute past
    // noon UTC on day 40,000 after the epoch.
    sharedRandom().seed(7);
    headless.setWallTime(Instant::fromUnixSeconds(40'000LL * 86'400 + 12 * 3600 + 60));
}

// The id depends on the server's present time, so after passMinutes the same series may give
// another instance.
std::string Game::running(const std::string& series) {
    const auto& all = server.catalogue().data<server::TournamentsData>().tournaments;
    return firstWhere(all, &server::TournamentsData::Series::id, series)->schedule.at(server.now()).id(series);
}

void Game::passMinutes(double minutes) {
    // Only the server's clock jumps; the run afterwards lets the client take notice of it.
    server.jump(Duration::fromMinutes(minutes));
    headless.run(2.5f);
}

void Game::openHub() {
    if (!findView(TemplatePaths::TournamentHomeScreen)) waitAndPress("TournamentTile");
    waitForView(TemplatePaths::TournamentHomeScreen);
    settle();
}

void Game::openDetails(const std::string& tournamentId) {
    openHub();
    auto& hub = dynamic_cast<TournamentHubScreenController&>(*findView(TemplatePaths::TournamentHomeScreen));
    hub.openDetails(tournaments().getTournamentFromUnfilteredSchedule(tournamentId));
    headless.run(0.5f);
    settle();
}

// Posts a round without playing it at the table. Each score becomes one completed shot, with
// tables numbered from 0 in the order of the list.
void Game::postRound(const std::string& tournamentId, const std::vector<int>& scores, int stage) {
    using Shot = TournamentUserShotTakenAction;
    const auto match = await(tournaments().playEvent(tournamentId, DivisionType::Rookie, 0, false, stage, false));
    for (int table = 0; const int score : scores) {
        const auto shot = std::make_shared<Shot>(player.id, match.matchInfo->id, table++, 0);
        shot->result = Shot::ShotResult::OBJECTIVE_COMPLETE;
        shot->shotScore.score = score;
        shot->endState.text = "{}";
        headless.run(0.5f);
        if (!await(tournaments().sendShotTakenAction(shot))) throw Exception("the shot wasn't taken");
    }
    tournaments().exitEvent(tournamentId);
}

void Game::confirmPayment(const std::function<bool()>& outcome) {
    waitForView(TemplatePaths::TournamentEnterModal);
    waitAndPress("Confirm");
    // The equipment view may or may not come up, so its Enter button is tried on each pass until
    // the outcome holds.
    waitUntil("the entry has been answered", [&] {
        if (const UIView* const equipment = findView(TemplatePaths::EquipmentSelectModal);
            equipment && equipment->doneShowing())
            tryPress(*equipment->object().findChild("Safe/Frame/Actions/Enter"));
        return outcome();
    });
}

void Game::confirmEntry() {
    confirmPayment([&] { return findView(TemplatePaths::TournamentGameMode) != nullptr; });
    waitForView(TemplatePaths::TournamentRulesScreen);
}

void Game::waitForTurn() {
    waitUntil("his turn", [&] {
        // A turn can be open beneath a popup or a splash, and a shot would then meet the view on
        // top.
        return isTurnOpen() && !layer(LayerType::Popups).getCurrentView() && !layer(LayerType::Splash).getCurrentView();
    });
    settle();
}

void Game::shoot() {
    waitForTurn();
    playBestShot();
    // The last shot of a table opens no further turn, so a completed challenge ends the wait as
    // well.
    waitUntil(
        "they lie still", [] { return isTurnOpen() || TournamentGameLogic::gameState()->challengeComplete; }, 6000);
}

void Game::clearTable() {
    waitForTurn();
    // The limit of 60 shots keeps a table that is never cleared from looping forever.
    for (int shots = 0; shots < 60 && !TournamentGameLogic::gameState()->challengeComplete; ++shots) shoot();
    waitForView(TemplatePaths::TournamentEndModal);
}

void Game::pressContinueUntilGone(const std::string& path) {
    // The view may be destroyed during the wait; the Ref then tests as empty, where a plain
    // reference would dangle.
    const Ref<UIView> view = &waitForView(path);
    waitUntil(path + " goes", [&] {
        if (view && view->isShowing) tryPress(*view->object().findChild("Safe/Foot/Continue"));
        // The rules of the next table also count as the end, even if the old view still exists.
        return !view || findView(TemplatePaths::TournamentRulesScreen);
    });
}

void Game::leaveReveal() {
    const Ref<UIView> reveal = &waitForView(TemplatePaths::OpenMysteryRewards);
    waitUntil("the case is left", [&] {
        // Once the view is hiding, no more back presses are sent, as they would reach the view
        // beneath it; the wait goes on until it is destroyed.
        if (!reveal || !reveal->isShowing) return !reveal;
        pressBack();
        headless.run(0.5f);
        return false;
    });
}
