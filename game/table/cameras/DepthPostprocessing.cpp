#include "game/table/cameras/DepthPostprocessing.h"

#include "engine/graphics/Camera.h"

void DepthPostprocessing::onFirstFrame() { getComponent<Camera>()->depthTexture = true; }
