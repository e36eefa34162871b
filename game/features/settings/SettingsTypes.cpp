/*
 * Registers the components of the settings, help and developer screens with the type system, one
 * call for each class. The developer screens are registered without a condition; whether they can
 * be reached is decided elsewhere.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/settings/developer/DeveloperScreens.h"
#include "game/features/settings/screens/HelpScreens.h"
#include "game/features/settings/screens/SettingsScreenController.h"

void registerSettingsTypes() {
    registerType<SettingsScreenController>();
    registerType<LanguageSettingsController>();
    registerType<HelpScreenController>();
    registerType<HelpRowItem>();
    registerType<RateUsModalController>();
    registerType<UserIdsSettingsUIWidget>();
    registerType<UIWidgetOpenPredefinedURL>();
    registerType<UpdateViewCountAndHideSceneObjectBasedOnClientSetting>();

    registerType<DebugPasswordModalController>();
    registerType<UIUnitTestController>();
    registerType<UIUnitTestScreenController>();
}
