// A run of the frame loop without an application, and what was reported in it.
#pragma once
#include <gtest/gtest.h>

#include "engine/async/AsyncHooks.h"
#include "engine/async/Clock.h"
#include "engine/async/Task.h"
#include "engine/async/WorkerPool.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"

// Hooks the async engine to gameFrame() for the length of one test, so that frames() moves its
// waits on by hand, and gathers in reported each failure that nobody handled.
class AsyncTest : public testing::Test {
protected:
    AsyncTest() {
        hookAsync(gameFrame());
        onUnhandledFailure([this](FailureKind kind, const std::exception_ptr& failure, const std::string&) {
            // Indexed by FailureKind, so the order must match its enumerators.
            constexpr const char* names[] = {"callback: ", "rejection: ", "task: "};
            reported.push_back(names[static_cast<int>(kind)] + describeFailure(failure));
        });
    }
    ~AsyncTest() override {
        // The handler holds this, so it goes before the members do. A test may also have changed
        // the worker mode, and the next one expects threads.
        onUnhandledFailure({});
        setWorkerMode(WorkerMode::threads);
        PerRunBase::endRun();
    }

    void frames(int count = 1) {
        for (int i = 0; i < count; ++i) gameFrame().run(1.f / 60);
    }

    struct Someone : Owner {
        void leave() { endLife(); }
    };

    std::vector<std::string> reported;
    std::string trace;
    std::shared_ptr<Someone> someone = makeOwner<Someone>();  // an owner that lives as long as the test
    const LogSink quiet{[](LogLevel, const std::string&) {}};
};

inline std::exception_ptr failure(const std::string& text) { return std::make_exception_ptr(Exception(text)); }
