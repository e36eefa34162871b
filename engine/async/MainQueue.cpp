/*
 * Brings work from any thread to the main one. Posting appends a job to one queue under its mutex;
 * the main thread takes the whole batch in one step and runs it outside the lock, so a job may
 * itself post without blocking on that mutex.
 */
#include "engine/async/MainQueue.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace {

struct Queue {
    std::mutex mutex;
    std::vector<std::unique_ptr<Job>> jobs;

    std::vector<std::unique_ptr<Job>> takeAll() {
        const std::lock_guard lock(mutex);
        return std::exchange(jobs, {});
    }
};

// Never destroyed: threads may still post while the process ends.
Queue& queue() {
    static Queue& only = *new Queue;
    return only;
}

std::atomic<std::thread::id> mainThread = std::this_thread::get_id();
thread_local bool runsPoolJob = false;

}  // namespace

void postToMain(std::unique_ptr<Job> job) {
    const std::lock_guard lock(queue().mutex);
    queue().jobs.push_back(std::move(job));
}

void postToMain(std::function<void()> work) { postToMain(makeJob(std::move(work))); }

bool isMainThread() { return !runsPoolJob && std::this_thread::get_id() == mainThread.load(std::memory_order_relaxed); }

void claimMainThread() { mainThread = std::this_thread::get_id(); }

void runPosted() {
    for (std::unique_ptr<Job>& job : queue().takeAll()) {
        try {
            job->run();
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), "posted call");
        }
        job.reset();  // before the next one runs
    }
}

// The taken jobs die unrun and outside the lock, so their destructors may post again; after true,
// another call may find more.
bool dropPosted() { return !queue().takeAll().empty(); }

// Keeps the mark it replaces, so that the end of a nested scope doesn't clear it too early.
WorkerScope::WorkerScope() : before(std::exchange(runsPoolJob, true)) {}
WorkerScope::~WorkerScope() { runsPoolJob = before; }
