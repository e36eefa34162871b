// A player's way through a battle: entering and paying, the staging room, and the prize when he is out or through.
#include "engine/types/TypeDescription.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/RecordHelpers.h"
#include "server/battles/Field.h"
#include "server/catalogue/Population.h"
#include "server/core/Routes.h"
#include "server/features/Chat.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"
#include "server/features/Rewards.h"
#include "server/features/Store.h"

namespace server {

namespace {

using Entry = BattleUserData::BattleEntry;
using Row = BattleStageLeaderboard::Row;

// The newest ones that stay in any case. The list can be longer, as older entries stay while their
// prizes wait.
constexpr std::size_t completedEntriesKept = 10;
// At a tick of 2 seconds, this makes one remark every 12 seconds.
constexpr int ticksBetweenRemarks = 6;

// Who has entered a battle that hasn't begun.
struct BattleRoom {
    static constexpr const char* kind = "battleRoom";
    std::string id;  // of the battle
    std::vector<BattleEntrant> entrants;
    int ticks = 0;
    // Unset until the first player enters, which sets the ticks going.
    std::optional<Instant> due;

    static void describe(TypeDescription<BattleRoom>& type) {
        type.field("id", &BattleRoom::id)
            .field("entrants", &BattleRoom::entrants)
            .field("ticks", &BattleRoom::ticks)
            .field("due", &BattleRoom::due);
    }
};

int fieldSize(const Transaction& tx) { return tx.catalogue().data<EventsData>().maxParticipants; }

// Null for a missing user as well as for one without an entry, so callers need a single check for
// both.
Entry* activeEntryOf(User* user, const Battle& battle) {
    return user ? user->battleUserData->activeEntries.find(battle.id) : nullptr;
}

// The entry must exist, which the callers check first. The match goes before the entry, because
// its id is read from there.
void endEntry(User& user, const Battle& battle) {
    user.matchUserData->activeMatches.erase(activeEntryOf(&user, battle)->battleMatchId);
    user.battleUserData->activeEntries.erase(battle.id);
    putAwayEmptyCueBall(user);
}

// ---- getting in ----

// The division's fee, a ticket, or a token that he has bought.
float takeFee(Transaction& tx, User& user, const JoinBattleParams& asked) {
    // Paid entries were bought beforehand and are kept as a list of their prices. The price of the
    // token used is returned, so that a refund can put the same one back.
    if (asked.currencyType == CurrencyType::RealMoney) {
        std::vector<float>& tokens = user.battleUserData->realMoneyTokens;
        require(!tokens.empty(), "NOT_ENOUGH_CURRENCY");
        const float price = tokens.back();
        tokens.pop_back();
        return price;
    }
    const bool isTicket = asked.currencyType == CurrencyType::TicketsBattle;
    // Refuses other currencies before anything is charged.
    require(isTicket || asked.currencyType == CurrencyType::Virtual, "INVALID_REQUEST");
    const int fee = isTicket ? 1 : eventDivision(tx.catalogue(), asked.division).fee;
    charge(user, asked.currencyType, fee);
    return static_cast<float>(fee);
}

BattleRefusal join(Transaction& tx, const JoinBattleParams& asked) {
    User& user = tx.user();
    const Battle battle = Battle::of(tx.catalogue(), asked.battleId);
    require(isUnlocked(tx, user, CueSchoolUnlock::Battles), "FEATURE_LOCKED");
    require(tx.now() < battle.start, "BATTLE_ALREADY_STARTED");
    require(tx.now() >= battle.opens(), "BATTLE_NOT_OPEN");
    // One entry for each battle, whatever the division.
    require(!activeEntryOf(&user, battle), "ALREADY_ENTERED");
    require(eventDivision(tx.catalogue(), asked.division).type <= highestDivision(tx.catalogue(), user),
            "DIVISION_NOT_REACHED");
    BattleRoom& room = tx.open<BattleRoom>(battle.id);
    // The fee is taken while the entrant is being put together, so if paying is refused, nobody is
    // added. What he paid and in which currency is kept with him for a refund.
    room.entrants.push_back({user.id, asked.division, asked.currencyType, takeFee(tx, user, asked)});
    // Later entrants leave the time of the next tick as it is.
    if (!room.due) room.due = tx.now();
    Entry& entry = user.battleUserData->activeEntries[battle.id];
    entry.battleId = battle.id;
    entry.division = asked.division;
    entry.startTime = battle.start;
    return {};
}

BattleRefusal cancel(Transaction& tx, const BattleIdParams& asked) {
    const Battle battle = Battle::of(tx.catalogue(), asked.battleId);
    require(tx.now() < battle.start, "CANT_CANCEL");
    std::vector<BattleEntrant>& entrants = need(tx.find<BattleRoom>(battle.id), "CANT_CANCEL").entrants;
    // The refund comes before the removal, because it reads the entrant through a reference into
    // this very list. Somebody who isn't in the list is refused here.
    refundBattleEntry(tx, battle, need(firstWhere(entrants, &BattleEntrant::userId, tx.userId()), "CANT_CANCEL"));
    std::erase_if(entrants, [&](const BattleEntrant& entrant) { return entrant.userId == tx.userId(); });
    return {};
}

void keepToken(Transaction&, const ItemPurchased& event) {
    keepPaidEntry(event, "store.battleToken.cost_", event.user.battleUserData->realMoneyTokens);
}

// ---- the staging room ----

void answerChat(Transaction& tx, const ChatChannelAsked& asked) {
    // What follows the prefix is the battle's id. An active entry opens the channel, and it lasts
    // until the player is settled or refunded, so he can write during the battle too. For other
    // channels the right stays as it was.
    const std::string_view prefix = Battle::chatPrefix;
    if (asked.channelId.starts_with(prefix) &&
        tx.user().battleUserData->activeEntries.contains(asked.channelId.substr(prefix.size())))
        asked.right = ChatRight::text;
}

// The computer players come one by one while the doors are open.
void tellPlayerCounts(Transaction& tx, const Battle& battle, const BattleRoom& room) {
    // The part of the joining time that will have passed at the next tick. Looking one tick ahead
    // lets the count get full by the last message before the start.
    const double share =
        (tx.now() + battleTick - battle.opens()).totalSeconds() / (battle.start - battle.opens()).totalSeconds();
    for (const BattleEntrant& entrant : room.entrants) {
        const int persons =
            static_cast<int>(std::ranges::count(room.entrants, entrant.division, &BattleEntrant::division));
        BattlePlayerCountUpdatedMessage message;
        message.battleId = battle.id;
        // Computer players fill what the persons leave free: with 10 persons in a field of 50,
        // half of the time gives 10 + 20 = 30. If there are more persons than one field holds,
        // none are added and the persons alone are counted.
        message.playerCount = persons + static_cast<int>(std::min(share, 1.0) * std::max(fieldSize(tx) - persons, 0));
        tx.send(entrant.userId, battleTopic, message);
    }
}

void makeRemark(Transaction& tx, const Battle& battle, const BattleRoom& room) {
    const std::vector<std::string>& remarks = battle.data.smallTalk;
    // The channel is shared by all divisions of the battle, so the first entrant's division
    // decides who speaks.
    const DivisionType division = room.entrants.front().division;
    const std::vector<Rival> rivals =
        rivalsOf(tx.catalogue(), division, rivalsIdOf(battle, division), fieldSize(tx) / 2);
    if (remarks.empty() || rivals.empty()) return;
    // The battle's id chooses where the talk begins, and each remark moves on by one, starting
    // over at the end. `tick` has already raised `ticks`, but 1, 7 and 13 still divide to 0, 1 and
    // 2.
    const std::string& remark = remarks[(seedOf(battle.id) + room.ticks / ticksBetweenRemarks) % remarks.size()];
    postToChat(tx, battle.chatChannelId(), pickOne(tx.random(), rivals).id, ChatMessage(remark));
}

void createGroups(Transaction& tx, const Battle& battle, const BattleRoom& room) {
    OrderedMap<DivisionType, std::vector<BattleEntrant>> groups;
    for (const BattleEntrant& entrant : room.entrants) {
        // Passes over entrants whose user or active entry no longer exists.
        if (!activeEntryOf(tx.findUser(entrant.userId), battle)) continue;
        std::vector<BattleEntrant>& group = groups[entrant.division];
        group.push_back(entrant);
        // A full group is played at once, and `exchange` leaves an empty one for those who follow.
        // With fields of 50, 120 entrants of a division get two full fields and one that begins
        // with 20.
        if (std::ssize(group) == fieldSize(tx)) openBattleField(tx, battle, std::exchange(group, {}));
    }
    for (const auto& [division, group] : groups)
        if (!group.empty()) openBattleField(tx, battle, group);
}

void tick(Transaction& tx, BattleRoom& room) {
    const Battle battle = Battle::of(tx.catalogue(), room.id);
    // The room has served its purpose once its fields are open. It must not be touched after its
    // removal.
    if (tx.now() >= battle.start) {
        createGroups(tx, battle, room);
        return tx.remove(room);
    }
    // Never later than the start, so that the groups are made on time. It is set before the return
    // for an empty room, which would otherwise get no further tick and not be removed.
    room.due = std::min(tx.now() + battleTick, battle.start);
    if (room.entrants.empty()) return;  // whoever enters next hears the talk go on
    tellPlayerCounts(tx, battle, room);
    if (room.ticks++ % ticksBetweenRemarks == 0) makeRemark(tx, battle, room);
}

// ---- the prize ----

// An entry stays for as long as its prize waits.
void keepAmongCompleted(User& user, const Entry& entry) {
    std::vector<Entry>& completed = user.battleUserData->completedEntries;
    completed.push_back(entry);
    if (completed.size() <= completedEntriesKept) return;
    // A prize is done with when its grant no longer waits among the rewards to claim.
    const auto isDoneWith = [&](const Entry& old) {
        return !firstWhere(user.rewards->rewardsToClaim, &RewardGrant::grantId, old.rewardDefnId);
    };
    // The first of the ten that stay; just the entries before it are looked at. Of 12 entries the
    // two oldest are, and if the prize of one still waits, 11 remain. The return above keeps this
    // from going before the beginning.
    const auto oldest = completed.end() - completedEntriesKept;
    completed.erase(std::remove_if(completed.begin(), oldest, isDoneWith), oldest);
}

// None once it is claimed.
GenerateBattleRewardGrantResult grantOfEntry(Transaction& tx, const BattleIdParams& asked) {
    for (const auto& waiting : tx.user().rewards->rewardsToClaim) {
        // The rewards to claim are of several kinds; the cast gives null for those that aren't
        // from a battle.
        const auto grant = std::dynamic_pointer_cast<BattleRewardGrant>(waiting);
        if (grant && grant->battleRewardDefn.battleId == asked.battleId) return {grant};
    }
    return {};
}

}  // namespace

// False if the user or his entry is gone, and then nothing is paid back. As the entry ends here, a
// second call for the same one has no effect.
bool refundBattleEntry(Transaction& tx, const Battle& battle, const BattleEntrant& entrant) {
    User* const user = tx.findUser(entrant.userId);
    if (!activeEntryOf(user, battle)) return false;
    endEntry(*user, battle);
    // A paid entry comes back as a token with its old price, which `takeFee` accepts again, and
    // not as money.
    if (entrant.paidIn == CurrencyType::RealMoney)
        user->battleUserData->realMoneyTokens.push_back(entrant.paid);
    else
        refund(*user, entrant.paidIn, static_cast<std::int64_t>(entrant.paid));
    return true;
}

void settleBattleEntry(Transaction& tx, const Battle& battle, const BattleField& field, const std::string& userId) {
    User* const user = tx.findUser(userId);
    if (!activeEntryOf(user, battle)) return;
    // The last stage that the field has played decides the place. It needs at least one result, a
    // row for the user and a rank in that row.
    const std::vector<Row>& rows = field.results.back().rows;
    const Row& place = need(firstWhere(rows, &Row::userId, userId));
    // A copy, since `endEntry` erases the active one before this goes among the completed.
    Entry entry = *activeEntryOf(user, battle);
    entry.activeMatch.reset();
    entry.rank = *place.rank;
    entry.reachedFinalRound = field.stage + 1 == battle.stageCount();

    const RankPrize prize = prizeOfRank(tx.catalogue(), field.division, entry.rank);
    const auto grant = std::make_shared<BattleRewardGrant>();
    if (battle.data.config.crvcPointsEnabled) grant->corvaneCupStats = CorvaneCupStats();
    // The event carries a pointer to the cup's figures inside the grant, or null if the battle has
    // none, so the grant must exist before the event is raised.
    tx.raise(RankedEventFinished{*user, GameType::BATTLE, battle.id, battle.data.config.name, "",
                                 battle.times(field.stage).ranked, field.division, entry.rank, fieldSize(tx),
                                 place.points, static_cast<float>(battle.stageCount()),
                                 grant->corvaneCupStats ? &*grant->corvaneCupStats : nullptr});
    // The grant's id is read only after this call, for the reward's definition and for the entry.
    addGrant(tx, *user, grant, GrantReason::battleComplete, prize.item);
    // The first row's player is named just when the field got to the last stage; otherwise the
    // name stays empty.
    grant->battleRewardDefn = {
        grant->grantId,          battle.id, entry.reachedFinalRound ? rows.front().userId : "", entry.rank,
        entry.reachedFinalRound, prize.bag};
    // Ties the entry to its grant: `keepAmongCompleted` looks for this id to see whether the prize
    // still waits.
    entry.rewardDefnId = grant->grantId;

    addToBattleCareer(tx, *user, battle, field, entry.rank, prize.item.virtualCoins);
    endEntry(*user, battle);
    keepAmongCompleted(*user, entry);
}

void addBattleEntries(Routes& routes) {
    routes.command<JoinBattleCommand>(join);
    routes.command<CancelBattleCommand>(cancel);
    routes.command<GenerateBattleRewardGrantCommand>(grantOfEntry);
    routes.on<ItemPurchased>(keepToken);
    routes.on<ChatChannelAsked>(answerChat);
    routes.due<BattleRoom>(tick);
}

}  // namespace server
