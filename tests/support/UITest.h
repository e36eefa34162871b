// For tests of views: the game's real UI scene, with the event hub, the service locator, timers and the English texts.
// A test fails when a text's key stands on the screen in place of its words.
//
//     openModal(TemplatePaths::GuildSummary, GuildSummaryLoadData{"g7"});
//     press("Join");
//     EXPECT_TRUE(waitToSee("This club is full"));
#pragma once
#include "game/ui/framework/UIManager.h"
#include "tests/support/ScreenTest.h"

class UITest : public ScreenTest {
protected:
    explicit UITest(const HeadlessSettings& settings = {});

    UIManager& ui() const { return *UIManager::instance(); }
    UILayer& layer(LayerType type) const { return *ui().getUILayer(type); }
    Object& managers() const { return *managerObject; }  // for those that a test adds

    using ScreenTest::open;
    // They return when the view has shown and takes taps, and throw the failure of its load.
    UIView& open(const std::string& path, LayerType layer, Box data = {});
    UIView& openScreen(const std::string& path, Box data = {}) {
        return open(path, LayerType::Screen, std::move(data));
    }
    UIView& openModal(const std::string& path, Box data = {}) { return open(path, LayerType::Popups, std::move(data)); }

    // Runs frames until no view is on its way in or out and nothing is locked. Throws, with the keys, when a lock
    // stays.
    void settle(int mostFrames = 600);

    // From now on that path opens this text, as if it were a template.
    void addTemplate(const std::string& path, std::string_view templateText);

    // For a fixture that brings the managers and the interface about itself.
    struct WithoutInterface {};
    UITest(WithoutInterface, const HeadlessSettings& settings);
    void watchForMissingTexts();

private:
    Ref<Object> managerObject;
};
