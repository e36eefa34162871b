// The described fields of this folder.
#include "engine/base/TypeDescription.h"
#include "engine/canvas/Text.h"
#include "game/table/render/effects/EffectsController.h"
#include "game/table/render/markers/CallPocketController.h"
#include "game/table/render/markers/GenericTextEffect.h"
#include "game/table/render/markers/MarkerTypes.h"
#include "game/table/render/markers/PocketRingController.h"
#include "game/table/render/markers/TargetRingController.h"

// The pocket is left out: setPocketData supplies it, and without one the text starts from its own
// position.
void GenericTextEffect::describe(TypeDescription<GenericTextEffect>& type) {
    type.name("GenericTextEffect").base<Component>().field("text", &GenericTextEffect::text);
}

// The pocket is not described, since init or setPocketData supplies it at run time.
void PocketTextController::describe(TypeDescription<PocketTextController>& type) {
    type.name("PocketTextController")
        .base<Component>()
        .field("text", &PocketTextController::text)
        .field("closedMark", &PocketTextController::closedMark);
}

// The text and the closed mark come with the base, so they are not repeated here.
void PocketRingController::describe(TypeDescription<PocketRingController>& type) {
    type.name("PocketRingController").base<PocketTextController>();
}

// No fields are needed: init supplies the pocket and the engine, and activate the callback.
void CallPocketController::describe(TypeDescription<CallPocketController>& type) {
    type.name("CallPocketController").base<Component>();
}

// getRingIndex takes the first radius that reaches the point, so the list must run from the
// innermost ring outwards.
void TargetRingController::describe(TypeDescription<TargetRingController>& type) {
    type.name("TargetRingController").base<Component>().field("radii", &TargetRingController::radii);
}

void EffectsController::describe(TypeDescription<EffectsController>& type) {
    type.name("EffectsController").base<Component>();
}

// A new marker component needs a place in this list as well as its own describe.
void registerTableMarkerTypes() {
    registerTypes<GenericTextEffect, PocketTextController, PocketRingController, CallPocketController,
                  TargetRingController, EffectsController>();
}
