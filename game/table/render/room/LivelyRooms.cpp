/*
 * Moves the light effects of two rooms. The arena places copies of its lamp and flare templates in
 * its first frame, then lets each beam's foot drift between random spots while the room is in the
 * player's view. The sphere room picks its material by the cloth when the table is synced; a
 * potted ball starts a glow, which the frame step eases in and out and sends to the sphere's
 * block.
 */
#include "game/table/render/room/LivelyRooms.h"

#include "engine/async/Clock.h"
#include "engine/graphics/Renderer.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/CheapLineRenderer.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/render/parts/BallSetData.h"
#include "game/table/render/shaders/BlockPropertyController.h"

// ---- spotlights ----

void ArenaEnvironmentController::describe(TypeDescription<ArenaEnvironmentController>& type) {
    using Arena = ArenaEnvironmentController;
    type.name("ArenaEnvironmentController")
        .base<DefaultEnvironmentController>()
        .field("color0", &Arena::color0)
        .field("color1", &Arena::color1)
        .field("positionRandomness", &Arena::positionRandomness)
        .field("spotMinSpeed", &Arena::spotMinSpeed)
        .field("spotMaxSpeed", &Arena::spotMaxSpeed)
        .field("spotWidth", &Arena::spotWidth)
        .field("floorLevel", &Arena::floorLevel)
        .field("spotCountPeriod", &Arena::spotCountPeriod)
        .field("spotCountFrequency", &Arena::spotCountFrequency)
        .field("flareCountPeriod", &Arena::flareCountPeriod)
        .field("flareCountFrequency", &Arena::flareCountFrequency)
        .field("spotlightTemplate", &Arena::spotlightTemplate)
        .field("flareTemplate", &Arena::flareTemplate)
        .field("spotlightLocatorRoot", &Arena::spotlightLocatorRoot)
        .field("flareLocatorRoot", &Arena::flareLocatorRoot);
}

// Without a template or a root the list comes back empty. With a period of zero or less the
// children are not grouped, and `frequency` caps how many get a copy.
std::vector<Object*> ArenaEnvironmentController::placeCopies(const std::shared_ptr<Template>& source,
                                                             const Transform* root, int period, int frequency) {
    std::vector<Object*> copies;
    for (int i = 0; source && root && i < root->object().childCount(); ++i) {
        // Period 4 with frequency 2 takes children 0, 1, 4, 5, 8 and so on; a frequency of 0 takes
        // none.
        if ((period > 0 ? i % period : i) >= frequency) continue;
        Object& copy = *copies.emplace_back(instantiate(source, &object()));
        copy.transform().setPosition(root->object().child(i)->transform().position());
        copy.setLayerOfTree(object().layer);
    }
    return copies;
}

void ArenaEnvironmentController::onFirstFrame() {
    for (Object* const copy :
         placeCopies(spotlightTemplate, spotlightLocatorRoot.get(), spotCountPeriod, spotCountFrequency)) {
        const Vec3 lamp = copy->transform().position(), below{lamp.x, floorLevel, lamp.z};
        auto* const line = copy->getComponent<CheapLineRenderer>();
        line->setWidth(spotWidth);
        line->setPositions(lamp, below, true);
        // applyCameraSettings reaches only copies already in the lists, so a new one must take the
        // current view here.
        line->setVisibility(isIn3DView());
        // Target equals position and the timer starts at 0, so the beam stands still until move()
        // runs the timer below zero and picks a target.
        spotlights.push_back({line, lamp, below, below, color0, color0});
    }
    for (Object* const copy : placeCopies(flareTemplate, flareLocatorRoot.get(), flareCountPeriod, flareCountFrequency))
        flares.emplace_back(copy->getComponent<Renderer>())->setEnabled(isIn3DView());
}

void ArenaEnvironmentController::onFrame() {
    DefaultEnvironmentController::onFrame();
    // Seen from above, the beams freeze with their timers and later go on from the same place.
    if (!isIn3DView()) return;
    for (SpotlightHandle& light : spotlights) move(light, gameClock().deltaTime());
}

void ArenaEnvironmentController::move(SpotlightHandle& light, float seconds) {
    static const PropertyId tint = propertyId("_TintColor");
    // Covers a share of the remaining way, so the beam slows towards its target: at speed 1.5 a
    // frame of 0.02 s covers 3%. The clamp keeps a long frame from overshooting.
    light.curPos = lerp(light.curPos, light.targPos, clamp01(seconds * light.speed));
    light.curColor = lerp(light.curColor, light.colorTarg, clamp01(seconds * 0.5f));
    light.renderer->setEndPosition(light.curPos);
    light.renderer->Block().setColor(tint, light.curColor);
    light.renderer->applyBlock();
    light.tilRandomChange -= seconds;
    if (light.tilRandomChange < 0) chooseTarget(light);
}

void ArenaEnvironmentController::chooseTarget(SpotlightHandle& light) {
    // The height grows with the distance from the origin: 0 up to 12 units out, 6 at 25, 12 from
    // 38 on. The larger of both axes counts, so a spot at x 25, z 5 lies 6 above the floor.
    const auto heightOfStands = [](float place) { return 12 * clamp01((std::fabs(place) - 12) / 26); };
    // Measured from the lamp, not from the last target, so the beam cannot stray further with
    // time.
    const float x = light.centerPos.x + random.range(-positionRandomness, positionRandomness);
    const float z = light.centerPos.z + random.range(-positionRandomness, positionRandomness);
    light.targPos = {x, floorLevel + std::max(heightOfStands(x), heightOfStands(z)), z};
    light.speed = random.range(spotMinSpeed, spotMaxSpeed);
    light.colorTarg = lerp(color0, color1, random.range(0.f, 1.f));
    light.tilRandomChange = random.range(1.f, 3.f);
}

void ArenaEnvironmentController::applyCameraSettings(bool is3D, bool force) {
    DefaultEnvironmentController::applyCameraSettings(is3D, force);
    for (const SpotlightHandle& light : spotlights) light.renderer->setVisibility(is3D);
    for (const Ref<Renderer>& flare : flares) flare->setEnabled(is3D);
}

// ---- the sphere ----

void SciFiEnvironmentController::describe(TypeDescription<SciFiEnvironmentController>& type) {
    using SciFi = SciFiEnvironmentController;
    type.name("SciFiEnvironmentController")
        .base<DefaultEnvironmentController>()
        .field("ballSunkAnimationTime", &SciFi::ballSunkAnimationTime)
        .field("ballSunkAnimationFadeRate", &SciFi::ballSunkAnimationFadeRate)
        .field("sphereStages", &SciFi::sphereStages)
        .field("ballSetData", &SciFi::ballSetData)
        .field("sphereBlock", &SciFi::sphereBlock);
}

void SciFiEnvironmentController::syncWithTable(TableLoadMethod loadMethod,
                                               const std::map<TablePartType, TableComponentHandle>& components) {
    // An empty list must leave here, since size() - 1 below would wrap round.
    if (!sphereBlock || sphereStages.empty()) return;
    const auto felt = components.find(TablePartType::felt);
    // Stage 0 serves when the table has no felt component of its own. A stage past the end gets
    // the last material: stage 5 of 3 gives index 2.
    const int stage =
        loadMethod == TableLoadMethod::SetOfComponents && felt != components.end() ? felt->second.stage : 0;
    sphereBlock->setSharedMaterial(sphereStages[std::min(static_cast<std::size_t>(stage), sphereStages.size() - 1)]);
}

void SciFiEnvironmentController::ballEnteredPocket(BallListener* ball, BallEnterPocketEventType eventType) {
    if (eventType != BallEnterPocketEventType::PlayerBall || !ball || ball->poolBall->isHidden()) return;
    const BallInstanceData* const paint = ballSetData ? ballSetData->lookOf(*ball->poolBall) : nullptr;
    startBallSunkAnimation(paint ? paint->vfxColor : Color::white());
}

void SciFiEnvironmentController::startBallSunkAnimation(Color color) {
    // A first ball shows its own colour from intensity 0; one that drops during a glow restarts
    // the time and lets the colour ease over from the present one.
    if (!glow) glow = Glow{color, color};
    glow->colorTarget = color;
    glow->timeLeft = ballSunkAnimationTime;
}

void SciFiEnvironmentController::onFrame() {
    static const PropertyId color = propertyId("_SunkBallColor"), intensity = propertyId("_SunkBallIntensity");
    DefaultEnvironmentController::onFrame();
    if (!glow || !sphereBlock) return;
    const float seconds = gameClock().deltaTime(), share = seconds * ballSunkAnimationFadeRate;
    glow->timeLeft -= seconds;
    glow->color = lerp(glow->color, glow->colorTarget, clamp01(share / 2));
    // The goal lies below zero because an eased value only creeps up on its goal and would linger
    // just above 0. From 1, with a share of 0.1, it passes zero in the 18th frame.
    glow->intensity = lerp(glow->intensity, glow->timeLeft > 0 ? 1 : -0.2f, clamp01(share));
    sphereBlock->setColor(color, glow->color);
    sphereBlock->setFloat(intensity, std::max(glow->intensity, 0.f));
    // Comes after the values are set, so the last intensity the sphere gets is 0.
    if (glow->intensity <= 0 && glow->timeLeft <= 0) glow.reset();
}
