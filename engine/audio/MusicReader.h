// Decodes music while it plays.
#pragma once
#include <memory>
#include <optional>

#include "engine/audio/AudioClip.h"
#include "engine/audio/SoundFile.h"

class MusicReader {
public:
    MusicReader(std::shared_ptr<const AudioClip> music, double position);  // in seconds

    // The next part, of that length unless the music ends before. None after the end. Loops go round without a seam.
    std::optional<AudioClip> next(double seconds, bool loops);
    bool isOver() const { return over; }

private:
    const std::shared_ptr<const AudioClip> music;
    SoundFile file;
    bool over = false;
};
