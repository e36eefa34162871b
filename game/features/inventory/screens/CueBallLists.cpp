/*
 * Connects the models of the two cue ball lists to the widgets that draw them. Each model creates
 * its view holder, whose UpdateViews passes the model to the widget at or below its root, and a
 * page passes its item models on to its item widgets. A widget reads the model's flags only in
 * setData, so a changed flag shows after the next update of the view.
 */
#include "game/features/inventory/screens/CueBallLists.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/types/TypeDescription.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/screens/InventoryScreenController.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/ui/framework/UIManager.h"

namespace {

class CueBallItemVH : public SimpleBaseVH {
public:
    void UpdateViews(SimpleBaseModel& model) override {
        SimpleBaseVH::UpdateViews(model);
        // The widget keeps the model for later taps and for onPurchased, so it needs shared
        // ownership. The model must therefore itself live in a shared_ptr, as those from
        // setupLists do.
        root->getComponentInChildren<CueBallInventoryItem>(true)->setData(
            static_cast<CueBallItemModel&>(model).shared_from_this());
    }
};

class CueBallPageVH : public SimpleBaseVH {
public:
    void UpdateViews(SimpleBaseModel& model) override {
        SimpleBaseVH::UpdateViews(model);
        root->getComponent<CueBallInventoryPage>()->setData(static_cast<CueBallPageModel&>(model));
    }
};

}  // namespace

std::shared_ptr<SimpleBaseVH> CueBallItemModel::GetNewModelViewHolder() const {
    return std::make_shared<CueBallItemVH>();
}

std::shared_ptr<SimpleBaseVH> CueBallPageModel::GetNewModelViewHolder() const {
    return std::make_shared<CueBallPageVH>();
}

void CueBallInventoryItem::describe(TypeDescription<CueBallInventoryItem>& type) {
    type.name("CueBallInventoryItem")
        .base<CueBallFace>()
        .field("equippedObject", &CueBallInventoryItem::equippedObject, required)
        .field("startObject", &CueBallInventoryItem::startObject, required)
        .operation("onSetSelected", &CueBallInventoryItem::onSetSelected);
}

void CueBallInventoryItem::setData(std::shared_ptr<CueBallItemModel> cueBallItemModel) {
    // The parameter is taken by value, so onPurchased can pass the member itself: it is copied
    // before it is moved back.
    model = std::move(cueBallItemModel);
    const std::string id = model->cueBallProgressionItem->cueBallId;
    // The id is captured by value, because the row may have been given another model by the time
    // the picture has loaded or failed.
    showCueBall(model->cueBallProgressionItem).done(*this, [id](bool hasPicture) {
        if (!hasPicture) reportMissingPicture(id);
    });
    showCount(cueBallQuantity(id));
    equippedObject->setActive(model->isEquipped);
    startObject->setActive(holds(currentClientSettings().favoriteCueBalls, id));
    getComponent<Looks>()->show("chosen", model->isSelected);
    // The equipped ball isn't shown as lacking, even when it can no longer be played with.
    getComponent<Looks>()->show("none", !canPlayWith(id) && !model->isEquipped);
}

void CueBallInventoryItem::reportMissingPicture(const std::string& cueBallId) {
    const Ref<InventoryScreenController> screen = UIManager::instance()->inventoryScreenController;
    // Nothing is reported during a match, or while there is no inventory screen.
    if (screen && !PoolUtils::isInGame()) screen->onFailingToLoadCueballImage(cueBallId);
}

void CueBallInventoryItem::onSetSelected() {
    // The local copy keeps the model, and with it the running onTap, alive if the tap gives this
    // row another model. A row without a model ignores the tap.
    if (const auto tapped = model) tapped->onTap();
}

void CueBallInventoryPage::describe(TypeDescription<CueBallInventoryPage>& type) {
    type.name("CueBallInventoryPage").base<Component>();
}

void CueBallInventoryPage::setData(const CueBallPageModel& page) {
    const auto items = object().getComponentsInChildren<CueBallInventoryItem>(true);
    for (std::size_t i = 0; i < items.size(); ++i) {
        // With ten widgets and a page of three models, widgets 0 to 2 are filled, and 3 to 9
        // become transparent and let touches through. They stay active and so keep their place.
        // Models beyond the number of widgets aren't shown.
        const bool isUsed = i < page.CueBallItemModels.size();
        auto& group = *items[i]->getComponent<CanvasGroup>();
        group.alpha = isUsed ? 1 : 0;
        group.blocksRaycasts = isUsed;
        if (isUsed) items[i]->setData(page.CueBallItemModels[i]);
    }
}
