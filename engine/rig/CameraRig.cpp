/*
 * Chooses one of the active rig cameras and writes its pose and lens to the Camera on the rig's
 * own object. The callback that `stage` names leads to manualUpdate, which chooses, starts a blend
 * if the choice changed, updates the active cameras and mixes the shown one's state with `start`.
 * The cameras enter and leave a common list by constructor and destructor. `view` carries the last
 * picture from one update to the next, so a new blend can begin there.
 */
#include "engine/rig/CameraRig.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/async/Clock.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/rig/RigCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

static void describe(EnumDescription<RigStage>& type) {
    type.value("Frame", RigStage::Frame).value("Late", RigStage::Late);
}

// Goes through setPriority, so that a higher value set by name also raises the camera.
void RigCamera::describe(TypeDescription<RigCamera>& type) {
    type.name("RigCamera").base<Component>().property("priority", &RigCamera::priority, &RigCamera::setPriority);
}

// Plain fields will do: blendTime is read at each change of camera and stage at each callback.
void CameraRig::describe(TypeDescription<CameraRig>& type) {
    type.name("CameraRig")
        .base<Component>()
        .field("blendTime", &CameraRig::blendTime)
        .field("stage", &CameraRig::stage);
}

// ---- the cameras to choose from ----

std::vector<RigCamera*>& RigCamera::all() {
    static std::vector<RigCamera*> cameras;  // templates hold some too
    return cameras;
}

RigCamera::RigCamera() { all().push_back(this); }
RigCamera::~RigCamera() { std::erase(all(), this); }

// A later call gets a higher number, which settles ties of priority in choose().
void RigCamera::raise() {
    static unsigned long count = 0;
    raised = ++count;
}

void RigCamera::setPriority(int priority) {
    // Only a rise counts; the same or a lower priority leaves the order among equals alone.
    if (priority > rank) raise();
    rank = priority;
}

// Sets the pose alone; the lens stays as the caller filled it in.
void RigCamera::update(CameraState& state, float /*deltaTime*/) {
    state.position = transform().position();
    state.rotation = transform().rotation();
}

// ---- blends ----

namespace {

// `view` comes in as the goal and leaves as the mix.
void blendStraight(const CameraState& start, CameraState& view, float share) {
    view.position = lerp(start.position, view.position, share);
    view.rotation = slerp(start.rotation, view.rotation, share);
}

struct Turn {
    float heading, pitch;
    explicit Turn(Quat rotation) {
        const Vec3 ahead = rotation * Vec3::forward(), up = rotation * Vec3::up();
        // Near the vertical `ahead` has hardly any level part, but `up` has. With ahead (0, -1, 0)
        // and up (0, 0, 1) this is (0, -1, 1), so heading 0.
        const Vec3 along = ahead.y < 0 ? ahead + up : ahead - up;  // also tells the heading of who looks straight down
        heading = std::atan2(along.x, along.z) * radiansToDegrees;
        // Rounding can carry the value just past 1, where asin gives no number. Looking down is
        // positive: ahead.y of -0.5 is 30 degrees.
        pitch = std::asin(std::clamp(-ahead.y, -1.f, 1.f)) * radiansToDegrees;
    }
};

// The camera goes round what it looks at, not over it.
void blendRound(const CameraState& start, CameraState& view, float share) {
    // Both centers must be set. The turns and the distance are taken first, because the lines
    // after them overwrite `view`. Roll is not kept: the last angle is 0.
    const Turn from(start.rotation), to(view.rotation);
    const float way = lerp(distance(start.position, *start.center), distance(view.position, *view.center), share);
    view.center = lerp(*start.center, *view.center, share);
    view.rotation = euler(lerp(from.pitch, to.pitch, share), lerpAngle(from.heading, to.heading, share), 0);
    view.position = *view.center - view.rotation * Vec3::forward() * way;
}

}  // namespace

// ---- the rig ----

CameraRig::BlendOverride& CameraRig::blendOverride() {
    static PerRun<BlendOverride> asked;
    return *asked;
}

// A length of 0 is not a blend, which makes it a cut.
bool CameraRig::isBlending() const { return blended < blendLength; }

bool CameraRig::isLive(const RigCamera& camera) const { return shown == &camera || (isBlending() && left == &camera); }

void CameraRig::onFrame() {
    if (stage == RigStage::Frame) manualUpdate();
}
void CameraRig::onLate() {
    if (stage == RigStage::Late) manualUpdate();
}

// With hasShown cleared, the first camera after enabling is cut to, not blended to.
void CameraRig::onDisabled() {
    shown = left = nullptr;
    hasShown = false;
    blendLength = 0;
}

RigCamera* CameraRig::choose() const {
    // Priority first, then the shown camera, then the one raised last. If the shown one has 10,
    // another at 10 doesn't replace it, but one at 11 does.
    const auto isBetter = [this](const RigCamera* a, const RigCamera* b) {
        if (a->priority() != b->priority()) return a->priority() > b->priority();
        if (shown == a || shown == b) return shown == a;
        return a->raised > b->raised;
    };
    RigCamera* best = nullptr;
    for (RigCamera* const camera : RigCamera::all())
        if (camera->isActiveAndEnabled() && (!best || isBetter(camera, best))) best = camera;
    return best;
}

void CameraRig::change(RigCamera* to) {
    left = shown;
    shown = to;
    // `view` and hasShown stay, so the next camera blends from the last picture.
    if (!to) return;
    blended = blendLength = 0;
    if (!std::exchange(hasShown, true)) return;
    const std::optional<Blend> asked = blendOverride() ? blendOverride()(left.get(), to) : std::nullopt;
    blendLength = asked ? asked->seconds : blendTime;
    // In the middle of a blend `view` holds the mix, so the new blend goes on from there without a
    // jump.
    start = view;
}

void CameraRig::manualUpdate() {
    Camera* const camera = getComponent<Camera>();
    if (!camera || !isActiveAndEnabled()) return;
    // Further updates in the same frame get a time of 0, so blends don't run faster for them.
    const bool isFirst = std::exchange(updatedFrame, gameClock().frameCount()) != gameClock().frameCount();
    const float deltaTime = isFirst ? gameClock().deltaTime() : 0;

    if (RigCamera* const best = choose(); shown != best)
        change(best);
    else
        blended += deltaTime;

    const CameraState lens{{}, {}, camera->fieldOfView, camera->farClip};
    // Walks a copy, since a camera created during an update would grow the list under the loop.
    for (RigCamera* const other : std::vector(RigCamera::all())) {
        if (!other->isActiveAndEnabled()) continue;
        CameraState state = lens;
        // Active cameras that aren't shown are updated as well, but their state is dropped.
        other->update(state, deltaTime);
        if (shown == other) view = state;
    }
    if (!shown) return;
    if (isBlending()) {
        // While blending the length is above 0, so the division holds.
        const float share = smoothStep(0, 1, blended / blendLength);
        if (start.center && view.center)
            blendRound(start, view, share);
        else
            blendStraight(start, view, share);
        view.fieldOfView = lerp(start.fieldOfView, view.fieldOfView, share);
        view.farClip = std::max(start.farClip, view.farClip);  // nothing vanishes on the way
    }
    camera->transform().setPosition(view.position);
    camera->transform().setRotation(view.rotation);
    camera->fieldOfView = view.fieldOfView;
    camera->farClip = view.farClip;
}
