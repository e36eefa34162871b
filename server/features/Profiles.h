// What everybody may know of a player: name, picture and statistics.
#pragma once
#include <string>

#include "game/features/friends/api/SocialUserInfo.h"
#include "server/core/Transaction.h"

struct User;
struct UserSummary;

namespace server {

// Features add what they count to it. For a computer player the user is made up, and has no documents.
struct SummaryAsked {
    const User& user;
    UserSummary& summary;
};

// For any id: a person, a computer player, or somebody who is gone.
SocialUserInfo socialInfoOf(Transaction& tx, const std::string& userId);

}  // namespace server
