/*
 * Lays records out in slots one after the other and lends rows to those whose slots touch the
 * window. setRecords takes the data; once a frame onLate ends any finished measuring and calls
 * UpdateItems, which places the records, takes back rows, fills new ones, hides spares and sizes
 * the content, in that order. A row and its record point to each other, and recycleRows compares
 * both sides to see whether the row is still in use. No layout takes place while rows are being
 * measured.
 */
#include "game/ui/framework/lists/ListView.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void ListViewItemData::setItem(ListViewRow* shownBy) {
    row = shownBy;
    isSizeDirty = true;
}

void ListViewItemData::setSize(float size) {
    if (std::abs(size - length) <= 1e-5f) return;
    length = size;
    isSizeDirty = true;
}

void ListViewRow::describe(TypeDescription<ListViewRow>& type) { type.base<Component>(); }

void ListViewRow::setUp(std::shared_ptr<ListViewItemData> record) {
    take(std::move(record));
    shown->setItem(this);
    UpdateImmediateData();
    // isUpdating is left as it is: work still running for an earlier record holds back the new
    // pass until OnUpdateComplete.
    isDirty = true;
}

void ListViewRow::onFrame() {
    if (!shown || !shown->inView || !isDirty || isUpdating) return;
    // Both flags change before the call, since UpdateDirtyData may finish at once, as the default
    // does, and a setUp during the work must be able to ask for another pass.
    isUpdating = true;
    isDirty = false;
    UpdateDirtyData();
}

// ---- the list ----

void ListViewController::describe(TypeDescription<ListViewController>& type) {
    type.name("ListViewController")
        .base<Component>()
        .field("templates", &ListViewController::templates)
        .field("templateFiles", &ListViewController::templateFiles)
        .field("horizontal", &ListViewController::horizontal)
        .field("padding", &ListViewController::padding)
        .field("margin", &ListViewController::margin)
        .field("renderBuffer", &ListViewController::renderBuffer)
        .field("calculateDynamicContentSize", &ListViewController::calculateDynamicContentSize)
        .field("onListViewPopulated", &ListViewController::onListViewPopulated)
        .operation("resetScroll", &ListViewController::resetScroll);
}

void ListViewController::onWake() {
    for (const auto& source : templates)
        if (source) source->setActive(false);
}

void ListViewController::Setup() {
    if (!scrollRect) scrollRect = getComponentInParent<ScrollView>();
    // Templates are gathered once, so later changes to either list have no effect. Objects come
    // before files, which decides what an empty template name means.
    if (std::exchange(isSetUp, true)) return;
    std::vector<Ref<Object>> sources = templates;
    for (const auto& file : templateFiles) sources.emplace_back(file ? &file->root() : nullptr);
    if (sources.empty()) logError("No templates!");
    for (const auto& source : sources) {
        if (!source) {
            logError("Template prefab cannot be null");
            continue;
        }
        // The later of two namesakes stays, at the end: A, B, A leaves B, A, and an empty name
        // then means B.
        if (std::erase_if(kinds, [&](const RowKind& kind) { return kind.source->name == source->name; }) > 0)
            logError("Two templates cannot have the same name");
        kinds.push_back({source});
    }
}

ListViewController::RowKind* ListViewController::kindOf(const ListViewItemData& record) {
    for (RowKind& kind : kinds)
        if (kind.source && (record.templateName.empty() || kind.source->name == record.templateName)) return &kind;
    return nullptr;
}

void ListViewController::setRecords(Records newData, bool updateImmediately, bool resetScrollFlag, bool refreshList) {
    Setup();
    stopMeasuring();
    if (std::erase(newData, nullptr) > 0) logWarning("Tried to get item with null data");
    // Records that are also in the new data get the flag back in placeRecords, before recycleRows
    // reads it.
    for (const auto& record : records) record->inView = false;  // those that are gone lose their rows
    records = std::move(newData);
    hasData = true;
    refreshesAll |= refreshList;
    if (resetScrollFlag) resetScroll();
    if (calculateDynamicContentSize) startMeasuring();
    if (updateImmediately) UpdateItems();
}

void ListViewController::resetScroll() {
    Setup();
    if (!scrollRect) return;
    scrollRect->stopMovement();
    scrollRect->setScrolled(withAlong(scrollRect->scrolled(), axis(), 0));
}

void ListViewController::onLate() {
    const auto isUnmeasured = [](const Ref<ListViewRow>& row) {
        return row && row->record() && !row->record()->isSizeSet();
    };
    // Ends early once no row lacks a size. A record still unmeasured at the end gets its
    // template's length from placeRecords.
    if (measuringFramesLeft > 0 && (--measuringFramesLeft == 0 || std::ranges::none_of(calcItems, isUnmeasured)))
        stopMeasuring();
    UpdateItems();
    if (!populatedAt || gameClock().unscaledTime() < *populatedAt) return;
    // Cleared first, so that a listener that changes the list can start a new wait.
    populatedAt.reset();
    onListViewPopulated.raise();
}

void ListViewController::UpdateItems() {
    constexpr double quietSeconds = 0.15;
    if (!hasData || measuringFramesLeft > 0) return;
    // placeRecords stands on the left because it must run even when refreshesAll is set; on the
    // right, `||` would skip it.
    const bool hasChanged = placeRecords() || refreshesAll;
    recycleRows();
    refreshesAll = false;
    // Filling a row runs a screen's code, which may set new data: hence the index and the copied
    // pointer, which survive a change of the vector.
    for (std::size_t i = 0; i < newItemsInView.size(); ++i) showRecord(Records::value_type(newItemsInView[i]));
    hideSpareRows();
    fitContent();
    if (hasChanged) populatedAt = gameClock().unscaledTime() + quietSeconds;
}

std::pair<float, float> ListViewController::window() const {
    if (!scrollRect) return {0, std::numeric_limits<float>::infinity()};
    const float start = along(scrollRect->scrolled(), axis());
    // Scrolled to 1000 in a view of 600, with a buffer of 200, this gives 800 to 1800.
    return {start - renderBuffer, start + lengthOf(scrollRect->view(), axis()) + renderBuffer};
}

// True when a length has changed.
bool ListViewController::placeRecords() {
    const auto [lower, upper] = window();
    newItemsInView.clear();
    bool hasChanged = false;
    // Summed as a double so that rounding doesn't build up over a long list.
    double position = 0;
    for (const auto& record : records) {
        if (!record->isSizeSet()) {
            const RowKind* const kind = kindOf(*record);
            const RectTransform* const source = kind ? rectOf(*kind->source) : nullptr;
            if (!kind) logWarning("Cannot get item, template " + record->templateName + " doesn't exist");
            // Without a template the length is 0, so the record takes no room; it then counts as
            // set, and the warning isn't repeated each frame.
            record->setSize(source ? lengthOf(*source, axis()) + padding : 0);
            record->pivotVal = source ? along(source->pivot(), axis()) : 0;
        }
        hasChanged |= std::exchange(record->isSizeDirty, false);
        record->position = static_cast<float>(position);
        position += record->size();
        // Touching an edge is enough: with slots of 100 and a window of 800 to 1800, those that
        // start at 700 to 1800 are in view, twelve in all.
        record->inView = record->position <= upper && position >= lower;
        if (record->inView) newItemsInView.push_back(record);
    }
    return hasChanged;
}

void ListViewController::recycleRows() {
    std::erase_if(rows, [&](const Ref<ListViewRow>& row) {
        const std::shared_ptr<ListViewItemData> record = row ? row->record() : nullptr;
        if (!record) return true;
        if (record->inView && record->item() == row.get() && !refreshesAll) return false;
        // On a refresh, a row in view keeps its record while in the pool, so that takeSpareRow can
        // match the two again. Other rows are emptied and become free for any record of their
        // template.
        if (!record->inView || record->item() != row.get()) row->Cleanup();
        if (record->item() == row.get()) record->setItem(nullptr);
        const auto kind = std::ranges::find(kinds, row->object().name, [](const RowKind& k) { return k.source->name; });
        if (kind != kinds.end()) kind->pool.push_back(row);
        return true;
    });
}

// The row that shows the record already, or else the nearest free one, which has probably shown the same: pictures that
// are there needn't be loaded again, and don't flicker.
Ref<ListViewRow> ListViewController::takeSpareRow(RowKind& kind, const ListViewItemData& record) const {
    constexpr float taken = std::numeric_limits<float>::infinity();
    std::erase(kind.pool, nullptr);
    const auto gap = [&](const Ref<ListViewRow>& row) {
        // -1 beats every distance, and a row that still holds another record is not handed out; if
        // only such rows are left, GetItem makes a new one.
        if (row->record()) return row->record().get() == &record ? -1 : taken;
        return distance(rectOf(*row).anchoredPosition(), getPositionForItem(record));
    };
    const auto nearest = std::ranges::min_element(kind.pool, {}, gap);
    if (nearest == kind.pool.end() || gap(*nearest) == taken) return {};
    const Ref<ListViewRow> row = *nearest;
    kind.pool.erase(nearest);
    return row;
}

ListViewRow* ListViewController::GetItem(const std::shared_ptr<ListViewItemData>& record) {
    RowKind* const kind = kindOf(*record);
    if (!kind) return nullptr;
    Ref<ListViewRow> row = takeSpareRow(*kind, *record);
    if (!row) {
        const auto* const source = kind->source->getComponent<ListViewRow>();
        if (!source) throw Exception("The row " + kind->source->name + " has no ListViewItem");
        row = instantiate(*source, &object());
        // recycleRows finds the row's pool by this name.
        row->object().name = kind->source->name;
        row->transform().reset();
        conditionItemAnchors(rectOf(*row), *record);
    }
    row->object().setActive(true);
    record->pivotVal = along(rectOf(*row).pivot(), axis());
    return row.get();
}

void ListViewController::showRecord(const std::shared_ptr<ListViewItemData>& record) {
    if (!record->item()) {
        ListViewRow* const row = GetItem(record);
        if (!row) return;
        rows.emplace_back(row);
        // setUp marks the size dirty through setItem, so the flag is worked out anew from the
        // lengths: a row that changes 80 to 120 leaves it true, and the next pass moves the slots
        // behind it.
        const float size = record->size();
        row->setUp(record);
        record->isSizeDirty = record->size() != size;  // getting a row alone is no change
    }
    RectTransform& rect = rectOf(*record->item());
    if (!calculateDynamicContentSize && lengthOf(rect, axis()) != record->size()) rect.setSize(axis(), record->size());
    if (const Vec2 place = getPositionForItem(*record); rect.anchoredPosition() != place)
        rect.setAnchoredPosition(place);
}

void ListViewController::hideSpareRows() {
    for (const RowKind& kind : kinds)
        for (const auto& row : kind.pool)
            if (row) row->object().setActive(false);
}

void ListViewController::fitContent() {
    const float end = records.empty() ? 0 : records.back()->position + records.back()->size();
    // Three slots of 100 and a margin of 20 give 320, plus the offset; without records only margin
    // and offset remain.
    const float length = end + margin + along(listContentSizeOffset, axis());
    RectTransform& content = rectOf(*this);
    if (lengthOf(content, axis()) != length) content.setSize(axis(), length);
}

Vec2 ListViewController::getPositionForItem(const ListViewItemData& record) const {
    if (horizontal) return {record.position + record.size() * record.pivotVal, 0};
    // Downward is negative, and pivot 1 is the top: a slot at 200 with length 100 gives -200 for
    // pivot 1 and -250 for 0.5.
    return {0, -(record.position + record.size() * (1 - record.pivotVal))};
}

void ListViewController::conditionItemAnchors(RectTransform& itemRect, const ListViewItemData& record) const {
    itemRect.setInsetAndSize(startEdge(axis()), 0, record.isSizeSet() ? record.size() : lengthOf(itemRect, axis()));
    stretch(itemRect, across(axis()));
}

// ---- measuring ----

void ListViewController::startMeasuring() {
    // Loops over a copy, as setUp runs a row's code, which may replace the records.
    for (const auto& record : Records(records)) {
        ListViewRow* const row = record->isSizeSet() || record->item() ? nullptr : GetItem(record);
        if (!row) continue;
        calcItems.emplace_back(row);
        if (auto* const group = row->getComponent<CanvasGroup>()) group->alpha = 0;
        row->setUp(record);
    }
    measuringFramesLeft = calcItems.empty() ? 0 : 61;
}

void ListViewController::stopMeasuring() {
    measuringFramesLeft = 0;
    for (const auto& row : std::exchange(calcItems, {})) {
        if (!row) continue;
        // Done before Cleanup, which lets go of the record. With no row set, showRecord fetches a
        // proper one when the record comes into view.
        if (row->record()) row->record()->setItem(nullptr);
        row->Cleanup();
        destroy(&row->object());
    }
}
