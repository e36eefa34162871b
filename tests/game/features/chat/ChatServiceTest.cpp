/*
 * Follows chat in both directions: messages pushed by the scripted server reach the subscriber's
 * callback, and written ones pass the anti-spam limit before they become commands. Subscriptions
 * to one channel share a single server subscription, which starts with the first and stops with
 * the last. The fixture keeps the latest list given to a callback in history, so the tests look at
 * the channel as a subscriber sees it.
 */
#include "game/features/chat/service/ChatService.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ChatServiceTest : public ScriptedServiceTest {
protected:
    ChatServiceTest() {
        // The limit is JSON inside a JSON string: one message in 5 seconds.
        logInWith("{}", R"({"settings": {"chatAntiSpamSettings": "[{\"maxAllowed\": 1, \"durationInSecs\": 5}]"}})");
        // Drops what the login sent, so that tests see only chat commands.
        takeCommands();
    }

    ChatServiceApi::Subscription join() {
        const auto subscription = std::make_shared<ChatChannelSubscription>(
            ChatChannelSubscription{"club", [this](const ChatMessages& messages) { history = messages; }});
        chat.registerSubscription(subscription);
        settle();
        return subscription;
    }
    void receive(int id) {
        pushNow("chat", "ChatChannelUpdatedMessage",
                R"("channelId": "club", "messages": [{"sender": {"imageUrl": "http://a/b"}, "id": )" +
                    std::to_string(id) + "}]");
    }

    ChatServiceApi& chat = link->add<ChatServiceApi, ChatService>();
    ChatMessages history;
};

TEST_F(ChatServiceTest, SubscribersShareAChannelOfTheLastFiftyMessages) {
    const auto first = join(), second = join();
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("StartChatChannelSubscription")));
    for (int id = 1; id <= 51; ++id) receive(id);
    // A repeat of the newest id must not count: ids 2 to 51 make exactly fifty, and a second 51
    // would push 2 out.
    receive(51);
    ASSERT_EQ(history.size(), 50u);
    EXPECT_EQ(history.front()->id, 2);
    EXPECT_EQ(history.back()->sender->imageUrl, "https://a/b");

    chat.unregisterSubscription(first);
    settle();
    EXPECT_THAT(takeCommands(), IsEmpty());
    chat.unregisterSubscription(second);
    settle();
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("StopChatChannelSubscription")));
    EXPECT_EQ(failureOf(chat.sendMessage(second, ChatMessage("Hello?"))), "Invalid chat subscription");
}

TEST_F(ChatServiceTest, WhatIsWrittenTooFastStaysOnTheDevice) {
    const auto subscription = join();
    answerNext();
    takeCommands();
    for (const char* const text : {"one", "two"}) chat.sendMessage(subscription, ChatMessage(text)).done();
    settle();
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("one")));
    ASSERT_EQ(history.size(), 1u);
    // The server has pushed no message, so this entry was made locally, and -1 marks it as having
    // no server id.
    EXPECT_EQ(history[0]->id, -1);
    answerNext();

    // Goes past the 5-second window, so the next message is sent again.
    headless.run(6);
    chat.sendMessage(subscription, ChatMessage("three")).done();
    settle();
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("three")));
}

}  // namespace
