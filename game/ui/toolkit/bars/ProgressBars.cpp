/*
 * Draws progress as a ring, as ring segments or as a compared bar, and shapes pictures into pills.
 * Both ring bars keep their progress as a share from 0 to 1 in `fill`, and a tween steps through
 * the same setter that a direct change uses, so look and events stay in line. The comparison bar
 * and the pill instead check each frame whether their state or height has changed, and refresh
 * only then.
 */
#include "game/ui/toolkit/bars/ProgressBars.h"

#include <cmath>

#include "engine/canvas/Figures.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

// So many whole ones are in a share of a count; 7/24 of 24 is 7, however the share was rounded.
static int wholePart(float share, int count) { return floorToInt(share * static_cast<float>(count) * (1 + 1e-6f)); }

void describe(EnumDescription<ProgressColorMode>& type) {
    type.value("useProgressAndMaxColors", ProgressColorMode::useProgressAndMaxColors)
        .value("useGradient", ProgressColorMode::useGradient)
        .value("doNotColor", ProgressColorMode::doNotColor);
}

void RadialProgressBar::describe(TypeDescription<RadialProgressBar>& type) {
    type.name("RadialProgressBar")
        .base<Component>()
        .field("maxValue", &RadialProgressBar::maxValue)
        .field("radialFillImage", &RadialProgressBar::radialFillImage, required)
        .field("tipRotationRect", &RadialProgressBar::tipRotationRect)
        .field("valueLabel", &RadialProgressBar::valueLabel)
        .field("showAsPercentage", &RadialProgressBar::showAsPercentage)
        .field("colorMode", &RadialProgressBar::colorMode)
        .field("inProgressColor", &RadialProgressBar::inProgressColor)
        .field("maxColor", &RadialProgressBar::maxColor)
        .field("gradient", &RadialProgressBar::gradient)
        .field("tweenDuration", &RadialProgressBar::tweenDuration)
        .field("easeMethod", &RadialProgressBar::easeMethod)
        .field("testTargetValue", &RadialProgressBar::testTargetValue)
        .field("onTweenRequested", &RadialProgressBar::onTweenRequested)
        .field("onTweenStart", &RadialProgressBar::onTweenStart)
        .field("onTweenComplete", &RadialProgressBar::onTweenComplete)
        .field("onValueHitMax", &RadialProgressBar::onValueHitMax)
        .field("onValueChanged", &RadialProgressBar::onValueChanged)
        .operation("SetMaxValue", &RadialProgressBar::SetMaxValue)
        .operation("TweenToTargetValue", &RadialProgressBar::TweenToTargetValue)
        .operation("KillEmAll", &RadialProgressBar::KillEmAll);
}

void RadialProgressBar::UpdateProgress(float newValue, int maximumValue, bool tweenRequested) {
    // Comes before anything else, so that an earlier tween can't write over the new value.
    KillEmAll();
    // Set before showFill(), whose label counts in parts of it.
    maxValue = maximumValue;
    // 6 of 24 is 0.25; a maximum of zero or less shows an empty bar.
    const float share = maximumValue > 0 ? newValue / static_cast<float>(maximumValue) : 0;
    if (!tweenRequested) {
        showFill(share);
        // Comparing with exactly 1 works because showFill() clamps, so 30 of 24 counts as full
        // too. The event comes with every update that ends full, not just the first.
        if (fill == 1) onValueHitMax.raise();
        return;
    }
    onTweenRequested.raise();
    const auto complete = [this] {
        onTweenComplete.raise();
        if (fill == 1) onValueHitMax.raise();
    };
    // Starts from the share now shown, so an interrupted bar doesn't jump. The target isn't
    // clamped: running evenly from 0 to 1.5, the bar looks full after two thirds of the time.
    fillAmountTween =
        tweenFrom(*this, fill, share, tweenDuration, &RadialProgressBar::showFill,
                  {.ease = easeMethod, .onStart = [this] { onTweenStart.raise(); }, .onComplete = complete});
}

// Each step of a tween and each direct update ends here. `fill` is set first because all that
// follows reads it, and listeners are told last, when the bar already looks right.
void RadialProgressBar::showFill(float share) {
    fill = clamp01(share);
    // The graphic may be an Image or a Ring, each with its own fill; another kind gets just the
    // colour.
    if (auto* const image = dynamic_cast<Image*>(&*radialFillImage)) image->setFillAmount(fill);
    if (auto* const ring = dynamic_cast<Ring*>(&*radialFillImage)) ring->setFillAmount(fill);
    if (tipRotationRect) {
        const Vec3 angles = tipRotationRect->localEulerAngles();
        // Only z turns with the fill, to -90 at a quarter; x and y keep their tilt.
        tipRotationRect->setLocalEulerAngles({angles.x, angles.y, fill * -360});
    }
    UpdateLabel();
    const Color onTheWay = colorMode == ProgressColorMode::useGradient ? gradient.evaluate(fill) : inProgressColor;
    // A full bar takes maxColor even in gradient mode, so the gradient's end shows only just
    // before.
    if (colorMode != ProgressColorMode::doNotColor) radialFillImage->setColor(fill == 1 ? maxColor : onTheWay);
    onValueChanged.raise(fill);
}

void RadialProgressBar::UpdateLabel() {
    if (!valueLabel) return;
    // Percentages are rounded, so 0.996 already reads 100%. Counts are rounded down: half of 7
    // reads 3.
    valueLabel->setText(showAsPercentage ? std::to_string(roundToInt(fill * 100)) + "%"
                                         : std::to_string(wholePart(fill, maxValue)));
}

// ---- segments ----

void describe(EnumDescription<RingOrigin>& type) {
    type.value("Top", RingOrigin::Top)
        .value("Bottom", RingOrigin::Bottom)
        .value("Left", RingOrigin::Left)
        .value("Right", RingOrigin::Right);
}

void describe(EnumDescription<RingDirection>& type) {
    type.value("Clockwise", RingDirection::Clockwise).value("Counterclockwise", RingDirection::Counterclockwise);
}

void SegmentedRadialProgressBar::describe(TypeDescription<SegmentedRadialProgressBar>& type) {
    type.name("SegmentedRadialProgressBar")
        .base<Graphic>()
        .field("segments", &SegmentedRadialProgressBar::segments)
        .field("unfilledColor", &SegmentedRadialProgressBar::unfilledColor)
        .field("inProgressFillColor", &SegmentedRadialProgressBar::inProgressFillColor)
        .field("progressCompleteFillColor", &SegmentedRadialProgressBar::progressCompleteFillColor)
        .field("fillOrigin", &SegmentedRadialProgressBar::fillOrigin)
        .field("direction", &SegmentedRadialProgressBar::direction)
        .field("tweenDuration", &SegmentedRadialProgressBar::tweenDuration)
        .field("easeCurve", &SegmentedRadialProgressBar::easeCurve)
        .field("gapDegrees", &SegmentedRadialProgressBar::gapDegrees)
        .field("ringThickness", &SegmentedRadialProgressBar::ringThickness)
        .field("fillValue", &SegmentedRadialProgressBar::fill)
        .field("onValueChanged", &SegmentedRadialProgressBar::onValueChanged)
        .field("onOutputValueChanged", &SegmentedRadialProgressBar::onOutputValueChanged)
        .operation("SetTotalSegments", &SegmentedRadialProgressBar::SetTotalSegments)
        .operation("SetFilledSegments", &SegmentedRadialProgressBar::SetFilledSegments)
        .operation("SetFilledPercentage", &SegmentedRadialProgressBar::SetFilledPercentage)
        .operation("TweenToNewFillPercentage", &SegmentedRadialProgressBar::TweenToNewFillPercentage)
        .operation("TweenToNewFilledSegments", &SegmentedRadialProgressBar::TweenToNewFilledSegments)
        .operation("PresetNextFillValue", &SegmentedRadialProgressBar::PresetNextFillValue)
        .operation("TweenToPresetFillPercentage", &SegmentedRadialProgressBar::TweenToPresetFillPercentage)
        .operation("TweenToPresetFilledSegments", &SegmentedRadialProgressBar::TweenToPresetFilledSegments);
}

// Counts finished segments only: 0.7 of 4 is 2.8 and gives 2.
int SegmentedRadialProgressBar::filledSegments() const { return wholePart(fill, segments); }

float SegmentedRadialProgressBar::shareOf(float count) const {
    return inverseLerp(0, static_cast<float>(segments), count);
}

void SegmentedRadialProgressBar::SetTotalSegments(int newSegmentsValue) {
    // A negative number loses its sign. `fill` stays a share, so a half-full ring goes from 4
    // filled of 8 to 6 of 12, without an event.
    segments = std::abs(newSegmentsValue);
    markDirty();
}

// Also the step of the tween, so listeners hear of each step. It mustn't kill `filling`, or the
// tween would end at its first step.
void SegmentedRadialProgressBar::SetFilledPercentage(float newFillValue) {
    fill = clamp01(newFillValue);
    markDirty();
    onOutputValueChanged.raise(fill);
    onValueChanged.raise();
}

void SegmentedRadialProgressBar::TweenToNewFillPercentage(float newFillValue) {
    // Two tweens at once would both write `fill`.
    filling.kill();
    filling = tweenFrom(*this, fill, newFillValue, tweenDuration, &SegmentedRadialProgressBar::SetFilledPercentage,
                        {.ease = easeCurve});
}

void SegmentedRadialProgressBar::buildMesh(UiMesh& mesh) {
    // Indexed by fillOrigin, so the entries have to follow the values of RingOrigin. pointAt()
    // puts 0 degrees along x and 90 along y.
    constexpr float originDegrees[] = {90, -90, 180, 0};
    const float turn = direction == RingDirection::Clockwise ? -1 : 1;
    for (int i = 0; i < segments; ++i) {
        // Not reached with zero segments. For 4 segments with a gap of 10, clockwise from the top,
        // the first runs from 90 to 10 degrees and the second from 0 to -80.
        const float step = 360.f / static_cast<float>(segments);
        const float start = originDegrees[static_cast<int>(fillOrigin)] + turn * step * static_cast<float>(i);
        // The colour for a complete ring applies to all segments at once, when `fill` reaches 1.
        const Color filled = fill < 1 ? inProgressFillColor : progressCompleteFillColor;
        // A gap wider than the step leaves a length of zero rather than a segment running
        // backwards.
        addSegment(mesh, start, start + turn * std::max(step - gapDegrees, 0.f),
                   i < filledSegments() ? filled : unfilledColor);
    }
}

void SegmentedRadialProgressBar::addSegment(UiMesh& mesh, float fromDegrees, float toDegrees, Color color) const {
    // The width alone sets the size. Width 100 and a thickness of 0.2 give radii of 50 and 40.
    const float outer = rect().width / 2, inner = outer * (1 - ringThickness);
    // One quad for each degree begun keeps the arc round. A length of zero gives no quads, so
    // pointAt() isn't called and doesn't divide by zero.
    const int quads = ceilToInt(std::abs(toDegrees - fromDegrees));
    const auto pointAt = [&](int k, float radius) {
        const float angle =
            lerp(fromDegrees, toDegrees, static_cast<float>(k) / static_cast<float>(quads)) * degreesToRadians;
        return withZ(rect().center() + Vec2{std::cos(angle), std::sin(angle)} * radius, 0);
    };
    for (int k = 0; k < quads; ++k) {
        UiVertex* const corners = mesh.addQuad({}, {}, toColor32(color), uiKind::plain);
        // The corners go round the quad, out and back in. Its far edge comes from the same sum as
        // the next quad's near edge, so no seam opens.
        corners[0].position = pointAt(k, outer);
        corners[1].position = pointAt(k + 1, outer);
        corners[2].position = pointAt(k + 1, inner);
        corners[3].position = pointAt(k, inner);
    }
}

// ---- comparison ----

void describe(EnumDescription<ComparisonState>& type) {
    type.value("Normal", ComparisonState::Normal)
        .value("Better", ComparisonState::Better)
        .value("Worse", ComparisonState::Worse);
}

void ComparisonProgressBar::describe(TypeDescription<ComparisonProgressBar>& type) {
    type.name("ComparisonProgressBar")
        .base<Component>()
        .field("State", &ComparisonProgressBar::State)
        .field("TargetFillImage", &ComparisonProgressBar::TargetFillImage)
        .field("NormalFill", &ComparisonProgressBar::NormalFill)
        .field("BetterFill", &ComparisonProgressBar::BetterFill)
        .field("WorseFill", &ComparisonProgressBar::WorseFill)
        .field("NormalColor", &ComparisonProgressBar::NormalColor)
        .field("BetterColor", &ComparisonProgressBar::BetterColor)
        .field("WorseColor", &ComparisonProgressBar::WorseColor)
        .field("PotentialSlider", &ComparisonProgressBar::PotentialSlider)
        .field("DecreaseSlider", &ComparisonProgressBar::DecreaseSlider)
        .field("IncreaseSlider", &ComparisonProgressBar::IncreaseSlider)
        .field("LevelSlider", &ComparisonProgressBar::LevelSlider)
        .operation("SwitchState", &ComparisonProgressBar::SwitchState);
}

void ComparisonProgressBar::onFrame() {
    // Watching the field lets code or an animation just set State. The exchange stores the new
    // state at once, so each change switches once.
    if (std::exchange(lastState, State) != State) SwitchState();
}

void ComparisonProgressBar::SwitchState() {
    // A bar without a target has nothing to switch, and the change isn't tried again later.
    if (!TargetFillImage) return;
    const auto& sprite = State == States::Better ? BetterFill : State == States::Worse ? WorseFill : NormalFill;
    // The sprite wins if there is one and the target can show it; otherwise the colour tells the
    // state. The other of the two is left as it was.
    if (auto* const image = dynamic_cast<Image*>(TargetFillImage.get()); image && sprite)
        image->setSprite(sprite);
    else
        TargetFillImage->setColor(State == States::Better  ? BetterColor
                                  : State == States::Worse ? WorseColor
                                                           : NormalColor);
}

// ---- pill ----

void PillImage::describe(TypeDescription<PillImage>& type) {
    type.name("PillImage")
        .base<Image>()
        .field("isShadow", &PillImage::isShadow)
        .field("heightRect", &PillImage::heightRect)
        .operation("SetPillRadius", &PillImage::SetPillRadius);
}

float PillImage::measuredHeight() const {
    // An explicit heightRect comes first. A shadow measures its parent, because SetPillRadius()
    // enlarges its own rectangle and would otherwise feed on its own result.
    const RectTransform* const measured = heightRect ? heightRect.get()
                                          : isShadow ? parentRectOf(object())
                                                     : rectTransform();
    return measured ? measured->rect().height : 0;
}

void PillImage::onFrame() {
    // Compared with the height at the last SetPillRadius(), not with the last frame, so slow
    // changes add up until they reach half a unit.
    if (std::abs(measuredHeight() - previouslyRecordedHeight) >= 0.5f) SetPillRadius();
}

void PillImage::SetPillRadius() {
    // The member keeps the measured height, which onFrame() compares, while the local one may be
    // replaced by the shadow's larger height below.
    float height = previouslyRecordedHeight = measuredHeight();
    setType(ImageType::Sliced);
    if (isShadow) {
        // Puts the edges 1.5 heights beyond the anchors. If those span a parent 40 high, the
        // shadow becomes 40 + 60 + 60 = 160 high.
        rectOf(*this).setOffsetMin(Vec2{-1.5f, -1.5f} * height);
        rectOf(*this).setOffsetMax(Vec2{1.5f, 1.5f} * height);
        // Read again, since the multiplier has to fit the rectangle as it is drawn now.
        height = rect().height;
    }
    // A sprite 128 high in a pill of 32 gets a multiplier of 4. Without height the old multiplier
    // stays, which avoids a division by zero.
    if (sprite() && height > 0) setPixelsPerUnitMultiplier(sprite()->rect.height / height);
}
