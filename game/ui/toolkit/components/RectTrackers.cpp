/*
 * Keeps transforms and rectangles turned, placed or sized by others, and raises events when
 * rectangles overlap or a pointer touches them. Where two rectangles may stand on different
 * canvases, seenIn carries a point over the screen from one to the other. Turning towards a camera
 * or target happens in onLate, while the followers and the overlap test poll in onFrame; one
 * pointer runs on a repeating timer instead. Anchors and snapping act only when enabled or called
 * upon.
 */
#include "game/ui/toolkit/components/RectTrackers.h"

#include <cmath>

#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Toggle.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"

// Where the pivot of one rectangle is seen in the coordinates of another, on whichever canvases they stand.
static std::optional<Vec2> seenIn(const RectTransform& space, const RectTransform& place) {
    // With no camera for the canvas, world positions are taken to be screen positions already. The
    // two canvases can have different cameras, so each step asks for its own: out through that of
    // the place, in through that of the space.
    const Camera* const camera = canvasCamera(place.object());
    const Vec2 screen = xy(camera ? camera->worldToScreen(place.position()) : place.position());
    return screenToLocal(space, screen, canvasCamera(space.object()));
}

void AlignToCamera::describe(TypeDescription<AlignToCamera>& type) {
    type.name("AlignToCamera")
        .base<Component>()
        .field("AlignToCam", &AlignToCamera::AlignToCam)
        .field("cameraTransform", &AlignToCamera::cameraTransform);
}

void AlignToCamera::onLate() {
    if (!cameraTransform) return;
    // The first way copies the camera's direction, so elements side by side stay parallel. The
    // second turns to the camera's position, so the angle depends on where the element stands.
    AlignToCam ? transform().setForward(cameraTransform->forward()) : transform().lookAt(cameraTransform->position());
}

void AlignToTarget::describe(TypeDescription<AlignToTarget>& type) {
    type.name("AlignToTarget").base<Component>().field("targetTransform", &AlignToTarget::targetTransform);
}

void AlignToTarget::onLate() {
    if (targetTransform) transform().lookAt(targetTransform->position());
}

// ---- anchors ----

void AnchorSetter::describe(TypeDescription<AnchorSetter>& type) {
    type.base<Component>()
        .field("min", &AnchorSetter::min)
        .field("max", &AnchorSetter::max)
        .field("left", &AnchorSetter::left)
        .field("right", &AnchorSetter::right)
        .field("top", &AnchorSetter::top)
        .field("bottom", &AnchorSetter::bottom);
}

// The upper right offset comes from the caller, while left and bottom are used as they are; right
// and top play no part in here. Values that already match are not written again.
void AnchorSetter::apply(Vec2 offsetMax) {
    RectTransform& rect = object().addComponent<RectTransform>();
    if (!equal(rect.anchorMin(), min)) rect.setAnchorMin(min);
    if (!equal(rect.anchorMax(), max)) rect.setAnchorMax(max);
    if (!equal(rect.offsetMin(), {left, bottom})) rect.setOffsetMin({left, bottom});
    if (!equal(rect.offsetMax(), offsetMax)) rect.setOffsetMax(offsetMax);
}

void AnchorOnAwake::describe(TypeDescription<AnchorOnAwake>& type) { type.name("AnchorOnAwake").base<AnchorSetter>(); }

void AnchorOnEnable::describe(TypeDescription<AnchorOnEnable>& type) {
    type.name("AnchorOnEnable").base<AnchorSetter>();
}

// The new anchors are stored and then applied by the same path as on being enabled, so they also
// hold for later enablings.
void AnchorOnEnable::UpdateAnchoring(float minX, float minY, float maxX, float maxY) {
    min = {minX, minY};
    max = {maxX, maxY};
    onEnabled();
}

// The order is left, right, top, bottom, unlike the x and y pairs of the anchors.
void AnchorOnEnable::UpdatePadding(float toLeft, float toRight, float toTop, float toBottom) {
    left = toLeft;
    right = toRight;
    top = toTop;
    bottom = toBottom;
    onEnabled();
}

// ---- pointers ----

void RectPointer::describe(TypeDescription<RectPointer>& type) {
    type.base<Component>()
        .field("targetRect", &RectPointer::targetRect)
        .field("pointerRect", &RectPointer::pointerRect)
        .field("stretch", &RectPointer::stretch)
        .field("padding", &RectPointer::padding);
}

void RectPointer::onWake() {
    if (!pointerRect) pointerRect = rectOf(object());
}

// The pointer must be set, which both callers check first. It points along its own up axis, so its
// height is the length: a distance of 120 with a padding of 20 gives 100.
void RectPointer::stretchOver(float distance) const {
    if (stretch) pointerRect->setSize(Axis::vertical, distance - static_cast<float>(padding));
}

void RectLookAtTarget::describe(TypeDescription<RectLookAtTarget>& type) {
    type.name("RectLookAtTarget").base<RectPointer>().field("lookAt", &RectLookAtTarget::lookAt);
}

void RectLookAtTarget::onLate() {
    if (!lookAt || !targetRect || !pointerRect) return;
    // The turn is given to this component's own transform, while the length goes to pointerRect,
    // which may be another one.
    transform().setUp(targetRect->position() - transform().position());
    // Anchored positions count from each rectangle's own anchors, so this length fits when both
    // have the same parent and anchors.
    stretchOver(distance(targetRect->anchoredPosition(), pointerRect->anchoredPosition()));
}

void RectLookAtWorldPosition::describe(TypeDescription<RectLookAtWorldPosition>& type) {
    type.name("RectLookAtWorldPosition")
        .base<RectPointer>()
        .field("updateRate", &RectLookAtWorldPosition::updateRate)
        .operation("UpdateNow", &RectLookAtWorldPosition::UpdateNow);
}

void RectLookAtWorldPosition::onEnabled() {
    // The first update comes without delay. updateRate is the step between calls, so a larger
    // value means fewer updates.
    invokeRepeating(0, updateRate, [this] { UpdateNow(); });
}

void RectLookAtWorldPosition::UpdateNow() {
    if (!targetRect || !pointerRect) return;
    const Vec3 way = targetRect->position() - pointerRect->position();
    // The angle from atan2 counts from the x axis, but an unturned pointer points up, hence the
    // 90. A target straight above gives 90 - 90 = 0, and one to the right gives -90.
    pointerRect->setLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * radiansToDegrees - 90});
    // Seen in the pointer's own coordinates, the target's distance from the pivot is the length of
    // its position, in the units that the height is set in. If the target can't be placed, the
    // pointer turns but keeps its length.
    if (const auto target = seenIn(*pointerRect, *targetRect)) stretchOver(length(*target));
}

// ---- overlaps and followers ----

void RectOverlapTarget::describe(TypeDescription<RectOverlapTarget>& type) {
    type.name("RectOverlapTarget").base<Component>();
}

void RectOverlapEvent::describe(TypeDescription<RectOverlapEvent>& type) {
    type.name("RectOverlapEvent")
        .base<Component>()
        .field("targetRect", &RectOverlapEvent::targetRect)
        .field("toggle", &RectOverlapEvent::toggle)
        .field("onOverlapTrue", &RectOverlapEvent::onOverlapTrue)
        .field("onOverlapFalse", &RectOverlapEvent::onOverlapFalse);
}

void RectOverlapEvent::onWake() {
    // A marker among the parents replaces a targetRect that was set by hand; without one, the set
    // rectangle stays.
    if (const auto* const target = getComponentInParent<RectOverlapTarget>()) targetRect = &rectOf(*target);
    onFrame();
}

void RectOverlapEvent::onFrame() {
    if (!targetRect) return;
    // The result is passed on in each frame, not only when it changes, so listeners have to bear
    // being called again and again. The first call already comes on waking.
    const bool overlaps = GetWorldRect(rectOf(*this)).overlaps(GetWorldRect(*targetRect));
    if (toggle) toggle->setIsOn(overlaps);
    (overlaps ? onOverlapTrue : onOverlapFalse).raise();
}

void MatchRectPosition::describe(TypeDescription<MatchRectPosition>& type) {
    type.name("MatchRectPosition")
        .base<Component>()
        .field("leaderRect", &MatchRectPosition::leaderRect)
        .field("followerRects", &MatchRectPosition::followerRects)
        .operation("SetLeaderRect", &MatchRectPosition::SetLeaderRect)
        .operation("SetFollowerRectsActive", &MatchRectPosition::SetFollowerRectsActive);
}

// This only shows or hides the followers. Hidden ones are still moved and sized in onFrame.
void MatchRectPosition::SetFollowerRectsActive(bool state) {
    for (const auto& follower : followerRects)
        if (follower) follower->object().setActive(state);
}

void MatchRectPosition::onFrame() {
    if (!leaderRect) return;
    for (const auto& follower : followerRects) {
        const RectTransform* const parent = follower ? parentRectOf(follower->object()) : nullptr;
        // The leader's pivot is expressed in the coordinates of the follower's parent, which are
        // those of the follower's local position. The follower's pivot lands on it, so the two
        // cover each other only if their pivots are alike.
        const std::optional<Vec2> place = parent ? seenIn(*parent, *leaderRect) : std::nullopt;
        if (!place) continue;
        // The margin of 0.01 keeps rounding on the way over the screen from moving the follower in
        // each frame.
        if (distance(*place, xy(follower->localPosition())) > 0.01f) follower->setLocalPosition(withZ(*place, 0));
        if (follower->rect().size() == leaderRect->rect().size()) continue;
        // The size is copied as a number, without conversion between canvases of different scale.
        for (const Axis axis : {Axis::horizontal, Axis::vertical}) follower->setSize(axis, lengthOf(*leaderRect, axis));
    }
}

// The events are described as onPointerDown and the like, while the members have shorter names,
// since the class has methods called onPointerDown and onPointerClick.
void SnapToPointerLocation::describe(TypeDescription<SnapToPointerLocation>& type) {
    type.name("SnapToPointerLocation")
        .base<Component>()
        .field("disableOnClick", &SnapToPointerLocation::disableOnClick)
        .field("targetTransform", &SnapToPointerLocation::targetTransform)
        .field("onPointerDown", &SnapToPointerLocation::pointerDown)
        .field("onPointerUp", &SnapToPointerLocation::pointerUp)
        .field("onPointerClick", &SnapToPointerLocation::pointerClick);
}

void SnapToPointerLocation::onPointerDown(PointerEvent& event) {
    if (!targetTransform) return;
    // The move comes before the event, so listeners find the target already in its new place.
    // Without a target neither happens.
    targetTransform->setPosition(event.worldPosition);
    pointerDown.raise();
}

void SnapToPointerLocation::onPointerClick(PointerEvent&) {
    pointerClick.raise();
    // This turns off the component, not the target, and only after the listeners have heard the
    // click.
    if (disableOnClick) setEnabled(false);
}

void OpposeParentZRotation::describe(TypeDescription<OpposeParentZRotation>& type) {
    type.name("OpposeParentZRotation")
        .base<Component>()
        .field("parentRect", &OpposeParentZRotation::parentRect)
        .field("childRect", &OpposeParentZRotation::childRect);
}

void OpposeParentZRotation::onFirstFrame() {
    // These are the child's angles in the world, and x and y are taken from here for good.
    if (childRect) followerRotation = childRect->eulerAngles();
}

void OpposeParentZRotation::onFrame() {
    if (!parentRect || !childRect) return;
    const Vec3 rotation = parentRect->eulerAngles();
    // When the parent turns to 30 degrees about z, it would carry the child along; setting the
    // child's world angle to 0 keeps it upright. Nothing is written while the parent's angles stay
    // the same.
    if (!equal(std::exchange(previousParentRotation, rotation), rotation))
        childRect->setEulerAngles(withZ(xy(followerRotation), 0));
}

void RectSizeToParticleSystem::describe(TypeDescription<RectSizeToParticleSystem>& type) {
    type.name("RectSizeToParticleSystem")
        .base<Component>()
        .field("rectTransform", &RectSizeToParticleSystem::rectTransform)
        .field("particles", &RectSizeToParticleSystem::particles)
        .field("runConstantly", &RectSizeToParticleSystem::runConstantly)
        .operation("SetEmitterShapeSize", &RectSizeToParticleSystem::SetEmitterShapeSize);
}

void RectSizeToParticleSystem::onEnabled() {
    if (!rectTransform) rectTransform = rectOf(object());
    if (!particles) particles = getComponent<ParticleSystem>();
    // The first measuring waits one frame, as a rectangle under a layout may not have its final
    // size while it is being enabled.
    DelayedActionDispatcher::startFrames(*this, [this] { SetEmitterShapeSize(); }, 1);
}

void RectSizeToParticleSystem::onFrame() {
    // previousSize is written by SetEmitterShapeSize, so one change of size leads to one update.
    if (runConstantly && rectTransform && !equal(rectTransform->rect().size(), previousSize)) SetEmitterShapeSize();
}

void RectSizeToParticleSystem::SetEmitterShapeSize() {
    if (!rectTransform || !particles) return;
    // The size is noted whatever the shape, so an emitter that is neither box nor circle does not
    // cause a new attempt in each frame.
    previousSize = rectTransform->rect().size();
    if (particles->shape.kind == EmissionKind::Box) particles->shape.size = withZ(previousSize, 1);
    // The circle goes by the width alone: a rectangle of 200 by 100 gives a radius of 100.
    if (particles->shape.kind == EmissionKind::Circle) particles->shape.radius = previousSize.x / 2;
}
