#include "game/flow/GameSoundManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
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

void GameSoundManager::onFirstFrame() {
    if (EventHub* const hub = EventHub::instance())
        hub->subscribe<UserLoginEvent>(*this, [this](const UserLoginEvent& event) { handleLogin(*event.user); });
}

void GameSoundManager::handleLogin(const User& user) {
    setUserId(user.id);
    const auto* const cueSchool = ServiceLocator::safeGetService<CueSchoolServiceApi>();
    if (!cueSchool || !cueSchool->isUnlocked(CueSchoolUnlock::KrellPass)) return;
    loadMenuMusic(TemplatePaths::Music)
        .toPromise()
        .finally(*this,
                 [this] {
                     if (!GameModeManager::getCurrentGameMode()) playFrontEndMusic(0);
                 })
        .done();
}

Task<> GameSoundManager::loadMenuMusic(std::string path) {
    if (themedMusic || std::exchange(loadingThemedMusic, true)) co_return;
    try {
        const auto theme = co_await AssetManager::instance()->loadAssetAsync<Template>(path);
        if (theme && isAlive()) themedMusic = instantiate(theme, &object())->getComponent<ThemedMusic>();
        if (!themedMusic && isAlive()) logAssertion("There is no ThemedMusic in " + path);
    } catch (const std::exception& failure) {
        logError("GameSoundManager: can't load " + path + ": " + failure.what());
        loadingThemedMusic = false;
        if (!dynamic_cast<const NonFatalException*>(&failure)) throw;
    }
    loadingThemedMusic = false;
}

void GameSoundManager::playFrontEndMusic(float fadeTime) {
    if (themedMusic)
        playMusic(themedMusic->menuMusic, fadeTime);
    else if (!loadingThemedMusic)
        playMusic(defaultMusic, fadeTime);
}
