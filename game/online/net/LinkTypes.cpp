/*
 * Registers the message types of the link itself: first those of the transport, then the envelopes
 * for server errors, commands and their answers.
 */
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"

void registerLinkTypes() {
    registerType<AckMessage>();
    registerType<EncapsulatedMessage>();
    registerType<ClientInitMessage>();
    registerType<ServerInitMessage>();
    registerType<StartMessage>();
    registerType<PingMessage>();
    registerType<PongMessage>();

    registerType<ServerErrorMessage>();
    registerType<ClientCommandRequest>();
    registerType<ClientCommandResponse>();
}
