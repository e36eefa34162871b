/*
 * Fades a group of controls towards paleAlpha while a ball on the table is seen behind them, and
 * back to opaque afterwards. Each late frame onLate() asks coversBall(), which projects the balls
 * through the game camera and tests them against the control's rectangle.
 */
#include "game/table/shot/SeeThroughControl.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PoolBall.h"

namespace {
constexpr float fadeSpeed = 5;  // of the alpha, in a second
}

void SeeThroughControl::describe(TypeDescription<SeeThroughControl>& type) {
    type.name("SeeThroughControl")
        .base<Component>()
        .field("groups", &SeeThroughControl::groups, required)
        .field("solidWhile", &SeeThroughControl::solidWhile)
        .field("paleAlpha", &SeeThroughControl::paleAlpha);
}

void SeeThroughControl::onLate() {
    // An active solidWhile object keeps the control opaque and spares the test of the balls.
    const bool isPale = !(solidWhile && solidWhile->isActive()) && coversBall();
    // Unscaled time lets the fade go on when game time is slowed or stopped. From 1 to 0.3 takes
    // 0.7 / 5 = 0.14 seconds.
    for (const Ref<CanvasGroup>& group : groups)
        group->alpha = moveTowards(group->alpha, isPale ? paleAlpha : 1, fadeSpeed * gameClock().unscaledDeltaTime());
}

// Its middle, or its left or right edge.
bool SeeThroughControl::coversBall() const {
    const PoolCameraManager* const cameras = PoolCameraManager::instance();
    const Camera* const camera = cameras ? cameras->gameCamera() : nullptr;
    // Without a camera or a table nothing counts as covered, so the control turns opaque.
    if (!camera || !cameras->poolEngineManager()) return false;
    const RectTransform& place = rectOf(*this);
    const auto covers = [&](Vec3 point) {
        const Vec3 seen = camera->worldToScreen(point);
        // A point behind the camera can also land inside the rectangle when projected, so only
        // positive depth counts.
        return seen.z > 0 && contains(place, xy(seen), canvasCamera(object()));
    };
    return std::ranges::any_of(cameras->poolEngineManager()->poolBalls, [&](const Ref<PoolBall>& ball) {
        if (!ball || ball->inPocket()) return false;
        // The offset follows the camera's right, so the edges are those seen on the screen,
        // however the camera is turned.
        const Vec3 middle = ball->position(), side = camera->transform().right() * ball->radius;
        return covers(middle) || covers(middle + side) || covers(middle - side);
    });
}
