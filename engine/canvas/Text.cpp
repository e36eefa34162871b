/*
 * Lays out text in its rectangle, keeps the result and turns it into quads for the canvas's mesh.
 * The setters drop the kept layout and the measured sizes when something changes, and layOut and
 * preferredSize make them anew when asked. buildMesh draws from the layout and from a list of
 * characters that their owner may move, turn and tint; pictures, shadow and outline go into the
 * same mesh. The texts also stand in one shared list, through which translateAll looks up their
 * keys again.
 */
#include "engine/canvas/Text.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/PictureAtlas.h"
#include "engine/canvas/Shapes.h"
#include "engine/canvas/TextSprites.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/data/Utf.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/scene/TemplateNames.h"
#include "engine/types/TypeDescription.h"

static PerRun<std::vector<Text*>> allTexts;  // those of templates too

constexpr char16_t firstStrongIsolate = 0x2068, endOfIsolate = 0x2069;
// U+2066 to U+2069 are Unicode's three marks that open a stretch with its own writing direction,
// and the one that closes it.
static bool isIsolateMark(char32_t code) { return code >= 0x2066 && code <= endOfIsolate; }

// The place is the list's size before the text is added, which is its index afterwards. The
// destructor needs it to leave the list without a search.
Text::Text() : place(allTexts->size()) {
    raycastTarget = false;
    format.font = theme().usualFont;
    allTexts->push_back(this);
}

Text::~Text() {
    auto& texts = *allTexts;
    if (place >= texts.size() || texts[place] != this) return;  // it has outlived the application
    // The last text fills the gap and learns its new place, so the list doesn't keep its order.
    // With five texts, removing the one at 1 puts the one from 4 there.
    texts[place] = texts.back();
    texts[place]->place = place;
    texts.pop_back();
}

const std::vector<Text*>& Text::all() { return *allTexts; }

void describe(EnumDescription<TextAlignment>& type) {
    type.value("TopLeft", TextAlignment::TopLeft)
        .value("Top", TextAlignment::Top)
        .value("TopRight", TextAlignment::TopRight)
        .value("Left", TextAlignment::Left)
        .value("Center", TextAlignment::Center)
        .value("Right", TextAlignment::Right)
        .value("BottomLeft", TextAlignment::BottomLeft)
        .value("Bottom", TextAlignment::Bottom)
        .value("BottomRight", TextAlignment::BottomRight)
        .value("Justified", TextAlignment::Justified);
}
void describe(EnumDescription<TextOverflow>& type) {
    type.value("Visible", TextOverflow::Visible).value("Ellipsis", TextOverflow::Ellipsis);
}

// A style sets the size, colour, font and more. Were it set after the single properties, it would
// overwrite what the text has of its own.
void Text::describe(TypeDescription<Text>& type) {
    type.name("Text")
        .property("style", &Text::style, &Text::setStyle)  // first: copies set all fields in this order
        .base<Graphic>()
        .property("text", &Text::text, &Text::setText)
        .property("textKey", &Text::textKey, &Text::setTextKey)
        .property("font", &Text::font, &Text::setFont)
        .property("fontSize", &Text::fontSize, &Text::setFontSize)
        .property("bold", &Text::bold, &Text::setBold)
        .property("italic", &Text::italic, &Text::setItalic)
        .property("characterSpacing", &Text::characterSpacing, &Text::setCharacterSpacing)
        .property("lineSpacing", &Text::lineSpacing, &Text::setLineSpacing)
        .property("lineHeight", &Text::lineHeight, &Text::setLineHeight)
        .property("capitals", &Text::capitals, &Text::setCapitals)
        .property("tabular", &Text::tabular, &Text::setTabular)
        .property("shrinks", &Text::shrinks, &Text::setShrinks)
        .property("effects", &Text::effects, &Text::setEffects)
        .property("alignment", &Text::alignment, &Text::setAlignment)
        .property("wrap", &Text::wrap, &Text::setWrap)
        .property("overflow", &Text::overflow, &Text::setOverflow)
        .property("autoSize", &Text::autoSize, &Text::setAutoSize)
        .property("minSize", &Text::minSize, &Text::setMinSize)
        .property("maxSize", &Text::maxSize, &Text::setMaxSize)
        .property("verticalGradient", &Text::verticalGradient, &Text::setVerticalGradient)
        .operation("setText", &Text::setText);
}

template<class V>
void Text::change(V& value, V to) {
    // Without this check, setting the same value again would cost a new layout.
    if (value == to) return;
    value = std::move(to);
    textChanged();
}

// The layout and both measured sizes come from the same words and format, so they are dropped
// together. The object is also marked for layout, since its preferred size may be another now.
void Text::textChanged() {
    layout.reset();
    free.reset();
    broken.reset();
    markDirty();
    markLayoutDirty(object());
}

void Text::setText(std::string text) {
    key.clear();
    // The same words can look different with and without markup, so the mode is compared too.
    if (content == text && format.markup) return;
    content = std::move(text);
    format.markup = true;
    textChanged();
}

void Text::setLiteralText(std::string text) {
    key.clear();
    if (content == text && !format.markup) return;
    content = std::move(text);
    format.markup = false;
    textChanged();
}

// setText clears the key, so the key has to be stored after it. An empty key leaves the words as
// they are, which lets translateAll go over texts without a key too.
void Text::setTextKey(std::string sectionAndKey) {
    if (!sectionAndKey.empty()) setText(templateText(sectionAndKey));
    key = std::move(sectionAndKey);
}

void Text::translateAll() {
    for (Text* const text : all())
        if (text->isAlive()) text->setTextKey(text->key);
}

// Isolate marks inside the words are removed first, as one of them could close the added isolate
// too early. The new pair keeps, say, a Hebrew name from changing the order of the sentence around
// it.
std::string Text::escape(std::string_view text) {
    std::u16string words = toUtf16(text);
    std::erase_if(words, isIsolateMark);
    return escapeMarkup(toUtf8(firstStrongIsolate + words + endOfIsolate));
}

std::string Text::shownText() const {
    std::u32string characters = (format.markup ? parseMarkup(content) : withoutMarkup(content)).characters;
    std::erase_if(characters, isIsolateMark);
    return toUtf8(characters);
}

void Text::setStyle(std::string name) {
    ownStyle = std::move(name);
    const auto& styles = theme().texts;
    const auto style = styles.find(ownStyle);
    if (!style) {
        // A theme without any text styles is accepted, and the name is kept. An empty name changes
        // none of the settings.
        if (!ownStyle.empty() && !styles.empty()) throw Exception("the theme has no text style " + ownStyle);
        return;
    }
    setFontSize(style->size);
    setBold(style->bold);
    setColor(style->color);
    setCharacterSpacing(style->characterSpacing);
    setFont(style->font.empty() ? theme().usualFont : style->font);
    setLineHeight(style->lineHeight);
    setCapitals(style->capitals);
    setTabular(style->tabular);
    setShrinks(style->shrinks);
    setVerticalGradient(style->gradient);
    setEffects(style->effects);
}

void Text::setFont(std::string family) { change(format.font, std::move(family)); }
void Text::setFontSize(float size) { change(format.fontSize, std::clamp(size, 0.f, 10000.f)); }
void Text::setBold(bool bold) { change(format.bold, bold); }
void Text::setItalic(bool italic) { change(format.italic, italic); }
void Text::setCharacterSpacing(float spacing) { change(format.characterSpacing, spacing); }
void Text::setLineSpacing(float spacing) { change(format.lineSpacing, spacing); }
void Text::setLineHeight(float height) { change(format.lineHeight, height); }
void Text::setCapitals(bool capitals) { change(format.capitals, capitals); }
void Text::setTabular(bool tabular) { change(format.tabular, tabular); }
void Text::setShrinks(bool shrinks) { change(format.shrinks, shrinks); }
void Text::setWrap(bool wrap) { change(format.wrap, wrap); }
void Text::setOverflow(TextOverflow overflow) { change(format.overflow, overflow); }
void Text::setAutoSize(bool autoSize) { change(format.autoSize, autoSize); }
void Text::setMinSize(float size) { change(format.minSize, std::max(size, 1.f)); }
void Text::setMaxSize(float size) { change(format.maxSize, std::clamp(size, 1.f, 10000.f)); }

// The division needs the alignments in rows of three, starting at the top left: place 5 gives
// column 2 and row 1. Justified doesn't fit into these rows and is set by hand.
void Text::setAlignment(TextAlignment alignment) {
    const int place = static_cast<int>(alignment);
    format.horizontal = static_cast<HorizontalAlignment>(place % 3);
    format.vertical = static_cast<VerticalAlignment>(place / 3);
    if (alignment == TextAlignment::Justified) {
        format.horizontal = HorizontalAlignment::Justified;
        format.vertical = VerticalAlignment::Top;
    }
    // The format is already filled here; change compares the alignment itself and drops the old
    // layout if it differs.
    change(aligned, alignment);
}

void Text::setVerticalGradient(std::optional<TwoColors> colors) {
    if (gradient == colors) return;
    gradient = colors;
    // Colours don't move anything, so the layout stays and just the mesh is built again.
    markDirty();
}

Vec2 Text::preferredSize() const {
    if (!free) free = Measured{0, measureText(content, format).size};
    return free->size;
}

Vec2 Text::preferredSize(float width) const {
    // One width is remembered. Asking for 200 and 300 in turn measures the text each time.
    if (!broken || broken->width != width) broken = Measured{width, measureText(content, format, width).size};
    return broken->size;
}

LayoutSizes Text::layoutSizes(Axis axis) const {
    if (axis == Axis::horizontal) return {0, std::ceil(preferredSize().x), -1};
    // The height of wrapped text follows from its width, so the width has to be set before the
    // vertical sizes are asked for. Until there is one, the unwrapped height stands in.
    const float width = rect().width;
    // Rounded up, since a fraction too little could cut or wrap the text: 99.2 becomes 100.
    return {0, std::ceil(format.wrap && width > 0 ? preferredSize(width).y : preferredSize().y), -1};
}

// The quads of a layout hold places in the shared glyph atlas, which are valid for one generation
// of it.
bool Text::isOutdated() const { return layout && layout->generation != GlyphAtlas::shared().generation(); }

// Whatever reads the layout calls this first; it returns at once while the words, the box and the
// atlas are the same. A new layout also fills the characters afresh, so changes that their owner
// made to them are gone.
void Text::layOut() {
    const Vec2 box = rect().size();
    if (layout && layoutBox == box && !isOutdated()) return;
    layoutBox = box;
    layout = layoutText(content, format, box);
    shown.clear();
    const std::u32string& codes = layout->text->marked.characters;
    shown.reserve(codes.size());
    const Vec2 corner = rect().min();
    for (std::size_t i = 0; i < codes.size(); ++i) {
        // Cells and characters share their index. The cells' boxes are relative to the lower left
        // corner of the rectangle, which is added here.
        const TextCell& cell = layout->cells[i];
        TextCharacter& character = shown.emplace_back();
        character.code = codes[i];
        character.visible = cell.visible;
        character.rightToLeft = cell.rightToLeft;
        character.bottomLeft = corner + cell.box.min();
        character.topRight = corner + cell.box.max();
        character.pointSize = cell.size;
        character.baseLine = corner.y + cell.baseLine;
    }
}

int Text::lineCount() {
    layOut();
    // The layout isn't asked about empty text, which counts as no line.
    return content.empty() ? 0 : static_cast<int>(layout->lines.size());
}

Bounds Text::textBounds() {
    layOut();
    const Rect lines = layout->bounds;
    return {withZ(rect().min() + lines.center(), 0), withZ(lines.size() / 2, 0)};
}

void Text::rebuildLayout() {
    layout.reset();
    layOut();
    markDirty();
}

void Text::addPicture(UiMesh& mesh, const TextQuad& quad) {
    // The longer side as it appears on the screen decides how large a picture is fetched, up to
    // the largest that may be shared.
    const float pixels = std::min(std::max(quad.box.width, quad.box.height) * pixelsPerUnit(), largestSharedPicture);
    TextSprite named;
    PlacedPicture picture;
    if (quad.emoji) {
        picture = placeEmoji(*Fonts::shared().emoji(), quad.emoji, pixels);
    } else {
        const auto& all = layout->text->marked.pictures;
        // The binary search needs the pictures sorted by character, and its result is used
        // unchecked: a quad that reaches this line must have its entry there.
        named = findTextSprite(std::ranges::lower_bound(all, quad.character, {}, &InlinePicture::character)->name);
        if (named.sprite) picture = placePicture(*named.sprite, pixels);
    }
    if (!picture.texture) return;
    // A mesh has one texture, so pictures added earlier would now be read from the wrong page.
    // Hence another build.
    if (mesh.texture && mesh.texture != picture.texture && canDraw()) markDirty();  // the atlas has begun a new page
    mesh.texture = picture.texture;
    // Pictures keep their own colours and take on just the opacity of the text.
    const Color32 tint = toColor32(Color::white().withAlpha(shownColor().a));
    UiVertex* const corners = mesh.addQuad(moved(quad.box, rect().min()), picture.uv, tint);
    for (int i = 0; i < 4; ++i) corners[i].finish.x = named.isGrey ? 1 : 0;
}

void Text::addEffects(UiMesh& mesh) const {
    const TextEffects& effects = ownEffects;
    if (effects.shadowColor.a <= 0 && effects.outlineColor.a <= 0) return;
    // Effects are given in the text's units and the atlas works in texels. At a font size of half
    // the em size, one unit is two texels, so an outline of 3 grows the glyph by 6, if the reach
    // allows it.
    const float texels = GlyphAtlas::emSize / std::max(layout->fontSize, 1.f), reach = GlyphAtlas::reach - 1;
    const float growth = std::min(effects.outlineWidth * texels, reach);
    // Triangles are drawn in their order, so the shadow comes first, then the outline, and the
    // text itself on top.
    UiMesh all;
    all.texture = mesh.texture;
    const auto addCopy = [&](Color color, float drop, float softness) {
        if (color.a <= 0) return;
        UiMesh copy = mesh;
        // Leaves pictures without shadow and outline. Going index by index still removes whole
        // triangles, because the corners of a quad have the same kind.
        std::erase_if(copy.triangles, [&](std::uint32_t i) { return mesh.vertices[i].uv[2].x < uiKind::glyph; });
        for (UiVertex& vertex : copy.vertices) {
            vertex.position.y -= drop;
            // The effect fades with its character: a shadow of 0.6 behind a letter of 0.5 gets
            // 0.3.
            vertex.color = toColor32(color.withAlpha(color.a * toColor(vertex.color).a));
            // The soft edge gets what the growth has left of the reach: with a reach of 7 and a
            // growth of 5, it is at most 4.
            vertex.finish = {std::min(2 * softness * texels, 2 * (reach - growth)), growth, 0};
        }
        all.add(copy);
    };
    addCopy(effects.shadowColor, effects.shadowDrop, effects.shadowSoftness);
    addCopy(effects.outlineColor, 0, 0);
    all.add(mesh);
    mesh = std::move(all);
}

Material& Text::ownMaterial() {
    // Copies a material on the first call, and again once another one has been set from outside,
    // so that changes to it stay with this text.
    if (!privateMaterial || material() != privateMaterial) {
        static const auto original = std::make_shared<Material>(findShader("Text"), "Text");
        privateMaterial = (material() ? material() : original)->copy();
        setMaterial(privateMaterial);
    }
    return *privateMaterial;
}

void Text::rebuildMesh() { markDirty(); }

// The span leads into the text's own list. Writing to it marks nothing, so rebuildMesh has to be
// called afterwards, and the next new layout makes the span invalid.
std::span<TextCharacter> Text::characters() {
    layOut();
    return shown;
}

namespace {

Color32 multiply(Color32 a, Color b) { return toColor32(toColor(a) * b); }

// Moves a character's corner as its owner has asked.
Vec2 placed(Vec2 point, const TextCharacter& character, Vec2 middle, float height) {
    // The middle of the character's box, as its owner has left it, is the new centre. The size
    // follows from the height alone: a cell of 20 whose box is now 30 high grows by 1.5, times the
    // character's own scale. A cell without height shrinks to a point.
    const Vec2 now = (character.bottomLeft + character.topRight) / 2 + character.offset;
    const float scale = height > 0 ? (character.topRight.y - character.bottomLeft.y) / height * character.scale : 0;
    Vec2 way = (point - middle) * scale;
    if (character.rotation != 0) {
        const float angle = character.rotation * degreesToRadians, c = std::cos(angle), s = std::sin(angle);
        // Turns counterclockwise for positive degrees: at 90, a corner 10 to the right of the
        // middle ends up 10 above it.
        way = {way.x * c - way.y * s, way.x * s + way.y * c};
    }
    return now + way;
}

}  // namespace

void Text::buildMesh(UiMesh& mesh) {
    layOut();
    const Vec2 corner = rect().min();
    const Color32 own = toColor32(shownColor());
    mesh.vertices.reserve(layout->quads.size() * 4);
    mesh.triangles.reserve(layout->quads.size() * 6);
    for (const TextQuad& quad : layout->quads) {
        if (quad.page < 0) {
            addPicture(mesh, quad);
            continue;
        }
        Color32 tint = own;
        // Words with a colour of their own keep it and take just the opacity from the text.
        if (quad.color) tint = multiply(*quad.color, Color::white().withAlpha(shownColor().a));
        Rect place = moved(quad.box, corner);
        if (quad.uv.height == 0) {  // a line through the text: thinner than a pixel, it could fall between two rows
            // At 2 pixels per unit a pixel is 0.5 high. A line of 0.2 lacks 0.3, so it moves down
            // by 0.15 and grows to 0.5 around the same middle.
            const float missing = std::max(1 / pixelsPerUnit() - place.height, 0.f);
            place.y -= missing / 2;
            place.height += missing;
        }
        UiVertex* const corners = mesh.addQuad(place, quad.uv, tint, uiKind::glyph + static_cast<float>(quad.page));
        corners[1].position.x += quad.slant;
        corners[2].position.x += quad.slant;
        // What belongs to no character has no cell to measure a gradient in and nothing that an
        // owner could have moved.
        if (quad.character == noCharacter) continue;

        const TextCharacter& character = shown[quad.character];
        const Rect cell = layout->cells[quad.character].box;
        const Vec2 middle = corner + cell.center();
        // Compared with the fresh layout, so that untouched characters keep their exact corners
        // and skip the calculation.
        const bool isMoved = !(character.bottomLeft == corner + cell.min()) ||
                             !(character.topRight == corner + cell.max()) || !(character.offset == Vec2()) ||
                             character.scale != 1 || character.rotation != 0;
        for (int i = 0; i < 4; ++i) {
            UiVertex& vertex = corners[i];
            if (gradient && !quad.color) {
                // Measured within the cell and not the quad, so low and tall letters share one
                // gradient. In a cell from 10 to 30, a corner at 15 gets a quarter of the way to
                // the upper colour.
                const float height = cell.height > 0 ? (vertex.position.y - corner.y - cell.y) / cell.height : 0;
                vertex.color = multiply(own, lerp(gradient->lower, gradient->upper, height));
            }
            if (character.alpha != 1 || !(character.color == Color::white()))
                vertex.color = multiply(vertex.color, character.color * Color{1, 1, 1, character.alpha});
            // Moving comes after the gradient, which needs the corner's place from before.
            if (isMoved) vertex.position = withZ(placed(xy(vertex.position), character, middle, cell.height), 0);
        }
    }
    // Must come last, because the copies take over the corners with their final places and
    // opacity.
    addEffects(mesh);
}
