// Moving values for many elements that share one material. Each element has a slot in an array that all shaders see,
// and writes the slot's number into its vertices.
#pragma once
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/graphics/PropertySet.h"
#include "game/ui/toolkit/UIComponentDisabler.h"

enum class PooledShaderValueType { UV };

class IPooledShaderAnimationController {
public:
    virtual ~IPooledShaderAnimationController() = default;
    virtual Vec4 getPoolValue(PooledShaderValueType type) const = 0;
    int poolIdx = -1;  // none
};

class ShaderAnimationPool {
public:
    static constexpr const char* kShaderPoolFeature = "_USE_ANIMATION_POOL";  // keyword of materials that read it
    ShaderAnimationPool(PooledShaderValueType type, PropertyId shaderProperty, int numSlots);

    // False when all slots are taken.
    bool registerAnimator(IPooledShaderAnimationController& element);
    bool unregisterAnimator(IPooledShaderAnimationController& element);
    void updateShaderProperties() const;
    void cleanup();

private:
    const PooledShaderValueType type;
    const PropertyId shaderProperty;
    std::vector<IPooledShaderAnimationController*> slots;  // null: free
};

enum class OptimizationHandling { optimizeWhenPossible, forceOptimal, forceNotOptimal };
void describe(EnumDescription<OptimizationHandling>& type);

// A graphic with a slot of its own. Without a pool it is animated directly.
class BasePooledUIShaderAnimationController : public MeshEffect,
                                              public IPooledShaderAnimationController,
                                              public IDisableUIWhenInvisible {
public:
    static void describe(TypeDescription<BasePooledUIShaderAnimationController>& type);
    void modify(UiMesh& mesh) override;

protected:
    void onFirstFrame() override;
    virtual void tryRegister() {}  // for those who know a pool: sets `isRegistered`
    bool useOldAnimationMethod() const;

    OptimizationHandling optimizationHandling = OptimizationHandling::forceNotOptimal;
    bool forceAnimatedShader =
        false;  // the graphic gets a material of its own that reads the pool: "UIAnimated" unless it has one
    bool isRegistered = false;
};
