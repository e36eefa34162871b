// For tests of features: the whole client, booted without a window against the real server. Under `./check --pictures
// FOLDER` every view that shows leaves its picture there, named as its template.
//
//     boot("veteran", [](User& user) { user.globalProgress->virtualCoins = 40; });
//     press("Play");
//     waitForView(TemplatePaths::ModeSelectScreen);
//     EXPECT_EQ(coins(), 40);
#pragma once
#include <map>

#include "game/core/startup/ServiceLocator.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "tests/support/TestServer.h"
#include "tests/support/UITest.h"

class GameTest : public UITest {
protected:
    explicit GameTest(HeadlessSettings settings = {});

    TestServer server{headless};
    TestUser player;  // whose device this is

    // As a preset of content/server/players.json. Returns when the first screen is at rest.
    void boot(const std::string& preset = "beginner", const TestServer::Edit& edit = {});
    // Its steps, for boots that go another way: without a player the device is a new one.
    void makePlayer(const std::string& preset = "beginner", const TestServer::Edit& edit = {});
    void startClient();
    void waitForFirstScreen();  // a new player accepts the terms on the way
    void reload();  // as after a fatal message, up to the first screen

    std::int64_t coins() { return server.user(player.id).globalProgress->virtualCoins; }  // as the server has them
    static FlowManager& flow() { return *FlowManager::instance(); }

    UIView* findView(const std::string& path) const;  // loaded, in any layer
    // Returns when it has shown, and throws when it doesn't.
    UIView& waitForView(const std::string& path, int mostFrames = 1800);
    // Throws when it doesn't come true, and says what is open and locked.
    void waitUntil(const std::string& what, const std::function<bool()>& condition, int mostFrames = 1800);
    // The value of a promise; throws its failure.
    template<class T>
    T await(const Promise<T>& promise, int mostFrames = 1800) {
        promise.fail(headless.application, [] {});  // it is thrown here, not reported
        waitUntil("a promise settles", [&] { return !promise.isPending(); }, mostFrames);
        if (promise.state() == PromiseState::rejected) throwFailure(promise.failure());
        if constexpr (!std::is_void_v<T>) return promise.value();
    }

    // From the next boot on that path opens this text; without one, an empty screen.
    void replaceTemplate(const std::string& path, const std::string& templateText = "");

private:
    void watchInterface();
    std::vector<UIView*> loadedViews() const;

    std::map<std::string, std::string> replacedTemplates;
    std::vector<Ref<UIView>> viewsToPicture;
};
