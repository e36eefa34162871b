// What the canvas really draws, read back from the screen.
#include "engine/async/Frame.h"
#include "engine/base/Random.h"
#include "engine/canvas/Figures.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ModelView.h"
#include "engine/canvas/PictureAtlas.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Resources.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

// Draws into a hidden window of 270 by 480 pixels and reads back what is there. The canvas keeps
// 1080 by 1920 units, so a pixel is four units wide and high. The constructor's body runs once the
// window has been made.
class PixelsTest : public CanvasFixture {
protected:
    PixelsTest() { gameFrame().skip(Phase::draw, false); }  // it draws under `./check --pictures` too

    // At so many units from the middle of the screen.
    Color32 seenAt(Vec2 point) {
        // The frame comes first, so that changes made since the last one are drawn before the
        // pixel is read. {380, 380} then lands on pixel (135 + 95, 240 + 95).
        frames();
        const Vec2 pixel = Screen::size() / 2 + point * canvas.scaleFactor();
        return readPixels({pixel.x, pixel.y, 1, 1})->pixels()[0];
    }

    Window window{{.title = "Pixels", .width = 270, .height = 480, .visible = false}};
    const Color32 black{0, 0, 0, 255}, red{255, 0, 0, 255};
};

TEST_F(PixelsTest, MasksRoundAndFadeAndLightAdds) {
    auto& mask = add<RectMask>("Mask", {800, 800});
    add<RoundedRect>("Box", {1000, 1000}, {}, &mask.object()).setColor(Color::red());
    EXPECT_EQ(seenAt({380, 380}), red);
    // The corner's circle is now centred at (200, 200). The point lies 180 further both ways,
    // about 255 away and so beyond the radius.
    mask.radius = 200;
    EXPECT_EQ(seenAt({380, 380}), black);
    // The fade runs from the bottom edge at -400 up to 0, so at -200 half of the red is left.
    mask.fade.bottom = 400;
    EXPECT_NEAR(seenAt({0, -200}).r, 128, 4);
    // The green is added and leaves red at 255, where blending would lower it. Halfway to the edge
    // of the glow a quarter of the green remains, 255 / 4 or about 64.
    add<Glow>("Glow", {400, 400}, {0, 200}).setColor(Color::green());
    EXPECT_EQ(seenAt({0, 200}).r, 255);
    EXPECT_NEAR(seenAt({100, 200}).g, 64, 6);
}

TEST_F(PixelsTest, DrawingsShareOneCallAndAreRoundWhenAsked) {
    for (int i = 0; i < 9; ++i) {
        auto& image = add<Image>("Avatar", {100, 100}, {static_cast<float>(i) * 110 - 440, 0});
        image.setSprite(resources().load<Sprite>("art/avatars/" + std::to_string(i + 1)));
        // The fifth stands in the middle of the screen and becomes a circle: (44, 44) is about 62
        // from its centre, more than 50. The same corner of its square neighbour is covered.
        // Rounding one picture must not split the single batch.
        image.setRadius(i == 4 ? 50 : 0);
    }
    EXPECT_EQ(seenAt({44, 44}), black);
    EXPECT_NE(seenAt({110 + 44, 44}), black);
    EXPECT_EQ(canvas.batches().size(), 1u);
}

TEST_F(PixelsTest, PicturesLeaveFullPagesAndLookTheSame) {
    const auto addAvatar = [&](int number, float size, Vec2 place) -> Object& {
        auto& image = add<Image>("Avatar", {size, size}, place);
        image.setSprite(resources().load<Sprite>("art/avatars/" + std::to_string(number)));
        return image.object();
    };
    for (int i = 1; i <= 18; ++i) {  // large ones fill three pages, and are gone again
        addAvatar(i, 100, {static_cast<float>(i) * 50 - 475, 0});
        for (const float size : {1500, 1200}) {
            Object& large = addAvatar(i, size, {});
            // The large picture has to be drawn once before it goes, or it would take no room in
            // the pages.
            frames();
            destroy(&large);
        }
    }
    frames();
    const auto before = captureScreen()->pixels();
    // The small pictures that remain are spread over several pages, which takes several batches.
    // After leaveFullPages() they share one.
    EXPECT_GT(canvas.batches().size(), 2u);
    leaveFullPages();
    frames();
    const auto after = captureScreen()->pixels();
    EXPECT_EQ(canvas.batches().size(), 1u);
    // One step of difference is allowed. ASSERT stops at the first pixel that is further off
    // instead of reporting thousands.
    for (std::size_t i = 0; i < before.size(); ++i) ASSERT_NEAR(before[i].g, after[i].g, 1) << "pixel " << i;
}

TEST_F(PixelsTest, ATextKeepsItsPictureWhenSomethingComesBehindIt) {
    Object& behind = add<RoundedRect>("Behind", {400, 200}).object();
    behind.setActive(false);
    // Black on a black screen: the box changes what is drawn behind the text but no pixel, so the
    // two captures have to match exactly.
    behind.getComponent<RoundedRect>()->setColor(Color::black());
    add<Text>("Prize", {400, 200}).setText("<sprite name=\"trophy\"> 8");
    frames();
    const auto before = captureScreen()->pixels();
    behind.setActive(true);
    frames();
    EXPECT_TRUE(captureScreen()->pixels() == before);
}

TEST_F(PixelsTest, AnOldPriceIsCrossedOutWhereverItStands) {
    for (int i = 0; i < 8; ++i) {  // a pixel is four units high, the line one and a half
        // 101 units are 25.25 pixels, so the prices stand a quarter of a pixel further within the
        // pixel grid one after the other, and eight of them go through the four offsets twice. The
        // line is about 0.4 of a pixel high and could slip between pixel centres at some of these.
        auto& price = add<Text>("Price", {200, 100}, {0, static_cast<float>(i) * 101});
        price.setFontSize(28);
        price.setAlignment(TextAlignment::Center);
        // The no-break spaces leave a gap in the middle, where the column of pixels is read, so
        // what is found there is the line and not a digit.
        price.setText("<s>5\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0\u00A09</s>");
        frames();
        const Vec2 middle = Screen::size() / 2 + Vec2{0, static_cast<float>(i) * 101} * canvas.scaleFactor();
        const auto column = readPixels({middle.x, middle.y - 8, 1, 16});
        EXPECT_TRUE(std::ranges::any_of(column->pixels(), [](Color32 pixel) { return pixel.r > 200; })) << i;
    }
}

TEST_F(PixelsTest, AStillScreenCostsNothingAndIsNeverStale) {
    std::shared_ptr<Texture> texture;
    // The pictures lie on top of each other, and texture ends up holding the last one's, which is
    // in front.
    for (int i = 0; i < 10; ++i)
        add<RawImage>("Picture", {200, 200}).setTexture(texture = std::make_shared<Texture>(1, 1, red));
    // These frames let the screen settle. The one that seenAt() runs next must find nothing to
    // draw and still show red.
    frames(10);
    EXPECT_EQ(seenAt({}), red);
    EXPECT_EQ(drawStatistics().drawCalls, 0);
    texture->pixels()[0] = {0, 0, 255, 255};
    texture->apply();
    EXPECT_EQ(seenAt({}).b, 255);
    frames(10);
    // Moves the pictures to between 200 and 400, off the middle.
    root.addComponent<CanvasGroup>().shift = {300, 0};
    EXPECT_EQ(seenAt({}), black);

    // The same holds when a camera draws the canvas: the changed pixel shows, and after ten quiet
    // frames nothing is drawn.
    canvas.mode = CanvasMode::Camera;
    canvas.camera = &createObject("Camera")->addComponent<Camera>();
    canvas.camera->clear = ClearMode::depth;
    texture->pixels()[0] = red;
    texture->apply();
    frames(10);
    EXPECT_EQ(seenAt({300, 0}), red);
    EXPECT_EQ(drawStatistics().drawCalls, 0);
}

// The driver has them by then, and nobody else.
TEST_F(PixelsTest, PixelsOfAFileCanStillBeReadAndChangedAfterTheyWereDrawn) {
    const auto picture = resources().load<Texture>("textures/table/weave");
    // Reading goes through a const reference, which can reach just a const pixels(). Writing comes
    // later, through picture.
    const Texture& read = *picture;
    const std::vector<Color32> before = read.pixels();
    add<RawImage>("Picture", {1080, 1920}).setTexture(picture);
    frames(2);
    EXPECT_EQ(read.pixels(), before);
    std::ranges::fill(picture->pixels(), red);
    picture->apply();
    EXPECT_EQ(seenAt({}), red);
    EXPECT_EQ(read.pixels()[0], red);
}

// Things change at random, before and behind each other. What is drawn anew must fit into what is left of before.
TEST_F(PixelsTest, PartsOfTheScreenLookAsIfAllWereDrawn) {
    // The seed is fixed, so a failure comes back with the same changes in the same order.
    Random dice(5);
    // Entries in braces are evaluated from left to right, so the dice are thrown in a fixed order.
    // As arguments of a function call they would not be.
    const auto someColor = [&] { return Color{dice.range(0.f, 1.f), dice.range(0.f, 1.f), dice.range(0.f, 1.f), 1}; };
    const auto somePlace = [&](float far) { return Vec2{dice.range(-far, far), dice.range(-far, far)}; };
    const auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, -1, 0}, {-0.7f, 1, 0}, {1, 0.6f, 0}};
    mesh->triangles() = {0, 1, 2};
    mesh->apply();
    std::vector<MeshRenderer*> things;
    for (int i = 0; i < 8; ++i) {
        things.push_back(&createObject("Thing")->addComponent<MeshRenderer>());
        things.back()->object().layer = 8;
        things.back()->mesh = mesh;
        things.back()->setSharedMaterial(std::make_shared<Material>(findShader("Unlit")));
    }
    // Two cameras share the screen. This one sees layer 8 alone and draws first; the canvas's
    // follows at depth 1 and clears just the depth, so the world stays underneath.
    auto& world = createObject("Camera")->addComponent<Camera>();
    world.transform().setPosition({0, 0, -5});
    world.orthographic = true;
    world.cullingMask = maskOf(8);
    canvas.mode = CanvasMode::Camera;
    canvas.camera = &createObject("Camera")->addComponent<Camera>();
    canvas.camera->clear = ClearMode::depth;
    canvas.camera->depth = 1;
    canvas.camera->cullingMask = maskOf(0);
    std::vector<RoundedRect*> boxes;
    for (int i = 0; i < 12; ++i) {
        boxes.push_back(&add<RoundedRect>("Box", {200, 120}, somePlace(500)));
        BoxStyle style;
        style.radius = 40;
        style.shadowSize = static_cast<float>(i % 3) * 20;
        boxes.back()->setBoxStyle(style);
    }

    for (int frame = 0; frame < 80; ++frame) {
        RoundedRect& box = *boxes[static_cast<std::size_t>(dice.range(0, 12))];
        // The upper end is left out, so the kinds run from 0 to 7: 0 shows or hides a box, 1 moves
        // it, 2 moves a thing of the world, 3 to 5 give a box a colour with alpha 0.4, and 6 and 7
        // an opaque one.
        const int roll = dice.range(0, 8);
        if (roll == 0) box.setEnabled(!box.enabled());
        if (roll == 1) box.transform().setLocalPosition(withZ(somePlace(500), 0));
        if (roll == 2)
            things[static_cast<std::size_t>(dice.range(0, 8))]->transform().setPosition(withZ(somePlace(4), 0));
        if (roll >= 3) box.setColor(someColor().withAlpha(roll > 5 ? 1 : 0.4f));
        frames();
        const auto inParts = captureScreen()->pixels();
        draw({.clear = ClearMode::nothing}, {});  // from now on nobody knows what the screen shows
        frames();
        const auto whole = captureScreen()->pixels();
        int different = 0;
        // The full redraw is the measure. Red and green may be off by 3; a pixel beyond that
        // counts as different.
        for (std::size_t i = 0; i < whole.size(); ++i)
            different += std::abs(whole[i].r - inParts[i].r) > 3 || std::abs(whole[i].g - inParts[i].g) > 3;
        ASSERT_EQ(different, 0) << "pixels, after change " << frame << " of kind " << roll;
        if (frame % 3 == 0) frames(3);  // some pictures are kept
    }
}

// Behind the interface stands a green square, before it a small blue one.
TEST_F(PixelsTest, TheWorldIsDrawnWhereTheInterfaceLeavesItInSight) {
    const auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    mesh->triangles() = {0, 1, 2, 2, 3, 0};
    mesh->apply();
    const auto addView = [&](float depth, Color color, float size) -> Camera& {
        // A layer for each view, 8 and 10 here, keeps one camera from drawing the other's square.
        // The view with the higher depth draws later and clears just the depth, so it adds to what
        // is there.
        const int layer = 8 + static_cast<int>(depth);
        Object& square = *createObject("Square");
        square.layer = layer;
        square.transform().setLocalScale({size, size, 1});
        square.addComponent<MeshRenderer>().mesh = mesh;
        square.getComponent<MeshRenderer>()->setSharedMaterial(std::make_shared<Material>(findShader("Unlit")));
        square.getComponent<MeshRenderer>()->material().setColor(propertyId("_Color"), color);
        auto& camera = createObject("Camera")->addComponent<Camera>();
        camera.transform().setPosition({0, 0, -5});
        camera.orthographic = true;
        camera.depth = depth;
        camera.cullingMask = maskOf(layer);
        camera.clear = depth > 0 ? ClearMode::depth : ClearMode::color;
        return camera;
    };
    addView(0, Color::green(), 4);
    canvas.mode = CanvasMode::Camera;
    canvas.camera = &createObject("Camera")->addComponent<Camera>();
    canvas.camera->clear = ClearMode::depth;
    canvas.camera->depth = 1;
    canvas.camera->cullingMask = maskOf(0);
    auto& box = add<RoundedRect>("Box", {1080, 1920});
    box.setColor(Color::red().withAlpha(0));
    EXPECT_EQ(seenAt({0, 300}), (Color32{0, 255, 0, 255}));
    box.setColor(Color::red().withAlpha(0.5f));
    // Half of red over green gives 128 and 127. One draw call is for the world and one for the
    // box.
    EXPECT_EQ(seenAt({0, 300}), (Color32{128, 127, 0, 255}));
    EXPECT_EQ(drawStatistics().drawCalls, 2);
    box.setColor(Color::red());
    EXPECT_EQ(seenAt({0, 300}), red);
    EXPECT_EQ(drawStatistics().drawCalls, 1) << "all of the world is hidden";

    addView(2, Color::blue(), 1);
    // This camera draws after the interface, so its square shows in front of the opaque box. The
    // point 300 up lies outside the small square.
    EXPECT_EQ(seenAt({}), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(seenAt({0, 300}), red);
}

TEST_F(PixelsTest, AModelIsCutByItsListAndFollowsItsChanges) {
    Object& list = add<RectMask>("List", {800, 400}).object();
    Object& stage = *createObject("Model", &add<ModelView>("View", {800, 800}, {}, &list).object());
    const auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    mesh->triangles() = {0, 1, 2, 2, 3, 0};
    mesh->apply();
    auto& model = stage.addComponent<MeshRenderer>();
    model.mesh = mesh;
    model.setSharedMaterial(std::make_shared<Material>(findShader("Unlit")));
    stage.transform().setLocalScale({100, 300, 1});
    // The model reaches 100 to each side and 300 up and down, the list 200 up and down. At 150 the
    // point is within both; at 250 it is still on the model, but the list cuts it off.
    EXPECT_EQ(seenAt({0, 150}), (Color32{255, 255, 255, 255}));
    EXPECT_EQ(seenAt({0, 250}), black);
    // The model now spans 150 to 350. Nothing in the interface itself was changed, so the new
    // picture has to come from the model's move.
    stage.transform().setLocalPosition({250, 0, 0});
    EXPECT_EQ(seenAt({0, 150}), black);
    model.material().setColor(propertyId("_Color"), Color::red());
    EXPECT_EQ(seenAt({250, 150}), red);
}

}  // namespace
