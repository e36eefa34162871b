/*
 * Maps the messages of the link to JSON and gives them a short text form. The `describe` functions
 * pair members with the names they have on the wire, and the string given to `variantOf` is the
 * "type" by which a reader picks the class. A member can therefore be renamed freely, while a
 * changed string breaks the exchange with the server. Commands also get their id and their name
 * here, and `toString` of a request or response builds on that of its base.
 */
#include "game/online/net/Envelopes.h"

#include <map>
#include <mutex>
#include <typeindex>

#include "engine/data/Guid.h"
#include "game/core/text/ClassName.h"

void ApplicationMessage::describe(TypeDescription<ApplicationMessage>& type) {
    type.field("id", &ApplicationMessage::id).field("topic", &ApplicationMessage::topic);
}

std::string ApplicationMessage::toString() const {
    // `typeid(*this)` is that of the object's real class, so subclasses that call this get their
    // own name. With the topic "store" the text starts with "(topic=store):", without a topic it
    // is the class name alone.
    return (topic ? "(topic=" + *topic + "):" : "") + shortClassName(typeid(*this));
}

// The id exists from construction on. Reading a stored command replaces it, since `id` is a
// described field, so the command keeps its identity across a restart.
SerializableClientCommand::SerializableClientCommand() : id(newGuid()) {}

void SerializableClientCommand::describe(TypeDescription<SerializableClientCommand>& type) {
    type.field("id", &SerializableClientCommand::id);
}

// The name is worked out on the first call for a class and then looked up. The view stays valid
// after the lock is released: a map never moves its entries, the map is never destroyed, and a
// filled name is not written again.
std::string_view SerializableClientCommand::nameOf(const std::type_info& command) {
    static std::mutex mutex;
    static auto& names = *new std::map<std::type_index, std::string>;  // descriptions point into it for good
    const std::lock_guard lock(mutex);
    std::string& name = names[command];
    if (name.empty()) name = shortClassName(command);
    return name;
}

std::string SerializableClientCommand::toString() const { return std::string(name()) + ':' + id; }

void ServerErrorMessage::describe(TypeDescription<ServerErrorMessage>& type) {
    type.variantOf<ApplicationMessage>("ServerErrorMessage").field("exception", &ServerErrorMessage::exception);
}

void ClientCommandRequest::describe(TypeDescription<ClientCommandRequest>& type) {
    type.variantOf<ApplicationMessage>("ClientCommandRequest").field("command", &ClientCommandRequest::command);
}

std::string ClientCommandRequest::toString() const {
    // A request without a command can still be printed.
    return ApplicationMessage::toString() + ":(" + (command ? command->toString() : "<null>") + ')';
}

void ClientCommandResponse::describe(TypeDescription<ClientCommandResponse>& type) {
    // `commandMessageId` is what `GameServerProxy` looks up to find the command that is waiting
    // for this answer.
    type.variantOf<ApplicationMessage>("ClientCommandResponse")
        .field("commandMessageId", &ClientCommandResponse::commandMessageId)
        .field("OOSCode", &ClientCommandResponse::oosCode)
        .field("result", &ClientCommandResponse::result)
        .field("exception", &ClientCommandResponse::exception)
        .field("sideband", &ClientCommandResponse::sideband);
}

std::string ClientCommandResponse::toString() const {
    return ApplicationMessage::toString() + (exception ? "(exception=" + toJson(*exception) + "))" : "");
}

void ServiceResponse::describe(TypeDescription<ServiceResponse>& type) {
    // No `variantOf` here: the reader of an HTTP answer asks for this very type, so no "type" has
    // to choose it.
    type.field("OOSCode", &ServiceResponse::oosCode)
        .field("result", &ServiceResponse::result)
        .field("exception", &ServiceResponse::exception)
        .field("serverTime", &ServiceResponse::serverTime);
}

// JSON carries these by name, so an enumerator added to `OOSCode` needs a line here too.
// `RequestService` also puts the name into the message of its failure.
void describe(EnumDescription<OOSCode>& type) {
    using enum OOSCode;
    type.value("NONE", NONE)
        .value("UNKNOWN", UNKNOWN)
        .value("INVALID_REQUEST", INVALID_REQUEST)
        .value("SEQUENCE_OUT_OF_ORDER", SEQUENCE_OUT_OF_ORDER)
        .value("SEQUENCE_REPEAT", SEQUENCE_REPEAT)
        .value("WRONG_SESSION_SOURCE", WRONG_SESSION_SOURCE)
        .value("INVALID_DATA", INVALID_DATA)
        .value("LOGIC_FAILURE", LOGIC_FAILURE)
        .value("ATOMIC_ACTION_INCOMPLETE", ATOMIC_ACTION_INCOMPLETE)
        .value("FEATURE_LOCKED", FEATURE_LOCKED)
        .value("NOT_IMPLEMENTED", NOT_IMPLEMENTED)
        .value("NOT_READY", NOT_READY)
        .value("EXTERNAL_SERVICE_FAILURE", EXTERNAL_SERVICE_FAILURE)
        .value("AUTH_FAILURE", AUTH_FAILURE)
        .value("TOO_LATE", TOO_LATE)
        .value("SAVE_FAILED", SAVE_FAILED)
        .value("ACTION_FAILED", ACTION_FAILED)
        .value("REQUIREMENTS_NOT_MET", REQUIREMENTS_NOT_MET)
        .value("GAME_DISABLED", GAME_DISABLED)
        .value("SERVICE_API_VERSION", SERVICE_API_VERSION)
        .value("FEATURE_DISABLED", FEATURE_DISABLED)
        .value("USER_SUSPENDED", USER_SUSPENDED)
        .value("FORCE_RELOAD", FORCE_RELOAD)
        .value("SEASON_ROLLOVER", SEASON_ROLLOVER)
        .value("CLIENT_FORCED", CLIENT_FORCED);
}
