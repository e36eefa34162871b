// Balls and what they throw on the cloth. Their shaders work out the round surface and the shadow for every pixel, so
// few triangles do.
#pragma once
#include <memory>

#include "engine/graphics/Mesh.h"

// A disc that the ball shader turns to the viewer; `radius` is for its bounds only.
std::shared_ptr<Mesh> ballMesh(float radius);
std::shared_ptr<Mesh> ballShadowMesh(float radius);
