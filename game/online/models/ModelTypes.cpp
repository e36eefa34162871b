#include "engine/types/TypeDescription.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/InterstitialItem.h"
#include "game/online/models/MessageItem.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/TournamentConfigItem.h"

void registerModelTypes() {
    registerType<CampaignChallengeRewardDefn>();
    registerType<CampaignProgressionRewardDefn>();
    registerType<LevelUpRewardGrant>();
    registerType<DefaultRewardGrant>();
    registerType<ReferralRewardGrant>();
    registerType<SentReferralRewardGrant>();
    registerType<AcceptedReferralRewardGrant>();
    registerType<ExtraLifeCreditsMetRewardGrant>();
    registerType<MysteryBoxRewardGrant>();
    registerType<H2HMatchRewardGrant>();
    registerType<LeagueRewardGrant>();
    registerType<TournamentRewardGrant>();
    registerType<TournamentStageRewardGrant>();
    registerType<BattleRewardGrant>();
    registerType<AdminRewardGrant>();
    registerType<CampaignRewardGrant>();
    registerType<CorvaneCupRewardGrant>();
    registerType<CorvaneCupTournamentRewardGrant>();
    registerType<CorvaneCupBattleRewardGrant>();
    registerType<CueSchoolRewardGrant>();
    registerType<CheckpointChallengeRewardGrant>();
    registerType<H2HChallengeRewardGrant>();
    registerType<GuildSeasonRewardGrant>();
    registerType<GuildGrandSlamRewardGrant>();
    registerType<GuildChampionshipRewardGrant>();
    registerType<StoreItemDefn>();
    registerType<DailyCueStoreItemDefn>();
    registerType<BuyNowInterstitialItem>();
    registerType<NewsMessageItem>();
    registerType<AlertMessageItem>();
    registerType<RewardMessageItem>();
    registerType<EventMessageItem>();
    registerType<MOTDMessageItem>();
    registerType<TournamentConfigItem::UserListRule>();
    registerType<TournamentConfigItem::CorvanePassRule>();
    registerType<TournamentConfigItem::TournamentFinishesRule>();
    registerType<TournamentConfigItem::CorvaneCupFinishesRule>();
    registerType<TournamentConfigItem::RealMoneyPurchaseRule>();
    registerType<TournamentConfigItem::PromoCodeRule>();
    registerType<TournamentConfigItem::ExpressionRule>();
    registerType<TournamentChallengeStandardConfig>();
    registerType<TournamentChallengePocketPointsConfig>();
    registerType<SixBallChallengeStageConfig>();
    registerType<SixBallManiaStageConfig>();
    registerType<TargetChallengeStageConfig>();
}
