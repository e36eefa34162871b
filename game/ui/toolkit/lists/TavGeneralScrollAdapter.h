// The recycling list of the game's screens. A screen hands models to `data`; each names one of the list's row
// templates.
//
//     list->data.ResetItems(rows);
//     list->ScrollTo(ownRow, false, true, true).done();
#pragma once
#include "engine/async/Promise.h"
#include "game/ui/toolkit/lists/ListModels.h"

class Template;

struct TavGeneralScrollSettings {
    static void describe(TypeDescription<TavGeneralScrollSettings>& type);
    float duration = 0.2f;
    float normalizedOffsetFromViewportStart = 0, normalizedPositionOfItemPivotToUse = 0;
};

class TavGeneralScrollAdapter : public RecyclingList {
public:
    static void describe(TypeDescription<TavGeneralScrollAdapter>& type);
    ListData<SimpleBaseModel> data{*this};

    // Rows are known by the name of their root: objects of the same template, which are hidden, or files of their own.
    std::vector<Ref<RectTransform>> scrollItems;
    std::vector<std::shared_ptr<Template>> itemTemplates;
    TavGeneralScrollSettings scrollSettings;
    bool freezeContentEndEdgeOnCountChange = false;
    Event<> onScrollStart, onScrollCompleted;  // the second one only after an animated scroll

    // Resolves when the scroll has ended in whatever way; at once for an empty list. A request is only stored:
    // the template wires `ScrollToRequestedIndex` to the event that shows the list.
    Promise<> ScrollTo(int itemIndex, bool makeScrollToRequest = false, bool instant = false,
                       bool overrideCurrentScrollingAnimation = true);
    void ScrollToStartingIndex() { ScrollTo(0).done(); }
    void ScrollToStartingIndexInstantly() { ScrollTo(0, false, true).done(); }
    void ScrollToRequestedIndex() { scrollToRequest(false); }
    void ScrollToRequestedIndexInstantly() { scrollToRequest(true); }

    // Without an index the first equipped model is meant.
    void OnEquipAndUpdate(int index, std::optional<int> unEquipIndex = {});
    void OnUnEquipAndUpdate(std::optional<int> index = {});
    void HandleOnSelectedIndexChangedEvent(int index);

    int getIndexOfCurrentlyExpandedItem() const { return indexOfCurrentlyExpandedItem; }  // -1: none
    void collapseCurrentlyExpandedItem();

    SimpleBaseVH* GetItemViewsHolderIfVisible(int index) const {
        return static_cast<SimpleBaseVH*>(visibleHolder(index));
    }
    // In any letter case. None, and an error in the log, for an unknown name.
    RectTransform* GetTemplateReference(const std::string& name) const;
    float GetModelDefaultSize(const SimpleBaseModel& model) const;
    float GetModelExpandedHeight(const BaseExpandableModel& model) const;
    float GetModelCurrentSize(const BaseExpandableModel& model) const;
    void ResizeViewsHolderIfVisible(int itemIndex, const BaseExpandableModel& model);

protected:
    std::shared_ptr<ListHolder> createHolder(int index) override;
    void updateHolder(ListHolder& holder) override;
    bool canRecycle(const ListHolder& holder, int index) const override;
    float defaultSize(int index) override;
    bool isMeasured(int index) const override;
    void onCountChanging() override;
    void onIndexShifted(ListHolder& holder) override;
    void onMeasured(ListHolder& holder) override { data[holder.itemIndex]->HasPendingSizeChange = false; }
    void onWake() override;
    void onFrame() override;

private:
    struct Expansion {
        int itemIndex;
        float from, to, seconds, time = 0;
    };
    const RectTransform* templateOf(const SimpleBaseModel& model) const;
    void scrollToRequest(bool instant);
    void setEquipped(int index, bool equipped);
    void OnGoToButtonClicked(const SimpleBaseVH& holder);
    void OnExpandCollapseButtonClicked(const SimpleBaseVH& holder);
    void announceExpansion(int index, bool expands);
    void stepExpansion(float seconds);
    void setExpandedAmount(int index, float amount);
    void collapseAfterCountChange();
    TavGeneralExpandableItemAction* expandActionOf(int index) const;

    int indexOfCurrentlyExpandedItem = -1, scrollToIndexRequest = -1;
    std::optional<Expansion> expansion;
    bool hasExpanded = false;  // since the count last changed
};

struct InstantiationItem {
    static void describe(TypeDescription<InstantiationItem>& type);
    Ref<RectTransform> itemTemplate;
    int duplicate = 0;      // so many more than one
    float forceHeight = 0;  // of the expanded part; 0: that of the content templates together
    std::vector<Ref<RectTransform>> contentTemplates;
};

// Fills the list on its object from the template alone.
class TavGeneralInstantiation : public Component {
public:
    static void describe(TypeDescription<TavGeneralInstantiation>& type);
    std::vector<InstantiationItem> instantiationItems;

protected:
    void onFirstFrame() override;
};
