/*
 * Registers the widget types of this folder with the type system, one call for each class, so that
 * a single call from outside covers them all. The headers are here because each call names a
 * class. It keeps no state and returns nothing.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/widgets/Backgrounds.h"
#include "game/ui/widgets/ConsentModals.h"
#include "game/ui/widgets/CurrencyCustomizer.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/CustomImageController.h"
#include "game/ui/widgets/DownloadBarController.h"
#include "game/ui/widgets/EntryWarningModalController.h"
#include "game/ui/widgets/GuildPicController.h"
#include "game/ui/widgets/HudWidgets.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/WebImage.h"

// A new widget of this folder that is to be registered here needs two additions: its header above
// and a line of its own in this list. The calls take no arguments, so whatever a type has to tell
// about itself must come from the type.
void registerWidgetTypes() {
    registerType<UISpriteManager>();
    registerType<CurrencySpawnerController>();
    registerType<CurrencyCustomizerWidgetController>();
    registerType<CurrencyCustomizerWidgetItem>();
    registerType<HudViewSettings>();
    registerType<GameButtonController>();
    registerType<CommonPoolGameUIInterface>();
    registerType<GemsCurrencyDisplayUIWidget>();
    registerType<EquipableItemUIWidget>();
    registerType<HideObjectBasedOnClientSettingViewCount>();
    registerType<BackgroundLeagueRewardsController>();
    registerType<GlobeBackgroundController>();
    registerType<CustomImageController>();
    registerType<WebImage>();
    registerType<GuildPicController>();
    registerType<ProfilePicController>();
    registerType<PlayingOnTableUIWidget>();
    registerType<UserPicAndTrophy>();
    registerType<DownloadBarController>();
    registerType<EntryWarningModalController>();
    registerType<AppTrackingController>();
    registerType<PrivacyPolicyModalController>();
    registerType<TargetedAdsModalController>();
}
