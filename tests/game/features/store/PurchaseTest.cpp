#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/service/EngineServicesInitializerManager.h"
#include "game/features/store/service/PurchaseService.h"
#include "game/features/store/service/StoreService.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "tests/support/GameTest.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class PurchaseTest : public ScriptedServiceTest {
protected:
    PurchaseTest() {
        logInWith("{}", R"({"firstPartyIds": ["store.premiumPack.1"]})");
        pushNow("store", "StoreItemsUpdatedMessage", R"("storeItems": [{"type": "StoreItemDefn", "storeItemId": "cash",
            "firstPartyId": "store.premiumPack.1", "costs": [{"price": 5, "currency": "RealMoney"}]}])");
        settle();
    }
    // Up to the end of the device's part.
    StoreServiceApi::Purchase buy() {
        const auto purchase = store.purchaseItem(store.getItemDefn("cash"), CurrencyType::RealMoney, 5);
        answerNext();
        return purchase;
    }
    std::shared_ptr<PurchaseService> restart() {
        purchases.destroy();
        const auto again = makeOwner<PurchaseService>("test");
        settle();
        return again;
    }

    const Component& onlineServices = createObject("online")->addComponent<EngineServicesInitializerManager>();
    StoreServiceApi& store = link->add<StoreServiceApi, StoreService>();
    PurchaseService& purchases = link->add<PurchaseServiceApi, PurchaseService>("test");
};

TEST_F(PurchaseTest, AnOrderIsConfirmedOnlyOnceTheServerHasFulfilledIt) {
    EXPECT_EQ(purchases.getCulturalItemPriceLabel("store.premiumPack.1", 5), "$0.99");
    const std::pair<const char*, const char*> endings[] = {
        {"{}", "not rejected"},
        {R"({"exception": {"errorCode": "INTERNAL_ERROR_VALIDATING_RECEIPT"}})", "FULFILLMENT_PENDING"},
        {R"({"exception": {"errorCode": "ALREADY_VALIDATED"}})", "ALREADY_VALIDATED"},
        {R"({"exception": {"errorCode": "FORGED"}})", "FULFILLMENT_INVALID"}};
    int unclaimed = 0;
    for (const auto& [answer, failure] : endings) {
        device().appStore.payment.answerNext(true);
        const auto purchase = buy();
        EXPECT_THAT(takeCommands().back(), HasSubstr(device().appStore.pendingOrders().back().orderId));
        answerNext(answer);
        EXPECT_EQ(failureOf(purchase), failure);
        EXPECT_EQ(purchases.getUnclaimedPurchaseCount(), unclaimed) << answer;
        EXPECT_THAT(device().appStore.pendingOrders(), SizeIs(unclaimed++)) << answer;
    }
}

TEST_F(PurchaseTest, WhatWasNotPaidIsNotSentAndHoldsNothingUp) {
    device().appStore.payment.answerNext(false);
    EXPECT_EQ(failureOf(buy()), "USER_CANCELLED");
    device().appStore.payment.failNext("declined");
    EXPECT_EQ(failureOf(buy()), "PURCHASE_FAILED");
    EXPECT_THAT(takeCommands(), Each(HasSubstr("PrePurchaseItemCommand")));

    device().appStore.payment.neverAnswerNext();
    const auto waiting = buy();
    EXPECT_EQ(failureOf(purchases.realMoneyPurchase("cash")), "OUTSTANDING_REQUEST");
    EXPECT_FALSE(restart()->inPurchaseFlow());
    EXPECT_EQ(failureOf(waiting), "cancelled");
}

TEST_F(PurchaseTest, AnOrderComesBackAfterARestartUnlessTheServerHasIt) {
    for (int i = 0; i < 3; ++i) {
        device().appStore.payment.answerNext(true);
        buy();
        refuseNext();
    }
    const auto orders = device().appStore.pendingOrders();
    sideband(
        R"({"store": {"purchaseContext": {"cash": {"context": {"firstPartyId": "store.premiumPack.1"}}}, "receiptIds": [")" +
        orders.at(0).orderId + R"(", ")" + orders.at(1).orderId + R"("]}})");
    EXPECT_TRUE(purchases.preProcessUnclaimedPurchase(purchases.popUnclaimedPurchase().value()).alreadyClaimed);
    EXPECT_THAT(device().appStore.pendingOrders(), SizeIs(2));

    const auto again = restart();
    const UnclaimedPurchase unclaimed = again->popUnclaimedPurchase().value();
    EXPECT_EQ(unclaimed.purchaseDetails.OrderId, orders.at(2).orderId);
    EXPECT_FALSE(again->popUnclaimedPurchase());
    EXPECT_EQ(again->preProcessUnclaimedPurchase(unclaimed).unclaimedId, "cash");
    again->claimPurchase(unclaimed);
    EXPECT_THAT(device().appStore.pendingOrders(), IsEmpty());
}

using PurchaseSheetTest = GameTest;

TEST_F(PurchaseSheetTest, EveryItemForMoneyIsOnTheSheetAndOnlyARealFailureHasAPopup) {
    boot();
    auto& purchases = service<PurchaseServiceApi>();
    waitUntil("the device's store is open", [&] { return purchases.canAllowRealMoneyPurchase(); });
    for (const auto& item : service<StoreServiceApi>().getStoreItems()) {
        if (!item->isRealMoneyItem()) continue;
        const auto receipt = purchases.realMoneyPurchase(item->storeItemId);
        receipt.fail(flow(), showPurchaseError);
        ASSERT_TRUE(device().sheet.isOpen()) << item->storeItemId;
        EXPECT_EQ(purchases.getItemLocalPriceValue(item->firstPartyId, 0), formatNumber(item->firstPrice(), "N2"));
        waitAndPress("Cancel");
        waitUntil("it is cancelled", [&] { return !receipt.isPending(); });
    }
    frames(30);
    EXPECT_FALSE(sees("Purchase not completed"));

    showPurchaseError(std::make_exception_ptr(StoreException(StoreException::ErrorCode::PURCHASES_NOT_AVAILABLE,
                                                             std::make_exception_ptr(Exception("INVALID_ITEM")))));
    waitToSee("No longer available");
}

}  // namespace
