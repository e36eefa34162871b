/*
 * Drives the campaign map whatever its form: it chooses a level and a challenge to begin with,
 * shows the level, and leaves the drawing of challenges to the derived screen's showChallenges.
 * afterLoad fills levels and levelItems, which run in step, and then sets visiting and
 * selectedLevel, on which the rest depends. Once the screen is visible, greet shows the pending
 * popups one after another. Pressing a level, following a link or moving on all meet in
 * onLevelPressed, which either explains the lock or switches the level. Popups already seen are
 * noted in the client settings, the place to come back to in the campaign service.
 */
#include "game/features/campaign/screens/CampaignMapScreen.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/campaign/api/CampaignAnalytics.h"
#include "game/features/campaign/api/CampaignLoadData.h"
#include "game/features/campaign/api/ChallengeTexts.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/campaign/screens/CampaignMapWidgets.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/notifications/UINotificationManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/UISpriteManager.h"

using Map = CampaignMapScreen;

namespace {

constexpr const char* location = "campaign-challenge";
constexpr float secondsToScroll = 0.3f;

// A level counts as open once the user has a progression entry for it, even an incomplete one.
bool isOpen(const CampaignProgressionItem& level) {
    return campaignService().getCampaignUserProgression(level.id).has_value();
}

// Gives null when nothing fits, which callers use to fall through to their next choice. The
// entries themselves must not be null, as the test gets a reference.
template<class T, class Test>
std::shared_ptr<T> firstOf(const std::vector<std::shared_ptr<T>>& all, const Test& test) {
    const auto found = std::ranges::find_if(all, [&](const auto& one) { return test(*one); });
    return found == all.end() ? nullptr : *found;
}

// This is the player's next challenge, in the order of the campaign's list. It is null once every
// challenge has a star.
std::shared_ptr<CampaignChallengeConfig> firstWithoutStars() {
    return firstOf(campaignService().getCampaignChallenges(), [](const auto& one) { return starsReachedIn(one) == 0; });
}

// Goes by the order of the list: each match replaces the one before, so the last stays. Null if
// the level has no challenge.
std::shared_ptr<CampaignChallengeConfig> lastChallengeOf(int level) {
    std::shared_ptr<CampaignChallengeConfig> last;
    for (const auto& challenge : campaignService().getCampaignChallenges())
        if (challenge->getLevel() == level) last = challenge;
    return last;
}

Promise<> showPopup(GenericModalData popup) {
    popup.entryMood = GenericModalData::EntryMood::Neutral;
    popup.addButton("continue", localized("common.continue"));
    return all(UIManager::instance()->openGenericPopup(std::move(popup)));
}

}  // namespace

void CampaignMapScreen::describe(TypeDescription<CampaignMapScreen>& type) {
    type.name("CampaignMapScreen")
        .base<UIScreen>()
        .field("levelHeaderText", &Map::levelHeaderText, required)
        .field("levelNameText", &Map::levelNameText, required)
        .field("scenery", &Map::scenery, required)
        .field("levelList", &Map::levelList, required)
        .field("levelItemTemplate", &Map::levelItemTemplate, required);
}

// ---- opening ----

void CampaignMapScreen::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base begins to load, so that the background is among what the load waits
    // for.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// The level items come first, because the search for a level works on the list they fill.
// levelToBeginWith also sets visiting, which showChallengesOf needs in the end.
void CampaignMapScreen::afterLoad() {
    UIScreen::afterLoad();
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    createLevelItems();
    Level level = levelToBeginWith();
    // The level aimed at is remembered for greet, which tells the player why the map opened
    // further back.
    if (!isOpen(*level)) lockedLevelAhead = level;
    // Steps back to the nearest open level, or to the first if none is open. With levels 1 and 2
    // open and 4 aimed at, it tries 3 and stops at 2.
    for (auto place = std::ranges::find(levels, level); !isOpen(*level) && place != levels.begin();) level = *--place;
    // The challenge aimed at lies in the locked level, so the last one of the level actually shown
    // takes its place.
    if (lockedLevelAhead) visiting = lastChallengeOf(level->getLevel());
    showLevel(level);
    showChallengesOf(level->getLevel());
}

void CampaignMapScreen::createLevelItems() {
    for (const Level& level : campaignService().getCampaignProgressionItems()) {
        // The campaign's items include some that are no levels. Skipping them before both lists
        // grow keeps the indices of levels and levelItems equal.
        if (!level->isLevel()) continue;
        const Ref<SoloLevelItemController> item =
            instantiate(levelItemTemplate, &levelList->content->object())->getComponent<SoloLevelItemController>();
        item->getLevelPressedHandler = [this, level] { onLevelPressed(level); };
        item->claimLevelCompleteReward = [this, level, item] { claimLevelCompleteReward(level, item).forget(); };
        item->setData(*level);
        levels.push_back(level);
        levelItems.push_back(item);
    }
    // Other methods use levels.back() without a check, so an empty list has to stop the screen
    // here.
    if (levels.empty()) throw Exception("The campaign has no levels");
}

CampaignMapScreen::Challenge CampaignMapScreen::takeLinkedChallenge() const {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("challengemap");
    if (!link) return nullptr;
    // Cleared before its parameters are looked at, so a link is used once, even if it names no
    // challenge.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    return link->parameters.empty() ? nullptr : challengeOfLink(link->parameters.front());
}

// Needs the level list, so it can't run before afterLoad has filled it.
void CampaignMapScreen::processDeepLink() {
    const Challenge linked = takeLinkedChallenge();
    if (!linked) return;
    const Level level = levelOf(*linked);
    // Has to be set before onLevelPressed, which rebuilds the challenges and marks this one. For a
    // locked level the old mark stays, and just the popup about the lock appears.
    if (!campaignService().isCampaignLevelLocked(*level)) visiting = linked;
    onLevelPressed(level);
}

CampaignMapScreen::Level CampaignMapScreen::levelOf(const CampaignChallengeConfig& challenge) const {
    const Level level = firstOf(levels, [&](const auto& one) { return one.getLevel() == challenge.getLevel(); });
    // A challenge whose level isn't in the list is put with the last level, so the result is never
    // null.
    return level ? level : levels.back();
}

// The level of a link; else the one where he left the map; else that of the next challenge; else the last.
CampaignMapScreen::Level CampaignMapScreen::levelToBeginWith() {
    const auto restoreData = campaignService().getCampaignMapRestoreData();
    visiting = takeLinkedChallenge();
    // A link outranks the saved place, and then the saved state of the drawer is left aside as
    // well.
    if (!visiting && restoreData) {
        levelSelectShowing = restoreData->levelSelectShowing;
        // If the saved id is no longer in the campaign this gives null, and the search goes on
        // with the first challenge without stars.
        visiting = firstOf(campaignService().getCampaignChallenges(),
                           [&](const auto& one) { return one.id == restoreData->selectedChallenge; });
    }
    if (!visiting) visiting = firstWithoutStars();
    return visiting ? levelOf(*visiting) : levels.back();
}

void CampaignMapScreen::didShow() {
    UIScreen::didShow();
    GameAnalyticsUtils::sendAnalyticsCampaignLevelEvent(true, selectedLevel);
    greet().forget();
}

// The popups are awaited in turn so that they don't cover each other: the lock, the badges, the
// level's welcome, and at last the challenge invites.
Task<> CampaignMapScreen::greet() {
    // Taken before the first wait, since the screen may be gone after any of them. The token is
    // checked again before each later step.
    const CancellationToken visit = whileLoaded().lifeToken();
    ClientSettings& settings = editableClientSettings();
    // The exchange stores the level's id and hands back the old one, so the popup comes just when
    // the two differ. If 4 was stored and 4 is locked again, nothing is shown; if 5 is, its popup
    // appears.
    if (lockedLevelAhead && std::exchange(settings.lastSeenLockedLevel, lockedLevelAhead->id) != lockedLevelAhead->id) {
        saveClientSettings();
        co_await showLevelLockedModal(lockedLevelAhead);
    }
    // Walks a copy, because the coroutine pauses inside the loop and the member may not last that
    // long.
    for (const Level& level : std::vector(levels))
        if (!visit.isCancelled()) co_await playBadgeUnlockedFlourish(level);
    if (!visit.isCancelled()) co_await showSeenAlert(selectedLevel);
    if (!visit.isCancelled()) UINotificationManager::processChallengeInvitesAgain();
}

// ---- levels ----

void CampaignMapScreen::onLevelPressed(const Level& level) {
    if (campaignService().isCampaignLevelLocked(*level)) return showLevelLockedModal(level).forget();
    selectLevel(level);
}

void CampaignMapScreen::selectLevel(Level level) {
    // Has to come before showLevel, which overwrites selectedLevel and with it the level that is
    // being left.
    if (doneShowing()) GameAnalyticsUtils::sendAnalyticsCampaignLevelEvent(false, selectedLevel);
    showLevel(level);
    showChallengesOf(level->getLevel());
    showSeenAlert(level).forget();
}

void CampaignMapScreen::showLevel(const Level& level) {
    selectedLevel = level;
    levelHeaderText->setText(levelHeader(level->getLevel()) + " · " + levelTheme(*level));
    levelNameText->setText(levelName(*level));
    scenery->setSprite(sceneOfLevel(level->getLevel()));
    // The place in levels serves as the index into levelItems too, which holds because both were
    // filled together.
    const auto place = std::ranges::find(levels, level) - levels.begin();
    for (int item = 0; item < std::ssize(levelItems); ++item) levelItems[item]->setSelected(item == place);

    // The middle of the level's item as a share of the list, taking the items as equally wide. The
    // third of 5 levels gives 2.5 / 5 = 0.5.
    const float share = (static_cast<float>(place) + 0.5f) / static_cast<float>(levels.size());
    const auto centered = [list = levelList.get(), share] {
        // Puts that middle in the centre of the view, but not beyond the ends. With a content of
        // 2000, a view of 600 and a range of 1400, a share of 0.5 gives 700, 0.1 gives -100 and so
        // 0, and 0.9 gives 1500 and so 1400.
        return std::clamp(list->content->rect().width * share - list->view().rect().width / 2, 0.f, list->range().x);
    };
    levelList->glideTo(centered, secondsToScroll);
}

void CampaignMapScreen::showChallengesOf(int level) {
    std::vector<Challenge> challenges = campaignService().getCampaignChallenges();
    // Works on a list of its own, so the campaign's stays whole; the order of the remaining
    // challenges is kept.
    std::erase_if(challenges, [&](const Challenge& one) { return one->getLevel() != level; });
    showChallenges(challenges);
}

// The level is taken by value, since the task goes on after the caller has returned and
// selectedLevel may change meanwhile.
Task<> CampaignMapScreen::showSeenAlert(Level level) {
    if (currentClientSettings().alertsSeen.contains(level->id)) co_return;
    co_await showPopup(
        {.title = levelHeader(level->getLevel()),
         .message = localized("campaign." + level->id + "-welcome"),
         .headline = localized("campaign.level-welcome-headline",
                               {{"level", std::to_string(level->getLevel())}, {"name", levelName(*level)}}),
         .imageResourcePath = "art/modes/campaign"});
    // Noted after the popup has closed, so a welcome that was cut short comes again.
    editableClientSettings().alertsSeen.set(level->id, TimeUtil::gameTimeNow());
    saveClientSettings();
}

// Keeps no record of having been shown, so each press on a locked level explains it again. greet
// does its own counting for the popup at the start.
Task<> CampaignMapScreen::showLevelLockedModal(Level level) {
    co_await showPopup(
        {.title = levelHeader(level->getLevel()) + "\n" + localized("campaign.level-locked-title"),
         .message = ExpressionFormatter::getCampaignUnlockDescription(level->unlockRequirements, *currentUser()),
         .showCloseButton = true,
         .headline = localized("campaign.level-locked-headline"),
         .titleSprite = UISpriteManager::instance()->lockedSprite()});
}

std::string CampaignMapScreen::getLevelBadgeUnlockKey(const std::string& levelId) {
    // The id "3" gives "levelBadge-3-shown". Keys of this form are stored in the settings, so
    // another form would make badges already shown appear once more.
    return "levelBadge-" + levelId + "-shown";
}

// Once for a completed level.
Task<> CampaignMapScreen::playBadgeUnlockedFlourish(Level level) {
    const auto progression = campaignService().getCampaignUserProgression(level->id);
    if (!progression || !progression->completed) co_return;
    const JsonValue shown(true);
    // Sets the mark and reads the old one in a single step. It is saved before the modal opens, so
    // an interrupted reveal isn't repeated, unlike the welcome.
    if (std::exchange(editableClientSettings().keyValues[getLevelBadgeUnlockKey(level->id)], shown) == shown) co_return;
    saveClientSettings();
    const std::string name = localized("badge-reveal.challenge-badge", {{"level", std::to_string(level->getLevel())}});
    co_await runModal(TemplatePaths::BadgeRevealModal,
                      BadgeRevealLoadData{name, "challengeLevelComplete", level->getLevel()});
}

Task<> CampaignMapScreen::claimLevelCompleteReward(Level level, Ref<SoloLevelItemController> item) {
    const auto grant = campaignService().getLevelCompleteRewardGrant(level->id);
    // Without a grant there is nothing to claim, and the item is left as it is.
    if (!grant) co_return;
    OpenMysteryRewardsLoadData opening{.mysteryBagType = campaignService().getBagTypeFromCampaignRewardGrant(*grant),
                                       .locationOpened = location,
                                       .rewardSource = location};
    // Lives until the end of the task and so covers the reveal as well, not just the claim.
    const CurrencyBarPause untilRevealed;
    try {
        // Ends with the try block. After a failure it is released before the handler runs, so the
        // player can answer the message.
        const InputLock lock = lockInput("CHALLENGE_CLAIM_REWARD_LOCK");
        auto& rewards = service<RewardServiceApi>();
        const auto claimed = co_await rewards.claimGlobalRewardGrants({grant->grantId}, GrantReason::campaign);
        for (const ClaimedRewardGrant& one : claimed) opening.rewardedItems.push_back(one.rewardedItem);
    } catch (const Exception& failure) {
        showProblem(failure).done();
    }
    // The item may have been destroyed during the wait. It is refreshed after a failure too, so it
    // shows the current state either way.
    if (item) item->setData(*level);
    // After a failed claim the list is empty, so no bag is opened.
    if (!opening.rewardedItems.empty()) co_await runModal(TemplatePaths::OpenMysteryRewards, opening);
}

// ---- challenges ----

// After the next challenge he comes back to the one beyond it; after any other, to that one.
void CampaignMapScreen::openChallenge(const Challenge& challenge) {
    // A challenge without an entry for this user is still locked and gets the modal that says so;
    // no place is prepared for it.
    if (!campaignService().getCampaignUserChallenge(challenge->id))
        return openModal(TemplatePaths::CampaignLockedModal, *challenge);
    std::optional<CampaignMapRestoreData> place;
    // For the next challenge the place stays empty, and saving that clears an older one.
    // levelToBeginWith then looks for the first without stars, which has moved on if this one was
    // won.
    if (challenge != firstWithoutStars()) place = {challenge->id, selectedLevel->id, levelSelectShowing};
    openModal(TemplatePaths::CampaignModalV2,
              ChallengeModalLoadData{*challenge, [place] { campaignService().saveCampaignMapRestoreData(place); }});
}
