/*
 * Plays computed tones and a short ogg file through Audio and judges the result by time and by
 * measured loudness. Without a device, step alone moves the clips on. With a recorder, record
 * hands back the mixed sound as interleaved stereo floats, which level and largestStep take apart
 * by channel. Settings count while a voice is playing, so two of the tests write to them between
 * steps.
 */
#include <cmath>
#include <fstream>
#include <gmock/gmock.h>
#include <iterator>
#include <numbers>

#include "engine/audio/Audio.h"

using testing::ElementsAre;

static std::shared_ptr<AudioClip> tone(float seconds, float hertz = 1000) {
    std::vector<std::int16_t> samples(std::size_t(seconds * 48000));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = std::int16_t(16000 * std::sin(2 * std::numbers::pi * hertz * double(i) / 48000));
    return std::make_shared<AudioClip>("tone", 1, 48000, std::move(samples));
}

// Root mean square of one side, 0 or 1, of interleaved stereo. The sound must hold at least one
// frame, or the division is 0/0.
static float level(const std::vector<float>& sound, int channel) {
    double sum = 0;
    for (std::size_t i = std::size_t(channel); i < sound.size(); i += 2) sum += double(sound[i]) * sound[i];
    return float(std::sqrt(sum / double(sound.size() / 2)));
}

TEST(Audio, SilentClipsKeepTime) {
    Audio audio;
    Voice once, fast, endless;
    fast.settings.pitch = 2;
    endless.settings.loop = true;
    endless.settings.volume = 0.5;
    for (Voice* voice : {&once, &fast, &endless}) voice->play(audio, tone(0.1f));
    // The clip lasts 0.1 s, at pitch 2 only 0.05 s. The checks fall at 0.04 s, where all play, at
    // 0.06 s, where the fast one is over, and at 0.11 s, where the plain one is too.
    audio.step(0.04f);
    EXPECT_TRUE(once.isPlaying() && fast.isPlaying() && endless.isPlaying());
    audio.step(0.02f);
    EXPECT_TRUE(once.isPlaying() && !fast.isPlaying());
    audio.step(0.05f);
    EXPECT_FALSE(once.isPlaying());
    audio.step(10);
    EXPECT_TRUE(endless.isPlaying());
    endless.settings.loop = false;  // the last round still sounds to its end
    audio.step(0.01f);
    EXPECT_TRUE(endless.isPlaying());
    audio.step(0.1f);
    EXPECT_FALSE(endless.isPlaying());
    EXPECT_THAT(audio.played(), ElementsAre(PlayedClip{"tone", 1}, PlayedClip{"tone", 1}, PlayedClip{"tone", 0.5}));
}

static std::shared_ptr<AudioClip> music() {
    std::ifstream stream("tests/engine/audio/tone.ogg", std::ios::binary);
    const std::string file{std::istreambuf_iterator(stream), {}};
    return AudioClip::read("tone", std::as_bytes(std::span(file)));
}

TEST(Audio, MusicIsHeardOnceOrForEver) {
    Audio audio;
    audio.openRecorder();
    Voice once, loop;
    loop.settings.loop = true;
    // Records first and then steps by the same time, so that Audio has caught up with the recorded
    // span when isPlaying is asked.
    const auto heard = [&](float seconds) {
        const float loudness = level(audio.record(seconds), 0);
        audio.step(seconds);
        return loudness;
    };
    once.play(audio, music());
    EXPECT_GT(heard(0.2f), 0.1f);
    heard(0.1f);
    EXPECT_FALSE(once.isPlaying());
    EXPECT_EQ(heard(1), 0);
    loop.play(audio, music());
    // Five seconds are twenty rounds of the quarter-second file, and no single second may fall
    // silent.
    for (int second = 0; second < 5; ++second) EXPECT_GT(heard(1), 0.1f);
}

TEST(Audio, ATuneBeginsInAShortFrameAndIsSoonFarAhead) {
    const auto device = AudioDevice::openRecorder();
    const auto channel = device->start(music(), {.loop = true}, 0);
    device->step();
    // The queue may grow only a little in the first two steps, so that beginning a tune costs no
    // long frame. After that it must reach 5 s, even though the long frame has just used up half a
    // second.
    EXPECT_LT(device->secondsQueued(channel), 1.5f);
    device->step();
    EXPECT_LT(device->secondsQueued(channel), 2.5f);
    device->record(0.5f);  // a long frame
    device->step();
    EXPECT_GE(device->secondsQueued(channel), 5);
}

TEST(Audio, NothingStopsWithAClick) {
    Audio audio;
    audio.openRecorder();
    const auto largestStep = [&](const std::vector<float>& sound) {
        float largest = 0;
        // Neighbours on the same side are two values apart; comparing i with i - 1 would measure
        // left against right.
        for (std::size_t i = 2; i < sound.size(); ++i) largest = std::max(largest, std::abs(sound[i] - sound[i - 2]));
        return largest;
    };
    // A wave of 1000 Hz lasts 0.001 s, so these moments stop it at 0.1, 0.3, 0.5 and 0.7 of a
    // round. At 0.3 it stands at 0.95 of its height, and a hard cut would be a jump of about seven
    // usual steps.
    for (const float moment : {0.0201f, 0.0203f, 0.0205f, 0.0207f}) {
        Voice voice;
        voice.play(audio, tone(1));
        std::vector<float> heard = audio.record(moment);
        const float usual = largestStep(heard);
        voice.stop();
        // Appended to the first recording, so that the seam between the two is measured as well.
        std::ranges::copy(audio.record(0.1f), std::back_inserter(heard));
        EXPECT_LE(largestStep(heard), usual * 1.01f);
        for (int frame = 0; frame < 5; ++frame) audio.step(0.02f);
    }
}

// The device is asked for again every two seconds, as long as there is none.
TEST(Audio, SoundComesBackWithItsDevice) {
    Audio audio;
    bool isThere = false;
    int tries = 0;
    audio.open([&] { return ++tries, isThere ? AudioDevice::openRecorder() : nullptr; });
    Voice voice;
    voice.play(audio, tone(60));
    // Five seconds without a device make tries at 0, 2 and 4 s. The one at 6 s succeeds, and the
    // tone of 60 s is still playing by then.
    for (int frame = 0; frame < 50; ++frame) audio.step(0.1f);
    EXPECT_EQ(tries, 3);
    isThere = true;
    for (int frame = 0; frame < 20; ++frame) audio.step(0.1f);
    EXPECT_EQ(tries, 4);
    EXPECT_GT(level(audio.record(0.1f), 0), 0.1f);
}

TEST(Audio, VoicesOutliveTheirDeviceAndTheSound) {
    // Declared outside the block so that it outlives the Audio it plays on; asking it afterwards
    // must simply give false.
    Voice voice;
    {
        Audio audio;
        voice.play(audio, tone(1));
        audio.openRecorder();  // takes over what plays already
        EXPECT_GT(level(audio.record(0.1f), 0), 0.1f);
    }
    EXPECT_FALSE(voice.isPlaying());
}

TEST(Audio, SettingsAreHeard) {
    Audio audio;
    audio.openRecorder();
    Voice voice;
    // The tone is high so that lower brightness takes away much of it, and long enough to last
    // through all the recordings below.
    voice.play(audio, tone(10, 9000));
    const auto heard = [&](VoiceSettings settings, int side) {
        // Replaces the settings as a whole, so nothing from an earlier call remains.
        voice.settings = settings;
        audio.step(0.1f);
        audio.record(0.1f);  // changes are faded over
        return level(audio.record(0.1f), side);
    };
    const float full = heard({}, 0);
    EXPECT_NEAR(heard({.volume = 0.5}, 0), full / 2, full / 50);
    EXPECT_LT(heard({.brightness = 0.1f}, 0), full / 3);
    EXPECT_GT(heard({.direction = {1, 0, 0}}, 1), 3 * heard({.direction = {1, 0, 0}}, 0));
    voice.stop();
    audio.record(0.1f);
    EXPECT_EQ(level(audio.record(0.1f), 0), 0);
}
