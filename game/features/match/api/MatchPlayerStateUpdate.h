// What a player is doing with his controls just now, in the form of his kind of match. Another player's is also an
// event of the bus.
#pragma once
#include <any>
#include <string>

#include "engine/types/Described.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"

struct MatchPlayerStateUpdate {
    static void describe(TypeDescription<MatchPlayerStateUpdate>& type);
    std::string userId;
    RawJson updatedStateNode;  // "updatedState" in JSON

    template<class T>
    void setUpdatedState(const T& state) {
        updatedStateNode.text = toJson(state);
        decoded.reset();
    }
    // Decoded once; null without a state. Throws when it can't be read, or was decoded as another type before.
    template<class T>
    const T* getUpdatedState() const {
        if (updatedStateNode.text.empty()) return nullptr;
        if (!decoded.has_value()) decoded = fromJson<T>(updatedStateNode.text);
        return &std::any_cast<const T&>(decoded);
    }

private:
    mutable std::any decoded;
};
