// For tests of what players see and touch: they read what stands on the screen, and press what a finger can reach.
#pragma once
#include "engine/math/Vec.h"
#include "tests/support/HeadlessTest.h"

class OpeningTimes;
class Window;

class ScreenTest : public HeadlessTest {
protected:
    explicit ScreenTest(const HeadlessSettings& settings = {});
    ~ScreenTest() override;

    // Puts a template on a canvas of its own and lets a frame pass. Views are opened through the UI manager instead.
    Object& open(std::string_view templatePath);

    // Whether a text that contains this, tags aside, is on the screen: not faded out, shrunk to nothing or masked.
    testing::AssertionResult sees(std::string_view text) const;
    testing::AssertionResult waitToSee(std::string_view text, int mostFrames = 600);
    testing::AssertionResult waitUntilGone(std::string_view text, int mostFrames = 600);
    std::vector<std::string> visibleTexts() const;
    // The words of the first text on or below that object.
    std::string textOf(std::string_view nameOrPath) const;

    // A tap on the visible label with just these words, or else on the object of that name or path, through the same
    // way as a finger's. Throws where there is none, where several can be reached, and where something else lies on
    // top. Like a player it taps again where a list still moved, and where a price had only just come.
    void press(std::string_view labelOrName);
    void press(const Object& element);
    // Waits until it can be reached: for what is still on its way in, or under a lock.
    void waitAndPress(std::string_view labelOrName, int mostFrames = 600);
    // The same tap whatever lies on top, for tests of locks. False when that took it.
    bool tryPress(std::string_view labelOrName);
    bool tryPress(const Object& element);
    // All that is interactable, and on which a tap would arrive.
    std::vector<const Object*> reachableControls() const;
    // A finger that comes, goes through these points of the screen and is lifted, one frame each.
    void swipe(const std::vector<Vec2>& points);
    // Turns the wheel over the screen's middle, or over that object, until the text is seen. Throws when it never is.
    void scrollTo(std::string_view text, std::string_view overObject = {});
    void type(std::string text);
    void pressBack();

    // Under `./check --pictures FOLDER` it leaves the screen there as NAME.png; otherwise it does nothing.
    static bool wantsPictures();
    void picture(std::string_view name);
    void pictureAfter(float seconds, std::string_view name);  // which pass in any case

    std::unique_ptr<OpeningTimes> openingTimes;  // under `./check --times FILE`

private:
    std::vector<const Object*> elementsCalled(std::string_view labelOrName) const;
    const Object& elementCalled(std::string_view labelOrName) const;
    bool tap(const Object& element);
    std::string describeScreen() const;

    std::shared_ptr<Window> window;  // only for pictures and times
};
