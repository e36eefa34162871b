// Collects faces and turns them into a mesh whose normals are smooth up to a crease angle.
#pragma once
#include <functional>
#include <memory>
#include <span>

#include "engine/graphics/Mesh.h"

class MeshBuilder {
public:
    struct Corner {
        Vec3 position;
        Vec2 uv = {};
        Color32 color = {255, 255, 255, 255};
    };
    using Ring = std::vector<Corner>;

    // Faces show their front where their corners run clockwise.
    void triangle(const Corner& a, const Corner& b, const Corner& c);
    void quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d);
    // Bands between neighbouring rings, which have equally many points; each ring lies to the right of the one before.
    void loft(std::span<const Ring> rings, bool closed);
    // A flat face with any outline, clockwise seen from above.
    void polygon(const Ring& outline);
    void box(Vec3 low, Vec3 high, float bevel, const std::function<Corner(Vec3 position, Vec3 normal)>& corner);

    std::shared_ptr<Mesh> build(std::string name, float creaseDegrees = 40) const;

private:
    std::vector<Corner> corners;  // three a triangle
};

// The part of the outline that remains of a line of points moved to its left by a distance, with mitred corners.
std::vector<Vec2> offsetLine(std::span<const Vec2> line, float distance, bool closed);
