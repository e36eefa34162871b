#include "engine/canvas/CanvasBatches.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace {

constexpr int pagesPerTexture = 4;
constexpr std::size_t farthestBatch = 12;  // how many batches back an element may join one

int glyphTextureOf(const UiVertex& vertex) {
    const float kind = vertex.uv[2].x;
    return kind >= uiKind::glyph ? static_cast<int>(kind - uiKind::glyph) / pagesPerTexture : -1;
}

const std::shared_ptr<Material>& usualMaterial() {
    static const auto material = std::make_shared<Material>(findShader("UI"), "UI");
    return material;
}

}  // namespace

BatchBuilder::BatchBuilder(std::vector<CanvasBatch>& batches) : batches(batches) {}

void BatchBuilder::add(const UiMesh& mesh, const Matrix4& toCanvas, float alpha,
                       const std::shared_ptr<Material>& material, const std::shared_ptr<Texture>& texture) {
    if (mesh.triangles.empty() || alpha <= 0) return;
    // Nearly always one round: only a text with hundreds of different characters spreads over several textures.
    unsigned glyphTextures = 0;
    bool pictures = false;
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const UiVertex& vertex : mesh.vertices) {
        const int glyphs = glyphTextureOf(vertex);
        if (glyphs >= 0) glyphTextures |= 1u << glyphs;
        pictures |= vertex.uv[2].x == uiKind::picture;
        const Vec3 p = toCanvas.transformPoint(vertex.position);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    const Rect place = Rect::fromMinMax(low, high);
    const auto& used = material ? material : usualMaterial();
    if ((glyphTextures & (glyphTextures - 1)) == 0) {
        const int glyphs = glyphTextures ? static_cast<int>(std::log2(glyphTextures)) : -1;
        return append(batchFor({used, texture, glyphs, pictures}, place), mesh, toCanvas, alpha, {});
    }
    bool withOthers = true;  // what is no glyph goes with the first texture
    for (int glyphs = 0; glyphs < 32; ++glyphs) {
        if (!(glyphTextures >> glyphs & 1)) continue;
        append(batchFor({used, texture, glyphs, pictures}, place), mesh, toCanvas, alpha, Part{glyphs, withOthers});
        withOthers = false;
    }
}

// An element joins the earliest batch that it can reach without passing anything that it overlaps.
CanvasBatch& BatchBuilder::batchFor(const Need& need, Rect place) {
    CanvasBatch* earliest = nullptr;
    const std::size_t farthest = std::min(count, farthestBatch);
    for (std::size_t back = 1; back <= farthest; ++back) {
        CanvasBatch& batch = batches[count - back];
        const bool sameTexture = !need.pictures || !batch.texture || batch.texture == need.texture;
        const bool sameGlyphs =
            need.glyphTexture < 0 || batch.glyphTexture < 0 || batch.glyphTexture == need.glyphTexture;
        if (batch.material == need.material && sameTexture && sameGlyphs) earliest = &batch;
        const auto isInTheWay = [&](const Rect& other) { return other.overlaps(place); };
        if (back < farthest && std::ranges::any_of(batch.places, isInTheWay)) break;
    }
    if (earliest) {
        if (need.pictures) earliest->texture = need.texture;
        if (need.glyphTexture >= 0) earliest->glyphTexture = need.glyphTexture;
        earliest->places.push_back(place);
        return *earliest;
    }
    if (count == batches.size()) batches.emplace_back();
    CanvasBatch& batch = batches[count++];
    batch.material = need.material;
    batch.texture = need.pictures ? need.texture : nullptr;
    batch.glyphTexture = need.glyphTexture;
    batch.places.assign(1, place);
    if (!batch.mesh) batch.mesh = std::make_shared<Mesh>("canvas");
    batch.mesh->clear();
    return batch;
}

void BatchBuilder::append(CanvasBatch& batch, const UiMesh& mesh, const Matrix4& toCanvas, float alpha,
                          std::optional<Part> part) {
    Mesh& to = *batch.mesh;
    const auto first = static_cast<std::uint32_t>(to.vertices.size());
    for (const UiVertex& vertex : mesh.vertices) {
        to.vertices.push_back(toCanvas.transformPoint(vertex.position));
        Color32 color = vertex.color;
        if (alpha < 1) color.a = static_cast<std::uint8_t>(std::lround(static_cast<float>(color.a) * alpha));
        to.colors.push_back(color);
        for (int i = 0; i < 4; ++i) to.uvs[i].push_back(vertex.uv[i]);
    }
    for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
        if (part) {
            const int own = glyphTextureOf(mesh.vertices[mesh.triangles[i]]);
            if (own < 0 ? !part->withOthers : own != part->glyphTexture) continue;
        }
        for (int corner = 0; corner < 3; ++corner) to.triangles().push_back(first + mesh.triangles[i + corner]);
    }
}

void BatchBuilder::finish() {
    batches.resize(count);
    static const PropertyId mainTexture = propertyId("_MainTex"), glyphs = propertyId("_GlyphTex");
    for (CanvasBatch& batch : batches) {
        batch.values.clear();
        if (batch.texture) batch.values.setTexture(mainTexture, batch.texture);
        if (batch.glyphTexture >= 0) batch.values.setTexture(glyphs, glyphTexture(batch.glyphTexture));
        batch.mesh->apply();
    }
}

// ---- glyphs ----

namespace {
std::vector<std::shared_ptr<Texture>> glyphTextures;
}

std::shared_ptr<Texture> glyphTexture(int index) {
    while (static_cast<int>(glyphTextures.size()) <= index) {
        auto texture = std::make_shared<Texture>(GlyphAtlas::pageSize, GlyphAtlas::pageSize, Color32{0, 0, 0, 0});
        texture->name = "glyphs";
        texture->setFilter(TextureFilter::linear);
        texture->setWrap(TextureWrap::clamp);
        texture->apply(false);
        glyphTextures.push_back(std::move(texture));
    }
    return glyphTextures[index];
}

void updateGlyphTextures() {
    const auto& pages = GlyphAtlas::shared().pages();
    for (std::size_t i = 0; i < pages.size(); ++i) {
        GlyphAtlas::Page& page = *pages[i];
        const GlyphAtlas::Area area = std::exchange(page.changed, {});
        if (area.right <= area.left) continue;
        Texture& texture = *glyphTexture(static_cast<int>(i) / pagesPerTexture);
        std::uint8_t Color32::* const channels[] = {&Color32::r, &Color32::g, &Color32::b, &Color32::a};
        const auto channel = channels[i % pagesPerTexture];
        for (int y = area.bottom; y < area.top; ++y)
            for (int x = area.left; x < area.right; ++x) {
                const std::size_t at = static_cast<std::size_t>(y) * GlyphAtlas::pageSize + x;
                texture.pixels()[at].*channel = page.pixels[at];
            }
        texture.applyPart(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
    }
}
