// What client and server say to each other inside a session. One more message names its family in `describe`,
// `type.variantOf<ApplicationMessage>("StoreItemsUpdatedMessage")`, and has a line in its feature's `<Name>Types.cpp`.
#pragma once
#include <optional>
#include <string>

#include "engine/types/Described.h"

// A message of a kind that this client doesn't know is read as this base.
struct ApplicationMessage {
    static void describe(TypeDescription<ApplicationMessage>& type);
    virtual ~ApplicationMessage() = default;
    virtual std::string toString() const;  // for logs

    std::string id;                    // a new one each time that it is sent
    std::optional<std::string> topic;  // none on commands, their answers and errors
};
