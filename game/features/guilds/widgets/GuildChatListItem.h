// A line of a club's chat: the player's own, another member's, or one that tells what has happened.
#pragma once
#include <memory>
#include <optional>

#include "engine/data/Instant.h"
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/lists/LazyRows.h"

struct ChatMessage;
struct GuildInfo;
class ProfilePicController;
class Text;

struct GuildChatListItemData : LazyGeneralItemModel {
    enum class GuildMessageType { ChatItem_User, ChatItem_Other, ChatItem_Automated };

    // Null for a message that is neither a text nor an event of a club.
    static std::shared_ptr<GuildChatListItemData> of(std::shared_ptr<ChatMessage> message, const GuildInfo& guild);

    std::shared_ptr<ChatMessage> messageData;
    std::string username;
    std::string message;  // markup in an automated line, a member's own words in the others
    GuildMessageType messageType{};
    GuildRole senderRole = GuildRole::MEMBER;
    bool isLocalPlayer = false;
};

class GuildChatListItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildChatListItem>& type);
    void setData(LazyGeneralItemModel& model) override;

protected:
    void onWake() override;

private:
    void showAge();

    std::optional<Instant> sent;
    Ref<Text> userNameField, timestampField, messageField, userClubRoleField;
    Ref<ProfilePicController> profilePic;
};
