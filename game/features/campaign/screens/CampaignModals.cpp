/*
 * Fills four campaign modals with the data each was opened with. The describe functions tie field
 * names to members, and each afterLoad runs the base class first, reads its load data and writes
 * it into those widgets. No modal keeps state of its own beyond them. Headings and pictures come
 * from the helpers of CampaignWords, while the locked modal and the level modal also search the
 * campaign service's progression items for their level.
 */
#include "game/features/campaign/screens/CampaignModals.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignLoadData.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/ChallengeTexts.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/campaign/screens/ChallengeModalWidgets.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/WebImage.h"

void CampaignObjectivesModalController::describe(TypeDescription<CampaignObjectivesModalController>& type) {
    using C = CampaignObjectivesModalController;
    type.name("CampaignObjectivesModalController")
        .base<UIScreen>()
        .field("challengeNo", &C::challengeNo, required)
        .field("challengeDescription", &C::challengeDescription, required)
        .field("objectives", &C::objectives);
}

void CampaignObjectivesModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& [config, starsEarned] = loadData<ChallengeObjectivesLoadData>();
    challengeNo->setText(challengeHeader(config));
    challengeDescription->setText(config.getDescription());
    // Stars count from 1 in the order of the list: with starsEarned at 2, the first two rows show
    // an earned star and a third an empty one.
    for (int star = 1; const auto& objective : objectives) {
        objective->SetData(config.getStarDescription(star), starsEarned >= star);
        // This modal lists goals alone, so each row's reward is cleared.
        objective->SetRewardItem(nullptr);
        ++star;
    }
}

void CampaignModalLockedController::describe(TypeDescription<CampaignModalLockedController>& type) {
    type.name("CampaignModalLockedController")
        .base<UIScreen>()
        .field("challengeNo", &CampaignModalLockedController::challengeNo, required)
        .field("wayToOpenText", &CampaignModalLockedController::wayToOpenText, required)
        .field("rewards", &CampaignModalLockedController::rewards);
}

// wayToOpenText is written only when an item of the challenge's level is still locked; otherwise
// it keeps the text it was loaded with. The requirements are worded for the current user.
void CampaignModalLockedController::afterLoad() {
    UIScreen::afterLoad();
    const CampaignChallengeConfig& config = loadData<CampaignChallengeConfig>();
    challengeNo->setText(challengeHeader(config));
    // The place in the list decides the star: the first image takes the reward of star 1. True
    // asks for the first-time reward, and a star without one passes null to its image.
    for (int star = 1; const auto& image : rewards) image->setData(rewardOfStar(config, star++, true));

    // Until its level is open, no star opens a challenge.
    for (const auto& item : campaignService().getCampaignProgressionItems())
        if (item->isLevel() && item->getLevel() == config.getLevel() && campaignService().isCampaignLevelLocked(*item))
            wayToOpenText->setText(
                ExpressionFormatter::getCampaignUnlockDescription(item->unlockRequirements, *currentUser()));
}

void BadgeUnlockedRevealScreen::describe(TypeDescription<BadgeUnlockedRevealScreen>& type) {
    using C = BadgeUnlockedRevealScreen;
    type.name("BadgeUnlockedRevealScreen")
        .base<UIScreen>()
        .field("nameText", &C::nameText, required)
        .field("levelText", &C::levelText, required)
        .field("badgeImage", &C::badgeImage, required);
}

void BadgeUnlockedRevealScreen::afterLoad() {
    UIScreen::afterLoad();
    const auto& badge = loadData<BadgeRevealLoadData>();
    nameText->setText(badge.badgeName);
    levelText->setText(std::to_string(badge.badgeLevel));
    // badgeSprite is a bare name below the badges folder, not a full path.
    badgeImage->setResourceImageDefaultOnFail("Images/badges/" + badge.badgeSprite).done();
}

void CampaignChallengeLevelUnlockedUIController::describe(
    TypeDescription<CampaignChallengeLevelUnlockedUIController>& type) {
    using C = CampaignChallengeLevelUnlockedUIController;
    type.name("CampaignChallengeLevelUnlockedUIController")
        .base<UIScreen>()
        .field("levelText", &C::levelText, required)
        .field("nameText", &C::nameText, required)
        .field("scenery", &C::scenery, required);
}

// The header and the scenery need only the number, but the name needs the level's item. When no
// item has this number, nameText keeps its loaded text; should several have it, the last one wins.
void CampaignChallengeLevelUnlockedUIController::afterLoad() {
    UIScreen::afterLoad();
    const int level = loadData<LevelUnlockedLoadData>().level;
    levelText->setText(levelHeader(level));
    scenery->setSprite(sceneOfLevel(level));
    for (const auto& item : campaignService().getCampaignProgressionItems())
        if (item->isLevel() && item->getLevel() == level) nameText->setText(levelName(*item));
}
