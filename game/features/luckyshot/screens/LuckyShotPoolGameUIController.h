// The HUD of the lucky shot: the shots that are left, and a cue ball that can't be changed.
#pragma once
#include "engine/async/Promise.h"
#include "game/table/hud/SoloGameUIController.h"

class LuckyShotPoolGameUIController : public SoloGameUIController {
public:
    static void describe(TypeDescription<LuckyShotPoolGameUIController>& type);

    void init(PoolEngineManager& engine) { bindToTable(engine); }
    void onBeginTurn() override;
    void setShotCount();
    static Promise<bool> showReplayPopup();

private:
    Ref<Text> shotCountLabel, shotKindLabel;
};
