#include "tests/support/Lesson.h"

#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputOutput.h"

namespace {

Vec2 sliderAt(float power) {
    const DraggableShotSlider& slider = *findFirst<DraggableShotSlider>();
    const Vec2 middle = xy(canvasCamera(slider.object())->worldToScreen(slider.transform().position()));
    return middle + Vec2{0, (0.3f - power) * slider.fullPullInPixels()};
}

}  // namespace

Lesson::Lesson() { gameInput().setTouchSupported(true); }

void Lesson::goPastWelcome(std::string_view firstWords) {
    ASSERT_TRUE(waitToSee("Welcome to Corvane"));
    waitAndPress("Tap");
    ASSERT_TRUE(waitToSee(firstWords));
    headless.run(1);
}

void Lesson::lineUp() {
    ASSERT_TRUE(waitToSee("Take aim"));
    headless.run(1);
    picture("lesson-aim");
    ASSERT_TRUE(dragUntil("Look closer", 1));
    headless.run(1);
    picture("lesson-zoom");
    tapBall();
    ASSERT_TRUE(waitToSee("Line up the pocket"));
    headless.run(1);
    picture("lesson-pocket");
    ASSERT_TRUE(dragUntil("Take the shot", 1));
    headless.run(0.9f);
    picture("lesson-pull");
}

void Lesson::finishLesson() {
    pull(0.5f);
    ASSERT_TRUE(waitToSee("Perfect shot", 1200));
    ASSERT_TRUE(waitToSee("Nicely done"));
    waitAndPress("Tap");
}

bool Lesson::dragUntil(std::string_view words, float direction) {
    constexpr int finger = 1;
    for (int stroke = 0; stroke < 3 && !sees(words); ++stroke) {
        Vec2 place{Screen::size().x * (0.5f - 0.2f * direction), Screen::size().y * 0.6f};
        gameInput().touch(finger, place);
        for (int step = 0; step < 150 && !sees(words); ++step) {
            frames(2);
            gameInput().moveTouch(finger, place += Vec2{direction * Screen::size().x / 360, 0});
        }
        gameInput().releaseTouch(finger);
        frames(2);
    }
    return sees(words);
}

void Lesson::tapBall() {
    const Vec2 ball = xy(InputOutput::WorldToScreenPoint(findFirst<PoolEngineManager>()->getBallById(3)->position()));
    swipe({ball, ball});
}

void Lesson::pull(float power) {
    std::vector<Vec2> way;
    for (int step = 0; step <= 10; ++step) way.push_back(sliderAt(power * step / 10));
    swipe(way);
}

void Lesson::pullAndTakeBack() {
    std::vector<Vec2> way;
    for (int step = -30; step <= 30; ++step) way.push_back(sliderAt(0.5f - std::abs(step) / 60.f));
    swipe(way);
}
