// Stands between a room and its table: it makes itself known to the table loader, and switches the room between the
// player's view and the one from above.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/lighting/IEnvironmentController.h"

class Renderer;

// What of a room is drawn only at the player's eye level, and only from below the ceiling.
struct EnvironmentCulling {
    static void describe(TypeDescription<EnvironmentCulling>& type);

    std::vector<Ref<Renderer>> renderIn3D, renderCeiling;
    bool is3DVisible = true, isCeilingVisible = true;  // not in templates

    void applyCameraSettings(bool is3DCamera, bool force);
    void setCeilingVisibility(bool visible, bool force);
};

class DefaultEnvironmentController : public Component, public IEnvironmentController {
public:
    static void describe(TypeDescription<DefaultEnvironmentController>& type);
    static Object* findEnvironmentArtRoot();

    void syncWithTable(TableLoadMethod, const std::map<TablePartType, TableComponentHandle>&) override {}
    void ballEnteredPocket(BallListener*, BallEnterPocketEventType) override {}

    // While reflections are baked the room shows itself whole.
    void setReflectionProbeBakeOverride(bool isBaking);

protected:
    void onWake() override;
    void onFrame() override;
    virtual void applyCameraSettings(bool is3DCamera, bool force);
    bool isIn3DView() const { return is3DCamera; }

private:
    void determineCameraSettings(bool force);
    EnvironmentCulling culling;
    Ref<Transform> ceilingBoundaryPlane;  // a camera above it sees no ceiling
    bool is3DCamera = true, reflectionProbeBakeOverride = false;
};
