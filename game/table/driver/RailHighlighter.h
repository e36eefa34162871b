// Lights up a cushion that a called shot must use.
#pragma once
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Canvas;
class PhysicsManager;
struct PoolTableEdge;

class RailHighlighter : public Component {
public:
    static void describe(TypeDescription<RailHighlighter>& type);

    Event<bool> onRailHighlighted;
    Event<Vec3> onRailHit;  // where the ball is; only while the rail is lit

    int railId = 0;
    Vec3 railNormal;  // into the table
    Vec3 railCenterWithOffset;

    RailHighlighter& init(const PoolTableEdge& nonPocketTableEdge, float edgeVisualHeight,
                          PhysicsManager& physicsManager);
    void enable(bool highlight);
    bool isFacing(Vec3 pocketPosition) const;

    static Vec3 getRailNormal(const PoolTableEdge& tableEdge);
    static Vec3 getCanvasPosition(const PoolTableEdge& tableEdge, float edgeVisualHeight);
    // The top of the cushions of the table in the scene.
    static float getBumperVisualHeight();

private:
    Ref<Canvas> canvas;
    Ref<Transform> frontImage, topImage;
};
