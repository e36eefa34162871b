// The lit stage on which a case is opened: its model, the card that rises from it, the list of what has come so far,
// and at the end each cue, part and table that the rewards have unlocked.
#pragma once
#include <deque>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/rewards/screens/RewardPart.h"

class Animator;
class Graphic;
class Image;
class Looks;
class MysteryRewardController;
class OpenCueComparisonWindow;
class ScrollView;
class Text;

class OpenCaseSceneManager : public Component {
public:
    static void describe(TypeDescription<OpenCaseSceneManager>& type);
    Event<> onExitPressed;

    void setBagType(std::optional<BagType> bagType);  // none: a plain case without a name
    void setItemsReceived(int count);
    // The case waits until it is told. It may still hold what a video would bring, which doesn't count.
    void setRewardsRemaining(int count, bool isEmpty);
    void setFailed();

    void playOpenCaseAnim();
    void revealItem(const RewardPart& part);
    void revealAll(const std::vector<RewardPart>& parts);  // lays out these and all before them

    void onExit();  // shows the next thing that was unlocked; after the last it leaves

private:
    bool noteUnlock(const RewardPart& part);
    void showOnBigCard(const RewardPart& part, bool isNew);
    void addReviewCard(const RewardPart& part, bool isNew);
    void onClaimingAdReward(const RewardedItem& won);
    void setState(const char* look);
    void tintLights(Color color);

    Task<> displayUnlocked(RewardPart part);
    Task<> displayUnlockedCue(std::string cueId);
    Task<> displayUnlockedTableItem(RewardPart part);
    Task<> displayUnlockedTable(TablePack pack);
    void announce(const char* what, const std::string& name, const char* look);

    Ref<Looks> looks;
    Ref<Animator> animator;
    Ref<Object> boxTarget, lidTarget, scrollContainer, summaryContainer, cueParent, tableParent;
    Ref<ScrollView> reviewStrip;
    Ref<MysteryRewardController> rewardController, openCaseRewardTemplate;
    Ref<Text> caseNameLabel, titleLabel, rewardsRemainingLabel, itemTypeUnlockHeadline, itemNameUnlockHeadline;
    Ref<Image> tablePartImage;
    Ref<OpenCueComparisonWindow> cueComparison;
    std::vector<Ref<Graphic>> lights;  // they take the colour of what is shown

    std::vector<Ref<MysteryRewardController>> reviewCards;
    std::deque<RewardPart> unlocked;
    bool isChangingShow = false;
};
