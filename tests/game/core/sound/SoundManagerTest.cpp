/*
 * Drives the sound manager through frames of simulated time and reads the volumes and clips of its
 * sources. Music is checked for the order of its fades, for muting and for the switch kept for
 * each player. Effects are checked for the number of channels, for equal sounds in one frame and
 * for the volumes they come back to.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "game/core/sound/SoundManager.h"
#include "tests/support/HeadlessTest.h"

namespace {

class SoundManagerTest : public HeadlessTest {
protected:
    static SoundManager::Clip clipOf(const char* name) {
        return std::make_shared<AudioClip>(name, 1, 1000, std::vector<std::int16_t>(5000));
    }

    SoundManager& sounds = createObject("Sounds")->addComponent<SoundManager>();
    // Has to follow the manager in this list, because the source is looked up as soon as the
    // member is built.
    AudioSource& music = find<AudioSource>("Music");
    const SoundManager::Clip one = clipOf("one"), other = clipOf("other");
};

TEST_F(SoundManagerTest, NewMusicWaitsUntilTheOldHasFadedOut) {
    sounds.playMusic(one, 0);
    sounds.playMusic(other, 0.5f);
    headless.run(0.25f);
    EXPECT_EQ(music.clip(), one);
    // Full volume is 0.3, so halfway through the half-second fade 0.15 is left. The tolerance
    // allows for the length of a frame.
    EXPECT_NEAR(music.volume(), 0.15, 0.02);
    headless.run(1);
    EXPECT_EQ(music.clip(), other);
    EXPECT_FLOAT_EQ(music.volume(), 0.3f);

    sounds.stopMusic(0.5f);
    // The same clip is asked for while it fades out. Fading out and in again takes one second, so
    // after 1.2 the stop must not have won.
    sounds.playMusic(other, 0.5f);
    headless.run(1.2f);
    EXPECT_TRUE(music.isPlaying()) << "it was asked for again while it faded out";
}

TEST_F(SoundManagerTest, MusicFadesWhereSomethingElseIsHeardForAWhile) {
    sounds.playMusic(one, 0);
    sounds.muteMusic();
    headless.run(0.25f);
    EXPECT_NEAR(music.volume(), 0.15, 0.02);
    headless.run(0.5f);
    EXPECT_EQ(music.volume(), 0);
    // Chosen while the music is muted; it is heard once the muting ends, and then fades in.
    sounds.playMusic(other);
    sounds.restoreMutedMusic();
    headless.run(0.25f);
    EXPECT_EQ(music.clip(), other);
    EXPECT_NEAR(music.volume(), 0.15, 0.02);
    headless.run(0.5f);
    EXPECT_FLOAT_EQ(music.volume(), 0.3f);
}

TEST_F(SoundManagerTest, SwitchesBelongToThePlayerAndWinOverAFade) {
    sounds.setUserId("ann");
    sounds.playMusic(one, 0.5f);
    frames(5);
    // Comes in the middle of the fade-in, which must not raise the volume again afterwards; nor
    // may the end of a muting.
    sounds.setMusicState(false);
    headless.run(1);
    EXPECT_EQ(music.volume(), 0);
    sounds.muteMusic();
    sounds.restoreMutedMusic();
    EXPECT_EQ(music.volume(), 0);

    // A manager without a user id starts with the switch as the last player left it.
    EXPECT_FALSE(createObject("BeforeTheNextLogin")->addComponent<SoundManager>().isMusicOn());
    sounds.setUserId("ben");
    EXPECT_FLOAT_EQ(music.volume(), 0.3f);
}

TEST_F(SoundManagerTest, EffectsShareTenChannelsAndAreDuckedAndMuted) {
    AudioSource* const loop = sounds.loopSfx(one);
    EXPECT_FALSE(sounds.loopSfx(one));
    AudioSource* const shot = sounds.playSfx(other);
    EXPECT_EQ(sounds.playSfx(other), shot) << "equal sounds of one frame are one";
    // The loop and the first shot hold two of the ten channels; eight more fill them. Each needs a
    // new frame, or it would count as the same sound.
    for (int i = 2; i < 10; ++i) {
        headless.frames();
        EXPECT_TRUE(sounds.playSfx(other));
    }
    headless.frames();
    EXPECT_FALSE(sounds.playSfx(other));

    sounds.duckSfx();
    EXPECT_EQ(std::pair(loop->volume(), shot->volume()), std::pair(0.05f, 0.2f));
    sounds.muteSFX();
    // Ending the ducking must not undo the muting; full volume returns with the next call.
    sounds.restoreDuckedSfx();
    EXPECT_EQ(shot->volume(), 0);
    sounds.restoreMutedSFX();
    EXPECT_EQ(shot->volume(), 1);

    sounds.stopAllLoopingSfx(0.5f);
    headless.run(0.6f);
    EXPECT_FALSE(sounds.isPlaying(one));
    // The loop can start again once its fade is over, and it gets the channel it had before.
    EXPECT_EQ(sounds.loopSfx(one), loop);
}

}  // namespace
