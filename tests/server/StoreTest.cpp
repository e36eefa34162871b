/*
 * Buys from a test server as the client would, with game currency, with receipts for real money
 * and through the web store, and compares the answers with what the player then owns. The fixture
 * finds an item on the player's shelf and sends a purchase for it; an empty error code means
 * success. Refusals and successes share one player and one balance, so the order of the steps
 * counts. Moving the clock changes the shelf and the offers, and moving it far calls for a new
 * login.
 */
#include <gmock/gmock.h>
#include <regex>

#include "engine/device/AppStore.h"
#include "engine/types/EnumName.h"
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/Store.h"
#include "server/core/Server.h"
#include "server/features/StoreShelf.h"
#include "tests/support/TestServer.h"

namespace {

using testing::HasSubstr;
using Fulfil = FulfillRealMoneyPurchasedItemCommand;
using Item = std::shared_ptr<StoreItemDefn>;

class StoreServerTest : public testing::Test {
protected:
    // Gives the first item on the player's present shelf whose id begins with the text, or null.
    // It is a snapshot: a test can hold on to it and try to buy it after the shelf has changed.
    Item item(const std::string& start) {
        Item found;
        server.transact([&](server::Transaction& tx) {
            for (const Item& each : server::shelfOf(tx, tx.user(peer.id())))
                if (!found && each->storeItemId.starts_with(start)) found = each;
        });
        return found;
    }
    // Offers the price the item itself states, so a refusal here is never about a wrong price
    // unless the shelf has changed since.
    std::string buy(const Item& wanted) {
        const CurrencyPrice cost = wanted->costs.front();
        return peer.run<PurchaseItemCommand>({wanted->id, enumName(cost.currency), cost.price}).errorCode;
    }
    // The store's receipt is nested as text inside the outer one. The product normally follows
    // from the sku; giving another makes a receipt whose two halves disagree.
    static Fulfil::Params order(const std::string& sku, const std::string& orderId, std::string productId = "") {
        const StoreOrder paid{.productId = productId.empty() ? "corvanepool." + sku : productId, .orderId = orderId};
        const OrderedMap<std::string, std::string> receipt{
            {"itemType", "Consumable"}, {"orderId", orderId}, {"sku", sku}, {"receipt", paid.receipt()}};
        return {sku, toJson(receipt), "unknown", false, {}, {}, {}};
    }
    void pass(Duration time) {
        server.jump(time);
        peer.restart();
    }
    User me() { return server.user(peer.id()); }
    std::int64_t cash() { return me().globalProgress->premium; }

    TestServer server;
    Peer peer = server.peer({}, "veteran");
};

TEST_F(StoreServerTest, ThePriceIsTheShelfs) {
    // 21 is one less than the second pack costs and enough for the first. Only the last purchase
    // goes through, which leaves 21 - 10 = 11.
    server.edit(peer.id(), [](User& user) { user.globalProgress->premium = 21; });
    const std::int64_t coins = me().globalProgress->virtualCoins;
    const std::pair<PurchaseItemParams, const char*> purchases[] = {
        {{"store.virtualPack.1", "premium", 9}, "PRICE_CHANGED"},
        {{"store.virtualPack.1", "virtual", 10}, "PRICE_CHANGED"},
        {{"store.virtualPack.2", "premium", 22}, "NOT_ENOUGH_CURRENCY"},
        {{"store.premiumPack.1", "realmoney", 0.99f}, "INVALID_ITEM"},
        {{"store.nothing", "premium", 0}, "INVALID_ITEM"},
        {{"store.virtualPack.1", "premium", 10}, ""}};
    for (const auto& [asked, code] : purchases)
        EXPECT_EQ(peer.run<PurchaseItemCommand>(asked).errorCode, code) << asked.itemId;
    EXPECT_EQ(cash(), 11);
    EXPECT_EQ(me().globalProgress->virtualCoins, coins + 2 * 25000);
}

TEST_F(StoreServerTest, TheDaysCuesAreLimitedUntilTheyChange) {
    const auto cue = std::dynamic_pointer_cast<DailyCueStoreItemDefn>(item("store.dailyCue"));
    const auto cards = [&] { return me().inventory->cues.at(cue->cueId)->upgradePoints; };
    const auto before = cards();
    // Three purchases are allowed and the fourth is refused. They bring 15 cards, so each is worth
    // 5.
    for (const char* code : {"", "", "", "INVALID_ITEM"}) EXPECT_EQ(buy(cue), code);
    EXPECT_EQ(cards(), before + 15);

    // Empties the queue of the messages the purchases caused, so that what is found after eight
    // hours comes from the change of the shelf.
    peer.take<StoreItemsUpdatedMessage>();
    server.run(8 * 3600);
    EXPECT_FALSE(peer.take<StoreItemsUpdatedMessage>().empty()) << "who is online is told";
    // The variable still holds the earlier cue, which is no longer on the shelf.
    EXPECT_EQ(buy(cue), "INVALID_ITEM");
    const auto next = std::dynamic_pointer_cast<DailyCueStoreItemDefn>(item("store.dailyCue"));
    EXPECT_EQ(buy(next), "");
    server.edit(peer.id(), [&](User& user) { user.inventory->cues.at(next->cueId)->level = 6; });
    EXPECT_EQ(buy(next), "INVALID_ITEM") << "no card is sold that he can't use";
    // Every cue but one is now at the level where cards are useless, which leaves the next choice
    // a single candidate.
    server.edit(peer.id(), [&](User& user) {
        for (const auto& [id, cue] : user.inventory->cues) cue->level = id == "cue_6" ? 1 : 6;
    });
    // The cue on show stays until its time is up, although he can't use it any more; the levels
    // count only when the next is chosen.
    EXPECT_EQ(item("store.dailyCue")->storeItemId, next->storeItemId);
    server.run(8 * 3600);
    EXPECT_EQ(item("store.dailyCue")->storeItemId, "store.dailyCue.cue_6");
}

TEST_F(StoreServerTest, AnOfferIsSoldOnceInItsWindow) {
    const Item deal = item("store.offer.dailyDeal"), venue = item("store.offer.newVenue");
    const std::int64_t before = cash();
    EXPECT_EQ(buy(deal), "");
    // The same float arithmetic and cutting off as in the shop: a price of 99 gives 59.4 and costs
    // 59. Rounding would be one off for some prices.
    EXPECT_EQ(before - cash(), static_cast<int>(deal->preSaleCosts.front().price * 0.6f));
    EXPECT_EQ(buy(deal), "INVALID_ITEM");

    // The venue offer was never bought, so here only its window can be what refuses it.
    pass(Duration::fromHours(25));
    EXPECT_EQ(buy(venue), "INVALID_ITEM");
    // The id begins the same every day; the reward shows that it is another deal, which can be
    // bought although yesterday's was.
    EXPECT_NE(item("store.offer.dailyDeal")->rewardId, deal->rewardId);
    EXPECT_EQ(buy(item("store.offer.dailyDeal")), "");
}

TEST_F(StoreServerTest, OffersWaitForTheCueSchool) {
    peer = server.peer({}, "beginner");
    EXPECT_FALSE(item("store.offer"));
    EXPECT_TRUE(me().store->endlessOffers.activeEntries.empty());
}

TEST_F(StoreServerTest, AChainIsBoughtInOrderAndBeginsAnewEachDay) {
    const auto buyStep = [&](int step, const std::string& chain) {
        const Item wanted = item("store.endless." + std::to_string(step));
        // The purchase itself doesn't say which chain it belongs to, so this has to be sent first.
        peer.run<PrePurchaseItemCommand>({wanted->storeItemId, {{{"endlessOfferId", chain}}}});
        return buy(wanted);
    };
    const auto todays = [&] { return me().store->endlessOffers.activeEntries.at(0).endlessOfferId; };
    const std::string first = todays();
    // Step 1 hasn't been bought yet. The refusal leaves the chain as it was, and the loop below
    // can start at its beginning.
    EXPECT_EQ(buyStep(2, first), "INVALID_ITEM");
    for (int step = 1; step <= 9; ++step) EXPECT_EQ(buyStep(step, first), "") << step;
    EXPECT_EQ(buyStep(1, first), "INVALID_ITEM");

    pass(Duration::fromDays(1));
    // The step is on sale again, but yesterday's chain is no longer accepted; the next line buys
    // it with today's.
    EXPECT_EQ(buyStep(1, first), "INVALID_ITEM");
    EXPECT_EQ(buyStep(1, todays()), "");
}

TEST_F(StoreServerTest, AReceiptPaysOnceAndOnlyForItsProduct) {
    const std::int64_t before = cash();
    // The order is taken by value, so each row spoils one field of its own copy and the original
    // stays right.
    const auto changed = [](Fulfil::Params asked, std::string Fulfil::Params::* field, const char* value) {
        asked.*field = value;
        return asked;
    };
    const Fulfil::Params paid = order("store.premiumPack.1", "a");
    // The rows run in this order: the spoiled ones share the order id a with the right one, which
    // must still pay after them, and then only once.
    const std::pair<Fulfil::Params, const char*> receipts[] = {
        {changed(paid, &Fulfil::Params::storeItemId, "store.premiumPack.6"), "INVALID_RECEIPT"},
        {changed(paid, &Fulfil::Params::receipt, "{"), "INVALID_RECEIPT"},
        {changed(paid, &Fulfil::Params::storeName, "webstore"), "INVALID_RECEIPT"},
        {order("store.premiumPack.6", "a", "corvanepool.store.premiumpack.1"), "INVALID_RECEIPT"},
        {order("store.virtualPack.1", "a"), "INVALID_ITEM"},
        {paid, ""},
        {paid, "ALREADY_VALIDATED"}};
    for (const auto& [asked, code] : receipts) EXPECT_EQ(peer.refusalOf<Fulfil>(asked), code) << asked.receipt;
    EXPECT_EQ(server.peer().refusalOf<Fulfil>(paid), "ALREADY_VALIDATED") << "nor for another player";
    Fulfil::Params unclaimed = paid;
    // With this flag a used receipt is no error, but it pays nothing either: the balance below has
    // grown by a single 40.
    unclaimed.catchAndReturnNullOnAlreadyValidated = true;
    EXPECT_EQ(peer.refusalOf<Fulfil>(unclaimed), "");
    EXPECT_EQ(cash(), before + 40);

    pass(Duration::fromDays(10));
    // The offer has left the shelf by now. A purchase already paid for has to be honoured all the
    // same.
    EXPECT_EQ(peer.run<Fulfil>(order("store.offer.starter", "b")).rewardedItems.size(), 2u) << "it ended after he paid";
    peer.run<Fulfil>(order("store.tournamentToken.cost_0.99", "d"));
    EXPECT_THAT(me().tournamentUserData->realMoneyTokens, testing::ElementsAre(0.99f));

    server.settings.sellsForMoney = false;
    // The setting takes effect with the restart, which also ends the session; hence the new login.
    server.restart();
    peer.restart();
    EXPECT_EQ(peer.refusalOf<Fulfil>(order("store.premiumPack.1", "c")), "PURCHASES_DISABLED");
}

TEST_F(StoreServerTest, TheWebStoreLeavesOneGrantForAnOrderOfASignedInPlayer) {
    server.edit(peer.id(), [](User& user) { user.username = "<b>Kim"; });
    const std::string token = peer.run<AuthenticateXsollaUserCommand>({"any"}).token;
    const std::string page(server.core().answer({.target = "/webstore?token=" + token}).body.text());
    // The name comes from the player, so its angle brackets must reach the page as character codes
    // and not as markup.
    EXPECT_THAT(page, HasSubstr("&#60;b&#62;Kim"));
    std::smatch orderId;
    // The order number is read from the form, and each post below sends the same one, as a browser
    // does when a page is sent twice.
    ASSERT_TRUE(std::regex_search(page, orderId, std::regex("name=order value=\"(\\w+)")));
    const auto post = [&](const std::string& as) {
        return server.core()
            .answer({"POST", "/webstore", {}, "token=" + as + "&item=store.premiumPack.2&order=" + orderId[1].str()})
            .status;
    };
    EXPECT_EQ(post('9' + token), 403);
    EXPECT_EQ(post(token), 200);
    // The repeated post is answered like the first but adds no second grant, as the count below
    // shows.
    EXPECT_EQ(post(token), 200);
    const auto grants = me().store->webStorePurchaseGrants;
    ASSERT_EQ(grants.size(), 1u);

    const std::int64_t before = cash();
    const Fulfil::Params claim{
        "store.premiumPack.2", grants[0]->purchaseItem.transactionId, "webstore", false, {}, {}, {}};
    // The grant belongs to the player who signed in; for somebody else the transaction is no
    // receipt. The failed try doesn't use it up.
    EXPECT_EQ(server.peer().refusalOf<Fulfil>(claim), "INVALID_RECEIPT");
    EXPECT_EQ(peer.refusalOf<Fulfil>(claim), "");
    EXPECT_EQ(peer.refusalOf<Fulfil>(claim), "ALREADY_VALIDATED");
    EXPECT_EQ(cash(), before + 100);

    // The token worked a moment ago, so only its age of just over an hour can be the reason now.
    server.jump(Duration::fromMinutes(61));
    EXPECT_EQ(post(token), 403);
}

}  // namespace
