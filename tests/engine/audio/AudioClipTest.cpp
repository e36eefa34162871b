/*
 * Feeds wave and ogg bytes from memory to AudioClip::read and checks what comes out: format,
 * samples and length, a loop without a seam, and damaged input.
 */
#include <algorithm>
#include <fstream>
#include <gmock/gmock.h>
#include <iterator>

#include "engine/audio/MusicReader.h"
#include "engine/base/Exception.h"

static std::shared_ptr<AudioClip> read(const std::string& file) {
    return AudioClip::read("tone", std::as_bytes(std::span(file)));
}

using namespace std::string_literals;
// Each piece needs the s suffix, since a plain literal would end at its first zero byte.
static const std::string wavHeader = "RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0"s + "\1\0\1\0\x80\xbb\0\0\0\x77\1\0\2\0\x10\0"s;

TEST(AudioClip, ReadsWav) {
    const auto clip = read(wavHeader + "data\x08\0\0\0"s + "\0\0\xff\x7f\x00\x80\x01\0"s);
    EXPECT_EQ(clip->rate(), 48000);
    EXPECT_EQ(clip->channels(), 1);
    EXPECT_THAT(clip->samples(), testing::ElementsAre(0, 32767, -32768, 1));
    EXPECT_FLOAT_EQ(clip->length(), 4 / 48000.f);
}

TEST(AudioClip, MusicLoopsExactlyToTheSample) {
    std::ifstream stream("tests/engine/audio/tone.ogg", std::ios::binary);
    const auto clip = read({std::istreambuf_iterator(stream), {}});
    EXPECT_EQ(clip->channels(), 2);
    EXPECT_FLOAT_EQ(clip->length(), 0.25f);
    std::vector<std::int16_t> file(8000), heard;
    EXPECT_EQ(SoundFile("tone", clip->file()).read(file), file.size());
    EXPECT_NEAR(*std::ranges::max_element(file), 16384, 1000);

    MusicReader loop(clip, 0);
    while (heard.size() < 50000) std::ranges::copy(loop.next(0.4, true)->samples(), std::back_inserter(heard));
    // One round is 8000 values, so 50000 cross the seam six times; a value lost or doubled there
    // would shift what follows it.
    for (std::size_t i = 0; i < heard.size(); ++i) ASSERT_EQ(heard[i], file[i % file.size()]) << i;
}

TEST(AudioClip, SurvivesDamagedFiles) {
    EXPECT_THROW(read(""), Exception);
    EXPECT_THROW(read("no sound at all"), Exception);
    // The chunk claims 0x7ffffff0 bytes but four follow, so two 16-bit samples are the right
    // answer.
    EXPECT_EQ(read(wavHeader + "data\xf0\xff\xff\x7f"s + "\1\0\2\0"s)->samples().size(), 2u);  // promises 2 GB
}
