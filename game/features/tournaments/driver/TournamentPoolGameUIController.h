// The HUD of a tournament's round: the table's number and balls, the score with its last change, the time that is left,
// and either a card of the shots or the streak.
#pragma once
#include <optional>

#include "engine/motion/Tween.h"
#include "game/online/models/TournamentConfigItem.h"
#include "game/table/hud/SoloGameUIController.h"

class Looks;
class SimultaneousScoreCardWidget;
class StreakBar;
class TournamentHeaderController;
class TournamentPoolPlayer;
class TournamentScoreUpdate;

class TournamentPoolGameUIController : public SoloGameUIController {
public:
    static void describe(TypeDescription<TournamentPoolGameUIController>& type);

    void init(PoolEngineManager& engine, std::shared_ptr<TournamentConfigItem> tournamentConfig);
    void startChallenge(const TournamentChallengeConfig& challenge, int totalTables);
    void setActiveBalls(const TournamentPoolPlayer& player);

    // Changes are shown one after the other; those that come meanwhile become one.
    void setScore(int score, bool instant);
    void addScore(const TournamentScoreUpdate& update);
    void setScoreCardUI(int targetBallSunkCount, int score, int shotIndex);
    void setStreak(int currentStreak, bool instant);

private:
    void updateScoreValue();

    Ref<Looks> looks;  // points, loss
    Ref<TournamentHeaderController> header;
    Ref<Text> tableLabel, scoreField, scoreDiffField;
    Ref<SimultaneousScoreCardWidget> scoreCardWidget;
    Ref<StreakBar> streakBar;
    int scoreCardPips = 8;
    Event<> onScoreChanging, onScoreChanged;

    int targetScoreValue = 0;
    std::optional<int> waitingScore;
    Tween scoreChange;
    bool scoreUpdateInProgress = false, isPocketPointsUI = false;
};
