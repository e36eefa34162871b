// Signing the player in to the store in the browser.
#pragma once
#include <string>

#include "engine/async/Promise.h"

class WebStoreServiceApi {
public:
    virtual ~WebStoreServiceApi() = default;
    virtual Promise<std::string> authenticate(const std::string& operationPayload) = 0;  // gives a token: never log it
};
