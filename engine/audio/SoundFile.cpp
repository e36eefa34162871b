/*
 * Lets libsndfile decode from memory through callbacks that act on `bytes` as if it were an open
 * file. The constructor opens the decoder and takes over the header's values; `read` and `seek`
 * then move that decoder along.
 */
#include "engine/audio/SoundFile.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <sndfile.h>

#include "engine/base/Exception.h"

SoundFile::SoundFile(const std::string& name, std::span<const std::byte> all)
    : bytes{all, 0}, decoder(nullptr, &sf_close) {
    const auto length = [](void* file) { return sf_count_t(static_cast<Bytes*>(file)->all.size()); };
    const auto tell = [](void* file) { return sf_count_t(static_cast<Bytes*>(file)->position); };
    // The position stays within 0 and the size, so the subtraction in `readTo` can't go below 0.
    const auto seekTo = [](sf_count_t offset, int from, void* file) {
        auto& [all, position] = *static_cast<Bytes*>(file);
        const auto end = sf_count_t(all.size());
        const sf_count_t base = from == SEEK_CUR ? position : from == SEEK_END ? end : 0;
        return sf_count_t(position = std::clamp<sf_count_t>(base + offset, 0, end));
    };
    const auto readTo = [](void* to, sf_count_t count, void* file) {
        auto& [all, position] = *static_cast<Bytes*>(file);
        count = std::min(count, sf_count_t(all.size()) - position);
        std::memcpy(to, all.data() + position, std::size_t(count));
        position += count;
        return count;
    };
    // No write callback, since the file is opened for reading only. The decoder keeps the address
    // of `bytes`, which is why a `SoundFile` can't be copied.
    SF_VIRTUAL_IO access{length, seekTo, readTo, nullptr, tell};
    SF_INFO info{};
    decoder.reset(sf_open_virtual(&access, SFM_READ, &info, &bytes));
    if (!decoder) throw Exception("sound " + name + ": " + sf_strerror(nullptr));
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1)
        throw Exception("sound " + name + ": only mono and stereo can be played");
    channelCount = info.channels;
    samplesPerSecond = info.samplerate;
    frameCount = info.frames;
    compressed = (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_OGG;
}

std::size_t SoundFile::read(std::span<std::int16_t> samples) {
    std::array<float, 4096> piece;
    std::size_t done = 0;
    while (done < samples.size()) {
        const auto wanted = sf_count_t(std::min(piece.size(), samples.size() - done));
        // libsndfile wants whole frames: 5 samples wanted in stereo become 4. A single one left
        // over becomes 0, which ends the loop.
        const sf_count_t count = sf_read_float(decoder.get(), piece.data(), wanted / channelCount * channelCount);
        if (count <= 0) break;
        std::transform(piece.begin(), piece.begin() + count, samples.begin() + std::ptrdiff_t(done), [](float value) {
            // 0.5 becomes 16384. Full scale, 1.0, would be 32768 and is held at 32767; Vorbis can
            // also decode to values beyond full scale, which would wrap round without the clamp.
            return std::int16_t(std::lrint(std::clamp(value * 32768, -32768.f, 32767.f)));
        });
        done += std::size_t(count);
    }
    return done;
}

void SoundFile::seek(std::int64_t frame) { sf_seek(decoder.get(), frame, SEEK_SET); }
