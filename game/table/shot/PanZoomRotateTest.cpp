/*
 * Adds the input component on waking, gives it this object's camera, and applies its readings in
 * the late step.
 */
#include "game/table/shot/PanZoomRotateTest.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/shot/InputPanZoomRotate.h"

void PanZoomRotateTest::describe(TypeDescription<PanZoomRotateTest>& type) {
    type.name("PanZoomRotateTest").base<Component>();
}

void PanZoomRotateTest::onWake() {
    input = &object().addComponent<InputPanZoomRotate>();
    input->cameraContext = getComponent<Camera>();
}

void PanZoomRotateTest::onLate() {
    transform().setRotation(transform().rotation() * euler({0, 0, -input->rotationDelta}));
    // The pan is a whole position, while rotation and zoom are changes added to the current
    // values.
    if (input->panPosition) transform().setPosition(*input->panPosition);
    float& fieldOfView = input->cameraContext->fieldOfView;
    // From 60, a zoomDelta of 5 gives 55; 70 stops at 10.
    fieldOfView = std::clamp(fieldOfView - input->zoomDelta, 10.f, 100.f);
}
