/*
 * Fills a special offer's card from its StoreItemDefn and keeps it current while it is shown.
 * setItemDefn keeps the offer and writes texts, pictures, rewards, colours and tag in one pass.
 * Afterwards events call only updateTimer and showNewTag, which read the kept offer and do nothing
 * harmful before one has been set. Pictures arrive later than the rest, so each slot stays hidden
 * until its own load has ended.
 */
#include "game/features/store/screens/SpecialOfferStoreItemController.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/widgets/StoreBadgeController.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/online/Current.h"
#include "game/online/models/Store.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// An offer without a key of its own falls back to the store's usual one.
std::string keyOr(const std::string& key, const char* usual) { return key.empty() ? usual : key; }

// Replaces each marker with the current language: with "en", "a/{lang}/b.png" becomes
// "a/en/b.png". A url without the marker comes back unchanged.
std::string inHisLanguage(std::string url) {
    constexpr std::string_view place = "{lang}";
    for (std::size_t at; (at = url.find(place)) != url.npos;)
        url.replace(at, place.size(), LocManager::instance()->currentLanguage());
    return url;
}

}  // namespace

void SpecialOfferStoreItemController::describe(TypeDescription<SpecialOfferStoreItemController>& type) {
    using C = SpecialOfferStoreItemController;
    // The fields not marked as required are dynamicObjects, rewardItems and timerTitleField. Empty
    // lists just give loops without a turn, and setTextColors tests timerTitleField before use.
    type.name("SpecialOfferStoreItemController")
        .base<Component>()
        .field("dynamicObjects", &C::dynamicObjects)
        .field("iconImage", &C::iconImage, required)
        .field("headerImage", &C::headerImage, required)
        .field("foregroundImage", &C::foregroundImage, required)
        .field("headerField", &C::headerField, required)
        .field("badgeSection", &C::badgeSection, required)
        .field("badgeField", &C::badgeField, required)
        .field("descriptionField", &C::descriptionField, required)
        .field("rewardItemContainer", &C::rewardItemContainer, required)
        .field("rewardItems", &C::rewardItems)
        .field("timerContainer", &C::timerContainer, required)
        .field("timerTitleField", &C::timerTitleField)
        .field("timerField", &C::timerField, required)
        .field("newTagContainer", &C::newTagContainer, required)
        .field("buyButton", &C::buyButton, required)
        .field("priceLabel", &C::priceLabel, required);
}

// These events can come before setItemDefn has run, so both handlers test offer first.
void SpecialOfferStoreItemController::onWake() {
    BadgeController::onMarkSeen().add(*this, [this](BadgeController&) { showNewTag(); });
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
    // The user's data can end an offer before its time does, so it runs the same check as the
    // clock.
    EventHub::instance()->subscribe<StoreUserDataUpdatedEvent>(*this, [this](const auto&) { updateTimer(); });
}

void SpecialOfferStoreItemController::setItemDefn(std::shared_ptr<StoreItemDefn> item) {
    offer = std::move(item);
    // Refers into the offer held by this card, so it must be taken after the move above.
    const StoreItemDefn::MetaData& metadata = offer->metadata;
    headerField->setText(localized(keyOr(metadata.titleLoc, "store.titleLoc")));
    descriptionField->setText(StoreUIUtil::textIfAny(keyOr(metadata.descLoc, "store.descLoc")));
    const std::string badge = StoreUIUtil::textIfAny(keyOr(metadata.badgeLoc, "store.badgeLoc"));
    badgeField->setText(badge);
    // Without a text the whole badge goes, not just its words.
    badgeSection->setActive(!badge.empty());
    timerContainer->setActive(offer->expirationDT.has_value());
    updateTimer();
    showImages(metadata);
    showRewards(metadata);
    setTextColors(metadata);
    showNewTag();
}

void SpecialOfferStoreItemController::showImages(const StoreItemDefn::MetaData& metadata) {
    showImage(*iconImage, inHisLanguage(metadata.iconImageUrl));
    showImage(*headerImage, inHisLanguage(metadata.headerImageUrl));
    showImage(*foregroundImage, inHisLanguage(metadata.foregroundImageUrl));
    const bool hasNone = (metadata.iconImageUrl + metadata.headerImageUrl + metadata.foregroundImageUrl).empty();
    for (const Ref<Object>& standIn : dynamicObjects) standIn->setActive(hasNone);
}

// A slot is seen once its picture has come.
void SpecialOfferStoreItemController::showImage(WebImage& slot, const std::string& url) {
    // A picture that already shows for this url stays; hiding and loading it again at each refresh
    // would make it blink.
    if (slot.isFor(url) && slot.image()->enabled() && !url.empty()) return;
    slot.image()->setEnabled(false);
    if (url.empty()) return slot.imageUrl.clear();
    // The card may get another offer while a picture loads. The callback keeps its own copy of the
    // url and shows the slot only if that is still the one wanted. A failed load leaves the slot
    // hidden.
    slot.setImageUrl(url).done(
        slot,
        [&slot, url] {
            if (slot.isFor(url)) slot.image()->setEnabled(true);
        },
        [](std::exception_ptr) {});
}

void SpecialOfferStoreItemController::showRewards(const StoreItemDefn::MetaData& metadata) {
    // With 5 rewards and 4 cells, 4 show and the fifth is left out; with 2 rewards, the last 2
    // cells are hidden.
    const std::size_t count = std::min(metadata.items.size(), rewardItems.size());
    rewardItemContainer->object().setActive(count > 0);
    for (std::size_t i = 0; i < rewardItems.size(); ++i) {
        rewardItems[i]->object().setActive(i < count);
        if (i < count) rewardItems[i]->setData(metadata.items[i]);
        // Cells have their own background only where the offer has no foreground picture.
        if (auto* const background = rewardItems[i]->getComponent<Graphic>())
            background->setEnabled(metadata.foregroundImageUrl.empty());
    }
    // Without a width from the server the container keeps its size.
    if (!metadata.itemWidth) return;
    const float room = lengthOf(*parentRectOf(rewardItemContainer->object()), Axis::horizontal);
    // Three rewards of width 200 ask for 600, but in a parent 500 wide the container gets 500.
    rewardItemContainer->setSize(Axis::horizontal, std::min(*metadata.itemWidth * static_cast<float>(count), room));
}

// A colour is set only where parseColor gives one; otherwise the text is left alone.
void SpecialOfferStoreItemController::setTextColors(const StoreItemDefn::MetaData& metadata) {
    for (const Ref<RewardItemController>& cell : rewardItems) {
        if (const auto color = parseColor(metadata.itemTitleColor)) cell->setItemNameColor(*color);
        if (const auto color = parseColor(metadata.itemQuantityColor)) cell->setItemAmountColor(*color);
    }
    if (const auto color = parseColor(metadata.timerTitleColor); color && timerTitleField)
        timerTitleField->setColor(*color);
    if (const auto color = parseColor(metadata.timerColor)) timerField->setColor(*color);
}

void SpecialOfferStoreItemController::showNewTag() {
    newTagContainer->setActive(offer && StoreBadgeController::isUnseen(offer->id));
}

void SpecialOfferStoreItemController::updateTimer() {
    if (!offer || !offer->expirationDT) return;
    const Duration left = offer->expirationDT->toInstant() - TimeUtil::gameTimeNow();
    timerField->setText(TimeUtilFormatter::timeRemainingFormatHMS(left));
    // No state means that the user's data says nothing against the offer, and then time alone
    // decides.
    const Store::OfferState* const state = currentUser()->store->offers.find(offer->storeItemId);
    const bool isWithdrawn = state && (!state->isActive() || offer->metadata.hidden);
    buyButton->setInteractable(left > Duration::zero() && !isWithdrawn);
    // isWithdrawn implies that state is not null. An offer can also end without being bought, and
    // then the price stays.
    if (isWithdrawn && state->timeBought) priceLabel->setText(localized("store.label.purchased"));
}
