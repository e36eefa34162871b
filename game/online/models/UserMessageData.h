// The player's inbox.
#pragma once
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"

// Holds the player's inbox as plain records: each message is one item, the vector keeps them in
// order, and the describe functions tie their members to JSON.
struct UserMessageItem {
    static void describe(TypeDescription<UserMessageItem>& type);
    std::string id, name;
    Instant timestamp;
    std::string iconURL, header, description;
    bool isPlainText = false;  // else the description has markup
    std::string category;
};

struct UserMessageData {
    static void describe(TypeDescription<UserMessageData>& type);
    std::vector<UserMessageItem> messages;
};
