/*
 * Hands the managers' initializers to the graph and passes its progress on as events. Initializers
 * can be added until the first frame starts the graph; after that, adding one throws. The graph
 * calls back into this object, which runs the routines and remembers the latest percentage.
 */
#include "game/core/startup/StartupInitializerManager.h"

#include <cmath>

#include "engine/base/Exception.h"

void StartupInitializerManager::addInitializer(StartupType type, InitializerRoutine routine,
                                               const std::vector<StartupType>& dependencies) {
    if (startupDAG.startedProcessing())
        throw Exception(
            "StartupInitializerManager has already begun PerformStartupSequence.  Consider using an InitializerGraph "
            "instance if you need it.");
    startupDAG.insert(type, std::move(routine), dependencies);
}

void StartupInitializerManager::onFirstFrame() {
    startupDAG.process().done(*this, [this] { initializationComplete.raise(); });
}

void StartupInitializerManager::onStartingInitializer(const std::string& name, float progress) {
    // Rounds to the nearest whole number, where the cast alone would cut: after one of two steps
    // 66.67 becomes 67.
    percent = static_cast<int>(std::nearbyint(progress));
    onInitializerStart.raise(name, percent);
}

void StartupInitializerManager::onFinishingInitializer(const std::string& name, float progress) {
    percent = static_cast<int>(std::nearbyint(progress));
    onInitializerComplete.raise(name, percent);
}
