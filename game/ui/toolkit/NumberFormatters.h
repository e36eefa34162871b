// Numbers as labels. They count in doubles, so that balances stay exact.
#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Text;

enum class SpecialFormat { None, Percentage, PercentageWithDecimals, Currency, CurrencyNoDecimals, LeadingZeros };
enum class AbbreviationOptions { None, AbbreviateAbove1k, AbbreviateAbove10k, AbbreviateAbove100k, AbbreviateAbove1M };

// Hands its text to whatever is wired to it. Only abbreviated numbers are written in the player's way.
class DynamicNumericStringFormatter : public Component {
public:
    static void describe(TypeDescription<DynamicNumericStringFormatter>& type);
    bool useCommas = false;
    SpecialFormat specialFormat = SpecialFormat::None;
    AbbreviationOptions abbreviation = AbbreviationOptions::None;
    std::string prefix, suffix;
    int decimalPlaces = 0;  // with leading zeros: the digits
    int abbreviationDecimalPlaces = 0;
    float tweenDuration = 1;
    Ease tweenEaseCurve = Ease::Linear;
    float rateLimitInterval = 0.1f;
    Event<std::string> onOutputFormattedString;
    Event<> onStringUpdatedRateLimited, onTweenStart, onTweenComplete;

    void SetValue(double newValue);
    void UpdateFormattedValue();
    void SetPrefix(std::string text) { prefix = std::move(text); }
    void SetSuffix(std::string text) { suffix = std::move(text); }
    void SetTweenTargetValue(double value) { targetTweenValue = value; }
    void StartTween() { TweenToValue(targetTweenValue); }
    void TweenToValue(double targetValue);
    void Cleanup() { valueTween.kill(); }
    std::string FormatValue(double value) const;

protected:
    void onDisabled() override { Cleanup(); }

private:
    std::string pattern(int decimals) const;
    std::string AbbreviateValue(double value) const;

    double currentValue = 0, targetTweenValue = 0, lastEventTime = 0;
    Tween valueTween;
};

enum class NumericLabelFormat {
    none,
    abbreviateLargeValues,  // from 10,000 on: 10.0K, 2.5M, 3.0B
    percentageNoDecimals,
    percentageWithOneDecimal,
    percentageWithTwoDecimals
};
enum class InlineSpriteOptions { noSprite, spriteBeforeText, spriteAfterText };

// Writes into a text, in the player's way.
class NumericLabelFormatter : public Component {
public:
    static void describe(TypeDescription<NumericLabelFormatter>& type);
    Ref<Text> label;  // that of its object unless set
    NumericLabelFormat format = NumericLabelFormat::abbreviateLargeValues;
    InlineSpriteOptions spritePlacement = InlineSpriteOptions::noSprite;
    int textSpriteNumber = 0;
    void UpdateValue(double value);
};
