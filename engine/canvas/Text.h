// A text on a canvas, or in the world without one. It takes markup; words of other players go through `setLiteralText`
// or, inside a sentence, through `escape`. It takes no touches unless told to.
#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/text/TextLayout.h"
#include "engine/math/Bounds.h"

enum class TextAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, Justified };

// One character of the laid-out text. Changes last until the text is laid out again; call `rebuildMesh` after them.
struct TextCharacter {
    char32_t code = 0;
    bool visible = false, rightToLeft = false;
    // Moving them moves the character to their middle and scales it to their height.
    Vec2 bottomLeft, topRight;
    float pointSize = 0, baseLine = 0;
    Color color = Color::white();  // multiplied with its own
    float alpha = 1;
    Vec2 offset;
    float scale = 1, rotation = 0;  // around its middle, in degrees against the clock
};

class Text : public Graphic, public LayoutItem {
public:
    Text();
    ~Text() override;
    static void describe(TypeDescription<Text>& type);
    static const std::vector<Text*>& all();  // also those of templates, in no order

    const std::string& text() const { return content; }
    void setText(std::string text);
    void setLiteralText(std::string text);  // shown as it stands, tags and all
    bool isLiteral() const { return !format.markup; }
    // "section.key", as `text=@section.key` gives it: the words follow the player's language, until a text is set.
    const std::string& textKey() const { return key; }
    void setTextKey(std::string sectionAndKey);
    static void translateAll();  // after the language or its texts have changed
    // Also keeps the direction of their script from turning the sentence around them.
    static std::string escape(std::string_view text);
    std::string shownText() const;  // without markup

    // Takes font, size, colour, spacing and effects from the theme; what is set after it counts.
    const std::string& style() const { return ownStyle; }
    void setStyle(std::string name);
    const std::string& font() const { return format.font; }
    void setFont(std::string family);
    float fontSize() const { return format.fontSize; }
    void setFontSize(float size);
    bool bold() const { return format.bold; }
    void setBold(bool bold);
    bool italic() const { return format.italic; }
    void setItalic(bool italic);
    float characterSpacing() const { return format.characterSpacing; }  // in hundredths of the font size, like the next
    void setCharacterSpacing(float spacing);
    float lineSpacing() const { return format.lineSpacing; }
    void setLineSpacing(float spacing);
    float lineHeight() const { return format.lineHeight; }  // by the font size; 0 is the font's own
    void setLineHeight(float height);
    bool capitals() const { return format.capitals; }
    void setCapitals(bool capitals);
    bool tabular() const { return format.tabular; }
    void setTabular(bool tabular);
    bool shrinks() const { return format.shrinks; }  // to three quarters, before it wraps or sticks out
    void setShrinks(bool shrinks);
    const TextEffects& effects() const { return ownEffects; }
    void setEffects(TextEffects effects) { Graphic::change(ownEffects, effects); }
    TextAlignment alignment() const { return aligned; }
    void setAlignment(TextAlignment alignment);
    bool wrap() const { return format.wrap; }
    void setWrap(bool wrap);
    TextOverflow overflow() const { return format.overflow; }
    void setOverflow(TextOverflow overflow);
    bool autoSize() const { return format.autoSize; }  // between `minSize` and `maxSize`
    void setAutoSize(bool autoSize);
    float minSize() const { return format.minSize; }
    void setMinSize(float size);
    float maxSize() const { return format.maxSize; }
    void setMaxSize(float size);
    const std::optional<TwoColors>& verticalGradient() const { return gradient; }
    void setVerticalGradient(std::optional<TwoColors> colors);

    Vec2 preferredSize() const;  // on lines that nothing breaks
    Vec2 preferredSize(float width) const;
    int lineCount();
    Bounds textBounds();
    void rebuildLayout();  // at once, also on inactive objects
    void rebuildMesh();    // keeps the changes to characters
    std::span<TextCharacter> characters();

    // A copy of the text material for this text alone, made at the first call, with "_FaceColor", "_OutlineWidth" and
    // so on. Other materials stay as they are.
    Material& ownMaterial();

    bool isBlank() const override { return content.empty(); }
    void buildMesh(UiMesh& mesh) override;
    LayoutSizes layoutSizes(Axis axis) const override;

protected:
    bool isOutdated() const override;

private:
    template<class V>
    void change(V& value, V to);
    void addPicture(UiMesh& mesh, const TextQuad& quad);
    void addEffects(UiMesh& mesh) const;
    void layOut();  // when it is out of date
    void textChanged();

    std::string content, key, ownStyle;
    TextFormat format;
    TextAlignment aligned = TextAlignment::TopLeft;
    std::optional<TwoColors> gradient;
    std::optional<TextLayout> layout;
    Vec2 layoutBox;
    std::vector<TextCharacter> shown;
    std::size_t place;  // among all texts
    TextEffects ownEffects;
    std::shared_ptr<Material> privateMaterial;
    // Layout groups ask again and again.
    struct Measured {
        float width;
        Vec2 size;
    };
    mutable std::optional<Measured> free, broken;  // on endless lines, and on lines of the last width
};
