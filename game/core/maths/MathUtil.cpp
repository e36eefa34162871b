/*
 * Cuts decimals, counts combinations and projects points onto lines and segments.
 */
#include "game/core/maths/MathUtil.h"

#include <algorithm>
#include <array>
#include <cmath>

float MathUtil::roundToZero(double value, int digits) {
    constexpr std::array<double, 6> power10 = {1, 10, 100, 1000, 10000, 100000};
    // With 2 digits 1.239 becomes 123.9, 123, then 1.23, and -1.239 becomes -1.23. Digits outside
    // 0 to 5 make at() throw.
    return static_cast<float>(std::trunc(power10.at(digits) * value) / power10.at(digits));
}

int MathUtil::nChooseK(int n, int k) {
    if (k < 0 || n < k) return 0;
    int64_t result = 1;
    // Each division is exact, as the result after step i is n choose i: for 5 and 2 it is 5, then
    // 5 * 4 / 2 = 10.
    for (int i = 1; i <= std::min(k, n - k); ++i) result = result * (n - i + 1) / i;
    return static_cast<int>(result);
}

Vec3 MathUtil::ProjectPointOnLineSegment(Vec3 linePoint1, Vec3 linePoint2, Vec3 point) {
    // Normalized because ProjectPointOnLine needs a direction of length 1.
    const Vec3 onLine = ProjectPointOnLine(linePoint1, normalize(linePoint2 - linePoint1), point);
    switch (PointOnWhichSideOfLineSegment(linePoint1, linePoint2, onLine)) {
        case 1:
            return linePoint1;
        case 2:
            return linePoint2;
        default:
            return onLine;
    }
}

int MathUtil::PointOnWhichSideOfLineSegment(Vec3 linePoint1, Vec3 linePoint2, Vec3 point) {
    const Vec3 line = linePoint2 - linePoint1, toPoint = point - linePoint1;
    if (dot(line, toPoint) <= 0) return 1;
    return length(toPoint) > length(line) ? 2 : 0;
}
