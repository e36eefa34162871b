// Tables, balls and pockets in the scene, without a shot.
#include "engine/queries/Queries.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/Geometry.h"
#include "game/table/physics/RailListener.h"
#include "tests/game/table/physics/TableTest.h"

// Examines tables, balls, pockets and their stored form while nothing is being shot. The table is
// set up again in several sizes and felt out with ray casts, poses are passed between ball and
// body, and pocketed balls are left to fall. Other tests ask the pockets and the geometry helpers
// about places on the cloth, and the last one needs no table: it checks the JSON of fixed-point
// numbers.
TEST_F(TableTest, SetUpAgainItIsOneTable) {
    // Counted before the table is set up again. If init left the old rails in the scene, the count
    // below would grow with each size.
    const std::size_t rails = table->poolTablePhysicsBody().edgeRects.size();
    for (const int size : {7, 9, 8}) {
        SCOPED_TRACE(size);
        table->init(size);
        frames();
        EXPECT_EQ(findAll<RailListener>().size(), rails);
        const Vec3 cloth = table->clothBounds().extents;
        const Hit rail = rayCast({onCloth(0.3f, 0), Vec3::forward()}, 1, GameLayers::Board_Layer_Mask);
        EXPECT_FALSE(rail) << "rails are higher than the middle of a ball";
        // A sphere of the ball's radius touches the cushion that the thin ray passed under. It
        // starts in the middle and its centre stops one radius short, hence the distance of
        // cloth.z - 0.035.
        const Hit cushion = sphereCast(onCloth(0.3f, 0), 0.035f, Vec3::forward(), 1, GameLayers::Board_Layer_Mask);
        ASSERT_TRUE(cushion);
        EXPECT_EQ(cushion.collider->getComponent<RailListener>()->id, 1);
        EXPECT_NEAR(cushion.distance, cloth.z - 0.035f, 0.002f);
        for (const Ref<PocketListener>& pocket : table->pocketListeners) {
            ASSERT_EQ(pocket->mouthEdges().size(), 2u) << pocket->id;
            const Vec3 target = pocket->target();
            EXPECT_LT(distance(target, pocket->mouthEdges()[0]), 0.12f) << pocket->id;
            // The table lies around the origin, so -target points from the pocket to the middle,
            // and the inward normal must lean that way.
            EXPECT_GT(dot(pocket->getInwardsNormal(), -target), 0) << pocket->id;
        }
    }
}

// Sends a pose from ball to body and back and compares it exactly, without tolerance, because a
// simulation repeats only if it starts from the same bits.
TEST_F(TableTest, PosesKeepTheirBits) {
    // A shifted and tilted table makes local and world poses differ, so that rounding on the way
    // between them would show.
    table->transform().setPosition({0.1f, 0.2f, 0.3f});
    table->transform().setEulerAngles({3, 40, 5});
    putBalls({{0.123456789f, 0.035f, -0.3f}, {0.001f, 0.035f, 1e-9f}});
    for (const Ref<PoolBall>& ball : balls) {
        const FVector3 position = ball->fPosition();
        const FQuat rotation = FQuat::from(euler(10, 20, 30));
        ball->setRotation(rotation.to<Quat>());
        ball->setPosition(position.to<Vec3>());
        ball->syncSceneTransform();
        EXPECT_EQ(ball->listener->body().position, position);
        EXPECT_EQ(ball->listener->body().rotation, rotation);
        ball->syncBodyProperties();
        EXPECT_EQ(ball->fPosition(), position);
        EXPECT_EQ(ball->fRotation(), rotation);
        EXPECT_EQ(ball->transform().position(), ball->position());
    }
}

TEST_F(TableTest, APocketedBallRollsAndDrops) {
    putBalls({onCloth(1.1f, 0.57f), onCloth(1.12f, 0.55f)});
    for (const Ref<PoolBall>& ball : balls) {
        ball->setInPocketState(true, 2);
        ball->listener->OnEnterPocket(*table->pocketListeners[2]);
    }
    // After a fifth of a second the ball is still rolling just below the cloth; half a second
    // later it has dropped far out of sight.
    headless.run(0.2f);
    EXPECT_NEAR(balls[0]->position().y, -0.08f, 0.04f);
    // This ball is taken back while its roll is under way. Whatever moves it must let go, or it
    // would not stay where it is put.
    balls[1]->setInPocketState(false, -1);  // put back on the table
    balls[1]->setPosition(onCloth(0, 0));
    headless.run(0.5f);
    EXPECT_LT(balls[0]->position().y, -100);
    EXPECT_EQ(balls[1]->position(), onCloth(0, 0));
}

TEST_F(TableTest, SidePocketsArePlayedThroughTheirMouth) {
    // The place (0.6, 0.5) appears twice: pocket 1 cannot be played from there, while pocket 0
    // can. The refusal thus depends on the angle to the mouth and not on the place alone.
    const struct {
        int pocket;
        Vec3 from;
        bool canTarget;
    } cases[] = {
        {1, onCloth(0, 0), true},        {1, onCloth(0.3f, 0.2f), true},    {1, onCloth(0.6f, 0.5f), false},
        {4, onCloth(-0.2f, 0.1f), true}, {4, onCloth(-0.6f, -0.5f), false}, {0, onCloth(0.6f, 0.5f), true},
    };
    for (const auto& [pocket, from, canTarget] : cases)
        EXPECT_EQ(table->pocketListeners[pocket]->canTargetFrom(from), canTarget) << pocket << " from " << from.x;
}

TEST_F(TableTest, AFreePlaceIsFoundForABall) {
    putBalls({onCloth(0, 0)});
    const auto place = [&](std::optional<Vec3> desired) {
        return Geometry::ReactivateBallInCube(0.035f, table->clothSpace(), GameLayers::Cloth_Layer_Mask,
                                              GameLayers::Balls_Layer_Mask, desired);
    };
    // A free place is returned exactly as desired.
    EXPECT_EQ(place(onCloth(0.5f, 0.2f)), onCloth(0.5f, 0.2f));
    const auto besides = place({});
    ASSERT_TRUE(besides);
    // With no wish any place will do, but the centres must be two radii apart, 2 * 0.035 = 0.07,
    // or the balls would overlap.
    EXPECT_GE(distance(*besides, balls[0]->position()), 0.07f);
    // Only the coordinate outside the space is pulled in: x = 9 is far off the table, z = 0.1 is
    // inside and stays.
    EXPECT_EQ(Geometry::ClampPositionInCube(onCloth(9, 0.1f), 0.035f, table->breakSpace()).z, 0.1f);
}

TEST(FixedPointJson, HoldsRawIntegers) {
    // One is written as 4294967296, which is 2 to the power of 32. The smallest and largest values
    // are included because a reader that went through double would lose their last digits.
    const BallMechanicalData ball{
        3, -1, {Fix64::one, Fix64::zero, -Fix64::one}, {{}, {}, Fix64::minValue, Fix64::maxValue}, false};
    const std::string text =
        R"({"id":3,"pocketId":-1,"position":{"x":4294967296,"y":0,"z":-4294967296},)"
        R"("rotation":{"x":0,"y":0,"z":-9223372036854775808,"w":9223372036854775807},"outOfTable":false})";
    EXPECT_EQ(toJson(ball), text);
    EXPECT_EQ(fromJson<BallMechanicalData>(text), ball);
    const FImpulse strike{{Fix64::half, {}, {}}, {{}, Fix64::one, {}}, Fix64::half};
    EXPECT_EQ(fromJson<FImpulse>(toJson(strike)), strike);
    // A fraction, a point without z and a fraction inside a point are refused, not rounded or
    // filled in.
    for (const char* const broken :
         {R"({"shotSpinPower":1.0})", R"({"point":{"x":1,"y":2}})", R"({"point":{"x":1,"y":2,"z":0.5}})"})
        EXPECT_FALSE(tryFromJson<FImpulse>(broken)) << broken;
}
