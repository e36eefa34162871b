/*
 * Feeds a recycling list from models that name or hold a template, and adds scrolling, selection,
 * equipment and expanding rows. The base list asks for sizes and holders by index, and these are
 * worked out from the model in data and its template. Lasting state such as expandedAmount and
 * isEquipped lives in the model, because a row may be reused for another item. A click on an
 * expandable row starts one Expansion, which onFrame steps until it is done; a change of count
 * drops it. TavGeneralInstantiation fills such a list once, from items set up beforehand.
 */
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Rects.h"
#include "engine/data/Utf.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/lists/ScrollNavigation.h"

void TavGeneralScrollSettings::describe(TypeDescription<TavGeneralScrollSettings>& type) {
    type.field("duration", &TavGeneralScrollSettings::duration)
        .field("normalizedOffsetFromViewportStart", &TavGeneralScrollSettings::normalizedOffsetFromViewportStart)
        .field("normalizedPositionOfItemPivotToUse", &TavGeneralScrollSettings::normalizedPositionOfItemPivotToUse);
}

void TavGeneralScrollAdapter::describe(TypeDescription<TavGeneralScrollAdapter>& type) {
    type.name("TavGeneralScrollAdapter")
        .base<RecyclingList>()
        .field("scrollItems", &TavGeneralScrollAdapter::scrollItems)
        .field("itemTemplates", &TavGeneralScrollAdapter::itemTemplates)
        .field("scrollSettings", &TavGeneralScrollAdapter::scrollSettings)
        .field("freezeContentEndEdgeOnCountChange", &TavGeneralScrollAdapter::freezeContentEndEdgeOnCountChange)
        .field("onScrollStart", &TavGeneralScrollAdapter::onScrollStart)
        .field("onScrollCompleted", &TavGeneralScrollAdapter::onScrollCompleted)
        .operation("ScrollToStartingIndex", &TavGeneralScrollAdapter::ScrollToStartingIndex)
        .operation("ScrollToStartingIndexInstantly", &TavGeneralScrollAdapter::ScrollToStartingIndexInstantly)
        .operation("ScrollToRequestedIndex", &TavGeneralScrollAdapter::ScrollToRequestedIndex)
        .operation("ScrollToRequestedIndexInstantly", &TavGeneralScrollAdapter::ScrollToRequestedIndexInstantly)
        .operation("collapseCurrentlyExpandedItem", &TavGeneralScrollAdapter::collapseCurrentlyExpandedItem);
}

void TavGeneralScrollAdapter::onWake() {
    RecyclingList::onWake();
    // Templates placed in the scene are only patterns for rows and must not show themselves.
    for (const auto& item : scrollItems)
        if (item) item->object().setActive(false);
    ItemsRefreshed.add(*this, [this] { collapseAfterCountChange(); });
}

// ---- templates and sizes ----

RectTransform* TavGeneralScrollAdapter::GetTemplateReference(const std::string& name) const {
    // Names match without regard to case, and scrollItems win over itemTemplates. If neither has
    // the name, the null result leads to a default size of 0 and no holder.
    for (const auto& item : scrollItems)
        if (item && equalWithoutCase(item->object().name, name)) return item.get();
    for (const auto& file : itemTemplates)
        if (file && equalWithoutCase(file->root().name, name)) return rectOf(file->root());
    logError("Cannot find prefab reference for \"" + name + "\"!");
    return nullptr;
}

const RectTransform* TavGeneralScrollAdapter::templateOf(const SimpleBaseModel& model) const {
    return model.Template ? model.Template.get() : GetTemplateReference(model.templateName);
}

// A template 80 high with a minSize of 120 gives 120 in a vertical list if its element counts
// HEIGHT; if it counts WIDTH, the result stays 80.
float TavGeneralScrollAdapter::GetModelDefaultSize(const SimpleBaseModel& model) const {
    const RectTransform* const source = templateOf(model);
    if (!source) return 0;
    const auto* const element = source->getComponent<TavGeneralLayoutElement>();
    const auto counts = axis() == Axis::horizontal ? TavGeneralLayoutSizeType::WIDTH : TavGeneralLayoutSizeType::HEIGHT;
    return std::max(lengthOf(*source, axis()), element && element->sizeType == counts ? element->minSize : 0);
}

// A model that is handed in again has lost the size that was measured for it.
float TavGeneralScrollAdapter::defaultSize(int index) {
    data[index]->HasPendingSizeChange = true;
    const auto* const expandable = dynamic_cast<const BaseExpandableModel*>(data[index].get());
    // A model handed in already open starts at its open size, so its row does not begin closed and
    // then jump.
    return expandable && expandable->expandedAmount > 0 ? GetModelCurrentSize(*expandable) : GetModelDefaultSize(*data[index]);
}

// Only a template with a ContentSizeFitter has its size measured; other rows keep the computed
// one.
bool TavGeneralScrollAdapter::isMeasured(int index) const {
    const RectTransform* const source = templateOf(*data[index]);
    return source && source->getComponent<ContentSizeFitter>();
}

float TavGeneralScrollAdapter::GetModelExpandedHeight(const BaseExpandableModel& model) const {
    const RectTransform* const source = templateOf(model);
    return (source ? source->rect().height : 0) + model.ExpandHeight;
}

// Takes the closed share off the full height. Template 100, ExpandHeight 60 and amount 0.25 give
// 160 - 45 = 115; amounts outside 0 to 1 count as the nearer end.
float TavGeneralScrollAdapter::GetModelCurrentSize(const BaseExpandableModel& model) const {
    return GetModelExpandedHeight(model) - model.ExpandHeight * (1 - clamp01(model.expandedAmount));
}

// Despite the name there is no test for visibility: an item that collapses out of sight must
// change its size too.
void TavGeneralScrollAdapter::ResizeViewsHolderIfVisible(int itemIndex, const BaseExpandableModel& model) {
    changeItemSize(itemIndex, GetModelCurrentSize(model), freezeContentEndEdgeOnCountChange);
}

// ---- rows ----

std::shared_ptr<ListHolder> TavGeneralScrollAdapter::createHolder(int index) {
    const SimpleBaseModel& model = *data[index];
    const RectTransform* const source = templateOf(model);
    if (!source) return nullptr;
    const std::shared_ptr<SimpleBaseVH> holder = model.GetNewModelViewHolder();
    holder->templateName = model.templateName;
    // The reference is to a polymorphic type, so typeid yields the model's actual class and not
    // SimpleBaseModel.
    holder->madeFor = &typeid(model);
    holder->init(source->object(), content->object(), index);
    // The handlers capture the row and not the index: a recycled row may show another item by the
    // time it is clicked, so itemIndex is read then.
    SimpleBaseVH& row = *holder;
    if (const auto& action = row.tavGeneralExpandableItemAction)
        action->expandCollapseEvent.add(*this, [this, &row] { OnExpandCollapseButtonClicked(row); });
    if (const auto& action = row.tavGeneralGoToItemAction; action && action->goToButton)
        action->goToButton->onClick.add(*this, [this, &row] { OnGoToButtonClicked(row); });
    return holder;
}

void TavGeneralScrollAdapter::updateHolder(ListHolder& holder) {
    auto& row = static_cast<SimpleBaseVH&>(holder);
    const std::shared_ptr<SimpleBaseModel> model = data[row.itemIndex];
    // While an item opens it already counts as expanded, and the one it replaces does not. While
    // one collapses on its own, indexOfCurrentlyExpandedItem still names it, so it counts as
    // expanded until the end. This has to be set before UpdateViews reads the model.
    if (auto* const expandable = dynamic_cast<BaseExpandableModel*>(model.get()))
        expandable->isExpanded =
            row.itemIndex == (expansion && expansion->to == 1 ? expansion->itemIndex : indexOfCurrentlyExpandedItem);
    row.UpdateViews(*model);
    // A row without CSF has nothing to measure, so its pending flag is dropped here; the others go
    // on to be measured.
    if (!row.CSF) model->HasPendingSizeChange = false;
    if (model->HasPendingSizeChange) scheduleMeasuring(freezeContentEndEdgeOnCountChange);
}

// The template name alone is not enough, since modelFor can make a BasicModel and an
// OptimizedExpandableModel for the same template. Here, unlike in the template lookup, case
// matters.
bool TavGeneralScrollAdapter::canRecycle(const ListHolder& holder, int index) const {
    const auto& row = static_cast<const SimpleBaseVH&>(holder);
    return row.templateName == data[index]->templateName && row.CanPresentModelType(*data[index]);
}

void TavGeneralScrollAdapter::onIndexShifted(ListHolder& holder) {
    if (static_cast<SimpleBaseVH&>(holder).CSF) scheduleMeasuring(freezeContentEndEdgeOnCountChange);
}

// ---- scrolling, selection, equipment ----

Promise<> TavGeneralScrollAdapter::ScrollTo(int itemIndex, bool makeScrollToRequest, bool instant,
                                            bool overrideCurrentScrollingAnimation) {
    // With makeScrollToRequest the index is only kept for scrollToRequest, so a resolved promise
    // does not mean that the list has moved. An empty list keeps no request and raises no events.
    if (data.Count() > 0 && makeScrollToRequest) scrollToIndexRequest = itemIndex;
    if (data.Count() == 0 || makeScrollToRequest) return Promise<>::resolved();
    onScrollStart.raise();
    const auto [duration, viewportShare, itemShare] = scrollSettings;
    if (instant) {
        scrollTo(itemIndex, viewportShare, itemShare);
        return Promise<>::resolved();
    }
    const Promise<> scrolled(*this);
    const auto complete = [this, scrolled] {
        // Raised before the promise resolves, so during this event the snap's GotoIndex lock is
        // still closed if the move came from there.
        onScrollCompleted.raise();
        scrolled.resolve();
    };
    smoothScrollTo(itemIndex, duration, viewportShare, itemShare, complete, overrideCurrentScrollingAnimation);
    return scrolled;
}

void TavGeneralScrollAdapter::scrollToRequest(bool instant) {
    // The request is cleared as it is read, so it is carried out once; -1 stands for none.
    if (scrollToIndexRequest >= 0) ScrollTo(std::exchange(scrollToIndexRequest, -1), false, instant).done();
}

void TavGeneralScrollAdapter::OnGoToButtonClicked(const SimpleBaseVH& holder) {
    TavGeneralGoToItemAction& action = *holder.tavGeneralGoToItemAction;
    const auto* const snap = getComponent<TavGeneralScrollSnap>();
    // Without a snap on this object no row counts as selected, and a click goes on to scroll.
    if (snap && snap->GetCurrentSnappedIndex() == holder.itemIndex) return action.onClickWhileSelected.raise();
    action.onGoToSelectedStart.raise();
    ScrollTo(holder.itemIndex).done(action, [&action] { action.onGoToSelectedEnd.raise(); });
}

// If the selected row is out of sight or has no selection action, no row is told anything.
// Otherwise every other visible row with an action gets onDeselected, even if it was not selected
// before.
void TavGeneralScrollAdapter::HandleOnSelectedIndexChangedEvent(int index) {
    const SimpleBaseVH* const selected = GetItemViewsHolderIfVisible(index);
    if (!selected || !selected->tavGeneralSelectionAction) return;
    // Runs over a copy, since a listener may change the visible rows during the loop.
    for (const auto& holder : std::vector(visibleHolders()))
        if (const auto& action = static_cast<SimpleBaseVH&>(*holder).tavGeneralSelectionAction)
            (holder->itemIndex == index ? action->onSelected : action->onDeselected).raise();
}

void TavGeneralScrollAdapter::setEquipped(int index, bool equipped) {
    if (index < 0 || index >= data.Count()) return logError("index is out of range!");
    data[index]->isEquipped = equipped;
    // Both flags are set before the refresh so that the row's UpdateViews can see them.
    data[index]->isNewlyEquippedOrUnEquipped = true;
    ForceUpdateViewsHolderIfVisible(index);
}

// Without an index it takes the first equipped item: if that is 3, the loop stops there with index
// 3. If none is equipped, nothing happens.
void TavGeneralScrollAdapter::OnUnEquipAndUpdate(std::optional<int> index) {
    for (int i = 0; !index && i < data.Count(); ++i)
        if (data[i]->isEquipped) index = i;
    if (index) setEquipped(*index, false);
}

void TavGeneralScrollAdapter::OnEquipAndUpdate(int index, std::optional<int> unEquipIndex) {
    // The old item has to go first. With 3 equipped and 1 wanted, a search made after equipping 1
    // would find 1 and clear it again.
    OnUnEquipAndUpdate(unEquipIndex);
    setEquipped(index, true);
}

// ---- expanding ----

TavGeneralExpandableItemAction* TavGeneralScrollAdapter::expandActionOf(int index) const {
    const SimpleBaseVH* const holder = GetItemViewsHolderIfVisible(index);
    return holder ? holder->tavGeneralExpandableItemAction.get() : nullptr;
}

void TavGeneralScrollAdapter::collapseCurrentlyExpandedItem() {
    // Goes through the row's own action, so an expanded item that is out of sight stays open.
    if (auto* const action = expandActionOf(indexOfCurrentlyExpandedItem)) action->onAttemptExpandCollapse();
}

void TavGeneralScrollAdapter::OnExpandCollapseButtonClicked(const SimpleBaseVH& holder) {
    const int index = holder.itemIndex;
    if (GetItemViewsHolderIfVisible(index) != &holder) return;  // it put the click off, and has left since
    const TavGeneralExpandableItemAction& action = *holder.tavGeneralExpandableItemAction;
    // Adding the whole duration finishes the running expansion at once, so there is one at a time
    // and the expanded index is settled before it is used below. An item clicked while half open
    // is first opened fully and then starts to collapse.
    if (expansion) stepExpansion(expansion->seconds);
    const auto* const model = index < data.Count() ? dynamic_cast<BaseExpandableModel*>(data[index].get()) : nullptr;
    if (!model) return;
    const bool expands = model->expandedAmount < 1;
    expansion = Expansion{index, model->expandedAmount, expands ? 1.f : 0.f, action.expandDuration};
    hasExpanded = true;
    if (expands && action.scrollToAfterExpand) ScrollTo(index).done();
    announceExpansion(index, expands);
}

void TavGeneralScrollAdapter::announceExpansion(int index, bool expands) {
    // When an item collapses, the current one is that item itself; without the test for expands it
    // would get onStartCollapse twice.
    if (auto* const other = expandActionOf(indexOfCurrentlyExpandedItem); other && expands)
        other->onStartCollapse.raise();
    if (auto* const action = expandActionOf(index)) (expands ? action->onStartExpand : action->onStartCollapse).raise();
}

// The model at the index must be expandable, since the cast to a reference throws std::bad_cast
// otherwise. Callers make sure of that first.
void TavGeneralScrollAdapter::setExpandedAmount(int index, float amount) {
    auto& model = dynamic_cast<BaseExpandableModel&>(*data[index]);
    model.expandedAmount = amount;
    ResizeViewsHolderIfVisible(index, model);
}

// The item that was expanded collapses in step with the one that expands.
void TavGeneralScrollAdapter::stepExpansion(float seconds) {
    expansion->time += seconds;
    const Expansion now = *expansion;
    // A duration of 0 is done on the first step, so the division below is not reached with it.
    const bool isDone = now.time >= now.seconds, expands = now.to == 1;
    // Halfway through an opening from 0 to 1, OutCubic gives 1 - 0.5 * 0.5 * 0.5 = 0.875, and the
    // other item gets 0.125.
    const float amount = isDone ? now.to : lerp(now.from, now.to, easeValue(Ease::OutCubic, now.time / now.seconds));
    const int other = expands && indexOfCurrentlyExpandedItem != now.itemIndex ? indexOfCurrentlyExpandedItem : -1;
    setExpandedAmount(now.itemIndex, amount);
    if (other >= 0) setExpandedAmount(other, 1 - amount);
    if (!isDone) return;
    // The state is settled before the completion events, so a listener can start the next
    // expansion from there. The local copies still hold the two indexes.
    expansion.reset();
    indexOfCurrentlyExpandedItem = expands ? now.itemIndex : -1;
    if (auto* const action = expandActionOf(other)) action->onCompleteCollapse.raise();
    if (auto* const action = expandActionOf(now.itemIndex))
        (expands ? action->onCompleteExpand : action->onCompleteCollapse).raise();
}

void TavGeneralScrollAdapter::onFrame() {
    // Unscaled time keeps rows opening and closing at their own pace when game time is slowed or
    // stopped.
    if (expansion) stepExpansion(gameClock().unscaledDeltaTime());
}

// Both hold item indexes, which may mean other items after the change. The running expansion is
// dropped without its completion events.
void TavGeneralScrollAdapter::onCountChanging() {
    indexOfCurrentlyExpandedItem = -1;
    expansion.reset();
}

// No item counts as expanded any more, so none may look it.
void TavGeneralScrollAdapter::collapseAfterCountChange() {
    // Set by a click on a row, so a list in which none was expanded or collapsed that way skips
    // the walk.
    if (!std::exchange(hasExpanded, false)) return;
    for (int i = 0; i < data.Count(); ++i) {
        if (data[i]->expandedAmount == 0 || !dynamic_cast<BaseExpandableModel*>(data[i].get())) continue;
        setExpandedAmount(i, 0);
        // Changing the size does not update isExpanded; the refresh does, through updateHolder.
        ForceUpdateViewsHolderIfVisible(i);
    }
}

// ---- filled by the template ----

void InstantiationItem::describe(TypeDescription<InstantiationItem>& type) {
    type.field("itemTemplate", &InstantiationItem::itemTemplate)
        .field("duplicate", &InstantiationItem::duplicate)
        .field("forceHeight", &InstantiationItem::forceHeight)
        .field("contentTemplates", &InstantiationItem::contentTemplates);
}

void TavGeneralInstantiation::describe(TypeDescription<TavGeneralInstantiation>& type) {
    type.name("TavGeneralInstantiation")
        .base<Component>()
        .field("instantiationItems", &TavGeneralInstantiation::instantiationItems);
}

static std::shared_ptr<SimpleBaseModel> modelFor(const InstantiationItem& item) {
    // The model is given the template's name, so the list must be able to find a template of that
    // name.
    const std::string& name = item.itemTemplate->object().name;
    if (item.forceHeight <= 0 && item.contentTemplates.empty()) return std::make_shared<BasicModel>(name);
    const auto model = std::make_shared<OptimizedExpandableModel>(name);
    for (const auto& content : item.contentTemplates) {
        model->contentItems.emplace_back(&content->object());
        model->ExpandHeight += content->rect().height;
    }
    // Replaces the sum and is not added to it: contents of 40 and 60 give 100, but with a
    // forceHeight of 150 the result is 150.
    if (item.forceHeight > 0) model->ExpandHeight = item.forceHeight;
    return model;
}

// duplicate counts extra copies, so 0 gives one model and 2 gives three. Each copy is a model of
// its own, because the expanded and equipped states are kept there. Items without a template are
// skipped, and the list is filled in a single reset.
void TavGeneralInstantiation::onFirstFrame() {
    auto* const list = getComponent<TavGeneralScrollAdapter>();
    if (!list || instantiationItems.empty()) return;
    std::vector<std::shared_ptr<SimpleBaseModel>> models;
    for (const InstantiationItem& item : instantiationItems)
        for (int i = 0; item.itemTemplate && i <= item.duplicate; ++i) models.push_back(modelFor(item));
    list->data.ResetItems(models);
}
