#include "game/table/layouts/ChallengeBall.h"

void ChallengeBall::load(const SerializableData& data) {
    ballType = data.ballType;
    targetOrder = data.targetOrder;
}
