/*
 * Multiplies the colours of a mesh's vertices by a gradient that runs across its bounds. modify()
 * measures the mesh along the direction, cuts it at the gradient's inner keys if asked to, and
 * then colours each vertex by its place. stops() and the colouring must use the same sums for zoom
 * and offset, or the cuts would miss the places where the keys show.
 */
#include "game/ui/toolkit/UIGradient.h"

#include <algorithm>
#include <limits>

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<GradientDirection>& type) {
    type.value("Horizontal", GradientDirection::Horizontal)
        .value("Vertical", GradientDirection::Vertical)
        .value("Diagonal", GradientDirection::Diagonal);
}

void UIGradient::describe(TypeDescription<UIGradient>& type) {
    type.name("UIGradient")
        .base<MeshEffect>()
        .property("GradientType", &UIGradient::GradientType, &UIGradient::setGradientType)
        .property("ModifyVertices", &UIGradient::ModifyVertices, &UIGradient::setModifyVertices)
        .property("Offset", &UIGradient::Offset, &UIGradient::setOffset)
        .property("Zoom", &UIGradient::Zoom, &UIGradient::setZoom)
        .property("EffectGradient", &UIGradient::EffectGradient, &UIGradient::setEffectGradient);
}

namespace {

void append(UiMesh& mesh, const UiMesh& part) {
    // Taken before the insertion, since the part's indices count from its own first vertex: after
    // 4 vertices, its index 2 becomes 6.
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), part.vertices.begin(), part.vertices.end());
    for (const std::uint32_t i : part.triangles) mesh.triangles.push_back(first + i);
}

// Colours change evenly between vertices, so each colour of a gradient needs vertices of its own.
void cutAt(const std::vector<float>& places, Vec2 along, UiMesh& mesh) {
    UiMesh bands;
    // Each band is a copy of the whole mesh trimmed on one or both sides, so `places` has to
    // ascend. Places 30 and 60 give three bands: up to 30, from 30 to 60, and beyond.
    for (std::size_t i = 0; i <= places.size(); ++i) {
        UiMesh band = mesh;
        if (i > 0) band.cut(along, places[i - 1]);
        if (i < places.size()) band.cut(-along, -places[i]);
        append(bands, band);
    }
    mesh = std::move(bands);
}

}  // namespace

// Times of the gradient's inner keys, as shares of the way over the mesh.
std::vector<float> UIGradient::stops(float zoomOffset) const {
    // The part of the gradient that shows. Zoom 2 without offset has a zoomOffset of 0.25 and
    // shows 0.25 to 0.75; a key at 0.5 then lies at (0.5 - 0.25) * 2 = 0.5 of the way.
    const float first = zoomOffset - (1 - zoomOffset) * offset, last = (1 - zoomOffset) * (1 - offset);
    std::vector<float> found;
    const auto add = [&](float time) {
        if (time > first && time < last) found.push_back((time - first) * zoom);
    };
    for (const GradientColorKey& key : gradient.colorKeys()) add(key.time);
    for (const GradientAlphaKey& key : gradient.alphaKeys()) add(key.time);
    std::ranges::sort(found);
    return found;
}

void UIGradient::modify(UiMesh& mesh) {
    // Indexed by GradientDirection. As y is 0 or negative in all three, the lowest x and highest y
    // give the start.
    constexpr Vec2 directions[] = {{1, 0}, {0, -1}, {1, -1}};
    constexpr float leastBand = 2;  // units
    const Vec2 along = directions[static_cast<int>(direction)];
    float start = std::numeric_limits<float>::max(), end = -start;
    Vec2 low{start, start}, high{end, end};
    for (const UiVertex& vertex : mesh.vertices) {
        low = min(low, xy(vertex.position));
        high = max(high, xy(vertex.position));
    }
    start = along.x * low.x + along.y * high.y;
    end = along.x * high.x + along.y * low.y;
    // Also leaves on an empty mesh, whose bounds are still inside out, and keeps the division by
    // the length below from being one by zero.
    if (!(end > start)) return;

    const float zoomOffset = (1 - 1 / zoom) * 0.5f;
    if (cutsMesh) {
        std::vector<float> places;
        for (const float stop : stops(zoomOffset)) {
            const float place = start + (end - start) * stop;
            // Drops keys that share a time or lie too close to the last place kept.
            if (places.empty() || place - places.back() >= leastBand) places.push_back(place);
        }
        if (!places.empty()) cutAt(places, along, mesh);
    }
    const float shift = offset * (1 - zoomOffset) - zoomOffset;
    // Comes after the cutting, so that the new vertices are coloured too. `shift` is minus the
    // `first` of stops().
    for (UiVertex& vertex : mesh.vertices) {
        const float share = (dot(along, xy(vertex.position)) - start) / (end - start) / zoom;
        vertex.color = toColor32(toColor(vertex.color) * gradient.evaluate(share - shift));
    }
}
