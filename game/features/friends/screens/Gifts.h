// The gifts' tab, with those that can be accepted now, and the modal in which he chooses who gets a first one.
#pragma once
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/rewards/api/GiftUserData.h"
#include "game/ui/framework/lists/ListView.h"
#include "game/ui/framework/views/UIScreen.h"

class Button;
class InputField;
class ProfilePicController;
class Text;
class Toggle;

enum class GiftExchange { first, acceptAndSend };
// Input is locked meanwhile. False when it worked for none of them; the player has then been told.
Task<bool> exchangeGifts(GiftExchange kind, std::vector<std::string> friendIds);

// Holds the gift entry for one row; GiftItem takes the sender's id from it.
struct GiftItemData : ListViewItemData {
    GiftEntry pendingGift;
};

class GiftItem : public ListViewItem<GiftItemData> {
public:
    static void describe(TypeDescription<GiftItem>& type);
    void onAcceptAndSend();

protected:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { showSender(data->pendingGift.senderUserId).forget(); }

private:
    // A coroutine, so it takes the id by value: the frame keeps its own copy while it waits, even
    // if the row is given another gift meanwhile. UpdateDirtyData starts it with forget() and
    // doesn't wait for it to finish.
    Task<> showSender(std::string senderId);

    Ref<Text> giftAmountLabel, userNameField;
    Ref<ProfilePicController> profileImage;
};

class GiftingScreenController : public UIView {
public:
    static void describe(TypeDescription<GiftingScreenController>& type);

    void afterLoad() override;
    // The ids come by value for the same reason as in showSender: they must outlast the caller's
    // vector when the task is suspended.
    Task<> accept(std::vector<std::string> senderIds, Ref<RectTransform> gift);  // from where their coins fly
    void onAcceptAndSendAll();
    void onSendAndRequest();
    void onInvitePressed();
    void onGiftsViewEnter();

private:
    void updateGifts();

    Ref<ListViewController> giftList;
    Ref<Text> rewardSummaryLabel, coinsSummaryLabel;
    Event<> onGiftPosted, onGiftSent;
    // Empty until a count has been stored, which is different from a stored zero.
    std::optional<int> lastSeenGiftCount;
};

struct FriendSelectorRowData : ListViewItemData {
    std::shared_ptr<SocialUserInfo> socialUserInfo;
    // Kept in the data and not just in the row's Toggle, so the choice doesn't depend on the
    // widget that happens to show it.
    bool isSelected = false;
    std::function<void()> onFriendSelected;
};

class FriendSelectorRow : public ListViewItem<FriendSelectorRowData> {
public:
    static void describe(TypeDescription<FriendSelectorRow>& type);

protected:
    void onWake() override;
    void UpdateImmediateData() override;

private:
    Ref<Text> friendName;
    Ref<ProfilePicController> profilePic;
    Ref<Toggle> toggle;
};

class FriendSelectorController : public UIScreen {
public:
    static void describe(TypeDescription<FriendSelectorController>& type);
    static constexpr std::size_t MAX_FRIENDS = 50;  // for one press

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

    void onSelectAllToggle();  // those that the filter shows
    void handleSendRequest();
    void onInvitePressed();

private:
    using Cell = std::shared_ptr<FriendSelectorRowData>;
    Task<> fetchFriends();
    void dropIneligible();
    void applyFilter();
    void updateSendButton();

    Ref<ListViewController> friendList;
    Ref<InputField> inputField;
    Ref<Button> selectAllButton, sendRequestButton;
    Ref<Text> bodyText;
    Ref<Object> emptyView;
    Event<> onGiftSent;
    // A Cell is a shared pointer, so a cell copied from the first vector to the second is still
    // the same row data. A selection changed through one is seen through the other, and a selected
    // friend can stay selected while the filter hides him.
    std::vector<Cell> allFriendsCellData, filteredFriends;
};
