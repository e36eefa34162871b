// Chooses the next clip of a cue, plays it through the first registered clip player, and fades out what it started.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

class AudioClipPlayerPlugin : public AudioPlayerPlugin {
public:
    explicit AudioClipPlayerPlugin(AnimationAudioPlayer& owner);
    void playClip() override;
    void fadeOut() override;

private:
    void chooseNext();

    AnimationAudioPlayer& cue;
    const Ref<IClipAudioPlayer> audioPlayer;
    int audioClipIndex = 0;
    std::shared_ptr<AudioClip> lastClipPlayed;
    struct PlayingSource {
        Ref<AudioSource> source;
        std::shared_ptr<AudioClip> clip;  // by now the source may play something else
    };
    std::vector<PlayingSource> playingAudioSources;
    // Shared with the players' callbacks, which may come after the end of the cue.
    const std::shared_ptr<std::vector<Ref<AudioSource>>> stoppingAudioSources =
        std::make_shared<std::vector<Ref<AudioSource>>>();
};
