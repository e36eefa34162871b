// For the operations of a service that are one command and nothing else. Where the result can carry the server's
// refusal, `ask` and `act` make a failure of it, and the compiler refuses the other two.
#pragma once
#include "engine/base/Exception.h"
#include "game/core/errors/Rejected.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/net/ConnectionServiceApi.h"

template<class C>
concept CanBeRefused = requires(C::Result answer) { answer.exception; };

// Runs the command; a refusal rejects with a `ServiceApiException`.
template<CanBeRefused C>
Promise<typename C::Result> ask(const Owner& owner, C command) {
    return service<ConnectionServiceApi>().runCommand(std::move(command)).then(owner, [](const C::Result& answer) {
        if (answer.exception) throw ServiceApiException(*answer.exception);
        return answer;
    });
}

// The same, and gives one member of its result.
template<CanBeRefused C, class T>
Promise<T> ask(const Owner& owner, C command, T C::Result::* member) {
    return ask(owner, std::move(command)).then(owner, [member](const C::Result& answer) { return answer.*member; });
}

// For a command whose result tells nothing but a refusal.
template<CanBeRefused C>
Promise<> act(const Owner& owner, C command) {
    return ask(owner, std::move(command)).then(owner, [] {});
}

// Runs the command and gives one member of its result; of one that can be refused, only the refusal itself.
template<class C, class T>
Promise<T> resultOf(const Owner& owner, C command, T C::Result::* member) {
    static_assert(!CanBeRefused<C> || std::is_same_v<T, std::optional<ServiceException>>,
                  "The server can refuse this command, and resultOf wouldn't notice: use ask");
    return service<ConnectionServiceApi>()
        .runCommand(std::move(command))
        .then(owner, [member](const C::Result& answer) { return answer.*member; });
}

// For a command whose result tells nothing.
template<class C>
Promise<> completionOf(const Owner& owner, C command) {
    static_assert(!CanBeRefused<C>, "The server can refuse this command, and completionOf wouldn't notice: use act");
    return service<ConnectionServiceApi>().runCommand(std::move(command)).then(owner, [] {});
}
