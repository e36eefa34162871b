// The challenges outside their screen: their tiles on the main menu, what a match is played for, and the step after the
// login.
#pragma once
#include "game/features/checkpoint/api/CheckpointChallengeServiceApi.h"
#include "game/ui/framework/views/UIView.h"

class GlobalRewardImage;
class Slider;
class Text;
class WebImage;

CheckpointChallengeServiceApi& checkpointService();
std::string winsToGoText(int wins);

// One running challenge. Its dot says that something has happened since the player last looked.
class CheckpointChallengeWidget : public Component {
public:
    static void describe(TypeDescription<CheckpointChallengeWidget>& type);
    Event<> stateOff, stateOn, stateOnWithPip, stateComplete;

    void setData(UserCheckpointChallenge checkpointChallenge);
    void Off();
    void setTimer();
    void handleOnOpenCheckpointChallengeScreen();

private:
    Event<>& state();

    Ref<Text> timerField;
    Ref<Slider> progressBar;
    Ref<WebImage> eventIcon;
    std::optional<UserCheckpointChallenge> data, lastSeen;
};

// Gives the running challenges to its widgets, the one that ends first on top, once the cue school is behind the
// player.
class CheckpointChallengeWidgets : public UIView {
public:
    static void describe(TypeDescription<CheckpointChallengeWidgets>& type);
    void afterLoad() override;

private:
    void refresh();

    std::vector<Ref<CheckpointChallengeWidget>> widgets;
};

// The checkpoint that the next win brings nearer, with its prize.
class CheckpointPrize : public Component {
public:
    static void describe(TypeDescription<CheckpointPrize>& type);
    void show(const UserCheckpointChallenge& run);

private:
    Ref<Text> checkPoint, status;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
};

struct CheckpointChallengeRewardsProcessor {
    // Resolves at once: the screen flow goes on under its popup.
    static Promise<> processRewards();
};
