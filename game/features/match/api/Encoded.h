// A record that travels as the text it was written to. Making one takes a snapshot, and nobody on the way needs to
// understand it: the states of the rules can be read only on the main thread, and the server merely passes them on.
#pragma once
#include <memory>

#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"

template<class T>
struct Encoded : RawJson {
    Encoded() = default;
    Encoded(const T& record) : RawJson{toJson(record)} {}

    explicit operator bool() const { return !text.empty(); }
    // A new record each time. Null when there is none, or it is of another kind; throws when it can't be read.
    template<class Kind = T>
    std::shared_ptr<Kind> decode() const {
        return text.empty() ? nullptr : std::dynamic_pointer_cast<Kind>(fromJson<std::shared_ptr<T>>(text));
    }
};

template<class T>
struct ValueTypeOf<Encoded<T>> : ValueTypeOf<RawJson> {};
