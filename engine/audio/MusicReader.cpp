#include "engine/audio/MusicReader.h"

#include <chrono>
#include <cmath>

static constexpr double partSeconds = 0.5;

MusicReader::MusicReader(std::shared_ptr<const AudioClip> music, double position)
    : music(std::move(music)), start(position) {}

std::optional<AudioClip> MusicReader::next(bool loops, bool waits) {
    if (over) return {};
    // The pool's threads may be busy with a shot for longer than the music lasts.
    const auto makeNext = [&] { part = std::async(std::launch::async, [this, loops] { return decode(loops); }); };
    if (!part.valid()) makeNext();
    if (!waits && part.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return {};
    std::vector<std::int16_t> samples = part.get();
    over = samples.empty();
    if (over) return {};
    makeNext();
    return AudioClip(music->name(), music->channels(), music->rate(), std::move(samples));
}

std::vector<std::int16_t> MusicReader::decode(bool loops) {
    if (!file) {
        file.emplace(music->name(), music->file());
        file->seek(std::llround(start * music->rate()));
    }
    std::vector<std::int16_t> samples(std::size_t(partSeconds * music->rate()) * std::size_t(music->channels()));
    std::size_t filled = file->read(samples);
    while (loops && filled < samples.size()) {
        file->seek(0);
        const std::size_t count = file->read(std::span(samples).subspan(filled));
        if (count == 0) break;
        filled += count;
    }
    samples.resize(filled);
    return samples;
}
