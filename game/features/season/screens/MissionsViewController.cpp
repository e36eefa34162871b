/*
 * Turns the user's missions into a flat list of row models and draws each row. updateMissions()
 * joins the active groups with the finished ones, sorts them by their end and hands the rows, led
 * by the pin case, to the adapter. A row's widget takes its model in setData(): a title runs its
 * own countdown on the periodic ping, a mission shows its progress and rewards. A claim isn't made
 * here but passed up to the SeasonPassScreenController that holds the list.
 */
#include "game/features/season/screens/MissionsViewController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/features/season/screens/SeasonPassScreenController.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

namespace {

using Rows = std::vector<std::shared_ptr<SimpleBaseModel>>;
using Config = std::shared_ptr<AchievementConfig>;

template<class Model>
Model& addRow(Rows& rows) {
    // The model lives behind its shared pointer, so the returned reference stays valid when later
    // rows make the vector grow.
    const auto model = std::make_shared<Model>();
    rows.push_back(model);
    return *model;
}

void addPinBag(Rows& rows, const User& user) {
    addRow<MissionsSectionTitleModel>(rows).dividerName = localized("achievements.group-title-active-missions");
    // missionItem stays empty in this row. MissionsItem takes that as the mark of the pin case,
    // both for its look and to choose which claim to start.
    MissionsItemModel& row = addRow<MissionsItemModel>(rows);
    const auto& season = user.rewardSeason->activeEntry;
    row.maxProgressAmount = service<UserServiceApi>().getPinsRequired();
    row.progressAmount = user.numberOfPinsEarned;
    row.description = localized(season && season->boughtSeasonPass ? "missions.view.desc-bold" : "missions.view.desc",
                                {{"pins", std::to_string(row.maxProgressAmount)}});
}

// Null for a group without one.
std::shared_ptr<IReward> prizeOf(const AchievementConfig& config) {
    // Only the first of the displayed rewards is used, since a title has one image for it.
    const RewardInstance* const prize = config.standardReward();
    const DisplayRewards shown = prize ? RewardUtil::GetRewards(*prize) : DisplayRewards();
    return shown.empty() ? nullptr : shown.front();
}

// A null group stands for one that the user has finished: it gets a title marked as completed,
// without prize, progress or missions.
void addGroup(Rows& rows, const AchievementConfig& config, const UserAchievement* group) {
    MissionsSectionTitleModel& title = addRow<MissionsSectionTitleModel>(rows);
    title.dividerName = config.localizedName();
    title.dividerExpirationTime = config.expirationTime();
    title.isCompleted = !group;
    if (!group) return;
    const auto done = std::ranges::count_if(group->items, &UserAchievement::Item::isAchieved);
    // The prize is left out once it is out of reach. With 3 of 5 missions done it is shown until
    // the group expires and not after; with 5 of 5 it is shown in both cases.
    if (done == std::ssize(group->items) || !config.hasExpired(TimeUtil::gameTimeNow())) title.prize = prizeOf(config);
    title.prizeProgress = localizedNumber(done) + "/" + localizedNumber(std::ssize(group->items));
    title.prizeDescription = config.localizedDescription();
    for (const UserAchievement::Item& mission : group->items) {
        const bool isOver = mission.isAchieved() || mission.isFailed() || config.hasExpired(TimeUtil::gameTimeNow());
        // An open mission is listed while its group runs; one that is achieved, failed or expired
        // only as long as it still has rewards to claim. The config is tested here because the
        // lines below, and later MissionsItem, read it without a test.
        if (!mission.config || (isOver && !mission.hasRewardsToClaim())) continue;
        MissionsItemModel& row = addRow<MissionsItemModel>(rows);
        row.description = mission.config->localizedDescription(*currentGameData());
        row.progressAmount = mission.progressAmount;
        row.maxProgressAmount = mission.config->amountRequired;
        row.achievementId = config.id;
        row.missionItem = mission;
    }
}

// What ends first; of two that end together, the newer one.
bool comesBefore(const Config& a, const Config& b) {
    // The start times are swapped between the pairs, which puts the later start first when the
    // ends are equal. If both end on day 10, the one begun on day 5 precedes the one begun on day
    // 3, because (10, 3) < (10, 5).
    return std::pair(a->expirationTime(), b->startTime) < std::pair(b->expirationTime(), a->startTime);
}

void markAsSeen(const AchievementUserData& missions) {
    std::vector<std::string> ids;
    for (const auto& [id, group] : missions.activeAchievements) ids.push_back(id);
    ClientSettings& settings = *currentUser()->clientSettings;
    // Stores the new ids and compares the old ones with them in one step. The settings are sent
    // only when the list differs, as this runs at each refresh of the missions. The order of the
    // ids counts in the comparison.
    if (std::exchange(settings.achievementItemNotifsSeen, ids) != ids)
        service<UserServiceApi>().updateClientSettings(settings).done();
}

}  // namespace

void MissionsViewController::describe(TypeDescription<MissionsViewController>& type) {
    type.name("MissionsViewController").base<Component>().field("adapter", &MissionsViewController::adapter, required);
}

void MissionsViewController::updateMissions(const AchievementData* data) {
    const User& user = *currentUser();
    const auto& active = user.achievements->activeAchievements;
    markAsSeen(*user.achievements);

    std::vector<Config> configs;
    // A group without its config is skipped, because sorting and the title both read it.
    for (const auto& [id, group] : active)
        if (group.config) configs.push_back(group.config);
    // A finished group that is still among the active ones is passed over, or it would get two
    // titles. Without data the loop has nothing to add.
    for (const Config& config : data ? data->completedConfigs : std::vector<Config>())
        if (!active.contains(config->id)) configs.push_back(config);
    std::ranges::stable_sort(configs, comesBefore);

    Rows rows;
    addPinBag(rows, user);
    // For a config that came from the finished ones the lookup finds nothing, and addGroup() then
    // writes the title alone.
    for (const Config& config : configs) addGroup(rows, *config, active.find(config->id));
    adapter->data.ResetItems(rows);
}

// ---- a group's name ----

void MissionsSectionTitle::describe(TypeDescription<MissionsSectionTitle>& type) {
    using C = MissionsSectionTitle;
    type.name("MissionsSectionTitle")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("missionDividerLabel", &C::missionDividerLabel, required)
        .field("missionDividerTimerDuration", &C::missionDividerTimerDuration, required)
        .field("prizeImage", &C::prizeImage, required)
        .field("prizeProgress", &C::prizeProgress, required)
        .operation("explainPrize", &C::explainPrize);
}

void MissionsSectionTitle::onWake() {
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
}

// The expiration time has to be stored before updateTimer() is called at the end. That call fills
// the countdown at once, instead of leaving an old text until the next ping.
void MissionsSectionTitle::setData(LazyGeneralItemModel& model) {
    const auto& title = dynamic_cast<MissionsSectionTitleModel&>(model);
    missionDividerLabel->setText(title.dividerName);
    missionExpirationTime = title.dividerExpirationTime;
    looks->show("timed", missionExpirationTime.has_value());
    looks->show("completed", title.isCompleted);
    prizeImage->setData(title.prize);
    prizeProgress->setText(title.prizeProgress);
    prizeDescription = title.prizeDescription;
    updateTimer();
}

void MissionsSectionTitle::explainPrize() { showToast(prizeDescription); }

void MissionsSectionTitle::updateTimer() {
    // Without an end there is nothing to count; setData() has switched the look "timed" off in
    // that case.
    if (!missionExpirationTime) return;
    const Duration left = *missionExpirationTime - TimeUtil::gameTimeNow();
    missionDividerTimerDuration->setText(left > Duration::zero() ? TimeUtilFormatter::timeRemainingFormat(left)
                                                                 : localized("missions.label.ended"));
}

// ---- a mission, or the pin case ----

void MissionsItem::describe(TypeDescription<MissionsItem>& type) {
    type.name("MissionsItem")
        .base<Component>()
        .field("looks", &MissionsItem::looks, required)
        .field("descriptionLabel", &MissionsItem::descriptionLabel, required)
        .field("completedCount", &MissionsItem::completedCount, required)
        .field("progressBar", &MissionsItem::progressBar, required)
        .field("rewardImages", &MissionsItem::rewardImages)
        .field("guildPointsImage", &MissionsItem::guildPointsImage, required)
        .operation("onCollectReward", &MissionsItem::onCollectReward);
}

void MissionsItem::setData(LazyGeneralItemModel& model) {
    shown = dynamic_cast<MissionsItemModel&>(model);
    // Progress beyond the goal is cut off: 12 of 10 is shown as 10/10 with a full bar, and still
    // counts as ready for the pin case.
    const int goal = shown.maxProgressAmount, done = std::min(shown.progressAmount, goal);
    descriptionLabel->setText(shown.description);
    completedCount->setText(localizedNumber(done) + "/" + localizedNumber(goal));
    // A goal of zero or less can't be divided by, so its bar is shown full.
    progressBar->setValue(goal > 0 ? static_cast<float>(done) / static_cast<float>(goal) : 1);
    looks->show("pins", !shown.missionItem);
    // A mission is asked for its own state, because a full count doesn't tell whether its reward
    // has been claimed. The pin case has no such state and is ready when the count reaches the
    // goal.
    looks->show("ready", shown.missionItem ? shown.missionItem->hasRewardsToClaim() : done == goal);
    if (shown.missionItem) setMissionRewardItems(*shown.missionItem);
}

void MissionsItem::setMissionRewardItems(const UserAchievement::Item& mission) {
    // The premium reward needs both the mission's flag and an entry in the config; if either is
    // missing, the standard one is shown.
    const bool isUpgraded = mission.usePremiumRewards && mission.config->premiumReward();
    const RewardInstance* const prize = isUpgraded ? mission.config->premiumReward() : mission.config->standardReward();
    DisplayRewards rewards = prize ? RewardUtil::GetRewards(*prize) : DisplayRewards();
    std::shared_ptr<IReward> guildPoints;
    // Takes the club points out of the list, as they have an image of their own. The assignment is
    // reached only for such a reward and is then true, so the same expression keeps the pointer
    // and has the element erased.
    std::erase_if(rewards, [&](const std::shared_ptr<IReward>& reward) {
        const auto* const currency = dynamic_cast<const CurrencyReward*>(reward.get());
        return currency && currency->currencyType == CurrencyType::GuildPoints && (guildPoints = reward);
    });
    showRewards(rewardImages, rewards);
    // For a player without an active club the points aren't shown, neither here nor among the
    // other rewards.
    guildPointsImage->setData(currentUser()->guildUserData->activeGuild ? guildPoints : nullptr);
}

void MissionsItem::onCollectReward() {
    // The row must sit below a SeasonPassScreenController, as the result is used without a test.
    auto& screen = *getComponentInParent<SeasonPassScreenController>();
    if (!shown.missionItem) return screen.claimPinBag().forget();
    // The images go along so that the screen can let the awards fly from them.
    screen.claimMission(shown.achievementId, *shown.missionItem, rewardImages, guildPointsImage).forget();
}
