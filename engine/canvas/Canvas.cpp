/*
 * Keeps a flat, sorted list of the elements below each root canvas and turns it into batches of
 * triangles. In a frame, updateCanvasLayout() gives sizes first, prepareCanvases() then rebuilds
 * what changed, and addOverlayCanvases() and addCanvasDrawItems() hand the batches on. Groups and
 * masks are kept in lists beside the elements, linked upwards by index, with -1 for none. Whether
 * there is work to do is told by comparing counters of the scene and the canvases with the values
 * remembered from the last pass.
 */
#include "engine/canvas/Canvas.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "engine/base/Hash.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Shapes.h"
#include "engine/canvas/WorldTexts.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/ScreenPainter.h"
#include "engine/graphics/StillPicture.h"
#include "engine/scene/SceneChanges.h"
#include "engine/types/TypeDescription.h"

namespace {

// The counters and the screen size are those at the end of the last layout pass;
// updateCanvasLayout() returns early while they still hold.
struct Known {  // what the canvases have seen of the scene
    std::vector<Canvas*> canvases;
    unsigned tree = 0, transforms = 0;
    Vec2 screen;
};

Known& known() {
    static PerRun<Known> value;
    return *value;
}

}  // namespace

CanvasChanges& canvasChanges() {
    static PerRun<CanvasChanges> changes;
    return *changes;
}

void describe(EnumDescription<CanvasMode>& type) {
    type.value("Overlay", CanvasMode::Overlay).value("Camera", CanvasMode::Camera).value("World", CanvasMode::World);
}

void describe(EnumDescription<Axis>& type) {
    type.value("horizontal", Axis::horizontal).value("vertical", Axis::vertical);
}

void Canvas::describe(TypeDescription<Canvas>& type) {
    type.name("Canvas")
        .base<Component>()
        .field("mode", &Canvas::mode)
        .field("camera", &Canvas::camera)
        .field("planeDistance", &Canvas::planeDistance)
        .field("order", &Canvas::order)
        .field("referenceResolution", &Canvas::referenceResolution);
}
void CanvasGroup::describe(TypeDescription<CanvasGroup>& type) {
    type.name("CanvasGroup")
        .base<Component>()
        .field("alpha", &CanvasGroup::alpha)
        .field("brightness", &CanvasGroup::brightness)
        .field("shift", &CanvasGroup::shift)
        .field("interactable", &CanvasGroup::interactable)
        .field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
}
void RectMask::describe(TypeDescription<RectMask>& type) {
    type.name("RectMask")
        .base<Component>()
        .field("radius", &RectMask::radius)
        .field("margin", &RectMask::margin)
        .field("fade", &RectMask::fade);
}

// By its life, not by its callbacks: a subclass may leave those of its base out.
Canvas::Canvas() { known().canvases.push_back(this); }
Canvas::~Canvas() { std::erase(known().canvases, this); }

// The search starts at the parent, as the canvas would otherwise find itself.
bool Canvas::isRoot() const {
    const Object* const above = object().parent();
    return !above || !above->getComponentInParent<Canvas>();
}

// Walks all the way up and keeps the last canvas it meets, which is the outermost one.
Canvas& Canvas::rootCanvas() {
    Canvas* root = this;
    for (Object* above = object().parent(); above; above = above->parent())
        if (Canvas* const canvas = above->getComponent<Canvas>()) root = canvas;
    return *root;
}

// Also disabled ones: what stands on them keeps its sizes.
static std::vector<Canvas*> rootsWithLayout() {
    std::vector<Canvas*> roots;
    for (Canvas* const canvas : known().canvases)
        if (canvas->isAlive() && canvas->object().isActive() && canvas->isRoot()) roots.push_back(canvas);
    return roots;
}

std::vector<Canvas*> rootCanvases() {
    std::vector<Canvas*> roots = rootsWithLayout();
    std::erase_if(roots, [](const Canvas* canvas) { return !canvas->enabled(); });
    // False sorts before true, so overlays come after all other canvases whatever their order: a
    // Camera canvas of order 5 still lies behind an overlay of order 0. Among equals the one
    // created first stays behind.
    std::ranges::stable_sort(
        roots, {}, [](const Canvas* canvas) { return std::pair(canvas->mode == CanvasMode::Overlay, canvas->order); });
    return roots;
}

Camera* Canvas::seenBy() const {
    if (mode == CanvasMode::Overlay) return nullptr;
    return camera ? camera.get() : Camera::main();
}

// The smaller ratio wins, so the whole reference fits. For 1080 x 1920 on a screen of 540 x 1200
// the ratios are 0.5 and 0.625; 0.5 is taken and place() makes the canvas 1080 x 2400 units. A
// reference with a side of 0 or less gives one pixel a unit.
float Canvas::scaleFactor() const {
    const Canvas& root = const_cast<Canvas*>(this)->rootCanvas();
    const Vec2 screen = Screen::size();
    const Vec2 reference = root.referenceResolution;
    return reference.x > 0 && reference.y > 0 ? std::min(screen.x / reference.x, screen.y / reference.y) : 1;
}

// Fills the screen, or what the camera sees at the canvas's distance.
void Canvas::place() {
    // A World canvas keeps the transform it was given. A Camera canvas that finds no camera is
    // placed like an overlay.
    if (mode == CanvasMode::World || !rectOf(object())) return;
    RectTransform& own = rectTransform();
    const Vec2 screen = Screen::size();
    float unit = scaleFactor();
    Vec3 position = withZ(scale(own.pivot(), screen), 0);
    Quat rotation;
    if (const Camera* const viewer = mode == CanvasMode::Camera ? seenBy() : nullptr) {
        // The distance between the bottom and the top of the view, divided by the screen's height,
        // is the length of one pixel at the plane. If 10 world units fill 2000 pixels, a pixel is
        // 0.005 long, and with a scale factor of 0.5 the canvas gets a scale of 0.0025.
        const Vec3 low = viewer->screenToWorld({0, 0, planeDistance});
        const Vec3 high = viewer->screenToWorld({0, screen.y, planeDistance});
        const float pixel = std::sqrt(squaredLength(high - low)) / std::max(screen.y, 1.f);
        position = viewer->screenToWorld(withZ(scale(own.pivot(), screen), planeDistance));
        rotation = viewer->transform().rotation();
        unit *= pixel;
    }
    const Vec2 size = screen / scaleFactor();
    // Each value is set only if it differs, so a canvas that stays put doesn't touch its
    // transform.
    if (!(own.sizeDelta() == size)) own.setSizeDelta(size);
    if (!(own.localScale() == Vec3::one() * unit)) own.setLocalScale(Vec3::one() * unit);
    if (!(own.position() == position)) own.setPosition(position);
    if (!(own.rotation() == rotation)) own.setRotation(rotation);
}

// ---- elements ----

std::span<const Canvas::Element> Canvas::elements() {
    // The list is rebuilt when the scene's tree has changed, so a span taken earlier is valid only
    // until then.
    if (knownTree != sceneChanges.tree) collect();
    return collected;
}

void Canvas::collect() {
    knownTree = sceneChanges.tree;
    collected.clear();
    groups.clear();
    clips.clear();
    std::unordered_map<const Object*, std::size_t> signatures;
    // The signatures outlive the rebuilding of the list. Otherwise every arrangement would start
    // at 0 again, and checkLayout() would take each change of the tree for a change of all
    // layouts.
    for (const Arrangement& arrangement : arranged) signatures.emplace(arrangement.object, arrangement.signature);
    arranged.clear();
    collect(object(), -1, -1, 0);
    for (Arrangement& arrangement : arranged)
        if (const auto before = signatures.find(arrangement.object); before != signatures.end())
            arrangement.signature = before->second;
    // Stable, so elements of equal order stay in the order of the tree, parents behind their
    // children.
    std::ranges::stable_sort(collected, {}, &Element::order);
    refreshGroups();
    // Makes prepare() see a difference to any count but 0 and draw the new list. It can't rely on
    // the groups for that, as refreshGroups() has just stored their new tints.
    knownGraphics = 0;
}

// Group, clip and order are passed by value, so what one subtree adds doesn't reach its siblings.
// Orders of nested canvases add up: one of order 2 inside one of order 3 gives its elements 5. A
// disabled nested canvas ends the walk for its whole subtree.
void Canvas::collect(const Object& tree, int group, int clip, int aboveOrder) {
    if (!tree.isActiveSelf()) return;
    bool hasLayout = false;
    for (const auto& part : tree.components()) {
        if (!part->isAlive()) continue;
        if (const auto* const canvas = roleOf<Canvas>(*part); canvas && canvas != this) {
            if (!canvas->enabled()) return;
            aboveOrder += canvas->order;
        }
        if (!part->enabled()) continue;
        hasLayout |= roleOf<LayoutController>(*part) != nullptr;
        if (const auto* const own = roleOf<CanvasGroup>(*part)) {
            groups.push_back({own, group});
            // An index and not a pointer, since the list may move in memory while it grows.
            group = static_cast<int>(groups.size()) - 1;
        } else if (const auto* const mask = roleOf<RectMask>(*part); mask && rectOf(tree)) {
            clips.push_back({rectOf(tree), mask, clip, group});
            clip = static_cast<int>(clips.size()) - 1;
        }
    }
    if (hasLayout) arranged.push_back({const_cast<Object*>(&tree)});
    // A second pass over the components, so that a group or mask on the same object holds for its
    // graphic even if it comes later in the list.
    for (const auto& part : tree.components())
        if (auto* const graphic = roleOf<Graphic>(*part); graphic && part->enabled() && part->isAlive())
            collected.push_back({graphic, group, clip, aboveOrder, 0, {}});
    for (int i = 0; i < tree.childCount(); ++i) collect(*tree.child(i), group, clip, aboveOrder);
}

// Reads the groups as they are now, not the tints stored for drawing. A group of 0.5 inside
// another of 0.5 gives 0.25; a negative alpha counts as 0.
float Canvas::alphaOf(const Element& element) const {
    float alpha = 1;
    for (int i = element.group; i >= 0; i = groups[i].above) alpha *= std::max(groups[i].group->alpha, 0.f);
    return alpha;
}

bool Canvas::takesTouches(const Element& element) const {
    for (int i = element.group; i >= 0; i = groups[i].above)
        if (!groups[i].group->blocksRaycasts) return false;
    return true;
}

// True when the look has changed. Parents stand before their children.
bool Canvas::refreshGroups() {
    bool changed = false;
    for (Group& group : groups) {
        const Group* const above = group.above < 0 ? nullptr : &groups[group.above];
        const CanvasGroup& own = *group.group;
        // The tint of the group above is already that of this pass. Brightness 0.5 below
        // brightness 0.5 gives 0.25; alpha is held between 0 and 1, while brightness may go
        // beyond.
        const Color tint = Color{own.brightness, own.brightness, own.brightness, std::clamp(own.alpha, 0.f, 1.f)} *
                           (above ? above->tint : Color::white());
        const Vec2 shift = own.shift + (above ? above->shift : Vec2());
        changed |= !(tint == group.tint) || !(shift == group.shift);
        group.tint = tint;
        group.shift = shift;
    }
    return changed;
}

// Takes over radius and fade from the masks; isCut() and cut() work with these copies.
bool Canvas::refreshClips() {
    bool changed = false;
    for (Clip& clip : clips) {
        changed |= clip.radius != clip.mask->radius || !(clip.fade == clip.mask->fade);
        clip.radius = clip.mask->radius;
        clip.fade = clip.mask->fade;
    }
    return changed;
}

static Rect seenThrough(const RectMask& mask, const Rect& place) {
    return Rect::fromMinMax(place.min() - mask.margin, place.max() + mask.margin);
}

// The point is taken into the space of each mask in turn, and one mask that doesn't contain it is
// enough to refuse it.
bool Canvas::isUnclipped(const Element& element, Vec3 worldPoint) const {
    for (int i = element.clip; i >= 0; i = clips[i].above) {
        const RectTransform& place = *clips[i].place;
        if (!seenThrough(*clips[i].mask, place.rect()).contains(xy(place.toLocalPoint(worldPoint)))) return false;
    }
    return true;
}

// ---- layout ----

namespace {

// Takes the bits of both floats as one number, so even the smallest change of size counts.
void addSize(Hash& signature, const RectTransform* place) {
    if (place) signature.add(std::bit_cast<std::uint64_t>(place->rect().size()));
}

// Changes with whatever the layout of the object follows from, beside what its elements report themselves.
std::size_t signatureOf(const Object& object) {
    Hash signature;
    addSize(signature, rectOf(object));
    for (int i = 0; i < object.childCount(); ++i) {
        const Object& child = *object.child(i);
        // Inactive children are left out, so switching one on or off changes the signature. The id
        // makes a child count as new even if it has the size of the one it replaces.
        if (!child.isActiveSelf()) continue;
        signature.add(child.id());
        addSize(signature, rectOf(child));
    }
    return signature.value;
}

}  // namespace

// Compares each arrangement with what rememberLayout() stored. One that has just appeared holds 0
// and so is normally marked.
void Canvas::checkLayout() {
    elements();
    for (const Arrangement& arrangement : arranged)
        if (arrangement.signature != signatureOf(*arrangement.object)) markLayoutDirty(*arrangement.object);
}

// Runs after the layout, which itself changes the sizes of children. Without this the next check
// would take its results for new changes and lay everything out again.
void Canvas::rememberLayout() {
    elements();
    for (Arrangement& arrangement : arranged) arrangement.signature = signatureOf(*arrangement.object);
}

void updateCanvasLayout() {
    Known& last = known();
    const Vec2 screen = Screen::size();
    const auto isQuiet = [&] {
        return last.tree == sceneChanges.tree && last.transforms == sceneChanges.transforms && last.screen == screen &&
               !canvasChanges().layout;
    };
    if (isQuiet()) return;
    const std::vector<Canvas*> canvases = rootsWithLayout();
    // All canvases get their place before any is checked, as their sizes are part of the
    // signatures.
    for (Canvas* const canvas : canvases) canvas->place();
    for (Canvas* const canvas : canvases) canvas->checkLayout();
    if (canvasChanges().layout) {
        layOutChanges();
        for (Canvas* const canvas : canvases) canvas->rememberLayout();
    }
    // Taken at the end, so that the transforms which this pass has moved don't start another one
    // next time.
    last.tree = sceneChanges.tree;
    last.transforms = sceneChanges.transforms;
    last.screen = screen;
}

void forceLayout() { updateCanvasLayout(); }

// ---- drawing ----

static bool isOpaque(const RoundedRect& box) {
    // Says yes only if the box surely fills its rectangle: round corners, shades, a material of
    // its own or a mesh effect rule it out. A lower colour may be absent, with alpha 0, or solid,
    // but nothing between.
    const BoxStyle& style = box.boxStyle();
    const Vec4 own = style.corners;
    const bool isRound = std::max({style.radius, own.x, own.y, own.z, own.w}) > 0;
    return !isRound && style.shades.empty() && box.shownColor().a >= 1 &&
           (style.lowerColor.a <= 0 || style.lowerColor.a >= 1) && !box.material() && !box.getComponent<MeshEffect>();
}

// True when something has moved or changed its size.
bool Canvas::refreshElements() {
    bool changed = false;
    const unsigned own = transform().version();
    for (Element& element : collected) {
        // The difference stays the same if both versions rise alike: 12 and 5 give 7, and so do 13
        // and 6 once the canvas has moved. Being unsigned, it also survives an overflow.
        const unsigned version = element.graphic->transform().version() - own;  // moving with the canvas is no change
        const Vec2 size = element.graphic->rect().size();
        changed |= version != element.version || !(size == element.size);
        element.version = version;
        element.size = size;
    }
    return changed;
}

void Canvas::prepare() {
    elements();
    // Read before drawing. If drawAll() places glyphs that change the generation, the next call
    // finds it different and draws again.
    const int generation = GlyphAtlas::shared().generation();
    // Each check also stores what it saw, so they are joined with |=, which runs every one of
    // them; || would skip some and report their changes later.
    bool changed = refreshGroups();
    changed |= refreshClips();
    changed |= !(std::exchange(knownScreen, Screen::size()) == Screen::size());
    if (knownTransforms != sceneChanges.transforms) {
        knownTransforms = sceneChanges.transforms;
        changed |= refreshElements();  // remembers what it has seen, so it is always asked
    }
    changed |= canvasChanges().graphics != knownGraphics || generation != glyphGeneration;
    glyphGeneration = generation;
    knownGraphics = canvasChanges().graphics;  // before the drawing, which may cause the next change
    if (changed) drawAll();
}

// Works out each mask on the canvas, outer ones first, since the kept part of an inner one is its
// overlap with that above: 0 to 100 within 50 to 200 keeps 50 to 100. An outermost mask is also
// limited to the canvas itself, except in the World, where elements may stick out.
void Canvas::placeClips(const Matrix4& fromWorld) {
    const Rect window = rectTransform().rect();
    for (Clip& clip : clips) {
        const Rect rect = clip.place->rect();
        const Rect seen = seenThrough(*clip.mask, rect);
        clip.own = boundsOf(seen, fromWorld * clip.place->toWorld());
        // The drawn mask moves along with the group it belongs to, as its elements do.
        if (clip.group >= 0) clip.own = moved(clip.own, groups[clip.group].shift);
        clip.kept = clip.own;
        if (clip.above >= 0)
            clip.kept = overlapOf(clip.own, clips[clip.above].kept);
        else if (mode != CanvasMode::World)
            clip.kept = overlapOf(clip.own, window);
    }
}

// Tells whether an element needs cutting at all; one that lies well inside every mask is drawn as
// it is.
bool Canvas::isCut(int clip, Rect place) const {
    for (int i = clip; i >= 0; i = clips[i].above) {
        // Insetting by 0.3 of the radius clears the round corners. With radius 20 the corner of
        // the inset lies at (6, 6), about 19.8 from the arc's centre at (20, 20), so just within
        // it.
        const Rect whole = grown(clips[i].own, -clips[i].radius * 0.3f);
        const Padding& fade = clips[i].fade;
        if (place.x < whole.x + fade.left || place.max().x > whole.max().x - fade.right ||
            place.y < whole.y + fade.bottom || place.max().y > whole.max().y - fade.top)
            return true;
    }
    return false;
}

// The kept rectangle already unites all masks, so one straight cut will do. Corners and fades
// belong to each mask's own rectangle and are applied one by one.
void Canvas::cut(UiMesh& mesh, int clip) const {
    mesh.cut(clips[clip].kept);
    for (int i = clip; i >= 0; i = clips[i].above) {
        if (clips[i].radius > 0) mesh.cutCorners(clips[i].own, clips[i].radius);
        fadeEdges(mesh, clips[i].own, clips[i].fade);
    }
}

// The last element that hides all before it.
static std::optional<std::size_t> lastCover(std::span<const Canvas::Element> elements,
                                            std::span<const Canvas::Group> groups, const Matrix4& fromWorld,
                                            Rect whole) {
    // Goes from the front to the back, so the first hit is the last cover. A box below a mask is
    // passed over.
    for (std::size_t i = elements.size(); i-- > 0;) {
        const auto* const box = dynamic_cast<const RoundedRect*>(elements[i].graphic);
        if (!box || elements[i].clip >= 0 || !isOpaque(*box)) continue;
        const Canvas::Group group = elements[i].group < 0 ? Canvas::Group{} : groups[elements[i].group];
        const Matrix4 toCanvas = fromWorld * box->transform().toWorld();
        // A turned box is passed over, because its bounds would be larger than what it really
        // covers.
        if (group.tint.a < 1 || toCanvas.columns[0].y != 0) continue;
        // Half a unit of tolerance: a box that starts at 0.3 still counts as reaching the edge at
        // 0.
        const Rect place = grown(moved(boundsOf(box->rect(), toCanvas), group.shift), 0.5f);
        if (overlapOf(place, whole) == whole) return i;
    }
    return {};
}

void Canvas::drawAll() {
    constexpr float near = 200;  // pictures are fetched a little before they scroll in
    // Everything is built in the space of the canvas, so that moving the whole canvas needs no new
    // triangles; addDrawItems() adds its place in the world.
    const Matrix4 fromWorld = inverse(transform().toWorld());
    placeClips(fromWorld);
    BatchBuilder builder(drawn);
    UiMesh rest;
    const std::optional<std::size_t> cover = lastCover(collected, groups, fromWorld, rectTransform().rect());
    opaque = cover.has_value();
    // Starts at the cover itself, since all before it would be hidden; without one it starts at
    // the first element.
    for (const Element& element : std::span(collected).subspan(cover.value_or(0))) {
        const Group group = element.group < 0 ? Group{} : groups[element.group];
        if (group.tint.a <= 0) continue;
        Graphic& graphic = *element.graphic;
        Matrix4 toCanvas = fromWorld * graphic.transform().toWorld();
        toCanvas.columns[3].x += group.shift.x;
        toCanvas.columns[3].y += group.shift.y;
        const Rect* const kept = element.clip < 0 ? nullptr : &clips[element.clip].kept;
        // Skips far elements before their mesh is asked for. This works only for graphics that
        // stay near their rectangle; the others have to be judged by the bounds they were built
        // with.
        if (kept && graphic.staysNearRect() && !grown(*kept, near).overlaps(boundsOf(graphic.rect(), toCanvas)))
            continue;
        const UiMesh& mesh = graphic.mesh();
        const Rect place = boundsOf(graphic.builtBounds, toCanvas);
        if (!isCut(element.clip, place)) {
            // Elements without a mask end up here too, as isCut() is false for them; so kept is
            // never null in the branch below.
            builder.add(mesh, toCanvas, place, group.tint, graphic.material());
        } else if (kept->overlaps(place)) {
            // A copy, since cutting changes the triangles and the mesh belongs to the graphic. The
            // vertices are moved onto the canvas first, where the masks lie.
            rest = mesh;
            for (UiVertex& vertex : rest.vertices) vertex.position = toCanvas.transformPoint(vertex.position);
            cut(rest, element.clip);
            builder.add(rest, {}, overlapOf(place, *kept), group.tint, graphic.material());
        }
    }
    // Comes after the loop, as building the meshes may have placed new glyphs.
    updateGlyphTextures();
    builder.finish();
}

// The items point into the list of batches, so they must be used up before the next drawAll().
void Canvas::addDrawItems(std::vector<DrawItem>& items) const {
    const Matrix4 world = transform().toWorld();
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        DrawItem& item = items.emplace_back();
        item.mesh = drawn[i].mesh.get();
        item.material = drawn[i].material.get();
        item.block = &drawn[i].values;
        item.world = world;
        item.layer = object().layer;
        // Each order has a thousand numbers for its batches: batch 3 of a canvas of order 2 gets
        // 2003, and order 3 begins at 3000.
        item.order = order * 1000 + static_cast<int>(i);
        item.isFlat = mode != CanvasMode::World;
    }
}

void prepareCanvases() {
    constexpr int mostRounds = 3;  // new glyphs may drive out those that others have placed already
    // Starting from -1 lets the first round run. If it raises the generation from 7 to 8, a second
    // one follows; if that leaves 8 as it is, the loop ends.
    for (int round = 0, glyphs = -1; round < mostRounds && glyphs != GlyphAtlas::shared().generation(); ++round) {
        glyphs = GlyphAtlas::shared().generation();
        for (Canvas* const canvas : rootCanvases()) canvas->prepare();
        prepareWorldTexts();
    }
}

void addOverlayCanvases() {
    static PerRun<StillPicture> still;
    std::vector<DrawItem> items;
    for (const Canvas* const canvas : rootCanvases())
        if (canvas->mode == CanvasMode::Overlay) canvas->addDrawItems(items);
    if (items.empty()) return;
    const Vec2 screen = Screen::size();
    // The projection spans the screen in pixels, which matches how place() lays out overlays. Only
    // the depth is cleared, so the picture below stays.
    addToScreen({.projection = orthographic(0, screen.x, 0, screen.y, -1000, 1000), .clear = ClearMode::depth},
                std::move(items), *still);
}

// A World canvas is seen by every camera whose mask includes its layer, a Camera canvas by its own
// camera alone.
static bool isSeenBy(const Camera& camera, const Canvas& canvas) {
    if (canvas.mode == CanvasMode::Overlay || !(camera.cullingMask & maskOf(canvas.object().layer))) return false;
    return canvas.mode == CanvasMode::World || canvas.seenBy() == &camera;
}

void addCanvasDrawItems(const Camera& camera, std::vector<DrawItem>& items) {
    for (const Canvas* const canvas : rootCanvases())
        if (isSeenBy(camera, *canvas)) canvas->addDrawItems(items);
}

// Only Camera canvases count, as they fill the view; one in the World may cover just a part. The
// answer rests on the last drawAll(), so prepareCanvases() has to come first.
bool hidesAllBehind(const Camera& camera) {
    return std::ranges::any_of(rootCanvases(), [&](const Canvas* canvas) {
        return canvas->mode == CanvasMode::Camera && isSeenBy(camera, *canvas) && canvas->isOpaque();
    });
}
