/*
 * Passes the first clip of a scene to the sound manager as music, or stops the music if the scene
 * has no clip and asks for silence; ThemedMusic only holds a clip.
 */
#include "game/table/effects/SceneAudio.h"

#include "engine/audio/AudioClip.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"

void SceneAudio::describe(TypeDescription<SceneAudio>& type) {
    type.name("SceneAudio")
        .base<Component>()
        .field("sfxClipLoops", &SceneAudio::sfxClipLoops)
        .field("stopMusic", &SceneAudio::stopMusic);
}

void SceneAudio::play() {
    SoundManager* const sounds = SoundManager::instance();
    if (!sounds) return;
    // With no clip and stopMusic false, the current music is left alone.
    if (!sfxClipLoops.empty())
        sounds->playMusic(sfxClipLoops.front());
    else if (stopMusic)
        sounds->stopMusic();
}

void ThemedMusic::describe(TypeDescription<ThemedMusic>& type) {
    type.name("ThemedMusic").base<Component>().field("menuMusic", &ThemedMusic::menuMusic);
}
