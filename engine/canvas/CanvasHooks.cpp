/*
 * Ties canvases and their controls into the phases of a frame and into the drawing code.
 * hookCanvases loads the theme and then registers the callbacks.
 */
#include "engine/canvas/CanvasHooks.h"

#include "engine/async/Frame.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Dropdown.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/ModelView.h"
#include "engine/canvas/Selectable.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/WorldTexts.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"

// What is open takes the back key before the screens hear of it.
static void readKeys() {
    // The sheet is updated first and the keyboard gets the input only if the sheet is closed after
    // that. The back key is taken only while a dropdown is open; otherwise it is left for others
    // to read.
    device().sheet.update(gameInput());
    if (!device().sheet.isOpen()) device().keyboard.update(gameInput());
    if (Dropdown* const open = Dropdown::opened(); open && gameInput().takeBack()) open->hide();
    updateKeyboardStrip();
}

void hookCanvases(Frame& frame) {
    loadTheme();
    frame.add(Phase::input, "keys of controls", readKeys);
    frame.add(Phase::input, "pointer events", [] { eventSystem().update(gameInput()); });
    frame.add(Phase::input, "cursor", Selectable::showCursor);
    frame.add(Phase::layout, "canvases", updateCanvasLayout);
    addDrawPreparation(ModelView::refreshAll);
    // Model views are registered ahead of the canvases.
    addDrawPreparation(prepareCanvases);
    addDrawSource(addCanvasDrawItems);
    addDrawSource(addWorldTexts);
    addCoverCheck(hidesAllBehind);
    addOverlay(addOverlayCanvases);
}
