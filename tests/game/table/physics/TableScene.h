// A table in the scene of the running application, and balls on it: for tests and benchmarks.
#pragma once
#include "engine/data/Files.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/Json.h"
#include "game/app/GameTypes.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"

// Only x and z vary; the height is the same for every place, so all balls start level.
constexpr Vec3 onCloth(float x, float z) { return {x, 0.035f, z}; }

// A shot of tests/data/shots/.
struct RecordedShot {
    std::vector<BallMechanicalData> balls;
    FImpulse impulse;
    static void describe(TypeDescription<RecordedShot>& type) {
        type.field("balls", &RecordedShot::balls).field("impulse", &RecordedShot::impulse);
    }
    static RecordedShot read(const std::string& name) {
        return fromJson<RecordedShot>(readFile("tests/data/shots/" + name + ".json"));
    }
};

struct TableScene {
    TableScene() {
        // The types are registered before the template is loaded, because its PhysicsManager
        // component can only be made from a known type.
        registerGameTypes();
        table = instantiate(resources().load<Template>("table/PhysicsTable"))->getComponent<PhysicsManager>();
        table->init(8);
    }

    // The cue ball first. Balls that were there go.
    void putBalls(const std::vector<Vec3>& places) {
        table->clearAllColliders();
        for (const Ref<PoolBall>& ball : balls) destroy(&ball->object());
        // The list has to be empty before the loop, since its size names the next template: the
        // first place gets table/balls/0, the second table/balls/1.
        balls.clear();
        for (const Vec3 place : places) {
            Object* const ball = instantiate(resources().load<Template>("table/balls/" + std::to_string(balls.size())));
            ball->transform().setPosition(place);
            balls.emplace_back(ball->getComponent<PoolBall>());
        }
        table->initializeBallColliders(balls, true);
    }
    void putBalls(const RecordedShot& shot) {
        std::vector<Vec3> places;
        // Only the positions are taken from the record. Its order decides which template a ball
        // gets, so the cue ball must be first there too.
        for (const BallMechanicalData& ball : shot.balls) places.push_back(ball.position.to<Vec3>());
        putBalls(places);
    }

    // Towards a place on the table; the impulse of a hard break is about 1.
    FImpulse strike(float x, float z, float impulse) const {
        // The target is given the cue ball's own height, which keeps the direction level. The
        // place must differ from that of the ball, or there is no direction to normalize.
        const Vec3 from = balls[0]->position(), direction = normalize(Vec3{x, from.y, z} - from);
        // The point of contact lies one radius behind the centre, so the impulse goes through the
        // middle. A ball at x = -0.5 aimed at x = 0 is struck at x = -0.5 - radius.
        return {FVector3::from(from - direction * balls[0]->radius), FVector3::from(direction * impulse), Fix64::half};
    }
    std::shared_ptr<SimConfig> shot(const FImpulse& strike, const PhysicsManager::Player& player = nullptr) const {
        auto simConfig = makeOwner<SimConfig>(player, balls, strike, nullptr, true);
        simConfig->actualShotPlayer = player;
        return simConfig;
    }

    PhysicsManager* table;
    // The cue ball is at index 0. strike reads it unchecked, so putBalls must have run with at
    // least one place.
    std::vector<Ref<PoolBall>> balls;
};
