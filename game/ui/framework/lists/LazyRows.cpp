/*
 * Joins a lazy model to the row component on its view's root: the model makes the holder,
 * CollectViews finds the component, and UpdateViews hands it the model when both are there.
 */
#include "game/ui/framework/lists/LazyRows.h"

std::shared_ptr<SimpleBaseVH> LazyGeneralItemModel::GetNewModelViewHolder() const {
    return std::make_shared<LazyGeneralVH>();
}

void LazyGeneralVH::CollectViews() {
    SimpleBaseVH::CollectViews();
    row = root->getComponent<LazyGeneralItem>();
}

bool LazyGeneralVH::CanPresentModelType(const SimpleBaseModel& model) const {
    return dynamic_cast<const LazyGeneralItemModel*>(&model);
}

void LazyGeneralVH::UpdateViews(SimpleBaseModel& model) {
    SimpleBaseVH::UpdateViews(model);
    if (auto* const lazy = dynamic_cast<LazyGeneralItemModel*>(&model); lazy && row)
        guarded([&] { row->setData(*lazy); });
}
