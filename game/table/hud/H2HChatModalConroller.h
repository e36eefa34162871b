// The phrases and emojis that a player may send to his opponent. Picking one sends it.
#pragma once
#include <functional>
#include <memory>

#include "game/ui/framework/views/UIScreen.h"

class Text;
class WebImage;
struct InGameChatItem;

class ChatMessageItem : public Component {
public:
    static void describe(TypeDescription<ChatMessageItem>& type);
    using Item = std::shared_ptr<InGameChatItem>;

    // Resolves when it can be seen.
    Promise<> setData(Item item, std::function<void(const Item&)> onChosen);

private:
    void onPress();

    Ref<Text> textField;  // a choice for phrases has this, one for emojis the next
    Ref<WebImage> emojiImage;
    Item inGameChatItem;
    std::function<void(const Item&)> callback;
};

class H2HChatModalConroller : public UIScreen {
public:
    static void describe(TypeDescription<H2HChatModalConroller>& type);
    void afterLoad() override;

private:
    void onChatMessagePressed(const ChatMessageItem::Item& item);

    Ref<ChatMessageItem> textTemplate, emojiTemplate;  // each is copied beside itself
};
