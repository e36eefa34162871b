// The rows of the friends' list: a request that has come, one that he has sent, or a friend.
#pragma once
#include "engine/async/Task.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/ui/framework/lists/ListView.h"

class ProfilePicController;
class Text;
struct UserSummary;

struct SocialFriendViewItemData : ListViewItemData {
    enum class FriendType { ReceivedFriendRequest, SentFriendRequest, Friend };

    FriendType friendType{};
    std::string userId;
    std::shared_ptr<SocialUserInfo> socialUserInfo;
    std::shared_ptr<UserSummary> userSummary;  // null until it has come
    bool amIMaxedOutOnFriends = false, isNewFriend = false, eligibleForInitialGift = false;
};

// Its looks are received, sent and friend; with them full, new, giftable and online. What a button begins goes on with
// the friend whom the row showed then, also when the list has given it to another.
class SocialFriendViewItem : public ListViewItem<SocialFriendViewItemData> {
public:
    static void describe(TypeDescription<SocialFriendViewItem>& type);

    void onPlayNow();
    void onSendGift();
    void onRemoveFriend();
    void onAcceptFriendRequest();
    void onDecline();  // asks first whether he also wants to block the sender
    void onDeclineFriendRequest(bool block);
    void onClickingCancelPendingFriendRequest();
    void onMaxFriendsPressed();

protected:
    void onWake() override;
    void UpdateImmediateData() override;

private:
    void showFigures();
    void updateStatus();

    Ref<ProfilePicController> profilePicController;
    Ref<Text> nameTextField, statusTextField, trophyCountTextField, coinCountTextField;
    Event<> onGiftSent;
};

// A request that has come, for a place outside the list.
class FriendRequestUIWidget : public Component {
public:
    static void describe(TypeDescription<FriendRequestUIWidget>& type);
    void initialize(const SocialUserInfo& socialUserInfo);
    void onAccept();
    void onDecline(bool block);

private:
    Ref<Text> messageLabel;
    Ref<ProfilePicController> profilePicController;
};
