// A box along the axes; its faces belong to it.
#pragma once
#include "game/table/physics/numbers/FVector3.h"

// Keeps a box as its centre and half its size, and works out the corners on demand for tests
// against points and other boxes and for growing to take in more.
struct FBounds {
    FVector3 center, extents;  // extents: half the size

    constexpr FBounds() = default;
    constexpr FBounds(const FVector3& center, const FVector3& size) : center(center), extents(size * Fix64::half) {}

    constexpr FVector3 size() const { return extents * Fix64::two; }
    constexpr FVector3 min() const { return center - extents; }
    constexpr FVector3 max() const { return center + extents; }

    constexpr bool contains(const FVector3& p) const {
        const FVector3 low = min(), high = max();
        return low.x <= p.x && p.x <= high.x && low.y <= p.y && p.y <= high.y && low.z <= p.z && p.z <= high.z;
    }
    constexpr bool intersects(const FBounds& other) const {
        const FVector3 low = min(), high = max(), otherLow = other.min(), otherHigh = other.max();
        return low.x <= otherHigh.x && high.x >= otherLow.x && low.y <= otherHigh.y && high.y >= otherLow.y &&
               low.z <= otherHigh.z && high.z >= otherLow.z;
    }

    constexpr void setMinMax(const FVector3& low, const FVector3& high) {
        extents = (high - low) * Fix64::half;
        // Counted from low, so that min() gives it back exactly: 1 to 4 makes extents 1.5 and
        // center 2.5.
        center = low + extents;
    }
    // A default box is the single point at the origin, and growing it keeps the origin inside;
    // call setMinMax with the first point to avoid that.
    constexpr void encapsulate(const FVector3& point) { setMinMax(::min(min(), point), ::max(max(), point)); }
    constexpr void encapsulate(const FBounds& box) {
        encapsulate(box.min());
        encapsulate(box.max());
    }
};
