// What a user's record holds of his friends.
#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/SocialUserInfo.h"

// Names the fields of three records: the results against each friend, the player's referral and
// the public profile of a user. The results are described in two layers, a map here and the
// figures per friend below, and an update carries a single entry of that map.
void FriendChallengeUserData::describe(TypeDescription<FriendChallengeUserData>& type) {
    type.field("stats", &FriendChallengeUserData::stats);
}

void FriendChallengeUserData::Stats::describe(TypeDescription<Stats>& type) {
    type.field("wins", &Stats::wins)
        .field("losses", &Stats::losses)
        .field("ties", &Stats::ties)
        .field("coinsWon", &Stats::coinsWon);
}

void UpdatedFriendChallengeStats::describe(TypeDescription<UpdatedFriendChallengeStats>& type) {
    // Named like the halves of a map entry: the friend's id is the key in stats, and the second
    // part the figures stored under it.
    type.field("first", &UpdatedFriendChallengeStats::first).field("second", &UpdatedFriendChallengeStats::second);
}

void ReferralUserData::describe(TypeDescription<ReferralUserData>& type) {
    // Holds both sides of a referral: a code and the id of the user who referred.
    type.field("code", &ReferralUserData::code).field("referrerUserId", &ReferralUserData::referrerUserId);
}

void SocialUserInfo::describe(TypeDescription<SocialUserInfo>& type) {
    type.field("name", &SocialUserInfo::name)
        .field("imageUrl", &SocialUserInfo::imageUrl)
        .field("celebrity", &SocialUserInfo::celebrity)
        .field("frameId", &SocialUserInfo::frameId)
        .field("guildId", &SocialUserInfo::guildId);
}
