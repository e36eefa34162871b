/*
 * Shakes the cameras of all camera sequences through their noise, led by one shared strength. The
 * first frame collects the cameras and gives them their frequency; createShake raises the
 * strength, and onFrame holds it, lets it fall and writes the amplitude.
 */
#include "game/table/effects/Screenshaker.h"

#include <algorithm>
#include <cmath>

#include "engine/async/Clock.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraSequence.h"

void Screenshaker::describe(TypeDescription<Screenshaker>& type) {
    type.name("Screenshaker")
        .base<Component>()
        .field("intensity", &Screenshaker::intensity)
        .field("intensityPower", &Screenshaker::intensityPower)
        .field("frequency", &Screenshaker::frequency)
        .field("decayTime", &Screenshaker::decayTime)
        .field("decayHoldTime", &Screenshaker::decayHoldTime);
}

void Screenshaker::onFirstFrame() {
    if (!PoolCameraManager::instance()) return;
    for (const auto& sequence : PoolCameraManager::instance()->getAllCamSequences())
        if (VirtualCamera* const camera = sequence ? sequence->vCam() : nullptr) {
            camera->noise = {0, frequency};
            camShakeChannels.emplace_back(camera);
        }
}

// Takes the larger value and never adds up: 0.3 on top of a remaining 0.5 leaves 0.5, but the hold
// is renewed.
void Screenshaker::createShake(float amp) {
    shake = std::max(shake, amp);
    hold = std::max(hold, decayHoldTime);
}

void Screenshaker::onFrame() {
    const float seconds = gameClock().deltaTime();
    if (hold > 0)
        hold -= seconds;
    else
        shake = std::max(0.f, shake - seconds / decayTime);
    // The power makes weak shakes weaker still: with the defaults, a strength of 0.5 gives about
    // 0.0137, not 0.0175. At 0 a plain 0 is written, which brings the cameras to rest.
    const float amplitude = shake > 0 ? intensity * std::pow(shake, intensityPower) : 0;
    for (const auto& camera : camShakeChannels)
        if (camera) camera->noise.amplitude = amplitude;
}
