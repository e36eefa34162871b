// What one player has just said, for three seconds. A bubble for rematches shows only those two lines, and stays.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Animator;
class AudioClip;
class CanvasGroup;
class Text;
class WebImage;
struct ChatMessage;
struct InGameChatItem;

class H2HChatBubble : public Component {
public:
    static void describe(TypeDescription<H2HChatBubble>& type);

    static void resetChatMessageHistory();  // every message is new again
    void setUserId(std::string id) { userId = std::move(id); }
    // Shows the latest of his messages that no bubble has shown yet; false when there is none. Who comes back to a match
    // gets all its lines at once.
    bool showNewMessageInList(const std::vector<std::shared_ptr<ChatMessage>>& chatMessages);
    // What the computer says: only its own bubble shows that.
    void showNewMessageInList(const std::shared_ptr<InGameChatItem>& inGameChatItem);

private:
    bool isForThisBubble(const ChatMessage& message) const;
    void pop(const InGameChatItem* item);
    void show(bool isShown);

    Ref<Text> messageField;
    Ref<WebImage> emojiImage;
    Ref<Animator> animator;
    Ref<CanvasGroup> bubbleBelow;  // in the same place, so hidden meanwhile
    std::shared_ptr<AudioClip> textPopupSFX;
    bool rematchMessagesOnly = false;
    std::string userId;
    Tween hiding;
};
