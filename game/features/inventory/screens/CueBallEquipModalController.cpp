/*
 * Lists the cue balls that pass the chosen sort and filters, lets the player pick one in a grid or
 * a carousel, and equips it. Each change of the choices runs setupLists, which builds one set of
 * item models for both lists and ends in select. That sets selectedIndex and selectedCueBall, and
 * redraw then copies the selected and equipped states into the models and refreshes rows and
 * buttons. Inventory events lead straight to redraw, without a new list. Loading has a fixed
 * order: the selected ball, the choices, the subscriptions, then the lists.
 */
#include "game/features/inventory/screens/CueBallEquipModalController.h"

#include <climits>

#include "engine/canvas/Looks.h"
#include "engine/data/Culture.h"
#include "engine/data/Search.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/screens/CueBallLists.h"
#include "game/features/inventory/widgets/CueBallAttributes.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/lists/SortAndFilter.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/lists/ScrollNavigation.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

namespace {

using Self = CueBallEquipModalController;
using Ball = CueBallProgressionItem;

constexpr const char* tutorialBallId = "cueball_0";

bool isTemporary(const Ball& ball) { return ball.refillType == RefillType::temporary; }

// A ball with no record, or with a record that has no index, counts as INT_MAX. An ascending
// RECENT sort thus puts it behind every ball with a smaller index: indices 0, 4 and none come out
// in that order.
int lastUsedIndex(const Ball& ball) {
    const auto owned = ownedCueBall(ball.cueBallId);
    return owned ? owned->lastUsedIndex.value_or(INT_MAX) : INT_MAX;
}

// The lambdas capture nothing, so they convert to plain function pointers and the table can be
// constexpr. The order of the rows is the order in which setupChoices hands the options to the
// widget.
struct Filter {
    const char* id;
    bool (*admits)(const Ball&);
};
// PREMIUM and STANDARD are exact opposites, and a ball must pass each selected filter, so
// selecting both lets no ball through.
constexpr Filter filters[] = {
    {"FAVORITE", [](const Ball& ball) { return holds(currentClientSettings().favoriteCueBalls, ball.cueBallId); }},
    {"COMBO", [](const Ball& ball) { return ball.comboLineLength >= 1; }},
    {"PREMIUM", isTemporary},
    {"CAROM", [](const Ball& ball) { return ball.caromLineLength >= 1; }},
    {"STANDARD", [](const Ball& ball) { return !isTemporary(ball); }},
};

// isLess is the ascending order and must be strict, because the sort also calls it with its
// arguments swapped for descending order.
struct Sort {
    const char* id;
    bool isAscendingAtFirst;
    bool (*isLess)(const Ball&, const Ball&);
};
// The member pointer is a template argument, so each line length gets a function of its own that
// fits the captureless pointer in Sort.
template<int Ball::* line>
bool isShorter(const Ball& a, const Ball& b) {
    return a.*line < b.*line;
}
bool isOlder(const Ball& a, const Ball& b) { return a.metadata.orderId < b.metadata.orderId; }
bool isBeforeByName(const Ball& a, const Ball& b) { return Culture::current().compare(a.getName(), b.getName()) < 0; }
// The first row is the sort that the screen opens with, since setupChoices passes the front option
// and the direction of sorts[0]. Moving another row to the top changes that default.
constexpr Sort sorts[] = {
    {"RECENT", true, [](const Ball& a, const Ball& b) { return lastUsedIndex(a) < lastUsedIndex(b); }},
    {"CAROM", false, isShorter<&Ball::caromLineLength>},
    {"RELEASE", false, isOlder},
    {"KICK", false, isShorter<&Ball::kickLineLength>},
    {"NAME", true, isBeforeByName},
    {"BANK", false, isShorter<&Ball::bankLineLength>},
    {"CUE", false, isShorter<&Ball::cueBallLineLength>},
    {"TARGET", false, isShorter<&Ball::targetLineLength>},
    {"COMBO", false, isShorter<&Ball::comboLineLength>},
};

// Balls that aren't sold are listed only while he has some.
bool isListed(const Ball& ball, const std::string& ballInPlay) {
    if (!isTemporary(ball) && ball.cueBallId != tutorialBallId) return true;
    // A temporary ball whose last one is being played can't be played again, yet it stays listed
    // while it has an owned record and its id is ballInPlay. setupLists passes the equipped id for
    // this during a match.
    return canPlayWith(ball.cueBallId) || (ownedCueBall(ball.cueBallId) && ball.cueBallId == ballInPlay);
}

bool isCueBallInFilter(const Ball& ball, const SortAndFilterWidget& choices) {
    const auto passes = [&](const Filter& filter) {
        // A filter that isn't selected passes each ball, so the filters narrow the list together.
        // With COMBO and CAROM selected, a ball needs a length of at least 1 in both.
        return !choices.isFilterSelected(SimpleFilter(filter.id)) || filter.admits(ball);
    };
    const auto isInName = [&](const std::string& word) { return containsLoosely(ball.getName(), word); };
    // The name must contain all the keywords, not just one. Without keywords this test passes, as
    // all_of is true for an empty range.
    return std::ranges::all_of(filters, passes) && std::ranges::all_of(choices.getSearchKeywords(), isInName);
}

}  // namespace

std::vector<Self::CueBall> CueBallEquipModalController::getSortedCueBallList(const SortAndFilterWidget& choices,
                                                                             const std::string& ballInPlay) {
    const auto isChosen = [&](const Sort& sort) { return choices.isSortSelected(SimpleSort(sort.id, true)); };
    const Sort* const sort = std::ranges::find_if(sorts, isChosen);
    // No selected sort means an empty list, not an unsorted one.
    if (sort == std::end(sorts)) return {};
    std::vector<CueBall> balls;
    for (const auto& [id, ball] : currentGameData()->cueBallProgressionConfig)
        if (isListed(*ball, ballInPlay) && isCueBallInFilter(*ball, choices)) balls.push_back(ball);
    // This pass gives ties a fixed order, which the stable sort after it keeps. Two balls with a
    // combo length of 2 and order ids 5 and 9 stay as 5, 9 in that sort.
    std::ranges::stable_sort(balls, [](const CueBall& a, const CueBall& b) { return isOlder(*a, *b); });
    std::ranges::stable_sort(balls, [&](const CueBall& a, const CueBall& b) {
        // Descending order swaps the arguments instead of reversing the result. Ties therefore
        // keep their rising order ids in both directions, and the comparison stays strict.
        return choices.isSortAscending() ? sort->isLess(*a, *b) : sort->isLess(*b, *a);
    });
    return balls;
}

void CueBallEquipModalController::describe(TypeDescription<Self>& type) {
    type.name("CueBallEquipModalController")
        .base<UIScreen>()
        .field("cueBallAttributes", &Self::cueBallAttributes, required)
        .field("equipButton", &Self::equipButton, required)
        .field("buyButton", &Self::buyButton, required)
        .field("carouselAdapter", &Self::carouselAdapter, required)
        .field("gridAdapter", &Self::gridAdapter, required)
        .field("carouselScrollSnap", &Self::carouselScrollSnap, required)
        .field("sortAndFilterWidget", &Self::sortAndFilterWidget, required)
        .field("looks", &Self::looks, required)
        .field("dismissOnEquip", &Self::dismissOnEquip)
        .field("isInGridView", &Self::isInGridView)
        .operation("onEquip", &Self::onEquip)
        .operation("onPurchase", &Self::onPurchase)
        .operation("setGridView", &Self::setGridView)
        .operation("toggleGridView", &Self::toggleGridView)
        .operation("updateButtonStates", &Self::updateButtonStates);
}

// ---- coming and going ----

void CueBallEquipModalController::afterLoad() {
    UIScreen::afterLoad();
    // This must come before the lists are built: when no ball passes the choices, select leaves
    // selectedCueBall as it is, and updateButtonStates reads it without a null check.
    selectedCueBall = inventoryService().getCueBallProgressionItem(getEquippedCueBallId());
    setupChoices();
    // Subscribing after setupChoices means that the widget's reset there can't call setupLists
    // through this screen's handler.
    follow();
    setupLists(true);
    // The field already has this value. The call brings the carousel look into line with it.
    setGridView(isInGridView);
    const bool hasRunOut =
        selectedCueBall->refillType != RefillType::unlimited && cueBallQuantity(selectedCueBall->cueBallId) < 1;
    if (!hasRunOut || PoolUtils::isInGame()) return;
    inventoryService().selectCueBall(currentUser(), InventoryCueBall::DEFAULT_CUEBALLID).done(whileLoaded(), [this] {
        // The equipped id decides where the lists start, so they are built again once the default
        // ball has been selected.
        setupLists(true);
    });
}

void CueBallEquipModalController::setupChoices() {
    std::vector<SimpleFilter> filterOptions;
    for (const Filter& filter : filters) filterOptions.emplace_back(filter.id);
    std::vector<SimpleSort> sortOptions;
    for (const Sort& sort : sorts) sortOptions.emplace_back(sort.id, sort.isAscendingAtFirst);
    sortAndFilterWidget->setData(filterOptions, sortOptions, sortOptions.front());
    sortAndFilterWidget->reset();
    // The direction is set after the reset, so that it is the one that stands when the lists are
    // first built.
    sortAndFilterWidget->setAscending(sorts[0].isAscendingAtFirst);
}

void CueBallEquipModalController::follow() {
    Owner& visit = whileLoaded();
    // After a change of choices the selection starts at the first result, not at the equipped
    // ball.
    sortAndFilterWidget->onUpdateSortAndFilter.add(visit, [this] { setupLists(false); });
    carouselScrollSnap->onSelectedIndexChangedEvent.add(visit, [this](int index) { handleCarouselIndex(index); });
    // The selection follows the carousel while it moves, but the 3D ball is updated only when
    // snapping ends or is cancelled, not for each ball that passes by.
    carouselScrollSnap->SnappingEndedOrCancelled.add(visit, [this] { cueBallAttributes->update3DBall(); });
    // scrollToSelection skips a list that isn't initialized yet, so the scroll is made up for here
    // as soon as the list is ready.
    for (const auto& list : {carouselAdapter, gridAdapter})
        list->Initialized.add(visit, [this] { scrollToSelection(); });
    // The parameter is generic and unused, so this one handler serves three event types. Each
    // calls for the same redraw.
    const auto update = [this](const auto&) { redraw(); };
    subscribe<InventoryCueBallUpdatedEvent>(update);
    subscribe<InventoryCueBallSelectedEvent>(update);
    EventBusRef::instance()->eventBus().subscribe<FavoriteCueBallsChanged>(visit, update);
}

void CueBallEquipModalController::afterUnload() {
    // The models' onTap captures this screen, so its own list and the data of both adapters are
    // emptied before the base class unloads.
    items.clear();
    carouselAdapter->data.Clear();
    gridAdapter->data.Clear();
    UIScreen::afterUnload();
}

// ---- the lists ----

void CueBallEquipModalController::setupLists(bool startsAtEquipped) {
    const std::string equippedId = getEquippedCueBallId();
    // The start stays at 0 when the equipped ball was filtered out or wasn't asked for.
    int start = 0;
    items.clear();
    for (const CueBall& ball : getSortedCueBallList(*sortAndFilterWidget, PoolUtils::isInGame() ? equippedId : "")) {
        const int index = static_cast<int>(items.size());
        items.push_back(std::make_shared<CueBallItemModel>(ball));
        // The index is captured by value and holds only for this build of the list. A new order
        // therefore needs new models, not a reshuffle of the old ones.
        items.back()->onTap = [this, index] { handleTap(index); };
        if (startsAtEquipped && ball->cueBallId == equippedId) start = index;
    }
    std::vector<std::shared_ptr<CueBallPageModel>> pages;
    // Cuts the items into pages of GRID_PAGE_SIZE, and the minimum keeps the end within the
    // vector. 23 items give pages of 10, 10 and 3, and no items give no page.
    for (auto first = items.begin(), end = first; first != items.end(); first = end) {
        end = first + std::min<std::ptrdiff_t>(GRID_PAGE_SIZE, items.end() - first);
        pages.push_back(std::make_shared<CueBallPageModel>(std::vector(first, end)));
    }
    carouselAdapter->data.ResetItems(items);
    gridAdapter->data.ResetItems(pages);
    looks->show("empty", items.empty());
    looks->show("tagged", !sortAndFilterWidget->getSelectedFilters().empty() ||
                              !sortAndFilterWidget->getSearchKeywords().empty());
    // Selecting comes first, because scrollToSelection reads selectedIndex and the 3D ball is
    // updated after the attributes have their new data.
    select(start);
    scrollToSelection();
    cueBallAttributes->update3DBall();
}

// Without a result the ball that was selected stays so.
void CueBallEquipModalController::select(int index) {
    selectedIndex = index;
    if (index < std::ssize(items)) selectedCueBall = items[index]->cueBallProgressionItem;
    cueBallAttributes->setData(selectedCueBall, false);
    redraw();
}

void CueBallEquipModalController::scrollToSelection() {
    if (carouselAdapter->IsInitialized()) carouselAdapter->ScrollTo(selectedIndex, false, true).done();
    // The grid scrolls by page, not by ball: index 23 is on page 23 / 10 = 2, the third one.
    if (gridAdapter->IsInitialized()) gridAdapter->ScrollTo(selectedIndex / GRID_PAGE_SIZE, false, true).done();
}

void CueBallEquipModalController::handleTap(int index) {
    // In the carousel a tap only scrolls. The snap's index event then selects the ball through
    // handleCarouselIndex.
    if (!isInGridView) return carouselAdapter->ScrollTo(index).done();
    // In the grid no snap will end, so the ball is selected and the 3D ball updated at once.
    select(index);
    cueBallAttributes->update3DBall();
}

void CueBallEquipModalController::handleCarouselIndex(int index) {
    // The carousel is scrolled along in grid view too, and its index events must not change the
    // selection then. An index that is already selected needs no second redraw.
    if (!isInGridView && index != selectedIndex) select(index);
}

void CueBallEquipModalController::setGridView(bool enabled) {
    // The scroll comes before the flag changes. On the way from grid to carousel, index events
    // raised during this call still count as grid view and are ignored.
    scrollToSelection();
    isInGridView = enabled;
    looks->show("carousel", !enabled);
}

void CueBallEquipModalController::redraw() {
    const std::string equippedId = getEquippedCueBallId();
    for (int i = 0; i < std::ssize(items); ++i) {
        // Both lists show these same models, so writing the flags once is enough for the two of
        // them.
        items[i]->isSelected = i == selectedIndex;
        items[i]->isEquipped = items[i]->cueBallProgressionItem->cueBallId == equippedId;
    }
    // The counts differ, as the carousel holds one entry per ball and the grid one per page.
    for (const auto& list : {carouselAdapter, gridAdapter})
        for (int i = 0; i < list->data.Count(); ++i) list->ForceUpdateViewsHolderIfVisible(i);
    updateButtonStates();
}

// ---- the buttons ----

void CueBallEquipModalController::updateButtonStates() {
    const bool isInUse = selectedCueBall->cueBallId == getEquippedCueBallId();
    buyButton->object().setActive(selectedCueBall->refillType == RefillType::refillable);
    equipButton->SetInteractable(!isEquipping && !isInUse && canPlayWith(selectedCueBall->cueBallId));
    equipButton->getComponent<Looks>()->show("busy", isEquipping);
    equipButton->getComponent<Looks>()->show("inUse", isInUse);
}

Task<> CueBallEquipModalController::equip() {
    // exchange sets the flag and returns its old value, so a second tap ends here while the first
    // is still waiting.
    if (std::exchange(isEquipping, true)) co_return;
    updateButtonStates();
    const bool isEquipped = co_await equipCueBall(selectedCueBall->cueBallId, "INVENTORY");
    // The screen may have gone during the wait, so no member is touched before this check.
    if (!isAlive()) co_return;
    isEquipping = false;
    updateButtonStates();
    // After a failure the buttons are usable again and the screen stays open.
    if (!isEquipped) co_return;
    cueBallAttributes->onEquip();
    dismissIfAsked();
}

void CueBallEquipModalController::dismissIfAsked() {
    if (dismissOnEquip) dismiss();
}

void CueBallEquipModalController::onPurchase() {
    const bool isStandardInUse = selectedCueBall->cueBallId == InventoryCueBall::DEFAULT_CUEBALLID &&
                                 selectedCueBall->cueBallId == getEquippedCueBallId();
    // The purchase modal may finish equipping after this screen is gone, so the callback holds a
    // Ref and tests it first.
    const auto afterEquip = [self = Ref<Self>(this)] {
        if (self) self->dismissIfAsked();
    };
    // Only the template differs. Both modals get the same ball and the same callback.
    openModal(
        isStandardInUse ? TemplatePaths::CueBallPurchaseEquipModalStandard : TemplatePaths::CueBallPurchaseEquipModal,
        CueBallPurchaseLoadData{selectedCueBall, afterEquip});
}
