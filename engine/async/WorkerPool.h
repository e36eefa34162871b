// Threads for work that touches no scene object and no event. Results come back through the main queue; tasks get
// theirs by `runOnPool` in Task.h.
#pragma once
#include "engine/async/MainQueue.h"

enum class WorkerMode {
    threads,
    immediate,  // inside the starting call; results still go through the queue
    held        // jobs wait until `finishWorkers` or `runHeldJob`
};

void setWorkerMode(WorkerMode mode);
WorkerMode workerMode();

void startOnPool(std::unique_ptr<Job> job);

// Waits until the pool is idle and runs what was posted, and so on while that starts new jobs.
void finishWorkers();
// Runs the oldest held job, or one further back; false when there is none.
bool runHeldJob(int index = 0);

// At the end of the application: running jobs are awaited, waiting ones dropped.
void stopWorkers();
