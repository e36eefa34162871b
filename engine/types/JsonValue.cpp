/*
 * Turns JSON of any shape into a tree and back, and fits that tree, as well as text kept unparsed,
 * into the described types. Reading goes by recursion and picks the kind of value from its first
 * character; writing walks the tree the same way and leaves commas, line breaks and escapes to the
 * writer. Lookups don't fail: what is missing comes out as one shared null, so they can be
 * chained.
 */
#include "engine/types/JsonValue.h"

#include <charconv>

#include "engine/types/JsonReader.h"
#include "engine/types/JsonWriter.h"

namespace {

// Outlives every lookup, so a reference to it can be handed out freely.
const JsonValue none;

JsonValue readAny(JsonReader& in) {
    switch (in.peek()) {
        case '{': {
            JsonValue::Members members;
            for (bool more = in.open('{'); more; more = in.another('}')) {
                // Copied before the value is read, because the reader's views last only until the
                // next text.
                std::string key(in.key());
                members.emplace_back(std::move(key), readAny(in));
            }
            return JsonValue(std::move(members));
        }
        case '[': {
            JsonValue::List list;
            for (bool more = in.open('['); more; more = in.another(']')) list.push_back(readAny(in));
            return JsonValue(std::move(list));
        }
        case '"':
            return JsonValue(std::string(in.text()));
        case 't':
        case 'f':
            return JsonValue(in.boolean());
        case 'n':
            if (in.null()) return {};
            break;
    }
    const std::size_t start = in.position();
    const JsonNumber number = in.anyNumber();
    // Tries the narrowest fit first: 5 becomes signed, 9223372036854775808 is one too large for
    // that and becomes unsigned, 18446744073709551616 fits neither and ends as a double, as does a
    // negative number below the signed range.
    if (number.isWhole) {
        const char* const end = number.text.data() + number.text.size();
        std::int64_t whole = 0;
        if (std::from_chars(number.text.data(), end, whole).ec == std::errc{}) return JsonValue(whole);
        std::uint64_t large = 0;
        if (std::from_chars(number.text.data(), end, large).ec == std::errc{}) return JsonValue(large);
    }
    // The number has been consumed by now, so step back to its start and read it again as a
    // double.
    in.goBackTo(start);
    return JsonValue(in.number<double>());
}

void writeAny(const JsonValue& value, JsonWriter& out) {
    std::visit(
        [&](const auto& content) {
            using T = std::remove_cvref_t<decltype(content)>;
            if constexpr (std::is_same_v<T, std::monostate>) {
                out.null();
            } else if constexpr (std::is_same_v<T, bool>) {
                out.boolean(content);
            } else if constexpr (std::is_same_v<T, std::string>) {
                out.text(content);
            } else if constexpr (std::is_same_v<T, JsonValue::List>) {
                out.open('[');
                for (const JsonValue& item : content) {
                    out.item();
                    writeAny(item, out);
                }
                out.close(']');
            } else if constexpr (std::is_same_v<T, JsonValue::Members>) {
                out.open('{');
                for (const auto& [key, member] : content) {
                    out.key(valueType<std::string>(), &key);
                    // Nested values don't pass through the writer's `value`, so converters in the
                    // settings don't reach them and a null member is written whatever `writeNulls`
                    // says.
                    writeAny(member, out);
                }
                out.close('}');
            } else {
                out.number(content);
            }
        },
        value.content);
}

}  // namespace

const JsonValue& JsonValue::operator[](std::string_view member) const {
    if (const Members* members = as<Members>()) {
        for (auto i = members->rbegin(); i != members->rend(); ++i) {  // of two with one name the last one counts
            if (i->first == member) return i->second;
        }
    }
    return none;
}

const JsonValue& JsonValue::operator[](std::size_t index) const {
    const List* const list = as<List>();
    return list && index < list->size() ? (*list)[index] : none;
}

void JsonValueType::read(void* value, JsonReader& in) const { *static_cast<JsonValue*>(value) = readAny(in); }
void JsonValueType::write(const void* value, JsonWriter& out) const {
    writeAny(*static_cast<const JsonValue*>(value), out);
}
void JsonValueType::copy(void* to, const void* from, const Copier&) const {
    *static_cast<JsonValue*>(to) = *static_cast<const JsonValue*>(from);
}
// The order of members counts: {"a":1,"b":2} and {"b":2,"a":1} are different.
bool JsonValueType::same(const void* a, const void* b) const {
    return *static_cast<const JsonValue*>(a) == *static_cast<const JsonValue*>(b);
}
// Only null is empty; an empty list, object or text is still a value.
bool JsonValueType::isEmpty(const void* value) const { return static_cast<const JsonValue*>(value)->isNull(); }

void RawJsonType::read(void* value, JsonReader& in) const { static_cast<RawJson*>(value)->text = in.raw(); }
void RawJsonType::write(const void* value, JsonWriter& out) const { out.raw(static_cast<const RawJson*>(value)->text); }
void RawJsonType::copy(void* to, const void* from, const Copier&) const {
    *static_cast<RawJson*>(to) = *static_cast<const RawJson*>(from);
}
// Compares characters, not meaning: [1,2] and [1, 2] differ.
bool RawJsonType::same(const void* a, const void* b) const {
    return *static_cast<const RawJson*>(a) == *static_cast<const RawJson*>(b);
}
// The writer puts null for an empty value, which keeps a gap out of the JSON.
bool RawJsonType::isEmpty(const void* value) const { return static_cast<const RawJson*>(value)->text.empty(); }
