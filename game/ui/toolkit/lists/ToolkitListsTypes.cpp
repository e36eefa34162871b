/*
 * Passes the list toolkit's types to `registerType` in one function: layout helpers, item actions,
 * scroll navigation, and last the scrolling list with the component that fills it.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/lists/LayoutHelpers.h"
#include "game/ui/toolkit/lists/ListModels.h"
#include "game/ui/toolkit/lists/ScrollNavigation.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

// A component is listed here by its own type. `TavGeneralScrollSettings` and `InstantiationItem`
// also have a `describe`, but they are plain structs held in fields of the last two components,
// and they have no entry here.
void registerToolkitListsTypes() {
    registerType<ResponsiveGridLayoutGroup>();
    registerType<ResponsiveGridPaddingAdjuster>();
    registerType<LayoutElementAspectRatio>();
    registerType<LayoutItemEvent>();
    registerType<LayoutItemEventManager>();
    registerType<LayoutDisabler>();
    registerType<LayoutDisablerIgnore>();
    registerType<TavGeneralExpandableItemAction>();
    registerType<TavGeneralGoToItemAction>();
    registerType<TavGeneralEquipItemAction>();
    registerType<TavGeneralSelectionAction>();
    registerType<TavGeneralLayoutElement>();
    registerType<TavGeneralReferences>();
    registerType<TavGeneralScrollSnap>();
    registerType<TavGeneralScrollPagination>();
    registerType<TavGeneralScrollButtonNavigation>();
    registerType<TavGeneralScrollTo>();
    registerType<ScrollSnapScrollToPage>();
    registerType<ScrollPositionToRawImageUV>();
    registerType<ScrollPositionToTransformRotation>();
    registerType<TavGeneralScrollAdapter>();
    registerType<TavGeneralInstantiation>();
}
