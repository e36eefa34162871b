/*
 * Keeps a cue model at the object that aims it, lifted and tilted to suit the view, and feeds its
 * shadow's shader the two ends of the cue. onLate does this at the stage for followers: first the
 * placing, then the shadow, which takes the positions just set. The view and angle setters only
 * store flags that the next onLate reads.
 */
#include "game/table/render/cue/Cue3DMesh.h"

#include "engine/graphics/Renderer.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/render/shaders/BlockPropertyController.h"

void Cue3DOffsetSettings::describe(TypeDescription<Cue3DOffsetSettings>& type) {
    type.field("isEnabled", &Cue3DOffsetSettings::isEnabled)
        .field("constantVerticalOffset", &Cue3DOffsetSettings::constantVerticalOffset)
        .field("constantTiltAngle", &Cue3DOffsetSettings::constantTiltAngle)
        .field("tiltAtTableSide", &Cue3DOffsetSettings::tiltAtTableSide)
        .field("tiltNearBalls", &Cue3DOffsetSettings::tiltNearBalls);
}
void Cue3DMesh::describe(TypeDescription<Cue3DMesh>& type) {
    type.name("Cue3DMesh")
        .base<Component>()
        .field("offsetIn2D", &Cue3DMesh::offsetIn2D)
        .field("offsetIn3D", &Cue3DMesh::offsetIn3D)
        .field("endMarker", &Cue3DMesh::endMarker)
        .field("shadow", &Cue3DMesh::shadow)
        .field("useShadow", &Cue3DMesh::useShadow)
        .field("cueLayer", &Cue3DMesh::cueLayer);
}

void Cue3DMesh::hideFromCamera(bool hide) {
    if (const auto layer = layerByName(hide ? "HiddenBall" : cueLayer)) object().setLayerOfTree(*layer);
    // The call above may have moved the shadow too, so its own layer has to be set after it.
    if (shadow && !hide) shadow->object().layer = GameLayers::Ball_Layer_Num;  // it lies under the balls
}

void Cue3DMesh::placeOn(const Transform& parent) {
    constexpr float fixedLift = 0.05f, fixedTilt = 4;
    const Cue3DOffsetSettings& offset = is3DCamera ? offsetIn3D : offsetIn2D;
    // The fixed angle wins over both offsets, even over one that is not enabled.
    const bool isLifted = isFixedAngle || offset.isEnabled;
    const float lift = isFixedAngle ? fixedLift : offset.constantVerticalOffset;
    const float tilt = isFixedAngle ? fixedTilt : offset.constantTiltAngle;
    // The lift is along the world's up, so a turned parent does not bend it sideways.
    if (isLifted)
        transform().setPosition(parent.position() + Vec3::up() * lift);
    else
        transform().setLocalPosition({});
    // A negative turn about x raises the butt: the fixed angle gives -4 degrees, at 0.05 m above
    // the parent.
    transform().setLocalEulerAngles({isLifted ? -tilt : 0, 0, 0});
}

void Cue3DMesh::showShadow(bool isShown) {
    if (shadow && shadow->getRenderer()) shadow->getRenderer()->setEnabled(isShown);
}

// A cue may appear after this frame's placing: its shadow would lie where the cue was last.
void Cue3DMesh::onEnabled() { showShadow(false); }

void Cue3DMesh::onLate() {
    if (!object().parent()) return;
    placeOn(object().parent()->transform());
    if (!shadow || !endMarker) return;
    static const PropertyId start = propertyId("_ObjectPos"), end = propertyId("_ObjectEnd");
    showShadow(useShadow);
    shadow->setVector(start, transform().position());
    shadow->setVector(end, endMarker->position());
}
