/*
 * Turns a short table of distances and radii into a round cue by way of MeshBuilder, and writes
 * the two flat strips of its shadow straight into a mesh.
 */
#include "game/table/render/meshes/CueMeshes.h"

#include <cmath>

#include "engine/math/Numbers.h"
#include "game/table/render/meshes/MeshBuilder.h"

std::shared_ptr<Mesh> cueMesh() {
    constexpr int around = 14;
    constexpr float cueLength = 1.47f;
    // Distance from the tip and radius at that place, in metres.
    const Vec2 profile[] = {{0, 0.0005f},        {0.0012f, 0.0042f}, {0.0035f, 0.0062f}, {0.034f, 0.0065f},
                            {0.4f, 0.0078f},     {0.72f, 0.0104f},   {1.02f, 0.0132f},   {1.3f, 0.0147f},
                            {1.44f, 0.015f},     {1.4401f, 0.0138f}, {1.465f, 0.0134f},  {cueLength, 0.0115f},
                            {cueLength, 0.0005f}};
    std::vector<MeshBuilder::Ring> rings;
    for (const Vec2 step : profile) {
        MeshBuilder::Ring ring;
        // One point more than there are sides: the last lies on the first but has share 1 instead
        // of 0, so the picture doesn't run backwards over the last side. Hence the open loft.
        for (int i = 0; i <= around; ++i) {
            const float share = static_cast<float>(i) / around, angle = share * 2 * pi;
            ring.push_back({{std::cos(angle) * step.y, std::sin(angle) * step.y, step.x}, {step.x / cueLength, share}});
        }
        rings.push_back(std::move(ring));
    }
    MeshBuilder builder;
    builder.loft(rings, false);
    // Neighbouring sides differ by 360 / 14 = 25.7 degrees, less than the default crease of 40, so
    // the cue looks round.
    return builder.build("Cue");
}

std::shared_ptr<Mesh> cueShadowMesh() {
    auto mesh = std::make_shared<Mesh>("Cue shadow");
    for (const float height : {0.0f, 1.0f}) {  // on the cloth and on the rails
        const auto first = static_cast<std::uint32_t>(mesh->vertices.size());
        for (const Vec3 corner : {Vec3{-1, height, 0}, {-1, height, 1}, {1, height, 1}, {1, height, 0}})
            mesh->vertices.push_back(corner);
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh->triangles().push_back(first + corner);
    }
    mesh->apply();
    mesh->setBounds({{}, Vec3::one() * 2});
    return mesh;
}
