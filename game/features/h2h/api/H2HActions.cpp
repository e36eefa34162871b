// What the two players of a match report: their shots, the table after them, and their controls while they aim.
#include "game/features/h2h/api/H2HActions.h"

#include "engine/types/TypeDescription.h"
#include "game/features/h2h/api/BonusEarned.h"
#include "game/features/h2h/api/EndState.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardedItem.h"
#include "game/table/rules/fastbreak/SimultaneousH2HGameState.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HRuzuDuzuGameState.h"

// The balls are described once here for both kinds of end state. There is no variant name, since
// the type is abstract.
void EndState::describe(TypeDescription<EndState>& type) { type.field("ballsState", &EndState::ballsState); }

// The variant name tells this state from that of fast break wherever only an EndState is declared,
// as in the actions below.
void H2HEndState::describe(TypeDescription<H2HEndState>& type) {
    type.variantOf<EndState>("H2HEndState")
        .field("gameState", &H2HEndState::gameState)
        .field("players", &H2HEndState::players);
}

void SimultaneousH2HEndState::describe(TypeDescription<SimultaneousH2HEndState>& type) {
    type.variantOf<EndState>("SimultaneousH2HEndState")
        .field("gameState", &SimultaneousH2HEndState::gameState)
        .field("player", &SimultaneousH2HEndState::player);
}

// The destructor is pure virtual but still needs a body, because the destructors of the derived
// states call it; without one the program wouldn't link.
EndState::~EndState() = default;

// Needs no variant name: a shot lists its bonuses in tableBonuses, where the type is fixed.
void BonusEarned::describe(TypeDescription<BonusEarned>& type) {
    type.field("bonusType", &BonusEarned::bonusType)
        .field("level", &BonusEarned::level)
        .field("ballId", &BonusEarned::ballId)
        .field("pocketId", &BonusEarned::pocketId)
        .field("maxBonusesReached", &BonusEarned::maxBonusesReached)
        .field("rewardedItem", &BonusEarned::rewardedItem);
}

// The base is the direct parent, whose fields are taken over, while the variant is entered under
// UserMatchAction, the common type of the actions. It adds no field, so the name alone tells what
// happened.
void H2HUserStageReadyAction::describe(TypeDescription<H2HUserStageReadyAction>& type) {
    type.base<UserMatchStageAction>().variantOf<UserMatchAction>("H2HUserStageReadyAction");
}

void H2HUserStartAimAction::describe(TypeDescription<H2HUserStartAimAction>& type) {
    type.base<UserShotAction>().variantOf<UserMatchAction>("H2HUserStartAimAction");
}

void H2HCallShotAction::describe(TypeDescription<H2HCallShotAction>& type) {
    type.base<UserShotAction>()
        .variantOf<UserMatchAction>("H2HCallShotAction")
        .field("pocketIndex", &H2HCallShotAction::pocketIndex);
}

// The table is held as an Encoded<EndState>, so a reader has to decode it before looking at the
// balls.
void H2HCueBallPlacedAction::describe(TypeDescription<H2HCueBallPlacedAction>& type) {
    type.base<UserShotAction>()
        .variantOf<UserMatchAction>("H2HCueBallPlacedAction")
        .field("endState", &H2HCueBallPlacedAction::endState);
}

// Has the same field as the placing of the cue ball, so only the variant name keeps the two apart.
void H2HDebugSetStateAction::describe(TypeDescription<H2HDebugSetStateAction>& type) {
    type.base<UserShotAction>()
        .variantOf<UserMatchAction>("H2HDebugSetStateAction")
        .field("endState", &H2HDebugSetStateAction::endState);
}

void H2HUserShotTakenAction::describe(TypeDescription<H2HUserShotTakenAction>& type) {
    using Record = H2HUserShotTakenAction;
    // The shot's data, start, bonuses and fast-break details are optional, so whoever reads the
    // action has to test each before using it. The result is there in any case, also for a turn
    // without a shot.
    type.base<UserShotTakenAction>()
        .variantOf<UserMatchAction>("H2HUserShotTakenAction")
        .field("result", &Record::result)
        .field("shotData", &Record::shotData)
        .field("endState", &Record::endState)
        .field("shotSettleTime", &Record::shotSettleTime)
        .field("shotDelayTime", &Record::shotDelayTime)
        .field("shotStartInstant", &Record::shotStartInstant, jsonName("shotStartTime"))
        .field("tableBonuses", &Record::tableBonuses)
        .field("fastbreakShotInfo", &Record::fastbreakShotInfo);
}

// The balls before the shot and the impulse belong together: the same impulse on another layout
// would give another shot. The table afterwards is in the action's endState.
void H2HUserShotTakenAction::ShotData::describe(TypeDescription<ShotData>& type) {
    type.field("ballsMechStateBeforeShot", &ShotData::ballsMechStateBeforeShot)
        .field("fImpulse", &ShotData::fImpulse)
        .field("turnNumber", &ShotData::turnNumber);
}

// The common root of the controls has no data; it exists so that the variants below share a type.
void PlayerControls::describe(TypeDescription<PlayerControls>&) {}

// What CueControl and ForceCueControl have in common. It has no variant name, so it appears only
// as a part of those two.
void CueControlUpdates::describe(TypeDescription<CueControlUpdates>& type) {
    using Record = CueControlUpdates;
    type.base<PlayerControls>()
        .field("cuePivotRotation", &Record::cuePivotRotation)
        .field("cueStickShotPoint", &Record::cueStickShotPoint)
        .field("cueUISliderValue", &Record::cueUISliderValue)
        .field("cueSliderAngle", &Record::cueSliderAngle);
}

void CueControl::describe(TypeDescription<CueControl>& type) {
    type.base<CueControlUpdates>()
        .variantOf<PlayerControls>("CueControl")
        .field("isSpinUIOpen", &CueControl::isSpinUIOpen)
        .field("isAngleUIOpen", &CueControl::isAngleUIOpen);
}

// Carries the cue's position without the two flags of CueControl.
void ForceCueControl::describe(TypeDescription<ForceCueControl>& type) {
    type.base<CueControlUpdates>().variantOf<PlayerControls>("ForceCueControl");
}

// Holds the position for both moving and selecting, which differ by their variant names alone.
void CueBallUpdates::describe(TypeDescription<CueBallUpdates>& type) {
    type.base<PlayerControls>().field("position", &CueBallUpdates::position);
}

void MoveCueBallPosition::describe(TypeDescription<MoveCueBallPosition>& type) {
    type.base<CueBallUpdates>().variantOf<PlayerControls>("MoveCueBallPosition");
}

void SelectCueBallPosition::describe(TypeDescription<SelectCueBallPosition>& type) {
    type.base<CueBallUpdates>().variantOf<PlayerControls>("SelectCueBallPosition");
}

// Names no base, and loses nothing by it, as PlayerControls has no fields.
void CueBallChangedUpdates::describe(TypeDescription<CueBallChangedUpdates>& type) {
    type.variantOf<PlayerControls>("CueBallChangedUpdates")
        .field("inventoryCueBall", &CueBallChangedUpdates::inventoryCueBall);
}

// The flags are called openSpinUI and openAngleUI here but isSpinUIOpen and isAngleUIOpen in
// CueControl, so the two records can't be read as one another.
void SpinModalData::describe(TypeDescription<SpinModalData>& type) {
    type.variantOf<PlayerControls>("SpinModalData")
        .field("openSpinUI", &SpinModalData::openSpinUI)
        .field("openAngleUI", &SpinModalData::openAngleUI);
}

void CamModeData::describe(TypeDescription<CamModeData>& type) {
    type.variantOf<PlayerControls>("CamModeData")
        .field("camMode", &CamModeData::camMode)
        .field("toggleAimView", &CamModeData::toggleAimView);
}

// Wraps the controls: it tells the shot they belong to and the cue and cue ball selected at that
// time.
void H2HPlayerStateUpdate::describe(TypeDescription<H2HPlayerStateUpdate>& type) {
    using Record = H2HPlayerStateUpdate;
    type.field("shotIndex", &Record::shotIndex)
        .field("selectedCueId", &Record::selectedCueId)
        .field("selectedCueBallId", &Record::selectedCueBallId)
        .field("playerControls", &Record::playerControls);
}

// Runs for CueControl and ForceCueControl too, after their own destructors.
CueControlUpdates::~CueControlUpdates() = default;
CueBallUpdates::~CueBallUpdates() = default;
