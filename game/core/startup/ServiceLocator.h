// Finds a service by the interface under which it was registered:
//
//     service<GuildServiceApi>().joinGuild(id);
#pragma once
#include <memory>
#include <typeindex>

#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"

class Routine;

class ServiceLocator : public ComponentSingleton<ServiceLocator> {
public:
    // For services that have something to let go of before a reload.
    class IDestroy {
    public:
        virtual ~IDestroy() = default;
        virtual void destroy() = 0;
    };

    // Throws when there is one for the same interface.
    template<class T>
    void registerService(std::shared_ptr<T> service) {
        IDestroy* const destroyable = dynamic_cast<IDestroy*>(service.get());
        add(typeid(T), {std::move(service), destroyable});
    }
    // Throws when there is none.
    template<class T>
    T* getService() const {
        return static_cast<T*>(get(typeid(T)));
    }
    template<class T>
    bool hasService() const {
        return services.contains(typeid(T));
    }
    // Null when there is no such service, or no locator.
    template<class T>
    static T* safeGetService() {
        return instanceValid() && instance()->hasService<T>() ? instance()->getService<T>() : nullptr;
    }

    // Tells every service that wants to know, once, in order of registration.
    void destroyServices();

protected:
    void onWake() override;
    void onDestroy() override;

private:
    struct Service {
        std::shared_ptr<void> object;
        IDestroy* destroyable = nullptr;
    };
    void add(const std::type_info& type, Service service);
    void* get(const std::type_info& type) const;
    Routine initialize();

    OrderedMap<std::type_index, Service> services;
};

// Throws when there is none.
template<class Api>
Api& service() {
    return *ServiceLocator::instance()->getService<Api>();
}
