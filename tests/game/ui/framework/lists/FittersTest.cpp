/*
 * Checks parts that adapt to the room they get: a scaler that keeps the interface within a range
 * of shapes, a bar that follows it, and a ticker that scrolls messages. Each is built from
 * template text, then the room, the clock or the message list is changed and the resulting sizes,
 * positions and events are compared.
 */
#include "engine/canvas/ScrollView.h"
#include "game/ui/framework/lists/Fitters.h"
#include "game/ui/framework/lists/Marquee.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

using FittersTest = ToolkitFixture;

TEST_F(FittersTest, TheInterfaceKeepsToItsBandOfShapesWheneverItsRoomChanges) {
    auto& fit = show<ScaleToFitAspect>(R"(  object Fitted  anchor=fill
    ScaleToFitAspect
    object Bar  size=(100, 100)
      OffsetAspectScale)");
    const struct {
        Vec2 room;
        // At 1080 x 2340 the width becomes 2340 * 9 / 16 = 1316.25, scaled by 1080 / 1316.25 =
        // 0.8205 to fit. At 1600 x 2000 it is held to 2000 * 3 / 4 = 1500, which leaves 100 spare.
        // The middle room is exactly 3:4 and stays as it is.
        float width, scale, spare, bar;
    } cases[] = {{{1080, 2340}, 1316.25f, 0.8205f, 420, 121.88f},
                 {{1536, 2048}, 1536, 1, 0, 100},
                 {{1600, 2000}, 1500, 1, 100, 200}};
    for (const auto& row : cases) {
        rect(find("View")).setSizeDelta(row.room);
        frames(2);
        EXPECT_NEAR(rect(fit.object()).rect().width, row.width, 0.01);
        EXPECT_NEAR(fit.transform().localScale().x, row.scale, 1e-4);
        EXPECT_NEAR(fit.getSizeDiff(), row.spare, 0.01);
        EXPECT_NEAR(rect(find("Bar")).rect().width, row.bar, 0.01);
    }
}

TEST_F(FittersTest, TheTickerShowsItsMessagesInTurnAndSurvivesAShorterList) {
    auto& ticker = show<MarqueText>(R"(  ScrollView  content=Line  horizontal=true  vertical=false
  MarqueText  messageScrollRect=/  marqueTextField=Line  scrollSpeed=500  startDelaySeconds=1  refreshDelaySeconds=0.5
  object Line  anchor=left  size=(100, 50)
    Text)");
    std::string seen;
    ticker.onMessageInView.add(ticker, [&](const MarqueTextData& message) { seen += message.body; });
    ticker.setMessages({MarqueTextData("a"), MarqueTextData("b"), MarqueTextData("c")});
    headless.run(1.5f);
    // The start delay takes 1 s of the 1.5 s, so the line has scrolled for half a second, 250
    // units at a speed of 500.
    EXPECT_NEAR(rect(find("Line")).anchoredPosition().x, 150, 20);
    headless.run(3);
    ticker.setMessages({MarqueTextData("x"), MarqueTextData("y")});
    EXPECT_EQ(ticker.getCurrentMessageData().body, "x");
    headless.run(3);
    // The new list has x as its current message at once, but the next one reported is y, and then
    // the turn wraps round to x.
    EXPECT_EQ(seen, "abcyx");
}

}  // namespace
