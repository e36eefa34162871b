// The names of a described enum's values, as JSON has them.
#pragma once
#include "engine/types/TypeDescription.h"

template<class E>
const EnumNames& enumNames() {
    return ValueTypeOf<E>::type.names();
}

// The number where the value has no name.
template<class E>
std::string enumName(E value) {
    const std::string_view name = enumNames<E>().nameOf(static_cast<std::int64_t>(value));
    return name.data() ? std::string(name) : std::to_string(static_cast<std::int64_t>(value));
}
