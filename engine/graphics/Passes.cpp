/*
 * Draws and reads back whole pictures. A blit is one quad over the whole target, sent through the
 * same `draw` as other items, with the source texture in a property block made for that call.
 * Reading binds a target and copies its pixels into a new texture; where drawing isn't possible,
 * it gives opaque black of the same size instead. Targets for short use come from a list of spare
 * ones, to which their users return them.
 */
#include "engine/graphics/Passes.h"

#include <algorithm>
#include <epoxy/gl.h>

#include "engine/base/PerRun.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Shader.h"

namespace {

// Oldest first: released targets join at the end, and surplus ones leave from the front.
PerRun<std::vector<std::shared_ptr<RenderTarget>>> spareTargets;

constexpr std::string_view copyText = R"(shader Hidden/Copy
property texture _MainTex white
pass Main cull off write off test always
varyings
    vec2 place;
vertex
    void main() {
        place = uv;
        gl_Position = vec4(position, 1.0);
    }
fragment
    void main() { result = texture(_MainTex, place); }
)";

// The corners are clip coordinates, which the copy shader passes on unchanged, so the quad fills
// the viewport without a camera.
Mesh quad(Vec2 uvMin, Vec2 uvMax) {
    Mesh mesh("Quad");
    mesh.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    mesh.uvs[0] = {uvMin, {uvMin.x, uvMax.y}, uvMax, {uvMax.x, uvMin.y}};
    mesh.triangles() = {0, 1, 2, 0, 2, 3};
    mesh.apply();
    return mesh;
}

// Reads from whatever is bound, so callers bind their target for reading first.
std::shared_ptr<Texture> readBound(int x, int y, int width, int height, bool isHighRange) {
    auto texture = std::make_shared<Texture>(width, height);
    std::vector<Color32>& pixels = texture->pixels();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // Read as floats, so that `toColor32` decides how values beyond 1 become bytes.
    if (isHighRange) {
        std::vector<Color> colors(pixels.size());
        glReadPixels(x, y, width, height, GL_RGBA, GL_FLOAT, colors.data());
        std::ranges::transform(colors, pixels.begin(), toColor32);
    } else {
        glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }
    return texture;
}

bool isHighRange(const RenderTarget& target) { return target.description().format == TargetFormat::highRange; }

}  // namespace

std::shared_ptr<RenderTarget> temporaryTarget(const TargetDescription& description) {
    auto& spare = *spareTargets;
    const auto found =
        std::ranges::find_if(spare, [&](const auto& target) { return target->description() == description; });
    std::shared_ptr<RenderTarget> target;
    if (found != spare.end()) {
        // A target leaves the list while it is in use, so no second caller can get it.
        target = std::move(*found);
        spare.erase(found);
    } else {
        target = std::make_shared<RenderTarget>(description);
    }
    target->create();
    return target;
}

void releaseTemporary(std::shared_ptr<RenderTarget> target) {
    constexpr std::size_t mostSpare = 16;
    auto& spare = *spareTargets;
    // A target listed twice would be handed to two callers at once.
    if (!target || std::ranges::find(spare, target) != spare.end()) return;
    spare.push_back(std::move(target));
    if (spare.size() > mostSpare) spare.erase(spare.begin());
}

// Mesa's software renderer keeps what it has drawn in one go, with all its pictures, until another drawing takes its
// place, and the first free place is always taken first. So a moment with many drawings would hold their pictures for
// good. Here empty ones take all places: the first are large, and those behind them have to wait, each in its own.
static void dropFinishedDrawings() {
    constexpr int places = 64, large = 8;
    // `quick` and `next` look alike but are two objects: odd rounds take `next`, even ones
    // another, so each round changes the target and begins a new drawing. Among the first eight,
    // rounds 0, 2, 4 and 6 take the large one.
    RenderTarget slow({.width = 1024, .height = 1024}), quick({.width = 16, .height = 16}), next(quick.description());
    setScissor({});
    for (int i = 0; i < places; ++i) {
        (i % 2 == 1 ? next : i < large ? slow : quick).bindForDrawing();
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

void dropSpareTargets() {
    spareTargets->clear();
    if (canDraw() && quality().isSoftware) dropFinishedDrawings();
}

void blit(const Texture& from, RenderTarget* to, const Material* material, int pass) {
    blit(from, to, material, pass, BlitPlace());
}

void blit(const Texture& from, RenderTarget* to, const Material* material, int pass, const BlitPlace& place) {
    static const PropertyId mainTexture = propertyId("_MainTex");
    static const Material copy(Shader::parse(copyText, "copy", ""), "Copy");
    // The texture pointer put in here has no owner behind it, so the end of the block deletes
    // nothing. Block and quad live until `draw` has returned.
    PropertySet block;
    // Borrowed for the time of this call. Drawing may bring the texture on the card up to date, but leaves its content.
    block.setTexture(mainTexture, std::shared_ptr<Texture>(std::shared_ptr<void>(), const_cast<Texture*>(&from)));
    const Mesh mesh = quad(place.uvMin, place.uvMax);
    const DrawItem item{.mesh = &mesh, .pass = pass, .material = material ? material : &copy, .block = &block};
    const DrawView view{
        .target = to ? to : &screenTarget(), .face = place.face, .mip = place.mip, .clear = ClearMode::nothing};
    draw(view, {&item, 1});
}

std::shared_ptr<Texture> readPixels(Rect area) {
    RenderTarget& target = activeTarget() ? *activeTarget() : screenTarget();
    const int x = static_cast<int>(area.x), y = static_cast<int>(area.y);
    // An empty area still reads one pixel.
    const int width = std::clamp(static_cast<int>(area.width), 1, 16384),
              height = std::clamp(static_cast<int>(area.height), 1, 16384);
    if (!canDraw()) return std::make_shared<Texture>(width, height, Color32{0, 0, 0, 255});
    target.bindForReading();
    return readBound(x, y, width, height, isHighRange(target));
}

std::shared_ptr<Texture> readPixels(RenderTarget& target, int face, int mip) {
    // Each mip halves the sides, but none falls below 1: at mip 3, 256 by 4 becomes 32 by 1.
    const int width = std::max(1, target.width() >> mip), height = std::max(1, target.height() >> mip);
    if (!canDraw()) return std::make_shared<Texture>(width, height, Color32{0, 0, 0, 255});
    target.bindForReading(face, mip);
    return readBound(0, 0, width, height, isHighRange(target));
}

std::shared_ptr<Texture> captureScreen() {
    auto picture = readPixels(screenTarget());
    // Drawing may leave any alpha on the screen; without this the saved picture could be
    // see-through.
    for (Color32& pixel : picture->pixels()) pixel.a = 255;
    return picture;
}

Color averageColor(const Texture& texture) {
    Color sum = Color::clear();
    for (const Color32 pixel : texture.pixels()) sum = sum + toColor(pixel);
    // An empty texture gives the clear colour instead of a division by zero.
    return texture.pixels().empty() ? sum : sum * (1 / static_cast<float>(texture.pixels().size()));
}
