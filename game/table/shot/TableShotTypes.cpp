#include "game/table/shot/TableShotTypes.h"

#include "engine/base/Described.h"
#include "engine/base/TypeDescription.h"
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
#include "game/table/shot/PlaneListener.h"
#include "game/table/shot/PreviewLinesController.h"
#include "game/table/shot/ShotController.h"
#include "game/table/shot/SimBasedPreviewLine.h"
#include "game/table/shot/SpriteRendererTableOverlay.h"
#include "game/table/shot/TableOverlayLine.h"

void registerTableShotTypes() {
    registerTypes<InputOutput, InputControl, BallInputControl, PlaneListener, CircleTapAnimation, InputDrag,
                  InputPanZoomRotate, CircleMovementAreaHighLight, ShotController>();
    registerTypes<NewCueStickController, CueStickAnimator, PreviewLinesController, SimBasedPreviewLine,
                  TableOverlayLine, SpriteRendererTableOverlay>();
    registerTypes<DraggableShotSlider, SpinButtonController, AngleButtonController, H2HSpinButtonController,
                  H2HAngleButtonController>();
}
