// The running challenge at a glance: points, multiplier, what earns points, and the stages. Its load data is the
// player's entry.
#pragma once
#include "engine/async/Task.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/ui/framework/views/UIScreen.h"

class BasicTimerController;
class GlobalRewardImage;
class H2HChallengePointMultiplierController;
class H2HChallengeProgressController;
class Looks;
class ProfilePicController;
class ScrollView;
class TavButton;
class Template;
class Text;

// The kinds of shot that earn points.
class H2HChallengeObjectiveController : public Component {
public:
    static void describe(TypeDescription<H2HChallengeObjectiveController>& type);
    void setData(const H2HChallengeUserData::Entry& entry);

private:
    std::shared_ptr<Template> objectiveTemplate;  // with two texts: name and points
    std::vector<Ref<Object>> objectives;
};

class H2HChallengeRewardItemController : public Component {
public:
    static void describe(TypeDescription<H2HChallengeRewardItemController>& type);
    static constexpr std::size_t MAXIMUM_REWARDS_DISPLAYED = 2;
    void setData(const H2HChallengeUserData::Entry& entry, const H2HChallengeStage& stage);

private:
    Ref<Looks> looks;
    Ref<Text> pointsText;
    Ref<ProfilePicController> profilePic;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
};

// The stages, the last on top. It opens on the one that is being played.
class H2HChallengeRewardController : public Component {
public:
    static void describe(TypeDescription<H2HChallengeRewardController>& type);
    void setData(const H2HChallengeUserData::Entry& entry);

private:
    Ref<ScrollView> list;
    Ref<Object> content;
    std::shared_ptr<Template> rowTemplate;
    std::vector<Ref<H2HChallengeRewardItemController>> rows;
};

class H2HChallengeModalController : public UIScreen {
public:
    static void describe(TypeDescription<H2HChallengeModalController>& type);
    void afterLoad() override;
    void setData(const H2HChallengeUserData::Entry& entry);
    void onPurchaseRefill() { buyRefill().forget(); }
    void onInfo();
    void onInfoButtonIfNoProgress();  // the empty bar explains how it fills

private:
    Task<> buyRefill();

    Ref<H2HChallengeProgressController> h2HChallengeProgress;
    Ref<H2HChallengeObjectiveController> h2hChallengeObjective;
    Ref<H2HChallengePointMultiplierController> h2hMultiplier;
    Ref<H2HChallengeRewardController> h2HChallengeRewards;
    Ref<BasicTimerController> h2hChallengeTimer;
    Ref<TavButton> refillButton;
    Ref<Text> refillButtonText;
    std::optional<H2HChallengeUserData::Entry> userH2HChallenge;  // the one that is shown
};
