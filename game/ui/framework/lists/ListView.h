// A long list of records on the content of a scroll view. Only records in or near the window have rows, which are made
// from named templates and used again. A screen writes a record and a row:
//
//     struct LeaderData : ListViewItemData { std::string name; };
//     class LeaderRow : public ListViewItem<LeaderData> { void UpdateImmediateData() override { ... data->name ... } };
//     list->setData(leaders);
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/RectTransform.h"

class ListViewRow;
class ScrollView;
class Template;

class ListViewItemData {
public:
    virtual ~ListViewItemData() = default;
    std::string templateName;  // the name of its row's root; empty: the list's first template

    // Written by the list.
    float position = 0;  // of its slot, from the start of the content
    float pivotVal = 0;
    bool inView = false;
    bool isSizeDirty = true;

    ListViewRow* item() const { return row.get(); }
    void setItem(ListViewRow* shownBy);
    // The length of its slot; its template's unless set. It may change at any time.
    float size() const { return length; }
    void setSize(float size);
    bool isSizeSet() const { return length >= 0; }

private:
    Ref<ListViewRow> row;
    float length = -1;
};

class ListViewItemInspectorData : public ListViewItemData {};

// The list itself lays out a flat array, and doesn't look at these two.
template<class ChildType>
class ListViewItemNestedData : public ListViewItemData {
public:
    bool expanded = false;
    std::vector<std::shared_ptr<ChildType>> children;
};

// A row, whatever its record's type.
class ListViewRow : public Component {
public:
    static void describe(TypeDescription<ListViewRow>& type);
    const std::shared_ptr<ListViewItemData>& record() const { return shown; }
    virtual void Cleanup() { take(nullptr); }
    // Ends what `UpdateDirtyData` began; until then no further one begins.
    virtual void OnUpdateComplete() { isUpdating = false; }

protected:
    virtual void UpdateImmediateData() = 0;                 // texts and colours
    virtual void UpdateDirtyData() { OnUpdateComplete(); }  // slow work, once the row is in the window
    virtual void take(std::shared_ptr<ListViewItemData> record) { shown = std::move(record); }
    virtual void setUp(std::shared_ptr<ListViewItemData> record);
    void onFrame() override;

private:
    friend class ListViewController;
    std::shared_ptr<ListViewItemData> shown;
    bool isDirty = false, isUpdating = false;
};

template<class DataType>
class ListViewItem : public ListViewRow {
public:
    std::shared_ptr<DataType> data;  // none while the row is spare
    // Also for a row that stands outside of a list. An override calls it.
    virtual void Setup(std::shared_ptr<DataType> record) { ListViewRow::setUp(std::move(record)); }

private:
    void take(std::shared_ptr<ListViewItemData> record) final {
        data = std::static_pointer_cast<DataType>(record);
        ListViewRow::take(std::move(record));
    }
    void setUp(std::shared_ptr<ListViewItemData> record) final { Setup({record, &dynamic_cast<DataType&>(*record)}); }
};

// One class serves all types of records and rows.
class ListViewController : public Component {
public:
    static void describe(TypeDescription<ListViewController>& type);
    using Records = std::vector<std::shared_ptr<ListViewItemData>>;

    // Rows are known by the name of their root: objects of the same template, which are hidden, or files of their own.
    std::vector<Ref<Object>> templates;
    std::vector<std::shared_ptr<Template>> templateFiles;
    bool horizontal = false;
    float padding = 0;         // added to a template's length
    float margin = 0;          // behind the last slot
    float renderBuffer = 200;  // how far beyond the window slots have rows
    // Records without a size get a hidden row for up to a second, which tells them theirs.
    bool calculateDynamicContentSize = false;
    Event<> onListViewPopulated;  // 0.15 s after the last change

    // Without `refreshList`, rows that show a record which is still there are left as they are.
    template<class DataType = ListViewItemData>
    void setData(const std::vector<std::shared_ptr<DataType>>& newData, bool updateImmediately = false,
                 bool resetScrollFlag = false, bool refreshList = true) {
        setRecords({newData.begin(), newData.end()}, updateImmediately, resetScrollFlag, refreshList);
    }
    const Records& data() const { return records; }
    void setContentSizePadding(Vec2 offset) { listContentSizeOffset = offset; }
    void resetScroll();
    void UpdateItems();  // lays out now, as it does once a frame

    // For a row that isn't the list's own, to stand like that of the record.
    Vec2 getPositionForItem(const ListViewItemData& record) const;
    void conditionItemAnchors(RectTransform& itemRect, const ListViewItemData& record) const;

protected:
    void onWake() override;
    void onLate() override;
    LateStage lateStage() const override { return LateStage::followers; }  // after its scroll view has moved

private:
    struct RowKind {
        Ref<Object> source;
        std::vector<Ref<ListViewRow>> pool = {};
    };
    Axis axis() const { return horizontal ? Axis::horizontal : Axis::vertical; }
    void Setup();
    RowKind* kindOf(const ListViewItemData& record);
    void setRecords(Records newData, bool updateImmediately, bool resetScrollFlag, bool refreshList);
    std::pair<float, float> window() const;
    bool placeRecords();
    void recycleRows();
    Ref<ListViewRow> takeSpareRow(RowKind& kind, const ListViewItemData& record) const;
    ListViewRow* GetItem(const std::shared_ptr<ListViewItemData>& record);
    void showRecord(const std::shared_ptr<ListViewItemData>& record);
    void fitContent();
    void hideSpareRows();
    void startMeasuring();
    void stopMeasuring();

    Records records, newItemsInView;
    std::vector<RowKind> kinds;
    std::vector<Ref<ListViewRow>> rows, calcItems;
    Ref<ScrollView> scrollRect;
    Vec2 listContentSizeOffset;
    std::optional<double> populatedAt;
    int measuringFramesLeft = 0;
    bool isSetUp = false, hasData = false, refreshesAll = false;
};

using ListViewControllerBase = ListViewController;
