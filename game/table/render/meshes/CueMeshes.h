// A cue of 1.47 m with its tip at the origin and its butt ahead. Its picture runs from the tip to the butt.
#pragma once
#include <memory>

#include "engine/graphics/Mesh.h"

std::shared_ptr<Mesh> cueMesh();
// Its shader lays it between the two ends of the cue.
std::shared_ptr<Mesh> cueShadowMesh();
