// The music that a scene brings along.
#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class AudioClip;

class SceneAudio : public Component {
public:
    static void describe(TypeDescription<SceneAudio>& type);

    std::vector<std::shared_ptr<AudioClip>> sfxClipLoops;  // the first one is played
    bool stopMusic = false;                                // when there is none
    void play();
};

// A theme's music, for the menus.
class ThemedMusic : public Component {
public:
    static void describe(TypeDescription<ThemedMusic>& type);
    std::shared_ptr<AudioClip> menuMusic;
};
