/*
 * Collects layers with addToScreen; paintScreen then compares them with those of its last call and
 * redraws the rectangles that differ. Each layer carries a frame number, which says whether it can
 * be compared at all, and a list of parts, which shows where something has changed. A layer that
 * stands still may be kept as a picture and taken from there. The layers, what was painted last
 * and the changes live in one shared state, so the layers of a frame must be added from back to
 * front before its paintScreen.
 */
#include "engine/graphics/ScreenPainter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/base/Hash.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/Differences.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/StillPicture.h"

namespace {

// The items must be declared before the list, because the list is built from the member after the
// given items have been moved into it.
struct Layer {
    Layer(const DrawView& view, std::vector<DrawItem> given) : view(view), items(std::move(given)), list(view, items) {}

    bool isWhole() const { return coversTarget(view); }
    bool mayBeKept() const {
        constexpr std::size_t fewestCalls = 6;  // fewer are drawn sooner than a picture of the whole view
        // A view that doesn't cover the target must be flat and without a viewport, since it gets
        // a transparent picture of its own that is laid over the whole target.
        return (isWhole() || (list.isFlat() && !view.viewport)) && list.calls() >= fewestCalls;
    }

    DrawView view;
    std::vector<DrawItem> items;
    DrawList list;
    StillPicture* still = nullptr;
    std::function<void()> tellShaders;
    std::vector<DrawnPart> parts = {};
    std::size_t frame = 0;  // changes with what holds for all parts
    bool isStill = false;
};

struct Painted {
    const StillPicture* still;
    std::size_t frame;
    std::vector<DrawnPart> parts;
};

struct ScreenState {
    std::vector<Layer> layers;
    std::vector<Painted> painted;  // the last time
    unsigned version = 0;          // of the screen after that
    std::vector<Rect> changes;
};
PerRun<ScreenState> state;

std::size_t frameOf(const DrawView& view, const RenderTarget& screen) {
    Hash hash;
    hash.add(static_cast<std::size_t>(graphicsContext()));
    hash.add(static_cast<std::size_t>(screen.description().samples));
    // Doubling leaves the lowest bit free for the culling flag, so each pair gives another number.
    hash.add(static_cast<std::size_t>(view.clear) * 2 + view.invertCulling);
    const Color background = view.background;
    const Rect place = view.viewport.value_or(Rect{});
    const Vec2 size = Screen::size();
    hash.add(std::array{background.r, background.g, background.b, background.a, place.x, place.y, place.width,
                        place.height, size.x, size.y});
    return hash.value;
}

std::size_t lookOf(const Layer& layer) {
    Hash hash;
    hash.add(layer.frame);
    for (const DrawnPart& part : layer.parts) {
        hash.add(part.look);
        hash.add(part.content);
    }
    return hash.value;
}

// ---- where something has changed ----

// The screen in squares: those in which something has changed become a few rectangles that don't overlap.
class Changes {
public:
    // The members are made in the order of their declaration, later ones from earlier ones.
    // Squares at the right and upper edge may reach beyond the screen: 1080 pixels need 67.5 and
    // get 68, and take cuts them off again.
    explicit Changes(const RenderTarget& screen)
        : screen(screen),
          whole{0, 0, static_cast<float>(screen.width()), static_cast<float>(screen.height())},
          columns(squaresIn(whole.width)),
          rows(squaresIn(whole.height)),
          changed(static_cast<std::size_t>(columns) * static_cast<std::size_t>(rows)) {}

    void add(Rect place);
    void add(const DrawnPart& part) {
        if (part.instances.empty()) return add(part.place);
        for (const Rect& instance : part.instances) add(instance);
    }
    void add(const Layer& layer, const Painted& before);
    void addAll() { changed.assign(changed.size(), true); }
    bool isEmpty() const { return std::ranges::find(changed, true) == changed.end(); }
    // All of it when that is cheaper.
    std::vector<Rect> take();

private:
    static constexpr float side = 16;  // pixels
    static int squaresIn(float length) { return static_cast<int>(std::ceil(length / side)); }
    std::vector<bool>::reference at(int column, int row) {
        return changed[static_cast<std::size_t>(row) * static_cast<std::size_t>(columns) +
                       static_cast<std::size_t>(column)];
    }

    const RenderTarget& screen;
    const Rect whole;
    const int columns, rows;
    std::vector<bool> changed;
};

void Changes::add(Rect place) {
    constexpr float rim = 1;
    if (place.width <= 0 || place.height <= 0) return;
    // One pixel more on each side can reach the neighbouring squares: 16 to 32 becomes 15 to 33
    // and marks columns 0, 1 and 2. What lies off the screen is cut away, so that no index leaves
    // the grid.
    place = overlapOf(Rect::fromMinMax(place.min() - Vec2{rim, rim}, place.max() + Vec2{rim, rim}), whole);
    if (place.width <= 0 || place.height <= 0) return;
    for (int row = static_cast<int>(place.y / side); row < squaresIn(place.max().y); ++row)
        for (int column = static_cast<int>(place.x / side); column < squaresIn(place.max().x); ++column)
            at(column, row) = true;
}

// More than half of the squares, or more than 24 rectangles, give the whole screen. Otherwise a
// marked square grows to the right as far as the marks go, then upwards as long as the full width
// is marked. Columns 2 to 4 in rows 5 and 6 become one rectangle from 32, 80 to 80, 112.
std::vector<Rect> Changes::take() {
    constexpr std::size_t most = 24;
    if (std::ranges::count(changed, true) > std::ssize(changed) / 2) return {whole};
    std::vector<Rect> places;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            if (!at(column, row)) continue;
            int right = column, above = row;
            while (right < columns && at(right, row)) ++right;
            const auto isFull = [&] {
                for (int i = column; i < right; ++i)
                    if (!at(i, above)) return false;
                return true;
            };
            while (above < rows && isFull()) {
                // Clearing the marks keeps the rectangles from overlapping. It also means that the
                // squares can be taken once.
                for (int i = column; i < right; ++i) at(i, above) = false;
                ++above;
            }
            const Vec2 low{static_cast<float>(column), static_cast<float>(row)};
            const Vec2 high{static_cast<float>(right), static_cast<float>(above)};
            places.push_back(overlapOf(Rect::fromMinMax(low * side, high * side), whole));
        }
    return places.size() > most ? std::vector{whole} : places;
}

bool isSame(const DrawnPart& a, const DrawnPart& b) {
    return a.look == b.look && a.content == b.content && a.place == b.place;
}

void Changes::add(const Layer& layer, const Painted& before) {
    constexpr std::size_t mostCompared = 100;
    compareLists(std::span<const DrawnPart>(before.parts), std::span<const DrawnPart>(layer.parts), isSame,
                 [&](const DrawnPart* old, const DrawnPart* now) {
                     // With the same look, a mesh that can name the boxes changed since the old
                     // content limits the redrawing to them. Without such a list, or with more
                     // than 100 boxes, both places count: the old one to uncover what lay behind,
                     // the new one to show the part.
                     const auto* const known =
                         old && now && old->look == now->look ? now->mesh->changesSince(old->content) : nullptr;
                     if (known && known->size() <= mostCompared) {
                         for (const Bounds& box : *known) add(placeOf(box, now->toClip, screen));
                         return;
                     }
                     if (old) add(*old);
                     if (now) add(*now);
                 });
}

std::vector<Rect> changesOf(const std::vector<Layer>& layers, const RenderTarget& screen) {
    const std::vector<Painted>& painted = state->painted;
    Changes changes(screen);
    // The last parts can be compared only if the screen's version shows no other drawing since,
    // and if the same layers come in the same order with the same frame. Otherwise all is redrawn.
    const bool isComparable = canDraw() && state->version == screen.version() &&
                              std::ranges::equal(layers, painted, [](const Layer& now, const Painted& before) {
                                  return now.still == before.still && now.frame == before.frame;
                              });
    if (!isComparable) return changes.addAll(), changes.take();
    for (std::size_t i = 0; i < layers.size(); ++i) changes.add(layers[i], painted[i]);
    // A still view is drawn once more as a whole, for its picture.
    const auto wantsPicture = [](const Layer& layer) {
        return layer.isStill && layer.isWhole() && !layer.still->isDrawn;
    };
    // Without any change the picture waits, so a quiet screen isn't redrawn just for it.
    if (!changes.isEmpty() && std::ranges::any_of(layers, wantsPicture)) changes.addAll();
    return changes.take();
}

// ---- painting ----

// Lays the picture of an interface over what is there.
void layOver(const std::shared_ptr<RenderTarget>& picture, const DrawView& view) {
    static const Mesh whole = [] {
        Mesh mesh("Picture");
        mesh.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        mesh.triangles() = {0, 1, 2, 2, 3, 0};
        mesh.apply();
        return mesh;
    }();
    static const Material material(findShader("Overlay"), "Overlay");
    PropertySet block;
    block.setTexture(propertyId("_MainTex"), picture);
    const DrawItem item{.mesh = &whole, .material = &material, .block = &block, .isFlat = true};
    draw({.target = view.target, .clear = view.clear}, {&item, 1});
}

void paint(const Layer& layer, RenderTarget& screen) {
    if (layer.tellShaders) layer.tellShaders();
    if (!layer.isStill) return layer.list.drawInto(screen, layer.view);
    const auto& picture = layer.still->pictureFor(screen);
    const bool isDrawn = std::exchange(layer.still->isDrawn, true);
    // A view that covers the screen is drawn there first and then copied into its picture, which
    // needs all of the screen redrawn. A flat one is drawn alone over a transparent ground, so
    // that the layers behind it don't get into its picture.
    if (layer.isWhole()) {
        if (isDrawn) return screen.takePicture(*picture);
        layer.list.drawInto(screen, layer.view);
        return picture->takePicture(screen);
    }
    DrawView alone = layer.view;
    alone.clear = ClearMode::color;
    alone.background = Color::clear();
    if (!isDrawn) layer.list.drawInto(*picture, alone);
    layOver(picture, layer.view);
}

void paintPart(const Layer& layer, RenderTarget& screen) {
    // Here the picture has been drawn already: while one of this sort is missing, changesOf turns
    // a repaint into a whole one, and that goes through paint.
    if (layer.isStill && layer.isWhole()) return screen.takePicture(*layer.still->pictureFor(screen));
    if (layer.tellShaders) layer.tellShaders();
    layer.list.drawInto(screen, layer.view, layer.parts);
}

}  // namespace

void addToScreen(const DrawView& view, std::vector<DrawItem> items, StillPicture& still,
                 std::function<void()> tellShaders) {
    RenderTarget& screen = screenTarget();
    Layer& layer = state->layers.emplace_back(view, std::move(items));
    // The target has to be set before mayBeKept asks whether the view covers it, and lookOf needs
    // the parts and the frame.
    layer.view.target = &screen;
    layer.still = &still;
    layer.tellShaders = std::move(tellShaders);
    if (!canDraw()) return;
    layer.parts = layer.list.parts(screen, layer.view);
    layer.frame = frameOf(layer.view, screen);
    layer.isStill = layer.mayBeKept() && still.isStill(lookOf(layer));
}

void paintScreen() {
    RenderTarget& screen = screenTarget();
    std::vector<Layer> layers = std::move(state->layers);
    state->layers.clear();
    const std::vector<Rect>& changes = state->changes = changesOf(layers, screen);
    if (changes.size() == 1 && changes[0].size() == Screen::size()) {
        for (const Layer& layer : layers) paint(layer, screen);
    } else if (!changes.empty()) {
        // The limit is lifted also when drawing throws, so that later drawing isn't confined.
        struct Limit {
            explicit Limit(const std::vector<Rect>& parts) { screenTarget().limitTo(parts); }
            ~Limit() { screenTarget().limitTo({}); }
        } const limit(changes);
        for (const Layer& layer : layers) paintPart(layer, screen);
    }
    state->painted.clear();
    // The parts are moved out only now, as paintPart still reads them. The version is taken last,
    // so that this painting doesn't count as somebody else's.
    for (Layer& layer : layers) state->painted.push_back({layer.still, layer.frame, std::move(layer.parts)});
    state->version = screen.version();
}

std::span<const Rect> screenChanges() { return state->changes; }
