// A view that may be shown: the enabled, active one of highest priority gets the real camera. It looks from where its
// object is.
#pragma once
#include <optional>
#include <vector>

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

// What the real camera shows.
struct CameraState {
    Vec3 position;
    Quat rotation;
    float fieldOfView = 60;
    float farClip = 1000;
    bool ignoreLookAtInBlends = true;  // kept only: blends never follow what a camera looks at
    std::optional<Vec3> center = {};   // lies in the middle of the picture: blends between two such views keep it there
};

class RigCamera : public Component {
public:
    static void describe(TypeDescription<RigCamera>& type);
    ~RigCamera() override;

    int priority() const { return rank; }
    void setPriority(int priority);

protected:
    RigCamera();
    // Fills in what this camera would show now. The lens comes as the real camera has it.
    virtual void update(CameraState& state, float deltaTime);
    void onEnabled() override { raise(); }

private:
    friend class CameraRig;
    static std::vector<RigCamera*>& all();
    void raise();

    int rank = 10;
    unsigned long raised = 0;  // the higher, the later
};
