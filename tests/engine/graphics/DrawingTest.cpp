// Draws small pictures off screen, with the real driver, and reads them back.
#include <atomic>
#include <chrono>
#include <dlfcn.h>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <latch>
#include <pthread.h>
#include <thread>

#include "engine/base/Log.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Window.h"
#include "engine/math/Quat.h"

using testing::HasSubstr;

namespace {

const PropertyId color = propertyId("_Color"), mainTexture = propertyId("_MainTex");

// Fills the whole picture with a colour that may come from anywhere, at a depth of its own.
constexpr std::string_view plainText = R"(shader Plain
keyword _GREEN
property color _Color 0 0 0 1 instanced
pass Main blend alpha
vertex
    void main() { gl_Position = toClip(toWorld(position)); }
fragment
    void main() {
        result = _Color;
    #ifdef _GREEN
        result = vec4(0.0, 1.0, 0.0, 1.0);
    #endif
    }
)";

// Gives each test a hidden window, a small target, a square that fills the view and a material
// that shows _Color unchanged. The window is the first member, so its context is there before the
// others are made and goes after them.
class DrawingTest : public testing::Test {
protected:
    DrawingTest() {
        // The corners run clockwise as the viewer sees them and reach exactly to the edges of the
        // view in drawn, so the square covers each pixel of the target.
        square.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        square.uvs[0] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        square.triangles() = {0, 1, 2, 0, 2, 3};
        square.apply();
    }
    // The global properties outlive the test, and a colour left in them would reach the next one.
    ~DrawingTest() override { globalProperties().clear(); }

    // Draws the items into the target and returns its lower left pixel, which speaks for the whole
    // picture when the square isn't moved.
    Color32 drawn(std::span<const DrawItem> items) {
        draw({.projection = orthographic(-1, 1, -1, 1, -5, 5), .target = &target}, items);
        return readPixels(target)->pixels()[0];
    }

    Window window{{.title = "Test", .width = 64, .height = 64, .visible = false}};
    RenderTarget target{{.width = 8, .height = 8, .depthBits = 24}};
    Mesh square;
    Material plain{Shader::parse(plainText, "plain", "")};
};

TEST_F(DrawingTest, TheNearestValueWins) {
    PropertySet partBlock, block, surroundings;
    const DrawItem item{
        .mesh = &square, .material = &plain, .partBlock = &partBlock, .block = &block, .surroundings = &surroundings};
    // No set holds a value yet, so the default in the shader's own text applies.
    EXPECT_EQ(drawn({&item, 1}), (Color32{0, 0, 0, 255}));
    // The sets are filled from the weakest to the strongest and none is emptied, so each round
    // shows that the new one wins over those before it. Red runs through 50, 100, 150, 200 and
    // 250; the last addition wraps round, but that value isn't used.
    std::uint8_t red = 50;
    for (PropertySet* set :
         {&globalProperties(), &surroundings, static_cast<PropertySet*>(&plain), &block, &partBlock}) {
        set->setColor(color, toColor(Color32{red, 0, 0, 255}));
        EXPECT_EQ(drawn({&item, 1}).r, red);
        red = static_cast<std::uint8_t>(red + 50);
    }
    setGlobalKeyword("_GREEN", true);
    EXPECT_EQ(drawn({&item, 1}), (Color32{0, 255, 0, 255}));
    // The destructor clears the properties, so the keyword is switched off here.
    setGlobalKeyword("_GREEN", false);
}

TEST_F(DrawingTest, TransparentThingsCoverEachOtherFromBackToFront) {
    Material glass = plain;
    // In this queue the farther item has to be drawn first, whatever the order in the list.
    glass.renderQueue = 3000;
    PropertySet red, blue;
    red.setColor(color, {1, 0, 0, 0.5f});
    blue.setColor(color, {0, 0, 1, 0.5f});
    // The view looks along -z, so the higher z is nearer.
    DrawItem items[] = {{.mesh = &square, .material = &glass, .block = &red, .world = translation({0, 0, 1})},
                        {.mesh = &square, .material = &glass, .block = &blue, .world = translation({0, 0, -1})}};
    // Blue is farther and comes first, leaving 128 on black. Red at one half then halves that to
    // 64 and adds 128 of its own. In the order of the list, red and blue would be swapped.
    EXPECT_EQ(drawn(items), (Color32{128, 0, 64, 255}));
    items[0].order = -1;  // under the other one, though it is nearer
    EXPECT_EQ(drawn(items), (Color32{128, 0, 0, 255})) << "the nearer one has written its depth";
}

TEST_F(DrawingTest, EqualThingsNeedOneCall) {
    // Made at full size at once, because the items keep pointers to the blocks and a growing
    // vector would move them.
    std::vector<PropertySet> blocks(16);
    std::vector<DrawItem> items;
    for (PropertySet& block : blocks) {
        // The number of items so far serves as a counter, so the reds run from 0 to 15/16 and no
        // two blocks are alike.
        block.setColor(color, {static_cast<float>(items.size()) / 16, 0, 0, 1});
        items.push_back({.mesh = &square, .material = &plain, .block = &block, .layer = 3});
    }
    resetDrawStatistics();
    drawn(items);
    // The items share mesh and material and differ in _Color alone, which the shader declares as
    // instanced.
    EXPECT_EQ(drawStatistics().drawCalls, 1);
    EXPECT_EQ(drawStatistics().items, 16);
    blocks[7].setFloat(propertyId("_Other"), 1);  // no value that may differ within a call
    resetDrawStatistics();
    drawn(items);
    // Item 7 now needs a call of its own and splits the row: 0 to 6, 7, and 8 to 15.
    EXPECT_EQ(drawStatistics().drawCalls, 3);
    resetDrawStatistics();
    // The items lie on layer 3, whose bit is the one missing from the mask.
    draw({.target = &target, .cullingMask = ~(1u << 3)}, items);
    EXPECT_EQ(drawStatistics().drawCalls, 0);
}

TEST_F(DrawingTest, EdgesAreSmoothAndTargetsCanBeSampled) {
    RenderTarget smooth({.width = 8, .height = 8, .mips = true, .samples = 4});
    plain.setColor(color, Color::white());
    // A pixel is 0.25 wide here. The shift puts the square's left edge at -0.9, inside the first
    // pixel, which is therefore partly covered and turns grey, while the last one stays full.
    const DrawItem item{.mesh = &square, .material = &plain, .world = translation({0.1f, 0, 0})};
    draw({.projection = orthographic(-1, 1, -1, 1, -5, 5), .target = &smooth, .background = Color::black()},
         {&item, 1});
    const auto picture = readPixels(smooth);
    EXPECT_EQ(picture->pixels()[7].r, 255);
    EXPECT_GT(picture->pixels()[0].r, 0);
    EXPECT_LT(picture->pixels()[0].r, 255);
    // Level 3 is reached by halving 8 to 4, 2 and 1. About 95 % of the picture is white, so some
    // 242 is expected.
    EXPECT_GT(readPixels(smooth, 0, 3)->pixels()[0].r, 200);  // the smallest picture is the average

    // With the left and right ends exchanged, the first pixel shows what was the last one, fully
    // white.
    blit(smooth, &target, nullptr, 0, {.uvMin = {1, 0}, .uvMax = {0, 1}});
    EXPECT_EQ(readPixels(target)->pixels()[0].r, 255) << "mirrored";
    smooth.release();
    // A second release must do no harm.
    smooth.release();
    PropertySet set;
    // The set doesn't keep a texture alive. The temporary here is its sole owner, so it is gone
    // after this statement, and the set must answer with null.
    set.setTexture(mainTexture, std::make_shared<RenderTarget>(TargetDescription()));
    EXPECT_EQ(set.getTexture(mainTexture), nullptr);
}

TEST_F(DrawingTest, ATextureDrawnSmallShowsItsAverage) {
    // Half of the 84 pixels get a red of 200, so the average is 100, while green is 60 throughout.
    // Seven rows can't be halved evenly, hence the tolerance. Picking single pixels would give
    // something near 0 or 200.
    Texture stripes(12, 7, {0, 60, 0, 255});
    for (std::size_t i = 0; i < stripes.pixels().size(); i += 2) stripes.pixels()[i].r = 200;
    stripes.apply();
    RenderTarget dot({.width = 1, .height = 1});
    blit(stripes, &dot);
    const Color32 average = readPixels(dot)->pixels()[0];
    EXPECT_NEAR(average.r, 100, 8);
    EXPECT_EQ(average.g, 60);
}

TEST_F(DrawingTest, FacesOfACubeAreReadInTheirDirection) {
    auto cube = std::make_shared<RenderTarget>(TargetDescription{.width = 4, .height = 4, .cube = true});
    // An empty list of items leaves just the background, so each face is filled with a red that
    // tells its number.
    for (int face = 0; face < 6; ++face)
        draw({.target = cube.get(), .face = face, .background = {static_cast<float>(face) * 0.2f, 0, 0, 1}}, {});
    Material mirror(Shader::parse(R"(shader Mirror
property cube _Cube black
pass Main
vertex
    void main() { gl_Position = toClip(toWorld(position)); }
fragment
    void main() { result = texture(_Cube, vec3(0.0, -1.0, 0.0)); }
)",
                                  "mirror", ""));
    const DrawItem item{.mesh = &square, .material = &mirror};
    // The property's declared default, black, takes the place of the cube.
    EXPECT_EQ(drawn({&item, 1}).r, 0) << "without a cube";
    mirror.setTexture(propertyId("_Cube"), cube);
    // 3 times 0.2 is 0.6, and 0.6 of 255 is 153.
    EXPECT_EQ(drawn({&item, 1}).r, 153) << "face 3 is -y";
}

TEST_F(DrawingTest, EveryShaderOfTheGameCompiles) {
    std::string errors;
    const LogSink log([&](LogLevel level, const std::string& text) {
        if (level == LogLevel::error) errors += text + "\n";
    });
    for (const std::string& name : shaderNames()) {
        const auto shader = findShader(name);
        // Step 0 has no keyword, and step n switches on keyword n - 1, hence the limit that
        // includes the size.
        for (std::size_t on = 0; on <= shader->keywords.size(); ++on) {  // none, then each of them
            Material material(shader);
            if (on > 0) material.setKeyword(shader->keywords[on - 1], true);
            const DrawItem item{.mesh = &square, .material = &material};
            // The picture doesn't matter here. The draw puts this variant to use, so that what the
            // log says about it lands in errors.
            drawn({&item, 1});
        }
    }
    // Comparing the text, not a count, prints the messages themselves when the test fails.
    EXPECT_EQ(errors, "");
}

TEST_F(DrawingTest, ABrokenShaderIsNamedAndSeen) {
    const std::string folder = testing::TempDir() + "shaders";
    std::filesystem::create_directories(folder);
    // The temporary stream closes the file at the end of the statement, so it is complete before
    // the folder is set.
    std::ofstream(folder + "/a.shader") << "shader No Blend\npass Main blend sometimes\n";
    std::ofstream(folder + "/b.shader")
        << "shader No Type\npass Main\nvertex\n    void main() { gl_Position = "
           "toClip(position); }\nfragment\n    void main() {\n        result = nothing;\n    }\n";
    setShaderFolder(folder);
    std::string log;
    const LogSink sink([&](LogLevel, const std::string& text) { log += text + "\n"; });
    const Color32 magenta = {255, 0, 255, 255};
    // An error in the description, one in the shader's code and an unknown name all end in the
    // same loud colour instead of an exception.
    for (const char* name : {"No Blend", "No Type", "Unknown"}) {
        const Material material(findShader(name));
        const DrawItem item{.mesh = &square, .material = &material};
        EXPECT_EQ(drawn({&item, 1}), magenta) << name;
    }
    EXPECT_THAT(log, HasSubstr("a.shader:2: there is no \"sometimes\"; there are: off alpha"));
    EXPECT_THAT(log, HasSubstr("b.shader:7("));
    // The folder applies to the whole process, and later tests need the game's shaders.
    setShaderFolder("content/shaders");
}

#if defined(__GLIBC__) && !__has_feature(thread_sanitizer)
// The function is looked up the way a driver gets it.
TEST(WindowTest, ADriversMutexIsDestroyedOnlyOnceItsHolderHasGivenItBack) {
    const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    // Makes sure that the mutex is held before destroy is called.
    std::latch isHeld(1);
    std::atomic<bool> wasGivenBack = false;
    // Declared after what it uses, so at the end of the test the thread is joined before the
    // mutex, the latch and the flag go.
    const std::jthread holder([&] {
        pthread_mutex_lock(&mutex);
        isHeld.count_down();
        // Leaves time for destroy to be called while the mutex is still held.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        // Set before the unlock, so a destroy that waited for the unlock must find it true.
        wasGivenBack = true;
        pthread_mutex_unlock(&mutex);
    });
    isHeld.wait();
    // The C library's own function reports a held mutex as busy; 0 means that the call waited.
    EXPECT_EQ(destroy(&mutex), 0);
    EXPECT_TRUE(wasGivenBack);
}
#endif

}  // namespace
