// Two decorations of the later tables that answer a pot: globes of lightning on the corners, and lasers over the rails.
#pragma once
#include <array>
#include <vector>

#include "engine/base/Random.h"
#include "engine/graphics/PropertySet.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/table/render/parts/TableAnimationSelection.h"

class CheapLineRenderer;
class ParticleSystem;
class Renderer;

// An arc drifts towards its targets.
struct PlasmaGlobeArc {
    Color color{0, 0, 0, 0}, colorTarg{0, 0, 0, 0};
    Vec3 dir, dirTarg;  // in the globe's space
    float speed = 0.2f, intensity = 0, intensityTarg = 0;

    void drift(float seconds);
};

// Five arcs wander from an orb to the glass around it. In a show they flare up to both sides of the forward axis.
class PlasmaGlobe : public Component, public ITableEffectController, public IFadeable {
public:
    static constexpr std::size_t arcCount = 5;  // the glass's shader takes as many
    static void describe(TypeDescription<PlasmaGlobe>& type);

    float arcMinSpeed = 0.1f, arcMaxSpeed = 2;
    int arcChanceChooseNewDir = 500, arcChanceChooseNewSpeed = 500, arcChanceChooseNewColor = 500;  // in 1000
    float innerRad = 0.1f, outerRad = 0.2f;
    float animationTime = 2;
    std::vector<Ref<CheapLineRenderer>> elecArcs;
    Ref<Renderer> glass, centerOrb;  // the glass has a material for its near side and one for its far side

    void setFadeValue(float value) override;
    void startAnimation(int pocketIdx) override;
    void stopAnimation() override;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void chooseNewTargets(PlasmaGlobeArc& arc);
    void showArc(std::size_t index);
    void showFade();

    Random random;  // its own, since computer players draw from the shared one
    std::array<PlasmaGlobeArc, arcCount> arcData;
    PropertySet glassBlock;
    float animatedFadeValue = 1;
    bool hasNewAnimatedFadeValue = true;
    bool inAnimation = false;
    float animationCompletion = 0;
};

// The rectangle on which the beams lie; each stops `radius` short of its corners.
struct TableLaserGroupPositions {
    static void describe(TypeDescription<TableLaserGroupPositions>& type);
    float yOffset = 0.454f, xHalf = 1.312f, zHalf = 0.804f, radius = 0.195f;
};

// Dark but for a show, in which a beam runs along each side and strikes sparks where it ends.
class TableLaserGroup : public Component, public ITableEffectController {
public:
    static void describe(TypeDescription<TableLaserGroup>& type);

    TableLaserGroupPositions positions;
    Curve intensityOverTime;  // from 0 to 1
    float animationTime = 3;
    std::vector<Ref<CheapLineRenderer>> lrs;  // the two long sides, then the two short ones
    std::vector<Ref<Renderer>> impacts;       // in the same order
    std::vector<Ref<ParticleSystem>> particles;

    void startAnimation(int pocketIdx) override;
    void stopAnimation() override;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void layBeam(std::size_t index, Vec3 middle, Vec3 halfWay);
    void applyIntensity(float intensity);

    bool inAnimation = false, prtAndImpactsAreOn = false;
    float curAnimationTime = 0;  // 0 to 1
};
