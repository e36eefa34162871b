// A flat surface that mirrors the scene: a second camera looks from behind it while the viewer moves, and for half a
// second longer. Only where the render quality affords mirrors.
#pragma once
#include "engine/graphics/Camera.h"
#include "engine/math/Quat.h"
#include "game/table/render/shaders/BlockPropertyController.h"

struct MirrorData {
    static void describe(TypeDescription<MirrorData>& type);
    float clipPlaneOffset = 0.07f;  // lifts the plane off the surface
    float farClipPlane = 1000;
    bool normalIsForward = false;  // else it is up
    LayerMask layers = allLayers;
};

// Remembers the view and says whether its reflection has to be drawn again.
class MirrorView {
public:
    bool shouldRender(Vec3 position, Quat rotation, float deltaTime);

private:
    bool hasRendered = false;
    Vec3 lastPosition;
    Quat lastRotation;
    float timeStill = 0;
};

class MirrorScript : public Component, public RenderListener {
public:
    static void describe(TypeDescription<MirrorScript>& type);

    std::shared_ptr<MirrorData> mirrorData;
    float reflectionOffset = 0;  // moves the plane against its normal
    std::vector<Ref<BlockPropertyController>> extraBlocksToUpdate;

    void onWillRender(Camera& viewer) override;

    // 128, 256 or 512 for a side of the screen; 1024 where the largest is allowed.
    static int getReducedResolution(int screenResolution, bool allowMax);
    static Matrix4 reflectionMatrix(Vec4 plane);

protected:
    void onDisabled() override;

private:
    void renderMirror(const Camera& viewer);
    void prepareTexture(const Camera& viewer);

    Ref<Camera> reflectionCamera;
    MirrorView view;
    bool isRendering = false;  // a mirror may see itself
};
