/*
 * Animates and decorates single elements, with components that work alone and mostly act in their
 * frame hook. Several compare with the state they last applied and write only on a change. Those
 * that use tweens kill the running one before they start another, so two don't write the same
 * value. The two flip books share `advance`, which turns the clock's time into a frame index that
 * each then shows in its own way.
 */
#include "game/ui/framework/lists/Effects.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/ToolkitUtil.h"

void ColorCycle::describe(TypeDescription<ColorCycle>& type) {
    type.name("ColorCycle")
        .base<Component>()
        .field("cycleTarget", &ColorCycle::cycleTarget)
        .field("colorChangeInterval", &ColorCycle::colorChangeInterval)
        .field("defaultColor", &ColorCycle::defaultColor)
        .field("colors", &ColorCycle::colors)
        .operation("startAutoCycle", &ColorCycle::startAutoCycle)
        .operation("stopAutoCycle", &ColorCycle::stopAutoCycle)
        .operation("nextColor", &ColorCycle::nextColor)
        .operation("setDefaultColor", &ColorCycle::setDefaultColor)
        .operation("cleanup", &ColorCycle::cleanup);
}

// The tween runs on the graphic, which may sit on another object. Owning it here as well is what
// lets `cleanup` find it.
Tween ColorCycle::fadeTo(Color color, float seconds) {
    if (!cycleTarget) cycleTarget = getComponent<Graphic>();
    return tween(*cycleTarget, &Graphic::color, &Graphic::setColor, color, seconds, {.alsoOwnedBy = this});
}

// Each fade lasts one interval, so index times interval is the start of the fade to the next
// colour: with index 2 and an interval of 1.5 the sequence begins 3 seconds in. An empty list or
// an interval of zero or less starts nothing.
void ColorCycle::startAutoCycle() {
    if (isCycling() || colors.empty() || colorChangeInterval <= 0) return;
    cleanup();
    autoCycleSequence = Sequence(*this, {.loops = -1});
    for (const Color color : colors) autoCycleSequence.append(fadeTo(color, colorChangeInterval));
    autoCycleSequence.seek(colorChangeInterval * static_cast<float>(currentColorIndex));
}

// The index stays as it is, so a later start goes on with the colour that was next.
void ColorCycle::stopAutoCycle() {
    cleanup();
    fadeTo(defaultColor, colorChangeInterval);
}

// Steps by hand, which also ends an automatic cycle. With three colours the index runs 0, 1, 2, 0.
// The empty list has to return before the remainder is taken, as that would divide by zero.
void ColorCycle::nextColor() {
    cleanup();
    if (colors.empty()) return;
    // The list is public and may have become shorter since the index was stored, hence the
    // remainder here too.
    fadeTo(colors[currentColorIndex % colors.size()], colorChangeInterval);
    currentColorIndex = (currentColorIndex + 1) % static_cast<int>(colors.size());
}

// During a cycle the colour is just stored, and `stopAutoCycle` fades to it later. Otherwise it
// shows at once, through a fade of no length.
void ColorCycle::setDefaultColor(Color color) {
    defaultColor = color;
    if (isCycling()) return;
    cleanup();
    fadeTo(color, 0);
}

void FadeOnShow::describe(TypeDescription<FadeOnShow>& type) { type.name("FadeOnShow").base<Component>(); }

// Starts invisible, then fades in when the layer reports a shown view. Without a view above it, or
// a layer, it returns before adding a canvas group, so the object stays visible.
void FadeOnShow::onFirstFrame() {
    const auto* const view = getComponentInParent<UIView>();
    if (!view || !view->layer) return;
    auto& group = getOrAddComponent<CanvasGroup>(object());
    const auto fade = [this, &group](float alpha, float seconds) {
        canvasTween.kill();
        canvasTween = tween(group, &CanvasGroup::alpha, alpha, seconds);
    };
    // The view that this one replaces hides before this one has been shown.
    const auto show = [this, fade, layer = view->layer] {
        // Fading in takes 0.3 seconds, hiding none. The hide handler is added here and not at the
        // start, or the hiding of the replaced view would use it up.
        fade(1, 0.3f);
        layer->onViewHide.addOnce(*this, [fade](UIView&) { fade(0, 0); });
    };
    group.alpha = 0;
    // A view that is already shown may send no further event, so this case doesn't wait for one.
    if (view->doneShowing()) return show();
    view->layer->onViewDidShow.addOnce(*this, [show](UIView&) { show(); });
}

void RectSpinner::describe(TypeDescription<RectSpinner>& type) {
    type.name("RectSpinner").base<Component>().field("rotationsPerMinute", &RectSpinner::rotationsPerMinute);
}

void RectSpinner::onFrame() { transform().rotate({0, 0, -6 * rotationsPerMinute * gameClock().deltaTime()}); }

// ---- frames ----

void FlipBook::describe(TypeDescription<FlipBook>& type) {
    type.base<Component>().field("loop", &FlipBook::loop).field("frameSeconds", &FlipBook::frameSeconds);
}

// Time that doesn't fill a whole frame is carried over, so the speed doesn't depend on the frame
// rate. With 0.1 seconds a frame and 0.25 gathered, it moves 2 frames and keeps 0.05. From frame 3
// of 4 that leads to 5, which becomes 1 in a loop and otherwise stays at 3.
std::optional<std::size_t> FlipBook::advance(std::size_t frameCount) {
    if (frameCount == 0 || frameSeconds <= 0) return {};
    deltaTime += gameClock().deltaTime();
    const int steps = floorToInt(deltaTime / frameSeconds);
    deltaTime -= static_cast<float>(steps) * frameSeconds;
    frame += std::max(steps, 0);
    return frame = loop ? frame % frameCount : std::min(frame, frameCount - 1);
}

void SpriteAnimator::describe(TypeDescription<SpriteAnimator>& type) {
    type.name("SpriteAnimator").base<FlipBook>().field("sprites", &SpriteAnimator::sprites);
}

void SpriteAnimator::onFrame() {
    auto* const image = getComponent<Image>();
    if (const auto frame = advance(sprites.size()); frame && image) image->setSprite(sprites[*frame]);
}

void describe(EnumDescription<TextureAnimationType>& type) {
    type.value("ANIMATE_SCALE", TextureAnimationType::ANIMATE_SCALE)
        .value("ANIMATE_TEXTURES", TextureAnimationType::ANIMATE_TEXTURES);
}

void TextureAnimator::describe(TypeDescription<TextureAnimator>& type) {
    type.name("TextureAnimator")
        .base<FlipBook>()
        .field("animationType", &TextureAnimator::animationType)
        .field("textures", &TextureAnimator::textures);
}

// Gathers the materials that the other methods change. Empty slots are skipped, so `materials`
// holds no null.
void TextureAnimator::onWake() {
    for (MeshRenderer* const renderer : object().getComponentsInChildren<MeshRenderer>()) {
        for (int slot = 0; slot < std::ssize(renderer->sharedMaterials); ++slot) {
            if (!renderer->sharedMaterials[slot]) continue;
            renderer->material(slot);  // a copy, so that other meshes stay as they are
            // Read after the call above, so that the list holds the copy and not the shared
            // material.
            materials.push_back(renderer->sharedMaterials[slot]);
            if (animationType == TextureAnimationType::ANIMATE_SCALE) wander(materials.back());
        }
    }
}

void TextureAnimator::wander(std::shared_ptr<Material> material) {
    static const PropertyId tiling = propertyId("_MainTex_ST");  // scale in xy, offset in zw
    // A material without the property starts from a scale of 1 and no offset.
    const Vec4 from = material->has(tiling) ? material->getVector(tiling) : Vec4{1, 1, 0, 0};
    tweenFrom(*this, from, from + Vec4{0, 0, looksRandom().range(-0.03f, 0.03f), 0}, looksRandom().range(0.3f, 0.7f),
              [material](const Vec4& now) { material->setVector(tiling, now); },
              {.onComplete = [this, material] { wander(material); }});
}

// In the scale mode `advance` isn't called, and the tweens from `onWake` do the work. Otherwise
// all gathered materials get the same texture.
void TextureAnimator::onFrame() {
    const auto frame =
        animationType == TextureAnimationType::ANIMATE_TEXTURES ? advance(textures.size()) : std::nullopt;
    if (!frame) return;
    for (const auto& material : materials) material->setTexture(propertyId("_MainTex"), textures[*frame]);
}

void GrayscaleEffect::describe(TypeDescription<GrayscaleEffect>& type) {
    type.name("GrayscaleEffect")
        .base<Component>()
        .field("EnableEffect", &GrayscaleEffect::EnableEffect)
        .field("tint", &GrayscaleEffect::tint);
}

void GrayscaleEffect::onFrame() {
    // Stores the new state and compares the old one in one step, so the image is touched only on a
    // switch. Off at the start counts as applied and leaves the image alone.
    if (std::exchange(isApplied, EnableEffect) == EnableEffect) return;
    Image& image = *Ref(getComponent<Image>());
    image.setGrey(EnableEffect);
    image.setTint(EnableEffect ? tint : Color::white());
}

// ---- lines and turns ----

void LineBetweenSprites::describe(TypeDescription<LineBetweenSprites>& type) {
    type.name("LineBetweenSprites")
        .base<Component>()
        .field("rect1", &LineBetweenSprites::rect1)
        .field("rect2", &LineBetweenSprites::rect2);
}

void LineBetweenSprites::onFrame() {
    if (rect1 && rect2) SetPos(rect1->anchoredPosition(), rect2->anchoredPosition());
}

// Puts the line midway, turns its upward axis towards the end and makes it as long as the gap.
// From (0, 0) to (30, 40) that is the middle (15, 20), a length of 50 and about -36.9 degrees.
// Both points must be measured from the same anchors as the line.
void LineBetweenSprites::SetPos(Vec2 start, Vec2 end) {
    RectTransform& line = rectOf(*this);
    line.setAnchoredPosition((start + end) / 2);
    line.setEulerAngles({0, 0, signedAngle(Vec2{0, 1}, end - start)});
    line.setSize(Axis::vertical, distance(start, end));
}

void LineBetweenTransforms::describe(TypeDescription<LineBetweenTransforms>& type) {
    type.name("LineBetweenTransforms")
        .base<Component>()
        .field("lineRect", &LineBetweenTransforms::lineRect, required)
        .field("trans1", &LineBetweenTransforms::trans1)
        .field("trans2", &LineBetweenTransforms::trans2);
}

void LineBetweenTransforms::onFrame() {
    if (const Camera* const camera = Camera::main(); camera && trans1 && trans2)
        setPositions(*camera, trans1->position(), trans2->position());
}

// Position and direction are set in the world, but the length is the distance between the two ends
// in screen pixels, at a fixed width of 60.
void LineBetweenTransforms::setPositions(const Camera& camera, Vec3 start, Vec3 end) {
    transform().setPosition((start + end) / 2);
    transform().setForward(end - start);
    lineRect->setSizeDelta({60, distance(xy(camera.worldToScreen(start)), xy(camera.worldToScreen(end)))});
}

void ZeroRotation::describe(TypeDescription<ZeroRotation>& type) { type.name("ZeroRotation").base<Component>(); }

void ZeroRotation::onFrame() {
    // Compared first, so that an upright transform isn't written to in every frame.
    if (!(transform().rotation() == Quat())) transform().setRotation({});
}

void RestoreOriginRotations::describe(TypeDescription<RestoreOriginRotations>& type) {
    type.name("RestoreOriginRotations").base<Component>().field("parent", &RestoreOriginRotations::parent);
}

void RestoreOriginRotations::onFirstFrame() {
    if (parent) lastParentRotation = parent->localRotation();
}

// Solves new parent * new own = old parent * old own for the new own rotation. About one axis, a
// parent going from 0 to 30 degrees takes an own angle of 10 to -20, and the sum stays 10.
void RestoreOriginRotations::onFrame() {
    if (!parent || parent->localRotation() == lastParentRotation) return;
    transform().setLocalRotation(inverse(parent->localRotation()) * lastParentRotation * transform().localRotation());
    // The next turn is measured from here; without this the same turn would be undone again in
    // each frame.
    lastParentRotation = parent->localRotation();
}

void ValueToAnimatorFloat::describe(TypeDescription<ValueToAnimatorFloat>& type) {
    type.name("ValueToAnimatorFloat")
        .base<AnimatorParameterBase>()
        .field("floatName", &ValueToAnimatorFloat::floatName)
        .field("normalize", &ValueToAnimatorFloat::normalize)
        .field("maxValue", &ValueToAnimatorFloat::maxValue)
        .operation("setData", &ValueToAnimatorFloat::setData);
}

// Changes of a millionth or less are dropped. When normalizing, 50 of a maximum of 200 sends 0.25,
// and a maximum of 0 sends 0 instead of dividing by it.
void ValueToAnimatorFloat::setData(float value) {
    if (std::abs(lastValue - value) <= 1e-6f) return;
    lastValue = value;
    setFloat(floatName, !normalize ? value : maxValue != 0 ? value / maxValue : 0);
}

void CardBackDisplay::describe(TypeDescription<CardBackDisplay>& type) {
    type.name("CardBackDisplay")
        .base<Component>()
        .field("cardFront", &CardBackDisplay::cardFront, required)
        .field("cardBack", &CardBackDisplay::cardBack, required);
}

void CardBackDisplay::onFrame() {
    // The signed difference makes 350 degrees count as -10, which shows the front, while 180 shows
    // the back. The small excess over 90 keeps rounding from flipping a card that stands exactly
    // on edge.
    const bool showsFront = std::abs(deltaAngle(0, transform().localEulerAngles().y)) <= 90.001f;
    cardFront->setActive(showsFront);
    cardBack->setActive(!showsFront);
}

void PooledRawImageUVAnimator::describe(TypeDescription<PooledRawImageUVAnimator>& type) {
    type.name("PooledRawImageUVAnimator").base<RawImageUVAnimator>();
}

// Registration can be refused, so the outcome is kept for `onDestroy`.
void PooledRawImageUVAnimator::tryRegister() {
    isRegistered = UIManager::instanceValid() && UIManager::instance()->registerAnimatedUV(*this);
}

void PooledRawImageUVAnimator::onDestroy() {
    // Gives back a slot only if one was taken. The manager may be gone before this object, hence
    // the second test.
    if (std::exchange(isRegistered, false) && UIManager::instanceValid())
        UIManager::instance()->unregisterAnimatedUV(*this);
}
