// The cup's topic carries no message: its state comes as sideband data.
#pragma once
#include "game/online/net/GameServerTopic.h"

struct CorvaneCupTopic : GameServerTopic {
    explicit CorvaneCupTopic(ServerProxy& proxy) : GameServerTopic(proxy, "corvaneCup") {}
};
