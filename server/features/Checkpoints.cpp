// Checkpoint challenges: two run at a time. A match costs a life, wins climb the ladder and are never lost.
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/features/checkpoint/api/CheckpointChallengeTopic.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/checkpoint/api/CheckpointCommands.h"
#include "game/features/rewards/api/WatchAndEarnUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Ladders.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Pairing.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Run = UserCheckpointChallenge;
// configOf files its single cohort under this key, and runs and grants carry the same id, so all
// of them must use this one constant.
constexpr const char* cohortId = "all";

// What the catalogue says about the challenges. It's the same for all players; what one of them
// has reached is kept in his Run.
struct CheckpointData {
    static constexpr const char* file = "checkpoint";
    struct Stage {
        // Wins counted from the start of the run, not from the stage below. The last stage's
        // number is the top of the ladder.
        int gamesRequired = 0;
        Prize prize;

        static void describe(TypeDescription<Stage>& type) {
            type.field("gamesRequired", &Stage::gamesRequired).field("prize", &Stage::prize);
        }
    };

    Schedule schedule;
    TourType always{};
    // One of these joins the permanent one in each occurrence of the schedule. There must be at
    // least one, since running() divides by their count.
    std::vector<TourType> inTurn;
    // Also the list of kinds that findChallenge tries, so a kind must stay here for as long as
    // players may hold runs of it, even when it's no longer in turn.
    OrderedMap<TourType, CheckpointChallenge::MetaData> pictures;
    // A full set: a new run starts with it, and waiting never refills beyond it.
    int lives = 0;
    Period lifeRefreshTime;
    CurrencyPrice resetCurrencyPrice;
    std::string adRewardId;
    std::vector<std::string> lifeStoreItemIds;
    std::vector<Stage> stages;  // from the lowest

    static void describe(TypeDescription<CheckpointData>& type) {
        using Data = CheckpointData;
        type.field("schedule", &Data::schedule)
            .field("always", &Data::always)
            .field("inTurn", &Data::inTurn)
            .field("pictures", &Data::pictures)
            .field("lives", &Data::lives)
            .field("lifeRefreshTime", &Data::lifeRefreshTime)
            .field("resetCurrencyPrice", &Data::resetCurrencyPrice)
            .field("adRewardId", &Data::adRewardId)
            .field("lifeStoreItemIds", &Data::lifeStoreItemIds)
            .field("stages", &Data::stages);
    }
};

const CheckpointData& dataOf(const Transaction& tx) { return tx.catalogue().data<CheckpointData>(); }

// ---- the schedule ----

struct Challenge {
    Occurrence when;
    TourType tourType{};

    // The kind's name goes into the id, so two challenges of the same occurrence differ.
    // findChallenge reads the id back with the same name.
    std::string id() const { return when.id(enumName(tourType)); }
};

// The permanent challenge comes first, which giveVeteranAPast relies on. The other goes by the
// occurrence's number: with three kinds in turn, number 7 gives 7 % 3 = 1, the second. Both share
// one occurrence, so they start and end together.
std::vector<Challenge> running(const Transaction& tx) {
    const CheckpointData& data = dataOf(tx);
    const Occurrence now = data.schedule.at(tx.now());
    return {{now, data.always}, {now, data.inTurn.at(now.number % data.inTurn.size())}};
}

// Works for ended challenges too, as the dates come from the id and not from the clock. Empty when
// no kind recognises the id.
std::optional<Challenge> findChallenge(const Transaction& tx, const std::string& id) {
    for (const auto& [tourType, pictures] : dataOf(tx).pictures)
        if (const auto when = dataOf(tx).schedule.find(enumName(tourType), id)) return Challenge{*when, tourType};
    return std::nullopt;
}

// Made for one user, since the prizes shown depend on the highest tour he has reached.
std::shared_ptr<CheckpointChallenge> configOf(const Transaction& tx, const Challenge& challenge, const User& user) {
    const CheckpointData& data = dataOf(tx);
    const auto config = std::make_shared<CheckpointChallenge>();
    config->id = challenge.id();
    config->startTime = challenge.when.start;
    config->endTime = challenge.when.end;
    config->tourType = challenge.tourType;
    config->lives = data.lives;
    // at() would throw for a kind without pictures; addCheckpoints refuses such a catalogue at the
    // start.
    config->metadata = data.pictures.at(challenge.tourType);
    CheckpointCohort& cohort = config->cohorts[cohortId];
    cohort.cohortId = cohortId;
    cohort.lifeRefreshTime = data.lifeRefreshTime;
    cohort.adRewardId = data.adRewardId;
    cohort.resetCurrencyPrice = data.resetCurrencyPrice;
    for (std::size_t i = 0; i < data.stages.size(); ++i) {
        // Stage ids come from the position in the catalogue. addWin and collect derive them in the
        // same way, so reordering the stages changes what stored ids mean.
        CheckpointStage& stage = cohort.stages[stageIdAt(i)];
        stage.checkpointStageId = stageIdAt(i);
        stage.gamesRequired = data.stages[i].gamesRequired;
        stage.tourIds = {0};  // his highest
        stage.purchaseLifeStoreIds = data.lifeStoreItemIds;
        StagePrize(tx.catalogue(), data.stages[i].prize, highestTour(user)).showIn(stage);
    }
    return config;
}

// Shows the running challenges and those of the runs that ended last. The state holds until the
// schedule's next edge, when other challenges take over.
TopicState challengesOf(Transaction& tx, const User& user) {
    const auto message = std::make_shared<CheckpointChallengeDataUpdatedMessage>();
    auto& shown = *(message->updatedCheckpointChallengeData = std::make_shared<CheckpointChallengeData>());
    // Runs are opened by catchUp once the feature is unlocked. Before that the client gets empty
    // data, and no time at which it would change.
    if (!user.checkpointChallenges->isAnyCheckpointChallengeActive()) return {message};
    for (const Challenge& challenge : running(tx)) shown.configs.push_back(configOf(tx, challenge, user));
    for (const auto& [id, run] : user.checkpointChallenges->completedCheckpointChallenges)
        if (const auto ended = findChallenge(tx, id)) shown.completedConfigs.push_back(configOf(tx, *ended, user));
    return {message, dataOf(tx).schedule.nextEdge(tx.now())};
}

// ---- a player's runs ----

Run* activeRun(User& user, const std::string& id) {
    return user.checkpointChallenges->activeCheckpointChallenges.find(id);
}

// With stages at 3, 6 and 10 wins this holds from the tenth on. Then admit lets him into no
// further match, and restart becomes possible.
bool isAtTheTop(const Transaction& tx, const Run& run) { return run.wins >= dataOf(tx).stages.back().gamesRequired; }

// Used for a new challenge and for a restart. The end is handed in, because a restart mustn't
// prolong the challenge.
Run freshRun(const Transaction& tx, const std::string& id, Instant end) {
    Run run;
    run.checkpointChallengeId = id;
    run.checkpointChallengeCohortId = cohortId;
    run.lives = dataOf(tx).lives;
    run.expirationTime = end;
    return run;
}

// Null unless that stage waits for its claim, which it no longer does afterwards.
const Prize* collect(const Transaction& tx, Run& run, const std::string& stageId) {
    const auto& stages = dataOf(tx).stages;
    for (std::size_t i = 0; i < stages.size(); ++i) {
        // The erase comes second, so it's tried only at the stage asked for. If it removes
        // nothing, the stage wasn't reached or has been collected, and the search ends with null.
        if (stageIdAt(i) != stageId || !std::erase(run.rewardsAvailable, stageId)) continue;
        run.rewardsCollected.push_back(stageId);
        return &stages[i].prize;
    }
    return nullptr;
}

// Turns each reached but unclaimed stage into a grant. Since collect moves the stage to the
// collected ones, a second call for the same run finds nothing more.
void grantUnclaimed(Transaction& tx, User& user, Run& run) {
    const auto challenge = findChallenge(tx, run.checkpointChallengeId);
    // A copy, because collect erases from the very list that is being walked.
    for (const std::string& stageId : std::vector(run.rewardsAvailable)) {
        const Prize* const prize = collect(tx, run, stageId);
        if (!prize) continue;
        // The prize is that of his highest tour now, not of the one he had when he reached the
        // stage.
        const RewardItem item = tx.catalogue().rewardOf(*prize, highestTour(user));
        const auto grant = std::make_shared<CheckpointChallengeRewardGrant>();
        // A challenge whose kind has left the catalogue can't be described any more; the prize is
        // granted all the same.
        if (challenge) grant->checkpointChallenge = configOf(tx, *challenge, user);
        grant->checkpointChallengeCohortId = cohortId;
        grant->checkpointChallengeStageId = stageId;
        grant->rewardInstances = {instanceOf(item)};
        addGrant(tx, user, grant, GrantReason::checkpointChallengeComplete, item);
    }
}

// Time that is left over from one life, also a video's, counts for the next.
void refillLives(Transaction& tx, const User& user, Run& run) {
    // Gives one life per round until the next is still to come. With 30 minutes a life, a start at
    // 12:00 and now 13:10, lives come for 12:30 and 13:00, and the user is woken at 13:30.
    while (const auto start = run.getAdjustedRefreshTimeStart()) {
        const Instant end = *start + dataOf(tx).lifeRefreshTime.toDuration();
        if (end > tx.now()) return tx.wakeAt(user.id, end);
        // They are already counted in this life's end; left in place, they would shorten the next
        // wait as well.
        run.speedUps.clear();
        // The next wait begins where this one ended, not now, so no time is lost between two
        // visits. With all lives back there is no start, which ends the loop.
        run.refreshLifeTimeStart = ++run.lives < dataOf(tx).lives ? std::optional(end) : std::nullopt;
    }
}

// Only the runs that ended last are kept: a screen or a match may still be about them.
void closeEndedRuns(Transaction& tx, User& user) {
    CheckpointChallengeUserData& runs = *user.checkpointChallenges;
    const auto hasEnded = [&](const auto& entry) { return entry.second.expirationTime <= tx.now(); };
    // Active runs belong to the same occurrence and end together, so one that has ended is reason
    // enough to move them all.
    if (std::ranges::none_of(runs.activeCheckpointChallenges, hasEnded)) return;
    // Replaces the runs kept from before and leaves no active ones, so that catchUp opens new
    // ones. Prizes are granted after the move, on the runs where they now lie.
    runs.completedCheckpointChallenges = std::exchange(runs.activeCheckpointChallenges, {});
    for (auto& [id, run] : runs.completedCheckpointChallenges) grantUnclaimed(tx, user, run);
    user.watchAndEarnUserData->checkpointAvailableTimes.clear();
}

// Brings a user's runs up to the present. It may be called at any time and as often as wanted: a
// run that exists is kept, and only its lives are refilled.
void catchUp(Transaction& tx, User& user) {
    if (!isUnlocked(tx, user, CueSchoolUnlock::CheckpointChallenge)) return;
    // Must come before the loop, or the new runs would stand among the old and be moved away with
    // them.
    closeEndedRuns(tx, user);
    user.watchAndEarnUserData->enabledOnCheckpointScreen = true;
    for (const Challenge& challenge : running(tx)) {
        const std::string id = challenge.id();
        if (!activeRun(user, id))
            user.checkpointChallenges->activeCheckpointChallenges.set(id, freshRun(tx, id, challenge.when.end));
        refillLives(tx, user, *activeRun(user, id));
        // Asks to be woken when the challenge ends, since that is when closeEndedRuns has work
        // again.
        tx.wakeAt(user.id, challenge.when.end);
    }
}

// Wins rise one at a time, so testing for equality makes a stage available exactly once, at the
// win that reaches it. With stages at 3 and 6, the third win adds the first stage and the fourth
// adds nothing.
void addWin(const Transaction& tx, Run& run) {
    ++run.wins;
    const auto& stages = dataOf(tx).stages;
    for (std::size_t i = 0; i < stages.size(); ++i)
        if (stages[i].gamesRequired == run.wins) run.rewardsAvailable.push_back(stageIdAt(i));
}

// He is halfway up the ladder that always runs.
void giveVeteranAPast(Transaction& tx, const PresetApplied& event) {
    // Opens the run that is filled below. There is still none if the feature is locked for him.
    catchUp(tx, event.user);
    Run* const run = activeRun(event.user, running(tx).front().id());
    if (!run) return;
    while (run->wins < dataOf(tx).stages.back().gamesRequired / 2) addWin(tx, *run);
    // The stages passed count as collected, without a payment. Left available, they would be paid
    // out when the run is closed.
    run->rewardsCollected = std::exchange(run->rewardsAvailable, {});
}

// ---- matches ----

void admit(Transaction& tx, const CheckpointMatchAsked& event) {
    // Returning early leaves the event's objection as it was. Only for a run that is his,
    // unfinished and of the right tour does this handler decide, by whether he can pay with a life
    // or a token.
    const Run* const run = activeRun(event.user, event.checkpointChallengeId);
    if (!run || isAtTheTop(tx, *run) || need(findChallenge(tx, run->checkpointChallengeId)).tourType != event.tourType)
        return;
    const bool hasLife = run->lives > 0 || canAfford(event.user, CurrencyType::CheckpointChallengeToken, 1);
    event.objection = hasLife ? nullptr : "NOT_ENOUGH_CURRENCY";
}

void takeLives(Transaction& tx, const DuelBegan& event) {
    const std::string& id = need(tx.find<Match>(event.duel.id)).info.checkpointChallengeMatchId;
    for (Duel::Seat& seat : event.duel.seats) {
        // The id is empty for a match outside the challenges. Bots hold no lives.
        if (id.empty() || seat.isBot) continue;
        User& user = tx.user(seat.userId);
        Run& run = need(activeRun(user, id));
        // The seat remembers how he paid, which giveLivesBack needs if the duel is called off. It
        // must be set before the life is taken: with one life left, the test would otherwise see 0
        // and note a token.
        seat.currency = run.lives > 0 ? CurrencyType::Virtual : CurrencyType::CheckpointChallengeToken;
        if (run.lives > 0)
            --run.lives;
        else
            charge(user, seat.currency, 1);
        // Only the first missing life starts the clock. One lost at 12:00 and another at 12:10
        // leave it at 12:00, so the second doesn't delay the first.
        if (!run.refreshLifeTimeStart) run.refreshLifeTimeStart = tx.now();
        refillLives(tx, user, run);
    }
}

// Whoever has paid with a token gets that one back, like any stake. A challenge that has ended shows its lives once
// more.
void giveLivesBack(Transaction& tx, const DuelCalledOff& event) {
    const std::string& id = need(tx.find<Match>(event.duel.id)).info.checkpointChallengeMatchId;
    Run* run = activeRun(event.user, id);
    if (!run) run = event.user.checkpointChallenges->completedCheckpointChallenges.find(id);
    const bool hasPaidLife = run && event.duel.seatOf(event.user.id).currency != CurrencyType::CheckpointChallengeToken;
    // Three cases end here: he paid no life, he has a full set already, or he is still short of
    // one after getting this back. Of five lives, going from 3 to 4 leaves the clock running; from
    // 4 to 5 goes on to stop it.
    if (!hasPaidLife || run->lives >= dataOf(tx).lives || ++run->lives < dataOf(tx).lives) return;
    run->speedUps.clear();
    run->refreshLifeTimeStart.reset();
}

// A match that began in time counts, also when the challenge has ended meanwhile.
void countWin(Transaction& tx, const MatchEnded& event) {
    if (event.outcome.placementType != h2HRewardsDefn::PlacementType::WON) return;
    const std::string& id = event.match.info.checkpointChallengeMatchId;
    // The prize of a stage reached here waits for claimStage.
    if (Run* const run = activeRun(event.user, id)) return addWin(tx, *run);
    if (Run* const ended = event.user.checkpointChallenges->completedCheckpointChallenges.find(id)) {
        // claimStage looks only at active runs, so a stage reached after the end is granted at
        // once.
        addWin(tx, *ended);
        grantUnclaimed(tx, event.user, *ended);
    }
}

void shortenWait(Transaction& tx, const CheckpointVideoWatched& event) {
    Run* const run = activeRun(event.user, event.checkpointChallengeId);
    // Without a wait there is nothing to shorten, and the video isn't marked as earned.
    if (!run || !run->refreshLifeTimeStart || !event.item.skipTime) return;
    run->speedUps.push_back(*event.item.skipTime);
    // The wait may be over now. After 20 of 30 minutes, a video worth 15 brings the life at once,
    // and the 5 left over count for the next.
    refillLives(tx, event.user, *run);
    event.isEarned = true;
}

// ---- commands ----

// A stage that was claimed before, or whose challenge has just ended, gives nothing here.
ClaimCheckpointStageRewardResult claimStage(Transaction& tx, const ClaimCheckpointStageRewardParams& asked) {
    User& user = tx.user();
    Run* const run = activeRun(user, asked.checkpointChallengeId);
    // Marks the stage as collected before it's paid, so the same claim sent twice pays once.
    const Prize* const prize = run ? collect(tx, *run, asked.checkpointStageId) : nullptr;
    if (!prize) return {};
    return {StagePrize(tx.catalogue(), *prize, highestTour(user)).payTo<CheckpointChallengeReward>(tx, user)};
}

Empty liftDeadline(Transaction& tx, const CheckpointChallengeOutOfLivesResponseParams& asked) {
    Run* const run = activeRun(tx.user(), asked.checkpointChallengeId);
    // The token is only looked for here; takeLives charges it when he begins a match without a
    // life.
    if (run && asked.purchasedCurrency && canAfford(tx.user(), CurrencyType::CheckpointChallengeToken, 1))
        run->resetProgressTimeout.reset();
    return {};
}

ResetCheckpointChallengeResult restart(Transaction& tx, const ResetCheckpointChallengeParams& asked) {
    User& user = tx.user();
    Run& run = need(activeRun(user, asked.checkpointChallengeId), "CHALLENGE_OVER");
    require(isAtTheTop(tx, run), "CHALLENGE_NOT_FINISHED");
    // Comes after both conditions, so that a restart that is refused isn't charged.
    chargeUnlessPrepaid(tx, user, dataOf(tx).resetCurrencyPrice, restartToken);
    // Must come before the run is replaced, which would drop the stages he hasn't claimed.
    grantUnclaimed(tx, user, run);
    const int resets = run.totalResets + 1;
    // Keeps the id and the end: a restart gives new lives and an empty ladder in the same
    // challenge.
    run = freshRun(tx, asked.checkpointChallengeId, *run.expirationTime);
    // Carried over by hand, because freshRun knows nothing of the run before.
    run.totalResets = resets;
    return {};
}

}  // namespace

void addCheckpoints(Routes& routes, const Catalogue& catalogue) {
    const CheckpointData& data = catalogue.data<CheckpointData>();
    // Checked for all kinds at the start, not when the turn of one comes, perhaps weeks later.
    std::vector<TourType> kinds = data.inTurn;
    kinds.push_back(data.always);
    for (const TourType kind : kinds)
        if (!data.pictures.contains(kind)) catalogue.fail(data.file, "\"" + enumName(kind) + "\" has no pictures");
    routes.topic("checkpointchallenge", challengesOf);
    // The handlers for matches, videos and commands don't call catchUp themselves; they work on
    // the runs as it left them.
    routes.on<UserLoaded>([](Transaction& tx, const UserLoaded& event) { catchUp(tx, event.user); });
    routes.on<PresetApplied>(giveVeteranAPast);
    routes.on<CheckpointMatchAsked>(admit);
    routes.on<DuelBegan>(takeLives);
    routes.on<DuelCalledOff>(giveLivesBack);
    routes.on<MatchEnded>(countWin);
    routes.on<CheckpointVideoWatched>(shortenWait);
    routes.command<ClaimCheckpointStageRewardCommand>(claimStage);
    routes.command<CheckpointChallengeOutOfLivesResponseCommand>(liftDeadline);
    routes.command<ResetCheckpointChallengeCommand>(restart);
}

}  // namespace server
