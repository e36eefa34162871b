// Colours, curves and gradients as text.
#include "engine/base/ValueTypes.h"
#include "engine/data/JsonReader.h"
#include "engine/data/JsonWriter.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"

namespace {

constexpr FloatsType channels{"a colour such as #204060, gold or (r, g, b, a)", {"r", "g", "b", "a"}, 4, 3};

// Keys lie in the text as lists of numbers: colour keys are [r, g, b, time], alpha keys [alpha, time].
constexpr FloatsType colorKey{"(r, g, b, time)", {"r", "g", "b", "time"}, 4, 4};
// Like a colour key, an alpha key is read straight into an array of floats, so the names here
// stand in the order of that array.
constexpr FloatsType alphaKey{"(alpha, time)", {"alpha", "time"}, 2, 2};

// Reads a bracketed list into keys, replacing what they held. Each key is added first and then
// filled in place through a plain pointer, so Key must lie in memory as the floats that the type
// names, in the same order.
template<class Key>
void readKeys(std::vector<Key>& keys, const FloatsType& type, JsonReader& in) {
    keys.clear();
    for (bool more = in.open('['); more; more = in.another(']')) type.read(&keys.emplace_back(), in);
}

template<class Key>
void writeKeys(const std::vector<Key>& keys, const FloatsType& type, JsonWriter& out) {
    out.open('[');
    for (const Key& key : keys) {
        out.item();
        type.write(&key, out);
    }
    out.close(']');
}

using ColorKeyFloats = std::array<float, 4>;
using AlphaKeyFloats = std::array<float, 2>;

// The first character decides: a brace or bracket starts a list of channels, anything else is read
// as text and parsed as a name or a hex colour.
void readValue(Color& color, JsonReader& in) {
    const char first = in.peek();
    if (first == '{' || first == '[' || first == '(') return channels.read(&color, in);
    const std::size_t start = in.position();
    const auto parsed = parseColor(in.text());
    if (!parsed) {
        // Goes back first, so that the message shows the text that didn't parse and not what
        // follows it. The line below needs a parsed colour, so fail() must not return.
        in.goBackTo(start);
        in.fail("expected " + channels.title() + ", found " + in.found());
    }
    color = *parsed;
}
void writeValue(const Color& color, JsonWriter& out) { channels.write(&color, out); }

// Takes every form that a Color takes, but is written as # and hex digits, where a Color is
// written as its channels.
void readValue(Color32& color, JsonReader& in) {
    Color precise;
    readValue(precise, in);
    color = toColor32(precise);
}
void writeValue(const Color32& color, JsonWriter& out) { out.text('#' + rgbaText(toColor(color))); }

void readValue(Curve& curve, JsonReader& in) {
    std::vector<CurveKey> keys;
    readKeys(keys, ValueTypeOf<CurveKey>::type, in);
    curve = Curve(std::move(keys));
}
void writeValue(const Curve& curve, JsonWriter& out) { writeKeys(curve.keys(), ValueTypeOf<CurveKey>::type, out); }

// The members may come in either order. One that is left out gives an empty list, and one that
// comes twice counts as it stood last, since readKeys() clears the list.
void readValue(Gradient& gradient, JsonReader& in) {
    std::vector<ColorKeyFloats> colors;
    std::vector<AlphaKeyFloats> alphas;
    for (bool more = in.open('{'); more; more = in.another('}')) {
        const std::string_view key = in.key();
        if (key == "colors") {
            readKeys(colors, colorKey, in);
        } else if (key == "alphas") {
            readKeys(alphas, alphaKey, in);
        } else {
            in.fail("a gradient has no such member; it has: colors alphas");
        }
    }
    std::vector<GradientColorKey> colorKeys;
    // Colour keys carry no alpha, so it is set to 1: [1, 0, 0, 0.5] becomes opaque red at time
    // 0.5. Writing leaves it out again.
    for (const auto& [r, g, b, time] : colors) colorKeys.push_back({{r, g, b, 1}, time});
    std::vector<GradientAlphaKey> alphaKeys;
    for (const auto& [alpha, time] : alphas) alphaKeys.push_back({alpha, time});
    gradient = Gradient(std::move(colorKeys), std::move(alphaKeys));
}
void writeValue(const Gradient& gradient, JsonWriter& out) {
    std::vector<ColorKeyFloats> colors;
    for (const auto& [color, time] : gradient.colorKeys()) colors.push_back({color.r, color.g, color.b, time});
    std::vector<AlphaKeyFloats> alphas;
    for (const auto& [alpha, time] : gradient.alphaKeys()) alphas.push_back({alpha, time});
    out.open('{');
    out.member("\"colors\":");
    writeKeys(colors, colorKey, out);
    out.member("\"alphas\":");
    writeKeys(alphas, alphaKey, out);
    out.close('}');
}

// The pointer only picks the overload by its type. It is null, so it must not be followed.
std::string titleOf(const Color*) { return channels.title(); }
std::string titleOf(const Color32*) { return channels.title(); }
std::string titleOf(const Curve*) { return "a curve: [(time, value), ...]"; }
std::string titleOf(const Gradient*) {
    return "a gradient: {colors: [(r, g, b, time), ...], alphas: [(alpha, time), ...]}";
}

}  // namespace

template<class T>
void SpecialType<T>::read(void* value, JsonReader& in) const {
    readValue(*static_cast<T*>(value), in);
}
template<class T>
void SpecialType<T>::write(const void* value, JsonWriter& out) const {
    writeValue(*static_cast<const T*>(value), out);
}
template<class T>
void SpecialType<T>::copy(void* to, const void* from, const Copier&) const {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}
template<class T>
bool SpecialType<T>::same(const void* a, const void* b) const {
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}
template<class T>
std::string SpecialType<T>::title() const {
    return titleOf(static_cast<const T*>(nullptr));
}

// The templates are defined in this source file, so each type needs its line here to be usable
// elsewhere. A further type also needs readValue, writeValue and titleOf above the templates, and
// an operator ==.
template class SpecialType<Color>;
template class SpecialType<Color32>;
template class SpecialType<Curve>;
template class SpecialType<Gradient>;
