// What the player reports of a tournament's play. In both actions `stageIndex` is the index of the challenge.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/features/match/api/Encoded.h"
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/FImpulse.h"

class TournamentPoolPlayer;

struct TournamentUserShotTakenAction : UserShotTakenAction {
    static void describe(TypeDescription<TournamentUserShotTakenAction>& type);
    using UserShotTakenAction::UserShotTakenAction;

    enum class ShotResult { CONTINUE_TURN, OBJECTIVE_COMPLETE };
    friend void describe(EnumDescription<ShotResult>& type);

    struct ShotData {
        static void describe(TypeDescription<ShotData>& type);
        FImpulse fImpulse;
        std::vector<BallMechanicalData> ballsMechStateBeforeShot;
    };
    struct ShotScore {
        static void describe(TypeDescription<ShotScore>& type);
        int score = 0, tiebreaker = 0;
    };
    // From which an interrupted challenge goes on.
    struct EndState {
        static void describe(TypeDescription<EndState>& type);
        std::vector<BallMechanicalData> ballMechStates;  // those that traps brought come last
        std::shared_ptr<TournamentPoolPlayer> player;
    };

    std::string cueBallId;
    ShotResult result{};
    ShotData shotData;
    ShotScore shotScore;
    Encoded<EndState> endState;
    double shotSettleTime = 0;  // simulated seconds until the balls lay still
};

struct TournamentAimOrCueBallUpdatedAction : UserShotAction {
    static void describe(TypeDescription<TournamentAimOrCueBallUpdatedAction>& type);
    using UserShotAction::UserShotAction;
    std::string cueBallId;
};
