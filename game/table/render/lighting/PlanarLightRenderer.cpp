/*
 * Bakes static shadows and lights into one picture per direction, then adds moving lights to a
 * smaller copy of the top one. compileStaticLighting runs setup, draws the elements one after
 * another through a single shared material, and copies the top picture into dynamicBuffer; render
 * redraws that copy from the static picture. Baking, drawing and buffer resets require renderState
 * to be Required. isSetup says that the buffers exist and are in use, hasStaticTexture that a bake
 * has filled them, and preserveNewRenderTextures lets a new setup overrule an unloading that is
 * still waiting for the end of the frame.
 */
#include "game/table/render/lighting/PlanarLightRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/async/Routine.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Shader.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/table/render/utils/RenderTextureUtils.h"

using namespace PlanarConstants;

namespace {

// The first four are set as global properties for the table's shaders; the others are set on
// renderMaterial for the baking passes.
const PropertyId kPlanarDynamicTop = propertyId("_PlanarDynamicTop"),
                 kPlanarDynamicFront = propertyId("_PlanarDynamicFront"),
                 kPlanarDynamicSide = propertyId("_PlanarDynamicSide"),
                 kUsePlanarDynamic = propertyId("_UsePlanarDynamic"),
                 kDynamicLightPos = propertyId("_Dynamic_LightPos"),
                 kDynamicLightColor = propertyId("_Dynamic_LightColor"),
                 kDynamicLightIntensity = propertyId("_Dynamic_LightIntensity"),
                 kDynamicLightRange = propertyId("_Dynamic_LightRange"), kItemColor = propertyId("_ItemColor"),
                 kItemTex = propertyId("_ItemTex"), kItemPosition = propertyId("_ItemPosition"),
                 kItemRotation = propertyId("_ItemRotation"), kItemScale = propertyId("_ItemScale"),
                 kItemIntensity = propertyId("_ItemIntensity");

std::shared_ptr<RenderTarget> createRenderTexture(std::string name, int size) {
    auto target = std::make_shared<RenderTarget>(TargetDescription{.width = size, .height = size});
    target->name = std::move(name);
    return target;
}

float scaleOf(PlanarDynamicDir dir) {
    const float length = directionInfo(dir).boxLength;
    return length > 0 ? 1 / length : 1;
}

// Empty references are skipped, so the result is the number really added and not from.size(). The
// caller relies on this to know where shadows end and lights begin. The pointers are borrowed and
// stay valid only while the source references keep their elements.
template<class T>
int addAll(std::vector<const IStaticPlanarElement*>& elements, const std::vector<Ref<T>>& from) {
    const std::size_t before = elements.size();
    for (const Ref<T>& element : from)
        if (element) elements.push_back(element.get());
    return static_cast<int>(elements.size() - before);
}

}  // namespace

const PlanarDirectionInfo& PlanarConstants::directionInfo(PlanarDynamicDir dir) {
    // Indexed by the enum's numeric value, so the order of the entries must follow
    // PlanarDynamicDir.
    static constexpr PlanarDirectionInfo all[] = {{3.5f, 0}, {1.3f, -0.125f}, {1, -0.3f}};
    return all[static_cast<std::size_t>(dir)];
}

void PlanarLightRenderer::describe(TypeDescription<PlanarLightRenderer>& type) {
    type.name("PlanarLightRenderer").base<Component>();
}

int PlanarLightRenderer::dynamicLightCount() const {
    return static_cast<int>(temporaryDynamicLights.size() + planarElements.dynamicLights.size());
}

// ---- baking ----

std::vector<PlanarLightRenderer::BakeStep> PlanarLightRenderer::bakeSteps(int shadowCount, int lightCount) {
    // Each step reads the target that the previous one wrote, so the starting side depends on
    // whether the count is even. With 2 shadows and 1 light the count is 3 and intoBuffer starts
    // false: the inits go to twin and buffer, the elements to twin, buffer, twin, and the
    // smoothing ends in the buffer. With no elements it starts true, and the smoothing again ends
    // in the buffer.
    const int count = shadowCount + lightCount;
    bool intoBuffer = count % 2 == 0;
    std::vector<BakeStep> steps = {{PlanarDynamicPass::StaticInit, intoBuffer},
                                   {PlanarDynamicPass::StaticInit, !intoBuffer}};
    for (int i = 0; i < count; ++i, intoBuffer = !intoBuffer)
        steps.push_back(
            {i < shadowCount ? PlanarDynamicPass::AddStaticShadow : PlanarDynamicPass::StaticLights, intoBuffer, i});
    steps.push_back({PlanarDynamicPass::StaticSmooth, intoBuffer});
    return steps;
}

// Can be called repeatedly: material and buffers are made only where they are missing, so textures
// already handed out stay the same objects.
void PlanarLightRenderer::setup() {
    if (renderState != PlanarRenderState::Required) return;
    if (!renderMaterial) renderMaterial = std::make_shared<Material>(findShader("Hidden/PlanarDynamic"));
    const auto need = [](std::shared_ptr<RenderTarget>& buffer, const char* name, int size) {
        if (!buffer) buffer = createRenderTexture(name, size);
    };
    need(staticBufferTop, "PlanarStaticRenderTexture-Top", 1024);
    need(dynamicBuffer, "PlanarDynamicRenderTexture-Top", 512);  // what shaders see: smooth anyway
    need(staticBufferSide, "PlanarStaticRenderTexture-Side", 256);
    need(staticBufferFront, "PlanarStaticRenderTexture-Front", 512);
    setPlanarDynamicEnabled(true);
    // Setting preserveNewRenderTextures here is what makes a waiting unloadLater leave the buffers
    // alone.
    isSetup = preserveNewRenderTextures = true;
}

void PlanarLightRenderer::compileStaticLighting() {
    if (renderState != PlanarRenderState::Required) return;
    setup();  // also calls off an unloading at the end of this frame
    const auto compile = [&](const std::shared_ptr<RenderTarget>& buffer, PlanarDynamicDir dir, const auto& shadows,
                             bool withLights) {
        std::vector<const IStaticPlanarElement*> elements;
        // Shadows must be added before lights, because bakeSteps picks the pass by comparing the
        // index with shadowCount.
        const int shadowCount = addAll(elements, shadows);
        if (withLights) addAll(elements, planarElements.staticLights);
        compileStaticLightingBuffer(buffer, dir, elements, shadowCount);
    };
    compile(staticBufferSide, PlanarDynamicDir::Side, planarElements.staticShadows_Side, false);
    compile(staticBufferFront, PlanarDynamicDir::Front, planarElements.staticShadows_Front, false);
    compile(staticBufferTop, PlanarDynamicDir::Top, planarElements.staticShadows_Top, true);
    // render leaves dynamicBuffer untouched when there are no moving lights, so without this copy
    // the top picture would lack the new bake. The copy also shrinks it from 1024 to 512.
    blit(*staticBufferTop, dynamicBuffer.get());
    hasStaticTexture = true;
}

void PlanarLightRenderer::compileStaticLightingBuffer(const std::shared_ptr<RenderTarget>& buffer, PlanarDynamicDir dir,
                                                      const std::vector<const IStaticPlanarElement*>& elements,
                                                      int shadowCount) {
    // One material serves the three directions, so the two keywords that don't apply must be
    // switched off as well as the right one on.
    renderMaterial->setKeyword("_PLANAR_DIR_TOP", dir == PlanarDynamicDir::Top);
    renderMaterial->setKeyword("_PLANAR_DIR_FRONT", dir == PlanarDynamicDir::Front);
    renderMaterial->setKeyword("_PLANAR_DIR_SIDE", dir == PlanarDynamicDir::Side);
    auto twin = temporaryTarget(buffer->description());
    for (const BakeStep& step : bakeSteps(shadowCount, static_cast<int>(elements.size()) - shadowCount)) {
        // The element's values stay on the shared material until overwritten, so they must be set
        // right before the draw that uses them. Init and smoothing steps carry element -1 and need
        // none.
        if (step.element >= 0) setElement(*elements[static_cast<std::size_t>(step.element)], dir);
        draw(step.intoBuffer ? *twin : *buffer, step.intoBuffer ? *buffer : *twin, step.pass);
    }
    releaseTemporary(std::move(twin));
}

void PlanarLightRenderer::setElement(const IStaticPlanarElement& element, PlanarDynamicDir dir) {
    constexpr float radiansPerDegree = 0.01745278f;
    const float scale = scaleOf(dir);
    const Vec3 size = element.runtimeProp_LocalScale();
    renderMaterial->setColor(kItemColor, element.shaderProp_Color());
    renderMaterial->setTexture(kItemTex, element.shaderProp_Texture());
    renderMaterial->setVector(kItemPosition, getUVPos(element.shaderProp_Position(), dir));
    renderMaterial->setFloat(kItemRotation, getUVRot(element.runtimeProp_EulerAngles(), dir) * radiansPerDegree);
    // Sizes are turned from metres into fractions of the picture: 0.65 m on a picture spanning 1.3
    // m becomes 0.5.
    renderMaterial->setVector(kItemScale, {size.x * scale, size.y * scale, 0, 0});
    renderMaterial->setFloat(kItemIntensity, element.shaderProp_Intensity());
    const bool isTop = dir == PlanarDynamicDir::Top;
    // Set for each element, also when false, so that mirroring doesn't carry over from the element
    // drawn before.
    renderMaterial->setKeyword("_PLANAR_MIRROR_X", isTop && element.shaderProp_MirrorX());
    renderMaterial->setKeyword("_PLANAR_MIRROR_Z", isTop && element.shaderProp_MirrorZ());
}

void PlanarLightRenderer::draw(const Texture& from, RenderTarget& to, PlanarDynamicPass pass) const {
    blit(from, &to, renderMaterial.get(), static_cast<int>(pass));
}

// Turns a position in metres into picture coordinates. From above, zero is the middle and half the
// box length gives 0.5. The front and side use the absolute x or z, so both halves of the table
// share one picture. Height runs from 0 at the lower edge to 1 at the upper: with length 1 and
// yOffset -0.3, y = 0.2 gives 1 and y = -0.8 gives 0.
Vec4 PlanarLightRenderer::getUVPos(Vec4 p, PlanarDynamicDir dir) {
    const PlanarDirectionInfo& info = directionInfo(dir);
    const float scale = scaleOf(dir), height = 1 - scale * (info.boxLength / 2 + info.yOffset - p.y);
    switch (dir) {
        case PlanarDynamicDir::Top:
            return {p.x * scale, p.z * scale, 0, 0};
        case PlanarDynamicDir::Front:
            return {std::abs(p.x) * scale, height, 0, 0};
        case PlanarDynamicDir::Side:
            // Runs opposite to the front: z = 0 lies at 1, and the value falls as the distance
            // grows, so |z| = 0.25 with length 1 gives 0.75.
            return {1 - std::abs(p.z) * scale, height, 0, 0};
    }
    return {};
}

// ---- lights that move ----

void PlanarLightRenderer::render() {
    if (renderState != PlanarRenderState::Required) return;
    setPlanarDynamicEnabled(true);
    if (dynamicLightCount() < 1 || !isReady()) return;
    updateDynamicLightPositions(0);
    // Reads the static picture and writes the other one, so lights from earlier calls don't pile
    // up.
    draw(*staticBufferTop, *dynamicBuffer, PlanarDynamicPass::DynamicLights);
    // Counts only the calls that get this far while registered lights exist. Starting from 30, the
    // thirtieth such call drops references that have become empty; until then they still count in
    // dynamicLightCount but are skipped when values are collected.
    if (!temporaryDynamicLights.empty() && --ticksTilFilterTemporary <= 0) {
        std::erase_if(temporaryDynamicLights, [](const Ref<IPlanarLight>& light) { return !light; });
        ticksTilFilterTemporary = 30;
    }
}

// Collects up to cMAX_DYN_LIGHTS lights into four parallel arrays on the material. Registered
// lights take the places first, then those of the planar elements; a light that finds no place is
// neither sent nor updated.
void PlanarLightRenderer::updateDynamicLightPositions(float thresholdDeltaTime) {
    if (dynamicLightCount() == 0 || !renderMaterial) return;
    std::vector<Vec4> places, colors;
    std::vector<float> intensities, ranges;
    const auto add = [&](const IPlanarLight& light) {
        const Vec3 position = light.runtimeProp_Position();
        const Color color = light.shaderProp_Color();
        const float scale = scaleOf(PlanarDynamicDir::Top);
        // Here the table's middle lies at 0.5, unlike the top coordinates from getUVPos, where it
        // lies at 0.
        places.push_back({position.x * scale + 0.5f, 0, position.z * scale + 0.5f, 0});
        colors.push_back({color.r, color.g, color.b, color.a});
        intensities.push_back(light.shaderProp_Intensity());
        ranges.push_back(light.shaderProp_Range());
    };
    for (const Ref<IPlanarLight>& light : temporaryDynamicLights)
        if (light && places.size() < cMAX_DYN_LIGHTS) add(*light);
    for (const Ref<PlanarDynamicLight>& light : planarElements.dynamicLights)
        if (light && places.size() < cMAX_DYN_LIGHTS) {
            add(*light);
            // Comes after add, so whatever this changes reaches the shader with the next call at
            // the earliest.
            light->updateIntensity(thresholdDeltaTime);
        }
    // The arrays keep their full length, which overwrites values left from a call with more
    // lights. With 3 lights, the other 17 entries are black with intensity 0.
    places.resize(cMAX_DYN_LIGHTS);
    colors.resize(cMAX_DYN_LIGHTS, {0, 0, 0, 1});
    intensities.resize(cMAX_DYN_LIGHTS);
    ranges.resize(cMAX_DYN_LIGHTS);
    renderMaterial->setVectorArray(kDynamicLightPos, std::move(places));
    renderMaterial->setVectorArray(kDynamicLightColor, std::move(colors));
    renderMaterial->setFloatArray(kDynamicLightIntensity, std::move(intensities));
    renderMaterial->setFloatArray(kDynamicLightRange, std::move(ranges));
}

// The highest minimum rate among the element lights that are currently lit; registered lights are
// not asked. Lit lights wanting 30 and 60 give 60, and once the second goes dark the result is 30.
// It is 0 before setup or when none is lit.
int PlanarLightRenderer::getMaxFPS() const {
    int fastest = 0;
    if (isSetup)
        for (const Ref<PlanarDynamicLight>& light : planarElements.dynamicLights)
            if (light && light->shaderProp_Intensity() > 0) fastest = std::max(fastest, light->runtimeProp_MinFPS());
    return fastest;
}

// ---- the pictures' life ----

void PlanarLightRenderer::reset() {
    if (!isSetup) setup();
    // Drops the elements and detaches the global textures but keeps the buffers, so the next setup
    // can reuse them. With isSetup false, isReady is false too, even though hasStaticTexture stays
    // as it was.
    planarElements = {};
    clearShaderRenderTextures();
    isSetup = false;
}

void PlanarLightRenderer::resetLightingBuffers(PlanarResetFeature feature) {
    if (renderState != PlanarRenderState::Required) return;
    // The passes below dereference the material and the buffers, which exist whenever isSetup is
    // true.
    if (!isSetup) setup();
    const auto apply = [&](PlanarDynamicPass pass, std::initializer_list<RenderTarget*> buffers) {
        for (RenderTarget* const buffer : buffers)
            RenderTextureUtils::applyShaderPass(*buffer, *renderMaterial, static_cast<int>(pass));
    };
    const auto statics = {staticBufferFront.get(), staticBufferSide.get(), staticBufferTop.get()};
    switch (feature) {
        case PlanarResetFeature::All:
            apply(PlanarDynamicPass::StaticInit, statics);
            apply(PlanarDynamicPass::StaticInit, {dynamicBuffer.get()});
            break;
        case PlanarResetFeature::StaticBuffers:
            // The static cases leave dynamicBuffer alone, so the top picture from getBuffer
            // changes only with the next bake or render that draws.
            apply(PlanarDynamicPass::StaticInit, statics);
            break;
        case PlanarResetFeature::StaticShadows:
            apply(PlanarDynamicPass::StaticShadowReset, statics);
            break;
        case PlanarResetFeature::StaticLight:
            apply(PlanarDynamicPass::StaticLightReset, statics);
            break;
        case PlanarResetFeature::DynamicLight:
            apply(PlanarDynamicPass::StaticInit, {dynamicBuffer.get()});
            break;
        case PlanarResetFeature::ShaderUsage:
            break;
    }
}

// The flag is cleared now and read again at the end of the frame. If setup runs in between, as
// when new elements are baked in the same frame, it is true again and the pictures stay.
void PlanarLightRenderer::unloadRenderTexturesAtEndOfFrame() {
    preserveNewRenderTextures = false;
    startRoutine(unloadLater());
}

Routine PlanarLightRenderer::unloadLater() {
    co_yield endOfFrame();
    if (!preserveNewRenderTextures) unloadRenderTextures();
}

void PlanarLightRenderer::unloadRenderTextures() {
    // The global properties are detached before the targets are released, so the shaders aren't
    // left pointing at released ones.
    clearShaderRenderTextures();
    isSetup = hasStaticTexture = false;
    bool hadAny = false;
    for (std::shared_ptr<RenderTarget>* const buffer :
         {&dynamicBuffer, &staticBufferTop, &staticBufferSide, &staticBufferFront})
        if (*buffer) {
            (*buffer)->release();
            // Gives up only this object's share. Whoever got the target from getBuffer may still
            // hold it, but it has been released.
            buffer->reset();
            hadAny = true;
        }
    // The asset cleanup is skipped when there was nothing to free, for example on destruction
    // after an unloading.
    if (hadAny) AssetUtil::cleanupAssets("PlanarLightRenderer").done();
}

std::shared_ptr<RenderTarget> PlanarLightRenderer::getBuffer(PlanarDynamicDir dir) const {
    return dir == PlanarDynamicDir::Side    ? staticBufferSide
           : dir == PlanarDynamicDir::Front ? staticBufferFront
                                            : dynamicBuffer;
}

void PlanarLightRenderer::setPlanarDynamicEnabled(bool isEnabled) {
    // std::exchange stores the new state and returns the old one, so the global is written only on
    // a change.
    if (std::exchange(planarDynamicShadersEnabled, isEnabled) != isEnabled)
        globalProperties().setFloat(kUsePlanarDynamic, isEnabled ? 1 : 0);
}

void PlanarLightRenderer::setShaderRenderTextures() {
    setPlanarDynamicEnabled(true);
    // Globally the top is the static picture without moving lights, whereas getBuffer gives out
    // dynamicBuffer for it.
    globalProperties().setTexture(kPlanarDynamicTop, staticBufferTop);
    globalProperties().setTexture(kPlanarDynamicFront, staticBufferFront);
    globalProperties().setTexture(kPlanarDynamicSide, staticBufferSide);
}

void PlanarLightRenderer::clearShaderRenderTextures() {
    setPlanarDynamicEnabled(false);
    for (const PropertyId id : {kPlanarDynamicTop, kPlanarDynamicFront, kPlanarDynamicSide})
        globalProperties().setTexture(id, nullptr);
}
