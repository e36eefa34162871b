/*
 * Leads the player out of a battle in a fixed order: results, prize, cup, standings. The reward
 * grant is fetched while the screen loads, and afterLoad then starts one coroutine that waits for
 * each view to close before it goes on. The grant, kept in rewardGranted, decides what the results
 * show and whether there is a prize at all. The results screen, also here, takes plain load data
 * and moves the flow along simply by dismissing itself.
 */
#include "game/features/battles/screens/BattleEventEndFlowController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/features/battles/widgets/BattleRewardsProcessor.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "game/online/radio/RadioManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

using EndFlow = BattleEventEndFlowController;
using Results = EventResultsScreenController;
using namespace BattleUIUtil;

// ---- the flow ----

void BattleEventEndFlowController::describe(TypeDescription<BattleEventEndFlowController>& type) {
    type.name("BattleEventEndFlowController").base<UIScreen>().field("subViews", &EndFlow::subViews, required);
}

void BattleEventEndFlowController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const BattleEndFlowLoadData& battle = loadData<BattleEndFlowLoadData>();
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    // The grant only enriches the flow, so allSettled keeps a failed fetch from failing the load;
    // rewardGranted then stays null. Someone who only wants the standings doesn't fetch it.
    if (!battle.gotoStandingScreen) addLoadDependency(allSettled<void>({fetchGrant(battle.battleId).toPromise()}));
    // Comes last, since it moves the arguments away and both dependencies should be registered by
    // then.
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

Task<> BattleEventEndFlowController::fetchGrant(std::string battleId) {
    rewardGranted = co_await battleService().generateBattleRewardGrant(battleId);
}

void BattleEventEndFlowController::afterLoad() {
    UIScreen::afterLoad();
    RadioManager::instance()->stopRadio();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    // Not awaited: afterLoad must return while the flow goes on for as long as he reads.
    // walkThrough handles its own exceptions.
    walkThrough(loadData<BattleEndFlowLoadData>()).forget();
}

// Where a view fails to come, the lobby does.
Task<> BattleEventEndFlowController::walkThrough(BattleEndFlowLoadData data) try {
    // With gotoStandingScreen no grant was fetched either, so the prize step falls away too and
    // the standings come at once. Each step asks isAlive again, because the screen may have closed
    // during the wait before it.
    if (!data.gotoStandingScreen) co_await showResults(data.battleId);
    if (isAlive() && rewardGranted) co_await handOutPrize();
    if (isAlive()) co_await subViews->addView(standingsPath, data);
} catch (const Exception&) {
    // The lobby is called only from a screen that is still there and has finished loading.
    if (isAlive() && loadState() == LoadState::DONE_LOADING) returnToLobby();
}

// Takes the place from the grant if there is one, else from the completed entry. Without either,
// or with a rank of 0, the results stay at their defaults and the modal says that he was not
// placed.
Task<> BattleEventEndFlowController::showResults(std::string battleId) {
    BattleEventResultsLoadData results;
    if (rewardGranted) {
        results = BattleRewardsProcessor::resultsOf(*rewardGranted);
    } else if (const auto entry = battleService().getCompletedUserBattleEntry(battleId); entry && entry->rank > 0) {
        results = {.usersRank = entry->rank, .isLastStage = entry->reachedFinalRound};
    }
    const Ref<UIView> view = co_await subViews->addView(TemplatePaths::BattleEventResultsModal, results);
    // Noted only once the view has come; if addView throws, the results don't count as seen.
    if (rewardGranted) BattleRewardsProcessor::noteResultsSeen(*rewardGranted);
    // Holds the flow until he dismisses the results, so the prize doesn't open on top of them.
    if (view) co_await view->closed();
}

// A prize that can't be claimed waits for his next login.
Task<> BattleEventEndFlowController::handOutPrize() {
    // allSettled swallows a failed claim, so he still gets on to the cup and the standings.
    co_await allSettled<void>({BattleRewardsProcessor::claimAndReveal(rewardGranted).toPromise()});
    const auto& cup = rewardGranted->corvaneCupStats;
    const bool isInCup = currentUser()->corvaneCupUserData->activeEntry.has_value();  // it may have ended meanwhile
    // The cup screen needs a score above 0 and an entry that is still active; a battle that earned
    // 0 points goes straight on to the standings.
    if (isAlive() && cup && cup->score > 0 && isInCup)
        co_await runModal(TemplatePaths::CorvaneCupStandingsScreen,
                          CorvaneCupStandingsLoadData{CorvaneCupType::BATTLE, *cup});
}

// Back belongs to the view on top, which may close itself and so let the flow continue. With no
// view, or one that is no UIScreen, the press is used up without effect.
Promise<> BattleEventEndFlowController::onBackButton() {
    auto* const shown = dynamic_cast<UIScreen*>(subViews->getCurrentView());
    return shown ? shown->onBackButton() : Promise<>::resolved();
}

// ---- his place ----

void EventResultsScreenController::describe(TypeDescription<EventResultsScreenController>& type) {
    type.name("EventResultsScreenController")
        .base<UIScreen>()
        .field("looks", &Results::looks, required)
        .field("winnerField", &Results::winnerField, required)
        .field("placeField", &Results::placeField, required)
        .field("rewardField", &Results::rewardField, required)
        .field("coinsField", &Results::coinsField, required)
        .field("continueButtonLabel", &Results::continueButtonLabel, required)
        .field("winnerProfile", &Results::winnerProfile, required)
        .field("yourProfile", &Results::yourProfile, required)
        .field("bagImage", &Results::bagImage, required)
        .field("finishedAudio", &Results::finishedAudio, required)
        .operation("onContinue", &Results::onContinue);
}

// Fills the screen from the load data alone. For instance, the last stage with rank 3 shows
// "finished" but not "won", and the winner's profile if his id is known; rank 1 shows both looks
// and no separate winner.
void EventResultsScreenController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<BattleEventResultsLoadData>();
    const bool hasWon = data.isLastStage && data.usersRank == 1;
    // An unset rank keeps this look off even in the last stage; didShow relies on it for the
    // sound.
    looks->show("finished", data.isLastStage && data.usersRank);
    looks->show("won", hasWon);
    looks->show("case", data.bagTypeToClaim.has_value());
    looks->show("coins", data.coinsToClaim > 0);
    yourProfile->setUserAndImage(currentUser()->id).done();
    if (data.isLastStage && !hasWon && !data.winnerUserId.empty()) showWinner(data.winnerUserId).forget();
    placeField->setText(data.usersRank ? localized("battle.event-results-placed",
                                                   {{"rank", TournamentUIUtil::raisedOrdinal(*data.usersRank)}})
                                       : localized("battle.event-results-not-placed"));
    coinsField->setText(localizedNumber(data.coinsToClaim));
    // The same test as for the "case" and "coins" looks: the button speaks of collecting only if a
    // bag or some coins are shown.
    continueButtonLabel->setText(
        localized(data.bagTypeToClaim || data.coinsToClaim > 0 ? "common.button-collect-rewards" : "common.continue"));
    // The bag's picture and name need a type; without one the "case" look is off and they stay as
    // they are.
    if (!data.bagTypeToClaim) return;
    bagImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(*data.bagTypeToClaim)).done();
    rewardField->setText(BagTypeUtil::getBagTypeDisplayName(*data.bagTypeToClaim));
}

// The look is added before the request, so the winner's place is there while his name and picture
// load.
Task<> EventResultsScreenController::showWinner(std::string userId) {
    looks->add("winner");
    const auto winner = co_await UserInfoManager::instance()->getSocialUserInfoData(userId);
    // He may have pressed continue during the wait; the fields must not be touched then.
    if (!isAlive()) co_return;
    // Trimmed first and escaped after, since cutting an escaped name could split an escape in two.
    winnerField->setText(Text::escape(NameUtil::trimToLength(winner->name)));
    co_await winnerProfile->setUserAndImage(*winner);
}

void EventResultsScreenController::didShow() {
    UIScreen::didShow();
    // The look was set in afterLoad, so that has to run before the screen is shown.
    if (looks->shows("finished")) finishedAudio->playClip();
}

// Same as the continue button: dismissing closes the view, and showResults, which waits for that,
// goes on to the prize.
Promise<> EventResultsScreenController::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}
