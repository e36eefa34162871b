/*
 * Slants a rectangle by moving two opposite corners of its mesh, and sets the scale of sliced
 * pictures from a padding and the width of their sprites.
 */
#include "game/ui/toolkit/UIShapes.h"

#include <cmath>

#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<SkewDirection>& type) {
    type.value("Horizontal", SkewDirection::Horizontal).value("Vertical", SkewDirection::Vertical);
}

void UIParallelogram::describe(TypeDescription<UIParallelogram>& type) {
    type.name("UIParallelogram")
        .base<Image>()
        .field("skewDirection", &UIParallelogram::skewDirection)
        .field("skewAngle", &UIParallelogram::skewAngle);
}

void UIParallelogram::buildMesh(UiMesh& mesh) {
    const bool isVertical = skewDirection == SkewDirection::Vertical;
    const float side = isVertical ? rect().width : rect().height;
    // For height 100 and skewAngle 30, the tangent of 45 degrees gives a way of 100. The angle has
    // to stay between -60 and 60, where the tangent runs off.
    const float way = side * std::tan(skewAngle * 1.5f * degreesToRadians);
    // Takes the mesh of Graphic, not of Image, to start from the plain rectangle.
    Graphic::buildMesh(mesh);
    for (UiVertex& vertex : mesh.vertices) {
        Vec3& place = vertex.position;
        float& moved = isVertical ? place.y : place.x;
        // Corners are told apart by sign, so the pivot must lie inside the rectangle; a corner at
        // exactly 0 isn't moved.
        const bool isRight = place.x > 0, isLeft = place.x < 0, isUpper = place.y > 0, isLower = place.y < 0;
        if (way > 0) {
            if (isRight && isUpper) moved += way;
            if (isLeft && isLower) moved -= way;
        } else {
            // Both signs of the angle push corners outwards, so the shape outgrows its rectangle.
            const float outwards = isVertical ? -way : way;
            if (isLeft && isUpper) moved += outwards;
            if (isRight && isLower) moved -= outwards;
        }
    }
}

void RoundedCornerHelper::describe(TypeDescription<RoundedCornerHelper>& type) {
    type.name("RoundedCornerHelper")
        .base<Component>()
        .field("padding", &RoundedCornerHelper::padding)
        .field("scaleMultiplier", &RoundedCornerHelper::scaleMultiplier)
        .field("images", &RoundedCornerHelper::images)
        .operation("OnUpdatePixelMultiplier", &RoundedCornerHelper::OnUpdatePixelMultiplier);
}

void RoundedCornerHelper::OnUpdatePixelMultiplier() {
    for (const Ref<Image>& image : images) {
        if (!image || !image->sprite()) continue;
        // Padding 32 on a sprite 64 wide gives 1.5, and a scaleMultiplier of 2 makes it 3.
        // Multipliers below 1 count as 1.
        const float fitted = padding / image->sprite()->rect.width + 1;
        image->setPixelsPerUnitMultiplier(fitted * static_cast<float>(scaleMultiplier > 1 ? scaleMultiplier : 1));
    }
}
