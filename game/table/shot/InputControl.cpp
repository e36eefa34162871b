/*
 * Moves an object over the cloth with the pointer by casting rays from the used camera onto the
 * table's collider. A press stores the distance from finger to object, drags add it to the new hit
 * point, and release and click go on to a subclass or the callback. init() must come first, since
 * rays and boundary need physicsManager.
 */
#include "game/table/shot/InputControl.h"

#include "engine/graphics/Camera.h"
#include "engine/queries/BoxCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/shot/InputOutput.h"

void InputControl::describe(TypeDescription<InputControl>& type) { type.name("InputControl").base<Component>(); }

void InputControl::init(PhysicsManager& manager, float radius, bool allowDragging,
                        std::function<void(Object&)> onClick) {
    physicsManager = &manager;
    objectRadius = yOffsetFromTable = radius;
    isDraggable = allowDragging;
    mouseClickCb = std::move(onClick);
}

std::optional<Vec3> InputControl::onTable(const Ray& ray) const {
    const Hit hit = physicsManager->tableCollider().rayCast(ray);
    return hit ? std::optional(hit.point) : std::nullopt;
}
std::optional<Vec3> InputControl::onTable(const PointerEvent& event) const {
    const Camera* const camera = InputOutput::usedCamera();
    return camera ? onTable(camera->screenRay(event.position)) : std::nullopt;
}

void InputControl::onPointerDown(PointerEvent& event) {
    if (!canBeDragged()) return;
    // The object's point is found by a ray straight down from it, so both points lie on the table.
    // Without the offset the object would jump to the finger's point at the first drag.
    const auto finger = onTable(event), object = onTable({inputObjectTransform().position(), -Vec3::up()});
    if (finger && object) offset = *object - *finger;
}

void InputControl::onDrag(PointerEvent& event) {
    const auto finger = canBeDragged() ? onTable(event) : std::nullopt;
    // A place outside is skipped, not clamped: the object waits at its last valid place until the
    // finger is back inside.
    if (!finger || !isInsideBoundary(*finger + offset, objectRadius)) return;
    inputObjectTransform().setPosition(*finger + offset + Vec3::up() * yOffsetFromTable);
    onUpdatingPosition();
}

void InputControl::onPointerUp(PointerEvent&) {
    if (canBeDragged()) onDropped();
}

void InputControl::onPointerClick(PointerEvent&) {
    if (isDraggable && mouseClickCb) mouseClickCb(object());
}

bool InputControl::isInsideBoundary(Vec3 position, float radius) const {
    return Geometry::circleInCube(position, radius, physicsManager->clothSpace());
}
