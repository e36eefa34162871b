// What a player sets stays set; and the help and the developers' tools behind the settings.
#include "engine/canvas/InputField.h"
#include "engine/canvas/Toggle.h"
#include "engine/device/Device.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/text/LocManager.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/ClientSettings.h"
#include "game/table/hud/SettingWidgets.h"
#include "game/ui/framework/Dialogs.h"
#include "tests/support/GameTest.h"

namespace {

class SettingsTest : public GameTest {
protected:
    void openSettings() {
        waitAndPress("Settings");
        waitForView(TemplatePaths::SettingsScreen);
        settle();
    }
    void close() {
        pressBack();
        settle();
        headless.run(1);
    }
    void rename(const std::string& name) {
        waitAndPress("OwnName");
        InputField& field = find<InputField>("OwnName");
        field.setText("");
        for (const char letter : name) type({letter});
        field.submit();
        headless.run(1);
    }
    static std::map<std::string, Toggle*> switches() {
        std::map<std::string, Toggle*> byRow;
        for (const auto* const setting : findAll<ToggleSettingUIWidget>())
            if (const Object* const handle = setting->object().findChild("Toggle"))
                byRow[setting->object().name] = handle->getComponent<Toggle>();
        return byRow;
    }
};

TEST_F(SettingsTest, ChangesAreThereAtTheNextStart) {
    boot("beginner", [](User& user) { user.globalProgress->premium = 1234; });
    openSettings();
    rename("Juni<per>!");
    press(*find("Music").findChild("Toggle"));
    press("3D");
    press("Right");
    scrollTo("Deutsch");
    picture("settings-middle");
    scrollTo("Português");
    waitAndPress("Deutsch");
    settle();
    scrollTo("D:");
    picture("settings-end");
    EXPECT_TRUE(sees("Spieler-ID"));
    close();
    EXPECT_TRUE(waitToSee("Erste Belohnungen")) << "what code has worded follows the language too";
    EXPECT_TRUE(sees("1.234"));
    picture("settings-home-in-german");

    reload();
    EXPECT_EQ(server.user(player.id).username, "Juniper");
    EXPECT_FALSE(SoundManager::instance()->isMusicOn());
    EXPECT_EQ(currentClientSettings().perspectiveState, CamMode::ThreeD);
    EXPECT_TRUE(currentClientSettings().useOpponentStickLocation);
    EXPECT_EQ(LocManager::instance()->currentLanguage(), "de");
}

TEST_F(SettingsTest, EverySwitchIsFoundAsHeLeftIt) {
    boot();
    openSettings();
    std::map<std::string, bool> wanted;
    for (const auto& [row, toggle] : switches()) toggle->setIsOn(wanted[row] = !toggle->isOn());
    EXPECT_EQ(wanted.size(), 9u);
    EXPECT_FALSE(wanted.at("Hd")) << "the server's default has it on";
    headless.run(3);
    reload();  // with the settings still open
    openSettings();
    for (const auto& [row, toggle] : switches()) EXPECT_EQ(toggle->isOn(), wanted[row]) << row;
    switches().at("Hd")->setIsOn(true);
    EXPECT_TRUE(waitToSee("OK")) << "what HD means";
}

TEST_F(SettingsTest, WithoutAnAnswerTheyOpenAllTheSame) {
    boot();
    server.refuseNext<GetAccountDeletionStatusCommand>("INTERNAL_ERROR");
    openSettings();
    EXPECT_TRUE(sees("Music"));
    EXPECT_EQ(server.count<GetAccountDeletionStatusCommand>(), 1);
}

TEST_F(SettingsTest, ANameThatIsRefusedGivesWayToTheOldOne) {
    boot();
    openSettings();
    const std::string old = find<InputField>("OwnName").text();
    for (const auto& [name, words] : {std::pair(" ab ", "at least three"), {"A very very long name 12", "too long"}}) {
        rename(name);
        ASSERT_TRUE(waitToSee(words));
        waitAndPress("OK");
        settle();
        EXPECT_EQ(find<InputField>("OwnName").text(), old);
    }
}

TEST_F(SettingsTest, ARefusedLetterBringsUpTheRuleForAWhile) {
    boot();
    openSettings();
    waitAndPress("OwnName");
    device().keyboard.current()->selectAll();
    type("É");
    ASSERT_TRUE(waitToSee("Only A–Z"));
    type("lodie");
    EXPECT_EQ(find<InputField>("OwnName").text(), "lodie") << "in place of the old name";
    settle();
    picture("settings-name-rule");
    find<InputField>("OwnName").submit();
    headless.run(1);
    EXPECT_TRUE(sees("Only A–Z")) << "also for who types quickly";
    headless.run(10);
    EXPECT_FALSE(sees("Only A–Z"));
}

TEST_F(SettingsTest, TheHelpOpensItsTopicsAndDraftsAMail) {
    boot();
    openSettings();
    scrollTo("User ID");
    EXPECT_FALSE(sees("Developer tools"));
    waitAndPress("Help");
    waitAndPress("Cues and cases");
    ASSERT_TRUE(waitToSee("cases bring cue cards"));
    pictureAfter(1, "help-open");
    scrollTo("USER ID");
    waitAndPress("Write to us");
    EXPECT_THAT(device().browser.opened(), testing::ElementsAre(testing::StartsWith("mailto:support@")));
}

TEST_F(SettingsTest, AToastLeavesTheWayOutFree) {
    boot();
    openSettings();
    showToast("Code copied");
    ASSERT_TRUE(waitToSee("Code copied"));
    headless.run(0.5f);
    tryPress("Close");
    headless.run(1);
    EXPECT_FALSE(findView(TemplatePaths::SettingsScreen));
}

TEST_F(SettingsTest, DevelopersNeedTheExactPassword) {
    device().settings.developer = true;
    device().settings.debugPassword = "sesame";
    boot();
    openSettings();
    scrollTo("User ID");
    for (const auto& [typed, answer] : {std::pair("Sesame", "INVALID PASSWORD"), {"sesame", "Layer tests"}}) {
        waitAndPress("Developer tools");
        waitAndPress("Password");
        type(typed);
        waitAndPress("Continue");
        ASSERT_TRUE(waitToSee(answer));
    }
    for (const char* outcome : {"Top Test Screen 2", "Top Test Screen 3 Fallback", "Bottom Test Screen 4", "Loaded!"}) {
        waitAndPress("Next test");
        EXPECT_TRUE(waitToSee(outcome));
    }
}

}  // namespace
