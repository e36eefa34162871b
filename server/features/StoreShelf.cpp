/*
 * Builds the store's shelf for one user and keeps the records it depends on. When a user is
 * loaded, catchUp brings his offers, his endless chain and his daily cues up to date; shelfOf then
 * turns that state and the catalogue into items, so it relies on catchUp having run. A purchase
 * asks mayBuy first and reports to notePurchase, which moves the same state on. Purchases for
 * money go through productOf and redeemOrder instead of the shelf. The topic sends the shelf along
 * with the moment at which it next changes.
 */
#include "server/features/StoreShelf.h"

#include "game/features/rewards/api/WantedItems.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "server/catalogue/Population.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"

namespace server {

namespace {

using ItemInfo = StoreItemDefn::MetaData::ItemInfo;
using OfferState = Store::OfferState;
using Chain = UserEndlessOffers::EndlessOfferEntry;

constexpr const char *starterId = "store.offer.starter", *newVenueId = "store.offer.newVenue";
constexpr const char* dailyDealId = "store.offer.dailyDeal";

// Read from the catalogue and the same for all players; what a single user has made of it lies in
// his Store and his Customer.
struct OffersData {
    static constexpr const char* file = "offers";
    struct DailyDeal {
        Schedule schedule;
        int percentOff = 0;
        std::vector<std::string> storeItemIds;  // one a day, in turn

        static void describe(TypeDescription<DailyDeal>& type) {
            type.field("schedule", &DailyDeal::schedule)
                .field("percentOff", &DailyDeal::percentOff)
                .field("storeItemIds", &DailyDeal::storeItemIds);
        }
    };
    struct Cards {
        CardType cardType{};
        int count = 0;
        Prize price;

        static void describe(TypeDescription<Cards>& type) {
            type.field("cardType", &Cards::cardType).field("count", &Cards::count).field("price", &Cards::price);
        }
    };
    // Each entry of `cards` is one slot on the shelf. The limit applies to a card type, since
    // purchases are counted by type.
    struct DailyCues {
        Schedule schedule;
        int purchaseLimit = 0;
        std::vector<Cards> cards;

        static void describe(TypeDescription<DailyCues>& type) {
            type.field("schedule", &DailyCues::schedule)
                .field("purchaseLimit", &DailyCues::purchaseLimit)
                .field("cards", &DailyCues::cards);
        }
    };

    Period starterLasts, newVenueLasts;
    DailyDeal dailyDeal;
    Schedule endlessOffer;
    Chain::MetaData endlessOfferLook;
    DailyCues dailyCues;
    OrderedMap<std::string, StoreItemDefn::MetaData> looks;  // by item; pictures may name a {tour} and a {cueBall}
    // Filled on demand, so it isn't described as a field, and mutable because the catalogue hands
    // the data out as const. Its items are shared by players and must not be changed for one of
    // them.
    mutable std::map<int, Shelf> usual;                      // what all players of a tour are always offered

    static void describe(TypeDescription<OffersData>& type) {
        type.field("starterLasts", &OffersData::starterLasts)
            .field("newVenueLasts", &OffersData::newVenueLasts)
            .field("dailyDeal", &OffersData::dailyDeal)
            .field("endlessOffer", &OffersData::endlessOffer)
            .field("endlessOfferLook", &OffersData::endlessOfferLook)
            .field("dailyCues", &OffersData::dailyCues)
            .field("looks", &OffersData::looks);
    }
};

// What the user's own record doesn't say of his store.
struct Customer {
    static constexpr const char* kind = "customer";
    std::string id;
    std::int64_t dailyCuesNumber = 0;  // of the change that his cues and their counts belong to
    std::vector<std::string> dailyCues;
    // Starts at 1, so the first tour brings no offer; reaching the second does.
    int greetedTour = 1;  // the last one that brought him an offer

    static void describe(TypeDescription<Customer>& type) {
        type.field("id", &Customer::id)
            .field("dailyCuesNumber", &Customer::dailyCuesNumber)
            .field("dailyCues", &Customer::dailyCues)
            .field("greetedTour", &Customer::greetedTour);
    }
};

// Has nothing but its id: that the record exists is what says the order was redeemed.
struct RedeemedOrder {
    static constexpr const char* kind = "redeemedOrder";
    std::string id;

    static void describe(TypeDescription<RedeemedOrder>& type) { type.field("id", &RedeemedOrder::id); }
};

const OffersData& offersOf(Transaction& tx) { return tx.catalogue().data<OffersData>(); }

// Needs a start and a duration, both of which openOffer sets. Ask it only of offers that were
// opened.
Instant endOf(const OfferState& offer) { return *offer.storeStartTime + offer.durationInStore->toDuration(); }
// The offset is zero, so the time is given in UTC.
OffsetDateTime expiryAt(Instant end) { return {LocalDateTime::at(end), Duration::zero()}; }

// ---- the items ----

void addContents(std::vector<ItemInfo>& infos, const Catalogue& catalogue, const RewardItem& reward) {
    using enum ItemInfo::ItemType;
    // The result points into `infos` and holds only until the next entry is added, so it is used
    // at once.
    const auto add = [&](ItemInfo::ItemType type, int quantity) -> ItemInfo& {
        ItemInfo& info = infos.emplace_back();
        info.itemType = type;
        info.quantity = quantity;
        return info;
    };
    // Cases come first, then cue balls, then amounts. defnOf takes the picture's cue ball from the
    // first entry, so this order matters.
    for (const std::string& caseId : reward.cuePackIds) {
        const CaseKind& kind = need(catalogue.findCase(caseId));
        ItemInfo& info = infos.emplace_back();  // a case has no type
        info.quantity = 1;
        info.bagType = kind.type;
        info.tour = kind.tour;
    }
    for (const CueBallCardPack& pack : instanceOf(reward).cueBallCardPacks)
        add(CueBalls, static_cast<int>(pack.count)).cueBallId = pack.cueBall;
    for (const auto& [type, amount] : {std::pair{Virtual, reward.virtualCoins},
                                       {Premium, reward.premium},
                                       {Tickets, reward.tickets},
                                       {CheckpointChallengeToken, reward.checkpointChallengeToken},
                                       {LuckyShots, reward.luckyShots}}) {
        // Amounts of zero are left out, so the item lists only what it really gives.
        if (amount > 0) add(type, amount);
    }
}

// Replaces the first occurrence and leaves a text without the place as it is: "tour{tour}.png"
// with 3 becomes "tour3.png".
void fillIn(std::string& text, std::string_view place, const std::string& value) {
    if (const std::size_t at = text.find(place); at != text.npos) text.replace(at, place.size(), value);
}

// Depends on the item and the tour but on nothing else about the user, which is what allows
// usualShelf to keep the results.
std::shared_ptr<StoreItemDefn> defnOf(Transaction& tx, const StoreData::Item& item, int tour) {
    const auto defn = std::make_shared<StoreItemDefn>();
    // Both ids start out equal. Offers that come in windows get another `id` later, while
    // `storeItemId` goes on naming the item in the user's records.
    defn->id = defn->storeItemId = item.id;
    if (item.cost.currency == CurrencyType::RealMoney) defn->firstPartyId = item.id;
    defn->storeItemType = item.type;
    defn->costs = defn->preSaleCosts = {item.cost};
    defn->purchaseLimit = item.purchaseLimit;
    StoreItemDefn::MetaData& look = defn->metadata;
    // Copied before the contents are added, so that the catalogue's own look stays untouched.
    if (const auto* const own = offersOf(tx).looks.find(item.id)) look = *own;
    look.hidden = item.type == "hidden";
    for (const std::string& pattern : item.rewardIds) {
        // The reward is chosen by tour, so one item can give more to a player who has come
        // further.
        const RewardItem& reward = tx.catalogue().reward(pattern, tour);
        defn->rewardIds.push_back(reward.id);
        addContents(look.items, tx.catalogue(), reward);
    }
    if (!defn->rewardIds.empty()) defn->rewardId = defn->rewardIds.front();
    fillIn(look.headerImageUrl, "{tour}", std::to_string(tour));
    if (!look.items.empty()) fillIn(look.iconImageUrl, "{cueBall}", look.items.front().cueBallId);
    return defn;
}

// Takes the item by value, because price and rewards are exchanged for those of today's pack. The
// id stays that of the deal, so its offer and its look are still found.
std::shared_ptr<StoreItemDefn> dailyDealOf(Transaction& tx, StoreData::Item item, int tour) {
    const OffersData::DailyDeal& deal = offersOf(tx).dailyDeal;
    // The days go round the list: with three items, day 7 gives 7 % 3 = 1, the second. The list
    // can't be empty here, as addStoreShelf checks it at the start.
    const std::string& todays = deal.storeItemIds[deal.schedule.at(tx.now()).number % deal.storeItemIds.size()];
    const StoreData::Item& pack =
        need(firstWhere(tx.catalogue().data<StoreData>().shelf, &StoreData::Item::id, todays));
    item.cost = pack.cost;
    item.rewardIds = pack.rewardIds;
    const auto defn = defnOf(tx, item, tour);
    // Up to here both `costs` and `preSaleCosts` hold the pack's full price.
    defn->saleItem.emplace().percentOff = deal.percentOff;
    defn->applySaleData(tx.now());
    return defn;
}

// Each window has an id of its own: it counts as new, and a tap on the one before buys nothing.
void addSpecialOffers(Shelf& shelf, Transaction& tx, const User& user) {
    for (const StoreData::Item& item : tx.catalogue().data<StoreData>().specialOffers) {
        const OfferState* const offer = user.store->offers.find(item.id);
        // Offers that he has bought or let run out are no longer active and leave the shelf.
        if (!offer || !offer->isActive()) continue;
        const int tour = highestTour(user);
        const auto defn = item.id == dailyDealId ? dailyDealOf(tx, item, tour) : defnOf(tx, item, tour);
        // Only `id` carries the start of the window. `storeItemId` stays as it is, because
        // notePurchase finds the offer by it.
        defn->id = Occurrence{offer->storeStartTime->unixSeconds(), {}, {}}.id(item.id);
        defn->metadata.hidden = true;  // his offer's state shows it
        defn->expirationDT = expiryAt(endOf(*offer));
        shelf.push_back(defn);
    }
}

// One of the tours so far; where they have none of that rarity, the first that there is.
std::string drawCue(const GlobalGameData& global, const User& user, CardType rarity, Random& dice) {
    const int tour = highestTour(user);
    std::vector<std::string> found;
    for (const auto& [id, levels] : global.cueProgressionConfig) {
        if (levels[0]->cardType == rarity && (found.empty() || levels[0]->metadata.foundInTour <= tour))
            found.push_back(id);
    }
    // The same condition as in mayBuy, so the draw looks to cues that he would be allowed to buy.
    keepUseful(found, [&](const std::string& id) { return wantedCards(global, *user.inventory, id) > 0; });
    return pickOne(dice, found);
}

std::vector<std::string> drawDailyCues(Transaction& tx, const User& user, const Occurrence& change) {
    // The seed comes from the change and the user: the draw differs between players, yet starts
    // alike when repeated for the same change. It also depends on his tour and his cards, which
    // may change during the day, so catchUp stores the result.
    Random dice(seedOf(change.id(user.id)));
    std::vector<std::string> drawn;
    for (const OffersData::Cards& cards : offersOf(tx).dailyCues.cards)
        drawn.push_back(drawCue(tx.catalogue().global(), user, cards.cardType, dice));
    return drawn;
}

// Premium goes before coins: 5 premium and 100 coins cost 5 premium. With neither, the price is 0
// coins.
CurrencyPrice priceOf(const RewardItem& amounts) {
    if (amounts.premium > 0) return {static_cast<float>(amounts.premium), CurrencyType::Premium};
    return {static_cast<float>(amounts.virtualCoins), CurrencyType::Virtual};
}

void addDailyCues(Shelf& shelf, Transaction& tx, const User& user) {
    const OffersData::DailyCues& rules = offersOf(tx).dailyCues;
    const Occurrence change = rules.schedule.at(tx.now());
    // Slot i of the rules belongs to cue i of the customer. catchUp draws as many as there are
    // slots; with fewer, `at` throws instead of reading past the end.
    const std::vector<std::string>& cues = tx.open<Customer>(user.id).dailyCues;
    for (std::size_t i = 0; i < rules.cards.size(); ++i) {
        const OffersData::Cards& cards = rules.cards[i];
        // The derived type matters: mayBuy and notePurchase recognise a daily cue by it.
        const auto defn = std::make_shared<DailyCueStoreItemDefn>();
        defn->cardType = cards.cardType;
        defn->cueId = cues.at(i);
        defn->storeItemId = "store.dailyCue." + defn->cueId;
        // Takes in the change as well, so a cue that is drawn again the next time counts as a new
        // item.
        defn->id = change.id(defn->storeItemId);
        defn->storeItemType = "dailyCue";
        defn->costs = defn->preSaleCosts = {priceOf(tx.catalogue().rewardOf(cards.price, highestTour(user)))};
        defn->purchaseLimit = rules.purchaseLimit;
        defn->expirationDT = expiryAt(change.end);
        defn->rewardInstance.emplace().cueCardPacks = {{defn->cueId, cards.count}};
        ItemInfo& info = defn->metadata.items.emplace_back();
        info.itemType = ItemInfo::ItemType::Cues;
        info.quantity = cards.count;
        shelf.push_back(defn);
    }
}

const Shelf& usualShelf(Transaction& tx, int tour) {
    // The first player of a tour has the shelf built, the others get the same one. A map leaves
    // its entries in place when others are added, so the returned reference stays good.
    std::map<int, Shelf>& known = offersOf(tx).usual;
    if (const auto found = known.find(tour); found != known.end()) return found->second;
    Shelf shelf;
    for (const auto list : {&StoreData::shelf, &StoreData::endlessOffer}) {
        for (const StoreData::Item& item : tx.catalogue().data<StoreData>().*list)
            shelf.push_back(defnOf(tx, item, tour));
    }
    return known[tour] = std::move(shelf);
}

TopicState storeTopic(Transaction& tx, const User& user) {
    const auto message = std::make_shared<StoreItemsUpdatedMessage>();
    message->storeItems = shelfOf(tx, user);
    const OffersData& rules = offersOf(tx);
    // The earliest moment at which anything on the shelf changes. If the cues change in six hours,
    // the deal in three and an offer ends in one, it is in one hour.
    Instant edge = std::min({rules.dailyCues.schedule.nextEdge(tx.now()), rules.dailyDeal.schedule.nextEdge(tx.now()),
                             rules.endlessOffer.nextEdge(tx.now())});
    for (const auto& [id, offer] : user.store->offers) {
        // Offers that aren't active have left the shelf already, so their end changes nothing.
        if (offer.isActive()) edge = std::min(edge, endOf(offer));
    }
    return {message, edge};
}

// ---- as time passes ----

void openOffer(Store& store, const std::string& id, Instant start, const Period& lasts) {
    // Replaces whatever was known under this id, so an offer that was bought or has run out is
    // active again.
    store.offers.set(id, {OfferState::EligibilityState::ACTIVE, start, start, std::nullopt, lasts});
}

void openOffers(Transaction& tx, User& user, Customer& customer) {
    const OffersData& rules = offersOf(tx);
    Store& store = *user.store;
    // Whole seconds, as the ids in addSpecialOffers are made from them.
    const Instant thisSecond = Instant::fromUnixSeconds(tx.now().unixSeconds());
    // Offered once in a lifetime: the entry stays after it has ended, and its mere presence
    // prevents another.
    if (!store.offers.contains(starterId)) openOffer(store, starterId, thisSecond, rules.starterLasts);
    // Jumping from tour 2 to tour 5 brings one offer, not three.
    if (const int tour = highestTour(user); tour > customer.greetedTour) {
        customer.greetedTour = tour;
        openOffer(store, newVenueId, thisSecond, rules.newVenueLasts);
    }
    const Instant today = rules.dailyDeal.schedule.at(tx.now()).start;
    // Compares starts, not states: a deal that he has bought today keeps today's start and isn't
    // opened again before the next one.
    if (const OfferState* const deal = store.offers.find(dailyDealId); !deal || deal->storeStartTime != today)
        openOffer(store, dailyDealId, today, rules.dailyDeal.schedule.every);
}

void openChain(Transaction& tx, Store& store) {
    const Occurrence today = offersOf(tx).endlessOffer.at(tx.now());
    std::vector<Chain>& chains = store.endlessOffers.activeEntries;
    // Today's chain is already there, and with it what he has bought of it, so it must stay as it
    // is.
    if (firstWhere(chains, &Chain::endlessOfferId, today.id("daily"))) return;
    // The new chain takes the place of all others; one left unfinished ends with its day.
    chains = {{today.id("daily"), {}, {}, today.start, today.end, offersOf(tx).endlessOfferLook}};
    for (const StoreData::Item& item : tx.catalogue().data<StoreData>().endlessOffer)
        chains.front().storeItemIds.push_back(item.id);
}

void catchUp(Transaction& tx, const UserLoaded& event) {
    User& user = event.user;
    Customer& customer = tx.open<Customer>(user.id);
    const Occurrence change = offersOf(tx).dailyCues.schedule.at(tx.now());
    // Stores the new number and compares the old one in a single step, so the counts are cleared
    // once for each change.
    const bool isNew = std::exchange(customer.dailyCuesNumber, change.number) != change.number;
    if (isNew) user.store->dailyCuesPurchased.clear();
    // The second condition draws anew when the catalogue has got more or fewer slots since. The
    // counts of what he has bought stay in that case.
    if (isNew || customer.dailyCues.size() != offersOf(tx).dailyCues.cards.size())
        customer.dailyCues = drawDailyCues(tx, user, change);
    // Until this is unlocked no offer opens, so none of their time runs out unseen. The daily cues
    // above don't wait for it.
    if (isUnlocked(tx, user, CueSchoolUnlock::StoreSpecialOffers)) {
        openOffers(tx, user, customer);
        openChain(tx, *user.store);
    }
    for (auto& [id, offer] : user.store->offers) {
        // An offer is over at its end, not after it. From here on addSpecialOffers leaves it out.
        if (offer.isActive() && endOf(offer) <= tx.now())
            offer.eligibilityState = OfferState::EligibilityState::WAITING_FOR_RESET;
    }
}

// The chain that he has named for this purchase, if the item is its next one.
Chain* chainFor(const User& user, const StoreItemDefn& item) {
    const PurchaseContext* const named = user.store->purchaseContext.find(item.storeItemId);
    const std::string* const id = named ? named->context.find("endlessOfferId") : nullptr;
    Chain* const chain =
        id ? firstWhere(user.store->endlessOffers.activeEntries, &Chain::endlessOfferId, *id) : nullptr;
    // The number of items bought is the index of the next: after two, only storeItemIds[2] will
    // do. Whether one is left has to be asked before the index is used.
    const bool isNext =
        chain && chain->hasItemToPurchase() && chain->storeItemIds[chain->itemsPurchased.size()] == item.storeItemId;
    return isNext ? chain : nullptr;
}

}  // namespace

// Reads his offers and cues as catchUp has left them. The items for him alone come first, then
// those that his whole tour sees.
Shelf shelfOf(Transaction& tx, const User& user) {
    Shelf shelf;
    addSpecialOffers(shelf, tx, user);
    addDailyCues(shelf, tx, user);
    const Shelf& usual = usualShelf(tx, highestTour(user));
    shelf.insert(shelf.end(), usual.begin(), usual.end());
    // Erases from this user's copy of the list; the shelf kept for the tour stays complete.
    if (!tx.settings().sellsForMoney) std::erase_if(shelf, [](const auto& item) { return item->isRealMoneyItem(); });
    return shelf;
}

// Searches the catalogue instead of the shelf, so an order is still fulfilled when its offer has
// ended since. Null for an unknown id and for an item that isn't sold for money.
std::shared_ptr<StoreItemDefn> productOf(Transaction& tx, const User& user, const std::string& firstPartyId) {
    for (const auto list : {&StoreData::shelf, &StoreData::specialOffers, &StoreData::endlessOffer}) {
        const auto* const item = firstWhere(tx.catalogue().data<StoreData>().*list, &StoreData::Item::id, firstPartyId);
        if (item && item->cost.currency == CurrencyType::RealMoney) return defnOf(tx, *item, highestTour(user));
    }
    return nullptr;
}

bool mayBuy(Transaction& tx, const User& user, const StoreItemDefn& item) {
    // An item of the endless offer can be bought only after its chain was named for it, and only
    // in turn.
    if (item.isEndlessOffer()) return chainFor(user, item);
    const auto* const cue = dynamic_cast<const DailyCueStoreItemDefn*>(&item);
    if (!cue) return true;
    const int* const bought = user.store->dailyCuesPurchased.find(cue->cardType);
    // No entry means none bought yet. With a limit of 3, a count of 2 still allows one more and a
    // count of 3 doesn't.
    return (!bought || *bought < item.purchaseLimit) &&
           wantedCards(tx.catalogue().global(), *user.inventory, cue->cueId) > 0;
}

void notePurchase(Transaction& tx, User& user, const StoreItemDefn& item) {
    Store& store = *user.store;
    if (const auto* const cue = dynamic_cast<const DailyCueStoreItemDefn*>(&item))
        ++store.dailyCuesPurchased[cue->cardType];
    // Finds the chain through the purchase context, so the context may only be erased after this.
    if (Chain* const chain = chainFor(user, item)) chain->itemsPurchased.push_back(item.storeItemId);
    if (OfferState* const offer = store.offers.find(item.storeItemId)) {
        // Takes the offer off the shelf at once, so it can be bought once in each window.
        offer->eligibilityState = OfferState::EligibilityState::WAITING_FOR_RESET;
        offer->timeBought = tx.now();
    }
    ++store.itemsPurchased[item.getPurchaseLimitItemId()];
    // The context holds for one purchase; the next has to name its chain again.
    store.purchaseContext.erase(item.storeItemId);
}

// True the first time and false from then on. The record goes by the order and not by the user, so
// an order counts once among all players. If the transaction is refused later, the mark is taken
// back with it.
bool redeemOrder(Transaction& tx, const std::string& orderId) {
    const std::string id = "order:" + orderId;
    if (tx.find<RedeemedOrder>(id)) return false;
    tx.open<RedeemedOrder>(id);
    return true;
}

void addStoreShelf(Routes& routes, const Catalogue& catalogue) {
    // Checked at the start, because dailyDealOf divides by the number of these items.
    if (catalogue.data<OffersData>().dailyDeal.storeItemIds.empty())
        catalogue.fail(OffersData::file, "the daily deal needs items");
    routes.on<UserLoaded>(catchUp);
    routes.topic("store", storeTopic);
}

}  // namespace server
