// The one mixer: a channel for music, one for ambience and a pool for effects, with the player's three switches.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Routine.h"
#include "engine/motion/Tween.h"
#include "game/core/startup/ComponentSingleton.h"

class AudioClip;
class AudioSource;

class SoundManager : public ComponentSingleton<SoundManager> {
public:
    static void describe(TypeDescription<SoundManager>& type);
    using Clip = std::shared_ptr<AudioClip>;
    static constexpr float DEFAULT_FADE_TIME = 0.5f;

    // ---- the switches: each player's own, and before the login those of the last one ----
    void setUserId(const std::string& id);
    bool isMusicOn() const { return isOn(music.keyName); }
    bool isAmbientOn() const { return isOn(ambient.keyName); }
    bool isSfxOn() const;
    void setMusicState(bool on) { setState(music, on); }
    void setAmbientState(bool on) { setState(ambient, on); }
    void setSfxState(bool on);
    void resetUserSettings();

    // ---- music and ambience loop until another clip comes, which waits until the old one has faded out ----
    void playMusic(const Clip& clip, float fadeTime = DEFAULT_FADE_TIME) { play(music, clip, fadeTime); }
    void stopMusic(float fadeTime = DEFAULT_FADE_TIME) { stop(music, fadeTime); }
    void muteMusic() { setMuted(music, true); }
    void restoreMutedMusic() { setMuted(music, false); }
    void playAmbient(const Clip& clip, float fadeTime = DEFAULT_FADE_TIME) { play(ambient, clip, fadeTime); }
    void stopAmbient(float fadeTime = DEFAULT_FADE_TIME) { stop(ambient, fadeTime); }
    void muteAmbient() { setMuted(ambient, true); }
    void restoreMutedAmbient() { setMuted(ambient, false); }

    // ---- effects: each gives its channel, or null when the pool has none free ----
    AudioSource* playSfx(const Clip& clip, float fadeTime = 0, float baseVolume = 1);
    AudioSource* playSfx(const AudioSource& templateSource, float fadeTime = 0, float baseVolume = 1);  // at its place
    // A clip loops only once at a time, unless it comes from a place.
    AudioSource* loopSfx(const Clip& clip, float fadeTime = 0, float baseVolume = 1, AudioSource* source = nullptr);
    AudioSource* loopSfx(const AudioSource& templateSource, float fadeTime = 0, float baseVolume = 1);
    void stopSfx(AudioSource* source, float fadeTime = 0, std::function<void()> callback = {});
    void stopLoopingSfx(AudioSource* source, float fadeTime = 0, bool letFinish = false,
                        std::function<void()> callback = {});
    void stopAllLoopingSfx(float fadeTime);
    bool isPlaying(const Clip& clip) const;
    AudioSource* getSfxAudioSource(const Clip& clip) const;

    void duckSfx();
    void restoreDuckedSfx();
    void muteSFX();
    void restoreMutedSFX();
    float getSfxVolumeBasedOnState() const;

protected:
    void onWake() override;

private:
    enum class SfxVolumeState { Normal, Ducked, Muted };
    struct Track {
        const char* keyName;
        Ref<AudioSource> source = {};
        Clip wanted = {};  // what plays, or will when the old clip has faded out
        RoutineHandle fade = {};
        bool isTemporarilyMuted = false;
    };

    Ref<AudioSource> makeChannel(const char* name);
    std::string getPreferenceUserKey(const char* keyName) const;
    bool isOn(const char* keyName) const;
    void store(const char* keyName, bool on) const;
    void applyAudioPreferences();

    float volumeOf(const Track& track) const;
    void applyVolume(Track& track);
    void setState(Track& track, bool on);
    void setMuted(Track& track, bool muted);
    void play(Track& track, const Clip& clip, float fadeTime);
    void stop(Track& track, float fadeTime);
    Routine change(Track* track, float fadeTime);

    std::vector<AudioSource*> effectChannels() const;  // the looping ones first
    AudioSource* takeFreeChannel(const AudioSource* templateSource);
    AudioSource* begunInThisFrame(const Clip& clip, float volume);
    AudioSource* start(AudioSource* source, const Clip& clip, float fadeTime, float baseVolume, bool loops);
    bool isLooping(const Clip& clip) const;
    Routine endSfx(Ref<AudioSource> source, float fadeTime, bool letFinish, std::function<void()> callback);
    void setSfxVolumeState(SfxVolumeState state);

    int numberOfSFXSources = 10;
    float sfxOnVolumeLevelWhenDucked = 0.2f, loopingSfxOnVolumeLevelWhenDucked = 0.05f, sfxOnVolumeLevelWhenMuted = 0;
    std::optional<std::string> userId;
    Track music{"musicSetting"}, ambient{"ambientSetting"};
    std::vector<Ref<AudioSource>> sfxSources, loopingSfxSources, begunSfx;
    int frameOfLastSfx = -1;
    SfxVolumeState sfxVolumeState = SfxVolumeState::Normal;
};
