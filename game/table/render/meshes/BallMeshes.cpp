/*
 * Both meshes have vertices of size one, a flat circle and a flat square, whatever the radius. The
 * radius goes into the bounds alone, so they must be kept in step with what the shaders draw.
 */
#include "game/table/render/meshes/BallMeshes.h"

#include <cmath>

#include "engine/math/Numbers.h"

std::shared_ptr<Mesh> ballMesh(float radius) {
    constexpr std::uint32_t corners = 64;
    auto mesh = std::make_shared<Mesh>("Ball");
    // The 64 corners take 62 triangles: the doubling steps below add 32, 16, 8, 4 and 2 of them.
    for (std::uint32_t i = 0; i < corners; ++i) {
        const float angle = -static_cast<float>(i) / corners * 2 * pi;
        mesh->vertices.push_back({std::cos(angle), std::sin(angle), 0});
    }
    // The middle first, then ever thinner triangles towards the edge: fewer pixels are drawn in vain.
    for (std::uint32_t step = 1; step * 2 < corners; step *= 2)
        for (std::uint32_t i = 0; i + step < corners; i += 2 * step)
            mesh->triangles().insert(mesh->triangles().end(), {i, i + step, (i + 2 * step) % corners});
    mesh->apply();
    mesh->setBounds({{}, Vec3::one() * radius});
    return mesh;
}

std::shared_ptr<Mesh> ballShadowMesh(float radius) {
    auto mesh = std::make_shared<Mesh>("Ball shadow");
    mesh->vertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
    mesh->triangles() = {0, 1, 2, 0, 2, 3};
    mesh->apply();
    mesh->setBounds({{}, Vec3::one() * (6 * radius)});
    return mesh;
}
