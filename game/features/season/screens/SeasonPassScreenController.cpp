/*
 * Runs the season's screen: its two tabs, the header with countdown and offers, the purchase of a
 * stage and the claims of rewards. Events about the user's season, missions and pins lead to
 * updateUI(), which reads the current user afresh and redraws the header, the badges and the
 * visible tab. The rewards tab can show the season before instead, while rewards wait in it. The
 * claims share isClaiming: a ClaimPause sets it, updateUI() stands still meanwhile, and the end of
 * the pause makes up for it with one refresh.
 */
#include "game/features/season/screens/SeasonPassScreenController.h"

#include <ranges>

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/analytics/api/UsageAnalytics.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/season/api/AchievementServiceApi.h"
#include "game/features/season/api/RewardSeasonServiceApi.h"
#include "game/features/season/api/SeasonLoadData.h"
#include "game/features/season/screens/MissionsViewController.h"
#include "game/features/season/screens/SeasonRewardsViewController.h"
#include "game/features/season/widgets/SeasonPassOffer.h"
#include "game/features/season/widgets/SeasonProgressBarController.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Screen = SeasonPassScreenController;
using Entry = RewardSeasonUserData::Entry;

constexpr const char* CLAIM_MISSION_LOCK = "CLAIM_MISSION_LOCK";
constexpr const char* awardLocation = "season-reward";
constexpr float secondsBetweenCells = 0.9f, secondsUntilClubPoints = 1.4f;

// Treats an entry without its configuration like no entry at all, so callers may read config once
// they have tested the pointer.
const Entry* withConfig(const Entry* entry) { return entry && entry->config ? entry : nullptr; }

// The pointer leads into the user's own data, which an update can replace. Fetch it again after a
// wait instead of keeping it.
const Entry* activeEntry() {
    const auto& entry = currentUser()->rewardSeason->activeEntry;
    return withConfig(entry ? &*entry : nullptr);
}

std::string runningSeason() { return activeEntry() ? activeEntry()->seasonId : ""; }

// An unlocked stage counts once for its standard reward and, for an owner of the pass, once more
// for the premium one, as long as each isn't collected. Three unlocked stages with one standard
// reward collected give 2 without the pass and 2 + 3 = 5 with it.
int waitingRewards(const Entry* entry) {
    if (!entry) return 0;
    int count = 0;
    for (const Entry::Stage& stage : entry->stages)
        if (stage.unlocked)
            count += !stage.collectedStandardReward + (entry->boughtSeasonPass && !stage.collectedPremiumReward);
    return count;
}

// Null once nothing waits in it.
const Entry* unfinishedPreviousEntry() {
    // The season before may be unknown, or the player may have no entry in it. Both end as null,
    // which waitingRewards() counts as 0.
    const auto config = service<RewardSeasonServiceApi>().getPreviousRewardSeasonConfig();
    const Entry* const entry = config ? withConfig(currentUser()->rewardSeason->getEntry(config->id)) : nullptr;
    return waitingRewards(entry) > 0 ? entry : nullptr;
}

int waitingMissionRewards() {
    const User& user = *currentUser();
    // The comparison starts the count at 1 if the pin case can be claimed, else at 0. With 12 pins
    // earned, 10 required and two missions to claim, the badge shows 3.
    int count = user.numberOfPinsEarned >= service<UserServiceApi>().getPinsRequired();
    for (const auto& [id, group] : user.achievements->activeAchievements)
        count += static_cast<int>(std::ranges::count_if(group.items, &UserAchievement::Item::hasRewardsToClaim));
    return count;
}

// What the points cost that he lacks for his stage; none when there is no stage to buy.
std::optional<PurchaseRewardSeasonStageUnlockParams> rankUpOffer() {
    const Entry* const entry = activeEntry();
    // Completion has to be tested before the next line, because getCurrentStage() is null when no
    // stage is locked.
    if (!entry || entry->isRewardSeasonComplete()) return {};
    const auto* const stage = entry->getStageConfig(entry->getCurrentStage()->stage);
    if (!stage) return {};
    // A stage of 100 points with 30 already earned and a rate of 2 costs (100 - 30) * 2 = 140.
    // Points above the requirement give a price of 0, not a negative one.
    const int missing = std::max(0, stage->pointsRequired - currentUser()->rewardSeason->points);
    const CurrencyPrice price{static_cast<float>(missing * entry->config->pcPerPointRate), CurrencyType::Premium};
    return PurchaseRewardSeasonStageUnlockParams{entry->seasonId, stage->stage, price};
}

}  // namespace

// From a claim's request until its currencies have landed: no input, and lists and bars stand still.
class Screen::ClaimPause {
public:
    ClaimPause(Screen& claiming, const char* lockKey)
        : screen(&claiming), lock(claiming.lockInput(lockKey, LockVisual::none)) {
        claiming.isClaiming = true;
        // The season's event still updates the bar during a claim, without passing through
        // updateUI(), so its animation has to be held back separately.
        claiming.seasonProgressBar->SetAutoStartFillAnim(false);
    }
    // Runs however the claim ends, by return or by exception. The flag must be cleared before
    // updateUI(), which otherwise returns at once. The lock is a member and so is released only
    // after this body, when the screen is up to date.
    ~ClaimPause() {
        // The screen may be gone by the time the claim ends.
        if (!screen) return;
        screen->isClaiming = false;
        if (screen->loadState() != LoadState::DONE_LOADING) return;
        screen->seasonProgressBar->SetAutoStartFillAnim(true);
        screen->updateUI();
    }

private:
    // Held as a Ref and not as a plain reference, so that the destructor can test whether the
    // screen still exists.
    const Ref<Screen> screen;
    const InputLock lock;
    // Declared last and therefore destroyed first: the balances are released before the input is.
    const CurrencyBarPause balances;
};

void SeasonPassScreenController::describe(TypeDescription<SeasonPassScreenController>& type) {
    type.name("SeasonPassScreenController")
        .base<UIScreen>()
        .field("looks", &Screen::looks, required)
        .field("titleLabel", &Screen::titleLabel, required)
        .field("timerLabel", &Screen::timerLabel, required)
        .field("rankUpPriceLabel", &Screen::rankUpPriceLabel, required)
        .field("missionsBadgeLabel", &Screen::missionsBadgeLabel, required)
        .field("rewardSeasonBadgeLabel", &Screen::rewardSeasonBadgeLabel, required)
        .field("headerBackgroundImage", &Screen::headerBackgroundImage, required)
        .field("backgroundHeaderLogoImage", &Screen::backgroundHeaderLogoImage, required)
        .field("seasonProgressBar", &Screen::seasonProgressBar, required)
        .field("currencySpawnerController", &Screen::currencySpawnerController, required)
        .field("missionsTab", &Screen::missionsTab, required)
        .field("rewardsTab", &Screen::rewardsTab, required)
        .field("missionsViewController", &Screen::missionsViewController, required)
        .field("seasonRewardsViewController", &Screen::seasonRewardsViewController, required)
        .operation("selectTab", &Screen::selectTab)
        .operation("onPurchaseRank", &Screen::onPurchaseRank)
        .operation("onPurchasePass", &Screen::onPurchasePass)
        .operation("onInformational", &Screen::onInformational)
        .operation("setPreviousRewardSeasonSelected", &Screen::setPreviousRewardSeasonSelected);
}

void SeasonPassScreenController::afterLoad() {
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    UIScreen::afterLoad();
    // The handler keeps the last season's id for itself, starting with the one that runs when the
    // screen loads.
    subscribe<UserRewardSeasonDataUpdatedEvent>([this, season = runningSeason()](const auto&) mutable {
        seasonProgressBar->updateSeasonProgress(*currentUser()->rewardSeason, false);
        updateUI();
        // Most updates only bring progress. The player is asked about the earlier season's rewards
        // only when the id has changed, and after the screen shows the new state.
        const std::string before = std::exchange(season, runningSeason());
        if (before != season) offerPreviousSeason().forget();
    });
    subscribe<UserAchievementDataUpdatedEvent>([this](const UserAchievementDataUpdatedEvent& event) {
        // Kept because refreshes with other causes, such as earned pins or a change of tab, hand
        // it to the missions as well.
        lastAchievementData = event.achievementData;
        updateUI();
    });
    subscribe<PinsEarnedUpdatedEvent>([this](const auto&) { updateUI(); });
    // The ping moves only the countdown; rebuilding the lists each time isn't needed.
    subscribe<PeriodicPingEvent>([this](const auto&) { updateTimer(); });
    seasonProgressBar->updateSeasonProgress(*currentUser()->rewardSeason, true);

    processDeepLink();
    const auto* const visit = optionalLoadData<SeasonPassLoadData>();
    // A deep link goes before the load data, so it is processed first, and this line acts only if
    // it chose no tab. One of the two has to select a tab, as that draws the screen for the first
    // time.
    if (!currentSelectedTabIndex) selectTab(visit ? visit->tabIndex : SeasonPassLoadData::missionsTab);
}

void SeasonPassScreenController::didShow() {
    UIScreen::didShow();
    offerPreviousSeason().forget();
}

void SeasonPassScreenController::processDeepLink() {
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch(std::nullopt);
    // A link that comes before the feature is unlocked isn't cleared, so it can still be used
    // later.
    if (!link || !isFeatureUnlocked(CueSchoolUnlock::KrellPass)) return;
    if (link->matchesCommand("missions")) selectTab(SeasonPassLoadData::missionsTab);
    if (link->matchesCommand("season")) selectTab(SeasonPassLoadData::rewardsTab);
    // The link is used up even if it matched neither command, so that it doesn't choose a tab
    // again at the next visit.
    DeepLinkingServiceApi::clearDeepLinkDescription();
}

// ---- what it shows ----

void SeasonPassScreenController::selectTab(int index) {
    // The index is stored before anything else happens. Should switching the toggle below call
    // this operation again, the second call finds the same index and ends here.
    if (std::exchange(currentSelectedTabIndex, index) == index) return;
    const bool isRewards = index == SeasonPassLoadData::rewardsTab;
    (isRewards ? rewardsTab : missionsTab)->setIsOn(true);
    looks->show("rewards", isRewards);
    postEnterMenu(isRewards ? AnalyticsWord::REWARDS : AnalyticsWord::MISSIONS);
    updateUI();
}

const Entry* SeasonPassScreenController::displayedEntry() const {
    return isPreviousRewardSeasonSelected ? unfinishedPreviousEntry() : activeEntry();
}

// The missions are those of the running season.
bool SeasonPassScreenController::showsPreviousSeason() const {
    // On the tab of missions the header therefore shows the running season, even while the earlier
    // one stays selected for the rewards.
    return isPreviousRewardSeasonSelected && currentSelectedTabIndex == SeasonPassLoadData::rewardsTab;
}

void SeasonPassScreenController::updateUI() {
    // What arrives during a claim isn't lost: the ClaimPause calls this again when it ends.
    if (isClaiming) return;
    // Comes before anything is drawn. Once the last reward of the earlier season is collected, the
    // selection falls back to the running one; otherwise displayedEntry() would give null from
    // then on.
    if (!unfinishedPreviousEntry()) isPreviousRewardSeasonSelected = false;
    updateHeader();
    updateTimer();

    const int missions = waitingMissionRewards(), rewards = waitingRewards(displayedEntry());
    looks->show("missionsWait", missions > 0);
    looks->show("rewardsWait", rewards > 0);
    missionsBadgeLabel->setText(localizedNumber(missions));
    rewardSeasonBadgeLabel->setText(localizedNumber(rewards));
    // Both badges are counted, but only the visible tab is rebuilt. This matters for the missions,
    // since updateMissions() also marks them as seen; the other tab is filled when selectTab()
    // switches to it.
    if (currentSelectedTabIndex == SeasonPassLoadData::rewardsTab)
        seasonRewardsViewController->updateSeasonRewards(displayedEntry());
    else
        missionsViewController->updateMissions(lastAchievementData.get());
}

void SeasonPassScreenController::updateHeader() {
    const bool isPrevious = showsPreviousSeason(), isRunning = !isPrevious && activeEntry();
    // Null between two seasons; title and images then fall back to their defaults, and neither
    // pass nor stage is offered.
    const Entry* const entry = isPrevious ? displayedEntry() : activeEntry();
    const auto offer = isRunning ? rankUpOffer() : std::nullopt;
    looks->show("previous", isPrevious);
    looks->show("passForSale", isRunning && isSeasonPassForSale());
    looks->show("passOwned", entry && entry->boughtSeasonPass);
    looks->show("rankForSale", offer.has_value());
    if (offer) rankUpPriceLabel->setText(getCurrencyText(offer->expectedPrice));
    titleLabel->setText(entry ? entry->config->localizedTitle() : localized("rewardSeason.between-seasons"));
    headerBackgroundImage->showOrDefault(entry ? entry->config->metadata.headerImageUrl : "");
    backgroundHeaderLogoImage->showOrDefault(entry ? entry->config->metadata.headerLogoImageUrl : "");
}

void SeasonPassScreenController::updateTimer() {
    const Instant now = TimeUtil::gameTimeNow();
    const Entry* const entry = activeEntry();
    const bool isRunning = entry && entry->config->expirationTime() > now;
    // The moment to count towards: the end of the running season, else the start of the next. If
    // neither is known it is the present, so nothing is left and the text says "ended".
    const Instant edge = isRunning ? entry->config->expirationTime()
                                   : service<RewardSeasonServiceApi>().getNextSeasonStartTime().value_or(now);
    // The earlier season is shown as ended, although edge still belongs to the running or the next
    // one.
    const char* const key = showsPreviousSeason() || edge <= now ? "missions.label.ended"
                            : isRunning                          ? "missions.label.timer"
                                                                 : "missions.label.starts";
    timerLabel->setText(localized(key, {{"time_remaining", TimeUtilFormatter::timeRemainingFormat(edge - now)}}));
}

void SeasonPassScreenController::onInformational() {
    tellPlayer("rewardSeason.informational-body", "rewardSeason.informational-title").done();
}

// ---- the last season ----

Task<> SeasonPassScreenController::offerPreviousSeason() {
    const Entry* const previous = unfinishedPreviousEntry();
    if (!previous) co_return;
    // The question is put together before the wait, as the entry may be replaced until the player
    // answers. It isn't used afterwards: the selection looks it up again, and updateUI() takes the
    // selection back if nothing waits any more.
    const std::string question =
        localized("rewardSeason.previous.claim-body", {{"season", previous->config->localizedTitle()}});
    if (co_await askPlayer(question, "rewardSeason.previous.claim-title") && isAlive())
        setPreviousRewardSeasonSelected(true);
}

void SeasonPassScreenController::setPreviousRewardSeasonSelected(bool isSelected) {
    // Set before selectTab(), whose own refresh already reads it.
    isPreviousRewardSeasonSelected = isSelected;
    if (isSelected) selectTab(SeasonPassLoadData::rewardsTab);
    // Needed as well, because selectTab() returns without a refresh when the rewards are already
    // shown, and isn't called when the selection is taken back.
    updateUI();
}

// ---- buying ----

void SeasonPassScreenController::onPurchasePass() { offerSeasonPass(); }

Task<> SeasonPassScreenController::purchaseRank() {
    // The offer is made once and kept, so the price in the question is the same one that is sent
    // as the expected price, even if points come in meanwhile.
    const auto offer = rankUpOffer();
    // The order matters: an offer exists only with an active entry, so the entry can be read
    // without a test of its own.
    if (!offer || activeEntry()->config->expirationTime() <= TimeUtil::gameTimeNow()) co_return showPurchaseError();
    const std::string stage = localized("rewardSeason.stage", {{"value", std::to_string(offer->stage)}});
    const PlayerQuestion question{
        "rewardSeason.rank-up-button",
        localized("confirmation.purchase-body", {{"item", stage}, {"cost", getCurrencyText(offer->expectedPrice)}}),
        "common.purchase", "common.not-now"};
    // The screen can be closed during each of these waits, so it is tested after both.
    if (!co_await askPlayer(question) || !isAlive()) co_return;
    if (!co_await canAfford(offer->expectedPrice) || !isAlive()) co_return;
    try {
        // Lives inside the try block, so input is free again before a problem is shown. Nothing is
        // redrawn here after success; the screen follows the event that brings the new season
        // data.
        const InputLock lock = lockInput("ON_PURCHASE_RANK_LOCK", LockVisual::none);
        co_await service<RewardSeasonServiceApi>().purchaseStageUnlock(offer->seasonId, offer->stage,
                                                                       offer->expectedPrice);
    } catch (const Exception& problem) {
        showProblem(problem).done();
    }
}

// ---- claims ----

Promise<> SeasonPassScreenController::playAward(RectTransform* origin, int quantity) {
    return currencySpawnerController->SetCurrencyValue(origin, quantity);
}

Task<> SeasonPassScreenController::claimStage(ClaimRewardSeasonRewardParams reward, Ref<GlobalRewardImage> cell) {
    // No wait lies between this test and the ClaimPause that sets the flag, so two claims can't
    // overlap.
    if (isClaiming) co_return;
    // Read before the request, because afterwards the cell may be gone or show something else.
    const auto shownCase = std::dynamic_pointer_cast<CaseReward>(cell->getCurrentReward());
    RewardedItem item;
    try {
        // The pause covers the request and the flight of the currencies, and ends with the block.
        // The case or modal further down thus opens over a refreshed screen that takes input
        // again.
        const ClaimPause pause(*this, "SEASON_REWARD_COLLECT_LOCK");
        item = co_await service<RewardSeasonServiceApi>().claimRewardSeasonItemReward(reward.seasonId, reward.stage,
                                                                                      reward.standard);
        // The cell may have disappeared during the request; its flight is then left out, but the
        // reward is still shown below.
        if (cell) co_await PoolUIUtil::playCurrencyAwardAnimation(*cell, item);
    } catch (const Exception& problem) {
        co_return showProblem(problem).done();
    }
    if (!isAlive()) co_return;
    co_await (shownCase ? PoolUIUtil::playCaseAnimation(item, shownCase->bagType, "missions", "mission")
                        : PoolUIUtil::playModalAnimations(item, awardLocation));
}

Task<> SeasonPassScreenController::claimMission(std::string achievementId, UserAchievement::Item mission,
                                                std::vector<Ref<GlobalRewardImage>> cells,
                                                Ref<GlobalRewardImage> clubCell) {
    if (isClaiming) co_return;
    AchievementReward reward;
    RewardedItem item;
    std::optional<BagType> shownCase;
    try {
        const ClaimPause pause(*this, CLAIM_MISSION_LOCK);
        reward = co_await service<AchievementServiceApi>().claimAchievementItemReward(achievementId, mission.itemIndex);
        if (!isAlive()) co_return;
        // An absent item becomes an empty one, so the calls below need no test for it.
        item = reward.rewardedItem.value_or(RewardedItem());
        if (reward.rewardedItem) GameAnalyticsUtils::sendAnalyticsCollectMissionEvent(mission.config->action);

        std::vector<Promise<>> flights;
        // From the last cell to the first. If several show a case, the first cell is seen last,
        // and its type is the one kept.
        for (const auto& cell : cells | std::views::reverse) {
            if (!cell || !cell->object().isActive()) continue;
            if (const auto* const bag = dynamic_cast<CaseReward*>(cell->getCurrentReward().get()))
                shownCase = bag->bagType;
            // The delay follows the flights already started and not the cell's place, so hidden
            // cells leave no gap: the first starts at once, the next after 0.9 s, a third after
            // 1.8 s.
            const float delay = static_cast<float>(flights.size()) * secondsBetweenCells;
            flights.push_back(PoolUIUtil::playCurrencyAwardAnimation(*cell, item, delay));
        }
        // Nobody waits for the club's toast to go.
        if (clubCell) PoolUIUtil::playCurrencyAwardAnimation(*clubCell, item, secondsUntilClubPoints).done();
        // Waited for inside the try block, which makes the pause last until these flights are
        // over. The club's points aren't among them and don't hold it up.
        co_await allSettled(flights);
    } catch (const Exception& problem) {
        co_return showProblem(problem).done();
    }
    const auto openCase = [](const RewardedItem& contents, BagType type) {
        return PoolUIUtil::playCaseAnimation(contents, type, "achievement_menu", "event_reward");
    };
    // Starts after the pause has ended. A case seen in the cells gets the opening animation,
    // anything else the usual modals.
    if (isAlive())
        co_await (shownCase ? openCase(item, *shownCase) : PoolUIUtil::playModalAnimations(item, awardLocation));
    // The claim can bring a bag besides the mission's own reward. Its case opens only after the
    // first animation has ended, and needs both the type and the contents.
    if (isAlive() && reward.bagReward && reward.rewardedBagItem)
        co_await openCase(*reward.rewardedBagItem, reward.bagReward->bagType);
}

Task<> SeasonPassScreenController::claimPinBag() {
    if (isClaiming) co_return;
    try {
        // Uses the same lock key as the missions, since the pin case is claimed from the same
        // list.
        const ClaimPause pause(*this, CLAIM_MISSION_LOCK);
        const auto items = co_await service<RewardServiceApi>().claimPinsEarned();
        // If nothing was given, no modal opens. The modal isn't waited for, so the pause ends as
        // soon as it has been requested.
        if (!items.empty())
            openModal(TemplatePaths::OpenMysteryRewards,
                      OpenMysteryRewardsLoadData{BagType::pin, {}, items, "missions", "pin"});
    } catch (const Exception& problem) {
        showProblem(problem).done();
    }
}
