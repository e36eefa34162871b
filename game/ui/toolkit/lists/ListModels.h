// What a `TavGeneralScrollAdapter` shows: a model for each item, which names its row's template and makes the holder
// that fills such a row. The action components on a row's root are how list and row talk to each other.
#pragma once
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/canvas/RecyclingList.h"

class Button;
class CanvasGroup;
class SimpleBaseVH;

// ---- on the root of a row ----

class TavGeneralExpandableItemAction : public Component {
public:
    static void describe(TypeDescription<TavGeneralExpandableItemAction>& type);
    Ref<Button> expandCollapseButton;
    Ref<Transform> expandContent;  // holds the content while the row is expanded
    float expandDuration = 0.2f;
    bool scrollToAfterExpand = true;
    Event<> onStartExpanded, onStartCollapsed;  // the row was bound in that state
    Event<> onStartExpand, onCompleteExpand, onStartCollapse, onCompleteCollapse;
    Event<> onAttemptingToStartExpandCollapse;  // the holder decides, and raises the next one for the list
    Event<> expandCollapseEvent;
    void onAttemptExpandCollapse() { onAttemptingToStartExpandCollapse.raise(); }

protected:
    void onWake() override;
};

class TavGeneralGoToItemAction : public Component {
public:
    static void describe(TypeDescription<TavGeneralGoToItemAction>& type);
    Ref<Button> goToButton;
    Event<> onGoToSelectedStart, onGoToSelectedEnd, onClickWhileSelected;
};

// Each binding raises one: the first two for a state, the others for its change.
class TavGeneralEquipItemAction : public Component {
public:
    static void describe(TypeDescription<TavGeneralEquipItemAction>& type);
    Event<> OnEquipped, OnUnequipped, OnEquip, OnUnequip;
};

class TavGeneralSelectionAction : public Component {
public:
    static void describe(TypeDescription<TavGeneralSelectionAction>& type);
    Event<> onSelected, onDeselected;
};

enum class TavGeneralLayoutSizeType { NONE, WIDTH, HEIGHT };

// Raises the row's size in lists of that direction.
class TavGeneralLayoutElement : public Component {
public:
    static void describe(TypeDescription<TavGeneralLayoutElement>& type);
    TavGeneralLayoutSizeType sizeType = TavGeneralLayoutSizeType::NONE;
    float minSize = 0;
};

struct TavGeneralReferenceItem {
    static void describe(TypeDescription<TavGeneralReferenceItem>& type);
    std::string key;
    Ref<Transform> transform;
};

// Lets a holder find the parts of its row by key.
class TavGeneralReferences : public Component {
public:
    static void describe(TypeDescription<TavGeneralReferences>& type);
    std::vector<TavGeneralReferenceItem> references;
    template<class T>
    T* GetComponentWithKey(std::string_view key) const {  // none, and an error in the log, for an unknown key
        const Transform* const found = find(key);
        return found ? found->getComponent<T>() : nullptr;
    }

private:
    const Transform* find(std::string_view key) const;
};

// ---- models ----

class SimpleBaseModel {
public:
    explicit SimpleBaseModel(std::string templateName = {}) : templateName(std::move(templateName)) {}
    virtual ~SimpleBaseModel() = default;
    virtual std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const = 0;

    std::string templateName;          // the name of the row's root object
    Ref<RectTransform> Template;       // or that root itself
    bool HasPendingSizeChange = true;  // a row with a size fitter is measured when it is bound next
    bool isEquipped = false, isNewlyEquippedOrUnEquipped = false;
    float expandedAmount = 0;  // from 0 to 1
    bool hide = false;         // a row with a canvas group is invisible
};

class BasicModel : public SimpleBaseModel {
public:
    using SimpleBaseModel::SimpleBaseModel;
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;
};

// What the two families of expandable models share.
class ExpandingModel : public SimpleBaseModel {
public:
    explicit ExpandingModel(std::string templateName = {}) : SimpleBaseModel(std::move(templateName)) {}
    ExpandingModel(float expandHeight, std::string templateName)
        : SimpleBaseModel(std::move(templateName)), ExpandHeight(expandHeight) {}
    bool isExpanded = false;
    float ExpandHeight = 0;                 // added to the template's
    std::vector<Ref<Object>> contentItems;  // copied into the row while it is expanded
};

// The family that the list expands and collapses, one item at a time.
class BaseExpandableModel : public ExpandingModel {
public:
    using ExpandingModel::ExpandingModel;
};

// Its row holds its content all the time.
class ExpandableModel : public BaseExpandableModel {
public:
    ExpandableModel(float expandHeight, RectTransform& templateRoot);
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;
};

class OptimizedExpandableModel : public BaseExpandableModel {
public:
    using BaseExpandableModel::BaseExpandableModel;
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;
};

// The list doesn't resize it: its row reacts to the events that its own template raises.
class BasicExpandableModel : public ExpandingModel {
public:
    using ExpandingModel::ExpandingModel;
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;
};

// On the root of an expandable row, written by its feature. A failure is logged and the list goes on.
class SimpleExpandableItem : public Component {
public:
    virtual void setData(ExpandableModel& model) = 0;
};

class OptimizedExpandableItem : public Component {
public:
    virtual void setData(OptimizedExpandableModel& model) = 0;
    virtual void setupExpandContent(const std::vector<Object*>& content) = 0;
};

// ---- holders ----

// Subclasses call the base first.
class SimpleBaseVH : public ListHolder {
public:
    void CollectViews() override;
    virtual void UpdateViews(SimpleBaseModel& model);
    // Whether it can be used again for this model; unless overridden, for those of the class that it was made for.
    virtual bool CanPresentModelType(const SimpleBaseModel& model) const { return typeid(model) == *madeFor; }
    bool isVisible() const { return root && root->object().isActiveSelf(); }
    void MarkForRebuild() override;
    void UnmarkForRebuild() override;

    std::string templateName;
    const std::type_info* madeFor = &typeid(void);
    Ref<TavGeneralExpandableItemAction> tavGeneralExpandableItemAction;
    Ref<TavGeneralGoToItemAction> tavGeneralGoToItemAction;
    Ref<TavGeneralEquipItemAction> tavGeneralEquipItemAction;
    Ref<TavGeneralSelectionAction> tavGeneralSelectionAction;
    Ref<CanvasGroup> canvasGroup;
    Ref<ContentSizeFitter> CSF;  // works only while the list measures the row

protected:
    // Logs a failure of the row's own code, so that the other rows are still filled.
    void guarded(const std::function<void()>& call) const;
};

class BasicVH : public SimpleBaseVH {};

class BaseExpandableVH : public SimpleBaseVH {
public:
    void CollectViews() override;
    void UpdateViews(SimpleBaseModel& model) override;
    bool isExpanded() const { return isCurrentlyExpanded; }

protected:
    // A subclass may put it off or refuse.
    virtual void onAttemptingToStartExpandCollapse() { tavGeneralExpandableItemAction->expandCollapseEvent.raise(); }
    virtual void onStartCollapsed() { isCurrentlyExpanded = false; }
    virtual void onStartExpanded() { onStartExpandAnim(); }
    virtual void onStartExpandAnim() { isCurrentlyExpanded = true; }
    virtual void onStartCollapseAnim() { isCurrentlyExpanded = false; }
    virtual void onCompleteExpandAnim() {}
    virtual void onCompleteCollapseAnim() {}
    bool isCurrentlyExpanded = false;
};

class ExpandableVH : public BaseExpandableVH {
public:
    void UpdateViews(SimpleBaseModel& model) override;
};

// Makes the model's content when the row expands, and destroys it when that has collapsed.
class ContentExpandableVH : public BaseExpandableVH {
public:
    void UpdateViews(SimpleBaseModel& model) override;
    std::vector<Object*> getExpandedContents() const;
    void clearExpandContent();  // not while it is expanded

protected:
    void onStartCollapsed() override;
    void onStartExpandAnim() override;
    void onCompleteCollapseAnim() override { clearExpandContent(); }
    virtual std::vector<Object*> setupExpandContent();
    Object* contentParent() const;
    std::vector<Ref<Object>> contentItems;
};

class OptimizedExpandableVH : public ContentExpandableVH {
public:
    void CollectViews() override;
    void UpdateViews(SimpleBaseModel& model) override;
    Ref<OptimizedExpandableItem> item;

protected:
    std::vector<Object*> setupExpandContent() override;
};

class BasicExpandableVH : public ContentExpandableVH {
public:
    Object* getInstantiatedExpandContentObject() const;  // the last one, or none

protected:
    void onAttemptingToStartExpandCollapse() override;
};
