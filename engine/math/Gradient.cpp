/*
 * Sorts colour and alpha keys once on construction, then looks each list up separately for a
 * moment and joins the two results into one colour.
 */
#include "engine/math/Gradient.h"

#include <algorithm>

#include "engine/math/Numbers.h"

namespace {

template<class Key>
void sortByTime(std::vector<Key>& keys) {
    // Stable, so keys that share a time keep their given order and form a hard edge there.
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

template<class Key, class Value>
Value valueAt(const std::vector<Key>& keys, Value Key::* value, float time, Value none) {
    if (keys.empty()) return none;
    // Strictly later than `time`, so the division below never meets two equal times.
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.time > time; });
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    const Key& from = *std::prev(next);
    return lerp(from.*value, (*next).*value, (time - from.time) / (next->time - from.time));
}

}  // namespace

Gradient::Gradient(std::vector<GradientColorKey> colorKeys, std::vector<GradientAlphaKey> alphaKeys)
    : colors(std::move(colorKeys)), alphas(std::move(alphaKeys)) {
    sortByTime(colors);
    sortByTime(alphas);
}

Color Gradient::evaluate(float time) const {
    const Color color = valueAt(colors, &GradientColorKey::color, time, Color::white());
    // Replaces whatever alpha the colour keys brought along.
    return color.withAlpha(valueAt(alphas, &GradientAlphaKey::alpha, time, 1.0f));
}
