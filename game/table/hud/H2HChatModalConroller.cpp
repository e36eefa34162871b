/*
 * Offers the allowed chat items as choices and sends the one that is pressed. On loading, the
 * screen copies a text or an emoji template for each item and hands the copy its item with a
 * callback. A press travels from the copy through that callback to the screen, which sends the
 * item through the H2H service and closes. The start of a pocket call closes the screen too, with
 * nothing sent.
 */
#include "game/table/hud/H2HChatModalConroller.h"

#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/table/hud/H2HGameUIController.h"
#include "game/ui/widgets/WebImage.h"

void ChatMessageItem::describe(TypeDescription<ChatMessageItem>& type) {
    type.name("ChatMessageItem")
        .base<Component>()
        .field("textField", &ChatMessageItem::textField)
        .field("emojiImage", &ChatMessageItem::emojiImage)
        .operation("onPress", &ChatMessageItem::onPress);
}

Promise<> ChatMessageItem::setData(Item item, std::function<void(const Item&)> onChosen) {
    inGameChatItem = item;
    callback = std::move(onChosen);
    if (item->isEmoji() && emojiImage) return emojiImage->setImageUrl(item->getEmojiChatItem()->imageUrl);
    // A text for a choice without a text field ends here too. The failure comes as a rejected
    // promise, so the caller handles it just like an image that fails to load.
    if (!item->isPreCannedText() || !textField)
        return Promise<>::rejected(
            std::make_exception_ptr(Exception("ChatMessageItem does not support this type of chat item.")));
    textField->setText(item->getPreCannedTextChatItem()->text);
    return Promise<>::resolved();
}

void ChatMessageItem::onPress() {
    if (callback) callback(inGameChatItem);
}

void H2HChatModalConroller::describe(TypeDescription<H2HChatModalConroller>& type) {
    type.name("H2HChatModalConroller")
        .base<UIScreen>()
        .field("textTemplate", &H2HChatModalConroller::textTemplate, required)
        .field("emojiTemplate", &H2HChatModalConroller::emojiTemplate, required);
}

// It doesn't wait for the emojis, since the shot clock runs; one that can't be fetched is left out.
void H2HChatModalConroller::afterLoad() {
    UIScreen::afterLoad();
    auto& h2h = service<H2HServiceApi>();
    for (const auto& item : h2h.getInGameChatData().filteredAllowableChatItems) {
        // What isn't a pre-canned text gets the emoji template; if it isn't an emoji either,
        // setData rejects it and the copy is hidden.
        const ChatMessageItem& model = item->isPreCannedText() ? *textTemplate : *emojiTemplate;
        ChatMessageItem* const choice = instantiate(model, model.object().parent());
        choice->object().setActive(true);
        choice->setData(item, [this](const auto& chosen) { onChatMessagePressed(chosen); })
            .done(*choice, [] {}, [choice](std::exception_ptr) { choice->object().setActive(false); });
    }
    EventBusRef::instance()->eventBus().subscribe<PocketCallUIEvent>(whileLoaded(), [this](const auto& event) {
        if (event.enter) dismiss();
    });
}

void H2HChatModalConroller::onChatMessagePressed(const ChatMessageItem::Item& item) {
    // A press before loading is done is dropped: nothing is sent and the screen stays open.
    if (loadState() != LoadState::DONE_LOADING) return;
    service<H2HServiceApi>().sendInGameChatMessage(item);
    dismiss();
}
