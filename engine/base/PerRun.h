// A global value that starts anew with every run of the application: tests run many in one process.
#pragma once

class PerRunBase {
public:
    // Forgets the values of all `PerRun`s, the youngest first. Called by the application at its end.
    static void endRun();

protected:
    using Make = void* (*)();
    using Destroy = void (*)(void*);
    constexpr PerRunBase(Make make, Destroy destroy) : make(make), destroy(destroy) {}
    void* get() { return value ? value : makeNow(); }

private:
    void* makeNow();
    void reset();

    const Make make;
    const Destroy destroy;
    void* value = nullptr;
};

// Declared as a static. The value is made at its first use in a run. Main thread only.
template<class T>
class PerRun final : PerRunBase {
public:
    constexpr PerRun() : PerRunBase(&makeValue, &destroyValue) {}
    T& operator*() { return *static_cast<T*>(get()); }
    T* operator->() { return &**this; }

private:
    static void* makeValue() { return new T(); }
    static void destroyValue(void* value) { delete static_cast<T*>(value); }
};
