// For the operations of a service that are one command and nothing else.
#pragma once
#include "engine/base/Exception.h"
#include "game/core/errors/Rejected.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/net/ConnectionServiceApi.h"

// Runs the command and gives one member of its result.
template<class C, class T>
Promise<T> resultOf(const Owner& owner, C command, T C::Result::* member) {
    return service<ConnectionServiceApi>()
        .runCommand(std::move(command))
        .then(owner, [member](const C::Result& answer) { return answer.*member; });
}

// For a command whose result tells nothing.
template<class C>
Promise<> completionOf(const Owner& owner, C command) {
    return service<ConnectionServiceApi>().runCommand(std::move(command)).then(owner, [] {});
}
