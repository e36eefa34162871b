// Plays a clip from its object: everywhere alike, or the quieter the further it is from the ear.
#pragma once
#include "engine/audio/Voice.h"
#include "engine/scene/Component.h"

enum class RollOff { Logarithmic, Linear };

class AudioSource : public Component {
public:
    static void describe(TypeDescription<AudioSource>& type);

    const std::shared_ptr<AudioClip>& clip() const { return ownClip; }
    void setClip(std::shared_ptr<AudioClip> clip);  // another one stops what plays
    // From the beginning. Does nothing without a clip, and while the component is disabled or its object inactive.
    void play();
    void stop() { voice.stop(); }
    bool isPlaying() const { return voice.isPlaying(); }

    // Heard at once, also while it plays.
    float volume() const { return ownVolume; }
    void setVolume(float volume) { ownVolume = volume; }
    float pitch() const { return voice.settings.pitch; }
    void setPitch(float pitch) { voice.settings.pitch = pitch; }
    bool loop() const { return voice.settings.loop; }
    void setLoop(bool loop) { voice.settings.loop = loop; }
    // Only for the sound that plays now, so that a source from a pool starts clear again; see `impactSound`.
    void setBrightness(float brightness) { voice.settings.brightness = brightness; }

    // 0: everywhere alike; 1: from the place of its object.
    float spatialBlend() const { return blend; }
    void setSpatialBlend(float share) { blend = share; }
    float minDistance() const { return nearest; }  // up to here it is at full volume
    void setMinDistance(float distance) { nearest = distance; }
    float maxDistance() const {
        return furthest;
    }  // from here on it gets no quieter, with linear roll-off it is silent
    void setMaxDistance(float distance) { furthest = distance; }
    RollOff rollOff() const { return decline; }
    void setRollOff(RollOff rollOff) { decline = rollOff; }

    // Kept and copied, without effect.
    int priority = 128;
    float stereoPan = 0, reverbZoneMix = 1, dopplerLevel = 1, spread = 0;
    bool bypassEffects = false, bypassListenerEffects = false, bypassReverbZones = false;

protected:
    void onLate() override;
    void onDisabled() override { stop(); }
    LateStage lateStage() const override { return LateStage::last; }

private:
    void placeVoice();

    Voice voice;
    std::shared_ptr<AudioClip> ownClip;
    float ownVolume = 1, blend = 0, nearest = 1, furthest = 500;
    RollOff decline = RollOff::Logarithmic;
};
