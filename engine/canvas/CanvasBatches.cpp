/*
 * Sorts the meshes of canvas elements into batches that share a material, a kind of content and a
 * texture. BatchBuilder::add splits a mesh by content, finds or opens a batch for each share and
 * copies the geometry there; finish, called after the last add, drops leftover batches, binds
 * textures and passes on the areas that changed. Batches are reused by index from one build to the
 * next, so the pieces of the last build can be compared with the new ones. The glyph textures are
 * filled from the atlas, one page to a channel.
 */
#include "engine/canvas/CanvasBatches.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/base/Hash.h"
#include "engine/canvas/Shapes.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/graphics/Differences.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace {

// Page 6 of the atlas thus lies in texture 1, channel 2. contentOf and updateGlyphTextures have to
// agree on this division.
constexpr int pagesPerTexture = 4;
constexpr std::size_t farthestBatch = 24;  // how many batches back an element may join one
constexpr std::size_t piecesPerRegion = 16;

int contentOf(const UiVertex& vertex) {
    const float kind = vertex.uv[2].x;
    if (kind >= uiKind::glyph) return static_cast<int>(kind - uiKind::glyph) / pagesPerTexture;
    return kind == uiKind::picture ? CanvasBatch::pictures : CanvasBatch::shapes;
}

const std::shared_ptr<Material>& usualMaterial(int content) {
    const auto make = [](const char* keyword) {
        auto material = std::make_shared<Material>(findShader("UI"), "UI");
        material->setKeyword(keyword, true);
        return material;
    };
    // Made once and shared: batchFor compares materials by pointer, so a new one for each call
    // would keep elements from ever sharing a batch.
    static const auto shapes = make("_SHAPES"), pictures = make("_PICTURES"), glyphs = make("_GLYPHS");
    return content == CanvasBatch::shapes ? shapes : content == CanvasBatch::pictures ? pictures : glyphs;
}

// Without its shadows: nobody sees whether those fall on a neighbour or pass beneath it. None where that is all or
// nothing.
std::optional<Rect> solidPart(const UiMesh& mesh, const Matrix4& toCanvas) {
    const auto isShadow = [](const UiVertex& vertex) { return vertex.uv[2].x == uiKind::box && vertex.finish.x > 0; };
    if (!isShadow(mesh.vertices.front()) || isShadow(mesh.vertices.back())) return {};
    // Runs from the first vertex that is no shadow to the end, so it counts on the shadows
    // standing in front.
    return boundsOf(UiMesh::boundsOf({std::ranges::find_if_not(mesh.vertices, isShadow), mesh.vertices.end()}),
                    toCanvas);
}

// A region that misses the place rules out its whole group of pieces at once. With 20 pieces,
// region 1 stands for pieces 16 to 19.
bool isInTheWay(const CanvasBatch& batch, Rect place) {
    for (std::size_t region = 0; region < batch.regions.size(); ++region) {
        if (!batch.regions[region].overlaps(place)) continue;
        const std::size_t end = std::min((region + 1) * piecesPerRegion, batch.pieces.size());
        for (std::size_t i = region * piecesPerRegion; i < end; ++i)
            if (batch.pieces[i].place.overlaps(place)) return true;
    }
    return false;
}

void addPiece(CanvasBatch& batch, const CanvasBatch::Piece& piece) {
    // Has to come before the push: at 0, 16 or 32 pieces a new region starts out as this piece's
    // place, which the last line then widens for the pieces that follow.
    if (batch.pieces.size() % piecesPerRegion == 0) batch.regions.push_back(piece.place);
    batch.pieces.push_back(piece);
    batch.regions.back() = aroundBoth(batch.regions.back(), piece.place);
}

std::size_t lookOf(const UiMesh& mesh, const Matrix4& toCanvas, Color tint) {
    Hash hash;
    hash.add(mesh.vertices);
    hash.add(mesh.triangles);
    hash.add(std::span(toCanvas.data(), 16));
    hash.add(std::span(&tint, 1));
    return hash.value;
}

// Only what has changed will be drawn anew.
void apply(CanvasBatch& batch) {
    std::vector<Bounds> changes;
    // Takes both the old and the new place of a piece: what it has left must be redrawn as well as
    // what it covers now.
    const auto note = [&](const CanvasBatch::Piece* piece) {
        if (piece) changes.push_back({withZ(piece->place.center(), 0), withZ(piece->place.size() / 2, 0)});
    };
    compareLists(std::span<const CanvasBatch::Piece>(batch.piecesBefore),
                 std::span<const CanvasBatch::Piece>(batch.pieces), std::equal_to(),
                 [&](const CanvasBatch::Piece* before, const CanvasBatch::Piece* now) { note(before), note(now); });
    // Equal lists mean that nothing looks different, so the mesh is not applied, although batchFor
    // emptied it and append filled it again.
    if (!changes.empty()) batch.mesh->apply(std::move(changes));
}

void append(CanvasBatch& batch, const UiMesh& mesh, const Matrix4& toCanvas, Color tint, bool isMixed) {
    Mesh& to = *batch.mesh;
    const std::size_t first = to.vertices.size(), count = first + mesh.vertices.size();
    to.vertices.resize(count);
    to.colors.resize(count);
    to.normals.resize(count);
    to.tangents.resize(count);
    for (auto& channel : to.uvs) channel.resize(count);
    // White would change nothing, so the conversion to Color and back is spared.
    const bool isTinted = !(tint == Color::white());
    for (std::size_t i = first; i < count; ++i) {
        const UiVertex& vertex = mesh.vertices[i - first];
        to.vertices[i] = toCanvas.transformPoint(vertex.position);
        to.colors[i] = isTinted ? toColor32(toColor(vertex.color) * tint) : vertex.color;
        to.normals[i] = vertex.finish;
        to.tangents[i] = vertex.oval;
        for (int channel = 0; channel < 4; ++channel) to.uvs[channel][i] = vertex.uv[channel];
    }
    // A mixed mesh brings all its vertices but only the corners of this batch's content, so a
    // plain shift keeps the indices right: after 100 earlier vertices, corner 2 becomes 102.
    // Corners are tested one by one, so the three of a triangle must share one content.
    for (const std::uint32_t corner : mesh.triangles)
        if (!isMixed || contentOf(mesh.vertices[corner]) == batch.content)
            to.triangles().push_back(static_cast<std::uint32_t>(first) + corner);
}

}  // namespace

BatchBuilder::BatchBuilder(std::vector<CanvasBatch>& batches) : batches(batches) {}

void BatchBuilder::add(const UiMesh& mesh, const Matrix4& toCanvas, Rect place, Color tint,
                       const std::shared_ptr<Material>& material) {
    if (mesh.triangles.empty()) return;
    unsigned contents = 0;
    // One bit for each content: shapes (-2) set bit 0, pictures (-1) bit 1, the first glyph
    // texture bit 2.
    for (const UiVertex& vertex : mesh.vertices) contents |= 1u << (contentOf(vertex) - CanvasBatch::shapes);
    const std::size_t look = lookOf(mesh, toCanvas, tint);
    // The search for a batch goes by the solid part, while the stored piece keeps the whole place,
    // shadows included, for later overlap tests and for redrawing.
    const Rect solid = overlapOf(place, solidPart(mesh, toCanvas).value_or(place));
    // Goes from the lowest bit up, so a mesh's shapes are added before its pictures and those
    // before its glyphs.
    for (unsigned left = contents; left; left &= left - 1) {
        const int content = std::countr_zero(left) + CanvasBatch::shapes;
        CanvasBatch& batch = batchFor(material ? material : usualMaterial(content), content,
                                      content == CanvasBatch::pictures ? mesh.texture : nullptr, solid);
        addPiece(batch, {place, look + static_cast<std::size_t>(content)});  // its share of a mixed mesh
        append(batch, mesh, toCanvas, tint, !std::has_single_bit(contents));
    }
}

// An element joins the earliest batch that it can reach without passing anything that it overlaps.
CanvasBatch& BatchBuilder::batchFor(const std::shared_ptr<Material>& material, int content,
                                    const std::shared_ptr<Texture>& texture, Rect place) {
    CanvasBatch* earliest = nullptr;
    for (std::size_t back = 1; back <= std::min(count, farthestBatch); ++back) {
        CanvasBatch& batch = batches[count - back];
        // Tested before the overlap: the very batch that is in the way may still be joined, since
        // new triangles are appended after those already in it.
        if (batch.material == material && batch.content == content && batch.texture == texture) earliest = &batch;
        if (isInTheWay(batch, place)) break;
    }
    if (earliest) return *earliest;
    // Growing may move the batches, so a reference returned by an earlier call must not be used
    // after this.
    if (count == batches.size()) batches.emplace_back();
    CanvasBatch& batch = batches[count++];
    batch.material = material;
    batch.content = content;
    batch.texture = texture;
    // What the last build left at this index becomes the list that apply compares with.
    batch.piecesBefore.swap(batch.pieces);
    batch.pieces.clear();
    batch.regions.clear();
    if (!batch.mesh) batch.mesh = std::make_shared<Mesh>("canvas");
    batch.mesh->clear();
    return batch;
}

void BatchBuilder::finish() {
    batches.resize(count);
    static const PropertyId mainTexture = propertyId("_MainTex"), glyphs = propertyId("_GlyphTex");
    for (CanvasBatch& batch : batches) {
        batch.values.clear();
        if (batch.texture) batch.values.setTexture(mainTexture, batch.texture);
        if (batch.content >= 0) batch.values.setTexture(glyphs, glyphTexture(batch.content));
        apply(batch);
    }
}

// ---- glyphs ----

namespace {
std::vector<std::shared_ptr<Texture>> glyphTextures;
}

// Creates textures up to the index asked for, so a batch can bind one before any page has been
// copied into it. The index must not be negative.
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
        // Taking the area also empties it, so each change is copied once.
        const GlyphAtlas::Area area = std::exchange(page.changed, {});
        if (area.right <= area.left) continue;
        Texture& texture = *glyphTexture(static_cast<int>(i) / pagesPerTexture);
        std::uint8_t Color32::*const channels[] = {&Color32::r, &Color32::g, &Color32::b, &Color32::a};
        const auto channel = channels[i % pagesPerTexture];
        for (int y = area.bottom; y < area.top; ++y)
            for (int x = area.left; x < area.right; ++x) {
                const std::size_t at = static_cast<std::size_t>(y) * GlyphAtlas::pageSize + x;
                // Writes a single channel, as the other three hold other pages.
                texture.pixels()[at].*channel = page.pixels[at];
            }
        texture.applyPart(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
    }
}
