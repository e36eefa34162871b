// What a player of a head-to-head match reports. Stage 0 is the match itself, stage 1 the tie-break of fast break.
#pragma once
#include <optional>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/h2h/api/BonusEarned.h"
#include "game/features/h2h/api/EndState.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/match/api/Encoded.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/match/api/UserShotTakenAction.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"

// He has loaded the stage.
struct H2HUserStageReadyAction : UserMatchStageAction {
    static void describe(TypeDescription<H2HUserStageReadyAction>& type);
    using UserMatchStageAction::UserMatchStageAction;
};

struct H2HUserStartAimAction : UserShotAction {
    static void describe(TypeDescription<H2HUserStartAimAction>& type);
    using UserShotAction::UserShotAction;
};

struct H2HCallShotAction : UserShotAction {
    static void describe(TypeDescription<H2HCallShotAction>& type);
    using UserShotAction::UserShotAction;
    int pocketIndex = 0;
};

// He has put down the ball that he had in hand.
struct H2HCueBallPlacedAction : UserShotAction {
    static void describe(TypeDescription<H2HCueBallPlacedAction>& type);
    using UserShotAction::UserShotAction;
    Encoded<EndState> endState;
};

// A table that the developer's tools force on the match.
struct H2HDebugSetStateAction : UserShotAction {
    static void describe(TypeDescription<H2HDebugSetStateAction>& type);
    using UserShotAction::UserShotAction;
    Encoded<EndState> endState;
};

struct H2HUserShotTakenAction : UserShotTakenAction {
    static void describe(TypeDescription<H2HUserShotTakenAction>& type);
    using UserShotTakenAction::UserShotTakenAction;

    // From which the other client plays the same shot.
    struct ShotData {
        static void describe(TypeDescription<ShotData>& type);
        std::vector<BallMechanicalData> ballsMechStateBeforeShot;
        FImpulse fImpulse;
        int turnNumber = 0;
    };

    H2HShotResult result{};
    std::optional<ShotData> shotData;  // none when his time ran out
    Encoded<EndState> endState;
    double shotSettleTime = 0;                // seconds of playback until the balls lay still
    double shotDelayTime = 0;                 // in seconds
    std::optional<Instant> shotStartInstant;  // "shotStartTime" in JSON
    std::optional<std::vector<BonusEarned>> tableBonuses;
    std::optional<FastBreakShotInfo> fastbreakShotInfo;
};
