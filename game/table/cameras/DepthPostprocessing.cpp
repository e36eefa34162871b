/*
 * Switches on the depth texture of the Camera on its own object, once, at the first frame.
 */
#include "game/table/cameras/DepthPostprocessing.h"

#include "engine/graphics/Camera.h"
#include "engine/types/TypeDescription.h"

void DepthPostprocessing::describe(TypeDescription<DepthPostprocessing>& type) {
    type.name("DepthPostprocessing").base<Component>();
}

void DepthPostprocessing::onFirstFrame() { getComponent<Camera>()->depthTexture = true; }
