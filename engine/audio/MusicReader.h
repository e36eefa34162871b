// Decodes music while it plays: a thread of its own always makes the next part ahead of time.
#pragma once
#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/SoundFile.h"

class MusicReader {
public:
    MusicReader(std::shared_ptr<const AudioClip> music, double position);  // in seconds

    // The next part, half a second long. None after the end, and, unless `waits`, while it is still being made.
    // Loops go round without a seam.
    std::optional<AudioClip> next(bool loops, bool waits);
    bool isOver() const { return over; }

private:
    std::vector<std::int16_t> decode(bool loops);

    const std::shared_ptr<const AudioClip> music;
    const double start;
    std::optional<SoundFile> file;
    bool over = false;
    std::future<std::vector<std::int16_t>> part;  // stands last, for its end waits for the thread
};
