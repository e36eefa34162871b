/*
 * Plays the tutorial with simulated touches and checks each step by the words that appear. The
 * order is `goPastWelcome()`, `lineUp()`, `finishLesson()`, each starting from the words at which
 * the one before ended. Positions are read from the live scene and turned into screen pixels, so
 * the gestures follow the layout. A failed `ASSERT_TRUE` leaves only the method it stands in; the
 * calling test goes on.
 */
#include "tests/support/Lesson.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Transform.h"
#include "game/features/tutorial/lesson/TutorialPoolGameUIController.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputOutput.h"

namespace {

Vec2 onScreen(const Object& object) { return xy(canvasCamera(object)->worldToScreen(object.transform().position())); }

Vec2 sliderAt(float power) {
    const DraggableShotSlider& slider = *findFirst<DraggableShotSlider>();
    // Power 0.3 lies on the slider object itself. With a full pull of 200 pixels, power 0 is 60
    // above it in y, 0.5 is 40 below and 1 is 140 below.
    return onScreen(slider.object()) + Vec2{0, (0.3f - power) * slider.fullPullInPixels()};
}

}  // namespace

Lesson::Lesson(HeadlessSettings settings) : GameTest(std::move(settings)) { gameInput().setTouchSupported(true); }

void Lesson::goPastWelcome(std::string_view firstWords) {
    ASSERT_TRUE(waitToSee("Welcome to Corvane"));
    waitAndPress("Tap");
    ASSERT_TRUE(waitToSee(firstWords));
    headless.run(1);
}

void Lesson::lineUp() {
    ASSERT_TRUE(waitToSee("Take aim"));
    pictureAfter(1, "lesson-aim");
    ASSERT_TRUE(dragUntil("Look closer", 1));
    pictureAfter(1, "lesson-zoom");
    tapBall();
    ASSERT_TRUE(waitToSee("Line up the pocket"));
    pictureAfter(1, "lesson-pocket");
    ASSERT_TRUE(followHandUntil("Take the shot"));
    pictureAfter(0.9f, "lesson-pull");
}

void Lesson::finishLesson() {
    pull(0.5f);
    ASSERT_TRUE(waitToSee("Perfect shot", 1200));
    ASSERT_TRUE(waitToSee("Nicely done"));
    waitAndPress("Tap");
}

bool Lesson::followHandUntil(std::string_view words) {
    const Object& gesture = *findFirst<TutorialPoolGameUIController>()->object().findChild("Game/Safe/Guide/Drag");
    const auto isShown = [&] { return gesture.getComponent<CanvasGroup>()->alpha > 0.5f; };
    // The hand may be halfway when this is called. Waiting for it to go and come again makes
    // `from` the start of its way.
    waitUntil("the hand has gone", std::not_fn(isShown));
    waitUntil("it begins anew", isShown);
    const Vec2 from = onScreen(*gesture.findChild("Hand"));
    headless.run(1);
    const Vec2 to = onScreen(*gesture.findChild("Hand"));
    // Where it has got to after a second tells the direction. The height is passed as a share of
    // the screen, since `dragUntil()` multiplies it by the screen's height again.
    return dragUntil(words, to.x > from.x ? 1 : -1, from.y / Screen::size().y);
}

bool Lesson::dragUntil(std::string_view words, float direction, float height) {
    constexpr int finger = 1;
    for (int stroke = 0; stroke < 3 && !sees(words); ++stroke) {
        // To the right a stroke begins at 0.3 of the width, to the left at 0.7. Its 150 steps of
        // 1/360 cover at most 0.42 of the width, so it ends near 0.72 or 0.28, still on the
        // screen.
        Vec2 place{Screen::size().x * (0.5f - 0.2f * direction), Screen::size().y * height};
        gameInput().touch(finger, place);
        for (int step = 0; step < 150 && !sees(words); ++step) {
            frames(2);
            gameInput().moveTouch(finger, place += Vec2{direction * Screen::size().x / 360, 0});
        }
        // Reached also when the words came in mid-stroke, so no finger stays down for the next
        // gesture.
        gameInput().releaseTouch(finger);
        frames(2);
    }
    return sees(words);
}

void Lesson::tapBall() {
    const Vec2 ball = xy(InputOutput::WorldToScreenPoint(findFirst<PoolEngineManager>()->getBallById(3)->position()));
    // Two equal points make a swipe that doesn't move.
    swipe({ball, ball});
}

void Lesson::pull(float power) {
    std::vector<Vec2> way;
    // The whole way is worked out before the finger touches, so a slider that moves with it can't
    // shift the later points. For power 0.5 they are 0, 0.05 and so on up to 0.5.
    for (int step = 0; step <= 10; ++step) way.push_back(sliderAt(power * step / 10));
    swipe(way);
}

void Lesson::pullAndTakeBack() {
    std::vector<Vec2> way;
    // Power rises from 0 at step -30 to 0.5 at step 0 and falls back to 0 at step 30, where the
    // finger lifts.
    for (int step = -30; step <= 30; ++step) way.push_back(sliderAt(0.5f - std::abs(step) / 60.f));
    swipe(way);
}
