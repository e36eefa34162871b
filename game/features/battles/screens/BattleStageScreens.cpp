/*
 * Fills the three screens around a stage: the rules with a countdown before it, the word on how it
 * ended, and the results with statistics and standings. The first and last read everything from
 * the BattleStageLoadData they were opened with, while the middle one gets just a result, which
 * resultOf can derive from the stage and a rank. The statistics are worked out by a static
 * function from the leaderboard rows, apart from the widgets. Only the countdown goes on changing
 * by itself after loading, driven by the periodic ping.
 */
#include "game/features/battles/screens/BattleStageScreens.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/battles/api/BattleAnalytics.h"
#include "game/features/battles/screens/BattleStandings.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

using Intro = BattleIntroStateUI;
using Results = BattleRoundResultsScreen;
using Row = BattleStageLeaderboard::Row;
using StageOver = BattleStageOverModalController;

namespace {
// Counted from the planned start of the stage, not from the opening of the screen.
constexpr double secondsOfPatience = 5;
}

// ---- the rules ----

void BattleIntroStateUI::describe(TypeDescription<BattleIntroStateUI>& type) {
    type.name("BattleIntroStateUI")
        .base<UIScreen>()
        .field("challenge", &Intro::challenge, required)
        .field("titleField", &Intro::titleField, required)
        .field("rulesField", &Intro::rulesField, required)
        .field("scoringField", &Intro::scoringField, required)
        .field("cutLineField", &Intro::cutLineField, required)
        .field("timeField", &Intro::timeField, required)
        .field("timeRemainingField", &Intro::timeRemainingField, required);
}

void BattleIntroStateUI::afterLoad() {
    UIScreen::afterLoad();
    const auto& stage = loadData<BattleStageLoadData>();
    const PoolBattleStageConfig& config = stage.stageConfig();
    const bool isFinal = stage.isLastStage();
    challenge->show(config);
    // The config supplies only the end of the text key; the prefix is added here, so each rules
    // and scoring id needs a text under "battle.".
    rulesField->setText(localized("battle." + config.rulesLocId()));
    scoringField->setText(
        localized("battle." + config.scoringLocId(), {{"scratch", std::to_string(config.pointsLostForScratch)}}));
    titleField->setText(localized(isFinal ? "battle.intro-title-final-round" : "battle.intro-title-normal-round",
                                  {{"number", std::to_string(stage.number())}}));
    cutLineField->setText(localized(isFinal ? "battle.intro-cutline-final" : "battle.intro-cutline-normal",
                                    {{"amount", std::to_string(config.cutLine)}}));
    // at() throws std::out_of_range if the stage index doesn't belong to this battle.
    timeField->setText(TimeUtilFormatter::timeRemainingFormatMSS(
        Duration::fromSeconds(stage.battle->stages.at(stage.stageIndex).secondsPerRound)));
    // Called once directly, so that the field is filled before the first ping comes.
    updateCountdown();
    subscribe<PeriodicPingEvent>([this](const auto&) { updateCountdown(); });
}

void BattleIntroStateUI::updateCountdown() {
    const Instant start = loadData<BattleStageLoadData>().inputStartTime;
    // Before the start the difference is negative, so the countdown shows. With a start at
    // 12:00:00 it is still asked for at 12:00:04, and from 12:00:05 on the text asks for a brief
    // moment instead.
    if ((TimeUtil::now() - start).totalSeconds() >= secondsOfPatience)
        return timeRemainingField->setText(localized("battle.intro-brief-moment"));
    timeRemainingField->setText(BattleUIUtil::timeUntil(start));
}

// ---- how it ended ----

void BattleStageOverModalController::describe(TypeDescription<BattleStageOverModalController>& type) {
    type.name("BattleStageOverModalController")
        .base<UIScreen>()
        .field("looks", &StageOver::looks, required)
        .field("goodAudio", &StageOver::goodAudio, required)
        .field("badAudio", &StageOver::badAudio, required)
        .field("onChanged", &StageOver::onChanged);
}

// Before the last stage only isEliminated counts and the rank is ignored; in the last stage it is
// the other way round. TIMES_UP never comes from here, so a caller has to set it.
BattleStageResult BattleStageOverModalController::resultOf(const BattleStageLoadData& stage, std::optional<int> rank) {
    using enum BattleStageResult;
    if (!stage.isLastStage()) return stage.isEliminated ? ELIMINATED : ADVANCED;
    // The missing rank is tested first, as the later tests dereference it. The limits are checked
    // from the best down: 1 is the winner, 2 to 10 the top 10, 11 to 25 the top 25, and 26 gives
    // NONE.
    return !rank ? NONE : *rank == 1 ? OVER_WINNER : *rank <= 10 ? OVER_TOP_10 : *rank <= 25 ? OVER_TOP_25 : NONE;
}

void BattleStageOverModalController::afterLoad() {
    UIScreen::afterLoad();
    setState(loadData<BattleStageResult>());
}

// Public, so that an open modal can go from one result to the next, for example from TIMES_UP to
// ADVANCED, without being opened again.
void BattleStageOverModalController::setState(BattleStageResult result) {
    // Indexed by the enum's value, so the order here must match BattleStageResult, and a new
    // result needs its entry at the same place; otherwise the read goes wrong or past the end.
    constexpr const char* lookOf[] = {"", "timesUp", "advanced", "eliminated", "winner", "top10", "top25"};
    looks->setLook(lookOf[static_cast<int>(result)]);
    // TIMES_UP stays silent, and ELIMINATED alone has the bad sound.
    if (result != BattleStageResult::TIMES_UP)
        (result == BattleStageResult::ELIMINATED ? badAudio : goodAudio)->playClip();
    // Raised last, when the look is already in place for whoever listens.
    onChanged.raise();
}

// ---- the results ----

void BattleRoundResultsScreen::describe(TypeDescription<BattleRoundResultsScreen>& type) {
    type.name("BattleRoundResultsScreen")
        .base<UIScreen>()
        .field("looks", &Results::looks, required)
        .field("challenge", &Results::challenge, required)
        .field("titleField", &Results::titleField, required)
        .field("divisionField", &Results::divisionField, required)
        .field("loadingRoundText", &Results::loadingRoundText, required)
        .field("statCells", &Results::statCells)
        .field("standingsList", &Results::standingsList, required)
        .operation("onContinue", &Results::onContinue);
}

// Returns four figures in either case, his own mixed with the best of the whole board. They depend
// only on the arguments, so any player's figures can be asked for.
std::vector<BattleRoundResultsScreen::Stat> BattleRoundResultsScreen::statsOf(const BattleStageLoadData& stage,
                                                                              const std::string& userId) {
    const std::vector<Row>& rows = stage.leaderboard.rows;
    const Row* const found = firstWhere(rows, &Row::userId, userId);
    // A player without a row gets an empty one, so the figures below can be computed without a
    // check; his() then replaces each of them with "N/A".
    const Row own = found ? *found : Row();
    const auto his = [found](std::string value) { return found ? value : "N/A"; };
    const auto shotsAnd = [&](int count) {
        return his(localizedNumber(own.attemptsCount) + " / " + localizedNumber(count));
    };
    // Takes the highest value of one member over all rows: points of 40, 70 and 55 give 70. The
    // empty board is handled apart, because max needs at least one element.
    const auto best = [&rows](int Row::* figure) {
        return localizedNumber(rows.empty() ? 0 : std::ranges::max(rows, {}, figure).*figure);
    };
    if (stage.stageConfig().isTargetRingConfig()) {
        // The cast keeps the fraction, so 10 points in 4 shots give 2.5 and not 2. Without a shot
        // the average is 0, which avoids dividing by zero.
        const double average = own.attemptsCount > 0 ? static_cast<double>(own.points) / own.attemptsCount : 0;
        return {{"stat.shots-targets", shotsAnd(own.targetsHitCount)},
                {"stat.highest-event-score", best(&Row::points)},
                {"stat-highest-shot-score", his(localizedNumber(own.maxAttemptPoints))},
                {"stat.average-shot-score", his(formatText("{0:F1}", average))}};
    }
    // Outside target rings the balls pocketed and the streaks count, not the points.
    return {{"stat.shots", shotsAnd(own.pocketedBallsCount)},
            {"stat.event-shots", best(&Row::pocketedBallsCount)},
            {"stat.streak", his(localizedNumber(own.maxConsecutiveStreak))},
            {"stat.event-streak", best(&Row::maxConsecutiveStreak)}};
}

void BattleRoundResultsScreen::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(BattleStandingsList::fetchNames(loadData<BattleStageLoadData>().leaderboard));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void BattleRoundResultsScreen::afterLoad() {
    UIScreen::afterLoad();
    const auto& stage = loadData<BattleStageLoadData>();
    titleField->setText(
        localized(stage.isLastStage() ? "battle.round-results-title-final" : "battle.round-result-title-normal",
                  {{"num", std::to_string(stage.number())}}));
    // Asks whether the stage after this one is the last: of 4 stages, number 3 gives 3 + 1 == 4,
    // so the text announces the final.
    const bool isFinalNext = stage.number() + 1 == std::ssize(stage.battle->stages);
    loadingRoundText->setText(
        localized(isFinalNext ? "battle.round-result-loading-final" : "battle.round-result-loading-normal",
                  {{"num", std::to_string(stage.number() + 1)}}));
    challenge->show(stage.stageConfig());
    divisionField->setText("· " + stage.division->getName());
    const std::vector<Stat> stats = statsOf(stage, currentUser()->id);
    // The cells aren't a required field, so the template may have fewer than there are figures;
    // the shorter of the two sets the limit.
    for (std::size_t index = 0; index < std::min(stats.size(), statCells.size()); ++index) {
        statCells[index]->findChild("Caption")->getComponent<Text>()->setText(
            localized("battle." + stats[index].labelKey));
        statCells[index]->findChild("Value")->getComponent<Text>()->setText(stats[index].value);
    }
    // He is done either after the last stage or once eliminated, so both lead to the same look.
    looks->show("over", stage.isLastStage() || stage.isEliminated);
    standingsList->show(stage.leaderboard, stage.isLastStage(), true);
    // Has to follow show(), which gives the list the rows among which his is looked for.
    standingsList->scrollToUser();
    GameAnalyticsUtils::sendAnalyticsBattleEvent(AnalyticsName::LEAVE_BATTLE,
                                                 GameAnalyticsConstants::ResultStringValues::DONE);
}
