/*
 * Passes a request for the line animation on to the current player's cue, if there is one and
 * these controls are enabled.
 */
#include "game/table/shot/ShotPreviewer.h"

#include "engine/types/TypeDescription.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/ShotPreview.h"

void ShotPreviewer::describe(TypeDescription<ShotPreviewer>& type) { type.base<ShotControls>(); }

void ShotPreviewer::playNewLineAnimation() {
    const Player player = RuzuDuzuPlayer::currentPlayer();
    if (enabled() && player && player->cueStickController)
        player->cueStickController->shotPreviewer->playNewLineAnimation();
}

// Only a player who becomes active has the cue ball refreshed; a null player is skipped.
void ShotPreviewer::onSetActivePlayer(const Player& player, bool isActive) {
    if (isActive && player) player->updateCueBallIfNecessary();
}
