// The pieces of a pool table, made from its plan. The cloth lies at height 0 and the table's middle at the origin;
// pocket pieces stand at their pocket's centre and face the table.
#pragma once
#include <memory>
#include <vector>

#include "engine/graphics/Mesh.h"
#include "engine/math/Vec.h"
#include "game/table/render/meshes/TableShape.h"

std::shared_ptr<Mesh> clothMesh(const TableShape& shape);
// Where the rack and the cue ball stand, and the chalk around them.
std::shared_ptr<Mesh> markMesh(const TableShape& shape);
std::shared_ptr<Mesh> cushionMesh(const TableShape& shape);
std::shared_ptr<Mesh> frameMesh(const TableShape& shape);
std::shared_ptr<Mesh> legMesh(const TableShape& shape);
std::vector<Vec2> sightPlaces(const TableShape& shape);
std::shared_ptr<Mesh> sightMesh(const TableShape& shape);
std::shared_ptr<Mesh> sightGlowMesh(const TableShape& shape);  // of one, at the origin
// A line of another material along the top of the frame and along its side; metal over its upper edge.
std::shared_ptr<Mesh> inlayMesh(const TableShape& shape);
std::shared_ptr<Mesh> frameTrimMesh(const TableShape& shape);
std::shared_ptr<Mesh> tableShadowMesh(const TableShape& shape);  // on the floor
// The leather around a pocket, and the hole below it.
std::shared_ptr<Mesh> pocketMesh(const TableShape& shape, bool side);
std::shared_ptr<Mesh> dropMesh(const TableShape& shape, bool side);
std::shared_ptr<Mesh> pocketTrimMesh(const TableShape& shape, bool side);  // metal around the leather
