// A shot of a tournament's challenge, as it is reported to the match.
#pragma once
#include <memory>
#include <vector>

#include "game/features/match/api/UserShotTakenAction.h"
#include "game/table/physics/simulation/BallMechanicalData.h"

class TournamentPoolPlayer;

struct TournamentUserShotTakenAction : UserShotTakenAction {
    enum class ShotResult { CONTINUE_TURN, OBJECTIVE_COMPLETE };

    // From which an interrupted challenge goes on.
    struct EndState {
        static void describe(TypeDescription<EndState>& type);
        std::vector<BallMechanicalData> ballMechStates;  // those that traps brought come last
        std::shared_ptr<TournamentPoolPlayer> player;
    };
};
