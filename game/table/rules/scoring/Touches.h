// Which contacts of two balls are one touch: a slow ball that leans on another meets it many times within a moment.
#pragma once
#include <algorithm>
#include <map>
#include <utility>

#include "game/table/rules/scoring/ShotEvents.h"

// Of one shot.
class Touches {
public:
    // False for a contact that belongs to the touch before it.
    bool isNew(const PlayedBall& ball, const PlayedBall& hitBall) {
        const auto [last, isFirst] = lastContacts.try_emplace(std::minmax({ball.id(), hitBall.id()}));
        const Fix64 before = std::exchange(last->second, ball.contactTime);
        return isFirst || ball.contactTime - before > moment;
    }

private:
    static constexpr Fix64 moment{0.25};  // seconds

    std::map<std::pair<int, int>, Fix64> lastContacts;  // by the balls' ids
};
