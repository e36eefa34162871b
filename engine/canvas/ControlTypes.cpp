/*
 * Registers the controls for scrolling, snapping, text entry and choosing from a list, separately
 * from the basic canvas types.
 */
#include "engine/canvas/Dropdown.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Snappers.h"
#include "engine/types/TypeDescription.h"

void registerControlTypes() {
    registerType<ScrollView>();
    registerType<Scrollbar>();
    registerType<TouchSurface>();
    registerType<ListSnapper>();
    registerType<PageSnapper>();
    registerType<InputField>();
    registerType<Dropdown>();
}
