// What the user service publishes on the hub. A late subscriber is told how things stand.
#pragma once
#include "game/core/events/EventHubChannel.h"

struct GlobalProgress;
struct User;

// The login is complete: the global game data and the store are there too.
struct UserLoginEvent : EventHubEvent {
    std::shared_ptr<User> user;
};

// The same, for the services that aren't about pool: analytics, ads, friends.
struct TavUserLoginEvent : EventHubEvent {
    std::shared_ptr<User> user;
};

// A balance has changed.
struct GlobalProgressUpdatedEvent : EventHubEvent {
    std::shared_ptr<GlobalProgress> globalProgress;  // the user's own object
};

struct PinsEarnedUpdatedEvent : EventHubEvent {
    int pinsEarned = 0;
};

// Not before the player has answered.
struct TargetAdsConsentStateUpdatedEvent : EventHubEvent {
    bool targetedAdsAllowed = false;
};
