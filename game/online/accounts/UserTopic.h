// Carries sideband data that answers no command. It reaches the services in the same way as that of an answer.
#pragma once
#include "game/online/net/GameServerTopic.h"

class UserTopic : public GameServerTopic {
public:
    explicit UserTopic(ServerProxy& proxy) : GameServerTopic(proxy, "user") {}

    Task<> parseApplicationMessage(Message message) override;
    bool handleApplicationMessage(const Message& message) override;
};
