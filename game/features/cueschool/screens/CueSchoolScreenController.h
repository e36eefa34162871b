// The player's ladder, climbed from the bottom: a row for each tier, where he claims its reward or skips it.
#pragma once
#include <set>

#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class GlobalRewardImage;
class Image;
class Looks;
class ProfilePicController;
struct RewardItem;
class Slider;
class TavButton;
class TavGeneralScrollAdapter;
class Text;

enum class CueSchoolMissionState { Locked, Unlocked, ReadyToCollect, Collected, Skipped };
enum class CueSchoolProgressState { Start, Middle, Finish };  // from the bottom row to the top

struct CueSchoolMissionItemModel : LazyGeneralItemModel {
    CueSchoolMissionItemModel() : LazyGeneralItemModel("ui_pool_cueSchool_mission_item") {}

    std::shared_ptr<CueSchoolItem> tier;
    int number = 0;              // from 1, at the bottom
    int percentageComplete = 0;  // of the ladder, below this row
    int currentProgress = 0;
    CueSchoolMissionState state{};
    CueSchoolProgressState progressState{};
    std::shared_ptr<RewardItem> rewardItem;
    std::vector<CueSchoolServiceApi::Grant> rewardGrants;
};

class CueSchoolScreenController : public UIScreen {
public:
    static void describe(TypeDescription<CueSchoolScreenController>& type);

    void afterLoad() override;
    void UpdateListUI();
    void scrollToCurrentItem(bool instant);
    void onInfoBtn();

    // The awards fly from those images. A claim that is on its way isn't made again.
    Task<> claim(std::vector<CueSchoolServiceApi::Grant> grants, std::vector<Ref<GlobalRewardImage>> rewardImages);
    Task<> askToSkip(std::shared_ptr<CueSchoolItem> tier);

private:
    Ref<TavGeneralScrollAdapter> adapter;
    int scrollToIndex = 0;
    std::set<std::int64_t> claimedIds;
};

class CueSchoolMissionItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<CueSchoolMissionItem>& type);

    void setData(LazyGeneralItemModel& model) override;
    void onClaimBtn();
    void onSkipBtn();

private:
    void showState();

    Ref<Looks> looks;
    Ref<Text> titleText, descriptionText, numberText, percentageText, progressBarText;
    Ref<Image> image;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    Ref<Slider> progressBar;
    Ref<ProfilePicController> profilePicController;
    Ref<Object> skipButton;
    CueSchoolMissionItemModel itemData;
};
