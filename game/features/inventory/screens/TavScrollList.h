// A long grid that has cards only for the pages in view and one more. A page is a column of a grid that scrolls
// sideways, or a row of one that scrolls down; the list comes to rest at the edge of one.
#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/ScrollView.h"

class CueItemController;
struct CueProgressionItem;
class TavScrollList;
class Toggle;

class IVirtualScrollPage {
public:
    virtual ~IVirtualScrollPage() = default;
    virtual void displayPage(const TavScrollList& list) = 0;  // fills the cards that it borrows, and fetches them
    virtual void forceItemUpdate() = 0;
};

class TavScrollList : public ScrollView {
public:
    static void describe(TypeDescription<TavScrollList>& type);

    int ItemsPerPage = 3;
    int TotalPageCount = 0, DisplayablePageCount = 0;

    float PageSize() const { return cellLength + spacing; }
    void initialize(int totalDataCount);  // the pages are added afterwards, in order
    void addPage(std::unique_ptr<IVirtualScrollPage> page) { pages.push_back(std::move(page)); }
    void deleteAllListContent();
    bool isOutgrown() const;  // the window has widened beyond its cards
    void place(RectTransform& card, int page, int indexInPage) const;

    void refresh();
    void updateDisplayablePageItems();
    void setScrollToPage(int pageIndex) { scrollToPageIndex = pageIndex; }
    void scrollToPage();  // so that it stands second

    void onEndDrag(PointerEvent& event) override;
    bool onWheel(float notches) override;

protected:
    void onSettled() override;

private:
    int pagesInView() const;
    void glideToPage(int firstPage, float seconds);
    void showDots();

    float cellLength = 317, spacing = 24;
    float positionDuration = 2;
    Ref<Toggle> dotTemplate;  // copied beside itself, once for each screenful

    std::vector<std::unique_ptr<IVirtualScrollPage>> pages;
    std::vector<Ref<Toggle>> dots;
    int currentPage = 0, goalPage = 0, scrollToPageIndex = 0;
};

class InventoryCueScrollPage : public IVirtualScrollPage {
public:
    using Rows = std::vector<std::shared_ptr<CueProgressionItem>>;
    using Cards = std::vector<Ref<CueItemController>>;
    InventoryCueScrollPage(int pageIndex, Rows data, Cards cards)
        : PageIndex(pageIndex), data(std::move(data)), itemControllers(std::move(cards)) {}

    void displayPage(const TavScrollList& list) override;
    void forceItemUpdate() override;

private:
    const int PageIndex;
    const Rows data;
    const Cards itemControllers;
};
