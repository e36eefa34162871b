// What a player tells the server of his own play. The server passes most of it on to the others in the match.
#pragma once
#include <optional>
#include <string>
#include <utility>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

struct UserMatchAction {
    static void describe(TypeDescription<UserMatchAction>& type);
    UserMatchAction() = default;
    UserMatchAction(std::string userId, std::string matchId) : matchId(std::move(matchId)), userId(std::move(userId)) {}
    virtual ~UserMatchAction() = 0;

    std::string matchId, userId;
    std::optional<Instant> createdTime, processedTime;  // the server's
};

struct UserMatchStageAction : UserMatchAction {
    static void describe(TypeDescription<UserMatchStageAction>& type);
    UserMatchStageAction() = default;
    UserMatchStageAction(std::string userId, std::string matchId, int stageIndex)
        : UserMatchAction(std::move(userId), std::move(matchId)), stageIndex(stageIndex) {}

    int stageIndex = 0;
};

struct UserShotAction : UserMatchStageAction {
    static void describe(TypeDescription<UserShotAction>& type);
    UserShotAction() = default;
    UserShotAction(std::string userId, std::string matchId, int stageIndex, int shotIndex)
        : UserMatchStageAction(std::move(userId), std::move(matchId), stageIndex), shotIndex(shotIndex) {}

    int shotIndex = 0;  // among his own in the stage, from 0
};

struct UserHoleReadyAction : UserMatchStageAction {
    static void describe(TypeDescription<UserHoleReadyAction>& type);
    using UserMatchStageAction::UserMatchStageAction;
};

// His shot timer may start.
struct UserShotReadyAction : UserShotAction {
    static void describe(TypeDescription<UserShotReadyAction>& type);
    using UserShotAction::UserShotAction;
};

struct UserForfeitMatchAction : UserMatchAction {
    static void describe(TypeDescription<UserForfeitMatchAction>& type);
    using UserMatchAction::UserMatchAction;
};
