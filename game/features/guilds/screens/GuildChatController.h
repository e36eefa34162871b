// The hub's chat: the lines of the club's channel with the newest next to the field in which the player writes.
#pragma once
#include <set>

#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/guilds/screens/GuildScreenParts.h"

class RectTransform;
class TavGeneralScrollAdapter;
class TextEdit;

class GuildChatController : public GuildScreenStateController {
public:
    static void describe(TypeDescription<GuildChatController>& type);

    Event<bool> onShowNoData;
    Event<> onChatOn, onChatOff;

    Task<> setData();
    void cleanup() override;
    void onChatBtn();
    void sendChatMessage(std::string message);

protected:
    void onFrame() override;
    void onDestroy() override { leaveChat(); }

private:
    void followSettingAndRoles();
    void handleChatEnabledUpdatedEvent();
    void handleChatMessagesUpdated(const ChatMessages& messages);
    void joinChat();
    void leaveChat();

    Ref<TavGeneralScrollAdapter> adapter;
    Ref<RectTransform> sendButton;
    std::weak_ptr<TextEdit> draft;
    ChatServiceApi::Subscription chatChannelSubscription;
    GuildServiceApi::Info guildInfo;
    std::set<std::int64_t> existingMessageIds;
};
