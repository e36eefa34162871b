/*
 * Registers the component types of the table's shot controls, input and preview lines with the
 * type system, in one call. The headers are needed for the full class definitions, not just the
 * names. Some classes, such as `SpinButtonController`, have no include of their own here and
 * arrive through another header, so an include that looks unneeded may still carry one.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/shot/BallInputControl.h"
#include "game/table/shot/CircleMovementAreaHighLight.h"
#include "game/table/shot/CircleTapAnimation.h"
#include "game/table/shot/CueStickAnimator.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/table/shot/InputDrag.h"
#include "game/table/shot/InputOutput.h"
#include "game/table/shot/InputPanZoomRotate.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/table/shot/OpponentsPanel.h"
#include "game/table/shot/PanZoomRotateTest.h"
#include "game/table/shot/PlaneListener.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/SeeThroughControl.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/SimBasedPreviewLine.h"
#include "game/table/shot/SpriteRendererTableOverlay.h"
#include "game/table/shot/TableOverlayLine.h"

// A new component of this group needs its line here and a header that defines it. A base such as
// `BaseTableOverlay` has no line; the derived types name it in `describe`.
void registerTableShotTypes() {
    registerType<InputOutput>();
    registerType<InputControl>();
    registerType<BallInputControl>();
    registerType<PlaneListener>();
    registerType<CircleTapAnimation>();
    registerType<InputDrag>();
    registerType<PanZoomRotateTest>();
    registerType<InputPanZoomRotate>();
    registerType<CircleMovementAreaHighLight>();
    registerType<ShotController>();
    registerType<NewCueStickController>();
    registerType<CueStickAnimator>();
    registerType<PreviewLinesController>();
    registerType<SimBasedPreviewLine>();
    registerType<TableOverlayLine>();
    registerType<SpriteRendererTableOverlay>();
    registerType<DraggableShotSlider>();
    registerType<SeeThroughControl>();
    registerType<SpinButtonController>();
    registerType<AngleButtonController>();
    registerType<H2HSpinButtonController>();
    registerType<H2HAngleButtonController>();
}
