#include "tests/game/table/shot/HandTest.h"

namespace {

TEST_F(HandTest, Starts) {
    start({onCloth(-0.5f, 0), onCloth(0.3f, 0)});
    EXPECT_TRUE(cue().isCueStickVisible());
    EXPECT_TRUE(cue().shotPreviewer->targetPoolBall());
}

}  // namespace
