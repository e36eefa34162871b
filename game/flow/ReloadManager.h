// Starts the client anew within its process: all objects, managers and services end, and the boot scene loads again.
// It stands on a root object of its own, which survives.
#pragma once
#include <string>

#include "engine/async/Routine.h"
#include "game/core/startup/ComponentSingleton.h"

class ReloadManager : public ComponentSingleton<ReloadManager> {
public:
    static constexpr const char* bootScene = "BootScene";

    // Does nothing without a manager, or while a reload is due.
    static void reloadNextFrame(const std::string& message);
    bool willReloadNextFrame() const { return isDue; }
    bool isBetweenClients() const { return hasNothingToShow; }  // what the window shows may stay meanwhile

private:
    Routine reload();

    bool isDue = false, hasNothingToShow = false;
};
