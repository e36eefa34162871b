/*
 * Starts, restarts and ends the tweens that move transforms, change a camera's field of view,
 * resize layout elements and count numbers in a text. A component's new tween replaces its earlier
 * one: the old one is killed first, through `killTweensOf` on the component or through a kept
 * `Tween` handle. For the first way to work, a tween on another object names the component in
 * `alsoOwnedBy`. `AnimateLayoutElement` is the exception: it has no tween and compares its factors
 * in every frame. The `describe` functions give fields and operations the names by which they are
 * known outside the code.
 */
#include "game/ui/toolkit/tweens/OnEnableTweens.h"

#include <cmath>

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"

// No `type.name` here, unlike the subclasses: the class is abstract because `TweenIt` is pure
// virtual. The subclasses take these fields through `base`. A pointer to a virtual method calls
// the override, so the one `TweenIt` entry serves both of them.
void TransformTweenOnEnable::describe(TypeDescription<TransformTweenOnEnable>& type) {
    type.base<Component>()
        .field("tweenTarget", &TransformTweenOnEnable::tweenTarget)
        .field("position", &TransformTweenOnEnable::position)
        .field("rotation", &TransformTweenOnEnable::rotation)
        .field("positionCurve", &TransformTweenOnEnable::positionCurve)
        .field("rotationCurve", &TransformTweenOnEnable::rotationCurve)
        .field("positionDuration", &TransformTweenOnEnable::positionDuration)
        .field("rotationDuration", &TransformTweenOnEnable::rotationDuration)
        .field("tweenPosition", &TransformTweenOnEnable::tweenPosition)
        .field("tweenRotation", &TransformTweenOnEnable::tweenRotation)
        .operation("TweenIt", &TransformTweenOnEnable::TweenIt)
        .operation("cleanup", &TransformTweenOnEnable::cleanup);
}

void LoopTweenOnEnable::describe(TypeDescription<LoopTweenOnEnable>& type) {
    type.name("LoopTweenOnEnable")
        .base<TransformTweenOnEnable>()
        .operation("pause", &LoopTweenOnEnable::pause)
        .operation("resume", &LoopTweenOnEnable::resume);
}

// Both loops are endless, so the earlier pair has to be killed before a new one starts, or the two
// would add up on the same target.
void LoopTweenOnEnable::TweenIt() {
    if (!tweenTarget) return;
    cleanup();
    // The handle of this tween is not kept, so `pause` cannot reach it; `cleanup` ends it through
    // `alsoOwnedBy`.
    if (tweenPosition)
        moveBy(*tweenTarget, position, positionDuration,
               {.ease = positionCurve, .loops = -1, .loopType = LoopType::Yoyo, .alsoOwnedBy = this});
    // Linear, because an eased turn would slow down at the seam between two periods. With a
    // rotation of 90 about z and a duration of 2, the target has turned by 90 after 2 seconds and
    // by 180 after 4.
    if (tweenRotation)
        rotTween =
            turnLocalBy(*tweenTarget, rotation, rotationDuration,
                        {.ease = Ease::Linear, .loops = -1, .loopType = LoopType::Incremental, .alsoOwnedBy = this});
}

void TweenTransformOnEnable::describe(TypeDescription<TweenTransformOnEnable>& type) {
    type.name("TweenTransformOnEnable")
        .base<TransformTweenOnEnable>()
        .field("chainTween", &TweenTransformOnEnable::chainTween)
        .operation("EnableChainTween", &TweenTransformOnEnable::EnableChainTween);
}

// The next object has to be inactive until `EnableChainTween` turns it on at the end of a tween.
void TweenTransformOnEnable::onWake() {
    if (chainTween) chainTween->setActive(false);
}

// Each of the two tweens calls `EnableChainTween` when it completes, so the shorter one decides:
// with durations of 2 and 3 the next object is activated after 2 seconds, and the second call
// finds it active already. With both switches off nothing completes, and the chain does not go on.
void TweenTransformOnEnable::TweenIt() {
    if (!tweenTarget) return;
    cleanup();
    const auto options = [this](const Curve& curve) {
        return TweenOptions{.ease = curve, .onComplete = [this] { EnableChainTween(); }, .alsoOwnedBy = this};
    };
    // The `::` is needed, since the bool members of the same names hide the tween functions inside
    // the class.
    if (tweenPosition) ::tweenPosition(*tweenTarget, position, positionDuration, options(positionCurve));
    if (tweenRotation) ::tweenRotation(*tweenTarget, euler(rotation), rotationDuration, options(rotationCurve));
}

void TweenTransformOnEnable::EnableChainTween() {
    if (chainTween) chainTween->setActive(true);
}

// Emptying `chainTween` is what limits the chain to one run: when this component is enabled again,
// its tweens run but `EnableChainTween` finds nothing to activate. The field is emptied before the
// object is deactivated, so code that runs in response already sees it empty.
void TweenTransformOnEnable::onDisabled() {
    cleanup();
    if (const Ref<Object> next = std::exchange(chainTween, nullptr)) next->setActive(false);
}

void TweenTransformOnUpdate::describe(TypeDescription<TweenTransformOnUpdate>& type) {
    type.name("TweenTransformOnUpdate")
        .base<Component>()
        .field("position", &TweenTransformOnUpdate::position)
        .field("rotation", &TweenTransformOnUpdate::rotation)
        .field("curve", &TweenTransformOnUpdate::curve)
        .field("duration", &TweenTransformOnUpdate::duration)
        .operation("TweenIt", &TweenTransformOnUpdate::TweenIt);
}

// The pose at waking counts as the last one. If the fields differ from it, the call of `onFrame`
// starts the tween at once.
void TweenTransformOnUpdate::onWake() {
    lastPosition = transform().position();
    lastRotation = transform().localEulerAngles();
    onFrame();
}

void TweenTransformOnUpdate::onFrame() {
    if (!equal(position, lastPosition) || !equal(rotation, lastRotation)) TweenIt();
}

// The last values record the pose asked for, not the one reached, so `onFrame` starts one tween
// per change and not one per frame. Each change starts the full duration anew: with a duration of
// 2, a change after 0.5 seconds means arrival at 2.5.
void TweenTransformOnUpdate::TweenIt() {
    lastPosition = position;
    lastRotation = rotation;
    killTweensOf(*this);
    tweenPosition(transform(), position, duration, {.ease = curve, .alsoOwnedBy = this});
    tweenRotation(transform(), euler(rotation), duration, {.ease = curve, .alsoOwnedBy = this});
}

void TweenCameraFOVOnEnable::describe(TypeDescription<TweenCameraFOVOnEnable>& type) {
    type.name("TweenCameraFOVOnEnable")
        .base<Component>()
        .field("camera", &TweenCameraFOVOnEnable::camera)
        .field("fov", &TweenCameraFOVOnEnable::fov)
        .field("startDelay", &TweenCameraFOVOnEnable::startDelay)
        .field("duration", &TweenCameraFOVOnEnable::duration)
        .field("animationCurve", &TweenCameraFOVOnEnable::animationCurve)
        .operation("TweenIt", &TweenCameraFOVOnEnable::TweenIt)
        .operation("cleanup", &TweenCameraFOVOnEnable::cleanup);
}

// `newFov` is not stored in `fov`, so the next enabling goes back to the field's value. The start
// delay applies to direct calls too. The old tween is killed first because its handle is about to
// be overwritten.
void TweenCameraFOVOnEnable::TweenIt(float newFov) {
    if (!camera) return;
    cleanup();
    fovTween = tween(*camera, &Camera::fieldOfView, newFov, duration,
                     {.delay = startDelay, .ease = animationCurve, .alsoOwnedBy = this});
}

void TweenLayoutElement::describe(TypeDescription<TweenLayoutElement>& type) {
    type.name("TweenLayoutElement")
        .base<Component>()
        .field("layoutElement", &TweenLayoutElement::layoutElement)
        .field("initialOnState", &TweenLayoutElement::initialOnState)
        .field("fireOnce", &TweenLayoutElement::fireOnce)
        .field("duration", &TweenLayoutElement::duration)
        .field("animationCurve", &TweenLayoutElement::animationCurve)
        .operation("TweenNow", &TweenLayoutElement::TweenNow);
}

// The full size must be read before the minimum is set to zero, or there would be nothing to grow
// to. An element of 120 by 40 starts at 0 by 0 unless `initialOnState` is set, and
// `TweenNow(true)` brings it back to 120 by 40.
void TweenLayoutElement::onWake() {
    if (!layoutElement) return;
    fullSize = {layoutElement->minWidth(), layoutElement->minHeight()};
    if (!initialOnState) setMinSize({});
}

void TweenLayoutElement::setMinSize(Vec2 size) {
    if (!layoutElement) return;
    layoutElement->setMinWidth(std::round(size.x));
    layoutElement->setMinHeight(std::round(size.y));
}

// With `fireOnce` only the first call acts, whichever way it goes: a `TweenNow(false)` after a
// `TweenNow(true)` is ignored. A call without an element returns before the flag is set and does
// not use up that one chance.
void TweenLayoutElement::TweenNow(bool value) {
    if (!layoutElement || (std::exchange(hasFired, true) && fireOnce)) return;
    killTweensOf(*this);
    // Starting from the present minimum lets a reversal halfway go on without a jump.
    tweenFrom(*this, Vec2{layoutElement->minWidth(), layoutElement->minHeight()}, value ? fullSize : Vec2(), duration,
              &TweenLayoutElement::setMinSize, {.ease = animationCurve});
}

void TweenTextNumericalValue::describe(TypeDescription<TweenTextNumericalValue>& type) {
    type.name("TweenTextNumericalValue")
        .base<Component>()
        .field("TargetValue", &TweenTextNumericalValue::TargetValue)
        .field("textComponent", &TweenTextNumericalValue::textComponent)
        .field("tweenDuration", &TweenTextNumericalValue::tweenDuration)
        .field("easeCurve", &TweenTextNumericalValue::easeCurve)
        .operation("OnTweenValue", &TweenTextNumericalValue::OnTweenValue)
        .operation("setValue", &TweenTextNumericalValue::setValue)
        .operation("SetDuration", &TweenTextNumericalValue::SetDuration)
        .operation("cleanup", &TweenTextNumericalValue::cleanup);
}

// Digits, grouped with commas or in the player's way; 0 for anything else.
static int64_t numberIn(std::string text) {
    // Both separators are removed, since the text may come from a template or from `setValue`:
    // "1,234" becomes "1234". An empty separator must be skipped, because it is found at 0 every
    // time and erasing it removes nothing, so the loop would not end.
    for (const std::string& separator : {std::string(","), Culture::current().numbers().groupSeparator})
        for (std::size_t at; !separator.empty() && (at = text.find(separator)) != text.npos;)
            text.erase(at, separator.size());
    int64_t number = 0;
    return parseNumber(text, number) && number > 0 ? number : 0;
}

// The start is read back from the text, so a count that was cut short goes on from the number on
// show. With "1,200" on show and a target of 1500 it runs from 1200 to 1500.
void TweenTextNumericalValue::OnTweenValue() {
    if (!textComponent) return;
    cleanup();
    counting = tweenFrom(*this, static_cast<double>(numberIn(textComponent->text())), static_cast<double>(TargetValue),
                         tweenDuration, &TweenTextNumericalValue::setValue, {.ease = easeCurve});
}

// Gets the fractions in between from the tween and shows whole numbers; a half goes to the even
// neighbour, so 2.5 gives 2.
void TweenTextNumericalValue::setValue(double value) {
    if (textComponent) textComponent->setText(formatNumber(roundToEven(value), "N0"));
}

void AnimateLayoutElement::describe(TypeDescription<AnimateLayoutElement>& type) {
    type.name("AnimateLayoutElement")
        .base<Component>()
        .field("minWidthAnimation", &AnimateLayoutElement::minWidthAnimation)
        .field("minHeightAnimation", &AnimateLayoutElement::minHeightAnimation)
        .field("preferredWidthAnimation", &AnimateLayoutElement::preferredWidthAnimation)
        .field("preferredHeightAnimation", &AnimateLayoutElement::preferredHeightAnimation)
        .field("minWidth", &AnimateLayoutElement::minWidth)
        .field("minHeight", &AnimateLayoutElement::minHeight)
        .field("preferredWidth", &AnimateLayoutElement::preferredWidth)
        .field("preferredHeight", &AnimateLayoutElement::preferredHeight);
}

// Where the template gives no sizes, those of the element count.
void AnimateLayoutElement::onTemplateLoaded() {
    // The element's sizes are taken only if all four are zero. A template that gives just
    // `minHeight` keeps 0 for the other three.
    const auto* const element = getComponent<LayoutElement>();
    if (!element || Vec4{minWidth, minHeight, preferredWidth, preferredHeight} != Vec4()) return;
    minWidth = element->minWidth();
    minHeight = element->minHeight();
    preferredWidth = element->preferredWidth();
    preferredHeight = element->preferredHeight();
}

// Only a size whose factor has changed is written, so the others stay as they are on the element.
// The product is made from the stored size and not from the element's present one, so factors
// don't pile up: a `minHeight` of 40 gives 20 at 0.5 and 40 again at 1.
void AnimateLayoutElement::onFrame() {
    const Vec4 now = factors(), before = std::exchange(applied, now);
    auto* const element = now == before ? nullptr : getComponent<LayoutElement>();
    if (!element) return;
    if (now.x != before.x) element->setMinWidth(minWidth * now.x);
    if (now.y != before.y) element->setMinHeight(minHeight * now.y);
    if (now.z != before.z) element->setPreferredWidth(preferredWidth * now.z);
    if (now.w != before.w) element->setPreferredHeight(preferredHeight * now.w);
}
