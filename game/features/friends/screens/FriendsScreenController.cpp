/*
 * Keeps the friends tab in step with the latest friend data. A friend data event is stored and
 * starts updateFriends, which makes rows through newItems, asks for names and figures, and fills
 * listViewData with the rows whose names have come. sortFriendsView then orders that list in place
 * and showList hands it to the list view with room for the headings. The order buttons enter at
 * sortFriendsView, so they fetch nothing. A gift data event runs the whole build again on the
 * stored data. The counter component listens to the same friend data event on its own.
 */
#include "game/features/friends/screens/FriendsScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/views/ViewParts.h"

namespace {

using Friends = FriendsScreenController;
using FriendType = SocialFriendViewItemData::FriendType;

// Indexed by SortOrderType, so the keys must stand in the order of that enum. The length is also
// what toggleSortType wraps at.
constexpr const char* orderKeys[] = {"social.friends-sort-alphabetical", "social.friends-sort-trophies",
                                     "social.friends-sort-coins", "social.friends-sort-record"};

// Compares upwards only; sortFriendsView swaps the arguments for the other direction. A row
// without a summary counts as a default UserSummary, so two such rows tie. The names are read
// without a null check, which holds because show admits no row before its name is there.
bool isLess(const SocialFriendViewItemData& a, const SocialFriendViewItemData& b, Friends::SortOrderType order) {
    static const UserSummary unknown;
    const UserSummary& first = a.userSummary ? *a.userSummary : unknown;
    const UserSummary& second = b.userSummary ? *b.userSummary : unknown;
    switch (order) {
        case Friends::SortOrderType::Trophies:
            return first.getAllTourTrophies() < second.getAllTourTrophies();
        case Friends::SortOrderType::Coins:
            return first.globalProgress.virtualCoins < second.globalProgress.virtualCoins;
        case Friends::SortOrderType::WinLossRecord:
            return first.getWinLossRatio() < second.getWinLossRatio();
        default:
            return Culture::current().compare(a.socialUserInfo->name, b.socialUserInfo->name) < 0;
    }
}

// Makes an empty list entry that keeps room for a heading: a heading 40 high gets a slot of 56.
// The pivot is copied so that the position the list gives for the slot can be set on the heading
// as it is.
std::shared_ptr<ListViewItemData> slotOf(const RectTransform& heading) {
    constexpr float space = 16;
    const auto slot = std::make_shared<ListViewItemData>();
    slot->templateName = heading.object().name;
    slot->pivotVal = heading.pivot().y;
    slot->setSize(heading.rect().height + space);
    return slot;
}

// Does nothing when the service is absent, since it also runs while the screen unloads.
void markAllSeen() {
    auto* const friends = ServiceLocator::safeGetService<FriendServiceApi>();
    if (!friends) return;
    friends->clearNewFriendsList();
    friends->clearNewFriendsRequestList();
}

}  // namespace

void FriendsScreenController::describe(TypeDescription<FriendsScreenController>& type) {
    type.name("FriendsScreenController")
        .base<UIView>()
        .field("friendsListViewController", &Friends::friendsListViewController, required)
        .field("requestsHeading", &Friends::requestsHeading, required)
        .field("friendsHeading", &Friends::friendsHeading, required)
        .field("orderTextField", &Friends::orderTextField, required)
        .field("giftTab", &Friends::giftTab)
        .operation("toggleSortType", &Friends::toggleSortType)
        .operation("toggleOrderDirection", &Friends::toggleOrderDirection)
        .operation("onFriendsViewEnter", &Friends::onFriendsViewEnter);
}

// The first sort runs on an empty list and sets the order label and the headings before data
// comes. Gift data may change before friend data is here; newItems reads updatedFriendData
// unchecked, hence the test in the gift handler.
void FriendsScreenController::afterLoad() {
    UIView::afterLoad();
    sortFriendsView();
    subscribe(&Friends::handleFriendData);
    subscribe<UserGiftDataUpdatedEvent>([this](const auto&) {
        if (updatedFriendData) updateFriends().forget();
    });
}

void FriendsScreenController::afterUnload() {
    markAllSeen();
    UIView::afterUnload();
}

void FriendsScreenController::onFriendsViewEnter() { postEnterMenu("FRIENDS"); }

void FriendsScreenController::handleFriendData(const FriendDataUpdatedEvent& event) {
    updatedFriendData = event.updatedFriendData;
    // Requests don't count here: with three requests and no friend the tab stays off.
    giftTab->setInteractable(isFeatureUnlocked(CueSchoolUnlock::Friends) && !updatedFriendData->friends.empty());
    updateFriends().forget();
}

// Names come before figures. At first those show whose names are known already, later the present rows stay until all
// new ones are here. Who has no name is left out. Only the latest build counts.
Task<> FriendsScreenController::updateFriends() {
    // From here on an older build that still waits finds its number outdated and stops at its next
    // check.
    const int build = newestBuild.begin();
    const std::vector<Item> items = newItems();
    // All requests are begun before the first wait, so they run side by side. infos, summaries and
    // items share their index, and show relies on that.
    std::vector<Promise<std::shared_ptr<SocialUserInfo>>> infos;
    std::vector<Promise<std::shared_ptr<UserSummary>>> summaries;
    for (const Item& item : items) infos.push_back(service<SocialUserServiceApi>().getSocialUserInfo(item->userId));
    for (const Item& item : items) summaries.push_back(service<UserServiceApi>().getUserSummary(item->userId));
    // Rebuilds the shown rows from whatever has come so far. It holds the locals by reference, so
    // it must not outlive this coroutine.
    const auto show = [&](bool hasAllNames) {
        listViewData.clear();
        for (std::size_t i = 0; i < items.size(); ++i) {
            // Value is read only from a resolved promise. If the second of three names is pending
            // or has failed, the first and third row are shown.
            if (infos[i].state() != PromiseState::resolved) continue;
            items[i]->socialUserInfo = infos[i].value();
            // If the summary isn't here, the one that newItems carried over stays.
            if (summaries[i].state() == PromiseState::resolved) items[i]->userSummary = summaries[i].value();
            listViewData.push_back(items[i]);
        }
        Looks& looks = *getComponent<Looks>();
        // "empty" asks whether there is anybody at all, "failed" whether there is somebody but no
        // name came. With three items and no names yet, "loading" shows; once all three have
        // failed, "failed" takes its place.
        looks.show("loading", !hasAllNames && listViewData.empty());
        looks.show("empty", items.empty());
        looks.show("failed", hasAllNames && !items.empty() && listViewData.empty());
        sortFriendsView();
    };

    if (listViewData.empty()) show(false);
    co_await allSettled(infos);
    // During a wait the screen may have gone or a newer build may have begun. listViewData belongs
    // to both builds, so an outdated one must not write to it.
    if (!isAlive() || !newestBuild.is(build)) co_return;
    show(true);
    // Comes after the rows are shown. Their marks don't suffer, for newItems has already copied
    // the ids into newFriendIds.
    markAllSeen();
    co_await allSettled(summaries);
    // Shows once more because the figures can change the order, not just the texts of the rows.
    if (isAlive() && newestBuild.is(build)) show(true);
}

std::vector<FriendsScreenController::Item> FriendsScreenController::newItems() {
    // Adds to the set and doesn't replace it: markAllSeen empties the service's list, and the next
    // build would otherwise lose the marks.
    for (const FriendData::Friend& one : service<FriendServiceApi>().getNewFriends()) newFriendIds.insert(one.friendId);
    const FriendData& data = *updatedFriendData;
    // With a limit of 50, 50 friends are full and 49 are not. Requests don't count towards it.
    const bool isListFull = std::ssize(data.friends) >= currentGameData()->friendConfig.maxFriends;
    std::vector<Item> items;
    const auto add = [&](FriendType type, const std::string& userId) {
        SocialFriendViewItemData& item = *items.emplace_back(std::make_shared<SocialFriendViewItemData>());
        item.friendType = type;
        item.userId = userId;
        // Takes over known figures from the row shown now, so that they don't vanish while new
        // ones are fetched.
        if (const Item shown = firstWhere(listViewData, &SocialFriendViewItemData::userId, userId))
            item.userSummary = shown->userSummary;
        item.amIMaxedOutOnFriends = isListFull;
        item.isNewFriend = newFriendIds.contains(userId);
        item.eligibleForInitialGift = service<GiftServiceApi>().isEligibleForInitialGift(userId);
    };
    for (const auto& request : data.messages) {
        // A message of any other type than SentFriendRequestMessage counts as received.
        const bool isSent = dynamic_cast<FriendData::SentFriendRequestMessage*>(request.get());
        add(isSent ? FriendType::SentFriendRequest : FriendType::ReceivedFriendRequest, request->userId);
    }
    for (const auto& [id, one] : data.friends) add(FriendType::Friend, id);
    return items;
}

void FriendsScreenController::toggleSortType() {
    // Steps to the next order and wraps: from WinLossRecord, (3 + 1) % 4 gives 0, Alphabetical.
    sortOrderType = static_cast<SortOrderType>((static_cast<int>(sortOrderType) + 1) % std::ssize(orderKeys));
    sortFriendsView();
}

void FriendsScreenController::toggleOrderDirection() {
    using enum SortOrderDirection;
    sortOrderDirection = sortOrderDirection == Ascending ? Descending : Ascending;
    sortFriendsView();
}

void FriendsScreenController::sortFriendsView() {
    const bool isAscending = sortOrderDirection == SortOrderDirection::Ascending;
    orderTextField->setTextKey(orderKeys[static_cast<int>(sortOrderType)]);
    getComponent<Looks>()->show("ascending", isAscending);
    // The group is compared first and ignores the direction, so requests stay on top either way.
    // Descending swaps the arguments; negating isLess would call equal rows less than each other,
    // which a sort doesn't allow. Ties keep the order in which newItems made the rows.
    std::ranges::stable_sort(listViewData, [&](const Item& a, const Item& b) {
        if (a->friendType != b->friendType) return a->friendType < b->friendType;
        return isAscending ? isLess(*a, *b, sortOrderType) : isLess(*b, *a, sortOrderType);
    });
    showList();
}

// The headings stand in slots of the list that have no rows.
void FriendsScreenController::showList() {
    // Needs the sorted list, where friends form the last group. Without friends this is the end,
    // and all rows fall under the requests.
    const auto firstFriend =
        std::ranges::find_if(listViewData, [](const Item& item) { return item->friendType == FriendType::Friend; });
    const auto requestsSlot = slotOf(*requestsHeading), friendsSlot = slotOf(*friendsHeading);
    ListViewController::Records rows;
    // Two requests and three friends give seven entries: slot, two rows, slot, three rows. Without
    // requests the first slot is left out, and four remain.
    if (firstFriend != listViewData.begin()) rows.push_back(requestsSlot);
    rows.insert(rows.end(), listViewData.begin(), firstFriend);
    rows.push_back(friendsSlot);
    rows.insert(rows.end(), firstFriend, listViewData.end());

    ListViewController& list = *friendsListViewController;
    // The data must be set before the positions are asked for, as the slots were made just now.
    list.setData(rows, true);
    requestsHeading->setAnchoredPosition(list.getPositionForItem(*requestsSlot));
    friendsHeading->setAnchoredPosition(list.getPositionForItem(*friendsSlot));
    setActive(requestsHeading, firstFriend != listViewData.begin());
}

void FriendsListCounter::describe(TypeDescription<FriendsListCounter>& type) {
    type.name("FriendsListCounter")
        .base<Component>()
        .field("slider", &FriendsListCounter::slider)
        .field("label", &FriendsListCounter::label);
}

// Reads the limit anew at each event. The slider is optional; without one just the label is
// filled.
void FriendsListCounter::onWake() {
    EventHub::instance()->subscribe<FriendDataUpdatedEvent>(*this, [this](const FriendDataUpdatedEvent& event) {
        const int count = static_cast<int>(event.updatedFriendData->friends.size());
        const int most = currentGameData()->friendConfig.maxFriends;
        setText(label, formatText("{0} / {1}", count, most));
        if (!slider) return;
        slider->setMaxValue(static_cast<float>(most));
        slider->setValue(static_cast<float>(count));
    });
}
