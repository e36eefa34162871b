// Turns fingers and the mouse into one stream of events for the table. The finger that starts a gesture owns it; what
// begins on the interface never reaches the table.
#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/math/Ray.h"
#include "engine/scene/Component.h"
#include "game/table/shot/MouseState.h"

class Camera;
struct Touch;

class InputOutput : public Component {
public:
    static void describe(TypeDescription<InputOutput>& type);

    static Event<MouseState>& OnMouseState();
    // The table's; the camera rig sets it. Balls and cloth can be tapped through it.
    static Camera* usedCamera();
    static void setUsedCamera(Camera* camera);
    // Where the pointer was at the last event, in pixels with their fractions, and its ray through the camera: none
    // after the release.
    static Vec2 mouseScreenPosition();
    static std::optional<Ray> mouseWorldRay();

    static Vec3 WorldToScreenPoint(Vec3 position);
    static Vec3 worldToViewportPoint(Vec3 position);
    // How many pixels a length has on the screen, at the place of `sphere`.
    static float WorldToScreenRadius(float radius, const Transform& sphere);
    static bool inUsedCameraScreen();
    static Vec2 getMousePosition();
    static bool isMouseDown();
    static bool isMouseUp();
    static bool isMousePressed();

protected:
    void onFrame() override;

private:
    struct Shared;
    static Shared& shared();
    bool wasInputDown() const;
    bool canProcessTouch() const;
    bool processTouch();

    bool wasMouseDown = false;
    std::optional<int> activeFingerId;
};
