// A global value that starts anew with every run of the application: tests run many in one process.
#pragma once
#include <memory>

class PerRunBase {
public:
    // Forgets the values of all `PerRun`s, the youngest first. Called by the application at its end.
    static void endRun();

protected:
    void used();
    virtual void reset() = 0;
    ~PerRunBase() = default;
};

// Declared as a static. The value is made at its first use in a run. Main thread only.
template<class T>
class PerRun final : PerRunBase {
public:
    T& operator*() {
        if (!value) {
            auto made = std::make_unique<T>();  // may itself use others, which then outlive it
            value = std::move(made);
            used();
        }
        return *value;
    }
    T* operator->() { return &**this; }

private:
    void reset() override { value.reset(); }
    std::unique_ptr<T> value;
};
