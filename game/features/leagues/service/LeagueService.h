// Keeps the user's league in step with the server, and fetches standings.
#pragma once
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/online/FeatureService.h"

// Implements the league interface on top of the user and game data that the server keeps up to
// date. Standings arrive through a promise; the other lookups answer at once from what is already
// there.
class LeagueService : public FeatureService, public LeagueServiceApi {
public:
    LeagueService();

    Promise<std::shared_ptr<LeagueLeaderboard>> getLeagueLeaderboard(const std::string& leagueId) override;
    Promise<> initialLeagueProcessingCompletedPromise() const override;
    std::vector<Division> getLeagueDivisions() const override;
    Division getDivisionById(int divisionId) const override;
    int getDivisionIndex(const Division& divisionDefn) const override;
    DivisionType getMaxEligibleDivision() const override;
    std::shared_ptr<Sprite> getDivisionSprite(int division) const override;
    OrderedMap<int, BagType> getMysteryBagsForRanks(int divisionId) const override;
    int calculatePreviousRank(const LeagueLeaderboard& leagueLeaderboard, const std::string& userId, int coinsAdded,
                              int gamesPlayed) const override;

private:
    // Resolved by the push message that the constructor subscribes to. Being const, it cannot be
    // swapped for another promise while callers wait on it.
    const Promise<> initialProcessing{*this};
};
