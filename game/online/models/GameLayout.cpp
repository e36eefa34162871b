/*
 * Binds the balls and target rings of a table layout to their field names, with position and
 * rotation described once in a shared base, and counts the target balls.
 */
#include "game/online/models/GameLayout.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

void GameLayout::LayOutData::describe(TypeDescription<LayOutData>& type) {
    type.field("position", &LayOutData::position).field("rotation", &LayOutData::rotation);
}

void GameLayout::MPoolBall::describe(TypeDescription<MPoolBall>& type) {
    type.base<LayOutData>().field("id", &MPoolBall::id).field("challengeBallConfig", &MPoolBall::challengeBallConfig);
}

void GameLayout::MTargetRing::describe(TypeDescription<MTargetRing>& type) { type.base<LayOutData>(); }

void GameLayout::describe(TypeDescription<GameLayout>& type) {
    type.name("GameLayout")
        .field("mPoolBalls", &GameLayout::mPoolBalls)
        .field("mTargetRings", &GameLayout::mTargetRings)
        .field("challengeMetaInfo", &GameLayout::challengeMetaInfo);
}

int GameLayout::targetBallCount() const {
    return static_cast<int>(std::ranges::count_if(mPoolBalls, [](const MPoolBall& ball) {
        // A ball may have no challengeBallConfig; testing it first avoids a null dereference and
        // leaves such a ball out of the count.
        return ball.challengeBallConfig && ball.challengeBallConfig->ballType == ChallengeBall::BallType::TargetBall;
    }));
}
