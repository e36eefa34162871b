/*
 * Turns raw events into what the game reads during a frame. Each event is queued as a control
 * number and a function that changes the state; `beginFrame` first clears what belonged to the
 * last frame, then goes through the queue in order of arrival. The function's `Effect` says
 * whether later events of that control may still run or stay queued, so that a quick press and its
 * release are both seen. The first finger also drives the pointer and button 0, so touches and the
 * mouse share that state.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <utility>

#include "engine/base/PerRun.h"

// Controls: each of them changes at most once a frame, independent of the others.
static constexpr int everything = -1, mouse = 0, wheelAndText = 1, firstKey = 1000, firstFinger = 10000;

void Input::beginFrame() {
    finishLastFrame();
    std::vector<int> changed;
    bool allWait = false;
    for (RawEvent& event : std::exchange(waiting, {})) {
        // A loss of focus runs only if nothing before it has changed or been held back; other
        // events need only their own control free. When A is pressed and released and B is pressed
        // in one frame, both presses run and A's release waits.
        const bool mayRun =
            !allWait && (event.control == everything ? changed.empty() : !std::ranges::count(changed, event.control));
        const Effect effect = mayRun ? event.apply() : Effect::waitsItself;
        if (effect == Effect::goOn) continue;
        // Events behind a loss of focus stay for the next frame, whether it ran or was put off
        // itself, as they must not overtake it.
        if (event.control == everything) allWait = true;
        changed.push_back(event.control);
        if (effect == Effect::waitsItself) waiting.push_back(std::move(event));
    }
}

void Input::finishLastFrame() {
    std::erase_if(fingers, [](const Touch& touch) { return touch.isOver(); });
    for (Touch& touch : fingers) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }
    buttons.changed.reset();
    keys.changed.reset();
    scrolled = 0;
    typed.clear();
    strokes.clear();
    wentBack = lostMouse = false;
}

void Input::feed(int control, std::function<Effect()> apply) { waiting.push_back({control, std::move(apply)}); }

void Input::touch(int fingerId, Vec2 position, FingerContact contact) {
    feed(firstFinger + fingerId, [=, this] { return begin({contact, fingerId, TouchPhase::Began, position, {}}); });
}

void Input::moveTouch(int fingerId, Vec2 position, FingerContact contact) {
    feed(firstFinger + fingerId, [=, this] {
        if (Touch* touch = findFinger(fingerId)) move(*touch, position, contact);
        return Effect::goOn;
    });
}

void Input::releaseTouch(int fingerId) { feedTouchEnd(fingerId, TouchPhase::Ended); }
void Input::cancelTouch(int fingerId) { feedTouchEnd(fingerId, TouchPhase::Canceled); }

void Input::feedTouchEnd(int fingerId, TouchPhase phase) {
    feed(firstFinger + fingerId, [=, this] {
        Touch* touch = findFinger(fingerId);
        if (!touch) return Effect::goOn;
        end(*touch, phase);
        return Effect::othersWait;
    });
}

Touch* Input::findFinger(int fingerId) {
    const auto found = std::ranges::find(fingers, fingerId, &Touch::fingerId);
    return found == fingers.end() ? nullptr : &*found;
}

Input::Effect Input::begin(const Touch& touch) {
    if (Touch* lost = findFinger(touch.fingerId)) {  // its release was never reported
        end(*lost, TouchPhase::Canceled);
        // The cancelled touch has to stay readable in this frame under the same id; at the next
        // one it is erased, and this event finds the id free.
        return Effect::waitsItself;
    }
    const bool isFirst = std::ranges::all_of(fingers, &Touch::isOver);
    // Pressing button 0 in the frame in which it went up would leave it held and hide the release
    // from `mouseUp`, so the finger waits, before anything of it is stored.
    if (isFirst && buttons.wentUp(0)) return Effect::waitsItself;
    fingers.push_back(touch);
    if (isFirst) {
        mouseFinger = touch.fingerId;
        pointer = touch.position;
        buttons.set(0, true);
    }
    return Effect::othersWait;
}

void Input::move(Touch& touch, Vec2 position, FingerContact contact) {
    static_cast<FingerContact&>(touch) = contact;
    if (position == touch.position) return;
    // Several moves in a frame add up: from x 10 to 13 and then to 18 gives a delta of 8.
    touch.delta += position - touch.position;
    touch.position = position;
    touch.phase = TouchPhase::Moved;
    if (mouseFinger == touch.fingerId) pointer = position;
}

void Input::end(Touch& touch, TouchPhase phase) {
    touch.phase = phase;
    if (mouseFinger != touch.fingerId) return;
    mouseFinger.reset();
    buttons.set(0, false);
}

void Input::moveMouse(Vec2 position) {
    feed(mouse, [=, this] {
        pointer = position;
        return Effect::goOn;
    });
}

void Input::pressMouse(int button) { feedMouseButton(button, true); }
void Input::releaseMouse(int button) { feedMouseButton(button, false); }

void Input::feedMouseButton(int button, bool down) {
    // Movements after it wait as well, so that the position read with a press is the one where it happened.
    feed(mouse, [=, this] { return buttons.set(button, down) ? Effect::othersWait : Effect::goOn; });
}

void Input::scroll(float notches) {
    feed(wheelAndText, [=, this] {
        scrolled += notches;
        return Effect::goOn;
    });
}

void Input::press(Key key) {
    feed(firstKey + static_cast<int>(key),
         [=, this] { return keys.set(static_cast<int>(key), true) ? Effect::othersWait : Effect::goOn; });
    // Noted when the event is fed, not when it is applied, so the stroke carries the modifiers of
    // its arrival even if the key's own change has to wait.
    noteModifier(key, true);
    const char* const text = key == Key::Backspace ? "\b" : key == Key::Enter ? "\n" : "";
    feedStroke({key, text, modifiers[0] || modifiers[4], modifiers[1] || modifiers[5]});
}

void Input::noteModifier(Key key, bool down) {
    if (key >= Key::LeftControl && key <= Key::RightMeta)
        modifiers[static_cast<int>(key) - static_cast<int>(Key::LeftControl)] = down;
}

void Input::release(Key key) {
    noteModifier(key, false);
    feed(firstKey + static_cast<int>(key), [=, this] {
        if (!keys.set(static_cast<int>(key), false)) return Effect::goOn;
        // Reached only if the key was still held, so a release that follows a loss of focus
        // doesn't count as back.
        wentBack = wentBack || key == Key::Back || key == Key::Escape;
        return Effect::othersWait;
    });
}

void Input::type(std::string text) {
    if (text == "\b" || text == "\n") return feedStroke({text == "\b" ? Key::Backspace : Key::Enter, text});
    feedStroke({std::nullopt, std::move(text)});
}

void Input::feedStroke(Keystroke stroke) {
    feed(wheelAndText, [stroke = std::move(stroke), this] {
        typed += stroke.text;
        strokes.push_back(stroke);
        return Effect::goOn;
    });
}

void Input::loseFocus() {
    modifiers.reset();
    feed(everything, [this] {
        for (Touch& touch : fingers)
            if (!touch.isOver()) end(touch, TouchPhase::Canceled);
        buttons.releaseAll();
        keys.releaseAll();
        lostMouse = true;
        return Effect::othersWait;
    });
}

Input& gameInput() {
    static PerRun<Input> input;
    return *input;
}
