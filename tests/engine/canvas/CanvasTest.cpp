/*
 * Builds small canvases and checks what they would draw, mostly without looking at pixels. A test
 * adds elements through the fixture, calls prepare and counts batches or reads their meshes, or it
 * asks an Image or Text for its own mesh. The camera test runs frames instead and sends rays
 * through the event system.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Sprite.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using testing::ElementsAre;

class CanvasTest : public CanvasFixture {
protected:
    Image& addPicture(const std::shared_ptr<Sprite>& sprite, Vec2 position = {}) {
        auto& image = add<Image>("Picture", {100, 100}, position);
        image.setSprite(sprite);
        return image;
    }
    // Sums half the length of each triangle's cross product. The absolute value makes the winding
    // irrelevant, but triangles that overlap would count twice.
    static float areaOf(const UiMesh& mesh) {
        float area = 0;
        for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
            const auto at = [&](int corner) { return mesh.vertices[mesh.triangles[i + corner]].position; };
            area += std::abs(cross(at(1) - at(0), at(2) - at(0)).z) / 2;
        }
        return area;
    }

    const std::shared_ptr<Sprite> coin = Sprite::of(std::make_shared<Texture>(32, 32)),
                                  gem = Sprite::of(std::make_shared<Texture>(16, 16));
};

// Twenty elements of four kinds make four batches, because the rows lie 100 apart and nothing
// overlaps its own kind or a later one in a way that fixes another order.
TEST_F(CanvasTest, WhatDoesNotOverlapIsDrawnTogether) {
    for (int i = -2; i <= 2; ++i) {
        add<RoundedRect>("Row", {800, 90}, {0, i * 100.f});
        add<Text>("Name", {300, 80}, {0, i * 100.f}).setText("Player");
        addPicture(coin, {-300, i * 100.f});
        addPicture(gem, {300, i * 100.f});
    }
    canvas.prepare();
    EXPECT_EQ(canvas.batches().size(), 4u);  // boxes, texts, coins, gems
    addPicture(coin, {300, 0});              // hides a gem: it must come after all gems
    canvas.prepare();
    EXPECT_EQ(canvas.batches().size(), 5u);
}

TEST_F(CanvasTest, WhatAScreenHidesIsNotDrawn) {
    add<Text>("Below", {300, 80}).setText("Menu");
    auto& backdrop = add<RoundedRect>("Backdrop", canvas.rectTransform().rect().size());
    // Changes stay in place from one call to the next, so each count builds on those before.
    const auto batchesWith = [&](auto change) {
        change();
        canvas.prepare();
        return canvas.batches().size();
    };
    EXPECT_EQ(batchesWith([] {}), 1u);
    EXPECT_EQ(batchesWith([&] { backdrop.setAlpha(0.9f); }), 2u);
    EXPECT_EQ(batchesWith([&] { backdrop.setAlpha(1); }), 1u);
    // Rounded corners let something through, so the text is drawn again although it lies in the
    // middle, far from them.
    EXPECT_EQ(batchesWith([&] { backdrop.setRadius(40); }), 2u);
}

TEST_F(CanvasTest, GroupsFadeMasksCutAndDisabledCanvasesHide) {
    Object& panel = add("Panel", {100, 100});
    panel.addComponent<RectMask>();
    panel.addComponent<CanvasGroup>().alpha = 0.5f;
    Object& inner = add("Inner", {100, 100}, {}, &panel);
    auto& group = inner.addComponent<CanvasGroup>();
    group.alpha = 0.5f;
    add<Image>("Box", {60, 60}, {50, 0}, &inner);
    const auto drawn = [&] {
        canvas.prepare();
        return canvas.batches().empty() ? Mesh() : *canvas.batches()[0].mesh;
    };
    // Both groups multiply: 0.5 * 0.5 * 255 is 63.75, rounded to 64. With the inner one at 1 it is
    // 127.5, rounded to 128.
    EXPECT_EQ(drawn().colors[0].a, 64);
    // The box reaches from 20 to 80 across, and the panel's mask cuts it at 50.
    EXPECT_EQ(drawn().bounds().max(), (Vec3{50, 30, 0}));
    group.alpha = 1;
    EXPECT_EQ(drawn().colors[0].a, 128);
    auto& own = inner.addComponent<Canvas>();
    own.setEnabled(false);
    EXPECT_TRUE(drawn().vertices.empty());
}

// Cue, chests and tables stand among the elements of such a canvas.
TEST_F(CanvasTest, ACameraCanvasFillsTheViewAndTakesTouchesThere) {
    Object& eye = *createObject("Eye");
    auto& camera = eye.addComponent<Camera>();
    // Moved and turned, so that places in the world and on the screen can't agree by chance.
    eye.transform().setPosition({3, 2, 1});
    eye.transform().setEulerAngles({20, 70, 0});
    canvas.mode = CanvasMode::Camera;
    canvas.camera = &camera;
    canvas.planeDistance = 7;
    Object& corner = add<Image>("Corner", {200, 100}).object();
    // Anchors and pivot at the top right put the picture between 880 and 1080 across and 1820 and
    // 1920 up, with its middle at 980, 1870.
    rect(corner).setAnchorMin({1, 1});
    rect(corner).setAnchorMax({1, 1});
    rect(corner).setPivot({1, 1});
    frames();
    const Vec2 middle = screenPosition(rect(corner));
    EXPECT_NEAR(middle.x, 1080 - 100, 0.1f);
    EXPECT_NEAR(middle.y, 1920 - 50, 0.1f);
    ASSERT_EQ(eventSystem().raycastAll(middle).size(), 1u);
    EXPECT_NEAR(eventSystem().raycastAll(middle)[0].worldPosition.x, corner.transform().toWorldPoint({-100, -50, 0}).x,
                0.001f);
    // 980 - 102 is 878, two pixels beyond the left edge.
    EXPECT_TRUE(eventSystem().raycastAll(middle - Vec2{102, 0}).empty());
}

TEST_F(CanvasTest, AFilledPictureCoversItsShare) {
    auto& image = addPicture(coin);
    coin->border = {8, 8, 8, 8};
    for (const ImageType type : {ImageType::Filled, ImageType::Sliced})
        for (const FillMethod fill : {FillMethod::Horizontal, FillMethod::Vertical, FillMethod::Radial})
            for (const float amount : {-1.f, 0.25f, 0.5f, 0.75f, 2.f}) {
                image.setType(type);
                image.setFill(fill);
                image.setFillAmount(amount);
                // The picture is 100 by 100, so a quarter covers 2500; amounts below 0 and above 1
                // count as 0 and 1.
                EXPECT_NEAR(areaOf(image.mesh()), 10000 * std::clamp(amount, 0.f, 1.f), 1)
                    << static_cast<int>(fill) << ' ' << amount;
            }
}

TEST_F(CanvasTest, CharactersAreChangedUntilTheTextIsLaidOutAgain) {
    auto& text = add<Text>("Text", {500, 100});
    text.setText("<b>ab</b>");
    ASSERT_EQ(text.characters().size(), 2u);
    // Each character has four vertices, so number 4 is the first of the b. Its height is kept as a
    // number because the mesh is about to change.
    const float before = text.mesh().vertices[4].position.y;
    text.characters()[1].offset = {0, 10};
    text.characters()[0].alpha = 0;
    text.rebuildMesh();
    EXPECT_NEAR(text.mesh().vertices[4].position.y, before + 10, 0.01f);
    EXPECT_EQ(text.mesh().vertices[0].color.a, 0);
    text.setLiteralText("<b>ab</b>");
    // Taken literally the tags are characters too, 3 + 2 + 4, and the new layout forgets the
    // earlier alpha and offset.
    EXPECT_EQ(text.characters().size(), 9u);
    EXPECT_EQ(text.mesh().vertices[0].color.a, 255);
}

TEST_F(CanvasTest, TextsShowDrawingsIconsAndEmoji) {
    // Spaces add no vertices, and a sprite number that is not known draws nothing. The last row
    // has three pictures, as joined people, a thumb with its skin tone and a pair of flag letters
    // each become one.
    const struct {
        const char* text;
        int glyphs, pictures;
    } cases[] = {{"5 <sprite name=\"coins\">", 1, 1},
                 {"<sprite=5><sprite=999>", 0, 1},
                 {"<icon=lock>", 1, 0},
                 {"a😀 ❤️", 1, 2},
                 {"👨‍👩‍👧 👍🏽 🇩🇪", 0, 3}};
    auto& text = add<Text>("Text", {900, 100});
    for (const auto& one : cases) {
        text.setText(one.text);
        const auto& vertices = text.mesh().vertices;
        // The x of the third uv tells a vertex's kind; what is not a picture counts as a glyph, at
        // four vertices each.
        const auto pictures =
            std::ranges::count(vertices, uiKind::picture, [](const UiVertex& v) { return v.uv[2].x; });
        EXPECT_EQ(pictures, 4 * one.pictures) << one.text;
        EXPECT_EQ(std::ssize(vertices) - pictures, 4 * one.glyphs) << one.text;
    }
}

}  // namespace
