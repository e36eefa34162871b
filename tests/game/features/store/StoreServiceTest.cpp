/*
 * Checks the store service against scripted server messages: which offers show, how two purchases
 * of one item merge, and in what order an endless offer sells. Tests stock item i through a pushed
 * message, then send sideband data or call the service. A purchase stays pending until answerNext
 * supplies a reply, and takeCommands then tells what was sent.
 */
#include "game/core/time/TimeUtil.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/service/StoreService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class StoreServiceTest : public ScriptedServiceTest {
protected:
    // The initializer of store runs before this body, so the service is already on the link when
    // the log-in happens.
    StoreServiceTest() { logInWith("{}"); }
    // Splices members in as raw JSON after a comma, so it must hold at least one member and no
    // trailing comma.
    std::shared_ptr<StoreItemDefn> stock(const std::string& members) {
        pushNow(
            "store", "StoreItemsUpdatedMessage",
            R"("storeItems": [{"type": "StoreItemDefn", "id": "i", "storeItemId": "i", "costs": [{"price": 5, "currency": "Premium"}], )" +
                members + "}]");
        return store.getItemDefn("i");
    }
    StoreServiceApi& store = link->add<StoreServiceApi, StoreService>();
};

TEST_F(StoreServiceTest, AnOfferShowsWhileItIsActiveAndWithinItsWindow) {
    // Ninety minutes ago lies inside a window of PT2H and outside one of PT1H. The text starts
    // with a comma because it follows the state's value.
    const std::string started = R"(, "storeStartTime": )" + toJson(TimeUtil::now() - Duration::fromMinutes(90));
    const struct {
        std::string state, isHiddenByDefault;
        bool shows;
    } cases[] = {{R"("READY")", "false", false},
                 {R"("ACTIVE")", "false", true},
                 {R"("ACTIVE")", "true", false},
                 {R"("ACTIVE")" + started, "true", true},
                 {R"("ACTIVE", "durationInStore": "PT2H")" + started, "true", true},
                 {R"("ACTIVE", "durationInStore": "PT1H")" + started, "true", false},
                 {R"("WAITING_FOR_RESET", "durationInStore": "PT2H")" + started, "true", false}};
    for (const auto& [state, isHiddenByDefault, shows] : cases) {
        const auto item = stock(R"("metadata": {"hidden": )" + isHiddenByDefault + '}');
        sideband(R"({"store": {"offers": {"i": {"eligibilityState": )" + state + "}}}}");
        EXPECT_EQ(!item->metadata.hidden, shows) << state;
    }
}

TEST_F(StoreServiceTest, TwoTapsShareOnePurchaseAndItsRefusal) {
    const auto item = stock(R"("storeItemType": "coins")");
    store.purchaseItem(item, CurrencyType::Premium, 5);
    // Made while the first is unanswered, so it joins that purchase: one command goes out, and the
    // single refusal reaches this call with the server's error kept inside.
    const auto second = store.purchaseItem(item, CurrencyType::Premium, 5);
    EXPECT_TRUE(store.isBeingPurchased("i"));
    answerNext(R"({"errorCode": "INVALID_ITEM"})");
    EXPECT_THAT(takeCommands(),
                ElementsAre(StartsWith(R"(PurchaseItemCommand {"itemId":"i","currency":"premium","price":5)")));
    ASSERT_EQ(failureOf(second), "PURCHASES_NOT_AVAILABLE");
    EXPECT_EQ(describeFailure(failureAs<StoreException>(second.failure())->inner()), "INVALID_ITEM");
    EXPECT_FALSE(store.isBeingPurchased("i"));
}

TEST_F(StoreServiceTest, AnEndlessOfferIsBoughtInItsOrder) {
    const auto item = stock(R"("storeItemType": "endlessOffer")");
    // Only "due" has i next: "early" still waits for h, and "over" has nothing left.
    sideband(R"({"store": {"endlessOffers": {"activeEntries": [{"endlessOfferId": "early", "storeItemIds": ["h", "i"]},
        {"endlessOfferId": "over", "storeItemIds": ["i"], "itemsPurchased": ["i"]},
        {"endlessOfferId": "due", "storeItemIds": ["h", "i"], "itemsPurchased": ["h"]}]}}})");
    for (const char* const offer : {"early", "over"})
        EXPECT_THAT(failureOf(store.purchaseEndlessOfferItem(item, offer)), HasSubstr("is not the next item"));
    store.purchaseEndlessOfferItem(item, "due");
    answerNext();
    // The list is exact, so it also proves that the two refused calls sent nothing.
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr(R"("endlessOfferId":"due")"), StartsWith("PurchaseItemCommand")));
}

}  // namespace
