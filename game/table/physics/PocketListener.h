// A pocket as players aim at it: its middle, its mouth, and from where it can be played.
#pragma once
#include <array>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Pocket;
class SphereCollider;

class PocketListener : public Component {
public:
    static void describe(TypeDescription<PocketListener>& type);
    static constexpr float POCKET_RADIUS = 0.07f;
    static constexpr std::array<int, 6> POCKET_IDS{0, 1, 2, 3, 4, 5};
    static constexpr std::array<int, 3> LEFT_POCKET_IDS{0, 1, 2}, RIGHT_POCKET_IDS{3, 4, 5};
    // The rails that don't touch a pocket.
    static const std::map<int, std::set<int>> nonAdjacentRailsForPocket;

    int id = 0;
    Ref<SphereCollider> pocketCollider;
    Ref<Pocket> pocket;

    float pocketRadius() const;
    Vec3 pocketCenter() const;  // like all points here at the height of the balls' middles
    // A ball that touches a cushion there doesn't come off that cushion.
    bool isNear(Vec3 position) const { return squaredLength(position - pocketCenter()) < 0.044100005f; }
    // Where to aim: towards the mouth, or at the middle from close by.
    Vec3 target() const { return aimPoint; }
    Vec3 getTarget(Vec3 position) const;
    const std::vector<Vec3>& mouthEdges() const { return mouth; }
    // Two points. The pocket must lie in its place by then.
    void setMouthEdges(std::vector<Vec3> positions);
    Vec3 getInwardsNormal() const;  // from the mouth into the table
    // A side pocket only where its mouth can be seen.
    bool canTargetFrom(Vec3 position) const;

private:
    std::vector<Vec3> mouth;
    Vec3 aimPoint;
    Vec3 toFirstEdge, toSecondEdge;  // from the aim point, a little into the table
};
