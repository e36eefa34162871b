/*
 * Pops up a player's chat phrase or emoji in a bubble with a sound. Messages from a list are
 * filtered by sender, by kind and by the ids already handled, which all bubbles share; a computer
 * opponent's items come in directly and skip that record. Both ways end in pop, which fills the
 * bubble, shows it and, except for rematch messages, sets the timer that hides it.
 */
#include "game/table/hud/H2HChatBubble.h"

#include <set>

#include "engine/audio/AudioClip.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/ui/widgets/WebImage.h"

namespace {

constexpr float secondsShown = 3;

PerRun<std::set<std::int64_t>> messagesShown;

bool isAboutRematch(const InGameChatItem* item) {
    const PreCannedTextChatItem* const phrase = item ? item->getPreCannedTextChatItem() : nullptr;
    return phrase &&
           (phrase->id == H2HServiceApi::requestedRematchChatId || phrase->id == H2HServiceApi::rejectedRematchChatId);
}

}  // namespace

void H2HChatBubble::describe(TypeDescription<H2HChatBubble>& type) {
    type.name("H2HChatBubble")
        .base<Component>()
        .field("messageField", &H2HChatBubble::messageField, required)
        .field("emojiImage", &H2HChatBubble::emojiImage, required)
        .field("animator", &H2HChatBubble::animator, required)
        .field("bubbleBelow", &H2HChatBubble::bubbleBelow)
        .field("textPopupSFX", &H2HChatBubble::textPopupSFX)
        .field("rematchMessagesOnly", &H2HChatBubble::rematchMessagesOnly);
}

// Afterwards, messages that were already handled can pop up again if they are still in a list.
void H2HChatBubble::resetChatMessageHistory() { messagesShown->clear(); }

// The last test splits the messages between two kinds of bubble: one takes rematch requests and
// rejections, the other everything else, including messages without an item.
bool H2HChatBubble::isForThisBubble(const ChatMessage& message) const {
    return message.sender && message.sender->id == userId && !messagesShown->contains(message.id) &&
           isAboutRematch(message.inGameChatItem()) == rematchMessagesOnly;
}

// Of three new messages the third alone pops up and is reported to analytics, but all three are
// recorded, so the first two do not turn up later.
bool H2HChatBubble::showNewMessageInList(const std::vector<std::shared_ptr<ChatMessage>>& chatMessages) {
    if (userId.empty()) return false;
    const ChatMessage* latest = nullptr;
    for (const auto& message : chatMessages) {
        if (!isForThisBubble(*message)) continue;
        // Recording 0 would block every later line that has no number.
        if (message->id != 0) messagesShown->insert(message->id);  // a computer's made-up line has no number
        latest = message.get();
    }
    if (!latest) return false;
    pop(latest->inGameChatItem());
    GameAnalyticsUtils::sendAnalyticsH2HChatMessage(*latest);
    return true;
}

void H2HChatBubble::showNewMessageInList(const std::shared_ptr<InGameChatItem>& item) {
    const bool isComputer = userId.find("bot") != std::string::npos;
    if (isComputer && item && (item->isEmoji() || item->isPreCannedText())) pop(item.get());
}

void H2HChatBubble::pop(const InGameChatItem* item) {
    const EmojiChatItem* const emoji = item ? item->getEmojiChatItem() : nullptr;
    const PreCannedTextChatItem* const phrase = item ? item->getPreCannedTextChatItem() : nullptr;
    emojiImage->object().setActive(emoji);
    messageField->object().setActive(!emoji);
    messageField->setText(phrase ? phrase->text : "");
    // A picture that fails to load is ignored; the bubble still shows and hides as usual.
    if (emoji) emojiImage->setImageUrl(emoji->imageUrl).done(*this, [] {}, [](std::exception_ptr) {});
    if (auto* const sound = SoundManager::instance()) sound->playSfx(textPopupSFX);
    show(true);
    // Stops the timer of the previous message, which would otherwise hide this one too early.
    hiding.kill();
    if (!rematchMessagesOnly) hiding = delayedCall(*this, secondsShown, [this] { show(false); });
}

void H2HChatBubble::show(bool isShown) {
    animator->setBool("on", isShown);
    // The bubble underneath is made transparent while this one is up, so that the two do not
    // overlap visibly.
    if (bubbleBelow) bubbleBelow->alpha = isShown ? 0 : 1;
}
