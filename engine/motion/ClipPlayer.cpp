/*
 * Plays several clips at once on one object, each through a record of its own in `known`. `find`
 * makes the record on first use, `play` starts its ClipRun, and `animate` steps the runs that play
 * and keeps ClipState and run at the same time. Records are not taken out again, so a speed
 * outlasts a stop and references from `state` stay good.
 */
#include "engine/motion/ClipPlayer.h"

#include <algorithm>

#include "engine/motion/ClipRun.h"
#include "engine/types/TypeDescription.h"

void ClipPlayer::describe(TypeDescription<ClipPlayer>& type) {
    type.name("ClipPlayer")
        .base<Component>()
        .field("clip", &ClipPlayer::clip)
        .field("clips", &ClipPlayer::clips)
        .field("playOnEnable", &ClipPlayer::playOnEnable)
        .field("time", &ClipPlayer::time)
        .operation("play", takingNothing(&ClipPlayer::play))
        .operation("play", taking<std::string>(&ClipPlayer::play))
        .operation("playOnly", &ClipPlayer::playOnly)
        .operation("stop", takingNothing(&ClipPlayer::stop));
}

struct ClipPlayer::Playing {
    std::shared_ptr<const AnimationClip> clip;
    ClipState state;
    std::optional<ClipRun> run;
    bool isPlaying = false;

    // Stopping the run makes a step that is under way break off. The run is kept for the next
    // play, as are length and speed.
    void end() {
        isPlaying = false;
        state.time = 0;
        if (run) run->stop();
    }
};

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

ClipPlayer::Playing* ClipPlayer::find(const std::string& name) {
    std::shared_ptr<const AnimationClip> wanted;
    if (clip && clip->name == name) wanted = clip;
    // The first match wins, `clip` before `clips`; empty entries are skipped.
    for (const auto& other : clips)
        if (!wanted && other && other->name == name) wanted = other;
    if (!wanted) return nullptr;
    for (const auto& playing : known)
        if (playing->clip == wanted) return playing.get();
    known.push_back(std::make_shared<Playing>(Playing{wanted, {0, wanted->seconds(), 1}, {}, false}));
    return known.back().get();
}

void ClipPlayer::play(const std::string& name) {
    Playing* const chosen = find(name);
    if (!chosen || !isActiveAndEnabled() || chosen->isPlaying) return;
    if (!chosen->run || chosen->run->isOutdated()) chosen->run.emplace(chosen->clip, object());
    // With speed -1, length 2 and time 0 this begins at 2; a time set to 1.5 is kept.
    if (chosen->state.speed < 0 && chosen->state.time <= 0) chosen->state.time = chosen->state.length;
    chosen->run->start(toTicks(chosen->state.time));
    chosen->isPlaying = true;
}

void ClipPlayer::playOnly(const std::string& name) {
    const Playing* const chosen = find(name);
    // For an unknown name `chosen` is null, so everything ends and nothing starts.
    for (const auto& playing : known)
        if (playing.get() != chosen) playing->end();
    play(name);
}

void ClipPlayer::stop() {
    for (const auto& playing : known) playing->end();
}

void ClipPlayer::stop(const std::string& name) {
    if (Playing* const playing = find(name)) playing->end();
}

bool ClipPlayer::isPlaying() const {
    return std::ranges::any_of(known, [](const auto& playing) { return playing->isPlaying; });
}

bool ClipPlayer::isPlaying(const std::string& name) const {
    return std::ranges::any_of(
        known, [&name](const auto& playing) { return playing->isPlaying && playing->clip->name == name; });
}

ClipState& ClipPlayer::state(const std::string& name) {
    if (Playing* const playing = find(name)) return playing->state;
    // Reset at each such call, so what was written to it before is lost.
    return none = {};
}

void ClipPlayer::animate(float deltaTime) {
    // A copy, because a call made during a step may play another clip and so make `known` grow.
    for (const auto& playing : std::vector(known)) {
        if (!playing->isPlaying) continue;
        ClipRun& run = *playing->run;
        // Comparing floats exactly works because the time was last stored through the same
        // conversion.
        if (playing->state.time != toSeconds(run.time())) run.start(toTicks(playing->state.time));  // it was set
        const float before = playing->state.time;
        run.step(toTicks(deltaTime), playing->state.speed, true);
        if (!playing->isPlaying) continue;  // one of its calls stopped it
        // If a call has set the time meanwhile, that value stays and the next `animate` starts
        // from it.
        if (playing->state.time == before) playing->state.time = toSeconds(run.time());
        if (run.hasEnded()) playing->end();
    }
}

void ClipPlayer::onEnabled() {
    AnimatedComponent::onEnabled();
    if (playOnEnable) play();
}

void ClipPlayer::onDisabled() {
    AnimatedComponent::onDisabled();
    stop();
}

void ClipPlayer::onTemplateLoaded() {
    std::vector<std::shared_ptr<const AnimationClip>> all(clips.begin(), clips.end());
    all.push_back(clip);
    // `check` reads through each pointer, so empty ones must go first.
    std::erase(all, nullptr);
    ClipRun::check(all, object());
}
