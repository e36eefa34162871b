// A reference to an owner, or to an interface that an owner implements. It turns false the moment its target is
// destroyed and then equals an empty one; using it after that throws.
#pragma once
#include <compare>
#include <concepts>

#include "engine/base/Owner.h"

[[noreturn]] void throwDeadReference(bool wasSet);
[[noreturn]] void throwNotAnOwner();

template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : target(object), life(object ? lifeOf(*object) : nullptr) {}
    Ref(const std::shared_ptr<T>& object) : Ref(object.get()) {}
    template<class U>
        requires std::convertible_to<U*, T*> && (!std::same_as<U, T>)
    Ref(const Ref<U>& other) : target(other.get()), life(target ? other.lifeRecord() : nullptr) {}

    explicit operator bool() const { return life && life->isAlive(); }
    // The target while it is alive, else null.
    T* get() const { return *this ? target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) throwDeadReference(life != nullptr);
        return *target;
    }

    ObjectId id() const { return life ? life->id() : 0; }  // unchanged by the target's death
    const std::shared_ptr<Life>& lifeRecord() const { return life; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    static const std::shared_ptr<Life>& lifeOf(T& object) {
        if constexpr (std::derived_from<T, Owner>) {
            return object.life();
        } else {
            const auto* owner = dynamic_cast<const Owner*>(&object);
            if (!owner) throwNotAnOwner();
            return owner->life();
        }
    }

    T* target = nullptr;
    std::shared_ptr<Life> life;
};
