/*
 * Feeds input events into an Input and checks what the following frames show. Events are queued
 * between frames, and beginFrame works them off, so a test hands in several at once and then reads
 * frame after frame. A press and a release that arrive together come out in successive frames,
 * which lets code that polls once a frame see both. The SdlInput tests go through feedSdlEvent
 * with hand-built SDL events and check how keys, coordinates and buttons are translated.
 */
#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/input/SdlInput.h"

using testing::ElementsAre;

// What a frame shows of the first finger and the mouse button that follows it.
static std::string look(Input& input) {
    // Starts the next frame before reading, so two calls in a row show two successive frames and
    // calling it once more for debugging shifts the rest of the test.
    input.beginFrame();
    std::string text;
    // The text 0B10 is finger 0, phase letter B, x 10. The letter is picked by the numeric value
    // of the phase, so reordering that enum changes the texts.
    for (const Touch& touch : input.touches())
        text += std::to_string(touch.fingerId) + "BMSEC"[static_cast<int>(touch.phase)] +
                std::to_string(int(touch.position.x)) + " ";
    if (input.mouseHeld(0)) text += "held ";
    if (input.mouseDown(0)) text += "down ";
    if (input.mouseUp(0)) text += "up ";
    return text;
}

TEST(Input, SpreadsATapOfOneFrameOverTwo) {
    Input input;
    // Both taps are queued before the first frame. They take four frames to play out and leave the
    // fifth empty.
    for (int tap = 0; tap < 2; ++tap) {
        input.touch(0, {10, 5});
        input.moveTouch(0, {13, 5});
        input.releaseTouch(0);
    }
    EXPECT_EQ(look(input), "0B10 held down ");
    EXPECT_EQ(look(input), "0E13 up ");
    // The move is not shown with the touch's first frame, which still has x 10. It is merged into
    // the ending one: 13 - 10 = 3.
    EXPECT_EQ(input.touches()[0].delta, (Vec2{3, 0}));
    EXPECT_EQ(look(input), "0B10 held down ");
    EXPECT_EQ(look(input), "0E13 up ");
    EXPECT_EQ(look(input), "");
}

TEST(Input, OnlyTheFirstFingerDrivesTheMouse) {
    Input input;
    input.touch(4, {10, 0});
    input.touch(2, {50, 0});
    EXPECT_EQ(look(input), "4B10 2B50 held down ");
    input.moveTouch(2, {60, 0});
    EXPECT_EQ(look(input), "4S10 2M60 held ");
    // Finger 2 moved to 60, but the mouse stays with finger 4, which came first.
    EXPECT_EQ(input.mousePosition(), (Vec2{10, 0}));
    input.releaseTouch(4);
    EXPECT_EQ(look(input), "4E10 2S60 up ");
    // Finger 2 is still down but does not inherit the mouse from finger 4, so nothing is held.
    EXPECT_EQ(look(input), "2S60 ");
    input.releaseTouch(2);
    input.touch(4, {20, 0});
    // No finger drives the mouse here, so the newly landed finger 4 takes it, although the end of
    // finger 2 shows in the same frame.
    EXPECT_EQ(look(input), "2E60 4B20 held down ");
    // The next finger is down before the frame has seen the first one go: the button still goes up in between.
    input.releaseTouch(4);
    input.touch(2, {30, 0});
    EXPECT_EQ(look(input), "4E20 up ");
    EXPECT_EQ(look(input), "2B30 held down ");
}

TEST(Input, LostFocusEndsEverythingButIsNoBackKey) {
    Input input;
    input.touch(0, {10, 0});
    input.press(Key::Escape);
    input.pressMouse(1);
    input.loseFocus();
    // Reuses the id of the finger that the lost focus cancels, so it has to wait until the frames
    // with 0B10 and 0C10 have been shown.
    input.touch(0, {20, 0});
    EXPECT_EQ(look(input), "0B10 held down ");
    EXPECT_TRUE(input.keyDown(Key::Escape) && input.mouseDown(1));
    EXPECT_EQ(look(input), "0C10 up ");
    EXPECT_TRUE(input.keyUp(Key::Escape) && input.mouseUp(1));
    // Escape did go up in this frame, but through the lost focus and not through a release by the
    // player, so it does not count as back.
    EXPECT_FALSE(input.backPressed());
    EXPECT_EQ(look(input), "0B20 held down ");
}

TEST(Input, BackKeyCountsOnRelease) {
    for (const Key key : {Key::Back, Key::Escape}) {
        Input input;
        input.press(key);
        input.beginFrame();
        EXPECT_FALSE(input.backPressed());
        input.release(key);
        input.beginFrame();
        EXPECT_TRUE(input.backPressed());
        // The back press lasts a single frame and is gone without any further event.
        input.beginFrame();
        EXPECT_FALSE(input.backPressed());
    }
}

TEST(Input, CollectsTextAndWheelWithinAFrame) {
    Input input;
    input.type("ab");
    input.press(Key::Backspace);
    input.press(Key::Backspace);
    input.type("é");
    input.press(Key::Enter);
    input.scroll(1);
    input.scroll(0.5);
    input.beginFrame();
    // Backspace and Enter join the typed text as control characters in the order they came, and a
    // second Backspace without a release in between counts again. The wheel adds up: 1 + 0.5.
    EXPECT_EQ(input.typedText(), "ab\b\bé\n");
    EXPECT_EQ(input.scrollWheel(), 1.5f);
    input.beginFrame();
    EXPECT_EQ(input.typedText(), "");
    EXPECT_EQ(input.scrollWheel(), 0);
}

TEST(SdlInput, LettersGoByWhatIsPrintedOnTheKey) {
    Input input;
    SDL_Event event{};
    event.key.type = SDL_KEYDOWN;
    event.key.keysym = {.scancode = SDL_SCANCODE_Q, .sym = SDLK_a, .mod = 0, .unused = 0};  // of a French keyboard
    feedSdlEvent(input, event);
    input.beginFrame();
    // The position of the key says Q and its symbol says a; for letters the symbol decides.
    EXPECT_TRUE(input.keyDown(Key::A));
}

TEST(SdlInput, TranslatesFingersAndMouse) {
    // The dummy driver lets SDL open a window on a machine without a display. The hint has to be
    // set before SDL_Init, which chooses the driver.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 200, 100, SDL_WINDOW_HIDDEN);
    Input input;
    SDL_Event event{};
    event.tfinger = {.type = SDL_FINGERDOWN,
                     .timestamp = 0,
                     .touchId = 7,
                     .fingerId = 1LL << 40,
                     .x = 0.25f,
                     .y = 0.25f,
                     .dx = 0,
                     .dy = 0,
                     .pressure = 0.5f,
                     .windowID = SDL_GetWindowID(window)};
    feedSdlEvent(input, event);
    event.tfinger.fingerId++;
    feedSdlEvent(input, event);
    input.beginFrame();
    ASSERT_EQ(input.touches().size(), 2u);
    // SDL's finger id of 2^40 + 1 does not fit into 32 bits, so fingers get small numbers of their
    // own and the second one is 1.
    EXPECT_EQ(input.touches()[1].fingerId, 1);
    // SDL gives fingers as fractions of the window with y running down. In 200 by 100 that is 0.25
    // * 200 = 50 and (1 - 0.25) * 100 = 75 from the bottom.
    EXPECT_EQ(input.touches()[0].position, (Vec2{50, 75}));
    EXPECT_EQ(input.touches()[0].pressure, 0.5f);
    EXPECT_TRUE(input.touchSupported() && input.pressureSupported());

    // The system's imitation of a mouse by a finger is dropped, a real one is taken.
    for (const Uint32 device : {SDL_TOUCH_MOUSEID, 0u}) {
        event.button = {.type = SDL_MOUSEBUTTONDOWN,
                        .timestamp = 0,
                        .windowID = SDL_GetWindowID(window),
                        .which = device,
                        .button = SDL_BUTTON_RIGHT,
                        .state = SDL_PRESSED,
                        .clicks = 1,
                        .padding1 = 0,
                        .x = 20,
                        .y = 10};
        feedSdlEvent(input, event);
        input.beginFrame();
        EXPECT_EQ(input.mouseDown(1), device == 0);
    }
    // The y of the mouse is turned over as well: 100 - 10 = 90.
    EXPECT_EQ(input.mousePosition(), (Vec2{20, 90}));
    SDL_DestroyWindow(window);
    SDL_Quit();
}
