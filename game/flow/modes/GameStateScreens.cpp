/*
 * Shows a screen for as long as a game state runs, and plays large words on it. enterState shows
 * the screen, or leaves that to afterLoad while it is still loading; exitState hides it and
 * switches it off once it is hidden. PreAimStateUI builds its message on this: show picks the text
 * field and the words, then starts a coroutine that scales and fades them and tells the state at
 * the end. preShotMessage has to be filled in before the screen shows, since show reads it.
 */
#include "game/flow/modes/GameStateScreens.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/table/modes/GameStateManager.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

void BaseGameStateUI::describe(TypeDescription<BaseGameStateUI>& type) { type.name("BaseGameStateUI").base<UIView>(); }

BaseGameStateUI& BaseGameStateUI::load(const GameModeState& state, const char* templatePath) {
    const auto source = resources().load<Template>(templatePath);
    // The template is checked before anything is made from it, so a wrong one leaves no stray
    // object below the state.
    if (!source || !source->root().getComponent<BaseGameStateUI>())
        throw Exception(std::string(templatePath) + " is no screen of a state");
    return *instantiate(source->root(), &state.objectData->object())->getComponent<BaseGameStateUI>();
}

void BaseGameStateUI::onViewWake() {
    autoShowHide = false;
    animator = getComponent<Animator>();
}

void BaseGameStateUI::enterState(GameModeState& state) {
    gameState = &state;
    ++entries;
    pendingEnterState = loadState() != LoadState::DONE_LOADING;
    if (!pendingEnterState) showState();
}

void BaseGameStateUI::afterLoad() {
    UIView::afterLoad();
    // exitState clears the flag, so the screen of a state that was left during loading goes off
    // here instead of showing.
    std::exchange(pendingEnterState, false) ? showState() : setOn(false);
}

void BaseGameStateUI::showState() {
    const ViewPromise shown;
    shown.done(*this, [this] { didShow(); });
    setOn(true);
    onEnterState();
    show(shown);
}

void BaseGameStateUI::exitState() {
    pendingEnterState = false;
    const ViewPromise hidden;
    hidden.done(*this, [this, entry = entries] {
        // The state may be entered again while the screen still hides. Left in entry 1 and entered
        // again, entries is 2 when the old hide ends; 1 == 2 fails, and the new showing stays on.
        if (entry == entries) setOn(false);
    });
    // This goes before hide: PreAimStateUI kills its tweens here, and in the other order would
    // kill those of the hide too.
    onExitState();
    hide(hidden);
}

void BaseGameStateUI::setOn(bool isOn) { animator ? animator->setBool("on", isOn) : object().setActive(isOn); }

// ---- the message ----

namespace {

constexpr float smallScale = 0.7f, largeScale = 1.2f, fadeTime = 0.2f;

void setAlpha(Text& text, float alpha) {
    Color color = text.color();
    color.a = alpha;
    text.setColor(color);
}

}  // namespace

using Type = PreShotMessage::MessageType;

void PreAimStateUI::describe(TypeDescription<PreAimStateUI>& type) {
    type.name("PreAimStateUI")
        .base<BaseGameStateUI>()
        .field("preAimMessage", &PreAimStateUI::preAimMessage, required)
        .field("tieBreakerMessage", &PreAimStateUI::tieBreakerMessage, required)
        .field("goAudio", &PreAimStateUI::goAudio)
        .field("timerExpiredAudio", &PreAimStateUI::timerExpiredAudio)
        .field("shotTextAudio", &PreAimStateUI::shotTextAudio);
}

void PreAimStateUI::onViewWake() {
    BaseGameStateUI::onViewWake();
    textField = preAimMessage;
    textField->transform().setLocalScale({smallScale, smallScale, 1});
    setAlpha(*tieBreakerMessage, 0);
}

void PreAimStateUI::show(ViewPromise showPromise) {
    // Ends what is left of an earlier message. After chooseWords it would also kill the new fade
    // of the tie-breaker text.
    killTweensOf(*this);
    preAimMessage->object().setActive(false);
    textField = preShotMessage.externalMessageField ? preShotMessage.externalMessageField : preAimMessage;
    chooseWords();
    textField->object().setActive(preShotMessage.hasMessage());
    // Without a message the state is told at once, as no coroutine runs that could do so later.
    preShotMessage.hasMessage() ? playMessage().forget() : reportDone();
    UIView::show(std::move(showPromise));
}

void PreAimStateUI::chooseWords() {
    if (preShotMessage.messageType == Type::closestToPin) {
        preShotMessage.message = "CLOSEST TO PIN WINS THE MATCH";
        preAimMessage->setFontSize(80);
        fade(*tieBreakerMessage, 1, 0.1f);
    } else if (preShotMessage.messageType == Type::readySetGo) {
        // This makes hasMessage true; the words that appear are the two localized ones in
        // playMessage.
        preShotMessage.message = "Ready Set Go";
        preAimMessage->setFontSize(128);
    }
}

Task<> PreAimStateUI::playMessage() {
    const PreShotMessage message = preShotMessage;
    setAlpha(*textField, 0);
    if (message.messageType == Type::readySetGo) {
        for (const bool isGo : {false, true}) {
            co_await showMessage(localized(isGo ? "gameplay.rsg-go-imperative" : "gameplay.rsg-ready"),
                                 isGo ? goAudio : nullptr);
            // With a holdTime of 3, each word takes twice 0.3 s to scale in and is held for 3 / 2
            // - 0.6 = 0.9 s, so it stands for 1.5 s before its hide of 0.3 s.
            co_await hold(message.holdTime / 2 - 2 * SHOW_HIDE_MESSAGE_LENGTH);
            co_await hideMessage();
        }
    } else {
        co_await showMessage(message.message, message.messageType == Type::timesUp ? timerExpiredAudio : shotTextAudio);
        if (message.holdTime > 0) {
            co_await hold(message.holdTime);
            co_await hideMessage();
        }
    }
    preShotMessage.reset();
    reportDone();
}

Task<> PreAimStateUI::showMessage(std::string words, Ref<AnimationAudioPlayer> sound) {
    if (sound) sound->playClip();
    textField->setText(std::move(words));
    fade(*textField, 1, fadeTime);
    co_await scaleTo(largeScale);
    co_await scaleTo(1);
}

Task<> PreAimStateUI::hideMessage() {
    // The fade waits 0.3 - 0.2 = 0.1 s, so that it ends together with the shrinking, whose task is
    // the one returned.
    for (Text* const text : {textField.get(), tieBreakerMessage.get()})
        fade(*text, 0, fadeTime, SHOW_HIDE_MESSAGE_LENGTH - fadeTime);
    return scaleTo(smallScale);
}

// Every step is a tween of the screen's own, so that killing those ends the whole message.
Task<> PreAimStateUI::hold(float seconds) {
    co_await delayedCall(*this, std::max(seconds, 0.f), [] {}).finished();
}

Task<> PreAimStateUI::scaleTo(float scale) {
    co_await tween(textField->transform(), &Transform::localScale, &Transform::setLocalScale, {scale, scale, 1},
                   SHOW_HIDE_MESSAGE_LENGTH, {.ease = Ease::OutCubic, .alsoOwnedBy = this})
        .finished();
}

void PreAimStateUI::fade(Text& text, float alpha, float seconds, float delay) {
    tween(text, [](Text& faded) { return faded.color().a; }, setAlpha, alpha, seconds,
          {.delay = delay, .alsoOwnedBy = this});
}

void PreAimStateUI::reportDone() {
    // A state without IStateUIDone, such as MatchCompleteState, gives null here and is not told.
    if (auto* const state = dynamic_cast<IStateUIDone*>(gameState.get())) state->uiDone();
}

void PreAimStateUI::onExitState() {
    killTweensOf(*this);
    // A borrowed field is left opaque, active and at full scale for its own screen. The hide that
    // follows then works on preAimMessage.
    if (textField && textField != preAimMessage) {
        setAlpha(*textField, 1);
        textField->object().setActive(true);
        textField->transform().setLocalScale({1, 1, 1});
    }
    textField = preAimMessage;
}

void PreAimStateUI::hide(ViewPromise hidePromise) {
    hideMessage().toPromise().done(*this, [this, hidePromise] { UIView::hide(hidePromise); });
}
