// The bar of the stage that is being played, with its prize. It counts new points stage by stage, claims what it
// passes, and notes in the player's settings how far he has seen it go.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/h2hchallenge/api/H2HChallengeServiceApi.h"

class BasicProgressBarController;
class GlobalRewardImage;

H2HChallengeServiceApi& h2hChallengeService();

class H2HChallengeProgressController : public Component {
public:
    static void describe(TypeDescription<H2HChallengeProgressController>& type);
    Event<> onInProgress, onComplete;

    void init(H2HChallengeUserData::Entry entry, int points);
    // From those points to the entry's. It ends whatever becomes of its claims.
    Task<> startAnimation();

private:
    Promise<> fill(const H2HChallengeStage& stage, int endingPoints);
    Task<> claim(std::string stageId);
    void updateLastSeenH2HPoints();

    Ref<BasicProgressBarController> progressBar;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    H2HChallengeUserData::Entry currentEntry;
    int currentPoints = 0;
};
