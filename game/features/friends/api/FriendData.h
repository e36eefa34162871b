// The player's friends and the requests that are open. The server sends it whole.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/accounts/AuthCredentials.h"

// Holds the player's friends by user id, the open requests in both directions, and the users he
// has blocked or removed. Friends and blocked users are found by key, while requests are searched
// in a list. The hook that runs after a read fills in what the data leaves out, so a record built
// by hand lacks the friends' ids until someone sets them.
struct FriendData {
    static void describe(TypeDescription<FriendData>& type);
    struct Friend {
        static void describe(TypeDescription<Friend>& type);
        enum class Source { Invited, AcceptedInvite, SocialNetwork, ingame };
        friend void describe(EnumDescription<Source>& type);
        Source source{};
        OrderedMap<SNID, std::string> networkUserIds;
        Instant createTime;
        std::string friendId;  // not in JSON: his key
    };
    struct Message {
        static void describe(TypeDescription<Message>& type);
        // Makes the type polymorphic, which the dynamic_cast in the filter by kind relies on.
        virtual ~Message() = default;
        std::string userId;  // the other one
        Instant timestamp;
    };
    // Empty on purpose: the type alone says who asked whom.
    struct SentFriendRequestMessage : Message {
        static void describe(TypeDescription<SentFriendRequestMessage>& type);
    };
    struct ReceivedFriendRequestMessage : Message {
        static void describe(TypeDescription<ReceivedFriendRequestMessage>& type);
    };

    OrderedMap<std::string, Friend> friends;
    // Held by pointer so that each message keeps its derived type; stored by value, they would be
    // cut down to the base.
    std::vector<std::shared_ptr<Message>> messages;
    OrderedSet<std::string> blockedIds;
    OrderedMap<SNID, OrderedSet<std::string>> removedNetworkFriendIds;  // not to be offered as friends again

    bool isFriend(const std::string& friendId) const { return friends.contains(friendId); }
    bool isBlocked(const std::string& friendId) const { return blockedIds.contains(friendId); }
    // Builds a new vector on each call, so keep the result when it is needed more than once.
    std::vector<std::shared_ptr<Message>> sentFriendRequestMessages() const;
    std::vector<std::shared_ptr<Message>> receivedFriendRequestMessages() const;
    bool hasSentFriendRequest(const std::string& friendId) const;
    bool hasReceivedFriendRequest(const std::string& friendId) const;

private:
    // Private, yet usable as the read hook, because describe is a member and may name it.
    void afterRead();
};
