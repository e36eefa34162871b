// The paths of the templates that code opens. A feature's own are in its `api/TemplatePaths.h`: a change here compiles
// nearly every screen anew. Letter case means nothing to `Resources`.
#pragma once

namespace TemplatePaths {

using Path = const char*;

// The frame of the game
constexpr Path Music = "Prefabs/ThemeAssets/Music";
constexpr Path BackgroundLoading = "Prefabs/Backgrounds/ui_pool_bkd_loading";
constexpr Path BackgroundTables = "Prefabs/Backgrounds/ui_pool_bkd_Tables";
constexpr Path SplashScreen = "Prefabs/Screens/ui_pool_load";
constexpr Path GameModeLoadingScreen = "Prefabs/Screens/ui_pool_load_gameMode";
constexpr Path InputLockScreen = "Prefabs/Screens/ui_pool_inputLock";
constexpr Path HUD = "Prefabs/Screens/ui_pool_HUD";
// UIManager::loadViewIntoLayer compares a path with this one exactly, to decide whether the
// layer's history starts afresh. A spelling in other letter case would still find the template but
// leave the history alone, so callers should use the constant.
constexpr Path MainMenuScreen = "Prefabs/Screens/ui_pool_mainMenu";
constexpr Path ModeSelectScreen = "Prefabs/Screens/ui_pool_modeSelect";
// UIManager::openGenericPopup fills this one from a GenericModalData, and askPlayer, tellPlayer
// and showProblem all arrive here.
constexpr Path GenericModal = "Prefabs/Modals/ui_pool_modal_generic";
// The default of UIManager::showNotification. Notifications queue by path, so one with another
// template doesn't wait for this one.
constexpr Path Notification = "Prefabs/Modals/ui_pool_modal_notification";
// showToast loads this directly into the Notification layer with its own LoadData, without going
// through showNotification and its queue.
constexpr Path AutoDismissNotification = "Prefabs/Modals/ui_pool_modal_notification_autoDismiss";
constexpr Path EntryWarningModal = "Prefabs/Modals/ui_pool_entry_warning_modal";
constexpr Path SortAndFilterModal = "Prefabs/Modals/ui_pool_modal_sort&Filter";
constexpr Path WebViewModal = "Prefabs/Modals/ui_pool_modal_webView";
constexpr Path DownloadingAssetsModal = "Prefabs/Modals/ui_pool_modal_downloadingAssets";
// Lies under Screens, unlike the other paths here whose names end in Modal, so a folder can't be
// told from the name.
constexpr Path DownloadDLCModal = "Prefabs/Screens/ui_pool_load_dlc_inGame";
constexpr Path RateUsModal = "Prefabs/Modals/ui_pool_modal_rateUs";

// Widgets
constexpr Path ToolTip = "Prefabs/Components/ui_pool_toolTip";
constexpr Path DebugButton = "Prefabs/Components/ui_pool_global_btn_debug";
constexpr Path PrimaryButton = "Prefabs/Components/ui_pool_global_btn_primary";
constexpr Path GameButton = "Prefabs/Components/ui_pool_global_btn_game";
constexpr Path ModalButton = "Prefabs/Components/ui_pool_global_btn_modal";
constexpr Path ModalTicketButton = "Prefabs/Components/ui_pool_global_btn_modal_ticket";
constexpr Path AccuracyMeter = "Prefabs/Components/ui_pool_accuracyMeter";

// In a match
constexpr Path GameStatePreAimStateUI = "Prefabs/Screens/ui_pool_gameHUD_preAimStateUI";
// Not the same template as PauseModal below: the two paths differ only in their last word.
constexpr Path InGamePauseMenu = "Prefabs/Modals/ui_pool_modal_pauseMenu";
constexpr Path PauseModal = "Prefabs/Modals/ui_pool_modal_pause";
constexpr Path RestartModal = "Prefabs/Modals/ui_pool_modal_restart";

// On the table
constexpr Path PhysicsBounceProjector = "Prefabs/PoolAssets/PhysicsBounceProjector";
constexpr Path FeltBonus = "Prefabs/PoolAssets/FeltBonus";
constexpr Path PocketBonus = "Prefabs/PoolAssets/PocketBonus";
constexpr Path CallPocketVfx = "Prefabs/PoolAssets/CallPocketVFX";
constexpr Path PocketFeltHighlight = "Prefabs/PoolAssets/PocketFeltHighlight";
constexpr Path TargetRing = "Prefabs/PoolAssets/TargetRing";
constexpr Path GenericTextEffect = "Prefabs/PoolAssets/GenericTextEffect";
constexpr Path PocketRing = "Prefabs/PoolAssets/PocketRing";
// A directory and not a template: the slash at its end lets a name be appended as it is.
constexpr Path BallsDirectory = "Prefabs/PoolAssets/BallSets/DefaultSet/InGame/";
// Also a directory with its slash, to be completed with the name of a layout.
constexpr Path GAME_LAYOUTS_PATH = "Prefabs/PoolAssets/GameLayouts/";

}  // namespace TemplatePaths
