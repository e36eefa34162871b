/*
 * Picks out the balls of a layout by role or state and writes saved mechanical states back to
 * them.
 */
#include "game/table/rules/scoring/BallRoles.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/PoolBall.h"

std::vector<Ref<PoolBall>> ballsInOrder(const std::vector<Ref<PoolBall>>& balls, ChallengeBall::BallType type) {
    std::vector<Ref<PoolBall>> result;
    // A ball without a role is dropped here, so the sort below can read `targetOrder` of each ball
    // left.
    std::ranges::copy_if(balls, std::back_inserter(result), [&](const Ref<PoolBall>& ball) {
        return ball->challengeBall() && ball->challengeBall()->isOfType(type);
    });
    // Orders 2, 1, 2 come out as 1, 2, 2, the two equal balls still in list order.
    std::ranges::stable_sort(result, {}, [](const Ref<PoolBall>& ball) { return ball->challengeBall()->targetOrder; });
    return result;
}

PoolBall* firstOnTable(const std::vector<Ref<PoolBall>>& balls) {
    // Null entries are passed over; an empty list, or one with every ball down, gives null.
    const auto ball = std::ranges::find_if(balls, [](const Ref<PoolBall>& one) { return one && !one->inPocket(); });
    return ball == balls.end() ? nullptr : ball->get();
}

bool areRacked(const std::vector<Ref<PoolBall>>& balls) {
    std::vector<Vec3> places;
    for (const Ref<PoolBall>& ball : balls) places.push_back(ball->position());
    return PoolUtils::areBallsArrangedInRackedGroup(places);
}

void restoreBalls(const std::vector<Ref<PoolBall>>& balls, const std::vector<BallMechanicalData>& saved) {
    if (balls.size() != saved.size())
        logAssertion("There are " + std::to_string(balls.size()) + " balls, but " + std::to_string(saved.size()) +
                     " were saved");
    // States are matched by index, not by id, so both lists must have the same order. With 3 balls
    // and 2 states the third ball stays as it is.
    for (std::size_t i = 0; i < std::min(balls.size(), saved.size()); ++i) balls[i]->setMechanicalData(saved[i]);
}
