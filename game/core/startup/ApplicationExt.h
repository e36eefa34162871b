// What screens ask of the running application.
#pragma once
#include "engine/app/Application.h"
#include "game/core/errors/CrashManager.h"

// Passes quitting and the sleep setting on to application(); neverSleep stays in force until the
// timeout is set again.
class ApplicationExt {
public:
    static void Quit() {
        // Comes first, so that it is there if quitting crashes.
        CrashManager::leaveBreadcrumb("Quitting application");
        application().quit();
    }
    static void neverSleep() { application().sleepTimeout = SleepTimeout::never; }
    static void resetSleepTimeout() { application().sleepTimeout = SleepTimeout::systemSetting; }
};
