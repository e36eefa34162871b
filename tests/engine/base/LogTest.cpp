/*
 * Checks how failures travel to the log and to the handler set with onUnhandledFailure, and that a
 * LogSink can be destroyed while another thread is logging.
 */
#include "engine/base/Log.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <thread>
#include <vector>

#include "engine/base/Exception.h"

TEST(Log, AnUnhandledFailureIsLoggedAndHandedOnOnceAndACancellationNever) {
    std::vector<std::string> lines;
    const LogSink sink([&](LogLevel, const std::string& line) { lines.push_back(line); });
    std::vector<std::exception_ptr> failures;
    onUnhandledFailure([&](FailureKind, const std::exception_ptr& failure, const std::string&) {
        failures.push_back(failure);
        // This second failure is logged but not handed on again, which would call the reporter
        // without end.
        throw Exception("the reporter fails too");
    });
    const auto failure = std::make_exception_ptr(Exception("no chalk"));
    reportFailure(FailureKind::callback, failure, "Cue::onFrame");
    reportFailure(FailureKind::callback, std::make_exception_ptr(CancelledException()), "Cue::onFrame");
    // The handler refers to a local vector, so it is taken away before that goes.
    onUnhandledFailure({});
    EXPECT_EQ(lines, (std::vector<std::string>{"Cue::onFrame: no chalk", "the reporter fails too"}));
    EXPECT_EQ(failures, std::vector{failure});
}

TEST(Log, ASinkWaitsForOtherThreadsThatAreStillInsideIt) {
    using namespace std::chrono_literals;
    std::promise<void> begun;
    std::atomic<bool> hasEnded = false;
    std::thread other;
    {
        const LogSink sink([&](LogLevel, const std::string&) {
            begun.set_value();
            std::this_thread::sleep_for(20ms);
            hasEnded = true;
        });
        other = std::thread([] { logInfo("a line"); });
        // Without this wait the sink could be gone before the thread has entered it. Joining only
        // after the block leaves the waiting to the sink's destructor.
        begun.get_future().wait();
    }
    EXPECT_TRUE(hasEnded);
    other.join();
}
