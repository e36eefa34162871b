/*
 * Checks which table of texts the game shows when languages change, and that the chosen language
 * is kept. The fixture adds the real localization service to a scripted link, so a test plays the
 * server: it picks out a sent command, answers it with a table or pushes one, and then reads a
 * text.
 */
#include "engine/app/Application.h"
#include "engine/preferences/Preferences.h"
#include "game/online/text/GameLocManager.h"
#include "game/online/text/LocalizationService.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

class LocalizationTest : public ScriptedLinkTest {
protected:
    LocalizationTest() { link->add<LocalizationServiceApi, LocalizationService>(); }

    static std::string table(const std::string& ok, int version) {
        return R"("updatedLocData":{"locData":{"common.ok":")" + ok + R"("},"hashCode":)" + std::to_string(version) +
               '}';
    }
    void answerWith(const JsonValue& request, const std::string& members) {
        answer(request, R"("result":{)" + members + '}');
        settle();
    }

    GameLocManager& texts = createObject("Texts")->addComponent<GameLocManager>();
};

TEST_F(LocalizationTest, TablesComeAsAnswersAndPushesButNotForALanguageThatWasLeft) {
    connect();
    logIn();
    texts.setLanguage("fr").done();
    settle();
    // Kept before the language changes again, so that it can be answered late.
    const JsonValue forFrench = sentCommands().back();
    const Promise<> changed = texts.setLanguage("de");
    settle();
    // The French table arrives after German was chosen and must be dropped, so the text stays as
    // it was.
    answerWith(forFrench, table("D'accord", 1));
    EXPECT_EQ(localized("common.ok"), "OK");
    answerWith(sentCommands().back(), table("Gut", 2));
    EXPECT_FALSE(changed.isPending());
    EXPECT_EQ(localized("common.ok"), "Gut");
    push("localization", "LocDataUpdatedMessage", table("In Ordnung", 3));
    settle();
    EXPECT_EQ(localized("common.ok"), "In Ordnung");
    // The qualified call runs the base class's version and not GameLocManager's own.
    texts.LocManager::setLanguage("en");
}

TEST_F(LocalizationTest, TheChosenLanguageOutlastsAGameThatIsKilled) {
    const std::string folder = application().settings.dataFolder;
    preferences().open(folder);
    texts.setLanguage("fr").done();
    // Opened again without a settle, so the language must have been written at once.
    preferences().open(folder);  // only the file is left
    EXPECT_EQ(preferences().getString("user.language"), "fr");
    texts.LocManager::setLanguage("en");
}

}  // namespace
