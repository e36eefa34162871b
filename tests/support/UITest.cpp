/*
 * Brings up the game's interface inside a test and drives it by running frames until something has
 * happened. The main constructor puts the managers on one object, loads the UI scene on top and
 * waits for rest; `open` builds on the same waiting in `settle`. What fails to load or to come to
 * rest ends in an exception, while a missing text is only noted as a test failure and the test
 * goes on.
 */
#include "tests/support/UITest.h"

#include <set>

#include "engine/async/Frame.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/events/SubscriptionNotifier.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/core/text/LocManager.h"
#include "game/online/assets/AssetManager.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"

// Registers the types for both constructors, as the other one delegates here. `managerObject`
// stays empty on this path, so `managers()` can't be used until a fixture has its own.
UITest::UITest(WithoutInterface, const HeadlessSettings& settings) : ScreenTest(settings) { registerGameTypes(); }

UITest::UITest(const HeadlessSettings& settings) : UITest(WithoutInterface(), settings) {
    managerObject = createObject("Managers");
    managers().addComponent<ServiceLocator>();
    managers().addComponent<EventHub>();
    managers().addComponent<EventBusRef>();
    managers().addComponent<SubscriptionNotifier>();
    managers().addComponent<AutoPromiseTimer>();
    managers().addComponent<PeriodicPing>();
    managers().addComponent<DelayedActionDispatcher>();
    managers().addComponent<AssetManager>();
    managers().addComponent<LocManager>();
    // Needs the LocManager added just above, and comes before the scene so that keys missing
    // during its load are noticed too.
    watchForMissingTexts();

    headless.runUntil(scenes().load(UIManager::sceneName, SceneMode::additive));
    if (UIManager::instanceInvalid()) throw Exception("the UI scene didn't load: " + headless.log().back().text);
    frames();
    settle();
}

void UITest::watchForMissingTexts() {
    // Shared by the listener that fills it and the frame step that empties it. A missing key alone
    // is no failure: it stays here until it is seen on the screen, is reported then, and leaves
    // the set.
    const auto missing = std::make_shared<std::set<std::string>>();
    LocManager::instance()->onMissingKey.add(headless.application,
                                             [missing](const std::string& key) { missing->insert(key); });
    gameFrame().add(Phase::reports, "missing texts", [this, missing] {
        std::erase_if(*missing, [this](const std::string& key) {
            const bool isShown = static_cast<bool>(sees(key));
            if (isShown) ADD_FAILURE() << "There is no English text for " << key;
            return isShown;
        });
    });
}

UIView& UITest::open(const std::string& path, LayerType layer, Box data) {
    const ViewPromise loaded = ui().loadViewIntoLayer(path, layer, std::move(data));
    if (!headless.runUntil(loaded)) throw Exception(path + " is still loading");
    if (loaded.state() == PromiseState::rejected) throwFailure(loaded.failure());
    settle();
    // Asked only after settling, because a view can close itself while it is still coming in.
    if (!loaded.value()) throw Exception(path + " has closed itself");
    return *loaded.value();
}

void UITest::settle(int mostFrames) {
    // Frames run once before this is asked, so that what was just begun can show itself as busy.
    // If only the UI is busy, the message ends in "none".
    const auto isQuiet = [this] { return !ui().isBusy() && !InputLockManager::isBlockingInput(); };
    frames();
    if (headless.runUntil(isQuiet, mostFrames)) return;
    std::string keys;
    for (const std::string& key : InputLockManager::locks()) keys += ' ' + key;
    throw Exception("the interface doesn't come to rest; locks:" + (keys.empty() ? " none" : keys));
}

void UITest::addTemplate(const std::string& path, std::string_view templateText) {
    Object* shelf = ui().object().findChild("Templates");
    if (!shelf) {
        shelf = createObject("Templates", &ui().object());
        // Switched off before anything is put on it, so that the source is never active in the
        // scene and only serves to be copied.
        shelf->setActive(false);
    }
    Object* const source = instantiate(Template::fromText(templateText, path), shelf);
    getOrAddComponent<TemplateAssets>(ui().object()).templateByName.set(path, source);
}
