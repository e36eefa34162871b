// Has the player's account deleted after a time of grace, in which he may change his mind.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/accounts/DeletionCommands.h"

class DeletionServiceApi {
public:
    virtual ~DeletionServiceApi() = default;
    virtual Promise<> requestUserDeletion() = 0;
    virtual Promise<> cancelUserDeletionRequest() = 0;
    virtual Promise<UserDeletionStatus> getUserDeletionStatus() = 0;
};
