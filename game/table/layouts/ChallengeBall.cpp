/*
 * Ties the ball types and the two fields to their described names, once for the component and once
 * for its plain `SerializableData`, whose values `load` copies into the component.
 */
#include "game/table/layouts/ChallengeBall.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<ChallengeBall::BallType>& type) {
    using enum ChallengeBall::BallType;
    type.value("TargetBall", TargetBall)
        .value("NonTargetBall", NonTargetBall)
        .value("ObstacleBall", ObstacleBall)
        .value("NothingBall", NothingBall)
        .value("DeadBall", DeadBall)
        .value("ExplodingBall", ExplodingBall);
}

void ChallengeBall::SerializableData::describe(TypeDescription<SerializableData>& type) {
    type.field("ballType", &SerializableData::ballType).field("targetOrder", &SerializableData::targetOrder);
}

void ChallengeBall::describe(TypeDescription<ChallengeBall>& type) {
    type.name("ChallengeBall")
        .base<Component>()
        .field("ballType", &ChallengeBall::ballType)
        .field("targetOrder", &ChallengeBall::targetOrder);
}

// Data left at its defaults brings order 0, whereas a component that was never loaded holds 1.
void ChallengeBall::load(const SerializableData& data) {
    ballType = data.ballType;
    targetOrder = data.targetOrder;
}
