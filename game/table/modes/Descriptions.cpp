// The described fields of this folder.
#include "engine/audio/AudioClip.h"
#include "engine/base/TypeDescription.h"
#include "engine/scene/Template.h"
#include "game/table/modes/AightRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/BallPip.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/modes/HotSeatGameUIController.h"
#include "game/table/modes/HotSeatPlayerPanel.h"
#include "game/table/modes/ModeTypes.h"
#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/modes/TestPoolGameModeController.h"

void GameModeBaseDriver::describe(TypeDescription<GameModeBaseDriver>& type) {
    type.name("GameModeBaseDriver").base<Component>();
}

void H2HPoolEngineManagerAdapter::describe(TypeDescription<H2HPoolEngineManagerAdapter>& type) {
    type.name("H2HPoolEngineManagerAdapter")
        .base<PoolEngineManager>()
        .field("SFX_Pocket_8BallWin", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallWin)
        .field("SFX_Pocket_8BallLose", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallLose);
}

void SyncH2HPoolEngineManagerAdapter::describe(TypeDescription<SyncH2HPoolEngineManagerAdapter>& type) {
    type.name("SyncH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

void AightRuzuDuzuEngineManagerAdapter::describe(TypeDescription<AightRuzuDuzuEngineManagerAdapter>& type) {
    type.name("AightRuzuDuzuEngineManagerAdapter")
        .base<SyncH2HPoolEngineManagerAdapter>()
        .field("ballsLayoutTemplate", &AightRuzuDuzuEngineManagerAdapter::ballsLayoutTemplate);
}

void NineRuzuDuzuEngineManagerAdapter::describe(TypeDescription<NineRuzuDuzuEngineManagerAdapter>& type) {
    type.name("NineRuzuDuzuEngineManagerAdapter").base<SyncH2HPoolEngineManagerAdapter>();
}

void SimultaneousH2HPoolEngineManagerAdapter::describe(TypeDescription<SimultaneousH2HPoolEngineManagerAdapter>& type) {
    type.name("SimultaneousH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

void registerTableModeTypes() {
    registerTypes<AightRuzuDuzuEngineManagerAdapter, NineRuzuDuzuEngineManagerAdapter,
                  SimultaneousH2HPoolEngineManagerAdapter>();
    registerTypes<TestPoolGameModeController, HotSeatGameUIController, HotSeatPlayerPanel, BallPip>();
}
