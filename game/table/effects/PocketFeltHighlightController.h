// A glow on the cloth at a pocket.
#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/effects/IGameplayRenderEffect.h"

class BlockPropertyController;
class PocketListener;

class PocketFeltHighlightController : public Component, public IGameplayRenderEffect {
public:
    static void describe(TypeDescription<PocketFeltHighlightController>& type);

    PocketFeltHighlightController& init(PocketListener& listener);
    int id() const { return pocketId; }
    void setPosition(Vec3 position);  // on the cloth, whatever its height
    void animateOn(bool /*allowSFX*/) override { targIntensity = 1; }
    void animateOff(bool /*playSFX*/) override { targIntensity = 0; }
    void reset();

protected:
    void onWake() override { reset(); }
    void onFrame() override;

private:
    void sendValues();

    float fadeInRate = 2, fadeOutRate = 2;  // a second
    Ref<BlockPropertyController> block;
    float intensity = 0, targIntensity = 0;
    int pocketId = -1;
};
