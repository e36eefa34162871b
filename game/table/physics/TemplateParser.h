// Sets up the colliders of a table after its template.
#pragma once
#include <memory>
#include <vector>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/physics/simulation/PoolTablePhysicsBody.h"

class BoxCollider;
class PocketListener;

class TemplateParser : public Component {
public:
    static void describe(TypeDescription<TemplateParser>& type);

    Ref<Object> boundaryCollidersContainer;
    Ref<Object> clothSpaceGO;  // its scale is the size of the cloth
    Ref<BoxCollider> clothCollider;

    // Replaces what an earlier table left.
    std::shared_ptr<const PoolTablePhysicsBody> initializeTable(const SerializablePoolTableBody& table,
                                                                const std::vector<Ref<PocketListener>>& pockets);

private:
    void placePockets(const SerializablePoolTableBody& table, const std::vector<Ref<PocketListener>>& pockets) const;
    void addRail(const PoolTableEdge& edge) const;
    void setClothSpace(Vec3 size) const;
};
