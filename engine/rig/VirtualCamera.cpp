/*
 * Moves a camera's object after its targets and works out the picture it would show. Each `update`
 * places the object, then turns it, lets the base fill in the state, sets the lens, adds the sway
 * and lets listeners have the last word. The damped following keeps `followed` and `yaw` from one
 * update to the next; `isSettled` tells whether they can be relied on.
 */
#include "engine/rig/VirtualCamera.h"

#include <cmath>
#include <utility>

#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

// The part of a gap that closes in this time.
float closing(float deltaTime, float damping) { return damping <= 0 ? 1 : 1 - std::pow(0.01f, deltaTime / damping); }

// Smooth and never the same twice, from -1 to 1.
float noiseAt(float time, int channel) {
    // A hash, not a random number: the same knot and channel give the same value again, so
    // neighbouring stretches of the curve meet.
    const auto knot = [channel](int i) {
        std::uint32_t bits =
            static_cast<std::uint32_t>(i) * 0x9e3779b9u + static_cast<std::uint32_t>(channel) * 0x85ebca6bu;
        bits = (bits ^ (bits >> 15)) * 0x2c1b3c6du;
        bits = (bits ^ (bits >> 12)) * 0x297a2d39u;
        // The upper 24 bits, divided by 2^23, run from 0 to just under 2.
        return static_cast<float>(bits >> 8) / 8388608.f - 1;
    };
    const int before = floorToInt(time);
    return smoothStep(knot(before), knot(before + 1), time - static_cast<float>(before));
}

}  // namespace

void CameraNoise::describe(TypeDescription<CameraNoise>& type) {
    type.field("amplitude", &CameraNoise::amplitude).field("frequency", &CameraNoise::frequency);
}

void FollowOffset::describe(TypeDescription<FollowOffset>& type) {
    type.field("offset", &FollowOffset::offset)
        .field("damping", &FollowOffset::damping)
        .field("yawDamping", &FollowOffset::yawDamping);
}

void VirtualCamera::describe(TypeDescription<VirtualCamera>& type) {
    type.name("VirtualCamera")
        .base<RigCamera>()
        .field("fieldOfView", &VirtualCamera::fieldOfView)
        .field("farClip", &VirtualCamera::farClip)
        .field("follow", &VirtualCamera::follow)
        .field("lookAt", &VirtualCamera::lookAt)
        .field("followOffset", &VirtualCamera::followOffset)
        .field("copyTargetRotation", &VirtualCamera::copyTargetRotation)
        .field("noise", &VirtualCamera::noise);
}

void VirtualCamera::onEnabled() {
    RigCamera::onEnabled();
    // Makes the next damped update jump to the target instead of gliding there from an old place.
    isSettled = false;
}

void VirtualCamera::forcePose(Vec3 position, Quat rotation) {
    transform().setPosition(position);
    transform().setRotation(rotation);
    isSettled = follow && followOffset;
    if (!isSettled) return;
    yaw = follow->eulerAngles().y;
    // Solves the last line of `followPosition` backwards, so that damping starts out from the
    // forced position.
    followed = position - angleAxis(yaw, Vec3::up()) * followOffset->offset;
}

void VirtualCamera::update(CameraState& state, float deltaTime) {
    Transform& place = transform();
    // The position comes first, as the direction to `lookAt` is measured from it.
    if (follow) place.setPosition(followOffset ? followPosition(deltaTime) : follow->position());
    if (follow && copyTargetRotation) {
        place.setRotation(follow->rotation());
    } else if (lookAt) {
        const Vec3 direction = lookAt->position() - place.position();
        if (normalize(direction) != Vec3()) place.setRotation(lookRotation(direction));  // it may sit on its target
    }
    RigCamera::update(state, deltaTime);
    state.fieldOfView = fieldOfView;
    state.farClip = farClip;
    // The sway changes the state only, not the object, so it can't add up from update to update.
    addNoise(state, deltaTime);
    onUpdated.raise(state);
}

Vec3 VirtualCamera::followPosition(float deltaTime) {
    const Vec3 target = follow->position(), ahead = follow->forward();
    const bool hasHeading = std::fabs(ahead.x) + std::fabs(ahead.z) > 1e-4f;
    // A target that faces straight up or down has no heading, so the last yaw stays. Facing along
    // +x gives 90 degrees.
    const float heading = hasHeading ? std::atan2(ahead.x, ahead.z) * radiansToDegrees : yaw;
    if (!std::exchange(isSettled, true)) {
        followed = target;
        yaw = heading;
    }
    // With a damping of 2, one second closes 1 - 0.01^0.5 = 90 % of the gap; two steps of half a
    // second come to the same.
    yaw = lerpAngle(yaw, heading, closing(deltaTime, followOffset->yawDamping));
    const Quat turn = angleAxis(yaw, Vec3::up());
    // Turned into the heading's own axes, so that each has its damping; `turn` brings back what is
    // left.
    const Vec3 gap = inverse(turn) * (target - followed), damping = followOffset->damping;
    const Vec3 left{gap.x * (1 - closing(deltaTime, damping.x)), gap.y * (1 - closing(deltaTime, damping.y)),
                    gap.z * (1 - closing(deltaTime, damping.z))};
    followed = target - turn * left;
    return followed + turn * followOffset->offset;
}

void VirtualCamera::addNoise(CameraState& state, float deltaTime) {
    // Runs on even without amplitude. Starting over at 10000 keeps the float from growing until
    // its steps turn coarse.
    swing = repeat(swing + deltaTime * noise.frequency, 10000);
    if (noise.amplitude == 0) return;
    constexpr float degreesPerMetre = 10;
    const Vec3 way{noiseAt(swing, 0), noiseAt(swing, 1), noiseAt(swing, 2)};
    const Vec3 turn{noiseAt(swing, 3), noiseAt(swing, 4), noiseAt(swing, 5)};
    // Before the rotation changes, since the shift goes along the axes of the view without sway.
    state.position += state.rotation * way * noise.amplitude;
    state.rotation = state.rotation * euler(turn * (noise.amplitude * degreesPerMetre));
}
