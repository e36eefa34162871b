// A cue ball shown outside a match: it loads the model of any cue ball and lights it for the interface.
#pragma once
#include "engine/async/Task.h"
#include "game/table/effects/BallMeshController.h"

class UIBallMeshController : public BallMeshController {
public:
    static void describe(TypeDescription<UIBallMeshController>& type);
    static constexpr const char* INIT_CUE_BALL_MESH = "cueball_1";

    // The latest call counts; one that it overtook ends without having shown anything. Fails when there is no model.
    Task<> setup3DCueBall(std::string cueBallId);
    // Shows the plain ball until the other one is there.
    Task<> initAndSetup3DCueBall(std::string cueBallId);

private:
    std::string currentResourceAttemptingToFetch;
};
