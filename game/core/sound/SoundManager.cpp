/*
 * Plays music and ambience on a looping channel each, and effects on a pool made in onWake. A
 * track's wanted clip is the goal: play, stop and setMuted cut short the running fade and start
 * another routine towards it. Effects pass through takeFreeChannel and start, and endSfx lets
 * their channels go. Volumes follow from the stored switches together with temporary muting or
 * sfxVolumeState, so a switch has to be stored before volumes are applied.
 */
#include "game/core/sound/SoundManager.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/AudioFader.h"

namespace {

constexpr float trackOnVolumeLevel = 0.3f;
constexpr const char* KEY_SFX_SETTING = "sfxSetting";

// The key that counts until setUserId has been called.
std::string basicKey(const char* keyName) { return std::string("common.") + keyName; }

bool is3DSource(const AudioSource& source) { return source.spatialBlend() > 0; }

// Roll-off, distances and position keep what the last template set.
void restoreDefaultAudioSourceSettings(AudioSource& source) {
    source.setPitch(1);
    source.setSpatialBlend(0);
}

void replicateAudioSourceSettings(AudioSource& target, const AudioSource& model) {
    target.setPitch(model.pitch());
    target.setSpatialBlend(model.spatialBlend());
    target.setRollOff(model.rollOff());
    target.setMinDistance(model.minDistance());
    target.setMaxDistance(model.maxDistance());
    target.transform().setPosition(model.transform().position());
}

}  // namespace

void SoundManager::describe(TypeDescription<SoundManager>& type) {
    type.name("SoundManager")
        .base<Component>()
        .field("numberOfSFXSources", &SoundManager::numberOfSFXSources)
        .field("sfxOnVolumeLevelWhenDucked", &SoundManager::sfxOnVolumeLevelWhenDucked)
        .field("loopingSfxOnVolumeLevelWhenDucked", &SoundManager::loopingSfxOnVolumeLevelWhenDucked)
        .field("sfxOnVolumeLevelWhenMuted", &SoundManager::sfxOnVolumeLevelWhenMuted);
}

void SoundManager::onWake() {
    ComponentSingleton::onWake();
    ambient.source = makeChannel("Ambient");
    music.source = makeChannel("Music");
    // With the default of 10, an effect asked for while ten others play gets no channel, and the
    // caller gets null.
    for (int i = 0; i < numberOfSFXSources; ++i) sfxSources.push_back(makeChannel("Effect"));
    // Comes last, since it sets volumes on the sources of both tracks and on the pool.
    applyAudioPreferences();
}

// Each channel is an object of its own, so giving one effect a position moves no other.
Ref<AudioSource> SoundManager::makeChannel(const char* name) {
    return &createObject(name, &object())->addComponent<AudioSource>();
}

// ---- the switches ----

std::string SoundManager::getPreferenceUserKey(const char* keyName) const {
    // For the user 42 this gives 42.musicSetting, and without a user common.musicSetting.
    return userId ? *userId + '.' + keyName : basicKey(keyName);
}

bool SoundManager::isOn(const char* keyName) const {
    // A switch that was never stored reads as 1, so it is on.
    return preferences().getInt(getPreferenceUserKey(keyName), 1) == 1;
}

bool SoundManager::isSfxOn() const { return isOn(KEY_SFX_SETTING); }

void SoundManager::store(const char* keyName, bool on) const {
    preferences().setInt(getPreferenceUserKey(keyName), on);
    // The copy under the common key is what applies at the next start, until the user is known.
    preferences().setInt(basicKey(keyName), on);
    preferences().save();
}

void SoundManager::setUserId(const std::string& id) {
    // The first call counts as a change too, since an empty optional differs from every string.
    if (std::exchange(userId, id) != id) applyAudioPreferences();
}

void SoundManager::applyAudioPreferences() {
    applyVolume(music);
    applyVolume(ambient);
    setSfxVolumeState(sfxVolumeState);
    if (!userId) return;
    // From here on isOn reads the user's own keys, so a user without stored switches sets the
    // common ones to 1.
    for (const char* const keyName : {music.keyName, ambient.keyName, KEY_SFX_SETTING})
        preferences().setInt(basicKey(keyName), isOn(keyName));
}

void SoundManager::setState(Track& track, bool on) {
    // Otherwise a track switched on while temporarily muted would stay at volume 0.
    track.isTemporarilyMuted = false;
    store(track.keyName, on);
    applyVolume(track);
}

void SoundManager::setSfxState(bool on) {
    store(KEY_SFX_SETTING, on);
    // Ends ducking and muting too, so effects that are switched on play at full level.
    setSfxVolumeState(SfxVolumeState::Normal);
}

void SoundManager::resetUserSettings() {
    if (!userId) return;
    for (const char* const keyName : {music.keyName, ambient.keyName, KEY_SFX_SETTING}) {
        // A deleted key reads as on, which puts the switches back to their default.
        preferences().deleteKey(getPreferenceUserKey(keyName));
        preferences().deleteKey(basicKey(keyName));
    }
    preferences().save();
}

// ---- music and ambience ----

float SoundManager::volumeOf(const Track& track) const {
    return isOn(track.keyName) && !track.isTemporarilyMuted ? trackOnVolumeLevel : 0;
}

// A running fade would undo it, so that is cut short.
void SoundManager::applyVolume(Track& track) {
    stopRoutine(track.fade);
    // The fade cut short may have been half way between two clips; a change without fading
    // completes it at once.
    if (track.source->clip() != track.wanted) track.fade = startRoutine(change(&track, 0));
    track.source->setVolume(volumeOf(track));
}

// Leaves the stored switch alone. When that is off, unmuting aims at a volume of 0 and FadeUp has
// nothing to raise.
void SoundManager::setMuted(Track& track, bool muted) {
    if (std::exchange(track.isTemporarilyMuted, muted) == muted) return;
    stopRoutine(track.fade);
    // A change of clips was under way: it starts again, and takes the new volume when it gets to
    // the wanted clip.
    if (track.source->clip() != track.wanted)
        track.fade = startRoutine(change(&track, DEFAULT_FADE_TIME));
    else if (muted)
        track.fade = startRoutine(AudioFader::FadeDown(track.source, DEFAULT_FADE_TIME, 0));
    else
        track.fade = startRoutine(AudioFader::FadeUp(track.source, DEFAULT_FADE_TIME, volumeOf(track)));
}

void SoundManager::play(Track& track, const Clip& clip, float fadeTime) {
    // A clip that is already wanted may be started again once its source has stopped.
    if (!clip || (clip == track.wanted && track.source->isPlaying())) return;
    track.wanted = clip;
    stopRoutine(track.fade);
    track.fade = startRoutine(change(&track, fadeTime));
}

void SoundManager::stop(Track& track, float fadeTime) {
    track.wanted = nullptr;
    stopRoutine(track.fade);
    track.fade = startRoutine(change(&track, fadeTime));
}

Routine SoundManager::change(Track* track, float fadeTime) {
    AudioSource& source = *track->source;
    if (fadeTime > 0 && source.isPlaying()) co_yield AudioFader::FadeOut(&source, fadeTime, true);
    source.stop();
    // Read only after the old clip has faded out. After stop it is null, and with a fade time
    // FadeIn then returns without playing.
    source.setClip(track->wanted);
    source.setLoop(true);
    // Counts when there is no fade; FadeIn begins at 0 whatever is set here.
    source.setVolume(volumeOf(*track));
    if (fadeTime > 0)
        co_yield AudioFader::FadeIn(&source, fadeTime, volumeOf(*track));
    else
        source.play();
}

// ---- effects ----

std::vector<AudioSource*> SoundManager::effectChannels() const {
    std::vector<AudioSource*> channels;
    // A looping channel of the pool comes up twice, once from each list; a source of the caller's
    // own only from the first.
    for (const auto* const list : {&loopingSfxSources, &sfxSources})
        for (const Ref<AudioSource>& source : *list)
            if (source) channels.push_back(source.get());
    return channels;
}

AudioSource* SoundManager::takeFreeChannel(const AudioSource* templateSource) {
    const auto free = std::ranges::find_if(sfxSources, [](const auto& source) { return !source->isPlaying(); });
    if (free == sfxSources.end()) return nullptr;
    AudioSource& source = **free;
    killTweensOf(source);  // of a sound that ended before it had faded out
    // The channel may still be listed for an earlier loop; left there, stopAllLoopingSfx would end
    // the new sound as well.
    std::erase(loopingSfxSources, *free);
    templateSource ? replicateAudioSourceSettings(source, *templateSource) : restoreDefaultAudioSourceSettings(source);
    return &source;
}

// Equal sounds that begin in one frame would only add up to a bang.
AudioSource* SoundManager::begunInThisFrame(const Clip& clip, float volume) {
    // The first effect of a new frame empties the list; later ones in that frame find it as it is.
    if (std::exchange(frameOfLastSfx, gameClock().frameCount()) != gameClock().frameCount()) begunSfx.clear();
    for (const Ref<AudioSource>& source : begunSfx) {
        if (!source || source->clip() != clip || !source->isPlaying()) continue;
        // Only clips are compared, not places. The second request shares the channel of the first,
        // and of 0.4 and 0.7 the louder 0.7 stays.
        source->setVolume(std::max(source->volume(), volume));
        return source.get();
    }
    return nullptr;
}

AudioSource* SoundManager::start(AudioSource* source, const Clip& clip, float fadeTime, float baseVolume, bool loops) {
    if (!source || !clip) return nullptr;
    // While ducked at the default 0.2, an effect with a baseVolume of 0.5 starts at 0.1.
    const float volume = getSfxVolumeBasedOnState() * baseVolume;
    if (!loops) {
        if (AudioSource* const same = begunInThisFrame(clip, volume)) return same;
        begunSfx.emplace_back(source);
    }
    source->setEnabled(true);
    source->setClip(clip);
    source->setLoop(loops);
    source->setVolume(volume);
    // The fade time counts for loops only; effects that play once start at their volume.
    if (loops && fadeTime > 0)
        startRoutine(AudioFader::FadeIn(source, fadeTime, volume));
    else
        source->play();
    if (loops) loopingSfxSources.emplace_back(source);
    return source;
}

AudioSource* SoundManager::playSfx(const Clip& clip, float fadeTime, float baseVolume) {
    return start(takeFreeChannel(nullptr), clip, fadeTime, baseVolume, false);
}

AudioSource* SoundManager::playSfx(const AudioSource& templateSource, float fadeTime, float baseVolume) {
    // A template without spatial blend gives only its clip; pitch and blend are the defaults.
    const AudioSource* const place = is3DSource(templateSource) ? &templateSource : nullptr;
    return start(takeFreeChannel(place), templateSource.clip(), fadeTime, baseVolume, false);
}

bool SoundManager::isLooping(const Clip& clip) const {
    return std::ranges::any_of(
        loopingSfxSources, [&](const auto& source) { return source && source->clip() == clip && source->isPlaying(); });
}

AudioSource* SoundManager::loopSfx(const Clip& clip, float fadeTime, float baseVolume, AudioSource* source) {
    // Null can thus also mean that the clip loops already; the channel it runs on isn't touched.
    if (isLooping(clip)) return nullptr;
    return start(source ? source : takeFreeChannel(nullptr), clip, fadeTime, baseVolume, true);
}

AudioSource* SoundManager::loopSfx(const AudioSource& templateSource, float fadeTime, float baseVolume) {
    // Templates with a place may loop the same clip side by side.
    if (!is3DSource(templateSource) && isLooping(templateSource.clip())) return nullptr;
    return start(takeFreeChannel(&templateSource), templateSource.clip(), fadeTime, baseVolume, true);
}

// A null or silent source is passed over, and then the callback doesn't run.
void SoundManager::stopSfx(AudioSource* source, float fadeTime, std::function<void()> callback) {
    if (source && source->isPlaying()) startRoutine(endSfx(source, fadeTime, false, std::move(callback)));
}

void SoundManager::stopLoopingSfx(AudioSource* source, float fadeTime, bool letFinish, std::function<void()> callback) {
    if (source) startRoutine(endSfx(source, fadeTime, letFinish, std::move(callback)));
}

void SoundManager::stopAllLoopingSfx(float fadeTime) {
    std::erase_if(loopingSfxSources, [](const Ref<AudioSource>& source) { return !source; });
    // Goes through a copy, since endSfx erases from the list.
    for (const Ref<AudioSource>& source : std::vector(loopingSfxSources)) stopLoopingSfx(source.get(), fadeTime);
}

// A channel that falls silent meanwhile may already play for somebody else.
Routine SoundManager::endSfx(Ref<AudioSource> source, float fadeTime, bool letFinish, std::function<void()> callback) {
    const Clip clip = source->clip();
    const auto hasTheClip = [&] { return source && source->clip() == clip; };
    if (fadeTime > 0) {
        // Goes before letFinish. The clip is left on the source, because hasTheClip needs it to
        // tell whether the channel has gone to another sound.
        co_yield AudioFader::FadeOut(source, fadeTime, false);
    } else if (letFinish) {
        source->setLoop(false);
        while (hasTheClip() && source->isPlaying()) co_yield nextFrame();
    }
    if (hasTheClip()) {
        source->setClip(nullptr);
        std::erase(loopingSfxSources, source);
    }
    // Runs even if the channel has another clip by now.
    if (callback) callback();
}

bool SoundManager::isPlaying(const Clip& clip) const {
    return std::ranges::any_of(
        effectChannels(), [&](const AudioSource* source) { return source->clip() == clip && source->isPlaying(); });
}

// An effect that ended by itself leaves its clip on the channel, so the one found may be silent. A
// null clip finds nothing, although empty channels have none either.
AudioSource* SoundManager::getSfxAudioSource(const Clip& clip) const {
    for (AudioSource* const source : effectChannels())
        if (clip && source->clip() == clip) return source;
    return nullptr;
}

float SoundManager::getSfxVolumeBasedOnState() const {
    if (!isSfxOn()) return 0;
    if (sfxVolumeState == SfxVolumeState::Ducked) return sfxOnVolumeLevelWhenDucked;
    return sfxVolumeState == SfxVolumeState::Muted ? sfxOnVolumeLevelWhenMuted : 1;
}

void SoundManager::setSfxVolumeState(SfxVolumeState state) {
    sfxVolumeState = state;
    for (AudioSource* const source : effectChannels()) {
        // With the default levels, ducking puts loops at 0.05 and other effects at 0.2; with
        // effects switched off both get 0.
        const bool isDuckedLoop = state == SfxVolumeState::Ducked && source->loop() && isSfxOn();
        source->setVolume(isDuckedLoop ? loopingSfxOnVolumeLevelWhenDucked : getSfxVolumeBasedOnState());
    }
}

void SoundManager::duckSfx() {
    if (isSfxOn()) setSfxVolumeState(SfxVolumeState::Ducked);
}

void SoundManager::restoreDuckedSfx() {
    // Undoes ducking only: effects that were muted since then stay muted.
    if (sfxVolumeState == SfxVolumeState::Ducked) setSfxVolumeState(SfxVolumeState::Normal);
}

void SoundManager::muteSFX() {
    if (isSfxOn()) setSfxVolumeState(SfxVolumeState::Muted);
}

void SoundManager::restoreMutedSFX() {
    if (sfxVolumeState == SfxVolumeState::Muted) setSfxVolumeState(SfxVolumeState::Normal);
}
