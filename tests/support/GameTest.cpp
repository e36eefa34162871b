/*
 * Boots the client in the test's own process and drives it by running frames until a condition
 * holds. `boot()` makes the player, starts loading and waits for the first screen; a test can take
 * these steps singly, in the same order. Whenever the interface scene loads, its layers are
 * watched anew and the replaced templates are added, so a replacement must be given before the
 * boot. Nearly all waiting ends in `waitUntil()`, which turns a time-out into an exception.
 */
#include "tests/support/GameTest.h"

#include "engine/async/Frame.h"
#include "engine/base/Random.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/flow/ReloadManager.h"
#include "game/online/config/Deployment.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/support/OpeningTimes.h"

static HeadlessSettings inStepWithServer(HeadlessSettings settings) {
    // Overrides what the test has asked for, before the base class gets the settings.
    settings.workers = WorkerMode::immediate;
    return settings;
}

GameTest::GameTest(HeadlessSettings settings) : UITest(WithoutInterface(), inStepWithServer(std::move(settings))) {
    sharedRandom().seed(7);  // the shots that tests and computer players choose
    Deployment::findServerBy([] { return TestServer::url; });
    // A reload makes a new interface with new layers, so this has to hear of each load and not
    // just the first.
    scenes().onLoaded.add(headless.application, [this](const std::string& name) {
        if (name == UIManager::sceneName) watchInterface();
    });
    gameFrame().add(Phase::reports, "pictures of views", [this] {
        // The list is emptied before the first picture is taken, so a view that shows meanwhile
        // waits for the next round. A view may be gone by now, hence the check. The name is what
        // follows the last slash: "A/B/Shop" gives "Shop", and a path without a slash stays whole,
        // as `npos + 1` is 0.
        for (const Ref<UIView>& view : std::exchange(viewsToPicture, {}))
            if (view) picture(view->path.substr(view->path.rfind('/') + 1));
    });
}

void GameTest::watchInterface() {
    watchForMissingTexts();
    for (const auto& [path, text] : replacedTemplates) addTemplate(path, text);
    for (UILayer* const each : ui().object().getComponentsInChildren<UILayer>()) {
        each->onViewDidShow.add(ui(), [this](UIView& view) { viewsToPicture.emplace_back(&view); });
        if (openingTimes) openingTimes->watch(*each);
    }
}

void GameTest::replaceTemplate(const std::string& path, const std::string& templateText) {
    replacedTemplates[path] = templateText.empty() ? "object Empty\n  RectTransform\n  UIScreen" : templateText;
}

void GameTest::boot(const std::string& preset, const TestServer::Edit& edit) {
    makePlayer(preset, edit);
    startClient();
    waitForFirstScreen();
}

void GameTest::makePlayer(const std::string& preset, const TestServer::Edit& edit) {
    // The user is tied to this device's id, so this must come before the client starts.
    player = server.makeUser(edit, preset, headless.application.facts.deviceId);
}

// Only begins the loading; it goes on in the frames that the waiting methods run.
void GameTest::startClient() { scenes().load(ReloadManager::bootScene).forget(); }

void GameTest::waitForFirstScreen() {
    const auto isThere = [this] {
        // The instance is checked first because `flow()` dereferences it. A screen behind a splash
        // view doesn't count as there.
        if (!FlowManager::instance() || !flow().isReady() || !layer(LayerType::Splash).views().empty()) return false;
        return layer(LayerType::Screen).getCurrentView() || layer(LayerType::Gameplay).getCurrentView();
    };
    // Ends with either the screen or the terms. Only in the second case is there something to
    // accept, and the next wait then covers the way from the terms to the screen.
    waitUntil("the first screen shows", [&] { return isThere() || findView(TemplatePaths::PrivacyPolicyModal); });
    if (!isThere()) waitAndPress("Accept");
    waitUntil("the first screen shows", isThere);
    settle();
}

void GameTest::reload() {
    // A weak pointer, so that the test itself doesn't keep the old interface alive.
    const std::weak_ptr<const void> old = ui().object().weak_from_this();
    ReloadManager::reloadNextFrame("a test asks for it");
    // Without this wait the old client's screen would still satisfy `waitForFirstScreen()`, which
    // would return before the reload has begun.
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    waitForFirstScreen();
    waitUntil("nobody holds the old interface", [&] { return old.expired(); });
}

std::vector<UIView*> GameTest::loadedViews() const {
    std::vector<UIView*> loaded;
    if (UIManager::instanceInvalid()) return loaded;
    for (const UILayer* const each : ui().object().getComponentsInChildren<UILayer>())
        for (const Ref<UIView>& view : each->views())
            if (view && view->loadState() == UIView::LoadState::DONE_LOADING) loaded.push_back(view.get());
    return loaded;
}

UIView* GameTest::findView(const std::string& path) const {
    for (UIView* const view : loadedViews())
        if (view->path == path) return view;
    return nullptr;
}

UIView& GameTest::waitForView(const std::string& path, int mostFrames) {
    // The view is looked up again for each check, so no pointer is kept to one that closes between
    // frames.
    waitUntil(path + " shows", [&] { return findView(path) && findView(path)->doneShowing(); }, mostFrames);
    return *findView(path);
}

void GameTest::waitUntil(const std::string& what, const std::function<bool()>& condition, int mostFrames) {
    if (headless.runUntil(condition, mostFrames)) return;
    // A message reads "waited in vain until Shop shows; open: A B; locks: k".
    std::string state = "; open:";
    for (const UIView* const view : loadedViews()) state += ' ' + view->path;
    state += "; locks:";
    for (const std::string& key : InputLockManager::locks()) state += ' ' + key;
    throw Exception("waited in vain until " + what + state);
}
