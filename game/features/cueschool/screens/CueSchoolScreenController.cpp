#include "game/features/cueschool/screens/CueSchoolScreenController.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/widgets/CueSchoolWidgets.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/ProfilePicController.h"

namespace {

using Screen = CueSchoolScreenController;
using Row = CueSchoolMissionItem;
using State = CueSchoolMissionState;
using Model = std::shared_ptr<CueSchoolMissionItemModel>;

CueSchoolServiceApi& school() { return service<CueSchoolServiceApi>(); }

State stateOf(const CueSchoolMissionItemModel& model, const CueSchoolUserData& progress) {
    const std::string& id = model.tier->id;
    if (!model.rewardGrants.empty()) return State::ReadyToCollect;
    if (holds(progress.skippedItemIds, id)) return State::Skipped;
    if (holds(progress.completedItemIds, id)) return State::Collected;
    return id == progress.activeItemId ? State::Unlocked : State::Locked;
}

Model modelOf(std::shared_ptr<CueSchoolItem> tier) {
    const CueSchoolUserData& progress = *currentUser()->cueSchool;
    const auto model = std::make_shared<CueSchoolMissionItemModel>();
    model->tier = tier;
    model->rewardGrants = school().getCueSchoolRewardGrants(tier->id);
    model->state = stateOf(*model, progress);
    model->currentProgress = model->state == State::Locked     ? 0
                             : model->state == State::Unlocked ? progress.itemProgress
                                                               : tier->h2hRequired;
    model->rewardItem = model->rewardGrants.empty()
                            ? service<RewardServiceApi>().rewardItemFromRewardId(tier->rewardId)
                            : std::make_shared<RewardItem>(model->rewardGrants.front()->rewardItem);
    return model;
}

// From the bottom: what is done, the active tier, the rest.
std::vector<Model> climb() {
    std::vector<Model> models;
    for (auto& tier : school().getUserCueSchoolItems()) models.push_back(modelOf(std::move(tier)));
    std::ranges::stable_sort(models, {}, [](const Model& model) {
        return model->state == State::Locked ? 2 : model->state == State::Unlocked ? 1 : 0;
    });
    const int count = static_cast<int>(models.size());
    for (int below = 0; const Model& model : models) {
        using enum CueSchoolProgressState;
        model->percentageComplete = static_cast<int>(std::nearbyint(static_cast<float>(below) / count * 100));
        model->progressState = below == 0 ? Start : below == count - 1 ? Finish : Middle;
        model->number = ++below;
    }
    return models;
}

}  // namespace

void CueSchoolScreenController::describe(TypeDescription<CueSchoolScreenController>& type) {
    type.name("CueSchoolScreenController")
        .base<UIScreen>()
        .field("adapter", &Screen::adapter, required)
        .operation("onInfoBtn", &Screen::onInfoBtn);
}

void CueSchoolScreenController::afterLoad() {
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    UIScreen::afterLoad();
    postEnterMenu("CUE_SCHOOL", "SCREEN");
    UpdateListUI();
    scrollToCurrentItem(true);
}

void CueSchoolScreenController::UpdateListUI() {
    getComponent<Looks>()->show("finished", !school().activeTier());
    const std::vector<Model> models = climb();
    auto current = std::find_if(models.rbegin(), models.rend(), [](const Model& model) {
        return model->tier->id == currentUser()->cueSchool->activeItemId;
    });
    if (current == models.rend())  // all are done, but a reward may wait further down
        current = std::find_if(models.rbegin(), models.rend(),
                               [](const Model& model) { return model->state == State::ReadyToCollect; });
    scrollToIndex = current == models.rend() ? 0 : static_cast<int>(current - models.rbegin());
    adapter->data.ResetItems({models.rbegin(), models.rend()});
}

void CueSchoolScreenController::scrollToCurrentItem(bool instant) {
    adapter->ScrollTo(scrollToIndex, false, instant, true).done();
}

void CueSchoolScreenController::onInfoBtn() {
    UIManager::instance()->openGenericPopup(localized("cueschool.info-title"), localized("cueschool.info-body"), true,
                                            GenericModalData::EntryMood::Neutral, false);
}

Task<> CueSchoolScreenController::claim(std::vector<CueSchoolServiceApi::Grant> grants,
                                        std::vector<Ref<GlobalRewardImage>> rewardImages) {
    std::vector<std::int64_t> ids;
    for (const auto& grant : grants) ids.push_back(grant->grantId);
    if (std::ranges::any_of(ids, [this](std::int64_t id) { return claimedIds.contains(id); })) co_return;
    claimedIds.insert(ids.begin(), ids.end());
    try {
        const CurrencyBarPause pause;
        const auto claims =
            co_await service<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::cueSchoolTierComplete);
        for (const auto& claimed : claims)
            if (isAlive()) co_await PoolUIUtil::playAwardAnimations(rewardImages, claimed.rewardedItem);
        if (isAlive()) UpdateListUI();
    } catch (const Exception& problem) {
        for (const std::int64_t id : ids) claimedIds.erase(id);
        showProblem(problem).done();
    }
}

Task<> CueSchoolScreenController::askToSkip(std::shared_ptr<CueSchoolItem> tier) {
    const std::string question = localized("cueschool.screen.skip-tier", {{"val", tier->localizedName()}});
    if (!co_await askPlayer(question, "cueschool.screen.skip-title") || !isAlive()) co_return;
    try {
        const InputLock lock = lockInput("CUE_SCHOOL_SKIP_LOCK");
        co_await school().skipCueSchoolItem(tier->id);
    } catch (const Exception& problem) {
        showProblem(problem).done();
    }
    if (!isAlive()) co_return;
    UpdateListUI();
    scrollToCurrentItem(false);
}

// ---- a row ----

void CueSchoolMissionItem::describe(TypeDescription<CueSchoolMissionItem>& type) {
    type.name("CueSchoolMissionItem")
        .base<Component>()
        .field("looks", &Row::looks, required)
        .field("titleText", &Row::titleText, required)
        .field("descriptionText", &Row::descriptionText, required)
        .field("numberText", &Row::numberText, required)
        .field("percentageText", &Row::percentageText, required)
        .field("progressBarText", &Row::progressBarText, required)
        .field("image", &Row::image, required)
        .field("rewardImages", &Row::rewardImages)
        .field("progressBar", &Row::progressBar, required)
        .field("profilePicController", &Row::profilePicController, required)
        .field("skipButton", &Row::skipButton, required)
        .operation("onClaimBtn", &Row::onClaimBtn)
        .operation("onSkipBtn", &Row::onSkipBtn);
}

void CueSchoolMissionItem::setData(LazyGeneralItemModel& model) {
    itemData = dynamic_cast<CueSchoolMissionItemModel&>(model);
    const CueSchoolItem& tier = *itemData.tier;
    titleText->setText(tier.localizedName());
    descriptionText->setText(itemData.state == State::Skipped ? localized("cueschool.skipped")
                                                              : tier.localizedDescription());
    image->setSprite(spriteOfTier(tier));
    numberText->setText(localizedNumber(itemData.number));
    showRewards(rewardImages, itemData.rewardItem ? RewardUtil::GetRewards(*itemData.rewardItem) : DisplayRewards());
    progressBar->setMaxValue(tier.h2hRequired);
    progressBar->setValue(itemData.currentProgress);
    progressBarText->setText(localized("cueschool.played", {{"done", localizedNumber(itemData.currentProgress)},
                                                            {"needed", localizedNumber(tier.h2hRequired)}}));
    showState();
}

void CueSchoolMissionItem::showState() {
    static constexpr const char* states[] = {"locked", "active", "done ready", "done collected", "done collected"};
    looks->setLook(states[static_cast<int>(itemData.state)]);
    looks->show("first", itemData.progressState == CueSchoolProgressState::Start);
    looks->show("last", itemData.progressState == CueSchoolProgressState::Finish);
    profilePicController->reset();
    skipButton->setActive(itemData.state == State::Unlocked && currentGameData()->cueSchoolEnableSkip());
    if (itemData.state != State::Unlocked) return;
    percentageText->setText(formatNumber(itemData.percentageComplete / 100.0, "P0"));
    profilePicController->setUserAndImage(currentUser()->id).done();
}

void CueSchoolMissionItem::onClaimBtn() {
    getComponentInParent<Screen>()->claim(itemData.rewardGrants, rewardImages).forget();
}
void CueSchoolMissionItem::onSkipBtn() { getComponentInParent<Screen>()->askToSkip(itemData.tier).forget(); }
