// The effects inside a table's parts, and the scene that shows all tables.
#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/table/render/lighting/PlanarElements.h"
#include "game/table/render/loading/TableVerifier.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableEffects.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"
#include "tests/support/HeadlessTest.h"

namespace {

class TableEffects : public HeadlessTest {
protected:
    // The types must be known before a test's template text names them, and once for the whole
    // suite is enough.
    static void SetUpTestSuite() { registerGameTypes(); }
};

TEST_F(TableEffects, APartPlaysItsSparksAndItsLightAfterAnUnseenPreload) {
    auto& part = *make(R"(object Pocket  tag=TableComponent
  TableComponent  animator=/
  TableSubComponentAnimator  animatedParticles=[Sparks]  animatedLights=[Light]
  use table/PocketSparks as Sparks
  object Light
    PlanarDynamicLight
    TableAnimatedPlanarLight  animDelay=0.5  animDuration=1  lightIntensity=[(0, 1, 0, 0), (1, 1, 0, 0)]
)")
                      .getComponent<TableComponent>();
    const auto& sparks = find<ParticleSystem>("Sparks");
    const auto opacity = [&] { return sparks.block().getFloat(ShaderPropertyConstants::kAnimatedFadeOpacity); };
    auto& light = find<PlanarDynamicLight>("Light");
    light.intensity = 1;
    // Preloading emits one particle at opacity 0, so the effect is set up without being seen.
    // Running the animation has to bring the opacity back to 1.
    part.preloadParticles();
    EXPECT_EQ(sparks.particleCount(), 1);
    EXPECT_EQ(opacity(), 0);

    part.runAnimation({}, false);
    EXPECT_EQ(opacity(), 1);
    // The times add up: the checks come 0.3, 0.8 and 1.8 seconds after the start. With a delay of
    // 0.5 and a duration of 1 the light burns from 0.5 to 1.5, and its curve is 1 throughout, so
    // the intensities are 0, 1 and 0.
    for (const auto& [seconds, intensity] : {std::pair(0.3f, 0), {0.5f, 1}, {1, 0}}) {
        headless.run(seconds);
        EXPECT_EQ(light.shaderProp_Intensity(), intensity);
        if (seconds < 0.4f) EXPECT_GT(sparks.particleCount(), 3);
    }
}

TEST_F(TableEffects, AGroupShowsItsHiddenThingsForItsTime) {
    const Object& group = make(R"(object Show
  TableGroupAnimation  animSet={animationTime: 3, hideWhenNotAnimating: [Flames]}
  object Flames
)");
    // The flames are hidden as soon as the group exists, before any animation has run.
    EXPECT_FALSE(findObject("Flames"));
    group.getComponent<TableGroupAnimation>()->startAnimation();
    // The two checks, after 2.9 and 3.1 seconds, enclose the animation time of 3.
    headless.run(2.9f);
    EXPECT_TRUE(findObject("Flames"));
    headless.run(0.2f);
    EXPECT_FALSE(findObject("Flames"));
}

TEST_F(TableEffects, AFollowerKeepsItsPlaceOnItsNodeAndEndsWithIt) {
    // The target is written "arm" while the object is called Arm, so the name must be found
    // regardless of case.
    make(R"(object Part  tag=TableComponent
  TableComponent
  object Arm
  object Torch  position=(0, 0, 1)
    FollowFBXParent  targetName=arm  destroyIfTargetDestroyed=true
)");
    find("Arm").transform().setEulerAngles({0, 90, 0});
    frames();
    // A quarter turn of the arm about y carries the torch from (0, 0, 1) to (1, 0, 0): it keeps
    // its place relative to the node, though it isn't its child.
    EXPECT_LT(distance(find("Torch").transform().position(), {1, 0, 0}), 1e-4f);
    destroy(&find("Arm"));
    frames(2);
    EXPECT_FALSE(findObject("Torch"));
}

TEST_F(TableEffects, AnOrnamentBlocksACameraThatIsNearOrLooksPastIt) {
    auto& camera = createObject("Camera")->addComponent<Camera>();
    // A fixed aspect fixes the width of the view, on which the case at the edge depends.
    camera.setAspect(1);
    // The ornament stands at (1.4, 0, 0.8) and each camera looks at the middle of the table. The
    // eye at (2.8, 0.5, 1.6) is twice as far out in the same direction, so the view passes over
    // the ornament; this blocks an ordinary camera but not an action camera. From (-2.8, 0.5,
    // -1.6) the ornament is beyond the middle and blocks nothing.
    const struct {
        const char* name;
        Vec3 eye;
        bool isActionCamera, isBlocked;
    } cases[] = {{"beside it", {1.4f, 1, 1.3f}, true, true},
                 {"behind it", {2.8f, 0.5f, 1.6f}, false, true},
                 {"behind it, in a fly-by", {2.8f, 0.5f, 1.6f}, true, false},
                 {"above the table", {0.6f, 0.5f, 0.3f}, false, false},
                 {"across the table", {-2.8f, 0.5f, -1.6f}, false, false},
                 {"with it at the edge", {0.2f, 0.5f, 2.4f}, false, false}};
    for (const auto& row : cases) {
        camera.transform().setPosition(row.eye);
        camera.transform().lookAt({});
        EXPECT_EQ(CameraInvisibilityTrigger::isCameraBlocked(camera, {1.4f, 0, 0.8f}, 0.5f, row.isActionCamera),
                  row.isBlocked)
            << row.name;
    }
}

TEST_F(TableEffects, TheVerifierBuildsEveryTableAtEveryLevel) {
    createTableServices();
    const SceneOperation load = scenes().load("TableVerifier", SceneMode::additive);
    // The end of the load only means that the scene is there. The tables are built in later
    // frames, hence the second wait, and find needs the scene, hence the assertion.
    ASSERT_TRUE(headless.runUntil([&] { return load.isDone(); }));
    EXPECT_TRUE(headless.runUntil([&] { return find<TableVerifier>("Tables").verifiedTables() == 5 * 4 + 1; }));
}

}  // namespace
