/*
 * Fills the rows of the messages' tab and carries out what a tap on them begins. Each flow is a
 * free coroutine that holds its own copy of the message or a shared pointer to it, so it runs on
 * after the tab has destroyed the row. News, rewards and the notice about auto-claimed rewards
 * first open a popup and act on its answer; a plain message from the inbox is cleared at once.
 * What changes on the server comes back to the tab through the services' events, not through the
 * row.
 */
#include "game/features/news/screens/NewsRows.h"

#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/features/news/screens/MessageAnalytics.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/flow/FlowManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using RewardType = RewardMessageItem::RewardType;

// The popups built here give their one button this id, and isConfirmed looks for it in the answer.
constexpr const char *BUTTON_ID = "button", *lockKey = "NEWS_ROW_LOCK";

// A message without words for its button gets the common OK, so the popup has a button to confirm
// with in either case.
GenericModalData popupOf(const MessageItem& message) {
    GenericModalData popup{.title = message.localizedHeader(),
                           .message = message.localizedBody(),
                           .showCloseButton = true,
                           .imageURL = message.imageURL};
    const std::string words = message.localizedModalButtonText();
    popup.addButton(BUTTON_ID, words.empty() ? localized("common.ok") : words);
    return popup;
}

// True only for the button. An answer without an id, as when the popup is closed, compares unequal
// and gives false.
Task<bool> isConfirmed(GenericModalData popup) {
    const auto answer = co_await UIManager::instance()->openGenericPopup(std::move(popup));
    co_return answer == BUTTON_ID;
}

// The state is updated before the popup opens, so the message counts as read whatever the player
// answers.
Task<> read(std::shared_ptr<MessageItem> message) {
    service<MessagingServiceApi>().updateMessagingState({message->id}).done();
    reportMessage(*message, "news", "view");
    // The popup comes first in the condition, so it opens for a message without a link too.
    // Pressing the button there gives false and is reported as "close", since there is nowhere to
    // go.
    const bool followsLink = co_await isConfirmed(popupOf(*message)) && !message->link.empty();
    reportMessage(*message, "news", followsLink ? "select" : "close");
    if (followsLink) FlowManager::instance()->loadHyperlink(message->link).fail(*FlowManager::instance(), [] {});
}

// Takes the reward by value, since the row and its message may be gone by the time the popup is
// answered.
Task<> collect(RewardMessageItem reward) {
    const bool isCase = reward.rewardType == RewardType::mysteryBag;
    // An id that names no bag type falls back to silver. For a currency reward the value is worked
    // out but not used.
    const BagType bag = RewardUtil::nullableBagTypeFromRewardId(reward.rewardId).value_or(BagType::silver);
    GenericModalData popup = popupOf(reward);
    if (isCase)
        popup.imageResourcePath = PoolUIUtil::getImagePathForCase(bag);
    else
        popup.imageSprite = UISpriteManager::instance()->getSpriteByCurrencyType(
            reward.rewardType == RewardType::premium ? CurrencyType::Premium : CurrencyType::Virtual);
    // Closing the popup claims nothing, so the reward stays in the list for another tap.
    if (!co_await isConfirmed(popup)) co_return;

    // Lives until the coroutine ends, so it covers the claim and the start of what shows the
    // winnings, and it goes also when the claim throws.
    const InputLock lock(lockKey);
    const GrantRewardsResponse won = co_await service<MessagingServiceApi>().claimNewsRewardItem(reward.id);
    // Currency plays its animation over the tab, item by item. A case opens its own screen, but
    // only if the answer holds something; an empty one opens nothing.
    if (!isCase)
        for (const RewardedItem& item : won.rewardedItems) PoolUIUtil::playModalAnimations(item, "news");
    else if (!won.rewardsToClaim.empty() || !won.rewardedItems.empty())
        openModal(TemplatePaths::OpenMysteryRewards,
                  OpenMysteryRewardsLoadData{bag, won.rewardsToClaim, won.rewardedItems, "news", "news"});
}

// The case's screen claims it.
Task<> collectGrant(GenericModalData popup, std::shared_ptr<RewardGrant> grant, BagType bag) {
    // Unlike collect, this sends no claim and takes no lock. The grant goes into the load data as
    // still to be claimed, beside an empty list of items already won.
    popup.imageResourcePath = PoolUIUtil::getImagePathForCase(bag);
    if (co_await isConfirmed(popup))
        openModal(TemplatePaths::OpenMysteryRewards, OpenMysteryRewardsLoadData{bag, {grant}, {}, "news", "news"});
}

// Sends one command for each message and waits for none. The rows stay until the changed inbox is
// published and the tab redraws.
void clear(const std::vector<UserMessageItem>& messages) {
    for (const UserMessageItem& message : messages)
        service<UserMessageServiceApi>().clearUserMessage(message.id).done();
}

// Plain text is escaped, so that markup in it isn't taken for formatting. Otherwise the words are
// the end of a key: "welcome" looks up "userMessage.welcome".
std::string wordsOf(const UserMessageItem& message, const std::string& wordsOrKey) {
    return message.isPlainText ? Text::escape(wordsOrKey) : localized("userMessage." + wordsOrKey);
}

// One popup speaks for the whole list, under the header of its first message, so the list mustn't
// be empty. Confirming clears them all; closing leaves them all.
Task<> acknowledge(std::vector<UserMessageItem> messages) {
    GenericModalData popup{wordsOf(messages.front(), messages.front().header),
                           localized("userMessage.auto-claimed-achievement-reward-body"), true};
    popup.addButton(BUTTON_ID, localized("userMessage.auto-claimed-achievement-reward-body-button-text"));
    if (co_await isConfirmed(popup)) clear(messages);
}

}  // namespace

// The derived rows take these fields and the operation through their base and add only a name. As
// handleRowPress is virtual, the operation reaches the override of the row that was tapped.
void MessageRow::describe(TypeDescription<MessageRow>& type) {
    type.base<Component>()
        .field("titleField", &MessageRow::titleField, required)
        .field("timestampField", &MessageRow::timestampField, required)
        .field("descriptionField", &MessageRow::descriptionField, required)
        .field("iconImage", &MessageRow::iconImage, required)
        .operation("handleRowPress", &MessageRow::handleRowPress);
}

void MessageRow::show(std::string title, std::string description, Instant time, const std::string& iconUrl) {
    titleField->setText(std::move(title));
    descriptionField->setText(std::move(description));
    // Worked out once, when the row is filled; the age moves on only when the tab draws its rows
    // again.
    timestampField->setText(TimeUtilFormatter::timeElapsedFormat(TimeUtil::now() - time));
    // A picture that can't be had is passed over, and the row keeps its texts.
    iconImage->setImageUrl(iconUrl).fail(*this, [] {});
}

void NewsRow::describe(TypeDescription<NewsRow>& type) { type.name("NewsRow").base<MessageRow>(); }

void NewsRow::setData(std::shared_ptr<MessageItem> message) {
    show(message->localizedHeader(), message->localizedDescription(), message->startDate, message->iconURL);
    // Moved last, because the line above still reads from the pointer.
    messageItem = std::move(message);
}

// The message's type picks the flow, and a type not named here does nothing. A gift shows and
// opens a gold case whatever its grant holds; for a referral the message itself tells the bag
// type.
void NewsRow::handleRowPress() {
    if (messageItem->as<NewsMessageItem>()) read(messageItem).forget();
    if (const auto* reward = messageItem->as<RewardMessageItem>()) collect(*reward).forget();
    if (const auto* gift = messageItem->as<AdminRewardMessageItem>())
        collectGrant(popupOf(*gift), gift->grant, BagType::gold).forget();
    if (const auto* thanks = messageItem->as<SentReferralRewardMessageItem>())
        collectGrant(popupOf(*thanks), thanks->grant, thanks->friendInviteRewardBagType).forget();
}

void UserMessageRow::describe(TypeDescription<UserMessageRow>& type) { type.name("UserMessageRow").base<MessageRow>(); }

// The list must hold at least one message. It is moved into the member first, and the first
// message is then read from there, since the parameter has been emptied.
void UserMessageRow::setData(std::vector<UserMessageItem> items) {
    messageItems = std::move(items);
    const UserMessageItem& first = messageItems.front();
    show(wordsOf(first, first.header), wordsOf(first, first.description), first.timestamp, first.iconURL);
}

// Leaves an empty list behind, so a second tap before the redraw sends nothing again.
void UserMessageRow::handleRowPress() { clear(std::exchange(messageItems, {})); }

void RewardAutoClaimedUserMessageRow::describe(TypeDescription<RewardAutoClaimedUserMessageRow>& type) {
    type.name("RewardAutoClaimedUserMessageRow").base<UserMessageRow>();
}

// Passes a copy and keeps its own list, so the row can be tapped again if the popup was closed
// without confirming.
void RewardAutoClaimedUserMessageRow::handleRowPress() { acknowledge(messageItems).forget(); }

void CommunityRow::describe(TypeDescription<CommunityRow>& type) {
    type.name("CommunityRow").base<Component>().operation("open", &CommunityRow::open);
}

void CommunityRow::open(std::string url) { device().browser.open(url); }
