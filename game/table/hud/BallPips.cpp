/*
 * Keeps two HUD displays of balls in step with the game: a pip that announces changes between
 * shown and hidden through events, and a rack that gains a small model for a sunk ball. The rack's
 * list of ids and its child objects grow together in onBallSunk and are emptied together in init.
 */
#include "game/table/hud/BallPips.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Sprite.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

// ---- BallPipController ----

void BallPipController::describe(TypeDescription<BallPipController>& type) {
    type.name("BallPipController")
        .base<Component>()
        .field("ballImage", &BallPipController::ballImage, required)
        .field("onShowPip", &BallPipController::onShowPip)
        .field("onShowPipInstant", &BallPipController::onShowPipInstant)
        .field("onHidePip", &BallPipController::onHidePip)
        .operation("Show", &BallPipController::Show)
        .operation("ShowInstant", &BallPipController::ShowInstant)
        .operation("Hide", &BallPipController::Hide);
}

void BallPipController::setActive(bool shows, bool instant) {
    object().setActive(true);
    // Repeating the present state raises no event. A new pip counts as hidden, so a first Hide is
    // silent.
    if (std::exchange(isShown, shows) == shows) return;
    (!shows ? onHidePip : instant ? onShowPipInstant : onShowPip).raise();
}

void BallPipController::setBallSprite(std::shared_ptr<Sprite> sprite) { ballImage->setSprite(std::move(sprite)); }

std::shared_ptr<Sprite> BallPipController::spriteOfBall(int id) {
    return resources().load<Sprite>("art/balls/" + std::to_string(id));
}

// ---- BallReturnController ----

void BallReturnController::describe(TypeDescription<BallReturnController>& type) {
    type.name("BallReturnController")
        .base<Component>()
        .field("rack", &BallReturnController::rack, required)
        .field("ballSize", &BallReturnController::ballSize)
        .field("longestRow", &BallReturnController::longestRow);
}

void BallReturnController::init(const std::vector<int>& pocketedBallIds) {
    sunkBallIds.clear();
    while (rack->childCount() > 0) destroyNow(rack->child(0));
    rack->setActive(false);
    updatePocketedBallIds(pocketedBallIds);
}

void BallReturnController::updatePocketedBallIds(const std::vector<int>& pocketedBallIds) {
    for (const int id : pocketedBallIds) onBallSunk(id);
}

void BallReturnController::onBallSunk(int ballId) {
    // Ids outside 1 to 15 and those already in the rack are dropped, so updatePocketedBallIds can
    // be given the full list again and again.
    if (ballId < 1 || ballId > NUM_BALL_VISUALS || std::ranges::count(sunkBallIds, ballId) > 0) return;
    sunkBallIds.push_back(ballId);
    rack->setActive(true);
    // The number has two digits: ball 3 ends in "_03".
    const std::string path =
        formatText("Prefabs/PoolAssets/BallSets/DefaultSet/Simple/ui_pool_ball_simple_DefaultSet_{0:00}", ballId);
    Transform& ball = instantiate(resources().load<Template>(path), rack.get())->transform();
    // The ball pops up from nothing by its scale, while fitBalls sets its size, so the two don't
    // disturb each other.
    ball.setLocalScale(Vec3());
    tweenScale(ball, 1, 0.25f, {.ease = Ease::OutBack});
    fitBalls();
}

void BallReturnController::fitBalls() {
    // With the default sizes, 10 balls stay at 56, 12 shrink to 50 and 15 to 40. The caller has
    // just added a ball, so the count isn't zero.
    const float size = std::min(ballSize, longestRow / static_cast<float>(rack->childCount()));
    for (int i = 0; i < rack->childCount(); ++i)
        rack->child(i)->getComponent<RectTransform>()->setSizeDelta({size, size});
}
