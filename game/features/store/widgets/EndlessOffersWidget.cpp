/*
 * Fills a row of widgets with the player's active chains of offers and keeps their timers running.
 * The container deals out the entries on load and again after each update of the player's store
 * data, while a periodic ping only refreshes the timers. Each widget holds its own copy of an
 * entry, from which it picks one of three looks: off, on, or on with a pip. A click hands that
 * copy and the widget itself to the offers screen.
 */
#include "game/features/store/widgets/EndlessOffersWidget.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/preferences/PlayerPreferences.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

// Looked up by id and returned as a copy, so the result stays usable when the player's store data
// is replaced.
std::optional<EndlessOfferEntry> currentEntryOf(const EndlessOfferEntry& entry) {
    const EndlessOfferEntry* const found = firstWhere(currentUser()->store->endlessOffers.activeEntries,
                                                      &EndlessOfferEntry::endlessOfferId, entry.endlessOfferId);
    return found ? std::optional(*found) : std::nullopt;
}

bool showTimeLeft(Text& timer, const EndlessOfferEntry& entry) {
    timer.setText(TimeUtilFormatter::timeRemainingFormatHMS(entry.endTime - TimeUtil::now()));
    return !entry.isExpired(TimeUtil::now());
}

void EndlessOffersWidget::describe(TypeDescription<EndlessOffersWidget>& type) {
    using C = EndlessOffersWidget;
    type.name("EndlessOffersWidget")
        .base<Component>()
        .field("timer", &C::timer, required)
        .field("eventIcon", &C::eventIcon, required)
        .field("stateOff", &C::stateOff)
        .field("stateOn", &C::stateOn)
        .field("stateOnWithPip", &C::stateOnWithPip)
        .operation("onClickingButton", &C::onClickingButton);
}

void EndlessOffersWidget::init(std::optional<EndlessOfferEntry> entry) {
    endlessOfferEntry = std::move(entry);
    // An unchanged address isn't loaded again, as every update of the store data comes through
    // here. A failed load is swallowed and the widget works on without the new icon.
    if (endlessOfferEntry && endlessOfferEntry->iconImageUrl() != eventIcon->imageUrl)
        eventIcon->setImageUrl(endlessOfferEntry->iconImageUrl()).fail(*this, [](std::exception_ptr) {});
}

void EndlessOffersWidget::turnOnOrOff(bool on) {
    // Off wins over the other looks: when the feature is locked, when no entry was dealt, or when
    // nothing is left to buy in the chain. The pip marks a chain that he hasn't viewed.
    if (!on || !endlessOfferEntry || !endlessOfferEntry->hasItemToPurchase()) return stateOff.raise();
    (endlessOfferEntry->isViewed() ? stateOn : stateOnWithPip).raise();
    // Comes after the look is raised, because it turns the widget off again if the chain has
    // already expired.
    updateTimer();
}

void EndlessOffersWidget::updateTimer() {
    // Only ever turns off. A widget comes back on through turnOnOrOff.
    if (endlessOfferEntry && !showTimeLeft(*timer, *endlessOfferEntry)) stateOff.raise();
}

void EndlessOffersWidget::onExitingEndlessOfferScreen(const EndlessOfferEntry& entry) {
    // Compared by id, since both sides hold copies. If this widget has been dealt another chain
    // while the screen was open, the call is ignored.
    if (endlessOfferEntry && endlessOfferEntry->endlessOfferId == entry.endlessOfferId) turnOnOrOff(true);
}

void EndlessOffersWidget::onClickingButton() {
    if (!endlessOfferEntry) return;
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::LOCATION, AnalyticsWord::ENDLESS_OFFER},
                                              {AnalyticsKey::WHAT, endlessOfferEntry->endlessOfferId}});
    openModal(TemplatePaths::EndlessOffersScreen, EndlessOffersLoadData{*endlessOfferEntry, this});
}

void EndlessOffersWidgets::describe(TypeDescription<EndlessOffersWidgets>& type) {
    type.name("EndlessOffersWidgets")
        .base<UIView>()
        .field("endlessOffersWidgets", &EndlessOffersWidgets::endlessOffersWidgets, required);
}

void EndlessOffersWidgets::afterLoad() {
    UIView::afterLoad();
    std::vector<std::string> activeIds;
    for (const EndlessOfferEntry& entry : currentUser()->store->endlessOffers.activeEntries)
        activeIds.push_back(entry.endlessOfferId);
    // Passes the ids of all active chains, including those that handOutEntries filters out, so
    // that a chain which is merely not shown isn't purged as expired.
    PlayerPreferences::get().purgeExpiredEndlessOffers(activeIds);
    handOutEntries();
    subscribe<StoreUserDataUpdatedEvent>([this](const auto&) { handOutEntries(); });
    subscribe<PeriodicPingEvent>([this](const auto&) {
        for (const auto& widget : endlessOffersWidgets) widget->updateTimer();
    });
}

void EndlessOffersWidgets::handOutEntries() {
    const StoreServiceApi& store = service<StoreServiceApi>();
    std::vector<EndlessOfferEntry> entries = currentUser()->store->endlessOffers.getValidActiveEntries(
        [&](const std::string& id) { return store.getItemDefn(id) != nullptr; });
    // Stable, so chains keep their order within each group. With A sold out and B and C open, two
    // widgets get B and C, and A gets no place.
    std::ranges::stable_partition(entries, &EndlessOfferEntry::hasItemToPurchase);
    for (std::size_t i = 0; i < endlessOffersWidgets.size(); ++i) {
        // Widgets beyond the last entry get none, which clears a chain they held before. init must
        // come before turnOnOrOff, which reads the new entry.
        endlessOffersWidgets[i]->init(i < entries.size() ? std::optional(entries[i]) : std::nullopt);
        endlessOffersWidgets[i]->turnOnOrOff(isFeatureUnlocked(CueSchoolUnlock::StoreSpecialOffers));
    }
}
