/*
 * Stands a flat panel along one table edge, switches it on and off, and reports where a ball is
 * when it strikes that edge. init derives the normal, size and position from the edge and leaves
 * the object inactive; enable lights it later. The object's active flag doubles as the lit state,
 * and the rail-hit handler reads it. isFacing works on the normal and centre that init stored, so
 * init has to come first.
 */
#include "game/table/driver/RailHighlighter.h"

#include <strings.h>

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/loading/TableLoader.h"

namespace {

constexpr float OFFSET_HEIGHT = 0.0001f;
constexpr float CENTER_OFFSET = 0.07f;

Vec3 middleOf(const PoolTableEdge& edge) { return (edge.start.to<Vec3>() + edge.end.to<Vec3>()) * 0.5f; }

// Matches on the first seven letters and ignores case, so "Bumpers_Left" counts and "LeftBumpers"
// doesn't.
bool isBumpers(const std::string& name) { return strncasecmp(name.c_str(), "bumpers", 7) == 0; }

}  // namespace

void RailHighlighter::describe(TypeDescription<RailHighlighter>& type) {
    type.name("RailHighlighter")
        .base<Component>()
        .field("canvas", &RailHighlighter::canvas)
        .field("frontImage", &RailHighlighter::frontImage)
        .field("topImage", &RailHighlighter::topImage)
        .field("onRailHighlighted", &RailHighlighter::onRailHighlighted)
        .field("onRailHit", &RailHighlighter::onRailHit);
}

RailHighlighter& RailHighlighter::init(const PoolTableEdge& edge, float edgeVisualHeight, PhysicsManager& physics) {
    railNormal = normalize(flatten(getRailNormal(edge)));
    railId = edge.railId;
    const float height = edgeVisualHeight + OFFSET_HEIGHT;
    auto& panel = static_cast<RectTransform&>(canvas->transform());
    panel.setPosition(getCanvasPosition(edge, height));
    panel.setSizeDelta({distance(edge.start.to<Vec3>(), edge.end.to<Vec3>()), height});
    panel.setForward(railNormal);
    if (topImage) topImage->setRotation(lookRotation(Vec3::up(), railNormal));
    railCenterWithOffset = panel.position() + railNormal * CENTER_OFFSET;
    object().setActive(false);
    physics.OnBallHitRail.add(*this, [this](BallListener& ball, int rail) {
        if (object().isActive() && rail == railId) onRailHit.raise(ball.poolBall->position());
    });
    return *this;
}

void RailHighlighter::enable(bool highlight) {
    object().setActive(highlight);
    onRailHighlighted.raise(highlight);
}

// The sign of the dot product tells the side: positive is the side the normal points to. A point
// exactly level with the offset centre gives 0 and counts as not facing.
bool RailHighlighter::isFacing(Vec3 pocketPosition) const {
    return dot(flatten(pocketPosition - railCenterWithOffset), railNormal) > 0;
}

// The direction of the edge decides the side. An edge running along +x gives (0,1,0) x (1,0,0) =
// (0,0,-1), and swapping start and end would turn the normal round.
Vec3 RailHighlighter::getRailNormal(const PoolTableEdge& edge) {
    return normalize(cross(Vec3::up(), edge.end.to<Vec3>() - edge.start.to<Vec3>()));
}

// The panel's centre goes up by half its height, so the panel reaches from the flattened edge line
// up to that height.
Vec3 RailHighlighter::getCanvasPosition(const PoolTableEdge& edge, float edgeVisualHeight) {
    return flatten(middleOf(edge)) + Vec3::up() * (edgeVisualHeight / 2);
}

float RailHighlighter::getBumperVisualHeight() {
    const TableLoader* const loader = TableLoader::findTableLoader();
    if (loader)
        for (const MeshRenderer* const part : loader->object().getComponentsInChildren<MeshRenderer>())
            if (part->mesh && isBumpers(part->object().name)) return part->mesh->bounds().max().y;
    logAssertion("There are no cushions to be seen; their highlights take the default height");
    return 0.042f;
}
