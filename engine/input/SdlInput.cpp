/*
 * Translates SDL's events into calls on `Input`, which queues them until its next frame.
 * `feedSdlEvent` picks the call by the type of event; positions pass through `WindowScale` to
 * become pixels from the lower left, keys through `keyOf`, and fingers through a `FingerNumbers`
 * that is kept between calls, so that a finger has the same number from touch to release. Mouse
 * events that SDL imitates from touches, and touches it imitates from the mouse, are dropped.
 */
#include "engine/input/SdlInput.h"

#include <SDL.h>
#include <algorithm>
#include <optional>
#include <vector>

#include "engine/graphics/Screen.h"

// `keyOf` casts scancodes straight to `Key`, so both numberings have to agree; `count` is also the
// size of the key bitsets in `Input`.
static_assert(static_cast<int>(Key::Back) == SDL_SCANCODE_AC_BACK && static_cast<int>(Key::Up) == SDL_SCANCODE_UP &&
              static_cast<int>(Key::F12) == SDL_SCANCODE_F12 && static_cast<int>(Key::Space) == SDL_SCANCODE_SPACE &&
              static_cast<int>(Key::RightMeta) == SDL_SCANCODE_RGUI &&
              static_cast<int>(Key::count) == SDL_NUM_SCANCODES);

// The sizes of a window: events count in points or shares of it, the game in pixels from the lower left.
struct WindowScale {
    explicit WindowScale(Uint32 windowId) {
        SDL_Window* window = SDL_GetWindowFromID(windowId);
        if (!window) return;
        SDL_GetWindowSize(window, &width, &height);
        SDL_GetWindowSizeInPixels(window, &pixelWidth, &pixelHeight);
    }
    Vec2 fromShare(float x, float y) const {
        return Vec2{x * float(pixelWidth), (1 - y) * float(pixelHeight)} * Screen::drawScale();
    }
    // In a window 400 points and 800 pixels wide, x 100 is a share of 0.25 and becomes pixel 200,
    // before `drawScale` is applied.
    Vec2 fromPoints(int x, int y) const { return fromShare(float(x) / float(width), float(y) / float(height)); }

    int width = 1, height = 1, pixelWidth = 1, pixelHeight = 1;
};

// Systems number fingers as they like, some by an address; the game counts from 0.
class FingerNumbers {
public:
    // With ids 70 and 90 known as 0 and 1, the release of 70 empties place 0; the next new id gets
    // 0, while 90 stays 1.
    int of(SDL_FingerID id) {
        auto place = std::ranges::find(known, id);
        if (place == known.end()) place = std::ranges::find(known, std::optional<SDL_FingerID>());
        if (place == known.end()) place = known.insert(known.end(), id);
        *place = id;
        return int(place - known.begin());
    }
    void release(SDL_FingerID id) { std::ranges::replace(known, std::optional(id), std::optional<SDL_FingerID>()); }

private:
    std::vector<std::optional<SDL_FingerID>> known;
};

static void feedFinger(Input& input, const SDL_TouchFingerEvent& event) {
    static FingerNumbers numbers;
    if (event.touchId == SDL_MOUSE_TOUCHID) return;
    const int finger = numbers.of(event.fingerId);
    const Vec2 position = WindowScale(event.windowID).fromShare(event.x, event.y);
    input.setTouchSupported(true);
    // Devices without a sensor report 0 or 1 throughout.
    if (event.pressure > 0 && event.pressure < 1) input.setPressureSupported(true);
    // Until some value strictly between 0 and 1 has come in, contacts carry full pressure, as they
    // do on devices without a sensor.
    const FingerContact contact{input.pressureSupported() ? event.pressure : 1, 0, 0};
    if (event.type == SDL_FINGERDOWN) {
        input.touch(finger, position, contact);
    } else if (event.type == SDL_FINGERMOTION) {
        input.moveTouch(finger, position, contact);
    } else {
        input.releaseTouch(finger);
        numbers.release(event.fingerId);
    }
}

// SDL counts left, middle and right from 1; here they become 0, 2 and 1, and the side buttons 4
// and 5 become 3 and 4.
static int buttonNumber(Uint8 button) {
    if (button == SDL_BUTTON_RIGHT) return 1;
    return button == SDL_BUTTON_MIDDLE ? 2 : button - 1;
}

static Key keyOf(const SDL_Keysym& symbol) {
    // Goes by the printed letter: on a French keyboard the key marked A gives `Key::A`, though its
    // scancode is that of Q.
    if (symbol.sym >= SDLK_a && symbol.sym <= SDLK_z)
        return static_cast<Key>(static_cast<int>(Key::A) + symbol.sym - SDLK_a);
    return symbol.scancode == SDL_SCANCODE_KP_ENTER ? Key::Enter : static_cast<Key>(symbol.scancode);
}

void feedSdlEvent(Input& input, const SDL_Event& event) {
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return feedFinger(input, event.tfinger);
        case SDL_MOUSEMOTION:
            // Fingers drive the mouse in `Input`; the system's own imitation would do it twice.
            if (event.motion.which == SDL_TOUCH_MOUSEID) return;
            return input.moveMouse(WindowScale(event.motion.windowID).fromPoints(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.which == SDL_TOUCH_MOUSEID) return;
            input.moveMouse(WindowScale(event.button.windowID).fromPoints(event.button.x, event.button.y));
            if (event.type == SDL_MOUSEBUTTONDOWN) return input.pressMouse(buttonNumber(event.button.button));
            return input.releaseMouse(buttonNumber(event.button.button));
        case SDL_MOUSEWHEEL:
            // Flipped means that the system has reversed the sign; negating it makes away from the
            // player positive again.
            return input.scroll(event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -event.wheel.preciseY
                                                                                : event.wheel.preciseY);
        case SDL_KEYDOWN:
            return input.press(keyOf(event.key.keysym));
        case SDL_KEYUP:
            return input.release(keyOf(event.key.keysym));
        case SDL_TEXTINPUT:
            return input.type(event.text.text);
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.loseFocus();
            return;
    }
}
