// The glowing sights of the later tables. In a show two fronts of light run round the rails from a pocket, and the side
// glows flash.
#pragma once
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/table/render/parts/TableAnimationSelection.h"

class Renderer;

class TableGuidelineGlows : public Component, public ITableEffectController {
public:
    static void describe(TypeDescription<TableGuidelineGlows>& type);

    float baseGlowValue = 0.5f;
    Color baseGlowColor = Color::white();
    float animationTime = 1.55f;
    float glowFadeInRate = 4, glowFadeOutRate = 1;  // a second
    std::vector<Ref<Renderer>> topGlows;            // a ring round the table
    std::vector<Ref<Renderer>> sideGlows;
    std::vector<int> lightByPocket;  // each pocket lies between this glow and the next

    void startAnimation(int pocketIdx) override;  // without a pocket only the side glows flash
    void stopAnimation() override;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void advanceChase();
    void setSideGlow(float value);
    void tint(Renderer& glow, float intensity) const;

    std::vector<float> glowIntensity, glowTarg;
    bool inAnimation = false;
    int animPocketIdx = 0;
    float animTime = 0;  // 0 to 1
};
