/*
 * Puts a renderer into a common list when it is constructed and takes it out when it is destroyed.
 * Materials and property blocks are kept by slot number; itemFor joins them with the transform and
 * the bounds into one draw item for a part of a mesh. The item points into the renderer, so it may
 * not outlive a change to these.
 */
#include "engine/graphics/Renderer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {
PerRun<std::vector<Renderer*>> renderers;
}

Renderer::Renderer() { renderers->push_back(this); }
Renderer::~Renderer() { std::erase(*renderers, this); }
const std::vector<Renderer*>& Renderer::all() { return *renderers; }

void Renderer::setSharedMaterial(std::shared_ptr<Material> material) {
    if (sharedMaterials.empty()) sharedMaterials.resize(1);
    sharedMaterials[0] = std::move(material);
}

Material& Renderer::material(int slot) {
    const auto index = static_cast<std::size_t>(slot);
    if (index >= sharedMaterials.size() || !sharedMaterials[index])
        throw Exception("\"" + object().name + "\" has no material " + std::to_string(slot));
    if (ownMaterials.size() <= index) ownMaterials.resize(index + 1);
    // The copy goes into both lists, so the next call finds them equal and returns the same one.
    // When somebody has since put another material into the slot, the pointers differ and that one
    // is copied.
    if (ownMaterials[index] != sharedMaterials[index])
        sharedMaterials[index] = ownMaterials[index] = sharedMaterials[index]->copy();
    return *ownMaterials[index];
}

void Renderer::setBlock(const PropertySet& values, int slot) { slotBlocks[slot] = values; }

const PropertySet& Renderer::block(int slot) const {
    static const PropertySet none;
    const auto found = slotBlocks.find(slot);
    return found == slotBlocks.end() ? none : found->second;
}

Vec3 Renderer::probePlace() const { return probeAnchor ? probeAnchor->position() : bounds().center; }

DrawItem Renderer::itemFor(const Mesh& mesh, int part, int slot) const {
    const auto slotBlock = slotBlocks.find(slot);
    const auto index = static_cast<std::size_t>(slot);
    return {.mesh = &mesh,
            .part = part,
            .material = index < sharedMaterials.size() ? sharedMaterials[index].get() : nullptr,
            .partBlock = slotBlock == slotBlocks.end() ? nullptr : &slotBlock->second,
            .block = ownBlock.isEmpty() ? nullptr : &ownBlock,
            .world = transform().toWorld(),
            .bounds = bounds(),
            .order = sortingOrder};
}

// The new half sizes are sums of the absolute shares of the three axes, so the box holds every
// corner. Extents of 1, 2 and 3 turned by 90 degrees around z become 2, 1 and 3.
Bounds transformed(const Bounds& bounds, const Matrix4& matrix) {
    const Vec3 e = bounds.extents;
    const auto reach = [&](float x, float y, float z) {
        return std::abs(x) * e.x + std::abs(y) * e.y + std::abs(z) * e.z;
    };
    const Vec4* const c = matrix.columns;
    return {matrix.transformPoint(bounds.center),
            {reach(c[0].x, c[1].x, c[2].x), reach(c[0].y, c[1].y, c[2].y), reach(c[0].z, c[1].z, c[2].z)}};
}

void Renderer::describe(TypeDescription<Renderer>& type) {
    type.base<Component>()
        .field("materials", &Renderer::sharedMaterials)
        .field("probeAnchor", &Renderer::probeAnchor)
        .field("sortingOrder", &Renderer::sortingOrder);
}
