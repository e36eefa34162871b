// The season's tab of rewards: a row for each stage, free reward left and premium one right, and at the end one row for
// the vault, which shows the next reward of the stages beyond.
#pragma once
#include "engine/async/Task.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/ui/framework/lists/LazyRows.h"

class GlobalRewardImage;
class Looks;
class TavGeneralScrollAdapter;
class Text;

struct SeasonRewardsRowModel : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::shared_ptr<RewardSeasonConfig> season;
    RewardSeasonUserData::Entry::Stage stageItem;
    bool isCurrentStage = false, canCollectPremiumRewards = false;
};

class SeasonRewardsViewController : public Component {
public:
    static void describe(TypeDescription<SeasonRewardsViewController>& type);
    // None gives an empty list. It scrolls to the player's stage only when that is another than before.
    void updateSeasonRewards(const RewardSeasonUserData::Entry* entry);

private:
    Ref<TavGeneralScrollAdapter> adapter;
    Ref<Looks> looks;
    std::string lastSeasonId;
    int lastStageIndex = 0;
};

// The free or the premium reward of a stage, with its name or the button that claims it.
class SeasonPassRewardImage : public Component {
public:
    static void describe(TypeDescription<SeasonPassRewardImage>& type);
    void setData(const SeasonRewardsRowModel& model);
    void onClaim();
    void onInfo() { explainPremium().forget(); }

private:
    Task<> explainPremium();

    bool isPremium = false;
    Ref<Looks> looks;
    Ref<GlobalRewardImage> rewardImage;
    Ref<Text> rewardDescription;  // may be none
    std::string seasonId;
    int stage = 0;
};

class SeasonRewardsRow : public LazyGeneralItem {
public:
    static void describe(TypeDescription<SeasonRewardsRow>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Looks> looks;
    Ref<Text> stageIndex;
    Ref<SeasonPassRewardImage> standardReward, premiumReward;
};

class SeasonRewardsVaultRow : public LazyGeneralItem {
public:
    static void describe(TypeDescription<SeasonRewardsVaultRow>& type);
    void setData(LazyGeneralItemModel& model) override;
    void onVaultInstructions();

private:
    Ref<Text> caption;
    Ref<SeasonPassRewardImage> premiumReward;
};
