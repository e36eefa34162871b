/*
 * Reads from the interface and the table where the player stands, and acts on it. `topView` and
 * `isHome` tell the place, `follow` goes elsewhere by a link, `controlFor` picks something to
 * press, and `mayShoot` must hold before `playEasiestPot` is called.
 */
#include "tests/support/Wanderer.h"

#include "engine/canvas/Text.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/framework/TemplatePaths.h"

bool Wanderer::isClientUp() { return !UIManager::instanceInvalid() && !FlowManager::instanceInvalid(); }

std::string Wanderer::topView() const {
    if (!isClientUp()) return "";
    using enum LayerType;
    // The first layer in this order that has a view wins, so a popup hides the main menu from
    // `isHome`. Splash isn't among them, which is why `isHome` asks for it separately.
    for (const LayerType type : {FatalMessage, Debug, Popups, Lobby, Rewards, Screen, Gameplay})
        if (const UIView* const view = layer(type).getCurrentView()) return view->path;
    return "";
}

bool Wanderer::isHome() const {
    return topView() == TemplatePaths::MainMenuScreen && !GameModeManager::getCurrentGameMode() &&
           layer(LayerType::Splash).views().empty();
}

void Wanderer::follow(const std::string& link) {
    headless.openLink("corvane://" + link);
    // Without this, `settle` could find the interface at rest before the link has had any effect.
    headless.run(4);
    settle(3600);
}

const Object* Wanderer::controlFor(std::span<const std::string_view> words, std::string* found) const {
    constexpr std::size_t longEnoughToBegin = 9;
    const std::vector<const Object*> controls = reachableControls();
    // The order of the words outranks that of the controls: for "Play", "Close" a Play button wins
    // even if Close comes first on the screen. "Continue", with 8 letters, must match whole.
    for (const std::string_view word : words) {
        const auto isOn = [&](const Text* label) {
            return label->text() == word || (word.size() >= longEnoughToBegin && label->text().starts_with(word));
        };
        for (const Object* const control : controls) {
            if (control->name != word && std::ranges::none_of(control->getComponentsInChildren<Text>(), isOn)) continue;
            if (found) *found = word;
            return control;
        }
    }
    return nullptr;
}

bool Wanderer::mayShoot() const {
    for (const LayerType above : {LayerType::Screen, LayerType::Popups})
        if (layer(above).getCurrentView()) return false;
    if (!layer(LayerType::Splash).views().empty()) return false;
    const RuzuDuzuGameManager* const game = RuzuDuzuGameManager::instance();
    const auto player = RuzuDuzuPlayer::mainPlayer();
    return game && player && player->cueball() && player->canControlCueStick() &&
           !game->physicsManager->anyShotInProgress();
}

void Wanderer::playEasiestPot() {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    RuzuDuzuAIManager& computer = *RuzuDuzuGameManager::instance()->poolEngineManager->aiManager;
    const auto shot = await(computer.easiestPot(player).toPromise());
    // Asked again, since the table may have changed while the computer was searching. Without a
    // shot, time still passes below.
    if (shot && mayShoot()) player->cueStickController->playShot(player->cueStickController->getImpulse(*shot));
    headless.run(3);
}
