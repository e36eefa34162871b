// Keeps the user's inbox in step with the server.
#pragma once
#include "game/features/news/api/UserMessageServiceApi.h"
#include "game/online/FeatureService.h"

class UserMessageService : public FeatureService, public UserMessageServiceApi {
public:
    UserMessageService();
    Promise<> clearUserMessage(const std::string& messageId) override;
};
