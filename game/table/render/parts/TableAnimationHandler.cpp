/*
 * Links the physics of a match to the animations of the loaded table. Each frame it tries to
 * subscribe to the pocket event until that succeeds; from then on a pocketed ball is sorted by
 * whose it is, reported to the room and, if it is the player's own, answered by the parts at that
 * pocket. A debug loop can play all animations again and again through the same runAnimation.
 */
#include "game/table/render/parts/TableAnimationHandler.h"

#include "engine/async/Clock.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/parts/ITableComponent.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {

constexpr int cueBall = 0, blackBall = 8;
constexpr float debugPeriod = 5;

// False outside the player's turn. In games other than eight-ball any ball counts; in eight-ball,
// any but the black one until the types are assigned, and then those of the player's type.
bool isPlayersOwnPot(int ballId) {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    if (!player || !player->myTurn) return false;
    const auto* const eightBallPlayer = dynamic_cast<const AightRuzuDuzuPlayer*>(player.get());
    if (!eightBallPlayer) return true;
    if (!eightBallPlayer->hasTypeAssigned()) return ballId != blackBall;
    return eightBallPlayer->hasSameBallType(ballId);
}

}  // namespace

void TableAnimationHandler::describe(TypeDescription<TableAnimationHandler>& type) {
    type.name("TableAnimationHandler")
        .base<Component>()
        .field("loader", &TableAnimationHandler::loader, required)
        .operation("toggleAnimationDebugLooping", &TableAnimationHandler::toggleAnimationDebugLooping);
}

void TableAnimationHandler::runAnimation(const TableAnimationSelection& selection) {
    if (!loader || !loader->tableIsLoaded()) return;
    for (const TableComponentHandle& handle : loader->getComponentHandles())
        if (handle.isValid() && handle.component->shouldAnimationRun(selection))
            handle.component->runAnimation(selection, true);
}

void TableAnimationHandler::onFrame() {
    // The game may not exist yet on the first frames. The flag is set only after subscribing, so
    // the listener is added just once.
    if (!areEventsSubscribed) subscribeToPockets();
    // The timer runs only while looping is on. It starts at 0, so the first frame with time passed
    // plays at once, and later ones follow after debugPeriod.
    if (!animationDebugLooping || (tilDebugAnim -= gameClock().deltaTime()) >= 0) return;
    tilDebugAnim = debugPeriod;
    runAnimation({});
}

void TableAnimationHandler::subscribeToPockets() {
    const RuzuDuzuGameManager* const game = RuzuDuzuGameManager::instance();
    if (!game || !game->physicsManager) return;
    game->physicsManager->OnBallHitPocket.add(
        *this, [this](BallListener& ball, PocketListener& pocket) { onBallEnterPocket(ball, pocket.id); });
    areEventsSubscribed = true;
}

void TableAnimationHandler::onBallEnterPocket(BallListener& ball, int pocketId) {
    using enum BallEnterPocketEventType;
    if (ball.object().layer == GameLayers::Hidden_Ball_Layer_Num) return;
    // The cue ball is sorted out first, so isPlayersOwnPot never sees it. On the player's turn
    // with no types assigned, ball 3 is a PlayerBall and ball 8 an OpponentBall.
    const auto kind = ball.id() == cueBall ? CueBall : isPlayersOwnPot(ball.id()) ? PlayerBall : OpponentBall;
    if (IEnvironmentController* const room = loader->environmentController()) room->ballEnteredPocket(&ball, kind);
    if (kind == PlayerBall) runAnimation({TableAnimationSelectionType::Pocket, pocketId});
}
