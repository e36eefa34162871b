// The only player of this device, kept in the preferences, until there is a server to log in to.
#pragma once
#include "game/online/UserServiceApi.h"

class LocalUserService : public UserServiceApi {
public:
    LocalUserService();
    std::shared_ptr<User> getUser() override { return user; }
    void updateClientSettings(const ClientSettings& settings) override;

private:
    const std::shared_ptr<User> user;
};
