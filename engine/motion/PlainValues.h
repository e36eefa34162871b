// Values in animation files that stand for themselves: no objects, assets or texts. Inside this folder only.
#pragma once
#include "engine/types/TemplateValues.h"
#include "engine/types/ValueTypes.h"

void readPlain(const ValueType& type, void* value, std::string_view text);  // throws an Exception

template<class T>
T readPlain(std::string_view text) {
    T value{};
    readPlain(valueType<T>(), &value, text);
    return value;
}
