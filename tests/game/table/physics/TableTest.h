// A table with balls in a headless scene.
#pragma once
#include "engine/audio/AudioTypes.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/queries/QueryTypes.h"
#include "engine/scene/Resources.h"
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

    void putBalls(const std::vector<Vec3>& places) {
        const auto data = resources().load<PoolEngineData>("table/engine");
        for (const Vec3 place : places) {
            PoolBall& ball = *instantiate(data->ballTemplates.at(balls.size()))->getComponent<PoolBall>();
            ball.transform().setPosition(place);
            balls.emplace_back(&ball);
        }
        table->initializeBallColliders(balls, true);
    }

    std::shared_ptr<SimConfig> shot(Vec3 impulse, std::shared_ptr<RuzuDuzuPlayer> player = nullptr) {
        const Vec3 point = balls[0]->position() - normalize(impulse) * balls[0]->radius;
        const FImpulse strike{FVector3::from(point), FVector3::from(impulse), Fix64::half};
        auto config = makeOwner<SimConfig>(player, balls, strike, std::make_shared<AimState>(), true);
        config->actualShotPlayer = player;
        return config;
    }

    PhysicsManager* table;
    std::vector<Ref<PoolBall>> balls;
};
