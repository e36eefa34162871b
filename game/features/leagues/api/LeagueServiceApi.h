// The divisions of the leagues and their standings. The player's own league is in his record; no event tells of it.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/OrderedMap.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/leagues/api/LeagueLeaderboard.h"

struct Sprite;

class LeagueServiceApi {
public:
    using Division = std::shared_ptr<LeagueDivisionDefn>;
    virtual ~LeagueServiceApi() = default;

    virtual Promise<std::shared_ptr<LeagueLeaderboard>> getLeagueLeaderboard(const std::string& leagueId) = 0;
    // Resolves when the server has settled the leagues that ended while he was away.
    virtual Promise<> initialLeagueProcessingCompletedPromise() const = 0;

    static constexpr int getMaxDivisions() { return 13; }
    virtual std::vector<Division> getLeagueDivisions() const = 0;
    virtual Division getDivisionById(int divisionId) const = 0;            // null when there is none
    virtual int getDivisionIndex(const Division& divisionDefn) const = 0;  // -1 likewise
    virtual DivisionType getMaxEligibleDivision() const = 0;               // of the highest that he has reached
    virtual std::shared_ptr<Sprite> getDivisionSprite(int division) const = 0;
    // By rank, from 1.
    virtual OrderedMap<int, BagType> getMysteryBagsForRanks(int divisionId) const = 0;
    // His rank before those coins and games. Throws when he isn't on the board.
    virtual int calculatePreviousRank(const LeagueLeaderboard& leagueLeaderboard, const std::string& userId,
                                      int coinsAdded, int gamesPlayed) const = 0;
};
