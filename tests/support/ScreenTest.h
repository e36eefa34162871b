// For tests of what players see and touch: they press what has a name and read what stands on the screen.
#pragma once
#include "engine/math/Vec.h"
#include "tests/support/HeadlessTest.h"

class ScreenTest : public HeadlessTest {
protected:
    using HeadlessTest::HeadlessTest;

    // A tap in the middle of the element, through the same way as a finger's. What lies over it takes the touch.
    void press(std::string_view nameOrPath) { press(find(nameOrPath)); }
    void press(const Object& element);
    // A finger that comes, goes through these points of the screen and is lifted, one frame each.
    void swipe(const std::vector<Vec2>& points);

    // Whether a visible text contains this, tags aside.
    bool sees(std::string_view text) const;
};
