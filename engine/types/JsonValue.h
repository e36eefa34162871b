// JSON without a described type: any value as a tree, and text that is only passed on.
#pragma once
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "engine/types/Json.h"

// Whole numbers, floats and text stay apart: 5, 5.0 and "5" are three different values.
class JsonValue {
public:
    using List = std::vector<JsonValue>;
    using Members = std::vector<std::pair<std::string, JsonValue>>;  // in the order of the text
    // A whole number is unsigned only where it doesn't fit a signed one.
    using Content = std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, std::string, List, Members>;

    JsonValue() = default;  // null
    JsonValue(Content content) : content(std::move(content)) {}

    bool isNull() const { return content.index() == 0; }
    // The content if it is of just that type, else null.
    template<class T>
    const T* as() const {
        return std::get_if<T>(&content);
    }
    // A member or item; null where there is none.
    const JsonValue& operator[](std::string_view member) const;
    const JsonValue& operator[](std::size_t index) const;
    // Any described type, read from this value.
    template<class T>
    T to(const JsonSettings& settings = JsonSettings::standard) const {
        return fromJson<T>(toJson(*this, settings), settings);
    }
    bool operator==(const JsonValue&) const = default;

    Content content;
};

// Kept unparsed and written as it came. Empty stands for null.
struct RawJson {
    std::string text;
    bool operator==(const RawJson&) const = default;
};

class JsonValueType final : public ValueType {
public:
    constexpr JsonValueType() : ValueType(ValueKind::other) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    bool isEmpty(const void* value) const override;
    std::string title() const override { return "any value"; }
};
template<>
struct ValueTypeOf<JsonValue> {
    static constexpr JsonValueType type{};
};

class RawJsonType final : public ValueType {
public:
    constexpr RawJsonType() : ValueType(ValueKind::other) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    bool isEmpty(const void* value) const override;
    std::string title() const override { return "any value"; }
};
template<>
struct ValueTypeOf<RawJson> {
    static constexpr RawJsonType type{};
};
