// A sound that can be played: short effects are stored as WAV and lie in memory as samples; music is stored as Ogg
// Vorbis, stays compressed, and is decoded while it plays.
#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/types/Described.h"

class AudioClip {
public:
    static void describe(TypeDescription<AudioClip>& type);
    // Throws an Exception when the file is damaged or of another kind.
    static std::shared_ptr<AudioClip> read(std::string name, std::span<const std::byte> file);
    // One or two channels, interleaved.
    AudioClip(std::string name, int channels, int rate, std::vector<std::int16_t> samples);

    const std::string& name() const { return ownName; }
    float length() const { return float(double(frames) / samplesPerSecond); }  // in seconds
    int channels() const { return channelCount; }
    int rate() const { return samplesPerSecond; }
    bool isMusic() const { return !compressed.empty(); }
    const std::vector<std::int16_t>& samples() const { return values; }  // of an effect
    std::span<const std::byte> file() const { return compressed; }       // of music

private:
    std::string ownName;
    int channelCount, samplesPerSecond;
    std::int64_t frames;
    std::vector<std::int16_t> values;
    std::vector<std::byte> compressed;
};
