/*
 * Four separate components that adjust how objects are drawn: they pass world positions to
 * shaders, copy lens values between cameras, rewrite render queues and re-sort the triangles of a
 * mesh. The first two kinds of one-off work, positions and queues, run as their object starts,
 * while the camera copy and the sorter repeat theirs as frames go by. Null references are skipped
 * without an error.
 */
#include "game/table/render/utils/ArtHelpers.h"

#include <algorithm>

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void BatchSetObjectProperties::describe(TypeDescription<BatchSetObjectProperties>& type) {
    type.name("BatchSetObjectProperties")
        .base<Component>()
        .field("setContinuously", &BatchSetObjectProperties::setContinuously)
        .field("setObjectWS", &BatchSetObjectProperties::setObjectWS)
        .field("renderers", &BatchSetObjectProperties::renderers);
}

void BatchSetObjectProperties::updateProperties() {
    // One block serves the whole list, its position overwritten for each renderer in turn. With
    // `setObjectWS` off the renderers are still given a block, an empty one.
    PropertySet block;
    for (const Ref<Renderer>& renderer : renderers) {
        if (!renderer) continue;
        const Vec3 place = renderer->transform().position();
        if (setObjectWS) block.setVector(ShaderPropertyConstants::kObjectPositionWS, {place.x, place.y, place.z, 0});
        renderer->setBlock(block);
    }
}

void BatchSetObjectProperties::onFirstFrame() {
    // `onWake` has already set the properties once, so without `setContinuously` the component has
    // nothing left to do.
    if (!setContinuously) destroy(this);
}

void CopyCameraSettings::describe(TypeDescription<CopyCameraSettings>& type) {
    type.name("CopyCameraSettings")
        .base<Component>()
        .field("source", &CopyCameraSettings::source)
        .field("copyCullingMask", &CopyCameraSettings::copyCullingMask);
}

void CopyCameraSettings::onLate() {
    auto* const own = getComponent<Camera>();
    if (!source || !own) return;
    own->orthographic = source->orthographic;
    own->orthographicSize = source->orthographicSize;
    own->fieldOfView = source->fieldOfView;
    own->nearClip = source->nearClip;
    own->farClip = source->farClip;
    // The mask stays the camera's own unless asked for, so two cameras can share a lens and yet
    // show different layers.
    if (copyCullingMask) own->cullingMask = source->cullingMask;
}

void MaterialSetRenderQueue::describe(TypeDescription<MaterialSetRenderQueue>& type) {
    type.name("MaterialSetRenderQueue")
        .base<Component>()
        .field("Queue", &MaterialSetRenderQueue::Queue)
        .operation("SetRenderQueue", &MaterialSetRenderQueue::SetRenderQueue);
}

void MaterialSetRenderQueue::SetRenderQueue() {
    constexpr int firstOfAll = 2000;
    // The queue is tested on the shared material, and `material()` is called only for renderers
    // that pass: one at 1999 is left alone, one at 2000 or 3000 gets `Queue`.
    for (Renderer* const renderer : object().getComponentsInChildren<Renderer>(true))
        if (renderer->sharedMaterial() && renderer->sharedMaterial()->renderQueue >= firstOfAll)
            renderer->material().renderQueue = Queue;
}

void TransparentSorter::describe(TypeDescription<TransparentSorter>& type) {
    type.name("TransparentSorter").base<Component>();
}

void TransparentSorter::onFrame() {
    auto* const shown = getComponent<MeshRenderer>();
    const Camera* const camera = Camera::main();
    if (!shown || !shown->mesh || !camera) return;
    // Copied once, on the first frame that has a mesh and a camera. Sorting the shared mesh would
    // reorder the triangles for everything else that draws it.
    if (!ownMesh) shown->mesh = ownMesh = std::make_shared<Mesh>(*shown->mesh);
    SortTriangles(*ownMesh, transform(), camera->transform().position());
}

void TransparentSorter::SortTriangles(Mesh& mesh, const Transform& place, Vec3 eye) {
    struct Triangle {
        float farthest;
        std::uint32_t corners[3];
    };
    const Matrix4 toWorld = place.toWorld();
    std::vector<Triangle> sorted;
    const std::vector<std::uint32_t>& corners = mesh.triangles();
    // Writing the bound as `i + 2 < size` avoids unsigned wraparound on an empty list and leaves
    // out an incomplete last triangle: 7 indices give two triangles.
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        Triangle triangle{0, {corners[i], corners[i + 1], corners[i + 2]}};
        // A triangle counts as far as its farthest corner, measured in world space so that the
        // object's scale matters too. Corners at 2, 5 and 3 give 5, so it is drawn before one
        // whose farthest is 4.
        for (const std::uint32_t corner : triangle.corners)
            triangle.farthest =
                std::max(triangle.farthest, distance(toWorld.transformPoint(mesh.vertices[corner]), eye));
        sorted.push_back(triangle);
    }
    // Stable, so triangles at equal distance keep their order instead of swapping from frame to
    // frame.
    std::ranges::stable_sort(sorted, std::greater(), &Triangle::farthest);
    // `corners` refers to this same list, so it must not be read from here on; `sorted` holds its
    // own copies of the indices.
    mesh.triangles().clear();
    for (const Triangle& triangle : sorted)
        mesh.triangles().insert(mesh.triangles().end(), std::begin(triangle.corners), std::end(triangle.corners));
    mesh.apply();
}
