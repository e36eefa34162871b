// Moves the real camera on its object: it shows the virtual camera of highest priority and blends when that changes.
#pragma once
#include <functional>
#include <optional>

#include "engine/rig/RigCamera.h"

class Camera;

enum class RigStage { Frame, Late };  // in its per-frame callback, or after all ordinary late callbacks

struct Blend {
    float seconds = 0;  // 0 is a cut
};

class CameraRig : public Component {
public:
    static void describe(TypeDescription<CameraRig>& type);

    float blendTime = 1;  // in game time
    RigStage stage = RigStage::Late;

    bool isBlending() const;
    // It is shown, or the running blend leaves it.
    bool isLive(const RigCamera& camera) const;
    // Once more in this frame, after something was moved.
    void manualUpdate();

    // Asked at each change of camera; no answer means the usual blend. Lasts until the application ends.
    using BlendOverride = std::function<std::optional<Blend>(const RigCamera* from, const RigCamera* to)>;
    static BlendOverride& blendOverride();

protected:
    void onFrame() override;
    void onLate() override;
    void onDisabled() override;
    LateStage lateStage() const override { return LateStage::cameras; }

private:
    RigCamera* choose() const;
    void change(RigCamera* to);

    Ref<RigCamera> shown, left;
    bool hasShown = false;  // since it was enabled
    CameraState view;       // what the camera shows now
    CameraState start;      // of the running blend
    float blendLength = 0, blended = 0;
    int updatedFrame = -1;
};
