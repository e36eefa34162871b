// The player who is logged in.
#pragma once
#include <string>

#include "game/online/models/ClientSettings.h"

struct User {
    static void describe(TypeDescription<User>& type);
    std::string id, name;
    ClientSettings clientSettings;
};
