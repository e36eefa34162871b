// Rings on the cloth around a point: a target for the cue ball.
#pragma once
#include <optional>
#include <vector>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class TargetRingController : public Component {
public:
    static void describe(TypeDescription<TargetRingController>& type);

    Vec3 position() const;
    void setPosition(Vec3 position);
    // The innermost ring that holds the point; none outside.
    std::optional<int> getRingIndex(Vec3 point) const;
    void animateOn(bool allowSfx);
    void animateOff(bool playSfx);

private:
    std::vector<float> radii{0.24f};  // from the innermost out
};
