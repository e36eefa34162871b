// Lets a computer opponent say one of the chat's ready-made lines now and then.
#pragma once
#include <memory>
#include <string>
#include <vector>

struct InGameChatItem;

// On the event bus.
struct H2HAIChatMessagesUpdatedEvent {
    std::shared_ptr<InGameChatItem> chatMessage;
};

class AIChatController {
public:
    // A key with "emoji" in it is part of an emoji's address, any other is a phrase's id: phrases are translated.
    static constexpr const char* goodLuckIdentifier = "chat-text-1";
    static constexpr const char* niceBreakIdentifier = "chat-text-2";
    static constexpr const char* greatShotIdentifier = "chat-text-3";
    static constexpr const char* niceRunIdentifier = "chat-text-4";
    static constexpr const char* dontScratchIdentifier = "chat-text-5";
    static constexpr const char* goodGameIdentifier = "chat-text-6";
    static constexpr const char* oopsIdentifier = "chat-text-7";
    static constexpr const char* wowIdentifier = "chat-text-8";
    static constexpr const char* angryEmojiId = "emojis_3_1";
    static constexpr const char* laughEmojiId = "emojis_5_1";
    static constexpr const char* coolEmojiId = "emojis_6_1";

    // The odds are in percent. The line comes after half a second to two; it is not taken back meanwhile.
    void attemptAnyMessage(const std::string& search, float odds);
    void attemptAnyMessage(const std::vector<std::string>& searches, float odds,
                           bool skipDelay = false);  // one of them
    static bool shouldSendChatMessage(float odds);
    std::shared_ptr<InGameChatItem> getInGameChatMessageItem(const std::string& search, bool emoji);  // or null

private:
    void say(const std::string& search, bool skipDelay);
};
