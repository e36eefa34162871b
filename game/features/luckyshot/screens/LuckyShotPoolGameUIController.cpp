/*
 * Shows how many lucky shots the player has left and whether they are free or paid. The base
 * class's turn start runs first, then both labels are filled from the current user's record, so
 * the HUD keeps no count of its own. The replay question is static and touches neither label.
 */
#include "game/features/luckyshot/screens/LuckyShotPoolGameUIController.h"

#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

using Hud = LuckyShotPoolGameUIController;

void LuckyShotPoolGameUIController::describe(TypeDescription<LuckyShotPoolGameUIController>& type) {
    type.name("LuckyShotPoolGameUIController")
        .base<SoloGameUIController>()
        .field("shotCountLabel", &Hud::shotCountLabel, required)
        .field("shotKindLabel", &Hud::shotKindLabel, required);
}

void LuckyShotPoolGameUIController::onBeginTurn() {
    SoloGameUIController::onBeginTurn();
    setShotCount();
}

// Free shots go first: with 2 free and 3 paid it shows 2 and the free text. With 0 free and -1
// paid the clamp makes it 0, under the paid text.
void LuckyShotPoolGameUIController::setShotCount() {
    const LuckyShotUserData& shots = *currentUser()->luckyShotUserData;
    const bool isFree = shots.freeShotsRemaining > 0;
    shotCountLabel->setText(
        formatText("<sprite=17> x {0}", isFree ? shots.freeShotsRemaining : std::max(shots.paidShotsRemaining, 0)));
    shotKindLabel->setText(localized(isFree ? "luckyShot.hud.free" : "luckyShot.hud.paid"));
}

Promise<bool> LuckyShotPoolGameUIController::showReplayPopup() {
    return askPlayer("luckyShot.replay-body", "luckyShot.replay-title");
}
