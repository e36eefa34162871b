// The way back to the main thread. One queue carries posted calls, progress reports and the results of pool jobs, so
// they arrive in the order in which they were sent.
#pragma once
#include <functional>
#include <memory>

#include "engine/async/HandlerOwner.h"

// Runs `work` in the first phase of a later frame. From any thread.
void postToMain(std::function<void()> work);

// False inside pool jobs, even when a test runs them on this very thread.
bool isMainThread();

// Reports from any thread to a listener on the main thread.
template<class T>
class Progress {
public:
    Progress(const Owner& owner, std::function<void(T)> listener);
    void report(T value) const;

private:
    struct Receiver {
        HandlerOwner owner;
        std::function<void(T)> listener;
    };
    std::shared_ptr<const Receiver> receiver;
};

// Work that runs once; unlike `std::function` it may hold what can't be copied.
class Job {
public:
    virtual ~Job() = default;
    virtual void run() = 0;
};

template<class F>
std::unique_ptr<Job> makeJob(F function) {
    struct Call final : Job {
        explicit Call(F function) : function(std::move(function)) {}
        void run() override { function(); }
        F function;
    };
    return std::make_unique<Call>(std::move(function));
}

void postToMain(std::unique_ptr<Job> job);

// What belongs to the main thread also dies there.
template<class T>
struct DeleteOnMain {
    void operator()(T* object) const {
        if (isMainThread())
            delete object;
        else
            postToMain(makeJob([last = std::unique_ptr<T>(object)] {}));
    }
};

template<class T>
Progress<T>::Progress(const Owner& owner, std::function<void(T)> listener)
    : receiver(new Receiver{HandlerOwner(owner), std::move(listener)}, DeleteOnMain<const Receiver>()) {}

template<class T>
void Progress<T>::report(T value) const {
    postToMain(makeJob([receiver = receiver, value = std::move(value)]() mutable {
        const auto pinned = receiver->owner.pin();
        if (receiver->owner.isAlive()) receiver->listener(std::move(value));
    }));
}

// For the frame and for the end of the application.
void claimMainThread();
void runPosted();   // what is in the queue now; what is posted meanwhile waits for the next call
bool dropPosted();  // false when there was nothing

// Marks this thread as one that runs a pool job.
class WorkerScope {
public:
    WorkerScope();
    ~WorkerScope();
    WorkerScope(const WorkerScope&) = delete;
    WorkerScope& operator=(const WorkerScope&) = delete;

private:
    const bool before;
};
