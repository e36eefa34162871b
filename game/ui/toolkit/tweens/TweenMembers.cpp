/*
 * Gives the tween members their template names, their targets and the tweens they run. For most of
 * them `TavValueTween` drives the order: it calls `CheckReferences`, asks `isTargetSet`, and only
 * then calls `run`, `read` or `write`, which therefore use the target without a check. `run`
 * builds the tween of one way, mostly through `runTo`, which goes through `read` and `write` again
 * while it plays. `TavDoVariableExpandCollapse` stands apart, since its end height is measured
 * anew each time it opens.
 */
#include "game/ui/toolkit/tweens/TweenMembers.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Rects.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"

void describe(EnumDescription<TavTweenComponentModes>& type) {
    type.value("Normal", TavTweenComponentModes::Normal)
        .value("Punch", TavTweenComponentModes::Punch)
        .value("Shake", TavTweenComponentModes::Shake);
}

namespace {

// Templates name the two values after what they are: `startScale`, `endAlpha`.
template<class Way>
void describeWay(TypeDescription<Way>& type, std::string_view start, std::string_view end) {
    type.template base<TavTweenTiming>()
        .field("useStartValues", &Way::useStartValues)
        .field(start, &Way::start)
        .field(end, &Way::end);
    // Only the ways of transforms have these three fields. `if constexpr` drops the line for the
    // others, which would not compile with it.
    if constexpr (std::derived_from<Way, TavTransformWay>)
        type.field("mode", &Way::mode).field("vibrato", &Way::vibrato).field("elasticity", &Way::elasticity);
}

// Returns the description so that each member can chain its own fields. The name is left to the
// caller, as `TavColorTween` has none.
template<class Member>
TypeDescription<Member>& describeMember(TypeDescription<Member>& type) {
    return type.template base<TavTweenComponent>()
        .field("onParameters", &Member::onParameters)
        .field("offParameters", &Member::offParameters);
}

PunchShape punchOf(const TavTransformWay& way) { return {way.vibrato, way.elasticity}; }
ShakeShape shakeOf(const TavTransformWay& way) { return {way.vibrato, way.elasticity, true}; }

}  // namespace

void TavMoveParameters::describe(TypeDescription<TavMoveParameters>& type) {
    describeWay(type, "startPosition", "endPosition");
}
void TavRotateParameters::describe(TypeDescription<TavRotateParameters>& type) {
    describeWay(type, "startRotation", "endRotation");
}
void TavScaleParameters::describe(TypeDescription<TavScaleParameters>& type) {
    describeWay(type, "startScale", "endScale");
}
void TavPivotParameters::describe(TypeDescription<TavPivotParameters>& type) {
    describeWay(type, "startPivot", "endPivot");
}
void TavRectParameters::describe(TypeDescription<TavRectParameters>& type) { describeWay(type, "start", "end"); }
void TavLayoutParameters::describe(TypeDescription<TavLayoutParameters>& type) {
    describeWay(type, "initialMinSize", "toggledMinSize");
}
void TavFadeParameters::describe(TypeDescription<TavFadeParameters>& type) {
    describeWay(type, "startAlpha", "endAlpha");
}
void TavColorParameters::describe(TypeDescription<TavColorParameters>& type) {
    describeWay(type, "startColor", "endColor");
}
void TavUVParameters::describe(TypeDescription<TavUVParameters>& type) {
    describeWay(type, "startValues", "endValues");
}

// ---- position, rotation, scale ----

void TavDoMoveTransform::describe(TypeDescription<TavDoMoveTransform>& type) {
    describeMember(type.name("TavDoMoveTransform"))
        .field("targetTransform", &TavDoMoveTransform::targetTransform)
        .field("isLocal", &TavDoMoveTransform::isLocal);
}

void TavDoMoveTransform::write(const Vec3& position) {
    isLocal ? targetTransform->setLocalPosition(position) : targetTransform->setPosition(position);
}

Tween TavDoMoveTransform::run(bool on, TweenOptions options) {
    const TavTransformWay& own = way(on);
    // `end` is a place for a normal move but a strength for the other modes: (0, 10, 0) is where
    // the first goes to and how hard the others swing.
    if (!isLocal || own.mode == TavTweenComponentModes::Normal) return runTo(own.end, on, std::move(options));
    return own.mode == TavTweenComponentModes::Punch
               ? punchPosition(*targetTransform, own.end, own.duration, punchOf(own), std::move(options))
               : shakePosition(*targetTransform, own.end, own.duration, shakeOf(own), std::move(options));
}

void TavDoRotate::describe(TypeDescription<TavDoRotate>& type) {
    describeMember(type.name("TavDoRotate")).field("targetTransform", &TavDoRotate::targetTransform);
}

Vec3 TavDoRotate::read() const {
    // The same rotation has many sets of angles, so the last written ones are trusted while the
    // transform still agrees with them. After writing 720 about z this gives 720, and a tween to 0
    // turns back twice. If something else has turned the transform, its own angles count.
    return angle(targetTransform->rotation(), euler(written)) < 0.1f ? written : targetTransform->eulerAngles();
}

// Every write has to pass through here, or `read` loses the whole turns.
void TavDoRotate::write(const Vec3& degrees) { targetTransform->setEulerAngles(written = degrees); }

Tween TavDoRotate::run(bool on, TweenOptions options) {
    const TavTransformWay& own = way(on);
    if (own.mode == TavTweenComponentModes::Normal) return runTo(own.end, on, std::move(options));
    return own.mode == TavTweenComponentModes::Punch
               ? punchRotation(*targetTransform, own.end, own.duration, punchOf(own), std::move(options))
               : shakeRotation(*targetTransform, own.end, own.duration, shakeOf(own), std::move(options));
}

void TavDoRotateWorldSpace::describe(TypeDescription<TavDoRotateWorldSpace>& type) {
    type.name("TavDoRotateWorldSpace").base<TavDoRotate>();
}

Tween TavDoRotateWorldSpace::run(bool on, TweenOptions options) {
    // Set over whatever loop type the options bring.
    options.loopType = LoopType::Restart;
    // Tweens the rotation itself instead of the angles and bypasses `write`, so `written` doesn't
    // follow. `read` notices the difference and falls back on the transform's angles.
    return tweenRotation(*targetTransform, euler(way(on).end), way(on).duration, std::move(options));
}

void TavDoScale::describe(TypeDescription<TavDoScale>& type) {
    describeMember(type.name("TavDoScale")).field("targetTransform", &TavDoScale::targetTransform);
}

Tween TavDoScale::run(bool on, TweenOptions options) {
    const TavTransformWay& own = way(on);
    if (own.mode == TavTweenComponentModes::Normal) return runTo(own.end, on, std::move(options));
    // On the ON way the strength is the distance between the two scales: (0.9, 0.9, 1) to (1, 1,
    // 1) punches by (0.1, 0.1, 0). The OFF way uses its end value as it is, and a shake does so on
    // both ways.
    return own.mode == TavTweenComponentModes::Punch
               ? punchScale(*targetTransform, on ? own.end - own.start : own.end, own.duration, punchOf(own),
                            std::move(options))
               : shakeScale(*targetTransform, own.end, own.duration, shakeOf(own), std::move(options));
}

// ---- rectangles and layout ----

void TavDoPivot::describe(TypeDescription<TavDoPivot>& type) {
    describeMember(type.name("TavDoPivot")).field("targetRectTransform", &TavDoPivot::targetRectTransform);
}

void TavDoPivot::CheckReferences() {
    if (!targetRectTransform) targetRectTransform = rectOf(object());
}

namespace {

// Ties an optional value to the getter and setter of the rectangle, so `read`, `write` and `run`
// can share one table. A new property needs a field in `TavRectValues`, a row in the table and a
// line in `describe`.
struct RectProperty {
    std::optional<Vec2> TavRectValues::* value;
    Vec2 (RectTransform::*get)() const;
    void (RectTransform::*set)(Vec2);
};

// In the order in which they are written: the later ones overrule the earlier.
constexpr RectProperty rectProperties[] = {
    {&TavRectValues::pivot, &RectTransform::pivot, &RectTransform::setPivot},
    {&TavRectValues::anchoredPosition, &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition},
    {&TavRectValues::anchorMax, &RectTransform::anchorMax, &RectTransform::setAnchorMax},
    {&TavRectValues::anchorMin, &RectTransform::anchorMin, &RectTransform::setAnchorMin},
    {&TavRectValues::offsetMax, &RectTransform::offsetMax, &RectTransform::setOffsetMax},
    {&TavRectValues::offsetMin, &RectTransform::offsetMin, &RectTransform::setOffsetMin},
    {&TavRectValues::sizeDelta, &RectTransform::sizeDelta, &RectTransform::setSizeDelta}};

}  // namespace

void TavRectValues::describe(TypeDescription<TavRectValues>& type) {
    type.field("pivot", &TavRectValues::pivot)
        .field("anchoredPosition", &TavRectValues::anchoredPosition)
        .field("anchorMax", &TavRectValues::anchorMax)
        .field("anchorMin", &TavRectValues::anchorMin)
        .field("offsetMax", &TavRectValues::offsetMax)
        .field("offsetMin", &TavRectValues::offsetMin)
        .field("sizeDelta", &TavRectValues::sizeDelta);
}

void TavDoRectTransform::describe(TypeDescription<TavDoRectTransform>& type) {
    // The two operations write a set of values at once, without looking for the target or stopping
    // tweens as `SetOn` and `SetOff` do.
    describeMember(type.name("TavDoRectTransform"))
        .field("targetRectTransform", &TavDoRectTransform::targetRectTransform)
        .operation("ApplyOnFromParameters", &TavDoRectTransform::ApplyOnFromParameters)
        .operation("ApplyOnToParameters", &TavDoRectTransform::ApplyOnToParameters);
}

void TavDoRectTransform::CheckReferences() {
    if (!targetRectTransform) targetRectTransform = rectOf(object());
}

// Fills in all the values, which is why `run` may dereference those of `from` unchecked. Values
// copied into the parameters with it therefore leave nothing out.
TavRectValues TavDoRectTransform::read() const {
    TavRectValues values;
    for (const auto& [value, get, set] : rectProperties) values.*value = (*targetRectTransform.*get)();
    return values;
}

void TavDoRectTransform::write(const TavRectValues& values) {
    // Empty values are skipped, so `write` never touches a property that nobody asked for.
    for (const auto& [value, get, set] : rectProperties)
        if (values.*value) (*targetRectTransform.*set)(*(values.*value));
}

Tween TavDoRectTransform::run(bool on, TweenOptions options) {
    // `from` is taken when the tween is built, after any jump to the OFF state, and not when the
    // delay has passed as in `runTo`.
    const auto show = [this, from = read(), to = way(on).end](float share) {
        TavRectValues now;
        for (const auto& [value, get, set] : rectProperties)
            if (to.*value) now.*value = lerpUnclamped(*(from.*value), *(to.*value), share);
        write(now);
    };
    // A single number runs from 0 to 1 and `show` works out all properties from it, which keeps
    // them in step.
    return tweenFrom(*targetRectTransform, 0.f, 1.f, way(on).duration, show, std::move(options));
}

TavDoLayoutElement::TavDoLayoutElement() : TavValueTween({}, {}, {}, Ease::OutQuint, Ease::OutQuint) {
    // The base constructor sets this duration for the OFF way only.
    onParameters.duration = 0.5f;
}

void TavDoLayoutElement::describe(TypeDescription<TavDoLayoutElement>& type) {
    describeMember(type.name("TavDoLayoutElement")).field("layoutElement", &TavDoLayoutElement::layoutElement);
}

void TavDoLayoutElement::CheckReferences() {
    if (!layoutElement) layoutElement = getComponent<LayoutElement>();
}

bool TavDoLayoutElement::isTargetSet() const { return static_cast<bool>(layoutElement); }
Vec2 TavDoLayoutElement::read() const { return {layoutElement->minWidth(), layoutElement->minHeight()}; }

void TavDoLayoutElement::write(const Vec2& size) {
    layoutElement->setMinWidth(size.x);
    layoutElement->setMinHeight(size.y);
}

Tween TavDoLayoutElement::run(bool on, TweenOptions options) {
    // The OFF way goes back to the start of the ON way, so the end value in `offParameters` isn't
    // used, though its duration and ease are.
    return runTo(on ? onParameters.end : onParameters.start, on, std::move(options));
}

void TavDoVariableExpandCollapse::describe(TypeDescription<TavDoVariableExpandCollapse>& type) {
    type.name("TavDoVariableExpandCollapse")
        .base<TavTweenComponent>()
        .field("collapsedHeight", &TavDoVariableExpandCollapse::collapsedHeight)
        .field("duration", &TavDoVariableExpandCollapse::duration)
        .field("rect", &TavDoVariableExpandCollapse::rect)
        .field("heightItems", &TavDoVariableExpandCollapse::heightItems);
}

void TavDoVariableExpandCollapse::CheckReferences() {
    if (!rect) rect = rectOf(object());
}

float TavDoVariableExpandCollapse::ExpandedHeight() const {
    float height = collapsedHeight;
    for (const auto& item : heightItems)
        if (item && item->object().isActiveSelf()) height += item->sizeDelta().y;
    return height;
}

void TavDoVariableExpandCollapse::setHeight(float height) {
    // A height tween that still runs would overwrite the new height.
    KillTweens();
    CheckReferences();
    if (rect) rect->setSizeDelta({rect->sizeDelta().x, height});
}

void TavDoVariableExpandCollapse::tweenHeight(float height, TweenOptions options) {
    CheckReferences();
    // Both directions use this ease, whatever the options held. The width in the target size is
    // the current one, so only the height is led anywhere.
    options.ease = Ease::InOutQuint;
    if (rect) tweens.push_back(tweenSizeDelta(*rect, {rect->sizeDelta().x, height}, duration, std::move(options)));
}

void TavDoVariableExpandCollapse::TweenOn() {
    TavTweenComponent::TweenOn();
    // The height is measured once, here. Items that are switched on or off while the tween runs
    // count from the next call on.
    tweenHeight(ExpandedHeight(), onOptions({}));
}

void TavDoVariableExpandCollapse::TweenOff() {
    TavTweenComponent::TweenOff();
    // Needs no measuring, as the collapsed height doesn't depend on the items.
    tweenHeight(collapsedHeight, offOptions({}));
}

// ---- looks ----

void TavDoFade::describe(TypeDescription<TavDoFade>& type) {
    describeMember(type.name("TavDoFade"))
        .field("canvasGroup", &TavDoFade::canvasGroup)
        .field("targetGraphic", &TavDoFade::targetGraphic);
}

void TavDoFade::CheckReferences() {
    // The test is repeated after the search for a group, so a graphic is looked for only when
    // there is none. A graphic set by the template likewise keeps a group from being searched for.
    if (!isTargetSet()) canvasGroup = getComponent<CanvasGroup>();
    if (!isTargetSet()) targetGraphic = getComponent<Graphic>();
}

// The group comes first here and in `write`; if the two chose differently, a fade would start from
// the alpha of one and change the other.
float TavDoFade::read() const { return canvasGroup ? canvasGroup->alpha : targetGraphic->alpha(); }

void TavDoFade::write(const float& alpha) {
    if (canvasGroup)
        canvasGroup->alpha = alpha;
    else
        targetGraphic->setAlpha(alpha);
}

Tween TavDoFade::run(bool on, TweenOptions options) {
    // `offState` is the end of the OFF way, so the jump in `TweenOn` may leave another alpha than
    // the start. With an OFF end of 0 and a start of 0.2, the alpha is set to 0, then to 0.2, and
    // runs from there.
    if (on) write(onParameters.start);
    return runTo(way(on).end, on, std::move(options));
}

void TavColorTween::describe(TypeDescription<TavColorTween>& type) {
    // The new colours apply from the next tween on: one that already runs keeps its end, which
    // `runTo` took by value.
    describeMember(type)
        .operation("SetONTweenStartColor", &TavColorTween::SetONTweenStartColor)
        .operation("SetONTweenEndColor", &TavColorTween::SetONTweenEndColor)
        .operation("SetOFFTweenEndColor", &TavColorTween::SetOFFTweenEndColor);
}

void TavColorTween::CheckReferences() {
    if (!target) target = getComponent<Graphic>();
}

Color TavColorTween::read() const { return target->color(); }
void TavColorTween::write(const Color& color) { target->setColor(color); }

void TavDoImageColor::describe(TypeDescription<TavDoImageColor>& type) {
    // `target` is protected in the base, so its address can only be taken through the derived
    // class. That also lets each class give it a template name of its own.
    type.name("TavDoImageColor").base<TavColorTween>().field("targetImage", &TavDoImageColor::target);
}

void TavDoTextColor::describe(TypeDescription<TavDoTextColor>& type) {
    type.name("TavDoTextColor").base<TavColorTween>().field("targetText", &TavDoTextColor::target);
}

void TavDoRawImageUV::describe(TypeDescription<TavDoRawImageUV>& type) {
    describeMember(type.name("TavDoRawImageUV")).field("rawImage", &TavDoRawImageUV::rawImage);
}

void TavDoRawImageUV::CheckReferences() {
    // Adds the component if the object has none, where other members would be left without a
    // target.
    if (!rawImage) rawImage = &getOrAddComponent<RawImage>(object());
}

Rect TavDoRawImageUV::read() const { return rawImage->uvRect(); }
void TavDoRawImageUV::write(const Rect& part) { rawImage->setUvRect(part); }

Tween TavDoRawImageUV::run(bool on, TweenOptions options) {
    Rect from = read();
    // On the ON way, a current x of 0.3 with an end of 1 restarts from the start's x, while a y
    // that equals its end stays there even if the start's y differs. This shows only without
    // `useStartValues`, since otherwise `SetOff` has already put the whole rectangle at its start.
    // The OFF way runs from the current values.
    for (const auto number : {&Rect::x, &Rect::y, &Rect::width, &Rect::height})
        if (on && from.*number != onParameters.end.*number) from.*number = onParameters.start.*number;
    return tweenFrom(*rawImage, from, way(on).end, way(on).duration, &RawImage::setUvRect, std::move(options));
}
