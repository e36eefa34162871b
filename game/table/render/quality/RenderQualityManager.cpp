/*
 * Trades picture quality for speed. Every frame is timed, and the balance of slow and quick ones
 * moves the quality level, which in turn sets the antialiasing, the lite shaders and the smoothing
 * of outlines. Apart from that it scales the drawing resolution by the size of the screen, and
 * offers switches that remember their setting and pass it on to shaders or scene objects.
 */
#include "game/table/render/quality/RenderQualityManager.h"

#include <algorithm>
#include <cmath>

#include "engine/app/Application.h"
#include "engine/async/Clock.h"
#include "engine/data/Culture.h"
#include "engine/graphics/PropertySet.h"
#include "engine/graphics/Quality.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/BallEffects.h"
#include "game/table/render/lighting/PlanarLightController.h"

void RenderQualityManager::describe(TypeDescription<RenderQualityManager>& type) {
    type.name("RenderQualityManager").base<Component>();
}

void RenderQualityManager::onWake() {
    ComponentSingleton::onWake();
    setGlobalKeyword("USE_FAST_FAKE_AA", true);
    setRenderQualityLevel(0);
    setEnableMirror(!quality().isSoftware);
    globalProperties().setFloat(propertyId("_ClientVersion"), 2);
    // This sets the flags alone; no object is looked up or activated here.
    scenes().onLoaded.add(*this,
                          [this](const std::string&) { planarLightingUpdate = room = table = enablePostFX = true; });
}

// A slow frame adds 1 and any other takes away 2, so the count climbs when more than two frames in
// three are slow. At 45 the quality drops a level, which takes about 1.8 seconds at a steady 40 ms
// a frame. Uses unscaled time, so the speed of the game clock does not distort the measurement.
void RenderQualityManager::onFrame() {
    // In seconds. Screens with 30 pictures a second are no sign of weakness, but a processor that draws waits for none.
    const bool keepsOwnTime = quality().isSoftware && application().targetFrameRate >= 60;
    const float slow = keepsOwnTime ? 0.021f : 0.036f;
    constexpr int mostSlowFrames = 45, lowest = 2;
    const float seconds = gameClock().unscaledDeltaTime();
    slowFrames = std::max(0, slowFrames + (seconds > slow ? 1 : -2));
    // 45 / 4 is 11 in whole numbers, so a count of 12 or more starts the calm time afresh. A few
    // stray slow frames don't disturb it. A drop needs a count of 45, so the wait for recovery
    // begins at 0 after it.
    calmSeconds = slowFrames > mostSlowFrames / 4 ? 0 : calmSeconds + seconds;
    if (slowFrames >= mostSlowFrames && quality().level < lowest) {
        slowFrames = 0;
        setRenderQualityLevel(quality().level + 1);
    } else if (quality().level > 0 && calmSeconds > secondsToRecover) {
        calmSeconds = 0;
        // The first step up comes after more than 10 calm seconds, the next after 20, then 40.
        secondsToRecover *= 2;  // a device that is always too weak is tried ever more seldom
        setRenderQualityLevel(quality().level - 1);
    }
}

void RenderQualityManager::setEnableMirror(bool enable) {
    mirror = enable;
    setGlobalKeyword("_PLANAR_MIRROR", enable);
}

void RenderQualityManager::setEnableLiteShaders(bool enable) {
    liteShaders = enable;
    setGlobalKeyword("_LITE", enable);
}

void RenderQualityManager::setEnableRoom(bool enable) {
    room = enable;
    if (!roomObject) roomObject = findObjectWithTag("EnvironmentArtRoot");
    if (roomObject) roomObject->setActive(enable);
}

void RenderQualityManager::setEnableTable(bool enable) {
    table = enable;
    // The loader is preferred, and the root serves where no loader is found. The result is kept,
    // so later calls skip the search.
    if (!tableObject) tableObject = findObjectWithTag("TableLoader");
    if (!tableObject) tableObject = findObjectWithTag("TableRoot");
    if (tableObject) tableObject->setActive(enable);
}

void RenderQualityManager::setEnablePlanarLightingUpdate(bool enable) {
    planarLightingUpdate = enable;
    if (auto* const light = PlanarLightController::findPlanarLightController()) light->allowDynamicUpdate = enable;
}

void RenderQualityManager::setEnableBallVisuals(bool enable) {
    ballVisuals = enable;
    // Reaches the balls that exist at the time of the call; the flag is not applied here to later
    // ones.
    for (BallEffects* const ball : findAll<BallEffects>()) ball->setDebugEnabled(enable);
}

void RenderQualityManager::setEnableFakeAA(bool enable) {
    // Keeps the wish apart from what the shaders get, so that it can take effect later when the
    // sample count falls to 1.
    fakeAA = enable;
    globalProperties().setFloat(propertyId("_FakeAA"), enable && quality().antiAliasing == 1 ? 1 : 0);
}

void RenderQualityManager::setEnableCPUFakeAA(bool enable) { setGlobalKeyword("USE_FAST_FAKE_AA", enable); }

void RenderQualityManager::setRenderQualityLevel(int level) {
    quality().level = level;
    // Two samples cost a processor as much as four.
    quality().antiAliasing = level <= 0 ? 4 : level == 1 && !quality().isSoftware ? 2 : 1;
    setEnableLiteShaders(level > 1);
    // Has to follow the new sample count, which decides whether the wish takes effect.
    setEnableFakeAA(fakeAA);
}

float RenderQualityManager::getScreenDiagonalInches() const {
    const float dots = Screen::dotsPerInch();  // 0 where nobody knows: then the screen counts as a large one
    return length(Screen::size()) / dots;
}

// Picks a width and derives the height from it. A 6 inch screen of 1440 x 2960 becomes 720 x 1480,
// and a 10 inch one of 1536 x 2048 becomes 1080 x 1440. Narrower screens get three quarters: 640
// becomes 480. The model has to come in upper case to match.
RenderQualityManager::Size RenderQualityManager::limitedResolution(Size native, float diagonalInches,
                                                                   const std::string& upperCaseModel) {
    const bool isSmall = diagonalInches <= 7;
    const auto rounded = [](float value) { return static_cast<int>(std::nearbyint(value)); };
    const auto width = static_cast<float>(native.width), height = static_cast<float>(native.height);
    int target = rounded(width * 0.75f);
    if ((isSmall && native.width > 720) || upperCaseModel == "IPHONE7,1")
        target = 720;
    else if (!isSmall && native.width > 1080)
        target = 1080;
    return {target, rounded(static_cast<float>(target) / width * height)};
}

void RenderQualityManager::applyScreenResolutionLimits(bool useLimits, bool force) {
    if (state == ResolutionState::Limited && useLimits && !force) return;
    if (useLimits) {
        const Size target = limitedResolution({Screen::nativeWidth(), Screen::nativeHeight()},
                                              getScreenDiagonalInches(), toUpper(application().facts.deviceModel));
        setScreenResolution(target.width, target.height);
    } else {
        setScreenResolutionScale(1);
    }
    // Must come last, because both setters above leave the state at Custom. The early return
    // relies on finding Limited here.
    state = useLimits ? ResolutionState::Limited : ResolutionState::Native;
}

void RenderQualityManager::setScreenResolution(int width, int /*height*/) {
    // A width of 720 on a native 1440 gives 0.5. The lower bound of 1 avoids a division by zero
    // while the native width is unknown.
    resolutionScale = static_cast<float>(width) / static_cast<float>(std::max(Screen::nativeWidth(), 1));
    Screen::setDrawScale(resolutionScale);
    state = ResolutionState::Custom;
}

void RenderQualityManager::setScreenResolutionScale(float scale) {
    resolutionScale = std::min(scale, 1.0f);
    Screen::setDrawScale(resolutionScale);
    state = ResolutionState::Custom;
}
