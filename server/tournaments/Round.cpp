/*
 * Plays a person's tournament rounds on the server, from the opening of a round to its removal a
 * day after its end. openRound() stores a Round under the id of its match; a later subscription or
 * action finds it by that id and wraps it in a short-lived Play, which checks the shot, changes
 * the round, the user's entry and the field's record of him, and gathers events. These reach him
 * only through send(), so whoever makes a Play has to end with it. Once finalStatus is set, no
 * further action is accepted.
 */
#include "server/tournaments/Round.h"

#include "engine/types/TypeDescription.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/Inventory.h"
#include "server/core/Routes.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

using Shot = TournamentUserShotTakenAction;

// Only the newest 32 shots of a table are kept, which bounds both the stored round and the event
// that repeats them in tellTable().
constexpr std::size_t shotsRemembered = 32;
// Limits for what a client may claim. They also keep the sums of a table small enough for an int:
// 10,000 shots of 20,000 points make 200 million.
constexpr int mostStrokesAShot = 100, mostPointsAShot = 20'000, mostShotsATable = 10'000, mostBallsAShot = 15;
constexpr int daysKept = 1;

struct Round {
    static constexpr const char* kind = "tournamentRound";
    std::string id, userId, fieldId;
    int stage = 0, table = 0, shotsAtTable = 0;
    Instant tableSince;
    TournamentScorecard scorecard;
    std::vector<TournamentPreviousShot> lastShots;  // at this table
    Encoded<Shot::EndState> endState;
    std::optional<FinalMatchStatus> finalStatus;
    std::optional<Instant> due;  // once it is over: when it is forgotten

    // The description knows only the members named here, so a new member of Round needs its own
    // entry.
    static void describe(TypeDescription<Round>& type) {
        type.field("id", &Round::id)
            .field("userId", &Round::userId)
            .field("fieldId", &Round::fieldId)
            .field("stage", &Round::stage)
            .field("table", &Round::table)
            .field("shotsAtTable", &Round::shotsAtTable)
            .field("tableSince", &Round::tableSince)
            .field("scorecard", &Round::scorecard)
            .field("lastShots", &Round::lastShots)
            .field("endState", &Round::endState)
            .field("finalStatus", &Round::finalStatus)
            .field("due", &Round::due);
    }
};

// One step of a round. The events that it has gathered leave together.
class Play {
public:
    // Needs the field to exist and its tournament to be known. Members are initialised in the
    // order of their declaration, so `field` has to stay declared ahead of `tournament`, which
    // reads it.
    Play(Transaction& tx, Round& round)
        : tx(tx),
          round(round),
          user(tx.user(round.userId)),
          field(need(tx.find<TournamentField>(round.fieldId))),
          tournament(Tournament::of(tx.catalogue(), field.tournamentId)),
          events(tx, round.id) {}

    void send() { events.sendTo(user.id); }

    // Repeats the state for someone who joins or comes back. At table 2 he gets the scorecard, the
    // completion of table 1, the start of table 2, and then either the end or the next input.
    void tellHowItStands() {
        events.add<TournamentMatchStartedEvent>().scorecard = std::make_shared<TournamentScorecard>(round.scorecard);
        if (round.table > 0) tellTableComplete(round.table - 1);
        tellTable();
        round.finalStatus ? tellEnd() : tellInput();
    }

    // The stageIndex of a shot is compared with the table, not with the tournament's stage, so a
    // shot for a finished table is refused. A refusal comes before any event or change.
    bool take(const Shot& shot) {
        if (!isRunning() || shot.stageIndex != round.table || !isBelievable(shot)) return false;
        // Has to precede count(), which moves shotsAtTable on; the event names the index of the
        // shot just received.
        tellInputComplete();
        count(shot);
        if (shot.result == Shot::ShotResult::OBJECTIVE_COMPLETE)
            completeTable();
        else
            tellInput();
        return true;
    }

    // A ball lasts a table.
    bool take(const TournamentAimOrCueBallUpdatedAction& action) {
        if (!isRunning() || action.stageIndex < 0 || action.stageIndex > round.table) return false;
        TournamentUserData::ActiveMatchData& match = need(entry().activeMatch);
        // After a ball was used up at table 2, the same ball for table 1 or 2 costs nothing more.
        // An empty index compares less than any number, so the first aim of a round goes on to
        // useUpCueBall().
        if (match.consumedCueBallChallengeIndex >= action.stageIndex && match.consumedCueBallId == action.cueBallId)
            return true;
        if (!useUpCueBall(tx, user, action.cueBallId)) return false;
        match.consumedCueBallChallengeIndex = action.stageIndex;
        match.consumedCueBallId = action.cueBallId;
        return true;
    }

    // Ends the round, whether completed or closed from outside. The field, the entry and the
    // user's active matches all stop showing it as open, but the Round itself stays until `due`,
    // so that a late subscription still gets the result. The status has to be set before
    // tellEnd(), which dereferences it.
    void close(FinalMatchStatus status) {
        round.finalStatus = status;
        round.due = tx.now() + Duration::fromDays(daysKept);
        field.person(user.id).openRound.reset();
        entry().activeMatch.reset();
        user.matchUserData->activeMatches.erase(round.id);
        putAwayEmptyCueBall(user);
        tellEnd();
    }

private:
    TournamentUserData::TournamentEntry& entry() {
        return need(user.tournamentUserData->activeEntries.find(tournament.id()));
    }
    std::vector<TournamentScorecard::ChallengeScore>& scores() {
        return round.scorecard.playerScorecard.challengeScores;
    }
    bool isRunning() const { return !round.finalStatus && tournament.config->isPlayable(round.stage, tx.now()); }

    // With four shots at the table, the next is judged as five shots in the time since the table
    // began. A missing end state fails, missing stats pass. A shot scores 1 to 100 in stroke play,
    // but -20,000 to 20,000 in a series for points.
    bool isBelievable(const Shot& shot) const {
        const auto isWithin = [](int value, int least, int most) { return value >= least && value <= most; };
        const auto [score, tiebreaker] = shot.shotScore;
        return round.shotsAtTable < mostShotsATable && isTimeFor(round.shotsAtTable + 1, tx.now() - round.tableSince) &&
               shot.endState && isWithin(tiebreaker, 0, mostPointsAShot) &&
               (!shot.shotStats || isWithin(shot.shotStats->ballsPocketed, 0, mostBallsAShot)) &&
               (tournament.series->forPoints ? isWithin(score, -mostPointsAShot, mostPointsAShot)
                                             : isWithin(score, 1, mostStrokesAShot));
    }

    // Shots count by their arrival: the client doesn't wait for the next index.
    void count(const Shot& shot) {
        scores().at(round.table).score += shot.shotScore.score;
        scores().at(round.table).tiebreaker += shot.shotScore.tiebreaker;
        round.endState = shot.endState;
        // At the 33rd shot the list holds the indices 0 to 31; 0 leaves and 32 comes in.
        if (round.lastShots.size() == shotsRemembered) round.lastShots.erase(round.lastShots.begin());
        // The entry takes the index before the increment. Afterwards shotsAtTable is the index of
        // the next shot, which tellInput() sends.
        round.lastShots.push_back(
            {round.shotsAtTable++, shot.shotScore.score, shot.shotStats ? shot.shotStats->ballsPocketed : 0});
        if (shot.shotStats) tx.raise(RankedEventShot{user, GameType::TOURNAMENT, *shot.shotStats});
    }

    // `table` isn't advanced after the last table, so it stays a valid index when tellTable() runs
    // for a later subscription. The field gets the card after each earlier table; the last one
    // goes through completeRound() instead.
    void completeTable() {
        scores().at(round.table).challengeCompleted = true;
        tellTableComplete(round.table);
        if (round.table + 1 == std::ssize(scores())) return completeRound();
        field.person(user.id).openRound = round.scorecard.playerScorecard;
        ++round.table;
        // The time check and the limit of shots are counted per table, so both start afresh here.
        round.tableSince = tx.now();
        round.shotsAtTable = 0;
        round.lastShots.clear();
        round.endState = {};
        tellTable();
        tellInput();
    }

    // A card replaces the best of its stage only if it is better, so a worse replay just raises
    // the count. Rounds closed by closeOpenRound() don't get here and aren't counted as completed.
    void completeRound() {
        const TournamentField::Card& card = round.scorecard.playerScorecard;
        auto& bestRounds = field.person(user.id).bestRounds;
        const TournamentField::Card* const best = bestRounds.find(round.stage);
        if (!best || isBetterRound(tournament, card, *best)) bestRounds.set(round.stage, card);
        ++entry().stages[round.stage].roundsCompleted;
        close(FinalMatchStatus::COMPLETE);
    }

    // The end state and the last shots let him go on in the middle of a table. Right after
    // completeTable() both are empty.
    void tellTable() {
        auto& started = events.add<TournamentChallengeStartedEvent>();
        const auto& challenge = tournament.stage(field.division, round.stage).challengeInfo.at(round.table);
        started.challengeIndex = round.table;
        started.layout = need(tx.catalogue().findLayout(challenge->layoutId));
        started.endState = round.endState;
        started.prevShots = round.lastShots;
    }

    void tellInput() {
        auto& input = events.add<TournamentChallengeInputStartedEvent>();
        input.challengeIndex = round.table;
        input.shotIndex = round.shotsAtTable;
    }

    void tellInputComplete() {
        auto& input = events.add<TournamentChallengeInputCompleteEvent>();
        input.challengeIndex = round.table;
        input.shotIndex = round.shotsAtTable;
        input.receivedShot = true;
    }

    void tellTableComplete(int table) {
        auto& complete = events.add<TournamentChallengeCompleteEvent>();
        complete.challengeIndex = table;
        complete.score = scores().at(table);
    }

    void tellEnd() {
        auto& complete = events.add<TournamentMatchCompleteEvent>();
        complete.finalStatus = *round.finalStatus;
        complete.lbEntry = {user.id, MatchPlayerInfo::MatchStatus::ACTIVE,
                            static_cast<float>(round.scorecard.getCurrentScore()),
                            static_cast<float>(round.scorecard.getCurrentTiebreakerScore())};
    }

    Transaction& tx;
    Round& round;
    User& user;
    TournamentField& field;
    const Tournament tournament;
    Batch events;
};

void sendSnapshot(Transaction& tx, const MatchSubscribed& event) {
    Round* const round = tx.find<Round>(event.match.id);
    if (!round) return;
    Play play(tx, *round);
    play.tellHowItStands();
    play.send();
}

// The action's type picks the overload of take(). Another type leaves isProcessed as it was.
void takeAction(Transaction& tx, const MatchActionCame& event) {
    Round* const round = tx.find<Round>(event.match.id);
    if (!round) return;
    Play play(tx, *round);
    if (const auto* const shot = dynamic_cast<const Shot*>(event.action.get())) event.isProcessed = play.take(*shot);
    if (const auto* const aim = dynamic_cast<const TournamentAimOrCueBallUpdatedAction*>(event.action.get()))
        event.isProcessed = play.take(*aim);
    play.send();
}

// The round and its match share an id. The match may be gone already, and the round goes last
// because its id is read first.
void forget(Transaction& tx, Round& round) {
    if (const Match* const match = tx.find<Match>(round.id)) tx.remove(*match);
    tx.remove(round);
}

}  // namespace

// The match is opened first because the round takes its id. The card gets one score for each
// table, and its length later tells completeTable() which table is the last. The user must already
// have an entry in the tournament.
const Match& openRound(Transaction& tx, TournamentField& field, int stage) {
    User& user = tx.user();
    MatchInfo info;
    info.hostPlayerId = info.players.emplace_back().userId = user.id;
    const Match& match = openMatch(tx, std::move(info));
    Round& round = tx.open<Round>(match.id);
    round.userId = user.id;
    round.fieldId = field.id;
    round.stage = stage;
    round.tableSince = tx.now();
    // The temporary Tournament lives until the end of this statement, long enough for its size to
    // be read.
    round.scorecard.playerScorecard.challengeScores.resize(
        Tournament::of(tx.catalogue(), field.tournamentId).stage(field.division, stage).challengeInfo.size());
    field.person(user.id).openRound = round.scorecard.playerScorecard;
    auto& entry = need(user.tournamentUserData->activeEntries.find(field.tournamentId));
    entry.activeMatch = {match.id, stage, std::nullopt, ""};
    ++entry.stages[stage].roundsStarted;
    return match;
}

bool closeOpenRound(Transaction& tx, User& user, const std::string& tournamentId, FinalMatchStatus status) {
    const auto* const entry = user.tournamentUserData->activeEntries.find(tournamentId);
    if (!entry || !entry->activeMatch) return false;
    Play play(tx, need(tx.find<Round>(entry->activeMatch->matchToken)));
    play.close(status);
    play.send();
    return true;
}

void addTournamentRounds(Routes& routes) {
    routes.on<MatchSubscribed>(sendSnapshot);
    routes.on<MatchActionCame>(takeAction);
    routes.due<Round>(forget);
}

}  // namespace server
