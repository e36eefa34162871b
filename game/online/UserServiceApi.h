// The player who is logged in, and his settings.
#pragma once
#include <memory>

#include "game/online/models/User.h"

class UserServiceApi {
public:
    virtual ~UserServiceApi() = default;
    virtual std::shared_ptr<User> getUser() = 0;  // none before the login
    virtual void updateClientSettings(const ClientSettings& settings) = 0;
};
