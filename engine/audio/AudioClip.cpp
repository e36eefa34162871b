#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <sndfile.h>

#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"

void AudioClip::describe(TypeDescription<AudioClip>& type) { type.name("AudioClip"); }

// A file in memory, as the decoder wants to see it.
struct MemoryFile {
    std::span<const std::byte> data;
    sf_count_t position = 0;

    static sf_count_t length(void* file) { return sf_count_t(static_cast<MemoryFile*>(file)->data.size()); }
    static sf_count_t tell(void* file) { return static_cast<MemoryFile*>(file)->position; }
    static sf_count_t seek(sf_count_t offset, int from, void* self) {
        auto& file = *static_cast<MemoryFile*>(self);
        const sf_count_t base = from == SEEK_CUR ? file.position : from == SEEK_END ? length(self) : 0;
        return file.position = std::clamp<sf_count_t>(base + offset, 0, length(self));
    }
    static sf_count_t read(void* to, sf_count_t count, void* self) {
        auto& file = *static_cast<MemoryFile*>(self);
        count = std::min(count, length(self) - file.position);
        std::memcpy(to, file.data.data() + file.position, std::size_t(count));
        file.position += count;
        return count;
    }
};

std::shared_ptr<AudioClip> AudioClip::read(std::string name, std::span<const std::byte> file) {
    SF_VIRTUAL_IO access{MemoryFile::length, MemoryFile::seek, MemoryFile::read, nullptr, MemoryFile::tell};
    MemoryFile memory{file};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open_virtual(&access, SFM_READ, &info, &memory),
                                                              &sf_close);
    if (!sound) throw Exception("sound " + name + ": " + sf_strerror(nullptr));

    // In pieces: a damaged header may promise any length.
    std::vector<std::int16_t> samples;
    std::array<float, 4096> piece;
    while (const sf_count_t count =
               sf_read_float(sound.get(), piece.data(), piece.size() / info.channels * info.channels))
        std::transform(piece.begin(), piece.begin() + count, std::back_inserter(samples), [](float value) {
            return std::int16_t(std::lrint(std::clamp(value * 32768, -32768.f, 32767.f)));
        });
    return std::make_shared<AudioClip>(std::move(name), info.channels, info.samplerate, std::move(samples));
}

AudioClip::AudioClip(std::string name, int channels, int rate, std::vector<std::int16_t> samples)
    : ownName(std::move(name)), channelCount(channels), samplesPerSecond(rate), values(std::move(samples)) {
    if (channels < 1 || channels > 2 || rate < 1)
        throw Exception("sound " + ownName + ": only mono and stereo can be played");
    values.resize(values.size() - values.size() % std::size_t(channels));
}
