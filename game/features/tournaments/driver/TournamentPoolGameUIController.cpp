/*
 * Keeps the HUD in step with the round: init binds it to the engine once, and startChallenge
 * resets it for each table. Score changes go through setScore, which shows one difference at a
 * time and keeps the newest score that comes meanwhile in waitingScore; updateScoreValue ends the
 * change and starts the next. The scoring style, held in isPocketPointsUI, decides whether shots
 * go to the score card or the streak bar.
 */
#include "game/features/tournaments/driver/TournamentPoolGameUIController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/hud/EventMeters.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

using Hud = TournamentPoolGameUIController;

namespace {
// How long a difference stays visible before the total takes it in.
constexpr float scoreChangeSeconds = 0.7f;
}

void TournamentPoolGameUIController::describe(TypeDescription<TournamentPoolGameUIController>& type) {
    type.name("TournamentPoolGameUIController")
        .base<SoloGameUIController>()
        .field("looks", &Hud::looks, required)
        .field("header", &Hud::header, required)
        .field("tableLabel", &Hud::tableLabel, required)
        .field("scoreField", &Hud::scoreField, required)
        .field("scoreDiffField", &Hud::scoreDiffField, required)
        .field("scoreCardWidget", &Hud::scoreCardWidget, required)
        .field("scoreCardPips", &Hud::scoreCardPips)
        .field("streakBar", &Hud::streakBar, required)
        .field("onScoreChanging", &Hud::onScoreChanging)
        .field("onScoreChanged", &Hud::onScoreChanged);
}

void TournamentPoolGameUIController::init(PoolEngineManager& engine,
                                          std::shared_ptr<TournamentConfigItem> tournamentConfig) {
    bindToTable(engine);
    setScore(0, true);
    scoreCardWidget->setMaxShotsAllowed(scoreCardPips);
    header->setData(tournamentConfig).done();
    // The schedule can be renewed during a round; the header then takes the newer config with the
    // same id.
    EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
        *this, [this, id = tournamentConfig->id](const auto& event) {
            if (const auto newer = firstWhere(event.scheduledTournaments, &TournamentInfo::id, id))
                header->setData(newer->config).done();
        });
}

void TournamentPoolGameUIController::startChallenge(const TournamentChallengeConfig& challenge, int totalTables) {
    const TournamentPoolPlayer& player = *TournamentPoolPlayer::mainPlayer();
    // Sets the style as well as showing it. It must come first, as setStreak below does nothing in
    // the other style.
    looks->show("points", isPocketPointsUI = challenge.isPocketPointsConfig());
    tableLabel->setText(localized("tournaments.table-counter", {{"current", std::to_string(challenge.index + 1)},
                                                                {"total", std::to_string(totalTables)}}));
    scoreCardWidget->reset();
    if (isPocketPointsUI) streakBar->setBeastModeStreak(challenge.pocketPointsConfig()->beastModeStreak);
    // A negative streak is shown as none.
    setStreak(std::max(player.streak, 0), true);
    setScore(player.score, true);
    setActiveBalls(player);
    // A resumed table may have balls down already, so the ball return is filled from the balls'
    // present state.
    std::vector<int> pocketed;
    for (const Ref<PoolBall>& ball : player.allBalls())
        if (ball->inPocket() && !ball->isCueBall()) pocketed.push_back(ball->id);
    fillBallReturn(pocketed);
}

void TournamentPoolGameUIController::setActiveBalls(const TournamentPoolPlayer& player) {
    layOutPips(player.targetBalls());
    showTargetBalls(player.GetActiveBallsIds().value_or(std::vector<int>()));
}

// From 100, setScore(150) shows +50 and, 0.7 seconds later, the total 150. If 170 and then 160
// come in that time, 160 replaces 170 and is shown next as +10. An instant score drops both the
// running change and the waiting one.
void TournamentPoolGameUIController::setScore(int score, bool instant) {
    if (instant) {
        // Otherwise the delayed call of the old change would still fire after the new score is
        // set.
        scoreChange.kill();
        waitingScore.reset();
        targetScoreValue = score;
        return updateScoreValue();
    }
    if (scoreUpdateInProgress) return void(waitingScore = score);
    const int change = score - std::exchange(targetScoreValue, score);
    if (change == 0) return;
    scoreUpdateInProgress = true;
    scoreDiffField->setText((change > 0 ? "+" : "") + std::to_string(change));
    looks->show("loss", change < 0);
    onScoreChanging.raise();
    scoreChange = delayedCall(*this, scoreChangeSeconds, [this] {
        updateScoreValue();
        onScoreChanged.raise();
    });
}

void TournamentPoolGameUIController::addScore(const TournamentScoreUpdate& update) {
    // Builds on the newest known score, even if it isn't shown yet: with 170 waiting, 10 points
    // and a bonus of 5 make 185.
    int score = waitingScore.value_or(targetScoreValue) + update.points.value;
    for (const TournamentPoints& bonus : update.bonusPoints) score += bonus.value;
    setScore(score, false);
}

void TournamentPoolGameUIController::updateScoreValue() {
    // Cleared before the waiting score is taken up, or setScore would only put it back to wait.
    scoreUpdateInProgress = false;
    scoreField->setText(localizedNumber(targetScoreValue));
    scoreDiffField->setText("");
    if (const auto next = std::exchange(waitingScore, std::nullopt)) setScore(*next, false);
}

void TournamentPoolGameUIController::setScoreCardUI(int targetBallSunkCount, int score, int shotIndex) {
    if (!isPocketPointsUI) scoreCardWidget->setScoreCardUI(shotIndex, targetBallSunkCount, score);
}

void TournamentPoolGameUIController::setStreak(int currentStreak, bool instant) {
    if (isPocketPointsUI) streakBar->setStreak(currentStreak, instant);
}
