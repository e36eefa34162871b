// Dims the whole scene for effects. Who wants it dark for longer has to say so again.
#pragma once
#include "game/core/startup/ComponentSingleton.h"

class GlobalRenderEffectsManager : public ComponentSingleton<GlobalRenderEffectsManager> {
public:
    static void describe(TypeDescription<GlobalRenderEffectsManager>& type);
    static constexpr float cTIME_TO_RESET_DIM = 10;

    void setDimValue(float value);  // 0 to 1
    float dim() const { return currentDim; }

protected:
    void onWake() override;
    void onFixedStep() override;

private:
    float sinceSetDim = 0, currentDim = 0;
};
