// A line of a chat: a text, or one of the ready-made items.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/JsonValue.h"
#include "game/online/models/ModelEnums.h"

// Declared ahead because InGameChatItem returns pointers to these two before they are defined.
struct EmojiChatItem;
struct PreCannedTextChatItem;

// Base of everything in a chat that isn't free text. A new kind must supply toString(), and
// overrides getChatLoc() only if it tells of a club member. Its virtual functions are also what
// lets the getters find the real kind at run time.
struct InGameChatItem {
    static void describe(TypeDescription<InGameChatItem>& type);
    virtual ~InGameChatItem() = default;
    virtual std::string toString() const = 0;  // for logs

    // Null for the other kinds.
    const EmojiChatItem* getEmojiChatItem() const;
    const PreCannedTextChatItem* getPreCannedTextChatItem() const;
    // Goes by the object's type, not by its content, so an emoji with an empty address still
    // counts as one.
    bool isEmoji() const { return getEmojiChatItem() != nullptr; }
    bool isPreCannedText() const { return getPreCannedTextChatItem() != nullptr; }
    // The line in a club's chat that tells what has happened to that member; empty for the other kinds.
    virtual std::string getChatLoc(const std::string& /*user*/) const { return ""; }
};

// ChatService numbers the emojis from 0 by their place in the configured list, so an id has a
// meaning only together with that list.
struct EmojiChatItem : InGameChatItem {
    static void describe(TypeDescription<EmojiChatItem>& type);
    // The constructor below would suppress the implicit default one, without which an item
    // couldn't be created empty and then filled field by field.
    EmojiChatItem() = default;
    EmojiChatItem(int id, std::string imageUrl) : id(id), imageUrl(std::move(imageUrl)) {}
    std::string toString() const override { return "id " + std::to_string(id) + " imageUrl " + imageUrl; }
    int id = 0;
    std::string imageUrl;
};

// The id is a phrase's family and number, such as "chat-text-3", from which ChatService forms the
// translation key "ingamechat.chat-text-3".
struct PreCannedTextChatItem : InGameChatItem {
    static void describe(TypeDescription<PreCannedTextChatItem>& type);
    PreCannedTextChatItem() = default;
    PreCannedTextChatItem(std::string id, std::string text) : id(std::move(id)), text(std::move(text)) {}
    std::string toString() const override { return "id " + id + " text " + text; }
    std::string id, text;
};

// Like the other club events without fields, it says everything by its type. Whose event it is
// isn't stored: the caller passes the name to getChatLoc().
struct GuildUserJoinedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserJoinedChatItem>& type);
    std::string toString() const override { return "Joined the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserLeftChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserLeftChatItem>& type);
    std::string toString() const override { return "Left the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserKickedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserKickedChatItem>& type);
    std::string toString() const override { return "Kicked from the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserInvitedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserInvitedChatItem>& type);
    std::string toString() const override { return "Invited to the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserAcceptedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserAcceptedChatItem>& type);
    std::string toString() const override { return "Accepted invite to the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserDeclinedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserDeclinedChatItem>& type);
    std::string toString() const override { return "Declined invite to the club!"; }
    std::string getChatLoc(const std::string& user) const override;
};
struct GuildUserRoleChangedChatItem : InGameChatItem {
    static void describe(TypeDescription<GuildUserRoleChangedChatItem>& type);
    std::string toString() const override;
    std::string getChatLoc(const std::string& user) const override;
    // Both are needed, as promotion or demotion is worked out by comparing them. Until filled they
    // hold the enum's zero value.
    GuildRole oldRole{}, newRole{};
};

// ChatService rewrites imageUrl through securedPictureAddress before a message enters a channel's
// history.
struct ChatUser {
    static void describe(TypeDescription<ChatUser>& type);
    std::string id, name, imageUrl;
};

struct ChatMessage {
    static void describe(TypeDescription<ChatMessage>& type);
    // The content of a message, held through this base; the virtual destructor lets each kind be
    // destroyed properly through it.
    struct Payload {
        static void describe(TypeDescription<Payload>& type);
        virtual ~Payload() = default;
        virtual std::string toString() const = 0;
    };
    struct TextPayload : Payload {
        static void describe(TypeDescription<TextPayload>& type);
        std::string toString() const override { return text; }
        std::string text;
    };
    struct InGameChatItemPayload : Payload {
        static void describe(TypeDescription<InGameChatItemPayload>& type);
        // An item can be missing, for example when the message was constructed from a null
        // pointer.
        std::string toString() const override { return inGameChatItem ? inGameChatItem->toString() : ""; }
        std::shared_ptr<InGameChatItem> inGameChatItem;
    };

    // Leaves payload null, so code that reads a message must allow for that.
    ChatMessage() = default;
    explicit ChatMessage(std::string text);
    explicit ChatMessage(std::shared_ptr<InGameChatItem> inGameChatItem);
    InGameChatItem* inGameChatItem() const;  // null for a text

    // ChatService also recognises repeated messages by this number, so two lines of one channel
    // need different ids.
    std::int64_t id = 0;  // the server's; negative for one that never left this device
    // Empty in a message just constructed for sending; ChatService fills it in itself only for one
    // that stays on this device.
    std::optional<ChatUser> sender;
    std::shared_ptr<Payload> payload;
    std::optional<Instant> timestamp;
    std::optional<OrderedMap<std::string, JsonValue>> metadata;
};
