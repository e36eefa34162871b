// The application's end of the session. Messages are parsed as soon as they come, side by side, and handled strictly
// one after another in the order of arrival: by their topic, or by the subclass where they have none.
#pragma once
#include <deque>

#include "engine/base/Event.h"
#include "engine/net/WebSocket.h"
#include "game/online/net/ConnectionLogEntry.h"
#include "game/online/net/GameServerTopic.h"

class TransportLayer;

class ServerProxy : public Owner {
public:
    using Message = std::shared_ptr<ApplicationMessage>;
    // Gives the address and the headers of each socket that is opened.
    using RequestSupplier = std::function<WebSocketRequest()>;

    ~ServerProxy() override;

    void start();
    void stop();  // for good
    void pause();
    Promise<> resume();
    bool closeSocket();  // a new one is opened at once

    bool connected() const;
    Event<bool>& connectionStatusChanged();
    const std::optional<std::string>& serverId() const;
    const std::optional<Instant>& lastHeard() const;  // in a session, by the device's clock
    const std::deque<ConnectionLogEntry>& connectionLogs() const;

    // Gives the message a new id. It is written on a worker, so it must not change any more.
    void sendApplicationMessage(Message message);

    // All three throw: for a second topic of an id or a class, and for one that isn't there.
    void addTopic(std::shared_ptr<GameServerTopic> topic);
    GameServerTopic& getTopic(std::string_view topicId) const;
    template<class T>
    T& getTopic() const {
        return static_cast<T&>(topicOfClass(typeid(T)));
    }

protected:
    explicit ServerProxy(RequestSupplier requestSupplier);

    virtual Task<> parseApplicationMessage(Message message) = 0;
    virtual Task<> handleApplicationMessage(Message message) = 0;
    virtual void handleRequestException(std::exception_ptr failure) = 0;  // a `RequestException`

private:
    struct Received {
        Message message;
        Task<> parse;
    };

    GameServerTopic& topicOfClass(const std::type_info& type) const;
    void receive(Message message);
    Task<> parse(const Message& message);
    Task<> handleInOrder();
    Task<> handle(const Message& message);

    const std::shared_ptr<TransportLayer> transportLayer;
    std::vector<std::shared_ptr<GameServerTopic>> topics;
    std::deque<Received> received;  // the first one is being handled
    bool proxyDisposed = false;
};
