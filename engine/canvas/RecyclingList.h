// A scroll view for long lists: only the items in view have rows, and a row that leaves is used for the next that
// comes. Items differ in template and size. It starts on its first frame; without a canvas it binds every item.
#pragma once
#include <memory>
#include <vector>

#include "engine/base/Exception.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"

// One row of a list, whichever item it shows.
class ListHolder {
public:
    virtual ~ListHolder() = default;
    Ref<RectTransform> root;
    int itemIndex = -1;

    // Makes the row from a template's root.
    void init(const Object& templateRoot, Object& parent, int index);
    virtual void CollectViews() {}  // once, when the row has been made
    // Between these two the list lays the row out and takes its size.
    virtual void MarkForRebuild() {}
    virtual void UnmarkForRebuild() {}
    virtual void onBeforeDestroy() {}
};

enum class CountChange { Reset, Insert, Remove };

class RecyclingList : public ScrollView {
public:
    static void describe(TypeDescription<RecyclingList>& type);

    Padding padding;
    float spacing = 0;
    bool centersEnds = false;  // room before the first and after the last item, so that they can stand in the middle

    bool IsInitialized() const { return initialized; }
    Event<> Initialized;
    Event<> ItemsRefreshed;  // after each change of the count
    int itemCount() const { return static_cast<int>(sizes.size()); }
    float itemSize(int index) const { return sizes.at(index); }

    // The rows in view are bound inside the call. `keepEndEdge` holds the far edge of the content still, not the near
    // one. Items that come or go before the view leave what is seen where it is.
    void changeItemCount(CountChange change, int count, int index, bool keepEndEdge, bool keepVelocity);
    void changeItemSize(int index, float size, bool keepEndEdge);
    // Later in this frame the rows in view are laid out, and their items take the sizes that they have then.
    void scheduleMeasuring(bool keepEndEdge) { measuring = keepEndEdge; }

    // The distance that puts the point `itemShare` of the item at `viewportShare` of the view, within the range.
    float distanceOf(int index, float viewportShare, float itemShare) const;
    void scrollTo(int index, float viewportShare = 0, float itemShare = 0);
    // `onDone` as for `glideTo`. While another one runs it is refused, unless `overrideRunning`: done in the next
    // frame.
    void smoothScrollTo(int index, float seconds, float viewportShare, float itemShare, std::function<void()> onDone,
                        bool overrideRunning);
    // The item in view whose point `itemShare` is nearest to `viewportShare` of the view; -1 when there is none.
    int nearestItem(float viewportShare, float itemShare) const;

    ListHolder* visibleHolder(int index) const;
    const std::vector<std::shared_ptr<ListHolder>>& visibleHolders() const { return visible; }  // in order
    void ForceUpdateViewsHolderIfVisible(int index);

protected:
    virtual std::shared_ptr<ListHolder> createHolder(int index) = 0;  // none leaves the item's place empty
    virtual void updateHolder(ListHolder& holder) = 0;
    virtual bool canRecycle(const ListHolder&, int /*index*/) const { return true; }
    virtual float defaultSize(int index) = 0;
    virtual bool isMeasured(int /*index*/) const { return false; }  // as soon as it is seen
    virtual void onCountChanging() {}
    virtual void onIndexShifted(ListHolder&) {}
    virtual void onMeasured(ListHolder&) {}

    void onFirstFrame() override;
    void onLate() override;
    void onSettled() override;
    void onDestroy() override;

private:
    using Holder = std::shared_ptr<ListHolder>;
    float distance() const;
    void setDistance(float to);
    float lead() const;
    float startOf(int index) const { return lead() + static_cast<float>(starts[index]); }
    void sumSizes();
    void fitContent();
    void fitView();
    void changeSizes(CountChange change, int count, int index);
    void shiftRows(CountChange change, int count, int index);
    void setSize(int index, float size, bool keepEndEdge);
    std::pair<int, int> itemsInView() const;
    void bindRows();
    Holder takeHolder(int index);
    void place(const ListHolder& holder) const;
    void measure(bool keepEndEdge);

    std::vector<float> sizes;
    std::vector<double> starts{0};  // of each item and behind the last one, from the first
    std::vector<Holder> visible, spare;
    std::pair<int, int> bound;  // the first item with a row, and the one behind the last
    Vec2 knownSize{-1, -1};     // of the view
    std::optional<bool> measuring;
    int earlyCount = 0;
    bool initialized = false, hasCanvas = false, isStale = true, isBinding = false;
};

// The models of a list's items: each change is told to the list.
template<class Model>
class ListData {
public:
    using Item = std::shared_ptr<Model>;
    explicit ListData(RecyclingList& list) : list(list) {}

    int Count() const { return static_cast<int>(models.size()); }
    const Item& operator[](int index) const { return models.at(index); }
    const std::vector<Item>& List() const { return models; }

    template<class M = Model>
    void ResetItems(const std::vector<std::shared_ptr<M>>& items, bool freezeEndEdge = false) {
        models = std::vector<Item>(items.begin(), items.end());
        list.changeItemCount(CountChange::Reset, Count(), 0, freezeEndEdge, true);
    }
    template<class M = Model>
    void InsertItems(int index, const std::vector<std::shared_ptr<M>>& items, bool freezeEndEdge = false) {
        checkRange(index, 0);
        models.insert(models.begin() + index, items.begin(), items.end());
        list.changeItemCount(CountChange::Insert, static_cast<int>(items.size()), index, freezeEndEdge, true);
    }
    template<class M = Model>
    void InsertItemsAtStart(const std::vector<std::shared_ptr<M>>& items, bool freezeEndEdge = false) {
        InsertItems(0, items, freezeEndEdge);
    }
    template<class M = Model>
    void InsertItemsAtEnd(const std::vector<std::shared_ptr<M>>& items, bool freezeEndEdge = false) {
        InsertItems(Count(), items, freezeEndEdge);
    }
    void InsertOne(int index, Item item, bool freezeEndEdge = false) { InsertItems(index, {item}, freezeEndEdge); }
    void InsertOneAtStart(Item item, bool freezeEndEdge = false) { InsertOne(0, item, freezeEndEdge); }
    void RemoveItems(int index, int count, bool freezeEndEdge = false) {
        checkRange(index, count);
        models.erase(models.begin() + index, models.begin() + index + count);
        list.changeItemCount(CountChange::Remove, count, index, freezeEndEdge, true);
    }
    void RemoveOne(int index, bool freezeEndEdge = false) { RemoveItems(index, 1, freezeEndEdge); }
    void Clear() { ResetItems({}); }

private:
    void checkRange(int index, int count) const {
        if (index < 0 || count < 0 || index + count > Count()) throw Exception("The list has no such items");
    }

    RecyclingList& list;
    std::vector<Item> models;
};
