/*
 * Sets the circle's size in world units by taking it off its parent for a moment, so that no
 * parent's scale is multiplied into it.
 */
#include "game/table/shot/CircleMovementAreaHighLight.h"

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

void CircleMovementAreaHighLight::describe(TypeDescription<CircleMovementAreaHighLight>& type) {
    type.name("CircleMovementAreaHighLight").base<Component>();
}

void CircleMovementAreaHighLight::setRadius(float radius) {
    Object* const parent = object().parent();
    object().setParent(nullptr);
    transform().setLocalScale(Vec3::one() * radius);
    object().setParent(parent);
}
