/*
 * Turns each camera's settings into matrices and a list of things to draw, and runs the drawing of
 * a whole frame. Cameras enter a shared list when created; drawCameras takes the enabled ones by
 * depth, gathers the items of each, and either draws them into the camera's own target or adds
 * them to the screen, which is painted at the end. Other parts of the engine hook in through
 * registered functions: preparations, item sources, cover checks, shader tellers and overlays.
 */
#include "engine/graphics/Camera.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/Projector.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SceneLighting.h"
#include "engine/graphics/ScreenPainter.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

PerRun<std::vector<Camera*>> cameras;  // in order of creation
PerRun<std::vector<std::function<void(Camera&, std::vector<DrawItem>&)>>> sources;
PerRun<std::vector<std::function<bool(const Camera&)>>> coverChecks;
PerRun<std::vector<std::function<void(const Camera&)>>> shaderTellers;
PerRun<std::vector<std::function<void()>>> preparations, overlays;
bool isDrawing = false;  // all cameras of a frame
// How many RenderListeners exist, so that itemsFor can skip searching the components when there
// are none.
int listeners = 0;

void tellListeners(const Renderer& renderer, Camera& camera) {
    for (const auto& component : renderer.object().components())
        if (auto* const listener = dynamic_cast<RenderListener*>(component.get());
            listener && component->isActiveAndEnabled())
            listener->onWillRender(camera);
}

void tellShaders(const Camera& camera) {
    for (const auto& tell : *shaderTellers) tell(camera);
}

// Gathers what this camera sees: renderers that are enabled, on a layer in its mask and within its
// frustum, then projectors, other sources and the skybox.
std::vector<DrawItem> itemsFor(Camera& camera) {
    const FrustumPlanes planes = camera.frustumPlanes();
    std::vector<Renderer*> visible;
    for (Renderer* const renderer : Renderer::all())
        if (renderer->isActiveAndEnabled() && !renderer->shownBy &&
            (camera.cullingMask & maskOf(renderer->object().layer)) && overlaps(planes, renderer->bounds()))
            visible.push_back(renderer);
    if (listeners > 0)
        for (Renderer* const renderer : visible) tellListeners(*renderer, camera);  // may move, hide or destroy things

    std::vector<DrawItem> items;
    for (Renderer* const renderer : visible) {
        // Asked again, because a listener may have switched this renderer off since it was found
        // visible.
        if (!renderer->isActiveAndEnabled()) continue;
        // Marks where this renderer's items begin, so that layer and surroundings are written to
        // its own items alone.
        const std::size_t first = items.size();
        renderer->addDrawItems(items);
        const PropertySet* const surroundings = ReflectionProbe::valuesAt(renderer->probePlace());
        for (std::size_t i = first; i < items.size(); ++i) {
            items[i].layer = renderer->object().layer;
            items[i].surroundings = surroundings;
        }
    }
    Projector::addDrawItems(items);
    for (const auto& source : *sources) source(camera, items);
    if (camera.clear == ClearMode::skybox) addSkybox(items);
    // Comes after the listeners: if one of them draws another camera, that camera tells the
    // shaders its own values, which must be replaced by these.
    tellShaders(camera);
    return items;
}

}  // namespace

Camera::Camera() { cameras->push_back(this); }
Camera::~Camera() { std::erase(*cameras, this); }

RenderListener::RenderListener() { ++listeners; }
RenderListener::~RenderListener() { --listeners; }

// The viewport is in fractions of the target. A right half, {0.5, 0, 0.5, 1}, of a 1920 by 1080
// screen becomes x 960, width 960, height 1080.
Rect Camera::pixels() const {
    const RenderTarget& into = target ? *target : screenTarget();
    const auto width = static_cast<float>(into.width()), height = static_cast<float>(into.height());
    return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

// An area without height gives 1 instead of a division by zero.
float Camera::aspect() const {
    const Rect area = pixels();
    return ownAspect ? *ownAspect : area.height > 0 ? area.width / area.height : 1;
}

Matrix4 Camera::viewMatrix() const {
    return ownView ? *ownView : ::viewMatrix(transform().position(), transform().rotation());
}

Matrix4 Camera::projectionMatrix() const {
    if (ownProjection) return *ownProjection;
    // orthographicSize is half the visible height: 5 at an aspect of 2 shows 20 units across and
    // 10 up.
    const float height = orthographicSize, width = height * aspect();
    return orthographic ? ::orthographic(-width, width, -height, height, nearClip, farClip)
                        : perspective(fieldOfView, aspect(), nearClip, farClip);
}

void Camera::resetMatrices() {
    ownView.reset();
    ownProjection.reset();
}

// Gives a projection whose near plane is the given world plane, so that what lies on its far side
// from the view volume is clipped. Only the depth row changes; x, y and w stay as they were.
Matrix4 Camera::obliqueProjection(const Plane& nearPlane) const {
    // The plane as this view has it; then the projection's depth row is bent until its near plane lies there.
    const Vec4 inWorld = {nearPlane.normal.x, nearPlane.normal.y, nearPlane.normal.z, nearPlane.distance};
    // Planes move by the inverse transpose of the matrix that moves points.
    const Vec4 plane = transpose(inverse(viewMatrix())) * inWorld;
    Matrix4 projection = projectionMatrix();
    const auto sign = [](float x) { return x > 0 ? 1.0f : x < 0 ? -1.0f : 0.0f; };
    // The far corner of the view volume on the side to which the plane's normal points, taken back
    // from clip space into view space.
    const Vec4 corner = inverse(projection) * Vec4{sign(plane.x), sign(plane.y), 1, 1};
    const float share = dot(plane, corner);
    // With the corner on the plane the scale below would divide by zero, so the projection stays
    // unbent.
    if (share == 0) return projection;
    const Vec4 row = plane * (2 / share);
    const float bent[] = {row.x, row.y, row.z, row.w};
    // Depth becomes row·p - w. On the plane row·p is 0, so depth is -w, the near limit. At the
    // corner row·p is 2 and w is 1, so depth is 1, the far limit.
    for (int i = 0; i < 4; ++i) projection.columns[i].z = bent[i] - projection.columns[i].w;
    return projection;
}

// Gives x and y from 0 to 1 across the viewport, and in z the distance in front of the camera. The
// view looks along negative z, hence the minus; a point behind has a negative z.
Vec3 Camera::worldToViewport(Vec3 point) const {
    const Vec4 inView = viewMatrix() * Vec4{point.x, point.y, point.z, 1};
    const Vec4 clip = projectionMatrix() * inView;
    // A tiny w stands in for zero, so a point level with the camera doesn't divide by zero.
    const float w = clip.w != 0 ? clip.w : 1e-9f;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -inView.z};
}

Vec3 Camera::viewportToScreen(Vec3 point) const {
    const Rect area = pixels();
    return {area.x + point.x * area.width, area.y + point.y * area.height, point.z};
}

Vec3 Camera::screenToViewport(Vec3 point) const {
    const Rect area = pixels();
    return {(point.x - area.x) / area.width, (point.y - area.y) / area.height, point.z};
}

Vec3 Camera::worldToScreen(Vec3 point) const { return viewportToScreen(worldToViewport(point)); }
Vec3 Camera::screenToWorld(Vec3 point) const { return viewportToWorld(screenToViewport(point)); }

Vec3 Camera::viewportToWorld(Vec3 point) const {
    const Matrix4 projection = projectionMatrix(), toWorld = inverse(viewMatrix());
    // The depth that the projection gives to this distance, then all the way back.
    const Vec4 onAxis = projection * Vec4{0, 0, -point.z, 1};
    // Undoes the division by w, which the inverse projection expects not to have happened: x of
    // 0.5 becomes 0, and x of 1 becomes w.
    const Vec4 clip = {(point.x * 2 - 1) * onAxis.w, (point.y * 2 - 1) * onAxis.w, onAxis.z, onAxis.w};
    const Vec4 inView = inverse(projection) * clip;
    return toWorld.transformPoint(Vec3{inView.x, inView.y, inView.z} / (inView.w != 0 ? inView.w : 1));
}

Ray Camera::viewportRay(Vec2 point) const {
    const Vec3 from = viewportToWorld(withZ(point, nearClip));
    return {from, viewportToWorld(withZ(point, nearClip + std::max(1.0f, nearClip))) - from};
}

DrawView Camera::drawView() const {
    DrawView view{.view = viewMatrix(),
                  .projection = projectionMatrix(),
                  .target = target ? target.get() : &screenTarget(),
                  .clear = clear,
                  .background = background,
                  .cullingMask = cullingMask,
                  .invertCulling = invertCulling};
    // Left unset for the full area.
    if (viewport != Rect{0, 0, 1, 1}) view.viewport = viewport;
    return view;
}

void Camera::renderOnce() {
    // During drawCameras the preparations have already run for the frame; a camera drawn on its
    // own needs them here.
    if (!isDrawing)
        for (const auto& prepare : *preparations) prepare();
    // Items come before drawView, because a listener called on the way may still change this
    // camera.
    const std::vector<DrawItem> items = itemsFor(*this);
    draw(drawView(), items);
}

// Adds to the screen's picture, which drawCameras paints at the end. The callback can tell the
// shaders about this camera again after others have told theirs.
void Camera::addToScreen() {
    std::vector<DrawItem> items = itemsFor(*this);
    ::addToScreen(drawView(), std::move(items), still, [this] { tellShaders(*this); });
}

// The first created of the enabled cameras with this tag, or null.
Camera* Camera::main() {
    for (Camera* const camera : *cameras)
        if (camera->isActiveAndEnabled() && camera->object().tag == "MainCamera") return camera;
    return nullptr;
}

std::vector<Camera*> Camera::all() {
    std::vector<Camera*> enabled;
    std::ranges::copy_if(*cameras, std::back_inserter(enabled), &Camera::isActiveAndEnabled);
    // Lower depths are drawn first and so lie behind. The stable sort keeps cameras of equal depth
    // in order of creation.
    std::ranges::stable_sort(enabled, {}, &Camera::depth);
    return enabled;
}

void addDrawSource(std::function<void(Camera&, std::vector<DrawItem>&)> source) {
    sources->push_back(std::move(source));
}

void addCoverCheck(std::function<bool(const Camera&)> hidesAllBehind) {
    coverChecks->push_back(std::move(hidesAllBehind));
}

// A camera with its own target or a partial viewport can't hide the others, whatever the checks
// say.
static bool coversScreen(const Camera* camera) {
    return !camera->target && camera->viewport == Rect{0, 0, 1, 1} &&
           std::ranges::any_of(*coverChecks, [&](const auto& hidesAllBehind) { return hidesAllBehind(*camera); });
}

void addDrawPreparation(std::function<void()> prepare) { preparations->push_back(std::move(prepare)); }
void addShaderTeller(std::function<void(const Camera&)> tell) { shaderTellers->push_back(std::move(tell)); }
void addOverlay(std::function<void()> addToScreen) { overlays->push_back(std::move(addToScreen)); }

void drawCameras() {
    static PerRun<StillPicture> background;
    resetDrawStatistics();
    sendFog();
    for (const auto& prepare : *preparations) prepare();
    // Set after the preparations, so that a renderOnce called while the cameras are drawn doesn't
    // repeat them.
    isDrawing = true;
    const std::vector<Camera*> enabled = Camera::all();
    // Searched from the back, which finds the topmost camera that hides everything behind it.
    const auto firstSeen = std::ranges::find_if(enabled.rbegin(), enabled.rend(), coversScreen);
    bool isHidden = firstSeen != enabled.rend();
    // Relies on the order of the enum, in which the modes from color on fill the picture.
    const auto clearsScreen = [](const Camera* camera) { return !camera->target && camera->clear >= ClearMode::color; };
    // When no camera fills the screen, the background of the lowest one does, or black without
    // cameras. It must be added before the cameras, so that it lies behind them.
    if (!isHidden && std::ranges::none_of(enabled, clearsScreen))
        addToScreen({.background = enabled.empty() ? Color::black() : enabled.front()->background}, {}, *background);
    for (Camera* const camera : enabled) {
        // Stays true until the covering camera is reached. Of A, B and C with B covering, A is
        // skipped, B and C are drawn. firstSeen is only followed while isHidden holds, so never at
        // the end of the range.
        isHidden = isHidden && camera != *firstSeen;
        // A hidden camera with its own target is still drawn, since what covers the screen doesn't
        // cover that picture.
        if (isHidden && !camera->target) continue;
        if (!camera->isActiveAndEnabled()) continue;  // a listener of an earlier one may have switched it off
        // A failure is reported for this camera alone, and the ones after it are still drawn.
        try {
            camera->target ? camera->renderOnce() : camera->addToScreen();
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), "drawing " + camera->object().name);
        }
    }
    isDrawing = false;
    for (const auto& add : *overlays) try {
            add();
        } catch (...) {  // what the others have added must not wait for a frame in which it may be gone
            reportFailure(FailureKind::callback, std::current_exception(), "drawing what lies over the cameras");
        }
    // Comes last, once cameras and overlays have added their share.
    paintScreen();
}

void describe(EnumDescription<ClearMode>& type) {
    type.value("Nothing", ClearMode::nothing)
        .value("Depth", ClearMode::depth)
        .value("Color", ClearMode::color)
        .value("Skybox", ClearMode::skybox);
}

void Camera::describe(TypeDescription<Camera>& type) {
    type.name("Camera")
        .base<Component>()
        .field("fieldOfView", &Camera::fieldOfView)
        .field("nearClip", &Camera::nearClip)
        .field("farClip", &Camera::farClip)
        .field("orthographic", &Camera::orthographic)
        .field("orthographicSize", &Camera::orthographicSize)
        .field("cullingMask", &Camera::cullingMask)
        .field("pickMask", &Camera::pickMask)
        .field("depth", &Camera::depth)
        .field("clear", &Camera::clear)
        .field("background", &Camera::background)
        .field("viewport", &Camera::viewport);
}
