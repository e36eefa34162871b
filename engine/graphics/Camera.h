// Shows the scene from where its object is. Screen points are pixels from the lower left corner, with the distance
// along the view as z, negative behind the camera; viewport points run from 0 to 1.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/graphics/Drawing.h"
#include "engine/graphics/StillPicture.h"
#include "engine/math/Plane.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Camera : public Component {
public:
    Camera();
    ~Camera() override;
    static void describe(TypeDescription<Camera>& type);

    float fieldOfView = 60;  // vertical, in degrees
    float nearClip = 0.1f, farClip = 1000;
    bool orthographic = false;
    float orthographicSize = 5;  // half the height
    LayerMask cullingMask = allLayers;
    LayerMask pickMask = 0;  // colliders on these layers take touches through this camera
    float depth = 0;         // lower ones draw first
    ClearMode clear = ClearMode::skybox;
    Color background = {0.2f, 0.2f, 0.2f, 1};
    Rect viewport = {0, 0, 1, 1};          // shares of the target
    std::shared_ptr<RenderTarget> target;  // none: the screen
    bool invertCulling = false;            // for mirrored views
    // Only stored.
    bool depthTexture = false, highRange = false;

    // Width by height; that of the target unless set.
    float aspect() const;
    void setAspect(float aspect) { ownAspect = aspect; }

    Vec3 worldToScreen(Vec3 point) const;
    Vec3 worldToViewport(Vec3 point) const;
    Vec3 screenToWorld(Vec3 point) const;
    Vec3 viewportToWorld(Vec3 point) const;
    Vec3 screenToViewport(Vec3 point) const;
    Vec3 viewportToScreen(Vec3 point) const;
    Ray screenRay(Vec2 point) const { return viewportRay(xy(screenToViewport(withZ(point, 0)))); }
    Ray viewportRay(Vec2 point) const;
    FrustumPlanes frustumPlanes() const { return ::frustumPlanes(projectionMatrix() * viewMatrix()); }

    // They follow from the pose and the lens unless set.
    Matrix4 viewMatrix() const;
    Matrix4 projectionMatrix() const;
    void setViewMatrix(const Matrix4& matrix) { ownView = matrix; }
    void setProjectionMatrix(const Matrix4& matrix) { ownProjection = matrix; }
    void resetMatrices();
    // A projection whose near plane is the given one, in the world: nothing behind a mirror gets into its picture.
    Matrix4 obliqueProjection(const Plane& nearPlane) const;

    // Draws now, also when the camera is disabled.
    void renderOnce();
    // The same on the screen, as one of the views that `paintScreen` joins.
    void addToScreen();

    static Camera* main();              // the first enabled one tagged "MainCamera"
    static std::vector<Camera*> all();  // enabled ones, in order of depth

protected:
    void onDisabled() override { still = {}; }

private:
    Rect pixels() const;  // of the viewport on its target
    DrawView drawView() const;
    std::optional<float> ownAspect;
    std::optional<Matrix4> ownView, ownProjection;
    StillPicture still;
};

// Implemented by components that want to know when a camera is about to draw their object.
class RenderListener {
public:
    RenderListener();
    virtual ~RenderListener();
    virtual void onWillRender(Camera& camera) = 0;
};

// Adds what cameras draw beside the renderers, such as canvases that stand in the world.
void addDrawSource(std::function<void(Camera&, std::vector<DrawItem>&)> source);
// Brings up to date what they will add.
void addDrawPreparation(std::function<void()> prepare);
// Tells all shaders what they must know of the camera that draws next.
void addShaderTeller(std::function<void(const Camera&)> tell);
// Adds to the screen what lies in front of all cameras.
void addOverlay(std::function<void()> addToScreen);

// Tells of cameras that see something which hides all behind it: what the screen had before isn't drawn then.
void addCoverCheck(std::function<bool(const Camera&)> hidesAllBehind);

// All enabled ones, as once a frame.
void drawCameras();
