/*
 * Names the UI's scene layer and registers the framework's component types with the engine, from
 * views, layers and popups to labels, timers and small widgets. It has no state and makes no
 * objects. What a type is called and which fields it offers is set in its own describe method,
 * such as those of UIManager and BackKey, so a renamed field is changed there and not here.
 */
#include "engine/scene/Layers.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/BackKey.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockController.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/popups/GenericModalController.h"
#include "game/ui/framework/popups/Notifications.h"
#include "game/ui/framework/popups/Scrims.h"
#include "game/ui/framework/text/LocalizedTexts.h"
#include "game/ui/framework/text/NumberLabels.h"
#include "game/ui/framework/text/Timers.h"
#include "game/ui/framework/widgets/ColorPaletteSetter.h"
#include "game/ui/framework/widgets/FrameRate.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/framework/widgets/SmallWidgets.h"

void registerFrameworkTypes() {
    // This is a numbered layer of the scene, not a LayerType: those stand for UILayer objects,
    // which UIManager finds by name.
    nameLayer(5, "UI");
    registerType<UIView>();
    registerType<UIScreen>();
    registerType<DismissButton>();
    registerType<GrowModalWithScrim>();
    registerType<UILayer>();
    registerType<UIManager>();
    registerType<TemplateAssets>();
    // Its description lists no fields, so the two callbacks can't come from a description's data;
    // code has to set them at run time.
    registerType<BackKey>();
    registerType<InputLockManager>();
    registerType<InputLockController>();
    registerType<GenericModalController>();
    registerType<NotificationController>();
    registerType<AutoDismissNotification>();
    registerType<ToastPlace>();

    registerType<LocalizedTextField>();
    registerType<LocLabel>();
    registerType<RandomLoadingMessages>();
    registerType<CurrencyLabelFormatter>();
    registerType<TextCounter>();
    registerType<BasicTimerController>();
    registerType<TutorialBox>();
    registerType<SpotlightController>();
    registerType<YieldsToPopups>();
    registerType<WaitForServerWidget>();
    registerType<LoadingVisualHelperController>();
    registerType<OnOffToggleController>();
    registerType<SliderWithInput>();
    registerType<BulletPointUIElement>();
    registerType<LabelValueCell>();
    registerType<ActionRelay>();
    registerType<ColorPaletteSetter>();
    registerType<FPS>();
}
