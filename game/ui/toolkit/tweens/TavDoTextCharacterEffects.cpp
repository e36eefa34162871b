/*
 * Keeps one pose for each character of a text and lets tweens change those poses instead of the
 * text. `TweenOn` first rebuilds the poses with the start values of the active effects, `TweenOff`
 * goes on from the poses as they stand, and both fill one sequence through a `Timeline` for each
 * visible character. `onLate` carries the poses over to the text by way of `showPoses`, which
 * rebuilds the mesh when something differs. Poses and characters are matched by index, so
 * `GetFreshTextInfo` has to size the poses before a sequence is built.
 */
#include "game/ui/toolkit/tweens/TavDoTextCharacterEffects.h"

#include "engine/canvas/Text.h"
#include "engine/math/Numbers.h"
#include "engine/motion/Sequence.h"
#include "engine/types/TypeDescription.h"

CharacterEffect::CharacterEffect(Vec3 value) : value(value) {
    // Set here over the timing of the base, so an effect that a template merely switches on runs
    // for half a second at an even pace.
    duration = 0.5f;
    easeMethod = Ease::Linear;
}

void CharacterEffect::describe(TypeDescription<CharacterEffect>& type) {
    type.base<TavTweenTiming>()
        .field("active", &CharacterEffect::active)
        .field("ignoreDelayBetweenCharacters", &CharacterEffect::ignoreDelayBetweenCharacters)
        .field("value", &CharacterEffect::value)
        .field("color", &CharacterEffect::color)
        .field("loops", &CharacterEffect::loops)
        .field("loopType", &CharacterEffect::loopType)
        .field("punchVibrato", &CharacterEffect::punchVibrato)
        .field("punchElasticity", &CharacterEffect::punchElasticity);
}

void CharacterEffects::describe(TypeDescription<CharacterEffects>& type) {
    type.field("startDelay", &CharacterEffects::startDelay)
        .field("delayBetweenCharacters", &CharacterEffects::delayBetweenCharacters)
        .field("fade", &CharacterEffects::fade)
        .field("color", &CharacterEffects::color)
        .field("scale", &CharacterEffects::scale)
        .field("scalePunch", &CharacterEffects::scalePunch)
        .field("offset", &CharacterEffects::offset)
        .field("offsetPunch", &CharacterEffects::offsetPunch)
        .field("rotation", &CharacterEffects::rotation)
        .field("rotationPunch", &CharacterEffects::rotationPunch);
}

// `poses` and `isPrepared` are left out, since they are built from the text at run time.
void TavDoTextCharacterEffects::describe(TypeDescription<TavDoTextCharacterEffects>& type) {
    type.name("TavDoTextCharacterEffects")
        .base<TavTweenComponent>()
        .field("onEffects", &TavDoTextCharacterEffects::onEffects)
        .field("offEffects", &TavDoTextCharacterEffects::offEffects)
        .field("textComponent", &TavDoTextCharacterEffects::textComponent)
        .field("onFadeONBegin", &TavDoTextCharacterEffects::onFadeONBegin)
        .field("onFadeONComplete", &TavDoTextCharacterEffects::onFadeONComplete)
        .field("onColorONBegin", &TavDoTextCharacterEffects::onColorONBegin)
        .field("onColorONComplete", &TavDoTextCharacterEffects::onColorONComplete)
        .field("onScaleONBegin", &TavDoTextCharacterEffects::onScaleONBegin)
        .field("onScaleONComplete", &TavDoTextCharacterEffects::onScaleONComplete)
        .field("onOffsetONBegin", &TavDoTextCharacterEffects::onOffsetONBegin)
        .field("onOffsetONComplete", &TavDoTextCharacterEffects::onOffsetONComplete)
        .field("onRotationONBegin", &TavDoTextCharacterEffects::onRotationONBegin)
        .field("onRotationONComplete", &TavDoTextCharacterEffects::onRotationONComplete)
        .field("onFadeOFFBegin", &TavDoTextCharacterEffects::onFadeOFFBegin)
        .field("onFadeOFFComplete", &TavDoTextCharacterEffects::onFadeOFFComplete)
        .field("onColorOFFBegin", &TavDoTextCharacterEffects::onColorOFFBegin)
        .field("onColorOFFComplete", &TavDoTextCharacterEffects::onColorOFFComplete)
        .field("onScaleOFFBegin", &TavDoTextCharacterEffects::onScaleOFFBegin)
        .field("onScaleOFFComplete", &TavDoTextCharacterEffects::onScaleOFFComplete)
        .field("onOffsetOFFBegin", &TavDoTextCharacterEffects::onOffsetOFFBegin)
        .field("onOffsetOFFComplete", &TavDoTextCharacterEffects::onOffsetOFFComplete)
        .field("onRotationOFFBegin", &TavDoTextCharacterEffects::onRotationOFFBegin)
        .field("onRotationOFFComplete", &TavDoTextCharacterEffects::onRotationOFFComplete);
}

// Puts the effects of one character into the sequence of a way.
class TavDoTextCharacterEffects::Timeline {
public:
    TavDoTextCharacterEffects& member;
    Sequence& sequence;
    bool on;
    int index;
    // The wait that has added up over the characters before this one, in the same unit as the
    // delays.
    float stagger;

    // Leads one part of the pose from whatever it holds to `to`. `wait` moves the tween back
    // further; the fade of the OFF way uses it to let the colour finish.
    template<class Value>
    void lead(const CharacterEffect& effect, Value Pose::* part, Value to, Event<Vec2>& begin, Event<Vec2>& complete,
              float wait = 0) const {
        if (!effect.active) return;
        const float start = startOf(effect) + wait;
        // Only the ON way passes the effect's loops on; on the OFF way the tween runs once, so
        // that it can end at its value.
        sequence.insert(start, tween(member, getter(part), setter(part), to, effect.duration, optionsOf(effect, on)));
        // On the ON way only the fade's events come together when its characters do.
        const float told = on && &effect != &member.onEffects.fade ? effect.startDelay + stagger : start;
        // With a start delay of 0.2, a stagger of 0.3 and the character delay ignored, a scale on
        // the ON way starts at 0.2 but tells its begin at 0.5. The fade is recognised by its
        // address, so `effect` must be the member's own field and not a copy.
        tell(begin, told);
        tell(complete, told + effect.duration);
    }
    // Swings a part of the pose and raises no events. Unlike `lead`, it takes the effect's loops
    // on both ways.
    void bounce(const CharacterEffect& effect, Vec3 Pose::* part, Vec3 strength) const {
        if (!effect.active) return;
        sequence.insert(startOf(effect), punch(member, getter(part), setter(part), strength, effect.duration,
                                               {effect.punchVibrato, effect.punchElasticity}, optionsOf(effect, true)));
    }

private:
    float startOf(const CharacterEffect& effect) const {
        // With a start delay of 0.2, the third visible character at a stagger of 0.2 starts at
        // 0.4, or at 0.2 if the effect ignores the delay between characters.
        return effect.startDelay + (effect.ignoreDelayBetweenCharacters ? 0 : stagger);
    }
    static TweenOptions optionsOf(const CharacterEffect& effect, bool loops) {
        // Every negative count becomes -1, so -5 loops like -1, while 0 and above pass unchanged.
        return {.ease = effect.easing(), .loops = loops ? std::max(effect.loops, -1) : 1, .loopType = effect.loopType};
    }
    template<class Value>
    std::function<Value()> getter(Value Pose::* part) const {
        // The lambda outlives this `Timeline`, so it copies the index and refers to the member's
        // vector. It looks the pose up at each call, because a pointer to the pose itself would
        // dangle once `assign` moves the storage.
        return [&poses = member.poses, index = index, part] { return poses[index].*part; };
    }
    template<class Value>
    std::function<void(const Value&)> setter(Value Pose::* part) const {
        return [&poses = member.poses, index = index, part](const Value& value) { poses[index].*part = value; };
    }
    void tell(Event<Vec2>& event, float time) const {
        // Listeners are looked for while the sequence is built. One that is added later hears
        // nothing until the next `TweenOn` or `TweenOff`.
        if (!event.hasListeners()) return;
        sequence.insertCallback(
            time, [&member = member, index = index, &event] { member.DoCharacterLocationEvent(index, event); });
    }
};

void TavDoTextCharacterEffects::CheckReferences() {
    if (!textComponent) textComponent = getComponent<Text>();
}

void TavDoTextCharacterEffects::onFirstFrame() {
    // If a tween or `SetOn` has prepared the poses before the first frame, hiding the text now
    // would undo it.
    if (!isPrepared) SetOff();
}

void TavDoTextCharacterEffects::GetFreshTextInfo() {
    CheckReferences();
    isPrepared = true;
    // One plain pose for each character, invisible ones included, so that indices agree with the
    // text's. Alpha and scale keep their defaults of 1, and the colour is the text's at this
    // moment.
    poses.assign(textComponent->characters().size(), {.color = textComponent->color(), .offset = {}, .rotation = {}});
}

Vec3 TavDoTextCharacterEffects::spread(Vec3 offset, int index) const {
    // Five characters with an x of 10 get -20, -10, 0, 10 and 20; with four, the first gets -15.
    // The y is the same for all and z is dropped. The callers loop over `poses`, so the size is at
    // least 1 here.
    return {(static_cast<float>(index) - static_cast<float>(poses.size() - 1) / 2) * offset.x, offset.y, 0};
}

void TavDoTextCharacterEffects::PrepareForTweenOn() {
    GetFreshTextInfo();
    for (int i = 0; i < std::ssize(poses); ++i) {
        // Parts whose effect is off keep the plain value, so only active effects can hide or move
        // a character before its turn.
        if (onEffects.fade.active) poses[i].alpha = 0;
        if (onEffects.color.active) poses[i].color = onEffects.color.color;
        if (onEffects.scale.active) poses[i].scale = onEffects.scale.value;
        if (onEffects.offset.active) poses[i].offset = spread(onEffects.offset.value, i);
        if (onEffects.rotation.active) poses[i].rotation.z = deltaAngle(0, onEffects.rotation.value.z);
    }
    // Shown at once, so that characters that still wait for their turn already stand at their
    // start values.
    showPoses();
}

void TavDoTextCharacterEffects::SetOff() {
    // Tweens that still run would write over the poses that are set next.
    KillTweens();
    PrepareForTweenOn();
}

void TavDoTextCharacterEffects::SetOn() {
    KillTweens();
    GetFreshTextInfo();
    textComponent->setEnabled(true);
    showPoses();
}

void TavDoTextCharacterEffects::TweenOn() {
    TavTweenComponent::TweenOn();
    PrepareForTweenOn();
    const CharacterEffects& e = onEffects;
    Sequence sequence(*this, onOptions({}));
    float stagger = 0;
    for (int i = 0; i < std::ssize(poses); ++i) {
        // Invisible characters cost no time: in "A B" with a delay of 0.1, A starts at 0 and B at
        // 0.1. Their index still counts for `spread`.
        if (!textComponent->characters()[i].visible) continue;
        if (i > 0) stagger += e.delayBetweenCharacters;
        const Timeline line{*this, sequence, true, i, stagger};
        line.lead(e.fade, &Pose::alpha, 1.f, onFadeONBegin, onFadeONComplete);
        line.lead(e.color, &Pose::color, textComponent->color(), onColorONBegin, onColorONComplete);
        line.lead(e.scale, &Pose::scale, Vec3::one(), onScaleONBegin, onScaleONComplete);
        line.bounce(e.scalePunch, &Pose::scale, e.scalePunch.value);
        line.lead(e.offset, &Pose::offset, Vec3(), onOffsetONBegin, onOffsetONComplete);
        line.bounce(e.offsetPunch, &Pose::offset, spread(e.offsetPunch.value, i));
        line.lead(e.rotation, &Pose::rotation, Vec3(), onRotationONBegin, onRotationONComplete);
        line.bounce(e.rotationPunch, &Pose::rotation, e.rotationPunch.value);
    }
    // The delay goes in front last, when all tweens and callbacks have been inserted at times that
    // count from 0.
    tweens.push_back(sequence.prependInterval(e.startDelay));
}

void TavDoTextCharacterEffects::TweenOff() {
    TavTweenComponent::TweenOff();
    CheckReferences();
    // The poses are kept while the count agrees, so hiding a half-shown text goes on from where
    // each character is. Otherwise it starts from plain poses.
    if (poses.size() != textComponent->characters().size()) GetFreshTextInfo();
    const CharacterEffects& e = offEffects;
    Sequence sequence(*this, offOptions({}));
    float stagger = 0;
    for (int i = 0; i < std::ssize(poses); ++i) {
        if (!textComponent->characters()[i].visible) continue;
        // The delay is added before the first use, so unlike on the ON way even the first
        // character waits: with 0.1 the visible ones start at 0.1, 0.2 and so on.
        const Timeline line{*this, sequence, false, i, stagger += e.delayBetweenCharacters};
        // With an active colour of 0.5 seconds, the fade and its events come 0.5 later than their
        // own delays say, so the new colour can be seen before it fades.
        line.lead(e.fade, &Pose::alpha, 0.f, onFadeOFFBegin, onFadeOFFComplete, e.color.active ? e.color.duration : 0);
        line.lead(e.color, &Pose::color, e.color.color, onColorOFFBegin, onColorOFFComplete);
        line.lead(e.scale, &Pose::scale, e.scale.value, onScaleOFFBegin, onScaleOFFComplete);
        line.bounce(e.scalePunch, &Pose::scale, e.scalePunch.value);
        line.lead(e.offset, &Pose::offset, spread(e.offset.value, i), onOffsetOFFBegin, onOffsetOFFComplete);
        // Only the sideways part of the punch is used on this way; the ON way takes y as well.
        line.bounce(e.offsetPunch, &Pose::offset, spread({e.offsetPunch.value.x, 0, 0}, i));
        line.lead(e.rotation, &Pose::rotation, {0, 0, deltaAngle(0, e.rotation.value.z)}, onRotationOFFBegin,
                  onRotationOFFComplete);
        line.bounce(e.rotationPunch, &Pose::rotation, e.rotationPunch.value);
    }
    tweens.push_back(sequence.prependInterval(e.startDelay));
}

void TavDoTextCharacterEffects::onLate() {
    if (textComponent) showPoses();
}

void TavDoTextCharacterEffects::showPoses() {
    const auto characters = textComponent->characters();
    const Color own = textComponent->color();
    // Finds the factor that turns the text's colour into the wanted one: 0.4 wanted of 0.8 gives
    // 0.5. A channel at 0 can't be scaled to anything else, so it gets 1 instead of a division by
    // zero.
    const auto share = [](float wanted, float of) { return wanted == of || of <= 0 ? 1 : wanted / of; };
    // Without a colour effect on either way the characters' colours are left alone, so they follow
    // later changes of the text's own colour.
    const bool isColored = onEffects.color.active || offEffects.color.active;
    bool changed = false;
    // `|=` doesn't short-circuit, so each value is written even after a change has been found.
    const auto set = [&](auto& value, auto to) { changed |= std::exchange(value, to) != to; };
    // The text may have become longer or shorter since the poses were made; only the characters
    // that have both are touched.
    for (std::size_t i = 0; i < std::min(characters.size(), poses.size()); ++i) {
        // The text's characters take less than a pose holds: one scale, which is the pose's y, the
        // offset without z, and the rotation about z.
        const Pose& pose = poses[i];
        set(characters[i].alpha, pose.alpha);
        set(characters[i].scale, pose.scale.y);
        set(characters[i].offset, xy(pose.offset));
        set(characters[i].rotation, pose.rotation.z);
        if (isColored)  // a character's colour multiplies the text's
            set(characters[i].color, Color{share(pose.color.r, own.r), share(pose.color.g, own.g),
                                           share(pose.color.b, own.b), share(pose.color.a, own.a)});
    }
    if (changed) textComponent->rebuildMesh();
}

void TavDoTextCharacterEffects::DoCharacterLocationEvent(int index, Event<Vec2>& event) {
    const auto characters = textComponent->characters();
    // By the time a callback runs, the text may have fewer characters than when the sequence was
    // built; then the event is dropped. Corners at (0, 0) and (10, 20) give (5, 10).
    if (index < std::ssize(characters)) event.raise((characters[index].bottomLeft + characters[index].topRight) / 2);
}
