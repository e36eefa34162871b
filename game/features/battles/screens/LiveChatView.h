// The chat of a battle's staging room. The battle and the remote configuration can each switch it off.
#pragma once
#include <deque>
#include <set>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/features/chat/api/ChatServiceApi.h"

class AnimationAudioPlayer;
class InputField;
class Looks;
class ProfilePicController;
class ScrollView;
class Template;
class Text;
struct BattleConfig;

// One row of the list. show fills it once, and updateAge then rewrites only the age, on each
// periodic ping.
class ChatListItem : public Component {
public:
    static void describe(TypeDescription<ChatListItem>& type);
    void show(const ChatMessage& message);
    void updateAge();

private:
    Ref<Text> nameField, timestampField, messageField;
    Ref<ProfilePicController> profilePic;
    // Kept so that the age can be worked out again without the message.
    Instant written;
};

// Call init before anything else is expected to work; until then the channel ID is empty and chat
// shows as unavailable.
class LiveChatView : public Component {
public:
    static void describe(TypeDescription<LiveChatView>& type);
    static constexpr int MAX_MESSAGE_LENGTH = 140;
    static constexpr std::size_t MOST_ROWS = 100;

    void init(const BattleConfig& battle);
    void disableChat(bool chatDisabled);
    void leave();

protected:
    void onWake() override;
    void onDestroy() override { leave(); }

private:
    void refresh();
    void handleChatMessagesUpdated(const ChatMessages& history);
    void addRow(const ChatMessage& message);
    void showCount(const std::string& text);
    // Nobody waits for the task, so send has to deal with its own outcome.
    void sendChatMessage() { send().forget(); }
    Task<> send();

    Ref<Looks> looks;  // empty, unavailable
    Ref<ScrollView> list;
    Ref<InputField> input;
    Ref<Text> numCharacterField;
    std::shared_ptr<Template> rowTemplate;
    Ref<AnimationAudioPlayer> chatMessagePostedSfx, chatMessageSendSfx;

    std::string chatChannelId;
    // The battle's own switch; refresh combines it with the remote one.
    bool isOnInBattle = false;
    // Non-null exactly while the channel is joined.
    ChatServiceApi::Subscription chatChannelSubscription;
    std::deque<Ref<ChatListItem>> rows;
    // Grows past MOST_ROWS, since the IDs of dropped rows stay until leave.
    std::set<std::int64_t> existingMessageIds;
};
