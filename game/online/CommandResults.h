// For the operations of a service that are one command and nothing else.
#pragma once
#include "engine/base/Exception.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/net/ConnectionServiceApi.h"

template<class T = void>
Promise<T> rejectedWith(const std::string& message) {
    return Promise<T>::rejected(std::make_exception_ptr(Exception(message)));
}

// Runs the command and gives one member of its result.
template<class C, class T>
Promise<T> resultOf(const Owner& service, C command, T C::Result::* member) {
    return ServiceLocator::instance()
        ->getService<ConnectionServiceApi>()
        ->runCommand(std::move(command))
        .then(service, [member](const C::Result& answer) { return answer.*member; });
}

// For a command whose result tells nothing.
template<class C>
Promise<> completionOf(const Owner& service, C command) {
    return ServiceLocator::instance()
        ->getService<ConnectionServiceApi>()
        ->runCommand(std::move(command))
        .then(service, [] {});
}
