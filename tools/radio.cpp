// Mixes the programme that the server's radio plays in a loop: the band of a pool hall, with balls, glasses and
// applause around it. MP3 at 32 kbit/s.
//
//     radio [SOUNDS FOLDER] [OUT.mp3]
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <sndfile.h>

#include "engine/audio/AudioClip.h"
#include "engine/base/Exception.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"

namespace {

constexpr int rate = 22050, roundsOfTheTune = 2;
constexpr double compressionFor32Kbit = 0.84;

using Samples = std::vector<float>;

// In mono, at the programme's rate.
Samples load(const std::string& path) {
    const std::string file = readFile(path);
    const auto clip = AudioClip::read(path, std::as_bytes(std::span(file)));
    const std::size_t frames = clip->samples().size() / std::size_t(clip->channels());
    const auto at = [&](std::size_t frame) {
        return float(clip->samples()[std::min(frame, frames - 1) * std::size_t(clip->channels())]) / 32768;
    };
    Samples samples(std::size_t(clip->length() * rate));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const double place = double(i) * clip->rate() / rate;
        const auto before = std::size_t(place);
        samples[i] = std::lerp(at(before), at(before + 1), float(place - double(before)));
    }
    return samples;
}

// What reaches beyond the end sounds at the beginning.
void add(Samples& programme, const Samples& sound, std::size_t start, float volume) {
    for (std::size_t i = 0; i < sound.size(); ++i) programme[(start + i) % programme.size()] += sound[i] * volume;
}

Samples mix(const std::string& folder) {
    const Samples tune = load(folder + "/room_swing.ogg");
    Samples programme(tune.size() * roundsOfTheTune);
    for (std::size_t start = 0; start < programme.size(); start += tune.size()) add(programme, tune, start, 1);
    const struct {
        const char* name;
        float everySeconds, volume;
    } noises[] = {
        {"room_far_balls", 4, 0.5f}, {"room_glasses", 11, 0.4f}, {"crowd_polite", 17, 0.3f}, {"crowd_good", 41, 0.3f}};
    Random dice(8);
    for (const auto& [name, everySeconds, volume] : noises) {
        const Samples noise = load(folder + '/' + name + ".wav");
        for (float time = everySeconds / 2; time * rate < float(programme.size());
             time += everySeconds * dice.range(0.6f, 1.4f))
            add(programme, noise, std::size_t(time * rate), volume * dice.range(0.6f, 1.f));
    }
    constexpr float asLoudAsMusic = 0.3f;  // which the game turns down, but not its radio
    for (float& value : programme) value = std::clamp(value * asLoudAsMusic, -1.f, 1.f);
    return programme;
}

void write(const std::string& path, const Samples& programme) {
    SF_INFO format{};
    format.samplerate = rate;
    format.channels = 1;
    format.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
    SNDFILE* const file = sf_open(path.c_str(), SFM_WRITE, &format);
    if (!file) throw Exception("can't write " + path + ": " + sf_strerror(nullptr));
    int mode = SF_BITRATE_MODE_CONSTANT;
    double compression = compressionFor32Kbit;
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);
    sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
    sf_write_float(file, programme.data(), sf_count_t(programme.size()));
    sf_close(file);
    std::printf("%s: %.1f seconds\n", path.c_str(), double(programme.size()) / rate);
}

}  // namespace

int main(int count, char** arguments) try {
    write(count > 2 ? arguments[2] : "content/server/radio.mp3", mix(count > 1 ? arguments[1] : "content/sounds"));
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
