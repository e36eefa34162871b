// Small chores of views: numbers that count in a text, sizes that tween.
#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

class Text;

// For mere looks, so that they don't shift the numbers that decide a game.
Random& looksRandom();
// From `from` to below `end`, and not `other` where there is a choice.
int randomOtherThan(int other, int from, int end);

namespace UITools::UIUtil {

inline void resetTransform(Transform& transform) { transform.reset(); }
Vec3 getMeanVector(const std::vector<Vec2>& vectors);

// With grouped digits while those are fewer than `bigAfterNumCharacters` characters, else as 1.2M.
Tween tweenBetweenValues(int64_t fromVal, int64_t toVal, float duration, Text& field, int bigAfterNumCharacters);
// `format` gets the grouped number, or the ordinal, as {0}.
Tween tweenBetweenValues(int64_t fromVal, int64_t toVal, float duration, Text& field, std::string format);
Tween tweenBetweenValuesOrdinal(int fromVal, int toVal, float duration, Text& field, std::string format);
Tween tweenAnchoredSize(float fromVal, float toVal, float duration, RectTransform& rect, Axis axis);

std::string getOwnerString(const Object* object);  // "Root::Panel::Title", at most the last 50 names
constexpr bool isInBetween(float value, float min, float max) { return min <= value && value <= max; }
constexpr bool isViewportPointVisible(Vec3 point) {
    return isInBetween(point.x, 0, 1) && isInBetween(point.y, 0, 1) && point.z >= 0;
}

}  // namespace UITools::UIUtil
