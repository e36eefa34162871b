/*
 * Runs the overlays of the first-time steps and the small components that sit on them.
 * FTUEDynamicTargetController takes its data in afterLoad, fills in the texts, passes its step's
 * id to its parts, and then follows its targets in every frame while it shows. A step and its view
 * can end in either order: FTUETapController closes the view and then completes the step, while
 * FTUEDismissWhenComplete closes the view once the step is complete. The question after a lost
 * lesson keeps its answer until it is hidden and only then resolves its promise.
 */
#include "game/features/tutorial/screens/FTUEOverlays.h"

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/components/RectTrackers.h"

namespace {

// The time from the start of a dismissal until its promise is resolved.
constexpr float dismissSeconds = 0.5f;

// The tests are in this order because each guards the next. Callers go on to use view->layer,
// which may be null without this check.
bool isOpen(const UIView* view) { return view && view->layer && view->loadState() == UIView::LoadState::DONE_LOADING; }

// Called in every frame, so it writes only on a change. An inactive object is passed over, and
// catches up in the first frame after it becomes active.
void setShown(const Ref<AnimatorParameterSetter>& setter, bool isShown) {
    if (setter && setter->object().isActive() && setter->getBool("on") != isShown) setter->SetBool("on", isShown);
}

}  // namespace

// ---- FTUEDynamicTargetController ----

void FTUEDynamicTargetController::describe(TypeDescription<FTUEDynamicTargetController>& type) {
    using Self = FTUEDynamicTargetController;
    type.name("FTUEDynamicTargetController")
        .base<UIScreen>()
        .field("inputBlock", &Self::inputBlock)
        .field("messageField", &Self::messageField)
        .field("instructionsField", &Self::instructionsField)
        .field("continueField", &Self::continueField)
        .field("enableFocusHole", &Self::enableFocusHole)
        .field("enableFocusHoleDelayTime", &Self::enableFocusHoleDelayTime)
        .field("enableGesture", &Self::enableGesture)
        .field("enableGestureDelayTime", &Self::enableGestureDelayTime)
        .field("enableFrame", &Self::enableFrame)
        .field("matchRectPosition", &Self::matchRectPosition)
        .field("secondaryMatchRectPosition", &Self::secondaryMatchRectPosition)
        .field("focusHoleAnimator", &Self::focusHoleAnimator)
        .field("gestureTapAnimator", &Self::gestureTapAnimator)
        .field("frameAnimatorMessenger", &Self::frameAnimatorMessenger);
}

void FTUEDynamicTargetController::afterLoad() {
    UIScreen::afterLoad();
    given = loadData<LoadData>();
    // Checked before anything else, since the fallback text and the ids of the parts both come
    // from the step.
    if (!given.step) throw Exception("An overlay needs its step");

    // A negative delay in the data means that the overlay's own one counts. At time 10 with an own
    // delay of 0.5, asking for -1 gives 10.5, asking for 2 gives 12, and asking for 0 gives 10,
    // which is at once.
    const auto after = [](float asked, float own) { return gameClock().unscaledTime() + (asked >= 0 ? asked : own); };
    focusHoleTime = after(given.enableFocusHoleDelayTime, enableFocusHoleDelayTime);
    gestureTime = after(given.enableGestureDelayTime, enableGestureDelayTime);

    // Empty words fall back to the step's own text: a step with the id "aim" shows "ftue.aim". If
    // both message and instructions are empty, both fields show that same text.
    const auto fill = [this](const Ref<Text>& field, const std::string& words) {
        if (field) field->setText(words.empty() ? localized("ftue." + given.step->id) : words);
    };
    if (continueField) continueField->setText(localized("ftue.tap-to-continue"));
    fill(messageField, given.message);
    fill(instructionsField, given.instructions);
    // Done once here as well as in onFrame, so that the overlay is already in place before its
    // first frame on the screen.
    followTargets();
    nameStepToParts();
    if (enableFocusHole && isShowing && focusHoleAnimator) focusHoleAnimator->SetTrigger("refresh");
}

void FTUEDynamicTargetController::followTargets() {
    if (matchRectPosition) matchRectPosition->SetLeaderRect(given.tutorialTarget);
    if (secondaryMatchRectPosition) {
        secondaryMatchRectPosition->SetLeaderRect(given.secondayTarget);
        // Without a second target its followers are hidden, or they would stay wherever the
        // template has put them.
        secondaryMatchRectPosition->SetFollowerRectsActive(static_cast<bool>(given.secondayTarget));
    }
    if (!inputBlock) return;
    // The hole for input can differ from the control that is pointed at; tutorialTarget serves for
    // both unless the data names another.
    const Ref<RectTransform> hole = given.inputHoleTarget ? given.inputHoleTarget : given.tutorialTarget;
    inputBlock->spotlightOnRect(hole.get());
    inputBlock->object().setActive(static_cast<bool>(hole));  // without a hole nobody would get past it
}

void FTUEDynamicTargetController::nameStepToParts() {
    // The flag takes in inactive children too, so a button that appears later also knows its step.
    for (FTUETapController* const tap : object().getComponentsInChildren<FTUETapController>(true))
        tap->ftueStepId = given.step->id;
    auto* const closer = getComponent<FTUEDismissWhenComplete>();
    // An id set in the template wins here, so an overlay can close on the completion of another
    // step. The tap controllers above are overwritten without such a test.
    if (closer && closer->ftueStepId.empty()) closer->ftueStepId = given.step->id;
}

void FTUEDynamicTargetController::onFrame() {
    // Without this test the delays alone would decide, and parts could come on while the overlay
    // isn't showing.
    if (!isShowing) return;
    followTargets();
    const double now = gameClock().unscaledTime();
    showParts(enableFocusHole && now >= focusHoleTime, enableGesture && now >= gestureTime, enableFrame);
}

void FTUEDynamicTargetController::showParts(bool focusHole, bool gesture, bool frame) {
    setShown(focusHoleAnimator, focusHole);
    setShown(gestureTapAnimator, gesture);
    if (frameAnimatorMessenger) frameAnimatorMessenger->object().setActive(frame);
}

void FTUEDynamicTargetController::didShow() {
    UIScreen::didShow();
    if (given.didShowPromise) given.didShowPromise->resolve();
}

void FTUEDynamicTargetController::beginHide() {
    UIScreen::beginHide();
    showParts(false, false, false);
}

void FTUEDynamicTargetController::dismiss() {
    // Taking the promise out of the data means that a second dismiss finds none and can't resolve
    // it again.
    if (const auto dismissed = std::exchange(given.dismissPromise, std::nullopt)) {
        const Task<> pause = seconds(dismissSeconds, TimeKind::unscaled);
        // The application owns the callback and the promise is captured by value, because the
        // overlay may be gone when the pause ends. The dismissal itself doesn't wait for it.
        pause.toPromise().done(application(), [dismissed] { dismissed->resolve(); });
    }
    UIScreen::dismiss();
}

// ---- its parts ----

void FTUETapController::describe(TypeDescription<FTUETapController>& type) {
    type.name("FTUETapController")
        .base<Component>()
        .field("ftueDynamicTargetController", &FTUETapController::ftueDynamicTargetController)
        .operation("onFtueTapped", &FTUETapController::onFtueTapped);
}

void FTUETapController::onFirstFrame() {
    // The Button is optional; without one, onFtueTapped can still be reached as a registered
    // operation.
    if (Button* const button = getComponent<Button>()) button->onClick.add(*this, [this] { onFtueTapped(); });
}

void FTUETapController::onFtueTapped() {
    // On this path the step isn't marked complete; whoever waits for the overlay's dismissPromise
    // carries on from there.
    if (ftueDynamicTargetController) return ftueDynamicTargetController->dismiss();
    UIView* const view = object().getComponentInParent<UIView>();
    PoolFTUEManager* const manager = PoolFTUEManager::instance();
    if (!isOpen(view) || !manager) return;
    // The step is completed only after the view is unloaded, so listeners that open the next step
    // don't meet this one. By then this component may be gone with its view, hence the manager as
    // owner and the copy of the id.
    view->layer->unloadAndHideView(view)
        .continueWith(*manager, [manager, id = ftueStepId] { manager->markTutorialStepComplete(id, true); })
        .done();
}

void FTUEDismissWhenComplete::describe(TypeDescription<FTUEDismissWhenComplete>& type) {
    type.name("FTUEDismissWhenComplete").base<Component>().field("ftueStepId", &FTUEDismissWhenComplete::ftueStepId);
}

void FTUEDismissWhenComplete::onFirstFrame() {
    PoolFTUEManager* const manager = PoolFTUEManager::instance();
    if (!manager) return;
    // ftueStepId is read when the event comes and not captured now, since nameStepToParts may fill
    // it in later.
    manager->onTutorialStepComplete.add(*this, [this](const PoolFTUEManager::Step& step) {
        UIView* const view = getComponent<UIView>();
        if (step->id == ftueStepId && isOpen(view)) view->layer->unloadAndHideView(view).done();
    });
}

void TipBesideTarget::describe(TypeDescription<TipBesideTarget>& type) {
    type.name("TipBesideTarget")
        .base<Component>()
        .field("target", &TipBesideTarget::target, required)
        .field("point", &TipBesideTarget::point, required)
        .field("gap", &TipBesideTarget::gap)
        .field("handReach", &TipBesideTarget::handReach)
        .field("highest", &TipBesideTarget::highest);
}

// Puts the tip so that its point meets the target while the tip stays as near the middle as it
// can. Take a target at x 300 and y 100, 80 high, with gap 10 and highest 200: distance is 50. A
// tip 400 wide with a point 40 wide has a pointRange of 120, so pointX is 120 and the tip goes to
// x 180, y 150; 180 + 120 is 300 again. At x 50 the tip would stay at 0 and only the point would
// move.
void TipBesideTarget::onLate() {
    auto& tip = dynamic_cast<RectTransform&>(transform());
    const Vec2 middle = xy(target->localPosition());
    const bool isBelow = middle.y > highest;
    const float distance = target->rect().size().y / 2 + gap;
    const float pointRange = tip.rect().size().x / 2 - point->rect().size().x * 2;
    // The range turns negative when the tip is narrower than four points, and std::clamp needs its
    // lower bound first. A tip 100 wide with a point 40 wide gives -30, used as -30 to 30.
    const float pointX = std::clamp(middle.x, -std::abs(pointRange), std::abs(pointRange));
    // Only below does the hand's reach count: with distance 50 and handReach 90 the tip goes 90
    // down, clear of the hand.
    const Vec2 place{middle.x - pointX, middle.y + (isBelow ? -std::max(distance, handReach) : distance)};
    getComponent<Looks>()->show("below", isBelow);
    // The position is written only when it differs, so a tip at rest doesn't touch its transform
    // in every frame.
    if (place != xy(tip.localPosition())) tip.setLocalPosition(withZ(place, 0));
    if (const Vec2 at = point->anchoredPosition(); at.x != pointX) point->setAnchoredPosition({pointX, at.y});
}

void PointerForDevice::describe(TypeDescription<PointerForDevice>& type) {
    type.name("PointerForDevice").base<Component>().field("mouseSprite", &PointerForDevice::mouseSprite, required);
}

void PointerForDevice::onWake() {
    // With a touch screen the picture keeps the sprite it was built with.
    if (!gameInput().touchSupported()) getComponent<Image>()->setSprite(mouseSprite);
}

void TutorialRewardsController::describe(TypeDescription<TutorialRewardsController>& type) {
    type.name("TutorialRewardsController")
        .base<Component>()
        .field("coins", &TutorialRewardsController::coins, required)
        .field("firstCase", &TutorialRewardsController::firstCase, required);
}

void TutorialRewardsController::onFirstFrame() {
    // at throws for a missing entry, so the game data has to be loaded by the first frame.
    coins->setCoinReward(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)->getPurse(false));
    firstCase->setCaseReward(RewardUtil::bagTypeFromRewardId("reward.mysterybox.tier-1.bronze"));
}

// ---- SkipOrTryAgainController ----

void SkipOrTryAgainController::describe(TypeDescription<SkipOrTryAgainController>& type) {
    type.name("SkipOrTryAgainController")
        .base<UIScreen>()
        .operation("onSkip", &SkipOrTryAgainController::onSkip)
        .operation("onTryAgain", &SkipOrTryAgainController::onTryAgain);
}

void SkipOrTryAgainController::afterLoad() {
    UIScreen::afterLoad();
    // Opened without a promise the screen still works, and its answer goes nowhere.
    if (const auto* const promise = optionalLoadData<Promise<bool>>()) tryAgainPromise = *promise;
}

void SkipOrTryAgainController::answerWith(bool again) {
    // An answer before the view has fully loaded is ignored.
    if (loadState() != LoadState::DONE_LOADING) return;
    tryingAgain = again;
    dismiss();
}

void SkipOrTryAgainController::didHide() {
    UIScreen::didHide();
    // Resolved only now, so that a new try doesn't begin under this screen. If it is hidden
    // without an answer, tryingAgain is still false, which counts as skipping.
    if (tryAgainPromise) tryAgainPromise->resolve(tryingAgain);
}
