/*
 * Builds plain meshes in code and hands them to the MeshRenderer on the same object once the
 * template has loaded. Square, strip and column are bands that bandOf makes from pairs of points;
 * the two ball shapes come from shared functions at the table's ball radius. Objects of one shape
 * share one mesh, so a change to it shows on all of them.
 */
#include "game/table/effects/MarkerMesh.h"

#include <cmath>
#include <map>

#include "engine/base/PerRun.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/meshes/BallMeshes.h"

void describe(EnumDescription<MarkerMesh::Shape>& type) {
    type.value("square", MarkerMesh::Shape::square)
        .value("strip", MarkerMesh::Shape::strip)
        .value("column", MarkerMesh::Shape::column)
        .value("ball", MarkerMesh::Shape::ball)
        .value("ballShadow", MarkerMesh::Shape::ballShadow);
}
void MarkerMesh::describe(TypeDescription<MarkerMesh>& type) {
    type.name("MarkerMesh").base<Component>().field("shape", &MarkerMesh::shape);
}

namespace {

// Rows of two vertices each, joined to a band.
std::shared_ptr<Mesh> bandOf(const char* name, const std::vector<std::pair<Vec3, Vec3>>& rows) {
    auto mesh = std::make_shared<Mesh>(name);
    for (std::uint32_t i = 0; i < rows.size(); ++i) {
        // Runs from 0 at the first row to 1 at the last and becomes u. It needs at least two rows,
        // as one would divide by zero.
        const float along = static_cast<float>(i) / static_cast<float>(rows.size() - 1);
        mesh->vertices.insert(mesh->vertices.end(), {rows[i].first, rows[i].second});
        mesh->uvs[0].insert(mesh->uvs[0].end(), {{along, 0}, {along, 1}});
        if (i == 0) continue;
        // Row i owns the vertices 2i and 2i + 1. Two triangles join it to the row before: for i =
        // 1 they are 0, 1, 2 and 2, 1, 3.
        const std::uint32_t at = 2 * i;
        mesh->triangles().insert(mesh->triangles().end(), {at - 2, at - 1, at, at, at - 1, at + 1});
    }
    mesh->apply();
    return mesh;
}

std::shared_ptr<Mesh> columnMesh() {
    constexpr int sides = 48;
    std::vector<std::pair<Vec3, Vec3>> rows;
    // One row more than there are sides: the last lies on the first but has u = 1 instead of 0, so
    // the texture goes round once and the band closes.
    for (int i = 0; i <= sides; ++i) {
        const float angle = 2 * pi * static_cast<float>(i) / sides;
        const Vec3 foot{std::cos(angle), std::sin(angle), 0};
        rows.emplace_back(foot, foot + Vec3::forward());
    }
    return bandOf("Marker column", rows);
}

std::shared_ptr<Mesh> squareMesh() {
    return bandOf("Marker square", {{{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}}, {{0.5f, 0, -0.5f}, {0.5f, 0, 0.5f}}});
}

std::shared_ptr<Mesh> make(MarkerMesh::Shape shape) {
    switch (shape) {
        case MarkerMesh::Shape::square:
            return squareMesh();
        case MarkerMesh::Shape::strip:
            return bandOf("Marker strip", {{{-0.5f, 0, 0}, {-0.5f, 0, 1}}, {{0.5f, 0, 0}, {0.5f, 0, 1}}});
        case MarkerMesh::Shape::column:
            return columnMesh();
        case MarkerMesh::Shape::ball:
            return ballMesh(TableBalls::radius);
        case MarkerMesh::Shape::ballShadow:
            return ballShadowMesh(TableBalls::radius);
    }
    // Reached only with a value outside the enum.
    return nullptr;
}

}  // namespace

void MarkerMesh::onTemplateLoaded() {
    static PerRun<std::map<Shape, std::shared_ptr<Mesh>>> known;
    // A reference into the map, so that a mesh made on the next line is kept for later objects of
    // this shape.
    std::shared_ptr<Mesh>& mesh = (*known)[shape];
    if (!mesh) mesh = make(shape);
    if (auto* const renderer = getComponent<MeshRenderer>()) renderer->mesh = mesh;
}
