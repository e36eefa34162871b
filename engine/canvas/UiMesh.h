// The triangles of one element on a canvas, in the coordinates of its rectangle.
#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vec.h"

class Texture;
template<class T>
class TypeDescription;

// What a vertex draws, in the x of its third texture coordinate. content/shaders/Interface.part says what the other
// values mean for each kind.
namespace uiKind {
constexpr float picture = 0;
constexpr float glyph = 1;   // and above: the page of the glyph atlas
constexpr float plain = -1;  // the colour alone
constexpr float box = -2;    // see `BoxShape`
constexpr float light = -3;  // a box that adds to what is beneath
}  // namespace uiKind

struct UiVertex {
    Vec3 position;
    Color32 color;
    std::array<Vec2, 4> uv{};
    Vec3 finish{0, 0, 0};   // softness, greyness and the like; the same for a whole quad
    Vec4 oval{0, 0, 0, 0};  // towards whose rim it fades: the middle, and 1 / the radii
};

// A colour at a share of a way.
struct Shade {
    float at = 0;
    Color color;
    bool operator==(const Shade&) const = default;
    static void describe(TypeDescription<Shade>& type);
};

struct UiMesh {
    std::vector<UiVertex> vertices;
    std::vector<std::uint32_t> triangles;  // three indices each
    std::shared_ptr<Texture> texture;      // of its pictures

    void clear();
    // Returns the first of its vertices: lower left, upper left, upper right, lower right.
    UiVertex* addQuad(Rect place, Rect uv, Color32 color, float kind = uiKind::picture);
    void add(const UiMesh& other);
    Rect bounds() const { return boundsOf(vertices); }
    static Rect boundsOf(std::span<const UiVertex> vertices);

    // Cuts off all that lies beyond the line: kept is where normal . position >= offset.
    void cut(Vec2 normal, float offset);
    void cut(Rect kept);
    void cutCorners(Rect kept, float radius);
    void dropUnused();  // vertices that no triangle has

    // Multiplies the colours with those along a straight way. The shades are in order; the outer ones go on for ever.
    void shade(Vec2 from, Vec2 to, std::span<const Shade> shades);
    // Whole at one point, gone at the other.
    void fadeOut(Vec2 from, Vec2 to);
};
