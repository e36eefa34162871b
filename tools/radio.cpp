// Mixes the programme that the server's radio plays in a loop: the band of a pool hall, with balls, glasses and
// applause around it. MP3 at 32 kbit/s.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <sndfile.h>

#include "engine/audio/SoundFile.h"
#include "engine/base/Exception.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "tools/Help.h"

namespace {

// Mixes a stereo programme in memory and encodes it as one MP3. Each sound is first brought to the
// same rate and to two channels, so that mixing is plain addition of frames. The music sets the
// length; the noises are strewn over it and wrap around its end, which lets it loop without
// cutting one off. The dice start from a fixed number, so the same sounds give the same mix.
constexpr int rate = 22050;
// libsndfile derives the bit rate from this level and the sample rate, so a change of `rate` needs
// another value here.
constexpr double compressionFor32Kbit = 0.84;

using Frame = std::array<float, 2>;  // left and right

// At the programme's rate.
std::vector<Frame> load(const std::string& path) {
    const std::string file = readFile(path);
    SoundFile sound(path, std::as_bytes(std::span(file)));
    const auto channels = std::size_t(sound.channels()), count = std::size_t(sound.frames());
    std::vector<std::int16_t> samples(count * channels);
    sound.read(samples);
    // The last frame repeats, so that interpolation may ask for one beyond it. The remainder gives
    // both sides of a mono sound its single channel.
    const auto at = [&](std::size_t frame, std::size_t side) {
        return float(samples[std::min(frame, count - 1) * channels + side % channels]) / 32768;
    };
    std::vector<Frame> frames(count * rate / std::size_t(sound.rate()));
    for (std::size_t i = 0; i < frames.size(); ++i) {
        // Where the new frame falls in the old sound. At 48000 Hz, frame 1 falls at 2.177, so it
        // is 0.177 of the way from old frame 2 to 3.
        const double place = double(i) * sound.rate() / rate;
        const auto before = std::size_t(place);
        for (const std::size_t side : {0, 1})
            frames[i][side] = std::lerp(at(before, side), at(before + 1, side), float(place - double(before)));
    }
    return frames;
}

// What reaches beyond the end sounds at the beginning.
void add(std::vector<Frame>& programme, const std::vector<Frame>& sound, std::size_t start, float volume) {
    // In a programme of 100 frames, frame 7 of a sound that starts at 95 is added to frame 2.
    for (std::size_t i = 0; i < sound.size(); ++i)
        for (const std::size_t side : {0, 1})
            programme[(start + i) % programme.size()][side] += sound[i][side] * volume;
}

std::vector<Frame> mix(const std::string& folder) {
    std::vector<Frame> programme = load(folder + "/room_swing.ogg");
    const struct {
        const char* name;
        float everySeconds, volume;
    } noises[] = {{"room_far_balls", 4, 0.5f},
                  {"room_glasses", 11, 0.4f},
                  {"crowd_polite_1", 34, 0.3f},
                  {"crowd_polite_2", 34, 0.3f},
                  {"crowd_good_1", 41, 0.3f}};
    Random dice(8);
    for (const auto& [name, everySeconds, volume] : noises) {
        const std::vector<Frame> noise = load(folder + '/' + name + ".wav");
        // Noises of 4 s start first after 1.2 to 2.8 s and then follow every 2.4 to 5.6 s, so they
        // keep their average without a beat that one could hear.
        for (float time = everySeconds * dice.range(0.3f, 0.7f); time * rate < float(programme.size());
             time += everySeconds * dice.range(0.6f, 1.4f))
            add(programme, noise, std::size_t(time * rate), volume * dice.range(0.6f, 1.f));
    }
    constexpr float asLoudAsMusic = 0.3f;  // which the game turns down, but not its radio
    // Sums may pass 1, so the volume is lowered first and what still stands out is clipped.
    for (Frame& frame : programme)
        for (float& value : frame) value = std::clamp(value * asLoudAsMusic, -1.f, 1.f);
    return programme;
}

void write(const std::string& path, const std::vector<Frame>& programme) {
    SF_INFO format{};
    format.samplerate = rate;
    format.channels = 2;
    format.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
    SNDFILE* const file = sf_open(path.c_str(), SFM_WRITE, &format);
    // Without a file there is no handle to ask, and null asks for the error of the last failed
    // opening.
    if (!file) throw Exception("can't write " + path + ": " + sf_strerror(nullptr));
    int mode = SF_BITRATE_MODE_CONSTANT;
    double compression = compressionFor32Kbit;
    // Both settings must reach the encoder before the first frame does.
    sf_command(file, SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);
    sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
    // Frames lie next to each other as left, right, left, right, as the library wants them. The
    // count is in frames, not in single values.
    sf_writef_float(file, programme.front().data(), sf_count_t(programme.size()));
    sf_close(file);
    std::printf("%s: %.1f seconds\n", path.c_str(), double(programme.size()) / rate);
}

}  // namespace

int main(int count, char** arguments) try {
    offerHelp(count, arguments, "radio [SOUNDS FOLDER] [OUT.mp3]");
    // The mix is complete before the file is opened, so a missing sound leaves an older programme
    // as it was.
    write(count > 2 ? arguments[2] : "content/server/radio.mp3", mix(count > 1 ? arguments[1] : "content/sounds"));
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
