// Buying on the real screens, against the real server.
#include <gmock/gmock.h>
#include <regex>

#include "engine/app/Application.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/graphics/Screen.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/NonFatalException.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/api/TemplatePaths.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/store/screens/EndlessOffersScreenController.h"
#include "game/features/store/screens/PurchaseModals.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/features/store/screens/StoreScreenController.h"
#include "game/features/store/screens/StoreSections.h"
#include "game/features/store/widgets/EndlessOffersWidget.h"
#include "game/flow/ReloadManager.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/Store.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/UIUtil.h"
#include "server/core/Server.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;
using Fulfil = FulfillRealMoneyPurchasedItemCommand;

class StoreScreensTest : public GameTest {
protected:
    StoreScreenController& store() {
        UIView* const modal = findView(StoreScreenModal);
        return dynamic_cast<StoreScreenController&>(modal ? *modal : waitForView(StoreScreen));
    }
    void goToStore() {
        waitAndPress("Store");
        waitForView(StoreScreen);
        settle();
    }
    // The first whose id begins so, scrolled into view.
    StoreItemController& card(StoreSection section, const std::string& id) {
        store().gotoSection(section);
        for (auto* const each : store().object().getComponentsInChildren<StoreItemController>()) {
            const std::string& own = each->storeItemDefn()->storeItemId;
            if (!own.starts_with(id)) continue;
            each->object().getComponentInParent<StoreSectionController>()->snapToItem(own);
            headless.run(0.7f);
            return *each;
        }
        throw Exception("the store doesn't show " + id);
    }
    void pressBuy(StoreSection section, const std::string& id) { press(*card(section, id).object().findChild("Buy")); }
    void pressBuyIn(const char* modal) {
        const Object& view = waitForView(modal).object();
        settle();
        press(*view.findChild("Frame/Buttons/Buy"));
    }
    void buyPack(StoreSection section, const std::string& id) {
        pressBuy(section, id);
        pressBuyIn(PurchaseConfirmationModal);
        waitUntil("the confirmation has closed", [&] { return !findView(PurchaseConfirmationModal); });
        settle();
    }
    void buyCash(const std::string& id = "store.premiumPack.1") {
        device().appStore.payment.answerNext(true);
        pressBuy(StoreSection::PREMIUM, id);
        settle();
    }

    UIView* openReveal() const {
        UIView* const item = findView(PurchasedItemModal);
        return item ? item : findView(OpenMysteryRewards);
    }
    // Taps through all that a purchase shows, and names its modals.
    std::vector<std::string> watchReveals() {
        std::vector<std::string> shown;
        for (settle(); const Ref<UIView> reveal = openReveal(); settle()) {
            shown.push_back(reveal->path);
            for (int taps = 0; reveal && taps < 100; ++taps) {
                headless.run(0.5f);
                if (sees("Continue"))
                    tryPress("Continue");
                else if (reveal && reveal->path == OpenMysteryRewards)
                    swipe({Screen::size() / 2, Screen::size() / 2});
            }
            if (reveal) throw Exception("a reveal doesn't end");
        }
        return shown;
    }

    // Purchases that come late are delivered to those only.
    TestServer::Edit joinedLongAgo() {
        return [joined = server.now() - Duration::fromDays(4)](User& user) { user.dateJoined = joined; };
    }
    void bootOldAccount() { boot("veteran", joinedLongAgo()); }

    GlobalProgress balances() { return *server.user(player.id).globalProgress; }
    void setBalances(std::int64_t coins, std::int64_t cash) {
        server.edit(player.id, [=](User& user) {
            user.globalProgress->virtualCoins = coins;
            user.globalProgress->premium = cash;
        });
        headless.run(0.2f);
    }
    void expectTheBarToEndOnTheServersNumbers() {
        headless.run(1.5f);
        EXPECT_TRUE(sees(UIUtil::amountText(balances().premium)));
        EXPECT_TRUE(sees(UIUtil::amountText(balances().virtualCoins)));
    }
};

TEST_F(StoreScreensTest, AVeteranBuysOneOfEachKind) {
    boot("veteran");
    goToStore();
    const GlobalProgress before = balances();

    device().appStore.payment.answerNext(true);
    pressBuy(StoreSection::SPECIAL_OFFER, "store.offer.starter");
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal, OpenMysteryRewards));
    EXPECT_TRUE(waitUntilGone("Starter Pack"));
    EXPECT_EQ(balances().premium, before.premium + 100 + 3) << "with the case's";

    card(StoreSection::BAGS, "store.cuePack.gold");
    picture("store-cases");
    pressBuy(StoreSection::BAGS, "store.cuePack.gold");
    EXPECT_TRUE(waitToSee("Buy Amber Case?"));
    pressBuyIn(PurchaseConfirmationModal);
    EXPECT_THAT(watchReveals(), testing::ElementsAre(OpenMysteryRewards));
    EXPECT_FALSE(findView(PurchaseConfirmationModal));

    const auto longshots = [&] { return server.user(player.id).inventory->cueBalls.at("cueball_2")->quantity; };
    const auto longshotsBefore = longshots();
    pressBuy(StoreSection::CUE_BALLS, "store.cueBallPack.cueball_2");
    const Object& packs = waitForView(CueBallPurchaseEquipModal).object();
    settle();
    press(*packs.findChild("Frame/Body/Packs/Medium/Buy"));
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal));
    EXPECT_EQ(longshots(), longshotsBefore + 10);
    if (findView(CueBallPurchaseEquipModal)) pressBack();
    settle();
    EXPECT_TRUE(sees("× " + std::to_string(longshots())));

    setBalances(1000, 100);
    pressBuy(StoreSection::PREMIUM, "store.premiumPack.5");
    EXPECT_TRUE(waitToSee("No money is taken"));
    waitAndPress("Buy");
    settle();
    EXPECT_EQ(balances().premium, 1300);
    expectTheBarToEndOnTheServersNumbers();
    EXPECT_TRUE(sees("$34.99")) << "the row stays on its page";
    picture("store-cash");

    buyPack(StoreSection::COINS, "store.virtualPack.1");
    buyPack(StoreSection::TICKETS, "store.ticketPack.2");
    EXPECT_EQ(balances().virtualCoins, 51000);
    EXPECT_EQ(balances().premium, 1300 - 10 - 12);
    EXPECT_EQ(balances().tickets, before.tickets + 15);
    expectTheBarToEndOnTheServersNumbers();
    picture("store-coins");
}

TEST_F(StoreScreensTest, ADaysCueIsBoughtUpToItsLimitAndComesAnew) {
    boot("veteran");
    goToStore();
    pressBuy(StoreSection::DAILY_CUES, "store.dailyCue");
    server.delay(Duration::fromMilliseconds(25));
    for (int bought = 0; bought < 3; ++bought) {
        EXPECT_TRUE(waitToSee("left: " + std::to_string(3 - bought)));
        pressBuyIn(BuyCueModal);
        frames();
        // A double click: the answer comes before its second half is lifted.
        const Object& button = *findView(BuyCueModal)->object().findChild("Frame/Buttons/Buy");
        swipe(std::vector(12, screenPosition(*rectOf(button))));
        headless.run(0.2f);
        EXPECT_EQ(server.count<PurchaseItemCommand>(), bought + 1);
    }
    EXPECT_TRUE(waitToSee("That’s all for now"));
    pressBack();
    settle();
    EXPECT_TRUE(sees("Sold out"));

    server.jump(Duration::fromHours(8));
    reload();
    goToStore();
    EXPECT_FALSE(sees("Sold out"));
}

TEST_F(StoreScreensTest, ADaysCueThatHasLeftTheStoreIsNotOfferedOn) {
    boot("veteran");
    goToStore();
    pressBuy(StoreSection::DAILY_CUES, "store.dailyCue");
    waitForView(BuyCueModal);
    StoreItemsUpdatedMessage nextDay;
    nextDay.storeItems = service<StoreServiceApi>().getItemsByStoreType("virtualPack");
    server.push(player.id, "store", nextDay);
    EXPECT_TRUE(waitToSee("has left the store"));
    pictureAfter(1, "store-cue-gone");
    pressBuyIn(BuyCueModal);
    EXPECT_EQ(server.count<PurchaseItemCommand>(), 0);
}

TEST_F(StoreScreensTest, ABeginnerSeesWhatIsOpenAndALinkLeadsToItsSection) {
    boot("beginner");
    goToStore();
    std::vector<std::string> rows;
    for (const auto* row : store().object().getComponentsInChildren<StoreSectionController>())
        rows.push_back(row->object().name);
    EXPECT_THAT(rows, testing::ElementsAre("Cash", "Coins"));

    server.edit(player.id, [](User& user) { user.cueSchool->enabled = false; });
    waitAndPress("Home");
    waitForView(MainMenuScreen);
    await(flow().loadHyperlink("store/cue_ball"));
    EXPECT_TRUE(waitToSee("Longshot"));
    headless.run(0.7f);
    EXPECT_TRUE(sees("Rebound")) << "one card for each ball";
    picture("store-cue-balls");
}

TEST_F(StoreScreensTest, OffersStandInTheOrderOfTheirGroupsAndASaleShowsBothAmounts) {
    boot("veteran");
    goToStore();
    const auto offer = [](const std::string& id, const std::string& metadata) {
        return R"({"type": "StoreItemDefn", "storeItemType": "specialOffer", "storeItemId": ")" + id +
               R"(", "costs": [{"price": 5, "currency": "Premium"}], "metadata": {)" + metadata + "}},";
    };
    const auto push = [&](const std::string& offers) {
        StoreItemsUpdatedMessage news;
        news.storeItems =
            fromJson<StoreItems>('[' + offers + R"({"type": "StoreItemDefn", "storeItemType": "virtualPack",
            "storeItemId": "store.virtualPack.2", "costs": [{"price": 22, "currency": "Premium"}],
            "saleItem": {"percentMore": 20}, "metadata": {"items": [{"itemType": "Virtual", "quantity": 5000}]}}])");
        server.push(player.id, "store", news);
        headless.run(0.5f);
        std::string order;
        for (const auto* each : store().object().getComponentsInChildren<StoreItemController>())
            order += each->storeItemDefn()->storeItemId + ' ';
        return order;
    };
    EXPECT_EQ(push(offer("a", R"("specialOfferGroup": "A", "specialOfferGroupOrder": 2)") +
                   offer("b", R"("specialOfferGroup": "B")") + offer("hidden", R"("hidden": true)") +
                   offer("c", R"("specialOfferGroup": "C", "specialOfferGroupOrder": 1)") +
                   offer("a2", R"("specialOfferGroup": "A")")),
              "c a a2 b store.virtualPack.2 ");
    EXPECT_EQ(push(offer("d", R"("timerColor": "no colour")")), "d store.virtualPack.2 ");
    EXPECT_TRUE(sees("Special Offer"));
    EXPECT_TRUE(sees("5,000") && sees(" 6,000"));
    EXPECT_TRUE(sees("+20%"));
    EXPECT_EQ(card(StoreSection::SPECIAL_OFFER, "d").object().findChild("Timer/Label")->getComponent<Text>()->color().a,
              1);
    picture("store-sale");
}

TEST_F(StoreScreensTest, ShortOfCoinsAtAToursDoorHeIsLedToTheStoreAndBack) {
    replaceTemplate(LoadingVsMatch);
    boot("beginner", [](User& user) {
        user.globalProgress->virtualCoins = 20;
        user.globalProgress->premium = 0;
    });
    for (const char* door : {"Play Pool", "HeadToHead", "Play", "Get Coins"}) waitAndPress(door);
    waitForView(StoreScreenModal);

    pressBuy(StoreSection::COINS, "store.virtualPack.1");
    pressBuyIn(PurchaseConfirmationModal);
    waitAndPress("Get Cash");
    settle();
    buyCash();
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal)) << "the pack that he had asked for";
    waitForView(LoadingVsMatch);
    EXPECT_FALSE(findView(StoreScreenModal));
    EXPECT_EQ(balances().virtualCoins, 120);
    EXPECT_EQ(balances().premium, 30);
}

TEST_F(StoreScreensTest, TheStoreClosesAtExactlyTheMissingAmount) {
    boot("beginner", [](User& user) { user.cueSchool->enabled = false; });
    const auto visitFor = [&](CurrencyPrice fee, const char* button) {
        const Promise<> payable = flow().attemptDeductCurrency({fee});
        payable.fail(flow(), [] {});
        waitAndPress(button);
        settle();
        return payable;
    };
    EXPECT_THROW(await(visitFor({600, CurrencyType::Virtual}, "Not now")), NonFatalException);

    const Promise<> oneShort = visitFor({601, CurrencyType::Virtual}, "Get Coins");
    buyPack(StoreSection::COINS, "store.virtualPack.1");
    EXPECT_TRUE(findView(StoreScreenModal));
    pressBack();
    EXPECT_THROW(await(oneShort), NonFatalException);

    const Promise<> exact = visitFor({15, CurrencyType::Tickets}, "Get Tickets");
    buyPack(StoreSection::TICKETS, "store.ticketPack.1");
    await(exact);
    EXPECT_FALSE(findView(StoreScreenModal));
}

TEST_F(StoreScreensTest, HoweverAPurchaseEndsHeGetsWhatHePaidForOnce) {
    boot("veteran", [](User& user) { user.dateJoined = *user.dateJoined - Duration::fromDays(3); });
    Script<bool>& payment = device().appStore.payment;
    const auto tap = [&] { pressBuy(StoreSection::PREMIUM, "store.premiumPack.1"); };
    const auto payOffline = [&] {
        payment.answerNext(true, {.lateSeconds = 1});
        tap();
        headless.run(0.5f);
        server.cut();
        headless.run(2);
    };
    struct Ending {
        const char* name;
        std::function<void()> play;
        const char* told;
        int atOnce, afterARestart;
    };
    const Ending endings[] = {
        {"bought", [&] { payment.answerNext(true), tap(); }, nullptr, 40, 0},
        {"cancelled", [&] { payment.answerNext(false), tap(); }, nullptr, 0, 0},
        {"declined", [&] { payment.failNext("declined"), tap(); }, "couldn’t complete", 0, 0},
        {"two quick taps",
         [&] {
             payment.answerNext(true);
             StoreItemController& pack = card(StoreSection::PREMIUM, "store.premiumPack.1");
             pack.onBuyPress(), pack.onBuyPress();
         },
         nullptr, 40, 0},
        {"refused by the server",
         [&] { server.refuseNext<Fulfil>("INTERNAL_ERROR_VALIDATING_RECEIPT"), payment.answerNext(true), tap(); },
         "still being processed", 0, 40},
        {"cut for a while", [&] { payOffline(), server.mend(); }, nullptr, 40, 0},
        {"fulfilled and never confirmed",
         [&] { service<PurchaseServiceApi>().debugFailToConsume = true, payment.answerNext(true), tap(); }, nullptr, 40,
         0},
    };
    for (const Ending& ending : endings) {
        SCOPED_TRACE(ending.name);
        goToStore();
        const std::int64_t before = balances().premium;
        ending.play();
        settle(1800);
        if (ending.told) {
            EXPECT_TRUE(sees(ending.told));
            press("OK");
            settle();
        }
        EXPECT_TRUE(layer(LayerType::Popups).views().empty());
        EXPECT_EQ(balances().premium, before + ending.atOnce);
        expectTheBarToEndOnTheServersNumbers();

        reload();
        if (ending.afterARestart) {
            EXPECT_TRUE(waitToSee("has now arrived"));
            waitAndPress("OK");
            EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal));
        }
        EXPECT_EQ(balances().premium, before + ending.atOnce + ending.afterARestart);
        EXPECT_THAT(device().appStore.pendingOrders(), testing::IsEmpty());
    }
}

TEST_F(StoreScreensTest, ADeviceStoreThatWasOutOfReachIsAskedAgain) {
    for (int i = 0; i < 2; ++i) device().appStore.start.failNext("signed out");  // at the start, and when he goes there
    boot("veteran");
    const std::int64_t before = balances().premium;
    goToStore();
    buyCash();
    EXPECT_TRUE(sees("couldn’t complete"));
    press("OK");
    settle();
    buyCash();
    EXPECT_EQ(balances().premium, before + 40);
}

TEST_F(StoreScreensTest, WhatWasPaidBeforeAKillArrivesOnceTheAccountIsTwoDaysOld) {
    boot("veteran");
    const std::int64_t before = balances().premium;
    for (const auto& [section, id] : {std::pair{StoreSection::PREMIUM, "store.premiumPack.2"},
                                      {StoreSection::SPECIAL_OFFER, "store.offer.starter"}}) {
        goToStore();
        device().appStore.payment.answerNext(true, {.lateSeconds = 1});
        pressBuy(section, id);
        headless.run(0.5f);
        server.cut();
        headless.run(1);
        ReloadManager::reloadNextFrame("killed");
        waitUntil("the client has ended", FlowManager::instanceInvalid);
        server.mend();
        waitForFirstScreen();
    }
    EXPECT_EQ(balances().premium, before);
    EXPECT_EQ(device().appStore.pendingOrders().size(), 2u);

    server.jump(Duration::fromDays(4));  // the offer is over by now
    reload();
    waitAndPress("OK");
    EXPECT_EQ(server.count<Fulfil>(), 1) << "one after the other";
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal));
    waitAndPress("OK");
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal, OpenMysteryRewards));
    reload();
    EXPECT_EQ(balances().premium, before + 100 + 100 + 3);
    EXPECT_THAT(device().appStore.pendingOrders(), testing::IsEmpty());
}

TEST_F(StoreScreensTest, APackThatTheServerRefusesLeavesTheStoreAsItWas) {
    boot("beginner");
    goToStore();
    pressBuy(StoreSection::COINS, "store.virtualPack.1");
    waitForView(PurchaseConfirmationModal);
    server.edit(player.id, [](User& user) { user.globalProgress->premium = 0; });  // the client hears it too late
    dynamic_cast<ConfirmPurchaseModalController*>(findView(PurchaseConfirmationModal))->onBuy();
    EXPECT_TRUE(waitToSee("isn’t available right now"));
    waitAndPress("OK");
    settle();
    EXPECT_FALSE(findView(PurchaseConfirmationModal));
    setBalances(500, 10);
    buyPack(StoreSection::COINS, "store.virtualPack.1");
    EXPECT_EQ(balances().virtualCoins, 600);
}

TEST_F(StoreScreensTest, AnAnswerThatNeverComesHoldsUpThatPackAlone) {
    boot("beginner");
    goToStore();
    device().appStore.payment.neverAnswerNext();
    pressBuy(StoreSection::PREMIUM, "store.premiumPack.1");
    headless.run(1);
    headless.pause();
    headless.run(0.1f);
    headless.resume();
    headless.run(0.1f);
    const std::int64_t before = balances().virtualCoins;
    buyPack(StoreSection::COINS, "store.virtualPack.1");
    EXPECT_EQ(balances().virtualCoins, before + 100);
    expectTheBarToEndOnTheServersNumbers();
}

TEST_F(StoreScreensTest, WhatIsPaidAndNotYetDeliveredIsNotSoldAgain) {
    bootOldAccount();
    goToStore();
    server.refuseNext<FulfillRealMoneyPurchasedItemCommand>("INTERNAL_ERROR");
    for (const char* const answer : {"couldn’t complete", "still being processed"}) {
        buyCash();
        EXPECT_TRUE(waitToSee(answer));
        waitAndPress("OK");
        EXPECT_TRUE(waitToSee("is on its way"));
    }
    pictureAfter(0.5f, "store-on-its-way");
    server.refuseNext<Fulfil>("INTERNAL_ERROR");
    waitAndPress("Home");
    waitUntil("the main menu has tried, too", [this] { return server.count<Fulfil>() == 2; });
    goToStore();
    card(StoreSection::PREMIUM, "store.premiumPack.1");
    EXPECT_TRUE(sees("is on its way"));
    EXPECT_THAT(device().appStore.pendingOrders(), testing::SizeIs(1));
}

TEST_F(StoreScreensTest, APurchaseOfAnotherAccountOnTheDeviceIsPutAwayWithoutAWord) {
    bootOldAccount();
    goToStore();
    service<PurchaseServiceApi>().debugFailToConsume = true;  // as when the game is killed before
    buyCash();
    ASSERT_THAT(device().appStore.pendingOrders(), testing::SizeIs(1));
    preferences().deleteAll();
    headless.application.facts.deviceId = "another account's token";
    server.makeUser(joinedLongAgo(), "veteran", headless.application.facts.deviceId);
    reload();
    waitUntil("the order is confirmed", [] { return device().appStore.pendingOrders().empty(); });
    headless.run(1);
    EXPECT_FALSE(sees("has now arrived"));
}

TEST_F(StoreScreensTest, NothingCostsMoneyWhereTheServerTakesNone) {
    server.settings.sellsForMoney = false;
    server.restart();
    boot("veteran", [](User& user) {
        user.globalProgress->premium = 0;
        user.rewardSeason->activeEntry->boughtSeasonPass = false;
    });
    waitAndPress("Season Pass");
    EXPECT_TRUE(waitToSee("Skyline Penthouse"));
    EXPECT_FALSE(sees("Get Premium"));
    pictureAfter(1, "season-without-sale");
    pressBack();
    goToStore();
    EXPECT_THAT(reachableControls(), testing::Not(testing::Contains(testing::Field(&Object::name, "Cash"))));
    const auto cards = store().object().getComponentsInChildren<StoreItemController>();
    EXPECT_FALSE(cards.empty());
    for (const StoreItemController* const each : cards)
        EXPECT_FALSE(each->storeItemDefn()->isRealMoneyItem()) << each->storeItemDefn()->storeItemId;
    pressBuy(StoreSection::BAGS, "store.cuePack");
    pressBuyIn(PurchaseConfirmationModal);
    EXPECT_TRUE(waitToSee("Win more in cases"));
    pictureAfter(0.5f, "cash-not-sold");
}

TEST_F(StoreScreensTest, AFeaturedOfferIsBoughtFromTheMainMenuByWayOfTheStore) {
    boot("veteran", [](User& user) { user.globalProgress->premium = 0; });
    openModal(FeaturedOffersModal, FeaturedOfferLoadData{"deal", {"store.gone", "store.offer.dailyDeal"}});
    const auto& deal = *findView(FeaturedOffersModal)->getComponentInChildren<StoreItemController>();
    const std::string ball = deal.storeItemDefn()->metadata.items.at(0).cueBallId;
    findView(FeaturedOffersModal)->loadData<FeaturedOfferLoadData>().cueBallToEquip = ball;
    EXPECT_TRUE(sees("40% off"));
    picture("offer-daily-deal");
    press(*deal.object().findChild("Buy"));
    waitAndPress("Get Cash");
    waitForView(StoreScreenModal);
    buyCash();
    waitForView(PurchasedItemModal);
    watchReveals();
    EXPECT_TRUE(waitToSee("Purchased"));
    headless.run(0.5f);
    const User user = server.user(player.id);
    EXPECT_EQ(user.inventory->cueBalls.at(ball)->quantity, 35);
    EXPECT_EQ(user.inventory->selectedBag().selectedCueBallId, ball);

    pressBack();
    settle();
    openModal(FeaturedOffersModal, FeaturedOfferLoadData{"deal", {"store.offer.dailyDeal"}});
    EXPECT_TRUE(sees("This offer has ended"));
    pressBack();
    waitAndPress("OfferTile");
    waitForView(FeaturedOffersModal);
    EXPECT_TRUE(sees("Ends in"));
}

TEST_F(StoreScreensTest, AChainIsBoughtToItsEnd) {
    boot("veteran");
    const std::int64_t before = balances().tickets;
    const Object& tile =
        *findView(MainMenuScreen)->getComponentInChildren<EndlessOffersWidget>()->object().findChild("Badge");
    EXPECT_TRUE(tile.isActive());
    press("Endless");
    waitForView(EndlessOffersScreen);
    pressBack();
    settle();
    EXPECT_FALSE(tile.isActive()) << "he has seen it";

    press("Endless");
    const auto cards = waitForView(EndlessOffersScreen).object().getComponentsInChildren<EndlessOfferItemController>();
    for (int step = 1; step <= 9; ++step) {
        SCOPED_TRACE(step);
        EndlessOfferItemController& next = *cards.at(std::max(step - 7, 0));
        const Object& button = *next.object().findChild("Buy");
        waitUntil("its card is open", [&] {
            return next.storeItemDefn()->storeItemId == "store.endless." + std::to_string(step) &&
                   button.getComponent<TavButton>()->interactable();
        });
        settle();
        if (step == 8) picture("endless-near-its-end");
        press(button);
        headless.run(1);
        watchReveals();
    }
    EXPECT_TRUE(waitToSee("All collected!"));
    waitUntil("it has closed", [&] { return !findView(EndlessOffersScreen); });
    EXPECT_FALSE(tile.parent()->isActive());
    EXPECT_EQ(server.count<PurchaseItemCommand>(), 9);
    EXPECT_EQ(balances().tickets, before + 3);
}

TEST_F(StoreScreensTest, TheWebStoreIsEnteredByItsLinkAndItsPurchasesAreCollected) {
    boot("beginner");
    const auto find = [](const std::string& page, const std::string& pattern) {
        std::smatch found;
        return std::regex_search(page, found, std::regex(pattern)) ? found[1].str() : "";
    };
    const auto page = [&](const std::string& address) {
        return std::string(server.core().answer({.target = address}).body.text());
    };
    application().openLink(find(page("/webstore"), "--link '([^']+)"));
    waitAndPress("Yes");
    settle();
    const std::string token = find(device().browser.opened().at(0), "/webstore\\?token=(.+)");
    for (const char* item : {"store.premiumPack.1", "store.premiumPack.2"}) {
        const std::string order = find(page("/webstore?token=" + token), "name=order value=\"(\\w+)");
        server.core().answer({"POST", "/webstore", {}, "token=" + token + "&order=" + order + "&item=" + item});
    }
    waitAndPress("No");  // he is on the home screen
    goToStore();
    press("Home");
    waitAndPress("Yes");
    EXPECT_THAT(watchReveals(), testing::ElementsAre(PurchasedItemModal, PurchasedItemModal));
    EXPECT_EQ(balances().premium, 50 + 40 + 100);
}

TEST_F(StoreScreensTest, ThePassIsAdvertisedUntilHeHasIt) {
    boot("veteran", [](User& user) { user.rewardSeason->activeEntry->boughtSeasonPass = false; });
    goToStore();
    picture("store-pass");
    press("Get Pass");
    const Object& modal = waitForView(SeasonPassPurchaseScreen).object();
    settle();
    device().appStore.payment.answerNext(true);
    press(*modal.findChild("Frame/Body/Offers/Pass/Buy"));
    waitForView(KrellPassUnlockScreen);
    waitAndPress("Continue");
    EXPECT_TRUE(waitUntilGone("Get Pass"));
    EXPECT_TRUE(server.user(player.id).rewardSeason->activeEntry->boughtSeasonPass);
}

}  // namespace
