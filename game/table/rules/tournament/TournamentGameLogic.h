// The rules of a tournament's challenge: its state, and how a shot is judged on the table and from a simulation.
#pragma once
#include "game/features/tournaments/api/TournamentUserShotTakenAction.h"
#include "game/online/models/GameLayout.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/scoring/SoloTrialJudge.h"
#include "game/table/rules/tournament/TournamentPoolPlayer.h"

class PoolEngineManager;

class TournamentGameState : public GameState {
public:
    std::shared_ptr<TournamentPoolPlayer> player;  // a copy in copies
    bool challengeComplete = false;
    std::shared_ptr<const TournamentChallengeConfig> currentChallengeConfig;
    std::shared_ptr<const TournamentConfigItem::DivisionStageConfig> tournamentConfig;  // the stage
    std::shared_ptr<const GameLayout> gameLayout;

    std::shared_ptr<GameState> clone() const override;
    bool isFinalChallenge() const;
};

struct TournamentSimResults {
    TournamentUserShotTakenAction::ShotResult shotResult;
    std::vector<BallMechanicalData> newTargetBallsData;  // that traps brought
};

class TournamentGameLogicProcessor : public SoloTrialJudge {
public:
    using Update = TournamentPoolPlayer::Update;
    Update onStartShot(TournamentGameState& state, const AimState* preShotAimState) const;
    Update onBallInPocket(TournamentGameState& state, const PlayedBall& ball, int pocketId) const;
    // The stage ends with its last challenge; an earlier one ends alone.
    Update onEndShot(TournamentGameState& state, bool clearedTable) const;

    // Judges a simulated shot on its copies; the player's copy then holds what it scored.
    TournamentSimResults processSimResults(const ShotSimResults& results, const PoolEngineManager& engine) const;

protected:
    bool isValidPocket(const ShotSimResults& results, int pocketId) const override;
};

class TournamentGameLogic : public RuzuDuzuGameLogic {
public:
    static std::shared_ptr<TournamentGameState> gameState();  // made at its first use in a match
    const TournamentGameLogicProcessor* gameLogicProcessor() const override { return &tournamentGameLogicProcessor; }
    void Deactivate() override;

    void onStartChallenge(std::shared_ptr<const TournamentChallengeConfig> config,
                          const std::vector<Ref<PoolBall>>& balls, std::shared_ptr<const GameLayout> layout);
    void resumeChallenge(const TournamentUserShotTakenAction::EndState& endState);
    TournamentPoolPlayer::Update onEndShot();

    const TournamentGameLogicProcessor tournamentGameLogicProcessor;
};
