#include "engine/scene/Layers.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/BackKey.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockController.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/popups/GenericModalController.h"
#include "game/ui/framework/popups/Notifications.h"
#include "game/ui/framework/popups/Scrims.h"

void registerFrameworkTypes() {
    nameLayer(5, "UI");
    registerType<UIView>();
    registerType<UIScreen>();
    registerType<DismissButton>();
    registerType<GrowModalWithScrim>();
    registerType<UILayer>();
    registerType<UIManager>();
    registerType<TemplateAssets>();
    registerType<BackKey>();
    registerType<InputLockManager>();
    registerType<InputLockController>();
    registerType<GenericModalController>();
    registerType<NotificationController>();
    registerType<AutoDismissNotification>();
}
