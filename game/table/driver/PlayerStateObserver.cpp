/*
 * Compares the local player's cue with the state last sent and passes it to the driver when they
 * differ.
 */
#include "game/table/driver/PlayerStateObserver.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"

// read() already uses cueStickController, so that member must stay declared before cueState. The
// first reading counts as sent: nothing goes out until the cue moves.
PlayerStateObserver::PlayerStateObserver(const RuzuDuzuPlayer& player, IH2HDriver& h2hDriver)
    : cueStickController(player.cueStickController), cueState(read()), h2hDriver(&h2hDriver) {}

PlayerStateObserver::CueState PlayerStateObserver::read() const {
    return {cueStickController->cuePivot->rotation(), cueStickController->getUISliderValue(),
            cueStickController->cueStickShotPoint(), cueStickController->cueAngle()};
}

void PlayerStateObserver::sendDataOverNetworkIfChanged() {
    if (cueState.updateStateIfChanged(read()))
        h2hDriver->sendCueControlInfo(cueState.cuePivotRotation, cueState.cueStickShotPoint, cueState.cueUISliderValue,
                                      cueState.cueSliderAngle);
}

// When nothing differs enough the old state is kept, so small steps add up against the last one
// sent and are noticed in the end.
bool PlayerStateObserver::CueState::updateStateIfChanged(const CueState& now) {
    if (equal(cuePivotRotation, now.cuePivotRotation) && approximately(cueUISliderValue, now.cueUISliderValue) &&
        approximately(cueSliderAngle, now.cueSliderAngle) && equal(cueStickShotPoint, now.cueStickShotPoint))
        return false;
    *this = now;
    return true;
}
