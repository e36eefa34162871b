/*
 * Checks colours, curves, gradients and easing functions against values that can be worked out by
 * hand. Conversions are tested by going there and back, and easings by scanning the whole range
 * for jumps as well as by single known points.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Ease.h"
#include "engine/math/Gradient.h"

namespace {

TEST(Color, ReadsTexts) {
    EXPECT_EQ(parseColor("#FF8000"), (Color{1, 128 / 255.0f, 0, 1}));
    // The last pair of digits is alpha: 0x33 is 51, and 51 / 255 = 0.2. Without it alpha is 1.
    EXPECT_EQ(parseColor("#ff800033"), (Color{1, 128 / 255.0f, 0, 0.2f}));
    EXPECT_EQ(parseColor("#F00"), Color::red());
    EXPECT_EQ(parseColor("Orange"), (Color{1, 165 / 255.0f, 0, 1}));
    for (const char* wrong : {"", "#", "#12345", "#GG0000", "FF8000", "reddish", "#1234567"})
        EXPECT_FALSE(parseColor(wrong)) << wrong;
    // Components are clamped to 0..1 before they are written, so -1 gives 00 and 2 gives FF, while
    // 0.5 * 255 = 127.5 is rounded up to 80.
    EXPECT_EQ(rgbaText({1, 0.5f, -1, 2}), "FF8000FF");
}

TEST(Color, HsvAndLightSurviveThereAndBack) {
    // The colour with 3 and 2 in it makes sure that components above 1 are not clamped on the way.
    for (const Color color : {Color{0.2f, 0.4f, 0.9f}, Color{0.9f, 0.1f, 0.3f}, Color{3, 2, 0.5f},
                              Color{0.5f, 0.5f, 0.5f}, Color{0.1f, 0.7f, 0.2f}, Color::black()}) {
        const Color hsv = fromHsv(toHsv(color)), light = linearToGamma(gammaToLinear(color));
        for (const Color back : {hsv, light}) {
            EXPECT_NEAR(back.r, color.r, 1e-5);
            EXPECT_NEAR(back.g, color.g, 1e-5);
            EXPECT_NEAR(back.b, color.b, 1e-5);
        }
    }
    EXPECT_EQ(fromHsv({1 / 3.0f, 1, 1}), Color::green());
}

TEST(Curve, HoldsItsEndsAndFollowsItsTangents) {
    EXPECT_EQ(Curve().evaluate(3), 0);
    const Curve line = Curve::linear(1, 10, 3, 20), soft = Curve::easeInOut(0, 0, 1, 1);
    EXPECT_EQ(line.evaluate(0), 10);
    EXPECT_FLOAT_EQ(line.evaluate(1.5f), 12.5f);
    EXPECT_EQ(line.evaluate(3), 20);
    EXPECT_EQ(line.evaluate(9), 20);
    // Flat tangents at both ends give 3t² - 2t³, which at 0.25 is 0.1875 - 0.03125.
    EXPECT_FLOAT_EQ(soft.evaluate(0.25f), 0.15625f);
    constexpr float step = std::numeric_limits<float>::infinity();
    // The keys are given in the wrong order on purpose and must be sorted by time. An infinite
    // tangent holds the value until the next key is reached, so 2 jumps to 5 exactly at 1.
    const Curve steps({{1, 5, step, step}, {0, 2, step, step}});
    EXPECT_EQ(steps.evaluate(0.99f), 2);
    EXPECT_EQ(steps.evaluate(1), 5);
}

TEST(Gradient, ColourAndAlphaHaveKeysOfTheirOwn) {
    const Gradient gradient({{Color::black(), 0}, {Color::white(), 0.5f}}, {{1, 0.5f}, {0, 1}});
    // The colour is halfway between its keys at 0 and 0.5, while alpha is still before its first
    // key at 0.5 and holds that key's 1.
    EXPECT_EQ(gradient.evaluate(0.25f), (Color{0.5f, 0.5f, 0.5f, 1}));
    EXPECT_EQ(gradient.evaluate(0.75f), (Color{1, 1, 1, 0.5f}));
    EXPECT_EQ(gradient.evaluate(2), (Color{1, 1, 1, 0}));
}

TEST(Ease, EveryOneStartsAndEndsExactlyWithoutAJump) {
    // Relies on Flash being the last enumerator; an easing added behind it would not be tested.
    for (int i = 0; i <= static_cast<int>(Ease::Flash); ++i) {
        const Ease ease = static_cast<Ease>(i);
        EXPECT_EQ(easeValue(ease, 0), 0) << i;
        EXPECT_EQ(easeValue(ease, 1), 1) << i;
        float last = 0;
        for (int step = 1; step <= 2000; ++step) {
            const float value = easeValue(ease, static_cast<float>(step) / 2000);
            // With 2000 steps a change of 0.04 allows a slope of 80, enough for steep easings but
            // not for a real jump.
            ASSERT_NEAR(value, last, 0.04) << i << " at " << step;
            last = value;
        }
    }
}

TEST(Ease, KnownPoints) {
    struct Case {
        Ease ease;
        float t, value;
    };
    // InCirc at 0.6, for example, is 1 - sqrt(1 - 0.36) = 0.2. OutElastic reaches 1 at 0.075
    // already and is beyond it at 0.15.
    const Case cases[] = {
        {Ease::OutQuad, 0.5f, 0.75f},        {Ease::InOutCubic, 0.25f, 0.0625f},  {Ease::InSine, 0.5f, 0.292893f},
        {Ease::InQuint, 0.5f, 0.03125f},     {Ease::OutExpo, 0.5f, 0.96875f},     {Ease::InCirc, 0.6f, 0.2f},
        {Ease::InBack, 0.5f, -0.0876975f},   {Ease::OutBounce, 0.5f, 0.765625f},  {Ease::OutElastic, 0.075f, 1},
        {Ease::InOutBack, 0.25f, -0.09968f}, {Ease::OutElastic, 0.15f, 1.35355f},
    };
    for (const Case& c : cases)
        EXPECT_NEAR(easeValue(c.ease, c.t), c.value, 1e-4) << static_cast<int>(c.ease) << " " << c.t;
    // Two flashes go up to 1 and back to 0, so this easing ends at 0 and is halfway up at a
    // quarter of the time.
    EXPECT_EQ(easeValue(Ease::Flash, 1, {.flashes = 2}), 0);
    EXPECT_EQ(easeValue(Ease::Flash, 0.25f, {.flashes = 2}), 0.5f);
}

}  // namespace
