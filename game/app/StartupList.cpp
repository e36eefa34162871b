// All that the client consists of, in the order in which it is made. Each may use what stands above it.
#include "engine/device/Device.h"
#include "game/app/BootFlowManager.h"
#include "game/app/GameStartupManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/ads/service/AdvertisingService.h"
#include "game/features/analytics/service/AnalyticsService.h"
#include "game/features/battles/service/BattleService.h"
#include "game/features/battles/widgets/BattleRewardsProcessor.h"
#include "game/features/battles/widgets/BattleStartWatcher.h"
#include "game/features/campaign/service/CampaignService.h"
#include "game/features/campaign/widgets/CampaignRewardsProcessor.h"
#include "game/features/chat/service/ChatService.h"
#include "game/features/checkpoint/service/CheckpointChallengeService.h"
#include "game/features/checkpoint/widgets/CheckpointChallengeWidgets.h"
#include "game/features/cueschool/service/CueSchoolService.h"
#include "game/features/cup/service/CorvaneCupService.h"
#include "game/features/friends/service/FlaggedContentService.h"
#include "game/features/friends/service/FriendService.h"
#include "game/features/friends/service/ReferralService.h"
#include "game/features/friends/service/SocialUserService.h"
#include "game/features/guilds/service/GuildService.h"
#include "game/features/h2h/service/H2HService.h"
#include "game/features/h2hchallenge/service/H2HChallengeService.h"
#include "game/features/h2hchallenge/widgets/H2HChallengeBanner.h"
#include "game/features/inventory/service/CueballQuickSelectService.h"
#include "game/features/inventory/service/InventoryService.h"
#include "game/features/leaderboards/service/GameLeaderboardService.h"
#include "game/features/leagues/screens/LeaderboardProcessors.h"
#include "game/features/leagues/service/LeagueService.h"
#include "game/features/luckyshot/service/LuckyShotService.h"
#include "game/features/match/service/MatchService.h"
#include "game/features/news/service/MessagingService.h"
#include "game/features/news/service/UserMessageService.h"
#include "game/features/news/widgets/MessagingProcessor.h"
#include "game/features/rewards/api/WatchAndEarnServiceApi.h"
#include "game/features/rewards/service/GiftService.h"
#include "game/features/rewards/service/MysteryBoxService.h"
#include "game/features/rewards/service/PromoCodeService.h"
#include "game/features/rewards/service/RewardService.h"
#include "game/features/rewards/service/WatchAndEarnService.h"
#include "game/features/season/service/AchievementService.h"
#include "game/features/season/service/RewardSeasonService.h"
#include "game/features/store/service/EngineServicesInitializerManager.h"
#include "game/features/store/service/PurchaseService.h"
#include "game/features/store/service/StoreService.h"
#include "game/features/store/service/WebStoreService.h"
#include "game/features/tournaments/service/TournamentService.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/CoreSystemsManager.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/GameAssetManager.h"
#include "game/flow/GameSceneManager.h"
#include "game/flow/ResumeManager.h"
#include "game/flow/api/FlowSteps.h"
#include "game/flow/login/LoginManager.h"
#include "game/flow/login/SignInSetup.h"
#include "game/flow/notifications/AppNotificationsManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/accounts/AccountServices.h"
#include "game/online/accounts/AppleAppTrackingTransparency.h"
#include "game/online/accounts/UserService.h"
#include "game/online/accounts/networks/Apple.h"
#include "game/online/accounts/networks/Facebook.h"
#include "game/online/accounts/networks/Guest.h"
#include "game/online/accounts/networks/RecoveryCode.h"
#include "game/online/accounts/networks/SmsCode.h"
#include "game/online/config/BootService.h"
#include "game/online/config/BuildVersionsService.h"
#include "game/online/config/GlobalDataService.h"
#include "game/online/config/MaintenanceService.h"
#include "game/online/config/RuntimeConfigService.h"
#include "game/online/config/VantelService.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/debug/DebugService.h"
#include "game/online/links/DeepLinkingService.h"
#include "game/online/net/ConnectionService.h"
#include "game/online/net/RequestService.h"
#include "game/online/net/WebSocketDefereredActionHandler.h"
#include "game/online/platform/FirebaseInitializerManager.h"
#include "game/online/platform/NotificationService.h"
#include "game/online/radio/RadioManager.h"
#include "game/online/text/GameLocManager.h"
#include "game/online/text/LocalizationService.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/modes/GameStateManager.h"
#include "game/table/modes/GameTimeManager.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/render/postfx/GlobalRenderEffectsManager.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/ui/framework/widgets/FrameRate.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "game/ui/toolkit/UiSounds.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

// Makes one service and registers it under its Api, the type by which the rest of the client asks
// for it. The arguments go on to the constructor of the service unchanged.
template<class Api, class Service, class... Arguments>
Service& add(Arguments&&... arguments) {
    const auto service = makeOwner<Service>(std::forward<Arguments>(arguments)...);
    // Registered before the next call of add begins, so the constructor of a service further down
    // can already look this one up.
    ServiceLocator::instance()->registerService<Api>(service);
    // The local owner ends here. The reference stays good because the locator holds the service.
    return *service;
}

// Without a driver there is no mode at the table, and the answer is no, as it is for a mode that
// isn't on line.
bool isInH2HGameMode() {
    const GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode();
    return driver && driver->isOnLine();
}

// Fills two lists and runs nothing yet. The steps after the login take no argument, those after a
// match get the match that ended, and each step returns a promise by which the flow can tell when
// it is done. A new step takes its place in the order by where it is pushed.
FlowSteps flowSteps() {
    FlowSteps steps;
    // The manager is looked up inside the step, so it has to exist when the step runs, not when
    // the list is filled.
    steps.afterLogin.push_back([] { return PoolFTUEManager::instance()->doSecureAccountIncentiveStep(false); });
    // What processRewards returns here is no promise yet, so these steps wrap it and convert the
    // result.
    steps.afterLogin.push_back([] { return LeaderboardRewardsProcessor::processRewards().toPromise(); });
    steps.afterLogin.push_back([] { return BattleRewardsProcessor::processRewards().toPromise(); });
    steps.afterLogin.push_back([] { return CampaignRewardsProcessor::processRewards().toPromise(); });
    // This function and the next already have the form of a step, and go in without a wrapper.
    steps.afterLogin.push_back(CheckpointChallengeRewardsProcessor::processRewards);
    steps.afterLogin.push_back(H2HChallengeRewardsProcessor::processRewards);
    // The messages stand last, behind the rewards, and only those of the boot flow's channel are
    // processed.
    steps.afterLogin.push_back([] { return MessagingProcessor::processAllMessages(MessageItem::channel_bootFlow); });
    steps.afterMatch.push_back([](const EndedMatch& match) {
        // A missing id and an empty one both mean that the match belongs to no checkpoint
        // challenge.
        const bool isOfCheckpoint = !match.checkpointChallengeId.value_or("").empty();
        // A match of a checkpoint challenge has nothing to do here. The resolved promise ends the
        // step at once, and the following step still gets its turn.
        return isOfCheckpoint ? Promise<>::resolved()
                              : LeaderboardMatchEndProcessor::processEndMatchResults().toPromise();
    });
    steps.afterMatch.push_back([](const EndedMatch& match) {
        using enum WatchAndEarnServiceApi::DisplayLocation;
        // The id of the challenge chooses the place of the ad: a match with one counts as
        // sideevent, a match without one as h2h.
        const auto place = match.checkpointChallengeId ? sideevent : h2h;
        // The promise of the ad service is the step's own, so the step lasts as long as the
        // service needs for the ad, or for finding that none is due.
        return service<WatchAndEarnServiceApi>().displayInterstitialAdIfRequired(place);
    });
    return steps;
}

}  // namespace

// Adds the managers group by group. The reload manager is the exception: it comes in through a
// static function of its own and not through addManagerComponent, but it still has its place in
// the order, before the rest of the flow.
void GameStartupManager::addManagers() {
    // the core
    addManagerComponent<GameAssetManager>();
    addManagerComponent<GameLocManager>();
    addManagerComponent<FirebaseInitializerManager>();
    addManagerComponent<AppNotificationsManager>();
    addManagerComponent<CoreSystemsManager>();
    addManagerComponent<UiSounds>();
    addManagerComponent<DelayedActionDispatcher>();

    // the flow
    addReloadManager();
    addManagerComponent<WebSocketDefereredActionHandler>();
    // The offline table adds this manager too, without most of this list. Whatever it comes to
    // need from the managers above must therefore be there as well, or be optional.
    addManagerComponent<GameSceneManager>();
    addManagerComponent<FatalMessageManager>();
    addManagerComponent<AppleAppTrackingTransparency>();
    addManagerComponent<EngineServicesInitializerManager>();
    addManagerComponent<PersonalizedAdsConsentManager>();
    addManagerComponent<LoginManager>();
    addManagerComponent<ResumeManager>();

    // the table
    addManagerComponent<GameStateManager>();
    // Whether a match is on is asked here: isInH2HGameMode takes its driver from this manager, and
    // the window asks it before it pauses a hidden game.
    addManagerComponent<GameModeManager>();
    addManagerComponent<RenderQualityManager>();
    addManagerComponent<PoolRenderManager>();
    addManagerComponent<GameColors>();
    addManagerComponent<PoolGameSettings>();
    addManagerComponent<GameTimeManager>();
    addManagerComponent<PoolCameraManager>();
    addManagerComponent<GlobalRenderEffectsManager>();

    // the interface
    addManagerComponent<FPSManager>();
    // The first step after the login calls this manager's instance without testing it for null, so
    // it can't be left out while that step is in the list.
    addManagerComponent<PoolFTUEManager>();
    addManagerComponent<UserInfoManager>();
    addManagerComponent<RadioManager>();
    addManagerComponent<BattleStartWatcher>();
    addManagerComponent<UINotificationManager>();
}

// Makes the services and registers them in one pass. A constructor that looks up another service
// finds only those registered further up, so moving a line can break a service that stays where it
// is. Lookups made later, when the client runs, don't depend on the order.
void GameStartupManager::registerServices() {
    // Taken without a test, so the locator must exist before this is called.
    ServiceLocator& locator = *ServiceLocator::instance();
    // This one isn't made here. The BootFlowManager on the same object already has it, and it is
    // shared under its Api, so that component must be there first. It is registered before all
    // others, and each of them can read the configuration in its constructor.
    locator.registerService<RuntimeConfigServiceApi>(getComponent<BootFlowManager>()->runtimeConfigService());

    // the link and the player
    add<RequestServiceApi, RequestService>();
    add<BootServiceApi, BootService>();
    // The setup data is fetched at this moment, and the constructor gets the result.
    add<AuthServiceApi, AuthService>(gameAuthServiceSetupData());
    // The function itself is handed over, not its answer. The service can ask whenever it needs to
    // know, while an answer taken now would say nothing about later matches.
    add<MaintenanceServiceApi, MaintenanceService>(isInH2HGameMode);
    add<ConnectionServiceApi, ConnectionService>();
    add<DebugServiceApi, DebugService>();
    add<UserServiceApi, UserService>();
    add<GlobalDataServiceApi, GlobalDataService>();
    add<BuildVersionsServiceApi, BuildVersionsService>();
    add<AnalyticsServiceApi, AnalyticsService>();
    add<NotificationServiceApi, NotificationService>();

    // friends and sign-in
    add<FriendServiceApi, FriendService>();
    add<SocialUserServiceApi, SocialUserService>();
    add<ReferralServiceApi, ReferralService>();
    add<FlaggedContentServiceApi, FlaggedContentService>();
    add<FtueServiceApi, FtueService>();
    add<FacebookServiceApi, FacebookService>();
    add<SmsCodeServiceApi, SmsCodeService>();
    add<GuestServiceApi, GuestService>();
    add<AppleSignInServiceApi, AppleSignInService>();
    // No platform is asked here: this class answers for the Google sign-in wherever the client
    // runs.
    add<GoogleSignInServiceApi, AndroidGoogleSignInService>(gameGoogleSignInServiceSetupData());
    add<RecoveryCodeServiceApi, RecoveryCodeService>();
    add<DeletionServiceApi, DeletionService>();
    // Unlike the setup data of the two services above, this is passed on by its name, without a
    // call.
    add<ZendServiceApi, ZendService>(gameZendServiceSetupData);

    // the store and what the server tells
    add<PurchaseServiceApi, PurchaseService>("production");
    add<StoreServiceApi, StoreService>();
    add<MessagingServiceApi, MessagingService>();
    add<WebStoreServiceApi, WebStoreService>();
    add<VantelServiceApi, VantelService>();
    add<LocalizationServiceApi, LocalizationService>();

    // rewards and matches
    add<RewardServiceApi, RewardService>();
    add<MysteryBoxServiceApi, MysteryBoxService>();
    add<PromoCodeServiceApi, PromoCodeService>();
    add<GiftServiceApi, GiftService>();
    // The last step after a match asks for this service by its Api, so it must be registered
    // before the first match ends.
    add<WatchAndEarnServiceApi, WatchAndEarnService>();
    add<InventoryServiceApi, InventoryService>();
    add<MatchServiceApi, MatchService>();
    add<ChatServiceApi, ChatService>();
    // The developer setting goes into the constructor, so the device's settings have to be loaded
    // before the services are made. SelfPlay joins its matches through this Api.
    add<H2HServiceApi, H2HService>(device().settings.developer);

    // competitions and events
    add<LeagueServiceApi, LeagueService>();
    add<GameLeaderboardServiceApi, GameLeaderboardService>();
    add<TournamentServiceApi, TournamentService>();
    add<BattleServiceApi, BattleService>();
    add<CorvaneCupServiceApi, CorvaneCupService>();
    add<CampaignServiceApi, CampaignService>();
    add<AchievementServiceApi, AchievementService>();
    add<RewardSeasonServiceApi, RewardSeasonService>();
    add<CueSchoolServiceApi, CueSchoolService>();
    add<CheckpointChallengeServiceApi, CheckpointChallengeService>();
    add<LuckyShotServiceApi, LuckyShotService>();
    add<H2HChallengeServiceApi, H2HChallengeService>();
    add<GuildServiceApi, GuildService>();

    // the rest
    add<GameLayoutServiceApi, GameLayoutService>();
    add<UserMessageServiceApi, UserMessageService>();
    add<AdvertisingServiceApi, AdvertisingService>();
    add<DeepLinkingServiceApi, DeepLinkingService>();
    add<CueballQuickSelectServiceApi, CueballQuickSelectService>();

    // The steps are shared as a plain object under their own type, with no Api before it. They
    // name services and managers that they look up only when they run, so filling the list needs
    // none of them.
    locator.registerService(std::make_shared<FlowSteps>(flowSteps()));
}
