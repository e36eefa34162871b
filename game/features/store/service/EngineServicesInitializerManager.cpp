/*
 * Keeps the first call's promise and hands it to later callers, so a later environment is ignored
 * and a failed start is not tried again.
 */
#include "game/features/store/service/EngineServicesInitializerManager.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"

Promise<bool> EngineServicesInitializerManager::initEngineServices(const std::string& environment) {
    if (initialization) return *initialization;
    initialization = device().onlineCore.startServices(environment).fail(*this, [](std::exception_ptr failure) {
        logError("The online services failed to start: " + describeFailure(failure));
        return false;
    });
    return *initialization;
}
