// What the values in template lines refer to beyond themselves: the template loader knows.
#pragma once
#include <memory>
#include <string>
#include <string_view>

class Owner;
class ReferenceType;
class TypeInfo;
class ValueType;

// Each function throws an Exception with the reason when there is no such thing.
class TemplateValues {
public:
    // The object or component at that path which the reference accepts; null if there is none that fits.
    virtual Owner* reference(std::string_view path, const ReferenceType& wanted) const = 0;
    virtual std::shared_ptr<void> asset(std::string_view path, const TypeInfo& type) const = 0;
    // The text for @section.key.
    virtual std::string text(std::string_view key) const = 0;

protected:
    ~TemplateValues() = default;
};

// Reads a value as templates write it, from the beginning of the text, and gives the length of what it read:
//     5   true   "text"   word   @section.key   (600, 400)   #204060   ["a", "b"]   {power: 5, mode: Overlay}
// Throws a JsonException that says what was expected.
std::size_t readTemplateValue(const ValueType& type, void* value, std::string_view text, const TemplateValues& values);
