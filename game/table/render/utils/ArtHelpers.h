// Small components that stand on art templates.
#pragma once
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

// Tells the shaders of its renderers where they are.
class BatchSetObjectProperties : public Component {
public:
    static void describe(TypeDescription<BatchSetObjectProperties>& type);

    bool setContinuously = false;  // stays, for whoever moves the renderers and calls `updateProperties`
    bool setObjectWS = true;
    std::vector<Ref<Renderer>> renderers;

    void updateProperties();

protected:
    void onWake() override { updateProperties(); }
    void onFirstFrame() override;
};

// Keeps the lens of the camera beside it like that of another one.
class CopyCameraSettings : public Component {
public:
    static void describe(TypeDescription<CopyCameraSettings>& type);

    Ref<Camera> source;
    bool copyCullingMask = false;

protected:
    void onLate() override;
};

// Moves the materials below it to another place in the order of drawing. What is drawn before 2000 stays.
class MaterialSetRenderQueue : public Component {
public:
    static void describe(TypeDescription<MaterialSetRenderQueue>& type);

    int Queue = 2000;

    void SetRenderQueue();

protected:
    void onFirstFrame() override { SetRenderQueue(); }
};

// Draws a small transparent mesh from back to front, triangle by triangle.
class TransparentSorter : public Component {
public:
    static void describe(TypeDescription<TransparentSorter>& type);

    static void SortTriangles(Mesh& mesh, const Transform& place, Vec3 eye);

protected:
    void onFrame() override;

private:
    std::shared_ptr<Mesh> ownMesh;
};
