/*
 * Passes messages between the game and a TransportLayer. An incoming message starts parsing in
 * receive and joins a queue, which a single handleInOrder loop works off: it waits for the parse,
 * then gives the message to its topic, to the failure handler or to the subclass. Outgoing
 * messages get an id and go straight to the layer. The queue and proxyDisposed tie the steps
 * together, and topics must be added before messages for them arrive.
 */
#include "game/online/net/ServerProxy.h"

#include "engine/data/Guid.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/ClassName.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/RequestException.h"
#include "game/online/net/TransportLayer.h"

namespace {
const std::type_info& classOf(const GameServerTopic& topic) { return typeid(topic); }
}  // namespace

ServerProxy::ServerProxy(RequestSupplier requestSupplier)
    : transportLayer(makeOwner<TransportLayer>(
          std::move(requestSupplier), [this](Message message) { receive(std::move(message)); },
          [this](std::exception_ptr failure) { handleRequestException(std::move(failure)); })) {}

// The layer may outlive the proxy by a moment, and must not call it any more.
ServerProxy::~ServerProxy() {
    endLife();
    // Stopping changes the layer's socket serial, so callbacks still deferred for the old socket
    // do nothing.
    transportLayer->stop();
}

void ServerProxy::start() {
    if (!proxyDisposed) transportLayer->start();
}

void ServerProxy::stop() {
    // Nothing sets this back, so a later start has no effect. Messages still queued are dropped by
    // handleInOrder once their parse is done, each with a report.
    proxyDisposed = true;
    transportLayer->stop();
}

void ServerProxy::pause() { transportLayer->pause(); }
Promise<> ServerProxy::resume() { return transportLayer->resume(); }
bool ServerProxy::closeSocket() { return transportLayer->closeSocket(); }
bool ServerProxy::connected() const { return transportLayer->sessionEstablished(); }
Event<bool>& ServerProxy::connectionStatusChanged() { return transportLayer->sessionEstablishedChanged; }
const std::optional<std::string>& ServerProxy::serverId() const { return transportLayer->serverId(); }
const std::optional<Instant>& ServerProxy::lastHeard() const { return transportLayer->lastHeard(); }
const std::deque<ConnectionLogEntry>& ServerProxy::connectionLogs() const { return transportLayer->connectionLogs(); }

void ServerProxy::sendApplicationMessage(Message message) {
    // Set before the layer gets the message, because a worker may begin writing it right after.
    message->id = newGuid();
    transportLayer->sendEncapsulatedMessage(std::move(message));
}

void ServerProxy::addTopic(std::shared_ptr<GameServerTopic> topic) {
    for (const auto& known : topics) {
        // The class must be unique too, since topicOfClass would only find the first of two.
        if (known->topicId() == topic->topicId() || classOf(*known) == classOf(*topic))
            throw Exception("There is already a topic " + topic->topicId());
    }
    topics.push_back(std::move(topic));
}

GameServerTopic& ServerProxy::getTopic(std::string_view topicId) const {
    for (const auto& topic : topics)
        if (topic->topicId() == topicId) return *topic;
    throw Exception("Invalid topic ID " + std::string(topicId));
}

// Matches the exact dynamic class, so asking for a base class throws. The static_cast in
// getTopic<T> relies on this.
GameServerTopic& ServerProxy::topicOfClass(const std::type_info& type) const {
    for (const auto& topic : topics)
        if (classOf(*topic) == type) return *topic;
    throw Exception("Invalid topic type (" + shortClassName(type) + ")");
}

void ServerProxy::receive(Message message) {
    // An unknown topic throws out of parse before anything is queued; the layer's actOn catches
    // and reports it.
    received.push_back({message, parse(message)});
    // The entry being handled stays in the queue, so a size of 1 means that no loop is running. A
    // second message makes it 2 and is left to the running loop.
    if (received.size() == 1) handleInOrder().forget();
}

Task<> ServerProxy::parse(const Message& message) {
    return message->topic ? getTopic(*message->topic).parseApplicationMessage(message)
                          : parseApplicationMessage(message);
}

Task<> ServerProxy::handleInOrder() {
    // The entry is removed only after its handling, because handle works on a reference into it.
    for (; !received.empty(); received.pop_front()) {
        try {
            co_await received.front().parse;
            if (proxyDisposed)
                throw NonFatalException("Proxy Disposed. Not processing the message received from server.");
            co_await handle(received.front().message);
        } catch (...) {
            // A failure costs only its own message; the loop goes on with the next.
            CrashManager::sendHandledCrashReport(std::current_exception());
        }
    }
}

Task<> ServerProxy::handle(const Message& message) {
    if (message->topic) {
        try {
            getTopic(*message->topic).handleApplicationMessage(message);
        } catch (...) {
            handleRequestException(unknownRequestError(std::current_exception()));
            // Thrown on so that handleInOrder sends its crash report as well.
            throw;
        }
    } else if (const auto* const error = dynamic_cast<const ServerErrorMessage*>(message.get())) {
        handleRequestException(RequestException::createFromServiceException(error->exception));
    } else {
        return handleApplicationMessage(message);
    }
    return {};
}
