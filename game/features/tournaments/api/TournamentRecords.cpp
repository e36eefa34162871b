// Tournaments as a player sees them, his entries, and their standings.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/features/tournaments/api/TournamentLeaderboard.h"
#include "game/features/tournaments/api/TournamentMatchLeaderboardEntry.h"
#include "game/features/tournaments/api/TournamentScorecard.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TournamentConfigItem.h"

// Like the describe methods below, it pairs each member with the name that stands for it in the
// data. The name is a string of its own, so a member can be renamed freely as long as the string
// stays.
void CohortInfo::describe(TypeDescription<CohortInfo>& type) {
    type.field("id", &CohortInfo::id).field("tier", &CohortInfo::tier);
}

void TournamentUserData::describe(TypeDescription<TournamentUserData>& type) {
    using Record = TournamentUserData;
    type.field("activeEntries", &Record::activeEntries)
        .field("completedSubset", &Record::completedSubset)
        .field("ratingData", &Record::ratingData)
        .field("historyStats", &Record::historyStats)
        .field("realMoneyTokens", &Record::realMoneyTokens);
}

void TournamentUserData::StageData::describe(TypeDescription<StageData>& type) {
    type.field("roundsStarted", &StageData::roundsStarted)
        .field("roundsCompleted", &StageData::roundsCompleted)
        .field("processed", &StageData::processed);
}

void TournamentUserData::ActiveMatchData::describe(TypeDescription<ActiveMatchData>& type) {
    using Record = ActiveMatchData;
    type.field("matchToken", &Record::matchToken)
        .field("stageIndex", &Record::stageIndex)
        .field("consumedCueBallChallengeIndex", &Record::consumedCueBallChallengeIndex)
        .field("consumedCueBallId", &Record::consumedCueBallId);
}

void TournamentUserData::TournamentEntry::describe(TypeDescription<TournamentEntry>& type) {
    using Record = TournamentEntry;
    type.field("tournamentId", &Record::tournamentId, jsonName("id"))
        .field("division", &Record::division)
        .field("cohort", &Record::cohort)
        .field("tournamentInstanceId", &Record::tournamentInstanceId)
        .field("rewardDefnId", &Record::rewardDefnId)
        .field("activeMatch", &Record::activeMatch)
        .field("stages", &Record::stages)
        .field("eliminatedStageIndex", &Record::eliminatedStageIndex);
}

void TournamentUserData::CompletedDivisionStats::describe(TypeDescription<CompletedDivisionStats>& type) {
    type.field("recent", &CompletedDivisionStats::recent);
}

void TournamentUserData::DivisionRatingData::describe(TypeDescription<DivisionRatingData>& type) {
    type.field("finalPercentiles", &DivisionRatingData::finalPercentiles);
}

void TournamentUserData::HistoryStats::describe(TypeDescription<HistoryStats>& type) {
    type.field("tournamentsEntered", &HistoryStats::tournamentsEntered)
        .field("top10finishes", &HistoryStats::top10finishes)
        .field("tournamentsWon", &HistoryStats::tournamentsWon);
}

// A stage that has no record reads as a default StageData and so counts 0 completed rounds.
// isStageRoundCompleted rests on this.
int TournamentUserData::TournamentEntry::getStageRoundsCompleted(int stage) const {
    return getOrDefault(stages, stage).roundsCompleted;
}

int TournamentUserData::TournamentEntry::getStageReplays(int stage) const {
    // The first start is no replay: 3 started rounds give 2 replays, 1 gives 0. The floor of 1
    // keeps a stage that was never started at 0 instead of -1.
    return std::max(getOrDefault(stages, stage).roundsStarted, 1) - 1;
}

bool TournamentUserData::TournamentEntry::isWaitingForStageToProcess(int stage) const {
    // The contains check has to come before at, which needs a record. A stage without one isn't
    // waiting; one with a record is, even if no round in it is completed.
    return stages.contains(stage) && !stages.at(stage).processed;
}

// A cut shows only once the stage has a completed round and has been processed. If both hold and
// eliminatedStageIndex is 1, stage 0 gives false, stages 1 and 2 true.
bool TournamentUserData::TournamentEntry::wasCutBy(int stage) const {
    return isStageRoundCompleted(stage) && !isWaitingForStageToProcess(stage) && eliminatedStageIndex &&
           stage >= *eliminatedStageIndex;
}

bool TournamentUserData::TournamentEntry::hasMissedCut(int stage) const {
    // An entry without stage records hasn't missed anything. Otherwise a stage without a completed
    // round counts as missed, while a completed one that isn't processed yet doesn't, since
    // wasCutBy waits for the result.
    return !stages.empty() && (!isStageRoundCompleted(stage) || wasCutBy(stage));
}

bool TournamentUserData::TournamentEntry::canBuyBackIntoStage(int stage, const TournamentConfigItem& config,
                                                              Instant now) const {
    // Testing for stage 0 first keeps wasCutBy from being asked about stage -1. To buy into stage
    // 2 he must have completed stage 1 and been cut there; a cut in stage 0 alone isn't enough.
    return stage > 0 && !config.hasStageEnded(stage, now) && wasCutBy(stage - 1);
}

int TournamentUserData::TournamentEntry::getStagesCompleted() const {
    // The index counts from 0, so elimination in stage 1 makes 2 completed stages. Otherwise the
    // stages with a completed round are counted, and several rounds in one stage add just 1.
    if (eliminatedStageIndex && !stages.empty()) return *eliminatedStageIndex + 1;
    return sumOf(stages, [](const StageData& stage) { return stage.roundsCompleted > 0; });
}

std::vector<TournamentUserData::TournamentEntry> TournamentUserData::completedEntries() const {
    std::vector<TournamentEntry> all;
    for (const auto& [division, stats] : completedSubset)
        all.insert(all.end(), stats.recent.begin(), stats.recent.end());
    return all;
}

// The result points into this user data, not at a copy, so it must not be kept once the data is
// changed or replaced.
const TournamentUserData::TournamentEntry* TournamentUserData::getEntry(const std::string& tournamentId) const {
    if (const TournamentEntry* const active = activeEntries.find(tournamentId)) return active;
    for (const auto& [division, stats] : completedSubset)
        if (const auto* const entry = firstWhere(stats.recent, &TournamentEntry::tournamentId, tournamentId))
            return entry;
    return nullptr;
}

bool TournamentUserData::hasRealMoneyToken(float price) const { return holds(realMoneyTokens, price); }

void TournamentInfo::describe(TypeDescription<TournamentInfo>& type) {
    type.field("id", &TournamentInfo::id)
        .field("config", &TournamentInfo::config)
        .field("userEligible", &TournamentInfo::userEligible)
        .field("qualificationStatus", &TournamentInfo::qualificationStatus)
        .field("divisionCohorts", &TournamentInfo::divisionCohorts)
        .afterRead(&TournamentInfo::afterRead);
}

void TournamentInfo::afterRead() {
    // A config takes the id of its tournament, in place of any that it had; a tournament without a
    // config is left alone.
    if (config) config->id = id;
}

bool TournamentInfo::displayEvenThoughNotEligible() const {
    using enum TournamentQualification;
    // Each status is matched with its own cost. Other statuses give false without touching config,
    // which has to be set for these two.
    return (qualificationStatus == UNQUALIFIED_RANK && config->getAnyUnqualifiedCost()) ||
           (qualificationStatus == DID_NOT_PARTICIPATE && config->getAnyJumpInCost());
}

bool TournamentInfo::isPlaying(const TournamentUserData::TournamentEntry& entry, int stage) const {
    // With a match open in stage 0, asking about stage 1 gives false in a multi-stage tournament
    // but true in a single-stage one, where the stage isn't compared.
    return entry.activeMatch && (!config->isMultiStage() || entry.activeMatch->stageIndex == stage);
}

// A match left open past the end of its stage no longer counts as active.
bool TournamentInfo::isActive(const TournamentUserData& user, Instant now, int stageIndex) const {
    const auto* const entry = user.getEntry(id);
    const int stage = stageOf(stageIndex, now);
    return entry && config->isAccessible(now) && !config->hasStageEnded(stage, now) && isPlaying(*entry, stage);
}

// One completed round is enough, and the end of the stage isn't checked. During a replay, isActive
// and isCompleted can therefore both be true.
bool TournamentInfo::isCompleted(const TournamentUserData& user, Instant now, int stageIndex) const {
    const auto* const entry = user.getEntry(id);
    return entry && config->isAccessible(now) && entry->isStageRoundCompleted(stageOf(stageIndex, now));
}

// Unlike isActive and isCompleted, it doesn't ask whether the tournament is accessible.
bool TournamentInfo::hasEntered(const TournamentUserData& user, Instant now, int stageIndex) const {
    const auto* const entry = user.getEntry(id);
    const int stage = stageOf(stageIndex, now);
    return entry && (isPlaying(*entry, stage) || entry->isStageRoundCompleted(stage));
}

bool TournamentInfo::canUserViewTournament(const TournamentUserData& user, Instant now) const {
    if (!config->isAccessible(now)) return false;
    const auto* const entry = user.getEntry(id);
    // Once stage 0 has ended, a completed round in it is needed to view the tournament; an open
    // match isn't enough. Until then no entry is needed.
    return (entry && entry->isStageRoundCompleted(0)) || !config->hasStageEnded(0, now);
}

void TournamentScorecard::describe(TypeDescription<TournamentScorecard>& type) {
    type.field("playerScorecard", &TournamentScorecard::playerScorecard);
}

void TournamentScorecard::ChallengeScore::describe(TypeDescription<ChallengeScore>& type) {
    type.field("score", &ChallengeScore::score)
        .field("tiebreaker", &ChallengeScore::tiebreaker)
        .field("challengeCompleted", &ChallengeScore::challengeCompleted);
}

void TournamentScorecard::PlayerScorecard::describe(TypeDescription<PlayerScorecard>& type) {
    type.field("challengeScores", &PlayerScorecard::challengeScores);
}

int TournamentScorecard::getCurrentChallengeIndex() const {
    const auto& scores = playerScorecard.challengeScores;
    const ChallengeScore* const open = firstWhere(scores, &ChallengeScore::challengeCompleted, false);
    // firstWhere gives a pointer into the vector, so subtracting its start yields the index: flags
    // true, true, false give 2. An empty card gives -1.
    return open ? static_cast<int>(open - scores.data()) : -1;
}

TournamentScorecard::ChallengeScore TournamentScorecard::challengeAt(int index) const {
    const auto& scores = playerScorecard.challengeScores;
    // The signed size lets index be compared without a sign conversion. The -1 from
    // getCurrentChallengeIndex is out of range and gets a default score, so the getters accept it.
    return index >= 0 && index < std::ssize(scores) ? scores[index] : ChallengeScore();
}

// The member pointer picks the number to add, so score and tiebreaker share one rule. With 30 and
// 20 completed and 15 in an open challenge, the sum is 50.
int TournamentScorecard::sumOfCompleted(int ChallengeScore::* amount) const {
    int sum = 0;
    for (const ChallengeScore& challenge : playerScorecard.challengeScores)
        if (challenge.challengeCompleted) sum += challenge.*amount;
    return sum;
}

void TournamentLeaderboard::describe(TypeDescription<TournamentLeaderboard>& type) {
    type.field("entries", &TournamentLeaderboard::entries);
}

void TournamentLeaderboard::Entry::describe(TypeDescription<Entry>& type) {
    type.field("userId", &Entry::userId)
        .field("rank", &Entry::rank)
        .field("score", &Entry::score)
        .field("tiebreaker", &Entry::tiebreaker)
        .field("thruChallenge", &Entry::thruChallenge)
        .field("roundFinal", &Entry::roundFinal)
        .field("scorecard", &Entry::scorecard)
        .field("baseScore", &Entry::baseScore)
        .field("baseTiebreaker", &Entry::baseTiebreaker)
        .field("eliminatedStageIndex", &Entry::eliminatedStageIndex);
}

void TournamentLeaderboardEntry::describe(TypeDescription<TournamentLeaderboardEntry>& type) {
    using Record = TournamentLeaderboardEntry;
    type.field("userId", &Record::userId)
        .field("coinsEarned", &Record::coinsEarned)
        .field("rank", &Record::rank)
        .field("socialInfo", &Record::socialInfo);
}

void TournamentLeaderboardResult::describe(TypeDescription<TournamentLeaderboardResult>& type) {
    type.field("topEntries", &TournamentLeaderboardResult::topEntries)
        .field("userLocalEntries", &TournamentLeaderboardResult::userLocalEntries);
}

void TournamentMatchLeaderboardEntry::describe(TypeDescription<TournamentMatchLeaderboardEntry>& type) {
    using Record = TournamentMatchLeaderboardEntry;
    type.field("userId", &Record::userId)
        .field("matchStatus", &Record::matchStatus)
        .field("score", &Record::score)
        .field("tiebreaker", &Record::tiebreaker);
}

void TournamentChallengeMatchLeaderboardEntry::describe(
    TypeDescription<TournamentChallengeMatchLeaderboardEntry>& type) {
    type.base<TournamentMatchLeaderboardEntry>().field("challengeCompleted",
                                                       &TournamentChallengeMatchLeaderboardEntry::challengeCompleted);
}
