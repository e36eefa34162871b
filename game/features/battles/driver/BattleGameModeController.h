// Follows a battle from stage to stage by the server's events, and puts up the screens between them. It never ends a
// stage itself: when the clock has run out it waits for the results. The table is its subclass's.
#pragma once
#include "game/features/battles/api/BattleLoadData.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/flow/modes/SoloGameModeDriver.h"

class BattlePoolGameUIController;
class PreAimState;

class BattleGameModeController : public SoloGameModeDriver {
public:
    static void describe(TypeDescription<BattleGameModeController>& type);
    static constexpr double READY_GO_SECONDS = 2;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;

protected:
    SoloGameUIController& hud() const override;

    virtual Task<> createAndLoadMode() = 0;
    virtual void onStageLoaded() = 0;
    virtual void onStageStartPlay() = 0;
    virtual void onStageStopPlay() = 0;
    virtual void onPassingCutLine(bool overCutLine) = 0;
    virtual bool allowedToShowTimesUpMessage() const = 0;

    void leaveBattle();  // the server isn't told: he may come back
    const std::string& battleId() const { return matchSession->battleConfig->id; }

    Ref<BattlePoolGameUIController> gameUI;
    std::shared_ptr<BattleMatchSession> matchSession;
    int currentHoleStageIndex = -1;
    bool isOver = false;  // he is on his way out

private:
    Task<> prepare();
    Task<> playBattle();
    Task<> loadNextStage();
    void setUpStage();
    Task<> introduceStage();
    Task<> playStage();
    Task<> showStageResults();
    Task<> announce(BattleStageResult result);
    Task<> watchForCancellation();
    void takeRank(int rank);
    void openEndFlow();

    // It never ends once the battle is called off or he is leaving. The session is up to date after it.
    Task<> waitInBattle(std::function<bool()> condition);
    template<class E>
    std::shared_ptr<const E> ofThisStage() const {
        return matchSession->getBattleStageEvent<E>(currentHoleStageIndex);
    }
    bool isCancelled() const;
    bool isLastBattleStage() const { return currentHoleStageIndex + 1 >= matchSession->numStages(); }
    BattleStageLoadData stageData() const;

    Ref<PreAimState> preAimState;
    int userRankCurrent = 0;
    bool isPlaying = false;
};
