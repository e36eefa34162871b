/*
 * Registers the component types of the list framework, one `registerType` call for each type, and
 * does nothing else. It keeps no state of its own and makes no objects. The types themselves say
 * what is exposed: each one shown with it has a static `describe` that gives its name, its base,
 * its fields and its operations.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/lists/Badges.h"
#include "game/ui/framework/lists/Effects.h"
#include "game/ui/framework/lists/Expanders.h"
#include "game/ui/framework/lists/Fitters.h"
#include "game/ui/framework/lists/ListView.h"
#include "game/ui/framework/lists/Marquee.h"
#include "game/ui/framework/lists/PassThrough.h"
#include "game/ui/framework/lists/PressEffects.h"
#include "game/ui/framework/lists/ScrollParts.h"
#include "game/ui/framework/lists/ScrollToUserInList.h"
#include "game/ui/framework/lists/SortAndFilter.h"
#include "game/ui/framework/lists/Tabs.h"
#include "game/ui/framework/lists/TweenSlider.h"

void registerListsTypes() {
    registerType<BadgeController>();
    registerType<ColorCycle>();
    registerType<FadeOnShow>();
    registerType<RectSpinner>();
    registerType<SpriteAnimator>();
    registerType<TextureAnimator>();
    registerType<GrayscaleEffect>();
    registerType<LineBetweenSprites>();
    registerType<LineBetweenTransforms>();
    registerType<ZeroRotation>();
    registerType<RestoreOriginRotations>();
    registerType<ValueToAnimatorFloat>();
    registerType<CardBackDisplay>();
    registerType<PooledRawImageUVAnimator>();
    registerType<ExpandableItem>();
    registerType<CollapsibleLayout>();
    registerType<FrameAlignmentController>();
    registerType<PageLayoutController>();
    registerType<ScaleToFitAspect>();
    registerType<OffsetAspectScale>();
    registerType<StretchAspectOffset>();
    registerType<ScaleToMaintainAspect>();
    registerType<ScaleToFitParent>();
    registerType<SyncAnchors>();
    registerType<SyncSize>();
    registerType<ListViewController>();
    // `MarqueeRun`, the shared base of `MarqueeScrollDrag` and `MarqueText`, isn't in the list: it
    // has pure virtual methods, so no object of it can exist, and its `describe` gives no name.
    // The two reach its fields through `base<MarqueeRun>()`.
    registerType<MarqueeItem>();
    registerType<MarqueeScroll>();
    registerType<MarqueeScrollDrag>();
    registerType<MarqueText>();
    // `PointerForwarder` and `DragForwarder` are left out as well, being bases only. A new
    // forwarder needs its own line here.
    registerType<PassPressEvents>();
    registerType<ScrollKeeper>();
    registerType<PassDrag>();
    registerType<GestureProcessor>();
    // The two button kinds add nothing to their base, but both must stay distinct types:
    // `LockButtonOnPress` looks for `UtilsPressEffectButton` by its type.
    registerType<PressEffectButton>();
    registerType<UtilsPressEffectButton>();
    registerType<LockButtonOnPress>();
    registerType<ButtonAudio>();
    registerType<UIScrollRect>();
    registerType<ScrollToTransformInList>();
    registerType<PooledScrollListScrollToItem>();
    registerType<KeepInView>();
    registerType<SizeScrollFromContent>();
    registerType<ScrollShadows>();
    registerType<GrowFromCenterScroll>();
    registerType<ZebraStripe>();
    registerType<ScrollToUserInList>();
    registerType<filterTagItemController>();
    registerType<SortAndFilterWidget>();
    registerType<SortItemController>();
    registerType<FilterItemController>();
    registerType<SortAndFilterController>();
    registerType<UISelectable>();
    registerType<UIToggleSelectable>();
    registerType<UITabGroup>();
    registerType<UIDropdown>();
    registerType<TabButton>();
    registerType<LoadViewTabButton>();
    registerType<LoadViewIntoLayer>();
    registerType<TweenSlider>();
    registerType<BasicProgressBarController>();
}
