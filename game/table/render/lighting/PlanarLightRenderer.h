// Bakes the light and shade that a table's parts bring along into three pictures: seen from above, from the long side
// and from the short side. Each picture holds added light as its colour and the share of the lamp that is kept away as
// its alpha, so that clear means "as the lamp has it".
#pragma once
#include <array>
#include <memory>
#include <span>
#include <string>

#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTarget.h"
#include "game/table/render/lighting/PlanarElements.h"

struct PlanarDirectionInfo {
    float boxLength = 1;  // metres that the picture spans
    float yOffset = 0;    // of its middle
};

namespace PlanarConstants {
inline constexpr int cMAX_DYN_LIGHTS = 20;
const PlanarDirectionInfo& directionInfo(PlanarDynamicDir dir);
}  // namespace PlanarConstants

class PlanarLightRenderer : public Component {
public:
    static void describe(TypeDescription<PlanarLightRenderer>& type);

    enum class PlanarRenderState { None, NotRequired, Required };
    enum class PlanarResetFeature { All, StaticBuffers, StaticShadows, StaticLight, DynamicLight, ShaderUsage };
    // In the order of the shader's passes
    enum class PlanarDynamicPass {
        StaticInit,
        AddStaticShadow,
        StaticLights,
        StaticSmooth,
        DynamicLights,
        AddStaticShadowCutout,
        StaticLightReset,
        StaticShadowReset
    };

    // One drawing of a bake: between the buffer and its twin of the same size, back and forth.
    struct BakeStep {
        PlanarDynamicPass pass;
        bool intoBuffer;
        int element = -1;  // shadows first, then lights
        bool operator==(const BakeStep&) const = default;
    };
    // Begins so that the last step ends in the buffer.
    static std::vector<BakeStep> bakeSteps(int shadowCount, int lightCount);

    // Nothing else has an effect until the state is `Required`.
    PlanarRenderState renderState = PlanarRenderState::None;
    bool isReady() const { return isSetup && hasStaticTexture; }
    int dynamicLightCount() const;

    void setPlanarElements(PlanarElements elements) { planarElements = std::move(elements); }
    void compileStaticLighting();
    void render();
    void reset();
    void resetLightingBuffers(PlanarResetFeature feature);
    void registerDynamicLight(const Ref<IPlanarLight>& light) { temporaryDynamicLights.push_back(light); }
    // The pictures go at the end of the frame, unless they are needed again by then.
    void unloadRenderTexturesAtEndOfFrame();

    // From above it is the picture that moving lights are added to.
    std::shared_ptr<RenderTarget> getBuffer(PlanarDynamicDir dir) const;
    void setShaderRenderTextures();
    void clearShaderRenderTextures();

    // Where an element stands on a picture, and how it is turned there.
    static Vec4 getUVPos(Vec4 position, PlanarDynamicDir dir);
    static float getUVRot(Vec3 eulerAngles, PlanarDynamicDir dir) {
        return dir == PlanarDynamicDir::Top ? eulerAngles.y : eulerAngles.z;
    }

    // For lights that move. Nothing calls them each frame: the tables of today stand still.
    void updateDynamicLightPositions(float thresholdDeltaTime);
    int getMaxFPS() const;

protected:
    void onDestroy() override { unloadRenderTextures(); }

private:
    void setup();
    Routine unloadLater();
    void unloadRenderTextures();
    void setPlanarDynamicEnabled(bool isEnabled);
    void compileStaticLightingBuffer(const std::shared_ptr<RenderTarget>& buffer, PlanarDynamicDir dir,
                                     const std::vector<const IStaticPlanarElement*>& elements, int shadowCount);
    void setElement(const IStaticPlanarElement& element, PlanarDynamicDir dir);
    void draw(const Texture& from, RenderTarget& to, PlanarDynamicPass pass) const;

    PlanarElements planarElements;
    std::vector<Ref<IPlanarLight>> temporaryDynamicLights;
    int ticksTilFilterTemporary = 30;
    std::shared_ptr<RenderTarget> dynamicBuffer, staticBufferTop, staticBufferSide, staticBufferFront;
    std::shared_ptr<Material> renderMaterial;
    bool isSetup = false, hasStaticTexture = false, preserveNewRenderTextures = false,
         planarDynamicShadersEnabled = false;
};
