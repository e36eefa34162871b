/*
 * Turns the fixed-point outline of a table into colliders of the scene. The physics body and the
 * scene objects are made from the same outline, so both have the same shape up to the rounding to
 * floats. Old rails are cleared first, then pockets, rails and cloth are set up. Whatever lies in
 * the boundary container is destroyed each time, so nothing lasting may be kept there.
 */
#include "game/table/physics/TemplateParser.h"

#include "engine/base/Exception.h"
#include "engine/queries/BoxCollider.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/RailListener.h"

void TemplateParser::describe(TypeDescription<TemplateParser>& type) {
    type.name("TemplateParser")
        .base<Component>()
        .field("boundaryCollidersContainer", &TemplateParser::boundaryCollidersContainer)
        .field("clothSpace", &TemplateParser::clothSpaceGO)
        .field("clothCollider", &TemplateParser::clothCollider);
}

std::shared_ptr<const PoolTablePhysicsBody> TemplateParser::initializeTable(
    const SerializablePoolTableBody& table, const std::vector<Ref<PocketListener>>& pockets) {
    auto body = std::make_shared<const PoolTablePhysicsBody>(table);
    // Runs from the last child to the first, so that the indices still to come stay right even if
    // a child leaves at once.
    for (int i = boundaryCollidersContainer->childCount(); i-- > 0;) destroy(boundaryCollidersContainer->child(i));
    placePockets(table, pockets);
    for (const PoolTableEdge& edge : table.tableEdges()) addRail(edge);
    setClothSpace(body->clothBounds.size().to<Vec3>());
    return body;
}

void TemplateParser::placePockets(const SerializablePoolTableBody& table,
                                  const std::vector<Ref<PocketListener>>& pockets) const {
    const int count = static_cast<int>(table.pocketPositions.size());
    // Pockets and positions are matched by index alone, so their counts must agree.
    if (static_cast<int>(pockets.size()) != count) throw Exception("a table needs a PocketListener for each pocket");
    const std::vector<PoolTableEdge> cushions = table.nonPocketTableEdges();
    for (int id = 0; id < count; ++id) {
        PocketListener& pocket = *pockets[id];
        pocket.id = id;
        pocket.transform().setPosition(table.pocketPositions[id].to<Vec3>());
        // The collider's radius is scaled by its transform, so the scale is divided out: a radius
        // of 0.06 at scale 2 is set as 0.03. The scale must not be zero.
        pocket.pocketCollider->setRadius(static_cast<float>(table.pocketRadius) / pocket.transform().localScale().x);
        std::vector<Vec3> mouth;
        for (const PoolTableEdge& cushion : cushions) {
            if (cushion.railId == id) mouth.push_back(cushion.start.to<Vec3>());
            // The mouth lies between the end of the rail before and the start of the pocket's own.
            // Adding count keeps the index from going negative: pocket 0 of 6 gives (0 + 5) % 6 =
            // 5, the last rail.
            if (cushion.railId == (id + count - 1) % count) mouth.push_back(cushion.end.to<Vec3>());
        }
        pocket.setMouthEdges(std::move(mouth));
    }
}

// A thin strip along the edge that faces the table.
void TemplateParser::addRail(const PoolTableEdge& edge) const {
    const Vec3 start = edge.start.to<Vec3>(), end = edge.end.to<Vec3>(), middle = (start + end) * 0.5f;
    const Vec3 across = flatten(cross(Vec3::up(), end - start));
    Object* const rail = createObject("Rail_" + std::to_string(edge.railId), boundaryCollidersContainer.get());
    rail->layer = GameLayers::Board_Layer_Num;
    rail->transform().setPosition(middle);
    // The table lies around the origin, so -middle points inwards, and across is turned round when
    // it points away. With middle (0, 0, 1) and across (0, 0, 1) the dot product is -1, and the
    // rail faces (0, 0, -1).
    rail->transform().setRotation(lookRotation(dot(across, -middle) < 0 ? -across : across));
    rail->transform().setLocalScale({distance(start, end), 0.003f, 0.001f});
    rail->addComponent<BoxCollider>();
    rail->addComponent<RailListener>().id = edge.railId;
}

void TemplateParser::setClothSpace(Vec3 size) const {
    clothSpaceGO->transform().setLocalScale({size.x * 0.98f, 0.5f, size.z * 0.98f});
    clothCollider->transform().setLocalScale({size.x, 0.1f, size.z});
    // Half the thickness of 0.1 below zero, so that the top of the cloth is at height 0.
    clothCollider->transform().setPosition({0, -0.05f, 0});
}
