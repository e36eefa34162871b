// Combinations, and a few steps of geometry.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/Vec.h"

class MathUtil {
public:
    static constexpr float ONE_HUNDREDTH = 0.01f;

    // Cut, not rounded, after up to 5 decimals.
    static float roundToZero(double value, int digits);

    static int nChooseK(int n, int k);
    template<class T>
    static int getNumberOfCombinations(int size, const std::vector<T>& items) {
        return nChooseK(static_cast<int>(items.size()), size);
    }
    // Number n, from 0, of all choices of k items, in the order of their places: ab, ac, ad, bc, bd, cd. Empty when
    // there are not so many.
    template<class T>
    static std::vector<T> getNthCombinationOfSizeK(int n, int k, const std::vector<T>& items) {
        std::vector<T> chosen;
        if (n < 0 || n >= getNumberOfCombinations(k, items)) return chosen;
        for (int i = 0; k > 0; ++i) {
            const int withThisOne = nChooseK(static_cast<int>(items.size()) - i - 1, k - 1);
            if (n < withThisOne) {
                chosen.push_back(items[i]);
                --k;
            } else {
                n -= withThisOne;
            }
        }
        return chosen;
    }

    // The direction has length 1.
    static Vec3 ProjectPointOnLine(Vec3 linePoint, Vec3 lineVec, Vec3 point) {
        return linePoint + lineVec * dot(point - linePoint, lineVec);
    }
    static Vec3 ProjectPointOnLineSegment(Vec3 linePoint1, Vec3 linePoint2, Vec3 point);
    // Where a point of the line lies: 0 on the segment, 1 before its first end, 2 beyond the second.
    static int PointOnWhichSideOfLineSegment(Vec3 linePoint1, Vec3 linePoint2, Vec3 point);
};

// Laid on the plane of the table.
constexpr Vec3 flatten(Vec3 v) { return {v.x, 0, v.z}; }
