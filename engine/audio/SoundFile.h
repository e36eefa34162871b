// Decodes a sound file that lies in memory: WAV or Ogg Vorbis.
#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

struct sf_private_tag;

class SoundFile {
public:
    // The bytes stay with the caller. Throws an Exception when they are damaged or of another kind.
    SoundFile(const std::string& name, std::span<const std::byte> bytes);
    SoundFile(const SoundFile&) = delete;
    SoundFile& operator=(const SoundFile&) = delete;

    int channels() const { return channelCount; }
    int rate() const { return samplesPerSecond; }
    std::int64_t frames() const { return frameCount; }  // what its header promises
    bool isCompressed() const { return compressed; }

    // Samples of all channels, interleaved. Gives how many there were: less than asked for only at the end.
    std::size_t read(std::span<std::int16_t> samples);
    void seek(std::int64_t frame);

private:
    struct Bytes {
        std::span<const std::byte> all;
        std::int64_t position;
    };
    Bytes bytes;
    std::unique_ptr<sf_private_tag, int (*)(sf_private_tag*)> decoder;
    int channelCount, samplesPerSecond;
    std::int64_t frameCount;
    bool compressed;
};
