// Triangles that renderers draw. Everything can be read and replaced at run time; call `apply` after a change.
// Triangles that show their front run clockwise.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/GpuObject.h"
#include "engine/graphics/Version.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/types/Described.h"

class Mesh {
public:
    explicit Mesh(std::string name = {}) : name(std::move(name)) {}
    Mesh(const Mesh& other);
    Mesh& operator=(const Mesh& other);

    static void describe(TypeDescription<Mesh>& type);

    std::string name;
    std::vector<Vec3> vertices;
    // One entry for each vertex, or none at all.
    std::vector<Vec3> normals;
    std::vector<Vec4> tangents;
    std::vector<Color32> colors;
    std::array<std::vector<Vec2>, 4> uvs;
    // Three indices a triangle. A mesh of several parts has a list, and a material of its renderer, for each.
    std::vector<std::vector<std::uint32_t>> parts = std::vector<std::vector<std::uint32_t>>(1);

    std::vector<std::uint32_t>& triangles() { return parts[0]; }
    const std::vector<std::uint32_t>& triangles() const { return parts[0]; }
    const Bounds& bounds() const { return box; }
    // For shaders that move vertices; until the next `apply`.
    void setBounds(const Bounds& bounds) { box = bounds; }

    // Makes the changes count: bounds, and what is drawn. Triangles with an index beyond the vertices are dropped.
    void apply();
    // The same when nothing outside of these boxes looks different: they spare drawing the rest anew.
    void apply(std::vector<Bounds> changedParts);
    const std::vector<Bounds>* changesSince(unsigned version) const;  // none: anything may have changed
    void recomputeNormals();                                          // smooth where vertices are shared
    void clear();                                                     // counts from the next `apply`, too
    unsigned version() const { return content; }  // changes with what is drawn; no other mesh has it

    // For the drawing code: binds the vertices; needs a context.
    void bind() const;
    struct PartOnGpu {
        std::size_t offset = 0;  // in bytes
        int count = 0;
    };
    PartOnGpu partOnGpu(int part) const;
    bool hasShortIndices() const { return vertices.size() <= 0x10000; }

private:
    void upload() const;
    void uploadVertices() const;
    void uploadIndices() const;

    Bounds box;
    mutable GpuObject vertexArray, vertexBuffer, indexBuffer;
    mutable std::vector<PartOnGpu> partsOnGpu;
    unsigned content = nextVersion(), contentBefore = 0;
    std::vector<Bounds> changed;  // since then
    mutable unsigned uploaded = 0;
};

// Where vertex data arrives in shaders.
namespace attribute {
constexpr unsigned position = 0, normal = 1, tangent = 2, color = 3, uv01 = 4, uv23 = 5;
constexpr unsigned objectRow = 6;  // three rows of the object's matrix
constexpr unsigned instanced = 9;  // values that differ between instances, up to 7
constexpr unsigned mostInstanced = 7;
}  // namespace attribute
