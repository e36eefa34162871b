/*
 * Turns amounts into text for a label. CurrencyLabelFormatter does so on demand, in one pass from
 * the number to the label. TextCounter stores a target and lets each frame move its progress on,
 * writing only when the whole number has changed.
 */
#include "game/ui/framework/text/NumberLabels.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"

void describe(EnumDescription<CurrencyLabelFormatter::InlineSpriteOptions>& type) {
    using enum CurrencyLabelFormatter::InlineSpriteOptions;
    type.value("noSprite", noSprite)
        .value("spriteBeforeText", spriteBeforeText)
        .value("spriteAfterText", spriteAfterText);
}

void CurrencyLabelFormatter::describe(TypeDescription<CurrencyLabelFormatter>& type) {
    type.name("CurrencyLabelFormatter")
        .base<Component>()
        .field("label", &CurrencyLabelFormatter::label, required)
        .field("spritePlacement", &CurrencyLabelFormatter::spritePlacement)
        .field("tmpSpriteNumber", &CurrencyLabelFormatter::tmpSpriteNumber)
        .field("abbreviateLargeValues", &CurrencyLabelFormatter::abbreviateLargeValues)
        .operation("UpdateValue", &CurrencyLabelFormatter::UpdateValue);
}

static std::string abbreviated(double value) {
    // The largest unit is tried first: 2,500,000 fails here, passes the next test and becomes
    // 2.5M.
    if (value >= 1e9) return formatNumber(value / 1e9, "N1") + 'B';
    if (value >= 1e6) return formatNumber(value / 1e6, "N1") + 'M';
    if (value >= 1e4) return formatNumber(value / 1e3, "N1") + 'K';
    return formatNumber(value, "N0");
}

void CurrencyLabelFormatter::UpdateValue(float value) {
    // The long form cuts the fraction off, 7.9 to 7; the short form leaves rounding to
    // formatNumber.
    std::string text = abbreviateLargeValues ? abbreviated(value) : formatNumber(std::floor(double{value}), "N0");
    const std::string sprite = "<sprite=" + std::to_string(tmpSpriteNumber) + '>';
    if (spritePlacement == InlineSpriteOptions::spriteBeforeText) text.insert(0, sprite);
    // The tag goes in front of a unit letter: 12.3K becomes 12.3, tag, K. Without a letter it
    // stands at the end.
    if (spritePlacement == InlineSpriteOptions::spriteAfterText) text.insert(text.find_last_not_of("KMB") + 1, sprite);
    label->setText(std::move(text));
}

void TextCounter::describe(TypeDescription<TextCounter>& type) {
    type.name("TextCounter").base<Component>().field("field", &TextCounter::field, required);
}

TextCounter& TextCounter::setAmount(int amount, bool instant) {
    targetAmount = amount;
    if (instant) t = 1;
    return *this;
}

TextCounter& TextCounter::setPrefix(std::string text) {
    // Shows with the next change of the amount, as onFrame doesn't write for a prefix alone.
    prefix = std::move(text);
    return *this;
}

TextCounter& TextCounter::setSuffix(std::string text) {
    suffix = std::move(text);
    return *this;
}

void TextCounter::onFrame() {
    if (targetAmount == none || targetAmount == currentAmount) return;
    t = std::min(t + gameClock().deltaTime(), 1.f);
    // With t at 0.25 a target of 200 shows 50. The product is a double because a float can't hold
    // every int above 16,777,216.
    const int amount = static_cast<int>(double{t} * targetAmount);
    if (std::exchange(currentAmount, amount) != amount) field->setText(prefix + formatNumber(amount, "N0") + suffix);
}
