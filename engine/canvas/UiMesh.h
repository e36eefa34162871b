// The triangles of one element on a canvas, in the coordinates of its rectangle.
#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vec.h"

// What the first texture coordinate means, in the x of the third one. All kinds are drawn by one shader, so that a
// screen of boxes, texts and pictures takes few draw calls.
namespace uiKind {
constexpr float picture = 0;
constexpr float glyph = 1;   // to 4: the channel of the glyph texture; see `RoundedRect` for boxes
constexpr float plain = -1;  // the colour alone
constexpr float box = -2;    // a rounded box: uv[0] place from its middle, uv[1] softness and line width
                             // uv[2].y corner radius, uv[3] half its size
}  // namespace uiKind

struct UiVertex {
    Vec3 position;
    Vec3 normal{0, 0, -1};
    Vec4 tangent{1, 0, 0, -1};
    Color32 color;
    std::array<Vec2, 4> uv{};
};

struct UiMesh {
    std::vector<UiVertex> vertices;
    std::vector<std::uint32_t> triangles;  // three indices each

    void clear();
    // Returns the first of its vertices: lower left, upper left, upper right, lower right.
    UiVertex* addQuad(Rect place, Rect uv, Color32 color, float kind = uiKind::picture);

    // The same triangles with three vertices of their own each, for effects that cut them.
    std::vector<UiVertex> triangleList() const;
    void setTriangleList(std::vector<UiVertex> list);

    // Cuts off all that lies beyond the line: kept is where normal . position >= offset.
    void cut(Vec2 normal, float offset);
    void cut(Rect kept);
    void dropUnused();  // vertices that no triangle has
};
