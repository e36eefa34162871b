// What promises and tasks share: one result, whoever waits for it, and the duty to report a failure that nobody
// handled. Game code uses `Promise` and `Task`; this base keeps their templates thin.
#pragma once
#include <atomic>
#include <concepts>
#include <exception>
#include <optional>
#include <string>
#include <typeinfo>
#include <utility>

#include "engine/async/MainQueue.h"

class PromiseCore;
class CoreRef;
CoreRef resolvedCore();  // always the same

enum class PromiseState : unsigned char { pending, resolved, rejected };

// Counts the holders of a core. The last one may let go on any thread.
class CoreRef {
public:
    CoreRef() = default;
    explicit CoreRef(PromiseCore* core);
    CoreRef(const CoreRef& other) : CoreRef(other.core) {}
    CoreRef(CoreRef&& other) noexcept : core(std::exchange(other.core, nullptr)) {}
    CoreRef& operator=(CoreRef other) noexcept {
        std::swap(core, other.core);
        return *this;
    }
    ~CoreRef() {
        if (core) release();
    }
    PromiseCore* operator->() const { return core; }
    PromiseCore& operator*() const { return *core; }
    explicit operator bool() const { return core; }

private:
    void release();
    PromiseCore* core = nullptr;
};

// Somebody who waits for a core. Exactly one of the two functions is called, after the reaction was taken off the core.
class Reaction {
public:
    Reaction(const Reaction&) = delete;
    Reaction& operator=(const Reaction&) = delete;
    virtual void settled(CoreRef from) = 0;
    virtual void dropped() = 0;  // the core never settles

protected:
    Reaction() = default;
    ~Reaction() { leave(); }
    void leave();

private:
    friend class PromiseCore;
    PromiseCore* core = nullptr;
    Reaction *before = nullptr, *after = nullptr;
};

class PromiseCore {
public:
    enum class Origin : unsigned char { promise, task, source };

    explicit PromiseCore(Origin origin = Origin::promise);
    virtual ~PromiseCore();
    PromiseCore(const PromiseCore&) = delete;
    PromiseCore& operator=(const PromiseCore&) = delete;

    PromiseState state() const { return now.load(std::memory_order_acquire); }
    bool isPending() const { return state() == PromiseState::pending; }
    const std::exception_ptr& failure() const { return reason; }
    int id() const { return number; }
    // True when the caller's reference is the only one.
    bool isUnique() const { return holders.load(std::memory_order_acquire) == 1; }
    // The same, and nobody waits.
    bool isAbandoned() const { return !first && isUnique(); }

    // The first settlement counts; later ones return false. From another thread they go through the main queue.
    static bool resolve(CoreRef core);
    static bool reject(CoreRef core, std::exception_ptr reason);
    // Settles `core` as `from` was settled, now or later.
    static void follow(CoreRef core, CoreRef from);
    static void settleLike(CoreRef core, PromiseCore& from);

    // Reacts at once when the core is settled.
    static void attach(CoreRef core, Reaction& reaction);
    // Nobody will settle it any more: whoever waits is freed.
    void drop();

    // Its failure is reported at once from now on, unless somebody handles it.
    void forget();
    void setHandled() { handled = true; }
    void setName(std::string name);
    void setMaker(const std::type_info* type) { maker = type; }  // whose task it is, for reports
    std::string describe() const;
    // Dropped after the destroy callbacks of `owner`.
    void keepWith(const Owner& owner);

    void onProgress(const Owner& owner, std::function<void(float)> listener);
    void reportProgress(float value);

protected:
    bool canSettle() const { return isPending() && !isDropped; }
    virtual void copyValue(PromiseCore& /*from*/) {}

private:
    friend class CoreRef;
    friend class Reaction;
    friend class WatchedCores;
    friend CoreRef resolvedCore();
    struct Details;

    Details& moreDetails();
    void add(Reaction& reaction);
    void remove(Reaction& reaction);
    void freeReactions();
    void reportNow();
    static bool settle(CoreRef core, PromiseState state);

    std::atomic<int> holders = 0;
    std::atomic<PromiseState> now = PromiseState::pending;
    const Origin origin;
    bool handled, isDropped = false, isForgotten = false;
    const int number;
    std::exception_ptr reason;
    Reaction *first = nullptr, *last = nullptr;
    PromiseCore *before = nullptr, *after = nullptr;  // among the cores that somebody waits for
    const std::type_info* maker = nullptr;
    std::unique_ptr<Details> details;
};

template<class T>
class ValueCore final : public PromiseCore {
public:
    using PromiseCore::PromiseCore;

    static ValueCore& of(PromiseCore& core) { return static_cast<ValueCore&>(core); }
    static bool resolve(CoreRef core, T value) {
        if (!core->isPending()) return false;
        if (!isMainThread()) {
            postToMain(makeJob([core = std::move(core), value = std::move(value)]() mutable {
                resolve(std::move(core), std::move(value));
            }));
            return true;
        }
        if (!of(*core).canSettle()) return false;
        of(*core).value.emplace(std::move(value));
        return PromiseCore::resolve(std::move(core));
    }

    std::optional<T> value;

private:
    void copyValue(PromiseCore& from) override {
        if constexpr (std::copy_constructible<T>)
            value = of(from).value;
        else
            value = std::move(of(from).value);
    }
};

template<class T>
struct CoreType {
    using Type = ValueCore<T>;
};
template<>
struct CoreType<void> {
    using Type = PromiseCore;
};
template<class T>
CoreRef newCore(PromiseCore::Origin origin = PromiseCore::Origin::promise) {
    return CoreRef(new typename CoreType<T>::Type(origin));
}

// Whatever can be awaited: promises, tasks, waits, and types that derive from them.
template<class R>
concept HasCore = requires(const R& result) {
    { result.core() } -> std::convertible_to<CoreRef>;
    typename R::Value;
};

// The failure that every cancelled wait ends with.
const std::exception_ptr& cancelledFailure();
bool isCancellation(const std::exception_ptr& failure);
// An empty pointer is legal and becomes an `Exception`.
[[noreturn]] void throwFailure(const std::exception_ptr& failure);

// For the frame and for the end of the application.
void reportUnhandled();        // rejected promises whose last holder let go
void dropPromisesOfTheDead();  // those that were made with an owner that is gone
void forbidReactions();        // from now on a settlement frees whoever waits for it
void allowReactions();
bool dropReactions();  // frees all who wait; false when there was nobody
