// Baked light, reflections and the effects of the whole picture.
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Window.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/loading/TableReflectionHandler.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"
#include "game/table/render/postfx/PoolCameraRenderEffects.h"
#include "game/table/render/postfx/ScreenDimmer.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/reflections/MirrorScript.h"
#include "game/table/render/utils/ArtHelpers.h"
#include "game/table/render/utils/FOVUtil.h"
#include "game/table/render/utils/RenderTextureUtils.h"
#include "tests/game/table/render/RenderTest.h"

using testing::ElementsAre;
using Pass = PlanarLightRenderer::PlanarDynamicPass;

namespace {

// Bakes a table's light and shadows, loads its reflection probes, draws its mirrors and fades the
// picture, and compares the results with numbers that can be worked out by hand. Scenes come from
// components or short template texts, and results are read from baked pixels, property blocks or
// the global shader properties. Freeing pictures, baking probes and fading go on in later frames,
// so frames have to run between such a call and its check. The globals are shared, which is why
// some tests also watch them return to 0.
class TableLightTest : public RenderTest {
protected:
    static Vec4 vector(const PropertySet& values, const char* name) { return values.getVector(propertyId(name)); }
    static float global(const char* name) { return globalProperties().getFloat(propertyId(name)); }

    // Dark at the place, all over the picture's box.
    static Ref<BasePlanarShadow> shadowAt(Vec3 place, float size) {
        auto& shadow = createObject("Shadow")->addComponent<PlanarShadowDecal>();
        shadow.transform().setPosition(place);
        shadow.transform().setLocalScale({size, size, 1});
        shadow.texture = Texture::plain("white");
        shadow.intensity = 0.5f;
        shadow.mirrorZ = false;
        return &shadow;
    }
};

// Each step draws into the target that the step before it left alone, and the smoothing at the end
// has to land in the buffer. Three steps are fixed and each shadow or light adds one, so the count
// decides the start: no extra step or two start in the buffer, one starts in the twin.
TEST_F(TableLightTest, EveryBakeEndsInItsBuffer) {
    constexpr bool buffer = true, twin = false;
    using Renderer = PlanarLightRenderer;
    EXPECT_THAT(Renderer::bakeSteps(0, 0),
                ElementsAre(Renderer::BakeStep{Pass::StaticInit, buffer}, Renderer::BakeStep{Pass::StaticInit, twin},
                            Renderer::BakeStep{Pass::StaticSmooth, buffer}));
    EXPECT_THAT(Renderer::bakeSteps(1, 0),
                ElementsAre(Renderer::BakeStep{Pass::StaticInit, twin}, Renderer::BakeStep{Pass::StaticInit, buffer},
                            Renderer::BakeStep{Pass::AddStaticShadow, twin, 0},
                            Renderer::BakeStep{Pass::StaticSmooth, buffer}));
    // The last number counts on through shadows and lights together: the shadow is 0, so the first
    // light is 1.
    EXPECT_THAT(
        Renderer::bakeSteps(1, 1),
        ElementsAre(Renderer::BakeStep{Pass::StaticInit, buffer}, Renderer::BakeStep{Pass::StaticInit, twin},
                    Renderer::BakeStep{Pass::AddStaticShadow, buffer, 0},
                    Renderer::BakeStep{Pass::StaticLights, twin, 1}, Renderer::BakeStep{Pass::StaticSmooth, buffer}));
}

// With the real driver: one shadow on each side, as many as it takes to end on either target.
TEST_F(TableLightTest, ShadowsArriveWhereTheyStand) {
    const Window window({.title = "Test", .width = 64, .height = 64, .visible = false});
    auto& renderer = createObject("Table")->addComponent<PlanarLightRenderer>();
    renderer.renderState = PlanarLightRenderer::PlanarRenderState::Required;
    // Reads the alpha at a place on the table. The picture is 3.5 units wide around the origin, so
    // x = 1 lies at 1 / 3.5 + 0.5 = 0.786 of its width. Places must stay from -1.75 to just below
    // 1.75, and the picture has to be square, since one size serves rows and columns.
    const auto shadeAt = [&](float x, float z) {
        const auto picture = readPixels(*renderer.getBuffer(PlanarDynamicDir::Top));
        const int size = picture->width();
        const auto pixel = [&](float place) {
            return static_cast<std::size_t>((place / 3.5f + 0.5f) * static_cast<float>(size));
        };
        return static_cast<int>(picture->pixels()[pixel(z) * size + pixel(x)].a);
    };
    PlanarElements elements;
    elements.staticShadows_Top = {shadowAt({1, 0, 0.5f}, 0.2f)};
    renderer.setPlanarElements(elements);
    renderer.compileStaticLighting();
    // The shadow is 0.2 wide around x = 1 and ends at 0.9, so x = 0.8 stays at 0. Half of 255 is
    // 127.5 and may round either way.
    EXPECT_NEAR(shadeAt(1, 0.5f), 127, 1);
    EXPECT_NEAR(shadeAt(-1, 0.5f), 127, 1);  // mirrored
    EXPECT_EQ(shadeAt(1, -0.5f), 0);
    EXPECT_EQ(shadeAt(0.8f, 0.5f), 0);

    // This one is 0.4 wide and reaches from 0.8 to 1.2. It adds a step to the bake, which
    // therefore starts on the other target than before.
    elements.staticShadows_Top.push_back(shadowAt({1, 0, 0.5f}, 0.4f));
    renderer.setPlanarElements(elements);
    renderer.compileStaticLighting();
    EXPECT_NEAR(shadeAt(1, 0.5f), 191, 2);  // half of the half
    EXPECT_NEAR(shadeAt(0.85f, 0.5f), 127, 1);
}

// The box begins with a width, its half and its reciprocal: 1.3, 0.65 and 1 / 1.3 from the front.
// From above the width is 3.5, the same that the baked picture covers, so baking and looking up
// have to change together.
TEST_F(TableLightTest, RenderersLearnWhereTheyAreOnThePicture) {
    struct Case {
        PlanarDynamicDir dir;
        Vec4 selectX, selectY, alterY, box;
    };
    for (const Case& side :
         {Case{
              PlanarDynamicDir::Top, {1, 0, 0, 0.5f}, {0, 1, 0, 0}, {1 / 3.5f, 0.5f, 1, 0}, {3.5f, 1.75f, 1 / 3.5f, 1}},
          Case{PlanarDynamicDir::Front,
               {-1, 0, 1, 1},
               {1, 0, 0, 0},
               {1, 0.775f, 1 / 1.3f, 0},
               {1.3f, 0.65f, 1 / 1.3f, 0}},
          Case{PlanarDynamicDir::Side, {0, 1, 1, 0}, {1, 0, 0, 0}, {1, 0.8f, 1, 0}, {1, 0.5f, 1, 0}}}) {
        const PropertySet values = PlanarLightController::planarValues(TablePartType::sidePocket, side.dir);
        EXPECT_EQ(vector(values, "_Planar_SelectX"), side.selectX);
        EXPECT_EQ(vector(values, "_Planar_SelectY"), side.selectY);
        EXPECT_LT(length(vector(values, "_Planar_AlterY") - side.alterY), 1e-6f);
        EXPECT_LT(length(vector(values, "_Planar_Box_Desc") - side.box), 1e-6f);
        EXPECT_EQ(vector(values, "_Planar_Receive_Vals"), (Vec4{1, 0.5f, 0, 0}));
    }
}

// Tables without light of their own free the pictures, unless the next table needs them in the same frame.
TEST_F(TableLightTest, PicturesGoWhenNoTableNeedsThem) {
    Object& table = *createObject("Table");
    auto& controller = table.addComponent<PlanarLightController>();
    auto& renderer = *table.getComponent<PlanarLightRenderer>();
    PlanarElements elements;
    elements.staticShadows_Top = {shadowAt({}, 1)};
    const auto use = [&](const PlanarElements& next) {
        controller.setPlanarElements(next);
        controller.compileStaticLighting();
    };
    use(elements);
    const auto picture = renderer.getBuffer(PlanarDynamicDir::Top);
    // No frame runs between giving the pictures up and needing them again. Freeing waits for a
    // later frame and is called off by the new bake, so the same picture stays in use.
    use({});
    use(elements);
    headless.frames();
    EXPECT_EQ(renderer.getBuffer(PlanarDynamicDir::Top), picture);
    use({});
    headless.frames();
    EXPECT_FALSE(renderer.getBuffer(PlanarDynamicDir::Top));
    EXPECT_EQ(global("_UsePlanarDynamic"), 0);
    use(elements);
    EXPECT_TRUE(renderer.isReady());
}

// The ball's probe takes its own file first, then the room's, and otherwise ends at intensity 0.
// The table's probe takes the room's file or ends at 0; it doesn't fall back on the ball's. The
// handler is reused, so each load also has to replace what the last one left.
TEST_F(TableLightTest, ProbesTakeWhatThereIs) {
    const auto scene = Template::fromText(R"(object Table
  TableReflectionHandler  tableProbe={root: Room, probe: Room}  ballProbe={root: Ball, probe: Ball}
  object Room
    ReflectionProbe
  object Ball
    ReflectionProbe)");
    Object& table = *instantiate(scene);
    auto& handler = *table.getComponent<TableReflectionHandler>();
    const auto load = [&](bool hasRoom, bool hasBall) {
        assets->texts.clear();
        const auto add = [&](const char* kind, const char* intensity) {
            assets->texts["PoolTables/T/Lighting/" + std::string(kind) + " Reflection Probe"] =
                "object Probe\n  ReflectionProbe intensity=" + std::string(intensity);
        };
        if (hasRoom) add("Room", "0.5");
        if (hasBall) add("Ball", "0.25");
        headless.runUntil(handler.loadReflectionProbes("T"));
        return std::vector{handler.tableRefProbe()->getComponent<ReflectionProbe>()->intensity,
                           handler.ballRefProbe()->getComponent<ReflectionProbe>()->intensity};
    };
    EXPECT_THAT(load(true, true), ElementsAre(0.5f, 0.25f));
    EXPECT_THAT(load(true, false), ElementsAre(0.5f, 0.5f));
    EXPECT_THAT(load(false, true), ElementsAre(0, 0.25f));
    EXPECT_THAT(load(false, false), ElementsAre(0, 0));
    // For the table, an object of this name in the scene wins over the room's file; the ball still
    // gets the file's 0.5.
    createObject("Table_Reflection_Probe")->addComponent<ReflectionProbe>().intensity = 0.75f;
    EXPECT_THAT(load(true, false), ElementsAre(0.75f, 0.5f));
}

TEST_F(TableLightTest, AnEmptyProbeIsBakedOnce) {
    const auto scene =
        Template::fromText("object Table\n  TableReflectionHandler  tableProbe={root: /, probe: /}\n  ReflectionProbe");
    Object& table = *instantiate(scene);
    auto& handler = *table.getComponent<TableReflectionHandler>();
    const auto& probe = *table.getComponent<ReflectionProbe>();
    handler.bakeMissingReflectionProbes();
    headless.frames(12);
    // This second owner keeps the texture alive. Without it a newly baked one could come to lie at
    // the same address and pass for the old one.
    const std::shared_ptr<Texture> baked = probe.texture;
    ASSERT_TRUE(baked && baked->isCube());
    handler.bakeMissingReflectionProbes();
    headless.frames(12);
    EXPECT_EQ(probe.texture, baked);
}

TEST_F(TableLightTest, MirrorsShowTheOtherSide) {
    // A plane at height 1: what stands 2 above it is seen 2 below it.
    const Matrix4 mirror = MirrorScript::reflectionMatrix({0, 1, 0, -1});
    EXPECT_EQ(mirror.transformPoint({5, 3, 7}), (Vec3{5, -1, 7}));
    // Each result here is a power of two no larger than the given size: 200 becomes 128 and 300
    // becomes 256. Large sizes are held down further, 1080 to 512 without the flag and 2340 to
    // 1024 with it.
    EXPECT_EQ(MirrorScript::getReducedResolution(1080, false), 512);
    EXPECT_EQ(MirrorScript::getReducedResolution(2340, true), 1024);
    EXPECT_EQ(MirrorScript::getReducedResolution(200, false), 128);
    EXPECT_EQ(MirrorScript::getReducedResolution(300, true), 256);

    // The view remembers earlier calls, so their order matters. The first call draws. The second
    // finds the eye still and yet draws once more, the third draws nothing, and a turn without any
    // change of place starts the drawing again.
    MirrorView view;
    EXPECT_TRUE(view.shouldRender({0, 1, 0}, {}, 0.3f));
    EXPECT_TRUE(view.shouldRender({0, 1.03f, 0}, {}, 0.3f));  // counts as still
    EXPECT_FALSE(view.shouldRender({0, 1, 0}, {}, 0.3f));
    EXPECT_TRUE(view.shouldRender({0, 1, 0}, euler({0, 1, 0}), 0.3f));
}

// The mirror's picture reaches the floor through its property block, so the block tells whether
// the mirror drew. Off comes first, while the block is still empty; the other way round, the test
// would ask for a picture to be removed.
TEST_F(TableLightTest, MirrorsHangOnTheRenderQuality) {
    auto& settings = createObject("Quality")->addComponent<RenderQualityManager>();
    Object& floor = *createObject("Floor");
    auto& renderer = floor.addComponent<MeshRenderer>();
    renderer.mesh = std::make_shared<Mesh>();
    renderer.mesh->vertices = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}};
    renderer.mesh->triangles() = {0, 1, 2};
    renderer.mesh->apply();
    renderer.setSharedMaterial(std::make_shared<Material>(findShader("Unlit")));
    floor.addComponent<BlockPropertyController>();
    floor.addComponent<MirrorScript>().mirrorData = std::make_shared<MirrorData>();
    auto& camera = createObject("Eye")->addComponent<Camera>();
    camera.transform().setPosition({0, 1, -2});
    camera.transform().lookAt({});
    const auto picture = [&] {
        headless.frames(2);
        return renderer.block().getTexture(propertyId("_PlanarReflectionTexture"));
    };
    settings.setEnableMirror(false);
    EXPECT_FALSE(picture());
    settings.setEnableMirror(true);
    EXPECT_TRUE(picture());
}

TEST_F(TableLightTest, HelpersOfTheArt) {
    RenderTarget wide({.width = 1024, .height = 512});
    // Both sides are halved twice. With 0 there is no target at all, not one of the same size, so
    // callers have to expect an empty result.
    const auto smaller = RenderTextureUtils::getDownsampledRenderTexture(wide, 2);
    EXPECT_EQ(std::pair(smaller->width(), smaller->height()), std::pair(256, 128));
    EXPECT_FALSE(RenderTextureUtils::getDownsampledRenderTexture(wide, 0));
    // One pixel is white and one black. The mean is taken in linear light, 0.5, and turned back
    // into sRGB: 1.055 * 0.5^(1 / 2.4) - 0.055 = 0.735. A mean of the stored values would give
    // 0.5.
    Texture halves(2, 1);
    halves.pixels()[1] = {0, 0, 0, 255};
    EXPECT_NEAR(RenderTextureUtils::getAverageColorOfTexture_HQ(halves).r, 0.735f, 0.001f);  // half the light

    // The factor is the quotient of the tangents of the half angles, tan 15 / tan 30 = 0.4641. For
    // 0.05 degrees the quotient would be about 614, but angles that small get a fixed large number
    // instead.
    EXPECT_NEAR(FOVUtil::getScaleFactor(60, 30), 0.4641f, 1e-4f);
    EXPECT_EQ(FOVUtil::getScaleFactor(0.05f, 30), 1000000);

    Mesh mesh;
    mesh.vertices = {{0, 0, 1}, {1, 0, 1}, {0, 1, 1}, {0, 0, 9}, {1, 0, 9}, {0, 1, 9}};
    mesh.triangles() = {0, 1, 2, 3, 4, 5};
    // Seen from the origin, the triangle at z = 9 is behind the one at z = 1 and has to be drawn
    // first for blending. Whole triangles move; the order of their corners stays.
    TransparentSorter::SortTriangles(mesh, createObject("Glass")->transform(), {});
    EXPECT_THAT(mesh.triangles(), ElementsAre(3, 4, 5, 0, 1, 2));
}

TEST_F(TableLightTest, TheRoomFallsBackSeenFromAbove) {
    auto& effects = createObject("Effects")->addComponent<PoolCameraRenderEffects>();
    effects.applyViewSettings(false);
    headless.run(0.1f);
    EXPECT_NEAR(global("_GlobalDim2D"), 0.22f, 0.06f);  // not at once
    headless.run(1);
    EXPECT_NEAR(global("_GlobalDim2D"), 0.5f, 0.01f);
    // A second one goes at once and leaves the first one's value alone.
    createObject("Second")->addComponent<PoolCameraRenderEffects>();
    headless.frames(2);
    EXPECT_NEAR(global("_GlobalDim2D"), 0.5f, 0.01f);
    // The global value outlives the object that set it, so the component has to put it back when
    // it is destroyed, or the picture would stay dim without it.
    destroy(&effects.object());
    headless.frames();
    EXPECT_EQ(global("_GlobalDim2D"), 0);
}

TEST_F(TableLightTest, ADimEndsByItself) {
    Object& object = *createObject("Effects");
    auto& manager = object.addComponent<GlobalRenderEffectsManager>();
    manager.setDimValue(0.5f);
    headless.run(9.9f);
    EXPECT_EQ(global("_GlobalDim"), 0.5f);
    headless.run(0.3f);
    EXPECT_EQ(global("_GlobalDim"), 0);

    auto& dimmer = object.addComponent<ScreenDimmer>();
    dimmer.EffectTimeLength = 0;  // counts as a second
    // The curve stays at 1, so only the end of the playing time can bring the dim back to 0. The
    // checks at 0.9 and 1.1 seconds lie on both sides of that end.
    dimmer.Animation = Curve::constant(1);
    dimmer.play();
    headless.run(0.9f);
    EXPECT_EQ(global("_GlobalDim"), 0.5f);
    headless.run(0.2f);
    EXPECT_EQ(global("_GlobalDim"), 0);
}

}  // namespace
