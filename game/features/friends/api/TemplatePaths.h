/*
 * Gives the friends screens, modals and toast their prefab paths as compile-time constants. They
 * extend a namespace shared with other features, so a name must be unique among the path headers
 * included together.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path SocialScreen = "Prefabs/Screens/ui_pool_social";
constexpr Path ReferralInfoModal = "Prefabs/Modals/ui_pool_modal_referralInfo";
constexpr Path FriendSelectorModal = "Prefabs/Modals/ui_pool_modal_sendRequestCoins";
constexpr Path FriendCodeInputModal = "PRefabs/Modals/ui_pool_modal_friendCode";
constexpr Path FriendOnlineToaster = "Prefabs/Modals/ui_pool_modal_friendOnline";
constexpr Path FriendChallengeModal = "Prefabs/Modals/ui_pool_modal_challenge_invite";
constexpr Path InGameFriendChallengeModal = "Prefabs/Modals/ui_pool_modal_challenge_invite_ingame";

}  // namespace TemplatePaths
