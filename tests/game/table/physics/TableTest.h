// A table in a headless scene, and balls on it.
#pragma once
#include "engine/audio/AudioTypes.h"
#include "engine/queries/QueryTypes.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/PoolEngineData.h"
#include "game/table/physics/TablePhysicsTypes.h"
#include "tests/support/HeadlessTest.h"

class TableTest : public HeadlessTest {
protected:
    TableTest() {
        static const bool registered = (registerAudioTypes(), registerQueryTypes(), registerTablePhysicsTypes(), true);
        static_cast<void>(registered);
        table = instantiate(resources().load<Template>("table/PhysicsTable"))->getComponent<PhysicsManager>();
        table->init(8);
    }

    // The cue ball first.
    void putBalls(const std::vector<Vec3>& places) {
        const auto data = resources().load<PoolEngineData>("table/engine");
        for (const Vec3 place : places) {
            Object* const ball = instantiate(data->ballTemplates.at(balls.size()));
            ball->transform().setPosition(place);
            balls.emplace_back(ball->getComponent<PoolBall>());
        }
        table->initializeBallColliders(balls, true);
    }

    // Towards a place on the table; the impulse of a hard break is about 1.
    FImpulse strike(float x, float z, float impulse) const {
        const Vec3 from = balls[0]->position(), direction = normalize(Vec3{x, from.y, z} - from);
        return {FVector3::from(from - direction * balls[0]->radius), FVector3::from(direction * impulse), Fix64::half};
    }
    std::shared_ptr<SimConfig> shot(const FImpulse& strike, const PhysicsManager::Player& player = nullptr) const {
        auto simConfig = makeOwner<SimConfig>(player, balls, strike, nullptr, true);
        simConfig->actualShotPlayer = player;
        return simConfig;
    }
    bool runUntilTheBallsRest() {
        headless.finishWorkers();
        return headless.runUntil([&] { return !table->anyShotInProgress(); }, 3000);
    }

    PhysicsManager* table;
    std::vector<Ref<PoolBall>> balls;
};

constexpr Vec3 onCloth(float x, float z) { return {x, 0.035f, z}; }
