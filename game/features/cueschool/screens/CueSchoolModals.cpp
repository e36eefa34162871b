/*
 * Fills two modals: one tells why a feature is still locked and how far the player has come, the
 * other presents a finished tier with its rewards and what comes next. Each reads its load data in
 * afterLoad() and asks the cue school service for the rest. The unlocked modal starts its widget
 * one match short of the goal; updateCueSchoolWidget(), registered as an operation, fills it up
 * afterwards.
 */
#include "game/features/cueschool/screens/CueSchoolModals.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/CueSchoolWidgets.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/online/models/RewardGrant.h"
#include "game/ui/toolkit/bars/ProgressBars.h"
#include "game/ui/widgets/UISpriteManager.h"

namespace {

using Locked = CueSchoolFeatureLockedModalController;
using Unlocked = CueSchoolFeatureUnlockedModalController;

CueSchoolServiceApi& school() { return service<CueSchoolServiceApi>(); }

}  // namespace

void CueSchoolFeatureLockedModalController::describe(TypeDescription<CueSchoolFeatureLockedModalController>& type) {
    type.name("CueSchoolFeatureLockedModalController")
        .base<UIScreen>()
        .field("logo", &Locked::logo, required)
        .field("titleLabel", &Locked::titleLabel, required)
        .field("bodyLabel", &Locked::bodyLabel, required)
        .field("playGamesLabel", &Locked::playGamesLabel, required)
        .field("radialProgressBarLabel", &Locked::radialProgressBarLabel, required)
        .field("radialProgressBar", &Locked::radialProgressBar, required)
        .field("infoContainer", &Locked::infoContainer, required);
}

void CueSchoolFeatureLockedModalController::afterLoad() {
    UIScreen::afterLoad();
    const CueSchoolUnlock feature = loadData<LoadData>().feature;
    // The feature's name is the end of several text keys, so each feature shown here needs its own
    // texts: for CueBalls, "cueschool.feature-CueBalls" and a matching body.
    const std::string name(enumName(feature));
    const LocManager::Replacements named{{"feature", localized("cueschool.feature-" + name)}};
    const bool isOnLadder = school().isUnlockedThroughCueSchool(feature);
    // Solo is the special case: when the player's ladder doesn't list it, a league opens it. Texts
    // and progress then come from the league's side. When the ladder does list it, it is treated
    // like the other features.
    const bool opensByLeague = feature == CueSchoolUnlock::Solo && !isOnLadder;

    logo->setSprite(UISpriteManager::instance()->getSpriteByCueSchoolUnlock(feature));
    titleLabel->setText(localized("cueschool.feature-locked-title", named));
    bodyLabel->setText(
        localized(opensByLeague ? "solo.league-based-feature-locked-body" : "cueschool.feature-locked-body-" + name));
    playGamesLabel->setText(
        localized(opensByLeague ? "solo.league-based-feature-unlock-desc" : "cueschool.feature-locked-games", named));
    // Both sources give the same kind of pair, games done first and games needed second, so one
    // progress bar serves both.
    const auto [done, needed] =
        opensByLeague ? service<CampaignServiceApi>().getLeagueBasedUnlockInfo() : school().getProgress(feature);
    setProgressBar(done, needed);
    // The extra info is shown just for features that the player's ladder lists.
    infoContainer->setActive(isOnLadder);
}

// Sets bar and label from the same two numbers, so they can't disagree: 3 and 10 give "3/10".
void CueSchoolFeatureLockedModalController::setProgressBar(int numerator, int denominator) {
    radialProgressBar->UpdateProgress(numerator, denominator, false);
    radialProgressBarLabel->setText(formatText("{0}/{1}", numerator, denominator));
}

void CueSchoolFeatureUnlockedModalController::describe(TypeDescription<CueSchoolFeatureUnlockedModalController>& type) {
    type.name("CueSchoolFeatureUnlockedModalController")
        .base<UIScreen>()
        .field("header", &Unlocked::header, required)
        .field("description", &Unlocked::description, required)
        .field("gamesPlayed", &Unlocked::gamesPlayed, required)
        .field("nextFeatureName", &Unlocked::nextFeatureName, required)
        .field("cueSchoolTierImage", &Unlocked::cueSchoolTierImage, required)
        .field("rewardImages", &Unlocked::rewardImages)
        .field("cueSchoolWidgetController", &Unlocked::cueSchoolWidgetController, required)
        .field("onIsNotLastFeature", &Unlocked::onIsNotLastFeature)
        .field("onIsLastFeature", &Unlocked::onIsLastFeature)
        .operation("updateCueSchoolWidget", &Unlocked::updateCueSchoolWidget);
}

void CueSchoolFeatureUnlockedModalController::afterLoad() {
    UIScreen::afterLoad();
    // The modal has to be opened with a grant, as it is dereferenced without a test.
    const CueSchoolRewardGrant& grant = *loadData<LoadData>().grant;
    // Kept in a member for two reasons: the widget below gets a bare pointer to the tier, and
    // updateCueSchoolWidget() reads it again later.
    currentTierConfig = school().findTier(grant.cueSchoolRewardDefn.itemId);
    // Stops here when the grant names a tier that isn't on the ladder, since everything below
    // dereferences the tier.
    if (!currentTierConfig) throw Exception("the cue school has no tier " + grant.cueSchoolRewardDefn.itemId);

    header->setText(currentTierConfig->localizedName());
    description->setText(currentTierConfig->localizedDescription());
    cueSchoolTierImage->setSprite(spriteOfTier(*currentTierConfig, true));
    const int matches = currentTierConfig->h2hRequired;
    // Starts one match before the goal, so that the last step can still be shown: a tier of 5
    // matches begins at 4 of 5.
    cueSchoolWidgetController->setData(currentTierConfig.get(), matches - 1, matches, 0, true);
    showRewards(rewardImages, RewardUtil::GetRewards(grant.rewardItem));
    showNextTier();
}

// Takes the active tier as the next one. If there is none, the ladder is finished: the event for
// the last feature is raised and the two texts are left untouched.
void CueSchoolFeatureUnlockedModalController::showNextTier() {
    const auto next = school().activeTier();
    if (!next) return onIsLastFeature.raise();
    // One match takes the singular text, any other number the general one.
    const char* const key = next->h2hRequired == 1 ? "cueschool.unlocked-next-feature-unlock-one"
                                                   : "cueschool.unlocked-next-feature-unlock";
    gamesPlayed->setText(localized(key, {{"games", localizedNumber(next->h2hRequired)}}));
    nextFeatureName->setText(next->localizedName());
    // Raised after both texts are set, so whatever it reveals is already filled in.
    onIsNotLastFeature.raise();
}

// Completes the step that afterLoad() left open: for a tier of 5 it passes 5 of 5, with 4, the
// count shown before, as the third number. It relies on afterLoad() having found the tier.
void CueSchoolFeatureUnlockedModalController::updateCueSchoolWidget() {
    const int matches = currentTierConfig->h2hRequired;
    cueSchoolWidgetController->setProgressBar(matches, matches, matches - 1, false);
}
