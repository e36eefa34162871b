// Object life. An `Owner` is whatever can subscribe to events, wait for results and be referred to weakly: objects,
// components, services. Its life ends before its memory is freed, so a callback can always ask whether it is still
// there.
#pragma once
#include <atomic>
#include <cstdint>
#include <memory>

class CancellationSource;
class CancellationToken;

// Never used twice, unchanged by death: the key of hash maps.
using ObjectId = std::uint64_t;

// What remains of an owner for those who only refer to it.
class Life {
public:
    bool isAlive() const { return alive.load(std::memory_order_relaxed); }
    ObjectId id() const { return number; }

private:
    friend class Owner;
    explicit Life(ObjectId number) : number(number) {}
    const ObjectId number;
    std::atomic<bool> alive = true;
};

// Scenes make objects and components; every other owner is made by `makeOwner`, never on the stack or as a member:
// whoever still runs inside it, such as a waiting task, shares its memory.
class Owner : public std::enable_shared_from_this<Owner> {
public:
    virtual ~Owner();
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;

    bool isAlive() const { return ownLife->isAlive(); }
    ObjectId id() const { return ownLife->id(); }
    const std::shared_ptr<Life>& life() const { return ownLife; }
    // Fires when this life ends.
    CancellationToken lifeToken();

    // Allows exactly one owner to be constructed on this thread. Only `makeOwner` and the scene need it.
    class Birth {
    public:
        Birth();
        ~Birth();
        Birth(const Birth&) = delete;
        Birth& operator=(const Birth&) = delete;

    private:
        const bool before;
    };

protected:
    Owner();  // throws outside a `Birth`
    // Ends all subscriptions and waits, turns references false and fires the token. Twice is harmless; the destructor
    // calls it at the latest.
    void endLife();

private:
    const std::shared_ptr<Life> ownLife;
    std::unique_ptr<CancellationSource> lifeSource;  // made when somebody asks for the token
};

template<class T, class... A>
std::shared_ptr<T> makeOwner(A&&... arguments) {
    const Owner::Birth birth;
    return std::shared_ptr<T>(new T(std::forward<A>(arguments)...));
}
