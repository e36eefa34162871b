// Missions come in groups that overlap in time. A player's steps are drawn from the features that are open to him,
// and count what he does anywhere in the game. The group's own prize comes with the claim of its last step.
#include <algorithm>

#include "game/features/season/api/AchievementCommands.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserMessageData.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/Friends.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/features/Solo.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

using Step = UserAchievement::Item;

// The ids of the groups are made from this, and timesOf needs the same name to find a group's
// times again.
constexpr const char* groupName = "missions";
// The action names that the count functions below pass on. A new kind of step needs a call of
// count as well as its name here: addMissions rejects rules with an action that isn't listed.
constexpr std::string_view counted[] = {
    "winMatches", "playMatches", "playFastBreak",  "potBalls",       "bankShots",  "comboShots", "earnStars",
    "openCases",  "playBattle",  "playTournament", "takeLuckyShots", "useCueBall", "sendGifts"};

// What one step asks for. It is both a line of the rules and, copied into DealtMissions, the goal
// of a step that was dealt.
struct Action {
    std::string action;
    int amount = 0;
    // Tested when a group is dealt, not while its steps are counted.
    std::optional<CueSchoolUnlock> needs;

    static void describe(TypeDescription<Action>& type) {
        type.field("action", &Action::action).field("amount", &Action::amount).field("needs", &Action::needs);
    }
};

struct MissionRules {
    static constexpr const char* file = "missions";
    Schedule schedule;
    std::vector<std::string> locIds;  // the groups' names, in turn
    Period keptFor;                   // after its end; then what waits in it is claimed for him
    int stepsAGroup = 0, clubPointsAStep = 0;
    Prize stepPrize, upgradedStepPrize, groupPrize;
    CurrencyPrice skipPrice, upgradeRewardsPrice;
    std::vector<Action> actions;

    static void describe(TypeDescription<MissionRules>& type) {
        type.field("schedule", &MissionRules::schedule)
            .field("locIds", &MissionRules::locIds)
            .field("keptFor", &MissionRules::keptFor)
            .field("stepsAGroup", &MissionRules::stepsAGroup)
            .field("clubPointsAStep", &MissionRules::clubPointsAStep)
            .field("stepPrize", &MissionRules::stepPrize)
            .field("upgradedStepPrize", &MissionRules::upgradedStepPrize)
            .field("groupPrize", &MissionRules::groupPrize)
            .field("skipPrice", &MissionRules::skipPrice)
            .field("upgradeRewardsPrice", &MissionRules::upgradeRewardsPrice)
            .field("actions", &MissionRules::actions);
    }
};

// The steps of each group that the user's record names.
struct DealtMissions {
    static constexpr const char* kind = "missions";
    std::string id;
    // Step i here is the goal of item i of the same group in the user's achievements. The actions
    // are copies, so later changes to the rules leave the goals of dealt groups as they were.
    OrderedMap<std::string, std::vector<Action>> groups;

    static void describe(TypeDescription<DealtMissions>& type) {
        type.field("id", &DealtMissions::id).field("groups", &DealtMissions::groups);
    }
};

const MissionRules& rulesOf(Transaction& tx) { return tx.catalogue().data<MissionRules>(); }

// One that the schedule no longer knows has ended long ago.
Occurrence timesOf(Transaction& tx, const std::string& groupId) {
    // Number 0 stands in for a group that isn't found. Its end lies in the past, so
    // closeEndedGroups treats the group as over.
    return rulesOf(tx).schedule.find(groupName, groupId).value_or(rulesOf(tx).schedule.numbered(0));
}

RewardItem stepReward(Transaction& tx, const User& user, bool isUpgraded) {
    const MissionRules& rules = rulesOf(tx);
    // Worked out from the highest tour at the time of the call, so the same step can be worth more
    // when he claims it than when it was dealt.
    RewardItem item =
        tx.catalogue().rewardOf(isUpgraded ? rules.upgradedStepPrize : rules.stepPrize, highestTour(user));
    // Without a club the step brings no club points.
    if (user.guildUserData->activeGuild) item.guildPoints = rules.clubPointsAStep;
    return item;
}

// ---- what he is told ----

std::shared_ptr<AchievementConfig> configOf(Transaction& tx, const User& user, const std::string& groupId,
                                            const std::vector<Action>& steps) {
    const MissionRules& rules = rulesOf(tx);
    const Occurrence times = timesOf(tx, groupId);
    const auto config = std::make_shared<AchievementConfig>();
    config->id = groupId;
    // The names repeat: with 3 of them, group 7 gets the one at index 1.
    config->locId = rules.locIds.at(times.number % rules.locIds.size());
    config->startTime = times.start;
    config->duration = rules.schedule.lasts;
    config->upgradeRewardsPrice = rules.upgradeRewardsPrice;
    config->rewards = {instanceOf(tx.catalogue().rewardOf(rules.groupPrize, highestTour(user)))};
    config->rewards.front().attributes.bagType = rules.groupPrize.bag;
    // The normal reward comes first and the upgraded one second, and every step of the group gets
    // the same pair.
    const std::vector rewards{instanceOf(stepReward(tx, user, false)), instanceOf(stepReward(tx, user, true))};
    for (const Action& step : steps) {
        // The item lives on the heap, so the reference stays good while the list grows.
        AchievementConfig::Item& item = *config->items.emplace_back(std::make_shared<AchievementConfig::Item>());
        item.action = step.action;
        item.amountRequired = step.amount;
        item.skipPrice = rules.skipPrice;
        item.rewards = rewards;
    }
    return config;
}

TopicState missionsTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<AchievementDataUpdatedMessage>();
    AchievementData& data = *(message->updatedAchievementData = std::make_shared<AchievementData>());
    if (const DealtMissions* const dealt = tx.find<DealtMissions>(user.id)) {
        for (const auto& [id, steps] : dealt->groups) {
            // A dealt group that isn't active has been completed: closeEndedGroups removes a group
            // from the two lists and from the dealt steps together.
            const bool isActive = user.achievements->activeAchievements.contains(id);
            (isActive ? data.configs : data.completedConfigs).push_back(configOf(tx, user, id, steps));
        }
    }
    const Schedule& schedule = rulesOf(tx).schedule;
    // The state holds until the earlier of two edges of the schedule, the second being asked for
    // with the length of a group.
    return {message, std::min(schedule.nextEdge(tx.now()), schedule.nextEdge(tx.now(), schedule.lasts.toDuration()))};
}

// ---- groups come and go ----

// All players have the same order of actions for a group. Those that he is working on already come last.
void deal(Transaction& tx, User& user, const std::string& groupId) {
    DealtMissions& dealt = tx.open<DealtMissions>(user.id);
    // True when a group that hasn't ended yet asks for the same action, whether or not he has
    // finished that step.
    const auto isRunning = [&](const Action& action) {
        return std::ranges::any_of(dealt.groups, [&](const auto& group) {
            return timesOf(tx, group.first).end > tx.now() && firstWhere(group.second, &Action::action, action.action);
        });
    };
    std::vector<Action> steps = rulesOf(tx).actions;
    // Locked actions go before the cut below, so that they don't take the place of steps he can
    // do.
    std::erase_if(steps, [&](const Action& step) { return step.needs && !isUnlocked(tx, user, *step.needs); });
    // False sorts before true, so actions that aren't running come first. Within both halves the
    // seed of group and action gives an order that looks random but is the same each time, and
    // another for the next group.
    std::ranges::sort(steps, {},
                      [&](const Action& step) { return std::pair(isRunning(step), seedOf(groupId + step.action)); });
    // If too few actions are open to him, the group is simply shorter.
    steps.resize(std::min<std::size_t>(steps.size(), rulesOf(tx).stepsAGroup));
    // The items start empty and must be as many as the goals, since the two are matched by index.
    user.achievements->activeAchievements[groupId].items.resize(steps.size());
    // Stored last, because isRunning reads the groups dealt so far while the steps are sorted.
    dealt.groups[groupId] = steps;
}

// Done, but the reward hasn't been fetched.
bool waits(const Step& step) { return step.isAchieved() && !step.rewardClaimed; }

// Without club points: their time is over. His inbox tells him.
void claimForHim(Transaction& tx, User& user, const std::string& groupId, const UserAchievement& group) {
    // Pays what is waiting without marking it as claimed, so the caller has to remove the group
    // afterwards, or it would be paid again.
    const MissionRules& rules = rulesOf(tx);
    for (const Step& step : group.items) {
        if (waits(step)) pay(tx, user, step.usePremiumRewards ? rules.upgradedStepPrize : rules.stepPrize);
    }
    // The group's prize can't have been paid yet: claimReward moves a group out of the active ones
    // when it pays that prize.
    if (std::ranges::all_of(group.items, &Step::isAchieved)) pay(tx, user, rules.groupPrize);
    UserMessageItem notice;
    notice.id = groupId;
    notice.timestamp = tx.now();
    notice.header = "missions-collected-title";
    notice.description = "auto-claimed-achievement-reward-body";
    notice.category = "AutoClaimedAchievementReward";
    // One such notice is kept: a new one takes the place of the last, even if that was about
    // another group.
    std::erase_if(user.userMessageData->messages, [&](const auto& older) { return older.category == notice.category; });
    user.userMessageData->messages.push_back(notice);
}

void closeEndedGroups(Transaction& tx, User& user) {
    AchievementUserData& own = *user.achievements;
    // Ids are collected first and erased at the end, since erasing inside the loops would disturb
    // the lists they run over.
    std::vector<std::string> over;
    for (auto& [id, group] : own.activeAchievements) {
        const Instant end = timesOf(tx, id).end;
        if (tx.now() < end) continue;
        // Steps without a result fail at the end of the group. Those that are achieved keep their
        // state and can still be claimed.
        for (Step& step : group.items) step.state = step.state.value_or(Step::State::Failed);
        if (std::ranges::any_of(group.items, waits)) {
            // A waiting reward holds the group back. If it ends on Monday and is kept for two
            // days, he can claim it himself until Wednesday, and on the first call after that it
            // is claimed for him.
            if (tx.now() < end + rulesOf(tx).keptFor.toDuration()) continue;
            claimForHim(tx, user, id, group);
        }
        over.push_back(id);
    }
    for (const auto& [id, record] : own.completedAchievements) {
        // A completed group stays listed until its end, or catchUp would deal it to him a second
        // time.
        if (tx.now() >= timesOf(tx, id).end) over.push_back(id);
    }
    for (const std::string& id : over) {
        own.activeAchievements.erase(id);
        own.completedAchievements.erase(id);
        tx.open<DealtMissions>(user.id).groups.erase(id);
    }
}

template<class E>
void catchUp(Transaction& tx, const E& event) {
    User& user = event.user;
    // Comes before the test of the feature, so old groups are closed in any case.
    closeEndedGroups(tx, user);
    if (!isUnlocked(tx, user, CueSchoolUnlock::KrellPass)) return;
    // Groups are dealt one after the other, and each sees the actions of those before it as
    // running. This keeps overlapping groups apart as long as there are enough actions.
    for (const Occurrence& group : rulesOf(tx).schedule.shownAt(tx.now())) {
        const std::string id = group.id(groupName);
        if (!user.achievements->activeAchievements.contains(id) &&
            !user.achievements->completedAchievements.contains(id))
            deal(tx, user, id);
    }
}

// ---- counting ----

void advance(Step& step, const Action& goal, int amount) {
    // Progress stops at the goal: at 8 of 10, an amount of 5 adds 2.
    step.progressAmount += std::min(amount, goal.amount - step.progressAmount);
    if (step.progressAmount >= goal.amount) step.state = Step::State::Achieved;
}

void count(Transaction& tx, User& user, std::string_view action, int amount = 1) {
    // A shot that pots nothing arrives here with 0 and ends before any record is opened.
    if (amount <= 0) return;
    // One deed counts in every active group that asks for it, not just in the first.
    for (auto& [id, group] : user.achievements->activeAchievements) {
        const std::vector<Action>& goals = tx.open<DealtMissions>(user.id).groups[id];
        // The shorter length is used, so a group without dealt steps is passed over and no index
        // runs past either list.
        for (std::size_t i = 0; i < std::min(goals.size(), group.items.size()); ++i) {
            if (goals[i].action == action && group.items[i].isAvailable()) advance(group.items[i], goals[i], amount);
        }
    }
}

void countMatch(Transaction& tx, const MatchEnded& event) {
    // One match can count three times: a fast break that he wins moves all three actions.
    count(tx, event.user, "playMatches");
    if (event.outcome.placementType == h2HRewardsDefn::PlacementType::WON) count(tx, event.user, "winMatches");
    if (event.outcome.tourType == TourType::fastbreak) count(tx, event.user, "playFastBreak");
}

template<class E>
void countShot(Transaction& tx, const E& event) {
    // Shots of matches, ranked events and challenges all end up here, since their events carry the
    // same stats.
    count(tx, event.user, "potBalls", event.stats.ballsPocketed);
    count(tx, event.user, "bankShots", event.stats.bankShots);
    count(tx, event.user, "comboShots", event.stats.comboShots);
}

void countEntry(Transaction& tx, const RankedEventEntered& event) {
    // Every game type other than a tournament counts as a battle.
    count(tx, event.user, event.gameType == GameType::TOURNAMENT ? "playTournament" : "playBattle");
}

// Also stars that he had before, or who has them all could earn none.
void countStars(Transaction& tx, const ChallengeCompleted& event) { count(tx, event.user, "earnStars", event.stars); }
void countCase(Transaction& tx, const CaseOpened& event) { count(tx, event.user, "openCases"); }
void countLuckyShot(Transaction& tx, const LuckyShotTaken& event) { count(tx, event.user, "takeLuckyShots"); }
void countCueBall(Transaction& tx, const CueBallUsed& event) { count(tx, event.user, "useCueBall"); }
void countGifts(Transaction& tx, const GiftsSent& event) { count(tx, event.user, "sendGifts", event.count); }

// ---- his commands: for a group that is gone, and a second time, they do nothing ----

Step& stepOf(UserAchievement& group, int index) {
    // An index outside the group is an error, unlike a group that is gone.
    require(index >= 0 && index < std::ssize(group.items), "NOT_FOUND");
    return group.items[index];
}

ClaimAchievementRewardResult claimReward(Transaction& tx, const ClaimAchievementRewardParams& asked) {
    User& user = tx.user();
    UserAchievement* const group = user.achievements->activeAchievements.find(asked.achievementId);
    if (!group) return {};
    AchievementReward reward;
    // Without an index no step is claimed, but a completed group is still closed below.
    if (asked.itemIndex) {
        Step& step = stepOf(*group, *asked.itemIndex);
        require(step.isAchieved(), "NOT_ACHIEVED");
        // The mark is set and its old value tested in one go, so a repeated claim pays nothing.
        if (!std::exchange(step.rewardClaimed, true))
            reward.rewardedItem = pay(tx, user, stepReward(tx, user, step.usePremiumRewards));
    }
    if (group->completed()) {
        // From here on the pointer to the group is no longer valid, and the id is used instead.
        user.achievements->activeAchievements.erase(asked.achievementId);
        user.achievements->completedAchievements[asked.achievementId].text = "{}";
        const Prize& prize = rulesOf(tx).groupPrize;
        reward.rewardedBagItem = pay(tx, user, prize);
        if (prize.bag) reward.bagReward = BagReward{*prize.bag, highestTour(user)};
    }
    // Stands last because it can erase groups. If the group's time was already over, this claim
    // may have been what it was still waiting for.
    closeEndedGroups(tx, user);
    return {reward};
}

void chargePrice(User& user, CurrencyPrice price) {
    // The price is cut to a whole number, not rounded.
    charge(user, price.currency, static_cast<std::int64_t>(price.price));
}

Empty skipStep(Transaction& tx, const SkipAchievementItemParams& asked) {
    UserAchievement* const group = tx.user().achievements->activeAchievements.find(asked.achievementId);
    // Tested before the charge, so he doesn't pay for a step that is already decided.
    if (!group || !stepOf(*group, asked.itemIndex).isAvailable()) return {};
    chargePrice(tx.user(), rulesOf(tx).skipPrice);
    const Action& goal = tx.open<DealtMissions>(tx.userId()).groups.at(asked.achievementId).at(asked.itemIndex);
    // The full goal is more than enough, since advance adds just what is missing: at 3 of 10 it
    // adds 7. The step then counts as achieved, and its reward still has to be claimed.
    advance(stepOf(*group, asked.itemIndex), goal, goal.amount);
    return {};
}

Empty upgradeRewards(Transaction& tx, const UpgradeAchievementRewardsParams& asked) {
    UserAchievement* const group = tx.user().achievements->activeAchievements.find(asked.achievementId);
    // The flag is set and its old value tested together, so a second request costs nothing.
    if (!group || std::exchange(group->usePremiumRewards, true)) return {};
    chargePrice(tx.user(), rulesOf(tx).upgradeRewardsPrice);
    // Steps claimed before the upgrade were paid at the normal rate and stay that way.
    for (Step& step : group->items) step.usePremiumRewards = !step.rewardClaimed;
    return {};
}

// A veteran has done the first step of his oldest group, and half of each other.
void giveHistory(Transaction& tx, const PresetApplied& event) {
    // Groups have to be dealt before there is anything to fill. This part is done for every
    // preset.
    catchUp(tx, event);
    if (event.name != "veteran") return;
    bool isFirst = true;
    for (auto& [id, group] : event.user.achievements->activeAchievements) {
        const std::vector<Action>& goals = tx.open<DealtMissions>(event.user.id).groups.at(id);
        // The flag falls after the very first step of all groups. With goals of 10 that step gets
        // 10 and the others 5. Halves are rounded down, so a goal of 1 gets nothing.
        for (std::size_t i = 0; i < goals.size(); ++i)
            advance(group.items[i], goals[i], std::exchange(isFirst, false) ? goals[i].amount : goals[i].amount / 2);
    }
}

}  // namespace

void addMissions(Routes& routes, const Catalogue& catalogue) {
    // Checked at the start, since a step with such an action could be finished by skipping but not
    // by playing.
    for (const Action& action : catalogue.data<MissionRules>().actions)
        if (std::ranges::find(counted, action.action) == std::end(counted))
            catalogue.fail(MissionRules::file, "nothing counts \"" + action.action + "\"");
    routes.topic("achievement", missionsTopic);
    routes.command<ClaimAchievementRewardCommand>(claimReward);
    routes.command<SkipAchievementItemCommand>(skipStep);
    routes.command<UpgradeAchievementRewardsCommand>(upgradeRewards);
    // The event type of each route picks the version of the templates, which need no more of it
    // than its user and, for shots, its stats.
    routes.on<UserLoaded>(catchUp);
    routes.on<FeaturesUnlocked>(catchUp);
    routes.on<PresetApplied>(giveHistory);
    routes.on<MatchEnded>(countMatch);
    routes.on<ShotPlayed>(countShot);
    routes.on<RankedEventShot>(countShot);
    routes.on<ChallengeShotPlayed>(countShot);
    routes.on<RankedEventEntered>(countEntry);
    routes.on<ChallengeCompleted>(countStars);
    routes.on<CaseOpened>(countCase);
    routes.on<LuckyShotTaken>(countLuckyShot);
    routes.on<CueBallUsed>(countCueBall);
    routes.on<GiftsSent>(countGifts);
}

}  // namespace server
