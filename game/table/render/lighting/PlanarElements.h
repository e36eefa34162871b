// What the parts of a table add to its baked light: splats, shadows and flickering flames. They only describe
// themselves.
#pragma once
#include <memory>
#include <vector>

#include "engine/graphics/Light.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

// The order counts: getShadowTextureName uses the value as an index, with Top as 0, Front as 1 and
// Side as 2.
enum class PlanarDynamicDir { Top, Front, Side };
void describe(EnumDescription<PlanarDynamicDir>& type);
enum class PlanarTextureResolution { r_64, r_128, r_256, r_512, r_1024 };
void describe(EnumDescription<PlanarTextureResolution>& type);

// What lies still on the table and is drawn from a texture. Lights and shadows answer the same
// questions here, so one reader can handle both.
class IStaticPlanarElement {
public:
    virtual ~IStaticPlanarElement() = default;
    virtual Vec3 runtimeProp_EulerAngles() const = 0;  // 0 to 360 degrees
    virtual Vec3 runtimeProp_LocalScale() const = 0;
    virtual bool shaderProp_MirrorX() const = 0;
    virtual bool shaderProp_MirrorZ() const = 0;
    virtual std::shared_ptr<Texture> shaderProp_Texture() const = 0;
    virtual Color shaderProp_Color() const = 0;
    virtual float shaderProp_Intensity() const = 0;
    virtual Vec4 shaderProp_Position() const = 0;
    // Not virtual: every static element gives the same value.
    Vec4 shaderProp_Duplication() const { return {1, 1, 0, 0}; }
};

// A light as a point with colour, strength and reach. PlanarStaticTexturedLight fits both this and
// IStaticPlanarElement, so its one colour getter and one intensity getter serve both bases.
class IPlanarLight {
public:
    virtual ~IPlanarLight() = default;
    virtual Vec3 runtimeProp_Position() const = 0;
    virtual Color shaderProp_Color() const = 0;
    virtual float shaderProp_Intensity() const = 0;
    virtual float shaderProp_Range() const = 0;
};

class IDynamicPlanarElement {
public:
    virtual ~IDynamicPlanarElement() = default;
    virtual int runtimeProp_MinFPS() const = 0;
};

// A shadow as a static element: a texture in black whose strength is its intensity.
// PlanarShadowDecal adds nothing but the name under which it is registered.
class BasePlanarShadow : public Component, public IStaticPlanarElement {
public:
    static void describe(TypeDescription<BasePlanarShadow>& type);

    int idx = 0;
    float intensity = 0, shadowSize = 1, shadowSoftness = 1;
    PlanarTextureResolution textureResolution = PlanarTextureResolution::r_256;
    bool mirrorX = true, mirrorZ = true;
    PlanarDynamicDir dir = PlanarDynamicDir::Top;
    std::string sharedTextureOverride;
    std::shared_ptr<Texture> texture;
    Ref<Transform> farClipPlane;  // for authors only, as is the picture of the shadow on this object

    std::string getShadowTextureName() const;

    Vec3 runtimeProp_EulerAngles() const override;
    Vec3 runtimeProp_LocalScale() const override;
    bool shaderProp_MirrorX() const override { return mirrorX; }
    bool shaderProp_MirrorZ() const override { return mirrorZ; }
    std::shared_ptr<Texture> shaderProp_Texture() const override { return texture; }
    Color shaderProp_Color() const override { return Color::black(); }
    float shaderProp_Intensity() const override { return intensity; }
    Vec4 shaderProp_Position() const override;

protected:
    void onWake() override;
};

class PlanarShadowDecal : public BasePlanarShadow {
public:
    static void describe(TypeDescription<PlanarShadowDecal>& type);
};

class PlanarStaticTexturedLight : public Component, public IStaticPlanarElement, public IPlanarLight {
public:
    static void describe(TypeDescription<PlanarStaticTexturedLight>& type);

    Color color = Color::white();
    float intensity = 0.85f;
    bool mirrorX = true, mirrorZ = true;
    std::shared_ptr<Texture> texture;
    Ref<MeshRenderer> visualization;  // for authors only

    Vec3 runtimeProp_EulerAngles() const override;
    Vec3 runtimeProp_LocalScale() const override;
    Vec3 runtimeProp_Position() const override;
    bool shaderProp_MirrorX() const override { return mirrorX; }
    bool shaderProp_MirrorZ() const override { return mirrorZ; }
    std::shared_ptr<Texture> shaderProp_Texture() const override { return texture; }
    Color shaderProp_Color() const override { return color; }
    float shaderProp_Intensity() const override { return intensity; }
    // Required by IPlanarLight; a textured light gives 1 whatever its scale.
    float shaderProp_Range() const override { return 1; }
    Vec4 shaderProp_Position() const override;

protected:
    void onWake() override;
};

// A flame whose brightness and reach wander.
class PlanarDynamicLight : public Component, public IDynamicPlanarElement, public IPlanarLight {
public:
    // updateIntensity picks the rates by this; a new kind needs its own case there, or the flame
    // stands still.
    enum class FireLightAnimation { TikiTorch, FireBasin, DragonBreath, None };
    static void describe(TypeDescription<PlanarDynamicLight>& type);

    Color minColor = Color::white(), maxColor = Color::white();
    // The flicker eases between these bounds. With the defaults its middle, 0.5, gives a
    // brightness of 1 and a reach of 1.
    float minIntensity = 0.85f, maxIntensity = 1.15f, minRange = 0.95f, maxRange = 1.05f;
    FireLightAnimation animationType = FireLightAnimation::TikiTorch;
    int minFPS = 0;
    // State between two updates. Brightness and reach start at 0, so a new flame grows out of the
    // dark over its first updates; targMult and colorLerp stay from 0 to 1.
    float targMult = 0, colorLerp = 0, intensity = 0, range = 0;

    // Kept apart from intensity, so the flicker's easing does not work against it: a brightness of
    // 1.1 with a factor of 0.5 is reported as 0.55.
    void setIntensityMult(float mult) { animatedIntensityMult = mult; }
    void updateIntensity(float deltaTime);
    // changeFreq is the mean number of new targets a second; rateFadeToMiddle is how fast a target
    // goes back to 0.5, as a share of the way per second.
    void updateAnimation_FastFire(float changeFreq, float rateFadeToMiddle, float deltaTime);
    void updateAnimation_DragonBreath(float changeFreq, float rateFadeToMiddle, float deltaTime);

    int runtimeProp_MinFPS() const override { return minFPS; }
    Vec3 runtimeProp_Position() const override;
    Color shaderProp_Color() const override { return lerp(minColor, maxColor, colorLerp); }
    float shaderProp_Intensity() const override { return intensity * animatedIntensityMult; }
    float shaderProp_Range() const override { return range; }

private:
    float animatedIntensityMult = 1;
};
void describe(EnumDescription<PlanarDynamicLight::FireLightAnimation>& type);

// A light that joins the table's while the game runs.
class PoolDynamicLight : public Component, public IPlanarLight {
public:
    static constexpr int cDYNAMIC_FPS = 30;
    static void describe(TypeDescription<PoolDynamicLight>& type);

    bool useEngineLight = false;  // copies the light on the same object, and switches that one off
    // With useEngineLight and a light on the object, onFrame overwrites these and the colour;
    // otherwise they stay as set.
    float range = 0, intensity = 0;
    Color color = Color::white();

    Vec3 runtimeProp_Position() const override;
    Color shaderProp_Color() const override { return color; }
    float shaderProp_Intensity() const override { return intensity; }
    float shaderProp_Range() const override { return range; }

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    // Stays empty when there is no light on the object; the flag below keeps the search from
    // running each frame.
    Ref<Light> engineLight;
    bool hasLookedForLight = false;
};

// For authors only: it goes when it wakes.
class PlanarShadowCutout : public Component {
public:
    static void describe(TypeDescription<PlanarShadowCutout>& type);
    float intensity = 0;
    std::shared_ptr<Texture> texture;
    Vec3 position() const;
    void setPosition(Vec3 position);

protected:
    void onWake() override;
};

// The planar elements of a table, sorted for its lighting. A shadow belongs in the list of its
// dir: addMissing sorts by it, while lists from a template are taken as they are.
struct PlanarElements {
    static void describe(TypeDescription<PlanarElements>& type);
    std::vector<Ref<PlanarStaticTexturedLight>> staticLights;
    std::vector<Ref<PlanarDynamicLight>> dynamicLights;
    std::vector<Ref<BasePlanarShadow>> staticShadows_Top, staticShadows_Front, staticShadows_Side;
    // Counts the entries of all five lists; 0 is what tells addMissing to search.
    int getNumberOfPlanarElements() const;
    // Adds the elements below an object, unless its template lists them.
    void addMissing(const Object& root);
};
