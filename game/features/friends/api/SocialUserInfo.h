// How a user appears to others.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"

class Texture;

struct SocialUserInfo {
    static void describe(TypeDescription<SocialUserInfo>& type);
    std::string name, imageUrl;
    bool celebrity = false;
    std::string frameId, guildId;

    // Not in JSON.
    std::string userId;
    std::shared_ptr<Texture> texture2D;  // his picture, for whoever has loaded it
};
