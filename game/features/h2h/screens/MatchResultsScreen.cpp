/*
 * Loads the results of a match, shows them and leads off the screen. beginLoad holds back the base
 * class's loading while prepare waits for the match's grant, fills in the players and has the
 * cases controller claim it. didShow then plays the sounds, reports to analytics and, against a
 * computer opponent, starts its timers. The grant that waitForGrant puts into the shared results
 * decides between win, loss and tie, so nothing may ask for the placement before that. The back
 * button takes the same way out as exit, which ends in the exit action.
 */
#include "game/features/h2h/screens/MatchResultsScreen.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"
#include "engine/canvas/Looks.h"
#include "engine/input/Input.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/h2h/api/H2HAnalytics.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/screens/FastBreakScreens.h"
#include "game/features/h2h/screens/MatchResultsActions.h"
#include "game/features/h2h/screens/MatchResultsRewards.h"
#include "game/features/h2h/screens/MatchupColumnController.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

using Results = MatchResultsScreen;
using Placement = h2HRewardsDefn::PlacementType;

// Searches the grants that are still to be claimed; grants of another kind fail the cast and are
// passed over. Null means that this match's grant isn't there yet, and waitForGrant then asks
// again in the next frame.
std::shared_ptr<H2HMatchRewardGrant> findGrantOf(const std::string& matchId) {
    for (const auto& grant : service<RewardServiceApi>().rewardsToClaim()) {
        auto ofMatch = std::dynamic_pointer_cast<H2HMatchRewardGrant>(grant);
        if (ofMatch && ofMatch->h2HRewardsDefn.matchId == matchId) return ofMatch;
    }
    return nullptr;
}

// Needs the grant in place: it is dereferenced without a test.
Placement placementOf(const MatchResultsLoadData& results) {
    return results.userRewardGrant->h2HRewardsDefn.placementType;
}

int fastBreakScoreOf(const FastBreakMatchResultLoadData& results, const std::string& userId) {
    int score = 0;
    // The list holds the entries of both players, so each stage is added only if its entry belongs
    // to userId. A user without an entry scores 0.
    for (const MatchLeaderboardEntry& entry : results.matchLeaderboardEntries)
        for (const auto& [index, stage] : entry.fastbreakStageResults)
            if (entry.userId == userId) score += static_cast<int>(stage.score);
    return score;
}

void reportResults(const MatchResultsLoadData& results) {
    const Placement placement = placementOf(results);
    // The purse is made up of both stakes, so half of it is one player's. With a purse of 200, a
    // win reports 200 and a net 100, a loss 0 and -100, and a tie 100 and 0.
    const int stake = static_cast<int>(results.coinPurse / 2);
    const auto [result, net] = placement == Placement::WON    ? std::pair("won", stake)
                               : placement == Placement::LOST ? std::pair("lost", -stake)
                                                              : std::pair("tied", 0);
    GameAnalyticsUtils::sendAnalyticsH2HMatchResultEvent(
        result, stake + net, net, GameAnalyticsUtils::getPlayerVirtual() + stake, results.h2hConfig->tourType);
    const auto* const fastBreak = dynamic_cast<const FastBreakMatchResultLoadData*>(&results);
    // Only a fast break match has stage scores to send along; the others end with the plain event.
    if (!fastBreak) return GameAnalyticsUtils::sendAnalyticsH2HEvent(false, result, false);
    GameAnalyticsUtils::sendAnalyticsH2HEvent(false, result, true,
                                              {{"USER_SCORE", fastBreakScoreOf(*fastBreak, results.localUserId)},
                                               {"USER_TROPHIES", results.userTrophies},
                                               {"OPPONENT_SCORE", fastBreakScoreOf(*fastBreak, results.opponentUserId)},
                                               {"OPPONENT_TROPHIES", results.opponentTrophies}});
}

// Drawn afresh at each call, so the bot's message and its refusal each come at a moment of their
// own.
float secondsUntilBotSpeaks() { return sharedRandom().range(15.f, 25.f); }

}  // namespace

void MatchResultsScreen::describe(TypeDescription<MatchResultsScreen>& type) {
    type.name("MatchResultsScreen")
        .base<UIScreen>()
        .field("looks", &Results::looks, required)
        .field("header", &Results::header, required)
        .field("userColumn", &Results::userColumn, required)
        .field("opponentColumn", &Results::opponentColumn, required)
        .field("matchResultsMysteryBoxesController", &Results::matchResultsMysteryBoxesController, required)
        .field("matchResultsFastBreakModeController", &Results::matchResultsFastBreakModeController, required)
        .field("matchResultsRematchAction", &Results::matchResultsRematchAction, required)
        .field("matchResultsExitAction", &Results::matchResultsExitAction, required)
        .field("matchResultsAddFriendAction", &Results::matchResultsAddFriendAction, required)
        .field("matchRewardsTrophyAndCoinSpawner", &Results::matchRewardsTrophyAndCoinSpawner, required)
        .field("winTransitionAudio", &Results::winTransitionAudio)
        .field("winAudio", &Results::winAudio)
        .field("loseTransitionAudio", &Results::loseTransitionAudio)
        .field("loseAudio", &Results::loseAudio)
        .field("tieTransitionAudio", &Results::tieTransitionAudio)
        .field("tieAudio", &Results::tieAudio)
        .field("music", &Results::music)
        .operation("exit", &Results::exit)
        .operation("onChat", &Results::onChat);
}

// ---- loading ----

void MatchResultsScreen::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The base class's beginLoad runs only after prepare, so the state is set here to cover the
    // wait.
    setLoadState(LoadState::LOADING);
    const LoadData* const given = data.as<LoadData>();
    // Unsuitable data throws straight out of this call, while a failure inside prepare rejects
    // loadPromise.
    if (!given) throw Exception("the results of a match need their MatchResultsLoadData");
    // The views inside it load only then, so that they see what the claim has brought.
    prepare(*given).toPromise().done(
        *this, [=, this] { UIScreen::beginLoad(loadPromise, data, restoreState); },
        [loadPromise](std::exception_ptr failure) { loadPromise.reject(failure); });
}

// Takes the shared pointer by value, because the coroutine goes on after beginLoad has returned
// and its parameters are gone. The order of the steps counts: waitForGrant reads results,
// showPlayers reads the grant, and the base class may load the inner views only after the claim.
Task<> MatchResultsScreen::prepare(LoadData data) {
    results = data;
    PoolFTUEManager::instance()->dismissOpenStep();
    co_await waitForGrant();
    completeTutorial();
    showPlayers();
    co_await matchResultsMysteryBoxesController->setData(data->userRewardGrant);
    // The screen or the handler may have gone during the claim. Both cases end the load as
    // cancelled, and the lines below can then use the handler without another test.
    if (!isAlive() || !data->matchResultsHandler) throw CancelledException();
    matchResultsRematchAction->setData(data, data->matchResultsHandler->getMatchSession()->isFriendMatch());
    matchResultsExitAction->setData(data->isInTutorial, data->matchResultsHandler);
    matchResultsAddFriendAction->setData(data->opponentUserId);
    matchRewardsTrophyAndCoinSpawner->setData(data);
}

// Input is locked meanwhile, so the back key is read here: a grant that never comes mustn't hold him for ever.
Task<> MatchResultsScreen::waitForGrant() {
    // Assigns and tests in one step, so the grant stays in the shared results for the other parts
    // of the screen. The first look comes before any wait, so a grant that is already there costs
    // no frame.
    while (!(results->userRewardGrant = findGrantOf(results->matchId))) {
        co_await nextFrame(lifeToken());
        if (!gameInput().backPressed()) continue;
        // The handler does the leaving; the exception then ends prepare, so that beginLoad rejects
        // the load and doesn't show the screen.
        if (results->matchResultsHandler) results->matchResultsHandler->exit();
        throw CancelledException();
    }
}

void MatchResultsScreen::completeTutorial() {
    service<FtueServiceApi>().updateStage(FtueServiceApi::H2H_STAGE_COMPLETE).done();
    PoolFTUEManager& tutorial = *PoolFTUEManager::instance();
    // The stage above is reported after each match, but a match against the tutorial's own bot
    // leaves the remaining steps open. Any other opponent completes them all, unless the step for
    // a finished match is already done.
    if (UserInfoManager::isFtueBot(results->opponentUserId)) return;
    if (!tutorial.isTutorialStepComplete(PoolFTUEManager::ON_H2H_COMPLETE))
        tutorial.markTutorialAndAllRemainingStepsComplete().done();
}

void MatchResultsScreen::showPlayers() {
    const Placement placement = placementOf(*results);
    looks->add(placement == Placement::WON ? "won" : placement == Placement::LOST ? "lost" : "tied");
    const h2HRewardsDefn& outcome = results->userRewardGrant->h2HRewardsDefn;
    // Being away too long calls the match off only together with a tie; "calledOff", "forfeit" and
    // "away" are then all shown. With a win or a loss, only the last two are.
    looks->show("calledOff", outcome.wasAwayTooLong && placement == Placement::TIED);
    looks->show("forfeit", results->byForfeit || outcome.wasAwayTooLong);
    looks->show("away", outcome.wasAwayTooLong);
    // A tie is judged by the purse in the grant, a win or a loss by the purse of the match.
    looks->show("free", placement == Placement::TIED ? outcome.purse == 0 : results->coinPurse == 0);
    if (const auto* const fastBreak = dynamic_cast<const FastBreakMatchResultLoadData*>(results.get())) {
        looks->add("fastBreak");
        matchResultsFastBreakModeController->setData(*fastBreak);
    }
    header->show(*results->h2hConfig);
    // Neither column is waited for, so a slow answer about a player doesn't hold up the screen.
    userColumn->setUserInfo(results->localUserId, results->userTrophies).forget();
    opponentColumn->setUserInfo(results->opponentUserId, results->opponentTrophies).forget();
}

// ---- on show ----

void MatchResultsScreen::didShow() {
    // Loading is complete by now, so the calls below can rely on results and its grant.
    UIScreen::didShow();
    playSounds();
    reportResults(*results);
    if (results->isInTutorial) PoolFTUEManager::sendAnalyticsForStep(PoolFTUEManager::H2H_EXIT_STEP, true);
    if (results->isOpponentABot) armBot();
}

void MatchResultsScreen::playSounds() {
    SoundManager::instance()->stopAllLoopingSfx(0);
    if (music) SoundManager::instance()->playMusic(music);
    const Placement placement = placementOf(*results);
    const auto [transition, sound] = placement == Placement::WON    ? std::pair(winTransitionAudio, winAudio)
                                     : placement == Placement::LOST ? std::pair(loseTransitionAudio, loseAudio)
                                                                    : std::pair(tieTransitionAudio, tieAudio);
    if (transition) transition->playClip();
    // The second sound follows the transition after 1.2 seconds. whileLoaded ties the call to the
    // screen's stay, and the player is captured by copy because `sound` ends with this method.
    if (sound) delayedCall(whileLoaded(), 1.2f, [player = sound] { player->playClip(); });
}

void MatchResultsScreen::armBot() {
    // The placement is the player's: if he has won, the bot is angry, otherwise it is cool.
    const char* const emoji =
        placementOf(*results) == Placement::WON ? AIChatController::angryEmojiId : AIChatController::coolEmojiId;
    // Both delayed calls use `this`, so they are bound to whileLoaded and don't run once the
    // screen is unloaded. Their delays are drawn separately, so the refusal can come before the
    // message.
    delayedCall(whileLoaded(), secondsUntilBotSpeaks(), [this, emoji] {
        aiChatController.attemptAnyMessage({AIChatController::goodGameIdentifier, emoji}, 25, true);
    });
    // After a forfeit no refusal is timed.
    if (!results->byForfeit)
        delayedCall(whileLoaded(), secondsUntilBotSpeaks(), [this] { matchResultsRematchAction->rejectBotRematch(); });
}

void MatchResultsScreen::onChat() { openModal(TemplatePaths::H2HChatModal); }

// ---- leaving ----

Promise<> MatchResultsScreen::onBackButton() {
    CrashManager::leaveBreadcrumb("MatchResultsScreen.onBackButton");
    exit();
    // Resolves at once, although exit may still be showing a dialog or waiting for an answer.
    return Promise<>::resolved();
}

void MatchResultsScreen::exit() {
    // Asks for a rating only after a win, and only with enough wins over all tours. With a minimum
    // of 5, the fifth win and each later one get this far, and showRateUsModalIfAllowed has the
    // last word.
    const bool isPleased =
        placementOf(*results) == Placement::WON && currentUser()->h2hUserData->getAllTourWins() >=
                                                       currentGameData()->minNumberOfH2HWinsRequiredToShowRateUsModal();
    if (!isPleased) return matchResultsExitAction->exit();
    // Takes any arguments and leads out on success and on failure alike: a dialog that can't be
    // shown mustn't keep the player here.
    const auto leave = [this](auto&&...) { matchResultsExitAction->exit(); };
    FlowManager::instance()->showRateUsModalIfAllowed().done(
        *this, [leave] { leave(); }, [leave](std::exception_ptr) { leave(); });
}
