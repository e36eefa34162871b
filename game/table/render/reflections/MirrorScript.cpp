/*
 * Draws the reflection for a flat surface just before a viewer renders it. If the viewer's
 * movement calls for a new picture, a hidden second camera takes over the viewer's settings, gets
 * a mirrored view matrix and renders into a texture. Property controllers hand that texture to the
 * surface and to any extra blocks. When no new picture is drawn, the last one stays in the
 * texture.
 */
#include "game/table/render/reflections/MirrorScript.h"

#include <algorithm>
#include <cmath>

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void MirrorData::describe(TypeDescription<MirrorData>& type) {
    type.name("MirrorData")
        .field("clipPlaneOffset", &MirrorData::clipPlaneOffset)
        .field("farClipPlane", &MirrorData::farClipPlane)
        .field("normalIsForward", &MirrorData::normalIsForward)
        .field("layers", &MirrorData::layers);
}

void MirrorScript::describe(TypeDescription<MirrorScript>& type) {
    type.name("MirrorScript")
        .base<Component>()
        .field("mirrorData", &MirrorScript::mirrorData)
        .field("reflectionOffset", &MirrorScript::reflectionOffset)
        .field("extraBlocksToUpdate", &MirrorScript::extraBlocksToUpdate);
}

bool MirrorView::shouldRender(Vec3 position, Quat rotation, float deltaTime) {
    constexpr float cSTILL_TIME_REQUIRED_TO_TURN_OFF = 0.5f;
    // The squared distance is compared, so 0.001 stands for a move of about 0.03 units.
    const bool hasMoved =
        !hasRendered || squaredLength(position - lastPosition) > 0.001f || angle(rotation, lastRotation) > 0.001f;
    timeStill = hasMoved ? 0 : timeStill + deltaTime;
    if (timeStill >= cSTILL_TIME_REQUIRED_TO_TURN_OFF) return false;
    hasRendered = true;
    // The reference moves along with every drawn picture but stands still once drawing has
    // stopped. From then on even a slow drift adds up until it passes the threshold and starts the
    // drawing again.
    lastPosition = position;
    lastRotation = rotation;
    return true;
}

// Rounds down to a power of two, with 128 as the least: 300 gives 256, 800 gives 512, and 2532
// gives 1024 or 512 depending on allowMax.
int MirrorScript::getReducedResolution(int screenResolution, bool allowMax) {
    if (screenResolution >= 1024 && allowMax) return 1024;
    return screenResolution < 256 ? 128 : screenResolution < 512 ? 256 : 512;
}

// Maps a point q to q - 2 * (n·q + w) * n, where n is x, y, z of the plane and must have length 1.
// For the plane at height 1, which is (0, 1, 0, -1), a point at height 5 lands at -3.
Matrix4 MirrorScript::reflectionMatrix(Vec4 p) {
    return {{{1 - 2 * p.x * p.x, -2 * p.x * p.y, -2 * p.x * p.z, 0},
             {-2 * p.x * p.y, 1 - 2 * p.y * p.y, -2 * p.y * p.z, 0},
             {-2 * p.x * p.z, -2 * p.y * p.z, 1 - 2 * p.z * p.z, 0},
             {-2 * p.x * p.w, -2 * p.y * p.w, -2 * p.z * p.w, 1}}};
}

void MirrorScript::onWillRender(Camera& viewer) {
    const auto* const settings = RenderQualityManager::instance();
    // The test for isRendering comes before the view is asked, so the reflection camera can
    // neither start a nested drawing nor overwrite the remembered viewer position.
    if (isRendering || !mirrorData || !settings || !settings->enableMirror()) return;
    const Transform& eye = viewer.transform();
    if (view.shouldRender(eye.position(), eye.rotation(), gameClock().deltaTime())) renderMirror(viewer);
}

void MirrorScript::prepareTexture(const Camera& viewer) {
    const Vec3 corner = viewer.viewportToScreen({1, 1, 0}) - viewer.viewportToScreen({0, 0, 0});
    const TargetDescription wanted{.width = getReducedResolution(static_cast<int>(corner.x), false),
                                   .height = getReducedResolution(static_cast<int>(corner.y), true),
                                   .depthBits = 16,
                                   .mips = true};
    std::shared_ptr<RenderTarget>& texture = reflectionCamera->target;
    // Blocks get the texture when it is replaced, so one added to the list later waits until the
    // size changes or the mirror is enabled anew.
    if (texture && texture->description() == wanted) return;
    texture = std::make_shared<RenderTarget>(wanted);
    if (auto* const own = getComponent<BlockPropertyController>())
        own->setTexture(ShaderPropertyConstants::kPlanarReflectionTexture, texture, 0);
    for (const Ref<BlockPropertyController>& block : extraBlocksToUpdate)
        if (block) block->setTexture(ShaderPropertyConstants::kPlanarReflectionTexture, texture, 0);
}

void MirrorScript::renderMirror(const Camera& viewer) {
    if (!reflectionCamera) {
        reflectionCamera = &createObject("Planar Refl Camera", &object())->addComponent<Camera>();
        // Disabled so that it does not draw by itself; renderOnce asks for each picture.
        reflectionCamera->setEnabled(false);
    }
    prepareTexture(viewer);
    const Vec3 normal = mirrorData->normalIsForward ? transform().forward() : transform().up();
    const Vec3 point = transform().position() - normal * reflectionOffset;
    const Matrix4 mirror =
        reflectionMatrix({normal.x, normal.y, normal.z, -dot(normal, point) - mirrorData->clipPlaneOffset});

    Camera& camera = *reflectionCamera;
    camera.background = Color::clear();
    camera.fieldOfView = viewer.fieldOfView;
    camera.orthographic = viewer.orthographic;
    camera.orthographicSize = viewer.orthographicSize;
    camera.setAspect(viewer.aspect());
    camera.nearClip = viewer.nearClip;
    camera.farClip = mirrorData->farClipPlane;
    camera.cullingMask = viewer.cullingMask & mirrorData->layers;
    camera.transform().setPosition(mirror.transformPoint(viewer.transform().position()));
    // Drops the matrices set for the previous picture before new ones are derived from the
    // settings above.
    camera.resetMatrices();
    camera.setViewMatrix(viewer.viewMatrix() * mirror);
    // The camera stands behind the surface, so the near plane is tilted onto the mirror plane.
    // Otherwise things behind the surface would cover the reflection.
    camera.setProjectionMatrix(
        camera.obliqueProjection(Plane::through(point + normal * mirrorData->clipPlaneOffset, normal)));
    // Mirroring reverses the winding of triangles, and without this their back faces would be
    // drawn.
    camera.invertCulling = true;

    isRendering = true;
    // Clears the flag on leaving the function, even by an exception; if it stayed set, the mirror
    // would draw no more.
    struct Restore {
        bool& flag;
        ~Restore() { flag = false; }
    } const restore{isRendering};
    camera.renderOnce();
}

void MirrorScript::onDisabled() {
    if (reflectionCamera) destroy(&reflectionCamera->object());
    reflectionCamera = nullptr;
    // Forgetting the view makes the first request after enabling draw at once, even if the viewer
    // has not moved.
    view = {};
}
