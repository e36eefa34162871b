/*
 * Finds out whether the platform under push messages is usable and, only then, asks it for the
 * push token. Both answers live in promises that are made at the first call and handed to later
 * callers, so neither the check with its repair nor the token request runs twice side by side. The
 * chained call goes through the two in that order.
 */
#include "game/online/platform/FirebaseInitializerManager.h"

#include "engine/app/Application.h"
#include "engine/async/Routine.h"
#include "engine/device/Device.h"
#include "game/core/errors/Rejected.h"
#include "game/core/startup/StartupInitializerManager.h"

namespace {

PerRun<std::optional<Promise<bool>>> internalInitPromise;
PerRun<std::optional<Promise<std::string>>> deviceTokenFetchPromise;

template<class T>
void forgetIfSettled(std::optional<Promise<T>>& promise) {
    // One that is still pending stays, so that earlier and later callers get the same answer.
    if (promise && !promise->isPending()) promise.reset();
}

// The answer comes from a second check, not from the repair, whose failure goes to the log.
Promise<bool> fixAndCheckAgain() {
    const auto note = [](std::exception_ptr failure) {
        logError("FirebaseInitializerManager: failed to fix the dependencies: " + describeFailure(failure));
    };
    return device().onlineCore.fixDependencies().fail(application(), note).then(application(), [] {
        return device().onlineCore.checkDependencies();
    });
}

}  // namespace

void FirebaseInitializerManager::onWake() {
    ComponentSingleton::onWake();
    // A settled answer, a rejection too, would otherwise be handed out again after the reload.
    forgetIfSettled(*internalInitPromise);
    forgetIfSettled(*deviceTokenFetchPromise);
    StartupInitializerManager::instance()->addInitializer(*this, &FirebaseInitializerManager::startupInitializer);
}

// It exists so that other steps can wait for this manager.
Routine FirebaseInitializerManager::startupInitializer() { co_return; }

Promise<bool> FirebaseInitializerManager::initFirebase() {
    if (!*internalInitPromise)
        *internalInitPromise = device().onlineCore.checkDependencies().then(application(), [](bool isAvailable) {
            return isAvailable ? Promise<bool>::resolved(true) : fixAndCheckAgain();
        });
    // The first star opens the per-run holder, the second the optional, which is filled by now.
    return **internalInitPromise;
}

Promise<std::string> FirebaseInitializerManager::requestAndroidDeviceToken(bool isAvailable) {
    // Refused before the shared promise is touched, so a later call with true can still fetch the
    // token.
    if (!isAvailable)
        return rejectedWith<std::string>(
            "The device token can't be requested while not all dependencies are resolved: Unavailable");
    if (!*deviceTokenFetchPromise) *deviceTokenFetchPromise = device().onlineCore.pushToken();
    return **deviceTokenFetchPromise;
}

Promise<std::string> FirebaseInitializerManager::initFirebaseAndGetDeviceTokenAndroid() {
    return initFirebase().then(application(), [](bool isAvailable) { return requestAndroidDeviceToken(isAvailable); });
}

std::string FirebaseInitializerManager::getInstallationID() { return OnlineCore::localId("installation"); }
std::string FirebaseInitializerManager::getInstallationToken() { return OnlineCore::localId("installation-token"); }
