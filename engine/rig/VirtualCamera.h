// A camera with a lens of its own that can follow one thing and look at another.
#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/rig/RigCamera.h"

class Transform;

// A restless hand: sways by up to `amplitude` (in metres; one metre also turns it by ten degrees).
struct CameraNoise {
    float amplitude = 0;
    float frequency = 1;  // swings a second
    bool operator==(const CameraNoise&) const = default;
    static void describe(TypeDescription<CameraNoise>& type);
};

// Keeps the camera beside its target, as seen along the target's heading; up is always up. Damping is the time in which
// 99 % of a gap closes.
struct FollowOffset {
    Vec3 offset;
    Vec3 damping;  // to the side, up, along
    float yawDamping = 0;
    bool operator==(const FollowOffset&) const = default;
    static void describe(TypeDescription<FollowOffset>& type);
};

class VirtualCamera : public RigCamera {
public:
    static void describe(TypeDescription<VirtualCamera>& type);

    float fieldOfView = 60;  // vertical, in degrees
    float farClip = 1000;
    Ref<Transform> follow;  // it sits there, and its object with it
    Ref<Transform> lookAt;
    std::optional<FollowOffset> followOffset;
    bool copyTargetRotation = false;  // that of `follow`, whatever it looks at
    CameraNoise noise;
    // At each update; listeners may change what is shown.
    Event<CameraState&> onUpdated;

    // At once, without damping on the way.
    void forcePose(Vec3 position, Quat rotation);

protected:
    void update(CameraState& state, float deltaTime) override;
    void onEnabled() override;

private:
    Vec3 followPosition(float deltaTime);
    void addNoise(CameraState& state, float deltaTime);

    bool isSettled = false;  // the two below hold where it was at the last update
    Vec3 followed;
    float yaw = 0;
    float swing = 0;
};
