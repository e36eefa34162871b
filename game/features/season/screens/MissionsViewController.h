// The season's tab of missions: the pin case, then each group under its name and countdown. What is claimed has no row.
#pragma once
#include "game/features/season/api/AchievementUserData.h"
#include "game/ui/framework/lists/LazyRows.h"

class GlobalRewardImage;
class Looks;
class Slider;
class TavGeneralScrollAdapter;
class Text;
struct IReward;

struct MissionsSectionTitleModel : LazyGeneralItemModel {
    MissionsSectionTitleModel() : LazyGeneralItemModel("ui_pool_season_pass_section") {}
    std::string dividerName;
    std::optional<Instant> dividerExpirationTime;
    bool isCompleted = false;
    std::shared_ptr<IReward> prize;  // for the whole group, while he can still get it
    std::string prizeProgress, prizeDescription;
};

struct MissionsItemModel : LazyGeneralItemModel {
    MissionsItemModel() : LazyGeneralItemModel("ui_pool_season_pass_itemRow") {}
    std::string description;
    int progressAmount = 0, maxProgressAmount = 1;
    std::string achievementId;
    std::optional<UserAchievement::Item> missionItem;  // none in the row of the pin case
};

class MissionsViewController : public Component {
public:
    static void describe(TypeDescription<MissionsViewController>& type);
    // Shows the user's missions as they are now, which then count as seen. The data, if any, names the groups that he
    // has finished.
    void updateMissions(const AchievementData* data);

private:
    Ref<TavGeneralScrollAdapter> adapter;
};

class MissionsSectionTitle : public LazyGeneralItem {
public:
    static void describe(TypeDescription<MissionsSectionTitle>& type);
    void setData(LazyGeneralItemModel& model) override;
    void explainPrize();

protected:
    void onWake() override;

private:
    void updateTimer();

    Ref<Looks> looks;
    Ref<Text> missionDividerLabel, missionDividerTimerDuration, prizeProgress;
    Ref<GlobalRewardImage> prizeImage;
    std::optional<Instant> missionExpirationTime;
    std::string prizeDescription;
};

class MissionsItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<MissionsItem>& type);
    void setData(LazyGeneralItemModel& model) override;
    void onCollectReward();

private:
    void setMissionRewardItems(const UserAchievement::Item& mission);

    Ref<Looks> looks;
    Ref<Text> descriptionLabel, completedCount;
    Ref<Slider> progressBar;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    Ref<GlobalRewardImage> guildPointsImage;
    MissionsItemModel shown;
};
