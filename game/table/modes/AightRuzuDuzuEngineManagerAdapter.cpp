/*
 * Sets up a match of two players: rack, players and game manager. The base class puts the balls in
 * their scene places, shuffleRack deals those places out anew from the integer seed, and one
 * common step follows, so equal seeds give equal racks. During play it tells from the players and
 * the game state whether a computed shot should be altered, and highlights the balls that suit the
 * shooter.
 */
#include "game/table/modes/AightRuzuDuzuEngineManagerAdapter.h"

#include <algorithm>

#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/table/layouts/ArrayShuffler.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {

using Balls = std::vector<Ref<PoolBall>>;

void swapPosition(PoolBall& a, PoolBall& b) {
    const Vec3 place = a.position();
    a.setPosition(b.position());
    b.setPosition(place);
}

Balls select(const Balls& balls, const auto& isWanted) {
    Balls selected;
    std::ranges::copy_if(balls, std::back_inserter(selected), isWanted);
    return selected;
}

// Gives a solid and a stripe the places furthest from the tip, and returns the balls that moved.
Balls placeCornerBalls(const Balls& balls, Vec3 tip, int randNum) {
    Balls corners = balls;
    // Balls equally far from the tip, as in the two back corners, stay in list order; an unstable
    // sort could order them differently on another machine.
    std::ranges::stable_sort(corners, std::greater(),
                             [&](const Ref<PoolBall>& b) { return distance(b->position(), tip); });
    const Balls solids = select(balls, [](const Ref<PoolBall>& b) { return RuzuDuzuGameLogic::isSolidsBall(b->id); });
    const Balls stripes = select(balls, [](const Ref<PoolBall>& b) { return RuzuDuzuGameLogic::isStripesBall(b->id); });
    // The remainder of a negative number is negative, so the count is added and the remainder
    // taken again: -2 with 6 solids gives 4. The same index picks the stripe, so there should be
    // at least as many stripes as solids, and at least one solid.
    const auto chosen =
        static_cast<std::size_t>((randNum % std::ssize(solids) + std::ssize(solids)) % std::ssize(solids));
    const Balls moved{corners.at(0), corners.at(1), stripes.at(chosen), solids.at(chosen)};
    swapPosition(*moved[0], *moved[3]);
    swapPosition(*moved[1], *moved[2]);
    return moved;
}

}  // namespace

void AightRuzuDuzuEngineManagerAdapter::describe(TypeDescription<AightRuzuDuzuEngineManagerAdapter>& type) {
    type.name("AightRuzuDuzuEngineManagerAdapter")
        .base<SyncH2HPoolEngineManagerAdapter>()
        .field("ballsLayoutTemplate", &AightRuzuDuzuEngineManagerAdapter::ballsLayoutTemplate);
}

SyncH2HRuzuDuzuGameState* AightRuzuDuzuEngineManagerAdapter::gameState() const {
    return AightRuzuDuzuGameLogic::gameState().get();
}

Object* AightRuzuDuzuEngineManagerAdapter::setupBalls(Object& ballsLayout, bool allowInputDragging, bool) {
    Object* const container = PoolEngineManager::setupBalls(ballsLayout, allowInputDragging, false);
    // The shuffle sets positions but calls no syncSceneTransform; the loop below does so for every
    // ball once both changes are made.
    shuffleRack(poolBalls, integerSeed());
    const Vec3 step = PoolUtils::positionalVariance(seed);
    for (const Ref<PoolBall>& ball : poolBalls) {
        ball->setPosition(ball->position() + step);
        ball->syncSceneTransform();
    }
    return container;
}

void AightRuzuDuzuEngineManagerAdapter::shuffleRack(const Balls& poolBalls, int randNum) {
    const auto front = std::ranges::find_if(poolBalls, [](const auto& ball) { return ball->id == FRONT_BALL_ID; });
    if (front == poolBalls.end()) throw Exception("The rack has no ball at its tip");
    const Balls candidates = select(poolBalls, [](const Ref<PoolBall>& ball) {
        return !ball->isCueBall() && !RuzuDuzuGameLogic::isBlackBall(ball->id) && ball->id != FRONT_BALL_ID;
    });
    const Balls placed = placeCornerBalls(candidates, (*front)->position(), randNum);
    // The balls that placeCornerBalls moved are left out, or the shuffle would undo its choice.
    const Balls rest =
        select(candidates, [&](const Ref<PoolBall>& ball) { return std::ranges::find(placed, ball) == placed.end(); });
    std::vector<Vec3> places;
    // Places are read before the shuffled balls move; read in the last loop, some would already be
    // overwritten.
    for (const Ref<PoolBall>& ball : rest) places.push_back(ball->position());
    const Balls shuffled = ArrayShuffler<Ref<PoolBall>>(rest, randNum).shuffle();
    for (std::size_t i = 0; i < shuffled.size(); ++i) shuffled[i]->setPosition(places[i]);
}

void AightRuzuDuzuEngineManagerAdapter::setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) {
    const auto player = [](int id, const H2HUserInfo& info) {
        const auto made = std::make_shared<AightRuzuDuzuPlayer>(id);
        made->userId = info.userId;
        return made;
    };
    // The main player gets id 0 and the other id 1; the assignment replaces whatever players were
    // there.
    RuzuDuzuPlayer::players() = {player(0, mainPlayer), player(1, otherPlayer)};
}

std::shared_ptr<GameLayout> AightRuzuDuzuEngineManagerAdapter::setupBalls(const H2HAdapterConfig&) {
    PoolEngineManager::setupBalls(ballsLayoutTemplate, false, false);
    return nullptr;
}

std::shared_ptr<RuzuDuzuGameManager> AightRuzuDuzuEngineManagerAdapter::initGameManager(const H2HAdapterConfig&) {
    const auto manager = makeOwner<AightRuzuDuzuGameManager>();
    // The logic is in place before initialize runs. physicsManager is dereferenced there, so it
    // has to exist by now.
    manager->gameLogic = std::make_shared<AightRuzuDuzuGameLogic>();
    manager->initialize(*physicsManager, aiManager.get(), *this);
    return manager;
}

bool AightRuzuDuzuEngineManagerAdapter::shouldAlterAICalculatedShot(const RuzuDuzuPlayer& player) const {
    // The cast throws std::bad_cast for a player of another class; setupPlayers makes players of
    // the right one.
    return dynamic_cast<const AightRuzuDuzuPlayer&>(player).isBlack;
}

bool AightRuzuDuzuEngineManagerAdapter::shouldRestoreAnyBall() const { return gameState()->blackBallInPocket; }

void AightRuzuDuzuEngineManagerAdapter::highlightBalls(const Player& player) { highlightBalls(player, true); }
void AightRuzuDuzuEngineManagerAdapter::clearHighlightedBalls(const Player& player) { highlightBalls(player, false); }

void AightRuzuDuzuEngineManagerAdapter::highlightBalls(const Player& player, bool highlight) {
    const auto& shooter = dynamic_cast<const AightRuzuDuzuPlayer&>(*player);
    // Without an assigned type nothing changes, neither on nor off.
    if (!shooter.hasTypeAssigned()) return;
    // Sets every ball, not just the matching ones, so highlights left from before go out; with
    // highlight false all of them do.
    for (const Ref<PoolBall>& ball : poolBalls)
        ball->highlight(highlight && !ball->inPocket() && shooter.isHittingCorrectBall(ball->id));
}
