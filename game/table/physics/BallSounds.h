// Lets the blows of the balls sound. Few of a kind sound at once, and of those in one frame the hardest come first, so
// that a break is a crack and no rattle.
#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class AudioClip;
class AudioSource;

class BallSounds : public Component {
public:
    static void describe(TypeDescription<BallSounds>& type);
    enum class Kind { ball, cushion, pocket };
    // `speed` as a share of the fastest possible.
    void play(Kind kind, std::shared_ptr<AudioClip> clip, float speed);

protected:
    void onLate() override;

private:
    struct Blow {
        Kind kind;
        std::shared_ptr<AudioClip> clip;
        float speed;
    };
    AudioSource* idleSource(Kind kind);

    std::vector<Blow> blows;
    std::array<std::vector<Ref<AudioSource>>, 3> sources;  // by kind
};
