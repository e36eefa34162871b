/*
 * Runs jobs on a few threads, at once in the caller, or on demand, depending on the mode. `start`
 * queues a job and adds a thread if the idle ones don't suffice; each thread loops in `work` until
 * `stop` is called. One mutex guards the queue, the threads and the counts, and one condition
 * variable wakes both the workers and whoever waits in `finish`.
 */
#include "engine/async/WorkerPool.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/Log.h"

namespace {

void runJob(std::unique_ptr<Job> job) {
    const WorkerScope scope;
    try {
        job->run();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "pool job");
    }
    // The job and all it holds are destroyed while the scope still exists; as a parameter it would
    // outlive it.
    job.reset();
}

class Pool {
public:
    void start(std::unique_ptr<Job> job) {
        ++started;
        if (mode == WorkerMode::immediate) return runJob(std::move(job));
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(job));
        if (mode == WorkerMode::held) return;
        // Idle threads that have been woken but haven't taken their job yet still count, and so
        // does that job. With one idle and two waiting, a thread is added.
        if (waiting.size() > idle && !stopping && threads.size() < largestCount()) threads.emplace_back([this] { work(); });
        changed.notify_all();
    }

    void finish() {
        // Held jobs run here in the caller, oldest first, including those that they add
        // themselves.
        while (mode == WorkerMode::held && runHeld(0)) {
        }
        std::unique_lock lock(mutex);
        changed.wait(lock, [&] { return running == 0 && waiting.empty(); });
    }

    bool runHeld(std::size_t index) {
        std::unique_ptr<Job> job;
        {
            const std::lock_guard lock(mutex);
            if (mode != WorkerMode::held || index >= waiting.size()) return false;
            job = std::move(waiting[index]);
            waiting.erase(waiting.begin() + static_cast<std::ptrdiff_t>(index));
        }
        runJob(std::move(job));
        return true;
    }

    void stop() {
        std::vector<std::thread> ending;
        {
            const std::lock_guard lock(mutex);
            stopping = true;
            ending.swap(threads);
        }
        changed.notify_all();
        // Joined without the lock, which the workers need in order to leave. A job on the pool
        // must not call this, as its thread would join itself.
        for (std::thread& thread : ending) thread.join();
        // Declared before the lock, so that the dropped jobs are destroyed after it is released
        // and their destructors may use the pool.
        std::deque<std::unique_ptr<Job>> dropped;
        const std::lock_guard lock(mutex);
        dropped.swap(waiting);
        stopping = false;
    }

    void setMode(WorkerMode next) {
        const WorkerMode before = mode;
        // The held jobs run while the mode is still `held`, as `runHeld` refuses in any other.
        if (before == WorkerMode::held && next != before) finish();
        mode = next;
    }

    std::atomic<WorkerMode> mode = WorkerMode::threads;
    std::atomic<int> started = 0;

private:
    // From 2 to 8 threads: 4 cores give 3, 16 give 8, and an unknown number, reported as 0, gives
    // 2.
    static std::size_t largestCount() { return std::clamp(std::thread::hardware_concurrency(), 3u, 9u) - 1; }

    void work() {
        std::unique_lock lock(mutex);
        while (true) {
            ++idle;
            changed.wait(lock, [&] { return stopping || (mode == WorkerMode::threads && !waiting.empty()); });
            --idle;
            if (stopping) return;
            std::unique_ptr<Job> job = std::move(waiting.front());
            waiting.pop_front();
            ++running;
            lock.unlock();
            runJob(std::move(job));
            lock.lock();
            --running;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::unique_ptr<Job>> waiting;
    std::vector<std::thread> threads;
    std::size_t idle = 0;
    int running = 0;
    bool stopping = false;
};

// Never destroyed: its threads may outlive `main`.
Pool& pool() {
    static Pool& only = *new Pool;
    return only;
}

}  // namespace

void setWorkerMode(WorkerMode mode) { pool().setMode(mode); }
WorkerMode workerMode() { return pool().mode; }
void startOnPool(std::unique_ptr<Job> job) { pool().start(std::move(job)); }
// A negative index turns into a huge one and finds no job.
bool runHeldJob(int index) { return pool().runHeld(static_cast<std::size_t>(index)); }
void stopWorkers() { pool().stop(); }

void finishWorkers() {
    int before;
    do {
        // Read before the results are run: if one of them starts a fourth job after three, the
        // counts differ and the loop goes round again.
        before = pool().started;
        pool().finish();
        runPosted();
    } while (pool().started != before);
}
