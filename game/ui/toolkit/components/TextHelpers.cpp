/*
 * Watches, reshapes and copies texts. The watching classes compare the present value with the one
 * last seen, or with the one in the material, and act only on a difference, so an unchanged text
 * isn't redrawn in each frame. Shape is handled in two ways: `CircularText` moves the boxes of
 * characters that are already laid out, while `TextBalancedWrap` rewrites the words with new line
 * breaks. Rewritten and copied words pass through `setWords`, which keeps the literal mode of the
 * text they came from.
 */
#include "game/ui/toolkit/components/TextHelpers.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/data/Utf.h"
#include "engine/graphics/Material.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"

// A player's words stay free of markup.
static void setWords(Text& text, std::string words, bool isLiteral) {
    isLiteral ? text.setLiteralText(std::move(words)) : text.setText(std::move(words));
}

void AnimateTextValues::describe(TypeDescription<AnimateTextValues>& type) {
    type.name("AnimateTextValues")
        .base<Component>()
        .field("text", &AnimateTextValues::text)
        .field("faceColor", &AnimateTextValues::faceColor)
        .field("outlineColor", &AnimateTextValues::outlineColor)
        .field("underlayColor", &AnimateTextValues::underlayColor)
        .field("faceDilate", &AnimateTextValues::faceDilate)
        .field("outlineThickness", &AnimateTextValues::outlineThickness)
        .field("underlayOffsetX", &AnimateTextValues::underlayOffsetX)
        .field("underlayOffsetY", &AnimateTextValues::underlayOffsetY)
        .field("underlayDilate", &AnimateTextValues::underlayDilate)
        .operation("compareValues", &AnimateTextValues::compareValues);
}

void AnimateTextValues::compareValues() {
    // Each table pairs a shader property with the member that drives it, so a new value needs a
    // row here, a field and its registration, but no further branch.
    static constexpr std::pair<const char*, Color AnimateTextValues::*> colors[] = {
        {"_FaceColor", &AnimateTextValues::faceColor},
        {"_OutlineColor", &AnimateTextValues::outlineColor},
        {"_UnderlayColor", &AnimateTextValues::underlayColor}};
    static constexpr std::pair<const char*, float AnimateTextValues::*> numbers[] = {
        {"_FaceDilate", &AnimateTextValues::faceDilate},
        {"_OutlineWidth", &AnimateTextValues::outlineThickness},
        {"_UnderlayOffsetX", &AnimateTextValues::underlayOffsetX},
        {"_UnderlayOffsetY", &AnimateTextValues::underlayOffsetY},
        {"_UnderlayDilate", &AnimateTextValues::underlayDilate}};
    if (!text) return;
    Material& material = text->ownMaterial();
    for (const auto& [name, value] : colors) {
        // Compares with the material itself and not with a remembered value, so a change made to
        // the material from elsewhere is overwritten at the next frame.
        if (material.getColor(propertyId(name)) == this->*value) continue;
        material.setColor(propertyId(name), this->*value);
        text->markDirty();
    }
    for (const auto& [name, value] : numbers) {
        if (material.getFloat(propertyId(name)) == this->*value) continue;
        material.setFloat(propertyId(name), this->*value);
        text->markDirty();
    }
}

void AnimateTextOffset::describe(TypeDescription<AnimateTextOffset>& type) {
    type.name("AnimateTextOffset")
        .base<Component>()
        .field("text", &AnimateTextOffset::text)
        .field("faceSpeedX", &AnimateTextOffset::faceSpeedX)
        .field("faceSpeedY", &AnimateTextOffset::faceSpeedY);
}

void AnimateTextOffset::onFrame() {
    const Vec2 speed{faceSpeedX, faceSpeedY};
    // The text is tested first, so without one the old speed stays stored and the change still
    // counts once a text is set. The exchange stores the new speed and compares the old one in one
    // step.
    if (text && std::exchange(previousSpeed, speed) != speed) text->markDirty();
}

// ---- shapes ----

void CircularText::describe(TypeDescription<CircularText>& type) {
    type.name("CircularText")
        .base<Component>()
        .field("radius", &CircularText::radius)
        .field("arcAngle", &CircularText::arcAngle)
        .field("fontSize", &CircularText::fontSize)
        .field("minFontSize", &CircularText::minFontSize)
        .field("kerning", &CircularText::kerning)
        .operation("UpdateText", &CircularText::UpdateText);
}

void CircularText::onWake() {
    if (auto* const text = getComponent<Text>()) text->setAlignment(TextAlignment::Center);
}

float CircularText::adjustedFontSize(const Text& text) const {
    // The arc, in degrees, that the text may take before it has to shrink. With a scale of 1, a
    // font size of 20 and a minimum of 10 it is 720.
    const float room = 360 * text.transform().worldScale().x * fontSize / minFontSize;
    // Written as a negation so that a room that is not a number, as from 0 / 0, also ends here.
    if (!text.autoSize() || !(room > 0)) return fontSize;
    // With a room of 720, an arc of 1440 halves the size from 20 to 10, while an arc of 360 leaves
    // it at 20, since the divisor is at least 1. The result never drops below `minFontSize`.
    return std::max(minFontSize, fontSize / std::max(arcAngle / room, 1.f));
}

void CircularText::UpdateText() {
    auto* const text = getComponent<Text>();
    if (!text) return;
    const auto characters = text->characters();
    // The circle is shared among one more than the number of characters, which also avoids a
    // division by zero for an empty text.
    const float characterAngle = 360.f / static_cast<float>(characters.size() + 1), size = adjustedFontSize(*text);
    const Vec2 half{text->characterSpacing() * fontSize * kerning / 100, size / 2};
    // The start lies half the arc before 180 degrees: at 0 for an arc of 360, at 90 for an arc of
    // 180.
    float angle = 180 - arcAngle / 2;
    bool moved = false;
    for (TextCharacter& character : characters) {
        // Half of a character's share, as it stands in the middle of it; a space takes a double
        // share. For "a b" the share is 90 degrees: "a" stands at 45, the space at 180 and "b" at
        // 315, which ends at 360.
        const float step = character.code == ' ' ? characterAngle : characterAngle / 2;
        const float radians = (angle + step) * degreesToRadians;
        const Vec2 middle = Vec2{std::cos(radians), std::sin(radians)} * radius;
        // `|=` evaluates its right side for each character, so all corners are stored even after
        // the first difference. A new size or spacing changes `half` and thereby shows up here
        // too.
        moved |= std::exchange(character.bottomLeft, middle - half) != middle - half;
        character.topRight = middle + half;
        character.pointSize = size;
        character.baseLine = -size / 2;
        angle += 2 * step;
    }
    // This runs in every late step, so the mesh is rebuilt only when a corner has moved.
    if (moved) text->rebuildMesh();
}

void TextBalancedWrap::describe(TypeDescription<TextBalancedWrap>& type) {
    type.name("TextBalancedWrap")
        .base<Component>()
        .field("text", &TextBalancedWrap::text)
        .operation("WrapText", &TextBalancedWrap::WrapText);
}

namespace {

// Split at empty lines, each without its own line breaks.
std::vector<std::string> paragraphsOf(std::string_view text) {
    // Starts with one empty paragraph, so the result has at least one entry and `back()` is valid.
    std::vector<std::string> paragraphs(1);
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\n') {
            paragraphs.back() += text[i];
        } else if (const std::size_t last = text.rfind('\n', text.find_first_not_of(" \t\r\n", i)); last > i) {
            paragraphs.emplace_back();
            i = last;
        }
    }
    return paragraphs;
}

std::string balanced(std::string_view paragraph, int lines) {
    // Lengths are counted in UTF-16 units, so a letter that takes several bytes in UTF-8 doesn't
    // make its line seem longer.
    std::u16string units = toUtf16(paragraph);
    // The length to aim at. "one two six ten" has 15 units, so two lines want 8 each.
    const int wanted = roundToInt(static_cast<float>(units.size()) / static_cast<float>(std::max(lines, 1)));
    int lineStart = 0, lastSpace = -1;
    for (int i = 0; i < std::ssize(units) && lines > 1; ++i) {
        if (units[i] == ' ') lastSpace = i;
        // Goes on until the line is long enough and has a space to break at; a word longer than
        // the wanted length therefore stays whole. In the example this passes at unit 8, with the
        // last space at 7, and gives "one two " and "six ten".
        if (i - lineStart < wanted || lastSpace < 0) continue;
        units.insert(lastSpace + 1, 1, '\n');
        // The next line starts after the space and the inserted break. The old space is forgotten,
        // as it belongs to the finished line.
        lineStart = std::exchange(lastSpace, -1) + 2;
        // The insertion has moved the current unit on by one, so the index follows it.
        ++i;
        // The loop ends when one line is left, which takes the rest whatever its length.
        --lines;
    }
    return toUtf8(units);
}

}  // namespace

void TextBalancedWrap::WrapText() {
    if (!text) return;
    forceLayout();
    std::string wrapped;
    const char* separator = "";
    for (const std::string& paragraph : paragraphsOf(text->text())) {
        // Each paragraph is put into the text by itself for a moment, so that `lineCount` speaks
        // of it alone. The paragraphs are copies, so overwriting the text inside the loop is
        // possible.
        setWords(*text, paragraph, text->isLiteral());
        // The separator is empty before the first paragraph and an empty line before the others,
        // so a later wrap finds the same paragraphs again.
        wrapped += std::exchange(separator, "\n\n") + balanced(paragraph, text->lineCount());
    }
    setWords(*text, wrapped, text->isLiteral());
}

void TextValueSizeFitter::describe(TypeDescription<TextValueSizeFitter>& type) {
    type.name("TextValueSizeFitter")
        .base<Component>()
        .field("text", &TextValueSizeFitter::text)
        .field("rectTransform", &TextValueSizeFitter::rectTransform)
        .field("padding", &TextValueSizeFitter::padding)
        .field("offset", &TextValueSizeFitter::offset)
        .field("updateConstantly", &TextValueSizeFitter::updateConstantly)
        .operation("OnUpdate", &TextValueSizeFitter::OnUpdate);
}

void TextValueSizeFitter::onLate() {
    if (!updateConstantly || !text) return;
    // Only these three are watched. After a change of the font or its size alone, `OnUpdate` has
    // to be called.
    if (text->text() != previousTextValue || !equal(padding, previousPadding) || !equal(offset, previousOffset))
        OnUpdate();
}

void TextValueSizeFitter::OnUpdate() {
    if (!rectTransform) rectTransform = rectOf(object());
    if (!text || !rectTransform) return;
    // Remembers what this fit is based on, also when called from outside, so `onLate` doesn't
    // repeat it.
    previousTextValue = text->text();
    previousPadding = padding;
    previousOffset = offset;
    // The padding is the whole addition per axis, not per side: words 100 wide with a padding of
    // 20 give 120.
    rectTransform->setSizeDelta(xy(text->textBounds().size()) + padding);
    rectTransform->setAnchoredPosition(offset);
}

// ---- copies and changes ----

static void copyWords(const Text& source, const std::vector<Ref<Text>>& targets) {
    for (const auto& target : targets)
        if (target) setWords(*target, source.text(), source.isLiteral());
}

void TextValueRelay::describe(TypeDescription<TextValueRelay>& type) {
    type.name("TextValueRelay")
        .base<Component>()
        .field("runConstantly", &TextValueRelay::runConstantly)
        .field("sourceText", &TextValueRelay::sourceText)
        .field("targetTexts", &TextValueRelay::targetTexts)
        .field("onTextUpdate", &TextValueRelay::onTextUpdate)
        .operation("UpdateTextValues", &TextValueRelay::UpdateTextValues);
}

void TextValueRelay::onFrame() {
    if (runConstantly && sourceText && sourceText->text() != previousSourceTextValue) UpdateTextValues();
}

void TextValueRelay::UpdateTextValues() {
    if (!sourceText) sourceText = getComponent<Text>();
    // Logged on each call, but not in each frame, as `onFrame` doesn't get here without a source.
    if (!sourceText) return logError("No SourceText found on TextValueRelay on " + object().name + "!");
    // Stored before the event is raised, so if a listener changes the source, the next frame sees
    // a difference and relays again when `runConstantly` is set.
    previousSourceTextValue = sourceText->text();
    copyWords(*sourceText, targetTexts);
    onTextUpdate.raise();
}

void MatchTextValue::describe(TypeDescription<MatchTextValue>& type) {
    type.name("MatchTextValue")
        .base<Component>()
        .field("source", &MatchTextValue::source)
        .field("targets", &MatchTextValue::targets);
}

void MatchTextValue::onFrame() {
    // Only the source is watched: a target changed by others keeps its words until the source
    // changes.
    if (!source || source->text() == previousValue) return;
    previousValue = source->text();
    copyWords(*source, targets);
}

void TextValueChangedParameterSetter::describe(TypeDescription<TextValueChangedParameterSetter>& type) {
    type.name("TextValueChangedParameterSetter")
        .base<Component>()
        .field("textComponent", &TextValueChangedParameterSetter::textComponent)
        .field("minIntervalMilliseconds", &TextValueChangedParameterSetter::minIntervalMilliseconds)
        .field("eventMessages", &TextValueChangedParameterSetter::eventMessages);
}

void TextValueChangedParameterSetter::onWake() {
    // The words present at the start are the baseline and raise no event.
    if (textComponent) lastTextValue = textComponent->text();
}

void TextValueChangedParameterSetter::onFrame() {
    const Instant now = TimeUtil::now();
    // The first look comes at once, as no time is stored yet. With an interval of 500, a look at
    // 1000 is followed by one in the first frame after 1500.
    if (!textComponent ||
        (lastUpdateTime && now <= *lastUpdateTime + Duration::fromMilliseconds(minIntervalMilliseconds)))
        return;
    // Set at each look, whether or not the words differ. Several changes within an interval thus
    // raise one event, and a change that is undone before the next look raises none.
    lastUpdateTime = now;
    if (textComponent->text() == lastTextValue) return;
    lastTextValue = textComponent->text();
    eventMessages.raise();
}

void AnimateTextCharacters::describe(TypeDescription<AnimateTextCharacters>& type) {
    type.name("AnimateTextCharacters").base<Component>();
}

void TextColorSetter::describe(TypeDescription<TextColorSetter>& type) {
    type.name("TextColorSetter").base<Component>().field("bs", &TextColorSetter::bs);
}
