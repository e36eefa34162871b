/*
 * Runs two independent shows, each driven by its own frame method and a completion that grows from
 * 0 to 1. The globe is alive all the time: every frame its arcs drift, are written to the glass
 * and to their strips, and now and then get random new targets; a show only sets the arcs' state
 * and holds the random choices back. The lasers lie still after the first frame, and their show
 * just plays an intensity curve, from which sparks and impacts are switched.
 */
#include "game/table/render/parts/TableLightShows.h"

#include "engine/async/Clock.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/CheapLineRenderer.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

using namespace ShaderPropertyConstants;

// A show of 2 seconds advances by 0.01 in a frame of 0.02 seconds. A duration of zero or less
// counts as one second, which avoids dividing by zero.
static float shareOfThisFrame(float showSeconds) {
    return gameClock().deltaTime() / (showSeconds > 0 ? showSeconds : 1);
}

// ---- the globe ----

void PlasmaGlobeArc::drift(float seconds) {
    // Blending two unit vectors shortens them, hence the normalizing. The clamp keeps a long frame
    // from overshooting: intensity covers 0.3 of its remaining way in 0.1 seconds and simply
    // arrives after a third of a second or more.
    dir = normalize(lerp(dir, dirTarg, clamp01(seconds * speed)));
    color = lerp(color, colorTarg, clamp01(seconds));
    intensity = lerp(intensity, intensityTarg, clamp01(3 * seconds));
}

void PlasmaGlobe::describe(TypeDescription<PlasmaGlobe>& type) {
    using C = PlasmaGlobe;
    type.name("PlasmaGlobe")
        .base<Component>()
        .field("arcMinSpeed", &C::arcMinSpeed)
        .field("arcMaxSpeed", &C::arcMaxSpeed)
        .field("arcChanceChooseNewDir", &C::arcChanceChooseNewDir)
        .field("arcChanceChooseNewSpeed", &C::arcChanceChooseNewSpeed)
        .field("arcChanceChooseNewColor", &C::arcChanceChooseNewColor)
        .field("innerRad", &C::innerRad)
        .field("outerRad", &C::outerRad)
        .field("animationTime", &C::animationTime)
        .field("elecArcs", &C::elecArcs)
        .field("glass", &C::glass, required)
        .field("centerOrb", &C::centerOrb, required);
}

void PlasmaGlobe::onFirstFrame() {
    static const PropertyId radii = propertyId("_GlassRads");
    for (std::size_t i = 0; i < arcCount; ++i) {
        arcData[i].dir = arcData[i].dirTarg = normalize(random.pointInUnitSphere());
        // With fewer strips than arcs, at() throws here; showArc later indexes the same list
        // without a check.
        elecArcs.at(i)->Block().setVector(radii, {innerRad, outerRad, 0, 0});
    }
}

void PlasmaGlobe::setFadeValue(float value) {
    // Only notes a changed value; the next frame writes it, so several calls in one frame cost one
    // update.
    if (std::exchange(animatedFadeValue, value) != value) hasNewAnimatedFadeValue = true;
}

void PlasmaGlobe::startAnimation(int) {
    inAnimation = true;
    animationCompletion = 0;
    float side = 1;
    for (PlasmaGlobeArc& arc : arcData) {
        // Arcs 0, 2 and 4 lean to +x, 1 and 3 to -x, each halfway between the side and the forward
        // axis; 0.707 brings the diagonal to about unit length before the scatter. Direction jumps
        // at once, while intensity only gets a target and so flares up over several frames.
        const Vec3 diagonal = Vec3{std::exchange(side, -side), 0, 1} * 0.707f;
        arc.dir = arc.dirTarg = normalize(diagonal + random.pointInUnitSphere() * 0.3f);
        arc.intensityTarg = 1;
        arc.speed = 2 * arcMaxSpeed;
    }
}

void PlasmaGlobe::stopAnimation() { inAnimation = false; }

void PlasmaGlobe::onFrame() {
    // Must come before the arcs and the glass are shown, since it only fills their blocks, which
    // are applied further down. The flag starts true, so the first frame writes the fade as well.
    if (std::exchange(hasNewAnimatedFadeValue, false)) showFade();
    // The turn runs from 0 to 14, so an arc may choose in one frame out of 15 and in ten of them
    // none does. At 60 frames a second that is four turns a second for each arc.
    const auto whoseTurn = static_cast<std::size_t>(gameClock().frameCount()) % (3 * arcCount);
    for (std::size_t i = 0; i < arcCount; ++i) {
        arcData[i].drift(gameClock().deltaTime());
        showArc(i);
        if (!inAnimation && i == whoseTurn) chooseNewTargets(arcData[i]);
    }
    for (const int side : {0, 1}) glass->setBlock(glassBlock, side);
    if (inAnimation && (animationCompletion += shareOfThisFrame(animationTime)) > 1) stopAnimation();
}

void PlasmaGlobe::chooseNewTargets(PlasmaGlobeArc& arc) {
    constexpr int chanceOfNewIntensity = 800;
    const auto happens = [this](int chance) { return random.range(0, 1000) < chance; };
    // The random offset is no longer than the direction itself, so one choice turns an arc by a
    // right angle at most.
    if (happens(arcChanceChooseNewDir)) arc.dirTarg = normalize(arc.dir + random.pointInUnitSphere());
    if (happens(arcChanceChooseNewSpeed)) arc.speed = random.range(arcMinSpeed, arcMaxSpeed);
    if (happens(arcChanceChooseNewColor)) arc.colorTarg = fromHsv({random.range(0.f, 1.f), 1, 1});
    if (happens(chanceOfNewIntensity)) arc.intensityTarg = random.range(0.5f, 1.f);
}

// The strip stays at the globe's middle; its shader moves it out to the orb's surface.
void PlasmaGlobe::showArc(std::size_t index) {
    const auto numbered = [](const std::string& name) {
        std::array<PropertyId, arcCount> ids;
        for (std::size_t i = 0; i < arcCount; ++i) ids[i] = propertyId(name + std::to_string(i));
        return ids;
    };
    // The glass takes all arcs in one block under numbered names, _LineDir0 to _LineDir4; the ids
    // are looked up once and kept.
    static const auto directions = numbered("_LineDir"), colors = numbered("_LineColor");
    static const PropertyId direction = propertyId("_LineDir");

    const PlasmaGlobeArc& arc = arcData[index];
    const Vec3 middle = transform().position(), way = transform().rotation() * arc.dir;
    glassBlock.setVector(directions[index], {way.x, way.y, way.z, 1});
    glassBlock.setVector(colors[index], {arc.color.r, arc.color.g, arc.color.b, arc.intensity});

    CheapLineRenderer& line = *elecArcs[index];
    line.setPositions(middle + way * innerRad, middle + way * outerRad, false);
    line.Block().setColor(kColor, arc.color);
    line.Block().setVector(direction, {way.x, way.y, way.z, 0});
    line.applyBlock();
}

void PlasmaGlobe::showFade() {
    for (const Ref<CheapLineRenderer>& line : elecArcs) line->Block().setFloat(kAnimatedFadeOpacity, animatedFadeValue);
    glassBlock.setFloat(kAnimatedFadeOpacity, animatedFadeValue);
    PropertySet orbBlock;
    orbBlock.setFloat(kAnimatedFadeOpacity, animatedFadeValue);
    centerOrb->setBlock(orbBlock);
}

// ---- the lasers ----

void TableLaserGroupPositions::describe(TypeDescription<TableLaserGroupPositions>& type) {
    using C = TableLaserGroupPositions;
    type.field("yOffset", &C::yOffset).field("xHalf", &C::xHalf).field("zHalf", &C::zHalf).field("radius", &C::radius);
}

void TableLaserGroup::describe(TypeDescription<TableLaserGroup>& type) {
    using C = TableLaserGroup;
    type.name("TableLaserGroup")
        .base<Component>()
        .field("positions", &C::positions)
        .field("intensityOverTime", &C::intensityOverTime)
        .field("animationTime", &C::animationTime)
        .field("lrs", &C::lrs)
        .field("impacts", &C::impacts)
        .field("particles", &C::particles);
}

void TableLaserGroup::onFirstFrame() {
    // The beams follow each other clockwise seen from above, each ending near the corner where the
    // next begins. With the default sizes the first runs from x = -1.117 to 1.117.
    const auto [y, x, z, radius] = positions;
    layBeam(0, {0, y, z}, {x - radius, 0, 0});
    layBeam(1, {0, y, -z}, {radius - x, 0, 0});
    layBeam(2, {x, y, 0}, {0, 0, radius - z});
    layBeam(3, {-x, y, 0}, {0, 0, z - radius});
    applyIntensity(0);
}

void TableLaserGroup::layBeam(std::size_t index, Vec3 middle, Vec3 halfWay) {
    static const PropertyId scale = propertyId("_LineRendererScale"), seeds = propertyId("_Rng");
    const float span = 2 * length(halfWay);
    CheapLineRenderer& beam = *lrs.at(index);
    // The object sits at the beam's start, looks along it and is stretched to its length, all
    // before the line takes its positions from it. A half way of 1.117 gives a span of 2.234.
    beam.transform().setLocalPosition(middle - halfWay);
    beam.transform().setLocalRotation(lookRotation(halfWay, Vec3::up()));
    beam.transform().setLocalScale({beam.transform().localScale().x, 1, span});
    beam.takePositionsFromObject();

    Random random;
    const auto any = [&] { return random.range(0.f, 1.f); };
    beam.Block().setVector(scale, {span, 1, 1 / span, 0});
    beam.Block().setVector(seeds, {any(), any(), any(), any()});
    impacts.at(index)->transform().setLocalPosition(middle + halfWay);
}

void TableLaserGroup::startAnimation(int) {
    inAnimation = true;
    curAnimationTime = 0;
    for (const Ref<CheapLineRenderer>& beam : lrs) beam->setVisibility(true);
}

void TableLaserGroup::stopAnimation() {
    inAnimation = false;
    applyIntensity(0);
    for (const Ref<CheapLineRenderer>& beam : lrs) beam->setVisibility(false);
}

void TableLaserGroup::onFrame() {
    if (!inAnimation) return;
    curAnimationTime += shareOfThisFrame(animationTime);
    // At the end stopAnimation sets the intensity to 0 itself, so the beams go dark even if the
    // curve ends higher.
    curAnimationTime < 1 ? applyIntensity(intensityOverTime.evaluate(curAnimationTime)) : stopAnimation();
}

void TableLaserGroup::applyIntensity(float intensity) {
    for (const Ref<CheapLineRenderer>& beam : lrs) {
        beam->Block().setFloat(kIntensity, intensity);
        beam->applyBlock();
    }
    const bool isOn = intensity > 0.1f;
    // Sparks and impacts are touched only when the intensity crosses 0.1; otherwise play or stop
    // would be called again every frame.
    if (std::exchange(prtAndImpactsAreOn, isOn) == isOn) return;
    for (const Ref<ParticleSystem>& sparks : particles) isOn ? sparks->play(false) : sparks->stop(false);
    for (const Ref<Renderer>& impact : impacts) impact->setEnabled(isOn);
}
