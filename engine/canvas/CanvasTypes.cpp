/*
 * Passes the canvas component types to registerType: canvases and groups, graphics, layout and the
 * basic controls. The descriptions of the controls, such as Button's and Slider's, tell which
 * fields, properties and operations go by which name.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Figures.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ModelView.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/SafeArea.h"
#include "engine/canvas/ScreenWidth.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"

void registerCanvasTypes() {
    registerType<Canvas>();
    registerType<CanvasGroup>();
    registerType<RectMask>();
    registerType<Graphic>();
    registerType<Image>();
    registerType<RawImage>();
    registerType<RoundedRect>();
    registerType<Glow>();
    registerType<Ring>();
    registerType<Cutout>();
    registerType<Icon>();
    registerType<Looks>();
    registerType<ModelView>();
    registerType<SafeArea>();
    registerType<ScreenWidth>();
    registerType<Text>();
    registerType<LayoutElement>();
    registerType<HorizontalLayoutGroup>();
    registerType<VerticalLayoutGroup>();
    registerType<GridLayoutGroup>();
    registerType<ContentSizeFitter>();
    registerType<AspectRatioFitter>();
    registerType<EventTrigger>();
    // Button, Toggle and Slider name Selectable as their base in their descriptions, and it stands
    // before them here. Dropdown, registered by registerControlTypes, builds on it too.
    registerType<Selectable>();
    registerType<Button>();
    registerType<Toggle>();
    registerType<ToggleGroup>();
    registerType<Slider>();
}
