// Has the server vouch for the player to the web store.
#pragma once
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/features/store/api/WebStoreServiceApi.h"
#include "game/online/CommandResults.h"
#include "game/online/FeatureService.h"

class WebStoreService : public FeatureService, public WebStoreServiceApi {
public:
    Promise<std::string> authenticate(const std::string& operationPayload) override {
        return resultOf(*this, AuthenticateXsollaUserCommand({operationPayload}), &AuthenticateXsollaUserResult::token);
    }
};
