/*
 * Keeps services in the order of their registration, each under its interface type, and finds them
 * by that type. destroyServices only tells them to let go, and they stay registered; onDestroy
 * releases them from last to first. The base class sets instance() before anything else and clears
 * it last, so a service being released can still reach the earlier ones.
 */
#include "game/core/startup/ServiceLocator.h"

#include <set>

#include "engine/base/Exception.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/ClassName.h"

void ServiceLocator::onWake() {
    ComponentSingleton::onWake();
    if (auto* const initializers = StartupInitializerManager::instance())
        initializers->addInitializer(*this, &ServiceLocator::initialize);
}

// All services are there before the first initializer runs; this step is what others name to wait for them.
Routine ServiceLocator::initialize() { co_return; }

void ServiceLocator::onDestroy() {
    while (!services.empty()) {  // later ones may use earlier ones to the end
        const std::type_index last = std::prev(services.end())->first;
        services.erase(last);
    }
    ComponentSingleton::onDestroy();
}

void ServiceLocator::add(const std::type_info& type, Service service) {
    if (services.contains(type)) throw Exception("There is already a service for " + fullClassName(type));
    services.set(type, std::move(service));
}

void* ServiceLocator::get(const std::type_info& type) const {
    const Service* const found = services.find(type);
    if (!found) throw Exception("No service is registered for " + fullClassName(type));
    // getService casts this back to T, which holds because registerService takes key and pointer
    // from the same T.
    return found->object.get();
}

void ServiceLocator::destroyServices() {
    std::set<IDestroy*> told;
    for (const auto& [type, service] : services) {
        // An object registered under two interfaces has one IDestroy pointer, which the set lets
        // through once.
        if (!service.destroyable || !told.insert(service.destroyable).second) continue;
        try {
            service.destroyable->destroy();
        } catch (...) {
            CrashManager::sendHandledCrashReport(std::current_exception());
        }
    }
}
