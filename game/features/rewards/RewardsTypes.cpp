/*
 * Registers the commands and components of the rewards feature with the engine's type system, one
 * call per class. It holds no state and passes nothing from one call to the next. A class is named
 * here as a template argument, so its header has to be included above. Nothing in this function
 * finds classes by itself: a new one needs its own line.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/ClaimWatchAndEarnRewardCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/features/rewards/api/RewardCommands.h"
#include "game/features/rewards/screens/CaseCountdown.h"
#include "game/features/rewards/screens/CaseMesh.h"
#include "game/features/rewards/screens/FreeRewardScreens.h"
#include "game/features/rewards/screens/InfoModals.h"
#include "game/features/rewards/screens/MysteryCaseUnlockModalController.h"
#include "game/features/rewards/screens/MysteryRewardController.h"
#include "game/features/rewards/screens/OpenCaseSceneManager.h"
#include "game/features/rewards/screens/OpenMysteryRewardsModalController.h"
#include "game/features/rewards/screens/PromoCodeController.h"
#include "game/features/rewards/screens/PurchasedItemController.h"
#include "game/features/rewards/screens/RewardTiles.h"
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/rewards/widgets/ProgressBarBangup.h"
#include "game/features/rewards/widgets/RewardItemController.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"

void registerRewardsTypes() {
    // Commands come first. Only the command is named, not its parameters or result:
    // AcceptAndSendGiftsCommand, for instance, carries both as template arguments of
    // ClientCommand, and those structs describe their own fields.
    registerType<ClaimGlobalRewardGrantsCommand>();
    registerType<ClaimTicketsCommand>();
    registerType<ClaimMysteryBoxRewardCommand>();
    registerType<UnlockMysteryBoxCommand>();
    registerType<SpeedUpMysteryBoxCommand>();
    registerType<AddMysteryBoxCommand>();
    registerType<RedeemPromoCodeCommand>();
    registerType<AcceptAndSendGiftsCommand>();
    registerType<ClaimWatchAndEarnRewardCommand>();

    // From here on come the classes behind the screens, modals and widgets. The structs these are
    // opened with, such as OpenMysteryRewardsLoadData, are absent because they have no describe
    // function and are handed over as plain C++ objects.
    registerType<GlobalRewardImage>();
    registerType<RewardItemController>();
    registerType<WatchVideoButtonController>();
    registerType<WatchAndEarnBannerLocalization>();
    registerType<ProgressBarBangup>();
    registerType<CaseAttributeDistributionUI>();
    registerType<MysteryBagInfoController>();
    registerType<TableInfoController>();
    registerType<CurrencyInfoController>();
    registerType<PurchasedItemController>();
    registerType<MysteryRewardController>();
    registerType<CaseMesh>();
    registerType<OpenCaseSceneManager>();
    registerType<OpenMysteryRewardsModalController>();
    registerType<CaseCountdown>();
    registerType<MysteryCaseUnlockModalController>();
    registerType<FreeRewardCaseController>();
    registerType<FreeRewardWatchToEarnItemController>();
    registerType<FreeRewardWatchToEarnController>();
    registerType<PromoCodeController>();
    registerType<FreeRewardScreenController>();
    registerType<FreeCaseScreenController>();
    registerType<FreeBagController>();
    registerType<PinsEarnedMysteryBox>();
    registerType<ClaimReadyAnimation>();
    // This class name really starts with a small letter, and the argument must match its
    // declaration exactly.
    registerType<freeRewardUIWidget>();
}
