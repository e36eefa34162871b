/*
 * Offers a topic's messages to its listeners, stamps outgoing ones with the topic's name, and
 * keeps the list of makers from which a new `GameServerProxy` builds its topics.
 */
#include "game/online/net/GameServerTopic.h"

#include <algorithm>

#include "game/online/net/ServerProxy.h"

namespace {
std::vector<TopicMaker> topicMakers;
}

void GameServerTopic::sendMessage(Message message) {
    message->topic = name;
    serverProxy.sendApplicationMessage(std::move(message));
}

bool GameServerTopic::handleApplicationMessage(const Message& message) {
    std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
    bool wasWanted = false;
    // The owner is checked again in the loop, because an earlier handler may have ended a later
    // listener. All who know the class get the message, not just the first.
    for (const Listener& listener : std::vector(listeners))  // a handler may add one
        if (listener.owner) wasWanted |= listener.offer(*message);
    return wasWanted;
}

void registerTopic(TopicMaker make) {
    // Registering a topic twice has no further effect.
    if (std::ranges::find(topicMakers, make) == topicMakers.end()) topicMakers.push_back(make);
}

const std::vector<TopicMaker>& registeredTopics() { return topicMakers; }
