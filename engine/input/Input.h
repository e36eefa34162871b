// What the player's fingers, mouse and keys did since the last frame. The window and tests feed it raw events at any
// time; what the game reads changes only at the start of a frame. Positions are pixels from the lower left corner.
#pragma once
#include <bitset>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/input/Key.h"
#include "engine/math/Vec.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// How a finger lies on the glass. Without sensors for it the pressure is 1 and the radius unknown.
struct FingerContact {
    float pressure = 1, radius = 0, radiusVariance = 0;
};

struct Touch : FingerContact {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position, delta;

    bool isOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
};

// A key that went down or repeats, or else typed text.
struct Keystroke {
    std::optional<Key> key;
    std::string text = "";
    bool control = false, shift = false;
};

class Input {
public:
    Input() = default;
    Input(const Input&) = delete;
    Input& operator=(const Input&) = delete;

    // In order of arrival; buttons obey the first. A touch that is over stays for one frame.
    std::span<const Touch> touches() const { return fingers; }
    bool touchSupported() const { return hasTouch; }
    bool pressureSupported() const { return hasPressure; }

    // Button 0 is the left one, 1 the right one, 2 the wheel. The first finger also drives position and button 0.
    bool mouseHeld(int button) const { return buttons.isHeld(button); }
    bool mouseDown(int button) const { return buttons.wentDown(button); }
    bool mouseUp(int button) const { return buttons.wentUp(button); }
    Vec2 mousePosition() const { return pointer; }
    // The buttons were not released: the window has lost the focus.
    bool mouseLost() const { return lostMouse; }
    float scrollWheel() const { return scrolled; }  // notches of this frame; away from the player is positive

    bool keyHeld(Key key) const { return keys.isHeld(static_cast<int>(key)); }
    bool keyDown(Key key) const { return keys.wentDown(static_cast<int>(key)); }
    bool keyUp(Key key) const { return keys.wentUp(static_cast<int>(key)); }
    // The phone's back key, or Escape, was released.
    bool backPressed() const { return wentBack; }
    // The same, and nobody else hears of it.
    bool takeBack() { return std::exchange(wentBack, false); }
    const std::vector<Keystroke>& keystrokes() const { return strokes; }  // of this frame, in order
    // Typed in this frame, in UTF-8. Backspace stands in it as \b and Enter as \n, also when the key repeats.
    const std::string& typedText() const { return typed; }

    // Takes over what was fed since the last frame. A press and its release in one frame are spread over two.
    void beginFrame();

    // Raw events, from the window or from a test.
    void touch(int fingerId, Vec2 position, FingerContact contact = {});
    void moveTouch(int fingerId, Vec2 position, FingerContact contact = {});
    void releaseTouch(int fingerId);
    void cancelTouch(int fingerId);  // the system has taken it over
    void moveMouse(Vec2 position);
    void pressMouse(int button = 0);
    void releaseMouse(int button = 0);
    void scroll(float notches);
    void press(Key key);  // again for each repeat of a held key
    void release(Key key);
    void type(std::string text);
    void loseFocus();
    void setTouchSupported(bool supported) { hasTouch = supported; }
    void setPressureSupported(bool supported) { hasPressure = supported; }

private:
    template<int count>
    struct Switches {
        std::bitset<count> held, changed;

        static bool exists(int i) { return i >= 0 && i < count; }
        bool isHeld(int i) const { return exists(i) && held[i]; }
        bool wentDown(int i) const { return exists(i) && held[i] && changed[i]; }
        bool wentUp(int i) const { return exists(i) && !held[i] && changed[i]; }
        // True when this is a change.
        bool set(int i, bool down) {
            if (!exists(i) || held[i] == down) return false;
            held[i] = down;
            changed[i] = true;
            return true;
        }
        void releaseAll() {
            changed |= held;
            held.reset();
        }
    };

    // What an event means for the later ones of the same control.
    enum class Effect { goOn, othersWait, waitsItself };
    struct RawEvent {
        int control;
        std::function<Effect()> apply;
    };

    void feed(int control, std::function<Effect()> apply);
    void feedTouchEnd(int fingerId, TouchPhase phase);
    void feedMouseButton(int button, bool down);
    void feedStroke(Keystroke stroke);
    void noteModifier(Key key, bool down);
    void finishLastFrame();
    Touch* findFinger(int fingerId);
    Effect begin(const Touch& touch);
    void move(Touch& touch, Vec2 position, FingerContact contact);
    void end(Touch& touch, TouchPhase phase);

    std::vector<RawEvent> waiting;
    std::vector<Touch> fingers;
    std::optional<int> mouseFinger;  // the one that drives the mouse
    Switches<8> buttons;
    Switches<static_cast<int>(Key::count)> keys;
    Vec2 pointer;
    float scrolled = 0;
    std::string typed;
    std::vector<Keystroke> strokes;
    std::bitset<8> modifiers;  // from `LeftControl` on, as of the event that was fed last
    bool wentBack = false, lostMouse = false, hasTouch = false, hasPressure = false;
};

// The input of the running application.
Input& gameInput();
