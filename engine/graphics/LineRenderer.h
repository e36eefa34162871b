// Draws a line through points: even or tapered, always turned to the viewer. Without points it draws nothing.
#pragma once
#include <span>

#include "engine/graphics/Renderer.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"

class LineRenderer : public Renderer {
public:
    static void describe(TypeDescription<LineRenderer>& type);

    const std::vector<Vec3>& positions() const { return points; }
    void setPositions(std::span<const Vec3> positions);
    void setPosition(int index, Vec3 position);      // of a point that exists
    bool usesWorldSpace() const { return inWorld; }  // else the points move with the object
    bool isClosed() const { return closed; }
    void setClosed(bool closed);
    float widthMultiplier() const { return width; }
    void setWidthMultiplier(float width);
    const Curve& widthCurve() const { return widths; }  // none: even
    void setWidthCurve(Curve widths);
    const Gradient& gradient() const { return colors; }
    void setGradient(Gradient colors);
    void setColor(Color color);
    void setColors(Color start, Color end);

    Bounds bounds() const override;
    void addDrawItems(std::vector<DrawItem>& items) override;

private:
    void build();
    void findPieces();
    std::vector<Vec3> points;
    Curve widths;
    Gradient colors;
    float width = 1;
    bool inWorld = true, closed = false;
    bool changed = true;
    Mesh mesh{"Line"};
    std::vector<Bounds> pieces;  // in the world
};
