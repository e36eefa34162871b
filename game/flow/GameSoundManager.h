// The game's mixer: it adds the music of the menus, the season's own once the player has the pass, and ties the
// switches to the player who is logged in.
#pragma once
#include "engine/async/Task.h"
#include "game/core/sound/SoundManager.h"

class ThemedMusic;

class GameSoundManager : public SoundManager {
public:
    static void describe(TypeDescription<GameSoundManager>& type);
    static GameSoundManager* instance() { return dynamic_cast<GameSoundManager*>(SoundManager::instance()); }

    void playFrontEndMusic(float fadeTime = DEFAULT_FADE_TIME);  // nothing while the theme is loading
    Task<> loadMenuMusic(std::string path);                      // once

protected:
    void onFirstFrame() override;

private:
    void changeToTheme();

    Clip defaultMusic;
    Ref<ThemedMusic> themedMusic;
    bool loadingThemedMusic = false;
};
