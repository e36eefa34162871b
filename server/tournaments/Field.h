// The players who are ranked together in one division of a tournament. Persons are stored; the computer players and
// their scores follow from the field's id and the clock.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/features/tournaments/api/TournamentLeaderboard.h"
#include "server/core/Transaction.h"
#include "server/tournaments/Tournament.h"

namespace server {

struct TournamentField {
    static void describe(TypeDescription<TournamentField>& type);
    static constexpr const char* kind = "tournamentField";
    using Card = TournamentScorecard::PlayerScorecard;

    struct Person {
        static void describe(TypeDescription<Person>& type);
        std::string userId;
        OrderedMap<int, Card> bestRounds;      // by stage
        std::optional<Card> openRound;         // of the running stage
        bool wantsBackIn = false;              // his next round costs the buy-back
        std::optional<CurrencyPrice> lateFee;  // for his open round, if he began it too late to finish for certain
    };

    std::string id, tournamentId;
    DivisionType division{};
    Instant opened;
    std::vector<Person> persons;
    int stagesSettled = 0;
    std::optional<Instant> due;  // the end of the running stage

    Person& person(const std::string& userId);
};

// The first field of that division with room for one more person, who is now in it.
TournamentField& joinField(Transaction& tx, const Tournament& tournament, DivisionType division,
                           const std::string& userId);

// Whether the first of two finished rounds ranks before the second.
bool isBetterRound(const Tournament& tournament, const TournamentField::Card& one, const TournamentField::Card& other);

// The board of a stage, or of all together. Who has got further stands higher. A replay under way has a row of its own,
// without a rank; when a stage is over only finished rounds are left.
std::vector<TournamentLeaderboard::Entry> standingsOf(const Catalogue& catalogue, const TournamentField& field,
                                                      std::optional<int> stage, Instant now);
// The board of all stages up to that one, as it stood when it ended. Those who missed a cut are marked.
std::vector<TournamentLeaderboard::Entry> finalStandingsOf(const Catalogue& catalogue, const TournamentField& field,
                                                           int stage);

}  // namespace server
