// One sound cue of a view: a choice of clips and how they are played. It makes no sound itself: whatever plays sounds
// registers here, and each cue that wakes later plays through it.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class AnimationAudioPlayer;
class AudioClip;
class AudioSource;

// The part of a sound player that serves one cue.
class AudioPlayerPlugin {
public:
    virtual ~AudioPlayerPlugin() = default;
    virtual void playClip() = 0;
    virtual void fadeOut() = 0;
};

// Implemented by components.
class IAudioPlayerBase {
public:
    virtual ~IAudioPlayerBase() = default;
    virtual std::unique_ptr<AudioPlayerPlugin> createPlugin(AnimationAudioPlayer& owner) = 0;
};
class IClipAudioPlayer : public IAudioPlayerBase {
public:
    // The source that plays the clip, or null.
    virtual AudioSource* playSfx(const std::shared_ptr<AudioClip>& clip, float fadeInTime, float volume, bool loop) = 0;
    virtual void stopSfx(AudioSource& source, bool isLooping, float fadeOutTime, std::function<void()> onStopped) = 0;
};

class AnimationAudioPlayer : public Component {
public:
    static void describe(TypeDescription<AnimationAudioPlayer>& type);

    std::vector<std::shared_ptr<AudioClip>> audioClips;
    bool loop = false;
    float fadeInTime = 0, fadeOutTime = 0;
    bool playInOrder = false;  // else no clip comes twice in a row
    bool doNotInterrupt = false;
    float customVolume = 1;
    bool play = false;  // for animations: plays when it turns true, fades out when it turns false

    void playClip();
    void fadeOut();

    static void addAudioPlayer(IAudioPlayerBase* player);
    static void removeAudioPlayer(const IAudioPlayerBase* player);
    template<class T>
    static T* getAudioPlayer() {  // the first of that kind, or null
        for (const Ref<IAudioPlayerBase>& player : audioPlayers())
            if (T* const found = dynamic_cast<T*>(player.get())) return found;
        return nullptr;
    }

protected:
    void onWake() override;
    void onFrame() override;
    void onDestroy() override { audioPlugIns.clear(); }

private:
    static std::vector<Ref<IAudioPlayerBase>>& audioPlayers();

    std::vector<std::unique_ptr<AudioPlayerPlugin>> audioPlugIns;
    bool lastPlay = false;
};
