/*
 * Assembles a table or a room at once from generated meshes and materials loaded by name. The
 * pieces become children of one object, and the pockets are then moved and turned into place.
 * Building a table also overwrites the global cloth size and colour, so the table built last sets
 * them.
 */
#include "game/table/render/BuildTable.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Transform.h"
#include "game/table/render/meshes/RoomMeshes.h"
#include "game/table/render/meshes/TableMeshes.h"

namespace {

Object& show(std::shared_ptr<Mesh> mesh, const std::string& material, Object* parent) {
    // The name has to be read before the mesh is moved into the renderer.
    Object& piece = *createObject(mesh->name, parent);
    auto& renderer = piece.addComponent<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.setSharedMaterial(resources().load<Material>("materials/table/" + material));
    return piece;
}

}  // namespace

Object& buildRoom(Object* parent) {
    Object& room = *createObject("Room", parent);
    show(floorMesh(), "floor", &room);
    show(wallMesh(), "wall", &room);
    return room;
}

Object& buildTable(int feet, const TableLook& look, Object* parent) {
    const TableShape& shape = TableShape::ofSize(feet);
    Object& table = *createObject("Table", parent);
    show(clothMesh(shape), look.cloth, &table);
    show(cushionMesh(shape), look.cloth, &table);
    show(frameMesh(shape), look.wood, &table);
    show(legMesh(shape), look.wood, &table);
    show(sightMesh(shape), look.sights, &table);
    // Turns about the vertical axis, in the order of `shape.pockets`; both are read with the same
    // index.
    constexpr float yaw[] = {135, 180, 225, -45, 0, 45};
    for (const bool side : {false, true}) {
        // Made once for each kind of pocket; the pockets of a kind share the mesh and differ only
        // in their transforms.
        const auto leather = pocketMesh(shape, side), drop = dropMesh(shape, side);
        for (int pocket = 0; pocket < 6; ++pocket) {
            if (TableShape::isSide(pocket) != side) continue;
            const Vec2 place = shape.pockets[static_cast<std::size_t>(pocket)];
            for (Object* piece : {&show(leather, look.leather, &table), &show(drop, "drop", &table)}) {
                piece->transform().setLocalPosition({place.x, 0, place.y});
                piece->transform().setLocalEulerAngles({0, yaw[pocket], 0});
            }
        }
    }
    // The same half lengths that the cloth is built from, not its full length and width.
    globalProperties().setVector(propertyId("_ClothSize"), {shape.cloth.x, shape.cloth.y, 0, 0});
    const auto cloth = resources().load<Material>("materials/table/" + look.cloth);
    globalProperties().setColor(propertyId("_ClothColor"), cloth->getColor(propertyId("_Color")));
    return table;
}
