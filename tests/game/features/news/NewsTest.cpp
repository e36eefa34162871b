#include <gmock/gmock.h>

#include "game/core/time/TimeUtil.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/news/api/MessagingCommands.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/features/news/api/NewsLoadData.h"
#include "game/features/news/api/TemplatePaths.h"
#include "game/features/news/api/UserMessageCommands.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/UserMessageData.h"
#include "server/features/Rewards.h"
#include "tests/support/GameTest.h"

namespace {

using testing::ElementsAre;
using Ids = std::vector<std::string>;
using Category = MOTDMessageItem::Category;

class NewsTest : public GameTest {
protected:
    template<class Item = MOTDMessageItem>
    static std::shared_ptr<Item> message(const std::string& id, const std::function<void(Item&)>& edit = {}) {
        const auto item = std::make_shared<Item>();
        item->id = item->header = id;
        item->channels = {MessageItem::channel_mainMenu};
        if (edit) edit(*item);
        return item;
    }
    void push(const std::vector<std::shared_ptr<MessageItem>>& items) {
        MessagesUpdatedMessage update;
        for (const auto& item : items) {
            update.updatedMessages.set(item->id, item);
            update.orderedIds.push_back(item->id);
        }
        server.push(player.id, "messaging", update);
        headless.run(0.5f);
    }
    void openMessages() {
        service<DeepLinkingServiceApi>().setDeepLinkDescriptionFromString("corvane://messages");
        waitForView(TemplatePaths::SocialScreen);
        ASSERT_TRUE(waitToSee("Welcome to Corvane"));
    }
    void rewardForBringing(const std::string& newcomerId) {
        server.transact([&](server::Transaction& tx) {
            const auto grant = std::make_shared<SentReferralRewardGrant>();
            grant->userId = newcomerId;
            server::Prize prize;
            prize.bag = BagType::silver;
            server::addGrant(tx, tx.user(player.id), grant, GrantReason::sentReferralBonus,
                             tx.catalogue().rewardOf(prize, 1));
        });
    }
    void letServerInterrupt() {
        server.settings.interruptsPlayers = true;
        server.restart();
    }
};

TEST(MessageConditions, KnowCountriesAndNothingElse) {
    User user;
    user.countryCodeIso2 = "DE";
    const auto holds = [&](const char* text) {
        return ProgressiveRewardExpressionHandler::didMeetRequirement(text, user);
    };
    for (const char* text : {"inCountry('US', 'DE')", "notInCountry()", "inCountry('DE') && notInCountry('FR')"})
        EXPECT_TRUE(holds(text)) << text;
    for (const char* text : {"inCountry('de')", "notInCountry('DE')", "inCountry(DE)"})
        EXPECT_FALSE(holds(text)) << text;
    for (const char* text : {"1 + 1", "'DE'", "inCountry('DE", "isRich()"})
        EXPECT_THROW(holds(text), Exception) << text;
}

TEST_F(NewsTest, MessagesAreChosenByPlaceTimeAndCondition) {
    boot("veteran");
    const auto progressive = [](const std::string& id, int order, const std::string& condition) {
        return message<MOTDMessageItem>(id, [&](MOTDMessageItem& item) {
            item.category = "ProgressiveRewards";
            item.order = order;
            item.clientSideExpression = condition;
        });
    };
    push({message("due"), message("seen"), message("again"),
          message<MOTDMessageItem>("nowhere", [](MOTDMessageItem& item) { item.channels.clear(); }),
          progressive("second", 2, " "), progressive("broken", 0, "inCountry("),
          progressive("first", 1, "notInCountry('XX')")});
    currentUser()->messagingUserStates["seen"].nextDisplayTime = TimeUtil::now() + Duration::fromMinutes(1);
    currentUser()->messagingUserStates["again"].nextDisplayTime = TimeUtil::now() - Duration::fromSeconds(1);
    const auto chosen = [](MessagingProcessor::Channel channel, bool bypass, Category category) {
        Ids ids;
        for (const auto& motd : MessagingProcessor::getMOTDItems(channel, bypass, category)) ids.push_back(motd->id);
        return ids;
    };
    EXPECT_THAT(chosen("Main Menu", false, Category::Default), ElementsAre("due", "again"));
    EXPECT_THAT(chosen("Battle", false, Category::Default), ElementsAre());
    EXPECT_THAT(chosen({}, true, Category::Default), ElementsAre("due", "seen", "again", "nowhere"));
    EXPECT_THAT(chosen("Main Menu", false, Category::ProgressiveRewards), ElementsAre("first", "second"));
}

TEST_F(NewsTest, AMessageOfTheDayComesOnceAndTheOthersWhenHeAsksForOffers) {
    letServerInterrupt();
    makePlayer("veteran");
    server.transact([&](server::Transaction& tx) {
        tx.user(player.id).messagingUserStates["newVenue.12"].nextDisplayTime = Instant::latest();
    });
    startClient();
    waitForView(TemplatePaths::MOTDModal);
    EXPECT_TRUE(sees("This Season"));
    EXPECT_TRUE(sees("Ends in"));
    pressBack();
    settle();
    openMessages();
    waitAndPress("Back");
    waitForView(TemplatePaths::MainMenuScreen);
    headless.run(2);
    EXPECT_FALSE(findView(TemplatePaths::MOTDModal));

    openMessages();
    waitAndPress("View offers");
    Ids order;
    waitUntil("the slides come", [&] {
        const UIView* const popup = layer(LayerType::Popups).getCurrentView();
        if (!popup || ui().isBusy() || (!order.empty() && order.back() == popup->path)) return false;
        order.push_back(popup->path);
        if (popup->path != TemplatePaths::MOTDModal) pressBack();
        return popup->path == TemplatePaths::MOTDModal;
    });
    EXPECT_THAT(order, ElementsAre(TemplatePaths::EndlessOffersScreen, TemplatePaths::FeaturedOffersModal,
                                   TemplatePaths::ProgressiveRewardsModal, TemplatePaths::MOTDModal));
    waitAndPress("Next");
    pictureAfter(1, "message-of-the-day-slides");
    EXPECT_TRUE(sees("Nine-Ball Ladder"));
}

TEST_F(NewsTest, AMessageWaitsUntilHeHasClosedHisSettings) {
    boot("veteran");
    push({message("due")});
    openModal(TemplatePaths::SettingsScreen);
    waitForView(TemplatePaths::SettingsScreen);
    MessagingProcessor::processAllMessages(MessageItem::channel_mainMenu).done();
    headless.run(2);
    EXPECT_FALSE(findView(TemplatePaths::MOTDModal));
    pressBack();
    waitForView(TemplatePaths::MOTDModal);
}

Ids markedSeen;

TEST_F(NewsTest, SlidesGoRoundAndThoseThatMustBeViewedCountOnlyWhenShown) {
    markedSeen.clear();
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<UpdateMessagingStateCommand>([](server::Transaction&, const UpdateMessagingStateParams& asked) {
            markedSeen.insert(markedSeen.end(), asked.messageIds.begin(), asked.messageIds.end());
            return Empty();
        });
    };
    server.restart();
    boot("veteran");
    const auto mustView = [](MOTDMessageItem& item) { item.mustView = true, item.link = "messages"; };
    openModal(TemplatePaths::MOTDModal, MOTDLoadData{{message("Alpha"), message<MOTDMessageItem>("Beta", mustView),
                                                      message<MOTDMessageItem>("Gamma", mustView), message("Delta")}});
    EXPECT_THAT(markedSeen, ElementsAre("Alpha", "Delta"));
    waitAndPress("Previous");
    ASSERT_TRUE(waitToSee("Delta"));
    headless.run(4.5f);
    EXPECT_TRUE(sees("Delta"));
    headless.run(7);
    EXPECT_TRUE(sees("Beta"));
    waitAndPress("Continue");
    waitForView(TemplatePaths::SocialScreen);
    EXPECT_THAT(markedSeen, ElementsAre("Alpha", "Delta", "Beta"));
}

TEST_F(NewsTest, TheInboxShowsNewsPaysRewardsAndClearsWhatIsRead) {
    const TestUser newcomer = server.makeUser([](User& user) { user.username = "Nia"; });
    boot("veteran", [&](User& user) {
        const auto note = [&](const char* id, int hoursAgo, const char* category) {
            user.userMessageData->messages.push_back({id, "", server.now() - Duration::fromMinutes(60 * hoursAgo), "",
                                                      id, "From the house", true, category});
        };
        note("Older mission", 9, "AutoClaimedAchievementReward");
        note("Newer mission", 2, "AutoClaimedAchievementReward");
        note("<b>A note", 1, "");
    });
    rewardForBringing(newcomer.id);
    openMessages();
    ASSERT_TRUE(waitToSee("Thanks for the company"));
    pictureAfter(1, "messages");
    EXPECT_FALSE(sees("Older mission"));

    waitAndPress("Welcome to Corvane");
    ASSERT_TRUE(waitToSee("Your rivals here"));
    pictureAfter(1, "news-popup");
    waitAndPress("OK");
    const std::int64_t before = currentUser()->globalProgress->virtualCoins;
    waitAndPress("On the House");
    waitAndPress("Collect");
    ASSERT_TRUE(waitToSee("You received"));
    waitAndPress("Continue");
    EXPECT_TRUE(waitUntilGone("On the House"));
    EXPECT_EQ(currentUser()->globalProgress->virtualCoins, before + server.catalogue().fees(0.5, 12));

    waitAndPress("Newer mission");
    waitAndPress("Thanks");
    waitAndPress("<b>A note");
    waitUntil("the inbox is empty", [&] { return server.user(player.id).userMessageData->messages.empty(); });
    EXPECT_EQ(server.count<ClearUserMessageItemCommand>(), 3);

    waitAndPress("Thanks for the company");
    ASSERT_TRUE(waitToSee("Nia joined with your code"));
    waitAndPress("Collect");
    waitForView(TemplatePaths::OpenMysteryRewards);
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty());
}

TEST_F(NewsTest, WhoJoinedWithHisCodeAndHasDeletedTheAccountIsCalledAFriend) {
    boot("veteran");
    rewardForBringing("somebody who has gone");
    openMessages();
    waitAndPress("Thanks for the company");
    EXPECT_TRUE(waitToSee("A friend joined with your code"));
}

TEST_F(NewsTest, AlertsRunInTurnUntilOneIsTappedAndStayAway) {
    boot("veteran");
    const auto alert = message<AlertMessageItem>("Closing time", [&](AlertMessageItem& item) {
        item.description = "The tables are brushed tonight, and the hall is closed for an hour.";
        item.body = "We are back at eleven.";
        item.modalButtonText = "Read on";
        item.link = "messages";
        item.purgeTime = server.now() + Duration::fromDays(1);
    });
    const auto notice =
        message<AlertMessageItem>("Notice", [](AlertMessageItem& item) { item.description = "New felt today"; });
    push({notice, alert});
    ASSERT_TRUE(waitToSee("New felt today"));
    ASSERT_TRUE(waitToSee("The tables are brushed", 900)) << "a wide window takes longer to cross";
    waitAndPress("Inventory");
    waitForView(TemplatePaths::InventoryScreen);
    waitAndPress("Home");
    waitForView(TemplatePaths::MainMenuScreen);
    EXPECT_TRUE(sees("The tables are brushed")) << "the ticker has begun anew";
    pictureAfter(4, "alert-banner");
    press(*find("Alerts").findChild("Plate"));
    waitAndPress("Read on");
    waitForView(TemplatePaths::SocialScreen);
    EXPECT_TRUE(server.user(player.id).clientSettings->alertsSeen.contains("Closing time"));
    push({alert});
    headless.run(4);
    EXPECT_FALSE(sees("The tables are brushed"));
}

}  // namespace
