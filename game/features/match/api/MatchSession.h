// Who plays in the match that the client is in. Each kind of match adds what the server has told of it so far.
#pragma once
#include <memory>
#include <string>

#include "engine/base/OrderedMap.h"

struct MatchInfo;

struct MatchSession {
    virtual ~MatchSession() = default;

    std::shared_ptr<MatchInfo> matchInfo;
    std::string localUserId;
    int localPlayerIndex = 0;
    OrderedMap<std::string, int> userIdToPlayerIndex;
    OrderedMap<int, std::string> playerIndexToUserId;

    // For a match in which the client follows the player here alone. His index is -1 when it doesn't list him.
    void seatLocalPlayer(std::shared_ptr<MatchInfo> match, const std::string& userId);

    // Both throw for who doesn't play in it.
    int getPlayerIndex(const std::string& userId) const;
    const std::string& getUserId(int playerIndex) const;
    const char* getPlayerDebugType(const std::string& userId) const {
        return userId == localUserId ? "LOCAL" : "OPPONENT";
    }
};
