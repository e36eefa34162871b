// The described fields of the scene's own components.
#include "engine/base/TypeDescription.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneTypes.h"

void Component::describe(TypeDescription<Component>& type) {
    type.name("Component").property("enabled", &Component::enabled, &Component::setEnabled);
}

void Transform::describe(TypeDescription<Transform>& type) {
    type.name("Transform")
        .base<Component>()
        .property("position", &Transform::localPosition, &Transform::setLocalPosition)
        .property("rotation", &Transform::localEulerAngles, &Transform::setLocalEulerAngles)
        .property("scale", &Transform::localScale, &Transform::setLocalScale);
}

void RectTransform::describe(TypeDescription<RectTransform>& type) {
    type.name("RectTransform")
        .base<Transform>()
        .property("anchorMin", &RectTransform::anchorMin, &RectTransform::setAnchorMin)
        .property("anchorMax", &RectTransform::anchorMax, &RectTransform::setAnchorMax)
        .property("pivot", &RectTransform::pivot, &RectTransform::setPivot)
        .property("anchoredPosition", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition)
        .property("size", &RectTransform::sizeDelta, &RectTransform::setSizeDelta)
        .property("offsetMin", &RectTransform::offsetMin, &RectTransform::setOffsetMin)
        .property("offsetMax", &RectTransform::offsetMax, &RectTransform::setOffsetMax);
}

void registerSceneTypes() { registerTypes<Transform, RectTransform>(); }
