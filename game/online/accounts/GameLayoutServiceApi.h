// The racks that the server keeps: of challenges, the campaign and fast play.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/online/models/GameLayout.h"

class GameLayoutServiceApi {
public:
    virtual ~GameLayoutServiceApi() = default;
    virtual Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) = 0;  // none if unknown
    virtual Promise<std::vector<std::string>> getAllFastPlayGameLayoutNames() = 0;
};
