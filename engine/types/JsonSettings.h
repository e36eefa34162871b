// How JSON is written and read where callers want it different. Shared settings are held as
// `std::shared_ptr<const JsonSettings>`: replaced as a whole, never changed.
#pragma once
#include <memory>
#include <utility>
#include <vector>

class ValueType;

enum class TypeNames { never, whenDifferent, always };

struct JsonSettings {
    bool enumsAsNames = true;  // both forms are read everywhere
    bool writeNulls = false;   // absent members as null
    int indent = 0;            // spaces a level; 0: all in one line
    bool failOnUnknownMembers = false;
    TypeNames typeNames = TypeNames::never;  // "$type", beside or instead of the families' "type"
    bool families = true;                    // "type" of polymorphic records
    std::vector<std::pair<const ValueType*, const ValueType*>> converters = {};  // see `addConverter` in Json.h

    static const JsonSettings standard;
};
