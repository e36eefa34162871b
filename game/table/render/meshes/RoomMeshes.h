// A room around the table, seen from inside: 8 m by 6 m. The floor comes out at height 0.
#pragma once
#include <memory>

#include "engine/graphics/Mesh.h"

constexpr float floorHeight = -0.8f;  // below the cloth

std::shared_ptr<Mesh> floorMesh();
std::shared_ptr<Mesh> wallMesh();
std::shared_ptr<Mesh> ceilingMesh();
// A silhouette that faces the viewer, 32 cm wide.
std::shared_ptr<Mesh> gullMesh();
