// What the shaders are told, and that all tables of the game can be built.

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Quality.h"
#include "engine/scene/Resources.h"
#include "game/table/effects/BallInstanceSupport.h"
#include "game/table/effects/BallMeshController.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/render/lighting/PoolLightRig.h"
#include "game/table/render/meshes/TableMeshes.h"
#include "game/table/render/parts/ITableComponent.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "tests/game/table/render/RenderTest.h"

using testing::ElementsAre;

namespace {

using TableLookTest = RenderTest;

// Builds the table templates among the resources, then looks at single sides of a table's
// appearance: cues and balls that load late, the cloth, the values that lights send, and the
// resolution and smoothing chosen for a device. For late loads the asset source is put on hold and
// paths are released one by one, so the test picks the order of arrival. What shaders would get is
// read from property blocks and global properties. The count at the end of this first test keeps
// an empty resource list from passing as success.
TEST_F(TableLookTest, EveryTableTemplateShowsSomething) {
    int count = 0;
    for (const std::string& path : resources().list<Template>()) {
        if (!path.starts_with("PoolTables/")) continue;
        const auto loaded = resources().load<Template>(path);
        ASSERT_TRUE(loaded) << path;
        // Lights and lamps have to load as well, but they are not built or asked for renderers.
        if (path.find("Lighting") != path.npos || path.find("Lamp") != path.npos) continue;
        const auto renderers = instantiate(loaded)->getComponent<ITableComponent>()->getRenderers();
        EXPECT_FALSE(renderers.empty()) << path;
        for (const Ref<Renderer>& renderer : renderers) {
            // A cast to a reference throws when a part brings another kind of renderer, so the
            // test fails here instead of skipping it.
            const auto& shown = dynamic_cast<const MeshRenderer&>(*renderer);
            EXPECT_TRUE(shown.mesh && !shown.mesh->triangles().empty() && shown.sharedMaterial()) << path;
        }
        ++count;
    }
    EXPECT_GT(count, 500);
}

TEST_F(TableLookTest, TheSliderShowsTheCueThatWasAskedForLast) {
    const std::string folder = "Prefabs/PoolAssets/Cues/UI/";
    assets->texts = {{folder + "slow", "object Slow\n  Image"}, {folder + "quick", "object Quick\n  Image"}};
    assets->isHolding = true;
    auto& slider =
        *instantiate(resources().load<Template>("table/controls/PowerSlider"))->getComponent<DraggableShotSlider>();
    slider.setCue("slow");
    slider.setCue("quick");
    // The cue asked for last arrives first. The slower one comes when its place is taken and must
    // leave neither a second picture nor a stray object in the scene.
    for (const char* const cue : {"quick", "slow"}) {
        assets->release(folder + cue);
        headless.frames(2);
    }
    const Object& place = *slider.object().findChild("Groove/Way/Cue/Picture");
    ASSERT_EQ(place.childCount(), 1);
    EXPECT_THAT(place.child(0)->name, testing::StartsWith("Quick"));
    EXPECT_FALSE(findObject("Slow"));
}

TEST_F(TableLookTest, APreviewBallKeepsItsLookUntilTheNextIsThere) {
    const auto path = [](const std::string& id) { return BallMeshController::pathOf(id, "ball_mesh"); };
    for (const std::string id : {"cueball_2", "cueball_9"})
        assets->texts[path(id)] = "object Ball\n  BallMeshController  meshId=" + id;
    auto& ball = createObject("Preview")->addComponent<BallInstanceSupport>();
    // Joins the ids of all balls below the preview, so two at once would read as both ids in a row
    // and none as an empty string.
    const auto shown = [&] {
        headless.frames(2);
        std::string ids;
        for (const auto* const mesh : ball.object().getComponentsInChildren<BallMeshController>()) ids += mesh->id();
        return ids;
    };
    ball.setCueBallId("cueball_2");
    assets->isHolding = true;
    ball.setCueBallId("cueball_9");
    EXPECT_EQ(shown(), "cueball_2");
    assets->release(path("cueball_9"));
    EXPECT_EQ(shown(), "cueball_9");
    // The hold is still on and nothing is released, so this ball can only come from what was
    // loaded before. Two requests in all confirm it.
    ball.setCueBallId("cueball_2");
    EXPECT_EQ(shown(), "cueball_2");
    EXPECT_EQ(assets->asked.size(), 2u);
}

// Wherever a ball can lie there is cloth below it, and none in the holes.
TEST_F(TableLookTest, ClothFitsThePhysics) {
    for (const int feet : {7, 8, 9}) {
        const TableShape& shape = TableShape::ofSize(feet);
        const std::shared_ptr<Mesh> cloth = clothMesh(shape);
        // Looks for a triangle that has the place on the same side of all three edges. For corners
        // (0, 0), (0, 1), (1, 1) and the place (0.25, 0.75) the products are -0.25, -0.25 and
        // -0.5, so all three count. The small tolerance takes in places on an edge between two
        // triangles. A corner below height 0 ends the count early, so cloth that hangs down covers
        // nothing.
        const auto isCovered = [&](Vec2 place) {
            const std::vector<std::uint32_t>& corners = cloth->triangles();
            for (std::size_t i = 0; i < corners.size(); i += 3) {
                int turns = 0;
                for (std::size_t side = 0; side < 3; ++side) {
                    const Vec3 a = cloth->vertices[corners[i + side]], b = cloth->vertices[corners[i + (side + 1) % 3]];
                    if (a.y < 0 || b.y < 0) break;
                    turns += (b.x - a.x) * (place.y - a.z) - (b.z - a.z) * (place.x - a.x) <= 1e-7f;
                }
                if (turns == 3) return true;
            }
            return false;
        };
        // The grid runs from border to border with the borders included, 41 by 21 places, and
        // leaves out those within a pocket's radius.
        for (int i = -20; i <= 20; ++i)
            for (int j = -10; j <= 10; ++j) {
                const Vec2 place = {shape.cloth.x * static_cast<float>(i) / 20,
                                    shape.cloth.y * static_cast<float>(j) / 10};
                const bool isHole = std::ranges::any_of(
                    shape.pockets, [&](Vec2 pocket) { return distance(pocket, place) < shape.pocketRadius; });
                if (!isHole) EXPECT_TRUE(isCovered(place)) << feet << " feet: " << place.x << " " << place.y;
            }
        for (const Vec2 pocket : shape.pockets) EXPECT_FALSE(isCovered(pocket)) << feet;
    }
}

TEST_F(TableLookTest, LightRigsTellTheShaders) {
    auto& rig = createObject("Rig")->addComponent<PoolLightRigV2>();
    rig.ambientGradient0 = {0.2f, 0.2f, 0.2f, 1};
    rig.ambientGradient1 = {0.5f, 0.5f, 0.5f, 1};
    rig.ambientGradient2 = {0.6f, 0.6f, 0.6f, 1};
    rig.ambientIntensity = 2;
    rig.applyEnvironmentSettings();
    const auto sent = [](const char* name) { return globalProperties().getVector(propertyId(name)); };
    // The second and third colours are sent as differences to the one before, times the intensity:
    // 0.2 * 2 = 0.4, (0.5 - 0.2) * 2 = 0.6 and (0.6 - 0.5) * 2 = 0.2. Adding them up gives the
    // gradient back.
    EXPECT_NEAR(sent("_GlobalAmbientLight0").x, 0.4f, 1e-6f);
    EXPECT_NEAR(sent("_GlobalAmbientLight1").x, 0.6f, 1e-6f);
    EXPECT_NEAR(sent("_GlobalAmbientLight2").x, 0.2f, 1e-6f);
    EXPECT_EQ(sent("_PoolTableDirValues"), (Vec4{0.7f, 1, 2, 1}));
    EXPECT_EQ(sent("_PoolTableAttenValues"), (Vec4{1.75f, 1, 0.753786f, 4.35f}));
}

TEST_F(TableLookTest, ValuesReachARendererTogether) {
    Object& object = *createObject("Marker");
    auto& renderer = object.addComponent<MeshRenderer>();
    auto& block = object.addComponent<BlockPropertyController>();
    const PropertyId glow = propertyId("_Glow"), fade = propertyId("_FadeIn");
    // Values wait so that they can be handed over in one go. The shorter wait of 1 also takes
    // along the value that could have waited for 3.
    block.setFloat(glow, 0.5f, 3);
    block.setFloat(fade, 0.25f, 1);  // the earliest wish counts for both
    headless.frames();
    EXPECT_FALSE(renderer.block().has(glow));
    headless.frames();
    EXPECT_EQ(renderer.block().getFloat(glow), 0.5f);
    EXPECT_EQ(renderer.block().getFloat(fade), 0.25f);
}

TEST(RenderQuality, ResolutionForTheDevice) {
    struct Case {
        RenderQualityManager::Size native;
        float inches;
        RenderQualityManager::Size expected;
    };
    for (const Case& device :
         {Case{{1080, 2340}, 6, {720, 1560}}, Case{{1600, 2560}, 10, {1080, 1728}}, Case{{1000, 1600}, 10, {750, 1200}},
          Case{{720, 1280}, 5, {540, 960}}, Case{{1002, 1002}, 10, {752, 752}}, Case{{1006, 1006}, 10, {754, 754}}})
        EXPECT_EQ(RenderQualityManager::limitedResolution(device.native, device.inches, ""), device.expected)
            << device.native.width;
}

// One manager sees all the frames, so each line builds on the one before. Frames of 0.2 seconds
// are left out of the judgement: 20 of them last 4 seconds and change nothing, while 2.5 seconds
// of 0.05 halve the samples. About 33 seconds of short frames bring them back to 4.
TEST_F(TableLookTest, QualityStepsDownWhereFramesAreLong) {
    quality().isSoftware = false;
    createObject("Quality")->addComponent<RenderQualityManager>();
    const auto samplesAfter = [](int frames, float seconds) {
        while (frames-- > 0) gameFrame().run(seconds);
        return quality().antiAliasing;
    };
    EXPECT_EQ(samplesAfter(100, 1 / 30.f), 4);
    EXPECT_EQ(samplesAfter(20, 0.2f), 4) << "a scene was loaded";
    EXPECT_EQ(samplesAfter(20, 1 / 60.f), 4);
    EXPECT_EQ(samplesAfter(50, 0.05f), 2);
    EXPECT_EQ(samplesAfter(100, 0.05f), 1);
    EXPECT_EQ(samplesAfter(2000, 1 / 60.f), 4) << "the busy spell is over";
}

TEST_F(TableLookTest, WithoutHdThePictureIsDrawnSmallerInTheSameWindow) {
    Screen::setResolution(800, 1600, false);
    auto& settings = createObject("Quality")->addComponent<RenderQualityManager>();
    // The player's choice counts before the default. The picture shrinks to three quarters, while
    // the native width must stay 800, or a second call would shrink it again.
    settings.applyHdChoice({.defaultToHd = true, .useHd = false});
    EXPECT_EQ(Screen::size(), (Vec2{600, 1200}));
    EXPECT_EQ(Screen::nativeWidth(), 800);
    EXPECT_FALSE(Screen::isFullScreen());
    settings.applyScreenResolutionLimits(false, false);
    EXPECT_EQ(Screen::size(), (Vec2{800, 1600}));
}

TEST_F(TableLookTest, CuesOfTheSideOnTurn) {
    const auto path = [](const char* name) { return "Prefabs/PoolAssets/Cues/" + std::string(name); };
    assets->texts[path("Cue_1")] = "object First\n  Cue3DMesh";
    assets->texts[path("Cue_2")] = "object Second\n  Cue3DMesh";
    auto& controller = createObject("Cue")->addComponent<Cue3DController>();
    const auto shown = [&] {
        std::vector<std::string> names;
        for (int i = 0; i < controller.object().childCount(); ++i)
            if (const Object* const cue = controller.object().child(i); cue->isAlive() && cue->isActive())
                names.push_back(cue->name);
        return names;
    };
    assets->isHolding = true;
    controller.setCueActive(true);
    controller.setUserCue("cue_1");
    controller.setUserCue("cue_2");
    assets->release(path("Cue_2"));
    assets->release(path("Cue_1"));  // too late
    EXPECT_THAT(shown(), ElementsAre("Second"));
    // The turn passes to the opponent, who has no cue yet. The user's cue must not stay in view in
    // the meantime.
    controller.setTurn(false);
    EXPECT_THAT(shown(), ElementsAre());

    controller.setOpponentCue("cue_3");
    assets->release(path("Cue_3"));
    headless.frames();
    EXPECT_EQ(headless.takeFailures().size(), 1u);  // there is no such cue
    assets->texts[path("Cue_3")] = "object Third\n  Cue3DMesh";
    // The same cue is asked for again after its load failed. The failure must not be remembered as
    // the answer, or the cue could not appear once it exists.
    controller.setOpponentCue("cue_3");
    assets->release(path("Cue_3"));
    EXPECT_THAT(shown(), ElementsAre("Third"));
}

}  // namespace
