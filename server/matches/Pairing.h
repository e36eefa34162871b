// Makes a head-to-head match of two who have found each other, and finds computer opponents.
#pragma once
#include "game/online/models/ModelEnums.h"
#include "server/core/Transaction.h"

struct H2HConfigItem;
struct User;

namespace server {

struct ComputerPlayer;
struct Match;

// What is played.
struct Terms {
    const H2HConfigItem& config;
    bool isFriendMatch = false;
    std::string checkpointChallengeId = {};  // then it has no fee and no trophies, and that challenge takes a life

    // Refuses a currency that doesn't pay for matches.
    std::int64_t price(CurrencyType currency) const;
};

// Whoever runs that challenge takes the objection away, or names another.
struct CheckpointMatchAsked {
    User& user;
    std::string checkpointChallengeId;
    TourType tourType{};
    const char*& objection;
};

// A person, and what he pays with.
struct Entrant {
    User& user;
    CurrencyType currency{};
};

// These take the fees. The first hosts.
Match& pairPersons(Transaction& tx, const Terms& terms, Entrant host, Entrant guest);
Match& pairWithFriend(Transaction& tx, const Terms& terms, Entrant person, const ComputerPlayer& player);
// One that suits the tour and how he has fared: the coach for his very first match, then the introduction's.
Match& pairWithBot(Transaction& tx, const Terms& terms, Entrant person);

}  // namespace server
