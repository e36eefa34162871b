/*
 * Checks the sheets that stand in for what a device would show: links, sharing, picking a picture
 * and a web page. A test asks the device for something, presses buttons on the sheet that appears,
 * and then awaits the promise or reads what the browser or clipboard received. Sheets come one at
 * a time, and a press right after one appears or closes is ignored.
 */
#include "engine/data/Files.h"
#include "engine/device/Device.h"
#include "engine/graphics/Texture.h"
#include "game/core/text/FirstTexts.h"
#include "tests/support/GameTest.h"

namespace {

class SheetTest : public GameTest {
protected:
    SheetTest() { lendBuiltInTexts(); }  // not all of them boot the game
};

TEST_F(SheetTest, SheetsWaitForEachOtherAndOutlastAReload) {
    boot("veteran");
    device().browser.open("file:///etc/passwd");
    // Asked for while the link's sheet is open, so it has to wait until that one is closed, even
    // across the reload.
    const Promise<ShareResult> shared = device().shareSheet.share("Play <b>me</b>");
    ASSERT_TRUE(waitToSee("file:///etc/passwd"));
    EXPECT_FALSE(tryPress("Copy")) << "the second half of the double click that brought the sheet";
    reload();
    EXPECT_TRUE(sees("file:///etc/passwd"));
    pressBack();
    waitAndPress("Copy");
    EXPECT_EQ(await(shared).target, "clipboard");
    EXPECT_FALSE(tryPress("Play Pool")) << "the second half of a double click";
    headless.run(0.5f);
    EXPECT_TRUE(tryPress("Play Pool"));
    EXPECT_THAT(device().clipboard.written(), testing::ElementsAre("Play <b>me</b>"));
    device().sheet.show({.text = "Still open at the end"}, [](int) {});
}

TEST_F(SheetTest, ADroppedPictureIsCutToItsMiddle) {
    Texture wide(30, 10, {255, 0, 0, 255});
    // Column 10 is where the middle square begins, (30 - 10) / 2, so this green pixel must become
    // the first one of the result.
    wide.pixels()[10] = {0, 255, 0, 255};
    const std::string file = headless.application.settings.dataFolder + "/wide.png";
    writeFile(file, wide.encodePng());
    const auto picked = device().picturePicker.pick();
    device().picturePicker.drop(file);
    ASSERT_TRUE(waitToSee("Use this picture?"));
    picture("stand-in-picture");
    waitAndPress("Use");
    const std::shared_ptr<Texture> square = await(picked);
    EXPECT_EQ(square->width(), 10);
    EXPECT_EQ(square->pixels()[0].g, 255);

    writeFile(file, "no picture");
    // The two handlers turn the outcome around: true means that the pick was refused.
    const auto refused =
        device().picturePicker.pick().then(headless.application, [] { return false; }, [] { return true; });
    device().picturePicker.drop(file);
    EXPECT_TRUE(await(refused));
}

TEST_F(SheetTest, AWebPageOffersTheBrowser) {
    device().webView.open("https://corvane.invalid/news", {.left = 20, .top = 200, .right = 20, .bottom = 40});
    frames(2);
    picture("stand-in-page");
    waitAndPress("Open in browser");
    frames(2);
    EXPECT_THAT(device().browser.opened(), testing::ElementsAre("https://corvane.invalid/news"));
}

}  // namespace
