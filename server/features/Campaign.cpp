// The campaign: a challenge is paid, saved after each shot and completed; its stars bring grants and open the next one.
// Levels open with trophies.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/core/text/Expression.h"
#include "game/features/campaign/api/CampaignCommands.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/UserSummary.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Profiles.h"
#include "server/features/Rewards.h"
#include "server/features/Solo.h"
#include "server/matches/Match.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using LevelAward = CampaignProgressionRewardDefn::AwardType;
using StarAward = CampaignChallengeRewardDefn::AwardType;
// The most that one challenge can give. checkedStars refuses more, and a level is completed only
// when each of its challenges has this many.
constexpr int allStars = 3;

// The table before the last shot, for as long as that can be taken back.
struct Rewind {
    static constexpr const char* kind = "challengeRewind";
    static void describe(TypeDescription<Rewind>& type) {
        type.field("id", &Rewind::id).field("before", &Rewind::before);
    }
    std::string id;
    std::optional<CampaignActiveChallenge::ProgressData> before;  // none: as it was laid out
};

// When the current attempt was started. It is kept under the user's id, so a new attempt
// overwrites the time of the last one, and complete compares it with the number of shots.
struct Attempt {
    static constexpr const char* kind = "challengeAttempt";
    static void describe(TypeDescription<Attempt>& type) {
        type.field("id", &Attempt::id).field("since", &Attempt::since);
    }
    std::string id;
    Instant since;
};

// Does nothing if there is none, so callers needn't check.
void forgetRewind(Transaction& tx, const User& user) {
    if (const Rewind* const rewind = tx.find<Rewind>(user.id)) tx.remove(*rewind);
}

// ---- the map ----

// Returns how many he had.
int recordStars(CampaignUserChallenge& record, int stars) {
    // Only stars above the old best are noted as earned. From 1 to 3 this adds eventWin2 and
    // eventWin3; a later game with 2 adds nothing, but still counts as completed.
    for (int star = record.maxStarsReached + 1; star <= stars; ++star)
        record.rewardsEarned.push_back("eventWin" + std::to_string(star));
    if (stars > 0) ++record.timesCompleted;
    // The old best is returned while the new one is stored, so a worse game never lowers it.
    return std::exchange(record.maxStarsReached, std::max(record.maxStarsReached, stars));
}

// Evaluates a condition from the content against the user's trophies. An empty one is met by
// everybody; a result other than true, such as a plain number, counts as not met. Names other than
// the two below get no answer.
bool meets(const User& user, const std::string& requirements) {
    if (requirements.empty()) return true;
    const auto answer = [&](const Expression& asked) -> std::optional<Expression::Value> {
        const H2HUserData& tours = *user.h2hUserData;
        if (asked.name == "totalTrophies") return static_cast<double>(tours.getTotalTrophies());
        if (asked.name != "tourTrophies") return std::nullopt;
        // Without an argument this asks for tour 0. A tour that he has no entry for counts as 0
        // trophies.
        const TourEntry* const tour =
            tours.getTour(TourType::eightball).entries.find(asked.firstArgument().value_or(0));
        return static_cast<double>(tour ? tour->trophies : 0);
    };
    return Expression::parse(requirements).evaluate(answer) == Expression::Value(true);
}

// The last step of both kinds of campaign grant. It writes into the definition it is given, so
// each call needs a fresh one. Without a reward id the grant still goes out, with an empty item.
void grant(Transaction& tx, User& user, const std::shared_ptr<CampaignRewardDefn>& defn, GrantReason reason,
           const std::string& itemId, const std::string* rewardId) {
    defn->itemId = itemId;
    if (rewardId) defn->rewardIds = {*rewardId};
    const auto waiting = std::make_shared<CampaignRewardGrant>();
    waiting->campaignRewardDefn = defn;
    addGrant(tx, user, waiting, reason, rewardId ? tx.catalogue().reward(*rewardId, 0) : RewardItem());
}

// A level that names no reward for this occasion still gets its grant, as find then gives null and
// grant accepts that.
void grantForLevel(Transaction& tx, User& user, const CampaignProgressionItem& level, LevelAward award) {
    const auto defn = std::make_shared<CampaignProgressionRewardDefn>();
    defn->awardType = award;
    const bool isUnlock = award == LevelAward::UNLOCKED;
    grant(tx, user, defn, isUnlock ? GrantReason::campaignUnlock : GrantReason::campaign, level.id,
          level.rewards.find(isUnlock ? "unlocked" : "completed"));
}

// Each needs its level, and a star in the one before.
void openChallenges(CampaignUserData& campaign, const GlobalGameData& global) {
    // The configs are walked in order of play, and the walk ends at the first challenge whose
    // level is closed or that has no star yet. The latter is opened before the walk ends: with
    // stars in the first two, the third opens and the fourth stays closed.
    for (const auto& config : global.campaignChallengeConfigs) {
        // The level's id is the challenge's id up to the last delimiter.
        if (!campaign.unlockedLevels.contains(config->id.substr(0, config->id.rfind(CampaignUtils::DELIMITER)))) return;
        // Creates the record if it is new and leaves an existing one with its stars, so this can
        // be run again at any time.
        CampaignUserChallenge& challenge = campaign.unlockedChallenges[config->id];
        challenge.challengeId = config->id;
        if (!challenge.didUserCompleteChallenge()) return;
    }
}

// The items that he has reached since the last look.
std::vector<const CampaignProgressionItem*> openLevels(User& user, const GlobalGameData& global) {
    std::vector<const CampaignProgressionItem*> opened;
    CampaignUserData& campaign = *user.campaignUserData;
    for (const auto& item : global.campaignProgressionItems) {
        // What is open stays open, even if the trophies that it took are lost again.
        if (campaign.unlockedLevels.contains(item->id)) continue;
        // The first item that isn't met ends the search, so none opens ahead of an earlier one.
        if (!meets(user, item->unlockRequirements)) break;
        campaign.unlockedLevels[item->id].id = item->id;
        opened.push_back(item.get());
    }
    openChallenges(campaign, global);  // also those that newer content has added
    return opened;
}

// Serves both events that can find a user with more trophies than at the last look; either has to
// carry the user. openLevels returns an item only once, so its grant can't come twice.
template<class WithUser>
void announceNewLevels(Transaction& tx, const WithUser& event) {
    // Levels without requirements open too, but silently: only those that had to be earned are
    // announced.
    for (const CampaignProgressionItem* const item : openLevels(event.user, tx.catalogue().global()))
        if (item->isLevel() && !item->unlockRequirements.empty())
            grantForLevel(tx, event.user, *item, LevelAward::UNLOCKED);
}

// A level is defeated with a star in each challenge, and completed with all of them.
void judgeLevels(Transaction& tx, User& user) {
    const GlobalGameData& global = tx.catalogue().global();
    CampaignUserData& campaign = *user.campaignUserData;
    for (const auto& item : global.campaignProgressionItems) {
        CampaignUserProgression* const level = campaign.unlockedLevels.find(item->id);
        // A completed level is never judged again, which is what keeps its grant from being given
        // twice.
        if (!level || level->completed) continue;
        int fewestStars = allStars;
        for (const auto& config : global.campaignChallengeConfigs) {
            const CampaignUserChallenge* const played = campaign.unlockedChallenges.find(config->id);
            // The weakest challenge decides: 3, 1 and 3 stars make 1, so the level is defeated but
            // not completed. One that was never opened counts as 0.
            if (item->hasEventId(config->id)) fewestStars = std::min(fewestStars, played ? played->maxStarsReached : 0);
        }
        level->defeated = fewestStars > 0;
        level->completed = fewestStars == allStars;
        if (level->completed && item->isLevel()) grantForLevel(tx, user, *item, LevelAward::COMPLETED);
    }
}

// Only levels that are open get an entry, true or false for completed; closed ones are left out.
void summarize(Transaction& tx, const SummaryAsked& event) {
    const CampaignUserData& campaign = *event.user.campaignUserData;
    event.summary.soloTotalStarsEarned = campaign.getTotalStarsEarned();
    event.summary.solo3StarWinsFirstTry = campaign.getTotal3StarsOnFirstTry();
    for (const auto& item : tx.catalogue().global().campaignProgressionItems)
        if (const CampaignUserProgression* const level = campaign.unlockedLevels.find(item->id);
            level && item->isLevel())
            event.summary.soloLevelsComplete.set(item->id, level->completed);
}

// Lists of stars by the name of the preset. The position in a list is the position in the
// campaign's challenge configs, so new content put in between shifts what a preset means.
struct CampaignPresets {
    static constexpr const char* file = "campaign-presets";
    static void describe(TypeDescription<CampaignPresets>& type) { type.field("stars", &CampaignPresets::stars); }
    OrderedMap<std::string, std::vector<int>> stars;  // of the first challenges
};

// Levels are opened first, since openChallenges stops at a closed one. The result of openLevels is
// dropped, so these levels open without a grant; those that the preset completes do get theirs
// from judgeLevels.
void startFromPreset(Transaction& tx, const PresetApplied& event) {
    const GlobalGameData& global = tx.catalogue().global();
    CampaignUserData& campaign = *event.user.campaignUserData;
    openLevels(event.user, global);
    const std::vector<int>* const stars = tx.catalogue().data<CampaignPresets>().stars.find(event.name);
    if (!stars) return;
    // A list of 3 and 2 fills the first two challenges, and openChallenges then opens the third if
    // its level is open. A list longer than the campaign throws in at.
    for (std::size_t place = 0; place < stars->size(); ++place) {
        const std::string& id = global.campaignChallengeConfigs.at(place)->id;
        recordStars(campaign.unlockedChallenges[id] = {id, 0, 1, 0, {}, false}, (*stars)[place]);
    }
    openChallenges(campaign, global);
    judgeLevels(tx, event.user);
}

// ---- playing ----

CampaignActiveChallenge& activeChallengeOf(User& user) {
    // The reference points into the challenge that the user holds, so it is no longer good after
    // leaveTable.
    return need(user.campaignUserData->activeChallenge, "NO_ACTIVE_CHALLENGE");
}

// The common end of a table, whether it was completed, forfeited or replaced. The rewind has to go
// with it, or the next table could be set back to a position from this one.
void leaveTable(Transaction& tx, User& user) {
    user.campaignUserData->activeChallenge.reset();
    forgetRewind(tx, user);
    putAwayEmptyCueBall(user);
}

// One that is still active is given up.
ChallengeResult play(Transaction& tx, const PlayChallengeParams& asked) {
    User& user = tx.user();
    const auto& configs = tx.catalogue().global().campaignChallengeConfigs;
    const auto config = std::ranges::find(configs, asked.challengeId, &CampaignChallengeConfig::id);
    require(config != configs.end(), "NOT_FOUND");
    require(isUnlocked(tx, user, CueSchoolUnlock::Solo), "CHALLENGE_LOCKED");
    // A record exists only for challenges that openChallenges has reached, so its absence means
    // locked.
    CampaignUserChallenge& record =
        need(user.campaignUserData->unlockedChallenges.find(asked.challengeId), "CHALLENGE_LOCKED");
    // The count is read before it is raised: the first attempt costs the entry fee, each later one
    // the replay fee.
    charge(user, CurrencyType::Tickets,
           record.timesPlayed++ == 0 ? (*config)->entryTicketFee : (*config)->replayTicketFee);

    // Has to come before the new challenge is set, as it clears the active one.
    leaveTable(tx, user);
    const auto active = user.campaignUserData->activeChallenge = std::make_shared<CampaignActiveChallenge>();
    // The attempt's number makes the id unique: the second try of challenge x is x.2. update uses
    // it to tell attempts apart.
    active->id = asked.challengeId + "." + std::to_string(record.timesPlayed);
    // A copy, from which rewind takes its cost and complete its rewards.
    active->config = **config;
    tx.open<Attempt>(user.id).since = tx.now();
    return {};
}

// Once a table, and again for each other one that he changes to.
void useCueBall(Transaction& tx, User& user, const std::optional<std::string>& cueBallId) {
    // The cue ball is noted only when it could really be used up. The order A, A, B, A uses up
    // three: the repeated A is free, but going back to A after B isn't.
    std::string& consumed = activeChallengeOf(user).consumedCueBallId;
    if (cueBallId && *cueBallId != consumed && useUpCueBall(tx, user, *cueBallId)) consumed = *cueBallId;
}

// No stars is a valid result, that of a lost challenge.
int checkedStars(int stars) {
    require(stars >= 0 && stars <= allStars, "INVALID_REQUEST");
    return stars;
}

// Each save moves the table before it into the rewind, so just one shot can be taken back. The
// first save of an attempt stores none there, which stands for the table as laid out.
void saveProgress(Transaction& tx, User& user, const UpdateActiveChallengeParams& asked) {
    CampaignActiveChallenge& active = activeChallengeOf(user);
    tx.open<Rewind>(user.id).before = std::exchange(active.progressData, need(asked.progressData, "INVALID_REQUEST"));
    // Stars left out of the request clear those saved before.
    active.starsEarned = asked.starsEarned ? std::optional(checkedStars(*asked.starsEarned)) : std::nullopt;
    useCueBall(tx, user, asked.consumedCueBallId);
    if (asked.shotStats) tx.raise(ChallengeShotPlayed{user, *asked.shotStats});
}

// Stars up to the old best pay as a replay, those above it as new. With 1 before and 3 now, star 1
// looks for replayWin1, stars 2 and 3 for eventWin2 and eventWin3. A star without a reward in the
// config is passed over.
void grantStars(Transaction& tx, User& user, const CampaignActiveChallenge& active, int stars, int starsBefore) {
    for (int star = 1; star <= stars; ++star) {
        const bool isNew = star > starsBefore;
        const std::string* const rewardId =
            active.config.rewards.find((isNew ? "eventWin" : "replayWin") + std::to_string(star));
        if (!rewardId) continue;
        const auto defn = std::make_shared<CampaignChallengeRewardDefn>();
        defn->awardType = isNew ? StarAward::WON : StarAward::REPLAY_WON;
        defn->starsEarned = star;
        defn->instanceId = active.id;
        grant(tx, user, defn, GrantReason::campaign, active.config.id, rewardId);
    }
}

// The order matters: the stars are recorded before challenges and levels are looked at, since both
// are judged by the records.
void complete(Transaction& tx, User& user, int stars) {
    // A copy, because leaveTable drops the active challenge while its config and id are still
    // needed for the grants.
    const CampaignActiveChallenge active = activeChallengeOf(user);
    const int shots = active.progressData ? active.progressData->context.shotsTaken() : 0;
    const Attempt* const attempt = tx.find<Attempt>(user.id);
    // A result with stars must have taken long enough for the shots in the last saved table, and
    // for at least one if nothing was saved. A loss passes at any speed.
    require(stars == 0 || !attempt || isTimeFor(std::max(shots, 1), tx.now() - attempt->since), "INVALID_REQUEST");
    CampaignUserChallenge& record = user.campaignUserData->unlockedChallenges[active.config.id];
    const int starsBefore = recordStars(record, stars);
    // play has already counted this attempt, so 1 means the first.
    if (stars == allStars && record.timesPlayed == 1) record.earned3StarsOnFirstTry = true;

    leaveTable(tx, user);
    grantStars(tx, user, active, stars, starsBefore);
    openChallenges(*user.campaignUserData, tx.catalogue().global());
    judgeLevels(tx, user);
    // Reports only the gain: 2 stars after an earlier 3 are 0 new ones, not -1.
    tx.raise(ChallengeCompleted{user, active.config.id, stars, std::max(0, stars - starsBefore)});
}

// A request for another attempt gets an empty answer rather than a refusal and changes nothing.
// One without an attempt id is taken to mean the current one. If no challenge is active, the steps
// below refuse it through activeChallengeOf.
ChallengeResult update(Transaction& tx, const UpdateActiveChallengeParams& asked) {
    User& user = tx.user();
    const auto& active = user.campaignUserData->activeChallenge;
    // What another device has kept of an older attempt is out of date.
    if (active && asked.attemptId.value_or(active->id) != active->id) return {};
    switch (asked.updateType) {
        case ChallengeUpdateType::aimOrCueBallUpdated:
            useCueBall(tx, user, asked.consumedCueBallId);
            break;
        case ChallengeUpdateType::saveProgress:
            saveProgress(tx, user, asked);
            break;
        case ChallengeUpdateType::challengeComplete:
            complete(tx, user, checkedStars(need(asked.starsEarned, "INVALID_REQUEST")));
            break;
        // Once a challenge is resumed, the shot before the break can't be taken back any more.
        case ChallengeUpdateType::resumeChallenge:
            activeChallengeOf(user);
            forgetRewind(tx, user);
            break;
    }
    return {};
}

// The saved table goes back too: a restart must not bring the shot back that he has paid to be rid of.
ChallengeResult rewind(Transaction& tx, const Empty&) {
    User& user = tx.user();
    CampaignActiveChallenge& active = activeChallengeOf(user);
    charge(user, CurrencyType::Premium, active.config.rewindCost);
    // The stars belonged to the shot that is undone, so they go too. Removing the record means
    // that a second step back needs another saved shot first.
    if (const Rewind* const last = tx.find<Rewind>(user.id)) {
        active.progressData = last->before;
        active.starsEarned.reset();
        tx.remove(*last);
    }
    return {};
}

// Nothing is recorded or granted, and the attempt stays counted and paid. Without an active
// challenge this still succeeds.
ChallengeResult forfeit(Transaction& tx, const Empty&) {
    leaveTable(tx, tx.user());
    return {};
}

}  // namespace

// Levels are looked at when a user is loaded and after matches, since trophies open them. The
// update command has a limit of its own, 32 << 10 or 32768, because it carries the saved table.
void addCampaign(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<CampaignPresets>();
    routes.on<SummaryAsked>(summarize);
    routes.on<PresetApplied>(startFromPreset);
    routes.on<UserLoaded>(announceNewLevels<UserLoaded>);
    routes.on<MatchEnded>(announceNewLevels<MatchEnded>);
    routes.command<PlayChallengeCommand>(play);
    routes.command<UpdateActiveChallengeCommand>(update, {.longestParams = 32 << 10});
    routes.command<ConsumeRewindCommand>(rewind);
    routes.command<ForfeitChallengeCommand>(forfeit);
}

}  // namespace server
