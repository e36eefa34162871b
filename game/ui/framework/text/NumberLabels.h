// Labels that show an amount.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "engine/types/Described.h"

class Text;

// 9,999  12.3K  2.5M  1.0B, with an inline picture before or after it.
class CurrencyLabelFormatter : public Component {
public:
    static void describe(TypeDescription<CurrencyLabelFormatter>& type);
    enum class InlineSpriteOptions { noSprite, spriteBeforeText, spriteAfterText };
    friend void describe(EnumDescription<InlineSpriteOptions>& type);

    Ref<Text> label;
    InlineSpriteOptions spritePlacement = InlineSpriteOptions::noSprite;
    int tmpSpriteNumber = 0;
    bool abbreviateLargeValues = true;

    void UpdateValue(float value);
};

// Counts from 0 up to its first amount within a second; later amounts appear at once.
class TextCounter : public Component {
public:
    static void describe(TypeDescription<TextCounter>& type);

    TextCounter& setAmount(int amount, bool instant = false);
    TextCounter& setPrefix(std::string text);
    TextCounter& setSuffix(std::string text);

protected:
    void onFrame() override;

private:
    static constexpr int none = -1;

    Ref<Text> field;
    float t = 0;
    int currentAmount = none, targetAmount = none;
    std::string prefix, suffix;
};
