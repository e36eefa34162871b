/*
 * Drives the placement meter of the HUD through its setters and reads back the rank text and the
 * two sliders.
 */
#include "engine/canvas/Slider.h"
#include "game/table/hud/EventMeters.h"
#include "tests/support/UITest.h"

namespace {

using PlacementMeterTest = UITest;

TEST_F(PlacementMeterTest, ShowsHisHighestPlaceAndThenWhereHeIs) {
    Object& plate = open("hud/Placement");
    auto& meter = *plate.getComponent<PlacementMeter>();
    const auto filled = [&](const char* path) { return plate.findChild(path)->getComponent<Slider>()->value(); };
    meter.setNumPayers(10);
    meter.setMinPlacementRank(5);
    meter.setCurrentRank(10);
    headless.run(1);
    EXPECT_EQ(textOf("Rank"), "10th");
    EXPECT_FLOAT_EQ(filled("Bar"), 0);
    EXPECT_FLOAT_EQ(filled("Bar/Cut"), 0.5f);

    // "1st" is shown only for a while before "2nd" replaces it, so it must be awaited before the
    // longer run.
    meter.setHighestAndCurrentRank(2, 1);
    EXPECT_TRUE(waitToSee("1st"));
    headless.run(2);
    EXPECT_EQ(textOf("Rank"), "2nd");
    EXPECT_FLOAT_EQ(filled("Bar"), 0.88f);
    picture("placement");
}

}  // namespace
