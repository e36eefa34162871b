/*
 * Sets up rows, grids, columns and full-screen elements, runs the layout and checks the rectangles
 * that come out. Sizes are in canvas units, which screen pixels become through the canvas's scale
 * factor, 0.5 at the resolutions set here. New sizes are there once frames(), forceLayout() or
 * rebuildLayout() has run, so one of these stands between a change and the sizes expected from it.
 */
#include "engine/canvas/Layout.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/SafeArea.h"
#include "engine/canvas/ScreenWidth.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using testing::ElementsAre;
using LayoutTest = CanvasFixture;

struct RowCase {
    const char* name;
    float width;  // of the row, with 10 of padding at each end and 10 between the three children
    bool expand;  // all children take what is left
    ChildAlignment alignment;
    std::array<float, 3> positions;  // left edges, from the row's
    std::array<float, 3> sizes;
};

// Padding and spacing take 40 of the width. At 175 that leaves 135, between the minimum sum of 70
// and the preferred sum of 200: (135 - 70) / (200 - 70) = 0.5, so the children get half of the way
// up, 60, 50 and 25. At 50 they keep their minimum and run over the edge. At 340 the spare 100
// goes to the flexible third.
TEST_F(LayoutTest, ARowSharesItsRoom) {
    // Minimum, preferred and flexible widths: 20-100-0, 50-50-0, 0-50-2
    const RowCase cases[] = {
        {"preferred", 240, false, ChildAlignment::UpperLeft, {10, 120, 180}, {100, 50, 50}},
        {"flexible takes the rest", 340, false, ChildAlignment::UpperLeft, {10, 120, 180}, {100, 50, 150}},
        {"between minimum and preferred", 175, false, ChildAlignment::UpperLeft, {10, 80, 140}, {60, 50, 25}},
        {"too narrow", 50, false, ChildAlignment::UpperLeft, {10, 40, 100}, {20, 50, 0}},
        {"all grow", 400, true, ChildAlignment::UpperLeft, {10, 160, 260}, {140, 90, 130}},
    };
    auto& row = add<HorizontalLayoutGroup>("Row", {});
    row.setPadding({10, 10, 0, 0});
    row.setSpacing(10);
    std::vector<RectTransform*> children;
    // The -1 leaves the minimum unset, which counts as 0.
    for (const LayoutSizes& sizes : {LayoutSizes{20, 100, 0}, {50, 50, 0}, {-1, 50, 2}}) {
        auto& element = add<LayoutElement>("Child", {}, {}, &row.object());
        element.setMinWidth(sizes.minimum);
        element.setPreferredWidth(sizes.preferred);
        element.setFlexibleWidth(sizes.flexible);
        children.push_back(&rect(element.object()));
    }
    for (const RowCase& c : cases) {
        rect(row.object()).setSizeDelta({c.width, 40});
        // Expanding gives a child a flexible share of at least 1: at 400 the spare 160 is split
        // 1:1:2 into 40, 40 and 80.
        row.setExpandWidth(c.expand);
        row.setChildAlignment(c.alignment);
        frames();
        for (int i = 0; i < 3; ++i) {
            // The position is that of the child's pivot, from the row's middle. Adding the rect's
            // own left edge and half the row's width makes it the distance from the row's left
            // edge.
            const float left = children[i]->localPosition().x + children[i]->rect().x + c.width / 2;
            EXPECT_NEAR(left, c.positions[i], 0.01f) << c.name << ' ' << i;
            EXPECT_NEAR(children[i]->rect().width, c.sizes[i], 0.01f) << c.name << ' ' << i;
        }
    }
}

TEST_F(LayoutTest, AGridFillsRowByRow) {
    auto& grid = add<GridLayoutGroup>("Grid", {330, 500});
    grid.setCellSize({100, 50});
    grid.setSpacing({10, 5});
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(&rect(add("Cell", {}, {}, &grid.object())));
    forceLayout();
    // Three cells need 320 of the 330 and a fourth would need 430, so it starts a second row, 50 +
    // 5 lower. Positions are of cell centres, from the grid's middle.
    EXPECT_EQ(cells[2]->localPosition(), (Vec3{-165 + 2 * 110 + 50, 250 - 25, 0}));
    EXPECT_EQ(cells[3]->localPosition(), (Vec3{-165 + 50, 250 - 55 - 25, 0}));
}

// The usual panel: as high as its texts, which are as high as their lines.
TEST_F(LayoutTest, APanelGrowsWithItsTextAndForgetsWhatIsGone) {
    auto& column = add<VerticalLayoutGroup>("Panel", {300, 0});
    column.object().addComponent<ContentSizeFitter>().setVerticalFit(FitMode::PreferredSize);
    auto& text = add<Text>("Text", {}, {}, &column.object());
    text.setText("One line");
    Object& below = add("Below", {}, {}, &column.object());
    below.addComponent<LayoutElement>().setPreferredHeight(70);
    const auto height = [&] { return rect(column.object()).rect().height; };

    frames();
    const float line = height() - 70;
    EXPECT_NEAR(line, text.preferredSize().y, 1);
    text.setText("Several lines of a text that is far wider than its panel");
    frames();
    EXPECT_NEAR(height() - 70, line * static_cast<float>(text.lineCount()), 3);
    // With a single line the check above would hold without any wrapping.
    EXPECT_GT(text.lineCount(), 2);
    below.setActive(false);
    frames();
    EXPECT_NEAR(height(), line * static_cast<float>(text.lineCount()), 3);
    destroy(&text.object());
    forceLayout();
    EXPECT_EQ(height(), 0);
}

TEST_F(LayoutTest, ATreeWithoutACanvasIsLaidOutOnRequest) {
    Object& loose = *createObject("Loose");
    loose.setActive(false);
    loose.addComponent<RectTransform>().setSizeDelta({100, 100});
    auto& group = loose.addComponent<VerticalLayoutGroup>();
    group.setExpandHeight(true);
    Object& child = add("Child", {7, 7}, {}, &loose);
    // No frame is run and the tree is inactive, so the layout comes from this call alone. The
    // child's height of 7 gives way to the full 100.
    rebuildLayout(rect(loose));
    EXPECT_EQ(rect(child).rect().height, 100);
}

TEST_F(LayoutTest, TheScreensShapeReachesAllElements) {
    Object& wide = add("Wide", {-80, 100});
    rect(wide).setAnchorMin({0, 0});
    rect(wide).setAnchorMax({1, 0});
    Screen::setResolution(540, 1200, false);
    frames();
    EXPECT_EQ(canvas.scaleFactor(), 0.5f);
    EXPECT_EQ(canvas.rectTransform().rect().size(), (Vec2{1080, 2400}));
    EXPECT_EQ(rect(wide).rect().width, 1000);
    EXPECT_EQ(screenPosition(canvas.rectTransform()), (Vec2{270, 600}));
    // The scale follows the tighter side: before, 540 of width made 1080 units, now 960 of height
    // makes 1920. The factor is up to date before a frame has run.
    Screen::setResolution(1800, 960, false);
    EXPECT_EQ(canvas.scaleFactor(), 0.5f);
    canvas.setEnabled(false);  // it isn't seen; whoever measures something on it still gets the right sizes
    frames();
    EXPECT_EQ(canvas.rectTransform().rect().size(), (Vec2{3600, 1920}));
}

TEST_F(LayoutTest, TheSafeAreaKeepsClearOfNotchesAndWithinTheColumn) {
    Object& outer = add<SafeArea>("Outer", {}).object();
    Object& inner = add<SafeArea>("Inner", {}, {}, &outer).object();
    Object& behind = add<ScreenWidth>("Behind", {0, 500}, {}, &inner).object();
    const struct {
        Vec2 screen;
        float notch;
        Vec2 size;
    } cases[] = {{{540, 960}, 0, {1080, 1920}}, {{540, 1170}, 40, {1080, 2260}}, {{1800, 960}, 0, {1440, 1920}}};
    // At 1170 high the canvas has 2340 units and the notch of 40 pixels takes 80, which leaves
    // 2260. The inner area lies within the outer one and must not take them off a second time. On
    // the wide screen the column stops at 1440 of 3600, while Behind still spans the full width.
    for (const auto& one : cases) {
        Screen::setResolution(static_cast<int>(one.screen.x), static_cast<int>(one.screen.y), false);
        Screen::setSafeInsets({}, {0, one.notch});
        frames();
        EXPECT_EQ(rect(inner).rect().size(), one.size) << one.screen.x << 'x' << one.screen.y;
        EXPECT_EQ(screenPosition(rect(inner)), (one.screen - Vec2{0, one.notch}) / 2);
        EXPECT_EQ(rect(behind).rect().size(), (Vec2{one.screen.x * 2, 500}));
    }
}

}  // namespace
