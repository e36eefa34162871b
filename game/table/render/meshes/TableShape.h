// A table's plan as its meshes need it: taken from the line that the balls bounce off. Points are (x, z), lines run
// clockwise seen from above.
#pragma once
#include <array>
#include <string_view>
#include <vector>

#include "engine/math/Vec.h"

struct TableShape {
    // 7, 8 or 9 feet; kept once read.
    static const TableShape& ofSize(int feet);
    // Throws for a text that is no table.
    static TableShape read(std::string_view physicsTemplate);

    std::array<std::vector<Vec2>, 6> cushions;  // from pocket i to the next: a straight nose between two jaws
    std::array<Vec2, 6> pockets;                // centres
    float pocketRadius = 0;
    Vec2 cloth;  // half the size between the noses
    float noseHeight = 0;

    static constexpr float cushionDepth = 0.05f;
    Vec2 outerHalf() const { return cloth + Vec2{0.2f, 0.2f}; }  // of the whole table
    float railHeight() const { return noseHeight + 0.008f; }

    static constexpr bool isSide(int pocket) { return pocket == 1 || pocket == 4; }
    // A point beside a pocket: `angle` turns from its back to its left and right, `beyond` is the distance from the
    // hole's edge. In the pocket's own space the table lies ahead.
    Vec2 besidePocket(bool side, float angle, float beyond) const;
    Vec2 toTable(int pocket, Vec2 ownPoint) const;
    // At which angle the cushions beside a pocket end.
    float jawAngle(int pocket) const;
    // Up to which angle the wood runs round the back of a pocket.
    float wrapAngle(int pocket, float beyond) const;
};
