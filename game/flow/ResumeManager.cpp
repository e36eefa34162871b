/*
 * Turns pausing and resuming of the app into events and connection changes. Both directions
 * publish the same event type: empty when leaving, with the time away when returning. The instant
 * kept in between links the two, so a return without an earlier pause does nothing.
 */
#include "game/flow/ResumeManager.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "game/core/events/ApplicationPauseEvent.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/ui/framework/locks/InputLockManager.h"

static void publish(const ApplicationPauseEvent& event) {
    if (EventBusRef* const bus = EventBusRef::instance()) bus->eventBus().publish(event);
}

void ResumeManager::pause() {
    pauseInstant = TimeUtil::now();
    CrashManager::leaveBreadcrumb("ApplicationPaused - pausing at " + TimeUtil::instantToPreciseFormat(*pauseInstant));
    publish({});
    // Until loading is complete only the event goes out: the connection isn't paused and no lock
    // is set.
    if (!StartupManager::loadingComplete()) return;
    service<ConnectionServiceApi>().pause();
    InputLockManager::addLock(lockKey);
}

void ResumeManager::resume() {
    if (!pauseInstant) return;
    auto* const connection = ServiceLocator::safeGetService<ConnectionServiceApi>();
    if (!connection) return reportResume();
    // A failed resume is logged and counts as handled, so the report and the unlocking below
    // follow in either case.
    connection->resume()
        .fail(*this,
              [](std::exception_ptr failure) { logError("Exception trying to resume " + describeFailure(failure)); })
        .done(*this, [this] {
            reportResume();
            InputLockManager::removeLock(lockKey);
        });
}

void ResumeManager::reportResume() const {
    const Duration away = TimeUtil::now() - *pauseInstant;
    CrashManager::leaveBreadcrumb(formatText("ApplicationResumed after paused for {0:0.0} s", away.totalSeconds()));
    publish({away});
}
