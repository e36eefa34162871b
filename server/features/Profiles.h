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

// A computer player has no record of his own: the feature that knows his club says it here.
struct ComputerInfoAsked {
    const std::string& userId;
    SocialUserInfo& info;
};

constexpr std::size_t largestPicture = 1 << 20;
// Refuses what is no picture, or too large. Gives its address, a new one each time, since clients keep pictures by
// theirs.
std::string storePicture(Transaction& tx, const std::string& ownerId, const Bytes& png);
bool isDecent(const std::string& text);

// For any id: a person, a computer player, or somebody who is gone.
SocialUserInfo socialInfoOf(Transaction& tx, const std::string& userId);

}  // namespace server
