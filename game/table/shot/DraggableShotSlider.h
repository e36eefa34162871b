// The power slider: pulled down it draws the cue back, released it shoots, pushed back to the start it doesn't.
#pragma once
#include "engine/canvas/PointerEvents.h"
#include "game/table/shot/TouchSensitivityTracker.h"

class RectTransform;
class Slider;

class DraggableShotSlider : public Component,
                            public BeginDragHandler,
                            public DragHandler,
                            public PointerDownHandler,
                            public PointerUpHandler {
public:
    static void describe(TypeDescription<DraggableShotSlider>& type);

    Ref<Slider> slider;
    Event<> onLiftingMouseFromShotSlider;

    void setCue(const std::string& cueId);
    void attachCue(Object& cue);
    void enable(bool enable);
    void forceOnPointerUp();
    // Whether the person here may pull it.
    void SetPlayerControllable(bool value) { isPlayerControlled = value; }
    void setInputRectScale(Vec3 scale);
    void resetInputRectScale();

    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

private:
    bool takesInput() const;

    Ref<RectTransform> handle;     // a pull as long as this is the full power
    Ref<RectTransform> inputRect;  // where a finger may grab
    Ref<Transform> cueImage;       // the player's cue lies here
    TouchSensitivityTracker touchSensitivityTracker;
    float handleHeightInPixels = 0;
    bool isPlayerControlled = false;
};
