// Runs the start-up work of all managers, each after those that it depends on. Managers add theirs when they wake:
//
//     StartupInitializerManager::instance()->addInitializer<ServiceLocator, AssetManager>(*this, &LoginManager::start);
#pragma once
#include "game/core/startup/ComponentSingleton.h"
#include "game/core/startup/StartupDAG.h"

class StartupInitializerManager : public ComponentSingleton<StartupInitializerManager>, private IStartupGraphHelper {
public:
    // The step is known by the class that declares the routine.
    template<class... Dependencies, class Manager, class Declaring>
    void addInitializer(Manager& manager, Routine (Declaring::*routine)()) {
        addInitializer(StartupType::of<Declaring>(), [&manager, routine] { return (manager.*routine)(); },
                       {StartupType::of<Dependencies>()...});
    }

    bool finished() const { return startupDAG.finishedProcessing(); }
    int percentProgress() const { return percent; }
    template<class T>
    bool isStarted() const {
        return startupDAG.isStarted(StartupType::of<T>());
    }
    template<class T>
    bool isComplete() const {
        return startupDAG.isComplete(StartupType::of<T>());
    }

    Event<> initializationComplete, onInitializerFailed;
    // The class's short name and the progress in percent.
    Event<std::string, int> onInitializerStart, onInitializerComplete;

protected:
    void onFirstFrame() override;

private:
    void addInitializer(StartupType type, InitializerRoutine routine, const std::vector<StartupType>& dependencies);
    void onStartingInitializer(const std::string& name, float progress) override;
    void onFinishingInitializer(const std::string& name, float progress) override;
    void onFailingInitializer() override { onInitializerFailed.raise(); }
    void startRoutine(Routine routine) override { Component::startRoutine(std::move(routine)); }

    StartupDAG startupDAG{*this};
    int percent = 0;
};
