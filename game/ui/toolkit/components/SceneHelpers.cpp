/*
 * Sets how often some cameras draw, which extra scene is loaded, and which layer, name or end an
 * object gets. The classes share no state; each acts from its lifecycle hooks or from the
 * operations that its `describe` registers. The camera limiter works in two steps: the first frame
 * fixes the interval and, if active, switches the cameras off, and later frames add up time until
 * a render is due. The scene loader pairs loading with unloading through one flag.
 */
#include "game/ui/toolkit/components/SceneHelpers.h"

#include <algorithm>
#include <limits>

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/PropertySet.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeDescription.h"

void CameraRenderRateLimiter::describe(TypeDescription<CameraRenderRateLimiter>& type) {
    type.name("CameraRenderRateLimiter")
        .base<Component>()
        .field("active", &CameraRenderRateLimiter::active)
        .field("cameras", &CameraRenderRateLimiter::cameras)
        .field("framesPerSecond", &CameraRenderRateLimiter::framesPerSecond)
        .operation("SetActive", &CameraRenderRateLimiter::SetActive)
        .operation("SetFramesPerSecond", &CameraRenderRateLimiter::SetFramesPerSecond)
        .operation("AddCamera", &CameraRenderRateLimiter::AddCamera)
        .operation("RemoveCamera", &CameraRenderRateLimiter::RemoveCamera)
        .operation("RenderOneFrame", &CameraRenderRateLimiter::RenderOneFrame);
}

void CameraRenderRateLimiter::SetFramesPerSecond(int rate) {
    if (rate >= 0 && rate <= 100) framesPerSecond = rate;
}

void CameraRenderRateLimiter::RemoveCamera(Ref<Camera> camera) {
    // Takes out one entry only, so a camera that was added twice is still rendered once per turn.
    if (const auto found = std::ranges::find(cameras, camera); found != cameras.end()) cameras.erase(found);
    std::erase(cameras, Ref<Camera>());
}

void CameraRenderRateLimiter::RenderOneFrame() {
    for (const auto& camera : cameras)
        if (camera) camera->renderOnce();
}

void CameraRenderRateLimiter::onFirstFrame() {
    // Empty entries go first, because the loop below uses each camera without a check.
    std::erase(cameras, Ref<Camera>());
    // A rate of 30 gives about 0.033 seconds. A rate of 0 gives infinity, which the elapsed time
    // never reaches, and avoids the division by zero.
    frameInterval =
        framesPerSecond > 0 ? 1.f / static_cast<float>(framesPerSecond) : std::numeric_limits<float>::infinity();
    if (!active) return;
    for (const auto& camera : cameras) camera->setEnabled(false);
}

void CameraRenderRateLimiter::onFrame() {
    // Time adds up only while active, as the test of `active` comes first.
    if (!active || (elapsedTime += gameClock().deltaTime()) < frameInterval) return;
    // The excess is dropped, not carried over, so the real rate can be lower than the one set:
    // with frames of 0.02 seconds and an interval of 0.033, every second frame renders, which is
    // 25 a second and not 30.
    elapsedTime = 0;
    RenderOneFrame();
}

void UISceneLoader::describe(TypeDescription<UISceneLoader>& type) {
    type.name("UISceneLoader")
        .base<Component>()
        .field("sceneName", &UISceneLoader::sceneName)
        .operation("LoadScene", &UISceneLoader::LoadScene)
        .operation("UnloadScene", &UISceneLoader::UnloadScene);
}

void UISceneLoader::LoadScene() {
    // The name is tested before the flag is set, so a call without a name doesn't block a later
    // one. Further calls do nothing until `UnloadScene` clears the flag.
    if (!sceneName.empty() && !std::exchange(hasAsked, true)) scenes().load(sceneName, SceneMode::additive).forget();
}

void UISceneLoader::UnloadScene() {
    // Only a scene that was asked for here is unloaded. The flag is cleared even when the
    // application is quitting.
    if (!std::exchange(hasAsked, false) || application().isQuitting()) return;
    // It may have gone already, with the scene of this object.
    Promise<Scene*>(scenes().unload(sceneName)).continueWith(application(), [] {}).done();
}

void DestroyIfGameScene::describe(TypeDescription<DestroyIfGameScene>& type) {
    type.name("DestroyIfGameScene")
        .base<Component>()
        .field("destroyInScene", &DestroyIfGameScene::destroyInScene)
        .operation("DestroyMe", &DestroyIfGameScene::DestroyMe);
}

void DestroyIfGameScene::DestroyMe() {
    // The active scene counts, which need not be the one that holds this object.
    if (scenes().active().name == destroyInScene) destroy(&object());
}

void LayerSetter::describe(TypeDescription<LayerSetter>& type) {
    type.name("LayerSetter")
        .base<Component>()
        .field("layerNumber", &LayerSetter::layerNumber)
        .operation("OnSetLayerNow", &LayerSetter::OnSetLayerNow);
}

void LayerSetter::OnSetLayerNow() {
    // Layers run from 0 to 31; the default of -1 therefore leaves the tree as it is.
    if (layerNumber >= 0 && layerNumber < 32) object().setLayerOfTree(layerNumber);
}

void RuntimeObjectName::describe(TypeDescription<RuntimeObjectName>& type) {
    type.name("RuntimeObjectName").base<Component>().field("runtimeName", &RuntimeObjectName::runtimeName);
}

void RuntimeObjectName::onWake() {
    if (!runtimeName.empty()) object().name = runtimeName;
}

void UINote::describe(TypeDescription<UINote>& type) {
    type.name("UINote").base<Component>().field("notes", &UINote::notes);
}

void RectClipWebFix::describe(TypeDescription<RectClipWebFix>& type) { type.name("RectClipWebFix").base<Component>(); }

void RectClipWebFix::onFirstFrame() { setGlobalKeyword("_CLIP_RECT", true); }
