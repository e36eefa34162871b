/*
 * Registers the components of the news screen, its rows, the popups and the alert toaster with the
 * type system; a new component needs its own line here.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/news/screens/MOTDModalController.h"
#include "game/features/news/screens/NewsScreenController.h"
#include "game/features/news/screens/ProgressiveRewardsModalController.h"
#include "game/features/news/widgets/AlertToasterController.h"

void registerNewsScreenTypes() {
    registerType<NewsScreenController>();
    registerType<NewsSection>();
    registerType<NewsRow>();
    registerType<UserMessageRow>();
    registerType<RewardAutoClaimedUserMessageRow>();
    registerType<CommunityRow>();
    registerType<MOTDModalController>();
    registerType<MOTDImageSlideController>();
    // Belongs to the popup of messages of the day and is described together with it.
    registerType<HorizontalScrollSnapPaginationHelper>();
    registerType<ProgressiveRewardsModalController>();
    registerType<AlertToasterController>();
}
