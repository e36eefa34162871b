// Included by the sources that describe a field of the type `Actions`.
#pragma once
#include "engine/scene/Actions.h"
#include "engine/types/TypeDescription.h"

class ActionsType final : public ValueType {
public:
    // Constexpr, as `ValueTypeOf` below holds a constant instance.
    constexpr ActionsType() : ValueType(ValueKind::other) {}
    void read(void* actions, JsonReader& in) const override;
    void write(const void* actions, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier& copier) const override;
    // Like `isEmpty`, a fixed answer that doesn't look at the calls: comparing two values never
    // shows a difference, which fits `write`, whose null tells nothing of them either.
    bool same(const void*, const void*) const override { return true; }
    bool isEmpty(const void*) const override { return true; }
    std::string title() const override { return "a call in quotes, or a list of them"; }
};

template<>
struct ValueTypeOf<Actions> {
    static constexpr ActionsType type{};
};
