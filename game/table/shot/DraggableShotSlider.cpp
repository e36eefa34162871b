/*
 * Turns the drag of one finger into a slider value, shows it as a number and raises an event on
 * release for whoever plays the shot. holdBy() records the pointer's id on the press, and drag and
 * release are compared with it. Input counts while the component is enabled, the slider is
 * interactable and the player is controlled here; takesInput() joins the three. Beside this, a cue
 * picture is loaded asynchronously and replaces the one before.
 */
#include "game/table/shot/DraggableShotSlider.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/math/Numbers.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/loading/AssetSource.h"
#include "game/ui/framework/widgets/FrameRate.h"
#include "game/ui/widgets/PoolUIUtil.h"

void DraggableShotSlider::describe(TypeDescription<DraggableShotSlider>& type) {
    type.name("DraggableShotSlider")
        .base<Component>()
        .field("handle", &DraggableShotSlider::handle)
        .field("inputRect", &DraggableShotSlider::inputRect)
        .field("slider", &DraggableShotSlider::slider)
        .field("cueImage", &DraggableShotSlider::cueImage)
        .field("powerText", &DraggableShotSlider::powerText)
        .field("group", &DraggableShotSlider::group)
        .field("onLiftingMouseFromShotSlider", &DraggableShotSlider::onLiftingMouseFromShotSlider);
}

void DraggableShotSlider::onWake() {
    slider->onValueChanged.add(*this, [this](float power) { showPower(power); });
    showPower(slider->value());
}

// Loads may finish in another order than they were asked for, so wantedCue decides: if A is asked
// for and then B, A finds B's id there and is destroyed on arrival. attachCue() empties the id, so
// a load still under way when a cue is attached directly is dropped too.
Task<> DraggableShotSlider::loadCue(std::string cueId) {
    wantedCue = cueId;
    const std::string path = PoolUIUtil::getResourcePathForCue(cueId);
    Object* const cue = co_await instantiateTemplateAsync(assetSource().constructAssetPath(false, path));
    if (isAlive() && wantedCue == cueId)
        attachCue(*cue);
    else
        destroy(cue);
}

void DraggableShotSlider::attachCue(Object& cue) {
    wantedCue.clear();
    Object& place = cueImage->object();
    // Counts down so that removing a child leaves the indexes still to come valid. The new cue is
    // skipped because it may already lie here.
    for (int i = place.childCount() - 1; i >= 0; --i)
        if (place.child(i) != &cue) destroy(place.child(i));
    PoolUIUtil::attachCueToTransform(cue, place);
}

void DraggableShotSlider::showPower(float power) {
    if (!powerText) return;
    powerText->object().parent()->setActive(power > 0);
    powerText->setText(std::to_string(roundToInt(power * 100)));
}

bool DraggableShotSlider::takesInput() const { return isPlayerControlled && enabled() && slider->interactable(); }

void DraggableShotSlider::enable(bool enable) {
    slider->setInteractable(enable);
    setEnabled(enable);
    if (!enable) holdBy({});  // a pull doesn't go on in the next turn
    showState();
}
void DraggableShotSlider::SetPlayerControllable(bool value) {
    isPlayerControlled = value;
    showState();
}
void DraggableShotSlider::showState() {
    if (group) group->alpha = takesInput() ? 1 : 0.4f;
}

void DraggableShotSlider::holdBy(std::optional<int> pointer) {
    if (finger == pointer) return;
    finger = pointer;
    if (auto* const frames = FPSManager::instance()) frames->setNumHitchesForShotMeter(finger.has_value());
}

void DraggableShotSlider::onPointerDown(PointerEvent& event) {
    if (!takesInput() || finger) return;
    holdBy(event.pointerId);
    touchSensitivityTracker.reset(event);
}

void DraggableShotSlider::onDrag(PointerEvent& event) {
    if (!takesInput() || finger != event.pointerId || touchSensitivityTracker.ignoreInput(event)) return;
    // A finger pressed at y 900 and now at 600, with a full pull of 600 pixels, gives 0.5. Above
    // the starting point the result is negative, and the clamp brings it back into the slider's
    // range.
    const float pull = (event.pressPosition.y - event.position.y) / fullPullInPixels();
    slider->setValue(std::clamp(pull, slider->minValue(), slider->maxValue()));
}

void DraggableShotSlider::onPointerUp(PointerEvent& event) {
    if (finger != event.pointerId) return;
    holdBy({});
    // Set before the event is raised, so that the listener reads the minimum and not the
    // interrupted pull.
    if (event.canceled) slider->setValue(slider->minValue());  // a call or another window shoots nothing
    if (takesInput()) onLiftingMouseFromShotSlider.raise();
}

void DraggableShotSlider::setInputRectScale(Vec3 scale) { inputRect->setLocalScale(scale); }
void DraggableShotSlider::resetInputRectScale() { inputRect->setLocalScale(Vec3::one()); }

float DraggableShotSlider::fullPullInPixels() const {
    return handle->rect().height * getComponentInParent<Canvas>()->rootCanvas().scaleFactor();
}
