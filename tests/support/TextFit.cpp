/*
 * Shows the screen in one language after another and measures where the letters of its texts come
 * to lie. `TextFit::inspect` lays out the canvases for each language, the inner `inspect` turns
 * visible texts into boxes in canvas units and compares them with the window and with the texts
 * before them, and `report` appends what is found to the file named by TEXTS. That variable must
 * be set, which `isWanted` tells, before anything is inspected.
 */
#include "tests/support/TextFit.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "tests/support/OtherLanguage.h"

namespace {

constexpr float visibleAlpha = 0.3f;
constexpr float mostOverhang = 12;  // in units, and so that no letter is lost
constexpr Vec2 mostOverlap{6, 14};  // lines have room above and below their letters

struct Found {
    const Text* text;
    Rect box;  // in the units of the canvas
};

// The letters themselves, not the place that was meant for them.
Rect boxOn(const RectTransform& canvas, Text& text) {
    const auto& place = *rectOf(text.object());
    const Bounds bounds = text.textBounds();
    const Vec2 low = xy(canvas.toLocalPoint(place.toWorldPoint(bounds.min())));
    const Vec2 high = xy(canvas.toLocalPoint(place.toWorldPoint(bounds.max())));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// What floats over a screen covers other things' texts on purpose.
bool areNeighbours(const Text& a, const Text& b) {
    // True for siblings, and when `other` is a child of a sibling of `one`. The second relation
    // has a direction, so both orders are tried below; children of two different siblings don't
    // count.
    const auto near = [](const Object& one, const Object& other) {
        return one.parent() && (one.parent() == other.parent() ||
                                one.parent() == (other.parent() ? other.parent()->parent() : nullptr));
    };
    return near(a.object(), b.object()) || near(b.object(), a.object());
}

// Apart, the boxes give a negative width or height. Both limits must be passed: spans of 0 to 100
// and 90 to 150 share 10, which is enough across but not in height.
bool overlap(const Rect& a, const Rect& b) {
    const float width = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
    const float height = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return width > mostOverlap.x && height > mostOverlap.y;
}

void report(const std::string& what, const Text& text, std::string_view screen, const std::string& language) {
    std::string words = text.shownText();
    std::ranges::replace(words, '\n', ' ');
    const Object* const above = text.object().parent();
    const std::string fault =
        language + ": \"" + words + "\" " + what + ", in " + (above ? above->name + '/' : "") + text.object().name;
    // The screen isn't part of the key, so a fault that recurs on ten screens gets one line, with
    // the first of them.
    static std::set<std::string> known;
    if (!known.insert(fault).second) return;
    std::FILE* const file = std::fopen(std::getenv("TEXTS"), "a");
    std::fputs((fault + ", on " + std::string(screen) + '\n').c_str(), file);
    std::fclose(file);
}

void inspect(Canvas& canvas, std::string_view screen, const std::string& language) {
    const auto& root = *rectOf(canvas.object());
    std::vector<Found> found;
    for (const Canvas::Element& element : canvas.elements()) {
        auto* const text = dynamic_cast<Text*>(element.graphic);
        if (!text || text->shownText().empty() || canvas.alphaOf(element) * text->alpha() < visibleAlpha) continue;
        const Rect box = boxOn(root, *text), place = rectOf(text->object())->rect();
        if (!overlap(box, root.rect())) continue;
        // Both widths are in the text's own units, before any scaling: in a place of 200, 212
        // still passes.
        if (text->textBounds().size().x > place.width + mostOverhang) report("is too wide", *text, screen, language);
        if (element.clip < 0 && (box.x < root.rect().x || box.x + box.width > root.rect().x + root.rect().width))
            report("leaves the window", *text, screen, language);
        // `found` holds only earlier texts, so a pair is compared once and the later one is named
        // as covering.
        for (const Found& other : found)
            if (areNeighbours(*text, *other.text) && overlap(box, other.box))
                report("covers \"" + other.text->shownText() + '"', *text, screen, language);
        found.push_back({text, box});
    }
}

}  // namespace

bool TextFit::isWanted() { return std::getenv("TEXTS"); }

void TextFit::inspect(std::string_view screen) {
    for (const std::string& code : OtherLanguage::all()) {
        const OtherLanguage words(code);
        // The boxes depend on the words, so the layout must follow the change of language and
        // precede the measuring.
        updateCanvasLayout();
        for (Canvas* const canvas : rootCanvases()) ::inspect(*canvas, screen, code);
    }
}
