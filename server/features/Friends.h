// Who is whose friend. Requests, codes and presence are in Friends.cpp, what they give each other in Gifts.cpp.
#pragma once
#include <string>
#include <vector>

#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/features/friends/api/FriendData.h"
#include "server/core/Transaction.h"

namespace server {

struct FriendRules {
    static void describe(TypeDescription<FriendRules>& type);
    static constexpr const char* file = "friends";
    // How computer players behave.
    int acceptPct = 0;
    std::vector<int> acceptsAfterSeconds;  // at the earliest and the latest
    int everyNthOpponentAsks = 0, asksUpToFriends = 0;
    Period returnsGiftAfter;

    double giftFees = 0;  // of the receiver's highest tour
    Period giftEvery;
    int giftsAtMost = 0;  // in that time, from all friends together
    OrderedMap<std::string, int> friendsOfPresets;
};

// A user's friends, as his topic shows them.
struct FriendList {
    static void describe(TypeDescription<FriendList>& type);
    static constexpr const char* kind = "friends";
    std::string id;
    FriendData data;
    OrderedSet<std::string> invited;  // by their ids on a social network
    int invitationsShared = 0, computerOpponents = 0, referralRewards = 0;
    bool hasRewardedReferrer = false;
    std::vector<Instant> wrongCodes;  // when he has typed them, of late
};

bool areFriends(Transaction& tx, const std::string& userId, const std::string& otherId);

// Once for each person among the two.
struct FriendshipEnded {
    User& user;
    std::string formerFriendId;
};

// First gifts and those sent back alike.
struct GiftsSent {
    User& user;
    int count = 0;
};

}  // namespace server
