/*
 * Turns reward definitions into what a user gets and writes it to his balances and inventory. draw
 * copies the fixed amounts and rolls the cases, handOver books the outcome and then raises
 * RewardPaid, and pay does both in a row. A grant waits in rewardsToClaim until claim takes it out
 * and pays it; for a case, grantCase draws beforehand and keeps the outcome in DrawnCases, where
 * contentsOf finds it. Cards are weighed against the inventory, so a draw comes before its own
 * hand-over.
 */
#include "server/features/Rewards.h"

#include <algorithm>
#include <climits>

#include "engine/base/OrderedMap.h"
#include "engine/base/Random.h"
#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/WantedItems.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Population.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"

namespace server {

namespace {

struct GrantCounter {
    static constexpr const char* kind = "grantCounter";
    std::string id;
    std::int64_t last = 0;

    static void describe(TypeDescription<GrantCounter>& type) {
        type.field("id", &GrantCounter::id).field("last", &GrantCounter::last);
    }
};

// What his granted cases hold, until he claims them.
struct DrawnCases {
    static constexpr const char* kind = "drawnCases";
    std::string id;
    std::vector<ClaimedRewardGrant> waiting;
    // One prize at a time: the next granted case overwrites it, and payMysteryPrize clears it
    // before paying.
    std::string prizeId;
    int prizeTour = 0;

    static void describe(TypeDescription<DrawnCases>& type) {
        type.field("id", &DrawnCases::id)
            .field("waiting", &DrawnCases::waiting)
            .field("prizeId", &DrawnCases::prizeId)
            .field("prizeTour", &DrawnCases::prizeTour);
    }
};

std::int64_t* balanceOf(GlobalProgress& progress, CurrencyType currency) {
    switch (currency) {
        case CurrencyType::Premium:
            return &progress.premium;
        case CurrencyType::Virtual:
            return &progress.virtualCoins;
        case CurrencyType::Tickets:
            return &progress.tickets;
        case CurrencyType::TicketsH2H:
            return &progress.ticketsH2H;
        case CurrencyType::TicketsBattle:
            return &progress.ticketsBattle;
        case CurrencyType::TicketsTournament:
            return &progress.ticketsTournament;
        case CurrencyType::CheckpointChallengeToken:
            return &progress.checkpointChallengeToken;
        default:
            return nullptr;
    }
}

template<class K, class T>
T& entryOf(OrderedMap<K, std::shared_ptr<T>>& entries, const K& key, K T::* id) {
    std::shared_ptr<T>& entry = entries[key];
    if (!entry) (*(entry = std::make_shared<T>())).*id = key;
    return *entry;
}

// A case that is being opened: adds what the dice give to what is paid.
class Opening {
public:
    // Adds to won without clearing it, so several cases of one reward pile up in the same record.
    // Tour 0 stands for the user's highest tour.
    Opening(Transaction& tx, const User& user, CaseKind kind, RewardedItem& won)
        : global(tx.catalogue().global()),
          rules(tx.catalogue().data<CasesData>()),
          random(tx.random()),
          user(user),
          won(won),
          tour(kind.tour ? kind.tour : highestTour(user)),
          contents(rules.cases.at(kind.type)),
          item(*global.rewards.at(Catalogue::caseId({kind.type, tour}))) {}

    void roll() {
        // The upper bound is exclusive, hence the + 1 that lets the maximum itself come up.
        won.virtualCoins += random.range(item.metadata.virtualRange->min, item.metadata.virtualRange->max + 1);
        won.premium += contents.cash;
        for (const auto& [rarity, count] : contents.cards) {
            for (int card = 0; card < count; ++card) addCard(rarity);
        }
        // bonusCards throws dice, so it runs once, as the loop's start value, and not in the
        // condition.
        for (int card = bonusCards(); card > 0; --card) addCard(CardType::common);
        if (hits(contents.ballPct)) addCueBalls();
        if (hits(contents.tablePct)) addShards();
        if (hits(contents.bonusPct)) addBonusPoints();
    }

    void addCard(CardType rarity) {
        std::vector<std::string> found;
        for (const auto& [id, levels] : global.cueProgressionConfig) {
            if (levels[0]->cardType == rarity && levels[0]->metadata.foundInTour <= tour) found.push_back(id);
        }
        // With no candidate the next lower rarity is tried, down to common, which has nothing
        // below it: each tour needs a common cue. The cast relies on rarities being numbered
        // without gaps.
        if (found.empty() && rarity > CardType::common)
            return addCard(static_cast<CardType>(static_cast<int>(rarity) - 1));
        // Cards drawn earlier into won aren't in the inventory yet, so they are held against the
        // want here. If 5 cards of a cue are wanted and 5 are already in won, that cue drops out,
        // unless no candidate is of use.
        keepUseful(found, [&](const std::string& id) {
            const CueCardPack* const drawn = firstWhere(won.cueCardPacks, &CueCardPack::cue, id);
            return wantedCards(global, *user.inventory, id) > (drawn ? drawn->count : 0);
        });
        // Newest means last in the order of cueProgressionConfig: of five useful candidates the
        // first three go. With two or fewer the dice aren't thrown.
        if (found.size() > 2 && hits(rules.newestCuesPct)) found.erase(found.begin(), found.end() - 2);
        const std::string id = pickOne(random, found);
        CueCardPack* const pack = firstWhere(won.cueCardPacks, &CueCardPack::cue, id);
        (pack ? *pack : won.cueCardPacks.emplace_back(CueCardPack{id, 0})).addCount(1);
    }

private:
    bool hits(int percent) { return random.range(0, 100) < percent; }

    // His division's share on top. What is left of a card is the chance of one.
    int bonusCards() {
        const auto& league = user.leagueUserData->currentLeague;
        const auto division =
            firstWhere(global.leagueDivisions, &LeagueDivisionDefn::id, league ? league->divisionId : 0);
        // 30 cards at 15 percent make 450 hundredths: 4 cards for certain and a 50 percent chance
        // of a fifth.
        const int hundredths = division ? sumOf(contents.cards, std::identity()) * division->bonusCardPrct : 0;
        return hundredths / 100 + (hundredths > 0 && hits(hundredths % 100));
    }

    void addCueBalls() {
        std::vector<std::string> sold;
        for (const auto& [id, ball] : global.cueBallProgressionConfig) {
            if (ball->refillType == RefillType::refillable) sold.push_back(id);
        }
        won.cueBallCardPacks.push_back({pickOne(random, sold), contents.pieces});
    }

    // The pack names no table, as bonus points belong to none; addToInventory must therefore look
    // at the bonus type before it looks up a table.
    void addBonusPoints() {
        std::vector<TableBonusType> found = {TableBonusType::pocket, TableBonusType::felt, TableBonusType::bumper};
        keepUseful(found, [&](TableBonusType type) { return wantedPoints(global, *user.inventory, type) > 0; });
        won.tablePacks.push_back({"", std::nullopt, pickOne(random, found), 0, contents.pieces});
    }

    // Unlike cards and bonus points, shards have no fallback: when none are wanted, the case holds
    // nothing in their place.
    void addShards() {
        const std::vector<TablePack> wanted = wantedShards(global, *user.inventory, tour, contents.pieces);
        if (!wanted.empty()) won.tablePacks.push_back(pickOne(random, wanted));
    }

    // Members are initialised in this order, whatever the constructor's list says: contents reads
    // rules, and item reads global and tour, so these have to stay above them.
    const GlobalGameData& global;
    const CasesData& rules;
    Random& random;
    const User& user;
    RewardedItem& won;
    const int tour;
    const CasesData::Case& contents;
    const RewardItem& item;
};

InventoryTable& tableOf(Inventory& inventory, const GlobalGameData& global, const std::string& id) {
    InventoryTable& table = entryOf(inventory.tables, id, &InventoryTable::tableId);
    listParts(table, global);
    return table;
}

// It gets the index 0, and those that were used since its last match move back by one.
void noteAsLastUsed(Inventory& inventory, InventoryCueBall& used) {
    // Take indices 0, 1 and 2, with the ball at 1 used again: 0 becomes 1, the used one goes to 0,
    // and 2 stays. A ball without an index counts as behind the others, so each ball that has one
    // moves back.
    const int formerIndex = used.lastUsedIndex.value_or(INT_MAX);
    for (const auto& [id, ball] : inventory.cueBalls) {
        if (ball->lastUsedIndex && *ball->lastUsedIndex < formerIndex) ++*ball->lastUsedIndex;
    }
    used.lastUsedIndex = 0;
}

void addToBalances(User& user, const RewardedItem& won) {
    GlobalProgress& progress = *user.globalProgress;
    progress.virtualCoins += won.virtualCoins;
    progress.premium += won.premium;
    progress.tickets += won.tickets;
    progress.ticketMax += won.ticketCapacity;
    progress.ticketsH2H += won.ticketsH2H;
    progress.ticketsBattle += won.ticketsBattle;
    progress.ticketsTournament += won.ticketsTournament;
    progress.checkpointChallengeToken += won.checkpointChallengeToken;
    user.luckyShotUserData->paidShotsRemaining += won.luckyShots;
}

// Leaves balances and inventory to handOver. The cases of one reward go into one record, so a
// later case sees the cards of an earlier one. CaseOpened is raised here, so a case from grantCase
// reports it when granted, not when claimed.
RewardedItem draw(Transaction& tx, User& user, const RewardItem& item) {
    RewardedItem won = amountsOf(item);
    won.cueBallCardPacks = instanceOf(item).cueBallCardPacks;
    for (const std::string& packId : item.tablePackIds) {
        const auto [id, count] = contentsOfPack(packId);
        won.tablePacks.push_back({id, std::nullopt, std::nullopt, 1, count});
    }
    for (const std::string& caseId : item.cuePackIds) {
        const CaseKind kind = need(tx.catalogue().findCase(caseId));
        Opening(tx, user, kind, won).roll();
        tx.raise(CaseOpened{user, kind.type});
    }
    return won;
}

// Both records are written before RewardPaid is raised, so listeners see the user as already paid.
// The event carries the definition, not what was drawn: the season reads its points from there.
RewardedItem handOver(Transaction& tx, User& user, const RewardItem& item, RewardedItem won) {
    addToBalances(user, won);
    addToInventory(*user.inventory, tx.catalogue().global(), won);
    tx.raise(RewardPaid{user, item});
    return won;
}

RewardedItem contentsOf(Transaction& tx, User& user, const RewardGrant& grant) {
    DrawnCases* const drawn = grant.reason == GrantReason::mysteryBox ? tx.find<DrawnCases>(user.id) : nullptr;
    const auto* const known = drawn ? firstWhere(drawn->waiting, &ClaimedRewardGrant::grantId, grant.grantId) : nullptr;
    if (!known) return draw(tx, user, grant.rewardItem);
    // A copy, because known points into the list that the next line shrinks.
    const RewardedItem won = known->rewardedItem;
    std::erase_if(drawn->waiting, [&](const ClaimedRewardGrant& one) { return one.grantId == grant.grantId; });
    return won;
}

ClaimGlobalRewardGrantsResult claimGrants(Transaction& tx, const ClaimGlobalRewardGrantsParams& asked) {
    ClaimGlobalRewardGrantsResult result;
    User& user = tx.user();
    for (const std::int64_t id : asked.grantIds) {
        // Ids that aren't waiting are passed over without an error. An id sent twice is paid once,
        // since claim has removed the grant by the second round.
        const std::shared_ptr<RewardGrant> grant = firstWhere(user.rewards->rewardsToClaim, &RewardGrant::grantId, id);
        if (grant) result.claimedRewardGrants.push_back({id, claim(tx, user, grant)});
    }
    return result;
}

}  // namespace

int highestTour(const User& user) {
    int highest = 1;
    for (const TourType type : {TourType::eightball, TourType::fastbreak}) {
        for (const auto& [number, entry] : user.h2hUserData->getTour(type).entries) {
            if (entry.unlocked) highest = std::max(highest, number);
        }
    }
    return highest;
}

// In an enabled school, a feature is closed while some tier of the user's group that unlocks it is
// neither completed nor skipped. One that no tier names is open; one named by two tiers needs both
// behind him.
bool isUnlocked(Transaction& tx, const User& user, CueSchoolUnlock feature) {
    const CueSchoolUserData& school = *user.cueSchool;
    if (!school.enabled || !school.group) return true;
    return std::ranges::none_of(tx.catalogue().global().cueSchoolGroups.at(*school.group),
                                [&](const std::shared_ptr<CueSchoolItem>& tier) {
                                    return holds(tier->unlocks, feature) && !holds(school.completedItemIds, tier->id) &&
                                           !holds(school.skippedItemIds, tier->id);
                                });
}

bool canAfford(const User& user, CurrencyType currency, std::int64_t amount) {
    const std::int64_t* const balance = balanceOf(*user.globalProgress, currency);
    // A negative amount is turned down, as charging it would raise the balance; the whole balance
    // may be spent.
    return balance && amount >= 0 && amount <= *balance;
}

void charge(User& user, CurrencyType currency, std::int64_t amount) {
    // Comes first: it also keeps a currency without a balance from reaching the dereference below.
    require(canAfford(user, currency, amount), "NOT_ENOUGH_CURRENCY");
    *balanceOf(*user.globalProgress, currency) -= amount;
}

void refund(User& user, CurrencyType currency, std::int64_t amount) {
    need(balanceOf(*user.globalProgress, currency)) += amount;
}

void listParts(InventoryTable& table, const GlobalGameData& global) {
    for (const auto& part : global.tableParts) {
        if (part->tableId != table.tableId) continue;
        auto& levels = table.tableParts[part->tablePartType].levels;
        // Level n sits at index n - 1, which holds as long as the content lists a part's levels in
        // rising order. With two levels there, level 3 is appended and level 2 skipped, so a
        // repeated call adds nothing and existing shards stay.
        if (part->level > std::ssize(levels)) levels.emplace_back().level = part->level;
    }
}

// The two records call them the same.
RewardedItem amountsOf(const RewardItem& item) { return fromJson<RewardedItem>(toJson(item)); }

void addToInventory(Inventory& inventory, const GlobalGameData& global, const RewardedItem& won) {
    for (const CueCardPack& pack : won.cueCardPacks)
        entryOf(inventory.cues, pack.cue, &InventoryCue::cueId).upgradePoints += pack.count;
    for (const CueBallCardPack& pack : won.cueBallCardPacks)
        entryOf(inventory.cueBalls, pack.cueBall, &InventoryCueBall::cueBallId).quantity += pack.count;
    for (const TablePack& pack : won.tablePacks) {
        if (pack.tableBonusType) {
            need(inventory.tableBonuses, *pack.tableBonusType).upgradePoints += pack.count;
        } else if (InventoryTable& table = tableOf(inventory, global, pack.table); pack.tablePartType) {
            table.tableParts[*pack.tablePartType].levels.at(pack.tablePartLevel - 1).tablePartShards += pack.count;
        } else {
            table.tableShards += pack.count;
        }
    }
}

RewardedItem pay(Transaction& tx, User& user, const RewardItem& item) {
    return handOver(tx, user, item, draw(tx, user, item));
}

RewardedItem pay(Transaction& tx, User& user, const Prize& prize) {
    return pay(tx, user, tx.catalogue().rewardOf(prize, highestTour(user)));
}

// Raises no RewardPaid and leaves the balances alone, so cards paid this way bring no season
// points.
RewardedItem payCueCards(Transaction& tx, User& user, std::vector<CueCardPack> cards) {
    RewardedItem won;
    won.cueCardPacks = std::move(cards);
    addToInventory(*user.inventory, tx.catalogue().global(), won);
    return won;
}

bool useUpCueBall(Transaction& tx, User& user, const std::string& cueBallId) {
    const auto* const owned = user.inventory->cueBalls.find(cueBallId);
    if (!owned || (*owned)->quantity < 1) return false;
    if (need(tx.catalogue().global().cueBallProgressionConfig, cueBallId).refillType == RefillType::unlimited)
        return false;
    // At least one was there, so the count can't fall below 0. At 0 the entry and the bags' choice
    // stay until putAwayEmptyCueBall.
    --(*owned)->quantity;
    noteAsLastUsed(*user.inventory, **owned);
    tx.raise(CueBallUsed{user});
    return true;
}

void putAwayEmptyCueBall(User& user) {
    for (InventoryBag& bag : user.inventory->bags) {
        if (need(user.inventory->cueBalls, bag.selectedCueBallId).quantity < 1)
            bag.selectedCueBallId = InventoryCueBall::DEFAULT_CUEBALLID;
    }
}

RewardedItem claim(Transaction& tx, User& user, std::shared_ptr<RewardGrant> grant) {
    // Gone from the list before anything is paid, so what the payment raises can't find it there.
    // The pointer taken by value keeps the grant alive for the lines below.
    std::erase(user.rewards->rewardsToClaim, grant);
    const RewardedItem won = handOver(tx, user, grant->rewardItem, contentsOf(tx, user, *grant));
    tx.raise(GrantClaimed{user, *grant});
    return won;
}

void addGrant(Transaction& tx, User& user, const std::shared_ptr<RewardGrant>& grant, GrantReason reason,
              RewardItem item) {
    grant->grantId = ++tx.open<GrantCounter>(user.id).last;
    grant->grantTime = tx.now();
    grant->reason = reason;
    grant->rewardItem = std::move(item);
    user.rewards->rewardsToClaim.push_back(grant);
}

std::shared_ptr<RewardGrant> grantCase(Transaction& tx, User& user, CaseKind kind) {
    const auto grant = std::make_shared<MysteryBoxRewardGrant>();
    // Has to come before the rest, as the prize id and the waiting entry use the grant's new id.
    addGrant(tx, user, grant, GrantReason::mysteryBox, tx.catalogue().reward(Catalogue::caseId(kind), 0));
    RewardedItem won = draw(tx, user, grant->rewardItem);
    grant->numberOfRewards = won.getNumberOfRewards();  // without the video that is offered beside them
    DrawnCases& drawn = tx.open<DrawnCases>(user.id);
    won.mysteryRewardId = drawn.prizeId = "prize." + std::to_string(grant->grantId);
    drawn.prizeTour = kind.tour;
    drawn.waiting.push_back({grant->grantId, won});
    return grant;
}

std::optional<RewardedItem> payMysteryPrize(Transaction& tx, User& user, const std::string& mysteryRewardId,
                                            int cards) {
    DrawnCases* const drawn = tx.find<DrawnCases>(user.id);
    if (!drawn || drawn->prizeId.empty() || drawn->prizeId != mysteryRewardId) return {};
    // Cleared before the payment, so the same id brings nothing a second time.
    drawn->prizeId.clear();
    RewardedItem won;
    // Opening serves just to choose a cue here: addCard uses the tour but not the case's contents,
    // so the bag type has no say in the choice. The one card in won is dropped, and the full
    // number is paid for its cue.
    Opening(tx, user, {BagType::free, drawn->prizeTour}, won).addCard(CardType::common);
    return payCueCards(tx, user, {{won.cueCardPacks.front().cue, cards}});
}

bool putCaseInSlot(Transaction& tx, User& user, BagType type, int tour) {
    const CasesData& rules = tx.catalogue().data<CasesData>();
    std::vector<MysteryBoxEntry>& slots = user.mysteryBoxUserData->entries;
    int slot = 0;
    while (firstWhere(slots, &MysteryBoxEntry::slotIndex, slot)) ++slot;
    if (slot >= rules.slots) return false;
    // Counts the case's own cards, without the league's bonus cards that opening may add.
    const int cards = sumOf(rules.cases.at(type).cards, std::identity());
    const Instant past = tx.now() - Duration::fromDays(1);  // with a time ahead it would count as unlocking
    // The entries stay sorted by slot index: each lower index is taken, so the position equals the
    // slot. With 0, 1 and 3 in use, slot 2 goes in before 3.
    slots.insert(slots.begin() + slot, {Catalogue::caseId({type, tour}), past, true, slot, type, tour, cards, false});
    return true;
}

void addRewards(Routes& routes) { routes.command<ClaimGlobalRewardGrantsCommand>(claimGrants); }

}  // namespace server
