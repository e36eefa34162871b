// Lets a few tasks at a time into a section that contains waits:
//
//     const auto permit = co_await semaphore.enter();
//
// First come, first served. The permit returns when it goes out of scope, on every way out. May be a static.
#pragma once
#include "engine/async/Task.h"

class AsyncSemaphore {
    struct State;

public:
    class Permit {
    public:
        explicit Permit(std::shared_ptr<State> state) : state(std::move(state)) {}
        Permit(Permit&&) noexcept = default;
        Permit& operator=(Permit&& other) noexcept;
        ~Permit() { giveBack(); }
        void giveBack();  // earlier than at the end of the scope; a second time does nothing

    private:
        std::shared_ptr<State> state;
    };

    explicit AsyncSemaphore(int places);
    Task<Permit> enter();

private:
    std::shared_ptr<State> state;
};
