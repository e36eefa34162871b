// The code with which the player invites others, and who invited him.
#pragma once
#include <string>

#include "engine/types/Described.h"

struct ReferralUserData {
    static void describe(TypeDescription<ReferralUserData>& type);
    std::string code;
    std::string referrerUserId;  // empty: nobody did
};
