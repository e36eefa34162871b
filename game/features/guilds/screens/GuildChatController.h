// The hub's chat: the lines of the club's channel with the newest next to the field in which the player writes.
#pragma once
#include <set>

#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/guilds/screens/GuildScreenParts.h"

class TavGeneralScrollAdapter;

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
    void onDestroy() override { leaveChat(); }

private:
    void followSettingAndRoles();
    void handleChatEnabledUpdatedEvent();
    void handleChatMessagesUpdated(const ChatMessages& messages);
    void joinChat();
    void leaveChat();

    Ref<TavGeneralScrollAdapter> adapter;
    ChatServiceApi::Subscription chatChannelSubscription;
    GuildServiceApi::Info guildInfo;
    std::set<std::int64_t> existingMessageIds;
};
