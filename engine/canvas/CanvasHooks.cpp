#include "engine/canvas/CanvasHooks.h"

#include "engine/async/Frame.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/WorldTexts.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"

void hookCanvases(Frame& frame) {
    loadTheme();
    frame.add(Phase::input, "pointer events", [] { eventSystem().update(gameInput()); });
    frame.add(Phase::layout, "canvases", updateCanvasLayout);
    addDrawSource(addCanvasDrawItems);
    addDrawSource(addWorldTexts);
    frame.add(Phase::draw, "overlays", [] { drawOverlayCanvases(); });
}
