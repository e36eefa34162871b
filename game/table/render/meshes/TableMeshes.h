// The pieces of a pool table, made from its plan. The cloth lies at height 0 and the table's middle at the origin;
// pocket pieces stand at their pocket's centre and face the table.
#pragma once
#include <memory>

#include "engine/graphics/Mesh.h"
#include "game/table/render/meshes/TableShape.h"

std::shared_ptr<Mesh> clothMesh(const TableShape& shape);
// Where the rack and the cue ball stand, and the chalk around them.
std::shared_ptr<Mesh> markMesh(const TableShape& shape);
std::shared_ptr<Mesh> cushionMesh(const TableShape& shape);
std::shared_ptr<Mesh> frameMesh(const TableShape& shape);
std::shared_ptr<Mesh> legMesh(const TableShape& shape);
std::shared_ptr<Mesh> sightMesh(const TableShape& shape);
// The leather around a pocket, and the hole below it.
std::shared_ptr<Mesh> pocketMesh(const TableShape& shape, bool side);
std::shared_ptr<Mesh> dropMesh(const TableShape& shape, bool side);
