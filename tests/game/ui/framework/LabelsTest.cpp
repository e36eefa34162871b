// Labels that fill themselves: from keys, from the clock, from numbers.
#include "game/core/time/TimeUtil.h"
#include "game/ui/framework/text/LocalizedTexts.h"
#include "game/ui/framework/text/NumberLabels.h"
#include "game/ui/framework/text/Timers.h"
#include "tests/support/UITest.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Builds one label per call from template text and checks what its Text shows after new words,
// elapsed time or a new value.
class LabelsTest : public UITest {
protected:
    // Leaves the Text of the new object in the member text, which each further call overwrites. A
    // test that needs two labels must copy the Ref first.
    template<class T>
    T& label(const std::string& components) {
        Object& made = make("object Label\n  RectTransform\n" + components);
        text = made.getComponent<Text>();
        return *made.getComponent<T>();
    }
    // Replaces the words as an incoming table would, without any file. The keys carry their file
    // name in front, as in "common.yes".
    static void receiveTexts(const LocManager::Replacements& texts) {
        LocFileData table{.locData = {}, .hashCode = 1};
        for (const auto& [key, words] : texts) table.locData.set(key, words);
        LocManager::instance()->applyCurrentUpdatedLocData(&table);
    }

    Ref<Text> text;
};

TEST_F(LabelsTest, LabelsWithKeysFollowANewTable) {
    // The object is switched off on purpose: a label that is not active must still follow the new
    // table.
    label<LocLabel>("  Text\n  LocLabel  file=common  key=yes  allCaps=true").object().setActive(false);
    const Ref<Text> capitals = text;
    auto& field = label<LocalizedTextField>("  LocalizedTextField  customFile=common  customKey=\"time.days\"");
    field.setReplacementAndTranslate("value", 5);
    frames();
    EXPECT_EQ(capitals->text() + field.text(), "YES5 days");
    receiveTexts({{"common.yes", "Ja"}, {"common.time.days", "{value} Tage"}});
    // The replacement value 5 was set before the new table came and must be kept, so "{value}
    // Tage" becomes "5 Tage" without another call.
    EXPECT_EQ(capitals->text() + field.text(), "JA5 Tage");
}

// There is no tip-2, so the search ends there and "D" never appears. The order of the tips is left
// open, hence the unordered comparison. Exactly two refreshes are expected in 5.5 s, one for each
// usable tip.
TEST_F(LabelsTest, EachTipUpToTheFirstGapIsShownOnce) {
    receiveTexts({{"loading-screen.tip-0", "A"}, {"loading-screen.tip-1", "B"}, {"loading-screen.tip-3", "D"}});
    auto& tips = label<RandomLoadingMessages>("  Text\n  RandomLoadingMessages  label=/");
    tips.initialize();
    headless.run(0.5f);
    const std::string first = text->text();
    headless.run(5);
    EXPECT_THAT((std::vector{first, text->text()}), UnorderedElementsAre("A", "B"));
    EXPECT_EQ(tips.onRefresh.raisedCount(), 2);
}

TEST_F(LabelsTest, ACountdownStopsAtZero) {
    label<BasicTimerController>("  Text\n  BasicTimerController  timer=/")
        .setData(TimeUtil::now() + Duration::fromSeconds(2.5));
    std::vector<std::string> seen;
    // The text is read before the clock moves on, so the samples fall at 0, 1.05, 2.1, 3.15 and
    // 4.2 s. With 2.5 s to go that leaves 2.5, 1.45 and 0.4 s, cut to whole seconds 2, 1 and 0.
    // After that the label stays at zero and does not count below it.
    for (int second = 0; second < 5; ++second) seen.push_back(text->text()), headless.run(1.05f);
    EXPECT_THAT(seen, ElementsAre("00:00:02", "00:00:01", "00:00:00", "00:00:00", "00:00:00"));
}

// Counts through a pointer to a variable of the test, because the component is destroyed before
// the count is read.
struct Ticking : Component, IUITimerSubscriber {
    void onIntervalUpdate() override { ++*ticks; }
    int* ticks = nullptr;
};

TEST_F(LabelsTest, PeriodicUpdatesIgnoreTheTimeScaleAndEndWithTheirSubscriber) {
    gameClock().timeScale = 0;
    int ticks = 0;
    auto& ticking = createObject("Ticking")->addComponent<Ticking>();
    ticking.ticks = &ticks;
    IUITimer::updateTimerPeriodically(ticking, 1);
    headless.run(2.5f);
    destroy(&ticking);
    headless.run(2);
    // An interval of 1 s gives three ticks in 2.5 s, so the first comes at the start and not after
    // a full interval. The 2 s after the destruction add none.
    EXPECT_EQ(ticks, 3);
}

TEST_F(LabelsTest, AmountsAreShortenedFromTenThousand) {
    using enum CurrencyLabelFormatter::InlineSpriteOptions;
    auto& formatter = label<CurrencyLabelFormatter>("  Text\n  CurrencyLabelFormatter  label=/  tmpSpriteNumber=3");
    // The unit is picked before rounding: 9999.6 is below ten thousand and becomes "10,000"
    // without a K, and 999,999 stays in thousands as "1,000.0K". With abbreviation off the
    // fraction is cut, giving "9,999". A sprite placed after the text stands between the number
    // and its unit.
    const std::tuple<float, bool, CurrencyLabelFormatter::InlineSpriteOptions, const char*> cases[] = {
        {9999.6f, true, noSprite, "10,000"},
        {9999.6f, false, noSprite, "9,999"},
        {999'999, true, noSprite, "1,000.0K"},
        {1e9f, true, noSprite, "1.0B"},
        {12'345, true, spriteBeforeText, "<sprite=3>12.3K"},
        {2.5e6f, true, spriteAfterText, "2.5<sprite=3>M"},
    };
    for (const auto& [value, abbreviates, placement, expected] : cases) {
        formatter.abbreviateLargeValues = abbreviates;
        formatter.spritePlacement = placement;
        formatter.UpdateValue(value);
        EXPECT_EQ(text->text(), expected);
    }
}

TEST_F(LabelsTest, ACounterRunsUpOnlyToItsFirstAmount) {
    auto& counter = label<TextCounter>("  Text\n  TextCounter  field=/");
    counter.setAmount(5000).setPrefix("+");
    // After 30 frames the count is about half way, in the two thousands, and after 62 it has
    // arrived. The second amount has to be on display after a plain frames() call, without a run.
    frames(30);
    EXPECT_THAT(text->text(), testing::StartsWith("+2,"));
    frames(32);
    EXPECT_EQ(text->text(), "+5,000");
    counter.setAmount(6000);
    frames();
    EXPECT_EQ(text->text(), "+6,000");
}

}  // namespace
