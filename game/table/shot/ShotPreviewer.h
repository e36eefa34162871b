// The layer of the shot controls that refreshes what a player sees of cue ball and preview.
#pragma once
#include "game/table/shot/ShotControls.h"

class ShotPreviewer : public ShotControls {
public:
    static void describe(TypeDescription<ShotPreviewer>& type);

    // The lines of the current player flash and grow, as after a change of the cue ball.
    void playNewLineAnimation();

protected:
    void onSetActivePlayer(const Player& player, bool isActive);
};
