// The friends' tab: requests that have come, those that he has sent, then his friends, each group in the chosen order.
#pragma once
#include "game/features/friends/screens/FriendRows.h"
#include "game/ui/framework/NewestRequest.h"
#include "game/ui/framework/views/UIView.h"

class Slider;
class Toggle;

class FriendsScreenController : public UIView {
public:
    static void describe(TypeDescription<FriendsScreenController>& type);
    // The numbers index orderKeys and are stepped through by toggleSortType, so a new order needs
    // its key at the same place.
    enum class SortOrderType { Alphabetical, Trophies, Coins, WinLossRecord };
    enum class SortOrderDirection { Ascending, Descending };

    void afterLoad() override;
    void afterUnload() override;

    void toggleSortType();
    void toggleOrderDirection();
    void onFriendsViewEnter();

private:
    using Item = std::shared_ptr<SocialFriendViewItemData>;
    void handleFriendData(const FriendDataUpdatedEvent& event);
    Task<> updateFriends();
    // Needs updatedFriendData to be set. Makes fresh rows without names; updateFriends adds those.
    std::vector<Item> newItems();
    // Sorts listViewData in place and ends with showList, so callers needn't show it themselves.
    void sortFriendsView();
    void showList();

    Ref<ListViewController> friendsListViewController;
    Ref<RectTransform> requestsHeading, friendsHeading;
    Ref<Text> orderTextField;
    Ref<Toggle> giftTab;

    // Null until the first friend data event.
    std::shared_ptr<const FriendData> updatedFriendData;
    // The rows on show, names included. newItems looks here for figures it can carry over.
    std::vector<Item> listViewData;
    OrderedSet<std::string> newFriendIds;  // they stay marked for this visit
    SortOrderType sortOrderType = SortOrderType::Alphabetical;
    SortOrderDirection sortOrderDirection = SortOrderDirection::Descending;
    // Tells a build of updateFriends after a wait whether a later one has begun.
    NewestRequest newestBuild;
};

// "14 / 50", wherever it stands.
class FriendsListCounter : public Component {
public:
    static void describe(TypeDescription<FriendsListCounter>& type);

protected:
    void onWake() override;

private:
    Ref<Slider> slider;
    Ref<Text> label;
};
