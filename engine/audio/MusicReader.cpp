/*
 * Decodes music piece by piece from the bytes its clip holds, and jumps back to the start when it
 * loops.
 */
#include "engine/audio/MusicReader.h"

#include <cmath>

MusicReader::MusicReader(std::shared_ptr<const AudioClip> given, double position)
    : music(std::move(given)), file(music->name(), music->file()) {
    file.seek(std::llround(position * music->rate()));
}

std::optional<AudioClip> MusicReader::next(double seconds, bool loops) {
    // Cut to whole frames before the channels are counted: 0.5 s of stereo at 44100 gives 22050 *
    // 2 samples.
    std::vector<std::int16_t> samples(std::size_t(seconds * music->rate()) * std::size_t(music->channels()));
    std::size_t filled = file.read(samples);
    while (loops && filled < samples.size()) {
        file.seek(0);
        const std::size_t count = file.read(std::span(samples).subspan(filled));
        // Without this, music that yields no samples would loop forever.
        if (count == 0) break;
        filled += count;
    }
    over = filled < samples.size();
    if (filled == 0) return {};
    samples.resize(filled);
    return AudioClip(music->name(), music->channels(), music->rate(), std::move(samples));
}
