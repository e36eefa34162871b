#include "game/features/cueschool/widgets/CueSchoolWidgets.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/User.h"
#include "game/ui/framework/lists/TweenSlider.h"
#include "game/ui/widgets/UISpriteManager.h"

namespace {

CueSchoolServiceApi& school() { return service<CueSchoolServiceApi>(); }
int matchesOnActiveTier() { return currentUser()->cueSchool->itemProgress; }

std::shared_ptr<CueSchoolItem> tierWithProgress() {
    return !school().isCueSchoolCompleteAndClaimed() && matchesOnActiveTier() > 0 ? school().activeTier() : nullptr;
}

}  // namespace

std::shared_ptr<Sprite> spriteOfTier(const CueSchoolItem& tier, bool glow) {
    for (const CueSchoolUnlock feature : tier.unlocks)
        if (auto sprite = UISpriteManager::instance()->getSpriteByCueSchoolUnlock(feature, glow)) return sprite;
    return nullptr;
}

// ---- a tier ----

void CueSchoolWidgetController::describe(TypeDescription<CueSchoolWidgetController>& type) {
    using C = CueSchoolWidgetController;
    type.name("CueSchoolWidgetController")
        .base<Component>()
        .field("title", &C::title, required)
        .field("image", &C::image, required)
        .field("progressBar", &C::progressBar, required)
        .field("cueSchoolGrowl", &C::cueSchoolGrowl, required)
        .field("onToolTip", &C::onToolTip)
        .operation("showToolTipIfValid", &C::showToolTipIfValid);
}

void CueSchoolWidgetController::setData(const CueSchoolItem* cueSchoolItem, int endingProgressAmount,
                                        int maxProgressAmount, int startingProgressAmount, bool updateInstantly) {
    title->setText(cueSchoolItem ? cueSchoolItem->localizedName() : "-");
    image->setSprite(cueSchoolItem ? spriteOfTier(*cueSchoolItem) : nullptr);
    setProgressBar(endingProgressAmount, maxProgressAmount, startingProgressAmount, updateInstantly);
}

void CueSchoolWidgetController::setProgressBar(int endingProgressAmount, int maxProgressAmount,
                                               int startingProgressAmount, bool updateInstantly) {
    progressBar->setFillAmount(endingProgressAmount, maxProgressAmount, startingProgressAmount, updateInstantly).done();
}

void CueSchoolWidgetController::showActiveTier() {
    if (const auto tier = school().activeTier())
        setData(tier.get(), matchesOnActiveTier(), tier->h2hRequired, 0, true);
    else if (const auto ladder = school().getUserCueSchoolItems(); !ladder.empty())
        setData(ladder.back().get(), ladder.back()->h2hRequired, ladder.back()->h2hRequired, 0, true);
    updateCueSchoolGrowl();
}

void CueSchoolWidgetController::updateCueSchoolGrowl() {
    cueSchoolGrowl->setActive(!school().getAllCueSchoolUserRewardGrants().empty());
}

void CueSchoolWidgetController::showToolTipIfValid() {
    if (!school().getAllCueSchoolUserRewardGrants().empty() && raiseOwnFlag(completionKey)) onToolTip.raise();
}

// ---- after a match ----

void CueSchoolMatchProgress::describe(TypeDescription<CueSchoolMatchProgress>& type) {
    using C = CueSchoolMatchProgress;
    type.name("CueSchoolMatchProgress")
        .base<Component>()
        .field("cueSchoolWidgetController", &C::cueSchoolWidgetController, required)
        .field("onCueSchoolWidgetShow", &C::onCueSchoolWidgetShow)
        .field("onCueSchoolWidgetHide", &C::onCueSchoolWidgetHide)
        .operation("show", &C::show)
        .operation("countMatch", &C::countMatch)
        .operation("hide", &C::hide);
}

void CueSchoolMatchProgress::show() {
    const auto tier = tierWithProgress();
    if (!tier) return;
    const int before = matchesOnActiveTier() - 1;
    cueSchoolWidgetController->setData(tier.get(), before, tier->h2hRequired, before, true);
    onCueSchoolWidgetShow.raise();
}

void CueSchoolMatchProgress::countMatch() {
    if (const auto tier = tierWithProgress())
        cueSchoolWidgetController->setProgressBar(matchesOnActiveTier(), tier->h2hRequired, matchesOnActiveTier() - 1,
                                                  false);
}

// ---- a feature that has just opened ----

void CueSchoolBadgeController::describe(TypeDescription<CueSchoolBadgeController>& type) {
    using C = CueSchoolBadgeController;
    type.name("CueSchoolBadgeController")
        .base<Component>()
        .field("cueSchoolUnlock", &C::cueSchoolUnlock)
        .field("onShow", &C::onShow)
        .field("onHide", &C::onHide)
        .operation("markSeen", &C::markSeen);
}

void CueSchoolBadgeController::onFirstFrame() {
    if (!ServiceLocator::safeGetService<CueSchoolServiceApi>()) return;
    EventHub::instance()->subscribe<CueSchoolUpdatedEvent>(*this, [this](const auto&) { updateUI(); });
    EventBusRef::instance()->eventBus().subscribe<TutorialFinishedEvent>(*this, [this](const auto&) { updateUI(); });
}

std::string CueSchoolBadgeController::completionKey() const {
    return "CueSchool." + std::string(enumName(cueSchoolUnlock));
}

bool CueSchoolBadgeController::isValid() const {
    return isFeatureUnlocked(cueSchoolUnlock) && !hasOwnFlag(completionKey()) && PoolFTUEManager::isTutorialFinished();
}

void CueSchoolBadgeController::updateUI() {
    if (!ServiceLocator::safeGetService<CueSchoolServiceApi>()) return;
    (!school().isCueSchoolCompleteAndClaimed() && isValid() ? onShow : onHide).raise();
}

void CueSchoolBadgeController::markSeen() {
    if (school().isCueSchoolCompleteAndClaimed() || !isValid()) return;
    raiseOwnFlag(completionKey());
    updateUI();
}
