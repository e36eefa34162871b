/*
 * Checks which clip a cue picks and which sounds a change of state stops, with no real mixer
 * involved. Speakers stands in for the game's audio player: it enters itself with
 * AnimationAudioPlayer on waking, and then notes the names of the clips it is told to play and to
 * stop. The tests compare these two strings, so Speakers has to exist before a cue plays.
 */
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/ui/toolkit/AudioClipPlayerPlugin.h"
#include "game/ui/toolkit/AudioStateManager.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;

namespace {

// Each clip gets a source of its own.
class Speakers : public Component, public IClipAudioPlayer {
public:
    static void describe(TypeDescription<Speakers>& type) { type.name("Speakers").base<Component>(); }
    // Names are joined without a separator, so the strings give the order as well as the number of
    // calls.
    std::string played, stopped;

    std::unique_ptr<AudioPlayerPlugin> createPlugin(AnimationAudioPlayer& owner) override {
        return std::make_unique<AudioClipPlayerPlugin>(owner);
    }
    AudioSource* playSfx(const std::shared_ptr<AudioClip>& clip, float, float, bool) override {
        played += clip->name();
        auto& source = createObject("Source", &object())->addComponent<AudioSource>();
        source.setClip(clip);
        source.play();
        return &source;
    }
    // There is no fading here: the source stops and the callback runs before the call returns.
    void stopSfx(AudioSource& source, bool, float, std::function<void()> onStopped) override {
        stopped += source.clip()->name();
        source.stop();
        onStopped();
    }

protected:
    void onWake() override { AnimationAudioPlayer::addAudioPlayer(this); }
};

class UIAudioTest : public HeadlessTest {
protected:
    static std::shared_ptr<AudioClip> clip(char name) {
        // 48000 zero samples at 48000 a second: one second of silence.
        return std::make_shared<AudioClip>(std::string(1, name), 1, 48000, std::vector<std::int16_t>(48000));
    }
    // The object is inactive while the cue is filled, so that the component wakes with its clips
    // and its order in place.
    static AnimationAudioPlayer& cue(std::string_view clips, bool inOrder = false) {
        Object& object = *createObject("Cue");
        object.setActive(false);
        auto& cue = object.addComponent<AnimationAudioPlayer>();
        for (const char name : clips) cue.audioClips.push_back(clip(name));
        cue.playInOrder = inOrder;
        object.setActive(true);
        return cue;
    }
    std::string play(AnimationAudioPlayer& cue, int times) {
        // Earlier plays are dropped, so the result covers this call alone.
        speakers.played.clear();
        while (times-- > 0) cue.playClip();
        return speakers.played;
    }
    Speakers& speakers = createObject("Speakers")->addComponent<Speakers>();
};

TEST_F(UIAudioTest, ClipsTakeTurns) {
    // A cue that plays in order starts with its second clip and comes to the first one last.
    EXPECT_EQ(play(cue("ABC", true), 6), "BCABCA");
    EXPECT_EQ(play(cue("A"), 2), "AA");
    EXPECT_EQ(play(cue(""), 2), "");
    // Without a fixed order the clips are shuffled in rounds: every three plays contain each clip
    // once, and a round doesn't open with the clip that closed the one before.
    const std::string order = play(cue("ABC"), 60);
    for (std::size_t i = 0; i < order.size(); i += 3) {
        EXPECT_THAT(order.substr(i, 3), testing::UnorderedElementsAre('A', 'B', 'C'));
        if (i > 0) EXPECT_NE(order[i], order[i - 1]);
    }
    // Two entries with the same clip. The rule against repeats can't be met here, and looking for
    // a different clip must not go on for ever.
    auto& same = cue("A");
    same.audioClips.push_back(same.audioClips.front());
    EXPECT_EQ(play(same, 5), "AAAAA");  // there is no other one to wait for
}

TEST_F(UIAudioTest, ANewStateFadesOutTheOthers) {
    // The template below names AudioStateManager, which has to be registered before the text is
    // read.
    registerGameTypes();
    Object& button = make("object Button\n  AudioStateManager press=sounds/ButtonPress release=sounds/ButtonRelease");
    auto& states = *button.getComponent<AudioStateManager>();
    states.PlayPress();
    EXPECT_EQ(speakers.stopped, "");
    states.PlayRelease();
    EXPECT_EQ(speakers.stopped, "button_press");
    // A state without a clip still silences the one before it, so in the end everything that was
    // played has been stopped.
    states.PlayToggle();  // has no sound of its own
    EXPECT_EQ(speakers.played, "button_pressbutton_release");
    EXPECT_EQ(speakers.stopped, speakers.played);
}

}  // namespace
