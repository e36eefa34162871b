// Signs the player in and out, by whichever network he uses.
#pragma once
#include "engine/async/Promise.h"

class AuthServiceApi {
public:
    virtual ~AuthServiceApi() = default;
    virtual Promise<> logout(bool autoReload) = 0;
};
