/*
 * Turns numbers into display text in two independent ways. `DynamicNumericStringFormatter` keeps a
 * current value; each change through `SetValue`, including the steps of a tween, ends in
 * `UpdateFormattedValue`, which formats the value and raises the text as an event.
 * `NumericLabelFormatter::UpdateValue` stores nothing and writes straight into a text component,
 * with a sprite tag if wanted. Both can shorten large numbers, but by separate rules and from
 * different thresholds.
 */
#include "game/ui/toolkit/NumberFormatters.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<SpecialFormat>& type) {
    type.value("None", SpecialFormat::None)
        .value("Percentage", SpecialFormat::Percentage)
        .value("PercentageWithDecimals", SpecialFormat::PercentageWithDecimals)
        .value("Currency", SpecialFormat::Currency)
        .value("CurrencyNoDecimals", SpecialFormat::CurrencyNoDecimals)
        .value("LeadingZeros", SpecialFormat::LeadingZeros);
}

void describe(EnumDescription<AbbreviationOptions>& type) {
    type.value("None", AbbreviationOptions::None)
        .value("AbbreviateAbove1k", AbbreviationOptions::AbbreviateAbove1k)
        .value("AbbreviateAbove10k", AbbreviationOptions::AbbreviateAbove10k)
        .value("AbbreviateAbove100k", AbbreviationOptions::AbbreviateAbove100k)
        .value("AbbreviateAbove1M", AbbreviationOptions::AbbreviateAbove1M);
}

void DynamicNumericStringFormatter::describe(TypeDescription<DynamicNumericStringFormatter>& type) {
    type.name("DynamicNumericStringFormatter")
        .base<Component>()
        .field("useCommas", &DynamicNumericStringFormatter::useCommas)
        .field("specialFormat", &DynamicNumericStringFormatter::specialFormat)
        .field("abbreviation", &DynamicNumericStringFormatter::abbreviation)
        .field("prefix", &DynamicNumericStringFormatter::prefix)
        .field("suffix", &DynamicNumericStringFormatter::suffix)
        .field("decimalPlaces", &DynamicNumericStringFormatter::decimalPlaces)
        .field("abbreviationDecimalPlaces", &DynamicNumericStringFormatter::abbreviationDecimalPlaces)
        .field("tweenDuration", &DynamicNumericStringFormatter::tweenDuration)
        .field("tweenEaseCurve", &DynamicNumericStringFormatter::tweenEaseCurve)
        .field("rateLimitInterval", &DynamicNumericStringFormatter::rateLimitInterval)
        .field("currentValue", &DynamicNumericStringFormatter::currentValue)
        .field("onOutputFormattedString", &DynamicNumericStringFormatter::onOutputFormattedString)
        .field("onStringUpdatedRateLimited", &DynamicNumericStringFormatter::onStringUpdatedRateLimited)
        .field("onTweenStart", &DynamicNumericStringFormatter::onTweenStart)
        .field("onTweenComplete", &DynamicNumericStringFormatter::onTweenComplete)
        .operation("SetValue", &DynamicNumericStringFormatter::SetValue)
        .operation("UpdateFormattedValue", &DynamicNumericStringFormatter::UpdateFormattedValue)
        .operation("SetPrefix", &DynamicNumericStringFormatter::SetPrefix)
        .operation("SetSuffix", &DynamicNumericStringFormatter::SetSuffix)
        .operation("SetTweenTargetValue", &DynamicNumericStringFormatter::SetTweenTargetValue)
        .operation("StartTween", &DynamicNumericStringFormatter::StartTween)
        .operation("TweenToValue", &DynamicNumericStringFormatter::TweenToValue)
        .operation("Cleanup", &DynamicNumericStringFormatter::Cleanup);
}

std::string DynamicNumericStringFormatter::pattern(int decimals) const {
    // Two decimals give "#,##0.00" with commas and "0.00" without. A count below 1 leaves out the
    // point as well, and a negative one never becomes the length of the string.
    return (useCommas ? "#,##0" : "0") + (decimals < 1 ? "" : "." + std::string(decimals, '0'));
}

std::string DynamicNumericStringFormatter::AbbreviateValue(double value) const {
    // Indexed by the option's number, so the order of the enum and of this table must change
    // together. The 0 for `None` would put a K on values from 0 up; `FormatValue` avoids that by
    // calling here only when another option is set.
    constexpr double thousandsFrom[] = {0, 1e3, 1e4, 1e5, 1e6};  // by option
    // Millions are tested first and under every option. With `AbbreviateAbove1M` the K branch is
    // therefore never reached, as its threshold is the same 1,000,000.
    if (value >= 1e6) return formatNumber(value / 1e6, pattern(abbreviationDecimalPlaces)) + "M";
    // With `AbbreviateAbove10k` and one abbreviation decimal, 12,500 becomes 12.5K, while 9,500 is
    // written out with `decimalPlaces`. Negative values lie below these thresholds and are written
    // out too.
    if (value >= thousandsFrom[static_cast<int>(abbreviation)])
        return formatNumber(value / 1e3, pattern(abbreviationDecimalPlaces)) + "K";
    return formatNumber(value, pattern(decimalPlaces));
}

std::string DynamicNumericStringFormatter::FormatValue(double value) const {
    using enum SpecialFormat;
    // Here `decimalPlaces` is the least number of digits, not of decimals: 7.9 with 3 becomes 007.
    // `floor` removes the fraction, and commas and abbreviation play no part.
    if (specialFormat == LeadingZeros)
        return prefix +
               formatNumber(std::floor(value), std::string(std::max(1, decimalPlaces), '0'), Culture::invariant()) +
               suffix;
    const bool isPercentage = specialFormat == Percentage || specialFormat == PercentageWithDecimals;
    const bool isCurrency = specialFormat == Currency || specialFormat == CurrencyNoDecimals;
    // Scaled before any abbreviation, so the thresholds apply to the percentage: 0.256 counts as
    // 25.6, and 15 as 1,500.
    if (isPercentage) value *= 100;
    const std::string number = abbreviation == AbbreviationOptions::None
                                   ? formatNumber(value, pattern(decimalPlaces), Culture::invariant())
                                   : AbbreviateValue(value);
    // The signs stand inside the prefix and suffix: with "+" as prefix and no decimals, 5 as
    // currency reads "+$5".
    return prefix + (isCurrency ? "$" : "") + number + (isPercentage ? "%" : "") + suffix;
}

void DynamicNumericStringFormatter::SetValue(double newValue) {
    currentValue = newValue;
    UpdateFormattedValue();
}

void DynamicNumericStringFormatter::UpdateFormattedValue() {
    // The text goes out on every call; only the second event is limited. A change that falls
    // within the interval is not announced later, so listeners of `onStringUpdatedRateLimited`
    // cannot rely on it for the final value.
    onOutputFormattedString.raise(FormatValue(currentValue));
    if (gameClock().time() - lastEventTime < rateLimitInterval) return;
    // Noted before raising, so that with an interval above 0 a listener that sets the value again
    // does not raise this event from within itself.
    lastEventTime = gameClock().time();
    onStringUpdatedRateLimited.raise();
}

void DynamicNumericStringFormatter::TweenToValue(double targetValue) {
    Cleanup();
    // Starts from whatever `currentValue` holds, so a new target in mid-course brings no jump:
    // called with 50 while a run from 0 to 100 stands at 40, it runs from 40 to 50. With
    // `SetValue` as the setter, each step is stored, formatted and announced.
    valueTween = tweenFrom(*this, currentValue, targetValue, tweenDuration, &DynamicNumericStringFormatter::SetValue,
                           {.ease = tweenEaseCurve,
                            .onStart = [this] { onTweenStart.raise(); },
                            .onComplete = [this] { onTweenComplete.raise(); }});
}

void describe(EnumDescription<NumericLabelFormat>& type) {
    type.value("none", NumericLabelFormat::none)
        .value("abbreviateLargeValues", NumericLabelFormat::abbreviateLargeValues)
        .value("percentageNoDecimals", NumericLabelFormat::percentageNoDecimals)
        .value("percentageWithOneDecimal", NumericLabelFormat::percentageWithOneDecimal)
        .value("percentageWithTwoDecimals", NumericLabelFormat::percentageWithTwoDecimals);
}

void describe(EnumDescription<InlineSpriteOptions>& type) {
    type.value("noSprite", InlineSpriteOptions::noSprite)
        .value("spriteBeforeText", InlineSpriteOptions::spriteBeforeText)
        .value("spriteAfterText", InlineSpriteOptions::spriteAfterText);
}

void NumericLabelFormatter::describe(TypeDescription<NumericLabelFormatter>& type) {
    type.name("NumericLabelFormatter")
        .base<Component>()
        .field("label", &NumericLabelFormatter::label)
        .field("format", &NumericLabelFormatter::format)
        .field("spritePlacement", &NumericLabelFormatter::spritePlacement)
        .field("textSpriteNumber", &NumericLabelFormatter::textSpriteNumber)
        .operation("UpdateValue", &NumericLabelFormatter::UpdateValue);
}

// The number, and the letter that follows it.
static std::pair<std::string, const char*> writeNumber(double value, NumericLabelFormat format) {
    if (format == NumericLabelFormat::none) return {formatNumber(std::floor(value), "N0"), ""};
    if (format != NumericLabelFormat::abbreviateLargeValues) {
        // The distance from `percentageNoDecimals` is the number of decimals, so
        // `percentageWithTwoDecimals` gives "P2". The percentage formats must stay consecutive in
        // the enum, in this order. The value goes in as it is, without the multiplication by 100
        // that `FormatValue` does itself.
        const int decimals = static_cast<int>(format) - static_cast<int>(NumericLabelFormat::percentageNoDecimals);
        return {formatNumber(value, "P" + std::to_string(decimals)), ""};
    }
    // The largest threshold comes first, or 2,000,000 would already stop at K. Thousands are
    // shortened only from 10,000: 9,999 is written out, while 12,345 becomes 12.3 with K. Negative
    // values are never shortened.
    if (value >= 1e9) return {formatNumber(value / 1e9, "N1"), "B"};
    if (value >= 1e6) return {formatNumber(value / 1e6, "N1"), "M"};
    if (value >= 1e4) return {formatNumber(value / 1e3, "N1"), "K"};
    return {formatNumber(value, "N0"), ""};
}

void NumericLabelFormatter::UpdateValue(double value) {
    // A wired label wins. Without one the text component is looked up anew at each call, and if
    // there is none the call does nothing.
    Text* const target = label ? label.get() : getComponent<Text>();
    if (!target) return;
    auto [text, letter] = writeNumber(value, format);
    const std::string sprite = "<sprite=" + std::to_string(textSpriteNumber) + ">";
    // The letter is still apart here and joins in the last line: abbreviated, 12,345 with the
    // sprite in front becomes the tag, then 12.3, then K.
    if (spritePlacement == InlineSpriteOptions::spriteBeforeText) text.insert(0, sprite);
    if (spritePlacement == InlineSpriteOptions::spriteAfterText) text += sprite;
    target->setText(text + letter);
}
