// The streak behind a moving ball: the way of its last moments, drawn by the line beside it. It starts anew whenever
// its object is switched on.
#pragma once
#include <deque>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class BallTrail : public Component {
public:
    static void describe(TypeDescription<BallTrail>& type);

protected:
    void onEnabled() override { way.clear(); }
    void onLate() override;
    LateStage lateStage() const override { return LateStage::last; }

private:
    struct Place {
        double time;
        Vec3 position;
    };
    float seconds = 0.15f;
    std::deque<Place> way;  // the latest first
};
