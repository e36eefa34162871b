// Shakes the cameras of the match. A shake holds for a moment, then dies away; of several at once the strongest counts.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

class VirtualCamera;

class Screenshaker : public Component {
public:
    static void describe(TypeDescription<Screenshaker>& type);
    void createShake(float amp);  // from 0 to 1
    float trauma() const { return shake; }

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    float intensity = 0.035f, intensityPower = 1.35f, frequency = 13;
    float decayTime = 1.4f, decayHoldTime = 0.15f;  // seconds
    std::vector<Ref<VirtualCamera>> camShakeChannels;
    float shake = 0, hold = 0;
};
