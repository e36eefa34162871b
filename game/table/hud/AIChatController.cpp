/*
 * Rolls the odds, looks up a chat item for the chosen key and publishes it on the event bus after
 * a delay. The lookup comes before the delay, so a key without an allowed item ends quietly and
 * schedules nothing.
 */
#include "game/table/hud/AIChatController.h"

#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NumberedTexts.h"
#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/h2h/api/H2HServiceApi.h"

bool AIChatController::shouldSendChatMessage(float odds) {
    return static_cast<float>(sharedRandom().range(0, 100)) <= odds;
}

void AIChatController::attemptAnyMessage(const std::string& search, float odds) {
    if (!search.empty() && shouldSendChatMessage(odds)) say(search, false);
}

void AIChatController::attemptAnyMessage(const std::vector<std::string>& searches, float odds, bool skipDelay) {
    // There is one roll for the whole list, so more entries don't make a message likelier.
    if (searches.empty() || !shouldSendChatMessage(odds)) return;
    say(searches[sharedRandom().range(0, static_cast<int>(searches.size()))], skipDelay);
}

void AIChatController::say(const std::string& search, bool skipDelay) {
    auto line = getInGameChatMessageItem(search, search.find("emoji") != std::string::npos);
    if (!line) return;
    // Phrases are replaced by a new item with translated text, under a key such as
    // "ingamechat.chat-text-1"; emojis go out as found.
    if (line->isPreCannedText())
        line = std::make_shared<PreCannedTextChatItem>(search, localizedInAnyWords("ingamechat." + search));
    EventBusRef& bus = *EventBusRef::instance();
    // The callback holds the line itself and not this controller, so it doesn't depend on the
    // controller still being there.
    delayedCall(bus, skipDelay ? 0 : sharedRandom().range(0.5f, 2.f),
                [&bus, line] { bus.eventBus().publish(H2HAIChatMessagesUpdatedEvent{line}); });
}

std::shared_ptr<InGameChatItem> AIChatController::getInGameChatMessageItem(const std::string& search, bool emoji) {
    auto* const h2h = ServiceLocator::safeGetService<H2HServiceApi>();
    if (!h2h) return nullptr;
    for (const auto& item : h2h->getInGameChatData().filteredAllowableChatItems) {
        if (emoji && item->isEmoji() && item->getEmojiChatItem()->imageUrl.find(search) != std::string::npos)
            return item;
        if (!emoji && item->isPreCannedText() && item->getPreCannedTextChatItem()->id == search) return item;
    }
    return nullptr;
}
