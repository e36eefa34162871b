// Writes the game's sounds to content/sounds/. They are computed as it happens on a table: a blow presses on a body for
// some fractions of a millisecond, and the body rings in its own tones. Short blows on hard bodies sound bright.
//   sounds [FOLDER]
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <random>
#include <sndfile.h>
#include <string>
#include <vector>

#include "engine/base/Exception.h"

using std::numbers::pi;

// One tone of a body.
struct Tone {
    double hertz, ring, loudness;  // ring: seconds until it has faded by 60 dB
};

struct Body {
    std::vector<Tone> tones;
    double knock = 0;   // of the bodies as a whole: the dry part
    double rustle = 0;  // of cloth or leather
};

struct Blow {
    double at, contact, force;  // begin and length in seconds
};

class Sound {
public:
    Sound(double seconds, int rate) : rate(rate), samples(std::size_t(std::lround(seconds * rate))) {}

    Sound& strike(const Body& body, const Blow& blow, double pitch = 1) {
        const std::vector<double> force = forceOf(blow);
        for (const Tone& tone : body.tones) ring(force, {tone.hertz * pitch, tone.ring / pitch, tone.loudness});
        for (std::size_t i = 1; i < samples.size(); ++i) samples[i] += body.knock * (force[i] - force[i - 1]);
        if (body.rustle > 0) rustle(force, body.rustle);
        return *this;
    }

    // Ends in silence, at the given peak, in 16 bits.
    void write(const std::string& path, double peak) {
        const std::size_t fade = samples.size() / 4;
        for (std::size_t i = 0; i < fade; ++i)
            samples[samples.size() - 1 - i] *= 0.5 - 0.5 * std::cos(pi * double(i) / double(fade));
        double highest = 0;
        for (const double value : samples) highest = std::max(highest, std::abs(value));
        std::vector<short> rounded;
        for (const double value : samples) rounded.push_back(short(std::lround(value / highest * peak * 32767)));

        SF_INFO format{};
        format.samplerate = rate;
        format.channels = 1;
        format.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
        if (!file) throw Exception("can't write " + path + ": " + sf_strerror(nullptr));
        sf_write_short(file, rounded.data(), sf_count_t(rounded.size()));
        sf_close(file);
    }

private:
    // Two elastic bodies press on each other in a rounded pulse. Its area is the force, however long it lasts.
    std::vector<double> forceOf(const Blow& blow) const {
        std::vector<double> force(samples.size());
        double area = 0;
        for (std::size_t i = 0; i < force.size(); ++i) {
            const double phase = (double(i) / rate - blow.at) / blow.contact;
            if (phase > 0 && phase < 1) area += force[i] = std::pow(std::sin(pi * phase), 1.5);
        }
        for (double& value : force) value *= blow.force / area;
        return force;
    }

    void ring(const std::vector<double>& force, const Tone& tone) {
        const double angle = 2 * pi * tone.hertz / rate;
        if (angle > 0.9 * pi) return;
        const double decay = std::pow(0.001, 1 / (tone.ring * rate));
        double last = 0, beforeLast = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            const double now =
                2 * decay * std::cos(angle) * last - decay * decay * beforeLast + std::sin(angle) * force[i];
            samples[i] += tone.loudness * now;
            beforeLast = last;
            last = now;
        }
    }

    // Soft noise that follows the force and dies away with it.
    void rustle(const std::vector<double>& force, double loudness) {
        std::minstd_rand random(7);
        double pressure = 0, smooth = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            pressure = std::max(force[i], pressure * std::pow(0.001, 1 / (0.05 * rate)));
            const double noise = double(random()) / double(std::minstd_rand::max()) * 2 - 1;
            smooth += 0.15 * (noise - smooth);
            samples[i] += loudness * pressure * smooth;
        }
    }

    int rate;
    std::vector<double> samples;
};

// Many short tones close together: a few long ones would tinkle. Where a tone begins inwards its sign is negative.
static const Body ball = {{{430, 0.040, 0.15},
                           {790, 0.036, -0.15},
                           {1430, 0.034, -0.25},
                           {1880, 0.032, 0.35},
                           {2370, 0.031, 0.50},
                           {2790, 0.030, -0.60},
                           {3320, 0.028, 0.80},
                           {3710, 0.027, -0.80},
                           {4280, 0.025, -0.90},
                           {4690, 0.024, 1.00},
                           {5310, 0.021, -1.00},
                           {5870, 0.019, 1.00},
                           {6490, 0.017, 0.90},
                           {7260, 0.014, -0.90},
                           {8130, 0.012, -0.80},
                           {9350, 0.010, 0.70},
                           {10700, 0.008, -0.60}},
                          1.0};
static const Body cue = {
    {{410, 0.035, 0.5}, {870, 0.032, 0.9}, {1380, 0.026, 1.0}, {2150, 0.018, 0.8}, {2760, 0.014, 0.6}}, 0.6};
static const Body cushion = {
    {{92, 0.110, 0.4}, {148, 0.100, 0.7}, {235, 0.080, 1.0}, {370, 0.055, 0.9}, {560, 0.035, 0.6}}, 0.3, 1.0};
static const Body leather = {
    {{105, 0.120, 0.3}, {170, 0.100, 0.7}, {290, 0.070, 1.0}, {450, 0.050, 1.0}, {720, 0.030, 0.6}}, 0.3, 2.0};
static const Body trough = {{{310, 0.050, 0.5}, {640, 0.040, 0.9}, {1120, 0.030, 0.8}, {1900, 0.020, 0.5}}, 0.4};
// A small wooden bar under a soft mallet: a quick knock, then a quieter tone. Its overtones lie where a maker of
// marimbas tunes them.
static Body bar(double hertz, double ring) {
    return {{{hertz, ring * 0.25, 1.0},
             {hertz * 1.002, ring, 0.5},
             {hertz * 2.07, ring * 0.12, 0.5},
             {hertz * 3.93, ring * 0.30, 0.6},
             {hertz * 5.86, ring * 0.10, 0.5},
             {hertz * 9.20, ring * 0.10, 0.4}},
            0.8};
}

static constexpr double D4 = 293.66, F4 = 349.23, A4 = 440, D5 = 587.33, Fsharp5 = 739.99, A5 = 880, D6 = 1174.66;
static constexpr double felt = 0.0006;  // contact of a soft mallet

// Brass: its overtones fit no scale and ring long.
static Body brass(double hertz, double ring) {
    return {{{hertz, ring, 1.0},
             {hertz * 1.004, ring * 0.9, 0.6},
             {hertz * 2.41, ring * 0.55, 0.55},
             {hertz * 3.02, ring * 0.4, 0.3},
             {hertz * 4.53, ring * 0.25, 0.25}},
            0.2};
}

static void writeInterface(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/" + name + ".wav"; };
    const Body cloth = {{}, 0, 1.0};

    Sound(0.050, 44100).strike(ball, {0, 0.0003, 1}, 0.85).write(path("click"), 0.16);
    Sound(0.240, 22050).strike(cloth, {0, 0.2, 1}).write(path("screen_open"), 0.08);
    Sound(0.160, 22050).strike(bar(D4 / 2, 0.2), {0, 0.0016, 1}).write(path("modal_open"), 0.24);
    Sound(0.900, 44100).strike(brass(D6, 0.9), {0, 0.0003, 1}).write(path("bell"), 0.16);
    Sound(0.220, 44100)
        .strike(brass(2 * D6, 0.2), {0, 0.0001, 1})
        .strike(brass(2.25 * D6, 0.16), {0.035, 0.0001, 0.5})
        .write(path("clink"), 0.14);
    Sound(0.260, 22050)
        .strike(cushion, {0, 0.003, 1}, 0.8)
        .strike(cushion, {0.1, 0.003, 0.7}, 0.7)
        .write(path("refusal"), 0.35);

    Sound ticks(0.800, 22050);
    for (int i = 0; i < 12; ++i) ticks.strike(bar(D5, 0.04), {0.05 * i, felt, 1}, 1 + i / 16.0);
    ticks.write(path("ticks"), 0.12);

    // The rarer the reward, the further its chime climbs.
    constexpr double climb[] = {D5, Fsharp5, A5, D6, 2 * Fsharp5, 2 * A5};
    for (int rarity = 1; rarity <= 5; ++rarity) {
        Sound chime(0.9 + 0.12 * rarity, 22050);
        for (int i = 0; i < rarity; ++i) chime.strike(bar(climb[i], 0.4), {0.07 * i, felt, 0.7});
        chime.strike(brass(climb[rarity], 1.0), {0.07 * rarity, 0.0003, 0.6});
        chime.write(path("chime_" + std::to_string(rarity)), 0.18 + 0.02 * rarity);
    }
}

static void writeAll(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/" + name + ".wav"; };

    for (int i = 0; i < 16; ++i) {
        // Neighbours differ in pitch, and balls that are struck in the same frame don't sound in the same moment.
        const int step = i * 7 % 16;
        const double pitch = 0.97 + 0.06 * step / 15, delay = 0.0006 * (i * 5 % 16);
        char name[16];
        std::snprintf(name, sizeof name, "ball_%02d", i);
        Sound(0.060, 44100).strike(ball, {delay, 0.00013, 1}, pitch).write(path(name), 0.5);
    }
    Sound(0.050, 44100).strike(cue, {0, 0.0005, 1}).write(path("cue"), 0.5);
    Sound(0.120, 22050).strike(cushion, {0, 0.0010, 1}).write(path("cushion"), 0.4);
    Sound(0.420, 22050)
        .strike(leather, {0, 0.0012, 1})
        .strike(trough, {0.165, 0.0006, 0.50})
        .strike(trough, {0.285, 0.0007, 0.30}, 0.94)
        .write(path("pocket"), 0.5);

    Sound(0.045, 22050).strike(bar(A4, 0.05), {0, felt, 1}).write(path("button_press"), 0.2);
    Sound(0.045, 22050).strike(bar(D5, 0.05), {0, felt, 1}).write(path("button_release"), 0.14);
    Sound(0.110, 22050).strike(bar(Fsharp5, 0.12), {0, felt, 1}).write(path("quick_aim"), 0.2);
    Sound(0.200, 22050)
        .strike(bar(A4, 0.15), {0, felt, 0.8})
        .strike(bar(D5, 0.18), {0.060, felt, 1})
        .write(path("zoom_in"), 0.2);
    Sound(0.200, 22050)
        .strike(bar(D5, 0.15), {0, felt, 0.8})
        .strike(bar(A4, 0.18), {0.060, felt, 1})
        .write(path("zoom_out"), 0.2);
    Sound(1.300, 22050)
        .strike(bar(D5, 0.5), {0, felt, 0.7})
        .strike(bar(Fsharp5, 0.5), {0.110, felt, 0.75})
        .strike(bar(A5, 0.6), {0.220, felt, 0.8})
        .strike(bar(D6, 1.0), {0.360, felt, 0.9})
        .strike(bar(D5, 1.0), {0.360, felt, 0.6})
        .write(path("match_won"), 0.28);
    Sound(1.200, 22050)
        .strike(bar(A4, 0.5), {0, felt, 0.8})
        .strike(bar(F4, 0.6), {0.160, felt, 0.8})
        .strike(bar(D4, 1.0), {0.340, felt, 0.9})
        .write(path("match_lost"), 0.25);
}

int main(int count, char** arguments) try {
    const std::string folder = count > 1 ? arguments[1] : "content/sounds";
    writeAll(folder);
    writeInterface(folder);
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
