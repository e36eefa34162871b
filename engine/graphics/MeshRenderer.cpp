/*
 * Turns a mesh and the renderer's material slots into draw items. Without a mesh it draws nothing,
 * and its bounds shrink to a point.
 */
#include "engine/graphics/MeshRenderer.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

Bounds MeshRenderer::bounds() const {
    return mesh ? transformed(mesh->bounds(), transform().toWorld()) : Bounds{transform().position(), {}};
}

void MeshRenderer::addDrawItems(std::vector<DrawItem>& items) {
    if (!mesh) return;
    // Slots beyond the last part draw that part again: with 2 parts, slot 2 takes part 1.
    const int last = static_cast<int>(mesh->parts.size()) - 1;
    for (int slot = 0; slot < static_cast<int>(sharedMaterials.size()); ++slot)
        if (sharedMaterials[static_cast<std::size_t>(slot)])
            items.push_back(itemFor(*mesh, std::min(slot, last), slot));
}

void MeshRenderer::describe(TypeDescription<MeshRenderer>& type) {
    type.name("MeshRenderer").base<Renderer>().field("mesh", &MeshRenderer::mesh);
}
