/*
 * Fits elements to the room they get, by scale, by size or by the edges of others.
 * `ScaleToFitAspect` measures its own rectangle and keeps a scale and a size difference, which
 * followers below it read to correct their own size. Both go back to the size they had at first
 * before they calculate, so repeated fits don't add up. The edge components work apart from this
 * and copy positions from other rectangles. Values are mostly compared before they are written.
 */
#include "game/ui/framework/lists/Fitters.h"

#include <algorithm>

#include "engine/canvas/Rects.h"
#include "engine/graphics/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<AspectMode>& type);

// A transform that is set counts as moved, and its canvas is drawn anew.
static void scaleTo(Transform& transform, Vec3 scale) {
    if (transform.localScale() != scale) transform.setLocalScale(scale);
}

// Without a parent rectangle the room is zero, which callers have to expect.
static Vec2 roomOf(const Object& object) { return parentRectOf(object) ? parentRectOf(object)->rect().size() : Vec2(); }

void ScaleToFitAspect::describe(TypeDescription<ScaleToFitAspect>& type) {
    type.name("ScaleToFitAspect")
        .base<Component>()
        .field("minAspect", &ScaleToFitAspect::minAspect)
        .field("maxAspect", &ScaleToFitAspect::maxAspect);
}

void ScaleToFitAspect::onFirstFrame() {
    // Has to be taken before the first fit, which overwrites it.
    ownSizeDelta = rectOf(*this).sizeDelta();
    fit();
}

void ScaleToFitAspect::onFrame() {
    if (Screen::size() != knownScreen || roomOf(object()) != knownRoom) fit();
}

// Keeps width / height between the two aspects. At 1000 x 1000 with a minimum of 1.5 the width
// becomes 1500 and the scale 2/3, so it still covers 1000 across, and `sizeDiff` is the 333 of
// height left over. At 2400 x 1000 with a maximum of 2 the width becomes 2000 at scale 1, and
// `sizeDiff` is the 400 of width left over.
void ScaleToFitAspect::fit() {
    forceLayout();  // the canvas takes the screen's size
    knownScreen = Screen::size();
    knownRoom = roomOf(object());
    RectTransform& rect = rectOf(*this);
    rect.setSizeDelta(ownSizeDelta);
    const auto [width, height] = rect.rect().size();
    // Prevents a division by zero. Screen and room are already noted, so the next try comes when
    // one of them changes.
    if (width <= 0 || height <= 0) return;
    const float fitted = std::min(std::max(width, height * minAspect), height * maxAspect);
    const float factor = std::min(width / fitted, 1.f);
    scale = {factor, factor, 1};
    sizeDiff = fitted > width ? height - height * factor : width - fitted;
    rect.setSize(Axis::horizontal, fitted);
    scaleTo(rect, scale);
}

// Acts once for each new fit. With no fitting component above, it follows a scale of 1 and no
// difference. A rectangle without any size yet is left for a later frame, and `appliedFit` must
// stay unset until then.
void AspectFollower::onFrame() {
    const auto* const canvas = getComponentInParent<ScaleToFitAspect>();
    const Vec2 fit = canvas ? Vec2{canvas->getScale().y, canvas->getSizeDiff()} : Vec2{1, 0};
    RectTransform& rect = rectOf(*this);
    if (fit == appliedFit || (rect.rect().width <= 0 && rect.rect().height <= 0)) return;
    appliedFit = fit;
    if (!ownSizeDelta) ownSizeDelta = rect.sizeDelta();
    // `follow` multiplies or adds to the current size, so it has to begin from the original one.
    rect.setSizeDelta(*ownSizeDelta);
    follow(rect, fit.x, fit.y);
}

void OffsetAspectScale::describe(TypeDescription<OffsetAspectScale>& type) {
    type.name("OffsetAspectScale")
        .base<Component>()
        .field("axis", &OffsetAspectScale::axis)
        .field("reApplyScale", &OffsetAspectScale::reApplyScale);
}

void OffsetAspectScale::follow(RectTransform& rect, float canvasScale, float sizeDiff) {
    // Dividing cancels the canvas scale: at 0.8 a length of 400 becomes 500, which again looks
    // like 400. With `reApplyScale` it becomes 320 instead.
    const float scaleOffset = reApplyScale ? canvasScale : 1 / canvasScale;
    const auto* const element = object().parent() ? object().parent()->getComponent<LayoutElement>() : nullptr;
    // A parent that takes part in layout gives the length through its preferred size; if that is
    // zero or less, the length stays.
    if (element && !element->ignoreLayout()) {
        if (const float preferred = element->layoutSizes(axis).preferred; preferred > 0)
            rect.setSize(axis, preferred * scaleOffset);
    } else if (!approximately(scaleOffset, 1)) {
        rect.setSize(axis, lengthOf(rect, axis) * scaleOffset);
    } else if (axis == Axis::horizontal) {
        // At a scale of 1 the difference is spare width, so just the horizontal axis can take it
        // up.
        rect.setSize(axis, lengthOf(rect, axis) + sizeDiff);
    }
}

void StretchAspectOffset::describe(TypeDescription<StretchAspectOffset>& type) {
    type.name("StretchAspectOffset").base<Component>();
}

void StretchAspectOffset::follow(RectTransform& rect, float canvasScale, float sizeDiff) {
    // Below a scale of 1 the difference is spare height. Half of it is added, divided by the scale
    // because the size is in unscaled units: 333 at 2/3 adds 250.
    if (canvasScale < 1) rect.setSize(Axis::vertical, rect.rect().height + sizeDiff / 2 / canvasScale);
}

void ScaleToMaintainAspect::describe(TypeDescription<ScaleToMaintainAspect>& type) {
    type.name("ScaleToMaintainAspect")
        .base<Component>()
        .field("aspectMode", &ScaleToMaintainAspect::aspectMode)
        .field("clampScale", &ScaleToMaintainAspect::clampScale)
        .field("minScale", &ScaleToMaintainAspect::minScale)
        .field("maxScale", &ScaleToMaintainAspect::maxScale)
        .field("setPrefferedSize", &ScaleToMaintainAspect::setPrefferedSize);
}

void ScaleToMaintainAspect::onFirstFrame() {
    layoutElement = getComponent<LayoutElement>();
    // Kept because `onFrame` may overwrite the element's preferred size.
    if (layoutElement) originalPreferredSize = {layoutElement->preferredWidth(), layoutElement->preferredHeight()};
}

// Scales by the actual length over the preferred one on the leading axis: 300 of 400 gives 0.75.
// Other modes, a missing layout element or no preferred length bring the scale back to 1.
void ScaleToMaintainAspect::onFrame() {
    const bool byWidth = aspectMode == AspectMode::WidthControlsHeight;
    const Axis axis = byWidth ? Axis::horizontal : Axis::vertical;
    const bool acts = layoutElement && (byWidth || aspectMode == AspectMode::HeightControlsWidth);
    if (!acts || layoutElement->layoutSizes(axis).preferred <= 0) return scaleTo(transform(), Vec3::one());
    float factor = lengthOf(rectOf(*this), axis) / layoutElement->layoutSizes(axis).preferred;
    factor = clampScale ? std::min(std::max(factor, minScale), maxScale) : std::max(factor, 0.f);
    // Starts from the original size, so the factor isn't applied twice: 200 at 0.75 stays 150
    // however often this runs. The axis written is not the one measured, so the result doesn't
    // feed back.
    if (setPrefferedSize && byWidth) layoutElement->setPreferredHeight(factor * originalPreferredSize.y);
    if (setPrefferedSize && !byWidth) layoutElement->setPreferredWidth(factor * originalPreferredSize.x);
    scaleTo(transform(), Vec3::one() * factor);
}

void ScaleToFitParent::describe(TypeDescription<ScaleToFitParent>& type) {
    type.name("ScaleToFitParent")
        .base<Component>()
        .field("padding", &ScaleToFitParent::padding)
        .field("minScale", &ScaleToFitParent::minScale)
        .field("maxScale", &ScaleToFitParent::maxScale)
        .field("minWidth", &ScaleToFitParent::minWidth)
        .operation("applyScale", &ScaleToFitParent::applyScale);
}

// Runs when called, and must be called again after the room or the width changes. A room of 500
// for a width of 900 and a padding of 100 gives 0.5, and a height of 200 then leaves a `sizeDiff`
// of 100. Without a parent rectangle the factor falls to `minScale`, unless `maxScale` is lower.
void ScaleToFitParent::applyScale() {
    RectTransform& rect = rectOf(*this);
    if (rect.rect().width < minWidth) rect.setSize(Axis::horizontal, minWidth);
    const float needed = rect.rect().width + padding;
    if (needed <= 0) return;
    const float factor = std::min(std::max(roomOf(object()).x / needed, minScale), maxScale);
    scale = {factor, factor, 1};
    sizeDiff = rect.rect().height * (1 - factor);
    scaleTo(rect, scale);
}

void EdgeSync::describe(TypeDescription<EdgeSync>& type) {
    type.base<Component>()
        .field("topPositionSync", &EdgeSync::topPositionSync)
        .field("bottomPositionSync", &EdgeSync::bottomPositionSync)
        .field("leftPositionSync", &EdgeSync::leftPositionSync)
        .field("rightPositionSync", &EdgeSync::rightPositionSync)
        .field("offsets", &EdgeSync::offsets);
}

void SyncAnchors::describe(TypeDescription<SyncAnchors>& type) { type.name("SyncAnchors").base<EdgeSync>(); }

// Takes over the matching edge of each set rectangle, moved inwards by the offset: a top at -50
// with an offset of 10 gives -60. Edges are measured from the anchors, so they line up where
// anchors and parents match. Unset sides keep their value.
void SyncAnchors::onFrame() {
    RectTransform& rect = rectOf(*this);
    Vec2 low = rect.offsetMin(), high = rect.offsetMax();
    if (topPositionSync) high.y = topPositionSync->offsetMax().y - offsets.top;
    if (rightPositionSync) high.x = rightPositionSync->offsetMax().x - offsets.right;
    if (bottomPositionSync) low.y = bottomPositionSync->offsetMin().y + offsets.bottom;
    if (leftPositionSync) low.x = leftPositionSync->offsetMin().x + offsets.left;
    if (!equal(low, rect.offsetMin())) rect.setOffsetMin(low);
    if (!equal(high, rect.offsetMax())) rect.setOffsetMax(high);
}

void SyncSize::describe(TypeDescription<SyncSize>& type) {
    type.name("SyncSize").base<EdgeSync>().field("screenRect", &SyncSize::screenRect);
}

// Gives the upper right corner in the space of `screenRect`, so that rectangles with different
// parents can be compared.
Vec3 SyncSize::getTargetPosition(const RectTransform& targetRect) const {
    return screenRect->toLocalPoint(targetRect.position()) + withZ(targetRect.rect().max(), 0);
}

// Top and left move the upper right corner; bottom and right set the size, measured from where
// that corner was before the move. With the corner at y = 300, a bottom target whose top is at 100
// and an offset of 20, the height becomes 180.
void SyncSize::onFrame() {
    if (!screenRect) screenRect = parentRectOf(object());
    if (!screenRect) return;
    RectTransform& rect = rectOf(*this);
    const Vec2 corner = xy(getTargetPosition(rect));
    Vec2 position = corner, size = rect.rect().size();
    if (topPositionSync) position.y = getTargetPosition(*topPositionSync).y - offsets.top;
    if (bottomPositionSync) size.y = corner.y - getTargetPosition(*bottomPositionSync).y - offsets.bottom;
    if (leftPositionSync) position.x = getTargetPosition(*leftPositionSync).x - offsets.left;
    if (rightPositionSync) size.x = corner.x - getTargetPosition(*rightPositionSync).x - offsets.right;
    if (equal(position, corner) && equal(size, rect.rect().size())) return;
    rect.setSize(Axis::horizontal, size.x);
    rect.setSize(Axis::vertical, size.y);
    // Resizing can shift the corner, depending on the pivot, so it is measured again here and the
    // rest of the way is added.
    rect.setAnchoredPosition(rect.anchoredPosition() + position - xy(getTargetPosition(rect)));
}
