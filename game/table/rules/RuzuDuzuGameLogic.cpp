/*
 * Keeps track of the current rules object and the play mode, and derives from them who controls
 * the table. A logic registers itself when constructed, and the static questions are answered from
 * that shared record. The mode is stored apart from the logic, so it survives the end of a match.
 */
#include "game/table/rules/RuzuDuzuGameLogic.h"

#include "engine/base/PerRun.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

namespace {

struct Running {
    RuzuDuzuGameLogic* logic = nullptr;
    PlayMode mode = PlayMode::PlayerAI;
};
PerRun<Running> running;

bool localPlayerHasTurn() {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    return player && player->myTurn;
}

}  // namespace

RuzuDuzuGameLogic::RuzuDuzuGameLogic() { running->logic = this; }
RuzuDuzuGameLogic::~RuzuDuzuGameLogic() {
    // A newer logic may have registered before the old one is destroyed; its entry must stay.
    if (running->logic == this) running->logic = nullptr;
}

RuzuDuzuGameLogic* RuzuDuzuGameLogic::instance() { return running->logic; }
PlayMode RuzuDuzuGameLogic::playMode() { return running->mode; }
void RuzuDuzuGameLogic::setPlayMode(PlayMode mode) { running->mode = mode; }

bool RuzuDuzuGameLogic::isOnLine() {
    const GameModeBaseDriver* driver = GameModeManager::getCurrentGameMode();
    return instance() && driver && driver->isOnLine();
}
// Without a main player nobody local has the turn, so online this is true. Offline both this and
// `controlInNetwork` are false.
bool RuzuDuzuGameLogic::controlFromNetwork() { return isOnLine() && !localPlayerHasTurn(); }
bool RuzuDuzuGameLogic::controlInNetwork() { return isOnLine() && localPlayerHasTurn(); }

void RuzuDuzuGameLogic::onStartTime(GameState& state, RuzuDuzuPlayer& player) { state.onStartTurn(player); }
void RuzuDuzuGameLogic::Deactivate() { running->logic = nullptr; }
