// Lets the player choose how a grid is ordered, which groups it shows and which words it must match. The screen gives
// the widget its options, listens to `onUpdateSortAndFilter` and sorts by itself. Nothing is stored.
#pragma once
#include <map>
#include <optional>

#include "game/ui/framework/views/UIScreen.h"

class Text;
class Toggle;

// An option. Two with the same id are the same.
class SimpleChoice {
public:
    const std::string& Id() const { return id; }
    std::string Name() const;  // in the player's language
    bool operator==(const SimpleChoice& other) const { return id == other.id; }

protected:
    SimpleChoice(std::string id, std::string_view file, std::string_view key);

private:
    std::string id, file, key;
};

// Its name is the text `key` of the section `file`; without a key, the text named like its id.
class SimpleFilter : public SimpleChoice {
public:
    explicit SimpleFilter(std::string id, std::string_view file = "filter", std::string_view key = {})
        : SimpleChoice(std::move(id), file, key) {}
};

class SimpleSort : public SimpleChoice {
public:
    SimpleSort(std::string id, bool isAscendingDefaultSortOrder, std::string_view file = "sort",
               std::string_view key = {})
        : SimpleChoice(std::move(id), file, key), isAscending(isAscendingDefaultSortOrder) {}
    bool IsAscendingDefaultSortOrder() const { return isAscending; }

private:
    bool isAscending;
};

// A chosen filter or search word, which a tap removes.
class filterTagItemController : public Component {
public:
    static void describe(TypeDescription<filterTagItemController>& type);
    Ref<Text> label;
    std::function<void()> onRemoveAction;
    void onRemove();
};

class SortAndFilterWidget : public Component {
public:
    static void describe(TypeDescription<SortAndFilterWidget>& type);
    static constexpr int SEARCH_CHARACTER_LIMIT = 20;

    Ref<Text> currentSortLabel, filterQuantityText;
    Ref<Object> searchContent, filterContent;  // hold the tags
    Ref<filterTagItemController> tagItemTemplate;
    Event<> onUpdateSortAndFilter;                 // the choices have changed
    Event<> onNoFiltersApplied, onFiltersApplied;  // at each refresh of the panel
    Event<> onSortAscending, onSortDescending;     // whenever the direction is set
    Event<> onSearchOff;                           // a little after the player has ended a search

    void setData(std::vector<SimpleFilter> filterOptions, std::vector<SimpleSort> sortOptions,
                 std::optional<SimpleSort> firstSort);
    void reset();  // silently; the direction stays
    void cleanup() { clearAllSelectedFilters(); }

    const std::vector<SimpleFilter>& getFilters() const { return filters; }
    const std::vector<SimpleSort>& getSorts() const { return sorts; }
    const std::optional<SimpleSort>& getDefaultSort() const { return defaultSort; }
    const std::optional<SimpleSort>& getSelectedSort() const { return selectedSort; }
    bool isSortAscending() const { return isAscending; }
    const std::vector<SimpleFilter>& getSelectedFilters() const { return selectedFilters; }  // in the order chosen
    const std::vector<std::string>& getSearchKeywords() const { return searchKeywords; }
    int getLastSearchKeywordIndex() const { return static_cast<int>(searchKeywords.size()) - 1; }
    bool isSortSelected(const SimpleSort& sort) const { return selectedSort && selectedSort->Id() == sort.Id(); }
    bool isFilterSelected(const SimpleFilter& filter) const;

    // These neither refresh nor tell; the next two do.
    void setSelectedSort(std::optional<SimpleSort> sort) { selectedSort = std::move(sort); }
    void setAscending(bool ascending);
    void setSelectedFilters(const std::vector<SimpleFilter>& chosen);
    void setSelectedFilters(const std::map<std::string, bool>& chosenById);
    void addOrRemoveSelectedFilter(const std::string& id, bool selected);
    void clearAllSelectedFilters() { selectedFilters.clear(); }
    void addSearchKeyword(std::string keyword) { searchKeywords.push_back(std::move(keyword)); }
    void removeSearchKeyword(const std::string& keyword);
    void removeSearchKeyword(int index);
    void changeSearchKeyword(int index, std::string keyword);
    void clearAllSelectedKeywords() { searchKeywords.clear(); }
    void updateSortAndFilter();
    void updateSearchKeywords();

    // For the widget's buttons.
    void onSortAndFilterClicked();
    void onSortClicked(bool ascending);
    void onReverseClicked() { onSortClicked(!isAscending); }
    void onSearch();  // the last word follows what is typed
    void onCancelSearch();

protected:
    void onDisabled() override;

private:
    struct Tag {
        std::string text;
        std::function<void()> remove;
    };
    void showTags(Object* container, const std::vector<Tag>& tags);
    void updateSortAndFilterUI();
    void updateSearchUI();
    void onSearchTyped(const std::string& text);
    void onSearchEnded(bool success, const std::string& text);

    std::vector<SimpleFilter> filters, selectedFilters;
    std::vector<SimpleSort> sorts;
    std::optional<SimpleSort> defaultSort, selectedSort;
    std::vector<std::string> searchKeywords;
    bool isAscending = true;
    bool doesSearchKeyboardExist = false, hasAddedKeyword = false, hasForceCanceledSearch = false;
};

// The row of an option in the modal.
class SortOrFilterItem : public Component {
public:
    static void describe(TypeDescription<SortOrFilterItem>& type);
    Ref<Text> nameText;
    Ref<Toggle> toggle;
};

class SortItemController : public SortOrFilterItem {
public:
    static void describe(TypeDescription<SortItemController>& type);
};

class FilterItemController : public SortOrFilterItem {
public:
    static void describe(TypeDescription<FilterItemController>& type);
};

// The modal. It works on a copy of the choices, which only `onApply` gives to the widget.
class SortAndFilterController : public UIScreen {
public:
    static void describe(TypeDescription<SortAndFilterController>& type);
    struct LoadData {
        Ref<SortAndFilterWidget> sortAndFilterWidget;
    };
    void afterLoad() override;
    void selectOrDeselectedAllFilters(bool select);
    void resetSort();
    void onApply();  // it stays open

private:
    Toggle& addRow(const SortOrFilterItem& source, Object& parent, const SimpleChoice& option, bool isOn);
    void chooseFilter(const SimpleFilter& filter, bool isOn);
    void showSummaries();

    Ref<Text> sortBySummary, filterBySummary;
    Ref<Object> filterContent, sortContent;
    Ref<FilterItemController> filterItemController;
    Ref<SortItemController> sortItemController;
    Ref<SortAndFilterWidget> widget;
    std::vector<Ref<Toggle>> sortToggles, filterToggles;
    std::vector<SimpleFilter> selectedFilters;
    std::optional<SimpleSort> selectedSort;
};
