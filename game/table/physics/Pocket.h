// Takes up the balls that fall into it: they roll along a path and drop out of sight.
#pragma once
#include <vector>

#include "engine/async/Routine.h"
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BallListener;
class PhysicsManager;

class Pocket : public Component {
public:
    static void describe(TypeDescription<Pocket>& type);
    static constexpr bool isSidePocket(int pocketId) { return pocketId == 1 || pocketId == 4; }
    static constexpr bool isCornerPocket(int pocketId) { return !isSidePocket(pocketId); }

    int id = 0;
    Ref<PhysicsManager> physicsManager;
    std::vector<Ref<Transform>> nodeLocators;  // the path of a ball from where it fell in

    void init();
    void OnBallHit(BallListener& ball);

private:
    Routine RollTheBall(Ref<BallListener> ball);

    EventToken listening;
};
