// The last state of a head-to-head match. It opens the results, and is done when the player leaves them or has agreed
// on a rematch.
#pragma once
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/flow/modes/GameStateScreens.h"
#include "game/table/modes/GameStateManager.h"

class MatchResultsStateUI : public BaseGameStateUI {
public:
    static void describe(TypeDescription<MatchResultsStateUI>& type);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    void closeResults();

    bool exited = false;
    Ref<UIView> resultsView;
};

class MatchResultsState : public GameModeState, public IMatchResults {
public:
    std::shared_ptr<H2HMatchSession> matchSession;  // without one there are no results to show
    std::shared_ptr<MatchResultsLoadData> matchResultsScreenLoadData;
    std::optional<std::string> rematchMatchId;

    void onEnterState(const Box& data) override;
    void onExitState() override;
    void onCancelState() override;

    std::shared_ptr<MatchResultsLoadData> getLoadData() override { return matchResultsScreenLoadData; }
    std::shared_ptr<H2HMatchSession> getMatchSession() override { return matchSession; }
    void exit() override;
    void rematch(const std::string& matchId) override;

protected:
    void load() override;

private:
    Ref<MatchResultsStateUI> matchResultsStateUI;
};
