// The power slider: pulled down it draws the cue back, released it shoots, pushed back to the start it doesn't. Only
// the finger that took it moves and releases it.
#pragma once
#include <optional>

#include "engine/async/Task.h"
#include "engine/canvas/PointerEvents.h"
#include "game/table/shot/TouchSensitivityTracker.h"

class CanvasGroup;
class RectTransform;
class Slider;
class Text;

class DraggableShotSlider : public Component, public DragHandler, public PointerDownHandler, public PointerUpHandler {
public:
    static void describe(TypeDescription<DraggableShotSlider>& type);

    Ref<Slider> slider;
    Event<> onLiftingMouseFromShotSlider;

    // Shows that cue instead of the one before, once it is loaded.
    void setCue(const std::string& cueId) { loadCue(cueId).forget(); }
    void attachCue(Object& cue);
    void enable(bool enable);
    // Whether the person here may pull it.
    void SetPlayerControllable(bool value);
    void setInputRectScale(Vec3 scale);
    void resetInputRectScale();
    float fullPullInPixels() const;

    void onDrag(PointerEvent& event) override;
    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

protected:
    void onWake() override;

private:
    Task<> loadCue(std::string cueId);
    void showPower(float power);
    void holdBy(std::optional<int> pointer);  // the hitches of a pull are counted apart
    bool takesInput() const;
    void showState();

    Ref<RectTransform> handle;     // a pull as long as this is the full power
    Ref<RectTransform> inputRect;  // where a finger may grab
    Ref<Transform> cueImage;       // the player's cue lies here
    Ref<CanvasGroup> group;        // pale while nobody here may pull
    Ref<Text> powerText;           // on a plate that is there while the cue is pulled
    TouchSensitivityTracker touchSensitivityTracker;
    std::string wantedCue;
    std::optional<int> finger;
    bool isPlayerControlled = false;
};
