// A stream of messages that the server pushes, and that the client may send on. One more topic is a name, and a line in
// its feature's `<Name>Types.cpp`:
//
//     struct StoreTopic : GameServerTopic {
//         explicit StoreTopic(ServerProxy& proxy) : GameServerTopic(proxy, "store") {}
//     };
//     registerTopic<StoreTopic>();
//
// Its service then asks for the messages that it knows, with `on`.
#pragma once
#include <functional>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "game/online/net/ApplicationMessage.h"

class ServerProxy;

class GameServerTopic : public Owner {
public:
    using Message = std::shared_ptr<ApplicationMessage>;

    const std::string& topicId() const { return name; }

    // For the messages of class M or one below it, as long as the listener lives. What the handler throws ends the game
    // with the popup for an unknown error.
    template<class M, class F>
    void on(const Owner& listener, F handler) {
        listeners.push_back({&listener, [handler = std::move(handler)](ApplicationMessage& message) {
                                 M* const known = dynamic_cast<M*>(&message);
                                 if (known) handler(*known);
                                 return known != nullptr;
                             }});
    }
    // Gives the message this topic and a new id.
    void sendMessage(Message message);

    // Begins as soon as the message has come, for work on a worker; earlier messages may still be waiting.
    virtual Task<> parseApplicationMessage(Message) { return {}; }
    // One message at a time, in the order of arrival across all topics and answers. False when nobody wanted it.
    virtual bool handleApplicationMessage(const Message& message);

protected:
    GameServerTopic(ServerProxy& serverProxy, std::string id) : serverProxy(serverProxy), name(std::move(id)) {}
    ServerProxy& serverProxy;

private:
    struct Listener {
        Ref<const Owner> owner;
        std::function<bool(ApplicationMessage&)> offer;
    };
    const std::string name;
    std::vector<Listener> listeners;
};

// Every connection gets one topic of each registered class.
using TopicMaker = std::shared_ptr<GameServerTopic> (*)(ServerProxy&);
void registerTopic(TopicMaker make);
const std::vector<TopicMaker>& registeredTopics();

template<class T>
void registerTopic() {
    registerTopic([](ServerProxy& proxy) -> std::shared_ptr<GameServerTopic> { return makeOwner<T>(proxy); });
}
