/*
 * Plays particles, animators, texts, a screen dimmer and an optional camera as one effect. The
 * overloads of activate prepare colour or text and then pass on to the basic one, which starts the
 * parts and sets a timer. The timer and deActivate both end in onStoppingPS, which undoes the
 * start and reports to the caller. The callback is taken out before it is called, so each one runs
 * at most once.
 */
#include "game/table/effects/GenericPSEffect.h"

#include <utility>

#include "engine/canvas/Text.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/postfx/ScreenDimmer.h"

void GenericPSEffect::describe(TypeDescription<GenericPSEffect>& type) {
    type.name("GenericPSEffect")
        .base<Component>()
        .field("fadePropertyName", &GenericPSEffect::fadePropertyName)
        .field("effectDuration", &GenericPSEffect::effectDuration)
        .field("psRenderer", &GenericPSEffect::psRenderer)
        .field("textAnimator", &GenericPSEffect::textAnimator)
        .field("allAnimators", &GenericPSEffect::allAnimators)
        .field("allLegacyAnimators", &GenericPSEffect::allLegacyAnimators)
        .field("main", &GenericPSEffect::main)
        .field("allParticles", &GenericPSEffect::allParticles)
        .field("screenDimmer", &GenericPSEffect::screenDimmer)
        .operation("deActivate", &GenericPSEffect::deActivate);
}

void GenericPSEffect::onWake() {
    if (psRenderer && psRenderer->sharedMaterial()) {
        // The tint is read before it is overwritten with its transparent form. From then on only
        // the activate with a colour brings it back.
        defaultTintColor = tint();
        fadeTintColor = defaultTintColor.withAlpha(0);
        setTint(fadeTintColor);
    }
    virtualCamera = getComponentInChildren<VirtualCamera>(true);
    if (textAnimator)
        for (Text* const text : textAnimator->object().getComponentsInChildren<Text>(true))
            textMessageFields.push_back({text, text->text()});
    // Must follow the recording of the texts, since hiding writes the originals back.
    showTexts(false);
}

void GenericPSEffect::onDestroy() {
    if (screenDimmer) screenDimmer->stop();
    takeCamera(false);
    // Whoever waits for the end hears of it even when the effect is destroyed midway.
    if (const OnStop stopped = std::exchange(onStopCallback, {})) stopped();
}

bool GenericPSEffect::isPlaying() const { return main && main->isPlaying(); }

void GenericPSEffect::activate(bool enable, Place position, Place forward, OnStop onStop) {
    // The new callback is already stored when the replaced one runs, and the replaced one hears
    // before the restart.
    if (const OnStop replaced = std::exchange(onStopCallback, std::move(onStop))) replaced();
    if (!enable) return deActivate();
    setPosition(position);
    setRotation(forward);
    playAllParticleSystems();
    if (screenDimmer) screenDimmer->play();
    showTexts(true);
    for (const auto& animator : allAnimators) animator->restartClip();
    for (const auto& player : allLegacyAnimators) player->play();
    takeCamera(true);
    // The timer of an earlier start would otherwise end this run too soon.
    stopping.kill();
    // An effectDuration of 0 with a main system lasting 2 gives 2 seconds; without either the
    // effect stops after a delay of 0.
    const float seconds = effectDuration > 0 ? effectDuration : main ? main->duration : 0;
    stopping = delayedCall(*this, seconds, [this] { onStoppingPS(); }, TimeKind::scaled);
}

void GenericPSEffect::activate(bool enable, Place position, Place forward, Color startColor, bool fade) {
    if (main) main->startColor = startColor;
    if (!fade) {
        // A fade still running would overwrite the tint set next.
        fading.kill();
        setTint(defaultTintColor);
        return activate(enable, position, forward);
    }
    // Asking again for the direction already under way neither restarts the fade nor the effect.
    if (fading.isActive() && isFadingIn == enable) return;
    isFadingIn = enable;
    // The particles play on while they fade; the real stop comes only when the fade completes.
    if (!enable) return fadeTo(fadeTintColor, [this] { activate(false); });
    fadeTo(defaultTintColor, {});
    activate(true, position, forward);
}

void GenericPSEffect::activate(bool enable, bool disableText, Place position, Place forward, OnStop onStop,
                               const std::string& displayText) {
    // An empty displayText leaves the texts as they are unless disableText is set. They can be
    // written before the start because showing them does not change their content.
    if (disableText || !displayText.empty())
        for (const Message& message : textMessageFields) message.field->setText(disableText ? "" : displayText);
    activate(enable, position, forward, std::move(onStop));
}

void GenericPSEffect::deActivate() {
    if (isPlaying()) {
        stopAllParticleSystems();
        if (screenDimmer) screenDimmer->stop();
        onStoppingPS();
    }
    showTexts(false);
}

void GenericPSEffect::onStoppingPS() {
    // When deActivate comes before the timer, this keeps the timer from stopping the effect a
    // second time.
    stopping.kill();
    for (const auto& animator : allAnimators) animator->stopPlayback();
    for (const auto& player : allLegacyAnimators) player->stop();
    takeCamera(false);
    showTexts(false);
    if (const OnStop stopped = std::exchange(onStopCallback, {})) stopped();  // last: it may destroy the effect
}

void GenericPSEffect::setPosition(Place position) {
    if (position && !equal(*position, transform().position())) transform().setPosition(*position);
}

void GenericPSEffect::setRotation(Place forward) {
    if (!forward) return;
    // Straight up is kept as it is, other directions pass through flatten. If that leaves a zero
    // vector there is nothing to face, and the rotation stays.
    const Vec3 facing = equal(*forward, Vec3::up()) ? *forward : flatten(*forward);
    if (!equal(facing, Vec3())) transform().setForward(facing);
}

void GenericPSEffect::playAllParticleSystems() {
    // The main system is started by itself only when the list is empty; otherwise it must be in
    // the list to be started here.
    if (allParticles.empty() && main) main->play();
    for (const auto& system : allParticles) system->play(false);
}

void GenericPSEffect::stopAllParticleSystems() {
    if (allParticles.empty() && main) main->stop(true, true);
    for (const auto& system : allParticles) system->stop(false, true);
}

void GenericPSEffect::showTexts(bool shown) {
    if (!textAnimator) return;
    textAnimator->object().setActive(shown);
    if (shown) return;
    // Text given for one run is thus gone before the next.
    for (const Message& message : textMessageFields) message.field->setText(message.original);
}

// An effect with a camera of its own shows itself.
void GenericPSEffect::takeCamera(bool take) {
    constexpr int inFront = 30, behind = 5;
    constexpr float quickBlend = 0.5f;
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    CameraRig* const rig = cameras ? cameras->getMainCameraController() : nullptr;
    // A stored origBlendTime also marks that the camera is held. Taking it twice would save 0.5 as
    // the original: a blend time of 2 is saved once, replaced by 0.5, and returns as 2 on release.
    if (!virtualCamera || !rig || take == origBlendTime.has_value()) return;
    if (take)
        origBlendTime = std::exchange(rig->blendTime, quickBlend);
    else
        rig->blendTime = *std::exchange(origBlendTime, {});
    virtualCamera->setPriority(take ? inFront : behind);
    virtualCamera->setEnabled(take);
}

Color GenericPSEffect::tint() const { return psRenderer->sharedMaterial()->getColor(propertyId(fadePropertyName)); }

void GenericPSEffect::setTint(Color tint) {
    if (psRenderer && psRenderer->sharedMaterial()) psRenderer->material().setColor(propertyId(fadePropertyName), tint);
}

void GenericPSEffect::fadeTo(Color to, std::function<void()> then) {
    fading.kill();
    if (!psRenderer || !psRenderer->sharedMaterial()) {
        // With nothing to fade the follow-up runs at once, so a fade-out still stops the effect.
        if (then) then();
        return;
    }
    fading = tween(*this, &GenericPSEffect::tint, &GenericPSEffect::setTint, to, FADE_TWEEN_DURATION,
                   {.onComplete = std::move(then)});
}
