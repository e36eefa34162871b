// A level of experience, and its reward.
#pragma once
#include <string>

#include "engine/types/Described.h"

struct UserLevel {
    static void describe(TypeDescription<UserLevel>& type);
    int level = 0, xpRequired = 0;
    std::string rewardId;
};
