// The described fields of this folder.
#include "engine/audio/AudioClip.h"
#include "engine/base/TypeDescription.h"
#include "engine/scene/Template.h"
#include "game/table/modes/AightRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/BallPip.h"
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/modes/HotSeatGameUIController.h"
#include "game/table/modes/HotSeatPlayerPanel.h"
#include "game/table/modes/LuckyShotPoolEngineManagerAdapter.h"
#include "game/table/modes/ModeTypes.h"
#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"
#include "game/table/modes/SimultaneousH2HPoolEngineManagerAdapter.h"
#include "game/table/modes/TestPoolGameModeController.h"
#include "game/table/modes/TournamentPoolEngineManagerAdapter.h"

// A describe() gives its type a name, the direct base and the fields of its own. The name is plain
// text, so renaming the class does not change it.
void GameModeBaseDriver::describe(TypeDescription<GameModeBaseDriver>& type) {
    type.name("GameModeBaseDriver").base<Component>();
}

// The two sounds are listed once, at this level. The head-to-head tables below name this type in
// their chain of bases and do not list them again.
void H2HPoolEngineManagerAdapter::describe(TypeDescription<H2HPoolEngineManagerAdapter>& type) {
    type.name("H2HPoolEngineManagerAdapter")
        .base<PoolEngineManager>()
        .field("SFX_Pocket_8BallWin", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallWin)
        .field("SFX_Pocket_8BallLose", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallLose);
}

// It has no fields to describe, but it is a link in the chain: AightRuzuDuzuEngineManagerAdapter,
// this type, H2HPoolEngineManagerAdapter, PoolEngineManager.
void SyncH2HPoolEngineManagerAdapter::describe(TypeDescription<SyncH2HPoolEngineManagerAdapter>& type) {
    type.name("SyncH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

// The member pointer is checked when the code is built, the text beside it is not: after a rename
// of the member the pointer must follow, while the text can stay.
void AightRuzuDuzuEngineManagerAdapter::describe(TypeDescription<AightRuzuDuzuEngineManagerAdapter>& type) {
    type.name("AightRuzuDuzuEngineManagerAdapter")
        .base<SyncH2HPoolEngineManagerAdapter>()
        .field("ballsLayoutTemplate", &AightRuzuDuzuEngineManagerAdapter::ballsLayoutTemplate);
}

void NineRuzuDuzuEngineManagerAdapter::describe(TypeDescription<NineRuzuDuzuEngineManagerAdapter>& type) {
    type.name("NineRuzuDuzuEngineManagerAdapter").base<SyncH2HPoolEngineManagerAdapter>();
}

// Its base is H2HPoolEngineManagerAdapter itself, one level above the other two head-to-head
// tables, so a field added to the Sync type would not belong to it.
void SimultaneousH2HPoolEngineManagerAdapter::describe(TypeDescription<SimultaneousH2HPoolEngineManagerAdapter>& type) {
    type.name("SimultaneousH2HPoolEngineManagerAdapter").base<H2HPoolEngineManagerAdapter>();
}

// ---- for one player ----

void SoloPoolEngineManagerAdapter::describe(TypeDescription<SoloPoolEngineManagerAdapter>& type) {
    // This branch starts at PoolEngineManager again, so the pocket sounds of the head-to-head
    // branch are no part of it.
    type.name("SoloPoolEngineManagerAdapter").base<PoolEngineManager>();
}
void LuckyShotPoolEngineManagerAdapter::describe(TypeDescription<LuckyShotPoolEngineManagerAdapter>& type) {
    // The only solo table here with described fields of its own.
    type.name("LuckyShotPoolEngineManagerAdapter")
        .base<SoloPoolEngineManagerAdapter>()
        .field("luckyShotRingBaseColors", &LuckyShotPoolEngineManagerAdapter::luckyShotRingBaseColors)
        .field("defaultRingRadiusSize", &LuckyShotPoolEngineManagerAdapter::defaultRingRadiusSize);
}
void ChallengePoolEngineManagerAdapter::describe(TypeDescription<ChallengePoolEngineManagerAdapter>& type) {
    type.name("ChallengePoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}
void TournamentPoolEngineManagerAdapter::describe(TypeDescription<TournamentPoolEngineManagerAdapter>& type) {
    type.name("TournamentPoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}
void BattlePoolEngineManagerAdapter::describe(TypeDescription<BattlePoolEngineManagerAdapter>& type) {
    type.name("BattlePoolEngineManagerAdapter").base<SoloPoolEngineManagerAdapter>();
}

// Hands the concrete tables and some components to the type registry. GameModeBaseDriver and the
// H2H, Sync and Solo bases are described above but not listed, so a new table needs a place in
// these lists as well as a describe().
void registerTableModeTypes() {
    registerTypes<AightRuzuDuzuEngineManagerAdapter, NineRuzuDuzuEngineManagerAdapter,
                  SimultaneousH2HPoolEngineManagerAdapter>();
    // The four tables with the Solo base; the group before holds the three with the H2H one.
    registerTypes<LuckyShotPoolEngineManagerAdapter, ChallengePoolEngineManagerAdapter,
                  TournamentPoolEngineManagerAdapter, BattlePoolEngineManagerAdapter>();
    // BallPip has its describe() in BallPip.cpp.
    registerTypes<TestPoolGameModeController, HotSeatGameUIController, HotSeatPlayerPanel, BallPip>();
}
