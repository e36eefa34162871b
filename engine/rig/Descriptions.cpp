// The described fields of the camera rig.
#include "engine/base/TypeDescription.h"
#include "engine/rig/CameraRig.h"
#include "engine/rig/PathCart.h"
#include "engine/rig/RigTypes.h"
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Transform.h"

// Gives the two stages the names by which the rig's `stage` field can be described.
static void describe(EnumDescription<RigStage>& type) {
    type.value("Frame", RigStage::Frame).value("Late", RigStage::Late);
}

// The setter does more than store: a rise in priority also puts the camera ahead of equals that
// were raised before it.
void RigCamera::describe(TypeDescription<RigCamera>& type) {
    type.name("RigCamera").base<Component>().property("priority", &RigCamera::priority, &RigCamera::setPriority);
}

// Has neither name nor base, unlike the components, and isn't registered below.
void CameraNoise::describe(TypeDescription<CameraNoise>& type) {
    type.field("amplitude", &CameraNoise::amplitude).field("frequency", &CameraNoise::frequency);
}

// Like the noise, a plain group of values without name or base.
void FollowOffset::describe(TypeDescription<FollowOffset>& type) {
    type.field("offset", &FollowOffset::offset)
        .field("damping", &FollowOffset::damping)
        .field("yawDamping", &FollowOffset::yawDamping);
}

// Priority isn't repeated here; it comes with the base RigCamera.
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

// Written directly, without setters: a new blendTime counts from the next change of camera, and a
// running blend keeps its length.
void CameraRig::describe(TypeDescription<CameraRig>& type) {
    type.name("CameraRig")
        .base<Component>()
        .field("blendTime", &CameraRig::blendTime)
        .field("stage", &CameraRig::stage);
}

// Path and position go through setters, while speed is written straight into its member.
void PathCart::describe(TypeDescription<PathCart>& type) {
    type.name("PathCart")
        .base<Component>()
        .property("path", &PathCart::path, &PathCart::setPath)
        .property("position", &PathCart::position, &PathCart::setPosition)
        .field("speed", &PathCart::speed);
}

// RigCamera is registered itself, besides being a base: its own update already shows the pose of
// its object.
void registerRigTypes() { registerTypes<RigCamera, VirtualCamera, CameraRig, PathCart>(); }
