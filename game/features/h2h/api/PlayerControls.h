// What a player streams while he aims, so that the other one sees it.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/math/Quat.h"
#include "engine/math/Vec.h"
#include "engine/types/Described.h"
#include "game/table/cameras/CamMode.h"
#include "game/table/physics/numbers/FVector3.h"

struct InventoryCueBall;

// Controls of a kind that this client doesn't know are read as this base.
struct PlayerControls {
    static void describe(TypeDescription<PlayerControls>& type);
    virtual ~PlayerControls() = default;
};

struct CueControlUpdates : PlayerControls {
    static void describe(TypeDescription<CueControlUpdates>& type);
    ~CueControlUpdates() override = 0;

    Quat cuePivotRotation;
    Vec3 cueStickShotPoint;      // where the tip will meet the ball
    float cueUISliderValue = 0;  // the power
    float cueSliderAngle = 0;
};

struct CueControl : CueControlUpdates {
    static void describe(TypeDescription<CueControl>& type);
    bool isSpinUIOpen = false, isAngleUIOpen = false;
};

// Sent out of the regular pace.
struct ForceCueControl : CueControlUpdates {
    static void describe(TypeDescription<ForceCueControl>& type);
};

struct CueBallUpdates : PlayerControls {
    static void describe(TypeDescription<CueBallUpdates>& type);
    ~CueBallUpdates() override = 0;
    FVector3 position;
};

// He drags the cue ball.
struct MoveCueBallPosition : CueBallUpdates {
    static void describe(TypeDescription<MoveCueBallPosition>& type);
};

// He has put it down.
struct SelectCueBallPosition : CueBallUpdates {
    static void describe(TypeDescription<SelectCueBallPosition>& type);
};

struct CueBallChangedUpdates : PlayerControls {
    static void describe(TypeDescription<CueBallChangedUpdates>& type);
    std::shared_ptr<InventoryCueBall> inventoryCueBall;
};

// Whether the panels for spin and angle open or close; none: no change.
struct SpinModalData : PlayerControls {
    static void describe(TypeDescription<SpinModalData>& type);
    SpinModalData(std::optional<bool> openSpinUI = {}, std::optional<bool> openAngleUI = {})
        : openSpinUI(openSpinUI), openAngleUI(openAngleUI) {}
    std::optional<bool> openSpinUI, openAngleUI;
};

struct CamModeData : PlayerControls {
    static void describe(TypeDescription<CamModeData>& type);
    CamMode camMode{};
    bool toggleAimView = false;
};

// The state within a MatchPlayerStateUpdate.
struct H2HPlayerStateUpdate {
    static void describe(TypeDescription<H2HPlayerStateUpdate>& type);
    int shotIndex = 0;
    std::optional<std::string> selectedCueId, selectedCueBallId;
    std::shared_ptr<PlayerControls> playerControls;
};
