// The rows of the two lists of cue balls: single ones for the carousel, pages of ten for the grid. Both show the same
// item models.
#pragma once
#include <functional>

#include "game/features/inventory/widgets/CueBallItemController.h"
#include "game/ui/toolkit/lists/ListModels.h"

class CanvasGroup;

class CueBallItemModel : public SimpleBaseModel, public std::enable_shared_from_this<CueBallItemModel> {
public:
    explicit CueBallItemModel(std::shared_ptr<CueBallProgressionItem> cueBall)
        : SimpleBaseModel("ui_pool_inventory_item_cueBall_selectable_carousel"),
          cueBallProgressionItem(std::move(cueBall)) {}
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;

    const std::shared_ptr<CueBallProgressionItem> cueBallProgressionItem;
    bool isSelected = false;
    std::function<void()> onTap;
};

class CueBallPageModel : public SimpleBaseModel {
public:
    explicit CueBallPageModel(std::vector<std::shared_ptr<CueBallItemModel>> items)
        : SimpleBaseModel("ui_pool_inventory_item_cueBall_page"), CueBallItemModels(std::move(items)) {}
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override;

    const std::vector<std::shared_ptr<CueBallItemModel>> CueBallItemModels;
};

class CueBallInventoryItem : public CueBallFace {
public:
    static void describe(TypeDescription<CueBallInventoryItem>& type);
    void setData(std::shared_ptr<CueBallItemModel> cueBallItemModel);
    void onSetSelected();

protected:
    void onPurchased() override { setData(model); }

private:
    static void reportMissingPicture(const std::string& cueBallId);

    Ref<Object> equippedObject, startObject;  // the tick, and the star
    std::shared_ptr<CueBallItemModel> model;
};

class CueBallInventoryPage : public Component {
public:
    static void describe(TypeDescription<CueBallInventoryPage>& type);
    void setData(const CueBallPageModel& page);  // items that it has no model for keep their room, unseen
};
