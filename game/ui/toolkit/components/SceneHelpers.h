// Small components that decide what is drawn how often, and which scene, layer and name an object has.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Camera;

// Renders cameras at a lower rate than the frames', such as a preview behind a menu.
class CameraRenderRateLimiter : public Component {
public:
    static void describe(TypeDescription<CameraRenderRateLimiter>& type);
    bool active = false;  // at the first frame it switches the cameras' own rendering off
    std::vector<Ref<Camera>> cameras;
    int framesPerSecond = 30;  // read at the first frame; 0 never renders

    void SetActive(bool state) { active = state; }
    void SetFramesPerSecond(int rate);  // from 0 to 100; others are ignored
    void AddCamera(Ref<Camera> camera) { cameras.push_back(camera); }
    void RemoveCamera(Ref<Camera> camera);
    void RenderOneFrame();

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    float elapsedTime = 0, frameInterval = 0;
};

// A scene is loaded, beside the others, while this is enabled.
class UISceneLoader : public Component {
public:
    static void describe(TypeDescription<UISceneLoader>& type);
    std::string sceneName;
    void LoadScene();
    void UnloadScene();

protected:
    void onEnabled() override { LoadScene(); }
    void onDisabled() override { UnloadScene(); }

private:
    bool hasAsked = false;
};

class DestroyIfGameScene : public Component {
public:
    static void describe(TypeDescription<DestroyIfGameScene>& type);
    std::string destroyInScene = "GameScene";
    void DestroyMe();  // if that is the active scene

protected:
    void onWake() override { DestroyMe(); }
};

class LayerSetter : public Component {
public:
    static void describe(TypeDescription<LayerSetter>& type);
    int layerNumber = -1;
    void OnSetLayerNow();  // of its object and all below it
};

class RuntimeObjectName : public Component {
public:
    static void describe(TypeDescription<RuntimeObjectName>& type);
    std::string runtimeName;

protected:
    void onWake() override;
};

class UINote : public Component {
public:
    static void describe(TypeDescription<UINote>& type);
    std::string notes = "This component shouldn't be removed, it does important stuff.";
};

// Turns on the keyword "_CLIP_RECT", for shaders that clip by themselves.
class RectClipWebFix : public Component {
public:
    static void describe(TypeDescription<RectClipWebFix>& type);

protected:
    void onFirstFrame() override;
};
