#include "game/table/shot/TableOverlayLine.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/LineRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/BlockPropertyController.h"

namespace {

const PropertyId startMask = propertyId("_StartSpriteCenter"), endMask = propertyId("_EndSpriteCenter");
const PropertyId lineTint = propertyId("_ShotLineColorTint"), speedOffset = propertyId("_ShotLineSpeedOffset");
const PropertyId fadeParams = propertyId("_ShotLineUVFadeParams");
constexpr float maskRadius = 0.028f;
constexpr float catchUp = 3;  // the share of the missing length that the line grows in a second

}  // namespace

void TableOverlayLine::describe(TypeDescription<TableOverlayLine>& type) {
    type.name("TableOverlayLine")
        .base<BaseTableOverlay>()
        .field("isFirstSegment", &TableOverlayLine::isFirstSegment)
        .field("isShadow", &TableOverlayLine::isShadow)
        .field("tint", &TableOverlayLine::tint);
}

LineRenderer& TableOverlayLine::line() const { return static_cast<LineRenderer&>(*renderer); }

void TableOverlayLine::setMaterial(const std::shared_ptr<Material>& material) { block().setSharedMaterial(material); }

void TableOverlayLine::setWidth(float width) {
    if (line().widthMultiplier() != width) line().setWidthMultiplier(width);
}

void TableOverlayLine::setPositions(std::span<const Vec3> positions, std::optional<Vec3> collisionPoint) {
    cache.setPositions(positions, collisionPoint, isShadow);
    line().setPositions(cache.positions());
}

void TableOverlayLine::clearPositionCache() {
    cache.clear();
    smoothLength = 0;
    line().setPositions({});
}

void TableOverlayLine::updateLine(float timestep) {
    if (timestep > 0) smoothLength = lerp(smoothLength, textureLineLength(), catchUp * timestep);
}

void TableOverlayLine::setStartSpriteMask(std::optional<Vec3> position) { setMask(startMask, position); }
void TableOverlayLine::setEndSpriteMask(std::optional<Vec3> position) { setMask(endMask, position); }
void TableOverlayLine::setMask(int property, std::optional<Vec3> position) {
    block().setVector(property, position ? Vec4{position->x, position->z, maskRadius, 1} : Vec4());
}

// For the shader: the slope and the height of the fading end, the slope of the start, and whether the line begins below
// a ball that is seen from the side.
void TableOverlayLine::setFadeParams(float endFadeWidth, float lineEnd, bool hasSprite, bool is3DCamera) {
    const float width = isFirstSegment ? (hasSprite ? 0 : 0.1f) : clamp01(endFadeWidth);
    const float end = isFirstSegment ? 1 : clamp01(lineEnd);
    const float slope = width == 0 ? 1000 : 1 / width;
    const bool isBelowBall = isFirstSegment && is3DCamera;
    const float startWidth = line().widthMultiplier() * (isBelowBall ? 0.25f : 0.1f);
    block().setVector(fadeParams,
                      Vec4{-slope, slope * end, textureLineLength() / startWidth, isBelowBall ? -1.f : 0.f});
}

void TableOverlayLine::updateLineProperties(float lineSpeedOffset) {
    constexpr float steps = 40;  // of a wave: finer ones can't be seen, and each is a new picture
    block().setFloat(speedOffset, std::floor(lineSpeedOffset * steps) / steps);
    block().setColor(lineTint, tint);
}
