/*
 * Keeps a fixed row of slots, each free or pointing to an animated element, and sends their values
 * to all shaders as one array. An element writes its slot number into its mesh, by which a shader
 * can find its value in that array. Whether it has a slot also decides, depending on its settings,
 * if it is animated directly instead. The slots are plain pointers, so an element has to be
 * unregistered before it is destroyed.
 */
#include "game/ui/toolkit/ShaderAnimationPool.h"

#include <algorithm>

#include "engine/graphics/Material.h"
#include "engine/graphics/Shader.h"
#include "engine/types/TypeDescription.h"

ShaderAnimationPool::ShaderAnimationPool(PooledShaderValueType type, PropertyId shaderProperty, int numSlots)
    : type(type), shaderProperty(shaderProperty), slots(static_cast<std::size_t>(numSlots)) {}

bool ShaderAnimationPool::registerAnimator(IPooledShaderAnimationController& element) {
    // Takes the first gap: if slots 0 and 2 are in use, the next element gets 1. The others never
    // move up, because their vertices already carry their numbers.
    const auto free = std::ranges::find(slots, nullptr);
    if (free == slots.end()) return false;
    *free = &element;
    element.poolIdx = static_cast<int>(free - slots.begin());
    return true;
}

bool ShaderAnimationPool::unregisterAnimator(IPooledShaderAnimationController& element) {
    const auto own = std::ranges::find(slots, &element);
    if (own == slots.end()) return false;
    *own = nullptr;
    element.poolIdx = -1;
    return true;
}

void ShaderAnimationPool::updateShaderProperties() const {
    std::vector<Vec4> values;
    // Free slots send a default value, so that each value's place in the array stays equal to its
    // slot number.
    for (const IPooledShaderAnimationController* const element : slots)
        values.push_back(element ? element->getPoolValue(type) : Vec4());
    globalProperties().setVectorArray(shaderProperty, std::move(values));
}

void ShaderAnimationPool::cleanup() {
    std::ranges::fill(slots, nullptr);
    // Sent once more, or shaders would keep the last values of the elements just removed.
    updateShaderProperties();
}

void describe(EnumDescription<OptimizationHandling>& type) {
    type.value("optimizeWhenPossible", OptimizationHandling::optimizeWhenPossible)
        .value("forceOptimal", OptimizationHandling::forceOptimal)
        .value("forceNotOptimal", OptimizationHandling::forceNotOptimal);
}

void BasePooledUIShaderAnimationController::describe(TypeDescription<BasePooledUIShaderAnimationController>& type) {
    type.base<MeshEffect>()
        .field("optimizationHandling", &BasePooledUIShaderAnimationController::optimizationHandling)
        .field("forceAnimatedShader", &BasePooledUIShaderAnimationController::forceAnimatedShader);
}

void BasePooledUIShaderAnimationController::onFirstFrame() {
    auto* const graphic = getComponent<Graphic>();
    if (!forceAnimatedShader || !graphic) return;
    // A copy, because the keyword set below would otherwise reach every graphic that shares the
    // material.
    const std::shared_ptr<Material> own = graphic->material()
                                              ? graphic->material()->copy()
                                              : std::make_shared<Material>(findShader("UIAnimated"), "UIAnimated");
    own->name += " (instance)";
    own->setKeyword(ShaderAnimationPool::kShaderPoolFeature, true);
    graphic->setMaterial(own);
}

bool BasePooledUIShaderAnimationController::useOldAnimationMethod() const {
    // With `forceOptimal` this is false even for an element that has no slot.
    return optimizationHandling == OptimizationHandling::forceNotOptimal ||
           (optimizationHandling == OptimizationHandling::optimizeWhenPossible && !isRegistered);
}

void BasePooledUIShaderAnimationController::modify(UiMesh& mesh) {
    // Tried again at each mesh change until it succeeds. The base `tryRegister` does nothing, so a
    // class that doesn't override it leaves its vertices as they are.
    if (!isRegistered) tryRegister();
    if (!isRegistered) return;
    const auto slot = static_cast<float>(poolIdx + 1);  // 0 is for elements without one
    // Slot 2 goes out as 3, the same on all vertices, in the second UV set; the first keeps the
    // picture's own coordinates.
    for (UiVertex& vertex : mesh.vertices) vertex.uv[1] = {slot, 0};
}
