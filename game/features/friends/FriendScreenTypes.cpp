/*
 * Hands the screens, rows, cards and toasters of the friends feature to the type registry in a
 * single function.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/friends/screens/FriendChallenge.h"
#include "game/features/friends/screens/FriendCodes.h"
#include "game/features/friends/screens/FriendsScreenController.h"
#include "game/features/friends/screens/Gifts.h"
#include "game/features/friends/screens/SocialScreenController.h"
#include "game/features/friends/widgets/NewFriendToolTip.h"

// Nothing here finds types by itself: a new component of these screens needs its own line, and the
// include that declares it, before it is registered along with the others.
void registerFriendScreenTypes() {
    registerType<SocialScreenController>();
    registerType<FriendsScreenController>();
    registerType<FriendsListCounter>();
    registerType<SocialFriendViewItem>();
    registerType<FriendRequestUIWidget>();
    registerType<EnterFriendCodeScreen>();
    registerType<ShareController>();
    registerType<FriendInviteController>();
    registerType<GiftingScreenController>();
    registerType<GiftItem>();
    registerType<FriendSelectorController>();
    registerType<FriendSelectorRow>();
    registerType<FriendChallengeCard>();
    registerType<FriendChallengeController>();
    registerType<FriendChallengeToaster>();
    registerType<FriendOnlineToaster>();
    registerType<NewFriendToolTip>();
}
