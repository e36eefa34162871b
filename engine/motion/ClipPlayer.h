// Plays clips on its object without any states: one, or several at a time.
#pragma once
#include "engine/motion/AnimatedComponent.h"
#include "engine/motion/AnimationClip.h"

class ClipRun;

// Settable while it plays.
struct ClipState {
    float time = 0;  // back at 0 when it has ended or was stopped
    float length = 0;
    float speed = 1;  // -1 plays backwards, from the end unless `time` is set
};

class ClipPlayer : public AnimatedComponent {
public:
    static void describe(TypeDescription<ClipPlayer>& type);
    ClipPlayer();
    ~ClipPlayer() override;

    std::shared_ptr<AnimationClip> clip;                // what `play` without a name plays
    std::vector<std::shared_ptr<AnimationClip>> clips;  // others, by name
    bool playOnEnable = false;

    // Beside what plays already. One that plays goes on; an unknown name does nothing.
    void play() { play(clip ? clip->name : std::string()); }
    void play(const std::string& name);
    void playOnly(const std::string& name);
    void stop();  // all of them; the values stay
    void stop(const std::string& name);
    bool isPlaying() const;
    bool isPlaying(const std::string& name) const;
    // An empty state for an unknown clip.
    ClipState& state(const std::string& name);

protected:
    void animate(float deltaTime) override;
    void onEnabled() override;
    void onDisabled() override;
    void onTemplateLoaded() override;

private:
    struct Playing;
    Playing* find(const std::string& name);

    std::vector<std::shared_ptr<Playing>> known;  // in the order in which they were first asked for
    ClipState none;
};
