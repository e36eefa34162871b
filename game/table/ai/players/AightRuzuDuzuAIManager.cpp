/*
 * Fits the shared search for two-player games to 8-ball. It answers the base's questions about
 * which balls may be hit, how many of his group a player has sunk and which pots to try first. The
 * rules and the state are asked at each call, so the answers follow the table as balls go down.
 */
#include "game/table/ai/players/AightRuzuDuzuAIManager.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

using Logic = AightRuzuDuzuGameLogic;

void AightRuzuDuzuAIManager::describe(TypeDescription<AightRuzuDuzuAIManager>& type) {
    type.name("AightRuzuDuzuAIManager").base<SyncH2HAIManager>();
}

bool AightRuzuDuzuAIManager::cannotTarget(const PoolBall& ball, bool, bool) const {
    const auto& shooter = dynamic_cast<const AightRuzuDuzuPlayer&>(*RuzuDuzuPlayer::currentPlayer());
    return !Logic::canTarget(ball.id, shooter, *Logic::gameState());
}

ShotPtr AightRuzuDuzuAIManager::getDefaultAimShot(const AICalcContext& context, bool) const {
    return SyncH2HAIManager::getDefaultAimShot(context, !context.breakShot);
}

bool AightRuzuDuzuAIManager::isInTutorial() const { return Logic::gameState()->isInTutorial; }

int AightRuzuDuzuAIManager::numBallsSunk(const RuzuDuzuPlayer& player) const {
    return dynamic_cast<const AightRuzuDuzuPlayer&>(player).numBallsSunkInOwnGroup();
}

H2HAIManager::Shots AightRuzuDuzuAIManager::getPriorityShots(const ShotContext& shotContext,
                                                             Shots shotsToVerify) const {
    const auto [solids, stripes] = Logic::gameState()->getPocketedBallsInfo();
    // The order stays as it came once the groups are given out, or while equally many of both are
    // down.
    if (Logic::gameState()->playersHasBallType || solids == stripes) return shotsToVerify;
    // With 3 solids and 1 stripe down, 1 < 3 picks the solids.
    const auto isPreferred = stripes < solids ? Logic::isSolidsBall : Logic::isStripesBall;
    Shots preferred = shotContext.possibleShots;
    std::erase_if(preferred, [&](const ShotPtr& shot) { return !isPreferred(shot->targetBall->id); });

    // Taken from the whole list of possible shots, so pots that the usual limits had cut can come
    // back in. The lookup by pointer keeps a shot from being tried twice.
    Shots shots = easiestShots(preferred, ShotType::Straight);
    for (const Shots& more : {easiestShots(preferred, ShotType::Combo), shotsToVerify})
        for (const ShotPtr& shot : more)
            if (!std::ranges::count(shots, shot)) shots.push_back(shot);
    return shots;
}
