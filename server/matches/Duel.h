// A head-to-head match, whatever its game: who sits at the table, who is away, and how it ends. The game's own turns
// hear the events below.
#pragma once
#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Refusal.h"
#include "server/core/Transaction.h"

namespace server {

struct Duel {
    static void describe(TypeDescription<Duel>& type);
    static constexpr const char* kind = "duel";
    using Status = MatchPlayerInfo::MatchStatus;

    struct Seat {
        static void describe(TypeDescription<Seat>& type);
        std::string userId;
        bool isBot = false;
        bool isReady = false;  // his client has the table loaded, and follows the events from there
        std::optional<Instant> awaySince;
        Duration awayBefore;
        Status status = Status::ACTIVE;
        int ballsSunk = 0;
        CurrencyType currency = CurrencyType::Virtual;  // in which he has paid
        bool isOwed = false;  // what the match brings him: at its end his record couldn't be read
    };

    std::string id;
    std::optional<Instant> due;
    std::string matchConfigId;
    TourType tourType{};
    int tour = 0;
    int fee = 0;  // in coins, of each player
    std::vector<Seat> seats;
    Instant began;  // when both had loaded the table
    Instant readyDeadline;
    std::optional<Instant> endsAt;  // it is settled, and the players learn it then, when the last balls are at rest
    bool isOver = false;            // they have learned it
    bool allowsRematch = false;

    Seat& seatOf(const std::string& userId) { return need(firstWhere(seats, &Seat::userId, userId)); }
    const Seat& seatOf(const std::string& userId) const { return need(firstWhere(seats, &Seat::userId, userId)); }
    Seat& opponentOf(const std::string& userId) { return seats.at(seats.at(0).userId == userId ? 1 : 0); }
    // Whose client plays his inputs: his own, or for a computer that of its opponent.
    const Seat& playerFor(const std::string& userId) {
        return seatOf(userId).isBot ? opponentOf(userId) : seatOf(userId);
    }
    bool isSettled() const { return endsAt.has_value(); }
    bool areAllReady() const { return std::ranges::all_of(seats, &Seat::isReady); }
    // While somebody is away no input starts and no deadline falls.
    bool isInterrupted() const {
        return std::ranges::any_of(seats, [](const Seat& seat) { return seat.awaySince.has_value(); });
    }
};

// The fees are taken.
struct DuelBegan {
    Duel& duel;
};

// Both have been away too long. For each person, whose stake goes back.
struct DuelCalledOff {
    User& user;
    const Duel& duel;
};

// The game fills in how the table stands, for the caller.
struct DuelSnapshotAsked {
    Duel& duel;
    H2HStageStartedEvent& stage;
};

// Both have their rows: the game adds what it has counted.
struct DuelResultsAsked {
    const Duel& duel;
    H2HStageCompleteEvent& stage;
    H2HMatchCompleteEvent& match;
};

// His client is out of reach, or has to load the table again.
struct PlayerLeft {
    Duel& duel;
    const Duel::Seat& seat;
};

// He has loaded the table, at the start or after a restart, or is back after a cut.
struct PlayerArrived {
    Duel& duel;
    std::string userId;
    bool hasLoaded = false;
    Instant caughtUp;  // he has seen by then what he has missed: the next input waits for that
};

// A person who is ready has done something, or a shot that he struck before he left has come, in an open duel.
struct DuelActionCame {
    Duel& duel;
    std::shared_ptr<UserMatchAction> action;
    bool& isProcessed;
};

// A day after its end: the game removes its own document.
struct DuelForgotten {
    const Duel& duel;
};

// The one that he plays in and that isn't settled.
Duel* activeDuel(Transaction& tx, const std::string& userId);
// Null also if it can't go on, since a record of it can't be read.
Duel* findReadable(Transaction& tx, const std::string& matchId);
// Settles it now, and tells the players after that time.
void endDuel(Transaction& tx, Duel& duel, const std::string& loserId, Duel::Status how, Duration after = {});
void drawDuel(Transaction& tx, Duel& duel, Duration after);

}  // namespace server
