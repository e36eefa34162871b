/*
 * Runs the inbox of waiting gifts and the dialog that picks friends for a first gift. Both send
 * through exchangeGifts, which locks input and tells the player if nothing went through. The inbox
 * is rebuilt from the current user's pending gifts on load, when gift data changes, and when a
 * ping finds another number due. The dialog fetches the friends while it loads and keeps one cell
 * for each; gift eligibility shrinks that list, and the search text picks what is shown. Selection
 * lives in the cells, which the rows share, so it outlasts a change of filter.
 */
#include "game/features/friends/screens/Gifts.h"

#include <ranges>

#include "engine/canvas/Button.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Search.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/friends/screens/SocialScreenController.h"
#include "game/features/rewards/api/GiftServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/online/Current.h"
#include "game/online/accounts/FacebookServiceApi.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

using Gifting = GiftingScreenController;
using Selector = FriendSelectorController;

// Works on a copy, so the user's own list keeps the gifts that aren't due. A gift whose claimTime
// is exactly now is already due.
std::vector<GiftEntry> dueGifts() {
    std::vector<GiftEntry> gifts = currentUser()->giftUserData->pendingGifts;
    std::erase_if(gifts, [](const GiftEntry& gift) { return gift.claimTime > TimeUtil::now(); });
    return gifts;
}

std::string coinsText(std::int64_t coins) { return localizedNumber(coins) + " <sprite name=\"coins\">"; }

// A failure ends here without a message to the player.
void inviteFromNetwork(const Owner& owner) {
    all(service<FacebookServiceApi>().inviteFriends({})).fail(owner, [] {});
}

}  // namespace

// True if at least one friend's exchange succeeded. False comes after the player has been told, so
// callers needn't report it again. The friend ids are taken by value because the coroutine may
// outlive the caller's list.
Task<bool> exchangeGifts(GiftExchange kind, std::vector<std::string> friendIds) {
    const InputLock lock("SEND_GIFT_LOCK");
    GiftServiceApi& gifts = service<GiftServiceApi>();
    try {
        const auto answer =
            kind == GiftExchange::first ? gifts.sendInitialGifts(friendIds) : gifts.acceptAndSend(friendIds);
        const GiftServiceApi::Results results = co_await answer;
        // One success is enough: if two of three friends fail, the answer is still true and no
        // message appears. When all fail, or the results are empty, the loop runs out and the
        // message below follows.
        for (const auto& [friendId, result] : results)
            if (!result.exception) co_return true;
    } catch (const CancelledException&) {
        // Passed on so that a cancelled exchange isn't reported as a failed one. This handler has
        // to stand before the general one.
        throw;
    } catch (const Exception&) {
    }
    // Not waited for, so the input lock ends while the message may still be up.
    tellPlayer("social.gift-friend-issue-message", "social.gift-friend-issue-title").done();
    co_return false;
}

// ---- gifts that wait ----

void GiftItem::describe(TypeDescription<GiftItem>& type) {
    type.name("GiftItem")
        .base<ListViewRow>()
        .field("giftAmountLabel", &GiftItem::giftAmountLabel, required)
        .field("userNameField", &GiftItem::userNameField, required)
        .field("profileImage", &GiftItem::profileImage, required)
        .operation("onAcceptAndSend", &GiftItem::onAcceptAndSend);
}

// The picture's user id tells whose name the row shows, as showSender sets both together. If it is
// already this sender, name and picture stay; otherwise the placeholder stands in until the sender
// is known.
void GiftItem::UpdateImmediateData() {
    giftAmountLabel->setText(coinsText(data->pendingGift.coins));
    if (profileImage->userId() == data->pendingGift.senderUserId) return;
    userNameField->setLiteralText(localized("battle.label.retrieving"));
    profileImage->reset();
}

Task<> GiftItem::showSender(std::string senderId) {
    const auto sender = co_await UserInfoManager::instance()->getSocialUserInfoData(senderId);
    if (!isAlive()) co_return;
    OnUpdateComplete();
    // While the sender was fetched, the row may have lost its data or been given another gift; the
    // late name must not land there. OnUpdateComplete has run by then in either case.
    if (!data || data->pendingGift.senderUserId != senderId || profileImage->userId() == senderId) co_return;
    userNameField->setLiteralText(sender->name);
    profileImage->setUserAndImage(*sender).done();
}

void GiftItem::onAcceptAndSend() {
    postAnalytics(AnalyticsName::FACEBOOK_RECEIVE_GIFT, {{AnalyticsKey::SENDER, data->pendingGift.senderUserId}});
    const std::vector<std::string> senderIds = {data->pendingGift.senderUserId};
    // The row must stand somewhere beneath a GiftingScreenController. The amount label is where
    // the coins start to fly.
    object().getComponentInParent<Gifting>()->accept(senderIds, &rectOf(*giftAmountLabel)).forget();
}

void GiftingScreenController::describe(TypeDescription<GiftingScreenController>& type) {
    type.name("GiftingScreenController")
        .base<UIView>()
        .field("giftList", &Gifting::giftList, required)
        .field("rewardSummaryLabel", &Gifting::rewardSummaryLabel, required)
        .field("coinsSummaryLabel", &Gifting::coinsSummaryLabel, required)
        .field("onGiftPosted", &Gifting::onGiftPosted)
        .field("onGiftSent", &Gifting::onGiftSent)
        .operation("onAcceptAndSendAll", &Gifting::onAcceptAndSendAll)
        .operation("onSendAndRequest", &Gifting::onSendAndRequest)
        .operation("onInvitePressed", &Gifting::onInvitePressed)
        .operation("onGiftsViewEnter", &Gifting::onGiftsViewEnter);
}

void GiftingScreenController::afterLoad() {
    UIView::afterLoad();
    // Without a SocialScreenController as parent there is nobody to tell, and the screen works on
    // its own.
    if (auto* const hub = dynamic_cast<SocialScreenController*>(parentView.get()))
        hub->setConnected(!service<FriendServiceApi>().getEnabledSocialNetworks().empty());
    updateGifts();
    subscribe<UserGiftDataUpdatedEvent>([this](const auto&) { updateGifts(); });
    // A gift can fall due through time alone, with no data event. The ping compares just the
    // number: if two were seen and a third is now due, the inbox is rebuilt.
    subscribe<PeriodicPingEvent>([this](const auto&) {
        if (std::cmp_not_equal(dueGifts().size(), lastSeenGiftCount.value_or(0))) updateGifts();
    });
}

void GiftingScreenController::updateGifts() {
    std::vector<std::shared_ptr<GiftItemData>> items;
    std::int64_t coins = 0;
    for (const GiftEntry& gift : dueGifts()) {
        items.emplace_back(std::make_shared<GiftItemData>())->pendingGift = gift;
        coins += gift.coins;
    }
    const int count = static_cast<int>(items.size());
    // Raised when the number has grown since the last update. Going from 2 to 3 raises it, from 3
    // to 2 doesn't. The first update has no earlier number and compares the count with itself, so
    // gifts already waiting at load raise nothing.
    if (std::exchange(lastSeenGiftCount, count).value_or(count) < count) onGiftPosted.raise();
    giftList->setData(items);
    rewardSummaryLabel->setText(localized("social.gift-inbox-num-gifts", {{"numGifts", std::to_string(count)}}));
    coinsSummaryLabel->setText(coinsText(coins));
    getComponent<Looks>()->show("hasGifts", count > 0);
}

// Accepts the senders' gifts, sends some back and lets the coins fly from the given place. If
// nothing went through or the screen is gone, it ends before the event and the flight.
Task<> GiftingScreenController::accept(std::vector<std::string> senderIds, Ref<RectTransform> gift) {
    const InputLock lock = lockInput("ACCEPT_GIFT_LOCK", LockVisual::none);
    // Lives until the coroutine ends, thus through the flight awaited last, and also ends when the
    // exchange fails.
    const CurrencyBarPause untilTheyLand;
    // Must be read before the exchange, since the gain is the difference: 1000 before and 1250
    // after make 250 coins fly. This counts on the user's balance being up to date once
    // exchangeGifts returns.
    const std::int64_t before = currentUser()->globalProgress->virtualCoins;
    if (!co_await exchangeGifts(GiftExchange::acceptAndSend, std::move(senderIds)) || !isAlive()) co_return;
    onGiftSent.raise();
    const std::int64_t coins = currentUser()->globalProgress->virtualCoins - before;
    co_await PoolUIUtil::flyToBalance(gift.get(), coins, CurrencyType::Virtual);
}

// The server knows best which are due.
void GiftingScreenController::onAcceptAndSendAll() {
    // Takes all pending gifts without the claimTime test of dueGifts, so it can name senders whose
    // gifts aren't listed yet.
    std::vector<std::string> senderIds;
    for (const GiftEntry& gift : currentUser()->giftUserData->pendingGifts) senderIds.push_back(gift.senderUserId);
    accept(std::move(senderIds), &rectOf(*coinsSummaryLabel)).forget();
}

void GiftingScreenController::onSendAndRequest() { openModal(TemplatePaths::FriendSelectorModal); }
void GiftingScreenController::onInvitePressed() { inviteFromNetwork(*this); }
void GiftingScreenController::onGiftsViewEnter() { postEnterMenu("GIFTS"); }

// ---- first gifts ----

void FriendSelectorRow::describe(TypeDescription<FriendSelectorRow>& type) {
    type.name("FriendSelectorRow")
        .base<ListViewRow>()
        .field("friendName", &FriendSelectorRow::friendName, required)
        .field("profilePic", &FriendSelectorRow::profilePic, required)
        .field("toggle", &FriendSelectorRow::toggle, required);
}

void FriendSelectorRow::onWake() {
    // Setting the toggle from UpdateImmediateData can end up here as well. The exchange then finds
    // the same value and stays silent; only a real change is stored in the cell and reported. A
    // row without data ignores the toggle.
    toggle->onValueChanged.add(*this, [this](bool isOn) {
        if (data && std::exchange(data->isSelected, isOn) != isOn) data->onFriendSelected();
    });
}

void FriendSelectorRow::UpdateImmediateData() {
    const SocialUserInfo& info = *data->socialUserInfo;
    friendName->setLiteralText(NameUtil::toAbbrLastNameFormat(info.name));
    // A row refilled with the same friend keeps its picture.
    if (profilePic->userId() != info.userId) profilePic->setUserAndImage(info).done();
    toggle->setIsOn(data->isSelected);
}

void FriendSelectorController::describe(TypeDescription<FriendSelectorController>& type) {
    type.name("FriendSelectorController")
        .base<UIScreen>()
        .field("friendList", &Selector::friendList, required)
        .field("inputField", &Selector::inputField, required)
        .field("selectAllButton", &Selector::selectAllButton, required)
        .field("sendRequestButton", &Selector::sendRequestButton, required)
        .field("bodyText", &Selector::bodyText, required)
        .field("emptyView", &Selector::emptyView, required)
        .field("onGiftSent", &Selector::onGiftSent)
        .operation("onSelectAllToggle", &Selector::onSelectAllToggle)
        .operation("handleSendRequest", &Selector::handleSendRequest)
        .operation("onInvitePressed", &Selector::onInvitePressed);
}

void FriendSelectorController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Makes the fetch part of the loading, because afterLoad goes on with the cells that it
    // leaves.
    addLoadDependency(fetchFriends().toPromise());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

// Who can't be fetched is left out.
Task<> FriendSelectorController::fetchFriends() {
    std::vector<Promise<std::shared_ptr<SocialUserInfo>>> infos;
    // A failed fetch becomes a null entry. Otherwise one friend who can't be fetched would fail
    // the whole wait below.
    for (const std::string& id : service<FriendServiceApi>().getFriendUserIds())
        infos.push_back(service<SocialUserServiceApi>().getSocialUserInfo(id).fail(
            *this, [] { return std::shared_ptr<SocialUserInfo>(); }));
    for (const auto& info : co_await all(infos)) {
        if (!info) continue;
        const Cell cell = allFriendsCellData.emplace_back(std::make_shared<FriendSelectorRowData>());
        cell->socialUserInfo = info;
        cell->onFriendSelected = [this] { updateSendButton(); };
    }
}

void FriendSelectorController::afterLoad() {
    UIScreen::afterLoad();
    dropIneligible();
    subscribe<UserGiftDataUpdatedEvent>([this](const auto&) { dropIneligible(); });
    inputField->onValueChanged.add(whileLoaded(), [this](const std::string&) { applyFilter(); });
}

void FriendSelectorController::beginUnload(ViewPromise unloadPromise) {
    postEnterMenu("SOCIAL", "SEND-REQUEST-COINS");
    UIScreen::beginUnload(unloadPromise);
}

// Runs on load and whenever gift data changes, so friends who have just had their first gift drop
// out, together with their selection. Cells are never put back here.
void FriendSelectorController::dropIneligible() {
    std::erase_if(allFriendsCellData, [](const Cell& cell) {
        return !service<GiftServiceApi>().isEligibleForInitialGift(cell->socialUserInfo->userId);
    });
    inputField->setInteractable(!allFriendsCellData.empty());
    applyFilter();
}

// Rebuilds the visible rows from the search text and sets all that depends on them. Cells that
// don't match are hidden but keep their selection.
void FriendSelectorController::applyFilter() {
    const std::string wanted = inputField->text();
    filteredFriends.clear();
    for (const Cell& cell : allFriendsCellData)
        if (containsLoosely(cell->socialUserInfo->name, wanted)) filteredFriends.push_back(cell);
    friendList->setData(filteredFriends);
    selectAllButton->setInteractable(!filteredFriends.empty());
    emptyView->setActive(filteredFriends.empty());
    // Picks the reason for an empty list, the broadest first: the service has no friends, no
    // friend is eligible, or none matches the text.
    bodyText->setTextKey(service<FriendServiceApi>().getFriends().empty() ? "common.gifting-couldnotload"
                         : allFriendsCellData.empty()                     ? "social.friends-empty"
                                                                          : "social.friends-no-match");
    updateSendButton();
}

void FriendSelectorController::updateSendButton() {
    // Looks at all cells, not just the filtered ones, to agree with handleSendRequest: a friend
    // chosen before the search still counts.
    sendRequestButton->setInteractable(std::ranges::any_of(allFriendsCellData, &FriendSelectorRowData::isSelected));
}

// Selects the friends that match the search and leaves the others as they are. It never clears, so
// a second press changes nothing. The new pass through applyFilter brings the toggles and the send
// button up to date.
void FriendSelectorController::onSelectAllToggle() {
    for (const Cell& cell : filteredFriends) cell->isSelected = true;
    applyFilter();
}

void FriendSelectorController::handleSendRequest() {
    std::vector<std::string> ids;
    // Goes through all cells in list order, hidden ones too, and takes the first MAX_FRIENDS
    // selected. With Ann chosen and "bob" in the search field, Ann is still sent a gift.
    for (const Cell& cell : allFriendsCellData)
        if (cell->isSelected && ids.size() < MAX_FRIENDS) ids.push_back(cell->socialUserInfo->userId);
    exchangeGifts(GiftExchange::first, std::move(ids)).toPromise().done(*this, [this](bool wasSent) {
        if (wasSent) onGiftSent.raise();
    });
}

void FriendSelectorController::onInvitePressed() { inviteFromNetwork(*this); }
