/*
 * Runs the modal of one challenge, both as an offer before a play and as a result after it; the
 * stars earned in the load data tell which. afterLoad copies that data, sets the fee and fills the
 * texts and buttons, and didShow then lights the earned stars one by one. A press on play goes
 * through a chain of steps that can each end it: the question about an attempt in progress, the
 * tickets, the cue ball, and at last the service call that starts or resumes the challenge and
 * loads the game mode. After a play, a case that was won must be opened before the player can go
 * on or try again.
 */
#include "game/features/campaign/screens/CampaignModalControllerV2.h"

#include "engine/async/Wait.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/campaign/api/CampaignAnalytics.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/campaign/screens/ChallengeModalWidgets.h"
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/WatchVideoButtonController.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/CurrencyTexts.h"

using Modal = CampaignModalControllerV2;

namespace {

// Serves both as the length of a star's growth and as the wait before the next, so three stars
// take 1.35 seconds.
constexpr float secondsBetweenStars = 0.45f;

// The field stands in a chip of its own.
void showLimit(Text& field, int limit, const std::string& words) {
    // A limit of zero or less means that there is none, and hides the whole chip, not just the
    // words in it.
    field.object().parent()->setActive(limit > 0);
    field.setText(words);
}

}  // namespace

// The stars, their sounds and the objectives are lists matched by position, so they must be filled
// in the same order.
void CampaignModalControllerV2::describe(TypeDescription<CampaignModalControllerV2>& type) {
    type.name("CampaignModalControllerV2")
        .base<UIScreen>()
        .field("challengeTitle", &Modal::challengeTitle, required)
        .field("challengeNameText", &Modal::challengeNameText, required)
        .field("challengeDescription", &Modal::challengeDescription, required)
        .field("timeLimitField", &Modal::timeLimitField, required)
        .field("shotsField", &Modal::shotsField, required)
        .field("playButtonCost", &Modal::playButtonCost, required)
        .field("replayButtonCost", &Modal::replayButtonCost, required)
        .field("scenery", &Modal::scenery, required)
        .field("stars", &Modal::stars)
        .field("starSounds", &Modal::starSounds)
        .field("objectives", &Modal::objectives)
        .field("recommendedStats", &Modal::recommendedStats, required)
        .field("postGameRewards", &Modal::postGameRewards, required)
        .field("watchAndEarnController", &Modal::watchAndEarnController, required)
        .field("playButton", &Modal::playButton, required)
        .field("continueButton", &Modal::continueButton, required)
        .field("retryButton", &Modal::retryButton, required)
        .field("openCaseButton", &Modal::openCaseButton, required)
        .field("closeButton", &Modal::closeButton, required)
        .field("onWon", &Modal::onWon)
        .field("onLost", &Modal::onLost)
        .operation("HandleOnPlayTapped", &Modal::HandleOnPlayTapped)
        .operation("HandleOnReplayTapped", &Modal::HandleOnReplayTapped)
        .operation("HandleOnContinueTapped", &Modal::HandleOnContinueTapped)
        .operation("HandleOnOpenCaseTapped", &Modal::HandleOnOpenCaseTapped);
}

// ---- what it shows ----

void CampaignModalControllerV2::afterLoad() {
    UIScreen::afterLoad();
    // Has to come before the rest: hasPlayed, the rules and the buttons all read this copy.
    data = loadData<LoadData>();
    const CampaignChallengeConfig& config = data.challengeConfig;
    const auto record = campaignService().getCampaignUserChallenge(config.id);
    // While the record counts no plays the entry fee holds; from the first play on it is the
    // replay fee. Both buttons show the same sum.
    const int ticketCost = record && record->timesPlayed == 0 ? config.entryTicketFee : config.replayTicketFee;
    fee = {static_cast<float>(ticketCost), CurrencyType::Tickets};
    playButtonCost->setText(getCurrencyText(fee));
    replayButtonCost->setText(getCurrencyText(fee));
    showRules();
    hasPlayed() ? showResults() : showOffer();
    // The case button appears only if the play brought rewards and there is a bag type among them.
    showButtons(data.rewardResults && data.rewardResults->bagType);
    watchAndEarnController->Init(WatchToEarnLocation::SOLO_CHALLENGE);
}

// Shared by both forms of the modal. After a play, showResults runs later and replaces the
// description set here with the outcome.
void CampaignModalControllerV2::showRules() {
    const CampaignChallengeConfig& config = data.challengeConfig;
    challengeTitle->setText(challengeHeader(config));
    challengeNameText->setText(challengeName(config));
    challengeDescription->setText(config.getDescription());
    const int shots = config.rules.maxShots, seconds = config.rules.timeLimit;
    showLimit(*shotsField, shots, localized("campaign.shot-limit", {{"shots", std::to_string(shots)}}));
    const std::string time = TimeUtilFormatter::timeRemainingFormatMSS(Duration::fromSeconds(seconds));
    showLimit(*timeLimitField, seconds, localized("campaign.time-limit", {{"time", time}}));
}

// Shows the best result so far, taken from the player's record and not from one play. With two
// stars reached, the first two objectives are ticked and only the third asks rewardOfStar with
// true.
void CampaignModalControllerV2::showOffer() {
    const CampaignChallengeConfig& config = data.challengeConfig;
    const int reached = starsReachedIn(config);
    for (int star = 1; star <= std::ssize(objectives); ++star) {
        // Stars count from 1 in the texts and rewards but from 0 in the lists. There must be a
        // star image for each objective, or `at` throws.
        stars.at(star - 1)->setSprite(starSprite(star <= reached));
        objectives[star - 1]->SetData(config.getStarDescription(star), star <= reached);
        objectives[star - 1]->SetRewardItem(rewardOfStar(config, star, star > reached));
    }
    recommendedStats->SetData(config.metadata);
}

// Counts the stars of this play alone, so an objective met in an earlier play can appear unticked.
// The star images are left to awardStars, which lights them once the modal is on screen.
void CampaignModalControllerV2::showResults() {
    scenery->setSprite(sceneOfLevel(data.challengeConfig.getLevel()));
    for (int star = 1; star <= std::ssize(objectives); ++star) {
        objectives[star - 1]->SetData(data.challengeConfig.getStarDescription(star), star <= data.starsEarned);
        // Takes the reward off the objective, since what was won is shown by postGameRewards.
        objectives[star - 1]->SetRewardItem(nullptr);
    }
    if (data.rewardResults) postGameRewards->SetData(*data.rewardResults, data.starsEarned);
    // One star is enough to win. After a loss, a verdict from the load data goes before the
    // general words.
    challengeDescription->setText(data.starsEarned > 0    ? localized("campaign.won")
                                  : !data.verdict.empty() ? data.verdict
                                                          : localized("campaign.lost"));
    (data.starsEarned > 0 ? onWon : onLost).raise();
}

// Before a play there are play and close. After one there is either the case button alone or retry
// together with continue, so the case can't be passed over.
void CampaignModalControllerV2::showButtons(bool hasCaseToOpen) {
    playButton->object().setActive(!hasPlayed());
    closeButton->object().setActive(!hasPlayed());
    openCaseButton->object().setActive(hasCaseToOpen);
    retryButton->object().setActive(hasPlayed() && !hasCaseToOpen);
    continueButton->object().setActive(hasPlayed() && !hasCaseToOpen);
    // The back button would otherwise lead past the unopened case.
    ignoreBackButton = hasCaseToOpen;
}

void CampaignModalControllerV2::didShow() {
    UIScreen::didShow();
    awardStars().forget();
}

// Before a play the count is negative and after a lost one it is zero, so in both cases the loop
// does nothing.
Task<> CampaignModalControllerV2::awardStars() {
    for (int star = 0; star < data.starsEarned; ++star) {
        Image& image = *stars.at(star);
        image.setSprite(starSprite(true));
        // The scale is reset first, so that the tween to 1 makes the star grow into its place.
        image.transform().setLocalScale(Vec3());
        tweenScale(image.transform(), 1, secondsBetweenStars, {.ease = Ease::OutBack});
        starSounds.at(star)->playClip();
        // Bound to the life of the loaded screen, so the sequence doesn't go on to touch images of
        // a modal that is gone.
        co_await seconds(secondsBetweenStars, TimeKind::unscaled, whileLoaded().lifeToken());
    }
}

// ---- before a play ----

void CampaignModalControllerV2::HandleOnPlayTapped() {
    // Keeps a second tap from starting a second entry while the first still waits for an answer.
    // The `finally` step gives the button back after success and failure alike.
    playButton->setInteractable(false);
    prepareEntry()
        .toPromise()
        .fail<NonFatalException>(*this, [] {})  // he has no ticket, and wants none
        .finally(*this, [this] { playButton->setInteractable(true); })
        .done();
}

Task<> CampaignModalControllerV2::prepareEntry() {
    // Going on with an attempt costs nothing, so the question comes before the tickets.
    const std::optional<Entry> entry =
        campaignService().getActiveChallenge() ? co_await askAboutActiveChallenge() : Entry::play;
    // No answer means that the player closed the question. The modal itself may also have gone
    // during the wait, which is why isAlive is asked after the awaits here before members are used
    // again.
    if (!entry || !isAlive()) co_return;
    if (entry == Entry::play) {
        // If this throws, neither the cue ball choice nor the entry is reached, and the handler of
        // the play button quietly takes a NonFatalException.
        co_await FlowManager::instance()->attemptDeductCurrency({fee});
        if (!isAlive() || !co_await chooseCueBall() || !isAlive()) co_return;
    }
    co_await enter(*entry);
}

// Needs an active challenge, as it reads its config unchecked; prepareEntry makes sure of that.
// Returns nothing if the popup closes without a choice.
Task<std::optional<CampaignModalControllerV2::Entry>> CampaignModalControllerV2::askAboutActiveChallenge() {
    const std::string active = challengeHeader(campaignService().getActiveChallenge()->config);
    GenericModalData question{.title = localized("campaign.warning.title"),
                              .message = localized("campaign.warning.eventInProgress", {{"challenge", active}}),
                              .showCloseButton = true,
                              .entryMood = GenericModalData::EntryMood::Neutral};
    // These keys are what the popup answers with, and "PLAY" is compared below, so the two must
    // stay alike.
    question.addButton("PLAY", localized("common.play"));
    question.addButton("RESUME", localized("common.resume"));
    const std::optional<std::string> answer = co_await UIManager::instance()->openGenericPopup(question);
    if (!answer) co_return std::nullopt;
    co_return answer == "PLAY" ? Entry::play : Entry::resume;
}

// False when he has thought better of it.
Task<bool> CampaignModalControllerV2::chooseCueBall() {
    // Players who have the quick select switched off for solo play go straight on.
    if (!currentUser()->isCueballQuickSelectEnabled("solo")) co_return true;
    // Resolved from the popup's callback, which outlives this statement; hence the lambda holds
    // its own copy of the promise.
    const Promise<bool> enters(*this);
    const Ref<UIView> choice = co_await UIManager::instance()->loadViewIntoLayer(
        TemplatePaths::EquipmentSelectModal, LayerType::Popups,
        EquipmentSelectLoadData{.onEnter = [enters] { enters.resolve(true); }});
    // Whichever comes first counts: the enter button gives true, closing the popup gives false.
    // The dismissal below comes after the result is settled and can't change it.
    const bool hasEntered = co_await race<bool>({enters, choice->closed().then(*this, [] { return false; })});
    dismissIfOpen(choice);
    co_return hasEntered;
}

Task<> CampaignModalControllerV2::enter(Entry entry) {
    CampaignServiceApi& campaign = campaignService();
    try {
        // Covers the service calls only. It is released at the end of the try block, so input is
        // free again when a problem is shown or the game mode is loaded.
        const InputLock lock = lockInput(PLAY_CHALLENGE_LOCK);
        if (entry == Entry::resume) {
            co_await campaign.resumeChallenge();
        } else {
            // Playing anew gives up the attempt in progress, which must be gone before the next is
            // started.
            if (campaign.getActiveChallenge()) co_await campaign.forfeitChallenge();
            co_await campaign.playChallenge(data.challengeConfig.id);
            // Reported only after playChallenge has succeeded, so a failed start leaves no entry
            // fee in the analytics. Free plays are not reported as a currency flow.
            if (fee.price > 0)
                GameAnalyticsUtils::sendAnalyticsCurrencyFlow(
                    {fee}, AnalyticsWord::ENTRY_FEES,
                    GameAnalyticsUtils::getLocationName(AnalyticsMode::CAMPAIGN_CHALLENGE));
            GameAnalyticsUtils::sendAnalyticsChallengeEvent(true, data.challengeConfig, AnalyticsWord::START);
            if (data.onPlay) data.onPlay();
        }
    } catch (const Exception& failure) {
        co_return showProblem(failure).done();
    }
    // Takes the config from the active challenge and not from this modal, because a resumed
    // attempt may belong to another challenge than the one shown.
    if (const auto active = campaign.getActiveChallenge())
        FlowManager::instance()->loadGameMode(TemplatePaths::CampaignChallengeGameMode,
                                              ChallengeModeLoadData{active->config});
}

// ---- after a play ----

void CampaignModalControllerV2::HandleOnReplayTapped() {
    if (data.onReplay) data.onReplay();
}

void CampaignModalControllerV2::HandleOnContinueTapped() {
    // The finished game mode is ended before the owner's callback, which may then move on to
    // another screen.
    GameModeManager::instance()->endCurrentGameMode();
    if (data.onContinue) data.onContinue();
}

void CampaignModalControllerV2::HandleOnOpenCaseTapped() {
    // Reads the reward results unchecked; the button that leads here is shown only when they exist
    // and hold a bag type.
    openModal(TemplatePaths::OpenMysteryRewards,
              OpenMysteryRewardsLoadData{.mysteryBagType = data.rewardResults->bagType,
                                         .rewardedItems = {data.rewardResults->caseContent},
                                         .locationOpened = "campaign-challenge",
                                         .rewardSource = "campaign-challenge"});
    // Brings up retry and continue in place of the case button and lets the back button work
    // again.
    showButtons(false);
}

// Before a play, going back just closes the modal. After one it does the same as continue, so that
// the game mode is ended too.
Promise<> CampaignModalControllerV2::onBackButton() {
    hasPlayed() ? HandleOnContinueTapped() : dismiss();
    return Promise<>::resolved();
}
