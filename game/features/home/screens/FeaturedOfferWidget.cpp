/*
 * Rotates the store's live offers on one tile, with a picture, a tag and a countdown. The list is
 * taken once, as the widget loads. From then on each ping either refreshes the countdown or moves
 * on to the next offer, and an offer that should no longer be shown drops out of the list when its
 * turn comes. While an offer is displayed, the index points one past it. Once the list is empty
 * nothing is displayed, and pings and clicks are ignored.
 */
#include "game/features/home/screens/FeaturedOfferWidget.h"

#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/features/store/api/OfferLoadData.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/store/widgets/FeaturedOffers.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

void FeaturedOfferWidget::describe(TypeDescription<FeaturedOfferWidget>& type) {
    using C = FeaturedOfferWidget;
    type.name("FeaturedOfferWidget")
        .base<UIView>()
        .field("tagTitle", &C::tagTitle, required)
        .field("tagImage", &C::tagImage, required)
        .field("logo", &C::logo, required)
        .field("timerLabel", &C::timerLabel, required)
        .field("secondsPerOffer", &C::secondsPerOffer)
        .field("onSingleOffer", &C::onSingleOffer)
        .field("onMultipleOffer", &C::onMultipleOffer)
        .field("onNoOffer", &C::onNoOffer)
        .field("onSaleEnabled", &C::onSaleEnabled)
        .field("onSaleDisabled", &C::onSaleDisabled)
        .operation("showOffer", &C::showOffer)
        .operation("onClick", &C::onClick);
}

void FeaturedOfferWidget::afterLoad() {
    UIView::afterLoad();
    activeOffers = activeFeaturedOffers();
    showOffer();
    subscribe<PeriodicPingEvent>([this](const auto&) { onSecond(); });
}

// Each pass either displays an offer or removes one, so the loop ends. After a removal the next
// offer slides into the same place, which is why the index stays. If the last of three has expired
// at index 2, two are left, 2 is past the end and the search goes on at 0.
void FeaturedOfferWidget::showOffer() {
    while (!activeOffers.empty()) {
        if (nextOfferIndex >= activeOffers.size()) nextOfferIndex = 0;
        if (shouldShowOffer(*activeOffers[nextOfferIndex])) return display(activeOffers[nextOfferIndex++]);
        activeOffers.erase(activeOffers.begin() + static_cast<std::ptrdiff_t>(nextOfferIndex));
    }
    displayedOffer.reset();
    onNoOffer.raise();
}

void FeaturedOfferWidget::display(std::shared_ptr<FeaturedOffer> offer) {
    displayedOffer = std::move(offer);
    secondsShown = 0;
    (activeOffers.size() > 1 ? onMultipleOffer : onSingleOffer).raise();
    logo->setImageUrl(displayedOffer->imageUrl()).fail(*this, [](std::exception_ptr) {});  // the default picture stays
    showTimeLeft();
    if (!displayedOffer->featuredTagExists() && !displayedOffer->isSale()) return onSaleDisabled.raise();
    tagTitle->setText(displayedOffer->getFeaturedTagName());
    tagImage->setColor(displayedOffer->getFeaturedTagColor());
    onSaleEnabled.raise();
}

void FeaturedOfferWidget::onSecond() {
    if (!displayedOffer) return;
    // With the default of 6, the sixth ping after an offer appears brings the next one. A lone
    // offer keeps its place until `shouldShowOffer` rejects it.
    const bool hasHadItsTurn = ++secondsShown >= secondsPerOffer && activeOffers.size() > 1;
    if (hasHadItsTurn || !shouldShowOffer(*displayedOffer))
        showOffer();
    else
        showTimeLeft();
}

void FeaturedOfferWidget::showTimeLeft() {
    timerLabel->setText(TimeUtilFormatter::timeRemainingFormatHMS(offerDuration(*displayedOffer)));
}

void FeaturedOfferWidget::onClick() {
    if (!displayedOffer) return;
    const FeaturedOffer& offer = *displayedOffer;
    // The index had moved on when this offer was displayed, so its own place in the list is one
    // less.
    if (!offer.isSeasonPass)
        StoreUIUtil::postFeaturedOfferEvent(offer.id, offer.storeItemIds, static_cast<int>(nextOfferIndex) - 1, "open");
    // The season pass comes first, so a link on such an offer is not followed.
    if (offer.isSeasonPass)
        offerSeasonPass();
    else if (!offer.link.empty())
        FlowManager::instance()->loadHyperlink(offer.link).done();
    else
        openModal(TemplatePaths::FeaturedOffersModal, FeaturedOfferLoadData{offer.id, offer.storeItemIds});
}
