/*
 * Brings the client up in stages. Waking sets up crash handling and frame timing, and the first
 * frame creates the managers and subscribes to the events of the initializer manager. Those events
 * drive the rest: the core initializer's completion sets one stage flag, the completion of all
 * sets another, and a failed initializer leads to the failure handler. An exception while the
 * client is being made leads there too.
 */
#include "game/core/startup/StartupManager.h"

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/events/SubscriptionNotifier.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/tasks/AsyncTaskManager.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/core/tasks/TaskManager.h"

void StartupManager::onWake() {
    installUnhandledExceptionHandler();
    CrashManager::init(getCrashManagerLoadData());

    Application& app = application();
    app.targetFrameRate = getTargetFrameRate();
    // The target must be above zero because it divides here. At 30 the fixed step is 1/30 s and
    // the largest frame step five times that, about 0.167 s.
    gameClock().fixedTimeStep = 1.f / static_cast<float>(app.targetFrameRate);
    gameClock().largestFrameStep = 5 * gameClock().fixedTimeStep;
    if (app.targetFrameRate == 30) app.vSyncCount = 0;

    ComponentSingleton::onWake();
}

void StartupManager::onFirstFrame() {
    try {
        makeClient();
    } catch (...) {
        // The derived class hears of the failure first; the exception then goes on to the caller.
        fail();
        throw;
    }
}

void StartupManager::fail() {
    // The flag is set before the call, so a further failure, even one from inside the handler,
    // doesn't call it a second time.
    if (!std::exchange(hasFailed, true)) handleStartupFailure();
}

void StartupManager::makeClient() {
    preInitialize();
    addBaseManagers();
    // The base managers are awake by now, so the game's own managers can add their initializers
    // while they wake.
    addManagers();
    registerServices();

    onLoadingComplete.add(*this, [this] { handleLoadingComplete(); });
    // The instance is made by addBaseManagers, so these subscriptions can't move above that call.
    StartupInitializerManager& initializers = *StartupInitializerManager::instance();
    initializers.onInitializerComplete.add(
        *this, [this](const std::string& name, int percent) { handleInitializerComplete(name, percent); });
    initializers.onInitializerFailed.add(*this, [this] { fail(); });
    initializers.initializationComplete.addOnce(*this, [this] { handleInitializationComplete(); });
}

// Each may use those before it.
void StartupManager::addBaseManagers() {
    addManagerComponent<StartupInitializerManager>();
    addManagerComponent<ServiceLocator>();
    addManagerComponent<EventHub>();
    addManagerComponent<EventBusRef>();
    addManagerComponent<SubscriptionNotifier>();
    addManagerComponent<TaskManager>();
    addManagerComponent<AsyncTaskManager>();
    addManagerComponent<AutoPromiseTimer>();
    addManagerComponent<PeriodicPing>();
}

// With a kind, makes a new object that carries the component. Without one, looks for an object of
// that name and moves it under this one, or does nothing when there is none. getAllManagers lists
// the children of this object, whichever way they came.
void StartupManager::adoptManager(const std::string& name, const ComponentKind* toCreate) {
    if (toCreate)
        createObject(name, &object())->addComponent(*toCreate);
    else if (Object* const found = findObject(name))
        found->setParent(&object());
}

std::vector<Object*> StartupManager::getAllManagers() const {
    std::vector<Object*> managers;
    for (int i = 0; i < object().childCount(); ++i) managers.push_back(object().child(i));
    return managers;
}

void StartupManager::handleInitializerComplete(const std::string& initializerName, int /*pctProgress*/) {
    // Part of the name is enough, so a game's own class called MyCoreSystemsManager would count
    // too. Other initializers change nothing here.
    if (initializerName.find("CoreSystemsManager") == std::string::npos) return;
    stage->coreLoaded = true;
    onCoreLoaded.raise();
}

void StartupManager::handleInitializationComplete() {
    // Set before the event, so that listeners who ask loadingComplete already get true.
    stage->loadingComplete = true;
    onLoadingComplete.raise();
}

void StartupManager::promiseChainUnhandledExceptionHandler(const std::exception_ptr& exception) {
    CrashManager::fatalException(exception);
}

void StartupManager::onDestroy() {
    *stage = {};
    CrashManager::stoppingGame();
    ComponentSingleton::onDestroy();
}

void StartupManager::onPause(bool paused) { CrashManager::leaveBreadcrumb(paused ? "PAUSED" : "UNPAUSED"); }
void StartupManager::onFocus(bool focused) { CrashManager::leaveBreadcrumb(focused ? "IN FOCUS" : "OUT OF FOCUS"); }
void StartupManager::onQuit() { CrashManager::leaveBreadcrumb("APP QUITTING"); }
