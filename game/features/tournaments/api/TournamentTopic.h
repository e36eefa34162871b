// The server pushes the whole schedule of tournaments.
#pragma once
#include <memory>
#include <vector>

#include "engine/types/Described.h"
#include "game/features/tournaments/api/TournamentInfo.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

// The tournaments are held by shared pointers, so whoever keeps one from the list keeps it alive
// after the message is gone.
struct TournamentScheduleUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<TournamentScheduleUpdatedMessage>& type);
    std::vector<std::shared_ptr<TournamentInfo>> scheduledTournaments;
};

// Adds only the topic's name to GameServerTopic; the name has to match the server's.
struct TournamentTopic : GameServerTopic {
    explicit TournamentTopic(ServerProxy& proxy) : GameServerTopic(proxy, "tournament") {}
};
