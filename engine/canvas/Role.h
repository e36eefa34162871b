// Asks a component for an interface, quickly: the answer is the same for all components of a class, so it is found
// once. For the main thread alone.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>

#include "engine/scene/Component.h"

template<class Role>
Role* roleOf(Component& component) {
    struct Answer {
        const ComponentKind* kind = nullptr;
        std::ptrdiff_t offset = 0;
    };
    constexpr std::ptrdiff_t none = std::numeric_limits<std::ptrdiff_t>::min();
    static std::array<Answer, 256> answers;

    const ComponentKind* const kind = &component.kind();
    Answer& answer = answers[(reinterpret_cast<std::uintptr_t>(kind) >> 3) % answers.size()];
    auto* const start = reinterpret_cast<std::byte*>(&component);
    if (answer.kind != kind) {
        auto* const role = dynamic_cast<Role*>(&component);
        answer = {kind, role ? reinterpret_cast<std::byte*>(role) - start : none};
    }
    return answer.offset == none ? nullptr : reinterpret_cast<Role*>(start + answer.offset);
}

// Calls `use` with every living, enabled component of the object that plays the role.
template<class Role, class Use>
void eachRole(const Object& object, const Use& use) {
    const auto& parts = object.components();
    for (std::size_t i = 0; i < parts.size(); ++i) {  // `use` may add components
        Component& part = *parts[i];
        if (Role* const role = roleOf<Role>(part); role && part.enabled() && part.isAlive()) use(*role);
    }
}
