#include "engine/types/TypeDescription.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"

void registerRewardsTypes() {
    registerType<ClaimGlobalRewardGrantsCommand>();
    registerType<ClaimTicketsCommand>();
    registerType<ClaimMysteryBoxRewardCommand>();
    registerType<UnlockMysteryBoxCommand>();
    registerType<SpeedUpMysteryBoxCommand>();
    registerType<AddMysteryBoxCommand>();
    registerType<RedeemPromoCodeCommand>();
    registerType<AcceptAndSendGiftsCommand>();
    registerType<ClaimWatchAndEarnRewardCommand>();
    registerType<GlobalRewardImage>();
}
