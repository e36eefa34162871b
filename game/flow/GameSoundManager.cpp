/*
 * Plays the menu music, preferring a themed track loaded as an asset to defaultMusic. The theme is
 * loaded on the first frame if it needs no download, and a login with KrellPass unlocked asks for
 * it as well. themedMusic and loadingThemedMusic are the shared state: the one makes further loads
 * needless, the other keeps two from overlapping and holds the music back meanwhile.
 */
#include "game/flow/GameSoundManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/Log.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/User.h"
#include "game/table/effects/SceneAudio.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/TemplatePaths.h"

void GameSoundManager::describe(TypeDescription<GameSoundManager>& type) {
    type.name("GameSoundManager").base<SoundManager>().field("defaultMusic", &GameSoundManager::defaultMusic);
}

static std::string themedMusicAssetPath() {
    return AssetManager::constructAssetPath(false, TemplatePaths::Music, AssetManager::templateExtension);
}

void GameSoundManager::onFirstFrame() {
    if (!AssetManager::instance()->downloadRequiredForAssets({themedMusicAssetPath()})) changeToTheme();
    EventHub::instance()->subscribe<UserLoginEvent>(*this, [this](const UserLoginEvent& event) {
        setUserId(event.user->id);
        const auto* const cueSchool = ServiceLocator::safeGetService<CueSchoolServiceApi>();
        if (cueSchool && cueSchool->isUnlocked(CueSchoolUnlock::KrellPass)) changeToTheme();
    });
}

// The menus are silent while it loads, so some music follows whatever the outcome; but not into a match.
void GameSoundManager::changeToTheme() {
    const auto play = [this] {
        // Asked when the load ends, not when it starts, because a match may have begun in between.
        if (!GameModeManager::getCurrentGameMode()) playFrontEndMusic();
    };
    loadMenuMusic(themedMusicAssetPath()).toPromise().finally(*this, play).done();
}

Task<> GameSoundManager::loadMenuMusic(std::string path) {
    // The exchange marks a load as running and tells whether one was already. With a theme present
    // the flag isn't touched.
    if (themedMusic || std::exchange(loadingThemedMusic, true)) co_return;
    const auto theme = co_await AssetManager::instance()->loadAssetAsync<Template>(path);
    // Must be cleared before changeToTheme's last step runs, or playFrontEndMusic would take the
    // load as still going and stay silent when no theme was found.
    loadingThemedMusic = false;
    if (!isAlive()) co_return;
    if (theme) themedMusic = instantiate(theme, &object())->getComponent<ThemedMusic>();
    if (!themedMusic) logAssertion("There is no ThemedMusic in " + path);
}

void GameSoundManager::playFrontEndMusic(float fadeTime) {
    if (themedMusic) return playMusic(themedMusic->menuMusic, fadeTime);
    // Reached without a theme: the default plays unless a load is running, whose end starts the
    // music itself.
    if (!loadingThemedMusic) playMusic(defaultMusic, fadeTime);
}
