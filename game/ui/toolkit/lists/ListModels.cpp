/*
 * Connects the items of a recycling list with the rows that show them. A model makes a holder
 * suited to its class; the holder looks up the components on the row's root in CollectViews, and
 * UpdateViews then fills the row from a model. Expanding runs over events: a click asks the
 * holder, the holder passes the request on, and the events for start and completion come back to
 * it. Its flag isCurrentlyExpanded guards the copied content, which clearExpandContent destroys
 * only while the flag is down, so the order of setting the flag and clearing matters.
 */
#include "game/ui/toolkit/lists/ListModels.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void TavGeneralExpandableItemAction::describe(TypeDescription<TavGeneralExpandableItemAction>& type) {
    type.name("TavGeneralExpandableItemAction")
        .base<Component>()
        .field("expandCollapseButton", &TavGeneralExpandableItemAction::expandCollapseButton)
        .field("expandContent", &TavGeneralExpandableItemAction::expandContent)
        .field("expandDuration", &TavGeneralExpandableItemAction::expandDuration)
        .field("scrollToAfterExpand", &TavGeneralExpandableItemAction::scrollToAfterExpand)
        .field("onStartExpanded", &TavGeneralExpandableItemAction::onStartExpanded)
        .field("onStartCollapsed", &TavGeneralExpandableItemAction::onStartCollapsed)
        .field("onStartExpand", &TavGeneralExpandableItemAction::onStartExpand)
        .field("onCompleteExpand", &TavGeneralExpandableItemAction::onCompleteExpand)
        .field("onStartCollapse", &TavGeneralExpandableItemAction::onStartCollapse)
        .field("onCompleteCollapse", &TavGeneralExpandableItemAction::onCompleteCollapse)
        .field("onAttemptingToStartExpandCollapse", &TavGeneralExpandableItemAction::onAttemptingToStartExpandCollapse)
        .field("expandCollapseEvent", &TavGeneralExpandableItemAction::expandCollapseEvent)
        .operation("onAttemptExpandCollapse", &TavGeneralExpandableItemAction::onAttemptExpandCollapse);
}

// A click takes the same path as the described operation: it raises
// onAttemptingToStartExpandCollapse, to which the holder subscribed in CollectViews, and the
// holder in turn raises expandCollapseEvent or holds it back. Rows without a button can still be
// expanded through the operation.
void TavGeneralExpandableItemAction::onWake() {
    if (expandCollapseButton) expandCollapseButton->onClick.add(*this, [this] { onAttemptExpandCollapse(); });
}

void TavGeneralGoToItemAction::describe(TypeDescription<TavGeneralGoToItemAction>& type) {
    type.name("TavGeneralGoToItemAction")
        .base<Component>()
        .field("goToButton", &TavGeneralGoToItemAction::goToButton)
        .field("onGoToSelectedStart", &TavGeneralGoToItemAction::onGoToSelectedStart)
        .field("onGoToSelectedEnd", &TavGeneralGoToItemAction::onGoToSelectedEnd)
        .field("onClickWhileSelected", &TavGeneralGoToItemAction::onClickWhileSelected);
}

void TavGeneralEquipItemAction::describe(TypeDescription<TavGeneralEquipItemAction>& type) {
    type.name("TavGeneralEquipItemAction")
        .base<Component>()
        .field("OnEquipped", &TavGeneralEquipItemAction::OnEquipped)
        .field("OnUnequipped", &TavGeneralEquipItemAction::OnUnequipped)
        .field("OnEquip", &TavGeneralEquipItemAction::OnEquip)
        .field("OnUnequip", &TavGeneralEquipItemAction::OnUnequip);
}

void TavGeneralSelectionAction::describe(TypeDescription<TavGeneralSelectionAction>& type) {
    type.name("TavGeneralSelectionAction")
        .base<Component>()
        .field("onSelected", &TavGeneralSelectionAction::onSelected)
        .field("onDeselected", &TavGeneralSelectionAction::onDeselected);
}

void describe(EnumDescription<TavGeneralLayoutSizeType>& type) {
    type.value("NONE", TavGeneralLayoutSizeType::NONE)
        .value("WIDTH", TavGeneralLayoutSizeType::WIDTH)
        .value("HEIGHT", TavGeneralLayoutSizeType::HEIGHT);
}

void TavGeneralLayoutElement::describe(TypeDescription<TavGeneralLayoutElement>& type) {
    type.name("TavGeneralLayoutElement")
        .base<Component>()
        .field("sizeType", &TavGeneralLayoutElement::sizeType)
        .field("minSize", &TavGeneralLayoutElement::minSize);
}

// A plain value within the list of TavGeneralReferences and not a component, so it is described by
// its fields alone, without a name or a base.
void TavGeneralReferenceItem::describe(TypeDescription<TavGeneralReferenceItem>& type) {
    type.field("key", &TavGeneralReferenceItem::key).field("transform", &TavGeneralReferenceItem::transform);
}

void TavGeneralReferences::describe(TypeDescription<TavGeneralReferences>& type) {
    type.name("TavGeneralReferences").base<Component>().field("references", &TavGeneralReferences::references);
}

const Transform* TavGeneralReferences::find(std::string_view key) const {
    const auto found = std::ranges::find(references, key, &TavGeneralReferenceItem::key);
    // The first entry with the key decides. If its transform is unset, it counts as not found,
    // even if a later entry repeats the key with a transform.
    if (found != references.end() && found->transform) return found->transform.get();
    logError("Key '" + std::string(key) + "' cannot be found in TavGeneralReferences.");
    return nullptr;
}

// ---- models ----

ExpandableModel::ExpandableModel(float expandHeight, RectTransform& templateRoot)
    : BaseExpandableModel(expandHeight, templateRoot.object().name) {
    // The base already got the name of the root's object, so this model names its template in both
    // ways, and the two agree at construction.
    Template = &templateRoot;
}

using NewHolder = std::shared_ptr<SimpleBaseVH>;
// A new holder has neither row data nor madeFor set. Until madeFor points to the class of a model,
// the default CanPresentModelType refuses each model, since no model has the type void.
NewHolder BasicModel::GetNewModelViewHolder() const { return std::make_shared<BasicVH>(); }
NewHolder ExpandableModel::GetNewModelViewHolder() const { return std::make_shared<ExpandableVH>(); }
NewHolder OptimizedExpandableModel::GetNewModelViewHolder() const { return std::make_shared<OptimizedExpandableVH>(); }
NewHolder BasicExpandableModel::GetNewModelViewHolder() const { return std::make_shared<BasicExpandableVH>(); }

// ---- holders ----

void SimpleBaseVH::CollectViews() {
    // The root must be set before this runs. A row may lack some of these components; their
    // references then stay empty, which is why the later uses test them first.
    tavGeneralExpandableItemAction = root->getComponent<TavGeneralExpandableItemAction>();
    tavGeneralGoToItemAction = root->getComponent<TavGeneralGoToItemAction>();
    tavGeneralEquipItemAction = root->getComponent<TavGeneralEquipItemAction>();
    tavGeneralSelectionAction = root->getComponent<TavGeneralSelectionAction>();
    canvasGroup = root->getComponent<CanvasGroup>();
    CSF = root->getComponent<ContentSizeFitter>();
    // The fitter is kept off from the start and works just between MarkForRebuild and
    // UnmarkForRebuild.
    UnmarkForRebuild();
}

void SimpleBaseVH::MarkForRebuild() {
    if (CSF) CSF->setEnabled(true);
}

void SimpleBaseVH::UnmarkForRebuild() {
    if (CSF) CSF->setEnabled(false);
}

void SimpleBaseVH::UpdateViews(SimpleBaseModel& model) {
    if (TavGeneralEquipItemAction* const action = tavGeneralEquipItemAction.get()) {
        // Reading the flag also clears it, so a change is announced once: after equipping, the
        // first binding raises OnEquip and the next one OnEquipped. A row without the equip action
        // leaves the flag up for a later binding that has one.
        if (std::exchange(model.isNewlyEquippedOrUnEquipped, false))
            (model.isEquipped ? action->OnEquip : action->OnUnequip).raise();
        else
            (model.isEquipped ? action->OnEquipped : action->OnUnequipped).raise();
    }
    // Written in both cases, because a reused row would otherwise keep the alpha of the item it
    // showed before.
    if (canvasGroup) canvasGroup->alpha = model.hide ? 0 : 1;
}

void SimpleBaseVH::guarded(const std::function<void()>& call) const {
    try {
        call();
    } catch (...) {
        // The exception ends here whatever its type. The template name and the index tell which
        // row failed, and the caller carries on as if the call had returned.
        logError(templateName + ", item " + std::to_string(itemIndex) + ": " +
                 describeFailure(std::current_exception()));
    }
}

void BaseExpandableVH::CollectViews() {
    SimpleBaseVH::CollectViews();
    TavGeneralExpandableItemAction* const action = tavGeneralExpandableItemAction.get();
    // Without the action no handler is attached, so onAttemptingToStartExpandCollapse can use the
    // action without testing it.
    if (!action) return;
    // The handlers are virtual and called through this, so overrides in subclasses take effect.
    // They hold a bare pointer to the holder, which must therefore live as long as the action can
    // raise these events.
    action->onAttemptingToStartExpandCollapse.add(*action, [this] { onAttemptingToStartExpandCollapse(); });
    action->onStartExpanded.add(*action, [this] { onStartExpanded(); });
    action->onStartCollapsed.add(*action, [this] { onStartCollapsed(); });
    action->onStartExpand.add(*action, [this] { onStartExpandAnim(); });
    action->onCompleteExpand.add(*action, [this] { onCompleteExpandAnim(); });
    action->onStartCollapse.add(*action, [this] { onStartCollapseAnim(); });
    action->onCompleteCollapse.add(*action, [this] { onCompleteCollapseAnim(); });
}

void BaseExpandableVH::UpdateViews(SimpleBaseModel& model) {
    SimpleBaseVH::UpdateViews(model);
    const auto* const expanding = dynamic_cast<ExpandingModel*>(&model);
    // The common part of the row is already filled at this point; just the expanded state is left
    // as it was.
    if (!expanding) return logError("SimpleBaseExpandableModel: Failed to update view items.");
    // The row may have shown an expanded item before. Lowering the flag here also covers rows
    // without the action, which get no event that would do it.
    isCurrentlyExpanded = false;
    // Raising the event reaches the holder's own handlers as well as the template's listeners. For
    // an expanded model, onStartExpanded leads to onStartExpandAnim, so the flag goes up again
    // before this returns.
    if (TavGeneralExpandableItemAction* const action = tavGeneralExpandableItemAction.get())
        (expanding->isExpanded ? action->onStartExpanded : action->onStartCollapsed).raise();
}

void ExpandableVH::UpdateViews(SimpleBaseModel& model) {
    BaseExpandableVH::UpdateViews(model);
    auto* const own = dynamic_cast<ExpandableModel*>(&model);
    if (!own) return logError("SimpleExpandableModel: Failed to update view items.");
    // Runs after the state events, so the row's own code finds the expanded state already settled.
    // A row without the component is simply not filled.
    if (auto* const item = root->getComponent<SimpleExpandableItem>()) guarded([&] { item->setData(*own); });
}

Object* ContentExpandableVH::contentParent() const {
    const bool isSet = tavGeneralExpandableItemAction && tavGeneralExpandableItemAction->expandContent;
    return isSet ? &tavGeneralExpandableItemAction->expandContent->object() : nullptr;
}

void ContentExpandableVH::UpdateViews(SimpleBaseModel& model) {
    // Must come before the base call, which raises onStartExpanded for an expanded model and
    // thereby copies contentItems into the row. The other way round, the row would show the
    // content of its previous model.
    if (const auto* const expanding = dynamic_cast<ExpandingModel*>(&model)) contentItems = expanding->contentItems;
    BaseExpandableVH::UpdateViews(model);
}

// Lists what hangs below the parent now, whether copied in or there from the template. Children
// already destroyed but still attached are left out, so a list made right after clearing holds
// just the new ones. Without a parent the list is empty.
std::vector<Object*> ContentExpandableVH::getExpandedContents() const {
    std::vector<Object*> contents;
    const Object* const parent = contentParent();
    for (int i = 0; parent && i < parent->childCount(); ++i)
        if (parent->child(i)->isAlive()) contents.push_back(parent->child(i));
    return contents;
}

void ContentExpandableVH::clearExpandContent() {
    // Callers that mean to clear must lower the flag first. The test also protects a row that was
    // expanded again before its collapse completed: the late onCompleteCollapseAnim then destroys
    // nothing.
    if (isCurrentlyExpanded) return;
    // Walks a separate list, so destroying can't disturb the child indices it goes by.
    for (Object* const content : getExpandedContents()) destroy(content);
}

void ContentExpandableVH::onStartCollapsed() {
    // The base lowers the flag; without that, the clearing below would do nothing.
    BaseExpandableVH::onStartCollapsed();
    clearExpandContent();  // that of the item which the row showed before
}

void ContentExpandableVH::onStartExpandAnim() {
    // Serves both a row bound expanded and one that expands later. The flag must be down while
    // setupExpandContent clears the old content, and goes up even when there is no parent to fill.
    isCurrentlyExpanded = false;
    if (contentParent()) setupExpandContent();
    isCurrentlyExpanded = true;
}

std::vector<Object*> ContentExpandableVH::setupExpandContent() {
    clearExpandContent();
    // Empty references are skipped. Each copy is switched on explicitly, so a source may itself be
    // inactive.
    for (const auto& source : contentItems)
        if (source) instantiate(*source, contentParent())->setActive(true);
    return getExpandedContents();
}

void OptimizedExpandableVH::CollectViews() {
    ContentExpandableVH::CollectViews();
    item = root->getComponent<OptimizedExpandableItem>();
}

void OptimizedExpandableVH::UpdateViews(SimpleBaseModel& model) {
    auto* const own = dynamic_cast<OptimizedExpandableModel*>(&model);
    // The item first: it fills the content of a row that is bound expanded from this model, not from its last one.
    if (own && item) guarded([&] { item->setData(*own); });
    ContentExpandableVH::UpdateViews(model);
    // Logged last, so a model of another class still gets the shared part of the binding.
    if (!own) logError("BasicExpandableModel: Failed to update view items.");
}

std::vector<Object*> OptimizedExpandableVH::setupExpandContent() {
    // The base makes the copies that the item then fills. If the item fails, the copies stay in
    // the row and are still returned.
    std::vector<Object*> content = ContentExpandableVH::setupExpandContent();
    if (item) guarded([&] { item->setupExpandContent(content); });
    return content;
}

Object* BasicExpandableVH::getInstantiatedExpandContentObject() const {
    // Looks the content up anew at each call, so after the content is destroyed the answer is null
    // and not a stale pointer.
    const std::vector<Object*> contents = getExpandedContents();
    return contents.empty() ? nullptr : contents.back();
}

void BasicExpandableVH::onAttemptingToStartExpandCollapse() {
    // A row with nowhere to put content ignores the attempt: expandCollapseEvent isn't raised and
    // the state stays as it is.
    if (contentParent()) ContentExpandableVH::onAttemptingToStartExpandCollapse();
}
