// The lightning of a full break: sparks, a ring of arcs from the middle, and a second ring further out a moment later.
#pragma once
#include "engine/base/Random.h"
#include "engine/math/Curve.h"
#include "game/table/effects/CheapParticleSystemGroup.h"

class CheapLineRenderer;

class LightningShotBreak : public CheapParticleSystemGroup {
public:
    static void describe(TypeDescription<LightningShotBreak>& type);

    void playAnimation() override;
    void stopAnimation() override;
    void setArcVisibility(bool isVisible);

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    bool isInner(std::size_t arc) const { return arc < elecArcs.size() / 2; }
    void placeArc(std::size_t arc);
    void showLife(std::size_t arc, float life);

    float totalAnimationTime = 3, arcPercentageTime = 0.5f;  // seconds; the share of them in which arcs live
    Curve lifeOverTime;
    std::vector<Ref<CheapLineRenderer>> elecArcs;  // the inner ones first

    std::vector<float> arcLifetimeMult;
    std::optional<float> animationTime;  // from 0 to 1 while it plays
    Random random;                       // looks only: the shared source's order is a rule of the game
};
