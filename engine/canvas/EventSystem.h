// Finds what lies under fingers and mouse, and tells it what they do.
#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/canvas/PointerEvents.h"

class Canvas;
class Input;
class RectTransform;
struct Touch;

struct PointerHit {
    Object* object = nullptr;
    Vec3 worldPosition;
    Camera* camera = nullptr;  // none for an overlay
    float distance = 0;        // from the camera
};

class EventSystem {
public:
    // How far a pointer moves from its press before it drags, in pixels.
    float dragThreshold = 10;
    // What was pressed last.
    Ref<Object> selected;
    // Where something was clicked last. Empty once he has dragged or scrolled.
    std::optional<Vec2> clickedAt;
    int clicks = 0;

    // Front to back: canvases before the colliders that a camera picks. `only` leaves all else out.
    std::vector<PointerHit> raycastAll(Vec2 screen, const Canvas* only = nullptr) const;
    // An id that no touch has asks for the mouse.
    bool isPointerOverUi(int pointerId) const;

    // Once a frame, after the input has been read.
    void update(const Input& input);

private:
    struct Pointer {
        PointerEvent event;
        Ref<Object> pressed, clicked, dragged, entered;
        bool isDown = false, isOverUi = false;
    };
    struct Sample {  // of one finger or button in this frame
        int id;
        Vec2 position;
        bool down = false, up = false, held = false, canceled = false;
        PointerButton button = PointerButton::Left;
        float pressure = 1, radius = 0, radiusVariance = 0;
    };
    void follow(const Sample& sample);
    void turnWheel(Vec2 position, float notches) const;
    void press(Pointer& pointer, Object* hit);
    void drag(Pointer& pointer);
    void release(Pointer& pointer, Object* hit);
    void hover(Pointer& pointer, Object* hit);

    std::map<int, Pointer> pointers;
    std::optional<Vec2> fingerPlace;  // of the mouse, while only a finger has moved it
};

EventSystem& eventSystem();

// The place of a screen point in the rectangle's plane, in its own coordinates. With no camera the screen is an
// overlay's.
std::optional<Vec2> screenToLocal(const RectTransform& place, Vec2 screen, const Camera* camera);
bool contains(const RectTransform& place, Vec2 screen, const Camera* camera);
// The camera through which the canvas above an object is seen; none for an overlay.
Camera* canvasCamera(const Object& object);
// The middle of an element on the screen: where a finger would press it.
Vec2 screenPosition(const RectTransform& place);
