/*
 * Connects the canvas code to the engine: one function registers the component types, the other
 * enters the recurring work into the phases of a frame. Pointer events, layout and overlays become
 * steps of the frame, while canvases and world texts are added as sources of things to draw.
 */
#include "engine/canvas/Interface.h"

#include "engine/async/Frame.h"
#include "engine/base/TypeDescription.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/Toggle.h"
#include "engine/canvas/WorldTexts.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"

void registerCanvasTypes() {
    registerTypes<Canvas, CanvasGroup, RectMask, Graphic, Image, RawImage, RoundedRect, Text>();
    registerTypes<LayoutElement, HorizontalLayoutGroup, VerticalLayoutGroup, GridLayoutGroup, ContentSizeFitter,
                  AspectRatioFitter>();
    registerTypes<EventTrigger, Selectable, Button, Toggle, ToggleGroup, Slider>();
}

void hookCanvases(Frame& frame) {
    loadTheme();
    // The event system and the input are asked for anew at each call, not captured once.
    frame.add(Phase::input, "pointer events", [] { eventSystem().update(gameInput()); });
    frame.add(Phase::layout, "canvases", updateCanvasLayout);
    addDrawSource(addCanvasDrawItems);
    addDrawSource(addWorldTexts);
    frame.add(Phase::draw, "overlays", [] { drawOverlayCanvases(); });
}
