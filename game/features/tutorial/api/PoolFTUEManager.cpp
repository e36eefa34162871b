/*
 * Keeps the map of completed tutorial steps in memory, finds the next step from it, and opens,
 * reloads and dismisses the overlays. The sequences of steps are built once the global game data
 * has arrived, and the map is taken over at login; the ready promise waits for both, in either
 * order. Marking a step changes the map at once, but the client settings go to the server only
 * when the last step of a sequence is marked or whole sequences are completed together.
 */
#include "game/features/tutorial/api/PoolFTUEManager.h"

#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/FacebookServiceApi.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

using Step = PoolFTUEManager::Step;

namespace {

std::string overlayPath(const std::string& name) { return "Prefabs/Screens/FTUE/" + name; }

// Without an overlay name templatePath stays empty and overlayOf builds the path from the id. With
// one the two may differ: TAP_PLAY_POOL has the id ftue_tap_play_pool but opens ftue_play_button.
Step makeStep(const char* id, const char* overlay = nullptr) {
    return std::make_shared<FTUEStep>(FTUEStep{id, overlay ? overlayPath(overlay) : ""});
}

std::string overlayOf(const FTUEStep& step) {
    return step.templatePath.empty() ? overlayPath(step.id) : step.templatePath;
}

UILayer& layerOf(const FTUEStep& step) { return layerOf(step.layer); }

}  // namespace

const Step PoolFTUEManager::SINK_BALL_USING_CHALK_STEP = makeStep("ftue_sink_red_ball");
const Step PoolFTUEManager::H2H_EXIT_STEP = makeStep("ftue_h2h_exit");
const Step PoolFTUEManager::tapMainMenuStep = makeStep(TAP_MAIN_MENU_BUTTON, "ftue_tap_main_menu");

void PoolFTUEManager::onFirstFrame() {
    EventHub::instance()->subscribe<GlobalDataServiceApi::DataUpdatedEvent>(*this, [this](const auto& event) {
        // Only the first update that carries data builds the sequences. Building them again would
        // make new step objects, and getStepSequence would no longer find the steps that callers
        // still hold.
        if (event.data && ftueStepsSequences.empty()) activateSequences();
    });
}

void PoolFTUEManager::activateSequences() {
    const Steps introduction{makeStep(WELCOME_TO_KRELL), makeStep(SWIPE_AIM_AT_BALL_SF),
                             makeStep(ZOOM_IN_SF),       makeStep(AIM_AT_POCKET_OR_MAKE_SHOT_SF),
                             makeStep(MAKE_SHOT_SF),     makeStep(PLAY_H2H_SF)};
    const Steps playPool{makeStep(TAP_PLAY_POOL, "ftue_play_button"), makeStep(TAP_ONE_V_ONE, "ftue_one_v_one_button"),
                         makeStep(TAP_TOUR_ONE_ENTER, "ftue_tour_one_enter_button"), makeStep(ON_H2H_COMPLETE)};
    // A final step has no overlay: openFtueStep returns early for it, and marking it by its id
    // finishes the whole tutorial.
    playPool.back()->isFinalStep = true;
    ftueStepsSequences = {introduction, playPool};
    checkFtueReady();
}

// These steps can be found by id but belong to no sequence, so marking the last of them does not
// send the settings to the server. Once the list is cleared their ids resolve to null, which
// counts as complete.
void PoolFTUEManager::useLongLesson(bool isPlayed) {
    longLesson.clear();
    if (!isPlayed) return;
    for (const Id id : {AIM_AT_BALL, AIM_AT_POCKET, LINED_UP, LINE_LONGER, ZOOM_TO_BALL, ZOOM_FINAL_STEP, PLAY_H2H})
        longLesson.push_back(makeStep(id));
}

void PoolFTUEManager::checkFtueReady() {
    if (knowsUser && !ftueStepsSequences.empty()) ready.resolve();
}

void PoolFTUEManager::setUserData(const std::shared_ptr<User>& user) {
    if (user) completedSteps = user->clientSettings->tutorialStepData;
    knowsUser = true;
    if (isTutorialFinished() && anyIncompleteTutorialSteps()) markAllRemainingTutorialStepsComplete().done();
    updateFtueStates();
    checkFtueReady();
}

// ---- how far he is ----

bool PoolFTUEManager::isTutorialFinished() {
    const std::shared_ptr<User> user = currentUser();
    return user && user->clientSettings->isTutorialFinished;
}

bool PoolFTUEManager::checkIfUserCompletedFtue() {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return false;
    for (const auto& [id, isDone] : user->clientSettings->tutorialStepData)
        if (!isDone) return false;
    return true;
}

bool PoolFTUEManager::isTutorialStepComplete(const std::string& stepId) const {
    return isTutorialStepComplete(getTutorialStepById(stepId));
}

bool PoolFTUEManager::isTutorialStepComplete(const Step& step) const {
    if (!step) return true;
    const std::string& stage = step->requiredIncompleteStage;
    // One of the three is enough: the step is in the map, the service has its stage, or its own
    // check says so. returnIncompleteIfTrue is asked last and overrules them.
    const bool isDone = completedSteps.contains(step->id) ||
                        (!stage.empty() && service<FtueServiceApi>().hasStage(stage)) ||
                        (step->returnCompleteIfTrue && step->returnCompleteIfTrue());
    return isDone && !(step->returnIncompleteIfTrue && step->returnIncompleteIfTrue());
}

bool PoolFTUEManager::isTutorialActive(const std::string& stepId) const {
    return isTutorialActive(getTutorialStepById(stepId));
}

bool PoolFTUEManager::isTutorialActive(const Step& step) {
    const UIView* const shown = step ? layerOf(*step).getCurrentView() : nullptr;
    return shown && shown->path == overlayOf(*step);
}

bool PoolFTUEManager::isStepSequenceComplete(const Steps& sequence) const {
    return !getNextIncompletTutorialStepInSequence(sequence);
}

Step PoolFTUEManager::getNextIncompletTutorialStepInSequence(const Steps& sequence) const {
    for (const Step& step : sequence)
        if (!isTutorialStepComplete(step)) return step;
    return nullptr;
}

Step PoolFTUEManager::getFirstIncompleteTutorialStep() const {
    // The order of the sequences matters: no step on the way to the first match is returned while
    // one of the introduction is incomplete.
    for (const Steps& sequence : ftueStepsSequences)
        if (const Step step = getNextIncompletTutorialStepInSequence(sequence)) return step;
    return nullptr;
}

Step PoolFTUEManager::getTutorialStepById(const std::string& id) const {
    for (const Steps& sequence : ftueStepsSequences)
        for (const Step& step : sequence)
            if (step->id == id) return step;
    for (const Step& step : longLesson)
        if (step->id == id) return step;
    return nullptr;
}

const PoolFTUEManager::Steps* PoolFTUEManager::getStepSequence(const Step& step) const {
    // Compares pointers, not ids. The result points into ftueStepsSequences and is valid only
    // until that vector is assigned again.
    for (const Steps& sequence : ftueStepsSequences)
        if (std::ranges::count(sequence, step) > 0) return &sequence;
    return nullptr;
}

// ---- going on ----

void PoolFTUEManager::updateFtueStates() {
    if (!currentUser()) return;
    // Marking a step may end a sequence and so lead back into this method through
    // updateGlobalSettings. That comes to an end because a step is set in the map first, and a
    // step already done saves nothing. A required id that belongs to no known step counts as
    // complete as well.
    for (const Steps& sequence : ftueStepsSequences)
        for (const Step& step : sequence)
            if (!step->requiredIncompleteStepId.empty() && isTutorialStepComplete(step->requiredIncompleteStepId))
                markTutorialStepComplete(step, false);
}

void PoolFTUEManager::markTutorialStepComplete(const std::string& stepId, bool notify) {
    const Step step = getTutorialStepById(stepId);
    if (!step) return;
    // For a logged-in player who has not finished, this fills completedSteps before it returns.
    // The next call then finds the step done: it sends no step analytics and no second save, and
    // only raises the event if asked to.
    if (step->isFinalStep) markTutorialAndAllRemainingStepsComplete().done();
    markTutorialStepComplete(step, notify);
}

void PoolFTUEManager::markTutorialStepComplete(const Step& step, bool notify) {
    if (!step) return;
    const bool wasDone = completedSteps.contains(step->id) && completedSteps.at(step->id);
    completedSteps.set(step->id, true);
    if (!wasDone) {
        sendAnalyticsForStep(step, false);
        const Steps* const sequence = getStepSequence(step);
        // Until here the earlier steps of a sequence are in memory only. Marking PLAY_H2H_SF, the
        // last of the introduction, sends the whole map.
        if (sequence && sequence->back() == step) updateGlobalSettings();
    }
    if (notify) onTutorialStepComplete.raise(step);
}

void PoolFTUEManager::markTutorialStepCompleteDelayed(const Step& step, bool notify) {
    invokeAfter(0.05f, [=, this] { markTutorialStepComplete(step, notify); });
}

void PoolFTUEManager::updateGlobalSettings() {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return;
    user->clientSettings->tutorialStepData = completedSteps;
    service<UserServiceApi>().updateClientSettings(*user->clientSettings).done();
    updateFtueStates();
}

Promise<bool> PoolFTUEManager::completeSequences(std::size_t count, bool finishes) {
    const std::shared_ptr<User> user = currentUser();
    if (!user)
        return Promise<bool>::rejected(
            std::make_exception_ptr(NonFatalException("Cannot find global settings within ftue manager.")));
    // The settings are changed before the request goes out, so isTutorialFinished is true at once
    // and not only after the server's answer. The count must not exceed the number of sequences.
    // completedSteps is replaced by the stored map with the new steps added.
    ClientSettings& settings = *user->clientSettings;
    for (std::size_t index = 0; index < count; ++index)
        for (const Step& step : ftueStepsSequences[index]) settings.tutorialStepData.set(step->id, true);
    completedSteps = settings.tutorialStepData;
    if (finishes) settings.isTutorialFinished = true;
    return service<UserServiceApi>().updateClientSettings(settings);
}

Promise<bool> PoolFTUEManager::markTutorialAndAllRemainingStepsComplete() {
    if (isTutorialFinished()) return Promise<bool>::resolved(false);
    return completeSequences(ftueStepsSequences.size(), true).finally(*this, [] {
        // The flag is already set here unless there was no user; in that case the promise was
        // rejected, and neither the analytics nor the event may go out.
        if (!isTutorialFinished()) return;
        postAnalytics(AnalyticsName::FTUE_COMPLETE);
        EventBusRef::instance()->eventBus().publish(TutorialFinishedEvent());
    });
}

Promise<bool> PoolFTUEManager::markAllButLastTutorialStepsComplete() {
    // With the two sequences this completes only the first. The check for empty is needed because
    // size() is unsigned: 0 - 1 would become a huge count, and the loop would run past the vector.
    return completeSequences(ftueStepsSequences.empty() ? 0 : ftueStepsSequences.size() - 1, false);
}

Promise<bool> PoolFTUEManager::markAllRemainingTutorialStepsComplete() {
    return completeSequences(ftueStepsSequences.size(), false);
}

void PoolFTUEManager::sendAnalyticsForStep(const Step& step, bool start) {
    if (!step) return;
    postAnalytics(start ? AnalyticsName::FTUE_STEP_START : AnalyticsName::FTUE_STEP_COMPLETE,
                  {{AnalyticsKey::WHAT, step->id}});
    if (auto* const facebook = ServiceLocator::safeGetService<FacebookServiceApi>())
        facebook->appEventCompletedTutorial(step->id);
}

// ---- overlays ----

void PoolFTUEManager::openFtueStep(const std::string& stepId, FTUEStepLoadData viewData) {
    openFtueStep(getTutorialStepById(stepId), std::move(viewData));
}

void PoolFTUEManager::openFtueStep(const Step& step, FTUEStepLoadData viewData) {
    if (!step || step->isFinalStep) return;
    sendAnalyticsForStep(step, true);
    viewData.step = step;
    UIManager& ui = *UIManager::instance();
    // An overlay that is already up gets the new data in place instead of being loaded a second
    // time.
    if (isTutorialActive(step)) {
        const Ref<UIView> shown = layerOf(*step).getCurrentView();
        shown->reload(viewData).done(*this, [this, shown] { ftueViewLoaded(shown); });
    } else {
        ui.loadViewIntoLayer(overlayOf(*step), step->layer, viewData).done(*this, [this](const Ref<UIView>& view) {
            ftueViewLoaded(view);
        });
    }
    if (!step->backgroundPath.empty()) ui.loadViewIntoLayer(step->backgroundPath, LayerType::Background).done();
}

void PoolFTUEManager::ftueViewLoaded(const Ref<UIView>& view) {
    openView = view;
    if (view && !view->autoShowHide) view->show();
}

void PoolFTUEManager::dismissOpenStep() { dismissIfOpen(openView); }

// ---- the reward for a secured account ----

Promise<> PoolFTUEManager::doSecureAccountIncentiveStep(bool force) {
    // The force flag skips only the check for an earlier grant; the account must still have a
    // secured identity.
    if (!force && service<FtueServiceApi>().hasStage(FtueServiceApi::FB_INCENTIVE_GRANT)) return Promise<>::resolved();
    return service<AuthServiceApi>()
        .getConnectedNetworkIdentities()
        .then(*this,
              [this](const std::vector<NetworkIdentity>& linked) {
                  const bool isSecured = std::ranges::any_of(linked, AuthServiceApi::isSecuredIdentity);
                  return isSecured ? grantIncentive() : Promise<>::resolved();
              })
        .fail(*this, CrashManager::sendHandledCrashReport);
}

Promise<> PoolFTUEManager::grantIncentive() {
    // The lock goes on before the request and comes off in finally, after success and failure
    // alike. The finally stands before the then, so that input is free again by the time the
    // reward popup is loaded.
    InputLockManager::addLock(grantLockKey);
    return service<FtueServiceApi>()
        .updateStageAndGetGrant(FtueServiceApi::FB_INCENTIVE_GRANT)
        .finally(*this, [] { InputLockManager::removeLock(grantLockKey); })
        .then(*this, [](const std::optional<RewardedItem>& granted) {
            if (!granted) return Promise<>::resolved();
            // The reward entry only decides the type of bag, by its first cue pack; the item
            // passed to the popup is the one that was granted.
            const auto reward = service<RewardServiceApi>().rewardItemFromRewardId("fbConnectIncentive");
            const std::string caseId = reward && !reward->cuePackIds.empty() ? reward->cuePackIds.front() : "";
            const OpenMysteryRewardsLoadData data{
                RewardUtil::bagTypeFromRewardId(caseId), {}, {*granted}, "boot", "fb-incentive"};
            return all(
                UIManager::instance()->loadViewIntoLayer(TemplatePaths::OpenMysteryRewards, LayerType::Popups, data));
        });
}
