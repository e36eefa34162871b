#include "game/online/models/MessageItem.h"

#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/InterstitialItem.h"
#include "game/online/models/RewardGrant.h"

void MessageItem::describe(TypeDescription<MessageItem>& type) {
    type.field("id", &MessageItem::id)
        .field("name", &MessageItem::name)
        .field("purgeTime", &MessageItem::purgeTime)
        .field("startDate", &MessageItem::startDate)
        .field("showPurgeTime", &MessageItem::showPurgeTime)
        .field("channels", &MessageItem::channels)
        .field("unlimitedViews", &MessageItem::unlimitedViews)
        .field("users", &MessageItem::users)
        .field("iconURL", &MessageItem::iconURL)
        .field("header", &MessageItem::header)
        .field("description", &MessageItem::description)
        .field("body", &MessageItem::body)
        .field("imageURL", &MessageItem::imageURL)
        .field("link", &MessageItem::link)
        .field("modalButtonText", &MessageItem::modalButtonText)
        .field("order", &MessageItem::order)
        .field("webViewURL", &MessageItem::webViewURL)
        .field("disableSound", &MessageItem::disableSound)
        .field("mustView", &MessageItem::mustView)
        .field("updateVersion", &MessageItem::updateVersion);
}

void NewsMessageItem::describe(TypeDescription<NewsMessageItem>& type) {
    type.variantOf<MessageItem>("NewsMessageItem");
}

void AlertMessageItem::describe(TypeDescription<AlertMessageItem>& type) {
    type.variantOf<MessageItem>("AlertMessageItem");
}

void RewardMessageItem::describe(TypeDescription<RewardMessageItem>& type) {
    type.variantOf<MessageItem>("RewardMessageItem")
        .field("rewardId", &RewardMessageItem::rewardId)
        .field("rewardType", &RewardMessageItem::rewardType);
}

void describe(EnumDescription<RewardMessageItem::RewardType>& type) {
    using enum RewardMessageItem::RewardType;
    type.value("coins", coins).value("premium", premium).value("mysteryBag", mysteryBag);
}

void EventMessageItem::describe(TypeDescription<EventMessageItem>& type) {
    type.variantOf<MessageItem>("EventMessageItem")
        .field("toasterImage", &EventMessageItem::toasterImage)
        .field("linkedId", &EventMessageItem::linkedId);
}

void MOTDMessageItem::describe(TypeDescription<MOTDMessageItem>& type) {
    using Record = MOTDMessageItem;
    type.variantOf<MessageItem>("MOTDMessageItem")
        .field("cooldownInMin", &Record::cooldownInMin)
        .field("mustSee", &Record::mustSee)
        .field("contextualOffer", &Record::contextualOffer)
        .field("clientSideExpression", &Record::clientSideExpression)
        .field("category", &Record::category)
        .afterRead(&Record::afterRead);
}

void MOTDMessageItem::ContextualOffer::describe(TypeDescription<ContextualOffer>& type) {
    type.field("coType", &ContextualOffer::coType)
        .field("eligibilityRules", &ContextualOffer::eligibilityRules)
        .field("storeItemIds", &ContextualOffer::storeItemIds);
}

void ExpandedMessage::describe(TypeDescription<ExpandedMessage>& type) {
    using Record = ExpandedMessage;
    type.field("guid", &Record::guid)
        .field("purgeTime", &Record::purgeTime)
        .field("messageType", &Record::messageType)
        .field("header", &Record::header)
        .field("message", &Record::message)
        .field("buttonMessage", &Record::buttonMessage)
        .field("link", &Record::link, jsonName("hyperlink"))
        .field("channels", &Record::channels);
}

void MOTD::describe(TypeDescription<MOTD>& type) {
    type.field("guid", &MOTD::guid)
        .field("purgeTime", &MOTD::purgeTime)
        .field("motdType", &MOTD::motdType)
        .field("header", &MOTD::header)
        .field("order", &MOTD::order)
        .field("message", &MOTD::message)
        .field("buttonMessage", &MOTD::buttonMessage)
        .field("imageURL", &MOTD::imageURL)
        .field("link", &MOTD::link, jsonName("hyperlink"))
        .field("channels", &MOTD::channels)
        .field("mustSee", &MOTD::mustSee)
        .field("maxViews", &MOTD::maxViews)
        .field("displayTimer", &MOTD::displayTimer)
        .field("users", &MOTD::users);
}

MessageItem::~MessageItem() = default;

std::string MessageItem::localizedHeader() const { return LocManager::getStringFromJson(header); }
std::string MessageItem::localizedDescription() const { return LocManager::getStringFromJson(description); }
std::string MessageItem::localizedBody() const { return LocManager::getStringFromJson(body); }
std::string MessageItem::localizedModalButtonText() const { return LocManager::getStringFromJson(modalButtonText); }

void MessageItem::presentGrant(const RewardGrant& grant, std::string icon) {
    id = std::to_string(grant.grantId);
    if (!grant.grantTime) throw Exception("the grant " + id + " has no time");
    startDate = *grant.grantTime;
    modalButtonText = localized("common.collect");
    iconURL = std::move(icon);
}

MOTDMessageItem::Category MOTDMessageItem::getMotdCategory() const {
    if (category == "EndlessOffers") return Category::EndlessOffers;
    if (category == "ProgressiveRewards") return Category::ProgressiveRewards;
    return category == "ContextualOffer" || contextualOffer ? Category::ContextualOffer : Category::Default;
}

void MOTDMessageItem::afterRead() {
    if (!contextualOffer || contextualOffer->coType != "BuyNowInterstitialItem") return;
    const auto item = std::make_shared<BuyNowInterstitialItem>();
    item->interstitialId = id;
    item->locKey = name;
    item->version = InterstitialItem::supportedVersion;
    item->storeItemIds = contextualOffer->storeItemIds;
    if (!item->storeItemIds.empty()) item->storeItemId = item->storeItemIds.front();
    item->imageUrl = imageURL;
    contextualOffer->interstitialItem = item;
}

AdminRewardMessageItem::AdminRewardMessageItem(std::shared_ptr<AdminRewardGrant> grant, const GlobalGameData& data)
    : grant(grant) {
    presentGrant(*grant, data.adminRewardIconUrl());
    header = localized("news.adminGrant-header");
    description = localized("news.adminGrant-desc");
    body = grant->messageBody;
}

AcceptedReferralRewardMessageItem::AcceptedReferralRewardMessageItem(std::shared_ptr<AcceptedReferralRewardGrant> grant,
                                                                     const GlobalGameData& data)
    : grant(grant) {
    presentGrant(*grant, data.adminRewardIconUrl());
    header = "Referral Reward!";
    description = "A reward grant for joining through a referral";
    body = "Body message";
}

SentReferralRewardMessageItem::SentReferralRewardMessageItem(std::shared_ptr<SentReferralRewardGrant> grant,
                                                             const std::string& friendName, std::string friendIconURL,
                                                             const GlobalGameData& data)
    : grant(grant), friendInviteRewardBagType(data.friendConfig.friendInviteRewardBagType) {
    presentGrant(*grant, std::move(friendIconURL));
    header = localized("social.friends-reward-message-title");
    description = localized("social.friends-reward-message-description");
    body = localized("social.friends-reward-modal-description",
                     {{"amount", std::to_string(grant->rewardItem.virtualCoins)}, {"playerName", friendName}});
}
