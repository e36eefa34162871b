// What tournaments and battles share: divisions with a fee, prizes by rank, a field of computer players, and the
// events by which missions, cup and clubs hear of them.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/features/match/api/UserShotTakenAction.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardItem.h"
#include "server/catalogue/Catalogue.h"

class Random;
struct User;

namespace server {

// Once an event, however often he plays in it.
struct RankedEventEntered {
    User& user;
    GameType gameType;
    std::string eventId;
};

struct RankedEventShot {
    User& user;
    GameType gameType;
    const UserShotTakenAction::ShotStats& stats;
};

// An event that ends together with a cup or a season of the clubs belongs to it, so these close that much later.
inline const Duration toRankEvents = Duration::fromSeconds(1);

// For each person who has a rank, before his grant is made. It may be long after `endTime`, and he may be offline.
struct RankedEventFinished {
    User& user;
    GameType gameType;
    std::string eventId, name, imageUrl;
    Instant endTime;
    DivisionType division;
    int rank, participants, score;
    float guildMultiplier;  // a longer event is worth more to a club
    CorvaneCupStats* cup;   // travels with the grant: the cup says here what the result has brought; null: nothing
};

// He reads at his next visit what has become of an event that he had left. The texts are those of `userMessage`.
void leaveNote(User& user, const std::string& texts, const std::string& eventId, Instant now);

// Refuses one that the events don't have.
const EventsData::Division& eventDivision(const Catalogue& catalogue, DivisionType type);
// The division of the best league he has ever reached.
DivisionType highestDivision(const Catalogue& catalogue, const User& user);

// What an event changes in the usual prizes.
struct PrizeTerms {
    double coinFactor = 1;
    std::string cueBallId;  // in place of the usual ball
};
BagRewardPreview prizePreview(const Catalogue& catalogue, DivisionType division, const PrizeTerms& terms = {});
struct RankPrize {
    RewardItem item;
    std::optional<BagType> bag;  // the case in it
};
// One band of ranks. A case in it is of that tour.
BagRewardPreview::RewardDefn previewOf(const Catalogue& catalogue, int maxRank, const Prize& prize, int tour);
// Empty below the last rank that wins.
RankPrize prizeOfRank(const Catalogue& catalogue, DivisionType division, int rank, const PrizeTerms& terms = {});

// A computer player of a field. His shots are thrown with dice, which the mode scores by its own rules.
struct Rival {
    struct Shot {
        Duration takes;
        bool pots = false, scratches = false;
        int pocketId = 0;
    };
    // `ease` below 1 stands for a table on which pots are harder than usual.
    Shot shoot(Random& dice, double ease = 1) const;

    std::string id;
    int potPct = 0;
};
// Always the same for one `fieldId`; a smaller count leaves out the last of them.
std::vector<Rival> rivalsOf(const Catalogue& catalogue, DivisionType division, const std::string& fieldId, int count);

}  // namespace server
