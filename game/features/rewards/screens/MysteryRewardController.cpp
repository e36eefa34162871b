/*
 * Fills one reward card from a `RewardPart` and can then animate it. `setData` puts the finished
 * state on the card straight away: looks, texts, picture, bar and the offer of a video. `rollUp`
 * afterwards goes back to the start and plays the way to that same end, so it needs `shown` and
 * `progress` as `setData` left them. Pictures arrive later, and a request number keeps a late one
 * off a card that has moved on.
 */
#include "game/features/rewards/screens/MysteryRewardController.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/rewards/widgets/ProgressBarBangup.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/kit/WidgetParts.h"

void MysteryRewardController::describe(TypeDescription<MysteryRewardController>& type) {
    using C = MysteryRewardController;
    type.name("MysteryRewardController")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("rarityColor", &C::rarityColor, required)
        .field("itemImage", &C::itemImage, required)
        .field("itemName", &C::itemName, required)
        .field("itemQuantity", &C::itemQuantity, required)
        .field("rarityLabel", &C::rarityLabel)
        .field("shardAmount", &C::shardAmount, required)
        .field("progressBarBangup", &C::progressBarBangup, required)
        .field("watchAndEarnController", &C::watchAndEarnController, required)
        .field("isReviewItem", &C::isReviewItem);
}

void MysteryRewardController::setData(const RewardPart& part, AdRewardClaimed adRewardClaimedCallback) {
    // A count still running for the last part would go on overwriting the new quantity.
    killTweensOf(*this);
    shown = part;
    progress = part.progress();
    const auto* const prize = part.as<RewardPart::Prize>();
    looks->show("cue", part.as<CueCardPack>());
    looks->show("photo", part.as<TablePack>() && part.as<TablePack>()->tablePartType);
    looks->show("counted", progress.has_value());
    looks->show("prize", prize);
    markAsNew(false);
    rarityColor->setRarity(part.color());
    itemName->setText(part.name());
    setText(rarityLabel, part.rarity() ? localized("common." + enumName(*part.rarity())) : "");
    // A prize has no amount yet, so its quantity stays blank. Review cards shorten big numbers,
    // the others write them out.
    setItemQuantity(prize ? "" : "×" + (isReviewItem ? toBigRounded(part.count()) : localizedNumber(part.count())));
    loadPicture();
    if (progress) {
        progressBarBangup->SetExtents(0, static_cast<int>(progress->needed));
        progressBarBangup->jumpTo(static_cast<float>(progress->owned));
        showProgress(progress->owned);
    }
    if (prize)
        offerVideo(prize->mysteryRewardId, std::move(adRewardClaimedCallback));
    else
        watchAndEarnController->Hide();
}

void MysteryRewardController::markAsNew(bool isNew) { looks->show("new", isNew); }

void MysteryRewardController::setItemQuantity(std::string text) { itemQuantity->setText(std::move(text)); }

void MysteryRewardController::loadPicture() {
    itemImage->setSprite(nullptr);
    looks->add("loading");
    // If a second part is set while picture 1 still loads, `pictureRequest` is 2 when picture 1
    // arrives, and it is dropped.
    const auto arrive = [this, request = ++pictureRequest](const std::shared_ptr<Sprite>& sprite) {
        if (request != pictureRequest) return;
        looks->remove("loading");
        itemImage->setSprite(sprite);
    };
    // A failed load takes the same path with no sprite, so the loading look ends and the image
    // stays empty.
    shown->picture().done(*this, arrive, [arrive] { arrive(nullptr); });
}

void MysteryRewardController::showProgress(std::int64_t owned) {
    shardAmount->setText(localizedNumber(owned) + " / " + localizedNumber(progress->needed));
    looks->show("full", owned >= progress->needed);
}

void MysteryRewardController::rollUp(float delay, float seconds) {
    if (shown->as<RewardPart::Prize>()) return;
    const auto showCount = [this](std::int64_t count) { setItemQuantity("×" + localizedNumber(count)); };
    showCount(0);
    tweenFrom(*this, std::int64_t(0), shown->count(), seconds, showCount, {.delay = delay});
    if (!progress) return;
    // `owned` already includes this part. With 30 owned and a count of 12 the bar starts at 18 and
    // fills to 30; with 5 owned and a count of 8 it starts at 0, not at -3.
    const auto before = static_cast<float>(std::max<std::int64_t>(0, progress->owned - shown->count()));
    progressBarBangup->jumpTo(before);
    showProgress(static_cast<std::int64_t>(before));
    delayedCall(*this, delay, [this, before, seconds] {
        progressBarBangup->Bangup(before, static_cast<float>(progress->owned), seconds, [this](float owned) {
            // The card may have been given a part without progress while the bar was still
            // filling.
            if (progress) showProgress(static_cast<std::int64_t>(owned));
        });
    });
}

void MysteryRewardController::offerVideo(const std::string& mysteryRewardId, AdRewardClaimed onClaimed) {
    RewardContext context;
    context.mysteryRewardId = mysteryRewardId;
    watchAndEarnController->setPlacementSuffix(isReviewItem ? "ReviewScreen" : "");
    watchAndEarnController->Init(WatchToEarnLocation::MYSTERY_BAG, true, context, std::move(onClaimed));
}
