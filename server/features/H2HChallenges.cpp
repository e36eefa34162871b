// The day's head-to-head challenge: pots in the matches of the tours earn points, times a multiplier that rises with
// each win and falls back with a loss.
#include "engine/types/TypeDescription.h"
#include "game/features/h2hchallenge/api/H2HChallengeCommands.h"
#include "game/features/h2hchallenge/api/H2HChallengeTopic.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/online/models/ClientSettings.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Ladders.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Entry = H2HChallengeUserData::Entry;
constexpr const char* challengeName = "h2hChallenge";
constexpr const char* cohortId = "all";

// The handlers look these rules up again through rulesOf each time and keep no copy. multipliers
// needs at least one element, as topLevel would otherwise be -1, and stages at least two, as
// isFinished takes the last and giveVeteranAPast the second.
struct ChallengeRules {
    static constexpr const char* file = "h2hchallenge";
    struct Stage {
        int pointsRequired = 0;
        Prize prize;

        static void describe(TypeDescription<Stage>& type) {
            type.field("pointsRequired", &Stage::pointsRequired).field("prize", &Stage::prize);
        }
    };

    Schedule schedule;
    H2HChallenge::H2HChallengePoints points;
    std::vector<float> multipliers;
    CurrencyPrice refillPrice;
    std::vector<Stage> stages;  // from the lowest

    // The highest index that multiplierIndex may take: with four multipliers it is 3.
    int topLevel() const { return static_cast<int>(multipliers.size()) - 1; }
    // Holds only while stages is sorted from the lowest, as the last one's threshold stands for
    // the whole ladder. Reaching it exactly is enough.
    bool isFinished(const Entry& entry) const { return entry.points >= stages.back().pointsRequired; }

    static void describe(TypeDescription<ChallengeRules>& type) {
        type.field("schedule", &ChallengeRules::schedule)
            .field("points", &ChallengeRules::points)
            .field("multipliers", &ChallengeRules::multipliers)
            .field("refillPrice", &ChallengeRules::refillPrice)
            .field("stages", &ChallengeRules::stages);
    }
};

const ChallengeRules& rulesOf(const Transaction& tx) { return tx.catalogue().data<ChallengeRules>(); }

// Built for one player and one occurrence: the times come from the occurrence, the size of the
// prizes from the player's highest tour.
std::shared_ptr<H2HChallenge> configOf(const Transaction& tx, const Occurrence& when, const User& user) {
    const ChallengeRules& rules = rulesOf(tx);
    const auto config = std::make_shared<H2HChallenge>();
    config->id = when.id(challengeName);
    config->startTime = when.start;
    config->endTime = when.end;
    config->h2hChallengePoints = rules.points;
    H2HChallengeCohort& cohort = config->cohorts[cohortId];
    cohort.cohortId = cohortId;
    // The refill price is the same at each level, since a refill goes straight to the top from
    // wherever he is.
    for (const float multiplier : rules.multipliers) cohort.pointMultipliers.push_back({multiplier, rules.refillPrice});
    for (std::size_t i = 0; i < rules.stages.size(); ++i) {
        // The key and stageId are the same text that collect compares with, so a claim that sends
        // this id back finds its stage.
        H2HChallengeStage& stage = cohort.stages[stageIdAt(i)];
        stage.stageId = stageIdAt(i);
        stage.pointsRequired = rules.stages[i].pointsRequired;
        StagePrize(tx.catalogue(), rules.stages[i].prize, highestTour(user)).showIn(stage);
    }
    return config;
}

// A player without an entry, for whom the challenge is still locked, gets a message with no config
// and no next edge.
TopicState challengeOf(Transaction& tx, const User& user) {
    const Schedule& schedule = rulesOf(tx).schedule;
    const auto message = std::make_shared<H2HChallengeDataUpdatedMessage>();
    auto& shown = *(message->updatedH2HChallengeData = std::make_shared<H2HChallengeData>());
    if (!user.h2hChallenges->activeEntry) return {message};
    shown.config = configOf(tx, schedule.at(tx.now()), user);
    // Entries are kept by id only, so the times are looked up in the schedule again. One that the
    // schedule doesn't find is left out.
    for (const auto& [id, entry] : user.h2hChallenges->completedEntries)
        if (const auto when = schedule.find(challengeName, id))
            shown.completedConfigs.push_back(configOf(tx, *when, user));
    return {message, schedule.nextEdge(tx.now())};
}

// ---- a player's entry ----

// Null unless that stage waits for its claim, which it no longer does afterwards.
const Prize* collect(const Transaction& tx, Entry& entry, const std::string& stageId) {
    const auto& stages = rulesOf(tx).stages;
    // std::erase returns how many it removed, so the test and the removal are one step and a
    // second call for the same stage yields null. The id is compared first, so an id that is no
    // stage of the rules removes nothing.
    for (std::size_t i = 0; i < stages.size(); ++i)
        if (stageIdAt(i) == stageId && std::erase(entry.rewardsAvailable, stageId)) return &stages[i].prize;
    return nullptr;
}

// Only the entry that ended last is kept.
void close(Transaction& tx, User& user, Entry entry) {
    // Loops over a copy, because collect erases from entry.rewardsAvailable and would invalidate
    // the iterators.
    for (const std::string& stageId : std::vector(entry.rewardsAvailable)) {
        const Prize* const prize = collect(tx, entry, stageId);
        if (!prize) continue;
        // The prize goes in whole, case included, and becomes a grant. claimStage instead splits
        // it with StagePrize and pays at once.
        const RewardItem item = tx.catalogue().rewardOf(*prize, highestTour(user));
        const auto grant = std::make_shared<H2HChallengeRewardGrant>();
        grant->rewardInstances = {instanceOf(item)};
        addGrant(tx, user, grant, GrantReason::h2hChallengeComplete, item);
    }
    user.h2hChallenges->completedEntries = {{entry.h2hChallengeId, entry}};
}

// Brings the entry up to today's occurrence and may run any number of times: if the entry is
// today's already, its points and multiplier stay. After several days away only the one old entry
// is closed, and the days between leave nothing.
void catchUp(Transaction& tx, User& user) {
    if (!isUnlocked(tx, user, CueSchoolUnlock::H2HChallenge)) return;
    const Occurrence today = rulesOf(tx).schedule.at(tx.now());
    // Stands before the early return, so the wake-up is asked for even when the entry is already
    // today's.
    tx.wakeAt(user.id, today.end);
    std::optional<Entry>& active = user.h2hChallenges->activeEntry;
    if (active && active->h2hChallengeId == today.id(challengeName)) return;
    // Must come before the new entry is assigned, which would wipe the stages that still wait for
    // their claim.
    if (active) close(tx, user, *active);
    active = Entry();
    active->h2hChallengeId = today.id(challengeName);
    active->h2hChallengeCohortId = cohortId;
}

// He knows the challenge, and has collected two of today's stages.
void giveVeteranAPast(Transaction& tx, const PresetApplied& event) {
    // Makes sure that today's entry exists. It is still missing afterwards if the challenge is
    // locked for him.
    catchUp(tx, event.user);
    std::optional<Entry>& entry = event.user.h2hChallenges->activeEntry;
    if (!entry) return;
    // Past the second stage by two bank shots: if that stage needs 100 and a bank shot earns 10,
    // he has 120. rewardsAvailable isn't filled, which is what makes the stages count as
    // collected.
    entry->points = rulesOf(tx).stages.at(1).pointsRequired + 2 * rulesOf(tx).points.bankShot;
    ClientSettings& settings = *event.user.clientSettings;
    settings.hasSeenH2HChallenge = true;
    settings.lastSeenH2HChallengeToolTip = settings.lastSeenPurchaseRefillTooltip = entry->h2hChallengeId;
    settings.lastSeenH2HChallengePoints = {entry->h2hChallengeId, entry->points};
}

// ---- matches ----

// Null where the match doesn't count.
Entry* entryIn(Transaction& tx, User& user, const Duel& duel) {
    // The result points into the user's own entry, so callers change it in place. The match has to
    // be there still when its shots and its end are handled.
    const MatchInfo& match = need(tx.find<Match>(duel.id)).info;
    std::optional<Entry>& entry = user.h2hChallenges->activeEntry;
    const bool counts = entry && !match.isFriendMatch && match.checkpointChallengeMatchId.empty();
    // Once the last stage is reached this is null, so neither points nor multiplier move for the
    // rest of the day.
    return counts && !rulesOf(tx).isFinished(*entry) ? &*entry : nullptr;
}

// A pot is of one kind only. The 8 counts when it wins the game.
int pointsOf(const ShotPlayed& event, const H2HChallenge::H2HChallengePoints& worth, float multiplier) {
    // Applied to the worth of a single pot, not to the sum, so any rounding happens per pot.
    const auto multiplied = [multiplier](int points) { return H2HChallenge::multiplied(points, multiplier); };
    const UserShotTakenAction::ShotStats& shot = event.stats;
    const bool hasWonWithEight = event.duel.tourType == TourType::eightball && event.hasWon && shot.sunk8Ball;
    // The pots that no kind has taken yet.
    int left = shot.ballsPocketed;
    int sum = hasWonWithEight ? multiplied(worth.eightBallSunk) : 0;
    // The order decides which kind a pot with several counts as, and the straight shots come last
    // to take what is left. With 3 balls pocketed, 1 combo and 1 bank, the combo leaves 2, the
    // bank leaves 1, and min(3, 1) gives 1 straight shot. A single ball that is both combo and
    // bank earns only the combo.
    for (const auto& [count, points] : {std::pair{shot.comboShots, worth.comboShot},
                                        {shot.caromShots, worth.caromShot},
                                        {shot.kickShots, worth.kickShot},
                                        {shot.bankShots, worth.bankShot},
                                        {shot.ballsPocketed, worth.straightShot}}) {
        sum += std::min(count, left) * multiplied(points);
        left -= std::min(count, left);
    }
    return sum;
}

void countShot(Transaction& tx, const ShotPlayed& event) {
    Entry* const entry = entryIn(tx, event.user, event.duel);
    if (!entry) return;
    const ChallengeRules& rules = rulesOf(tx);
    const int before = entry->points;
    // The clamp keeps at() in range if the stored index is beyond the end of the current list.
    const float multiplier = rules.multipliers.at(std::min(entry->multiplierIndex, rules.topLevel()));
    entry->points += pointsOf(event, rules.points, multiplier);
    for (std::size_t i = 0; i < rules.stages.size(); ++i) {
        const int required = rules.stages[i].pointsRequired;
        // Only a threshold crossed by this very shot opens its stage, so none is opened twice.
        // From 90 to 120 points, stages at 100 and 120 both open, and one at 150 stays shut.
        if (before < required && required <= entry->points) entry->rewardsAvailable.push_back(stageIdAt(i));
    }
}

void moveMultiplier(Transaction& tx, const MatchEnded& event) {
    using enum h2HRewardsDefn::PlacementType;
    Entry* const entry = entryIn(tx, event.user, event.duel);
    // A tie leaves the multiplier where it is.
    if (!entry || event.outcome.placementType == TIED) return;
    // With four multipliers, wins take the index from 2 to 3 and then hold it there, while a loss
    // takes it to 0 from any level.
    entry->multiplierIndex =
        event.outcome.placementType == WON ? std::min(entry->multiplierIndex + 1, rulesOf(tx).topLevel()) : 0;
}

// ---- commands ----

// A stage that was claimed before, or whose challenge has just ended, gives nothing here.
ClaimH2HChallengeStageRewardResult claimStage(Transaction& tx, const ClaimH2HChallengeStageRewardParams& asked) {
    User& user = tx.user();
    std::optional<Entry>& entry = user.h2hChallenges->activeEntry;
    // The id is compared so that a late claim can't take a stage of the new day's entry. What was
    // open in the old one has been granted by close.
    if (!entry || entry->h2hChallengeId != asked.h2hChallengeId) return {};
    const Prize* const prize = collect(tx, *entry, asked.h2hChallengeStageId);
    if (!prize) return {};
    return {StagePrize(tx.catalogue(), *prize, highestTour(user)).payTo<H2HChallengeReward>(tx, user)};
}

ResetH2HChallengeMultiplierResult refill(Transaction& tx, const Empty&) {
    const ChallengeRules& rules = rulesOf(tx);
    Entry& entry = need(tx.user().h2hChallenges->activeEntry);
    // Checked before the charge, so that he pays nothing when the multiplier is at the top or no
    // more points can be earned.
    require(entry.multiplierIndex < rules.topLevel() && !rules.isFinished(entry), "NOTHING_TO_REFILL");
    chargeUnlessPrepaid(tx, tx.user(), rules.refillPrice, refillToken);
    entry.multiplierIndex = rules.topLevel();
    return {};
}

}  // namespace

void addH2HChallenges(Routes& routes, const Catalogue& catalogue) {
    // Asks for the rules at registration, before any handler needs them.
    catalogue.data<ChallengeRules>();
    routes.topic("h2hchallenge", challengeOf);
    routes.on<UserLoaded>([](Transaction& tx, const UserLoaded& event) { catchUp(tx, event.user); });
    routes.on<PresetApplied>(giveVeteranAPast);
    routes.on<ShotPlayed>(countShot);
    routes.on<MatchEnded>(moveMultiplier);
    routes.command<ClaimH2HChallengeStageRewardCommand>(claimStage);
    routes.command<ResetH2HChallengeMultiplierCommand>(refill);
}

}  // namespace server
