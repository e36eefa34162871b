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

    void playFrontEndMusic(float fadeTime);  // nothing while the theme is loading
    Task<> loadMenuMusic(std::string path);  // once

protected:
    void onFirstFrame() override;

private:
    Task<> loadDefaultMusic();
    void changeToTheme();

    std::string defaultMusicName;
    Clip defaultMusic;
    Ref<ThemedMusic> themedMusic;
    bool loadingThemedMusic = false, isMusicAwaited = false;
};
