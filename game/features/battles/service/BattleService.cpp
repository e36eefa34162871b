/*
 * Holds the schedule of battles and answers questions about the player's entries and prizes. The
 * schedule comes in by push messages and is merged in takeSchedule, while the entries live in the
 * user's data, which sideband updates replace. Methods that change something run a command and
 * then read the result from its answer or from that updated data. Everything about a running match
 * is set up by followMatches and shares the same schedule.
 */
#include "game/features/battles/service/BattleService.h"

#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

// Only a battle that has already started gets its own code. The server's message is kept as the
// nested exception.
BattleException refusedEntry(const ServiceException& refusal) {
    using enum BattleException::ErrorCode;
    return BattleException(refusal.errorCode == "BATTLE_ALREADY_STARTED" ? BATTLE_ALREADY_STARTED : UNKOWN,
                           std::make_exception_ptr(Exception(refusal.message)));
}

}  // namespace

BattleService::BattleService() {
    publishes<BattleScheduleUpdatedEvent>([this] { return BattleScheduleUpdatedEvent{{}, scheduledBattles}; });
    // The whole block is swapped, so pointers into the old entries must not be kept.
    onSideband(&SidebandData::battleUserData, [](User& user, const auto& entries) { user.battleUserData = entries; });
    onPush<BattleTopic, BattleScheduleUpdatedMessage>(
        [this](const auto& message) { takeSchedule(message.scheduledBattles); });
    onPush<BattleTopic, BattleProcessingCompletedMessage>([this](const auto&) { initialProcessing.resolve(); });
    onPush<BattleTopic, BattlePlayerCountUpdatedMessage>(
        [](const auto& message) { announce(BattlePlayerCountUpdatedEvent{message.battleId, message.playerCount}); });
    followMatches();
}

// ---- the schedule ----

// The server sends a battle's configuration once, and from then on only how the battle stands.
void BattleService::takeSchedule(const Battles& schedule) {
    // The list is rebuilt from the message, so battles that it leaves out disappear.
    const Battles before = std::exchange(scheduledBattles, {});
    for (const auto& battle : schedule) {
        if (!battle) continue;
        // A known battle that arrives without a configuration takes over the same object, so
        // whoever holds it, such as a match session, sees the new state as well.
        if (const auto known = firstWhere(before, &BattleInfo::id, battle->id); known && !battle->config)
            battle->config = known->config;
        // A battle never seen with a configuration is left out. Every entry of scheduledBattles
        // therefore has one, and the other methods use it unchecked.
        if (!battle->config) continue;
        BattleConfig& config = *battle->config;
        config.id = battle->id;
        config.state = battle->state;
        config.chatChannelId = battle->chatChannelId;
        rewardTables.keep(battle->config);
        rewardTables.fill(config);
        scheduledBattles.push_back(battle);
    }
    // Once, after the list is complete, so that no subscriber sees half a schedule.
    republish<BattleScheduleUpdatedEvent>();
}

// Throws for an unknown battle or division; joinEvent and playJoinedEvent turn that into a
// rejected promise.
std::shared_ptr<BattleConfig::DivisionConfig> BattleService::scheduledDivision(const std::string& battleId,
                                                                               DivisionType type) const {
    const auto battle = firstWhere(scheduledBattles, &BattleInfo::id, battleId);
    if (!battle) throw Exception("Unknown battle ID");
    auto division = firstWhere(battle->config->divisions, &BattleConfig::DivisionConfig::divisionType, type);
    if (!division) throw Exception("Unknown division");
    return division;
}

Promise<> BattleService::initialBattleProcessingCompletedPromise() const { return initialProcessing; }

DivisionType BattleService::getMaxEligibleDivision() const {
    return service<LeagueServiceApi>().getMaxEligibleDivision();
}

std::vector<std::shared_ptr<BattleConfig::DivisionConfig>> BattleService::getEligibleDivisions() const {
    // The first scheduled battle supplies the divisions; front would be undefined on an empty
    // list.
    if (scheduledBattles.empty()) return {};
    return scheduledBattles.front()->config->divisions;
}

Promise<std::shared_ptr<BattleInfo>> BattleService::getBattleInfo(const std::string& battleId) {
    return resultOf(*this, GetBattleInfoCommand({battleId}), &GetBattleInfoResult::battleInfo);
}

Promise<std::shared_ptr<BattleConfig>> BattleService::getBattleRewardsAndUpdateConfigIfNeeded(
    const std::string& battleId) {
    const auto battle = firstWhere(scheduledBattles, &BattleInfo::id, battleId);
    if (!battle) {
        // The error lists the known IDs, each followed by a comma, as in "a,b,".
        std::string known;
        for (const auto& other : scheduledBattles) known += other->id + ',';
        return rejectedWith<std::shared_ptr<BattleConfig>>("Unknown battle ID '" + battleId + "'. only have '" + known +
                                                           "'. time now " + TimeUtil::getCurrentTimeString());
    }
    const auto config = battle->config;
    // If the tables can already fill in the prizes, no request is made.
    if (rewardTables.fill(*config)) return Promise<std::shared_ptr<BattleConfig>>::resolved(config);
    return runCommand(GetBattleRewardsCommand({battleId}))
        .then(*this, [this, config](const GetBattleRewardsResult& answer) {
            if (!answer.battleConfig) throw Exception("The server has no prizes for " + config->id);
            rewardTables.keep(answer.battleConfig);
            // Copied into the existing object instead of replacing it, so the schedule and any
            // session that share it get the prizes too.
            rewardTables.copy(*answer.battleConfig, *config);
            return config;
        });
}

Promise<BattleLeaderboardResult> BattleService::getLeaderboard(LeaderboardSpan span) {
    return runCommand(GetBattleLeaderboardCommand({span})).then(*this, [](const GetBattleLeaderboardResult& answer) {
        // The server can answer with an exception inside a normal result; throwing here makes it a
        // failure for the caller.
        if (answer.exception) throw Exception("Failed to retrieve battle leaderboard: " + answer.exception->message);
        return BattleLeaderboardResult{answer.topPlayers, answer.userLocalPlayers};
    });
}

// ---- his entries ----

std::shared_ptr<StoreItemDefn> BattleService::getStoreItem(float price) const {
    // The price is part of the item's ID, so it is written the same way in every language; a local
    // decimal comma would make a different ID.
    return service<StoreServiceApi>().getItemDefn("store.battleToken.cost_" + toCulturalInvariantString(price));
}

// A price of zero is free in any currency. Otherwise only real money can be covered, by a token of
// exactly that price.
bool BattleService::isFreeForUser(const CurrencyPrice& price) const {
    return price.price == 0 ||
           (price.currency == CurrencyType::RealMoney && currentUser()->battleUserData->hasRealMoneyToken(price.price));
}

Promise<BattleUserData::BattleEntry> BattleService::joinEvent(const std::string& battleId, DivisionType division,
                                                              CurrencyType currency) try {
    // Called only for its exception, so that an unknown battle or division is rejected before any
    // command is sent.
    scheduledDivision(battleId, division);
    return runCommand(JoinBattleCommand({battleId, division, currency}))
        .then(*this, [this, battleId](const BattleRefusal& answer) {
            if (answer.exception) throw refusedEntry(*answer.exception);
            // The answer itself carries no entry. It is read from the user's data, which must have
            // been updated by the time this runs, or the join ends in the error below.
            const Entry entry = getActiveUserBattleEntry(battleId);
            if (!entry) throw Exception("User not in battle");
            return *entry;
        });
} catch (const Exception&) {
    return Promise<BattleUserData::BattleEntry>::rejected(std::current_exception());
}

// A refusal by the server resolves to false, while having no active entry rejects the promise.
Promise<bool> BattleService::cancelEvent(const std::string& battleId) {
    if (!getActiveUserBattleEntry(battleId)) return rejectedWith<bool>("User not in battle");
    return runCommand(CancelBattleCommand({battleId})).then(*this, [](const BattleRefusal& answer) {
        return !answer.exception;
    });
}

// Returns a copy, so changing it does not change the user's data. An empty result means that there
// is no active entry.
BattleService::Entry BattleService::getActiveUserBattleEntry(const std::string& battleId) const {
    const auto* const entry = currentUser()->battleUserData->activeEntries.find(battleId);
    return entry ? Entry(*entry) : std::nullopt;
}

BattleService::Entry BattleService::getCompletedUserBattleEntry(const std::string& battleId) const {
    const auto* const entry =
        firstWhere(currentUser()->battleUserData->completedEntries, &BattleUserData::BattleEntry::battleId, battleId);
    return entry ? Entry(*entry) : std::nullopt;
}

BattleService::Entry BattleService::getUserBattleEntry(const std::string& battleId) const {
    // An active entry wins over a completed one for the same battle.
    const Entry active = getActiveUserBattleEntry(battleId);
    return active ? active : getCompletedUserBattleEntry(battleId);
}

std::optional<std::string> BattleService::getBattleMatchId(const std::string& battleId) const {
    const Entry entry = getUserBattleEntry(battleId);
    // The ID stored in the entry comes first. Only without it is the active match's token looked
    // up, and with neither the result is empty.
    if (entry && !entry->battleMatchId.empty()) return entry->battleMatchId;
    if (!entry || !entry->activeMatch) return std::nullopt;
    return service<MatchServiceApi>().getMatchIdByToken(entry->activeMatch->matchToken);
}

bool BattleService::isUserEliminated(const std::string& battleId,
                                     const std::optional<BattleUserData::ActiveMatchData>& activeMatch) const {
    // Having no active match counts as eliminated, whatever the set says.
    return !activeMatch || eliminatedBattleIds.contains(battleId);
}

// ---- prizes ----

Promise<std::shared_ptr<BattleRewardGrant>> BattleService::generateBattleRewardGrant(const std::string& battleId) {
    return runCommand(GenerateBattleRewardGrantCommand({battleId}))
        .then(*this, [](const GenerateBattleRewardGrantResult& answer) {
            service<RewardServiceApi>().addUserReward(answer.rewardToClaim);
            return answer.rewardToClaim;
        });
}

// The first grant with the ID decides. If a bag is asked for and that grant has none to claim, the
// result is null and later grants are not looked at.
std::shared_ptr<BattleRewardGrant> BattleService::getPendingRewardGrant(std::int64_t rewardDefnId,
                                                                        bool checkForBag) const {
    for (const auto& grant : service<RewardServiceApi>().getGrants<BattleRewardGrant>(GrantReason::battleComplete)) {
        const BattleRewardDefn& prize = grant->battleRewardDefn;
        if (prize.id == rewardDefnId) return !checkForBag || prize.hasMysteryBagToClaim() ? grant : nullptr;
    }
    return nullptr;
}

// Each match overwrites the one before, so the last in list order wins: of three entries where the
// second and third have pending grants, the third is returned. Entries with reward ID 0 are passed
// over, and the result is empty if none is left.
BattleService::Entry BattleService::getNextBattleStandingsToDisplay() const {
    Entry latest;
    for (const auto& entry : currentUser()->battleUserData->completedEntries)
        if (entry.rewardDefnId != 0 && getPendingRewardGrant(entry.rewardDefnId, false)) latest = entry;
    return latest;
}
