// Chooses the resolution for the device and the player's wish, and holds the switches for costly things.
#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/graphics/Screen.h"
#include "engine/math/Vec.h"
#include "game/core/startup/ComponentSingleton.h"

// What the settings say about high resolution. Filled in when they are known; the screen starts by them.
struct HdChoice {
    bool defaultToHd = false;   // "useHDDefault" of the remote configuration
    std::optional<bool> useHd;  // the player's own
    bool value() const { return useHd.value_or(defaultToHd); }
};

class RenderQualityManager : public ComponentSingleton<RenderQualityManager> {
public:
    static void describe(TypeDescription<RenderQualityManager>& type);

    enum class ResolutionState { Init, Native, Limited, Custom };

    // Around a bake of reflections while the game runs.
    Event<> onPreBakeRefProbes, onPostBakeRefProbes;

    bool enableParticles = true, enablePostFX = true, hideTrees = false;
    void setEnableMirror(bool enable);  // from the start where a graphics card draws
    void setEnableLiteShaders(bool enable);
    void setEnableRoom(bool enable);
    void setEnableTable(bool enable);
    void setEnablePlanarLightingUpdate(bool enable);
    void setEnableBallVisuals(bool enable);
    void setEnableFakeAA(bool enable);  // balls smooth their outlines where the picture has one sample a pixel
    void setEnableCPUFakeAA(bool enable);
    // 0 is the best and the first; it steps down by itself while the device can't keep up, and up again when it can.
    void setRenderQualityLevel(int level);
    bool enableMirror() const { return mirror; }
    bool enableLiteShaders() const { return liteShaders; }
    bool enableRoom() const { return room; }
    bool enableBallVisuals() const { return ballVisuals; }
    bool enableTable() const { return table; }
    bool enablePlanarLightingUpdate() const { return planarLightingUpdate; }

    // The first choice, once the player is known.
    void applyHdChoice(const HdChoice& choice) {
        defaultToHd = choice.defaultToHd;
        applyScreenResolutionLimits(!choice.value(), false);
    }
    bool isHdByDefault() const { return defaultToHd; }
    void applyScreenResolutionLimits(bool useLimits, bool force);
    void setScreenResolution(int width, int height);  // the picture keeps the shape of its window
    void setScreenResolutionScale(float scale);
    float getScreenResolutionScale() const { return resolutionScale; }
    float getScreenDiagonalInches() const;
    int originalScreenWidth() const { return Screen::nativeWidth(); }  // whatever the resolution
    int originalScreenHeight() const { return Screen::nativeHeight(); }
    ResolutionState resolutionState() const { return state; }

    struct Size {
        int width = 0, height = 0;
        bool operator==(const Size&) const = default;
    };
    static Size limitedResolution(Size native, float diagonalInches, const std::string& upperCaseModel);

protected:
    void onWake() override;
    void onFrame() override;

private:
    bool mirror = false, liteShaders = false, room = true, table = true, planarLightingUpdate = true;
    Ref<Object> roomObject, tableObject;
    bool ballVisuals = true, fakeAA = true, defaultToHd = false;
    int slowFrames = 0;
    float calmSeconds = 0, secondsToRecover = 10;
    float resolutionScale = 1;
    ResolutionState state = ResolutionState::Init;
};
