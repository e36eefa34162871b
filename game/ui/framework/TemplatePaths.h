// The paths of the templates that code opens. Letter case means nothing to `Resources`.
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
constexpr Path MainMenuScreen = "Prefabs/Screens/ui_pool_mainMenu";
constexpr Path ModeSelectScreen = "Prefabs/Screens/ui_pool_modeSelect";
constexpr Path GenericModal = "Prefabs/Modals/ui_pool_modal_generic";
constexpr Path Notification = "Prefabs/Modals/ui_pool_modal_notification";
constexpr Path AutoDismissNotification = "Prefabs/Modals/ui_pool_modal_notification_autoDismiss";
constexpr Path EntryWarningModal = "Prefabs/Modals/ui_pool_entry_warning_modal";
constexpr Path SortAndFilterModal = "Prefabs/Modals/ui_pool_modal_sort&Filter";
constexpr Path WebViewModal = "Prefabs/Modals/ui_pool_modal_webView";
constexpr Path DownloadingAssetsModal = "Prefabs/Modals/ui_pool_modal_downloadingAssets";
constexpr Path DownloadDLCModal = "Prefabs/Screens/ui_pool_load_dlc_inGame";
constexpr Path MOTDModal = "Prefabs/Modals/ui_pool_modal_MOTD";
constexpr Path RateUsModal = "Prefabs/Modals/ui_pool_modal_rateUs";
constexpr Path FtueSkipTryAgain = "Prefabs/Modals/ui_pool_modal_skip_try_again";

// Widgets
constexpr Path ToolTip = "Prefabs/Components/ui_pool_toolTip";
constexpr Path DebugButton = "Prefabs/Components/ui_pool_global_btn_debug";
constexpr Path PrimaryButton = "Prefabs/Components/ui_pool_global_btn_primary";
constexpr Path GameButton = "Prefabs/Components/ui_pool_global_btn_game";
constexpr Path ModalButton = "Prefabs/Components/ui_pool_global_btn_modal";
constexpr Path ModalTicketButton = "Prefabs/Components/ui_pool_global_btn_modal_ticket";
constexpr Path AccuracyMeter = "Prefabs/Components/ui_pool_accuracyMeter";
constexpr Path CheckpointChallengeInfoModal = "Prefabs/Components/ui_pool_checkPointChallenge_instructions";
constexpr Path H2HChallengeInfoModal = "Prefabs/Components/ui_pool_h2hChallenge_instructions";

// Account and settings
constexpr Path LoginScreen = "Prefabs/Modals/ui_modal_accountManagement";
constexpr Path AccountSecurityModal = "Prefabs/Modals/ui_pool_modal_accountSecurity";
constexpr Path AccountRecoveryModal = "Prefabs/Modals/ui_pool_modal_accountRecovery";
constexpr Path ConfirmAccountDeleteModal = "Prefabs/Modals/ui_pool_modal_deleteAccount";
constexpr Path FBConnectModal = "Prefabs/Modals/ui_pool_modal_fbConnect";
constexpr Path PrivacyPolicyModal = "Prefabs/Modals/ui_pool_modal_privacyPolicy";
constexpr Path TargetedAdsModal = "Prefabs/Modals/ui_pool_modal_targetedAds";
constexpr Path AppTrackingScreen = "Prefabs/Modals/ui_pool_modal_trackingAlert";
constexpr Path SettingsScreen = "Prefabs/Modals/ui_pool_modal_settings";
constexpr Path HelpScreen = "Prefabs/Modals/ui_pool_modal_help";
constexpr Path PromoCodeScreen = "Prefabs/Modals/ui_pool_modal_promocode";

// Game modes
constexpr Path TournamentGameMode = "Prefabs/GameModes/TournamentGameMode";
constexpr Path BattleGameMode = "Prefabs/GameModes/PoolBattleGameMode";
constexpr Path TutorialGameMode = "Prefabs/GameModes/TutorialGameMode";
constexpr Path TestPoolGameMode = "Prefabs/GameModes/TestPoolGameMode";
constexpr Path LuckyShotGameMode = "Prefabs/GameModes/LuckyShotGameMode";
constexpr Path H2HPoolGameMode = "Prefabs/GameModes/H2HPoolGameMode";
constexpr Path SimultaneousH2HGameMode = "Prefabs/GameModes/SimultaneousH2HPoolGameMode";
constexpr Path TestSimultaneousH2HGameMode = "Prefabs/GameModes/TestSimultaneousH2HGameMode";
constexpr Path CampaignChallengeGameMode = "Prefabs/GameModes/CampaignChallengeGameMode";
constexpr Path ChallengeEditorMode = "Prefabs/GameModes/ChallengeEditorMode";
constexpr Path NineRuzuDuzuGameMode = "Prefabs/GameModes/NineRuzuDuzuGameMode";
constexpr Path Scene_Solo = "UI_Pool_GameMode_Solo";

// In a match
constexpr Path GameStatePreAimStateUI = "Prefabs/Screens/ui_pool_gameHUD_preAimStateUI";
constexpr Path GameStateMatchResultsStateUI = "Prefabs/Screens/ui_pool_gameHUD_matchResultsStateUI";
constexpr Path InGamePauseMenu = "Prefabs/Modals/ui_pool_modal_pauseMenu";
constexpr Path InGameH2HRules = "Prefabs/Modals/ui_pool_modal_h2h_rules";
constexpr Path LuckyShotPauseMenu = "Prefabs/Modals/ui_pool_modal_pauseMenu_corvaneShot";
constexpr Path PauseModal = "Prefabs/Modals/ui_pool_modal_pause";
constexpr Path RestartModal = "Prefabs/Modals/ui_pool_modal_restart";
constexpr Path H2HChatModal = "Prefabs/Modals/ui_pool_modal_h2hChat";
constexpr Path EquipmentSelectModal = "Prefabs/Modals/ui_pool_modal_equipment_select";

// Head to head
constexpr Path TourSelectionScreen = "Prefabs/Screens/ui_pool_tourSelect";
constexpr Path LoadingVsMatch = "Prefabs/Screens/ui_pool_h2h_load";
constexpr Path MatchResultsScreen = "Prefabs/Screens/ui_pool_h2h_results";
constexpr Path HoleResultsScreen = "Prefabs/Screens/ui_pool_holeResults";
constexpr Path FastPlayModeSelectScreen = "Prefabs/Screens/ui_pool_fastPlaySelect";
constexpr Path FastBreakRules = "Prefabs/Modals/ui_pool_modal_fastBreak_rules";
constexpr Path FastBreakScoreCardRules = "Prefabs/Modals/ui_pool_modal_fastBreak_scoreCard";
constexpr Path H2HChallengeModal = "Prefabs/Modals/ui_pool_h2h_challenge_modal";
constexpr Path H2HChallengeMultiplierUpdateModal = "Prefabs/Modals/ui_pool_modal_h2h_challenge_multiplier_updates";
constexpr Path H2HChallengeProgressUpdateModal = "Prefabs/Modals/ui_pool_modal_h2h_challenge_progress_updates";

// Inventory
constexpr Path InventoryScreen = "Prefabs/Screens/ui_pool_inventory";
constexpr Path TablesScreen = "Prefabs/Screens/ui_pool_tables";
constexpr Path CueInfoModal = "Prefabs/Modals/ui_pool_modal_inventory_comparison_cue";
constexpr Path BuyCueModal = "Prefabs/Modals/ui_pool_modal_cue_buy";
constexpr Path CueBallInfoModal = "Prefabs/Modals/ui_pool_modal_cueBallInfo";
constexpr Path CueBallEquipModal = "Prefabs/Modals/ui_pool_modal_cueBall_equip";
constexpr Path CueBallPurchaseEquipModal = "Prefabs/Modals/ui_pool_modal_cueBall_buy_equip";
constexpr Path CueBallPurchaseModalStandard = "Prefabs/Modals/ui_pool_modal_cueBall_standard";
constexpr Path CueBallPurchaseEquipModalStandard = "Prefabs/Modals/ui_pool_modal_cueBall_standard_equip";
constexpr Path TableBonusModal = "Prefabs/Modals/ui_pool_modal_tableBonus";
constexpr Path TableInfoModal = "Prefabs/Modals/ui_pool_modal_tableInfo";

// Store
constexpr Path StoreScreen = "Prefabs/Screens/ui_pool_store";
constexpr Path StoreScreenModal = "Prefabs/Modals/ui_pool_modal_store";
constexpr Path OOCModal = "Prefabs/Modals/ui_pool_modal_outOfCurrency";
constexpr Path OOTModal = "Prefabs/Modals/ui_pool_modal_tickets";
constexpr Path PurchaseConfirmationModal = "Prefabs/Modals/ui_pool_modal_purchase";
constexpr Path PurchasedItemModal = "Prefabs/Modals/ui_pool_modal_purchasedItem";
constexpr Path SpecialOffersModal = "Prefabs/Modals/ui_pool_modal_specialOffers";
constexpr Path FeaturedOffersModal = "Prefabs/Modals/ui_pool_modal_featured_offers";
constexpr Path EndlessOffersScreen = "Prefabs/Modals/ui_pool_modal_gamifiedOffers";

// Rewards
constexpr Path FreeRewardsScreen = "Prefabs/Screens/ui_pool_freeRewards";
constexpr Path FreeCaseScreen = "Prefabs/Modals/ui_pool_modal_freeCaseSpeedUp";
constexpr Path OpenMysteryRewards = "Prefabs/Screens/ui_pool_openCase";
constexpr Path MysteryBoxUnlockModal = "Prefabs/Modals/ui_pool_modal_mysteryCaseUnlock";
constexpr Path MysteryBagInfoModal = "Prefabs/Modals/ui_pool_modal_caseInfo";
constexpr Path CurrencyInfoModal = "Prefabs/Modals/ui_pool_modal_currencyInfo";
constexpr Path ProgressiveRewardsModal = "Prefabs/Modals/ui_pool_modal_progressive_rewards";
constexpr Path BadgeRevealModal = "Prefabs/Modals/ui_pool_modal_badgeReveal";
constexpr Path SeasonPassScreen = "Prefabs/Screens/ui_pool_season_pass";
constexpr Path SeasonPassPurchaseScreen = "Prefabs/Modals/ui_pool_modal_seasonPass";
constexpr Path SeasonPassToaster = "Prefabs/Modals/ui_pool_modal_seasonPassUpdate";
constexpr Path KrellPassUnlockScreen = "Prefabs/Modals/ui_pool_krell_pass_unlock";

// Tournaments
constexpr Path TournamentHomeScreen = "Prefabs/Screens/ui_pool_tournaments";
constexpr Path TournamentScreen = "Prefabs/Screens/ui_pool_tournament";
constexpr Path TournamentInfoView = "Prefabs/Screens/Tournaments/ui_pool_modal_tournament_rules&Rewards";
constexpr Path TournamentRulesRewardsView = "Prefabs/Modals/ui_pool_modal_tournament_rules&Rewards";
constexpr Path TournamentRulesScreen = "Prefabs/Modals/ui_pool_modal_tournament_rules";
constexpr Path TournamentRulesModal = "Prefabs/Modals/ui_pool_modal_tournament_rules_in-game";
constexpr Path TournamentOverallRulesModal = "Prefabs/Modals/ui_pool_modal_tournament_overall_rules";
constexpr Path TournamentLeadersModal = "Prefabs/Modals/ui_pool_modal_leaderboards_tournament_leaders";
constexpr Path TournamentStandingsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_tournament_standings";
constexpr Path TournamentScorecardModal = "Prefabs/Modals/ui_pool_modal_tournament_scoreCard";
constexpr Path TournamentEnterModal = "Prefabs/Modals/ui_pool_modal_tournament_enter";
constexpr Path TournamentAlertModal = "Prefabs/Modals/ui_pool_modal_royale_divisionNotMet";
constexpr Path TournamentPauseModal = "Prefabs/Modals/ui_pool_modal_pauseMenu_tournaments";
constexpr Path TournamentRestartModal = "Prefabs/Modals/ui_pool_modal_tournament_restartRound";
constexpr Path TournamentEndModal = "Prefabs/Modals/ui_pool_tournament_roundResults";
constexpr Path TournamentInfoModal = "Prefabs/Modals/ui_pool_modal_tournament_info";
constexpr Path TournamentEquipmentRequirementsModal = "Prefabs/Modals/ui_pool_modal_tournament_cannotEnter";
constexpr Path TournamentBadgeInfoModal = "Prefabs/Modals/ui_pool_modal_tournament_badgeInfo";

// Battles
constexpr Path BattleHomeScreen = "Prefabs/Screens/ui_pool_royaleSelect";
constexpr Path BattleStageLoadingScreen = "Prefabs/Screens/ui_pool_load_royale";
constexpr Path BattleEventEndFlow = "Prefabs/Screens/ui_pool_royaleEndFlow";
constexpr Path BattleStartingSoonBannerModal = "Prefabs/Modals/ui_pool_modal_royale_startingSoon";
constexpr Path BattleRoundIntroModal = "Prefabs/modals/ui_pool_modal_royale_round_rules";
constexpr Path BattleRoundResultsScreen = "Prefabs/Modals/ui_pool_modal_royale_results";
constexpr Path BattleStageOverModal = "Prefabs/Modals/ui_pool_modal_royale_stageTransition";
constexpr Path BattleOverModal = "Prefabs/Modals/ui_pool_modal_royale_topFinisher";
constexpr Path BattleRulesRewardsModal = "Prefabs/Modals/ui_pool_modal_royale_rules&Rewards";
constexpr Path BattleRulesModal = "Prefabs/Modals/ui_pool_modal_royale_rules";
constexpr Path BattleLeadersModal = "Prefabs/Modals/ui_pool_modal_royale_allTimeLeaders";
constexpr Path BattleEnterModal = "Prefabs/Modals/ui_pool_modal_royale_enter";
constexpr Path BattleEventResultsModal = "Prefabs/Modals/ui_pool_modal_royale_finalResults";

// Campaign and events
constexpr Path CampaignHomeScreen = "Prefabs/Screens/ui_pool_challengeSelect";
constexpr Path CampaignWheelScreen = "Prefabs/Screens/ui_pool_campaignWheel";
constexpr Path CampaignModal = "Prefabs/Modals/ui_pool_modal_challenge";
constexpr Path CampaignModalV2 = "Prefabs/Modals/ui_pool_modal_challenge_solo";
constexpr Path CampaignLockedModal = "Prefabs/Modals/ui_pool_modal_challenge_locked";
constexpr Path CampaignObjectivesModal = "Prefabs/Modals/ui_pool_modal_challenge_objectives_progress";
constexpr Path CampaignLevelUnlockedModal = "Prefabs/Modals/ui_pool_modal_skillLevelUnlocked";
constexpr Path CorvaneShotModal = "Prefabs/Modals/ui_pool_modal_corvaneShot";
constexpr Path CorvaneCupScreen = "Prefabs/Screens/ui_pool_corvane_cup";
constexpr Path CorvaneCupStandingsScreen = "Prefabs/Screens/ui_pool_corvane_cup_standings";
constexpr Path CorvaneCupEndingScreen = "Prefabs/Screens/ui_pool_corvane_cup_ending";
constexpr Path CorvaneCupResultsScreen = "Prefabs/Screens/ui_pool_corvane_cup_results";
constexpr Path CorvaneCupLeaderboardModal = "Prefabs/Modals/ui_pool_modal_leaderboards_corvane_cup";
constexpr Path CorvaneCupRuleAndRewardsModal = "Prefabs/Modals/ui_pool_modal_corvane_cup_rules&Rewards";
constexpr Path CueSchoolScreen = "Prefabs/Screens/ui_pool_CueSchool";
constexpr Path CueSchoolFeatureLocked = "Prefabs/Modals/ui_pool_cueSchool_locked_modal";
constexpr Path CueSchoolFeatureUnlocked = "Prefabs/Modals/ui_pool_cueSchool_unlock";
constexpr Path CheckpointChallenge = "Prefabs/Screens/ui_pool_checkpointChallenge";
constexpr Path CheckpointChallengePurchaseModal = "Prefabs/Modals/ui_pool_modal_checkPointChallenge_heartPurchase";

// Friends and leagues
constexpr Path SocialScreen = "Prefabs/Screens/ui_pool_social";
constexpr Path UserProfileModal = "Prefabs/Modals/ui_pool_userProfile";
constexpr Path ReportUserModal = "Prefabs/Modals/ui_pool_modal_inappropriate_content";
constexpr Path ReferralInfoModal = "Prefabs/Modals/ui_pool_modal_referralInfo";
constexpr Path FriendSelectorModal = "Prefabs/Modals/ui_pool_modal_sendRequestCoins";
constexpr Path FriendCodeInputModal = "PRefabs/Modals/ui_pool_modal_friendCode";
constexpr Path FriendOnlineToaster = "Prefabs/Modals/ui_pool_modal_friendOnline";
constexpr Path FriendChallengeModal = "Prefabs/Modals/ui_pool_modal_challenge_invite";
constexpr Path InGameFriendChallengeModal = "Prefabs/Modals/ui_pool_modal_challenge_invite_ingame";
constexpr Path LeagueLeaderboardsModal = "Prefabs/Modals/ui_pool_modal_leaderboards";
constexpr Path StandingsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_league";
constexpr Path FriendsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_friends";
constexpr Path DivisionsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_division";
constexpr Path LeagueEndResultsModal = "Prefabs/Modals/ui_pool_modal_leaderboards_results_promotion";

// Clubs
constexpr Path GuildScreen = "Prefabs/Screens/ui_pool_club_home";
constexpr Path GuildSettings = "Prefabs/Modals/ui_pool_modal_clubs_settings";
constexpr Path GuildAvatarUpload = "Prefabs/Modals/ui_pool_modal_clubs_avatarUpload";
constexpr Path GuildLocationSelect = "Prefabs/Modals/ui_pool_modal_clubs_location_select";
constexpr Path GuildSearch = "Prefabs/Modals/ui_pool_modal_clubs_customSearch";
constexpr Path GuildSummary = "Prefabs/Modals/ui_pool_modal_clubs_clubSummary";
constexpr Path GuildCelebration = "Prefabs/Screens/ui_pool_modal_clubs_onboardingCelebration";
constexpr Path GuildDetails = "Prefabs/Modals/ui_pool_modal_clubs_graphs";
constexpr Path GuildResults = "Prefabs/Modals/ui_pool_modal_clubs_results";
constexpr Path GuildMemberSettings = "Prefabs/Modals/ui_pool_modal_clubMemberOptions";
constexpr Path GuildMessages = "Prefabs/Modals/ui_pool_modal_clubs_messages";
constexpr Path GuildPointsToaster = "Prefabs/Screens/ui_pool_clubs_pointAward";
constexpr Path GuildInfo = "Prefabs/Modals/ui_pool_modal_club_info";
constexpr Path GuildRewards = "Prefabs/Modals/ui_pool_modal_club_rewards";

// On the table
constexpr Path PhysicsBounceProjector = "Prefabs/PoolAssets/PhysicsBounceProjector";
constexpr Path FeltBonus = "Prefabs/PoolAssets/FeltBonus";
constexpr Path PocketBonus = "Prefabs/PoolAssets/PocketBonus";
constexpr Path CallPocketVfx = "Prefabs/PoolAssets/CallPocketVFX";
constexpr Path PocketFeltHighlight = "Prefabs/PoolAssets/PocketFeltHighlight";
constexpr Path TargetRing = "Prefabs/PoolAssets/TargetRing";
constexpr Path GenericTextEffect = "Prefabs/PoolAssets/GenericTextEffect";
constexpr Path PocketRing = "Prefabs/PoolAssets/PocketRing";
constexpr Path BallsDirectory = "Prefabs/PoolAssets/BallSets/DefaultSet/InGame/";
constexpr Path GAME_LAYOUTS_PATH = "Prefabs/PoolAssets/GameLayouts/";
constexpr Path TUTORIAL_LAYOUT_1 = "Prefabs/PoolAssets/GameLayouts/Tutorial-1";
constexpr Path TUTORIAL_LAYOUT_2 = "Prefabs/PoolAssets/GameLayouts/Tutorial-2";
constexpr Path H2H_FTUE_LAYOUT = "Prefabs/PoolAssets/GameLayouts/Tutorial-3";

// For developers
constexpr Path DebugPasswordModal = "Prefabs/Modals/ui_pool_modal_debugPassword";
constexpr Path DebugHudScreen = "Prefabs/Screens/ui_pool_debugHUD";
constexpr Path SaveAsModal = "Prefabs/Modals/ui_pool_modal_saveAs";
constexpr Path UIUnitTestScreen = "Prefabs/Screens/UIUnitTest/UIUnitTestScreen";
constexpr Path UIUnitTestScreenAlt = "Prefabs/Screens/UIUnitTest/UIUnitTestScreenAlt";

}  // namespace TemplatePaths
