// Colours, curves and gradients as text.
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/types/SpecialType.h"

namespace {

// Of the 4 floats a list must give 3, so (r, g, b) leaves the alpha that the colour already had.
// The two key types below need all of theirs.
constexpr FloatsType channels{"a colour such as #204060, gold or (r, g, b, a)", {"r", "g", "b", "a"}, 4, 3};
constexpr FloatsType colorKey{"(r, g, b, time)", {"r", "g", "b", "time"}, 4, 4};
constexpr FloatsType alphaKey{"(alpha, time)", {"alpha", "time"}, 2, 2};

// A key is passed as a bare pointer, so Key must consist of exactly the floats that type counts,
// in the same order and without gaps. For the arrays used by gradients, emplace_back() starts with
// zeros, which remain where an object form omits a name.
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

}  // namespace

template<>
struct SpecialForm<Color> {
    static std::string title() { return channels.title(); }
    static void read(Color& color, JsonReader& in) {
        const char first = in.peek();
        // A bracket means separate channels, and everything else is parsed as a colour in words or
        // hex digits. A parenthesis outside templates also goes to channels, which rejects it.
        if (first == '{' || first == '[' || first == '(') return channels.read(&color, in);
        const std::size_t start = in.position();
        const auto parsed = parseColor(in.text());
        if (!parsed) {
            in.goBackTo(start);
            in.fail("expected " + title() + ", found " + in.found());
        }
        color = *parsed;
    }
    static void write(const Color& color, JsonWriter& out) { channels.write(&color, out); }
};

template<>
struct SpecialForm<Color32> {
    static std::string title() { return channels.title(); }
    static void read(Color32& color, JsonReader& in) {
        // Reading through Color accepts the same forms for both types. Channels that the input
        // omits come from the default Color, not from the old value of color.
        Color precise;
        SpecialForm<Color>::read(precise, in);
        color = toColor32(precise);
    }
    // Written as one short text, unlike Color, which writes its four channels as an object of
    // numbers.
    static void write(const Color32& color, JsonWriter& out) { out.text('#' + rgbaText(toColor(color))); }
};

template<>
struct SpecialForm<Curve> {
    static std::string title() { return "a curve: [(time, value), ...]"; }
    static void read(Curve& curve, JsonReader& in) {
        std::vector<CurveKey> keys;
        readKeys(keys, ValueTypeOf<CurveKey>::type, in);
        // The curve is replaced only after all its keys have been read.
        curve = Curve(std::move(keys));
    }
    static void write(const Curve& curve, JsonWriter& out) {
        writeKeys(curve.keys(), ValueTypeOf<CurveKey>::type, out);
    }
};

template<>
struct SpecialForm<Gradient> {
    using ColorKeyFloats = std::array<float, 4>;
    using AlphaKeyFloats = std::array<float, 2>;

    static std::string title() { return "a gradient: {colors: [(r, g, b, time), ...], alphas: [(alpha, time), ...]}"; }
    static void read(Gradient& gradient, JsonReader& in) {
        std::vector<GradientColorKey> colors;
        std::vector<GradientAlphaKey> alphas;
        // The two members may come in either order. One that is absent gives an empty list of
        // keys, and one that is repeated adds to the keys before it.
        for (bool more = in.open('{'); more; more = in.another('}')) {
            const std::string_view key = in.key();
            if (key == "colors") {
                std::vector<ColorKeyFloats> keys;
                readKeys(keys, colorKey, in);
                // Colour keys carry no alpha, so it is filled with 1: (1, 0, 0, 0.5) becomes an
                // opaque red at time 0.5. Transparency comes from the alpha keys alone.
                for (const auto& [r, g, b, time] : keys) colors.push_back({{r, g, b, 1}, time});
            } else if (key == "alphas") {
                std::vector<AlphaKeyFloats> keys;
                readKeys(keys, alphaKey, in);
                for (const auto& [alpha, time] : keys) alphas.push_back({alpha, time});
            } else {
                // Stricter than the reading of floats, which skips names it does not know.
                in.fail("expected " + title());
            }
        }
        gradient = Gradient(std::move(colors), std::move(alphas));
    }
    static void write(const Gradient& gradient, JsonWriter& out) {
        std::vector<ColorKeyFloats> colors;
        // Drops the alpha of each colour key, matching the form that read expects.
        for (const auto& [color, time] : gradient.colorKeys()) colors.push_back({color.r, color.g, color.b, time});
        std::vector<AlphaKeyFloats> alphas;
        for (const auto& [alpha, time] : gradient.alphaKeys()) alphas.push_back({alpha, time});
        out.open('{');
        // The name is passed with its quotes and colon already in place.
        out.member("\"colors\":");
        writeKeys(colors, colorKey, out);
        out.member("\"alphas\":");
        writeKeys(alphas, alphaKey, out);
        out.close('}');
    }
};

template class SpecialType<Color>;
template class SpecialType<Color32>;
template class SpecialType<Curve>;
template class SpecialType<Gradient>;
