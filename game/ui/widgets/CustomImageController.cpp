/*
 * Rescales a list of child transforms by one factor when the widget's own size has changed.
 * `adjustToNewScale` checks the recorded data, asks `stretchFactor` for the ratio of the present
 * world size to `origScale`, and applies it to each recorded offset and scale. It starts from the
 * recorded values and not from the children's present ones, so repeated calls don't add up.
 */
#include "game/ui/widgets/CustomImageController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"

using enum CustomImageController::StretchType;

void describe(EnumDescription<CustomImageController::StretchType>& type) {
    type.value("Vertical", Vertical)
        .value("Horizontal", Horizontal)
        .value("AvgOfBoth", AvgOfBoth)
        .value("MinOfBoth", MinOfBoth)
        .value("MaxOfBoth", MaxOfBoth);
}

// No method of the class writes these fields; the recorded lists and `origScale` get their values
// through this description.
void CustomImageController::describe(TypeDescription<CustomImageController>& type) {
    type.name("CustomImageController")
        .base<Component>()
        .field("stretchType", &CustomImageController::stretchType)
        .field("scaleableChildren", &CustomImageController::scaleableChildren)
        .field("scaleableChildrenOffsets", &CustomImageController::scaleableChildrenOffsets)
        .field("scaleableChildrenSizes", &CustomImageController::scaleableChildrenSizes)
        .field("origScale", &CustomImageController::origScale);
}

// Divides by both parts of `origScale`, so the caller must have ruled out zero. With `origScale`
// (2, 4) and a size of (3, 4), `wide` is 1.5 and `high` is 1: the average gives 1.25, the minimum
// 1, the maximum 1.5.
float CustomImageController::stretchFactor() const {
    const Vec2 size = GetWorldScale(dynamic_cast<const RectTransform&>(transform()));
    const float wide = size.x / origScale.x, high = size.y / origScale.y;
    switch (stretchType) {
        case Vertical:
            return high;
        case Horizontal:
            return wide;
        case AvgOfBoth:
            return (wide + high) / 2;
        case MinOfBoth:
            return std::min(wide, high);
        case MaxOfBoth:
            return std::max(wide, high);
    }
    // Reached only by a value outside the enumerators; 1 keeps the recorded layout.
    return 1;
}

void CustomImageController::adjustToNewScale() {
    const std::size_t count = scaleableChildren.size();
    // Guards the divisions in `stretchFactor` and the shared index of the loop below.
    if (origScale.x <= 0 || origScale.y <= 0 || scaleableChildrenOffsets.size() != count ||
        scaleableChildrenSizes.size() != count)
        return;
    const float factor = stretchFactor();
    for (std::size_t i = 0; i < count; ++i) {
        scaleableChildren[i]->setAnchoredPosition(scaleableChildrenOffsets[i] * factor);
        // One factor serves both axes, so a child keeps its proportions even when the picture
        // doesn't.
        scaleableChildren[i]->setLocalScale(withZ(scaleableChildrenSizes[i] * factor, 1));
    }
}
