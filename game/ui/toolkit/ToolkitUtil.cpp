/*
 * Supplies random picks and tweens that write into a view. The counting tweens go through
 * countIn(), which turns each step's number into a string with the writer it was given and sets
 * that as the field's text, so they differ only in their writers. The remaining functions are
 * small helpers that keep no state.
 */
#include "game/ui/toolkit/ToolkitUtil.h"

#include "engine/base/PerRun.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "game/core/text/NumberExtensions.h"

Random& looksRandom() {
    static PerRun<Random> random;
    return *random;
}

int randomOtherThan(int other, int from, int end) {
    // A range of one number has no choice, so it comes back even if it equals `other`.
    if (end - from < 2) return from;
    if (other < from || other >= end) return looksRandom().range(from, end);
    // Draws from one number fewer and steps over `other`, so no second draw is needed: with
    // `other` 2 in 0 to below 4, the draws 0, 1, 2 become 0, 1, 3.
    const int drawn = looksRandom().range(from, end - 1);
    return drawn < other ? drawn : drawn + 1;
}

namespace UITools::UIUtil {

static Tween countIn(Text& field, int64_t from, int64_t to, float duration, std::function<std::string(int64_t)> write) {
    // The field is held by reference and must live as long as the tween calls this; `write` is
    // copied.
    return tweenFrom(field, from, to, duration, [&field, write](int64_t value) { field.setText(write(value)); });
}

Vec3 getMeanVector(const std::vector<Vec2>& vectors) {
    Vec2 sum;
    for (const Vec2 vector : vectors) sum += vector;
    // The empty list is caught here because the mean would divide by zero.
    return vectors.empty() ? Vec3() : withZ(sum / static_cast<float>(vectors.size()), 0);
}

Tween tweenBetweenValues(int64_t fromVal, int64_t toVal, float duration, Text& field, int bigAfterNumCharacters) {
    return countIn(field, fromVal, toVal, duration, [=](int64_t value) {
        const std::string grouped = formatNumber(value, "N0");
        // Separators and a minus sign count too: with a limit of 7, 99,999 stays as it is and
        // 999,999 is shortened.
        return static_cast<int>(utf16Length(grouped)) < bigAfterNumCharacters ? grouped : toBigRounded(value, "N1");
    });
}

Tween tweenBetweenValues(int64_t fromVal, int64_t toVal, float duration, Text& field, std::string format) {
    return countIn(field, fromVal, toVal, duration,
                   [=](int64_t value) { return formatText(format, formatNumber(value, "N0")); });
}

Tween tweenBetweenValuesOrdinal(int fromVal, int toVal, float duration, Text& field, std::string format) {
    return countIn(field, fromVal, toVal, duration,
                   [=](int64_t value) { return formatText(format, toOrdinal(static_cast<int>(value))); });
}

Tween tweenAnchoredSize(float fromVal, float toVal, float duration, RectTransform& rect, Axis axis) {
    return tweenFrom(rect, fromVal, toVal, duration, [&rect, axis](float size) { rect.setSize(axis, size); });
}

std::string getOwnerString(const Object* object) {
    std::string path;
    // Climbs from the object to its parents, putting each name in front; null gives an empty path.
    for (int level = 0; object && level < 50; ++level, object = object->parent())
        path = level == 0 ? object->name : object->name + "::" + path;
    return path;
}

}  // namespace UITools::UIUtil
