/*
 * These tests cover how amounts are written and how a counter reaches a new amount while coins fly
 * to it. The counter raises onValueChanged, which the template wires to a formatter that writes
 * the text, so the label shows what listeners were told. Updates with coins run over many frames
 * and are awaited as a task or promise. The culture is global state, which the fixture sets before
 * and restores after each test.
 */
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "game/ui/toolkit/CurrencyCounters.h"
#include "game/ui/toolkit/NumberFormatters.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

class CountersTest : public ToolkitFixture {
protected:
    CountersTest() { Culture::setCurrent(Culture::find("en-US")); }
    ~CountersTest() override { Culture::setCurrent(Culture::find("en-US")); }
    CurrencyUpdateManager& addCounter() {
        // The Coin is an inactive template from which the flying ones are copied. It flies from
        // Purse, 800 below the middle, to the counter itself.
        return show<CurrencyUpdateManager>(R"(  CurrencyUpdateManager  currencyCloneTemplate=Coin
    onValueChanged -> /:NumericLabelFormatter.UpdateValue
  Text
  NumericLabelFormatter  format=none
  object Purse  at=(0, -800)
  object Coin  active=false
    CurrencyClone  originRect=Purse  destinationRect=/)");
    }
    // The inactive template isn't found by this search, so zero means that no copy is left.
    static int coinsOf(const Component& counter) {
        return static_cast<int>(counter.object().getComponentsInChildren<CurrencyClone>().size());
    }
};

TEST_F(CountersTest, NumbersAreWrittenAsTheirOptionsSay) {
    // With useCommas the number looks the same even under de-DE, but an abbreviated one takes the
    // culture's decimal comma. Rounding differs as well: LeadingZeros cuts 7.9 to 007 and format
    // none drops the .9, while the default label turns 12.9 into 13. Limits are exact, so 9999
    // stays whole under AbbreviateAbove10k. A sprite after the text goes before the K.
    const struct {
        const char *component, *culture;
        double value;
        const char* text;
    } cases[] = {
        {"DynamicNumericStringFormatter useCommas=true decimalPlaces=2", "de-DE", 1234.5, "1,234.50"},
        {"DynamicNumericStringFormatter specialFormat=Percentage", "en-US", 0.256, "26%"},
        {"DynamicNumericStringFormatter specialFormat=Currency decimalPlaces=2", "en-US", 3.5, "$3.50"},
        {"DynamicNumericStringFormatter specialFormat=LeadingZeros decimalPlaces=3 suffix=x", "en-US", 7.9, "007x"},
        {"DynamicNumericStringFormatter abbreviation=AbbreviateAbove10k", "en-US", 9999, "9999"},
        {"DynamicNumericStringFormatter abbreviation=AbbreviateAbove10k abbreviationDecimalPlaces=1", "de-DE", 12345,
         "12,3K"},
        {"DynamicNumericStringFormatter abbreviation=AbbreviateAbove1M", "en-US", 999999, "999999"},
        {"NumericLabelFormatter", "en-US", 12.9, "13"},
        {"NumericLabelFormatter", "en-US", 3e9, "3.0B"},
        {"NumericLabelFormatter spritePlacement=spriteAfterText textSpriteNumber=4", "en-US", 12000, "12.0<sprite=4>K"},
        {"NumericLabelFormatter format=none", "de-DE", 5000000001.9, "5.000.000.001"},
        {"NumericLabelFormatter format=percentageWithOneDecimal", "en-US", 0.5, "50.0%"},
    };
    for (const auto& row : cases) {
        Culture::setCurrent(Culture::find(row.culture));
        Object& view = show(std::string("  Text\n  ") + row.component);
        auto* const label = view.getComponent<NumericLabelFormatter>();
        if (label) label->UpdateValue(row.value);
        // One formatter writes into the Text beside it, the other returns its string.
        EXPECT_EQ(label ? view.getComponent<Text>()->text()
                        : view.getComponent<DynamicNumericStringFormatter>()->FormatValue(row.value),
                  row.text);
    }
}

TEST_F(CountersTest, CoinsFlyInAndTheCounterEndsOnTheExactAmount) {
    CurrencyUpdateManager& counter = addCounter();
    // Beyond 32 bits, so an int or a float on the way would spoil the last digits.
    counter.UpdateLabelValue(3000000000);
    double highest = 0;
    // exchange returns the highest value so far and stores the new one, so the count may pause but
    // never run backwards.
    counter.onValueChanged.add(counter, [&](double value) { EXPECT_GE(value, std::exchange(highest, value)); });
    const Task<> update = counter.UpdateCurrencyValue(3000000121, true, true);
    // The rise is 121, but no more than 50 coins fly; a rise of 7 gives 7, as the next test shows.
    EXPECT_EQ(coinsOf(counter), 50);
    // 960 - 800 = 160, the place of the purse.
    EXPECT_NEAR(screenPosition(rect(counter.object().getComponentInChildren<CurrencyClone>()->object())).y, 160, 1);
    ASSERT_TRUE(headless.runUntil(update));
    EXPECT_EQ(counter.getComponent<Text>()->text(), "3,000,000,121");
    // One less than the number of coins.
    EXPECT_EQ(counter.onCloneHit.raisedCount(), 49);
    EXPECT_EQ(coinsOf(counter), 0);
}

TEST_F(CountersTest, ALaterUpdateOrDisablingCancelsTheWaitAndLeavesTheLatestAmount) {
    CurrencyUpdateManager& counter = addCounter();
    const Promise<> first = counter.UpdateCurrencyValue(7, true, true);
    EXPECT_EQ(coinsOf(counter), 7);
    frames(10);
    // The second update starts while the first still waits. Only the first is cancelled.
    const Promise<> second = counter.UpdateCurrencyValue(20, true, true);
    frames(10);
    EXPECT_TRUE(failureAs<CancelledException>(first.failure()));
    EXPECT_TRUE(second.isPending());

    counter.object().setActive(false);
    frames();
    EXPECT_TRUE(failureAs<CancelledException>(second.failure()));
    counter.object().setActive(true);
    // The amount is already the final one although its coins never arrived, and they have been
    // removed.
    EXPECT_EQ(counter.currentValue, 20);
    EXPECT_EQ(coinsOf(counter), 0);
}

}  // namespace
