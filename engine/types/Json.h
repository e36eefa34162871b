// Every described type as JSON. Members are written in the order of the description; absent ones are left out.
#pragma once
#include "engine/types/JsonException.h"
#include "engine/types/JsonSettings.h"
#include "engine/types/TypeDescription.h"

std::string writeJson(const ValueType& type, const void* value, const JsonSettings& settings);
void readJson(const ValueType& type, void* value, std::string_view text, const JsonSettings& settings,
              std::string_view source);

template<class T>
std::string toJson(const T& value, const JsonSettings& settings = JsonSettings::standard) {
    if constexpr (std::is_polymorphic_v<T>) return writeJson(typeToWrite(value), &value, settings);
    return writeJson(valueType<T>(), &value, settings);
}

// `source` stands in messages: the name of the file, or what text it is.
template<class T>
T fromJson(std::string_view text, const JsonSettings& settings = JsonSettings::standard,
           std::string_view source = "JSON") {
    T value{};
    readJson(valueType<T>(), &value, text, settings, source);
    return value;
}

// None for a text that can't be read.
template<class T>
std::optional<T> tryFromJson(std::string_view text, const JsonSettings& settings = JsonSettings::standard) {
    try {
        return fromJson<T>(text, settings);
    } catch (const Exception&) {
        return std::nullopt;
    }
}

// Shows all values of type V as another type; C is written as for `convertedBy`. Of several for one type the last
// counts.
template<class V, class C>
void addConverter(JsonSettings& settings) {
    settings.converters.emplace_back(&valueType<V>(), &ConvertedTypeOf<V, C>::type);
}
