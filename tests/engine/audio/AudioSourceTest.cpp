/*
 * Drives an AudioSource through whole game frames and checks when it plays and how loud. The
 * fixture makes an application first, then a clip of 100 samples at 1000 Hz, which is 0.1 s or six
 * frames, and an object that carries the source. The distance test reads its volumes back from
 * gameAudio, where every play leaves an entry.
 */
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"

using testing::ElementsAre;

class AudioSources : public testing::Test {
protected:
    void frames(int count) {
        for (int i = 0; i < count; ++i) gameFrame().run(1.f / 60);
    }
    std::shared_ptr<Application> app = makeOwner<Application>();
    std::shared_ptr<AudioClip> clip = std::make_shared<AudioClip>("knock", 1, 1000, std::vector<std::int16_t>(100));
    Object* object = createObject("source");
    AudioSource& source = object->addComponent<AudioSource>();
};

TEST_F(AudioSources, PlayOnlyWhileActiveWithAClip) {
    source.play();
    EXPECT_FALSE(source.isPlaying()) << "no clip";
    source.setClip(clip);
    source.play();
    EXPECT_TRUE(source.isPlaying());
    frames(5);
    EXPECT_TRUE(source.isPlaying());
    // Five frames are 0.083 s and seven are 0.117 s, so the end of the clip lies between the two
    // checks.
    frames(2);
    EXPECT_FALSE(source.isPlaying()) << "0.1 s are over";

    source.play();
    source.setEnabled(false);
    EXPECT_FALSE(source.isPlaying());
    source.play();
    EXPECT_FALSE(source.isPlaying());
    source.setEnabled(true);
    source.play();
    source.setClip(std::make_shared<AudioClip>("other", 1, 1000, std::vector<std::int16_t>(100)));
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioSources, StandStillWhileTheApplicationIsPaused) {
    source.setClip(clip);
    source.play();
    app->pause(true);
    frames(10);
    app->pause(false);
    // These 30 s must not reach the clip: three frames later, at 0.05 s, it still plays, and after
    // seven it is over.
    gameFrame().run(30);  // the first frame counts the time away
    frames(3);
    EXPECT_TRUE(source.isPlaying());
    frames(4);
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioSources, FadeWithTheDistanceFromTheEar) {
    source.setClip(clip);
    source.setVolume(0.5);
    source.setMinDistance(2);
    source.setMaxDistance(10);
    Object& eye = *createObject("Eye");
    eye.tag = "MainCamera";
    eye.addComponent<Camera>().transform().setPosition({0, 0, -4});
    frames(1);
    source.play();
    source.setSpatialBlend(1);
    source.play();
    source.setRollOff(RollOff::Linear);
    source.play();
    object->transform().setPosition({0, 0, 100});
    source.play();
    source.setRollOff(RollOff::Logarithmic);
    source.play();
    std::vector<float> volumes;
    // The ear is 4 away at first: without blend 0.5, logarithmic 0.5 * 2/4, linear 0.5 *
    // (10-4)/(10-2). At 104 linear gives 0, while logarithmic stops falling at the maximum
    // distance: 0.5 * 2/10.
    for (const PlayedClip& played : gameAudio().played()) volumes.push_back(played.volume);
    EXPECT_THAT(volumes, ElementsAre(0.5f, 0.25f, 0.375f, 0, 0.1f));
}
