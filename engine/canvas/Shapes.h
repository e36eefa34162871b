// Rounded boxes as the canvas's shader draws them from their measures: crisp at every size, without a picture.
#pragma once
#include <optional>

#include "engine/canvas/UiMesh.h"
#include "engine/math/Matrix4.h"

struct Padding;

struct Oval {
    Vec2 middle, radii;
};

struct BoxShape {
    Rect place;
    Vec4 radii{0, 0, 0, 0};  // upper left, upper right, lower right, lower left
    float softness = 0;      // the width of its edge
    // Left out: the same box, moved and drawn in on all sides. That makes borders, highlights and shadows.
    struct Hole {
        float inset = 0;
        Vec2 offset{0, 0};
    };
    std::optional<Hole> hole = {};
    std::optional<Oval> oval = {};  // it fades from the middle of that to its rim
    bool fadesSquared = false;
    bool isLight = false;
};

Rect grown(Rect rect, float by);
Rect moved(Rect rect, Vec2 by);
// What both cover; without a size where there is nothing.
Rect boundsOf(Rect rect, const Matrix4& matrix);

// Covers only where something is seen, since the software renderer pays for each pixel.
void addBox(UiMesh& mesh, const BoxShape& shape, Color color);
// A corner of other triangles that show a part of the shape.
UiVertex boxVertex(const BoxShape& shape, Vec2 position, Color color);
// Fills the area but for the shape.
void addAround(UiMesh& mesh, Rect area, Rect hole, float radius, Color color);
// Gives a picture's vertex a rounded frame, and an oval in which it fades from the share `fadeFrom` of the radii on.
void framePicture(UiVertex& vertex, Rect frame, float radius, const std::optional<Oval>& oval, float fadeFrom);
// Fades it out towards each edge, over that many units.
void fadeEdges(UiMesh& mesh, Rect edges, const Padding& widths);
