/*
 * Shows a short text twice at once, on a standing and a flat item from two separate pools, and
 * lets the current view decide which of them is active. A call goes from startAnimation to
 * showAnimation, which takes a free item and plays the growing, and from there to hideAnimation,
 * which plays the leaving and gives the item back. Both forms run whichever view is on, so a
 * switch of camera in the middle of a text finds its twin already under way. Texts without a
 * position queue behind isFree; those with one don't.
 */
#include "game/table/effects/GenericTextEffect.h"

#include <cmath>

#include "engine/async/Task.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/effects/CameraUtils.h"
#include "game/table/physics/PocketListener.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

void GenericTextEffectItem::describe(TypeDescription<GenericTextEffectItem>& type) {
    type.name("GenericTextEffectItem").base<Component>().field("label", &GenericTextEffectItem::label);
}

// Moves the words sideways, and makes them smaller where the screen is too narrow for them.
void GenericTextEffectItem::keepOnScreen() {
    constexpr float margin = 0.03f, unit = 0.001f;  // of the screen's width; metres a unit of the text
    const Camera* const camera = CameraUtils::getCurrentCamera();
    if (!camera) return;
    const Vec3 place = transform().position(), right = camera->transform().right();
    const Vec3 middle = camera->worldToViewport(place);
    // How far a step of one metre along the camera's right moves a point in the viewport, at the
    // depth of the text. It turns metres into shares of the width, and as a divisor in the last
    // line it turns them back.
    const float aMetre = camera->worldToViewport(place + right).x - middle.x;
    const float half = label->preferredSize().x / 2 * unit * transform().worldScale().x * aMetre;
    // Behind the camera, or with a label of no width, there is nothing to fit. This also keeps
    // zero out of the two divisions below, as half is zero when aMetre is.
    if (middle.z <= 0 || half <= 0) return;
    // At most 0.47 of the width on either side of the middle. A text with a half of 0.6 is drawn
    // at 0.47 / 0.6, about 0.78 of its size; one that fits keeps the full unit.
    const float shownHalf = std::min(half, 0.5f - margin);
    // The middle may stray from 0.5 by the room left beside the text: with a shownHalf of 0.2 it
    // stays between 0.2299 and 0.7701. The extra 0.0001 keeps the lower bound below the upper one
    // when shownHalf is the full 0.47, as std::clamp needs.
    const float shownMiddle =
        0.5f + std::clamp(middle.x - 0.5f, shownHalf + margin - 0.5001f, 0.5001f - margin - shownHalf);
    label->transform().setLocalScale(Vec3::one() * (unit * shownHalf / half));
    // Counted from the item's place and not from where the label stood a frame ago, so that the
    // shifts don't add up.
    label->transform().setPosition(place + right * ((shownMiddle - middle.x) / aMetre));
}

void GenericTextEffect::describe(TypeDescription<GenericTextEffect>& type) {
    type.name("GenericTextEffect")
        .base<Component>()
        .field("genericTextEffectItem2DTemplate", &GenericTextEffect::genericTextEffectItem2DTemplate)
        .field("genericTextEffectItem3DTemplate", &GenericTextEffect::genericTextEffectItem3DTemplate)
        .field("animationAudioPlayer", &GenericTextEffect::animationAudioPlayer);
}

void GenericTextEffect::onWake() {
    for (const auto& item : {genericTextEffectItem2DTemplate, genericTextEffectItem3DTemplate})
        if (item) item->object().setActive(false);
    // Asked once by hand, since the event only tells of later switches.
    getCameraType();
    PoolCameraManager::onSwitchingView().add(*this, [this] { getCameraType(); });
}

// Without a camera manager the last known view stays, at first the flat one. A switch turns on
// only items in use; a free one stays hidden until showAnimation takes it.
void GenericTextEffect::getCameraType() {
    if (!PoolCameraManager::instance()) return;
    is3DCamera = PoolCameraManager::instance()->isIn3DView();
    const auto show = [](const Items& items, bool shown) {
        for (const auto& item : items) item->object().setActive(shown && !item->getIsAvailable());
    };
    show(genericTextEffectItems3D, is3DCamera);
    show(genericTextEffectItems2D, !is3DCamera);
}

// A little into the table, so that the text doesn't stand over the rail.
void GenericTextEffect::setPocketData(PocketListener& pocket) {
    pocketListener = &pocket;
    // Pulls a coordinate towards zero whatever its sign: with a way of 0.15, 1.2 becomes 1.05 and
    // -1.2 becomes -1.05. Zero is left alone, or a pocket on the axis would be pushed off it.
    const auto inwards = [](float place, float way) { return place == 0 ? 0 : place - std::copysign(way, place); };
    const Vec3 place = pocket.transform().position();
    transform().setPosition({inwards(place.x, 0.15f), 0, inwards(place.z, 0.1f)});
}

// Reuses the first free item and copies the template only when all are busy, so the pool grows to
// the largest number of texts shown at one time. The item isn't marked as taken here; the caller
// must do that before the next request. Null means that this form has no template.
GenericTextEffectItem* GenericTextEffect::getOrCreatePocketTextEffectsItem(bool is3D) {
    Items& items = is3D ? genericTextEffectItems3D : genericTextEffectItems2D;
    for (const auto& item : items)
        if (item->getIsAvailable()) {
            item->object().setSiblingIndex(item->object().parent()->childCount() - 1);  // over the older ones
            return item.get();
        }
    const auto& source = is3D ? genericTextEffectItem3DTemplate : genericTextEffectItem2DTemplate;
    if (!source) return nullptr;
    return items.emplace_back(instantiate(*source, source->object().parent())).get();
}

// The result waits for both forms, the hidden one too; a form without a template resolves at once.
Promise<> GenericTextEffect::startAnimation(const std::string& text, Vec3 position, GenericTextEffectAnim animation) {
    if (animationAudioPlayer) animationAudioPlayer->playClip();
    return all(showAnimation(text, {true, position}, animation), showAnimation(text, {false, position}, animation));
}

namespace {

struct ShowTimes {
    float startScale, growTo, growTime, fadeIn, shrinkAt, shrinkTime;
};
// One row for each GenericTextEffectAnim in the order of the enum, whose value is the index, so a
// new kind needs a row here and in both tables below. The last row starts at double size, falls to
// 0.9 by 0.6 s and settles at 1 by 1 s.
constexpr ShowTimes showTimes[] = {{1, 1.4f, 0.2f, 0.1f, 0.3f, 0.2f},
                                   {1, 1.2f, 0.2f, 0.1f, 0.3f, 0.2f},
                                   {1, 2, 0.4f, 0.1f, 0.3f, 0.2f},
                                   {2, 0.9f, 0.5f, 0.2f, 0.6f, 0.4f}};

struct HideTimes {
    float way, move, fade;
};
constexpr HideTimes hideTimes3D[] = {{0.2f, 2, 1}, {0.2f, 2, 1}, {0.2f, 2.5f, 1.8f}, {0.2f, 1.5f, 0.5f}};
constexpr HideTimes hideTimes2D[] = {{0.3f, 2.5f, 1.5f}, {0.3f, 2.5f, 1.5f}, {0.3f, 2.5f, 2}, {0.2f, 1.5f, 0.5f}};

}  // namespace

Promise<> GenericTextEffect::startAnimation(const std::string& text, GenericTextEffectAnim animation) {
    const auto placeOf = [this](const Ref<GenericTextEffectItem>& item) {
        return item ? item->transform().position() : transform().position();
    };
    // The sound waits for the turn as well, and the places are read when the text starts, not when
    // it was asked for.
    const Promise<> shown = isFree.continueWith(*this, [=, this] {
        if (animationAudioPlayer) animationAudioPlayer->playClip();
        return all(showAnimation(text, {true, placeOf(genericTextEffectItem3DTemplate)}, animation),
                   showAnimation(text, {false, placeOf(genericTextEffectItem2DTemplate)}, animation));
    });
    // The flat table serves for both, as none of its fades is shorter than the standing one's.
    // DEFAULT frees the place 1.5 / 2 = 0.75 s after its text begins to leave.
    const float secondsToClear = hideTimes2D[static_cast<int>(animation)].fade / 2;  // both have all but faded
    // The new isFree hangs on this text, so a third call waits for the second, and the texts come
    // in the order of the calls.
    isFree = shown.continueWith(*this, [=] { return Task<>(seconds(secondsToClear)).toPromise(); });
    return shown;
}

Promise<> GenericTextEffect::showAnimation(const std::string& text, Place place, GenericTextEffectAnim animation) {
    GenericTextEffectItem* const item = getOrCreatePocketTextEffectsItem(place.is3D);
    if (!item) return Promise<>::resolved();
    const ShowTimes& times = showTimes[static_cast<int>(animation)];
    item->setAvailability(false);
    Transform& body = item->transform();
    Text& label = *item->label;
    body.setPosition(place.position);
    body.setLocalScale(Vec3::one() * times.startScale);
    label.setAlpha(0);
    item->object().setActive(place.is3D == is3DCamera);

    const bool isNegative = animation == GenericTextEffectAnim::NEGATIVE;
    // The colour is a tag in the text and not a setting of the label, so nothing has to be put
    // back when the item is used again.
    const std::string shown = isNegative ? "<color=#FF4050>" + text + "</color>" : text;
    const Promise<> isShown(*this);
    // The words are set at 0.05 s while the alpha is still 0; growing and fading in both start at
    // 0.1 s.
    Sequence(*this, {.onComplete =
                         [this, item, place, animation, isShown] {
                             hideAnimation(*item, place, animation);
                             isShown.resolve();
                         },
                     .alsoOwnedBy = item})
        .insertCallback(0.05f, [&label, shown] { label.setText(shown); })
        .insert(0.1f, tweenScale(body, times.growTo, times.growTime, {.ease = Ease::OutCubic}))
        .insert(0.1f, tween(label, &Text::alpha, &Text::setAlpha, 1, times.fadeIn, {.ease = Ease::OutCubic}))
        .insert(times.shrinkAt, tweenScale(body, 1, times.shrinkTime, {.ease = Ease::OutCubic}));
    return isShown;
}

// Starts from the place where the text was shown; the standing form rises, the flat one drifts to
// the right. The item returns to its pool when the move is over, which in each row outlasts the
// fade: 2.5 s against 0.1 + 1.5 s in the first flat one.
void GenericTextEffect::hideAnimation(GenericTextEffectItem& item, Place place, GenericTextEffectAnim animation) {
    const HideTimes& times = (place.is3D ? hideTimes3D : hideTimes2D)[static_cast<int>(animation)];
    const Vec3 end = place.position + (place.is3D ? Vec3::up() : Vec3::right()) * times.way;
    Text& label = *item.label;
    Sequence(*this, {.onComplete =
                         [&item, &label] {
                             item.object().setActive(false);
                             label.setText("");
                             item.setAvailability(true);
                         },
                     .alsoOwnedBy = &item})
        .insert(0, tweenPosition(item.transform(), end, times.move, {.ease = Ease::OutCubic}))
        .insert(0.1f, tween(label, &Text::alpha, &Text::setAlpha, 0, times.fade, {.ease = Ease::OutCubic}));
}
