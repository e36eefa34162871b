/*
 * Prepares a 9-ball match and keeps its pockets and balls marked. The rack is shuffled, varied and
 * placed by setupBalls, and updateGameState then stores the layout's rules in the shared game
 * state. The pocket methods read those rules from there, so they have to be stored before
 * setupMiscEntities marks the dead pockets. During play the ball to hit first glows until the
 * shot, and the dead pockets are marked again after it.
 */
#include "game/table/modes/NineRuzuDuzuEngineManagerAdapter.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/layouts/ArrayShuffler.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/nineball/NineBallGameLogic.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameManager.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuPlayer.h"

void NineRuzuDuzuEngineManagerAdapter::describe(TypeDescription<NineRuzuDuzuEngineManagerAdapter>& type) {
    type.name("NineRuzuDuzuEngineManagerAdapter").base<SyncH2HPoolEngineManagerAdapter>();
}

SyncH2HRuzuDuzuGameState* NineRuzuDuzuEngineManagerAdapter::gameState() const {
    return NineBallGameLogic::gameState().get();
}

std::shared_ptr<GameLayout> NineRuzuDuzuEngineManagerAdapter::setupBalls(const H2HAdapterConfig& config) {
    if (!config.gameLayout) throw Exception("A game of 9-ball needs a layout");
    // A copy, because the configuration is const and the shuffle moves balls about in place.
    GameLayout rack = *config.gameLayout;
    // Shuffled before the layout is varied. Both steps take integerSeed, which updateGameState
    // also stores in the game state.
    shuffleRack(rack, integerSeed());
    const auto layout = std::make_shared<GameLayout>(
        PoolUtils::alterAndRandomizeLayout(std::move(rack), physicsManager->clothSpace(), integerSeed()));
    const auto nine = std::ranges::find(layout->mPoolBalls, 9, &GameLayout::MPoolBall::id);
    if (nine == layout->mPoolBalls.end()) throw Exception("The rack has no 9");
    // Read from the finished layout, so that it is the place where the 9 really starts and not the
    // one in the configuration.
    default9BallPosition = nine->position;
    PoolEngineManager::setupBalls(layout, false, false);
    return layout;
}

void NineRuzuDuzuEngineManagerAdapter::shuffleRack(GameLayout& layout, int seed) {
    // Pointers into the layout's own list, valid as long as no ball is added or removed there.
    std::vector<GameLayout::MPoolBall*> balls;
    std::vector<Vec3> places;
    for (GameLayout::MPoolBall& ball : layout.mPoolBalls) {
        // Balls with ids up to 2 and the 9 keep their places; the others trade places among
        // themselves.
        if (ball.id <= 2 || ball.id == 9) continue;
        balls.push_back(&ball);
        places.push_back(ball.position);
    }
    balls = ArrayShuffler<GameLayout::MPoolBall*>(balls, seed).shuffle();
    // Just the pointers were shuffled, while the places kept their order. If 3, 4, 5 lay at A, B,
    // C and the shuffle gives 5, 3, 4, then 5 goes to A, 3 to B and 4 to C.
    for (std::size_t i = 0; i < balls.size(); ++i) balls[i]->position = places[i];
}

void NineRuzuDuzuEngineManagerAdapter::setupPlayers(const H2HUserInfo& mainPlayer, const H2HUserInfo& otherPlayer) {
    const auto player = [](int id, const H2HUserInfo& info) {
        const auto made = std::make_shared<NineRuzuDuzuPlayer>(id);
        made->userId = info.userId;
        return made;
    };
    // Replaces the whole shared list; the ids 0 and 1 equal the positions in it.
    RuzuDuzuPlayer::players() = {player(0, mainPlayer), player(1, otherPlayer)};
}

std::shared_ptr<RuzuDuzuGameManager> NineRuzuDuzuEngineManagerAdapter::initGameManager(const H2HAdapterConfig&) {
    const auto manager = makeOwner<NineRuzuDuzuGameManager>();
    // The logic is set before initialize is called on the manager.
    manager->gameLogic = std::make_shared<NineBallGameLogic>();
    manager->initialize(*physicsManager, aiManager.get(), *this);
    return manager;
}

void NineRuzuDuzuEngineManagerAdapter::updateGameState(const H2HAdapterConfig& config, const GameLayout* layout) {
    SyncH2HPoolEngineManagerAdapter::updateGameState(config, layout);
    const auto state = NineBallGameLogic::gameState();
    state->layoutRules = layout->challengeMetaInfo;
    state->seed = integerSeed();
}

void NineRuzuDuzuEngineManagerAdapter::setupMiscEntities(const H2HAdapterConfig& config) {
    SyncH2HPoolEngineManagerAdapter::setupMiscEntities(config);
    highLightDeadPockets();
}

void NineRuzuDuzuEngineManagerAdapter::onEndShot(const Player&) { highLightDeadPockets(); }

// ---- pockets that don't count on this table ----

bool NineRuzuDuzuEngineManagerAdapter::hasDeadPockets() const {
    const auto& rules = NineBallGameLogic::gameState()->layoutRules;
    // The same conditions under which markClosedPockets marks anything; the two have to be changed
    // together.
    return rules && rules->usePocketRule && rules->validPocketIds && !rules->validPocketIds->empty();
}

void NineRuzuDuzuEngineManagerAdapter::highLightDeadPockets() {
    if (const auto& rules = NineBallGameLogic::gameState()->layoutRules) markClosedPockets(*rules);
}

void NineRuzuDuzuEngineManagerAdapter::turnOffPocketTextAnimation(const Player& player) {
    // On a table with dead pockets the base version isn't run: the texts are disabled, but no
    // highLight call is made here.
    if (!hasDeadPockets()) return PoolEngineManager::turnOffPocketTextAnimation(player);
    for (const Ref<PocketTextController>& text : pocketTexts) text->enableTextController(false);
}

// ---- the ball to hit first ----

void NineRuzuDuzuEngineManagerAdapter::highlightBalls(const Player&) {
    highlight(NineBallGameLogic::gameState()->nextLegalBallToHit());
}
// Assumes that no ball has the id -1, so all of them go dark.
void NineRuzuDuzuEngineManagerAdapter::clearHighlightedBalls(const Player&) { highlight(-1); }

void NineRuzuDuzuEngineManagerAdapter::highlight(int ballId) {
    // Goes through all balls, so the one lit before goes dark without having to be remembered. A
    // potted ball stays dark even if its id is asked for.
    for (const Ref<PoolBall>& ball : poolBalls) ball->highlight(ball->id == ballId && !ball->inPocket());
}
