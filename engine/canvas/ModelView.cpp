/*
 * Draws models into a texture and puts that on the canvas as a single quad. refreshAll passes over
 * the registered views and calls refresh on those that can be seen. It claims the renderers below
 * the view when the object tree has changed, moves their draw items to the stage and compares them
 * with those of the last picture. Only a difference, a new target or live leads to render;
 * buildMesh shows the result.
 */
#include "engine/canvas/ModelView.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Shader.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneChanges.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

static PerRun<std::vector<ModelView*>> views;
// Wherever the canvas is, shaders find its models far above the floor of the world.
static constexpr float stageHeight = 4000;

// From local poses alone, so that it keeps its bits while the view itself moves.
static Matrix4 placeBelow(const Object& view, const Object& model) {
    Matrix4 place;
    // The model must be the view or lie below it, since the walk ends only there. Each parent's
    // pose goes on the left; the view's own stays out.
    for (const Object* step = &model; step != &view; step = step->parent()) {
        const Transform& own = step->transform();
        place = pose(own.localPosition(), own.localRotation(), own.localScale()) * place;
    }
    return place;
}

ModelView::ModelView() {
    raycastTarget = false;
    views->push_back(this);
}

ModelView::~ModelView() { std::erase(*views, this); }

void ModelView::describe(TypeDescription<ModelView>& type) {
    type.name("ModelView").base<Graphic>().field("lighting", &ModelView::lighting).field("live", &ModelView::live);
}

std::shared_ptr<Texture> ModelView::texture() const { return target; }

void ModelView::buildMesh(UiMesh& mesh) {
    if (target && !drawn.empty()) mesh.addQuad(rect(), {0, 0, 1, 1}, toColor32(shownColor()));
}

static bool isFaded(const Object& object) {
    for (const Object* above = &object; above; above = above->parent())
        if (const auto* const group = above->getComponent<CanvasGroup>();
            group && group->enabled() && group->alpha <= 0)
            return true;
    return false;
}

void ModelView::refreshAll() {
    // A hidden view keeps its old picture; what changed meanwhile is found against drawn when it
    // is seen again.
    for (ModelView* const view : *views)
        if (view->isAlive() && view->object().isActive() && !isFaded(view->object())) view->refresh();
}

void ModelView::claimModels() {
    knownTree = sceneChanges.tree;
    // Another view may have claimed a model since, so only marks of this one are taken back.
    for (const Ref<Renderer>& model : models)
        if (model && model->shownBy == this) model->shownBy = nullptr;
    models.clear();
    for (Renderer* const model : object().getComponentsInChildren<Renderer>(true)) {
        model->shownBy = this;
        models.emplace_back(model);
    }
}

// True when there is a new one.
bool ModelView::fitTarget() {
    constexpr int largestSide = 4096;
    const Vec2 size = rect().size() * pixelsPerUnit();
    const int width = std::clamp(roundToInt(size.x), 1, largestSide),
              height = std::clamp(roundToInt(size.y), 1, largestSide);
    if (target && target->width() == width && target->height() == height) return false;
    // A new target holds no picture yet, so the caller must draw even if no model has changed.
    target = std::make_shared<RenderTarget>(
        TargetDescription{.width = width, .height = height, .depthBits = 24, .samples = 4});
    return true;
}

void ModelView::refresh() {
    if (knownTree != sceneChanges.tree) claimModels();
    const Vec3 unit = transform().toWorld().transformPoint({1, 1, 0}) - transform().position();
    if (!enabled() || unit.x == 0 || unit.y == 0) return;
    // Takes the view's own place, turn and scale out of the models, then lifts them to where the
    // camera of render stands.
    Matrix4 toStage = inverse(transform().toWorld());
    toStage.columns[3].y += stageHeight;
    std::vector<DrawItem> items;
    std::vector<Drawn> now;
    for (const Ref<Renderer>& model : models) {
        if (!model || !model->isActiveAndEnabled()) continue;
        model->addDrawItems(items);
        // now has one entry for each item so far, so its size tells where this model's items
        // begin: after models with 3 and 2 items, at 5.
        for (DrawItem& item : std::span(items).subspan(now.size())) {
            item.surroundings = lighting.get();
            item.bounds = {};
            item.world = toStage * item.world;
            now.push_back({item.mesh, placeBelow(object(), model->object()),
                           item.material ? item.material->all() : model->block().all(), model->block().all()});
        }
    }
    // Without items no target is made, and the empty drawn lets buildMesh leave out the quad.
    const bool isNew = !now.empty() && fitTarget();
    if (!isNew && !live && now == drawn) return;
    drawn = std::move(now);
    markDirty();
    if (!drawn.empty()) render(items);
}

void ModelView::render(const std::vector<DrawItem>& items) {
    constexpr std::string_view ownLamp = "_UI_LIGHT_RIG";
    constexpr float depth = 2000;
    const Rect seen = rect();
    setGlobalKeyword(ownLamp, true);
    // The projection spans the rectangle itself: x from -280 to 280 fills the width of the target.
    draw({.view = viewMatrix({0, stageHeight, 0}, {}),
          .projection = orthographic(seen.x, seen.max().x, seen.y, seen.max().y, -depth, depth),
          .target = target.get(),
          .clear = ClearMode::color,
          .background = Color::clear()},
         items);
    // The keyword is global and would otherwise hold for later draws too.
    setGlobalKeyword(ownLamp, false);
}
