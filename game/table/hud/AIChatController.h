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
    // A key with "emoji" in it is looked for in the addresses of the emojis, any other in the phrases.
    static constexpr const char* goodLuckIdentifier = "good luck";
    static constexpr const char* niceBreakIdentifier = "nice break";
    static constexpr const char* greatShotIdentifier = "great shot";
    static constexpr const char* niceRunIdentifier = "nice run";
    static constexpr const char* dontScratchIdentifier = "don't scratch";
    static constexpr const char* goodGameIdentifier = "good game";
    static constexpr const char* oopsIdentifier = "oops";
    static constexpr const char* wowIdentifier = "wow";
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
