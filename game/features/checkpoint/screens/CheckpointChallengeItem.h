// One stage of the ladder, as a row or as the grand prize, and the word that flashes over the whole screen.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"

class BasicProgressBarController;
class GlobalRewardImage;
class Looks;
class ProfilePicController;
class Text;

enum class CheckpointChallengeItemState { LOCKED, IN_PROGRESS, COMPLETED };

// How a stage stood when the player last looked, and how it stands now.
struct CheckpointChallengeItemModel {
    // From the lowest stage.
    static std::vector<CheckpointChallengeItemModel> between(int startingWins, const UserCheckpointChallenge& run);
    bool hasChanged() const { return startingProgress != endingProgress || startingState != endingState; }

    std::string checkpointChallengeId, checkpointCohortId, checkpointStageId;
    int checkPoint = 0;                                             // its number, from 1
    int startingProgress = 0, endingProgress = 0, maxProgress = 0;  // wins within the stage
    CheckpointChallengeItemState startingState{}, endingState{};
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;
    std::optional<Instant> resetProgressTimeout;
};

class CheckpointChallengeItem : public Component {
public:
    static void describe(TypeDescription<CheckpointChallengeItem>& type);
    static constexpr std::size_t MAXIMUM_REWARDS_DISPLAYED = 15;

    void setData(CheckpointChallengeItemModel model);  // shows its start
    const CheckpointChallengeItemModel& getItemData() const { return itemData; }
    // Goes to its end, and claims a stage that is reached. It ends whatever becomes of the claim.
    Task<> startAnimation();
    void updateBuyBackTime();

private:
    void setState(CheckpointChallengeItemState state, int progress);
    bool lists(std::vector<std::string> UserCheckpointChallenge::* stageIds) const;
    Task<> claim();

    Ref<Looks> looks;
    Ref<Text> checkPoint, status, resetProgressTimeLabel;
    Ref<BasicProgressBarController> progressBar;
    Ref<ProfilePicController> profilePicController;  // a row's
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    CheckpointChallengeItemModel itemData;
};

class CheckpointChallengeAnimController : public Component {
public:
    static void describe(TypeDescription<CheckpointChallengeAnimController>& type);
    enum class CheckpointChallengeAnimationState { SUCCESS, HEART_INCREASE, HEART_DECREASE };
    Event<> onSuccessEvent, onHeartIncreaseEvent, onHeartDecreaseEvent, onShow, onHide;

    Task<> play(CheckpointChallengeAnimationState state);  // ends when it has gone

private:
    Ref<Text> animText;
};
