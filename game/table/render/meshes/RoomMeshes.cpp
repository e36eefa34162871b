#include "game/table/render/meshes/RoomMeshes.h"

#include "game/table/render/meshes/MeshBuilder.h"

namespace {

constexpr float halfX = 4, halfZ = 3, low = floorHeight, high = 2.2f;

}  // namespace

std::shared_ptr<Mesh> floorMesh() {
    MeshBuilder builder;
    builder.quad({{-halfX, 0, -halfZ}, {0, 0}}, {{-halfX, 0, halfZ}, {0, 1}}, {{halfX, 0, halfZ}, {1, 1}},
                 {{halfX, 0, -halfZ}, {1, 0}});
    return builder.build("Floor");
}

std::shared_ptr<Mesh> wallMesh() {
    const Vec3 corners[] = {{-halfX, 0, -halfZ}, {-halfX, 0, halfZ}, {halfX, 0, halfZ}, {halfX, 0, -halfZ}};
    MeshBuilder builder;
    for (int i = 0; i < 4; ++i) {
        const Vec3 left = corners[i], right = corners[(i + 1) % 4];
        const auto at = [](Vec3 corner, float height, Vec2 uv) {
            return MeshBuilder::Corner{{corner.x, height, corner.z}, uv};
        };
        builder.quad(at(left, low, {0, 0}), at(left, high, {0, 1}), at(right, high, {1, 1}), at(right, low, {1, 0}));
    }
    return builder.build("Walls");
}

std::shared_ptr<Mesh> ceilingMesh() {
    constexpr Vec2 topOfWall{0.5f, 0.99f};  // whose colour it has
    MeshBuilder builder;
    builder.quad({{-halfX, high, -halfZ}, topOfWall}, {{halfX, high, -halfZ}, topOfWall},
                 {{halfX, high, halfZ}, topOfWall}, {{-halfX, high, halfZ}, topOfWall});
    return builder.build("Ceiling");
}
