/*
 * Fills the modal once, after it has loaded, from the message in its load data: the track of
 * rewards gets the hud, the picture is shown or hidden, and the server is told about the message.
 */
#include "game/features/news/screens/ProgressiveRewardsModalController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/widgets/WebImage.h"

void ProgressiveRewardsModalController::describe(TypeDescription<ProgressiveRewardsModalController>& type) {
    using C = ProgressiveRewardsModalController;
    type.name("ProgressiveRewardsModalController")
        .base<UIScreen>()
        .field("webImage", &C::webImage, required)
        .field("freeRewardWatchToEarnController", &C::freeRewardWatchToEarnController, required)
        .field("hud", &C::hud, required);
}

void ProgressiveRewardsModalController::afterLoad() {
    UIScreen::afterLoad();
    const MOTDMessageItem& motd = *loadData<LoadData>().motd;
    freeRewardWatchToEarnController->setup(hud.get());
    // With a blank address the whole picture object is hidden and no download begins.
    webImage->object().setActive(!isBlank(motd.imageURL));
    if (!isBlank(motd.imageURL)) webImage->setImageUrl(motd.imageURL).done();
    // Sent as soon as the modal has loaded, whatever the player then does in it.
    service<MessagingServiceApi>().updateMessagingState({motd.id}).done();
}
