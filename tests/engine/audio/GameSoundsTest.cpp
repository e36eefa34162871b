// The game's own sounds, mixed as they are heard at the table.
#include <algorithm>
#include <cmath>
#include <fstream>
#include <gmock/gmock.h>
#include <iterator>
#include <list>

#include "engine/audio/Audio.h"
#include "engine/audio/ImpactSound.h"

// A mix of the game's sounds that keeps everything heard since its start, so that peak covers the
// whole scene on both sides.
class Table {
public:
    Table() { audio.openRecorder(); }

    // Speed passes through impactSound to become volume and brightness, which are set before the
    // voice starts. A file that can't be opened leaves an empty string, for which AudioClip::read
    // throws, so a wrong name fails the test.
    void play(const std::string& name, float speed) {
        std::ifstream stream("content/sounds/" + name + ".wav", std::ios::binary);
        const std::string file{std::istreambuf_iterator(stream), {}};
        const ImpactSound impact = impactSound(speed);
        Voice& voice = voices.emplace_back();
        voice.settings = {.volume = impact.volume, .brightness = impact.brightness};
        voice.play(audio, AudioClip::read(name, std::as_bytes(std::span(file))));
    }

    void frame() {
        audio.step(1.f / 60);
        std::ranges::copy(audio.record(1.f / 60), std::back_inserter(heard));
    }

    float peak() const {
        float highest = 0;
        for (const float value : heard) highest = std::max(highest, std::abs(value));
        return highest;
    }

private:
    Audio audio;
    // A list, because its elements keep their address when more are added. Declared after audio,
    // the voices are destroyed before it.
    std::list<Voice> voices;
    std::vector<float> heard;
};

TEST(GameSounds, ABreakIsLoudAndNeverClips) {
    Table table;
    table.play("cue", 1);
    // The balls' own clicks, three at once, over the one thump that all cushions share.
    for (int frame = 0; frame < 24; ++frame) {
        if (frame % 4 == 0)
            for (int i = 0; i < 3; ++i) table.play("ball_" + std::to_string(10 + (frame + i) % 6), 1);
        if (frame % 8 == 0) table.play("cushion", 1);
        // Frame 16 is among the fullest: three balls, the cushion and the pocket start together,
        // on top of what still sounds from before.
        if (frame == 16) table.play("pocket", 1);
        table.frame();
    }
    EXPECT_GT(table.peak(), 0.5f);
    EXPECT_LT(table.peak(), 1);
}

TEST(GameSounds, ATouchIsBarelyHeard) {
    Table table;
    table.play("ball_00", 0.01f);
    for (int frame = 0; frame < 6; ++frame) table.frame();
    EXPECT_GT(table.peak(), 0.001f);
    // Quiet, but the lower bound above keeps it from being silent.
    EXPECT_LT(table.peak(), 0.02f);
}
