/*
 * Fills the store's rows of cards, groups the special offers into rows of their own and keeps the
 * season pass panel up to date. showItems adds or removes cards at the end of a row until their
 * count fits, binds them again by position and then brings dots and scrolling in line with the
 * pages. The special offers go through that same path, one row for each group. The pass panel
 * works apart from them: setData stores the season, and events redraw its tag and countdown from
 * what was stored.
 */
#include "game/features/store/screens/StoreSections.h"

#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/features/store/screens/StoreScreenController.h"
#include "game/features/store/widgets/StoreBadgeController.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

// ---- one row ----

void StoreSectionController::describe(TypeDescription<StoreSectionController>& type) {
    using C = StoreSectionController;
    type.name("StoreSectionController")
        .base<Component>()
        .field("itemTemplate", &C::itemTemplate)
        .field("pageTemplate", &C::pageTemplate, required)
        .field("dotTemplate", &C::dotTemplate, required)
        .field("itemsPerPage", &C::itemsPerPage)
        .field("pager", &C::pager, required)
        .operation("turnPage", &C::turnPage);
}

// The counts are matched before the binding, so index i is valid in both lists. A card belongs to
// a position, not to an item: after a change of the list the same card may show another item.
void StoreSectionController::showItems(const StoreItems& items) {
    object().setActive(!items.empty());
    while (cards.size() > items.size()) removeLastItem();
    while (cards.size() < items.size()) createItem();
    for (std::size_t i = 0; i < items.size(); ++i) cards[i]->setItemDefn(items[i]);
    updatePagination();
}

void StoreSectionController::createItem() {
    // A new page is due whenever the existing ones are full, which includes the very first card.
    // With four per page, cards 0, 4 and 8 each open one. itemsPerPage must be above zero here and
    // in the other divisions.
    if (cards.size() % itemsPerPage == 0) pager->addPage(*instantiate(pageTemplate, &object()));
    cards.emplace_back(
        instantiate(itemTemplate, &pager->pages().back()->object())->getComponent<StoreItemController>());
}

void StoreSectionController::removeLastItem() {
    destroy(&cards.back()->object());
    cards.pop_back();
    // This is tested after the pop, as the mirror of createItem: with four per page, going from
    // five cards to four leaves the second page empty, and it goes too.
    if (cards.size() % itemsPerPage == 0) destroy(pager->removePage(pager->pageCount() - 1));
}

// Dots are added but not destroyed; surplus ones are switched off. Each child of the dots object
// counts as the dot of the page with the same index, so nothing else may be placed under it.
void StoreSectionController::updatePagination() {
    const int pages = pager->pageCount();
    Object& dots = pager->pagination->object();
    while (dots.childCount() < pages) instantiate(dotTemplate, &dots);
    for (int i = 0; i < dots.childCount(); ++i) dots.child(i)->setActive(i < pages);
    // With one page or none, the parent of the dots is hidden and scrolling is switched off, as
    // there is nowhere to turn to.
    dots.parent()->setActive(pages > 1);
    if (pages > 1) dots.child(pager->currentPage())->getComponent<Toggle>()->setIsOn(true);
    pager->getComponent<ScrollView>()->setEnabled(pages > 1);
}

bool StoreSectionController::snapToItem(const std::string& storeItemId) {
    const auto found = std::ranges::find_if(
        cards, [&](const auto& card) { return card->storeItemDefn()->storeItemId == storeItemId; });
    // The position among the cards gives the page: with four per page, the card at index 5 is on
    // page 5 / 4 = 1, counted from zero. If an item occurs twice, the first card wins.
    if (found != cards.end()) pager->goToPage(static_cast<int>(found - cards.begin()) / itemsPerPage);
    return found != cards.end();
}

int StoreSectionController::currentPage() const { return pager->currentPage(); }

// With three pages, page 2 leads to (2 + 1) % 3 = 0. The row needs at least one page, because the
// page count is the divisor.
void StoreSectionController::turnPage() { pager->goToPage((pager->currentPage() + 1) % pager->pageCount()); }

// ---- special offers ----

void SpecialOfferSectionsController::describe(TypeDescription<SpecialOfferSectionsController>& type) {
    type.name("SpecialOfferSectionsController")
        .base<Component>()
        .field("specialOffsersSectionTemplate", &SpecialOfferSectionsController::specialOffsersSectionTemplate,
               required);
}

// An offer without an expiration date doesn't run out. One with a date is gone at that very
// instant, as the comparison is strict.
bool SpecialOfferSectionsController::canDisplaySpecialOffer(const StoreItemDefn& item, Instant now) {
    return item.storeItemType == "specialOffer" && !item.metadata.hidden &&
           (!item.expirationDT || now < item.expirationDT->toInstant());
}

// Within a group the offers keep the order of the store's list. A group exists only once an offer
// was put into it, so front() below has something to return.
static std::vector<StoreItems> groupsOfOffers(const StoreItems& storeItems) {
    OrderedMap<std::string, StoreItems> byName;
    for (const auto& item : storeItems) {
        if (SpecialOfferSectionsController::canDisplaySpecialOffer(*item, TimeUtil::now()))
            byName[item->metadata.specialOfferGroup].push_back(item);
    }
    std::vector<StoreItems> groups;
    for (const auto& [name, items] : byName) groups.push_back(items);
    // The first offer of a group speaks for the whole group, and a group without an order goes
    // last: orders 2, none and 1 become 1, 2, none. Being stable, the sort leaves equal groups in
    // the map's order.
    std::ranges::stable_sort(groups, {}, [](const StoreItems& group) {
        return group.front()->metadata.specialOfferGroupOrder.value_or(std::numeric_limits<int>::max());
    });
    return groups;
}

void SpecialOfferSectionsController::updateSpecialOffersSection(const StoreItems& storeItems) {
    std::vector<StoreItems> groups = groupsOfOffers(storeItems);
    while (specialOfferSections.size() < groups.size()) {
        Object& row = *instantiate(specialOffsersSectionTemplate, &object());
        // The new row takes the index that follows the earlier offer rows, which keeps it ahead of
        // whatever else stands on the same content.
        row.setSiblingIndex(static_cast<int>(specialOfferSections.size()));
        specialOfferSections.emplace_back(row.getComponent<StoreSectionController>());
    }
    // There are at least as many rows as groups by now, so this can only pad with empty groups.
    // With three rows and one group, the last two rows get empty lists and hide themselves.
    groups.resize(specialOfferSections.size());
    for (std::size_t i = 0; i < groups.size(); ++i) specialOfferSections[i]->showItems(groups[i]);
}

// ---- the pass ----

void SeasonPassSectionController::describe(TypeDescription<SeasonPassSectionController>& type) {
    using C = SeasonPassSectionController;
    type.name("SeasonPassSectionController")
        .base<Component>()
        .field("backgroundLogoImage", &C::backgroundLogoImage, required)
        .field("logoImage", &C::logoImage, required)
        .field("timerLabel", &C::timerLabel, required)
        .field("newTagContainer", &C::newTagContainer, required)
        .operation("onPurchasePass", &C::onPurchasePass)
        .operation("onInformational", &C::onInformational);
}

// Either event may come before setData. There is no end time then, and refresh leaves the timer
// label alone.
void SeasonPassSectionController::onWake() {
    BadgeController::onMarkSeen().add(*this, [this](BadgeController&) { refresh(); });
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { refresh(); });
}

void SeasonPassSectionController::setData(const RewardSeasonUserData::Entry& activeEntry) {
    seasonId = activeEntry.seasonId;
    // Cleared first, so that an entry without a config doesn't go on counting down to the previous
    // season's end.
    seasonPassTimerExpire.reset();
    if (const auto& config = activeEntry.config) {
        backgroundLogoImage->showOrDefault(config->metadata.headerImageUrl);
        logoImage->showOrDefault(config->metadata.headerLogoImageUrl);
        seasonPassTimerExpire = config->expirationTime();
    }
    refresh();
}

void SeasonPassSectionController::refresh() {
    newTagContainer->setActive(StoreBadgeController::isUnseen(seasonId));
    if (seasonPassTimerExpire)
        timerLabel->setText(TimeUtilFormatter::timeRemainingFormat(*seasonPassTimerExpire - TimeUtil::gameTimeNow()));
}

void SeasonPassSectionController::onPurchasePass() {
    // The detour is ended before the pass is offered. This panel must stand somewhere below the
    // store's screen, since the result of the search isn't checked.
    getComponentInParent<StoreScreenController>()->endDetour();
    offerSeasonPass();
}

void SeasonPassSectionController::onInformational() {
    tellPlayer("rewardSeason.informational-body", "rewardSeason.informational-title").done();
}
