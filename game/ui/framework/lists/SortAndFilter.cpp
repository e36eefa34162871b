/*
 * Holds the sort, filters and search words chosen for a list and tells listeners through
 * onUpdateSortAndFilter when they change. The widget owns the choices and shows filters and words
 * as tags, whose remove actions lead back into it. Search text comes from the generic keyboard and
 * changes the last keyword while the player types. The modal works on its own copies of the sort
 * and filters, driven by its toggles, and the widget sees nothing of them until onApply writes
 * them back.
 */
#include "game/ui/framework/lists/SortAndFilter.h"

#include <algorithm>

#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/core/text/LocManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

// An empty key falls back to the id, read from the member because the parameter has already been
// moved from. Id "Rarity" with file "Filters" and no key is looked up as "filters.rarity", while
// the id keeps its case.
SimpleChoice::SimpleChoice(std::string id, std::string_view file, std::string_view key)
    : id(std::move(id)), file(toLower(file)), key(toLower(key.empty() ? this->id : key)) {}

std::string SimpleChoice::Name() const { return localized(file + "." + key); }

void filterTagItemController::describe(TypeDescription<filterTagItemController>& type) {
    type.name("filterTagItemController")
        .base<Component>()
        .field("label", &filterTagItemController::label, required)
        .operation("onRemove", &filterTagItemController::onRemove);
}

void filterTagItemController::onRemove() {
    if (const auto remove = onRemoveAction) remove();  // a copy: the refresh gives the tag another one
}

// ---- the widget's choices ----

void SortAndFilterWidget::describe(TypeDescription<SortAndFilterWidget>& type) {
    // Labels, containers and the tag template are not marked required here, and the code below
    // checks each for null before using it.
    type.name("SortAndFilterWidget")
        .base<Component>()
        .field("currentSortLabel", &SortAndFilterWidget::currentSortLabel)
        .field("filterQuantityText", &SortAndFilterWidget::filterQuantityText)
        .field("searchContent", &SortAndFilterWidget::searchContent)
        .field("filterContent", &SortAndFilterWidget::filterContent)
        .field("tagItemTemplate", &SortAndFilterWidget::tagItemTemplate)
        .field("onUpdateSortAndFilter", &SortAndFilterWidget::onUpdateSortAndFilter)
        .field("onNoFiltersApplied", &SortAndFilterWidget::onNoFiltersApplied)
        .field("onFiltersApplied", &SortAndFilterWidget::onFiltersApplied)
        .field("onSortAscending", &SortAndFilterWidget::onSortAscending)
        .field("onSortDescending", &SortAndFilterWidget::onSortDescending)
        .field("onSearchOff", &SortAndFilterWidget::onSearchOff)
        .operation("onSortAndFilterClicked", &SortAndFilterWidget::onSortAndFilterClicked)
        .operation("onSortClicked", &SortAndFilterWidget::onSortClicked)
        .operation("onReverseClicked", &SortAndFilterWidget::onReverseClicked)
        .operation("onSearch", &SortAndFilterWidget::onSearch)
        .operation("onCancelSearch", &SortAndFilterWidget::onCancelSearch);
}

// A sort that is already selected survives new data, and the default only fills an empty
// selection. No update event is raised.
void SortAndFilterWidget::setData(std::vector<SimpleFilter> filterOptions, std::vector<SimpleSort> sortOptions,
                                  std::optional<SimpleSort> firstSort) {
    filters = std::move(filterOptions);
    sorts = std::move(sortOptions);
    defaultSort = std::move(firstSort);
    if (!selectedSort) selectedSort = defaultSort;
    if (selectedSort && currentSortLabel) currentSortLabel->setText(selectedSort->Name());
}

// Doesn't raise onUpdateSortAndFilter, so a caller that needs the list rebuilt has to see to it.
// The sort direction stays as it was.
void SortAndFilterWidget::reset() {
    selectedSort = defaultSort;
    clearAllSelectedFilters();
    updateSortAndFilterUI();
    clearAllSelectedKeywords();
    updateSearchUI();
}

bool SortAndFilterWidget::isFilterSelected(const SimpleFilter& filter) const {
    return std::ranges::count(selectedFilters, filter.Id(), &SimpleFilter::Id) > 0;
}

// An id that is not among the options is ignored, and selecting a filter twice keeps one entry.
// New filters go to the end, so tags appear in the order of choice.
void SortAndFilterWidget::addOrRemoveSelectedFilter(const std::string& id, bool selected) {
    const auto option = std::ranges::find(filters, id, &SimpleFilter::Id);
    if (option == filters.end()) return;
    if (!selected) std::erase(selectedFilters, *option);
    if (selected && !isFilterSelected(*option)) selectedFilters.push_back(*option);
}

// Replaces the choice among the current options: with options A, B, C and A, B selected, choosing
// B and C removes A, keeps B and appends C.
void SortAndFilterWidget::setSelectedFilters(const std::vector<SimpleFilter>& chosen) {
    for (const SimpleFilter& option : filters)
        addOrRemoveSelectedFilter(option.Id(), std::ranges::count(chosen, option.Id(), &SimpleFilter::Id) > 0);
}

// Unlike the overload above, this touches only the ids in the map; filters it doesn't name keep
// their state.
void SortAndFilterWidget::setSelectedFilters(const std::map<std::string, bool>& chosenById) {
    for (const auto& [id, selected] : chosenById) addOrRemoveSelectedFilter(id, selected);
}

// A word that isn't found gives an index equal to the number of words, which the range check of
// the other overload rejects. Of equal words the first one goes.
void SortAndFilterWidget::removeSearchKeyword(const std::string& keyword) {
    removeSearchKeyword(static_cast<int>(std::ranges::find(searchKeywords, keyword) - searchKeywords.begin()));
}

void SortAndFilterWidget::removeSearchKeyword(int index) {
    if (index >= 0 && index <= getLastSearchKeywordIndex()) searchKeywords.erase(searchKeywords.begin() + index);
}

void SortAndFilterWidget::changeSearchKeyword(int index, std::string keyword) {
    if (index >= 0 && index <= getLastSearchKeywordIndex()) searchKeywords[index] = std::move(keyword);
}

// ---- its panel ----

void SortAndFilterWidget::updateSortAndFilter() {
    // The widget's own labels and tags are refreshed before listeners hear of the change.
    updateSortAndFilterUI();
    onUpdateSortAndFilter.raise();
}

void SortAndFilterWidget::updateSearchKeywords() {
    updateSearchUI();
    onUpdateSortAndFilter.raise();
}

// Tags are reused and never destroyed here. With five items and two tags, the first two are filled
// and the other three hidden; six tags would add one item. The label is used unchecked because its
// field is required.
void SortAndFilterWidget::showTags(Object* container, const std::vector<Tag>& tags) {
    if (!container || !tagItemTemplate) return;
    std::vector<filterTagItemController*> items = GetComponentsInDirectChildren<filterTagItemController>(*container);
    while (items.size() < tags.size()) items.push_back(instantiate(*tagItemTemplate, container));
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->object().setActive(i < tags.size());
        if (i >= tags.size()) continue;
        items[i]->label->setLiteralText(tags[i].text);
        items[i]->onRemoveAction = tags[i].remove;
    }
}

void SortAndFilterWidget::updateSortAndFilterUI() {
    if (selectedSort && currentSortLabel) currentSortLabel->setText(selectedSort->Name());
    if (filterQuantityText) filterQuantityText->setText(formatText("({0})", selectedFilters.size()));
    std::vector<Tag> tags;
    for (const SimpleFilter& filter : selectedFilters) {
        // The action holds a copy of the id, since removing the filter changes the vector that the
        // loop variable refers to.
        tags.push_back({filter.Name(), [this, id = filter.Id()] {
                            addOrRemoveSelectedFilter(id, false);
                            updateSortAndFilter();
                        }});
    }
    // The events below are raised even when there is no container or template to show the tags.
    showTags(filterContent.get(), tags);
    (tags.empty() ? onNoFiltersApplied : onFiltersApplied).raise();
}

void SortAndFilterWidget::updateSearchUI() {
    std::vector<Tag> tags;
    for (const std::string& word : searchKeywords) {
        // The tag shows the word in lower case, but the action keeps it as typed because the
        // removal compares exactly: "Dragon" is shown as "dragon" and still found.
        tags.push_back({'"' + Culture::current().toLower(word) + '"', [this, word] {
                            removeSearchKeyword(word);
                            hasAddedKeyword = false;  // a search that is open goes on with a new word
                            updateSearchKeywords();
                        }});
    }
    showTags(searchContent.get(), tags);
}

void SortAndFilterWidget::onSortAndFilterClicked() {
    openModal(TemplatePaths::SortAndFilterModal, SortAndFilterController::LoadData{this});
}

// Raises only the event for the direction. Callers follow it with updateSortAndFilter, so that
// onApply can change sort, direction and filters and still cause a single update.
void SortAndFilterWidget::setAscending(bool ascending) {
    isAscending = ascending;
    (isAscending ? onSortAscending : onSortDescending).raise();
}

void SortAndFilterWidget::onSortClicked(bool ascending) {
    setAscending(ascending);
    updateSortAndFilter();
}

// ---- its search ----

void SortAndFilterWidget::onSearch() {
    // While a keyboard is open further calls do nothing; onSearchEnded clears the flag.
    if (std::exchange(doesSearchKeyboardExist, true)) return;
    hasAddedKeyword = false;
    // The callbacks hold a Ref instead of a bare pointer, because the widget may be gone by the
    // time the keyboard reports.
    const Ref<SortAndFilterWidget> self(this);
    const auto typed = [self](const std::string& text) {
        if (self) self->onSearchTyped(text);
    };
    const auto ended = [self](bool success, const std::string& text) {
        if (self) self->onSearchEnded(success, text);
    };
    UIManager::instance()->openGenericKeyboard("", ended, typed, SEARCH_CHARACTER_LIMIT, false);
}

// The first text of a search adds a keyword and later ones overwrite it, so typing "d", "dr",
// "dra" leaves one keyword, "dra". Listeners are told after each change.
void SortAndFilterWidget::onSearchTyped(const std::string& text) {
    if (std::exchange(hasAddedKeyword, true))
        changeSearchKeyword(getLastSearchKeywordIndex(), text);
    else
        addSearchKeyword(text);
    updateSearchKeywords();
}

void SortAndFilterWidget::onSearchEnded(bool success, const std::string& text) {
    doesSearchKeyboardExist = false;
    // A search that failed or ended empty takes back its own word. If nothing was typed, or a tag
    // was removed since the last text, hasAddedKeyword is false and the words of earlier searches
    // stay.
    if (hasAddedKeyword && (!success || text.empty())) {
        removeSearchKeyword(getLastSearchKeywordIndex());
        updateSearchKeywords();
    }
    // The flag is read and cleared only after the delay, so a forced cancel suppresses onSearchOff
    // for the search it ended and not for the next one.
    delayedCall(*this, 0.4f, [this] {
        if (!std::exchange(hasForceCanceledSearch, false)) onSearchOff.raise();
    });
}

void SortAndFilterWidget::onDisabled() {
    // The cancel call ends whichever generic keyboard is open, so it is made only if this widget
    // opened one. The manager may already be gone when the scene is torn down.
    if (doesSearchKeyboardExist && UIManager::instanceValid()) onCancelSearch();
}

void SortAndFilterWidget::onCancelSearch() {
    // Set only while a search is open; otherwise the flag would linger and swallow onSearchOff of
    // the next search.
    if (doesSearchKeyboardExist) hasForceCanceledSearch = true;
    UIManager::instance()->forceCancelAnyOpenGenericKeyboard();
}

// ---- the modal ----

void SortOrFilterItem::describe(TypeDescription<SortOrFilterItem>& type) {
    type.base<Component>()
        .field("name", &SortOrFilterItem::nameText, required)
        .field("toggle", &SortOrFilterItem::toggle, required);
}

void SortItemController::describe(TypeDescription<SortItemController>& type) {
    type.name("SortItemController").base<SortOrFilterItem>();
}

void FilterItemController::describe(TypeDescription<FilterItemController>& type) {
    type.name("FilterItemController").base<SortOrFilterItem>();
}

void SortAndFilterController::describe(TypeDescription<SortAndFilterController>& type) {
    type.name("SortAndFilterController")
        .base<UIScreen>()
        .field("sortBySummary", &SortAndFilterController::sortBySummary, required)
        .field("filterBySummary", &SortAndFilterController::filterBySummary, required)
        .field("filterContent", &SortAndFilterController::filterContent, required)
        .field("sortContent", &SortAndFilterController::sortContent, required)
        .field("filterItemController", &SortAndFilterController::filterItemController, required)
        .field("sortItemController", &SortAndFilterController::sortItemController, required)
        .operation("selectOrDeselectedAllFilters", &SortAndFilterController::selectOrDeselectedAllFilters)
        .operation("resetSort", &SortAndFilterController::resetSort)
        .operation("onApply", &SortAndFilterController::onApply);
}

// Builds one row for each option in the widget's order, which resetSort relies on to match toggles
// with sorts by index. addRow sets the initial state before the handler is attached, so filling
// the modal doesn't count as a choice.
void SortAndFilterController::afterLoad() {
    UIScreen::afterLoad();
    widget = loadData<LoadData>().sortAndFilterWidget;
    selectedFilters = widget->getSelectedFilters();
    selectedSort = widget->getSelectedSort();
    for (const SimpleSort& sort : widget->getSorts()) {
        sortToggles.emplace_back(&addRow(*sortItemController, *sortContent, sort, widget->isSortSelected(sort)));
        sortToggles.back()->onValueChanged.add(*this, [this, sort](bool isOn) {
            // A toggle that goes off leaves the selection alone, so changing from one sort to
            // another ends at the new one whichever toggle reports first.
            if (isOn) selectedSort = sort;
            showSummaries();
        });
    }
    for (const SimpleFilter& filter : widget->getFilters()) {
        filterToggles.emplace_back(
            &addRow(*filterItemController, *filterContent, filter, widget->isFilterSelected(filter)));
        filterToggles.back()->onValueChanged.add(*this, [this, filter](bool isOn) { chooseFilter(filter, isOn); });
    }
    showSummaries();
}

Toggle& SortAndFilterController::addRow(const SortOrFilterItem& source, Object& parent, const SimpleChoice& option,
                                        bool isOn) {
    SortOrFilterItem& row = *instantiate(source, &parent);
    // Lets the source row be kept inactive in the modal while its copies show.
    row.object().setActive(true);
    row.nameText->setText(option.Name());
    row.toggle->setIsOn(isOn);
    return *row.toggle;
}

void SortAndFilterController::chooseFilter(const SimpleFilter& filter, bool isOn) {
    // Erasing first keeps the filter from being listed twice if its toggle reports on again.
    std::erase(selectedFilters, filter);
    if (isOn) selectedFilters.push_back(filter);
    showSummaries();
}

// No filter shows the text for none, one shows its name, and three show "(3)". Without a selected
// sort its summary is empty.
void SortAndFilterController::showSummaries() {
    sortBySummary->setText(selectedSort ? selectedSort->Name() : "");
    if (selectedFilters.size() > 1) return filterBySummary->setText(formatText("({0})", selectedFilters.size()));
    filterBySummary->setText(selectedFilters.empty() ? localized("common.none") : selectedFilters.front().Name());
}

// Sets only the toggles; selectedFilters follows through chooseFilter, which their change handlers
// call.
void SortAndFilterController::selectOrDeselectedAllFilters(bool select) {
    for (const auto& toggle : filterToggles) toggle->setIsOn(select);
}

// Moves the toggles to the default sort, and the widget keeps its old sort until onApply. Without
// a default nothing changes. The smaller of the two sizes bounds the loop in case the widget's
// sorts have changed since the rows were built.
void SortAndFilterController::resetSort() {
    if (!widget || !widget->getDefaultSort()) return;
    const std::vector<SimpleSort>& sorts = widget->getSorts();
    for (std::size_t i = 0; i < std::min(sorts.size(), sortToggles.size()); ++i)
        sortToggles[i]->setIsOn(sorts[i].Id() == widget->getDefaultSort()->Id());
}

void SortAndFilterController::onApply() {
    if (!widget) return;
    if (selectedSort) {
        widget->setSelectedSort(selectedSort);
        // Applying puts the direction back to the sort's own default, even if it was reversed on
        // the widget before. Without a selected sort the direction stays.
        widget->setAscending(selectedSort->IsAscendingDefaultSortOrder());
    }
    widget->setSelectedFilters(selectedFilters);
    // Comes last, so listeners see the sort, direction and filters together.
    widget->updateSortAndFilter();
}
