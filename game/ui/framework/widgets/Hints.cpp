/*
 * Five independent components that guide the player or fill a wait. TutorialBox runs one sequence
 * at a time and reports its end through promises; SpotlightController lays panels around a target;
 * YieldsToPopups and WaitForServerWidget pass a state on to looks and events.
 * LoadingVisualHelperController hides its content when it gets a task, raises loadingOn once the
 * wait is overdue, and fades the content in if that task is still the current one when it
 * succeeds.
 */
#include "game/ui/framework/widgets/Hints.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

// ---- TutorialBox ----

constexpr float hiddenScale = 0.7f, boxFadeSeconds = 0.2f;

void TutorialBox::describe(TypeDescription<TutorialBox>& type) {
    type.name("TutorialBox")
        .base<Component>()
        .field("body", &TutorialBox::body)
        .field("hint", &TutorialBox::hint)
        .field("enterAudio", &TutorialBox::enterAudio)
        .field("SHOW_HIDE_MESSAGE_LENGTH", &TutorialBox::SHOW_HIDE_MESSAGE_LENGTH)
        .operation("show", &TutorialBox::show)
        .operation("hide", &TutorialBox::hide);
}

// A box that its template has switched off wakes inside its first `show`.
void TutorialBox::onWake() {
    frameCanvas = &getOrAddComponent<CanvasGroup>(object());
    frameCanvas->alpha = 0;
    transform().setLocalScale({hiddenScale, hiddenScale, 1});
    // When show is what wakes the box, it has set isWanted beforehand, and the box must stay on.
    if (!isWanted) object().setActive(false);
}

void TutorialBox::setBodyText(std::string text) { setText(body, std::move(text)); }
void TutorialBox::setHintText(std::string text) { setText(hint, std::move(text)); }

Promise<> TutorialBox::show() {
    constexpr float pause = 0.3f, overshoot = 1.2f;
    // Has to come before the object is switched on: completing a running hide switches it off and
    // resolves the promise of that hide.
    sequence.complete();
    isWanted = true;
    object().setActive(true);
    // Still empty if switching the object on didn't run onWake; there is nothing to fade then, and
    // the caller isn't kept waiting.
    if (!frameCanvas) return Promise<>::resolved();
    const Promise<> shown;
    const auto end = [shown] { shown.resolve(); };
    // hide kills this sequence, so onKill must resolve too, or whoever awaits show would wait
    // forever.
    sequence = Sequence(*this, {.onComplete = end, .onKill = end});
    // With the default length of 0.3 the box fades in from 0.3 to 0.5 s, grows to 1.2 until 0.6 s
    // and settles back to 1 at 0.9 s.
    sequence.insert(pause, tween(*frameCanvas, &CanvasGroup::alpha, 1, boxFadeSeconds))
        .insert(pause, tweenScale(transform(), overshoot, SHOW_HIDE_MESSAGE_LENGTH, {.ease = Ease::OutCubic}))
        .insertCallback(pause,
                        [this] {
                            if (enterAudio) enterAudio->playClip();
                        })
        .append(tweenScale(transform(), 1, SHOW_HIDE_MESSAGE_LENGTH, {.ease = Ease::OutCubic}));
    return shown;
}

Promise<> TutorialBox::hide() {
    // Resolves a show that is still running, by way of its onKill.
    sequence.kill();
    isWanted = false;
    if (!object().isActive()) return Promise<>::resolved();
    const Promise<> hidden;
    const auto switchOff = [this, hidden] {
        object().setActive(false);
        hidden.resolve();
    };
    // Only a hide that reaches its end switches the object off; a killed one just resolves its
    // promise.
    sequence = Sequence(*this, {.onComplete = switchOff, .onKill = [hidden] { hidden.resolve(); }});
    // The fade starts at 0.1 s and lasts 0.2 s, so with the default length it ends together with
    // the shrinking.
    sequence.append(tweenScale(transform(), hiddenScale, SHOW_HIDE_MESSAGE_LENGTH, {.ease = Ease::OutCubic}))
        .insert(0.1f, tween(*frameCanvas, &CanvasGroup::alpha, 0, boxFadeSeconds));
    return hidden;
}

// ---- SpotlightController ----

void SpotlightController::describe(TypeDescription<SpotlightController>& type) {
    type.name("SpotlightController")
        .base<Component>()
        .field("padding", &SpotlightController::padding)
        .field("center", &SpotlightController::center, required)
        .field("top", &SpotlightController::top)
        .field("right", &SpotlightController::right)
        .field("bottom", &SpotlightController::bottom)
        .field("left", &SpotlightController::left);
}

void SpotlightController::spotlightOnRect(RectTransform* rect) { spotlightRect = rect; }

// From the lower left corner of the parent.
static void place(const Ref<RectTransform>& part, Vec2 low, Vec2 high) {
    if (!part) return;
    // A target that reaches beyond the overlay would give a negative size, so the panel on that
    // side shrinks to nothing instead.
    part->setInsetAndSize(Edge::left, low.x, std::max(0.f, high.x - low.x));
    part->setInsetAndSize(Edge::bottom, low.y, std::max(0.f, high.y - low.y));
}

void SpotlightController::onLate() {
    if (!spotlightRect) return;
    const auto& overlay = dynamic_cast<const RectTransform&>(transform());
    const Vec2 origin = overlay.rect().min(), whole = overlay.rect().size();
    const auto corners = spotlightRect->worldCorners();
    // Local points count from the pivot of the overlay, and subtracting origin makes them count
    // from its lower left corner. For an overlay of 1000 by 600 with a central pivot, a target
    // from (-100, -50) to (100, 50) and a padding of 10, low is (390, 240) and high is (610, 360).
    const Vec2 low = xy(overlay.toLocalPoint(corners[0])) - origin - Vec2{padding.left, padding.bottom};
    const Vec2 high = xy(overlay.toLocalPoint(corners[2])) - origin + Vec2{padding.right, padding.top};
    place(center, low, high);
    // Top and bottom take the full width, left and right only the height of the hole, so that no
    // two panels overlap at the corners.
    place(top, {0, high.y}, whole);
    place(bottom, {0, 0}, {whole.x, low.y});
    place(left, {0, low.y}, {low.x, high.y});
    place(right, {high.x, low.y}, {whole.x, high.y});
}

// ---- YieldsToPopups ----

void YieldsToPopups::describe(TypeDescription<YieldsToPopups>& type) { type.name("YieldsToPopups").base<Component>(); }

void YieldsToPopups::onFrame() {
    getComponent<Looks>()->show("yielding", UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView());
}

// ---- WaitForServerWidget ----

void WaitForServerWidget::describe(TypeDescription<WaitForServerWidget>& type) {
    type.name("WaitForServerWidget")
        .base<Component>()
        .field("label", &WaitForServerWidget::label, required)
        .field("onShow", &WaitForServerWidget::onShow)
        .field("onHide", &WaitForServerWidget::onHide);
}

void WaitForServerWidget::setData(std::string text) { label->setText(std::move(text)); }

// ---- LoadingVisualHelperController ----

void LoadingVisualHelperController::describe(TypeDescription<LoadingVisualHelperController>& type) {
    type.name("LoadingVisualHelperController")
        .base<Component>()
        .field("componentsToHide", &LoadingVisualHelperController::componentsToHide)
        .field("loadingOn", &LoadingVisualHelperController::loadingOn)
        .field("loadingOff", &LoadingVisualHelperController::loadingOff);
}

// A task may have been given, and have ended, before this frame.
void LoadingVisualHelperController::onFirstFrame() {
    if (!hasHadTask) hideContent();
}

void LoadingVisualHelperController::onFrame() {
    if (dueTime && gameClock().unscaledTime() > *dueTime) loadingOn.raise();
}

void LoadingVisualHelperController::setData(Promise<> taskPromise, float showLoadingVisualInSeconds) {
    hasHadTask = true;
    hideContent();
    dueTime = gameClock().unscaledTime() + showLoadingVisualInSeconds;
    // Each task remembers its number. If a second one is set before the first ends, taskNumber is
    // 2 and the end of number 1 is ignored.
    const auto finish = [this, number = ++taskNumber] {
        if (number == taskNumber) showContent();
    };
    taskPromise.done(*this, finish, [] {});  // the failure is for whoever started the task
}

void LoadingVisualHelperController::cancel() {
    // Makes the running task outdated, so that its end no longer shows the content.
    ++taskNumber;
    dueTime.reset();
    loadingOff.raise();
}

void LoadingVisualHelperController::hideContent() {
    // Stops the fades of an earlier showContent, which would otherwise go on raising the alpha.
    // They are found because showContent names this component as a second owner.
    killTweensOf(*this);
    for (const Ref<CanvasGroup>& group : componentsToHide)
        if (group) group->alpha = 0;
    loadingOff.raise();
}

void LoadingVisualHelperController::showContent() {
    dueTime.reset();
    loadingOff.raise();
    for (const Ref<CanvasGroup>& group : componentsToHide)
        if (group) tween(*group, &CanvasGroup::alpha, 1, 0.3f, {.alsoOwnedBy = this});
}
