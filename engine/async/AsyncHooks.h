// Connects everything that waits to the frame: posted calls, promises, tasks and routines.
#pragma once
#include "engine/async/Frame.h"

// Called by the application at its start, after the scenes have hooked their fixed-step callbacks. The calling thread
// becomes the main thread.
void hookAsync(Frame& frame);

// At the end of the application: running pool jobs are awaited, their results dropped, and whoever still waits is freed
// with all scope exits. The reset of `PerRun` values does it at the latest.
void endAsync();
