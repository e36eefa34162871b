/*
 * Sets up a table for one player and ties its pieces together. createLayout builds the balls and
 * marks those that burst, setupPlayer seats the player, and setupGameManager joins the rules with
 * the physics, the computer's aim and the shot controls. aimForPlayer borrows the computer's
 * calculation to turn the cue. The physics must exist by the time setupGameManager runs.
 */
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/shot/ShotController.h"

void SoloPoolEngineManagerAdapter::describe(TypeDescription<SoloPoolEngineManagerAdapter>& type) {
    type.name("SoloPoolEngineManagerAdapter").base<PoolEngineManager>();
}

Object* SoloPoolEngineManagerAdapter::createLayout(const std::shared_ptr<GameLayout>& gameLayout) {
    Object* const layout = PoolEngineManager::createLayout(gameLayout);
    for (const ChallengeBall* const role : layout->getComponentsInChildren<ChallengeBall>()) markRole(*role);
    return layout;
}

void SoloPoolEngineManagerAdapter::markRole(const ChallengeBall& role) {
    static constexpr const char* name = "RoleMark";
    Object* const look = role.getComponent<PoolBall>()->look.get();
    // The old ring is found by its name and goes at once, so marking the same ball again leaves
    // one ring at most.
    if (Object* const former = look->findChild(name)) destroyNow(former);
    const PoolEngineData& templates = *poolEngineResources;
    // A ball that is both dead and exploding gets the dead ball's ring, as that role is asked
    // first.
    if (role.isDeadBall() || role.isExplodingBall())
        instantiate(role.isDeadBall() ? templates.deadBallMark : templates.explodingBallMark, look)->name = name;
}

void SoloPoolEngineManagerAdapter::setupPlayer(const Player& player) {
    RuzuDuzuGameLogic::setPlayMode(PlayMode::Custom);
    // The whole list is replaced, so turn 0 can only mean this player.
    RuzuDuzuPlayer::players() = {player};
    RuzuDuzuPlayer::SetTurn(0);
    equipPlayers();
}

void SoloPoolEngineManagerAdapter::setupGameManager(std::shared_ptr<RuzuDuzuGameManager> manager,
                                                    std::shared_ptr<RuzuDuzuGameLogic> logic) {
    ruzuDuzuGameManager = std::move(manager);
    // The rules are in place before initialize runs.
    ruzuDuzuGameManager->gameLogic = std::move(logic);
    ruzuDuzuGameManager->initialize(*physicsManager, aiManager.get(), *this);
    ruzuDuzuGameManager->OnEnableControl.add(*this, [this](bool value) { shotController->OnEnableControl(value); });
    ruzuDuzuGameManager->OnGameComplete.add(*this, [this] {
        shotController->stopShot();
        shotController->disableShotControl();
    });
}

void SoloPoolEngineManagerAdapter::aimForPlayer(const Player& player) {
    aiManager->calculatePlayerShot(std::make_shared<CalcQuery>(player, true))
        .done(*this, [this, player](const CalculatedShot& aim) {
            // The player may shoot, or aim himself, before the cue has arrived.
            player->aimForTheShot(aim.shot, true).toPromise().fail<NonFatalException>(*this, [] {}).done();
        });
}
