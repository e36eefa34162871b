// The whole client in the tournaments of the real server. The clock begins a minute after noon, when one of each
// series has just started.
#pragma once
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "tests/support/SoloTableTest.h"

class TournamentGameTest : public SoloTableTest {
protected:
    TournamentGameTest();

    static TournamentServiceApi& tournaments() { return service<TournamentServiceApi>(); }
    std::string running(const std::string& series);  // the id of the one that started last
    void passMinutes(double minutes);

    void openHub();
    void openDetails(const std::string& tournamentId);
    // Without a table: a shot for each, which costs so much.
    void postRound(const std::string& tournamentId, const std::vector<int>& scores, int stage = 0);

    // From the modal that confirms the price to the rules of the first table.
    void confirmEntry();
    void confirmPayment(const std::function<bool()>& outcome);  // and his equipment, if he is asked
    void waitForTurn();
    // The easiest pot; they return when the balls lie still, and when the table's results have come.
    void shoot();
    void clearTable();
    // Through the panels of the results, and through a case.
    void pressContinueUntilGone(const std::string& path);
    void leaveReveal();
};
