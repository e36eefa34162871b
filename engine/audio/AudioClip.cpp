/*
 * Turns the bytes of a sound file into a clip: uncompressed sound is decoded here, compressed
 * sound is only copied for a later reader. Both go through the constructor, which checks the
 * format.
 */
#include "engine/audio/AudioClip.h"

#include <array>

#include "engine/audio/SoundFile.h"
#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"

void AudioClip::describe(TypeDescription<AudioClip>& type) { type.name("AudioClip"); }

std::shared_ptr<AudioClip> AudioClip::read(std::string name, std::span<const std::byte> file) {
    SoundFile sound(name, file);
    std::vector<std::int16_t> samples;
    if (!sound.isCompressed()) {
        // In pieces: a damaged header may promise any length.
        std::array<std::int16_t, 4096> piece;
        while (const std::size_t count = sound.read(piece))
            samples.insert(samples.end(), piece.begin(), piece.begin() + std::ptrdiff_t(count));
    }
    const auto clip = std::make_shared<AudioClip>(std::move(name), sound.channels(), sound.rate(), std::move(samples));
    if (sound.isCompressed()) {
        clip->compressed.assign(file.begin(), file.end());
        // The constructor counted no frames, as there are no samples. With a length of 0,
        // `Audio::step` would end the music at once.
        clip->frames = sound.frames();
    }
    return clip;
}

AudioClip::AudioClip(std::string name, int channels, int rate, std::vector<std::int16_t> samples)
    : ownName(std::move(name)), channelCount(channels), samplesPerSecond(rate), values(std::move(samples)) {
    if (channels < 1 || channels > 2 || rate < 1)
        throw Exception("sound " + ownName + ": only mono and stereo can be played");
    // An incomplete last frame is cut off: 7 stereo values make 3 frames, and 6 values stay.
    frames = std::int64_t(values.size()) / channels;
    values.resize(std::size_t(frames * channels));
}
