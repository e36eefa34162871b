// Things in a plane, found by place.
#pragma once
#include <optional>
#include <vector>

#include "engine/math/Rect.h"

template<class Data>
class Quadtree {
public:
    struct QuadItem {
        Data data;
        Rect bounds;  // of a point: without a size
    };

    // A part of the plane is divided when more items than this lie in it.
    Quadtree(Rect boundary, int nodeCapacity) : bounds(boundary), capacity(nodeCapacity) {}

    int count() const { return inserted; }
    void insert(Data data, Vec2 point) { insert({std::move(data), {point.x, point.y, 0, 0}}); }
    void insert(Data data, Vec2 center, float radius) {
        insert({std::move(data), {center.x - radius, center.y - radius, 2 * radius, 2 * radius}});
    }
    void insert(QuadItem item) {
        ++inserted;
        if (Quadtree* const quadrant = whichQuadrantFits(item.bounds)) return quadrant->insert(std::move(item));
        items.push_back(std::move(item));
        if (static_cast<int>(items.size()) <= capacity) return;
        if (quadrants.empty()) subdivide();
        std::erase_if(items, [this](QuadItem& one) {
            Quadtree* const quadrant = whichQuadrantFits(one.bounds);
            if (quadrant) quadrant->insert(one);
            return quadrant != nullptr;
        });
    }

    // The items that overlap the range; to touch its edge is not enough.
    std::vector<QuadItem> queryRange(const Rect& range) const {
        std::vector<QuadItem> found;
        each(
            [&](const QuadItem& item) {
                if (item.bounds.overlaps(range)) found.push_back(item);
            },
            &range);
        return found;
    }
    // By the centres; the first of two that are as near.
    std::optional<QuadItem> nearestNeighbor(Vec2 point) const {
        std::optional<QuadItem> nearest;
        each([&](const QuadItem& item) {
            const auto away = [&](const QuadItem& one) { return squaredLength(one.bounds.center() - point); };
            if (!nearest || away(item) < away(*nearest)) nearest = item;
        });
        return nearest;
    }

private:
    template<class F>
    void each(const F& function, const Rect* range = nullptr) const {
        for (const QuadItem& item : items) function(item);
        for (const Quadtree& quadrant : quadrants)
            if (!range || quadrant.bounds.overlaps(*range)) quadrant.each(function, range);
    }
    void subdivide() {
        const float w = bounds.width / 2, h = bounds.height / 2;
        for (const float y : {bounds.y, bounds.y + h})
            for (const float x : {bounds.x + w, bounds.x}) quadrants.emplace_back(Rect{x, y, w, h}, capacity);
    }
    Quadtree* whichQuadrantFits(const Rect& rect) {
        for (Quadtree& quadrant : quadrants)
            if (quadrant.bounds.contains(rect.min()) && quadrant.bounds.contains(rect.max())) return &quadrant;
        return nullptr;
    }

    const Rect bounds;
    const int capacity;
    int inserted = 0;
    std::vector<QuadItem> items;  // those that fit into none of the quadrants
    std::vector<Quadtree> quadrants;
};
