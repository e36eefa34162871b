// What every coroutine of the game keeps alive while it runs: the object whose member function it is, or the lambda.
// Their arguments are taken by value, since the caller's variables are gone when it goes on.
#pragma once
#include <coroutine>
#include <memory>
#include <typeinfo>
#include <utility>

#include "engine/base/Owner.h"

// What a coroutine belongs to.
struct OfNobody {};
struct OfObject {};
template<class L>
struct OfLambda {};

template<class First, class... Rest>
consteval auto coroutineOf() {
    using X = std::remove_cvref_t<First>;
    static_assert((!std::is_reference_v<Rest> && ...),
                  "A coroutine takes its arguments by value: the caller's variables are gone when it goes on");
    if constexpr (!std::is_reference_v<First>) {
        return OfNobody();
    } else if constexpr (!requires { sizeof(X); }) {
        return OfLambda<X>();  // inside its own body a lambda's type is not complete
    } else {
        static_assert(std::is_polymorphic_v<X> || std::is_empty_v<X>,
                      "A coroutine takes its arguments by value, and is a member function only of an Owner: anything "
                      "else may be gone when it goes on");
        return std::conditional_t<std::is_polymorphic_v<X>, OfObject, OfNobody>();
    }
}
template<class... None>
    requires(sizeof...(None) == 0)
consteval OfNobody coroutineOf() {
    return {};
}

class PinnedObject {
public:
    PinnedObject() = default;
    explicit PinnedObject(const Owner* owner);
    // An interface's own member function may be a coroutine too, as long as an owner implements it.
    template<class X>
    static PinnedObject of(const X& object) {
        if constexpr (std::derived_from<X, Owner>)
            return PinnedObject(&object);
        else
            return PinnedObject(dynamic_cast<const Owner*>(&object));
    }
    // A lambda with captures has to be kept by `startTask` or `makeRoutine`; without captures it needs nobody.
    template<class L>
    static PinnedObject ofLambda() {
        return std::is_empty_v<L> ? ofNobody() : ofKeptLambda();
    }

    explicit operator bool() const { return memory != nullptr; }

    std::shared_ptr<const void> memory;
    const std::type_info* type = nullptr;

private:
    static PinnedObject ofNobody();
    static PinnedObject ofKeptLambda();
};

// Frees a suspended coroutine. Its arguments die last; the object that it pinned outlives them.
void destroyCoroutine(std::coroutine_handle<> coroutine);
// Called by the coroutine's own side while that is destroyed.
void letGoAfterCoroutine(PinnedObject object);

// Frees a suspended coroutine unless it goes on.
class SuspendedCoroutine {
public:
    explicit SuspendedCoroutine(std::coroutine_handle<> coroutine) : coroutine(coroutine) {}
    SuspendedCoroutine(SuspendedCoroutine&& other) noexcept : coroutine(other.take()) {}
    ~SuspendedCoroutine() {
        if (coroutine) destroyCoroutine(coroutine);
    }
    std::coroutine_handle<> take() { return std::exchange(coroutine, nullptr); }

private:
    std::coroutine_handle<> coroutine;
};

// While it stands, the first coroutine lambda that is called takes `memory` along.
class KeptLambda {
public:
    KeptLambda(const Owner& owner, std::shared_ptr<const void> lambda);
    ~KeptLambda();
    KeptLambda(const KeptLambda&) = delete;
    KeptLambda& operator=(const KeptLambda&) = delete;

private:
    friend class PinnedObject;
    PinnedObject object;
    KeptLambda* const before;
};
