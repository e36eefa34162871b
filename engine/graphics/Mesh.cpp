/*
 * Keeps a mesh as plain arrays and brings them to the driver when they are needed. Whoever changes
 * the arrays calls apply, which checks the triangles, measures the box and gives the content a new
 * version; bind compares that with the uploaded version and sends everything again if they differ.
 * The offsets that partOnGpu returns come from the last upload, so bind goes first.
 */
#include "engine/graphics/Mesh.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/types/TypeDescription.h"

Mesh::Mesh(const Mesh& other) { *this = other; }

// The driver's objects stay behind, as each mesh owns its own; the new version makes the next bind
// upload the copied arrays.
Mesh& Mesh::operator=(const Mesh& other) {
    name = other.name;
    vertices = other.vertices;
    normals = other.normals;
    tangents = other.tangents;
    colors = other.colors;
    uvs = other.uvs;
    parts = other.parts;
    box = other.box;
    content = nextVersion();
    return *this;
}

// The plain apply must run first because it sets contentBefore to 0. If content was 7 before,
// changesSince(7) then returns these boxes, while a reader that last saw 5 gets null.
void Mesh::apply(std::vector<Bounds> changedParts) {
    const unsigned before = content;
    apply();
    contentBefore = before;
    changed = std::move(changedParts);
}

const std::vector<Bounds>* Mesh::changesSince(unsigned version) const {
    return version == contentBefore ? &changed : nullptr;
}

void Mesh::apply() {
    content = nextVersion();
    contentBefore = 0;
    box = {};
    if (!vertices.empty()) {
        Vec3 low = vertices[0], high = vertices[0];
        for (const Vec3 vertex : vertices) {
            low = min(low, vertex);
            high = max(high, vertex);
        }
        box = Bounds::fromMinMax(low, high);
    }
    if (parts.empty()) parts.resize(1);
    bool isSound = true;
    for (std::vector<std::uint32_t>& part : parts) {
        // Cuts off an unfinished triangle: 8 indices become 6.
        part.resize(part.size() / 3 * 3);
        if (std::ranges::all_of(part, [&](std::uint32_t index) { return index < vertices.size(); })) continue;
        isSound = false;
        std::vector<std::uint32_t> kept;
        // One index out of range drops its whole triangle, as the driver would read beyond the
        // vertices. The others keep their order.
        for (std::size_t i = 0; i < part.size(); i += 3)
            if (std::max({part[i], part[i + 1], part[i + 2]}) < vertices.size())
                kept.insert(kept.end(), part.begin() + static_cast<std::ptrdiff_t>(i),
                            part.begin() + static_cast<std::ptrdiff_t>(i) + 3);
        part = std::move(kept);
    }
    if (!isSound) logError("The mesh " + name + " has triangles beyond its vertices");
}

void Mesh::recomputeNormals() {
    normals.assign(vertices.size(), Vec3());
    for (const std::vector<std::uint32_t>& part : parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const std::uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
            if (std::max({a, b, c}) >= vertices.size()) continue;
            const Vec3 normal = cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
            normals[a] += normal;  // longer for larger triangles, which count more
            normals[b] += normal;
            normals[c] += normal;
        }
    // A vertex without triangles, or whose normals cancel out, has no direction to scale and gets
    // up instead of a division by zero.
    for (Vec3& normal : normals) normal = squaredLength(normal) > 0 ? normal / length(normal) : Vec3::up();
    content = nextVersion();
}

// Leaves one empty part. Box and version stay as they were until apply is called.
void Mesh::clear() {
    vertices.clear();
    normals.clear();
    tangents.clear();
    colors.clear();
    for (std::vector<Vec2>& channel : uvs) channel.clear();
    parts.resize(1);
    triangles().clear();
}

void Mesh::upload() const {
    // The three are made together, so one test covers them all. It fails on first use and also
    // after a change of context.
    if (!vertexArray.isValid()) {
        vertexArray.create(GpuKind::vertexArray);
        vertexBuffer.create(GpuKind::buffer);
        indexBuffer.create(GpuKind::buffer);
    }
    // Bound first, since the vertex array records the attribute layout and the index buffer that
    // follow.
    glBindVertexArray(vertexArray.name());
    uploadVertices();
    uploadIndices();
    uploaded = content;
}

void Mesh::uploadVertices() const {
    const std::size_t count = vertices.size();
    // An array counts only if it has one value for each vertex; otherwise it isn't sent.
    const bool withNormals = normals.size() == count, withTangents = tangents.size() == count;
    const bool withColors = colors.size() == count;
    const auto hasUv = [&](std::size_t channel) { return uvs[channel].size() == count; };
    const bool withUv01 = hasUv(0) || hasUv(1), withUv23 = hasUv(2) || hasUv(3);

    // A colour is four bytes, as large as one float. With normals, colours and one uv channel the
    // stride is (3 + 3 + 1 + 4) * 4 = 44 bytes.
    const std::size_t stride = (3 + (withNormals ? 3u : 0u) + (withTangents ? 4u : 0u) + (withColors ? 1u : 0u) +
                                (withUv01 ? 4u : 0u) + (withUv23 ? 4u : 0u)) *
                               sizeof(float);
    std::vector<std::byte> data(stride * count);
    std::byte* out = data.data();
    const auto put = [&out](const auto& value) {
        std::memcpy(out, &value, sizeof value);
        out += sizeof value;
    };
    for (std::size_t i = 0; i < count; ++i) {
        put(vertices[i]);
        if (withNormals) put(normals[i]);
        if (withTangents) put(tangents[i]);
        if (withColors) put(colors[i]);
        // Channels travel in pairs; a missing partner is filled up so that the stride holds.
        for (std::size_t channel = 0; channel < 4; ++channel)
            if (channel < 2 ? withUv01 : withUv23) put(hasUv(channel) ? uvs[channel][i] : Vec2());
    }

    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.name());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.size()), data.data(), GL_STATIC_DRAW);

    std::size_t offset = 0;
    // The offset grows only for present attributes, so these calls must keep the order in which
    // the values were put: with a stride of 44 as above, colours start at 24 and uvs at 28. Absent
    // ones are switched off because the vertex array remembers them from an earlier upload.
    const auto channel = [&](unsigned place, bool present, int size, unsigned type, std::size_t bytes) {
        if (!present) return glDisableVertexAttribArray(place);
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, size, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                              reinterpret_cast<const void*>(offset));
        offset += bytes;
    };
    channel(attribute::position, true, 3, GL_FLOAT, 12);
    channel(attribute::normal, withNormals, 3, GL_FLOAT, 12);
    channel(attribute::tangent, withTangents, 4, GL_FLOAT, 16);
    channel(attribute::color, withColors, 4, GL_UNSIGNED_BYTE, 4);
    channel(attribute::uv01, withUv01, 4, GL_FLOAT, 16);
    channel(attribute::uv23, withUv23, 4, GL_FLOAT, 16);
}

void Mesh::uploadIndices() const {
    partsOnGpu.clear();
    std::size_t indexCount = 0;
    const std::size_t indexSize = hasShortIndices() ? 2 : 4;
    for (const std::vector<std::uint32_t>& part : parts) {
        // Two parts of 6 and 9 short indices start at bytes 0 and 12.
        partsOnGpu.push_back({indexCount * indexSize, static_cast<int>(part.size())});
        indexCount += part.size();
    }
    std::vector<std::byte> indices(indexCount * indexSize);
    std::byte* out = indices.data();
    for (const std::vector<std::uint32_t>& part : parts)
        for (const std::uint32_t index : part) {
            // Narrowed by value, as copying the first two bytes of the wide index would depend on
            // the byte order.
            const auto shortIndex = static_cast<std::uint16_t>(index);
            std::memcpy(out, hasShortIndices() ? static_cast<const void*>(&shortIndex) : &index, indexSize);
            out += indexSize;
        }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.name());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size()), indices.data(), GL_STATIC_DRAW);
}

void Mesh::bind() const {
    if (uploaded != content || !vertexArray.isValid())
        upload();
    else
        glBindVertexArray(vertexArray.name());
}

// A part that doesn't exist, or isn't uploaded yet, gives a default PartOnGpu instead of reading
// past the list.
Mesh::PartOnGpu Mesh::partOnGpu(int part) const {
    const auto index = static_cast<std::size_t>(part);
    return part >= 0 && index < partsOnGpu.size() ? partsOnGpu[index] : PartOnGpu();
}

void Mesh::describe(TypeDescription<Mesh>& type) { type.name("Mesh").field("name", &Mesh::name); }
