// Small components that work on texts: their material, their shape, their size, and copies of their words.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/data/Instant.h"
#include "engine/math/Color.h"
#include "engine/scene/RectTransform.h"

class Text;

// Lets animations drive the face, outline and underlay of one text.
class AnimateTextValues : public Component {
public:
    static void describe(TypeDescription<AnimateTextValues>& type);
    Ref<Text> text;
    Color faceColor, outlineColor, underlayColor;
    float faceDilate = 0, outlineThickness = 0, underlayOffsetX = 0, underlayOffsetY = 0, underlayDilate = 0;
    void compareValues();  // writes what has changed

protected:
    void onEnabled() override { compareValues(); }
    void onFrame() override { compareValues(); }
};

// Has a text drawn anew whenever an animation changes one of two speeds.
class AnimateTextOffset : public Component {
public:
    static void describe(TypeDescription<AnimateTextOffset>& type);
    Ref<Text> text;
    float faceSpeedX = 0, faceSpeedY = 0;

protected:
    void onFrame() override;

private:
    Vec2 previousSpeed;
};

// Lays the characters of the text on its object on a circle, against the clock.
class CircularText : public Component {
public:
    static void describe(TypeDescription<CircularText>& type);
    float radius = 100, arcAngle = 360, fontSize = 20, minFontSize = 1, kerning = 0.1f;
    void UpdateText();

protected:
    void onWake() override;
    void onLate() override { UpdateText(); }

private:
    float adjustedFontSize(const Text& text) const;
};

// When enabled it breaks each paragraph into lines of about equal length.
class TextBalancedWrap : public Component {
public:
    static void describe(TypeDescription<TextBalancedWrap>& type);
    Ref<Text> text;
    void WrapText();

protected:
    void onEnabled() override { WrapText(); }
};

// Sizes a rectangle to the words of a text.
class TextValueSizeFitter : public Component {
public:
    static void describe(TypeDescription<TextValueSizeFitter>& type);
    Ref<Text> text;
    Ref<RectTransform> rectTransform;  // its own unless set
    Vec2 padding, offset;
    bool updateConstantly = false;
    void OnUpdate();

protected:
    void onEnabled() override { OnUpdate(); }
    void onLate() override;

private:
    std::string previousTextValue;
    Vec2 previousPadding, previousOffset;
};

// Copies one text into others when it is enabled, or whenever that changes.
class TextValueRelay : public Component {
public:
    static void describe(TypeDescription<TextValueRelay>& type);
    bool runConstantly = false;
    Ref<Text> sourceText;  // that of its object unless set
    std::vector<Ref<Text>> targetTexts;
    Event<> onTextUpdate;
    void UpdateTextValues();

protected:
    void onEnabled() override { UpdateTextValues(); }
    void onFrame() override;

private:
    std::string previousSourceTextValue;
};

class MatchTextValue : public Component {
public:
    static void describe(TypeDescription<MatchTextValue>& type);
    Ref<Text> source;
    std::vector<Ref<Text>> targets;

protected:
    void onFrame() override;

private:
    std::string previousValue;
};

// Tells that a text has changed; it looks once an interval.
class TextValueChangedParameterSetter : public Component {
public:
    static void describe(TypeDescription<TextValueChangedParameterSetter>& type);
    Ref<Text> textComponent;
    int64_t minIntervalMilliseconds = 0;
    Event<> eventMessages;

protected:
    void onWake() override;
    void onFrame() override;

private:
    std::string lastTextValue;
    std::optional<Instant> lastUpdateTime;
};

// Two markers without behaviour.
class AnimateTextCharacters : public Component {
public:
    static void describe(TypeDescription<AnimateTextCharacters>& type);
};

class TextColorSetter : public Component {
public:
    static void describe(TypeDescription<TextColorSetter>& type);
    int bs = 0;
};
