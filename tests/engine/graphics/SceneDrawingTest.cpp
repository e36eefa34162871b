// Cameras and renderers of a scene. Most of it needs no picture: projections and values are exact without one.
#include <gtest/gtest.h>

#include "engine/app/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Projector.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr float frameTime = 1.0f / 60;

// Settings for an application without a window; a test that needs a picture opens its own.
ApplicationSettings headless() {
    ApplicationSettings settings;
    settings.headless = true;
    return settings;
}

// Gives each test an application of its own, a screen of 200 x 100 and a square two units wide.
// The members are made before the constructor's body runs, so the application exists when the
// resolution is set.
class Scenery : public testing::Test {
protected:
    Scenery() {
        Screen::setResolution(200, 100, false);
        square->vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        square->triangles() = {0, 1, 2, 0, 2, 3};
        square->apply();
    }

    template<class T>
    T& make(const char* name, Vec3 position = {}) {
        // The object is placed before the component is added, so the component starts at its final
        // position. The reference stays good as long as the object lives.
        Object* const object = createObject(name);
        object->transform().setPosition(position);
        return object->addComponent<T>();
    }

    std::shared_ptr<Application> application = makeOwner<Application>(headless());
    std::shared_ptr<Mesh> square = std::make_shared<Mesh>("Square");
};

TEST_F(Scenery, PointsGoToTheScreenAndBack) {
    Camera& camera = make<Camera>("Camera", {0, 0, -10});
    // The main camera is found by this tag, and further down only while it is enabled.
    camera.object().tag = "MainCamera";
    camera.fieldOfView = 90;
    EXPECT_EQ(Camera::main(), &camera);
    struct Case {
        Vec3 world, screen;
    };
    // 90 degrees: at 10 metres the view is 20 metres high, and on 200 x 100 pixels 40 metres wide.
    for (const Case& point :
         {Case{{0, 0, 0}, {100, 50, 10}}, Case{{10, 5, 0}, {150, 75, 10}}, Case{{0, 0, -20}, {100, 50, -10}}}) {
        // For (10, 5, 0), 10 of 20 metres to the right gives 100 + 50 = 150 pixels, and 5 of 10
        // metres up gives 50 + 25 = 75. The third number is the distance along the view. It is
        // negative behind the camera and must survive the way back.
        EXPECT_TRUE(distance(camera.worldToScreen(point.world), point.screen) < 1e-3f);
        EXPECT_TRUE(distance(camera.screenToWorld(point.screen), point.world) < 1e-3f);
    }
    // The same pixel as above: from the camera at z = -10, the ray passes through (10, 5, 0).
    EXPECT_TRUE(distance(camera.screenRay({150, 75}).direction, normalize(Vec3{10, 5, 10})) < 1e-4f);

    camera.orthographic = true;
    // Distance no longer shrinks anything: the point lies in the upper right corner of a view 10
    // high and 20 wide, and its depth is 3 + 10.
    EXPECT_TRUE(distance(camera.worldToScreen({10, 5, 3}), {200, 100, 13}) < 1e-3f);
    Screen::setResolution(100, 100, false);
    EXPECT_EQ(camera.aspect(), 1);
    camera.setEnabled(false);
    EXPECT_EQ(Camera::main(), nullptr);
}

TEST_F(Scenery, AMaterialOfOnesOwnLeavesTheSharedOneAlone) {
    const PropertyId color = propertyId("_Color");
    MeshRenderer &one = make<MeshRenderer>("One"), &other = make<MeshRenderer>("Other");
    const auto shared = std::make_shared<Material>(findShader("Lit"), "wood");
    one.setSharedMaterial(shared);
    other.setSharedMaterial(shared);
    // The first call for material() gives this renderer a copy of its own, and later calls return
    // the same one. The colour must therefore reach neither the other renderer nor the shared
    // material.
    one.material().setColor(color, Color::red());
    EXPECT_EQ(&one.material(), &one.material());
    EXPECT_EQ(other.sharedMaterial(), shared);
    EXPECT_EQ(shared->getColor(color), Color::white());

    PropertySet block;
    block.setFloat(color, 1);
    one.setBlock(block);
    // The block is changed and used again, so setBlock has to take a copy: one keeps 1, and part 1
    // of other gets 2.
    block.setFloat(color, 2);
    other.setBlock(block, 1);
    EXPECT_EQ(one.block().getFloat(color), 1);
    EXPECT_EQ(other.block(1).getFloat(color), 2);
    // A block for one part isn't the block for the whole renderer.
    EXPECT_TRUE(other.block().isEmpty());
}

// Sits beside a renderer and notes the name of each camera that is about to draw it, in that
// order.
struct Watcher : Component, RenderListener {
    static void describe(TypeDescription<Watcher>&) {}
    void onWillRender(Camera& camera) override { seenBy.push_back(camera.object().name); }
    std::vector<std::string> seenBy;
};

TEST_F(Scenery, CamerasDrawWhatTheirLayersShow) {
    // Late is made first but has the greater depth, so the order seen below comes from depth and
    // not from creation.
    Camera &late = make<Camera>("Late", {0, 0, -5}), &early = make<Camera>("Early", {0, 0, -5});
    late.depth = 2;
    // This camera shows layer 3 alone, while Early keeps its default mask.
    late.cullingMask = maskOf(3);
    MeshRenderer& shown = make<MeshRenderer>("Shown");
    shown.mesh = square;
    shown.setSharedMaterial(std::make_shared<Material>(findShader("Unlit")));
    Watcher& watcher = shown.object().addComponent<Watcher>();
    shown.object().layer = 3;
    gameFrame().run(frameTime);
    EXPECT_EQ(watcher.seenBy, (std::vector<std::string>{"Early", "Late"}));
    // One object, drawn once for each camera.
    EXPECT_EQ(drawStatistics().drawCalls, 2);
    early.setEnabled(false);
    // The remaining camera doesn't show layer 4, so the next frame draws nothing.
    shown.object().layer = 4;
    gameFrame().run(frameTime);
    EXPECT_EQ(drawStatistics().drawCalls, 0);
    // Works for a disabled camera too, and adds its call to the count of the last frame.
    early.renderOnce();
    EXPECT_EQ(drawStatistics().drawCalls, 1);
    destroy(&shown.object());
    early.renderOnce();
    // The count is still 1, so this second renderOnce has added nothing.
    EXPECT_EQ(drawStatistics().drawCalls, 1) << "destroyed things are gone at once";
}

TEST_F(Scenery, ParticlesEndWithoutAScreen) {
    ParticleSystem& sparks = make<ParticleSystem>("Sparks");
    sparks.duration = 0.5f;
    sparks.emissionRate = 20;
    sparks.bursts = {{0, 5}};
    sparks.lifetime = {0.25f, 0.25f};
    sparks.play();
    const auto run = [](float seconds) {
        // Runs whole frames, so it may go on for up to a frame longer than asked.
        for (float t = 0; t < seconds; t += frameTime) gameFrame().run(frameTime);
    };
    run(0.1f);
    // Five from the burst and 20 per second for 0.1 seconds make about seven; six leaves room for
    // the length of a frame.
    EXPECT_GE(sparks.particleCount(), 6);
    run(0.5f);
    // 0.6 seconds have passed and emission lasts 0.5. A particle born near the end lives until
    // about 0.75, so the system still plays now and no longer at 0.85.
    EXPECT_FALSE(sparks.isEmitting());
    EXPECT_TRUE(sparks.isPlaying()) << "the last ones still fly";
    run(0.25f);
    EXPECT_FALSE(sparks.isPlaying());
    sparks.emit(3);
    // The three new particles must go at once, without living out their time.
    sparks.stop(true, true);
    EXPECT_EQ(sparks.particleCount(), 0);
}

TEST_F(Scenery, LoopedBurstsComeInEachLoopUntilTheirObjectSleeps) {
    ParticleSystem& fountain = make<ParticleSystem>("Fountain");
    fountain.looping = true;
    fountain.duration = 0.1f;
    fountain.emissionRate = 0;
    fountain.bursts = {{0, 1}};
    fountain.lifetime = {100, 100};
    fountain.play();
    // 0.25 seconds with loops of 0.1 give bursts at 0, 0.1 and 0.2. The time ends midway through a
    // loop, so small rounding errors can't change the count, and a lifetime of 100 keeps them all.
    for (int i = 0; i < 25; ++i) gameFrame().run(0.01f);
    EXPECT_EQ(fountain.particleCount(), 3);
    fountain.object().setActive(false);
    EXPECT_FALSE(fountain.isPlaying()) << "whoever waits for its end would wait for ever";
}

// One picture with everything in it: a renderer that draws nothing, or in the wrong place, shows in its pixel.
TEST_F(Scenery, EveryKindOfRendererIsSeen) {
    Window window({.title = "Test", .width = 64, .height = 64, .visible = false});
    window.update();
    Camera& camera = make<Camera>("Camera", {0, 0, -5});
    camera.orthographic = true;
    // The view reaches from -4 to 4, so things have to be placed within that square.
    camera.orthographicSize = 4;
    camera.background = Color::black();
    // Reads the single pixel that shows this point of the plane z = 0.
    const auto at = [&](float x, float y) {
        const Vec3 pixel = camera.worldToScreen({x, y, 0});
        return readPixels({pixel.x, pixel.y, 1, 1})->pixels()[0];
    };
    const auto plain = std::make_shared<Material>(findShader("Unlit"));
    plain->renderQueue = 2000;  // solid, so that projectors hit it

    MeshRenderer& mesh = make<MeshRenderer>("Mesh", {-2, 2, 0});
    mesh.mesh = square;
    mesh.setSharedMaterial(plain);
    PropertySet red;
    red.setColor(propertyId("_Color"), Color::red());
    mesh.setBlock(red);

    SpriteRenderer& sprite = make<SpriteRenderer>("Sprite", {2, 2, 0});
    sprite.sprite = Sprite::of(std::make_shared<Texture>(200, 200, Color32{0, 255, 0, 255}));

    LineRenderer& line = make<LineRenderer>("Line");
    // The test reads the pixel at the middle point, where the two segments meet.
    line.setPositions(std::vector<Vec3>{{-3, -2, 0}, {-2, -2, 0}, {-1, -2, 0}});
    line.setColor(Color::blue());

    // Looks along +z like the camera, at the left half of the red square.
    Projector& shadow = make<Projector>("Projector", {-2.5f, 2, -1});
    // Half the height, so the light covers x from -3 to -2, while the red square reaches from -3
    // to -1. The pixel at -2.5 is halved to 128, and the one at -1.5 must stay full red.
    shadow.orthographicSize = 0.5f;
    shadow.material = std::make_shared<Material>(findShader("Projected Shadow"));
    shadow.material->setTexture(propertyId("_ShadowTex"), std::make_shared<Texture>(4, 4, Color32{128, 128, 128, 255}));

    const auto room = std::make_shared<RenderTarget>(TargetDescription{.width = 4, .height = 4, .cube = true});
    for (int face = 0; face < 6; ++face) draw({.target = room.get(), .face = face, .background = Color::blue()}, {});
    // The probe stands where the mirror is. Nobody sets _ReflectionCube by hand, so blue can reach
    // the mirror only through the probe; without it the shader's default is black.
    make<ReflectionProbe>("Probe", {0, 3, 0}).texture = room;
    MeshRenderer& mirror = make<MeshRenderer>("Mirror", {0, 3, 0});
    mirror.mesh = square;
    mirror.setSharedMaterial(std::make_shared<Material>(Shader::parse(R"(shader Mirror
property cube _ReflectionCube black
pass Main cull off
vertex
    void main() { gl_Position = toClip(toWorld(position * 0.5)); }
fragment
    void main() { result = texture(_ReflectionCube, vec3(0.0, 0.0, 1.0)); }
)",
                                                                      "mirror", "")));

    ParticleSystem& particles = make<ParticleSystem>("Particles", {2, -2, 0});
    // One particle that starts at the object's own position and doesn't move, so the pixel to look
    // at is known.
    particles.shape.kind = EmissionKind::Point;
    particles.speed = {0, 0};
    particles.size = {1, 1};
    particles.emit(1);

    gameFrame().run(frameTime);
    EXPECT_EQ(at(-1.5f, 2), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(at(-2.5f, 2), (Color32{128, 0, 0, 255})) << "in the projector's light";
    EXPECT_EQ(at(0, 3), (Color32{0, 0, 255, 255})) << "what the probe has";
    EXPECT_EQ(at(2, 2), (Color32{0, 255, 0, 255}));
    EXPECT_EQ(at(-2, -2), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(at(2, -2), (Color32{255, 255, 255, 255}));
    // Nothing stands in the middle, so this catches a renderer that draws where it shouldn't.
    EXPECT_EQ(at(0, 0), (Color32{0, 0, 0, 255}));
}

TEST_F(Scenery, AStillPictureIsKeptAndNeverStale) {
    Window window({.title = "Test", .width = 64, .height = 64, .visible = false});
    window.update();
    Camera& camera = make<Camera>("Camera", {0, 0, -5});
    camera.orthographic = true;
    camera.orthographicSize = 4;
    const PropertyId color = propertyId("_Color"), dim = propertyId("_GlobalDim");
    const auto picture = std::make_shared<Texture>(2, 2, Color32{0, 255, 0, 255});
    std::vector<MeshRenderer*> things;
    // Eight things one unit apart, from -3.5 to 3.5, each 0.8 wide at this scale, so that they
    // don't overlap.
    for (int i = 0; i < 8; ++i) {
        MeshRenderer& thing = *things.emplace_back(&make<MeshRenderer>("Thing", {static_cast<float>(i) - 3.5f, 0, 0}));
        // Thing 0 gets its own mesh, because one of the changes below bends its triangles and the
        // others should keep theirs.
        thing.mesh = i == 0 ? std::make_shared<Mesh>(*square) : square;
        // One material for each thing, so a colour set on one leaves its neighbours as they are.
        thing.setSharedMaterial(std::make_shared<Material>(findShader(i == 1 ? "Lit" : "Unlit")));
        thing.sharedMaterial()->setTexture(propertyId("_MainTex"), picture);
        thing.transform().setLocalScale({0.4f, 0.4f, 1});
    }
    ParticleSystem& sparks = make<ParticleSystem>("Sparks", {0, 3, 0});
    PropertySet red;
    red.setColor(color, Color::red());
    // Runs some frames and returns the screen. The draw statistics read after it belong to the
    // last of those frames.
    const auto draw = [](int frames = 1) {
        for (int i = 0; i < frames; ++i) gameFrame().run(frameTime);
        return captureScreen()->pixels();
    };

    // None of the changes is undone, so each one starts from the picture that the earlier ones
    // have left, and their order matters.
    const struct {
        const char* what;
        std::function<void()> make;
    } changes[] = {{"a thing moves",
                    [&] {
                        things[3]->transform().setPosition({1, 3, 0});
                    }},
                   {"a thing goes", [&] { things[2]->setEnabled(false); }},
                   {"its own values", [&] { things[4]->setBlock(red); }},
                   {"its material", [&] { things[5]->sharedMaterial()->setColor(color, Color::blue()); }},
                   {"the light", [&] { globalProperties().setFloat(dim, 0.5f); }},
                   {"a texture is loaded again",
                    [&] {
                        // One pixel turns yellow among the green ones. The next change, of the
                        // filter, can be seen only because the texture is no longer of one colour.
                        picture->pixels()[0] = {255, 255, 0, 255}, picture->apply();
                    }},
                   {"it is smoothed otherwise", [&] { picture->setFilter(TextureFilter::nearest); }},
                   {"triangles", [&] { things[0]->mesh->vertices[1].y = 9, things[0]->mesh->apply(); }},
                   {"particles fly", [&] { sparks.emit(30); }},
                   {"the camera turns",
                    [&] {
                        camera.transform().rotate({0, 0, 10}, Space::local);
                    }},
                   {"its background", [&] { camera.background = Color::white(); }},
                   {"the window's size", [&] { window.setSize(80, 64, false), window.update(); }}};
    // Inside the loop, make is the function of the change and hides the fixture's method.
    for (const auto& [what, make] : changes) {
        // 90 frames are a second and a half. After them the picture must be at rest, and the last
        // frame must have shown the kept one without a single draw call.
        const auto before = draw(90);  // until the particles have gone
        EXPECT_EQ(drawStatistics().drawCalls, 0) << "before " << what;
        make();
        // A single frame, so the change has to show at once.
        const auto after = draw();
        EXPECT_TRUE(after != before) << what;
        camera.setEnabled(false);  // which forgets the picture
        camera.setEnabled(true);
        // With the kept picture forgotten, this one is drawn afresh, and it must equal the one
        // shown before. Flying particles differ from frame to frame, so the comparison is left out
        // while there are some.
        if (sparks.particleCount() == 0) EXPECT_TRUE(after == draw()) << what;
    }
    // The value is global and not part of the application, so it is removed for the tests that
    // follow.
    globalProperties().remove(dim);
}

}  // namespace
