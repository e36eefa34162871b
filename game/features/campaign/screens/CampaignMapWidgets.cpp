/*
 * Fills the two building blocks of the campaign's map, a level's card and a challenge's node, from
 * the campaign service. Each setData reads the player's progress afresh and overwrites what the
 * widget showed, so it has to be called again when that progress changes. Presses do no work here:
 * they are passed on to callbacks that the owner sets. The card keeps one flag from its last
 * setData, which decides which of its two callbacks a press reaches.
 */
#include "game/features/campaign/screens/CampaignMapWidgets.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// The most that one challenge can add to its level's total, so a level of five challenges counts
// to 15.
constexpr int starsOfAChallenge = 3;

// Without a bag type the picture is switched off and its old image stays unseen; with one, it is
// switched on before the load starts.
void showCase(WebImage& image, std::optional<BagType> bagType) {
    image.object().setActive(bagType.has_value());
    if (bagType) image.setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(*bagType)).done();
}

}  // namespace

// ---- SoloLevelItemController ----

void SoloLevelItemController::describe(TypeDescription<SoloLevelItemController>& type) {
    using C = SoloLevelItemController;
    // The fields marked `required` are dereferenced in setData without a null check.
    type.name("SoloLevelItemController")
        .base<Component>()
        .field("levelText", &C::levelText, required)
        .field("rangeText", &C::rangeText, required)
        .field("descriptionText", &C::descriptionText, required)
        .field("progressQuantity", &C::progressQuantity, required)
        .field("progressSlider", &C::progressSlider, required)
        .field("rewardIcon", &C::rewardIcon, required)
        .operation("onPressed", &C::onPressed);
}

void SoloLevelItemController::setData(const CampaignProgressionItem& level) {
    const CampaignServiceApi& campaign = campaignService();
    int first = 0, last = 0, stars = 0, most = 0;
    // The range takes its ends from the first and the last matching challenge, so it relies on the
    // service listing them by rising number. Challenges 6 to 10 give "(6-10)".
    for (const auto& config : campaign.getCampaignChallenges()) {
        if (config->getLevel() != level.getLevel()) continue;
        last = config->metadata.number;
        if (first == 0) first = last;
        stars += starsReachedIn(*config);
        most += starsOfAChallenge;
    }
    levelText->setText(levelHeader(level.getLevel()));
    rangeText->setText(formatText("({0}-{1})", first, last));
    descriptionText->setText(levelTheme(level));
    progressQuantity->setText(formatText("{0}/{1}", stars, most));
    // With 12 of 15 stars the slider stands at 0.8. The max keeps a level without challenges from
    // dividing by zero.
    progressSlider->setValue(static_cast<float>(stars) / static_cast<float>(std::max(most, 1)));
    showCase(*rewardIcon, campaign.getBagTypeFromLevel(level.id));

    // Full stars alone are not enough: the service must still hold the level's reward. At 15/15
    // the card is either "complete" or "collected", never both; at 12/15 it is neither.
    hasRewardToClaim = stars == most && campaign.getLevelHasCompleteReward(level.id);
    Looks& looks = *getComponent<Looks>();
    looks.show("locked", !campaign.getCampaignUserProgression(level.id));
    looks.show("complete", hasRewardToClaim);
    looks.show("collected", stars == most && !hasRewardToClaim);
}

void SoloLevelItemController::setSelected(bool isSelected) { getComponent<Looks>()->show("selected", isSelected); }
// After a claim, a press goes on claiming until setData has run again and cleared the flag. Both
// handlers must be set by then, since calling an empty std::function throws.
void SoloLevelItemController::onPressed() { (hasRewardToClaim ? claimLevelCompleteReward : getLevelPressedHandler)(); }

// ---- ChallengeSelectChallengeNodeUIWidget ----

using Node = ChallengeSelectChallengeNodeUIWidget;

void ChallengeSelectChallengeNodeUIWidget::describe(TypeDescription<ChallengeSelectChallengeNodeUIWidget>& type) {
    type.name("ChallengeSelectChallengeNodeUIWidget")
        .base<Component>()
        .field("numberText", &Node::numberText, required)
        .field("stars", &Node::stars)
        .field("chest", &Node::chest, required)
        .field("avatar", &Node::avatar, required)
        .operation("press", &Node::press);
}

void ChallengeSelectChallengeNodeUIWidget::setData(const CampaignChallengeConfig& config, bool isVisiting) {
    const auto record = campaignService().getCampaignUserChallenge(config.id);
    const int starsReached = record ? record->maxStarsReached : 0;
    numberText->setText(std::to_string(config.metadata.number));
    // No record means locked, a record without stars means next, and one star or more takes the
    // plain look.
    getComponent<Looks>()->setLook(!record ? "locked" : starsReached == 0 ? "next" : "");
    for (int star = 0; star < std::ssize(stars); ++star) stars[star]->setSprite(starSprite(star < starsReached));
    // Hidden first, because setChestImage may return without touching it and a refilled node would
    // keep its old case.
    showCase(*chest, std::nullopt);
    if (starsReached < starsOfAChallenge) setChestImage(config);
    avatar->object().setActive(isVisiting);
    if (isVisiting) avatar->setUserAndImage(currentUser()->id).done();
}

// The first reward whose id contains "mysterybox" decides the picture, by way of the first cue
// pack of its reward item.
void ChallengeSelectChallengeNodeUIWidget::setChestImage(const CampaignChallengeConfig& config) {
    for (const auto& [key, rewardId] : config.rewards) {
        if (rewardId.find("mysterybox") == rewardId.npos) continue;
        const auto item = service<RewardServiceApi>().rewardItemFromRewardId(rewardId);
        if (item && !item->cuePackIds.empty())
            showCase(*chest, RewardUtil::bagTypeFromRewardId(item->cuePackIds.front()));
        // Leaves even when that item is unknown or has no packs; the chest then stays hidden and
        // later rewards are not looked at.
        return;
    }
}

void ChallengeSelectChallengeNodeUIWidget::press() {
    if (onClicked) onClicked();
}
