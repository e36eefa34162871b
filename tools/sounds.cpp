// Writes all sounds of content/sounds/ but the music, which is played from scores: see content/music/. They are
// computed as it happens on a table: a blow presses on a body for some fractions of a millisecond, and the body rings
// in its own tones. Short blows on hard bodies sound bright.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <numbers>
#include <random>
#include <sndfile.h>
#include <string>
#include <vector>

#include "engine/base/Exception.h"
#include "tools/Help.h"

using std::numbers::pi;

// One tone of a body.
struct Tone {
    // The sign of the loudness counts: ring() multiplies the tone's swing by it, so -0.15 starts
    // the tone the other way round. Only how the loudnesses of one sound compare matters, because
    // save() scales the whole.
    double hertz, ring, loudness;  // ring: seconds until it has faded by 60 dB
};

// strike() turns the three members into three layers: each tone rings on after the blow, the knock
// follows the change of the force, and the rustle is noise that lasts little longer than the
// force. A body without tones is allowed and only knocks or rustles.
struct Body {
    std::vector<Tone> tones;
    double knock = 0;   // of the bodies as a whole: the dry part
    double rustle = 0;  // of cloth or leather
};

// The contact must be above zero and cover at least one sample, since forceOf() divides by it and
// by the sum of the samples inside it. 0.00013 s at 44100 Hz spans about 5.7 samples. A longer
// contact excites high tones less.
struct Blow {
    double at, contact, force;  // begin and length in seconds
};

// Loudness or pitch at a moment, in seconds from a sound's beginning.
using Course = std::function<double(double)>;

// For places that take a Course but need no change over time.
static Course steady(double value) {
    return [=](double) { return value; };
}
// Moves by equal ratios rather than equal steps, as the ear judges pitch, and stays at `to`
// afterwards. glide(2400, 700, 0.4) passes about 1296 Hz after 0.2 s, not 1550. Both ends must be
// above zero.
static Course glide(double from, double to, double seconds) {
    return [=](double time) { return from * std::pow(to / from, std::min(time / seconds, 1.0)); };
}
// Rises, and has faded by 60 dB `fall` seconds later.
static Course swell(double rise, double fall, double loudness = 1) {
    // Both branches give 1 at `rise`, so the curve has no jump there. The factor 0.001 is a fall
    // by 60 dB: swell(0.001, 0.05) peaks after 1 ms and is down to a thousandth at 51 ms.
    return [=](double time) {
        return loudness *
               (time < rise ? 0.5 - 0.5 * std::cos(pi * time / rise) : std::pow(0.001, (time - rise) / fall));
    };
}

// Collects layers in one buffer: strike(), rush() and hum() add to what is there, room() and
// echo() answer what is there, and write() ends the work. So the answers must come after the
// layers that they are to reflect, and write() comes last. All but write() return the sound
// itself, so that calls can be chained.
class Sound {
public:
    // The buffer starts silent and never grows: 0.160 s at 44100 Hz are 7056 samples, and whatever
    // would last longer is cut. The fixed default seed makes a second run draw the same numbers.
    Sound(double seconds, int rate, unsigned dice = 11)
        : rate(rate), samples(std::size_t(std::lround(seconds * rate))), chance(dice) {}

    // A higher pitch also shortens the ring, as with a smaller body: at 0.5 a tone lies an octave
    // lower and lasts twice as long. The length of the contact stays as given.
    Sound& strike(const Body& body, const Blow& blow, double pitch = 1) {
        const std::vector<double> force = forceOf(blow);
        for (const Tone& tone : body.tones) ring(force, {tone.hertz * pitch, tone.ring / pitch, tone.loudness});
        // The differences of a pulse that begins and ends at zero add up to zero, so the knock
        // leaves no constant offset behind. The loop starts at 1 because each step needs its
        // predecessor.
        for (std::size_t i = 1; i < samples.size(); ++i) samples[i] += body.knock * (force[i] - force[i - 1]);
        if (body.rustle > 0) rustle(force, body.rustle);
        return *this;
    }

    // Air, water or fire: noise around a pitch. A width of 1 is a broad rush, one of 0.1 nearly a whistle.
    Sound& rush(double at, const Course& loudness, const Course& hertz, double width) {
        // A resonant filter with two memories, `low` and `band`, shapes white noise; the width is
        // its damping. Noise is drawn for each sample up to the end of the sound, so a longer
        // sound or another rush() changes what between() returns afterwards.
        std::normal_distribution<double> noise;
        double low = 0, band = 0;
        // A beginning past the end of the sound adds nothing. The courses count their time from
        // `at`, not from the start of the sound.
        for (std::size_t i = indexOf(at); i < samples.size(); ++i) {
            const double time = double(i) / rate - at, step = 2 * std::sin(pi * hertz(time) / rate);
            low += step * band;
            band += step * (noise(chance) - low - width * band);
            // The filter lets through more noise at a high pitch and less when it is wide. The
            // root evens this out, so `loudness` means about the same for each pitch and width.
            samples[i] += band * loudness(time) * std::sqrt(width / step) * 0.3;
        }
        return *this;
    }

    // A held tone; `overtones` gives the loudness of each by its hertz.
    Sound& hum(double at, const Course& loudness, const Course& hertz, const Course& overtones, int count) {
        // The weights are taken once, at the pitch of the beginning, and stay while the pitch
        // glides. Dividing by n makes higher overtones weaker even where `overtones` is steady(1).
        // Callers must keep `count` times the pitch below half the rate: 30 overtones of 120 Hz
        // reach 3600 of 11025 Hz.
        std::vector<double> weights;
        for (int n = 1; n <= count; ++n) weights.push_back(overtones(hertz(0) * n) / n);
        double phase = 0;
        for (std::size_t i = indexOf(at); i < samples.size(); ++i) {
            const double time = double(i) / rate - at, level = loudness(time);
            // The phase is summed up step by step, since hertz times time would jump when the
            // pitch changes. It moves on before the quiet samples are skipped, so that the tone
            // comes back in step.
            phase += 2 * pi * hertz(time) / rate;
            if (level < 1e-4) continue;
            for (int n = 1; n <= count; ++n) samples[i] += level * weights[std::size_t(n - 1)] * std::sin(phase * n);
        }
        return *this;
    }

    // A small room with wood and cloth in it: the answer of its walls, so dense that no single one is heard.
    Sound& room(double strength) {
        // The answer is added to `samples` while it is computed, so it must read from a copy;
        // otherwise it would answer itself.
        const std::vector<double> dry = samples;
        // A seed of its own, apart from `chance`: the sounds of one rate all stand in the same
        // room, and room() doesn't shift the numbers that between() draws.
        std::minstd_rand random(5);
        std::vector<double> answer(indexOf(0.22));
        double soft = 0;
        // The first 3 ms stay empty, as the walls answer later than the body. From there the
        // noise, dulled by the running mean in `soft`, fades by 60 dB until 0.22 s.
        for (std::size_t i = indexOf(0.003); i < answer.size(); ++i) {
            const double noise = double(random()) / double(std::minstd_rand::max()) * 2 - 1;
            soft += 0.45 * (noise - soft);
            answer[i] = strength * soft * std::pow(0.001, double(i) / double(answer.size()));
        }
        // Each sample sets off the whole answer, which at 44100 Hz means 9702 products for each.
        // Skipping the nearly silent samples saves much of that work.
        for (std::size_t i = 0; i < dry.size(); ++i)
            if (std::abs(dry[i]) > 1e-7)
                for (std::size_t j = 0; j < answer.size() && i + j < samples.size(); ++j)
                    samples[i + j] += dry[i] * answer[j];
        return *this;
    }

    // The walls of a hall answer.
    Sound& echo(double strength) {
        const std::vector<double> dry = samples;
        // Four delays that run side by side. Their lengths differ so that the repeats don't fall
        // on the same moments and sound like a pitch. A sound shorter than the shortest delay gets
        // no echo.
        for (const double delay : {0.0297, 0.0371, 0.0411, 0.0533}) {
            const std::size_t lag = indexOf(delay);
            std::vector<double> wet(dry.size());
            // Starts at lag + 1 because the line below reads wet[i - lag - 1], which would lie
            // before the buffer otherwise.
            for (std::size_t i = lag + 1; i < wet.size(); ++i) {
                // Each round keeps at most 2 * 0.37 = 0.74 of the last, so the echo fades by 60 dB
                // in about 23 rounds. This sum must stay below 1, or the echo would grow. The mean
                // of two neighbours takes more from high tones than from low ones.
                wet[i] = dry[i - lag] + 0.37 * (wet[i - lag] + wet[i - lag - 1]);
                samples[i] += strength * wet[i];
            }
        }
        return *this;
    }

    // Each call moves `chance` on, so adding, removing or reordering calls changes all random
    // choices that follow in this sound.
    double between(double low, double high) { return std::uniform_real_distribution(low, high)(chance); }

    // Ends in silence, in 16 bits.
    void write(const std::string& path, double loudness) {
        // The last quarter fades to exactly zero, so that a tone that still rings isn't cut with a
        // click. This alters the samples, so a second write() would fade them twice. It happens
        // before save() measures the loudness.
        const std::size_t fade = samples.size() / 4;
        for (std::size_t i = 0; i < fade; ++i)
            samples[samples.size() - 1 - i] *= 0.5 - 0.5 * std::cos(pi * double(i) / double(fade));
        save(path, loudness);
    }

private:
    std::size_t indexOf(double seconds) const { return std::size_t(std::lround(seconds * rate)); }

    // The loudest tenth of a second. Low tones count less: a phone's loudspeaker hardly has them.
    double loudest() const {
        // The share of a simple filter that weakens what lies below about 500 Hz. At 22050 Hz it
        // is about 0.875.
        const double share = 1 / (1 + 2 * pi * 500 / rate);
        const std::size_t window = indexOf(0.1);
        std::vector<double> power(samples.size());
        double high = 0, last = 0, sum = 0, most = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            high = share * (high + samples[i] - last);
            last = samples[i];
            sum += power[i] = high * high;
            // `sum` holds just the last 0.1 s: what leaves the window is taken off again, so that
            // one pass is enough.
            if (i >= window) sum -= power[i - window];
            most = std::max(most, sum);
        }
        // Divides by the whole window even if the sound is shorter. An even sound of 0.05 s fills
        // half of it, measures 0.71 of its level and is therefore written louder, as the ear takes
        // short sounds for quieter.
        return std::sqrt(most / double(window));
    }

    // `loudness` in decibels below the loudest possible. What would rise above that is rounded off.
    void save(const std::string& path, double loudness) const {
        // The loudness is a negative number of decibels: -20 sets the loudest tenth of a second to
        // 0.1 of full scale. The sound must not be silent, since its measured loudness is the
        // divisor. A single blow's force therefore cancels out; forces matter only between layers.
        const double scale = std::pow(10, loudness / 20) / loudest();
        std::vector<short> rounded;
        for (const double value : samples) {
            constexpr double knee = 0.6, top = 0.95;
            const double size = std::abs(value * scale);
            // Below 0.6 nothing changes. Above it the curve goes on with the same slope and bends
            // towards 0.95: a size of 1 becomes about 0.885. So the product with 32767 stays
            // within a short.
            const double kept = size < knee ? size : knee + (top - knee) * std::tanh((size - knee) / (top - knee));
            rounded.push_back(short(std::lround(std::copysign(kept, value) * 32767)));
        }

        SF_INFO format{};
        format.samplerate = rate;
        format.channels = 1;
        format.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
        // There is no file to ask at this point, so the null pointer asks the library for the
        // error of the failed opening.
        if (!file) throw Exception("can't write " + path + ": " + sf_strerror(nullptr));
        sf_write_short(file, rounded.data(), sf_count_t(rounded.size()));
        sf_close(file);
    }

    // Two elastic bodies press on each other in a rounded pulse. Its area is the force, however long it lasts.
    std::vector<double> forceOf(const Blow& blow) const {
        std::vector<double> force(samples.size());
        double area = 0;
        for (std::size_t i = 0; i < force.size(); ++i) {
            const double phase = (double(i) / rate - blow.at) / blow.contact;
            // Outside the contact the force stays zero. The bounds also keep the sine above zero,
            // as a negative number to the power of 1.5 is no number.
            if (phase > 0 && phase < 1) area += force[i] = std::pow(std::sin(pi * phase), 1.5);
        }
        // After this the samples of the pulse add up to blow.force. A short blow is thus high and
        // a long one flat, with the same push. At least one sample must lie inside the contact and
        // the sound, or the area is zero.
        for (double& value : force) value *= blow.force / area;
        return force;
    }

    // Each tone is a resonator that needs only its last two values: the force pushes it, and it
    // swings on by itself at its pitch.
    void ring(const std::vector<double>& force, const Tone& tone) {
        const double angle = 2 * pi * tone.hertz / rate;
        // Leaves out tones near or above half the rate, which can't be held by the samples. At
        // 22050 Hz the limit is about 9920 Hz, so the ball's tone of 10700 Hz rings only in sounds
        // of 44100 Hz.
        if (angle > 0.9 * pi) return;
        // What remains from one sample to the next, so that a thousandth is left after `ring`
        // seconds. For 0.040 s at 44100 Hz it is about 0.9961. The ring must be above zero.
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
            // Follows a rising force at once, but falls by no more than 60 dB in 0.05 s, so the
            // rustle outlasts a short blow a little.
            pressure = std::max(force[i], pressure * std::pow(0.001, 1 / (0.05 * rate)));
            const double noise = double(random()) / double(std::minstd_rand::max()) * 2 - 1;
            smooth += 0.15 * (noise - smooth);
            samples[i] += loudness * pressure * smooth;
        }
    }

    int rate;
    std::vector<double> samples;
    // Drawn from by rush() and between() only; room() and rustle() have generators of their own.
    std::minstd_rand chance;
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
// The numbers after the tones are the knock and then the rustle. The rustle is left out here and
// so stays 0, as for the ball.
static const Body cue = {
    {{410, 0.035, 0.5}, {870, 0.032, 0.9}, {1380, 0.026, 1.0}, {2150, 0.018, 0.8}, {2760, 0.014, 0.6}}, 0.6};
static const Body cushion = {{{92, 0.110, 0.3},
                              {148, 0.100, 0.4},
                              {235, 0.080, 0.7},
                              {370, 0.055, 0.9},
                              {560, 0.035, 0.8},
                              {840, 0.028, 0.7},
                              {1260, 0.020, 0.5},
                              {1900, 0.012, 0.3}},
                             0.3,
                             1.0};
static const Body leather = {{{105, 0.120, 0.2},
                              {170, 0.100, 0.4},
                              {290, 0.070, 0.7},
                              {450, 0.050, 1.0},
                              {720, 0.035, 0.8},
                              {1080, 0.026, 0.6},
                              {1600, 0.018, 0.35}},
                             0.3,
                             2.0};
static const Body trough = {{{310, 0.050, 0.5}, {640, 0.040, 0.9}, {1120, 0.030, 0.8}, {1900, 0.020, 0.5}}, 0.4};
// A small wooden bar under a soft mallet: a quick knock, then a quieter tone. Its overtones lie where a maker of
// marimbas tunes them.
static Body bar(double hertz, double ring) {
    // The first two tones lie almost together: the louder one dies in a quarter of the time, and
    // the quieter one carries the note on.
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
    // The first two tones are so close that they beat against each other: at 1174.66 Hz they
    // differ by about 4.7 Hz, which makes the sound shimmer.
    return {{{hertz, ring, 1.0},
             {hertz * 1.004, ring * 0.9, 0.6},
             {hertz * 2.41, ring * 0.55, 0.55},
             {hertz * 3.02, ring * 0.4, 0.3},
             {hertz * 4.53, ring * 0.25, 0.25}},
            0.2};
}

static void writeInterface(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/" + name + ".wav"; };
    // No tones and no knock: only the rustle is left, and the blow of 0.2 s below gives it its
    // slow rise and fall.
    const Body cloth = {{}, 0, 1.0};

    Sound(0.050, 44100).strike(ball, {0, 0.0003, 1}, 0.85).write(path("click"), -27);
    Sound(0.240, 22050).strike(cloth, {0, 0.2, 1}).write(path("screen_open"), -28);
    Sound(0.160, 22050).strike(bar(D4, 0.2), {0, 0.0008, 1}).write(path("modal_open"), -24);
    Sound(0.900, 44100).strike(brass(D6, 0.9), {0, 0.0003, 1}).write(path("bell"), -20);
    Sound(0.220, 44100)
        .strike(brass(2 * D6, 0.2), {0, 0.0001, 1})
        .strike(brass(2.25 * D6, 0.16), {0.035, 0.0001, 0.5})
        .write(path("clink"), -23);
    Sound(0.260, 22050)
        .strike(trough, {0, 0.001, 1}, 0.8)
        .strike(trough, {0.1, 0.001, 0.7}, 0.7)
        .write(path("refusal"), -22);

    Sound ticks(0.800, 22050);
    // The pitch climbs with each tick, from 1 to 1 + 11 / 16, about 1.69 times D5.
    for (int i = 0; i < 12; ++i) ticks.strike(bar(D5, 0.04), {0.05 * i, felt, 1}, 1 + i / 16.0);
    ticks.write(path("ticks"), -27);

    // The rarer the reward, the further its chime climbs.
    constexpr double climb[] = {D5, Fsharp5, A5, D6, 2 * Fsharp5, 2 * A5};
    // A chime of rarity n strikes n wooden bars and then brass on climb[n], so `climb` needs one
    // entry more than the highest rarity. Rarity 2 plays D5 and Fsharp5 and ends on A5 after 0.14
    // s.
    for (int rarity = 1; rarity <= 5; ++rarity) {
        Sound chime(0.9 + 0.12 * rarity, 22050);
        for (int i = 0; i < rarity; ++i) chime.strike(bar(climb[i], 0.4), {0.07 * i, felt, 0.7});
        chime.strike(brass(climb[rarity], 1.0), {0.07 * rarity, 0.0003, 0.6});
        chime.write(path("chime_" + std::to_string(rarity)), -21 + 0.5 * rarity);
    }
}

// So many people clap, and tire one after the other.
static void applaud(Sound& sound, int people, double seconds) {
    for (int person = 0; person < people; ++person) {
        const double hands = sound.between(900, 2200), pace = sound.between(0.19, 0.3);
        // Each person stops somewhere in the second half of the time, so the applause thins out
        // instead of ending at once.
        const double end = sound.between(0.5, 1) * seconds;
        // The gap between claps varies by a tenth either way, which keeps a person from sounding
        // like a machine. The factor 1.2 - at / end lets the claps grow weaker towards that
        // person's end.
        for (double at = sound.between(0, 0.3); at < end; at += pace * sound.between(0.9, 1.1))
            sound.rush(at, swell(0.001, 0.05, sound.between(0.5, 1) * (1.2 - at / end)), steady(hands), 0.6);
    }
}

// So many voices hold a vowel, given by the two pitches that the mouth favours, and bend it up or down.
static void call(Sound& sound, int people, double first, double second, double bend, double loudness) {
    // A pitch is loudest at the two favoured ones: on `first` its part gives 1, and 130 Hz beside
    // it one half. hum() asks this for each overtone, so voices of different pitch share one
    // vowel.
    const Course mouth = [=](double hertz) {
        return 1 / (1 + std::pow((hertz - first) / 130, 2)) + 0.7 / (1 + std::pow((hertz - second) / 160, 2));
    };
    for (int person = 0; person < people; ++person) {
        // `waver` goes straight into a sine, so 25 to 40 means about 4 to 6 trembles a second,
        // each of 1.2 percent of the pitch.
        const double pitch = sound.between(130, 310), waver = sound.between(25, 40);
        const Course line = glide(pitch, pitch * bend, sound.between(0.5, 1));
        sound.hum(
            sound.between(0, 0.25), swell(sound.between(0.2, 0.5), 2, loudness),
            [=](double time) { return line(time) * (1 + 0.012 * std::sin(time * waver)); }, mouth, 12);
    }
    sound.rush(0, swell(0.35, 2, loudness), steady(first), 0.4);
}

// Sparks that thin out.
static void crackle(Sound& sound, double at, double seconds, int count, double loudness) {
    for (int i = 0; i < count; ++i) {
        // The power crowds the sparks towards the beginning: a draw of 0.5 becomes about 0.31 of
        // the time. Later sparks are also weaker, down to nothing at the end.
        const double late = std::pow(sound.between(0, 1), 1.7);
        sound.rush(at + late * seconds, swell(0.0003, 0.012, loudness * (1 - late)), steady(sound.between(1500, 3400)),
                   0.7);
    }
}

// Some of each, so that no evening sounds like a record.
static void writeCrowds(const std::string& folder) {
    for (unsigned variant = 1; variant <= 3; ++variant) {
        const auto path = [&](const std::string& name) {
            return folder + "/crowd_" + name + '_' + std::to_string(variant) + ".wav";
        };
        // The seed makes the variants differ, yet each comes out the same in the next run. The
        // four sounds own separate generators, so a change to one leaves the others as they are.
        const unsigned dice = 10 + variant;
        Sound polite(1.8, 22050, dice), good(2.4, 22050, dice), great(3, 22050, dice), bad(1.6, 22050, dice);
        applaud(polite, 6, 1.5);
        polite.echo(0.2).write(path("polite"), -28);
        applaud(good, 16, 2);
        good.echo(0.2).write(path("good"), -24);
        applaud(great, 30, 2.6);
        call(great, 18, 680, 1500, 1.25, 0.25);
        great.echo(0.2).write(path("great"), -20);
        call(bad, 18, 480, 820, 0.72, 1);
        bad.echo(0.2).write(path("bad"), -24);
    }
}

// Halves an overtone at 500 Hz and leaves a fifth at 1000 Hz, on top of the division by n in
// hum().
static double mellow(double hertz) { return 1 / (1 + std::pow(hertz / 500, 2)); }

static void writeEffects(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/" + name + ".wav"; };

    Sound(0.5, 22050)
        .strike(bar(F4, 0.3), {0, 0.0008, 1})
        .strike(bar(D4, 0.4), {0.14, 0.0008, 1})
        .write(path("scratch"), -22);
    for (int size = 1; size <= 3; ++size) {
        Sound burst(0.3 + 0.2 * size, 22050);
        // The force grows with the size, so the thump gains on the rush and the sparks. How loud
        // the whole is depends on the last argument of write() alone: -26, -23 and -20.
        burst.strike(leather, {0, 0.002, 1.0 * size}, 0.8).rush(0, swell(0.01, 0.25 * size), glide(2400, 700, 0.4), 1);
        crackle(burst, 0.03, 0.2 * size, 10 * size, 1);
        burst.write(path("pocket_burst_" + std::to_string(size)), -29 + 3 * size);
    }
    Sound(0.9, 22050)
        .strike(cushion, {0, 0.004, 4}, 0.6)
        .rush(0, swell(0.005, 0.9), glide(1200, 120, 0.5), 1)
        .write(path("dead_ball"), -20);
    Sound fire(0.9, 22050), lightning(0.8, 22050);
    crackle(fire, 0.05, 0.7, 14, 0.6);
    fire.rush(0, swell(0.12, 1), glide(900, 300, 0.7), 0.9).write(path("fire_trail"), -26);
    crackle(lightning, 0, 0.55, 90, 2);
    // With even weights, hum() gives overtone n the loudness 1 / n, which is close to a sawtooth
    // and buzzes.
    lightning.hum(0, swell(0.01, 0.8, 0.4), glide(120, 90, 0.6), steady(1), 30).write(path("lightning"), -22);
    Sound(0.45, 22050)
        .strike(bar(A5, 0.2), {0, felt, 0.7})
        .strike(brass(D6, 0.4), {0.07, 0.0003, 0.5})
        .write(path("pocket_text"), -25);
}

// The shows of precious tables. In the menus they come again and again, so they hardly rise above the room.
static void writeTableShows(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/table_" + name + ".wav"; };
    // The sparks need the higher rate: their highest overtone reaches 3.4 * 1174.66 * 4.53, about
    // 18100 Hz, which ring() would leave out at 22050 Hz.
    Sound sparks(1.2, 44100), globe(1.6, 22050), lasers(2.2, 22050);
    for (int i = 0; i < 14; ++i)
        sparks.strike(brass(sparks.between(2, 3.4) * D6, 0.3),
                      {0.05 * i + sparks.between(0, 0.04), 0.0001, 1.0 / (i + 4)});
    sparks.write(path("sparks"), -29);
    crackle(globe, 0, 1.3, 60, 1);
    globe.hum(0, swell(0.3, 1.6, 0.25), steady(100), steady(1), 16).write(path("globe"), -32);
    lasers.hum(0, swell(0.15, 3, 0.5), glide(70, 110, 0.5), mellow, 14)
        .rush(0, swell(0.05, 0.5, 0.3), glide(3000, 700, 0.4), 0.3)
        .write(path("lasers"), -30);
}

// A target on the cloth: its rings answer a ball that rolls over them, the higher the nearer to the middle.
static void writeTarget(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/target_" + name + ".wav"; };
    // Ordered from the middle outwards: ring 1 takes climb[0], the highest. The order also serves
    // the two melodies below.
    constexpr double climb[] = {D6, A5, Fsharp5, D5, A4, A4 * 5 / 6};
    for (int ring = 1; ring <= 6; ++ring)
        Sound(0.25, 22050)
            .strike(bar(climb[ring - 1], 0.16), {0, felt, 1})
            .write(path("ring_" + std::to_string(ring)), -30);

    Sound appears(0.8, 22050), leaves(0.6, 22050);
    for (int i = 0; i < 3; ++i) {
        // The indexes 4, 2, 0 climb from A4 over Fsharp5 to D6 and grow louder; leaving plays 0,
        // 2, 4, the same notes downwards and fading.
        appears.strike(bar(climb[4 - 2 * i], 0.3), {0.06 * i, felt, 0.5 + 0.2 * i});
        leaves.strike(bar(climb[2 * i], 0.2), {0.06 * i, felt, 1 - 0.2 * i});
    }
    appears.rush(0, swell(0.2, 0.5, 0.05), glide(900, 2600, 0.4), 0.8).write(path("appears"), -26);
    leaves.write(path("leaves"), -28);

    Sound hit(1.3, 22050);
    hit.strike(bar(D5, 0.4), {0, felt, 0.7})
        .strike(bar(A5, 0.4), {0.07, felt, 0.7})
        .strike(brass(D6, 1), {0.14, 0.0003, 0.7});
    crackle(hit, 0.16, 0.5, 16, 0.12);
    hit.write(path("hit"), -19);
    Sound(0.3, 22050).strike(cushion, {0, 0.001, 1}, 0.7).write(path("miss"), -25);
}

static void writeRooms(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/room_" + name + ".wav"; };
    Sound(0.9, 22050)
        .strike(brass(2350, 0.5), {0, 0.0002, 1})
        .strike(brass(2710, 0.4), {0.13, 0.0002, 0.6})
        .echo(0.3)
        .write(path("glasses"), -35);
    Sound(1.4, 22050)
        .strike(cue, {0, 0.0008, 0.6})
        .strike(ball, {0.3, 0.0004, 1})
        .strike(cushion, {0.75, 0.002, 0.3})
        .echo(0.4)
        .write(path("far_balls"), -39);
    // The two notes are slightly off a pure fifth: the third overtone of 98 Hz lies at 294 Hz and
    // the second of 147.5 Hz at 295 Hz, so they beat once a second.
    Sound(3, 22050)
        .hum(0, swell(0.7, 3), steady(98), mellow, 8)
        .hum(0, swell(0.7, 3, 0.5), steady(147.5), mellow, 6)
        .echo(0.4)
        .write(path("horn"), -37);
    Sound(4, 22050).rush(0, swell(1.3, 4), glide(350, 1500, 2), 1.2).write(path("wave"), -33);

    Sound coins(1.3, 22050), ice(2.2, 22050), firework(1.8, 22050);
    for (int i = 0; i < 9; ++i)
        coins.strike(brass(coins.between(2300, 2900), 0.2), {0.08 * i + coins.between(0, 0.04), 0.0002, 1});
    coins.echo(0.3).write(path("coins"), -36);
    for (int i = 0; i < 4; ++i)
        ice.strike(brass(D4 / 2 * std::pow(2, (43 - i * 5) / 12.0), 1.4), {0.19 * i, 0.0003, 1});
    ice.echo(0.4).write(path("ice"), -38);
    crackle(firework, 0.3, 1, 40, 0.3);
    firework.rush(0, swell(0.006, 0.9), glide(300, 80, 0.3), 1).echo(0.4).write(path("firework"), -34);
}

static void writeAll(const std::string& folder) {
    const auto path = [&](const std::string& name) { return folder + "/" + name + ".wav"; };

    for (int i = 0; i < 16; ++i) {
        // Neighbours differ in pitch, and balls that are struck in the same frame don't sound in the same moment.
        const int step = i * 7 % 16;
        const double pitch = 0.97 + 0.06 * step / 15, delay = 0.0006 * (i * 5 % 16);
        char name[16];
        std::snprintf(name, sizeof name, "ball_%02d", i);
        Sound(0.160, 44100).strike(ball, {delay, 0.00013, 1}, pitch).room(0.03).write(path(name), -28);
    }
    Sound(0.160, 44100).strike(cue, {0, 0.0005, 1}).room(0.03).write(path("cue"), -26);
    Sound(0.200, 22050).strike(cushion, {0, 0.0006, 1}).room(0.03).write(path("cushion"), -28);
    Sound(0.500, 44100)
        .strike(leather, {0, 0.0012, 1})
        .strike(trough, {0.165, 0.0006, 0.50})
        .strike(trough, {0.285, 0.0007, 0.30}, 0.94)
        .strike(ball, {0.345, 0.0003, 0.10}, 0.9)
        .room(0.03)
        .write(path("pocket"), -22);

    Sound(0.045, 22050).strike(bar(Fsharp5, 0.05), {0, felt, 1}).write(path("button_press"), -27);
    Sound(0.045, 22050).strike(bar(A5, 0.05), {0, felt, 1}).write(path("button_release"), -30);
    Sound(0.110, 22050).strike(bar(Fsharp5, 0.12), {0, felt, 1}).write(path("quick_aim"), -27);
    Sound(0.200, 22050)
        .strike(bar(A4, 0.15), {0, felt, 0.8})
        .strike(bar(D5, 0.18), {0.060, felt, 1})
        .write(path("zoom_in"), -27);
    Sound(0.200, 22050)
        .strike(bar(D5, 0.15), {0, felt, 0.8})
        .strike(bar(A4, 0.18), {0.060, felt, 1})
        .write(path("zoom_out"), -27);
}

// The try block spans the whole body, so a failure in any group ends the run with 1. Sounds
// written before it stay in the folder.
int main(int count, char** arguments) try {
    offerHelp(count, arguments, "sounds [FOLDER]");
    const std::string folder = count > 1 ? arguments[1] : "content/sounds";
    writeAll(folder);
    writeInterface(folder);
    writeEffects(folder);
    writeCrowds(folder);
    writeTableShows(folder);
    writeTarget(folder);
    writeRooms(folder);
    return 0;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
