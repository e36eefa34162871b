/*
 * Tests how texts are chosen, filled in and worded for the player. Most tests begin with start(),
 * which replaces the running LocManager by a new one, so that whatever survives must have been
 * stored outside it. The global functions such as localized() then answer from the newest manager,
 * which is why a start has to come before them.
 */
#include "engine/data/Files.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "tests/support/HeadlessTest.h"

namespace {

class LocManagerTest : public HeadlessTest {
protected:
    // As at a start of the game.
    LocManager& start() {
        // The old manager has to be gone before its successor is created, and not just marked for
        // a later frame.
        if (LocManager::instanceValid()) destroyNow(&LocManager::instance()->object());
        return createObject("Texts")->addComponent<LocManager>();
    }
    static LocFileData serverTable() {
        // Any hash but 0 will do, since 0 is what a manager without a server's table reports.
        LocFileData table{.locData = {}, .hashCode = 7};
        table.locData.set("base.coins", "Chips");
        // Joins markup, two values and a fragment: {coins} is not given by the caller but taken
        // from the text base.coins above.
        table.locData.set("store.offer", "<p><em>{amount}</em> {coins}<br>for {name}</p>");
        return table;
    }
};

TEST_F(LocManagerTest, MarkupFragmentsAndValuesAreFilledIn) {
    const LocFileData table = serverTable();
    start().applyCurrentUpdatedLocData(&table);
    // No name is given, so its placeholder stays as it is. The line breaks come from the br and
    // from the end of the paragraph.
    EXPECT_EQ(localized("store.offer", {{"amount", localizedNumber(1200)}}), "<b>1,200</b> Chips\nfor {name}\n");
    // Each value looks like the placeholder of the other. Filled in one after the other, they
    // would be replaced a second time.
    EXPECT_EQ(localized("store.offer", {{"name", "{amount}"}, {"amount", "{name}"}}),
              "<b>{name}</b> Chips\nfor {amount}\n");
    // An unknown key comes back as its own text.
    EXPECT_EQ(localized("store.nothing"), "store.nothing");
}

TEST_F(LocManagerTest, TheServersTableOutlastsARestartUnlessItIsDamaged) {
    const LocFileData table = serverTable();
    start().applyCurrentUpdatedLocData(&table);
    LocManager& again = start();
    // The new manager was given no table, so the 7 must come from what the first one stored.
    EXPECT_EQ(again.currentLocState(), 7);
    EXPECT_EQ(localized("base.coins"), "Chips");
    const int updates = again.onLocalizationUpdated.raisedCount();
    again.applyCurrentUpdatedLocData(&table);
    // The hash is the same as that of the table in use, so nobody is told of a change.
    EXPECT_EQ(again.onLocalizationUpdated.raisedCount(), updates);

    // JSON that breaks off in the middle, as after an interrupted write. The table is dropped as a
    // whole, and the game's own texts serve instead.
    writeFile(application().settings.dataFolder + "/Localization/en.lang", std::string_view("{\"locData\": {"));
    EXPECT_EQ(start().currentLocState(), 0);
    EXPECT_EQ(localized("common.ok"), "OK");
}

TEST_F(LocManagerTest, TheLanguageIsTheChosenOneElseTheDevicesElseEnglish) {
    application().facts.language = "pt-PT";
    // Portuguese of any country leads to the one Portuguese that the game has, which goes by the
    // code br.
    EXPECT_EQ(start().currentLanguage(), "br");
    EXPECT_EQ(localizedNumber(1200), "1.200");
    LocManager::instance()->setLanguage("fr");
    // The choice was stored by the manager before, and outranks the device, which still says
    // pt-PT.
    EXPECT_EQ(start().currentLanguage(), "fr");
    EXPECT_TRUE(LocManager::instance()->hasTranslation("common", "tap-to-zoom-out"));
    // The space in front must not keep the text from being read as JSON. Without an entry for the
    // current language the English one is taken, and a text that only begins like JSON comes back
    // unchanged.
    EXPECT_EQ(LocManager::getStringFromJson(R"( {"en": "Hello", "fr": "Salut"})"), "Salut");
    EXPECT_EQ(LocManager::getStringFromJson(R"({"en": "Hello"})"), "Hello");
    EXPECT_EQ(LocManager::getStringFromJson("{name} wins"), "{name} wins");

    application().facts.language = "ja";
    // The game has neither the device's ja nor the chosen xx, and the earlier choice of fr does
    // not come back in their place.
    start().setLanguage("xx");
    EXPECT_EQ(LocManager::instance()->currentLanguage(), "en");
}

TEST_F(LocManagerTest, TimesAreWordedByTheirLength) {
    start();
    using F = TimeUtilFormatter;
    // The parts are simply added up and may be negative: time(-3, 0) is three days in the other
    // direction, as when the clocks of two devices disagree.
    const auto time = [](int days, int hours, int minutes = 0, int seconds = 0) {
        return Duration::fromSeconds(((days * 24 + hours) * 60 + minutes) * 60 + seconds);
    };
    // Lengths are cut and not rounded: 13 days and 23 hours are still 1 week, and only 14 full
    // days make 2. The short forms differ in what they leave out: 1:15:05 is 75:05 in minutes and
    // seconds, while the form for seconds alone drops the minutes of 3:05.
    const std::pair<std::string, const char*> cases[] = {
        {F::timeElapsedFormat(time(-3, 0)), "Just now"},
        {F::timeElapsedFormat(time(0, 0, 1, 59)), "Just now"},
        {F::timeElapsedFormat(time(0, 0, 59, 59)), "59 min ago"},
        {F::timeElapsedFormat(time(0, 1, 59)), "1 hour ago"},
        {F::timeElapsedFormat(time(1, 23)), "1 day ago"},
        {F::timeElapsedFormat(time(6, 23)), "6 days ago"},
        {F::timeElapsedFormat(time(13, 23)), "1 week ago"},
        {F::timeElapsedFormat(time(14, 0)), "2 weeks ago"},
        {F::timeElapsedFormatFriends(time(0, 1, 59)), "Less than 1 hour ago"},
        {F::timeElapsedFormatFriends(time(0, 11)), "11 hours ago"},
        {F::timeElapsedFormatFriends(time(0, 12)), "Earlier today"},
        {F::timeElapsedFormatFriends(time(1, 23)), "Yesterday"},
        {F::timeElapsedFormatFriends(time(7, 0)), "Last week"},
        {F::timeElapsedFormatFriends(time(14, 0)), "A while ago"},
        {F::timeRemainingFormat(time(2, 5)), "2 days"},
        {F::timeRemainingFormat(time(1, 5)), "1 day, 5 hours"},
        {F::timeRemainingFormat(time(1, 1)), "1 day, 1 hour"},
        {F::timeRemainingFormat(time(1, 0, 59)), "1 day"},
        {F::timeRemainingFormat(time(0, 5, 7, 9)), "05:07:09"},
        {F::timeRemainingFormat(time(0, 0, 0, -5)), "00:00:00"},
        {F::timeRemainingFormatApproximation(time(0, 1, 59)), "1 hour"},
        {F::timeRemainingFormatApproximation(time(0, 0, 2)), "2 minutes"},
        {F::timeRemainingFormatApproximation(time(0, 0, 0, 59)), "59 sec"},
        {F::timeRemainingDaysAndHoursFormat(time(1, 23, 59, 59)), "47:59:59"},
        {F::timeRemainingFormatDaysWithHours(time(3, 0)), "3 days 0 hours"},
        {F::timeRemainingFormatMMS(time(0, 1, 15, 5)), "75:05"},
        {F::timeRemainingFormatMSS(time(0, 0, 3, 5)), "3:05"},
        {F::timeRemainingFormatSS(time(0, 0, 3, 5)), ":05"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);

    std::string text;
    // Both lengths read "1 day, 5 hours", so there is no new text to show. A second's difference
    // matters only once seconds are part of the text, as in the next case.
    EXPECT_FALSE(F::tryGetTimeRemainingFormat(time(1, 5, 10), time(1, 5, 11), text));
    EXPECT_TRUE(F::tryGetTimeRemainingFormat(time(0, 0, 0, 5), time(0, 0, 0, 6), text));
    EXPECT_EQ(text, "00:00:05");
    // 2.5 seconds are cut to 2.
    EXPECT_EQ(F::toUnixTime(Instant::fromUnixMilliseconds(2500)), 2);
}

}  // namespace
