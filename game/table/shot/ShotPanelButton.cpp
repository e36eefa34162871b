/*
 * Turns presses, drags and releases on a button into opening, using and closing its panel. The
 * finger that pressed owns the panel until its release, and other fingers are ignored meanwhile. A
 * long press closes the panel on release, while a short tap leaves it open and raises the scrim
 * until a second touch, whose release closes it. Derived classes supply showCue and drag, which
 * work on the cue of player().
 */
#include "game/table/shot/ShotPanelButton.h"

#include "engine/async/Clock.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Selectable.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {
constexpr double shortTap = 0.2;  // seconds
}

void ShotPanelButton::describe(TypeDescription<ShotPanelButton>& type) {
    type.base<Component>()
        .field("button", &ShotPanelButton::button)
        .field("panel", &ShotPanelButton::panel)
        .field("onEnable", &ShotPanelButton::onEnable)
        .field("onDisable", &ShotPanelButton::onDisable)
        .field("onEnableScrim", &ShotPanelButton::onEnableScrim)
        .field("onDisableScrim", &ShotPanelButton::onDisableScrim);
}

std::shared_ptr<RuzuDuzuPlayer> ShotPanelButton::player() const { return RuzuDuzuPlayer::currentPlayer(); }

NewCueStickController* ShotPanelButton::cue() const {
    const auto owner = player();
    NewCueStickController* const cue = owner ? owner->cueStickController.get() : nullptr;
    return cue && cue->cueball() ? cue : nullptr;
}

bool ShotPanelButton::isControlledByOpponent() const {
    const auto owner = player();
    return owner && !isAtThisDevice(*owner);
}

bool ShotPanelButton::isInTieBreaker() const {
    const auto owner = std::dynamic_pointer_cast<SimultaneousH2HPoolPlayer>(player());
    return owner && owner->inTieBreak;
}

void ShotPanelButton::enable() {
    if (cue()) showCue(*cue(), true);
    button->setInteractable(true);
}

// Since onHide drops the finger, a drag or release still to come from it is ignored.
void ShotPanelButton::disable() {
    if (button) button->setInteractable(false);
    onHide();
}

// Without a cue nothing opens and isShowing isn't set, so a later onHide has no onDisable to raise
// for it.
void ShotPanelButton::onShow() {
    if (!cue()) return;
    isShowing = true;
    showCue(*cue(), false);
    centerPanel();
    onEnable.raise();
}

// Between the two lower pockets of the view from above, on whichever side the button is.
void ShotPanelButton::centerPanel() {
    Canvas* const canvas = getComponentInParent<Canvas>();
    if (!panel || !canvas) return;
    const Vec3 middle = panel->toWorld().transformPoint(withZ(panel->rect().center(), 0));
    const Vec3 across = canvas->rootCanvas().transform().right();
    // Only the part along the canvas's right axis is moved, so the height stays. With the panel's
    // middle 120 units left of the canvas's, the dot product is 120 and the panel moves 120 to the
    // right.
    panel->setPosition(panel->position() + across * dot(canvas->rootCanvas().transform().position() - middle, across));
}

void ShotPanelButton::onHide() {
    finger.reset();
    endSecondTouch();
    if (std::exchange(isShowing, false)) onDisable.raise();
}

void ShotPanelButton::endSecondTouch() {
    if (std::exchange(waitsForSecondTouch, false)) onDisableScrim.raise();
}

void ShotPanelButton::onPointerDown(PointerEvent& event) {
    if (finger || !player() || isControlledByOpponent() || isInTieBreaker() || !button->isInteractable()) return;
    finger = event.pointerId;
    // Left empty for a second touch, so that its release closes the panel however short it was.
    pressedAt.reset();
    if (waitsForSecondTouch) return endSecondTouch();
    pressedAt = gameClock().unscaledTime();
    onShow();
    leaveCloseView();
}

void ShotPanelButton::leaveCloseView() {
    auto* const cameras = PoolCameraManager::instance();
    if (cameras && cameras->isInTargetCam()) cameras->toggleAimView(Pivot::TargetBall);
}

void ShotPanelButton::onBeginDrag(PointerEvent& event) { touchSensitivityTracker.reset(event); }

void ShotPanelButton::onDrag(PointerEvent& event) {
    if (finger != event.pointerId || isControlledByOpponent() || touchSensitivityTracker.ignoreInput(event)) return;
    // Divides out the canvas scale: 30 pixels at a scale of 1.5 reach drag as 20 units.
    if (cue()) drag(event.delta / getComponentInParent<Canvas>()->rootCanvas().scaleFactor(), *cue());
}

void ShotPanelButton::onPointerUp(PointerEvent& event) {
    if (finger != event.pointerId) return;
    finger.reset();
    // A press at 10.0 released at 10.1 keeps the panel open; one released at 10.3 closes it.
    if (!pressedAt || gameClock().unscaledTime() - *pressedAt >= shortTap) return onHide();
    waitsForSecondTouch = true;
    onEnableScrim.raise();
}
