// Two ways of making a scroll view on the same object come to rest at an item: for recycling lists, and for pages that
// are all there.
#pragma once
#include <vector>

#include "engine/canvas/ScrollView.h"

class RecyclingList;

// Settles the list on the item nearest to a point of the view, once it is slow and untouched.
class ListSnapper : public ScrollSnapper {
public:
    static void describe(TypeDescription<ListSnapper>& type);

    float viewportSnapPivot = 0.5f, itemSnapPivot = 0.5f;
    float snapWhenSpeedFallsBelow = 900;
    float snapDuration = 0.3f;
    float snapAllowedError = 1;
    Ref<Scrollbar> scrollbar;  // nothing snaps while it is dragged
    // Also when the list has come to rest on another item without a snap, as after a scroll to it.
    Event<> SnappingEndedOrCancelled;

    int middleItem() const;  // -1 when no item is in view
    bool isHeld() const;     // by a finger on the list or its scrollbar
    void step(int by) override;

protected:
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    void snapTo(RecyclingList& list, int index);
    void announceRest();
    int goal = -1, announcedItem = 0;
    int snapsRunning = 0;
};

// The pages are the active children of the view's content. Where that has no layout group, the snapper puts them side
// by side, so that each can stand in the middle. A press on one beside it, which no button takes, turns to that.
class PageSnapper : public ScrollSnapper,
                    public BeginDragHandler,
                    public EndDragHandler,
                    public PointerClickHandler {
public:
    static void describe(TypeDescription<PageSnapper>& type);

    float pageSize = 0;  // 0: as long as the view
    float spacing = 0;
    float transitionSpeed = 7.5f;  // a change of page takes 2.4 seconds divided by this
    Ref<Transform> pagination;     // the toggle of its child at the place of the current page is on
    // Going to the page that is shown raises none of them. A start is always followed by an end.
    Event<> onChangeStart;
    Event<int> onPageChanged, onChangeEnd;

    void addPage(Object& page);
    Object* removePage(int index);          // takes it out of the content; none for an index outside
    std::vector<Object*> removeAllPages();  // the same for all
    std::vector<RectTransform*> pages() const;
    int pageCount() const { return static_cast<int>(pages().size()); }

    int currentPage() const { return current; }
    int closestPage() const;
    void goToPage(int index);  // one outside is ignored
    void jumpToPage(int index);
    void nextPage() { step(1); }
    void previousPage() { step(-1); }
    void step(int by) override;

    bool wantsDrag(const PointerEvent&) const override { return false; }  // the view decides
    void onBeginDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    void onLate() override;
    void onDisabled() override;
    LateStage lateStage() const override { return LateStage::followers; }

private:
    ScrollView& scrollView() const;
    void arrange();
    float distanceOf(int index) const;
    int pageAfterDrag() const;
    void beginChange();
    void endChange();
    void setCurrent(int index);
    void settleOn(int index);

    int current = 0, pageAtDrag = 0;
    unsigned glides = 0;  // only the latest one ends the change
    bool isChanging = false;
    std::size_t arrangedFor = 0;
};
