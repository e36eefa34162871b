// The season pass. Seasons follow each other without a gap; a player's own begins when the cue school opens it to him,
// and what he left in the last one can be collected for one season more.
#include "game/features/season/api/RewardSeasonCommands.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/features/Store.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Entry = RewardSeasonUserData::Entry;

// The season's content. Stages are numbered from 0, the ordinary ones first and the vault's after
// them: with 30 in the list and 5 in the vault, 0 to 29 are ordinary, 30 to 34 are vault stages
// that share one reward, and stageCount is 35.
struct SeasonRules {
    static constexpr const char* file = "season";
    struct Stage {
        std::string standardRewardId, premiumRewardId;

        static void describe(TypeDescription<Stage>& type) {
            type.field("standardRewardId", &Stage::standardRewardId).field("premiumRewardId", &Stage::premiumRewardId);
        }
    };
    struct Vault {
        int stages = 0;
        std::string rewardId;

        static void describe(TypeDescription<Vault>& type) {
            type.field("stages", &Vault::stages).field("rewardId", &Vault::rewardId);
        }
    };
    Schedule schedule;
    int pointsRequired = 0, pointsForWin = 0, pointsForLoss = 0, pcPerPointRate = 0;
    float pinPerkMult = 1, openBagPerkMult = 1;
    std::string passStoreItemId, bundleStoreItemId;
    Vault vault;
    std::vector<Stage> stages;

    static void describe(TypeDescription<SeasonRules>& type) {
        type.field("schedule", &SeasonRules::schedule)
            .field("pointsRequired", &SeasonRules::pointsRequired)
            .field("pointsForWin", &SeasonRules::pointsForWin)
            .field("pointsForLoss", &SeasonRules::pointsForLoss)
            .field("pcPerPointRate", &SeasonRules::pcPerPointRate)
            .field("pinPerkMult", &SeasonRules::pinPerkMult)
            .field("openBagPerkMult", &SeasonRules::openBagPerkMult)
            .field("passStoreItemId", &SeasonRules::passStoreItemId)
            .field("bundleStoreItemId", &SeasonRules::bundleStoreItemId)
            .field("vault", &SeasonRules::vault)
            .field("stages", &SeasonRules::stages);
    }

    int stageCount() const { return static_cast<int>(stages.size()) + vault.stages; }
    bool isInVault(int stage) const { return stage >= std::ssize(stages); }
    Stage stage(int number) const { return isInVault(number) ? Stage{"", vault.rewardId} : stages[number]; }
};

const SeasonRules& rulesOf(Transaction& tx) { return tx.catalogue().data<SeasonRules>(); }
Occurrence runningSeason(Transaction& tx) { return rulesOf(tx).schedule.at(tx.now()); }
Occurrence lastSeason(Transaction& tx) { return rulesOf(tx).schedule.numbered(runningSeason(tx).number - 1); }

// Seasons are named after the tours' venues, in turn.
std::string venueOf(Transaction& tx, const Occurrence& season) {
    // Tours count from 1: with 12 of them, season 11 is at tour 12 and season 12 at tour 1 again.
    return std::to_string(season.number % tx.catalogue().tourCount() + 1);
}
std::string idOf(Transaction& tx, const Occurrence& season) { return season.id("season_" + venueOf(tx, season)); }

// ---- what he is told ----

std::shared_ptr<RewardSeasonConfig> configOf(Transaction& tx, const Occurrence& season, int tour) {
    const SeasonRules& rules = rulesOf(tx);
    const auto config = std::make_shared<RewardSeasonConfig>();
    config->id = idOf(tx, season);
    config->startTime = season.start;
    config->duration = rules.schedule.every;
    config->passPriceStoreItemId = rules.passStoreItemId;
    config->passPriceBonusStoreItemId = rules.bundleStoreItemId;
    // The last ordinary stage, not the first of the vault: 29 when the list holds 30, and -1
    // without a vault.
    config->vaultIndex = rules.vault.stages > 0 ? static_cast<int>(rules.stages.size()) - 1 : -1;
    config->pcPerPointRate = rules.pcPerPointRate;
    config->metadata.headerImageUrl = "art/scenes/season";
    config->metadata.headerLogoImageUrl = "art/tours/" + venueOf(tx, season);
    config->metadata.logoImageUrl = config->metadata.featuredOfferImageUrl = "art/modes/season-pass";
    for (int number = 0; number < rules.stageCount(); ++number) {
        const auto [standard, premium] = rules.stage(number);
        config->stages.push_back({number, rules.pointsRequired, Catalogue::rewardId(standard, tour),
                                  Catalogue::rewardId(premium, tour), config});
    }
    return config;
}

TopicState seasonTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<RewardSeasonDataUpdatedMessage>();
    RewardSeasonData& data = *(message->updatedRewardSeasonData = std::make_shared<RewardSeasonData>());
    const Occurrence season = runningSeason(tx);
    // The rewards are shown for his highest tour of now; claimStage works them out afresh, so a
    // tour opened in between changes what he gets.
    data.currentConfig = configOf(tx, season, highestTour(user));
    if (!user.rewardSeason->completedEntries.empty()) data.prevConfig = configOf(tx, lastSeason(tx), highestTour(user));
    data.nextSeasonStartTime = season.end;
    data.pinPerkMult = rulesOf(tx).pinPerkMult;
    data.openBagPerkMult = rulesOf(tx).openBagPerkMult;
    return {message, season.end};
}

// ---- from one season to the next ----

// The vault has no standard rewards, so none of them ever waits.
Entry& joinSeason(Transaction& tx, User& user) {
    // May be called repeatedly: within the running season it hands back the entry that is there.
    // Otherwise it closes the old season and starts a new entry at 0 points.
    RewardSeasonUserData& own = *user.rewardSeason;
    const std::string id = idOf(tx, runningSeason(tx));
    if (own.activeEntry && own.activeEntry->seasonId == id) return *own.activeEntry;
    // Raised while the old entry is still active, as grantPerks reads the pass from it; after the
    // emplace below those perks would be gone.
    if (own.activeEntry) tx.raise(SeasonEnds{user});
    // What was kept until now goes, then the old season moves in if it is the one just before:
    // from season 5 to 6 its rewards can still be collected, from 5 to 7 they are lost. The copy
    // has to be made before emplace destroys the original.
    own.completedEntries.clear();
    if (own.activeEntry && own.activeEntry->seasonId == idOf(tx, lastSeason(tx)))
        own.completedEntries.push_back(*own.activeEntry);
    own.points = 0;
    Entry& entry = own.activeEntry.emplace(Entry());
    entry.seasonId = id;
    for (int number = 0; number < rulesOf(tx).stageCount(); ++number)
        entry.stages.push_back({.collectedStandardReward = rulesOf(tx).isInVault(number), .stage = number});
    return entry;
}

template<class E>
void catchUp(Transaction& tx, const E& event) {
    // Whoever has an entry is moved to the running season even if the feature is closed to him;
    // the cue school decides just on the first one.
    if (event.user.rewardSeason->activeEntry || isUnlocked(tx, event.user, CueSchoolUnlock::KrellPass))
        joinSeason(tx, event.user);
}

// ---- points and stages ----

void addPoints(Transaction& tx, User& user, int points) {
    // own.points holds what has been gained towards the next locked stage. At 100 a stage, 70
    // points and 150 more make 220: two stages open and 20 remain. Without an entry the points are
    // lost, since nothing here joins the season.
    RewardSeasonUserData& own = *user.rewardSeason;
    if (!own.activeEntry || points <= 0) return;
    own.points += points;
    for (Entry::Stage& stage : own.activeEntry->stages) {
        if (stage.unlocked) continue;
        if (own.points < rulesOf(tx).pointsRequired) return;
        own.points -= rulesOf(tx).pointsRequired;
        stage.unlocked = true;
    }
    // Reached when no locked stage is left: surplus points aren't kept.
    own.points = 0;
}

void countMatch(Transaction& tx, const MatchEnded& event) {
    const bool hasWon = event.outcome.placementType == h2HRewardsDefn::PlacementType::WON;
    addPoints(tx, event.user, hasWon ? rulesOf(tx).pointsForWin : rulesOf(tx).pointsForLoss);
}

void countReward(Transaction& tx, const RewardPaid& event) {
    const int stages = event.item.rewardSeasonStageUnlocks;
    // Before addPoints, which needs an entry. This joins even a user whose cue school hasn't
    // opened the season; plain points don't.
    if (stages > 0) joinSeason(tx, event.user);
    // An unlock counts as the points of a full stage, so progress is kept: 40 of 100 and one
    // unlock open a stage and leave 40.
    addPoints(tx, event.user, event.item.rewardSeasonPoints + stages * rulesOf(tx).pointsRequired);
}

// When points have come or the season has turned since he saw the price, nothing is bought.
Empty buyStage(Transaction& tx, const PurchaseRewardSeasonStageUnlockParams& asked) {
    User& user = tx.user();
    const Entry& entry = need(user.rewardSeason->activeEntry);
    const Entry::Stage* const next = entry.getCurrentStage();
    if (entry.seasonId != asked.seasonId || !next || next->stage != asked.stage) return {};
    require(!rulesOf(tx).isInVault(next->stage), "SEASON_COMPLETE");
    // Above 0, as addPoints leaves fewer points than a stage needs. With 30 of 100 and a rate of
    // 2, 70 are missing and the price is 140.
    const int missing = rulesOf(tx).pointsRequired - user.rewardSeason->points;
    const int price = missing * rulesOf(tx).pcPerPointRate;
    if (asked.expectedPrice != CurrencyPrice{static_cast<float>(price), CurrencyType::Premium}) return {};
    // Charged first, so that a refusal leaves the stage locked; then exactly the missing points
    // open one stage and leave 0.
    charge(user, CurrencyType::Premium, price);
    addPoints(tx, user, missing);
    return {};
}

// A second claim, and one for a season that is gone, bring nothing.
ClaimRewardSeasonRewardResult claimStage(Transaction& tx, const ClaimRewardSeasonRewardParams& asked) {
    User& user = tx.user();
    RewardSeasonUserData& own = *user.rewardSeason;
    Entry* const entry = own.activeEntry && own.activeEntry->seasonId == asked.seasonId
                             ? &*own.activeEntry
                             : firstWhere(own.completedEntries, &Entry::seasonId, asked.seasonId);
    if (!entry) return {};
    Entry::Stage& stage = need(firstWhere(entry->stages, &Entry::Stage::stage, asked.stage));
    require(stage.unlocked, "STAGE_LOCKED");
    // The pass is asked of the entry, so last season's premium rewards need last season's pass.
    require(asked.standard || entry->boughtSeasonPass, "PASS_REQUIRED");
    // Sets the mark and looks at its old value in one step. A vault stage's standard reward is
    // marked from the start, so claiming it ends here.
    if (std::exchange(asked.standard ? stage.collectedStandardReward : stage.collectedPremiumReward, true)) return {};
    const auto [standard, premium] = rulesOf(tx).stage(stage.stage);
    // Comes last, because RewardPaid can lead through countReward to joinSeason, which may replace
    // the entry that stage lies in. The ids above are copies and outlive it.
    return {pay(tx, user, tx.catalogue().reward(asked.standard ? standard : premium, highestTour(user)))};
}

// ---- the pass ----

void notePurchase(Transaction& tx, const ItemPurchased& event) {
    if (event.storeItemId == rulesOf(tx).passStoreItemId || event.storeItemId == rulesOf(tx).bundleStoreItemId)
        joinSeason(tx, event.user).boughtSeasonPass = true;
}

void grantPerks(Transaction& tx, const PerksAsked& event) {
    const auto& entry = event.user.rewardSeason->activeEntry;
    if (entry && entry->boughtSeasonPass) event.perks = {rulesOf(tx).pinPerkMult, rulesOf(tx).openBagPerkMult};
}

// A veteran has the pass, and the rewards of his last three stages wait for him.
void giveHistory(Transaction& tx, const PresetApplied& event) {
    constexpr int reached = 8, collected = 5;
    catchUp(tx, event);
    if (event.name != "veteran") return;
    Entry& entry = joinSeason(tx, event.user);
    entry.boughtSeasonPass = true;
    // At 100 a stage this is 870 points: stages 0 to 7 open and 70 points remain. Multiplying
    // before dividing keeps the 7 / 10 from becoming 0.
    addPoints(tx, event.user, reached * rulesOf(tx).pointsRequired + rulesOf(tx).pointsRequired * 7 / 10);
    for (Entry::Stage& stage : entry.stages) {
        if (stage.stage < collected) stage.collectedStandardReward = stage.collectedPremiumReward = true;
    }
}

}  // namespace

void addSeason(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<SeasonRules>();
    routes.topic("rewardseason", seasonTopic);
    routes.command<ClaimRewardSeasonRewardCommand>(claimStage);
    routes.command<PurchaseRewardSeasonStageUnlockCommand>(buyStage);
    // No timer here moves users to a new season; it happens when they are loaded, or when
    // joinSeason is reached another way.
    routes.on<UserLoaded>(catchUp);
    routes.on<FeaturesUnlocked>(catchUp);
    routes.on<PresetApplied>(giveHistory);
    routes.on<MatchEnded>(countMatch);
    // The payment made by claimStage comes back here too, so a stage's reward may itself hold
    // season points or unlocks.
    routes.on<RewardPaid>(countReward);
    routes.on<ItemPurchased>(notePurchase);
    routes.on<PerksAsked>(grantPerks);
}

}  // namespace server
