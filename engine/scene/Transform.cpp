/*
 * Keeps the local pose as the source and works out the world pose when somebody asks. Setters
 * write the local pose and mark the world pose out of date here and below; update() brings it up
 * to date, ancestors first. Setters of world values convert to local ones and then put the given
 * value into the stored world pose, because working it out again would round it differently.
 */
#include "engine/scene/Transform.h"

#include "engine/scene/SceneChanges.h"
#include "engine/types/TypeDescription.h"

namespace {
// Division that leaves flat scales flat instead of making them infinite.
float unscale(float value, float scale) { return scale == 0 ? 0 : value / scale; }
Vec3 unscale(Vec3 value, Vec3 scale) {
    return {unscale(value.x, scale.x), unscale(value.y, scale.y), unscale(value.z, scale.z)};
}
}  // namespace

void Transform::describe(TypeDescription<Transform>& type) {
    type.name("Transform")
        .base<Component>()
        .property("position", &Transform::localPosition, &Transform::setLocalPosition)
        .property("rotation", &Transform::localEulerAngles, &Transform::setLocalEulerAngles)
        .property("scale", &Transform::localScale, &Transform::setLocalScale);
}

Transform* Transform::parentTransform() const {
    Object* const parent = object().parent();
    return parent ? &parent->transform() : nullptr;
}

// Ancestors are brought up to date first, so a known pose has known poses above it. changed()
// relies on this when it leaves out children that are unknown.
void Transform::update() const {
    if (isWorldKnown) return;
    isWorldKnown = true;
    if (const Transform* const parent = parentTransform()) {
        parent->update();
        world.position = parent->toWorldPoint(local.position);
        world.rotation = parent->world.rotation * local.rotation;
        world.scale = ::scale(parent->world.scale, local.scale);
    } else {
        world = local;
    }
}

void Transform::changed() {
    ++sceneChanges.transforms;
    ++changes;
    isWorldKnown = false;
    for (int i = 0; i < object().childCount(); ++i) {
        Transform& child = object().child(i)->transform();
        // what was never asked for since the last change can hold nothing that is out of date, nor can its children
        if (child.isWorldKnown) child.changed();
    }
}

// The old pose has to be saved before changed() and is put back over the recomputed one. The
// children are still out of date, as they do move. If the pose wasn't known, there are no bits to
// keep.
void Transform::changedInPlace(bool isTurned) {
    const bool wasKnown = isWorldKnown;
    const Pose before = world;
    changed();
    if (!wasKnown) return;
    update();
    world.position = before.position;
    if (!isTurned) world.rotation = before.rotation;
}

Vec3 Transform::position() const { return update(), world.position; }
Quat Transform::rotation() const { return update(), world.rotation; }
Vec3 Transform::worldScale() const { return update(), world.scale; }

void Transform::setPosition(Vec3 position) {
    // Rotation and scale must be known before they are saved, as they are put back with the new
    // position.
    update();
    const Pose known = world;
    const Transform* const parent = parentTransform();
    setLocalPosition(parent ? parent->toLocalPoint(position) : position);
    // Has to follow the local setter, whose changed() marks the pose as unknown.
    world = known;
    world.position = position;
    isWorldKnown = true;
}

void Transform::setRotation(Quat rotation) {
    update();
    const Pose known = world;
    const Quat turned = normalize(rotation);
    const Transform* const parent = parentTransform();
    setLocalRotation(parent ? inverse(parent->rotation()) * turned : turned);
    world = known;
    world.rotation = turned;
    isWorldKnown = true;
}

void Transform::setLocalPosition(Vec3 position) {
    local.position = position;
    changed();
}

void Transform::setLocalRotation(Quat rotation) {
    local.rotation = normalize(rotation);
    changedInPlace(true);
}

void Transform::setLocalScale(Vec3 scale) {
    local.scale = scale;
    changedInPlace(false);
}

void Transform::reset() {
    setLocalPosition({});
    setLocalRotation({});
    setLocalScale(Vec3::one());
}

void Transform::lookAt(Vec3 point, Vec3 up) { setRotation(lookRotation(point - position(), up)); }

void Transform::rotate(Vec3 degrees, Space space) {
    // Multiplied on the right the turn is about the object's own axes, on the left about those of
    // the world.
    if (space == Space::local)
        setLocalRotation(local.rotation * euler(degrees));
    else
        setRotation(euler(degrees) * rotation());
}

Vec3 Transform::toWorldPoint(Vec3 point) const {
    update();
    return world.position + world.rotation * ::scale(world.scale, point);
}

// Undoes toWorldPoint in reverse order: move, turn, scale. Unturned at the origin with scale (2,
// 0, 1), the point (4, 3, 1) gives (2, 0, 1), as the flat axis yields 0.
Vec3 Transform::toLocalPoint(Vec3 point) const {
    update();
    return unscale(inverse(world.rotation) * (point - world.position), world.scale);
}

// `worldBefore` must be taken before the parent changes. Position comes last: setPosition keeps
// the rotation that setRotation has just stored.
void Transform::moved(bool keepWorldPose, const Pose& worldBefore) {
    parentChanged();
    if (!keepWorldPose) return changed();
    const Transform* const parent = parentTransform();
    setLocalScale(parent ? unscale(worldBefore.scale, parent->worldScale()) : worldBefore.scale);
    setRotation(worldBefore.rotation);
    setPosition(worldBefore.position);
}
