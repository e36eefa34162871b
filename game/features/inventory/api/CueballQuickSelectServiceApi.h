// Keeps the user's rules for the game modes in which he picks a cue ball before a match. They are read through
// `User::isCueballQuickSelectEnabled`.
#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "game/core/events/EventHubChannel.h"

// Told to a new subscriber too, but only once sideband data has brought rules.
struct UserCueballQuickSelectRulesUpdatedEvent : EventHubEvent {
    OrderedMap<std::string, bool> cueballQuickSelectRules;
};

class CueballQuickSelectServiceApi {
public:
    virtual ~CueballQuickSelectServiceApi() = default;
};
