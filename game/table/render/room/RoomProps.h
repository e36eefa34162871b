// Things in a room that make way: for a camera that stands behind them, and for the screens before the menus' table.
#pragma once
#include <string>

#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Renderer;

class CameraAvoidingObject : public Component {
public:
    static void describe(TypeDescription<CameraAvoidingObject>& type);

protected:
    void onWake() override;
    void onFrame() override;

private:
    bool isInTheWayOf(const Transform& camera) const;

    float threshold = 0.9f, checkFrequency = 0.5f;  // a cosine; seconds
    Ref<Renderer> rendererToHide;
    Ref<Object> objectToHide;
    Vec3 normalFromCenter;
    float tilCheck = 0;
};

// Moves its object to another layer while the background of the menus is hidden.
class DynamicEnvironmentLayerController : public Component {
public:
    static void describe(TypeDescription<DynamicEnvironmentLayerController>& type);

protected:
    void onWake() override;

private:
    void moveToOtherLayer();

    std::string layerName;
    int previousLayer = 0;
    bool isBackgroundHidden = false;
};
