// A room around the table, seen from inside: 8 m by 6 m, its floor 0.8 m below the cloth.
#pragma once
#include <memory>

#include "engine/graphics/Mesh.h"

std::shared_ptr<Mesh> floorMesh();
std::shared_ptr<Mesh> wallMesh();
