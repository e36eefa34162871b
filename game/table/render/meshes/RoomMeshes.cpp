/*
 * Builds the few large quads of a room and a small bird out of the shared MeshBuilder. The walls
 * and the ceiling have their heights measured from the cloth, while the floor lies at 0 and meets
 * the walls only once it is lowered to `floorHeight`.
 */
#include "game/table/render/meshes/RoomMeshes.h"

#include "game/table/render/meshes/MeshBuilder.h"

namespace {

// Half sizes across, but true heights: the walls are 2.2 + 0.8 = 3 m high.
constexpr float halfX = 4, halfZ = 3, low = floorHeight, high = 2.2f;

}  // namespace

std::shared_ptr<Mesh> floorMesh() {
    MeshBuilder builder;
    builder.quad({{-halfX, 0, -halfZ}, {0, 0}}, {{-halfX, 0, halfZ}, {0, 1}}, {{halfX, 0, halfZ}, {1, 1}},
                 {{halfX, 0, -halfZ}, {1, 0}});
    return builder.build("Floor");
}

std::shared_ptr<Mesh> wallMesh() {
    // Clockwise from above, so each wall runs from left to right for a viewer inside and shows its
    // front there. Each wall holds the whole picture once, over 6 m or 8 m.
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
    // The other way round than the floor, to be seen from below.
    builder.quad({{-halfX, high, -halfZ}, topOfWall}, {{halfX, high, -halfZ}, topOfWall},
                 {{halfX, high, halfZ}, topOfWall}, {{-halfX, high, halfZ}, topOfWall});
    return builder.build("Ceiling");
}

std::shared_ptr<Mesh> gullMesh() {
    struct Place {
        float out, top, bottom;
    };
    // Distance from the body, then the upper and lower edge of the wing. Both wings start from the
    // same line in the middle, so no gap shows.
    constexpr Place wing[] = {{0, 0, -0.02f},
                              {0.03f, 0.022f, 0.004f},
                              {0.065f, 0.03f, 0.015f},
                              {0.11f, 0.018f, 0.008f},
                              {0.16f, -0.006f, -0.006f}};
    MeshBuilder builder;
    for (const float side : {-1.0f, 1.0f})
        for (std::size_t i = 1; i < std::size(wing); ++i) {
            const Place &in = wing[i - 1], &out = wing[i];
            builder.quad({{side * in.out, in.top, 0}}, {{side * out.out, out.top, 0}},
                         {{side * out.out, out.bottom, 0}}, {{side * in.out, in.bottom, 0}});
        }
    return builder.build("Gull");
}
